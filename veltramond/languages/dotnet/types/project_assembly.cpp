/*
 * Keeps a project's own types, its references and a ready model in three atomic references. Those
 * who change something take the mutex, build a new object from the present one and store it, so
 * readers need no lock. The model is stored only while there are no references to other projects;
 * otherwise Model makes a new one for each call, since those projects can change without notice to
 * this one.
 */
#include "veltramond/languages/dotnet/types/project_assembly.h"

#include "veltramond/base/guid.h"
#include "veltramond/base/unicode.h"

#include <algorithm>

namespace veltramond::languages::dotnet {

using base::Make;
using base::Ref;

namespace {

auto IsNamed(std::u16string fullName) {
    return [fullName = std::move(fullName)](const auto& assembly) {
        return base::EqualsIgnoreCase(assembly->Name().FullName(), fullName);
    };
}

}  // namespace

// The own types are made from the name, so the name must remain declared before them.
ProjectAssembly::ProjectAssembly(bool isCaseSensitive, std::u16string text)
    : name(Make<AssemblyName>(text.empty() ? base::Guid::NewGuid().ToString('N') : std::move(text))),
      isCaseSensitive(isCaseSensitive),
      own(Make<ProjectTypes>(name, ProjectTypes::SourceFiles(), isCaseSensitive)),
      references(Make<References>()) {}

Ref<const ProjectModel> ProjectAssembly::Model() const {
    // Loaded just once, as another thread may store null between a check and a second load.
    auto current = model.Load();
    return current ? current : MakeModel();
}

Ref<const ProjectModel> ProjectAssembly::MakeModel() const {
    auto present = references.Load();
    auto assemblies = present->assemblies;
    for (const auto& link : present->projects)
        if (auto project = link.lock()) assemblies.push_back(project->own.Load());
    return Make<ProjectModel>(own.Load(), std::move(assemblies), present->implicitImports, isCaseSensitive);
}

void ProjectAssembly::AddSourceFile(std::u16string key, const CompilationUnit& unit) {
    // The file's types are collected before the lock is taken, so a large file does not hold up
    // other changes.
    ExchangeFile(key, Make<SourceFile>(key, name, unit, isCaseSensitive));
}

void ProjectAssembly::RemoveSourceFile(std::u16string_view key) {
    ExchangeFile(key, nullptr);
}

void ProjectAssembly::ExchangeFile(std::u16string_view key, Ref<const SourceFile> file) {
    // Load and store must be one step: two threads starting from the same types would lose one of
    // the files.
    std::lock_guard guard(changing);
    own.Store(own.Load()->Exchange(key, std::move(file)));
    if (references.Load()->projects.empty()) model.Store(MakeModel());
}

void ProjectAssembly::ChangeReferences(References changed) {
    // The caller holds the lock. A model is renewed only if there was one; null stays null, and
    // Model then makes one on demand. The references must be stored first, because MakeModel reads
    // them.
    bool isModelKept = changed.projects.empty() && model.Load();
    references.Store(Make<References>(std::move(changed)));
    model.Store(isModelKept ? MakeModel() : nullptr);
}

bool ProjectAssembly::AddReference(Ref<const Assembly> assembly) {
    std::lock_guard guard(changing);
    References changed = *references.Load();
    if (std::ranges::any_of(changed.assemblies, IsNamed(assembly->Name().FullName()))) return false;
    changed.assemblies.push_back(std::move(assembly));
    ChangeReferences(std::move(changed));
    return true;
}

void ProjectAssembly::AddReference(const Ref<const ProjectAssembly>& project) {
    std::lock_guard guard(changing);
    References changed = *references.Load();
    // The link is weak, so two projects that refer to each other do not keep each other alive.
    changed.projects.push_back(project);
    ChangeReferences(std::move(changed));
}

void ProjectAssembly::RemoveReference(std::u16string_view fullName) {
    std::lock_guard guard(changing);
    References changed = *references.Load();
    std::erase_if(changed.assemblies, IsNamed(std::u16string(fullName)));
    std::erase_if(changed.projects, [&](const auto& link) {
        auto project = link.lock();
        // Links to projects that no longer exist are cleared out along the way.
        return !project || base::EqualsIgnoreCase(project->Name().FullName(), fullName);
    });
    ChangeReferences(std::move(changed));
}

void ProjectAssembly::SetImplicitImports(const std::vector<std::u16string>& namespaces) {
    std::lock_guard guard(changing);
    References changed = *references.Load();
    changed.implicitImports = Make<ImplicitImports>(namespaces);
    ChangeReferences(std::move(changed));
}

}  // namespace veltramond::languages::dotnet
