#pragma once

#include "veltramond/base/object.h"
#include "veltramond/languages/dotnet/types/definitions.h"

#include <memory>
#include <string>
#include <vector>

namespace veltramond::languages::dotnet {

class MergedType;

/// A namespace of one assembly with the types that stand in it. It never changes: a new one shares all children that stay as
/// they are. The types belong to files and assemblies, which whoever keeps the namespace keeps as well.
class NamespaceDefinition final : public base::Object {
public:
    using Namespaces = std::vector<base::Ref<const NamespaceDefinition>>;
    using TypeVector = std::vector<const TypeDefinition*>;

    /// The types are all declarations, in their order. Those of the same name become one merged type.
    NamespaceDefinition(std::u16string fullName, Namespaces children, TypeVector declarations, bool isCaseSensitive);
    ~NamespaceDefinition() override;

    /// Empty for the global namespace, as its full name is.
    std::u16string_view Name() const;
    const std::u16string& FullName() const { return fullName; }

    /// By their names.
    const Namespaces& Children() const { return children; }
    const DefinitionList<TypeDefinition>& Types() const { return types; }
    /// Modules of VB, whose members need no qualification.
    const TypeVector& StandardModules() const { return standardModules; }
    const std::vector<const TypeMemberDefinition*>& ExtensionMethods() const { return extensionMethods; }

    /// Null when there is none of that name.
    const NamespaceDefinition* FindChild(std::u16string_view name, bool isCaseSensitive) const;
    /// For a log: "NamespaceDefinition[FullName=System, 12 TypeDeclarations]".
    std::u16string ToString() const;
    /// The namespace of that full name as seen from this one, which an empty name stands for.
    const NamespaceDefinition* FindNamespace(std::u16string_view name, bool isCaseSensitive) const;

    /// The global namespace after some top-level types have gone and others have come. Null stands for an empty one.
    static base::Ref<const NamespaceDefinition> Exchange(const base::Ref<const NamespaceDefinition>& global,
                                                         const TypeVector& removed, const TypeVector& added,
                                                         bool isCaseSensitive);

private:
    std::u16string fullName;
    Namespaces children;
    TypeVector declarations;
    TypeVector definitions;
    DefinitionList<TypeDefinition> types;
    TypeVector standardModules;
    std::vector<const TypeMemberDefinition*> extensionMethods;
    std::vector<std::unique_ptr<MergedType>> mergedTypes;
};

}  // namespace veltramond::languages::dotnet
