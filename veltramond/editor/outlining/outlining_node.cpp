/*
 * Gives outside code a handle on one region, made of the manager and the tree node. Calls that
 * read or change the tree open a Batch, so they run under the manager's lock. The text may change
 * between two calls; a caller that needs both to fit together opens a Batch around them.
 */
#include "veltramond/editor/outlining/outlining_node.h"

#include "veltramond/editor/outlining/outlining_manager.h"

namespace veltramond::editor {

OutliningNode::OutliningNode(Ref<OutliningManager> manager, Ref<OutliningTreeNode> node)
    : manager(std::move(manager)), node(std::move(node)) {}

const OutliningNodeDefinition& OutliningNode::Definition() const {
    return *node->definition;
}

text::TextSnapshotRange OutliningNode::SnapshotRange() const {
    // One Batch covers both reads, so the range fits the snapshot it is returned with.
    OutliningManager::Batch batch(*manager);
    return {batch.Snapshot(), batch.Tree().RangeOf(*node)};
}

bool OutliningNode::IsCollapsed() const {
    OutliningManager::Batch batch(*manager);
    return node->isCollapsed;
}

void OutliningNode::SetIsCollapsed(bool value) const {
    OutliningManager::Batch batch(*manager);
    batch.Tree().SetIsCollapsed(*node, value);
}

bool OutliningNode::IsOpen() const {
    OutliningManager::Batch batch(*manager);
    return node->IsOpen();
}

bool OutliningNode::IsRoot() const {
    OutliningManager::Batch batch(*manager);
    return node == batch.Tree().Root();
}

std::optional<OutliningNode> OutliningNode::ParentNode() const {
    OutliningManager::Batch batch(*manager);
    if (!node->parent) return std::nullopt;
    bool isInRoot = node->parent == batch.Tree().Root().get();
    if (isInRoot) return OutliningNode(manager, batch.Tree().Root());
    return OutliningNode(manager, OutliningTreeNode::RefOf(*node->parent));
}

int OutliningNode::Count() const {
    OutliningManager::Batch batch(*manager);
    // A removed node may still hold children, so the tree is asked first.
    return batch.Tree().Contains(*node) ? static_cast<int>(node->children.size()) : 0;
}

std::optional<OutliningNode> OutliningNode::operator[](int index) const {
    OutliningManager::Batch batch(*manager);
    // Count opens an inner Batch; the outer one keeps the children from changing between the check
    // and the access.
    if (index < 0 || index >= Count()) return std::nullopt;
    return OutliningNode(manager, node->children[static_cast<size_t>(index)]);
}

std::optional<OutliningNode> OutliningNode::FindNodeRecursive(int32_t offset) const {
    OutliningManager::Batch batch(*manager);
    if (!batch.Tree().Contains(*node)) return std::nullopt;
    OutliningTreeWalker walker(batch.Tree());
    walker.MoveTo(offset);
    // Climbs from the innermost region at the offset to see whether this one is around it. With 10
    // to 30 holding 15 to 20, offset 17 gives the inner region; 12 gives nothing, as this region
    // itself is the innermost there.
    for (const auto* each = &walker.Node(); each; each = each->parent) {
        if (each != node.get()) continue;
        if (each == &walker.Node()) break;
        return OutliningNode(manager, OutliningTreeNode::RefOf(walker.Node()));
    }
    return std::nullopt;
}

}  // namespace veltramond::editor
