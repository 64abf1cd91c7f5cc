#pragma once

#include "veltramond/text/parsing/llparser/operation_construction.h"

/// What the grammar cannot say of the trees that it builds.
namespace veltramond::languages::javascript {

struct BinaryOperatorExpression;

text::parsing::OperatorPrecedence PrecedenceOf(const BinaryOperatorExpression& operation);

/// From the `loop` that its parentheses make, with the `first` expression in them and the `statement` behind.
class LoopConstruction final : public text::parsing::TreeConstructionNodeBase {
public:
    text::parsing::IAstNode* CreateNode(const text::parsing::AstNodeMatchCollection& matches) const override;
};

/// From the only `parameter`, or the `parameters`, and the `body`, which may be a value.
class ArrowFunctionConstruction final : public text::parsing::TreeConstructionNodeBase {
public:
    text::parsing::IAstNode* CreateNode(const text::parsing::AstNodeMatchCollection& matches) const override;
};

}  // namespace veltramond::languages::javascript
