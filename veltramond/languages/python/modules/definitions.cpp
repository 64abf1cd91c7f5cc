/*
 * Derives a module's name from its path, and finds modules in a package by that name.
 */
#include "veltramond/languages/python/modules/definitions.h"

namespace veltramond::languages::python {

std::u16string_view NameOfPath(std::u16string_view path) {
    // Without a slash, rfind gives npos, and npos + 1 is 0: the whole path is the name then.
    std::u16string_view name = path.substr(path.rfind(u'/') + 1);
    return name.ends_with(u".py") ? name.substr(0, name.size() - 3) : name;
}

std::u16string_view ModuleDefinition::Name() const {
    return NameOfPath(path);
}

const ModuleDefinition* PackageDefinition::FindModule(std::u16string_view name) const {
    for (const auto* module : modules)
        if (module->Name() == name) return module;
    return nullptr;
}

}  // namespace veltramond::languages::python
