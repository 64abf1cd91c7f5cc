#pragma once

#include "veltramond/languages/python/modules/definitions.h"

#include <span>
#include <string_view>

/// The modules that are a part of Python itself, and have no file: `builtins`, `sys`, `math`. Their declarations are written
/// down in stubs/, in Python 3, with what a call gives as the body. A line that ends with "# 2" or "# 3" is for that
/// version.
namespace veltramond::languages::python {

/// In alphabetical order.
std::span<const std::u16string_view> BuiltInModuleNames(PythonVersion version);
bool HasBuiltInModule(PythonVersion version, std::u16string_view name);
/// Null when there is none of that name. It is read once, by whoever asks first. "unnamed" has the types of functions,
/// modules and generators, and cannot be imported.
base::Ref<const ModuleDefinition> GetBuiltInModule(PythonVersion version, std::u16string_view name);

}  // namespace veltramond::languages::python
