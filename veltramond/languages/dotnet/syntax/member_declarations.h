/*
 * Syntax tree nodes for what C# and VB types contain, from fields and methods to the bodiless
 * members of VB interfaces. A declaration holds the parts of its header itself and reaches its
 * statements or accessors through a separate body node. Concrete members answer Kind(), by which
 * code that holds a TypeMemberDeclaration tells them apart; accessors, bodies and buffer
 * declarators derive from AstNodeBase and are reached through their member. Pointers start out
 * null and lists empty until the node is filled in. Each node names its own fields in AST_NODE, so
 * a new field belongs in both places.
 */
#pragma once

#include "veltramond/languages/dotnet/syntax/type_declarations.h"

namespace veltramond::languages::dotnet {

// Accessors of properties and events

struct AccessorBody final : AstNodeBase {
    AST_NODE(AccessorBody, AstNodeBase, DotNetAstNodeId::AccessorBody, statements)
    AstList<Statement*> statements;
};

// Carries modifiers and attributes of its own because it derives from AstNodeBase and not from
// TypeMemberDeclaration: in C#, `private set` narrows one accessor and not the property.
struct AccessorDeclaration final : AstNodeBase {
    AST_NODE(AccessorDeclaration, AstNodeBase, DotNetAstNodeId::AccessorDeclaration, kind, modifiers, attributeSections,
             parameters, body)
    AccessorKind kind = AccessorKind::Get;
    Modifiers modifiers = Modifiers::None;
    AstList<AttributeSection*> attributeSections;
    AstList<ParameterDeclaration*> parameters;
    // Null is distinct from a body without statements: C# tells `get;` from `get { }`.
    AccessorBody* body = nullptr;
};

struct PropertyBody final : AstNodeBase {
    AST_NODE(PropertyBody, AstNodeBase, DotNetAstNodeId::PropertyBody, accessors)
    AstList<AccessorDeclaration*> accessors;
};

struct EventBody final : AstNodeBase {
    AST_NODE(EventBody, AstNodeBase, DotNetAstNodeId::EventBody, accessors)
    AstList<AccessorDeclaration*> accessors;
};

// Members of classes and structures, and in C# also of interfaces

struct FieldDeclaration final : TypeMemberDeclaration {
    // One declaration can introduce several variables: `int a, b = 1;` has two declarators. The
    // names are therefore found there and not on the member.
    AST_NODE(FieldDeclaration, TypeMemberDeclaration, DotNetAstNodeId::FieldDeclaration, declarators)
    AstList<VariableDeclarator*> declarators;

    TypeMemberDeclarationKind Kind() const override { return TypeMemberDeclarationKind::Field; }
};

struct ConstructorBody final : AstNodeBase {
    AST_NODE(ConstructorBody, AstNodeBase, DotNetAstNodeId::ConstructorBody, statements)
    AstList<Statement*> statements;
};

struct ConstructorDeclaration final : TypeMemberDeclaration {
    // The name is a field of this type, since the base is TypeMemberDeclaration and not
    // NamedTypeMember as for methods.
    AST_NODE(ConstructorDeclaration, TypeMemberDeclaration, DotNetAstNodeId::ConstructorDeclaration, name, parameters,
             initializerKind, initializerArguments, body)
    SimpleName* name = nullptr;
    AstList<ParameterDeclaration*> parameters;
    /// Which constructor it calls first, and with what.
    ConstructorInitializerKind initializerKind = ConstructorInitializerKind::None;
    AstList<Argument*> initializerArguments;
    ConstructorBody* body = nullptr;

    TypeMemberDeclarationKind Kind() const override { return TypeMemberDeclarationKind::Constructor; }
};

struct MethodBody final : AstNodeBase {
    AST_NODE(MethodBody, AstNodeBase, DotNetAstNodeId::MethodBody, statements)
    AstList<Statement*> statements;
};

struct MethodDeclaration final : NamedTypeMember {
    // `name` is listed here but declared in NamedTypeMember. It stands between the return type and
    // the type parameters, as in C# source.
    AST_NODE(MethodDeclaration, NamedTypeMember, DotNetAstNodeId::MethodDeclaration, returnType, name, typeParameters,
             parameters, implements, handles, body)
    ReturnTypeDeclaration* returnType = nullptr;
    AstList<TypeParameter*> typeParameters;
    AstList<ParameterDeclaration*> parameters;
    /// The members of interfaces that it stands for.
    AstList<QualifiedName*> implements;
    /// The events that call it.
    AstList<QualifiedName*> handles;
    // Null for a method without a body, such as an abstract one; an empty `{ }` is a MethodBody
    // with no statements.
    MethodBody* body = nullptr;

    TypeMemberDeclarationKind Kind() const override { return TypeMemberDeclarationKind::Method; }
};

struct OperatorBody final : AstNodeBase {
    AST_NODE(OperatorBody, AstNodeBase, DotNetAstNodeId::OperatorBody, statements)
    AstList<Statement*> statements;
};

struct OperatorDeclaration final : TypeMemberDeclaration {
    // An operator has no name: operatorKind says which one it is, and None is merely the value
    // before it is set. In a C# conversion such as `implicit operator int(A a)` the return type is
    // the target of the conversion.
    AST_NODE(OperatorDeclaration, TypeMemberDeclaration, DotNetAstNodeId::OperatorDeclaration, returnType, operatorKind,
             parameters, body)
    ReturnTypeDeclaration* returnType = nullptr;
    OperatorKind operatorKind = OperatorKind::None;
    AstList<ParameterDeclaration*> parameters;
    OperatorBody* body = nullptr;

    TypeMemberDeclarationKind Kind() const override { return TypeMemberDeclarationKind::Operator; }
};

/// Also an indexer, which has parameters.
struct PropertyDeclaration final : NamedTypeMember {
    AST_NODE(PropertyDeclaration, NamedTypeMember, DotNetAstNodeId::PropertyDeclaration, type, name, parameters, initializer,
             implements, body)
    ReturnTypeDeclaration* type = nullptr;
    // Empty for an ordinary property; `this[int row, int column]` has two.
    AstList<ParameterDeclaration*> parameters;
    // The value after the accessors in `int Count { get; } = 5;`. It belongs to the property
    // itself, so it is not found in the body.
    Expression* initializer = nullptr;
    AstList<QualifiedName*> implements;
    PropertyBody* body = nullptr;

    TypeMemberDeclarationKind Kind() const override { return TypeMemberDeclarationKind::Property; }
};

/// Its type is a delegate, or is declared together with it.
struct EventDeclaration final : TypeMemberDeclaration {
    // Either delegateType names an existing delegate, as in `event EventHandler Changed;`, or
    // delegateDeclaration holds one that the event itself introduces, as VB allows with `Event
    // Changed(count As Integer)`. Check both for null before use.
    AST_NODE(EventDeclaration, TypeMemberDeclaration, DotNetAstNodeId::EventDeclaration, delegateType, delegateDeclaration,
             declarators, implements, body)
    QualifiedName* delegateType = nullptr;
    DelegateDeclaration* delegateDeclaration = nullptr;
    // `event EventHandler Opened, Closed;` declares two events in one member, so code that looks
    // for an event by name has to go through this list.
    AstList<VariableDeclarator*> declarators;
    AstList<QualifiedName*> implements;
    // Null for an event without written accessors; otherwise it holds those such as `add` and
    // `remove`.
    EventBody* body = nullptr;

    TypeMemberDeclarationKind Kind() const override { return TypeMemberDeclarationKind::Event; }
};

/// `fixed int items[4];`
struct FixedSizeBufferDeclarator final : AstNodeBase {
    // The element type is kept per declarator, and the declaration around it has none. For `fixed
    // int a[4], b[8];` there are two declarators, each with a type, a name and a size.
    AST_NODE(FixedSizeBufferDeclarator, AstNodeBase, DotNetAstNodeId::FixedSizeBufferDeclarator, type, name, sizeExpression)
    QualifiedName* type = nullptr;
    SimpleName* name = nullptr;
    // An expression and not a number, because the size may be a constant expression such as `Size
    // * 2`. Whoever needs the number has to evaluate it.
    Expression* sizeExpression = nullptr;
};

struct FixedSizeBufferDeclaration final : TypeMemberDeclaration {
    AST_NODE(FixedSizeBufferDeclaration, TypeMemberDeclaration, DotNetAstNodeId::FixedSizeBufferDeclaration, declarators)
    AstList<FixedSizeBufferDeclarator*> declarators;

    TypeMemberDeclarationKind Kind() const override { return TypeMemberDeclarationKind::FixedSizeBuffer; }
};

// Members of interfaces in VB

struct InterfaceMemberDeclaration : NamedTypeMember {
    // Common base that adds no fields and leaves Kind() to the types below. It does not list
    // `name` either: each of them puts it at its own place among its fields.
    AST_NODE(InterfaceMemberDeclaration, NamedTypeMember, DotNetAstNodeId::InterfaceMemberDeclaration)
};

// Unlike EventDeclaration it has a single name in place of declarators, and no body.
struct InterfaceEventDeclaration final : InterfaceMemberDeclaration {
    AST_NODE(InterfaceEventDeclaration, InterfaceMemberDeclaration, DotNetAstNodeId::InterfaceEventDeclaration, delegateType,
             delegateDeclaration, name)
    QualifiedName* delegateType = nullptr;
    DelegateDeclaration* delegateDeclaration = nullptr;

    TypeMemberDeclarationKind Kind() const override { return TypeMemberDeclarationKind::InterfaceEvent; }
};

struct InterfaceMethodDeclaration final : InterfaceMemberDeclaration {
    AST_NODE(InterfaceMethodDeclaration, InterfaceMemberDeclaration, DotNetAstNodeId::InterfaceMethodDeclaration, returnType,
             name, typeParameters, parameters)
    ReturnTypeDeclaration* returnType = nullptr;
    AstList<TypeParameter*> typeParameters;
    AstList<ParameterDeclaration*> parameters;

    // Differs from the kind of MethodDeclaration, so code that treats all methods alike has to
    // handle both kinds.
    TypeMemberDeclarationKind Kind() const override { return TypeMemberDeclarationKind::InterfaceMethod; }
};

// An accessor without body, parameters or modifiers, hence a type apart from AccessorDeclaration.
struct InterfaceAccessorDeclaration final : AstNodeBase {
    AST_NODE(InterfaceAccessorDeclaration, AstNodeBase, DotNetAstNodeId::InterfaceAccessorDeclaration, kind,
             attributeSections)
    AccessorKind kind = AccessorKind::Get;
    AstList<AttributeSection*> attributeSections;
};

struct InterfacePropertyDeclaration final : InterfaceMemberDeclaration {
    AST_NODE(InterfacePropertyDeclaration, InterfaceMemberDeclaration, DotNetAstNodeId::InterfacePropertyDeclaration, type,
             name, parameters, accessors)
    ReturnTypeDeclaration* type = nullptr;
    AstList<ParameterDeclaration*> parameters;
    // The accessors hang directly on the property, with no PropertyBody between them.
    AstList<InterfaceAccessorDeclaration*> accessors;

    TypeMemberDeclarationKind Kind() const override { return TypeMemberDeclarationKind::InterfaceProperty; }
};

}  // namespace veltramond::languages::dotnet
