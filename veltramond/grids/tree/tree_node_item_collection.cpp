/*
 * Keeps tree nodes in a gap list and presents their items as a flat list, with one current
 * position beside them. Each method that changes the nodes also keeps the optional hash set in
 * step and sets the place where the next search for a node begins. Changes are told after the list
 * has its new state, and not while an update is open; the outermost EndUpdate then sends a single
 * notice for all of them. The current position has two events of its own, and a listener to the
 * first can stop the move.
 */
#include "veltramond/grids/tree/tree_node_item_collection.h"

#include "veltramond/grids/tree/tree_node.h"

#include <algorithm>

namespace veltramond::grids {

using Action = base::CollectionChange;

const Value& TreeNodeItemCollection::operator[](int index) const {
    if (index < 0 || index >= Count()) throw base::ArgumentOutOfRangeException(u"index");
    return nodes[index]->Item();
}

Value TreeNodeItemCollection::ItemAt(int index) const {
    if (index < 0 || index >= Count()) throw base::ArgumentOutOfRangeException(u"index");
    return nodes[index]->ItemOrPlaceholder();
}

int TreeNodeItemCollection::IndexOf(const Value& item) const {
    for (int i = 0; i < Count(); ++i) {
        if (nodes[i]->Item() == item) return i;
    }
    return -1;
}

// Searches outwards from the last answer, down and up in turn. With lastIndex 5 in ten rows it
// tries 5, 4, 6, 3 and so on, so a direct neighbour takes at most three steps, while a missing
// node costs the whole list. After the last rows are removed lastIndex equals Count, and the
// search only goes up.
int TreeNodeItemCollection::IndexOf(const TreeNode& node) const {
    // Whoever walks through the tree asks for one neighbour after the other.
    int above = std::clamp(lastIndex, 0, Count()) - 1;
    int below = above + 1;
    while (above >= 0 || below < Count()) {
        if (below < Count()) {
            if (nodes[below].get() == &node) return lastIndex = below;
            ++below;
        }
        if (above >= 0) {
            if (nodes[above].get() == &node) return lastIndex = above;
            --above;
        }
    }
    return -1;
}

bool TreeNodeItemCollection::Contains(const TreeNode& node) const {
    return useHashSet ? members.contains(&node) : IndexOf(node) >= 0;
}

// --- The current item

Value TreeNodeItemCollection::CurrentItem() const {
    return currentIndex >= 0 && currentIndex < Count() ? nodes[currentIndex]->Item() : Value();
}

bool TreeNodeItemCollection::MoveCurrentTo(const Value& item) {
    // Equal items may stand in several places. A current one that is equal stays current, where
    // IndexOf would lead back to the first. An item that is not there gives -1, which moves the
    // position before the first.
    bool isThere = currentIndex >= 0 && currentIndex < Count() && CurrentItem() == item;
    return isThere || MoveCurrentToPosition(IndexOf(item));
}

bool TreeNodeItemCollection::MoveCurrentToPosition(int position) {
    if (position < -1 || position > Count()) throw base::ArgumentOutOfRangeException(u"position");
    if (position != currentIndex) {
        ui::CancelableEventArgs arguments;
        currentChanging.Raise(*this, arguments);
        if (!arguments.cancel) {
            currentIndex = position;
            currentChanged.Raise(*this, nullptr);
        }
    }
    // Tells where the position is now, not whether it moved: a cancelled move away from an item
    // still answers true.
    return currentIndex >= 0 && currentIndex < Count();
}

// --- Changes

std::vector<Value> TreeNodeItemCollection::ItemsOf(int index, int count) const {
    std::vector<Value> items;
    items.reserve(count);
    for (int i = 0; i < count; ++i) items.push_back(nodes[index + i]->ItemOrPlaceholder());
    return items;
}

void TreeNodeItemCollection::Tell(const base::CollectionChangedEventArgs& change) {
    collectionChanged.Raise(*this, change);
}

void TreeNodeItemCollection::InsertNodes(int index, const std::vector<Ref<TreeNode>>& added) {
    if (added.empty()) return;
    nodes.Insert(index, added);
    lastIndex = index;
    if (useHashSet) {
        for (const auto& node : added) members.insert(node.get());
    }
    int count = static_cast<int>(added.size());
    if (WantsChanges()) Tell({.action = Action::Add, .newItems = ItemsOf(index, count), .newStartingIndex = index});
}

void TreeNodeItemCollection::RemoveNodes(int index, int count) {
    if (count <= 0) return;
    bool isWanted = WantsChanges();
    // The items have to be read while the nodes are still in the list, as the notice goes out
    // after the removal.
    auto items = isWanted ? ItemsOf(index, count) : std::vector<Value>();
    if (useHashSet) {
        for (int i = index; i < index + count; ++i) members.erase(nodes[i].get());
    }
    nodes.Remove(index, count);
    lastIndex = index;
    if (isWanted) Tell({.action = Action::Remove, .oldItems = std::move(items), .oldStartingIndex = index});
}

// Takes the block out before putting it in again, which is why newIndex counts without it. In A B
// C D, moving two nodes from 0 to 1 leaves C D and then gives C A B D.
void TreeNodeItemCollection::MoveNodes(int index, int count, int newIndex) {
    if (index == newIndex || count <= 0) return;
    std::vector<Ref<TreeNode>> moved;
    for (int i = 0; i < count; ++i) moved.push_back(nodes[index + i]);
    nodes.Remove(index, count);
    nodes.Insert(newIndex, moved);
    lastIndex = newIndex;
    if (!WantsChanges()) return;
    auto items = ItemsOf(newIndex, count);
    Tell({.action = Action::Move,
          .newItems = items,
          .newStartingIndex = newIndex,
          .oldItems = items,
          .oldStartingIndex = index});
}

void TreeNodeItemCollection::ReplaceNodes(std::vector<Ref<TreeNode>> all) {
    if (Count() == 0 && all.empty()) return;
    members.clear();
    if (useHashSet) {
        for (const auto& node : all) members.insert(node.get());
    }
    // Holds the old nodes until the method returns, so this list releases none of them before
    // listeners have heard of the change.
    auto former = std::exchange(nodes, base::GapList<Ref<TreeNode>>(std::move(all)));
    lastIndex = 0;
    if (WantsChanges()) Tell({});
}

void TreeNodeItemCollection::TellItemReplaced(int index, const Value& oldItem) {
    if (!WantsChanges()) return;
    Tell({.action = Action::Replace,
          .newItems = {nodes[index]->Item()},
          .newStartingIndex = index,
          .oldItems = {oldItem},
          .oldStartingIndex = index});
}

// After two calls of BeginUpdate the first end is silent and the second tells, even if nothing has
// changed. An end without a beginning does nothing.
void TreeNodeItemCollection::EndUpdate() {
    if (updateLevel > 0 && --updateLevel == 0) Tell({});
}

}  // namespace veltramond::grids
