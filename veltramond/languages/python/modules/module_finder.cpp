/*
 * Resolves the names in import statements to files, folders or built-in modules, and loads their
 * definitions. Find walks a dotted name part by part: the first part is looked up in the search
 * folders, later ones in the package found so far or among the imports of the module. Load takes a
 * definition from the built-in modules, the active modules or the package repository, in that
 * order. Both remember their answers, including null, so one finder does not notice files that
 * come later; folders without usable data are collected in missingPackages.
 */
#include "veltramond/languages/python/modules/module_finder.h"

#include "veltramond/base/files.h"
#include "veltramond/languages/python/modules/built_in_modules.h"
#include "veltramond/languages/python/modules/module_files.h"
#include "veltramond/languages/python/modules/module_loader.h"
#include "veltramond/languages/python/modules/package_repository.h"

#include <algorithm>
#include <filesystem>

namespace veltramond::languages::python {
namespace {

std::u16string_view FolderOf(std::u16string_view path) {
    // "/app/shapes.py" gives "/app", and "/shapes.py" an empty text. A path without a slash comes
    // back whole.
    return path.substr(0, std::min(path.rfind(u'/'), path.size()));
}

std::u16string Combine(std::u16string_view folder, std::u16string_view name) {
    return std::u16string(folder).append(u"/").append(name);
}

bool IsFile(const std::u16string& path) {
    std::error_code error;
    return std::filesystem::is_regular_file(base::ToPath(path), error);
}

}  // namespace

ModuleFinder::ModuleFinder(const python::Project& project)
    : project(project),
      activeModules(project.ActiveModules()),
      searchPaths(project.SearchPaths()),
      builtins(GetBuiltInModule(project.Version(), u"builtins")),
      unnamedTypes(GetBuiltInModule(project.Version(), u"unnamed")) {}

const ModuleReference* ModuleFinder::MakeReference(std::u16string_view path, bool isPackage, bool isBuiltin) {
    auto& reference = arena.Make<ModuleReference>();
    reference = {Keep(arena, path), isPackage, isBuiltin};
    return &reference;
}

std::vector<std::u16string_view> ModuleFinder::FoldersFor(std::u16string_view importingPath) const {
    std::vector<std::u16string_view> folders;
    // A program finds what lies beside it. In version 3, the modules of a package do not.
    std::u16string_view own = FolderOf(importingPath);
    // Only a path that begins with a slash has a folder to look in; the id of an unsaved document
    // has none. In version 3, "/app/main.py" finds its neighbours unless "/app/__init__.py"
    // exists.
    bool isOwnFirst = importingPath.starts_with(u'/') &&
                      (project.Version() == PythonVersion::Version2 || !IsFile(Combine(own, u"__init__.py")));
    if (isOwnFirst) folders.push_back(own);
    folders.insert(folders.end(), searchPaths->begin(), searchPaths->end());
    return folders;
}

const ModuleReference* ModuleFinder::Find(std::u16string_view names, std::u16string_view importingPath) {
    bool isRelative = names.starts_with(u'.');
    // The answer depends on the folder of the importing file and not on the file itself, so
    // neighbours share one entry.
    std::u16string key = std::u16string(names).append(u" ").append(FolderOf(importingPath));
    auto known = references.find(key);
    if (known != references.end()) return known->second;
    references[key] = nullptr;  // for modules that import each other

    const ModuleReference* found = nullptr;
    std::u16string_view rest = names;
    if (isRelative) {
        std::u16string_view folder = importingPath;
        // Each dot goes up one level: for "..shapes" in "/app/pkg/main.py", the first gives
        // "/app/pkg" and the second "/app", where "shapes" is then looked up.
        while (rest.starts_with(u'.') && folder.size() > 1) {
            folder = FolderOf(folder);
            rest.remove_prefix(1);
        }
        if (importingPath.starts_with(u'/') && !folder.empty()) found = MakeReference(folder, true);
    } else if (HasBuiltInModule(project.Version(), names)) {
        // The whole dotted name is compared with the built-in modules before any file is looked
        // for, so nothing is left to walk through.
        found = MakeReference(Combine(u"[builtins]", names), false, true);
        rest = {};
    }
    for (bool isFirst = !isRelative; !rest.empty() && (found || isFirst); isFirst = false) {
        std::u16string_view name = rest.substr(0, rest.find(u'.'));
        // Takes the dot along, except behind the last part, where there is none: "a.b" leaves "b",
        // and then nothing.
        rest.remove_prefix(std::min(name.size() + 1, rest.size()));
        if (!isFirst) {
            // A file or folder in the package goes before a name that the module merely imports.
            const auto* child = FindChild(*found, name);
            found = child ? child : FindImported(*found, name);
            continue;
        }
        // The order of the folders decides. If "/a/json" has no `__init__.py` and "/b/json.py"
        // exists, the first is only kept for now and the second wins; without the second,
        // "/a/json" is the answer.
        for (std::u16string_view folder : FoldersFor(importingPath)) {
            const auto* candidate = FindIn(folder, name);
            // A folder that is no package yet gives way to a real one further on.
            bool isReal = candidate && (!candidate->isPackage || IsFile(Combine(candidate->path, u"__init__.py")));
            if (candidate && (isReal || !found)) found = candidate;
            if (isReal) break;
        }
    }
    // Replaces the null that was put there before the search. Until then, a search that came back
    // to the same key got null instead of going round forever.
    return references[key] = found;
}

/// There is no file for `os.path`: `os` imports it, once this module and once that.
const ModuleReference* ModuleFinder::FindImported(const ModuleReference& module, std::u16string_view name) {
    const auto* definition = Load(module);
    if (!definition) return nullptr;
    // Only the form `import x as name` counts, and the first match decides. If `os` contains
    // `import ntpath as path`, then `os.path` leads to a search for "ntpath", made from where `os`
    // lies.
    for (const auto* import : definition->imports)
        if (import->mergedNames.empty() && import->source.alias == name) return Find(import->source.text, definition->path);
    return nullptr;
}

const ModuleReference* ModuleFinder::FindIn(std::u16string_view folder, std::u16string_view name) {
    if (name.empty()) return nullptr;
    std::u16string path = Combine(folder, name);
    // A package with `__init__.py` goes before a module of the same name, and a plain folder comes
    // last, as in Python.
    if (IsFile(path + u"/__init__.py")) return MakeReference(path, true);
    if (IsFile(path + u".py")) return MakeReference(path + u".py", false);
    return IsPackageFolder(path, project.Version()) ? MakeReference(path, true) : nullptr;
}

const ModuleReference* ModuleFinder::FindChild(const ModuleReference& package, std::u16string_view name) {
    return package.isPackage ? FindIn(package.path, name) : nullptr;
}

void ModuleFinder::AddAllIn(std::u16string_view folder, std::vector<const ModuleReference*>& list) {
    PackageContents contents = ListPackage(folder, project.Version());
    for (const auto& path : contents.packages) list.push_back(MakeReference(path, true));
    // `__init__.py` is the package itself and not one of its children.
    for (const auto& module : contents.modules)
        if (NameOfPath(module.path) != u"__init__") list.push_back(MakeReference(module.path, false));
}

std::vector<const ModuleReference*> ModuleFinder::FindChildren(const ModuleReference& package) {
    std::vector<const ModuleReference*> list;
    if (package.isPackage) AddAllIn(package.path, list);
    return list;
}

std::vector<const ModuleReference*> ModuleFinder::FindAll(std::u16string_view importingPath) {
    std::vector<const ModuleReference*> list;
    // A built-in module with a dot in its name belongs to another one, so it is not offered at the
    // top level.
    for (std::u16string_view name : BuiltInModuleNames(project.Version()))
        if (name.find(u'.') == name.npos) list.push_back(MakeReference(Combine(u"[builtins]", name), false, true));
    for (std::u16string_view folder : FoldersFor(importingPath)) AddAllIn(folder, list);
    // No module offers itself.
    std::erase_if(list, [&](const ModuleReference* each) { return each->path == importingPath; });
    return list;
}

const ModuleDefinition* ModuleFinder::Load(const ModuleReference& module) {
    auto known = definitions.find(module.path);
    // Null is kept as well, so a module that could not be loaded is not tried again by this
    // finder.
    if (known == definitions.end()) known = definitions.emplace(module.path, LoadUncached(module)).first;
    return known->second;
}

const ModuleDefinition* ModuleFinder::LoadUncached(const ModuleReference& module) {
    // Built-in modules never end.
    if (module.isBuiltin) return GetBuiltInModule(project.Version(), module.Name()).get();
    // What a package declares is written in its `__init__.py`.
    std::u16string file = module.isPackage ? Combine(module.path, u"__init__.py") : std::u16string(module.path);
    // An active module goes before the cached form of the same file.
    for (const auto& each : *activeModules)
        if (each->path == file) return each.get();

    std::u16string folder(FolderOf(file));
    auto package = packages.find(folder);
    if (package == packages.end()) {
        auto repository = AmbientPackageRepositoryProvider::Repository();
        auto definition = repository ? repository->GetPackageDefinition(project.Version(), folder) : nullptr;
        // Each folder is noted here only once, because the null goes into the map below and
        // answers later questions.
        if (repository && !definition) missingPackages.push_back(folder);
        package = packages.emplace(std::move(folder), std::move(definition)).first;
    }
    if (!package->second) return nullptr;
    // For a package this looks for "__init__", which ListPackage keeps among the modules. The
    // result points into the package's arena, so the Ref in the map has to stay while the
    // definition is in use.
    const auto* definition = package->second->FindModule(NameOfPath(file));
    // It has come since.
    if (!definition && IsFile(file)) missingPackages.push_back(package->first);
    return definition;
}

}  // namespace veltramond::languages::python
