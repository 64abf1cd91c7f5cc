#pragma once

#include "text/parsing/llparser/tree_construction_node.h"

/// How the nodes of operations are put together whose operands come in another order than they nest.
namespace veltramond::languages::javascript {

/// From `exp` and what follows it (calls, members, increments, assignments): each takes all that stands before it. The rest
/// is a node, or a list of them.
class ChainConstruction final : public text::parsing::TreeConstructionNodeBase {
public:
    explicit ChainConstruction(bool isRestList) : isRestList(isRestList) {}
    text::parsing::IAstNode* CreateNode(const text::parsing::AstNodeMatchCollection& matches) const override;

private:
    bool isRestList;
};

/// From `exp` and a list of operators with their right operands: the tighter an operator binds, the deeper it lies.
class BinaryOperationConstruction final : public text::parsing::TreeConstructionNodeBase {
public:
    text::parsing::IAstNode* CreateNode(const text::parsing::AstNodeMatchCollection& matches) const override;
};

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
