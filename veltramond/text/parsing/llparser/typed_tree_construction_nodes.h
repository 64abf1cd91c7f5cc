#pragma once

#include "veltramond/text/parsing/llparser/property_construction_nodes.h"
#include "veltramond/text/parsing/llparser/tree_construction_node.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace veltramond::text::parsing {

/// What construction needs to know of a language's node class.
struct AstNodeClass {
    using Maker = IAstNode& (*)(const AstNodeMatchCollection& matches);

    std::u16string_view name;
    bool (*isInstance)(const IAstNode& node);
    /// Null for an abstract class.
    Maker make;

    template <class TNode>
    static const AstNodeClass& Of() {
        static constexpr AstNodeClass nodeClass{
            TNode::NodeName,
            [](const IAstNode& node) { return dynamic_cast<const TNode*>(&node) != nullptr; },
            MakerOf<TNode>(),
        };
        return nodeClass;
    }

private:
    template <class TNode>
    static constexpr Maker MakerOf() {
        if constexpr (std::is_abstract_v<TNode>) {
            return nullptr;
        } else {
            return [](const AstNodeMatchCollection& matches) -> IAstNode& { return matches.Make<TNode>(); };
        }
    }
};

/// The base of construction nodes that deal with one node class and fill its fields, in the order in which they were told.
class TypedTreeConstructionNodeBase : public TreeConstructionNodeBase {
public:
    void AddProperty(PropertyConstructionNodeBase& property) { properties.push_back(&property); }
    std::vector<GrammarNode*> Children() const override { return {properties.begin(), properties.end()}; }

protected:
    explicit TypedTreeConstructionNodeBase(const AstNodeClass& nodeClass) : nodeClass(nodeClass) {}
    ~TypedTreeConstructionNodeBase() = default;

    const AstNodeClass& NodeClass() const { return nodeClass; }
    IAstNode& MakeNode(const AstNodeMatchCollection& matches) const;
    void UpdateProperties(IAstNode& node, const AstNodeMatchCollection& matches) const;
    std::u16string PropertiesToEbnfString() const;

private:
    const AstNodeClass& nodeClass;
    std::vector<PropertyConstructionNodeBase*> properties;
};

/// Builds a node of the class.
class TypedTreeConstructionNode final : public TypedTreeConstructionNodeBase {
public:
    explicit TypedTreeConstructionNode(const AstNodeClass& nodeClass) : TypedTreeConstructionNodeBase(nodeClass) {}
    IAstNode* CreateNode(const AstNodeMatchCollection& matches) const override { return &MakeNode(matches); }
    std::u16string ToEbnfString() const override;
};

/// Takes the labeled node. Its fields are filled when it is of the class.
class LabeledTypedTreeConstructionNode final : public TypedTreeConstructionNodeBase {
public:
    LabeledTypedTreeConstructionNode(const AstNodeClass& nodeClass, std::u16string_view label);
    IAstNode* CreateNode(const AstNodeMatchCollection& matches) const override;
    std::u16string ToEbnfString() const override { return label + PropertiesToEbnfString(); }

private:
    std::u16string label;
};

/// Builds a node of the class when the child nodes come up with several nodes, or with a list. A single node is passed on as
/// it is: an operation without an operator is its operand.
class ConditionalTypedTreeConstructionNode final : public TypedTreeConstructionNodeBase {
public:
    ConditionalTypedTreeConstructionNode(const AstNodeClass& nodeClass, TreeConstructionNodes childNodes)
        : TypedTreeConstructionNodeBase(nodeClass), childNodes(std::move(childNodes)) {}
    IAstNode* CreateNode(const AstNodeMatchCollection& matches) const override;
    std::u16string ToEbnfString() const override;

private:
    TreeConstructionNodes childNodes;
};

/// Turns a chain of operations that a rule has built from the right, a - (b - c), into one that groups from the left,
/// (a - b) - c. It does so once for the whole chain, so that long ones cost no more than their length.
class LeftAssociativityTypedTreeConstructionNode final : public TreeConstructionNodeBase {
public:
    /// Tells whether two operations that follow one another have operators of one level.
    using Condition = std::function<bool(const IAstNode& left, const IAstNode& right)>;

    LeftAssociativityTypedTreeConstructionNode(const AstNodeClass& operationClass, const TreeConstructionNodeBase& childNode,
                                               std::unique_ptr<const AstNodeField> leftOperand,
                                               std::unique_ptr<const AstNodeField> rightOperand, Condition condition)
        : operationClass(operationClass),
          childNode(childNode),
          leftOperand(std::move(leftOperand)),
          rightOperand(std::move(rightOperand)),
          condition(std::move(condition)) {}

    IAstNode* CreateNode(const AstNodeMatchCollection& matches) const override;
    IAstNode* BeginNode(const AstNodeMatchCollection& matches) const override;
    IAstNode& FinishNode(IAstNode& node) const override;
    bool FinishesNodesLater() const override { return true; }
    std::u16string ToEbnfString() const override { return u"leftassociativity(" + childNode.ToEbnfString() + u")"; }

private:
    /// The operand of that side when it belongs to the chain of the operation, or null.
    IAstNode* FindInChain(const IAstNode& operation, const IAstNode& owner, const AstNodeField& side) const;

    const AstNodeClass& operationClass;
    const TreeConstructionNodeBase& childNode;
    std::unique_ptr<const AstNodeField> leftOperand;
    std::unique_ptr<const AstNodeField> rightOperand;
    Condition condition;
};

}  // namespace veltramond::text::parsing
