/*
 * Defines the expression nodes that the trees of C# and VB have in common. Each struct names its
 * base, its id and all of its own fields in its AST_NODE line, so a new field has to be entered
 * there as well as declared. Nodes point to their parts, and these pointers start as null: code
 * that walks a tree has to expect a part to be absent. What the two languages write differently,
 * such as `this` and `Me`, ends up in the same node.
 */
#pragma once

#include "veltramond/languages/dotnet/syntax/declarators.h"

namespace veltramond::languages::dotnet {

// Values

struct LiteralExpression final : Expression {
    AST_NODE(LiteralExpression, Expression, DotNetAstNodeId::LiteralExpression, kind, childExpressions)
    LiteralExpressionKind kind = LiteralExpressionKind::None;
    /// The code in a text.
    AstList<Expression*> childExpressions;

    /// As it is written.
    std::u16string StringValue() const { return SourceText(); }
};

/// `this`, `base` and what VB has for them.
struct InstanceExpression final : Expression {
    AST_NODE(InstanceExpression, Expression, DotNetAstNodeId::InstanceExpression, isBaseReference)
    bool isBaseReference = false;
};

/// What a dot without anything before it belongs to in a `With` block of VB.
struct WithTargetExpression final : Expression {
    AST_NODE(WithTargetExpression, Expression, DotNetAstNodeId::WithTargetExpression)
};

// `default(T)`. The bare `default` of C# names no type, which leaves the field null.
struct DefaultValueExpression final : Expression {
    AST_NODE(DefaultValueExpression, Expression, DotNetAstNodeId::DefaultValueExpression, type)
    QualifiedName* type = nullptr;
};

// Holds an expression and not a type, because `nameof(a.Count)` can name a member or a variable as
// well.
struct NameOfExpression final : Expression {
    AST_NODE(NameOfExpression, Expression, DotNetAstNodeId::NameOfExpression, childExpression)
    Expression* childExpression = nullptr;
};

struct SizeOfExpression final : Expression {
    AST_NODE(SizeOfExpression, Expression, DotNetAstNodeId::SizeOfExpression, type)
    QualifiedName* type = nullptr;
};

// `typeof(T)`, in VB `GetType(T)`. VB's `TypeOf x Is T` tests a value and needs a place for it,
// which IsTypeOfExpression has.
struct TypeOfExpression final : Expression {
    AST_NODE(TypeOfExpression, Expression, DotNetAstNodeId::TypeOfExpression, type)
    QualifiedName* type = nullptr;
};

struct XmlNamespaceExpression final : Expression {
    AST_NODE(XmlNamespaceExpression, Expression, DotNetAstNodeId::XmlNamespaceExpression, alias)
    std::u16string_view alias;
};

// Access and calls

struct MemberAccess final : Expression {
    AST_NODE(MemberAccess, Expression, DotNetAstNodeId::MemberAccess, kind, alias, targetExpression, name)
    MemberAccessKind kind = MemberAccessKind::Default;
    /// What stands before "::".
    std::u16string_view alias;
    // Null at the left end of a qualified name: in `global::A.B` the access to B has the access to
    // A as its target, and that one has none.
    Expression* targetExpression = nullptr;
    SimpleName* name = nullptr;
};

/// Also an indexer: `a(b)`, `a[b]`.
struct InvocationExpression final : Expression {
    AST_NODE(InvocationExpression, Expression, DotNetAstNodeId::InvocationExpression, kind, targetExpression, arguments)
    InvocationExpressionKind kind = InvocationExpressionKind::Default;
    Expression* targetExpression = nullptr;
    // Arguments and not plain expressions, since each can carry a name and modifiers, as in `F(x:
    // 1, ref y)`.
    AstList<Argument*> arguments;
};

// New objects

/// Items in braces or, as a collection, in square brackets.
struct InitializerExpression final : Expression {
    AST_NODE(InitializerExpression, Expression, DotNetAstNodeId::InitializerExpression, initializers)
    AstList<Expression*> initializers;
};

struct ObjectCreationExpression final : Expression {
    AST_NODE(ObjectCreationExpression, Expression, DotNetAstNodeId::ObjectCreationExpression, sourceExpression, type,
             arguments, initializer)
    /// Of a copy, `p with { X = 1 }`, what is copied.
    Expression* sourceExpression = nullptr;
    /// Null where the target tells it.
    QualifiedName* type = nullptr;
    AstList<Argument*> arguments;
    // Can stand beside arguments: `new List<int>(4) { 1, 2 }` has one argument here and two items
    // in the initializer.
    InitializerExpression* initializer = nullptr;
};

// `stackalloc int[3]` has a type and a size, while `stackalloc[] { 1, 2 }` has only the
// initializer, so no single field can be relied on.
struct StackAllocationInitializer final : Expression {
    AST_NODE(StackAllocationInitializer, Expression, DotNetAstNodeId::StackAllocationInitializer, type, sizeExpression,
             initializer)
    QualifiedName* type = nullptr;
    Expression* sizeExpression = nullptr;
    InitializerExpression* initializer = nullptr;
};

// One element of a tuple, such as `x: 1` in `(x: 1, 2)`; the second has no name. It is no
// Expression itself, so code that looks for values has to go on to the initializer.
struct TupleLiteralDeclarator final : AstNodeBase {
    AST_NODE(TupleLiteralDeclarator, AstNodeBase, DotNetAstNodeId::TupleLiteralDeclarator, name, initializer)
    SimpleName* name = nullptr;
    Expression* initializer = nullptr;
};

struct TupleLiteralDeclaration final : Expression {
    AST_NODE(TupleLiteralDeclaration, Expression, DotNetAstNodeId::TupleLiteralDeclaration, declarators)
    AstList<TupleLiteralDeclarator*> declarators;
};

// Operations

struct AssignmentExpression final : Expression {
    AST_NODE(AssignmentExpression, Expression, DotNetAstNodeId::AssignmentExpression, leftExpression, operatorKind,
             rightExpression)
    Expression* leftExpression = nullptr;
    /// Applied before the value is stored.
    OperatorKind operatorKind = OperatorKind::None;
    // Only what is written on the right: for `a += 2` this is 2, and the addition is told by
    // operatorKind alone.
    Expression* rightExpression = nullptr;
};

// Precedence shows only in the nesting: `a + b * c` has the product as its right side, `a - b - c`
// has `a - b` as its left.
struct BinaryOperatorExpression final : Expression {
    AST_NODE(BinaryOperatorExpression, Expression, DotNetAstNodeId::BinaryOperatorExpression, leftExpression, operatorKind,
             rightExpression)
    Expression* leftExpression = nullptr;
    OperatorKind operatorKind = OperatorKind::None;
    Expression* rightExpression = nullptr;
};

// No field tells on which side the operator stood, so `++i` and `i++` can differ only by
// operatorKind.
struct UnaryOperatorExpression final : Expression {
    AST_NODE(UnaryOperatorExpression, Expression, DotNetAstNodeId::UnaryOperatorExpression, operatorKind, childExpression)
    OperatorKind operatorKind = OperatorKind::None;
    Expression* childExpression = nullptr;
};

// `c ? a : b`, in VB `If(c, a, b)`. Just one of the two results is evaluated when the code runs.
struct ConditionalExpression final : Expression {
    AST_NODE(ConditionalExpression, Expression, DotNetAstNodeId::ConditionalExpression, conditionExpression, trueExpression,
             falseExpression)
    Expression* conditionExpression = nullptr;
    Expression* trueExpression = nullptr;
    Expression* falseExpression = nullptr;
};

// Parentheses stay in the tree. Code that asks for the kind of an expression has to look through
// this node to see that `(a)` is a name.
struct ParenthesizedExpression final : Expression {
    AST_NODE(ParenthesizedExpression, Expression, DotNetAstNodeId::ParenthesizedExpression, childExpression)
    Expression* childExpression = nullptr;
};

struct AddressOfExpression final : Expression {
    AST_NODE(AddressOfExpression, Expression, DotNetAstNodeId::AddressOfExpression, childExpression)
    Expression* childExpression = nullptr;
};

struct AwaitExpression final : Expression {
    AST_NODE(AwaitExpression, Expression, DotNetAstNodeId::AwaitExpression, childExpression)
    Expression* childExpression = nullptr;
};

// Arithmetic in the child throws on overflow; in an UncheckedExpression it wraps around. The block
// forms, `checked { }` and `unchecked { }`, have ids of their own as statements.
struct CheckedExpression final : Expression {
    AST_NODE(CheckedExpression, Expression, DotNetAstNodeId::CheckedExpression, childExpression)
    Expression* childExpression = nullptr;
};

struct UncheckedExpression final : Expression {
    AST_NODE(UncheckedExpression, Expression, DotNetAstNodeId::UncheckedExpression, childExpression)
    Expression* childExpression = nullptr;
};

struct RefExpression final : Expression {
    AST_NODE(RefExpression, Expression, DotNetAstNodeId::RefExpression, childExpression)
    Expression* childExpression = nullptr;
};

struct ThrowExpression final : Expression {
    AST_NODE(ThrowExpression, Expression, DotNetAstNodeId::ThrowExpression, childExpression)
    Expression* childExpression = nullptr;
};

/// Stands for the type of an expression.
struct ReturnTypeExpression final : Expression {
    AST_NODE(ReturnTypeExpression, Expression, DotNetAstNodeId::ReturnTypeExpression, childExpression)
    Expression* childExpression = nullptr;
};

// Types of values

struct CastExpression final : Expression {
    // The value comes before the type here, though C# writes `(T)x`: the order of the fields is
    // not that of the source.
    AST_NODE(CastExpression, Expression, DotNetAstNodeId::CastExpression, childExpression, type)
    Expression* childExpression = nullptr;
    QualifiedName* type = nullptr;
};

/// Null where the value is of another type: `as`, `TryCast`.
struct TryCastExpression final : Expression {
    AST_NODE(TryCastExpression, Expression, DotNetAstNodeId::TryCastExpression, childExpression, type)
    Expression* childExpression = nullptr;
    QualifiedName* type = nullptr;
};

// Yields whether the value is of the type and declares nothing. `x is string s` also introduces a
// variable and needs the pattern of IsPatternExpression.
struct IsTypeOfExpression final : Expression {
    AST_NODE(IsTypeOfExpression, Expression, DotNetAstNodeId::IsTypeOfExpression, childExpression, type)
    Expression* childExpression = nullptr;
    QualifiedName* type = nullptr;
};

struct IsPatternExpression final : Expression {
    AST_NODE(IsPatternExpression, Expression, DotNetAstNodeId::IsPatternExpression, childExpression, pattern)
    Expression* childExpression = nullptr;
    Pattern* pattern = nullptr;
};

// Code in expressions

struct LambdaExpression final : Expression {
    AST_NODE(LambdaExpression, Expression, DotNetAstNodeId::LambdaExpression, modifiers, parameters, statements)
    Modifiers modifiers = Modifiers::None;
    AstList<ParameterDeclaration*> parameters;
    // The only place for the body, so that of `x => x + 1` also has to be held as a statement.
    AstList<Statement*> statements;
};

/// `delegate { }`
struct AnonymousMethodExpression final : Expression {
    // Has the same fields as LambdaExpression but shares no base with it beyond Expression, so
    // code that handles functions written in place has to treat both.
    AST_NODE(AnonymousMethodExpression, Expression, DotNetAstNodeId::AnonymousMethodExpression, modifiers, parameters,
             statements)
    Modifiers modifiers = Modifiers::None;
    AstList<ParameterDeclaration*> parameters;
    AstList<Statement*> statements;
};

// The order of the operators carries meaning: each works on what the ones before it deliver, and
// `where` can use only variables that were introduced earlier.
struct QueryExpression final : Expression {
    AST_NODE(QueryExpression, Expression, DotNetAstNodeId::QueryExpression, queryOperators)
    AstList<QueryOperator*> queryOperators;
};

// A list, because `var (a, b) = t` declares two variables at once. Their declarators share the
// initializer, and tupleElement is 1 for `a` and 2 for `b`.
struct VariableDeclarationExpression final : Expression {
    AST_NODE(VariableDeclarationExpression, Expression, DotNetAstNodeId::VariableDeclarationExpression, declarators)
    AstList<VariableDeclarator*> declarators;
};

}  // namespace veltramond::languages::dotnet
