#pragma once

#include "veltramond/text/parsing/llparser/operation_construction.h"

/// What the grammar cannot say of the trees that it builds. Each of these names the labels that it looks at.
namespace veltramond::languages::python {

struct BinaryOperatorExpression;
struct Expression;

text::parsing::OperatorPrecedence PrecedenceOf(const BinaryOperatorExpression& operation);
/// Of texts that stand side by side.
text::parsing::OperatorPrecedence PrecedenceOfTexts(const BinaryOperatorExpression& operation);

/// A construction that is a mere function of what a production has matched.
class CustomConstruction final : public text::parsing::TreeConstructionNodeBase {
public:
    using Function = text::parsing::IAstNode* (*)(const text::parsing::AstNodeMatchCollection& matches);
    explicit CustomConstruction(Function function) : function(function) {}
    text::parsing::IAstNode* CreateNode(const text::parsing::AstNodeMatchCollection& matches) const override {
        return function(matches);
    }

private:
    Function function;
};

// Brackets and lists

/// The `first` value, or a tuple with `more` where a comma follows it.
text::parsing::IAstNode* MakeList(const text::parsing::AstNodeMatchCollection& matches);
/// The same in parentheses, which make a tuple of nothing and a generator of a comprehension.
text::parsing::IAstNode* MakeParentheses(const text::parsing::AstNodeMatchCollection& matches);
/// A set or a dictionary of the `items`.
text::parsing::IAstNode* MakeBraces(const text::parsing::AstNodeMatchCollection& matches);
/// The first of the `items` that is a mere value while others have keys; else null.
const Expression* FindItemWithoutKey(const text::parsing::AstNodeMatchCollection& matches);
/// From `lower`, `upper` and `stride` with their colons, `colon1` and `colon2`. Without a colon, the value alone.
text::parsing::IAstNode* MakeSliceItem(const text::parsing::AstNodeMatchCollection& matches);
/// An index or a slice, by its `items`.
text::parsing::IAstNode* MakeSubscript(const text::parsing::AstNodeMatchCollection& matches);
/// From a `value`, and another one behind the `sign` when the first is its name.
text::parsing::IAstNode* MakeArgument(const text::parsing::AstNodeMatchCollection& matches);
/// From a `value` with a star, which a comprehension may go through.
text::parsing::IAstNode* MakeStarredArgument(const text::parsing::AstNodeMatchCollection& matches);
/// The value of the `argument`, if it names a base class.
text::parsing::IAstNode* MakeBaseClass(const text::parsing::AstNodeMatchCollection& matches);

// Statements

/// The `body`, from the end of the `colon` on. It is there even when it is empty.
text::parsing::IAstNode* MakeSuite(const text::parsing::AstNodeMatchCollection& matches);
/// From the value `left` and the assignments `right` of it.
text::parsing::IAstNode* MakeExpressionStatement(const text::parsing::AstNodeMatchCollection& matches);
/// From the `items` and the `body`.
text::parsing::IAstNode* MakeWithStatement(const text::parsing::AstNodeMatchCollection& matches);
/// From the `value`, which may be anything.
text::parsing::IAstNode* MakeDecorator(const text::parsing::AstNodeMatchCollection& matches);

}  // namespace veltramond::languages::python
