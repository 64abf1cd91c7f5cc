#pragma once

#include "veltramond/languages/dotnet/types/assembly_name.h"
#include "veltramond/languages/dotnet/types/namespace_definition.h"

namespace veltramond::languages::dotnet {

/// The types of an assembly file, or of a project at one moment. It never changes, and whoever keeps it keeps its types.
class Assembly : public base::Object {
public:
    const AssemblyName& Name() const { return *name; }
    const NamespaceDefinition& GlobalNamespace() const { return *globalNamespace; }
    /// All of them, the global one first, and each before those in it.
    std::vector<const NamespaceDefinition*> Namespaces() const;

    /// Finds "System.Collections.Generic.Dictionary`2+Enumerator", or null.
    const TypeDefinition* FindType(std::u16string_view fullName, bool isCaseSensitive = true) const;
    /// For a log: "BinaryAssembly[Name=Orders, Version=1.2.3.4]".
    virtual std::u16string ToString() const = 0;

protected:
    explicit Assembly(base::Ref<const AssemblyName> name) : name(std::move(name)) {}

    base::Ref<const AssemblyName> name;
    base::Ref<const NamespaceDefinition> globalNamespace;
};

}  // namespace veltramond::languages::dotnet
