#pragma once

#include "veltramond/base/atomic_ref.h"
#include "veltramond/languages/dotnet/types/project_model.h"

#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::languages::dotnet {

/// The project that a language's documents belong to. Any thread may change it, and any thread may ask for its model without
/// waiting for those that do.
class ProjectAssembly final : public base::Object {
    CLASS(ProjectAssembly, base::Object)
public:
    /// A project without a name gets one of its own.
    explicit ProjectAssembly(bool isCaseSensitive, std::u16string name = {});

    const AssemblyName& Name() const { return *name; }
    /// As it is now.
    base::Ref<const ProjectModel> Model() const;

    // Source files

    /// Reads what the tree declares, then puts it in the place of what the file with the same key declared before.
    void AddSourceFile(std::u16string key, const CompilationUnit& unit);
    void RemoveSourceFile(std::u16string_view key);

    // References

    /// False when the project refers to an assembly of that name already. Case does not count.
    bool AddReference(base::Ref<const Assembly> assembly);
    /// To another project, as that one is whenever somebody asks.
    void AddReference(const base::Ref<const ProjectAssembly>& project);
    void RemoveReference(std::u16string_view fullName);
    /// The namespaces that every file imports unseen, such as "System.Linq".
    void SetImplicitImports(const std::vector<std::u16string>& namespaces);

private:
    struct References {
        ProjectModel::AssemblyVector assemblies;
        std::vector<base::WeakRef<const ProjectAssembly>> projects;
        base::Ref<const ImplicitImports> implicitImports;
    };

    base::Ref<const ProjectModel> MakeModel() const;
    void ExchangeFile(std::u16string_view key, base::Ref<const SourceFile> file);
    void ChangeReferences(References changed);

    base::Ref<const AssemblyName> name;
    bool isCaseSensitive;
    /// Held by those that change something.
    std::mutex changing;
    base::AtomicRef<const ProjectTypes> own;
    base::AtomicRef<const References> references;
    /// Null before the first file, and when it depends on other projects.
    base::AtomicRef<const ProjectModel> model;
};

}  // namespace veltramond::languages::dotnet
