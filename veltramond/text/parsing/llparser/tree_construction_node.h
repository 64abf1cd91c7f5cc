#pragma once

#include "veltramond/text/parsing/llparser/ast_node_builder.h"
#include "veltramond/text/parsing/llparser/grammar_node.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace veltramond::text::parsing {

/// What a construction node contributes to the one around it: nothing, a node, or the nodes of a list. A token that only
/// lends its text needs no node for that.
class ConstructedPart {
public:
    ConstructedPart(IAstNode* node, bool isList) : node(node), isList(isList) {}
    ConstructedPart(AstNodeMatch* match, bool isList) : match(match), isList(isList) {}

    explicit operator bool() const { return node || match; }
    bool IsList() const { return isList; }
    std::optional<int32_t> StartOffset() const { return node ? node->StartOffset() : match->StartOffset(); }
    std::optional<int32_t> EndOffset() const { return node ? node->EndOffset() : match->EndOffset(); }
    IAstNode& Node() const { return node ? *node : match->Node(); }
    std::optional<std::u16string> Value() const { return node ? node->Value() : match->Value(); }
    bool HasChildren() const { return node ? node->HasChildren() : match->HasChildren(); }

    /// Calls the function with the node, or with each node of the list, until it answers false.
    template <class Function>
    void ForEachNode(Function function) const {
        if (!isList) {
            function(Node());
        } else if (node) {
            node->ForEachChild(function);
        } else {
            match->ForEachChild(function);
        }
    }
    /// The same with the values of the nodes.
    template <class Function>
    void ForEachValue(Function function) const {
        if (match && !isList) {
            function(match->Value());
        } else {
            ForEachNode([&](IAstNode& each) { return function(each.Value()); });
        }
    }

    /// The same with their values as texts of the tree.
    template <class Function>
    void ForEachText(AstArena& arena, Function function) const {
        if (match && !isList) {
            function(match->Text());
        } else {
            ForEachNode([&](IAstNode& each) { return function(arena.TextOf(each)); });
        }
    }

private:
    IAstNode* node = nullptr;
    AstNodeMatch* match = nullptr;
    bool isList;
};

/// Says how a production turns what it has matched into a node of the syntax tree. Languages derive their own where the
/// ready ones of Grammar do not do. It is constant: one object serves all parses, on any thread.
class TreeConstructionNodeBase : public GrammarNode {
public:
    /// Null for no node.
    virtual IAstNode* CreateNode(const AstNodeMatchCollection& matches) const = 0;
    /// Whether the node only stands for its children: whoever uses it takes those.
    virtual bool IsList() const { return false; }
    /// What a construction node around this one takes.
    virtual ConstructedPart CreatePart(const AstNodeMatchCollection& matches) const {
        return {CreateNode(matches), IsList()};
    }

    /// What it hands on as it is, if it builds nothing itself.
    virtual AstNodeMatch* PassedMatch(const AstNodeMatchCollection&) const { return nullptr; }

    // Productions build their nodes in two steps. A node that the production around it may take apart again is finished only
    // when somebody looks at it.
    virtual IAstNode* BeginNode(const AstNodeMatchCollection& matches) const { return CreateNode(matches); }
    virtual IAstNode& FinishNode(IAstNode& node) const { return node; }
    virtual bool FinishesNodesLater() const { return false; }

    /// The node in EBNF; empty when it needs no mention.
    virtual std::u16string ToEbnfString() const { return u"custom()"; }
    std::u16string ToString() const override { return ToEbnfString(); }

protected:
    TreeConstructionNodeBase() = default;
    ~TreeConstructionNodeBase() = default;
};

using TreeConstructionNodes = std::vector<TreeConstructionNodeBase*>;

/// The base of construction nodes that work on what others build.
class ParentTreeConstructionNodeBase : public TreeConstructionNodeBase {
public:
    const TreeConstructionNodes& ChildNodes() const { return childNodes; }
    std::vector<GrammarNode*> Children() const override { return {childNodes.begin(), childNodes.end()}; }
    std::u16string ToEbnfString() const override { return u"custom(" + ChildrenToEbnfString(childNodes) + u")"; }

    /// "a, b, c"
    static std::u16string ChildrenToEbnfString(const TreeConstructionNodes& childNodes);

protected:
    explicit ParentTreeConstructionNodeBase(TreeConstructionNodes childNodes) : childNodes(std::move(childNodes)) {}
    ~ParentTreeConstructionNodeBase() = default;

private:
    TreeConstructionNodes childNodes;
};

}  // namespace veltramond::text::parsing
