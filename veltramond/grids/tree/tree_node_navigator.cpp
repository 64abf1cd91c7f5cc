/*
 * Holds one node and replaces it with another on each successful move; a move that fails leaves it
 * where it was. Moves in the tree follow parents and child lists, whether or not the nodes have
 * rows. Moves from row to row look up the node's place in the owner's visible items and go through
 * GoToRow, except the wrapping search, which sets the node itself.
 */
#include "veltramond/grids/tree/tree_node_navigator.h"

#include "veltramond/grids/tree/tree_list_box.h"
#include "veltramond/grids/tree/tree_node.h"
#include "veltramond/grids/tree/tree_node_item_collection.h"

#include <algorithm>

namespace veltramond::grids {

TreeNodeNavigator::TreeNodeNavigator(Ref<TreeNode> node) : currentNode(std::move(node)) {
    if (!currentNode) throw base::ArgumentNullException(u"node");
}

const Value& TreeNodeNavigator::CurrentItem() const {
    return currentNode->Item();
}

int TreeNodeNavigator::Depth() const {
    return std::max(0, currentNode->Depth());
}

// --- In the tree

bool TreeNodeNavigator::GoToParent() {
    auto* parent = currentNode->ParentNode();
    // The origin stands for the root item only while that has no row.
    if (!parent || (parent->IsOrigin() && currentNode->Owner().IsRootItemVisible())) return false;
    currentNode = parent->shared_from_this();
    return true;
}

bool TreeNodeNavigator::GoToFirstChild() {
    if (!currentNode->HasChildNodes(true)) return false;
    currentNode = Ref<TreeNode>(currentNode->ChildNodes().front());
    return true;
}

bool TreeNodeNavigator::GoToSibling(int distance) {
    int index = currentNode->IndexInParent();
    // A node without a place in a parent has no siblings. This has to come before the parent is
    // used below.
    if (index < 0) return false;
    const auto& siblings = currentNode->ParentNode()->ChildNodes();
    index += distance;
    if (index < 0 || index >= static_cast<int>(siblings.size())) return false;
    currentNode = Ref<TreeNode>(siblings[index]);
    return true;
}

bool TreeNodeNavigator::GoToCommonAncestor(const Value& otherItem) {
    if (otherItem.IsNull()) throw base::ArgumentNullException(u"otherItem");
    auto other = currentNode->Owner().GetTreeNode(otherItem, false);
    if (!other) return false;
    auto* left = currentNode.get();
    auto* right = other.get();
    while (left != right) {
        // A reference to one of the two pointers, so the assignment below moves that side up. From
        // depths 3 and 1, left climbs to 1 first; at equal depth right goes up, then left follows,
        // until both meet. The current node is not touched before that.
        auto& deeper = left->Depth() > right->Depth() ? left : right;
        deeper = deeper->ParentNode();
        if (!deeper) return false;
    }
    currentNode = left->shared_from_this();
    return true;
}

// Goes down first if it may, otherwise to the next sibling of the node or of its nearest ancestor
// that has one. If A holds B and is followed by C, the step from B climbs to A and ends on C.
// Without includeChildren, everything below the node is passed over.
bool TreeNodeNavigator::GoToNext(bool includeChildren, bool canUpdateItemsSource) {
    if (includeChildren && currentNode->HasChildNodes(canUpdateItemsSource)) return GoToFirstChild();
    auto start = currentNode;
    while (!GoToNextSibling()) {
        auto* parent = currentNode->ParentNode();
        if (!parent) {
            // The climb has already changed the current node, so a failed move has to put it back.
            currentNode = start;
            return false;
        }
        currentNode = parent->shared_from_this();
    }
    return true;
}

// --- From row to row

int TreeNodeNavigator::Row() const {
    return currentNode->VisibleItemsIndex();
}

bool TreeNodeNavigator::GoToRow(int row) {
    auto& rows = currentNode->Owner().VisibleItems();
    if (row < 0 || row >= rows.Count() || rows.NodeAt(row) == currentNode) return false;
    currentNode = Ref<TreeNode>(rows.NodeAt(row));
    return true;
}

bool TreeNodeNavigator::GoToFirstVisible() {
    return GoToRow(0);
}

bool TreeNodeNavigator::GoToLastVisible() {
    return GoToRow(currentNode->Owner().VisibleItems().Count() - 1);
}

bool TreeNodeNavigator::GoToNextVisible() {
    int row = Row();
    // Without the check, a node with row -1 would go to row 0. The way back needs none, as GoToRow
    // refuses every negative row.
    return row >= 0 && GoToRow(row + 1);
}

bool TreeNodeNavigator::GoToPreviousVisible() {
    return GoToRow(Row() - 1);
}

bool TreeNodeNavigator::GoToNextVisibleWithWrap(const std::function<bool(TreeNode&)>& predicate) {
    auto& rows = currentNode->Owner().VisibleItems();
    int start = Row();
    if (start < 0) return false;
    // Starting at 1 and stopping before Count leaves out the row itself: from row 3 of five it
    // tries 4, 0, 1 and 2.
    for (int i = 1; i < rows.Count(); ++i) {
        auto candidate = rows.NodeAt((start + i) % rows.Count());
        if (!predicate(*candidate)) continue;
        currentNode = candidate;
        return true;
    }
    return false;
}

}  // namespace veltramond::grids
