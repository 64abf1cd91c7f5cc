#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace veltramond::base {

/// The whole content of a file. One that cannot be read is an InputOutputException.
std::string ReadFile(const std::filesystem::path& path);

/// Puts a new content in the place of a file's old one, or makes the file. It writes beside the file and renames: whatever
/// fails, an InputOutputException comes out of it and the old content is whole. Links are followed, permissions kept.
void WriteFileSafely(const std::filesystem::path& path, std::string_view content);

/// Paths are bytes on disk and UTF-16 everywhere else.
std::filesystem::path ToPath(std::u16string_view path);
std::u16string FromPath(const std::filesystem::path& path);

}  // namespace veltramond::base
