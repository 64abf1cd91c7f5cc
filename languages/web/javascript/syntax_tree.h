#pragma once

#include "base/type.h"
#include "text/parsing/ast_arena.h"
#include "text/parsing/ast_node.h"

#include <string>
#include <vector>

/// The nodes that JSON's trees are made of. They keep the texts of their tokens; escapes are read when somebody asks.
namespace veltramond::languages::javascript {

enum class JavaScriptAstNodeId {
    ArrayInitializerExpression = 13002,
    Expression = 13012,
    LiteralExpression = 13023,
    ObjectInitializerExpression = 13026,
    PropertyDeclaration = 13029,
    SimpleName = 13032,
};

enum class LiteralExpressionKind {
    None,
    Null,
    Boolean,
    DecimalInteger,
    HexadecimalInteger,
    Real,
    SingleQuoteString,
    DoubleQuoteString,
    RegularExpression,
};

struct Expression : text::parsing::AstNodeBase {
    AST_NODE(Expression, AstNodeBase, JavaScriptAstNodeId::Expression)
};

struct LiteralExpression final : Expression {
    AST_NODE(LiteralExpression, Expression, JavaScriptAstNodeId::LiteralExpression, kind, text)
    LiteralExpressionKind kind = LiteralExpressionKind::None;
    text::parsing::AstText text;

    /// The characters that a text in double quotes stands for; of others, the text as it is.
    std::u16string StringValue() const;
};

struct SimpleName final : Expression {
    AST_NODE(SimpleName, Expression, JavaScriptAstNodeId::SimpleName, text)
    text::parsing::AstText text;

    /// Without quotes and escapes.
    std::u16string Text() const;
};

struct ArrayInitializerExpression final : Expression {
    AST_NODE(ArrayInitializerExpression, Expression, JavaScriptAstNodeId::ArrayInitializerExpression, initializers)
    std::vector<Expression*> initializers;
};

struct PropertyDeclaration final : text::parsing::AstNodeBase {
    AST_NODE(PropertyDeclaration, AstNodeBase, JavaScriptAstNodeId::PropertyDeclaration, name, initializer)
    Expression* name = nullptr;
    Expression* initializer = nullptr;
};

struct ObjectInitializerExpression final : Expression {
    AST_NODE(ObjectInitializerExpression, Expression, JavaScriptAstNodeId::ObjectInitializerExpression, members)
    std::vector<PropertyDeclaration*> members;
};

/// What a JSON text in double quotes stands for. Escapes that are none are dropped.
std::u16string UnescapeString(std::u16string_view text);

}  // namespace veltramond::languages::javascript

ENUMERATION(veltramond::languages::javascript::LiteralExpressionKind, u"LiteralExpressionKind", {u"None", 0}, {u"Null", 1},
            {u"Boolean", 2}, {u"DecimalInteger", 3}, {u"HexadecimalInteger", 4}, {u"Real", 5}, {u"SingleQuoteString", 6},
            {u"DoubleQuoteString", 7}, {u"RegularExpression", 8})
