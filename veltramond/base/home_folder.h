#pragma once

#include <filesystem>
#include <string>

namespace veltramond::base {

/// The user's own folder, also where the environment does not name it.
std::filesystem::path HomeFolder();
/// A path as people write it: with ~ for their own folder, and no slash behind its last name.
std::u16string ShortenPath(const std::filesystem::path& path);

}  // namespace veltramond::base
