#pragma once

#include <string>

namespace veltramond::app {

/// A folder as people write it: with ~ for their own, and nothing behind its name.
std::u16string FolderName(std::u16string path);

}  // namespace veltramond::app
