#pragma once

#include "veltramond/languages/dotnet/types/assembly.h"
#include "veltramond/languages/dotnet/types/source_file.h"

#include <vector>

namespace veltramond::languages::dotnet {

/// The types that a project declares itself.
class ProjectTypes final : public Assembly {
public:
    using SourceFiles = std::vector<base::Ref<const SourceFile>>;

    ProjectTypes(base::Ref<const AssemblyName> name, SourceFiles files, bool isCaseSensitive);
    /// The namespaces hold what the files declare.
    ProjectTypes(base::Ref<const AssemblyName> name, SourceFiles files, base::Ref<const NamespaceDefinition> globalNamespace,
                 bool isCaseSensitive);

    std::u16string ToString() const override { return u"ProjectAssembly[Name=" + name->FullName() + u"]"; }

    /// By their keys.
    const SourceFiles& Files() const { return files; }
    /// Null when there is none with that key.
    const SourceFile* FindFile(std::u16string_view key) const;

    /// The same types but for one file, which may be new; null removes it. Namespaces that the file does not touch are
    /// shared.
    base::Ref<const ProjectTypes> Exchange(std::u16string_view key, base::Ref<const SourceFile> file) const;

private:
    SourceFiles files;
    bool isCaseSensitive;
};

/// Directives that stand in no file.
class ImplicitImports final : public base::Object {
public:
    explicit ImplicitImports(const std::vector<std::u16string>& namespaces);

    const std::vector<Import>& Imports() const { return imports; }

private:
    AstArena arena;
    std::vector<Import> imports;
};

/// All types that a project can see, as they are at one moment. Nothing in it ever changes: a request keeps the model that
/// it began with, and with it all definitions, on any thread.
class ProjectModel final : public base::Object {
public:
    using AssemblyVector = std::vector<base::Ref<const Assembly>>;

    ProjectModel(base::Ref<const ProjectTypes> own, AssemblyVector references,
                 base::Ref<const ImplicitImports> implicitImports, bool isCaseSensitive);

    const ProjectTypes& Own() const { return *own; }
    /// The project's own types first, then what it refers to. One of them defines System.Object: a small core library stands
    /// in where no other does.
    const AssemblyVector& Assemblies() const { return assemblies; }
    /// The one that defines System.Object, and with it the types behind the words of the language.
    const Assembly& CoreLibrary() const { return *coreLibrary; }

    /// The directives that hold in each file, besides its own.
    const std::vector<Import>& GlobalImports() const { return globalImports; }
    /// Whether the language of the project compares names with their case.
    bool IsCaseSensitive() const { return isCaseSensitive; }

    /// Finds "System.Collections.Generic.List`1" in whichever assembly has it, or null.
    const TypeDefinition* FindType(std::u16string_view fullName) const;

private:
    base::Ref<const ProjectTypes> own;
    AssemblyVector assemblies;
    const Assembly* coreLibrary = nullptr;
    base::Ref<const ImplicitImports> implicitImports;
    std::vector<Import> globalImports;
    bool isCaseSensitive;
};

}  // namespace veltramond::languages::dotnet
