#pragma once

#include "veltramond/languages/dotnet/syntax/member_declarations.h"
#include "veltramond/languages/dotnet/syntax/statements.h"
#include "veltramond/languages/dotnet/types/assembly_name.h"
#include "veltramond/languages/dotnet/types/namespace_scope.h"
#include "veltramond/languages/dotnet/types/type_names.h"

#include <string_view>
#include <vector>

namespace veltramond::languages::dotnet {

struct CompilationUnit;
struct NamespaceDeclaration;

/// Turns the declarations of a syntax tree into definitions, which lie in the given arena and keep nothing of the tree. What
/// the names in them stand for is left open, type parameters apart. Unfinished declarations lose only what is missing.
class SourceFileLoader {
public:
    /// The names must live as long as the arena.
    SourceFileLoader(AstArena& arena, std::u16string_view fileKey, const AssemblyName& assemblyName, bool isCaseSensitive)
        : arena(arena), fileKey(fileKey), assemblyName(assemblyName), isCaseSensitive(isCaseSensitive) {}

    struct File {
        const NamespaceScope* scope = nullptr;
        /// All types, each behind those that are nested in it.
        std::vector<const TypeDefinition*> types;
        /// What holds for all files.
        std::vector<Import> globalImports;
    };
    File Load(const CompilationUnit& unit);

    // For a resolver, which may stand in a tree that is newer than the model

    /// A field or an event may declare several members.
    std::vector<const TypeMemberDefinition*> LoadMember(const TypeMemberDeclaration& declaration,
                                                        const TypeDefinition& declaringType);
    /// A local function, as a method of the type around it. The member is the one that it stands in, if any.
    const TypeMemberDefinition& LoadFunction(const LocalFunctionStatement& function, const TypeDefinition& declaringType,
                                             const TypeMemberDefinition* member);
    /// A type that stands in the code of a type or of one of its members.
    const TypeReference& LoadTypeName(const QualifiedName& name, const TypeDefinition& declaringType,
                                      const TypeMemberDefinition* member);

private:
    struct TypeParts;
    /// What is found in a type while it is read.
    struct Found {
        std::vector<const TypeMemberDefinition*> members;
        std::vector<const TypeDefinition*> nestedTypes;
        std::u16string defaultMemberName;
        bool hasExtensionMethod = false;
    };
    /// What methods, local functions, and the methods of interfaces in VB have in common.
    struct MethodParts {
        const ReturnTypeDeclaration* returnType;
        const AstList<TypeParameter*>& typeParameters;
        const AstList<ParameterDeclaration*>& parameters;
    };

    void LoadNamespaceMembers(const AstList<IAstNode*>& nodes, NamespaceScope& scope);
    void LoadNamespace(const NamespaceDeclaration& node, const NamespaceScope& parent);

    const TypeDefinition* LoadType(const TypeDeclaration& node, std::u16string_view name, const NamespaceScope* scope,
                                   const TypeDefinition* declaringType);
    void LoadContents(const TypeDeclaration& node, const TypeParts& parts, TypeDefinition& type);
    void AddInvoke(const DelegateDeclaration& node, const TypeDefinition& type, Found& found);
    void AddImplicitConstructor(const TypeParts& parts, const TypeDefinition& type, Found& found);
    void AddPrimaryMembers(const TypeParts& parts, const TypeDefinition& type, Found& found);

    /// `extension(T receiver) { … }`: its members are those of the type around it.
    void AddExtensions(const ClassDeclaration& block, const TypeDefinition& type, Found& found);

    void AddMember(const TypeMemberDeclaration& node, const TypeDefinition& type, Found& found);
    TypeMemberDefinition& MakeMember(const TypeMemberDeclaration& node, const IAstNode& place, const SimpleName* name,
                                     const TypeDefinition& type, Found& found);
    void AddAccessors(const AstList<AccessorDeclaration*>& accessors, TypeMemberDefinition& property);
    void LoadMethod(const MethodParts& parts, TypeMemberDefinition& method);
    const TypeReference* LoadEventType(const QualifiedName* delegateType, const DelegateDeclaration* declaration,
                                       std::u16string_view eventName, const TypeDefinition& type, Found& found);

    std::span<const TypeParameterDefinition* const> LoadTypeParameters(const AstList<TypeParameter*>& nodes,
                                                                       const TypeDefinition& type,
                                                                       const TypeMemberDefinition* member);
    std::vector<ParameterDefinition> LoadParameters(const AstList<ParameterDeclaration*>& nodes,
                                                    const TypeMemberDefinition& member);
    /// Null when none is written.
    const TypeReference* LoadTypeName(const QualifiedName* name, const TypeDefinition* context);
    void SetReturnType(TypeMemberDefinition& member, const QualifiedName* type);
    SourceFileLocation LocationOf(const IAstNode& node, const SimpleName* name) const;
    void EnterParametersOf(const TypeDefinition& type, const TypeMemberDefinition* member);

    AstArena& arena;
    std::u16string_view fileKey;
    const AssemblyName& assemblyName;
    bool isCaseSensitive;

    File file;
    /// Those that can be named where the loader stands; the innermost are the last.
    std::vector<const TypeParameterDefinition*> typeParameters;
    int depth = 0;
};

}  // namespace veltramond::languages::dotnet
