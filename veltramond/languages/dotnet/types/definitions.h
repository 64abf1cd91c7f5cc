#pragma once

#include "veltramond/languages/dotnet/syntax/names.h"
#include "veltramond/languages/dotnet/syntax/syntax_kinds.h"
#include "veltramond/languages/dotnet/types/definition_list.h"
#include "veltramond/text/model/text_range.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

/// What a project consists of: types, their members, and what these are made of. Definitions come from source files, from
/// assemblies, or from a resolver that puts type arguments into them. They are constant, lie in the arena of whoever made
/// them, and point at each other inside it; into another arena there are only names.
namespace veltramond::languages::dotnet {

struct AssemblyName;
struct NamespaceScope;
struct TypeDefinition;
struct TypeMemberDefinition;
struct TypeParameterDefinition;

enum class TypeDefinitionKind : uint8_t { Unknown, Class, Delegate, Enumeration, Interface, Structure };
enum class TypeMemberDefinitionKind : uint8_t { Unknown, Constructor, Event, Field, Method, Operator, Property };
enum class Access : uint8_t { Private = 1, Assembly = 2, Family = 4, FamilyOrAssembly = 8, Public = 16 };

/// How a type came to be.
enum class TypeForm : uint8_t {
    Declared,
    /// One that is declared in several places, such as a partial class.
    Merged,
    /// A generic one with type arguments.
    Constructed,
    Parameter,
    Array,
    Pointer,
    ByReference,
    Tuple,
    Anonymous,
    /// The delegate that a lambda is.
    AnonymousFunction,
};

struct SourceFileLocation {
    /// That of the source file.
    std::u16string_view key;
    /// The whole declaration.
    text::TextRange textRange;
    /// Where the declared name begins.
    std::optional<int32_t> navigationOffset;
};

/// A type as a signature or a declaration names it. To find its definition: it may be one itself (AsDefinition), its stem
/// may be known, or its name is looked up where it was written (context). Then type arguments and suffixes are put on.
struct TypeReference {
    /// With the type arguments and suffixes, as code writes it. Never null.
    const QualifiedName* qualifiedName = nullptr;
    /// Those of the last identifier.
    std::span<const TypeReference* const> typeArguments;
    /// The type around it when that one has type arguments: List<int> of List<int>.Enumerator.
    const TypeReference* outerType = nullptr;
    /// What the name stands for without type arguments and suffixes, when that is known. That of a definition is itself.
    const TypeDefinition* stem = nullptr;
    /// The type whose code names it: its type parameters, nested types, namespaces and using directives count. Null for a
    /// full name.
    const TypeDefinition* context = nullptr;
    /// Where it lies, when that is known.
    const AssemblyName* assemblyName = nullptr;
    /// How many names it is made of. Type arguments stop growing at SizeLimit, where some code would go on for ever.
    int32_t size = 1;
    bool isDefinition = false;

    static constexpr int32_t SizeLimit = 200;

    /// The definition that it is, or null when it is only a name.
    const TypeDefinition* AsDefinition() const;
    bool IsTypeParameter() const;
    /// The last identifier with the number of its type arguments: "List`1".
    std::u16string Name() const;
    /// For a log: "TypeDefinition[FullName=System.String]".
    std::u16string ToString() const;
};

/// What is known of a type besides what it consists of.
struct TypeFacts {
    /// With the number of type parameters, if it has any: "List`1".
    std::u16string_view name;
    std::u16string_view namespaceName;
    const TypeDefinition* declaringType = nullptr;
    std::span<const TypeParameterDefinition* const> typeParameters;

    TypeForm form = TypeForm::Declared;
    TypeDefinitionKind kind = TypeDefinitionKind::Unknown;
    Access access = Access::Assembly;
    bool isAbstract = false;
    bool isSealed = false;
    /// Editors show it only to those who ask for all.
    bool isAdvanced = false;
    bool isHidden = false;
    bool isObsolete = false;
    /// It declares extension methods.
    bool isExtension = false;
    /// A module of VB, whose members need no qualification.
    bool isStandardModule = false;

    /// Of an array, a pointer or a reference to a variable: what it holds.
    const TypeDefinition* elementType = nullptr;
    int32_t arrayRank = 0;
    /// Of a constructed type or a tuple: the generic definition.
    const TypeDefinition* genericDefinition = nullptr;

    // Only of types in source files
    std::u16string_view documentationComment;
    const NamespaceScope* namespaceScope = nullptr;
    std::span<const SourceFileLocation> sourceFileLocations;
    /// Of a merged type: its declarations.
    std::span<const TypeDefinition* const> parts;
};

/// What a type consists of.
struct TypeContents {
    /// The base class and the interfaces that the declaration names. A parameter's are its constraints.
    std::span<const TypeReference* const> baseTypes;
    DefinitionList<TypeMemberDefinition> members;
    DefinitionList<TypeDefinition> nestedTypes;
};

struct TypeDefinition : TypeReference, TypeFacts {
    TypeDefinition() {
        stem = this;
        isDefinition = true;
    }
    TypeDefinition(const TypeDefinition&) = delete;
    TypeDefinition& operator=(const TypeDefinition&) = delete;

    std::span<const TypeReference* const> BaseTypes() const { return Contents().baseTypes; }
    const DefinitionList<TypeMemberDefinition>& Members() const { return Contents().members; }
    const DefinitionList<TypeDefinition>& NestedTypes() const { return Contents().nestedTypes; }

    /// "System.Collections.Generic.List`1+Enumerator"
    std::u16string FullName() const;
    bool IsGenericTypeDefinition() const { return !typeParameters.empty() && typeArguments.empty(); }
    /// The part of a file whose directives hold for the type: for a merged one, where the location lies, or else
    /// that of its first part. Null for a type of an assembly.
    const NamespaceScope* GetNamespaceScope(const SourceFileLocation* location = nullptr) const;

    /// Filled by whoever makes the definition; all others ask the functions above.
    TypeContents contents;

protected:
    /// A constructed type makes them when somebody asks.
    virtual const TypeContents& Contents() const { return contents; }
};

/// The T of List<T>.
struct TypeParameterDefinition final : TypeDefinition {
    /// Of a generic method. The declaring type is the one around it.
    const TypeMemberDefinition* declaringMember = nullptr;
    int32_t position = 0;
    VarianceAnnotation variance = VarianceAnnotation::Invariant;
    bool hasDefaultConstructorConstraint = false;
    bool hasNotNullableValueTypeConstraint = false;
    bool hasReferenceTypeConstraint = false;
};

struct ParameterDefinition {
    std::u16string_view name;
    /// Null when none is written, as in most lambdas.
    const TypeReference* type = nullptr;
    const TypeMemberDefinition* declaringMember = nullptr;
    bool isByReference = false;
    bool isOutput = false;
    bool isParameterArray = false;
    bool isOptional = false;
    /// The first one of an extension method.
    bool isExtension = false;
    bool isDynamicType = false;

    std::u16string ToString() const;
};

struct TypeMemberDefinition {
    /// That of a constructor is ".ctor", or ".cctor" for the static one; that of an operator "op_Addition".
    std::u16string_view name;
    const TypeDefinition* declaringType = nullptr;
    /// Of a constructor: the declaring type. Null when nothing comes back or the code does not say.
    const TypeReference* returnType = nullptr;
    std::span<const ParameterDefinition> parameters;
    std::span<const TypeParameterDefinition* const> typeParameters;
    /// Of a generic method that was given them.
    std::span<const TypeReference* const> typeArguments;

    TypeMemberDefinitionKind kind = TypeMemberDefinitionKind::Unknown;
    Access access = Access::Private;
    /// Of the accessors of a property, which may have a narrower access than the property itself.
    Access getterAccess = Access::Private;
    Access setterAccess = Access::Private;
    bool isAbstract = false;
    bool isAdvanced = false;
    bool isAsync = false;
    /// An indexer, or what VB calls a default property.
    bool isDefault = false;
    bool isDynamicReturnType = false;
    bool isExtension = false;
    /// It extends a type itself, and not its values: `extension(string) { static … }`. The first parameter only names it.
    bool isExtensionOfType = false;
    bool isFinal = false;
    bool isHidden = false;
    /// The constructor that a type has when it declares none.
    bool isImplicitDefaultConstructor = false;
    bool isLiteral = false;
    bool isObsolete = false;
    bool isOverride = false;
    /// The constructor that stands in the head of its type.
    bool isPrimaryConstructor = false;
    bool isReadOnly = false;
    bool isStatic = false;
    bool isVirtual = false;
    bool isWriteOnly = false;

    /// Seen through type arguments, by another name, or as a method of the type that it extends: the member as it is
    /// declared.
    const TypeMemberDefinition* declaredMember = nullptr;
    /// The type that an extension method is called on.
    const TypeDefinition* extensionType = nullptr;

    // Only of members in source files
    std::u16string_view documentationComment;
    std::optional<SourceFileLocation> sourceFileLocation;

    bool IsGenericMethodDefinition() const { return !typeParameters.empty() && typeArguments.empty(); }
    /// The member as it is declared, which is mostly the member itself.
    const TypeMemberDefinition& Declared() const { return declaredMember ? *declaredMember : *this; }
    std::u16string ToString() const;
};

/// A local variable, or one of a query.
struct VariableDefinition {
    std::u16string_view name;
    const TypeReference* type = nullptr;
    const TypeMemberDefinition* declaringMember = nullptr;
    bool isRangeVariable = false;
    bool isDynamicType = false;

    std::u16string ToString() const;
};

inline const TypeDefinition* TypeReference::AsDefinition() const {
    return isDefinition ? static_cast<const TypeDefinition*>(this) : nullptr;
}
inline bool TypeReference::IsTypeParameter() const {
    return isDefinition && static_cast<const TypeDefinition*>(this)->form == TypeForm::Parameter;
}

}  // namespace veltramond::languages::dotnet
