#pragma once

#include "veltramond/text/parsing/llparser/tree_construction_node.h"

namespace veltramond::text::parsing {

class DefaultAstNode;
class EbnfProduction;

/// Builds a node named after the rule that holds all that was matched: what a production does unless told otherwise.
class DefaultTreeConstructionNode final : public TreeConstructionNodeBase {
public:
    explicit DefaultTreeConstructionNode(const EbnfProduction& production) : production(production) {}
    IAstNode* CreateNode(const AstNodeMatchCollection& matches) const override;
    std::u16string ToEbnfString() const override { return {}; }

private:
    const EbnfProduction& production;
};

/// The base of construction nodes that find a match by its label.
class LabeledTreeConstructionNodeBase : public TreeConstructionNodeBase {
public:
    const std::u16string& Label() const { return label; }

protected:
    explicit LabeledTreeConstructionNodeBase(std::u16string_view label);
    ~LabeledTreeConstructionNodeBase() = default;

private:
    std::u16string label;
};

/// Takes the labeled node.
class LabeledTreeConstructionNode final : public LabeledTreeConstructionNodeBase {
public:
    explicit LabeledTreeConstructionNode(std::u16string_view label) : LabeledTreeConstructionNodeBase(label) {}
    IAstNode* CreateNode(const AstNodeMatchCollection& matches) const override;
    ConstructedPart CreatePart(const AstNodeMatchCollection& matches) const override {
        return {PassedMatch(matches), false};
    }
    AstNodeMatch* PassedMatch(const AstNodeMatchCollection& matches) const override { return matches.Find(Label()); }
    std::u16string ToEbnfString() const override { return Label(); }
};

/// Takes one child of the labeled node.
class LabeledChildTreeConstructionNode final : public LabeledTreeConstructionNodeBase {
public:
    LabeledChildTreeConstructionNode(std::u16string_view label, int32_t childIndex);
    IAstNode* CreateNode(const AstNodeMatchCollection& matches) const override;
    std::u16string ToEbnfString() const override;

private:
    int32_t childIndex;
};

/// Takes the children of the labeled node: the items of a repeated term.
class LabeledChildrenTreeConstructionNode final : public LabeledTreeConstructionNodeBase {
public:
    explicit LabeledChildrenTreeConstructionNode(std::u16string_view label) : LabeledTreeConstructionNodeBase(label) {}
    IAstNode* CreateNode(const AstNodeMatchCollection& matches) const override;
    bool IsList() const override { return true; }
    ConstructedPart CreatePart(const AstNodeMatchCollection& matches) const override {
        return {matches.Find(Label()), true};
    }
    std::u16string ToEbnfString() const override { return u"childrenof(" + Label() + u")"; }
};

/// Takes the nodes that lie some generations below the children of the labeled node.
class LabeledNestedChildrenTreeConstructionNode final : public LabeledTreeConstructionNodeBase {
public:
    LabeledNestedChildrenTreeConstructionNode(std::u16string_view label, int32_t level);
    IAstNode* CreateNode(const AstNodeMatchCollection& matches) const override;
    bool IsList() const override { return true; }
    std::u16string ToEbnfString() const override;

private:
    int32_t level;
};

/// Builds a node with a value, which holds what the child nodes build.
class ValueTreeConstructionNode final : public ParentTreeConstructionNodeBase {
public:
    /// A conditional one is built only for several nodes, or for a list. A single node is passed on as it is.
    enum class Condition { Always, SeveralNodes };

    ValueTreeConstructionNode(std::u16string_view value, TreeConstructionNodes childNodes, Condition condition)
        : ParentTreeConstructionNodeBase(std::move(childNodes)), value(value), condition(condition) {}
    /// Takes the value of another node.
    ValueTreeConstructionNode(TreeConstructionNodeBase& valueOfNode, TreeConstructionNodes childNodes, Condition condition)
        : ParentTreeConstructionNodeBase(std::move(childNodes)), valueOfNode(&valueOfNode), condition(condition) {}

    IAstNode* CreateNode(const AstNodeMatchCollection& matches) const override;
    std::u16string ToEbnfString() const override;

private:
    void SetValue(DefaultAstNode& node, const AstNodeMatchCollection& matches) const;

    std::u16string value;
    TreeConstructionNodeBase* valueOfNode = nullptr;
    Condition condition;
};

/// Builds a node with a fixed value from the first labeled node that has children, and takes those.
class ConditionalFromTreeConstructionNode final : public LabeledTreeConstructionNodeBase {
public:
    ConditionalFromTreeConstructionNode(std::u16string_view value, std::u16string_view label)
        : LabeledTreeConstructionNodeBase(label), value(value) {}
    IAstNode* CreateNode(const AstNodeMatchCollection& matches) const override;
    std::u16string ToEbnfString() const override { return value + u"[childrenof(" + Label() + u")]?"; }

private:
    std::u16string value;
};

/// Builds a node whose value is the number of nodes that the child nodes build.
class CountTreeConstructionNode final : public ParentTreeConstructionNodeBase {
public:
    explicit CountTreeConstructionNode(TreeConstructionNodes childNodes)
        : ParentTreeConstructionNodeBase(std::move(childNodes)) {}
    IAstNode* CreateNode(const AstNodeMatchCollection& matches) const override;
    std::u16string ToEbnfString() const override { return u"count(" + ChildrenToEbnfString(ChildNodes()) + u")"; }
};

}  // namespace veltramond::text::parsing
