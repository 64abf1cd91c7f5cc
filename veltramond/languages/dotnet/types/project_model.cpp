/*
 * Keeps a project's files sorted by key and merges their outermost types into a namespace tree. An
 * edit goes through Exchange, which copies the file list, swaps one file and derives the new tree
 * from the old one. The model built on the result puts the project ahead of its references, so
 * that its types win a lookup. Both classes finish their state in the constructor, and lookups
 * only read it.
 */
#include "veltramond/languages/dotnet/types/project_model.h"

#include "veltramond/languages/dotnet/types/core_library.h"

#include <algorithm>

namespace veltramond::languages::dotnet {
namespace {

using base::Ref;

/// Nested types stand in their declaring type.
std::vector<const TypeDefinition*> OutermostTypesOf(const SourceFile* file) {
    // A null file gives an empty list, which lets Exchange treat a new file and a removed one
    // alike.
    std::vector<const TypeDefinition*> types;
    if (file)
        std::ranges::copy_if(file->TypeDefinitions(), std::back_inserter(types), [](auto* t) { return !t->declaringType; });
    return types;
}

std::u16string_view KeyOf(const Ref<const SourceFile>& file) {
    return file->Key();
}

}  // namespace

ProjectTypes::ProjectTypes(Ref<const AssemblyName> name, SourceFiles sourceFiles, bool isCaseSensitive)
    : Assembly(std::move(name)), files(std::move(sourceFiles)), isCaseSensitive(isCaseSensitive) {
    std::vector<const TypeDefinition*> types;
    for (const auto& file : files) {
        auto more = OutermostTypesOf(file.get());
        types.insert(types.end(), more.begin(), more.end());
    }
    // FindFile and Exchange search by halves, so the list must be in key order.
    std::ranges::sort(files, {}, KeyOf);
    globalNamespace = NamespaceDefinition::Exchange(nullptr, {}, types, isCaseSensitive);
}

ProjectTypes::ProjectTypes(Ref<const AssemblyName> name, SourceFiles sourceFiles, Ref<const NamespaceDefinition> global,
                           bool isCaseSensitive)
    : Assembly(std::move(name)), files(std::move(sourceFiles)), isCaseSensitive(isCaseSensitive) {
    // Nothing is sorted here: the files must already be in key order.
    globalNamespace = std::move(global);
}

const SourceFile* ProjectTypes::FindFile(std::u16string_view key) const {
    auto found = std::ranges::lower_bound(files, key, {}, KeyOf);
    return found != files.end() && (*found)->Key() == key ? found->get() : nullptr;
}

Ref<const ProjectTypes> ProjectTypes::Exchange(std::u16string_view key, Ref<const SourceFile> file) const {
    auto removed = OutermostTypesOf(FindFile(key)), added = OutermostTypesOf(file.get());
    SourceFiles next = files;
    auto place = std::ranges::lower_bound(next, key, {}, KeyOf);
    if (place != next.end() && (*place)->Key() == key) place = next.erase(place);
    // The new file goes where the old one was or would be, which keeps the order only if its own
    // key equals the given key.
    if (file) next.insert(place, std::move(file));
    return base::Make<ProjectTypes>(name, std::move(next),
                                    NamespaceDefinition::Exchange(globalNamespace, removed, added, isCaseSensitive),
                                    isCaseSensitive);
}

ImplicitImports::ImplicitImports(const std::vector<std::u16string>& namespaces) {
    for (const auto& name : namespaces) imports.push_back({.name = &QualifiedName::Make(arena, name)});
}

ProjectModel::ProjectModel(Ref<const ProjectTypes> ownTypes, AssemblyVector references, Ref<const ImplicitImports> implicit,
                           bool isCaseSensitive)
    : own(std::move(ownTypes)),
      assemblies(std::move(references)),
      implicitImports(std::move(implicit)),
      isCaseSensitive(isCaseSensitive) {
    assemblies.insert(assemblies.begin(), own);
    auto core = std::ranges::find_if(assemblies, [](const auto& assembly) { return assembly->FindType(u"System.Object"); });
    // At this point core is the end, so the library comes last and cannot hide a type of the
    // project or its references.
    if (core == assemblies.end()) core = assemblies.insert(core, GetCoreLibrary());
    coreLibrary = core->get();
    // The imports point to names in the arenas of implicitImports and of the files; the model
    // holds both, so they stay valid.
    if (implicitImports) globalImports = implicitImports->Imports();
    for (const auto& file : own->Files())
        globalImports.insert(globalImports.end(), file->GlobalImports().begin(), file->GlobalImports().end());
}

const TypeDefinition* ProjectModel::FindType(std::u16string_view fullName) const {
    for (const auto& assembly : assemblies)
        if (const auto* type = assembly->FindType(fullName, isCaseSensitive)) return type;
    return nullptr;
}

}  // namespace veltramond::languages::dotnet
