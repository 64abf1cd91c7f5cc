#pragma once

#include "veltramond/base/atomic_ref.h"
#include "veltramond/languages/python/modules/definitions.h"
#include "veltramond/languages/python/syntax/syntax_tree.h"
#include "veltramond/text/model/code_document_event_sinks.h"

#include <functional>
#include <mutex>
#include <string>
#include <vector>

namespace veltramond::text {
class SyntaxLanguage;
}

namespace veltramond::languages::python {

/// What the code of one project can import: the modules of its open documents, and those below its search paths. The
/// documents of the language that it is registered with tell it of each parse.
///
///     auto language = Make<PythonSyntaxLanguage>();
///     auto project = Make<Project>();
///     project->AddSearchPath(u"/usr/lib/python3.13");
///     RegisterProject(*language, project);
class Project final : public base::Object,
                      public text::ICodeDocumentLifecycleEventSink,
                      public text::ICodeDocumentPropertyChangeEventSink {
    CLASS(Project, base::Object)
public:
    using Modules = std::vector<base::Ref<const ModuleDefinition>>;
    using Paths = std::vector<std::u16string>;

    explicit Project(PythonVersion version = PythonVersion::Version3) : version(version) {}

    PythonVersion Version() const { return version; }

    /// The folders that imports are looked up in, in this order.
    base::Ref<const Paths> SearchPaths() const { return searchPaths.Load(); }
    /// From then on, the package repository keeps up with the folder and all packages below it.
    void AddSearchPath(std::u16string path);
    /// What lies there can no longer be imported.
    void RemoveSearchPath(std::u16string_view path);

    /// Those of the open documents. The list never changes: a request keeps the one that it began with.
    base::Ref<const Modules> ActiveModules() const { return modules.Load(); }
    /// In the place of the module that has the path now, if there is one.
    void AddModule(std::u16string_view path, const CompilationUnit& unit);
    void RemoveModule(std::u16string_view path);

    /// Whoever knows more of a program may name the type of what code alone does not tell: of a function's result, or a
    /// variable. The answer is an expression such as `shapes.Circle`; an empty one is none.
    using FindUnknownType =
        std::function<std::u16string(const ModuleDefinition& module, const TypeDefinition* type, std::u16string_view name)>;
    const FindUnknownType& UnknownType() const { return unknownType; }
    void SetUnknownType(FindUnknownType value) { unknownType = std::move(value); }

    void NotifyDocumentAttached(text::CodeDocument&) override {}
    void NotifyDocumentDetached(text::CodeDocument& document) override;
    void NotifyFileNameChanged(text::CodeDocument& document, const text::StringPropertyChangedEventArgs& arguments) override;
    void NotifyParseDataChanged(text::CodeDocument& document,
                                const text::parsing::ParseDataPropertyChangedEventArgs& arguments) override;

private:
    /// Makes a new list from the present one.
    void ChangeModules(const std::function<void(Modules&)>& change);

    const PythonVersion version;
    std::mutex changing;
    base::AtomicRef<const Paths> searchPaths{std::make_shared<const Paths>()};
    base::AtomicRef<const Modules> modules{std::make_shared<const Modules>()};
    FindUnknownType unknownType;
};

/// Makes it the project of a language, in the place of the former one: of it know completion, tips and parameters.
void RegisterProject(text::SyntaxLanguage& language, const base::Ref<Project>& project);

}  // namespace veltramond::languages::python
