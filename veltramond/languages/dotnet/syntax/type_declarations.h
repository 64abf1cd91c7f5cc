/*
 * Declares the syntax tree nodes for types in .NET source: classes, structures, interfaces,
 * delegates and enumerations, with the bodies that hold their members. Each type takes
 * documentation, attributes and modifiers from DecoratedMember, and its Kind tells which final
 * type it is. A body is a node of its own, so the way from a type to its members leads through
 * body, which can be null. Pointers to children are plain, start as null and are not freed here.
 */
#pragma once

#include "veltramond/languages/dotnet/syntax/declarators.h"

namespace veltramond::languages::dotnet {

/// The documentation of a type or a member: lines that begin with three slashes, or with three quotes in VB.
struct DocumentationComment final : AstNodeBase {
    AST_NODE(DocumentationComment, AstNodeBase, DotNetAstNodeId::DocumentationComment)

    /// What stands behind the delimiters, line by line.
    std::u16string Text() const;
};

// Shared by all types and members

/// What stands before a declaration. A grammar adds it when the declaration is there:
///
///     AstFrom<DecoratedMember>(u"declaration").AppendToProperty(&DecoratedMember::modifiers, AstChildrenFrom(u"modifiers"))
struct DecoratedMember : AstNodeBase {
    AST_NODE(DecoratedMember, AstNodeBase, DotNetAstNodeId::DecoratedMember, modifiers)
    DocumentationComment* documentationComment = nullptr;
    AstList<AttributeSection*> attributeSections;
    Modifiers modifiers = Modifiers::None;
};

// Stays abstract: each final type answers Kind with a constant, so code that holds a
// TypeDeclaration can choose a case before it casts.
struct TypeDeclaration : DecoratedMember {
    AST_NODE(TypeDeclaration, DecoratedMember, DotNetAstNodeId::TypeDeclaration, name, documentationComment,
             attributeSections)
    SimpleName* name = nullptr;

    virtual TypeDeclarationKind Kind() const = 0;
};

struct TypeMemberDeclaration : DecoratedMember {
    AST_NODE(TypeMemberDeclaration, DecoratedMember, DotNetAstNodeId::TypeMemberDeclaration, documentationComment,
             attributeSections)

    virtual TypeMemberDeclarationKind Kind() const = 0;
};

/// A member with one simple name.
struct NamedTypeMember : TypeMemberDeclaration {
    // Does not list its name here. EnumerationMemberDeclaration lists it itself, ahead of its
    // initializer.
    AST_NODE(NamedTypeMember, TypeMemberDeclaration, DotNetAstNodeId::NamedTypeMember)
    SimpleName* name = nullptr;
};

// Types

struct ClassBody final : AstNodeBase {
    // The list takes any node, so a reader must check what each one is before a cast.
    AST_NODE(ClassBody, AstNodeBase, DotNetAstNodeId::ClassBody, members)
    AstList<IAstNode*> members;
};

struct ClassDeclaration final : TypeDeclaration {
    AST_NODE(ClassDeclaration, TypeDeclaration, DotNetAstNodeId::ClassDeclaration, isRecord, typeParameters, parameters,
             baseTypes, body)
    bool isRecord = false;
    AstList<TypeParameter*> typeParameters;
    /// Of its primary constructor.
    AstList<ParameterDeclaration*> parameters;
    // Base class and interfaces share one list. In C#, "class A : B, C" does not show whether B is
    // a class; that takes resolving the name.
    AstList<QualifiedName*> baseTypes;
    // Null until it is set: "record Point(int X, int Y);" has no braces to fill it.
    ClassBody* body = nullptr;

    TypeDeclarationKind Kind() const override { return TypeDeclarationKind::Class; }
    /// Whether it is a module of VB, whose members need no qualification.
    bool IsStandardModule() const;
};

struct StructureBody final : AstNodeBase {
    AST_NODE(StructureBody, AstNodeBase, DotNetAstNodeId::StructureBody, members)
    AstList<IAstNode*> members;
};

struct StructureDeclaration final : TypeDeclaration {
    AST_NODE(StructureDeclaration, TypeDeclaration, DotNetAstNodeId::StructureDeclaration, isRecord, typeParameters,
             parameters, baseTypes, body)
    bool isRecord = false;
    AstList<TypeParameter*> typeParameters;
    /// Of its primary constructor.
    AstList<ParameterDeclaration*> parameters;
    AstList<QualifiedName*> baseTypes;
    StructureBody* body = nullptr;

    TypeDeclarationKind Kind() const override { return TypeDeclarationKind::Structure; }
};

struct InterfaceBody final : AstNodeBase {
    AST_NODE(InterfaceBody, AstNodeBase, DotNetAstNodeId::InterfaceBody, members)
    AstList<IAstNode*> members;
};

// Has neither isRecord nor parameters, as an interface can be no record and has no primary
// constructor.
struct InterfaceDeclaration final : TypeDeclaration {
    AST_NODE(InterfaceDeclaration, TypeDeclaration, DotNetAstNodeId::InterfaceDeclaration, typeParameters, baseTypes, body)
    AstList<TypeParameter*> typeParameters;
    AstList<QualifiedName*> baseTypes;
    InterfaceBody* body = nullptr;

    TypeDeclarationKind Kind() const override { return TypeDeclarationKind::Interface; }
};

// Has no body and no base types: the signature is all that the source gives. Its parameters are
// those of a call, not of a constructor.
struct DelegateDeclaration final : TypeDeclaration {
    AST_NODE(DelegateDeclaration, TypeDeclaration, DotNetAstNodeId::DelegateDeclaration, returnType, typeParameters,
             parameters)
    ReturnTypeDeclaration* returnType = nullptr;
    AstList<TypeParameter*> typeParameters;
    AstList<ParameterDeclaration*> parameters;

    TypeDeclarationKind Kind() const override { return TypeDeclarationKind::Delegate; }
};

struct EnumerationMemberDeclaration final : NamedTypeMember {
    AST_NODE(EnumerationMemberDeclaration, NamedTypeMember, DotNetAstNodeId::EnumerationMemberDeclaration, name, initializer)
    Expression* initializer = nullptr;

    // Source writes no modifiers on the value of an enumeration, yet it is reached through its
    // type and cannot be assigned. With both set here, code that goes by modifiers needs no
    // special case.
    EnumerationMemberDeclaration() { modifiers = Modifiers::Static | Modifiers::ReadOnly; }
    TypeMemberDeclarationKind Kind() const override { return TypeMemberDeclarationKind::EnumerationMember; }
};

struct EnumerationBody final : AstNodeBase {
    AST_NODE(EnumerationBody, AstNodeBase, DotNetAstNodeId::EnumerationBody, members)
    AstList<EnumerationMemberDeclaration*> members;
};

struct EnumerationDeclaration final : TypeDeclaration {
    // Null when the source names no type, as in "enum Color { Red }"; C# then takes int.
    AST_NODE(EnumerationDeclaration, TypeDeclaration, DotNetAstNodeId::EnumerationDeclaration, baseType, body)
    QualifiedName* baseType = nullptr;
    EnumerationBody* body = nullptr;

    TypeDeclarationKind Kind() const override { return TypeDeclarationKind::Enumeration; }
};

}  // namespace veltramond::languages::dotnet
