#pragma once

#include "veltramond/base/settings_store.h"

#include <filesystem>

namespace veltramond::app {

/// Paths in the files of the program. "Path" is the one that people read; a path that it would not lead back to, since its
/// name is no UTF-8, also stands there byte for byte.
void StorePath(const std::filesystem::path& path, base::CompositeValue& values);
/// Empty when there is none.
std::filesystem::path ReadPath(const base::CompositeValue& values);

}  // namespace veltramond::app
