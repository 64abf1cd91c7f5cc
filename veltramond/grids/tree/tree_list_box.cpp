/*
 * Turns a hierarchy of items, read through an adapter, into a flat list of rows and keeps the two
 * in step. An origin node holds the top level; from there, expanded nodes that pass the filter are
 * flattened into visibleItems, which is the control's items source. A map leads from an item to
 * its nodes, so that known items are found without walking the tree. Taking rows away also settles
 * selection, anchor and focus. Adapters and event handlers may change the tree in the middle of an
 * operation, hence the strong references and the checks for disposed nodes.
 */
#include "veltramond/grids/tree/tree_list_box.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/grids/tree/automation_peers.h"
#include "veltramond/grids/tree/tree_list_box_item.h"
#include "veltramond/grids/tree/tree_list_box_item_adapter.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/windows/core_dispatcher.h"
#include "veltramond/ui/data/deferrable_observable_collection.h"

#include <algorithm>
#include <ranges>
#include <unordered_set>

namespace veltramond::grids {

using platform::Affects;

DEFINE_PROPERTY(TreeListBox, RootItem, nullptr, Affects::Nothing, &TreeListBox::OnRootItemPropertyChanged)
DEFINE_PROPERTY(TreeListBox, IsRootItemVisible, false, Affects::Nothing, &TreeListBox::OnIsRootItemVisiblePropertyChanged)
DEFINE_PROPERTY(TreeListBox, ItemAdapter, nullptr, Affects::Nothing, &TreeListBox::ShowRootAgain)
DEFINE_PROPERTY(TreeListBox, IndentIncrement, 20.0, Affects::Nothing, &TreeListBox::UpdateIndents)
DEFINE_PROPERTY(TreeListBox, TopLevelIndent, 20.0, Affects::Nothing, &TreeListBox::UpdateIndents)
DEFINE_READ_ONLY_PROPERTY(TreeListBox, IsEmpty, true)
DEFINE_PROPERTY(TreeListBox, EmptyContent, nullptr)
DEFINE_PROPERTY(TreeListBox, EmptyContentTemplate, nullptr)
DEFINE_PROPERTY(TreeListBox, IsDataVirtualizationEnabled, false)
DEFINE_PROPERTY(TreeListBox, PathSeparator, u"\\")

void TreeListBox::OnConstructed() {
    ItemsControl::OnConstructed();
    visibleItemsChanged =
        visibleItems->CollectionChanged().Subscribe([this](auto&, auto& change) { OnVisibleItemsChanged(change); });
    SetItemsSource(visibleItems);
    // The origin has no parent and stands for no row. It counts as visible and expanded because
    // the rows of children are shown only below such a node.
    originTreeNode = std::make_shared<TreeNode>(*this, nullptr, nullptr);
    originTreeNode->SetIsVisible(true);
    originTreeNode->SetIsExpanded(true);
}

// Besides IsEmpty, this counts in rowsMoved by how many rows the content in view has shifted, so
// that the scroll position can follow once for a whole series of changes.
void TreeListBox::OnVisibleItemsChanged(const base::CollectionChangedEventArgs& change) {
    if (IsEmpty() != visibleItems->IsEmpty()) SetValue(IsEmptyProperty(), visibleItems->IsEmpty());
    // The offset is counted in rows. It does not know the shifts still waiting, so they are added:
    // at offset 50, after 3 rows came in above, the first row in view is now 53.
    int first = scrollViewer ? static_cast<int>(scrollViewer->VerticalOffset()) + rowsMoved : 0;
    // At the very top nothing is held in place, so rows inserted there come into view.
    if (first <= 0 || !View()) return;
    int former = rowsMoved;
    if (change.action == base::CollectionChange::Add && change.newStartingIndex <= first) {
        rowsMoved += static_cast<int>(change.newItems.size());
    }
    if (change.action == base::CollectionChange::Remove && change.oldStartingIndex < first) {
        // Only rows above the view count. If 20 rows go from row 45 on while row 50 is the first
        // in view, the shift is 5.
        rowsMoved -= std::min(static_cast<int>(change.oldItems.size()), first - change.oldStartingIndex);
    }
    // One waiting call is enough for later changes. Should the sum return to zero and leave it
    // again, a second call is queued, and the one that finds zero does nothing.
    if (former != 0 || rowsMoved == 0) return;
    RunLater([this] { KeepRowsInPlace(); });
}

void TreeListBox::KeepRowsInPlace() {
    if (rowsMoved == 0) return;
    // Worked out before the layout below, so that an offset changed by that layout does not enter
    // the sum.
    double offset = scrollViewer->VerticalOffset() + rowsMoved;
    // It only scrolls as far as the last layout knows.
    UpdateLayout();
    rowsMoved = 0;
    scrollViewer->ChangeView(std::nullopt, offset);
}

// --- The whole tree

void TreeListBox::OnRootItemPropertyChanged() {
    // The rows are made anew first, so the override and the event handlers already meet the new
    // tree.
    ResetItemsSource();
    EndSearchLater();
    OnRootItemChanged();
    rootItemChanged.Raise(*this, nullptr);
}

void TreeListBox::OnIsRootItemVisiblePropertyChanged() {
    ShowRootAgain();
    OnIsRootItemVisibleChanged();
    isRootItemVisibleChanged.Raise(*this, nullptr);
}

// Rebuilds all rows for the same root and tries to restore the selection: it notes the items above
// the selected nodes, resets, opens those items again from the top down and selects. It also
// serves as the handler for a new adapter, since children and initial expansion come from there.
void TreeListBox::ShowRootAgain() {
    // Taken before the reset, which replaces the nodes. The strong references keep the old ones
    // readable until SelectAgain.
    auto selected = SelectedNodes();
    std::vector<Value> open;
    std::unordered_set<Value> met;
    auto note = [&](const Value& item) {
        if (met.insert(item).second) open.push_back(item);
    };
    for (const auto& node : selected) {
        // A root that has just become a row of its own must be opened before anything below it can
        // be found.
        if (IsRootItemVisible() && node->Item() != RootItem()) note(RootItem());
        // From the top down, because a child's node can be found only after its parent has been
        // opened.
        for (auto* above : node->GetAncestorNodes() | std::views::reverse) note(above->Item());
    }
    // Rows of a long list are known when they are read: first where the selected ones stood, then from the top.
    std::vector<int> formerRows;
    // Selected items not met again yet; the reading below stops when none is left.
    std::unordered_set<Value> unread;
    for (const auto& node : IsDataVirtualizationEnabled() ? selected : std::vector<Ref<TreeNode>>()) {
        for (auto* above : node->GetAncestorNodes() | std::views::reverse) formerRows.push_back(above->VisibleItemsIndex());
        formerRows.push_back(node->VisibleItemsIndex());
        unread.insert(node->Item());
    }
    // Reads one row and opens it if its item stood above a selected one. The former rows list
    // ancestors before their descendants, so opening an ancestor puts rows back below it before
    // their old numbers are tried.
    auto read = [&](int row) {
        if (unread.empty() || row < 0 || row >= visibleItems->Count()) return;
        Ref<TreeNode> node(visibleItems->NodeAt(row));
        if (met.contains(node->Item())) node->Expand();
        unread.erase(node->Item());
    };
    ChangeSelection([&] {
        ResetItemsSource();
        // If the reset itself led to a selection, that one stays and the former one is not
        // restored.
        if (!selectedItems->IsEmpty()) return;
        for (int row : formerRows) read(row);
        // A window of 1000 rows around the first former row: for row 3000 of 10000 it covers 2500
        // to 3499. If only 2000 rows are left, it moves up to 1000 to 1999.
        int first = formerRows.empty() ? 0 : formerRows.front() - 500;
        first = std::max(0, std::min(first, visibleItems->Count() - 1000));  // the list may be shorter now
        // The count is read again each time round, since opening a row adds others.
        for (int row = first; row < std::min(first + 1000, visibleItems->Count()) && !unread.empty(); ++row) read(row);
        for (const auto& item : open) {
            // The reference holds the node while Expand runs, which can call handlers that remove
            // it.
            if (auto* node = FirstOfItem(item)) Ref<TreeNode>(node->shared_from_this())->Expand();
        }
        SelectAgain(selected);
    });
}

void TreeListBox::ResetItemsSource() {
    // Properties can be set before OnConstructed has made the origin; there is nothing to fill
    // then.
    if (!originTreeNode) return;
    // Focus and active item are read while the old rows still exist. Afterwards the old node is of
    // no use, so the focus is sought by item.
    bool hadFocus = IsKeyboardFocusWithin();
    auto active = activeTreeNode.lock();
    Value activeItem = active ? active->Item() : Value();
    ChangeSelection([&] {
        {
            // The batch ends before the selection is synchronized: CreateTreeNode leaves out the
            // adapter's selection while the rows are updating, and SyncSelectedItems makes up for
            // it.
            ui::UpdateBatch batch(*visibleItems);
            originTreeNode->SetItemsSource(nullptr, true);
            FillOrigin();
        }
        SyncSelectedItems();
        if (isSelectedItemAwaited) SelectAwaitedItem(isSearchDue);
    });
    if (hadFocus) RefocusLater(nullptr, activeItem);
}

void TreeListBox::FillOrigin() {
    Value root = RootItem();
    auto adapter = ItemAdapter();
    Value source;
    // A visible root becomes the single top-level item. Otherwise its children form the top level
    // and the root has no row.
    if (IsRootItemVisible() && !root.IsNull()) {
        source = Make<base::ObservableCollection<Value>>(std::vector<Value>{root});
    } else if (adapter && !root.IsNull()) {
        source = adapter->GetChildren(*this, root);
    }
    // A plain list needs no adapter to show what it holds.
    if (source.IsNull() && As<base::IReadOnlyList>(root.Object())) source = root;
    // The origin carries the root item only while that has no row. InvalidateChildren relies on
    // this to tell when the whole list must be made anew.
    originTreeNode->SetItem(IsRootItemVisible() ? Value() : root);
    originTreeNode->UpdateFilterState(GetFilterPredicate(), false);
    originTreeNode->SetItemsSource(source, true);
}

// --- Nodes

Ref<TreeNode> TreeListBox::CreateTreeNode(TreeNode& parentTreeNode, const Value& item,
                                          TreeNode::PendingExpansions* pendingExpansions) {
    auto node = std::make_shared<TreeNode>(*this, &parentTreeNode, item);
    node->FollowItem();
    // Entered in the map before the adapter is asked, so that a lookup made from within its calls
    // finds the node.
    RememberTreeNode(*node);
    auto adapter = ItemAdapter();
    node->flags.isVirtualPlaceholder = As<ITreeItemVirtualPlaceholder>(item.Object().get()) != nullptr;
    // A placeholder stands for an item not read yet, so the adapter is not asked about its state.
    if (!adapter || node->IsVirtualPlaceholder()) return node;
    CallOut([&] {
        if (!adapter->GetIsExpanded(*this, item) || !node->CanOpenByItself()) return;
        // A caller that passes a queue opens the node itself later. Without one, this call owns
        // the queue and works it off below, so nested expansion does not deepen the call stack.
        if (pendingExpansions) return pendingExpansions->push_back(node);
        // Level by level, however deep the tree begins open.
        TreeNode::PendingExpansions wave{node};
        while (!wave.empty()) {
            auto next = std::move(wave.front());
            wave.pop_front();
            // Handlers called for an earlier node may have removed this one meanwhile.
            if (!next->IsDisposed()) CallOut([&] { next->ExpandInitially(wave); });
        }
    });
    // While all rows are made anew, the selection is read when they are there.
    bool takesSelection = SelectionMode() != platform::SelectionMode::Single && !visibleItems->IsUpdating();
    CallOut([&] {
        if (takesSelection && adapter->GetIsSelected(*this, item)) AddToSelection(*node, true, false);
    });
    return node;
}

// Nodes of the same item form a doubly linked chain with the newest at its head, and the map holds
// the head. After A and then B for one item, the map leads to B, and B's nextOfItem is A. The
// pointers own nothing, so a node must be forgotten before it dies.
void TreeListBox::RememberTreeNode(TreeNode& node) {
    auto& first = itemToTreeNodeMapping[node.ItemOrPlaceholder()];
    if (first) first->previousOfItem = &node;
    node.nextOfItem = std::exchange(first, &node);
}

// The item is passed separately because the node may already carry another one, as in
// OnItemResolved, where the entry is still under the placeholder.
void TreeListBox::ForgetTreeNode(TreeNode& node, const Value& item) {
    auto* previous = std::exchange(node.previousOfItem, nullptr);
    auto* next = std::exchange(node.nextOfItem, nullptr);
    if (next) next->previousOfItem = previous;
    // With a predecessor the node was not the head, so the map stays as it is.
    if (previous) {
        previous->nextOfItem = next;
        return;
    }
    auto entry = itemToTreeNodeMapping.find(item);
    if (entry == itemToTreeNodeMapping.end() || entry->second != &node) return;
    entry->second = next;
    // An entry without nodes is removed, so that its key does not keep the item alive.
    if (!next) itemToTreeNodeMapping.erase(entry);
}

TreeNode* TreeListBox::FirstOfItem(const Value& item) const {
    auto entry = itemToTreeNodeMapping.find(item);
    return entry == itemToTreeNodeMapping.end() ? nullptr : entry->second;
}

// The node has exchanged its placeholder for the real item. It moves to the right chain in the
// map, and if it has a row, the list is told that the item there is another.
void TreeListBox::OnItemResolved(TreeNode& node, const Value& placeholder) {
    ForgetTreeNode(node, placeholder);
    RememberTreeNode(node);
    int row = node.VisibleItemsIndex();
    if (row >= 0) visibleItems->TellItemReplaced(row, placeholder);
}

Ref<TreeNode> TreeListBox::GetTreeNode(const Value& item, bool canSearch) {
    if (item.IsNull()) throw base::ArgumentNullException(u"item");
    // An item that stands in several places is best where it can be seen.
    auto* first = FirstOfItem(item);
    // Prefers a node with a row, then any known node, and walks the tree only if the caller allows
    // it.
    for (auto* node = first; node; node = node->nextOfItem) {
        if (node->IsVisible()) return node->shared_from_this();
    }
    if (first) return first->shared_from_this();
    if (!canSearch || visibleItems->IsEmpty()) return nullptr;
    TreeNodeNavigator navigator(visibleItems->NodeAt(0));
    // Below what has been met there is nothing new.
    std::unordered_set<Value> met{originTreeNode->Identity()};
    bool isNew = false;
    do {
        if (navigator.CurrentItem() == item) return navigator.CurrentNode();
        auto identity = navigator.CurrentNode()->Identity();
        // Items may contain each other, so the walk goes below an identity only the first time: if
        // A holds B and B holds A, the second A is not entered. Nodes without an identity cannot
        // be recognized, and the depth limit stops those.
        isNew = navigator.Depth() < DepthLimit && (identity.IsNull() || met.insert(identity).second);
    } while (navigator.GoToNext(isNew, isNew));
    return nullptr;
}

// --- Rows

void TreeListBox::CollectShownNodes(const Ref<TreeNode>& node, std::vector<Ref<TreeNode>>& shown) {
    // An explicit stack in place of recursion, so that deep trees do not exhaust the call stack.
    // The result is in row order: for P with an open child A, which holds A1, and a child B, it is
    // P, A, A1, B.
    struct Step {
        Ref<TreeNode> node;
        size_t next = 0;
    };
    std::vector<Step> way;
    auto show = [&](const Ref<TreeNode>& each) {
        // A node that fails the filter takes everything below it along.
        if (!each->PassesFilter()) return;
        each->SetIsVisible(true);
        // A selected node that gains a row may stand before others in the selection.
        isSelectionUnordered |= each->IsSelected();
        shown.push_back(each);
        if (each->IsExpanded() && each->HasChildNodes(true)) way.push_back({each});
    };
    show(node);
    while (!way.empty()) {
        auto& step = way.back();
        if (step.next < step.node->ChildNodes().size()) {
            // The position advances while the argument is evaluated, before the call. show may
            // push to the stack, after which step no longer refers to anything valid.
            show(Ref<TreeNode>(step.node->ChildNodes()[step.next++]));
        } else {
            way.pop_back();
        }
    }
}

void TreeListBox::InsertTreeNodes(int row, const std::vector<Ref<TreeNode>>& nodes) {
    if (areRowsFrozen) return;
    std::vector<Ref<TreeNode>> shown;
    for (const auto& node : nodes) {
        // Nodes that already have a row are left out, so none is inserted twice.
        if (!node->IsVisible()) CollectShownNodes(node, shown);
    }
    visibleItems->InsertNodes(row, shown);
}

void TreeListBox::InsertChildTreeNodes(TreeNode& node) {
    if (node.IsVisible() && node.HasChildNodes(false)) {
        InsertTreeNodes(node.VisibleItemsIndex() + 1, std::vector(node.ChildNodes()));
    }
}

// The rows of the siblings together with all that is shown below them. This needs siblings in row
// order with no foreign rows between them: from row 4 to a last descendant in row 9 it is first 4,
// count 6. Without a shown sibling the count is 0.
TreeListBox::Rowspan TreeListBox::RowsOf(const std::vector<Ref<TreeNode>>& siblings) const {
    auto isShown = [](const Ref<TreeNode>& node) { return node->IsVisible(); };
    auto first = std::ranges::find_if(siblings, isShown);
    if (first == siblings.end()) return {};
    auto last = std::find_if(siblings.rbegin(), siblings.rend(), isShown);
    int firstRow = visibleItems->IndexOf(**first);
    int lastRow = visibleItems->IndexOf((*last)->GetLastVisibleDescendantNodeOrSelf());
    return firstRow < 0 || lastRow < firstRow ? Rowspan() : Rowspan{firstRow, lastRow - firstRow + 1};
}

// Takes away the rows below a node but keeps the nodes themselves, so they can be shown again.
void TreeListBox::HideChildTreeNodes(TreeNode& node) {
    if (areRowsFrozen || !node.IsVisible()) return;
    ChangeSelection([&] { RemoveRows(RowsOf(node.ChildNodes()), false); });
}

// Removes siblings and everything below them for good. Rows go first, then the selection of nodes
// that had no row, then the map entries and the nodes.
void TreeListBox::DestroyTreeNodes(std::vector<Ref<TreeNode>> nodes, bool canRefocus) {
    if (nodes.empty()) return;
    ChangeSelection([&] {
        RemoveRows(RowsOf(nodes), canRefocus);
        std::vector<Ref<TreeNode>> selected;
        // The list grows while it is read, so that no depth of the tree is too deep. The same goes for letting go.
        for (size_t i = 0; i < nodes.size(); ++i) {
            // A copy, because the insertion below may move the vector's elements.
            auto node = nodes[i];
            if (node->IsSelected()) selected.push_back(node);
            const auto& below = node->ChildNodes();
            nodes.insert(nodes.end(), below.begin(), below.end());
        }
        if (!selected.empty()) Deselect(selected);
        for (const auto& node : nodes) {
            // Forgotten before it is disposed, while the node still gives the key it is filed
            // under.
            ForgetTreeNode(*node, node->ItemOrPlaceholder());
            node->Dispose();
        }
        // Parents go first, and their children are still held here.
        for (auto& node : nodes) node.reset();
    });
}

void TreeListBox::RemoveRows(Rowspan rows, bool canRefocus) {
    if (rows.count == 0) return;
    // Anchor, active node and focus are read before any row changes, since removing rows can alter
    // all three.
    auto anchor = SelectionAnchorTreeNode();
    auto active = ActiveTreeNode();
    bool hadFocus = IsKeyboardFocusWithin();
    std::vector<Ref<TreeNode>> selected;
    for (int row = rows.first; row < rows.first + rows.count; ++row) {
        const auto& node = visibleItems->NodeAt(row);
        node->SetIsVisible(false);
        if (node->IsSelected()) selected.push_back(node);
    }
    if (!selected.empty()) Deselect(selected);
    visibleItems->RemoveNodes(rows.first, rows.count);

    if (anchor && !anchor->IsVisible()) {
        auto* above = anchor->GetFirstVisibleAncestorNode();
        selectionAnchor.reset();
        // The nearest visible ancestor is selected only if nothing else is and no awaited item is
        // still to come.
        if (above && selectedItems->IsEmpty() && !isSelectedItemAwaited) AddToSelection(*above, false, true);
    }
    if (active && !active->IsVisible()) {
        auto* above = active->GetFirstVisibleAncestorNode();
        activeTreeNode = above ? above->weak_from_this() : WeakRef<TreeNode>();
        // The ancestor becomes active in any case, but receives the focus only if the list had it.
        // With canRefocus the item goes along too, so that it can be looked for again.
        if (hadFocus) RefocusLater(above ? above->shared_from_this() : nullptr, canRefocus ? active->Item() : Value());
    }
}

void TreeListBox::MoveTreeNodes(TreeNode& node) {
    auto rows = RowsOf({node.shared_from_this()});
    if (areRowsFrozen || rows.count == 0) return;
    isSelectionUnordered |= !selectedItems->IsEmpty();
    // Where it belongs, as if it were not there.
    int target = node.ParentNode()->RowForChild(node.IndexInParent());
    // The target is counted with the moving rows still in place, while MoveNodes wants it without
    // them. For rows 2 to 4 and target 8 that gives 5; a target of 1 stays 1.
    visibleItems->MoveNodes(rows.first, rows.count, target > rows.first ? target - rows.count : target);
}

// --- All at once

bool TreeListBox::ExpandNodes(TreeNode* start, TreeExpansionKind kind, const Value& sourceItem) {
    if (visibleItems->IsEmpty()) return false;
    // The first pass opens nodes level by level and collects them; the second expands them from
    // the end of the list.
    std::vector<Ref<TreeNode>> nodes{start ? start->shared_from_this() : originTreeNode};
    for (size_t i = 0; i < nodes.size(); ++i) {
        auto node = nodes[i];
        // The start is opened in any case; nodes below it must pass the repetition limit. An
        // emptied slot is skipped in the second pass.
        if (i > 0 && !node->CanOpenByItself()) {
            nodes[i].reset();
        } else if (node->OpenUp(node->Depth() < DepthLimit && node->IsExpandable())) {
            nodes.insert(nodes.end(), node->ChildNodes().begin(), node->ChildNodes().end());
        }
    }
    // The deepest ones first, so that each opens with everything below it.
    bool hasExpanded = false;
    ChangeSelection([&] {
        for (auto node = nodes.rbegin(); node != nodes.rend(); ++node) {
            // Unlike a logical or, this calls Expand even after an earlier one has succeeded.
            if (*node && !(*node)->IsDisposed()) hasExpanded |= (*node)->Expand(kind, sourceItem);
        }
    });
    return hasExpanded;
}

bool TreeListBox::CollapseNodes(TreeNode* start, TreeExpansionKind kind, const Value& sourceItem) {
    if (visibleItems->IsEmpty()) return false;
    // Without a start, the top level is collapsed and not the origin, which must stay expanded for
    // its children to be shown.
    auto nodes = start ? std::vector{start->shared_from_this()} : originTreeNode->ChildNodes();
    bool hasCollapsed = false;
    ChangeSelection([&] {
        for (size_t i = 0; i < nodes.size(); ++i) {
            auto node = nodes[i];
            if (node->IsDisposed()) continue;
            // Parents come first here, so their rows leave in one piece and the nodes below change
            // without rows of their own.
            hasCollapsed |= node->Collapse(kind, sourceItem);
            const auto& below = node->ChildNodes();
            nodes.insert(nodes.end(), below.begin(), below.end());
        }
    });
    return hasCollapsed;
}

// --- Full paths

Ref<TreeNode> TreeListBox::GetTreeNode(std::u16string_view fullPath) {
    auto separator = PathSeparator();
    auto adapter = ItemAdapter();
    // An empty separator would be found at position 0 again and again, and the path would never
    // get shorter.
    if (fullPath.empty() || separator.empty() || !adapter) return nullptr;
    auto node = originTreeNode;
    while (true) {
        size_t end = fullPath.find(separator);
        auto name = fullPath.substr(0, end);
        // Asks for the children where needed, so a path leads through nodes that were never
        // expanded. For "a\b" the loop looks for "a" at the top level, then for "b" below it, and
        // ends because no separator is left.
        if (!node->HasChildNodes(true)) return nullptr;
        auto found = std::ranges::find_if(
            node->ChildNodes(), [&](const Ref<TreeNode>& child) { return adapter->GetPath(*this, child->Item()) == name; });
        if (found == node->ChildNodes().end()) return nullptr;
        node = Ref<TreeNode>(*found);
        if (end == fullPath.npos) return node;
        fullPath.remove_prefix(end + separator.size());
    }
}

std::optional<TreeNodeNavigator> TreeListBox::GetItemNavigator(const Value& item) {
    if (item.IsNull()) throw base::ArgumentNullException(u"item");
    // Finds only items that have a row now; nothing is opened or searched.
    int row = visibleItems->IndexOf(item);
    return row < 0 ? std::nullopt : std::optional(TreeNodeNavigator(visibleItems->NodeAt(row)));
}

std::optional<std::u16string> TreeListBox::GetFullPath(const Value& item) {
    // A null item gives no path here, whereas GetTreeNode would throw.
    auto node = item.IsNull() ? nullptr : GetTreeNode(item, true);
    return node ? node->FullPath() : std::nullopt;
}

Value TreeListBox::GetItemByFullPath(std::u16string_view fullPath) {
    auto node = GetTreeNode(fullPath);
    return node ? node->Item() : Value();
}

bool TreeListBox::SelectItemByFullPath(std::u16string_view fullPath) {
    auto node = GetTreeNode(fullPath);
    if (!node) return false;
    EnsureContainerVisible(*node);
    AddToSelection(*node, false, true);
    return true;
}

bool TreeListBox::FocusItemByFullPath(std::u16string_view fullPath) {
    auto node = GetTreeNode(fullPath);
    if (node) FocusCore(*node, SelectionUpdateMode::Replace);
    return node != nullptr;
}

bool TreeListBox::BringItemIntoViewByFullPath(std::u16string_view fullPath) {
    auto node = GetTreeNode(fullPath);
    return node && BringTreeNodeIntoView(*node);
}

bool TreeListBox::FocusItem(const Value& item) {
    auto node = GetTreeNode(item, true);
    if (node) FocusCore(*node, SelectionUpdateMode::Replace);
    return node != nullptr;
}

bool TreeListBox::BringItemIntoView(const Value& item) {
    auto node = GetTreeNode(item, true);
    return node && BringTreeNodeIntoView(*node);
}

void TreeListBox::InvalidateChildren(const Value& item) {
    if (item.IsNull()) return;
    if (item == originTreeNode->Item()) return ShowRootAgain();
    // No search: an item without a node has no children here that could be out of date.
    if (auto node = GetTreeNode(item, false)) node->InvalidateChildren();
}

// --- Containers

void TreeListBox::OnApplyTemplate() {
    ItemsControl::OnApplyTemplate();
    // A new template brings another scroll viewer, so the subscription to the former one ends
    // first.
    viewChanged.End();
    scrollViewer = GetTemplateChild<platform::ScrollViewer>(u"PART_ScrollViewer");
    if (!scrollViewer) return;
    viewChanged = scrollViewer->ViewChanged().Subscribe([this](auto&, auto) { OnScrollViewerScrollChanged(); });
}

bool TreeListBox::IsItemItsOwnContainerOverride(const Value& item) const {
    return As<TreeListBoxItem>(item.Object()) != nullptr;
}

Ref<platform::UIElement> TreeListBox::GetContainerForItemOverride() const {
    return Make<TreeListBoxItem>();
}

void TreeListBox::PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) {
    auto* row = As<TreeListBoxItem>(&container);
    int index = IndexFromContainer(container);
    // The row at this index may meanwhile belong to another item. Such a container gets the
    // general preparation but no node.
    bool isKnown =
        row && index >= 0 && index < visibleItems->Count() && visibleItems->NodeAt(index)->ItemOrPlaceholder() == item;
    if (!isKnown) return ItemsControl::PrepareContainerForItemOverride(container, item);
    Ref<TreeNode> node(visibleItems->NodeAt(index));
    if (node->ResolveVirtualPlaceholder()) return;  // it is prepared again for the real item
    row->SetAllowDrop(AllowDrop());
    row->SetTreeNode(node);
    ItemsControl::PrepareContainerForItemOverride(container, item);
    if (pendingFocusTreeNode.lock() != node) return;
    // The row can take the focus when it has its place.
    RunLater([this, node] { TryFocusPendingFocusTreeNode(*node); });
}

void TreeListBox::ClearContainerForItemOverride(platform::UIElement& container, const Value& item) {
    // The node is released first, so that a container without an item no longer refers to it.
    if (auto* row = As<TreeListBoxItem>(&container)) row->SetTreeNode(nullptr);
    ItemsControl::ClearContainerForItemOverride(container, item);
}

std::vector<Ref<TreeListBoxItem>> TreeListBox::Rows() const {
    std::vector<Ref<TreeListBoxItem>> rows;
    for (const auto& entry : Containers().Entries()) {
        if (auto row = As<TreeListBoxItem>(entry.container)) rows.push_back(row);
    }
    return rows;
}

void TreeListBox::OnPropertyChanged(const platform::PropertyChange& change) {
    ItemsControl::OnPropertyChanged(change);
    if (change.property != AllowDropProperty()) return;
    // Rows prepared later take the value over in PrepareContainerForItemOverride; those already
    // there must be told.
    for (const auto& row : Rows()) row->SetAllowDrop(AllowDrop());
}

void TreeListBox::UpdateIndents() {
    for (const auto& row : Rows()) row->UpdateIndentAmount();
}

Ref<platform::AutomationPeer> TreeListBox::OnCreateAutomationPeer() {
    return Make<TreeListBoxAutomationPeer>(*this);
}

// --- Events

void TreeListBox::RaiseItemExpandingEvent(TreeListBoxItemExpansionEventArgs& arguments) {
    // The override runs before the handlers and shares their arguments, so they see what it has
    // cancelled. The other Raise methods keep the same order.
    OnItemExpanding(arguments);
    itemExpanding.Raise(*this, arguments);
}

void TreeListBox::RaiseItemExpandedEvent(TreeListBoxItemExpansionEventArgs& arguments) {
    OnItemExpanded(arguments);
    itemExpanded.Raise(*this, arguments);
}

void TreeListBox::RaiseItemCollapsingEvent(TreeListBoxItemExpansionEventArgs& arguments) {
    OnItemCollapsing(arguments);
    itemCollapsing.Raise(*this, arguments);
}

void TreeListBox::RaiseItemCollapsedEvent(TreeListBoxItemExpansionEventArgs& arguments) {
    OnItemCollapsed(arguments);
    itemCollapsed.Raise(*this, arguments);
}

void TreeListBox::RaiseItemMenuRequestedEvent(TreeListBoxItemMenuEventArgs& arguments) {
    // A menu put into the arguments by the override or a handler reaches the caller through the
    // reference.
    OnItemMenuRequested(arguments);
    itemMenuRequested.Raise(*this, arguments);
}

}  // namespace veltramond::grids
