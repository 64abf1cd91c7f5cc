/*
 * Turns the events of open documents into a list of modules, and keeps the search paths beside it.
 * Both lists are never changed in place: a change copies the present one under the lock, edits the
 * copy and stores it, so readers need no lock. A new tree goes through AddModule, a lost one
 * through RemoveModule, and a renamed document through both. The package repository is one for the
 * whole process and hears of a new search path only after the lock is released.
 */
#include "veltramond/languages/python/modules/project.h"

#include "veltramond/base/errors.h"
#include "veltramond/languages/python/modules/module_loader.h"
#include "veltramond/languages/python/modules/package_repository.h"
#include "veltramond/languages/python/modules/python_completion_provider.h"
#include "veltramond/languages/python/modules/python_parameter_info_provider.h"
#include "veltramond/languages/python/modules/python_quick_info_provider.h"
#include "veltramond/languages/python/syntax/python_parser.h"
#include "veltramond/text/model/code_document.h"

#include <algorithm>

namespace veltramond::languages::python {
namespace {

// Built at the first call, so it does not depend on the order in which other static objects are
// made.
base::AtomicRef<IPackageRepository>& AmbientRepository() {
    static base::AtomicRef<IPackageRepository> repository;
    return repository;
}

/// Null for what has no tree.
const CompilationUnit* FindUnit(const base::Ref<text::parsing::IParseData>& parseData) {
    // The result is a bare pointer, so the caller has to hold the parse data while it uses the
    // tree.
    auto data = base::As<PythonParseData>(parseData);
    const auto* tree = data ? data->Ast() : nullptr;
    return tree && tree->Id() == PythonAstNodeId::CompilationUnit ? static_cast<const CompilationUnit*>(tree) : nullptr;
}

}  // namespace

base::Ref<IPackageRepository> AmbientPackageRepositoryProvider::Repository() {
    return AmbientRepository().Load();
}

void AmbientPackageRepositoryProvider::SetRepository(base::Ref<IPackageRepository> value) {
    AmbientRepository().Store(std::move(value));
}

void Project::AddSearchPath(std::u16string path) {
    {
        std::lock_guard guard(changing);
        auto paths = std::make_shared<Paths>(*searchPaths.Load());
        // Copied, not moved: the path is needed again below the lock.
        paths->push_back(path);
        searchPaths.Store(std::move(paths));
    }
    auto repository = AmbientPackageRepositoryProvider::Repository();
    // An empty path stays in the list but is never queued.
    if (repository && !path.empty()) repository->QueuePackageCacheUpdate(version, path, true, true);
}

void Project::RemoveSearchPath(std::u16string_view path) {
    std::lock_guard guard(changing);
    auto paths = std::make_shared<Paths>(*searchPaths.Load());
    // Takes out every equal entry, since AddSearchPath lets the same path in twice.
    std::erase(*paths, path);
    searchPaths.Store(std::move(paths));
}

void Project::ChangeModules(const std::function<void(Modules&)>& change) {
    // Declared before the guard and so destroyed after it: the old list, and modules that only it
    // held, are released outside the lock.
    base::Ref<const Modules> former;
    std::lock_guard guard(changing);
    auto list = std::make_shared<Modules>(*modules.Load());
    // Runs under a lock that is not recursive, so the change must not call back into methods that
    // take it.
    change(*list);
    former = modules.Exchange(std::move(list));
}

void Project::AddModule(std::u16string_view path, const CompilationUnit& unit) {
    // Done before the lock is taken, so that only the exchange of lists keeps others waiting.
    auto module = ModuleLoader::Load(path, unit);
    ChangeModules([&](Modules& list) {
        auto place = std::ranges::find(list, path, [](const auto& each) { return each->path; });
        place == list.end() ? list.push_back(module) : void(*place = module);
    });
}

void Project::RemoveModule(std::u16string_view path) {
    ChangeModules([&](Modules& list) { std::erase_if(list, [&](const auto& each) { return each->path == path; }); });
}

void Project::NotifyDocumentDetached(text::CodeDocument& document) {
    RemoveModule(document.ParseSourceKey());
}

void Project::NotifyFileNameChanged(text::CodeDocument& document, const text::StringPropertyChangedEventArgs& arguments) {
    auto data = document.ParseData();
    const auto* unit = FindUnit(data);
    if (!unit) return;
    bool hadName = arguments.oldValue && !arguments.oldValue->empty();
    // The new key differs from the old one, so AddModule alone would leave the module there twice.
    RemoveModule(hadName ? *arguments.oldValue : document.UniqueId().ToString());
    AddModule(document.ParseSourceKey(), *unit);
}

void Project::NotifyParseDataChanged(text::CodeDocument& document,
                                     const text::parsing::ParseDataPropertyChangedEventArgs& arguments) {
    // Without a tree now but with one before, the module goes; without either, there is nothing to
    // undo.
    if (const auto* unit = FindUnit(arguments.newValue)) {
        AddModule(document.ParseSourceKey(), *unit);
    } else if (FindUnit(arguments.oldValue)) {
        RemoveModule(document.ParseSourceKey());
    }
}

void RegisterProject(text::SyntaxLanguage& language, const base::Ref<Project>& project) {
    // Checked before the first registration, so a failing call leaves the language as it was.
    if (!project) throw base::ArgumentNullException(u"project");
    language.RegisterService<Project>(project);
    language.RegisterService<editor::ICompletionProvider>(base::Make<PythonCompletionProvider>(project));
    language.RegisterService<editor::IQuickInfoProvider>(base::Make<PythonQuickInfoProvider>(project));
    language.RegisterService<editor::IParameterInfoProvider>(base::Make<PythonParameterInfoProvider>(project));
}

}  // namespace veltramond::languages::python
