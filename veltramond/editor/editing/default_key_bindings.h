#pragma once

#include "veltramond/ui/input/key_binding.h"

#include <vector>

namespace veltramond::editor {

/// The keys that a new editor has.
std::vector<ui::KeyBinding> CreateDefaultKeyBindings(bool hasSearchKeys);

}  // namespace veltramond::editor
