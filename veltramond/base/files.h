#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::base {

/// The whole content of a file. One that cannot be read is an InputOutputException, and so is anything that is no file, such
/// as a pipe: nobody knows whether it ever ends.
std::string ReadFile(const std::filesystem::path& path);

using TakeBytes = std::function<void(std::string_view bytes)>;
/// Hands over the content of a file piece by piece, so that a large one is never in memory whole. All pieces but the last
/// have the same size.
void ReadFileInPieces(const std::filesystem::path& path, const TakeBytes& take);

/// Puts a new content in the place of a file's old one, or makes the file. Whatever fails, an InputOutputException comes out
/// of it and the old content is whole. Links are followed; owner, permissions and attributes are kept.
///
/// The new content is written beside the file, then takes its name. Where that cannot be done without a loss, as in a folder
/// that permits no new files, it is written over the old one, of which a copy is kept meanwhile.
void WriteFileSafely(const std::filesystem::path& path, std::string_view content);
/// The same for a content that is made piece by piece. It may be asked for twice.
using WriteContent = std::function<void(const TakeBytes& write)>;
/// Others may write into the file meanwhile: when the old content is about to go, `mayReplace` has the last word. Answers
/// whether the new one is there.
bool WriteFileSafely(
    const std::filesystem::path& path, const WriteContent& writeContent,
    const std::function<bool()>& mayReplace = [] { return true; });
/// The copies of a file's old content that saves have left behind because they were killed while they wrote over the file.
/// They stay until the user deletes them.
std::vector<std::filesystem::path> FindCopiesOfCutFile(const std::filesystem::path& path);

/// Where a program keeps what it must remember for its user, such as unsaved texts.
std::filesystem::path StateFolder(std::string_view program = "veltramond");

/// Paths are bytes on disk and UTF-16 everywhere else. A name that is no UTF-8 is only for people to read: it does not lead
/// back to its file.
std::filesystem::path ToPath(std::u16string_view path);
std::u16string FromPath(const std::filesystem::path& path);
/// For texts that keep a path: byte for byte, with escapes such as %E9 for what is no plain letter.
std::u16string EscapePath(const std::filesystem::path& path);
std::filesystem::path UnescapePath(std::u16string_view text);

}  // namespace veltramond::base
