#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

namespace veltramond::base {

/// The whole content of a file. One that cannot be read is an InputOutputException.
std::string ReadFile(const std::filesystem::path& path);

using TakeBytes = std::function<void(std::string_view bytes)>;
/// Hands over the content of a file piece by piece, so that a large one is never in memory whole. All pieces but the last
/// have the same size.
void ReadFileInPieces(const std::filesystem::path& path, const TakeBytes& take);

/// Puts a new content in the place of a file's old one, or makes the file. It writes beside the file and renames: whatever
/// fails, an InputOutputException comes out of it and the old content is whole. Links are followed, permissions kept.
void WriteFileSafely(const std::filesystem::path& path, std::string_view content);
/// The same for a content that is made piece by piece.
void WriteFileSafely(const std::filesystem::path& path, const std::function<void(const TakeBytes& write)>& writeContent);

/// Paths are bytes on disk and UTF-16 everywhere else.
std::filesystem::path ToPath(std::u16string_view path);
std::u16string FromPath(const std::filesystem::path& path);

}  // namespace veltramond::base
