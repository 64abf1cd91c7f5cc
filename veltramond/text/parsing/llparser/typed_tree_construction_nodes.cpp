/*
 * Builds nodes of a language's own classes from matches and fills their fields through property
 * nodes. Much of the logic regroups chains of operations: a rule that recurses on its right gives
 * a - (b - c), and the chain keeps that shape while it grows, then is turned once into (a - b) -
 * c. BeginNode decides whether an operand still belongs to the growing chain; FinishNode does the
 * turning by changing operand fields and offsets of the existing operations.
 */
#include "veltramond/text/parsing/llparser/typed_tree_construction_nodes.h"

#include "veltramond/base/errors.h"

namespace veltramond::text::parsing {

IAstNode& TypedTreeConstructionNodeBase::MakeNode(const AstNodeMatchCollection& matches) const {
    // The maker is null for an abstract class, so only concrete ones may get here.
    auto& node = nodeClass.make(matches);
    UpdateProperties(node, matches);
    return node;
}

void TypedTreeConstructionNodeBase::UpdateProperties(IAstNode& node, const AstNodeMatchCollection& matches) const {
    for (const auto* property : properties) property->UpdatePropertyValue(node, matches);
}

std::u16string TypedTreeConstructionNodeBase::PropertiesToEbnfString() const {
    std::u16string text;
    for (const auto* property : properties) text += property->ToEbnfString();
    return text;
}

std::u16string TypedTreeConstructionNode::ToEbnfString() const {
    return std::u16string(NodeClass().name) + u"()" + PropertiesToEbnfString();
}

LabeledTypedTreeConstructionNode::LabeledTypedTreeConstructionNode(const AstNodeClass& nodeClass, std::u16string_view label)
    : TypedTreeConstructionNodeBase(nodeClass), label(label) {
    if (label.empty()) throw base::ArgumentNullException(u"label");
}

IAstNode* LabeledTypedTreeConstructionNode::CreateNode(const AstNodeMatchCollection& matches) const {
    auto* match = matches.Find(label);
    if (!match) return nullptr;
    auto& node = match->Node();
    if (NodeClass().isInstance(node)) UpdateProperties(node, matches);
    return &node;
}

IAstNode* ConditionalTypedTreeConstructionNode::CreateNode(const AstNodeMatchCollection& matches) const {
    IAstNode* single = nullptr;
    for (const auto* childNode : childNodes) {
        auto part = childNode->CreatePart(matches);
        if (!part || (part.IsList() && !part.HasChildren())) continue;
        // The parts only decide whether to build; the properties fill the new node. One list that
        // is not empty is enough, even with a single item.
        if (single || part.IsList()) return &MakeNode(matches);
        single = &part.Node();
    }
    return single;
}

std::u16string ConditionalTypedTreeConstructionNode::ToEbnfString() const {
    return std::u16string(NodeClass().name) + u"(" + ParentTreeConstructionNodeBase::ChildrenToEbnfString(childNodes) +
           u")?" + PropertiesToEbnfString();
}

IAstNode* LeftAssociativityTypedTreeConstructionNode::CreateNode(const AstNodeMatchCollection& matches) const {
    auto* node = BeginNode(matches);
    return node ? &FinishNode(*node) : nullptr;
}

IAstNode* LeftAssociativityTypedTreeConstructionNode::BeginNode(const AstNodeMatchCollection& matches) const {
    // The right operand may be the rest of the chain, just built by the same rule. It stays as it is: turning it now and
    // again with every operation to its left would take ever longer.
    AstNodeMatch* rest = nullptr;
    for (auto& match : matches)
        if (match.UnfinishedNode(*this)) rest = &match;
    if (!rest) return childNode.CreateNode(matches);

    auto& operand = *rest->UnfinishedNode(*this);
    // Looking at a match finishes its node. This lets the child node take the operand as it is,
    // not yet turned.
    rest->SkipFinishing();
    auto* node = childNode.CreateNode(matches);
    if (node == &operand ||
        (node && operationClass.isInstance(*node) && FindInChain(*node, *node, *rightOperand) == &operand))
        return node;
    // It is no part of this chain: an operation of another level, which is complete, or a chain that went elsewhere.
    auto& finished = FinishNode(operand);
    rest->SetNode(finished);
    // Finishing may have put another operation on top. The first node still holds the old one
    // then, so it is built again.
    return &finished == &operand ? node : childNode.CreateNode(matches);
}

IAstNode* LeftAssociativityTypedTreeConstructionNode::FindInChain(const IAstNode& operation, const IAstNode& owner,
                                                                  const AstNodeField& side) const {
    auto* operand = std::get<IAstNode*>(side.Get(owner));
    bool isInChain = operand && operationClass.isInstance(*operand) && (!condition || condition(operation, *operand));
    return isInChain ? operand : nullptr;
}

IAstNode& LeftAssociativityTypedTreeConstructionNode::FinishNode(IAstNode& node) const {
    auto* top = &node;
    if (!operationClass.isInstance(*top)) return *top;
    // For a - (b - (c - d)), the first round moves b to the right of a and puts a - b on the left
    // of the next operation: (a - b) - (c - d). The second round gives ((a - b) - c) - d.
    while (auto* next = FindInChain(*top, *top, *rightOperand)) {
        // A callback may have looked at the rest of the chain, which is grouped then: its first operation lies innermost.
        auto* first = next;
        // The operations down this left side will all contain top, so each of them now starts
        // where top does.
        first->SetStartOffset(top->StartOffset());
        while (auto* inner = FindInChain(*top, *first, *leftOperand)) {
            first = inner;
            first->SetStartOffset(top->StartOffset());
        }
        auto* middleOperand = std::get<IAstNode*>(leftOperand->Get(*first));
        rightOperand->Set(*top, middleOperand);
        if (middleOperand) top->SetEndOffset(middleOperand->EndOffset());
        leftOperand->Set(*first, top);
        top = next;
    }
    return *top;
}

}  // namespace veltramond::text::parsing
