#pragma once

#include "veltramond/base/observable_collection.h"
#include "veltramond/grids/names.h"
#include "veltramond/grids/tree/opened_items.h"
#include "veltramond/grids/tree/tree_types.h"
#include "veltramond/ui/data/data_filter.h"

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace veltramond::grids {

/// One item as it stands in the tree of one list. The tree is built only as far down as somebody has looked, and follows its
/// items from then on. An item that stands in several places has a node for each.
///
/// A node owns its children; the links to its parent and to the list are plain, since both end later. Its row, while it has
/// one, is where its place in the list's visible items is.
class TreeNode : public std::enable_shared_from_this<TreeNode> {
public:
    TreeNode(TreeListBox& owner, TreeNode* parentNode, Value item);
    TreeNode(const TreeNode&) = delete;
    /// Listens to the item, if it tells of changes.
    void FollowItem();
    /// Ends all that the node has to do with its item and its row. Its children are not touched.
    void Dispose();
    bool IsDisposed() const { return flags.isDisposed; }

    TreeListBox& Owner() const { return owner; }
    /// Null for the origin, which holds the tree and has no row.
    TreeNode* ParentNode() const { return parentNode; }
    bool IsOrigin() const { return !parentNode; }
    /// In a long list, an item is read when somebody asks for it here. Null when the list has lost it before anybody did.
    const Value& Item() const;
    /// What stands for it until then. Only the rows themselves can do with that.
    const Value& ItemOrPlaceholder() const { return item; }
    void SetItem(Value value);
    /// -1 for the origin, 0 for the nodes below it.
    int Depth() const;
    Ref<TreeListBoxItem> Container() const { return container.lock(); }
    void SetContainer(const Ref<TreeListBoxItem>& value) { container = value; }

    // Children
    /// Those that exist already.
    const std::vector<Ref<TreeNode>>& ChildNodes() const;
    bool HasChildNodes(bool canUpdateItemsSource);
    /// Asks for the children, unless that has happened. Those that begin expanded join the queue, if there is one.
    using PendingExpansions = std::deque<Ref<TreeNode>>;
    void UpdateItemsSource(PendingExpansions* pendingExpansions = nullptr);
    void SetItemsSource(const Value& source, bool force, PendingExpansions* pendingExpansions = nullptr);
    bool IsItemsSourceInitialized() const { return flags.isItemsSourceInitialized; }
    /// The children will be asked for again when somebody wants them.
    void InvalidateChildren();
    /// -1 for the origin.
    int IndexInParent() const;
    std::vector<TreeNode*> GetAncestorNodes() const;

    // Expansion. The operations answer whether they have changed anything.
    bool IsExpanded() const { return flags.isExpanded; }
    void SetIsExpanded(bool value);
    bool Expand() { return Expand(TreeExpansionKind::Single, Item()); }
    bool Expand(TreeExpansionKind kind, const Value& sourceItem);
    bool Collapse() { return Collapse(TreeExpansionKind::Single, Item()); }
    bool Collapse(TreeExpansionKind kind, const Value& sourceItem);
    void ToggleExpansion() { IsExpanded() ? Collapse() : Expand(); }
    bool ExpandAll();
    bool CollapseAll();
    bool ExpandToRoot();
    /// As an item begins: without telling the adapter.
    void ExpandInitially(PendingExpansions& pendingExpansions);
    bool IsExpandable();
    void UpdateIsExpandable();
    /// What refers to itself could be opened for ever: below itself, and where it is one of very many repetitions, an item
    /// opens only when somebody asks for it.
    bool CanOpenByItself() const;
    /// Asks for the children as HasChildNodes does, for whoever goes through the tree by himself.
    bool OpenUp(bool canUpdateItemsSource);
    /// What the item stands for. Null for what is never met again.
    Value Identity() const;

    // Rows
    /// Whether the node has a row. The origin counts as shown.
    bool IsVisible() const { return flags.isVisible; }
    void SetIsVisible(bool value) { flags.isVisible = value; }
    /// -1 without a row.
    int VisibleItemsIndex() const;
    TreeNode* GetFirstVisibleAncestorNode() const;
    TreeNode& GetLastVisibleDescendantNodeOrSelf();
    /// Where the row of the child at this index belongs.
    int RowForChild(int childIndex) const;

    // Selection
    bool IsSelected() const { return flags.isSelected; }
    void SetIsSelected(bool value);
    /// Only the node, its row and, if given, the adapter.
    bool SetIsSelectedInternal(bool value, TreeListBoxItemAdapter* adapter);
    bool IsSelectable();
    void SetIsSelectable(bool value);

    // Editing
    bool IsEditing() const { return flags.isEditing; }
    void SetIsEditing(bool value);
    bool IsEditable() const;
    /// Whether a second click may start editing.
    bool CanEdit() const;
    bool IsLoading() const { return flags.isLoading; }
    void SetIsLoading(bool value);

    // Filtering
    using FilterPredicate = std::function<ui::DataFilterResult(const Value& item)>;
    TreeItemFilterState FilterState() const { return flags.filterState; }
    bool PassesFilter() const { return flags.filterState != TreeItemFilterState::Excluded; }
    bool IsFiltering() const { return flags.filterState != TreeItemFilterState::None; }
    /// Decides about the node and everything below it. No predicate ends the filtering, and with autoExpand brings the
    /// former expansion back.
    void UpdateFilterState(const FilterPredicate& predicate, bool autoExpand);
    void SetIsExpandedAfterFiltering(bool value) { flags.isExpandedAfterFiltering = value; }

    // Items that come when they are needed
    bool IsVirtualPlaceholder() const { return flags.isVirtualPlaceholder; }
    /// Puts the real item in the placeholder's place; answers whether it did.
    bool ResolveVirtualPlaceholder();

    /// The ways from the top level down, with the list's separator between them; none without an adapter.
    std::optional<std::u16string> FullPath() const;
    void ExecuteDefaultAction();

    /// For whoever goes through many nodes and must know them again. Off at all other times.
    bool IsMarked() const { return flags.isMarked; }
    void SetIsMarked(bool value) { flags.isMarked = value; }

private:
    friend class TreeListBox;

    struct Children {
        std::vector<Ref<TreeNode>> nodes;
        Value source;
        Subscription sourceChanged;
        // Whoever is told of new nodes may change the source before all are made.
        bool isMaking = false;
        bool hasChangedMeanwhile = false;
    };

    TreeListBoxItemAdapter* Adapter() const;
    Children& EnsureChildren();
    void SetIsExpandedInternal(bool value, TreeListBoxItemAdapter* adapter, TreeExpansionKind kind, const Value& sourceItem,
                               PendingExpansions* pendingExpansions = nullptr);
    bool SetIsEditingInternal(bool value, TreeListBoxItemAdapter* adapter);
    void UpdateChildNodes(PendingExpansions* pendingExpansions);
    /// New nodes for items of the source, not in the tree yet.
    std::vector<Ref<TreeNode>> MakeNodes(const std::vector<Value>& items, PendingExpansions* pendingExpansions);
    bool AreChildrenShown() const { return flags.isExpanded && flags.isVisible; }
    bool HasFilteredChildNodes();
    void NoteOpened();

    void OnItemPropertyChanged(std::u16string_view name);
    void OnItemsSourceChanged(const base::CollectionChangedEventArgs& change);
    /// A placeholder stands for whatever is there.
    bool IsChildAt(int index, const Value& value) const;
    void AddChildren(int index, const std::vector<Value>& items);
    void RemoveChildren(int index, const std::vector<Value>& items, bool canRefocus);
    void MoveChild(int oldIndex, int newIndex);
    void MakeChildrenAgain();

    struct Flags {
        bool isDisposed : 1 = false;
        bool isItemsSourceInitialized : 1 = false;
        bool isItemsSourceChanged : 1 = false;  // since the last change of the expansion
        bool isVisible : 1 = false;
        bool isExpanded : 1 = false;
        bool isExpandedAfterFiltering : 1 = false;
        bool isSelectableInitialized : 1 = false;
        bool isSelectable : 1 = true;
        bool isSelected : 1 = false;
        bool isSelectionNoted : 1 = false;  // in the list's selection that is changing
        bool wasSelected : 1 = false;       // before that
        bool isLoading : 1 = false;
        bool isEditing : 1 = false;
        bool isVirtualPlaceholder : 1 = false;
        bool isMarked : 1 = false;
        bool includesDescendants : 1 = false;  // whatever the filter would say about them
        TreeItemFilterState filterState = TreeItemFilterState::None;
    };

    TreeListBox& owner;
    TreeNode* parentNode;
    // Among the list's nodes that have an equal item.
    TreeNode* previousOfItem = nullptr;
    TreeNode* nextOfItem = nullptr;
    Value item;
    std::shared_ptr<Children> children;
    WeakRef<TreeListBoxItem> container;
    Subscription itemChanged;
    OpenedItems::Entry opened = nullptr;  // once it has been
    mutable int depth = -2;               // not known yet
    mutable int indexInParent = 0;        // true until siblings come and go
    Flags flags;
};

}  // namespace veltramond::grids
