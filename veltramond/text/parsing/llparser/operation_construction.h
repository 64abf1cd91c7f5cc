#pragma once

#include "veltramond/text/parsing/llparser/ast_node_field.h"
#include "veltramond/text/parsing/llparser/tree_construction_node.h"

#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

/// How operations get operands that nest in another order than they stand in the text. Their rules match a flat list of
/// parts: however long it is, it needs no deeper stack.
namespace veltramond::text::parsing {

/// A field that holds an operand, such as `&Call::target`, and the kind of node that has it.
struct OperandField {
    template <class TOperation, class TOperand>
    explicit OperandField(TOperand* TOperation::*field)
        : nodeId(TOperation().Id()), field(std::make_unique<AstNodeFieldOf<TOperation, TOperand*>>(field)) {
        static_assert(std::is_final_v<TOperation>, "The kind of node tells the field, so each has a field of its own.");
    }

    int32_t nodeId;
    std::unique_ptr<const AstNodeField> field;
};

/// Builds a chain such as `a.b(c)[d]`: each part takes all that stands before it as its operand.
///
///     access = value[u"first"] + part.ZeroOrMore()[u"parts"] >
///              Make<ChainConstruction>(AstFrom(u"first"), AstChildrenFrom(u"parts"), &Member::target, &Call::target)
class ChainConstruction final : public ParentTreeConstructionNodeBase {
public:
    template <class... Fields>
    ChainConstruction(TreeConstructionNodeBase& first, TreeConstructionNodeBase& parts, Fields... operands)
        : ParentTreeConstructionNodeBase({&first, &parts}) {
        (fields.push_back(OperandField(operands)), ...);
    }

    IAstNode* CreateNode(const AstNodeMatchCollection& matches) const override;
    std::u16string ToEbnfString() const override { return u"chain(" + ChildrenToEbnfString(ChildNodes()) + u")"; }

private:
    std::vector<OperandField> fields;
};

/// The higher the level, the tighter an operator binds. Those of one level group from the left, or from the right.
struct OperatorPrecedence {
    int32_t level;
    bool isRightFirst = false;
};

/// Nests binary operations such as `a + b * c` by their operators. Each part is an operation with its right operand.
///
///     sum = value[u"first"] + part.ZeroOrMore()[u"parts"] >
///           Make<BinaryOperationConstruction>(AstFrom(u"first"), AstChildrenFrom(u"parts"), &Binary::left, &Binary::right,
///                                             PrecedenceOf)
class BinaryOperationConstruction final : public ParentTreeConstructionNodeBase {
public:
    template <class TOperation, class TOperand>
    BinaryOperationConstruction(TreeConstructionNodeBase& first, TreeConstructionNodeBase& parts,
                                TOperand* TOperation::*left, TOperand* TOperation::*right,
                                OperatorPrecedence (*precedenceOf)(const TOperation&))
        : ParentTreeConstructionNodeBase({&first, &parts}),
          left(left),
          right(right),
          precedenceOf([precedenceOf](const IAstNode& operation) {
              return precedenceOf(static_cast<const TOperation&>(operation));
          }) {}

    IAstNode* CreateNode(const AstNodeMatchCollection& matches) const override;
    std::u16string ToEbnfString() const override { return u"operations(" + ChildrenToEbnfString(ChildNodes()) + u")"; }

private:
    OperandField left, right;
    std::function<OperatorPrecedence(const IAstNode&)> precedenceOf;
};

}  // namespace veltramond::text::parsing
