/*
 * Builds general-purpose nodes from matches: one for a whole production, labeled nodes, their
 * children or deeper descendants, nodes with a value, and counts. Those with child nodes ask each
 * child for a part, which is nothing, one node or a list. A list travels as a node that only
 * stands for its children, so whoever uses it takes these and not the node itself.
 */
#include "veltramond/text/parsing/llparser/untyped_tree_construction_nodes.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/number_text.h"
#include "veltramond/text/parsing/default_ast_node.h"
#include "veltramond/text/parsing/llparser/ebnf_term.h"
#include "veltramond/text/parsing/llparser/symbol.h"

namespace veltramond::text::parsing {

using base::ToText;

namespace {

void AddNodes(DefaultAstNode& parent, const ConstructedPart& part) {
    part.ForEachNode([&](IAstNode& node) {
        parent.AddChild(node);
        return true;
    });
}

/// The children that lie exactly that many generations below those of the node.
void AddDescendants(DefaultAstNode& parent, const IAstNode& node, int32_t level) {
    // The level counts down to 0 at the generation wanted. Called with 1 on the labeled node, this
    // passes over the children and adds the grandchildren.
    node.ForEachChild([&](IAstNode& child) {
        if (level == 0) {
            parent.AddChild(child);
        } else {
            AddDescendants(parent, child, level - 1);
        }
        return true;
    });
}

}  // namespace

IAstNode* DefaultTreeConstructionNode::CreateNode(const AstNodeMatchCollection& matches) const {
    auto& node = matches.Make<DefaultAstNode>();
    // A production without a rule leaves the value unset.
    if (const auto* rule = production.NonTerminal()) node.SetValue(AstText(rule->Key()));
    for (auto& match : matches) node.AddChild(match.Node());
    return &node;
}

LabeledTreeConstructionNodeBase::LabeledTreeConstructionNodeBase(std::u16string_view label) : label(label) {
    if (label.empty()) throw base::ArgumentNullException(u"label");
}

IAstNode* LabeledTreeConstructionNode::CreateNode(const AstNodeMatchCollection& matches) const {
    auto* match = PassedMatch(matches);
    return match ? &match->Node() : nullptr;
}

// A negative index counts as 0, the first child.
LabeledChildTreeConstructionNode::LabeledChildTreeConstructionNode(std::u16string_view label, int32_t childIndex)
    : LabeledTreeConstructionNodeBase(label), childIndex(std::max(0, childIndex)) {}

IAstNode* LabeledChildTreeConstructionNode::CreateNode(const AstNodeMatchCollection& matches) const {
    IAstNode* found = nullptr;
    if (auto* match = matches.Find(Label())) {
        // Answering false ends the walk at the child found. With too few children, the result
        // stays null.
        match->ForEachChild([&, index = 0](IAstNode& child) mutable {
            if (index++ == childIndex) found = &child;
            return !found;
        });
    }
    return found;
}

std::u16string LabeledChildTreeConstructionNode::ToEbnfString() const {
    return u"childof(" + Label() + (childIndex > 0 ? u", " + ToText(childIndex) : u"") + u")";
}

IAstNode* LabeledChildrenTreeConstructionNode::CreateNode(const AstNodeMatchCollection& matches) const {
    auto* match = matches.Find(Label());
    return match ? &match->Node() : nullptr;
}

LabeledNestedChildrenTreeConstructionNode::LabeledNestedChildrenTreeConstructionNode(std::u16string_view label,
                                                                                     int32_t level)
    : LabeledTreeConstructionNodeBase(label), level(level) {
    // Level 0 would mean the children themselves, which LabeledChildrenTreeConstructionNode
    // already hands on.
    if (level <= 0) throw base::ArgumentOutOfRangeException(u"level");
}

IAstNode* LabeledNestedChildrenTreeConstructionNode::CreateNode(const AstNodeMatchCollection& matches) const {
    auto* match = matches.Find(Label());
    if (!match || !match->HasChildren()) return nullptr;
    auto& list = matches.Make<DefaultAstNode>();
    // The list covers the whole labeled match, though its nodes come from deeper down and there
    // may be none of them.
    list.SetStartOffset(match->StartOffset());
    list.SetEndOffset(match->EndOffset());
    if (auto value = match->Value()) list.SetValue(*value);
    AddDescendants(list, match->Node(), level);
    return &list;
}

std::u16string LabeledNestedChildrenTreeConstructionNode::ToEbnfString() const {
    return u"childrenof(" + Label() + u", " + ToText(level) + u")";
}

void ValueTreeConstructionNode::SetValue(DefaultAstNode& node, const AstNodeMatchCollection& matches) const {
    if (!valueOfNode) {
        node.SetValue(AstText(value));
    } else if (auto part = valueOfNode->CreatePart(matches)) {
        if (auto text = part.Value()) node.SetValue(*text);
    }
}

IAstNode* ValueTreeConstructionNode::CreateNode(const AstNodeMatchCollection& matches) const {
    DefaultAstNode* node = nullptr;
    auto makeNode = [&] {
        node = &matches.Make<DefaultAstNode>();
        SetValue(*node, matches);
    };
    // With the node made up front, single is never set, and even no parts at all give a node.
    if (condition == Condition::Always) makeNode();

    IAstNode* single = nullptr;
    for (const auto* childNode : ChildNodes()) {
        auto part = childNode->CreatePart(matches);
        if (!part || (part.IsList() && !part.HasChildren())) continue;
        // The first single node waits here. Given x and then y, x is set aside, y makes the node,
        // and x goes in before y, which keeps the children in order. A list that is not empty
        // makes the node at once.
        if (!node && !single && !part.IsList()) {
            single = &part.Node();
            continue;
        }
        if (!node) {
            makeNode();
            if (single) node->AddChild(*single);
        }
        AddNodes(*node, part);
    }
    return node ? node : single;
}

std::u16string ValueTreeConstructionNode::ToEbnfString() const {
    return (valueOfNode ? u"valueof(" + valueOfNode->ToEbnfString() + u")" : value) + u"[" +
           ChildrenToEbnfString(ChildNodes()) + (condition == Condition::Always ? u"]" : u"]?");
}

IAstNode* ConditionalFromTreeConstructionNode::CreateNode(const AstNodeMatchCollection& matches) const {
    for (auto& match : matches) {
        // Several matches may share the label, so those without children are passed over instead
        // of ending the search.
        if (match.Label() != Label() || !match.HasChildren()) continue;
        auto& node = matches.Make<DefaultAstNode>();
        node.SetStartOffset(match.StartOffset());
        node.SetEndOffset(match.EndOffset());
        node.SetValue(AstText(value));
        // Marked as a list, the match gives its children instead of its own node.
        AddNodes(node, {&match, true});
        return &node;
    }
    return nullptr;
}

IAstNode* CountTreeConstructionNode::CreateNode(const AstNodeMatchCollection& matches) const {
    int32_t count = 0;
    for (const auto* childNode : ChildNodes()) {
        // A single node counts as 1 and a list by its items: one node and a list of three give 4.
        // No parts give 0, and the node is built all the same.
        if (auto part = childNode->CreatePart(matches)) {
            part.ForEachNode([&](IAstNode&) {
                ++count;
                return true;
            });
        }
    }
    auto& node = matches.Make<DefaultAstNode>();
    node.SetValue(ToText(count));
    return &node;
}

}  // namespace veltramond::text::parsing
