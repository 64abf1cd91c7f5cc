/*
 * Keeps the children of a classless node in an array from the tree's arena, which is replaced by a
 * larger one when full.
 */
#include "veltramond/text/parsing/default_ast_node.h"

namespace veltramond::text::parsing {

static_assert(std::is_trivially_destructible_v<DefaultAstNode>, "Large trees are released without visiting their nodes.");

void DefaultAstNode::AddChild(IAstNode& child) {
    // Capacity goes 0, 4, 8, 16, so adding children one by one seldom copies.
    if (nodeCount == nodeCapacity) Reserve(std::max(4, nodeCapacity * 2));
    nodes[nodeCount++] = &child;
}

void DefaultAstNode::AddChildren(std::span<IAstNode* const> children) {
    if (nodeCount + int32_t(children.size()) > nodeCapacity) Reserve(nodeCount + int32_t(children.size()));
    std::copy(children.begin(), children.end(), nodes + nodeCount);
    nodeCount += int32_t(children.size());
}

// The count must not be below nodeCount. The old array is left to the arena, and spans taken from
// Nodes() earlier still point at it.
void DefaultAstNode::Reserve(int32_t count) {
    auto* grown = static_cast<IAstNode**>(arena->Allocate(size_t(count) * sizeof(IAstNode*), alignof(IAstNode*)));
    std::copy(nodes, nodes + nodeCount, grown);
    nodes = grown;
    nodeCapacity = count;
}

}  // namespace veltramond::text::parsing
