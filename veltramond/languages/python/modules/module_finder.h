#pragma once

#include "veltramond/base/arena.h"
#include "veltramond/languages/python/modules/project.h"

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace veltramond::languages::python {

/// A module or a package by its place. It need not have been read.
struct ModuleReference {
    /// Of the file, or of a package's folder; "[builtins]/sys" for one that is built in.
    std::u16string_view path;
    bool isPackage = false;
    bool isBuiltin = false;

    std::u16string_view Name() const { return NameOfPath(path); }
};

/// Finds modules for one request, and keeps what it has found as long as it lives.
class ModuleFinder {
public:
    explicit ModuleFinder(const Project& project);

    const python::Project& Project() const { return project; }
    base::Arena& Arena() { return arena; }
    /// Those of the open documents.
    const base::Ref<const python::Project::Modules>& ActiveModules() const { return activeModules; }

    /// What `import names` means in a module. Dots in front of the names stand for the folders around it. Null for nothing.
    const ModuleReference* Find(std::u16string_view names, std::u16string_view importingPath);
    /// A package or a module in a package.
    const ModuleReference* FindChild(const ModuleReference& package, std::u16string_view name);
    /// All of them.
    std::vector<const ModuleReference*> FindChildren(const ModuleReference& package);
    /// What can stand behind `import` in a module.
    std::vector<const ModuleReference*> FindAll(std::u16string_view importingPath);

    /// Of a package, its `__init__`. Null when nobody has read it.
    const ModuleDefinition* Load(const ModuleReference& module);
    const ModuleDefinition& Builtins() const { return *builtins; }
    /// The types of functions, modules and generators.
    const ModuleDefinition& UnnamedTypes() const { return *unnamedTypes; }
    /// The folders that somebody asked for and the repository does not know yet.
    const std::vector<std::u16string>& MissingPackages() const { return missingPackages; }

private:
    const ModuleReference* MakeReference(std::u16string_view path, bool isPackage, bool isBuiltin = false);
    const ModuleReference* FindIn(std::u16string_view folder, std::u16string_view name);
    /// What a module imports under a name of its own.
    const ModuleReference* FindImported(const ModuleReference& module, std::u16string_view name);
    void AddAllIn(std::u16string_view folder, std::vector<const ModuleReference*>& references);
    /// The folders that an import without leading dots looks into.
    std::vector<std::u16string_view> FoldersFor(std::u16string_view importingPath) const;
    const ModuleDefinition* LoadUncached(const ModuleReference& module);

    const python::Project& project;
    base::Ref<const python::Project::Modules> activeModules;
    base::Ref<const python::Project::Paths> searchPaths;
    base::Arena arena;
    base::Ref<const ModuleDefinition> builtins;
    base::Ref<const ModuleDefinition> unnamedTypes;
    std::unordered_map<std::u16string, const ModuleReference*> references;
    std::unordered_map<std::u16string_view, const ModuleDefinition*> definitions;
    /// By folder. The definitions end with them.
    std::unordered_map<std::u16string, base::Ref<const PackageDefinition>> packages;
    std::vector<std::u16string> missingPackages;
};

}  // namespace veltramond::languages::python
