/*
 * Keeps a node in step with three things at once: the item it stands for, the collection its
 * children come from, and the rows the list shows. Children are fetched when first needed, by
 * UpdateItemsSource, and go through SetItemsSource and UpdateChildNodes; later collection changes
 * arrive in OnItemsSourceChanged. Rows are inserted only while a node is both expanded and
 * visible, so changes of children and of expansion share that test. Calls to the list, the adapter
 * and event handlers can change the tree while a method runs, so many methods hold a reference to
 * what they work on and check the state again afterwards.
 */
#include "veltramond/grids/tree/tree_node.h"

#include "veltramond/base/notify.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/grids/tree/tree_list_box.h"
#include "veltramond/grids/tree/tree_list_box_item.h"
#include "veltramond/grids/tree/tree_list_box_item_adapter.h"
#include "veltramond/grids/tree/tree_node_item_collection.h"
#include "veltramond/grids/tree/tree_node_navigator.h"

#include <algorithm>

namespace veltramond::grids {

using Action = base::CollectionChange;

TreeNode::TreeNode(TreeListBox& owner, TreeNode* parentNode, Value item)
    : owner(owner), parentNode(parentNode), item(std::move(item)) {}

void TreeNode::FollowItem() {
    // The former subscription ends first, since a new item without notifications returns early and
    // the node would otherwise go on listening to the old one.
    itemChanged.End();
    auto* notifier = base::As<base::INotifyPropertyChanged>(item.Object().get());
    if (!notifier) return;
    itemChanged = notifier->PropertyChanged().Subscribe([this](Object&, const base::PropertyChangedEventArgs& change) {
        // Holds the node while the change is handled, because handling it can replace children or
        // raise events that take this very node out of the tree.
        auto self = shared_from_this();
        OnItemPropertyChanged(change.propertyName);
    });
}

void TreeNode::Dispose() {
    if (flags.isDisposed) return;
    flags.isDisposed = true;
    // Depth is computed and cached before the parent link changes. A node at depth 3 goes on
    // answering 3, although its parent is the origin from here on.
    itemChanged.End();
    // Its parent may go before whoever still holds it.
    Depth();
    parentNode = owner.OriginTreeNode().get();
    // The entry is taken out of the node before it is given back, so it cannot be returned twice.
    if (opened) owner.openedItems.Remove(std::exchange(opened, nullptr));
    if (children) children->sourceChanged.End();
    if (flags.isEditing) owner.CallOut([this] { SetIsEditingInternal(false, Adapter()); });
    flags.isVisible = false;
    flags.isLoading = false;
}

TreeListBoxItemAdapter* TreeNode::Adapter() const {
    return owner.ItemAdapter().get();
}

const Value& TreeNode::Item() const {
    static const Value none = nullptr;
    // Reading can replace the placeholder, hence the const_cast. What comes back is a reference,
    // so the null answer needs a static value that outlives the call.
    bool isThere = !flags.isVirtualPlaceholder || const_cast<TreeNode*>(this)->ResolveVirtualPlaceholder();
    return isThere ? item : none;
}

void TreeNode::SetItem(Value value) {
    if (item == value) return;
    item = std::move(value);
    FollowItem();
}

// Climbs until it meets a known depth or the origin, then adds the steps. With nothing cached, a
// grandchild of the origin takes 2 steps and gets 2 - 1 = 1; below a parent known to be at 3 it
// takes 1 step and gets 4. Only this node's own result is stored.
int TreeNode::Depth() const {
    if (depth >= -1) return depth;
    int steps = 0;
    const TreeNode* known = this;
    while (known->parentNode && known->depth < -1) {
        known = known->parentNode;
        ++steps;
    }
    return depth = steps + (known->parentNode ? known->depth : -1);
}

// --- Children

const std::vector<Ref<TreeNode>>& TreeNode::ChildNodes() const {
    // The answer is a reference, so a node without children hands out one shared empty list.
    static const std::vector<Ref<TreeNode>> none;
    return children ? children->nodes : none;
}

TreeNode::Children& TreeNode::EnsureChildren() {
    if (!children) children = std::make_shared<Children>();
    return *children;
}

bool TreeNode::HasChildNodes(bool canUpdateItemsSource) {
    if (canUpdateItemsSource) UpdateItemsSource();
    return !ChildNodes().empty();
}

void TreeNode::UpdateItemsSource(PendingExpansions* pendingExpansions) {
    if (flags.isItemsSourceInitialized) return;
    // Set before the adapter is asked, so a call that comes back here during GetChildren returns
    // at once instead of asking again.
    flags.isItemsSourceInitialized = true;
    auto adapter = owner.ItemAdapter();
    Value source;
    try {
        if (adapter && !Item().IsNull()) source = adapter->GetChildren(owner, Item());
    } catch (...) {
        flags.isItemsSourceInitialized = false;  // the next one asks again
        throw;
    }
    SetItemsSource(source, false, pendingExpansions);
}

// Replaces the children as a whole. Without force, an equal source leaves the existing nodes and
// their state alone. A disposed node takes no children, but still counts as having been asked.
void TreeNode::SetItemsSource(const Value& source, bool force, PendingExpansions* pendingExpansions) {
    flags.isItemsSourceInitialized = true;
    Value former = children ? children->source : Value();
    if ((!force && former == source) || flags.isDisposed) return;
    owner.ChangeSelection([&] {
        if (children) {
            children->sourceChanged.End();
            // The list of nodes is emptied before they are destroyed, so whoever looks at the
            // children during that time finds none that are half gone.
            owner.DestroyTreeNodes(std::exchange(children->nodes, {}), false);
            if (source.IsNull()) children.reset();
        }
        if (source.IsNull()) return;
        EnsureChildren().source = source;
        if (auto* notifier = base::As<base::INotifyCollectionChanged>(source.Object().get())) {
            children->sourceChanged =
                notifier->CollectionChanged().Follow([this](const base::CollectionChangedEventArgs& change) {
                    auto self = shared_from_this();
                    owner.ChangeSelection([&] { OnItemsSourceChanged(change); });
                });
        }
        UpdateChildNodes(pendingExpansions);
        // A collapsed or hidden node gets its nodes but no rows; those are inserted when it is
        // expanded while visible.
        if (AreChildrenShown()) owner.InsertChildTreeNodes(*this);
    });
    UpdateIsExpandable();
}

void TreeNode::UpdateChildNodes(PendingExpansions* pendingExpansions) {
    // This reference keeps the Children object and its source alive, even if a callback resets the
    // member while nodes are being made.
    auto target = children;
    // A source that is not an indexed list leaves the node without children.
    auto* list = base::As<base::IReadOnlyList>(target->source.Object().get());
    if (!list) return;
    auto adapter = owner.ItemAdapter();
    bool isVirtualized = owner.IsDataVirtualizationEnabled() && adapter;
    {
        // While this is set, OnItemsSourceChanged only notes that something changed and leaves the
        // nodes alone.
        base::Temporarily making(target->isMaking, true);
        // Starts over when the source changed during the making. If 3 items were read and a fourth
        // is added while their nodes are made, the 3 nodes are destroyed and the next round reads
        // a count of 4.
        do {
            target->hasChangedMeanwhile = false;
            owner.DestroyTreeNodes(std::exchange(target->nodes, {}), false);
            std::vector<Value> items;
            int count = list->Count();
            items.reserve(count);
            for (int i = 0; i < count; ++i) {
                // With virtualization the items themselves are not read here; each index gets a
                // placeholder that is resolved on the first call of Item().
                Value next = isVirtualized ? Value(adapter->CreateVirtualPlaceholder(owner, Item(), i)) : list->ItemAt(i);
                // Null items get no node, so from there on a node's index can be smaller than its
                // item's index in the source.
                if (!next.IsNull()) items.push_back(std::move(next));
            }
            target->nodes = MakeNodes(items, pendingExpansions);
        } while (target->hasChangedMeanwhile && children == target);
    }
    // If the node was disposed of or its Children replaced meanwhile, nobody will use these nodes,
    // so they are destroyed here.
    if (children != target || flags.isDisposed) owner.DestroyTreeNodes(std::exchange(target->nodes, {}), false);
}

std::vector<Ref<TreeNode>> TreeNode::MakeNodes(const std::vector<Value>& items, PendingExpansions* pendingExpansions) {
    std::vector<Ref<TreeNode>> nodes;
    nodes.reserve(items.size());
    // While UpdateFilterState is opening nodes it visits the new children itself, so they are not
    // filtered a second time here.
    auto predicate = owner.isFilterOnItsWay ? nullptr : owner.GetFilterPredicate();
    for (const auto& each : items) {
        nodes.push_back(owner.CreateTreeNode(*this, each, pendingExpansions));
        if (!predicate) continue;
        owner.CallOut([&] { nodes.back()->UpdateFilterState(predicate, owner.AutoExpandItemsOnFilter()); });
    }
    return nodes;
}

void TreeNode::InvalidateChildren() {
    // The force matters when the source is null already: the call must not stop at the comparison.
    // It also marks the children as asked for, which is why the flag is cleared afterwards.
    SetItemsSource(nullptr, true);
    flags.isItemsSourceInitialized = false;
    // Rows that are open are filled again at once.
    if (AreChildrenShown()) UpdateItemsSource();
    UpdateIsExpandable();
}

// The cached index is checked against the siblings before it is trusted. If the first sibling was
// removed, a node cached at 5 finds another one there, and a single pass renumbers all siblings,
// so the next of them to ask needs no search.
int TreeNode::IndexInParent() const {
    if (!parentNode) return -1;
    const auto& siblings = parentNode->ChildNodes();
    auto stands = [&] { return indexInParent < static_cast<int>(siblings.size()) && siblings[indexInParent].get() == this; };
    if (!stands()) {
        // An index past the end makes the final check fail for a node that is no longer among the
        // siblings, which gives -1.
        indexInParent = static_cast<int>(siblings.size());
        for (int i = 0; i < static_cast<int>(siblings.size()); ++i) siblings[i]->indexInParent = i;
    }
    return stands() ? indexInParent : -1;
}

std::vector<TreeNode*> TreeNode::GetAncestorNodes() const {
    std::vector<TreeNode*> ancestors;
    // Nearest ancestor first; the origin is left out.
    for (auto* node = parentNode; node && !node->IsOrigin(); node = node->parentNode) ancestors.push_back(node);
    return ancestors;
}

// --- Changes of the children

void TreeNode::OnItemsSourceChanged(const base::CollectionChangedEventArgs& change) {
    // Tells SetIsExpandedInternal that rows have been dealt with here and must not be inserted
    // again.
    flags.isItemsSourceChanged = true;
    if (!children) return;
    if (children->isMaking) {
        children->hasChangedMeanwhile = true;
        return;
    }
    int count = static_cast<int>(children->nodes.size());
    int oldCount = static_cast<int>(change.oldItems.size());
    // Only a single item that really is where the change says it was, with a target inside the
    // list, is moved in place. Any other move rebuilds the children.
    bool isMove = change.action == Action::Move && oldCount == 1 && change.newItems == change.oldItems &&
                  change.newStartingIndex >= 0 && change.newStartingIndex < count &&
                  IsChildAt(change.oldStartingIndex, change.oldItems[0]);
    if (change.action == Action::Reset || (change.action == Action::Move && !isMove)) {
        MakeChildrenAgain();
    } else if (isMove) {
        MoveChild(change.oldStartingIndex, change.newStartingIndex);
    } else {
        // Destroying nodes may lead to a new source. Its items would have been read in full by
        // then, so the additions of the old one are dropped.
        auto target = children;
        RemoveChildren(change.oldStartingIndex, change.oldItems, change.action == Action::Replace);
        if (children == target) AddChildren(change.newStartingIndex, change.newItems);
    }
    // Items above may be shown for the sake of those below.
    if (owner.IsFilterActive() && !isMove) owner.RequestApplyFilter();
    UpdateIsExpandable();
}

bool TreeNode::IsChildAt(int index, const Value& value) const {
    const auto& nodes = ChildNodes();
    if (index < 0 || index >= static_cast<int>(nodes.size())) return false;
    // Compares the stored value directly, since going through Item() would resolve the placeholder
    // just to look at it.
    return nodes[index]->flags.isVirtualPlaceholder || nodes[index]->item == value;
}

// The new nodes are made completely before they join their siblings, so a change that arrives
// during the making can still discard them.
void TreeNode::AddChildren(int index, const std::vector<Value>& items) {
    std::vector<Value> added;
    std::ranges::copy_if(items, std::back_inserter(added), [](const Value& each) { return !each.IsNull(); });
    if (added.empty()) return;
    auto target = children;
    std::vector<Ref<TreeNode>> made;
    {
        base::Temporarily making(target->isMaking, true);
        target->hasChangedMeanwhile = false;
        made = MakeNodes(added, nullptr);
    }
    // Whoever was told of them may have taken this one away, or others of them.
    bool isGone = flags.isDisposed || children != target;
    // If the node or its Children are gone, the new nodes are simply dropped. If only the source
    // changed again, the given index may no longer be right, so the children are rebuilt from the
    // source.
    if (isGone || target->hasChangedMeanwhile) {
        owner.DestroyTreeNodes(std::move(made), false);
        if (!isGone) MakeChildrenAgain();
        return;
    }
    auto& nodes = target->nodes;
    int count = static_cast<int>(nodes.size());
    // A negative index appends, and one that is too large is cut to the end: with 3 children, both
    // -1 and 7 give 3.
    int place = index < 0 ? count : std::min(index, count);
    nodes.insert(nodes.begin() + place, made.begin(), made.end());
    if (AreChildrenShown()) owner.InsertTreeNodes(RowForChild(place), made);
}

void TreeNode::RemoveChildren(int index, const std::vector<Value>& items, bool canRefocus) {
    auto& nodes = children->nodes;
    bool fits = !items.empty();
    // The quick way needs the whole run to match at the given index; one mismatch sends all the
    // items to the search below.
    for (int i = 0; fits && i < static_cast<int>(items.size()); ++i) fits = IsChildAt(index + i, items[i]);
    if (fits) {
        auto first = nodes.begin() + index;
        std::vector<Ref<TreeNode>> removed(first, first + static_cast<int>(items.size()));
        nodes.erase(first, first + static_cast<int>(items.size()));
        return owner.DestroyTreeNodes(std::move(removed), canRefocus);
    }
    // Indices can differ where null items were skipped. For a source of A, null, B the node of B
    // is at 1, but its removal is reported at 2, so it is looked up by value. Among equal items
    // the first one goes.
    for (const auto& each : items) {
        auto found = std::ranges::find(children->nodes, each, &TreeNode::item);
        if (found == children->nodes.end()) continue;
        auto removed = *found;
        children->nodes.erase(found);
        owner.DestroyTreeNodes({removed}, canRefocus);
    }
}

// The new index counts after the removal: moving 1 to 3 in A, B, C, D gives A, C, D and then A, C,
// D, B. The node itself is kept, and with it its expansion and its children.
void TreeNode::MoveChild(int oldIndex, int newIndex) {
    auto& nodes = children->nodes;
    auto node = nodes[oldIndex];
    nodes.erase(nodes.begin() + oldIndex);
    nodes.insert(nodes.begin() + newIndex, node);
    if (node->flags.isVisible) owner.MoveTreeNodes(*node);
}

void TreeNode::MakeChildrenAgain() {
    Value source = children->source;
    // Taken before the nodes are destroyed, as the new nodes know nothing of the former selection.
    auto selected = owner.SelectedNodes();
    owner.DestroyTreeNodes(std::exchange(children->nodes, {}), true);
    if (!children || children->source != source) return;  // somebody has replaced them meanwhile
    UpdateChildNodes(nullptr);
    if (AreChildrenShown()) owner.InsertChildTreeNodes(*this);
    owner.SelectAgain(selected);
}

// The row comes after the whole visible branch of the nearest earlier sibling that has a row. If
// the parent is in row 4, the first child in row 5 and that child's children in rows 6 and 7, the
// second child belongs in row 8. Without such a sibling it is the row below the parent, which for
// the origin is -1 + 1 = 0.
int TreeNode::RowForChild(int childIndex) const {
    const auto& nodes = ChildNodes();
    for (int i = childIndex - 1; i >= 0; --i) {
        if (nodes[i]->IsVisible()) return nodes[i]->GetLastVisibleDescendantNodeOrSelf().VisibleItemsIndex() + 1;
    }
    return VisibleItemsIndex() + 1;
}

// --- Changes of the item

void TreeNode::OnItemPropertyChanged(std::u16string_view name) {
    auto adapter = owner.ItemAdapter();
    // An empty name means that any property may have changed. Disposal is checked at every use,
    // because handling one property can end the node before the next is looked at.
    auto isAbout = [&](const std::optional<std::u16string>& path) {
        return !flags.isDisposed && (name.empty() || (path && *path == name));
    };
    // Of what only the list knows, the item cannot say that it has changed.
    auto isAboutOwn = [&](const std::optional<std::u16string>& path) { return path && isAbout(path); };
    if (!adapter) return;
    // A root item without a row is always open, and nothing else can be done with it.
    if (!IsOrigin() && isAboutOwn(adapter->IsExpandedPathResolved())) {
        bool isOpen = adapter->GetIsExpanded(owner, item);
        // The same item may have been opened at another of its places. This one follows only if it
        // could open by itself, or an item that contains itself would open level after level.
        bool standsElsewhere = previousOfItem || nextOfItem;
        bool isMeantElsewhere = isOpen && standsElsewhere && !CanOpenByItself();
        // No adapter is passed, since the value has just come from the item and need not be
        // written back.
        if (!isMeantElsewhere) SetIsExpandedInternal(isOpen, nullptr, TreeExpansionKind::Single, item);
    }
    // Children that were not asked for yet are left so; the later request will read the current
    // ones anyway.
    if (isAbout(adapter->ChildrenPathResolved()) && flags.isItemsSourceInitialized) {
        flags.isItemsSourceChanged = true;
        SetItemsSource(adapter->GetChildren(owner, Item()), false);
    }
    if (IsOrigin()) return;
    if (isAbout(adapter->IsSelectablePathResolved())) SetIsSelectable(adapter->GetIsSelectable(owner, Item()));
    if (isAboutOwn(adapter->IsSelectedPathResolved()) && adapter->GetIsSelected(owner, Item()) != flags.isSelected) {
        flags.isSelected ? owner.RemoveFromSelection(*this) : owner.AddToSelection(*this, true, false);
    }
    if (isAboutOwn(adapter->IsEditingPathResolved())) SetIsEditingInternal(adapter->GetIsEditing(owner, Item()), nullptr);
    if (isAbout(adapter->IsLoadingPathResolved())) SetIsLoading(adapter->GetIsLoading(owner, Item()));
}

// --- Expansion

bool TreeNode::HasFilteredChildNodes() {
    UpdateItemsSource();
    if (!IsFiltering()) return !ChildNodes().empty();
    return std::ranges::any_of(ChildNodes(), &TreeNode::PassesFilter);
}

// Tries to answer without fetching children. A collapsed node that queries on expansion counts as
// expandable until opening it shows otherwise; the other cases go on to HasFilteredChildNodes,
// which fetches them.
bool TreeNode::IsExpandable() {
    if (Item().IsNull()) return false;
    auto adapter = owner.ItemAdapter();
    if (adapter) {
        if (adapter->GetExpandability(owner, Item(), Depth()) == TreeItemExpandability::Never) return false;
        if (!flags.isItemsSourceInitialized &&
            adapter->GetChildrenQueryMode(owner, Item()) == TreeItemChildrenQueryMode::OnExpansion) {
            if (!adapter->CanHaveChildren(owner, Item())) {
                // The answer that there can be no children is kept like an empty result, so the
                // adapter is not asked for them later unless they are invalidated.
                flags.isItemsSourceInitialized = true;
                return false;
            }
            if (!flags.isExpanded) return true;
        }
    }
    // A node that is still loading keeps its expander although it has no children yet.
    return flags.isLoading || HasFilteredChildNodes();
}

void TreeNode::UpdateIsExpandable() {
    if (auto row = container.lock()) row->SetIsExpandable(IsExpandable());
}

Value TreeNode::Identity() const {
    auto adapter = owner.ItemAdapter();
    return adapter && !Item().IsNull() ? adapter->GetIdentity(owner, Item()) : Value();
}

// If A holds B and B holds A again, the inner A meets its own identity two levels up and gets
// false. Without an identity nothing can be recognized as a repetition, so the answer is true.
bool TreeNode::CanOpenByItself() const {
    auto identity = Identity();
    if (identity.IsNull()) return true;
    for (const auto* above = parentNode; above; above = above->parentNode) {
        if (above->Identity() == identity) return false;
    }
    return opened || owner.openedItems.HasRoomFor(identity);
}

bool TreeNode::OpenUp(bool canUpdateItemsSource) {
    bool hasChildNodes = HasChildNodes(canUpdateItemsSource);
    NoteOpened();
    return hasChildNodes;
}

void TreeNode::NoteOpened() {
    // Only nodes with children are counted, and once at most: the entry stays through later
    // collapsing until Dispose gives it back.
    if (opened || IsOrigin() || flags.isDisposed || ChildNodes().empty()) return;
    auto identity = Identity();
    if (!identity.IsNull()) opened = owner.openedItems.Add(identity);
}

// Unlike Expand and Collapse, this does not ask whether the node is expandable.
void TreeNode::SetIsExpanded(bool value) {
    SetIsExpandedInternal(value, Adapter(), TreeExpansionKind::Single, Item());
}

bool TreeNode::Expand(TreeExpansionKind kind, const Value& sourceItem) {
    if (flags.isExpanded || !IsExpandable()) return false;
    SetIsExpandedInternal(true, Adapter(), kind, sourceItem);
    // The flag is read again, because a handler may have cancelled the change.
    return flags.isExpanded;
}

bool TreeNode::Collapse(TreeExpansionKind kind, const Value& sourceItem) {
    if (!flags.isExpanded || !IsExpandable()) return false;
    SetIsExpandedInternal(false, Adapter(), kind, sourceItem);
    return !flags.isExpanded;
}

void TreeNode::ExpandInitially(PendingExpansions& pendingExpansions) {
    // Others that wait with it may have opened the same meanwhile.
    if (CanOpenByItself()) SetIsExpandedInternal(true, nullptr, TreeExpansionKind::Single, Item(), &pendingExpansions);
}

bool TreeNode::ExpandToRoot() {
    bool hasExpanded = false;
    // The compound assignment calls Expand for every ancestor, also after one of them has answered
    // true.
    for (auto* node : GetAncestorNodes()) hasExpanded |= node->Expand();
    return hasExpanded;
}

// The order is: event that can cancel, flag, row, adapter, child rows, final event. The flag
// changes before the adapter is told, so a notification the item sends in reply finds the value in
// place already and ends at the first check.
void TreeNode::SetIsExpandedInternal(bool value, TreeListBoxItemAdapter* adapter, TreeExpansionKind kind,
                                     const Value& sourceItem, PendingExpansions* pendingExpansions) {
    if (flags.isExpanded == value || (!IsOrigin() && Item().IsNull())) return;
    auto self = shared_from_this();
    if (!IsOrigin()) {
        TreeListBoxItemExpansionEventArgs arguments(Item(), Container(), kind, sourceItem);
        value ? owner.RaiseItemExpandingEvent(arguments) : owner.RaiseItemCollapsingEvent(arguments);
        if (arguments.cancel) {
            // The row may show the requested state already, so it is set back to what the node
            // really has.
            if (auto row = Container()) row->ChangeValue(TreeListBoxItem::IsExpandedProperty(), IsExpanded());
            return;
        }
        if (flags.isExpanded == value) return;  // the handler has done it
    }
    flags.isExpanded = value;
    // Cleared before the adapter is told, so that afterwards it shows whether the children were
    // replaced during that call.
    flags.isItemsSourceChanged = false;
    if (auto row = Container()) row->ChangeValue(TreeListBoxItem::IsExpandedProperty(), value);
    owner.ChangeSelection([&] {
        if (adapter) owner.CallOut([&] { adapter->SetIsExpanded(owner, Item(), value); });
        // Children that were replaced meanwhile have their rows already.
        if (!flags.isItemsSourceChanged && flags.isExpanded == value && !flags.isDisposed) {
            if (!value) {
                owner.HideChildTreeNodes(*this);
            } else if (flags.isItemsSourceInitialized) {
                owner.InsertChildTreeNodes(*this);
            } else {
                // Inserts the rows as well, since the node counts as expanded by now and
                // SetItemsSource sees that.
                UpdateItemsSource(pendingExpansions);
            }
            NoteOpened();
        }
        UpdateIsExpandable();
    });
    if (IsOrigin()) return;
    TreeListBoxItemExpansionEventArgs arguments(Item(), Container(), kind, sourceItem);
    value ? owner.RaiseItemExpandedEvent(arguments) : owner.RaiseItemCollapsedEvent(arguments);
}

bool TreeNode::ExpandAll() {
    // A copy, because Item() gives a reference into the node, whose value may be replaced while
    // the branch is worked through.
    Value source = Item();
    return owner.ExpandNodes(this, TreeExpansionKind::Branch, source);
}

bool TreeNode::CollapseAll() {
    Value source = Item();
    return owner.CollapseNodes(this, TreeExpansionKind::Branch, source);
}

// --- Rows

int TreeNode::VisibleItemsIndex() const {
    return IsOrigin() || !flags.isVisible ? -1 : owner.VisibleItems().IndexOf(*this);
}

TreeNode* TreeNode::GetFirstVisibleAncestorNode() const {
    for (auto* node = parentNode; node && !node->IsOrigin(); node = node->parentNode) {
        if (node->IsVisible()) return node;
    }
    return nullptr;
}

TreeNode& TreeNode::GetLastVisibleDescendantNodeOrSelf() {
    auto* node = this;
    while (true) {
        const auto& nodes = node->ChildNodes();
        // Searches from the end and skips children without a row, such as filtered ones, then goes
        // on below the one it found.
        auto last = std::find_if(nodes.rbegin(), nodes.rend(), [](const auto& child) { return child->IsVisible(); });
        if (last == nodes.rend()) return *node;
        node = last->get();
    }
}

// --- Selection

void TreeNode::SetIsSelected(bool value) {
    if (flags.isSelected == value) return;
    value ? owner.AddToSelection(*this, true, false) : owner.RemoveFromSelection(*this);
    // The row may have been refused.
    if (auto row = Container()) row->ChangeValue(TreeListBoxItem::IsSelectedProperty(), IsSelected());
}

bool TreeNode::SetIsSelectedInternal(bool value, TreeListBoxItemAdapter* adapter) {
    if (flags.isSelected == value) return false;
    // Comes before the flag changes, while the node still tells its former state.
    owner.NoteSelectionChange(*this);
    flags.isSelected = value;
    if (auto row = Container()) row->ChangeValue(TreeListBoxItem::IsSelectedProperty(), value);
    // The item may have said so itself.
    owner.CallOut([&] {
        // Selecting is not written to an item that already reports itself selected; deselecting is
        // written whenever there is an adapter.
        if (adapter && !(value && adapter->GetIsSelected(owner, Item()))) adapter->SetIsSelected(owner, Item(), value);
    });
    return true;
}

// The adapter is asked on first use and the answer kept, until the item reports a change. A null
// item cannot be selected.
bool TreeNode::IsSelectable() {
    if (!flags.isSelectableInitialized) {
        auto adapter = owner.ItemAdapter();
        SetIsSelectable(!Item().IsNull() && (!adapter || adapter->GetIsSelectable(owner, Item())));
    }
    return flags.isSelectable;
}

void TreeNode::SetIsSelectable(bool value) {
    flags.isSelectableInitialized = true;
    if (flags.isSelectable != value) {
        flags.isSelectable = value;
        // A selected node that may no longer be selected leaves the selection at once.
        if (!value && flags.isSelected) owner.RemoveFromSelection(*this);
    }
    if (auto row = Container()) row->SetIsSelectable(value);
}

// --- Editing and loading

void TreeNode::SetIsEditing(bool value) {
    SetIsEditingInternal(value, Adapter());
}

bool TreeNode::SetIsEditingInternal(bool value, TreeListBoxItemAdapter* adapter) {
    if (flags.isEditing == value) return false;
    flags.isEditing = value;
    if (value) owner.EnsureContainerVisible(*this);
    if (adapter) adapter->SetIsEditing(owner, Item(), value);
    return true;
}

bool TreeNode::IsEditable() const {
    auto adapter = owner.ItemAdapter();
    return adapter && !Item().IsNull() && adapter->GetIsEditable(owner, Item());
}

bool TreeNode::CanEdit() const {
    return !flags.isEditing && IsEditable() && owner.ActiveTreeNode().get() == this;
}

// When loading ends without any children, the node is collapsed again. The check does not fetch
// children, as that would start another request.
void TreeNode::SetIsLoading(bool value) {
    if (flags.isLoading == value) return;
    flags.isLoading = value;
    // There was nothing to load.
    if (!value && !HasChildNodes(false)) SetIsExpanded(false);
    UpdateIsExpandable();
}

// --- Filtering

void TreeNode::UpdateFilterState(const FilterPredicate& predicate, bool autoExpand) {
    using Result = ui::DataFilterResult;
    struct Step {
        Ref<TreeNode> node;
        size_t above;
        Result result = Result::Included;
        bool canOpen = true;
        bool hasPassingChild = false;
    };
    // Level by level: what stands in many places is opened up where it is nearest.
    std::vector<Step> steps;

    // What is included or excluded with all below it settles the rest of the branch.
    auto isSettled = [](Result result) { return result == Result::IncludedWithDescendants || result == Result::Excluded; };
    auto enter = [&](Ref<TreeNode> node, size_t above, Result resultAbove) {
        // Without a predicate only nodes that are being filtered have anything to undo; the walk
        // does not go below the others.
        if (!node->IsFiltering() && !predicate) return;
        // Remembered only when filtering begins. A second filter would otherwise store the
        // expansion that the first one had caused.
        if (!node->IsFiltering()) node->flags.isExpandedAfterFiltering = node->flags.isExpanded;
        Step step{.node = node, .above = above};
        bool isPlaceForRows = node->Item().IsNull();
        if (isSettled(resultAbove)) {
            step.result = resultAbove;
        } else if (predicate && !isPlaceForRows) {
            owner.CallOut([&] { step.result = predicate(node->Item()); });
        }
        auto adapter = owner.ItemAdapter();
        // With automatic expansion, a filter may also fetch children that normally wait for the
        // node to be opened, since matches below could not be found otherwise.
        bool canQuery = !adapter || node->Item().IsNull() || (predicate && autoExpand) ||
                        adapter->GetChildrenQueryMode(owner, node->Item()) == TreeItemChildrenQueryMode::OnDisplay;
        canQuery = canQuery && predicate && step.result != Result::Excluded && node->Depth() < TreeListBox::DepthLimit;
        // Children known to be none need no opening, so canOpen keeps its default.
        canQuery = canQuery && !(node->IsItemsSourceInitialized() && node->ChildNodes().empty());
        if (canQuery) owner.CallOut([&] { step.canOpen = node->CanOpenByItself(); });
        owner.CallOut([&] {
            // Keeps MakeNodes from filtering the children that are fetched here; the outer loop
            // enters them itself.
            base::Temporarily onItsWay(owner.isFilterOnItsWay, true);
            if (canQuery && step.canOpen) node->OpenUp(true);
        });
        steps.push_back(std::move(step));
    };
    auto leave = [&](const Step& step) {
        auto& node = *step.node;
        if (node.IsDisposed()) return;
        bool isIncluded = step.result == Result::Included || step.result == Result::IncludedWithDescendants;
        // What somebody has opened there is shown all the same.
        bool hasPassingChild = step.hasPassingChild && (step.canOpen || node.IsExpanded());
        node.flags.includesDescendants = predicate && step.result == Result::IncludedWithDescendants;
        if (!predicate) {
            node.flags.filterState = TreeItemFilterState::None;
        } else if (isIncluded) {
            node.flags.filterState = TreeItemFilterState::Included;
        } else {
            // A node that fails by itself stays if a child passes: with a result of
            // IncludedByDescendants and one passing child it becomes DescendantIncluded, without
            // one Excluded.
            node.flags.filterState = step.result == Result::IncludedByDescendants && hasPassingChild
                                         ? TreeItemFilterState::DescendantIncluded
                                         : TreeItemFilterState::Excluded;
        }
        owner.CallOut([&] {
            if (autoExpand && !node.IsOrigin()) {
                if (predicate && hasPassingChild) node.Expand();
                if (!predicate) node.SetIsExpanded(node.flags.isExpandedAfterFiltering);
            }
            node.UpdateIsExpandable();
        });
        // Passes the outcome up to the parent's step. The starting node has 0 as its own place
        // above, so its note goes to itself and changes nothing more.
        if (node.PassesFilter()) steps[step.above].hasPassingChild = true;
    };

    // A node added later under a parent that was included with all its descendants takes over that
    // result without asking the predicate.
    bool isIncludedFromAbove = parentNode && parentNode->flags.includesDescendants;
    enter(shared_from_this(), 0, isIncludedFromAbove ? Result::IncludedWithDescendants : Result::Included);
    // The vector grows while it is walked, so steps are reached by index, and node and result are
    // copied; a reference would dangle once it reallocates.
    for (size_t i = 0; i < steps.size(); ++i) {
        auto node = steps[i].node;
        auto result = steps[i].result;
        for (size_t next = 0; next < node->ChildNodes().size(); ++next) {
            enter(Ref<TreeNode>(node->ChildNodes()[next]), i, result);
        }
    }
    // Backwards, because a parent was added before its children. With A at 0, B at 1, C at 2 and a
    // child of B at 3, the child is decided first and has told B before B's turn comes.
    for (; !steps.empty(); steps.pop_back()) leave(steps.back());
}

// --- Placeholders

bool TreeNode::ResolveVirtualPlaceholder() {
    if (!flags.isVirtualPlaceholder || flags.isDisposed || !parentNode || !parentNode->children) return false;
    auto* placeholder = base::As<ITreeItemVirtualPlaceholder>(item.Object().get());
    auto* list = base::As<base::IReadOnlyList>(parentNode->children->source.Object().get());
    // Others may have come and gone since it was made.
    int index = placeholder ? IndexInParent() : -1;
    // A node that is still being made is not among its siblings yet, so the index it was created
    // with is used.
    if (placeholder && index < 0) index = placeholder->Index();
    if (!list || index < 0 || index >= list->Count()) return false;
    Value real = list->ItemAt(index);
    if (real.IsNull()) return false;
    // Cleared before the list is told, so that a call of Item() from there gets the real item and
    // does not try to resolve it again.
    flags.isVirtualPlaceholder = false;
    Value former = item;
    SetItem(std::move(real));
    owner.OnItemResolved(*this, former);
    return true;
}

// --- Paths

std::optional<std::u16string> TreeNode::FullPath() const {
    auto adapter = owner.ItemAdapter();
    if (!adapter) return std::nullopt;
    auto separator = owner.PathSeparator();
    std::u16string path;
    auto ancestors = GetAncestorNodes();
    for (auto ancestor = ancestors.rbegin(); ancestor != ancestors.rend(); ++ancestor) {
        // An ancestor without a path still adds its separator: with "/" as separator, "a", none
        // and "c" give "a//c".
        path += adapter->GetPath(owner, (*ancestor)->Item()).value_or(u"") + separator;
    }
    return path + adapter->GetPath(owner, Item()).value_or(u"");
}

void TreeNode::ExecuteDefaultAction() {
    owner.ExecuteDefaultAction(*this);
}

}  // namespace veltramond::grids
