#pragma once

#include "veltramond/base/gap_list.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/grids/names.h"
#include "veltramond/ui/data/event_args.h"

#include <unordered_set>
#include <vector>

namespace veltramond::grids {

/// The items of some nodes of a tree, as a flat list: the rows that a tree list shows, and what is selected in it.
/// Neighbours that come or go together are told as one change. Only the tree list changes it.
///
/// Read as a boxed list, as for the rows, and in its notices it has placeholders for items that nobody has asked for.
class TreeNodeItemCollection : public Object, public base::INotifyCollectionChanged, public base::IReadOnlyList {
    CLASS(TreeNodeItemCollection, Object)
public:
    /// With a hash set, Contains(node) takes no longer in a long list than in a short one.
    explicit TreeNodeItemCollection(bool useHashSet = false) : useHashSet(useHashSet) {}

    int Count() const override { return nodes.Count(); }
    bool IsEmpty() const { return Count() == 0; }
    Value ItemAt(int index) const override;
    const Value& operator[](int index) const;
    /// The first place of an equal item, or -1.
    int IndexOf(const Value& item) const;
    bool Contains(const Value& item) const { return IndexOf(item) >= 0; }
    base::INotifyCollectionChanged::Event& CollectionChanged() override { return collectionChanged; }

    // One item is the current one. Listeners may keep it from moving; the answer is whether it stands on an item.
    Value CurrentItem() const;
    int CurrentPosition() const { return currentIndex; }
    bool IsCurrentBeforeFirst() const { return currentIndex < 0; }
    bool IsCurrentAfterLast() const { return currentIndex >= Count(); }
    bool MoveCurrentTo(const Value& item);
    /// From -1 to Count: anything else is an ArgumentOutOfRangeException.
    bool MoveCurrentToPosition(int position);
    bool MoveCurrentToFirst() { return MoveCurrentToPosition(0); }
    bool MoveCurrentToLast() { return MoveCurrentToPosition(Count() - 1); }
    bool MoveCurrentToNext() { return MoveCurrentToPosition(currentIndex + 1); }
    bool MoveCurrentToPrevious() { return MoveCurrentToPosition(currentIndex - 1); }
    base::Event<TreeNodeItemCollection&, ui::CancelableEventArgs&>& CurrentChanging() { return currentChanging; }
    base::Event<TreeNodeItemCollection&, std::nullptr_t>& CurrentChanged() { return currentChanged; }

    // For the tree list
    const Ref<TreeNode>& NodeAt(int index) const { return nodes[index]; }
    /// -1 when it is not there. Quick near the last answer.
    int IndexOf(const TreeNode& node) const;
    bool Contains(const TreeNode& node) const;
    void InsertNodes(int index, const std::vector<Ref<TreeNode>>& added);
    void RemoveNodes(int index, int count);
    /// A block of neighbours; the new index counts without it.
    void MoveNodes(int index, int count, int newIndex);
    void ReplaceNodes(std::vector<Ref<TreeNode>> all);
    void Clear() { ReplaceNodes({}); }
    /// The node there has another item now.
    void TellItemReplaced(int index, const Value& oldItem);
    // In between nothing is told. The outermost end tells of a reset.
    void BeginUpdate() { ++updateLevel; }
    void EndUpdate();
    bool IsUpdating() const { return updateLevel > 0; }

private:
    bool WantsChanges() const { return updateLevel == 0 && collectionChanged.HasHandlers(); }
    void Tell(const base::CollectionChangedEventArgs& change);
    std::vector<Value> ItemsOf(int index, int count) const;

    base::GapList<Ref<TreeNode>> nodes;
    bool useHashSet;
    std::unordered_set<const TreeNode*> members;
    mutable int lastIndex = 0;
    int updateLevel = 0;
    int currentIndex = -1;
    base::INotifyCollectionChanged::Event collectionChanged;
    base::Event<TreeNodeItemCollection&, ui::CancelableEventArgs&> currentChanging;
    base::Event<TreeNodeItemCollection&, std::nullptr_t> currentChanged;
};

}  // namespace veltramond::grids
