#pragma once

#include "veltramond/languages/dotnet/syntax/names.h"
#include "veltramond/languages/dotnet/syntax/syntax_kinds.h"

namespace veltramond::languages::dotnet {

// What declarations, statements and expressions are made of

/// One value that a call gets.
struct Argument final : AstNodeBase {
    AST_NODE(Argument, AstNodeBase, DotNetAstNodeId::Argument, name, modifiers, expression)
    std::u16string_view name;
    ParameterModifiers modifiers = ParameterModifiers::None;
    Expression* expression = nullptr;
};

struct AttributeArgument final : AstNodeBase {
    AST_NODE(AttributeArgument, AstNodeBase, DotNetAstNodeId::AttributeArgument, name, expression)
    std::u16string_view name;
    Expression* expression = nullptr;
};

struct Attribute final : AstNodeBase {
    AST_NODE(Attribute, AstNodeBase, DotNetAstNodeId::Attribute, target, type, arguments)
    AttributeTargetKind target = AttributeTargetKind::Default;
    QualifiedName* type = nullptr;
    AstList<AttributeArgument*> arguments;
};

struct AttributeSection final : AstNodeBase {
    AST_NODE(AttributeSection, AstNodeBase, DotNetAstNodeId::AttributeSection, attributes)
    AstList<Attribute*> attributes;
};

struct ParameterDeclaration final : AstNodeBase {
    AST_NODE(ParameterDeclaration, AstNodeBase, DotNetAstNodeId::ParameterDeclaration, attributeSections, modifiers, name,
             type, initializer)
    AstList<AttributeSection*> attributeSections;
    ParameterModifiers modifiers = ParameterModifiers::None;
    SimpleName* name = nullptr;
    QualifiedName* type = nullptr;
    Expression* initializer = nullptr;
};

struct ReturnTypeDeclaration final : AstNodeBase {
    AST_NODE(ReturnTypeDeclaration, AstNodeBase, DotNetAstNodeId::ReturnTypeDeclaration, attributeSections, type)
    AstList<AttributeSection*> attributeSections;
    QualifiedName* type = nullptr;
};

struct TypeParameter final : AstNodeBase {
    AST_NODE(TypeParameter, AstNodeBase, DotNetAstNodeId::TypeParameter, attributeSections, varianceAnnotation,
             hasDefaultConstructorConstraint, hasNotNullableValueTypeConstraint, hasReferenceTypeConstraint, name,
             typeConstraints)
    AstList<AttributeSection*> attributeSections;
    VarianceAnnotation varianceAnnotation = VarianceAnnotation::Invariant;
    bool hasDefaultConstructorConstraint = false;
    bool hasNotNullableValueTypeConstraint = false;
    bool hasReferenceTypeConstraint = false;
    std::u16string_view name;
    AstList<QualifiedName*> typeConstraints;
};

/// A field or a local variable. Several that are declared together share their type, and those that take a tuple apart also
/// their initializer: such a node names the last of them as its parent.
struct VariableDeclarator final : AstNodeBase {
    AST_NODE(VariableDeclarator, AstNodeBase, DotNetAstNodeId::VariableDeclarator, kind, tupleElement, type, name,
             initializer)
    VariableDeclaratorKind kind = VariableDeclaratorKind::Default;
    /// Which element of the initializer's value the variable gets, from 1 on; 0 when it gets all of it.
    int32_t tupleElement = 0;
    QualifiedName* type = nullptr;
    SimpleName* name = nullptr;
    Expression* initializer = nullptr;
};

}  // namespace veltramond::languages::dotnet
