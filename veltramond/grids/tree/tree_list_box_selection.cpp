/*
 * Keeps the selected nodes, their flags and the SelectedItem value in step and reports a group of
 * changes as one event. A SelectionBatch raises selectionLevel; nodes that change are noted with
 * their former state, and when the outermost batch ends, EndSelection tidies the result and tells
 * the net difference. CanSelect asks handlers that may alter the tree or the selection at any
 * moment, so methods work on copies and check again afterwards. The first selected node is the
 * measure for what may join it.
 */
#include "veltramond/base/log.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/grids/tree/tree_list_box.h"
#include "veltramond/grids/tree/tree_list_box_item.h"
#include "veltramond/grids/tree/tree_list_box_item_adapter.h"

#include <algorithm>
#include <exception>
#include <unordered_map>

namespace veltramond::grids {

using platform::Affects;
using platform::SelectionMode;

/// A longer selection is no longer kept in the order of the rows.
static constexpr int SortedSelectedItemCountThreshold = 100;

// A new MultiSelectionKind has no callback and leaves the present selection as it is; CanSelect
// reads it at the next choice.
DEFINE_PROPERTY(TreeListBox, SelectionMode, SelectionMode::Single, Affects::Nothing, &TreeListBox::OnSelectionModeChanged)
DEFINE_PROPERTY(TreeListBox, MultiSelectionKind, TreeMultiSelectionKind::Any)
DEFINE_PROPERTY(TreeListBox, SelectedItem, nullptr, Affects::Nothing, &TreeListBox::OnSelectedItemChanged)

// --- One event for many changes

TreeListBox::SelectionBatch::SelectionBatch(TreeListBox& owner)
    : owner(RefTo(&owner)), exceptions(std::uncaught_exceptions()) {
    // The batch holds a strong reference to the list, so the list is still there when the
    // destructor ends the selection.
    ++owner.selectionLevel;
}

// May throw, so that an exception from a selection handler reaches the caller. While another
// exception is unwinding, a second one leaving the destructor would end the program, hence it is
// logged.
TreeListBox::SelectionBatch::~SelectionBatch() noexcept(false) {
    // Comparing with the count at construction is more exact than testing for any exception. A
    // batch made during the cleanup for another exception sees 1 and 1 and may still throw.
    bool isUnwinding = std::uncaught_exceptions() > exceptions;
    try {
        owner->EndSelection();
    } catch (...) {
        if (!isUnwinding) throw;
        base::Log(u"selection of a tree list", std::current_exception());
    }
}

// Has to run before isSelected changes. Only the first call in a batch records the former state,
// so a node that is selected and deselected again ends up with no difference to report.
void TreeListBox::NoteSelectionChange(TreeNode& node) {
    if (node.flags.isSelectionNoted) return;
    node.flags.isSelectionNoted = true;
    node.flags.wasSelected = node.flags.isSelected;
    selectionChanges.push_back(node.shared_from_this());
}

void TreeListBox::EndSelection() {
    // Runs while the level is still 1, so changes made by tidying nest in this batch and join the
    // same event.
    if (selectionLevel == 1 && (!selectionChanges.empty() || isSelectionUnordered)) CallOut([this] { TidySelection(); });
    // The level drops before anyone is told, so that a handler which changes the selection starts
    // a batch of its own.
    if (--selectionLevel > 0) return;
    auto first = std::exchange(thrown, nullptr);
    try {
        // The list is moved out first; changes made by handlers then collect in an empty one
        // instead of the one being walked.
        if (!selectionChanges.empty()) TellSelectionChanged(std::exchange(selectionChanges, {}));
    } catch (...) {
        // The exception kept from earlier takes precedence and is rethrown after the event; a
        // later one is only logged.
        if (!first) throw;
        base::Log(u"selection of a tree list", std::current_exception());
    }
    if (first) std::rethrow_exception(first);
}

// Turns changes of nodes into changes of items. If an item stands in two selected nodes and one is
// deselected, it was and still is selected, so nothing is told.
void TreeListBox::TellSelectionChanged(const std::vector<Ref<TreeNode>>& changed) {
    // An item may stand in several places, or have left one for another.
    struct State {
        bool was = false;
        bool is = false;
    };
    std::unordered_map<Value, State> states;
    std::vector<Value> items;
    for (const auto& node : changed) {
        auto [entry, isNew] = states.try_emplace(node->Item());
        auto& state = entry->second;
        if (isNew) items.push_back(node->Item());
        // Other places of the item are looked up once, when it first appears. Noted nodes are
        // skipped here because each adds its own former state in the outer loop.
        for (auto* other = isNew ? FirstOfItem(node->Item()) : nullptr; other; other = other->nextOfItem) {
            bool isSame = !other->flags.isSelectionNoted && other->IsSelected();
            state = {state.was || isSame, state.is || isSame};
        }
        state = {state.was || node->flags.wasSelected, state.is || node->IsSelected()};
    }
    // The loop above relies on these flags, so they fall only now, yet before the handlers run, or
    // changes made there would not be noted.
    for (const auto& node : changed) node->flags.isSelectionNoted = false;

    platform::SelectionChangedEventArgs change;
    auto tell = [&](const Value& item) {
        auto state = states.find(item);
        if (state == states.end() || state->second.was == state->second.is) return;
        (state->second.is ? change.addedItems : change.removedItems).push_back(item);
        // Marks the item as told, so the second pass over items doesn't add it again.
        state->second.was = state->second.is;
    };
    // Several come in the order of the selection.
    bool areSeveralNew = std::ranges::count_if(states, [](const auto& each) { return each.second.is; }) > 1;
    // Added items come first in the order of selectedItems. The pass below then brings the rest,
    // removed ones included, in the order of change.
    for (int i = 0; areSeveralNew && i < selectedItems->Count(); ++i) tell((*selectedItems)[i]);
    for (const auto& item : items) tell(item);
    if (change.addedItems.empty() && change.removedItems.empty()) return;
    OnSelectionChanged(change);
    selectionChanged.Raise(*this, change);
}

void TreeListBox::TidySelection() {
    // Whoever was told of a change may have collapsed, filtered or removed what was about to be selected. Out of sight, only
    // items are selected that say so themselves.
    auto adapter = ItemAdapter();
    auto isKept = [&](const Ref<TreeNode>& node) {
        return node->IsSelected() && !node->IsDisposed() &&
               (node->IsVisible() || (adapter && adapter->GetIsSelected(*this, node->Item())));
    };
    // The mark is cleared even when the selection is too long to be sorted, because the exchange
    // is evaluated first.
    bool isUnordered =
        std::exchange(isSelectionUnordered, false) && selectedItems->Count() < SortedSelectedItemCountThreshold;
    // Walks a copy, since the adapter is asked along the way and further changes could grow
    // selectionChanges meanwhile.
    bool hasGone = std::ranges::any_of(std::vector(selectionChanges), [&](const Ref<TreeNode>& node) {
        return selectedItems->Contains(*node) && !isKept(node);
    });
    if (isUnordered || hasGone) {
        std::vector<Ref<TreeNode>> left, gone;
        for (const auto& node : SelectedNodes()) (isKept(node) ? left : gone).push_back(node);
        if (isUnordered) std::ranges::stable_sort(left, {}, [](const auto& node) { return node->VisibleItemsIndex(); });
        // The nodes in gone leave the list here, so Deselect below has only their flags left to
        // lift.
        selectedItems->ReplaceNodes(std::move(left));
        Deselect(gone);
    }
    UpdateSelectedItem();
}

// --- What may be selected

Ref<TreeNode> TreeListBox::SelectionAnchorTreeNode() const {
    auto anchor = selectionAnchor.lock();
    return anchor && !anchor->IsDisposed() ? anchor : ActiveTreeNode();
}

bool TreeListBox::CanSelect(TreeNode& node, bool useActiveTreeNode) {
    // Cheap refusals come first, so that handlers aren't asked about a node the rules already
    // exclude.
    if (!node.IsSelectable()) return false;
    bool wasVisible = node.IsVisible();
    auto kind = MultiSelectionKind();
    auto active = useActiveTreeNode ? ActiveTreeNode() : nullptr;
    // Without an active node to compare with, the first selected node is the measure. An empty
    // selection lets any kind, depth or parent through.
    auto reference = active ? active : selectedItems->IsEmpty() ? nullptr : selectedItems->NodeAt(0);
    if (reference && reference.get() != &node) {
        bool isRefused = (kind == TreeMultiSelectionKind::SameType && node.Item().Type() != reference->Item().Type()) ||
                         (kind == TreeMultiSelectionKind::SameDepth && node.Depth() != reference->Depth()) ||
                         (kind == TreeMultiSelectionKind::Siblings && node.ParentNode() != reference->ParentNode());
        if (isRefused) return false;
    }
    TreeListBoxItemEventArgs arguments(node.Item(), node.Container());
    // Set as the last step, so that handlers cut short by an exception can't count as consent.
    bool isAnswered = false;
    CallOut([&] {
        OnItemSelecting(arguments);
        itemSelecting.Raise(*this, arguments);
        isAnswered = true;
    });
    // Whoever was asked may have taken the item away.
    return isAnswered && !arguments.cancel && !node.IsDisposed() && node.IsVisible() == wasVisible;
}

// --- Changes

void TreeListBox::NoteSelectedItem(const Value& item) {
    // Leaves the SelectedItem property alone; UpdateSelectedItem brings it into line when the
    // batch ends.
    lastSelected = item;
    isSelectedItemAwaited = false;
}

void TreeListBox::UpdateSelectedItem() {
    if (isSelectedItemAwaited) SelectAwaitedItem(false);
    // An awaited item remains SelectedItem although no node shows it yet. Otherwise an item no
    // longer selected in any of its places is replaced by the last selected one, or by null if
    // there is none.
    bool isThere = isSelectedItemAwaited;
    for (auto* node = FirstOfItem(lastSelected); node && !isThere; node = node->nextOfItem) isThere = node->IsSelected();
    if (!isThere) lastSelected = selectedItems->IsEmpty() ? Value() : (*selectedItems)[selectedItems->Count() - 1];
    // The callback, OnSelectedItemChanged, finds the value equal to lastSelected and returns, so
    // this doesn't start another change.
    if (SelectedItem() != lastSelected) ChangeValue(SelectedItemProperty(), lastSelected);
}

void TreeListBox::SelectAwaitedItem(bool canSearch) {
    // Passes a copy, because lastSelected may be overwritten while the node is looked up.
    auto node = GetTreeNode(Value(lastSelected), canSearch);
    // The item stays awaited if its node is missing or filtered out, and its ancestors aren't
    // expanded in vain.
    if (!node || !node->PassesFilter()) return;
    node->ExpandToRoot();
    if (node->IsVisible()) AddToSelection(*node, false, true);
}

void TreeListBox::AddToSelection(TreeNode& node, bool isAdditive, bool updateAnchor) {
    auto self = node.shared_from_this();
    bool isSingle = SelectionMode() == SelectionMode::Single;
    if (isSingle || updateAnchor) selectionAnchor = self;
    ChangeSelection([&] {
        // Adding to an empty selection counts as replacing, so the node also becomes the active
        // one.
        bool isAdded = isAdditive && !isSingle && !selectedItems->IsEmpty();
        if (isAdded) {
            if (selectedItems->Contains(node) || !CanSelect(node, false)) return;
        } else {
            // It stays selected where it is so already: its item must not see a change that there is none.
            std::vector<Ref<TreeNode>> others;
            for (int i = 0; i < selectedItems->Count(); ++i) {
                if (selectedItems->NodeAt(i) != self) others.push_back(selectedItems->NodeAt(i));
            }
            // The others leave before CanSelect is asked, so the new node isn't measured against a
            // selection it replaces.
            if (!others.empty()) Deselect(others);
            // A refusal here doesn't bring the others back: the selection ends up empty and the
            // selected item null.
            if (!node.IsSelected() && !CanSelect(node, false)) return NoteSelectedItem(nullptr);
        }
        SelectNodes({self});
        NoteSelectedItem(node.Item());
        if (!isAdded && self->IsVisible()) activeTreeNode = self;
    });
}

void TreeListBox::SelectNodes(const std::vector<Ref<TreeNode>>& nodes) {
    auto adapter = ItemAdapter();
    for (const auto& node : nodes) {
        node->SetIsSelectedInternal(true, adapter.get());
        if (selectedItems->Contains(*node)) continue;
        int place = selectedItems->Count();
        // Finds the place by halving, which needs the list to be in row order. With rows 2, 5 and
        // 9 selected, row 7 first passes 5, then stops before 9 and goes in at index 2. From 100
        // nodes on, new ones are appended.
        if (place < SortedSelectedItemCountThreshold) {
            int row = node->VisibleItemsIndex();
            for (int first = 0; first < place;) {
                int middle = (first + place) / 2;
                if (selectedItems->NodeAt(middle)->VisibleItemsIndex() > row) {
                    place = middle;
                } else {
                    first = middle + 1;
                }
            }
        }
        selectedItems->InsertNodes(place, {node});
    }
}

void TreeListBox::RemoveFromSelection(TreeNode& node) {
    ChangeSelection([&] { Deselect({node.shared_from_this()}); });
}

void TreeListBox::Deselect(const std::vector<Ref<TreeNode>>& nodes) {
    std::vector<Ref<TreeNode>> leaving;
    // Nodes that aren't selected are dropped, so callers may pass them.
    std::ranges::copy_if(nodes, std::back_inserter(leaving), &TreeNode::IsSelected);
    int count = static_cast<int>(leaving.size());
    int first = leaving.empty() ? -1 : selectedItems->IndexOf(*leaving.front());
    // Rows that stand together mostly do so here, too.
    bool standTogether = first >= 0 && first + count <= selectedItems->Count();
    // The order must match as well. From a, b, c, d the nodes b, c go in one removal at index 1,
    // while c, b take the slower way below.
    for (int i = 0; standTogether && i < count; ++i) standTogether = selectedItems->NodeAt(first + i) == leaving[i];
    if (standTogether) selectedItems->RemoveNodes(first, count);

    auto adapter = ItemAdapter();
    // The flags must fall before the list is rebuilt below, as that keeps whatever still says it
    // is selected.
    for (const auto& node : leaving) node->SetIsSelectedInternal(false, adapter.get());
    if (!standTogether && !leaving.empty()) {
        std::vector<Ref<TreeNode>> left;
        for (int i = 0; i < selectedItems->Count(); ++i) {
            if (selectedItems->NodeAt(i)->IsSelected()) left.push_back(selectedItems->NodeAt(i));
        }
        selectedItems->ReplaceNodes(std::move(left));
    }
}

void TreeListBox::ClearSelection() {
    ChangeSelection([&] {
        Deselect(SelectedNodes());
        // Also gives up an item that was still awaited.
        NoteSelectedItem(nullptr);
    });
}

/// Some may have gone while others were asked about.
static void KeepSelected(std::vector<Ref<TreeNode>>& nodes) {
    std::erase_if(nodes, [](const Ref<TreeNode>& node) { return !node->IsSelected(); });
}

// The copy holds strong references, so callers can change selectedItems while they walk it.
std::vector<Ref<TreeNode>> TreeListBox::SelectedNodes() const {
    std::vector<Ref<TreeNode>> nodes;
    for (int i = 0; i < selectedItems->Count(); ++i) nodes.push_back(selectedItems->NodeAt(i));
    return nodes;
}

// Makes nodes the whole selection and lifts the flag from everything else selected now or before.
// With nodes a, b, a and former a, c, the list becomes a, b and only c is deselected.
void TreeListBox::ReplaceSelection(std::vector<Ref<TreeNode>> nodes, std::vector<Ref<TreeNode>> former) {
    // Whoever was asked about them may have selected others, or moved rows out of the way.
    auto others = SelectedNodes();
    others.insert(others.end(), former.begin(), former.end());
    // One that was moved down meanwhile was asked about twice.
    std::erase_if(nodes, [](const Ref<TreeNode>& node) {
        // Marks serve as a quick set: the first occurrence is kept, a repeated one erased. They
        // must be off on entry and are cleared again below.
        bool isKnown = node->IsMarked();
        node->SetIsMarked(true);
        return isKnown;
    });
    // Those that stay must leave others before the marks are cleared, or they would be deselected
    // at the end.
    std::erase_if(others, [](const Ref<TreeNode>& node) { return node->IsMarked(); });
    for (const auto& node : nodes) node->SetIsMarked(false);
    selectedItems->ReplaceNodes(std::move(nodes));
    auto adapter = ItemAdapter();
    for (const auto& node : others) node->SetIsSelectedInternal(false, adapter.get());
}

void TreeListBox::SelectVisibleRange(TreeNode& fromTreeNode, TreeNode& toTreeNode) {
    int from = fromTreeNode.VisibleItemsIndex();
    int to = toTreeNode.VisibleItemsIndex();
    // A negative index means that an end has no row, and without both ends there is no range.
    if (from < 0 || to < 0) return;
    auto anchor = fromTreeNode.shared_from_this();
    auto active = toTreeNode.shared_from_this();
    ChangeSelection([&] {
        std::vector<Ref<TreeNode>> leaving;
        for (int i = 0; i < selectedItems->Count(); ++i) {
            int row = selectedItems->NodeAt(i)->VisibleItemsIndex();
            if (row < std::min(from, to) || row > std::max(from, to)) leaving.push_back(selectedItems->NodeAt(i));
        }
        if (!leaving.empty()) Deselect(leaving);
        // From the anchor on, since the first one decides what may stand beside it.
        int step = from <= to ? 1 : -1;
        auto adapter = ItemAdapter();
        std::vector<Ref<TreeNode>> range;
        auto former = SelectedNodes();
        // Only the list is emptied; the flags stay up, so nodes that remain selected show no
        // change. The copy in former lets ReplaceSelection lift the flags that must go.
        selectedItems->Clear();
        // The count is read each time because handlers may collapse rows during the walk. From 5
        // to 3 the step is -1 and the walk ends before row 2.
        for (int row = from; row != to + step && row < visibleItems->Count(); row += step) {
            Ref<TreeNode> node(visibleItems->NodeAt(row));
            if (!CanSelect(*node, false)) {
                node->SetIsSelectedInternal(false, adapter.get());
                continue;
            }
            node->SetIsSelectedInternal(true, adapter.get());
            // The first accepted node enters the list at once, because CanSelect measures the
            // following ones against it.
            if (range.empty() && !selectedItems->Contains(*node)) selectedItems->InsertNodes(0, {node});
            range.push_back(node);
        }
        KeepSelected(range);
        Value last = range.empty() ? Value() : range.back()->Item();
        // Puts the nodes back in row order: a range from 5 to 3 was gathered as 5, 4, 3.
        if (step < 0) std::ranges::reverse(range);
        ReplaceSelection(std::move(range), former);
        // Set again after the handlers have run. The anchor stays at the start of the range, so
        // the next extension begins at the same row.
        selectionAnchor = anchor;
        activeTreeNode = active;
        // If the active node was refused, the last accepted one gives the selected item, being
        // nearest to that end.
        NoteSelectedItem(active->IsSelected() ? active->Item() : last);
    });
}

// SelectionMode isn't looked at here; ProcessKeyDown rules out Single before calling. Anchor and
// active node stay as they are.
void TreeListBox::SelectAll() {
    if (visibleItems->IsEmpty()) return;
    ChangeSelection([&] {
        auto adapter = ItemAdapter();
        std::vector<Ref<TreeNode>> all;
        auto former = SelectedNodes();
        selectedItems->Clear();
        for (int row = 0; row < visibleItems->Count(); ++row) {
            Ref<TreeNode> node(visibleItems->NodeAt(row));
            bool isSelected = CanSelect(*node, false);
            node->SetIsSelectedInternal(isSelected, adapter.get());
            if (!isSelected) continue;
            // As in SelectVisibleRange, the first accepted node goes in early to be the measure
            // for the rest.
            if (all.empty() && !selectedItems->Contains(*node)) selectedItems->InsertNodes(0, {node});
            all.push_back(node);
        }
        KeepSelected(all);
        Value first = all.empty() ? Value() : all.front()->Item();
        ReplaceSelection(std::move(all), former);
        auto active = ActiveTreeNode();
        NoteSelectedItem(active && active->IsSelected() ? active->Item() : first);
    });
}

void TreeListBox::SyncSelectedItems() {
    auto adapter = ItemAdapter();
    if (visibleItems->IsEmpty() || !adapter) return;
    bool isSingle = SelectionMode() == SelectionMode::Single;
    // Gathered before anything is selected, because AddToSelection may run handlers that change
    // visibleItems. Nodes the adapter doesn't report are not deselected here.
    std::vector<Ref<TreeNode>> reported;
    for (int row = 0; row < visibleItems->Count(); ++row) {
        Ref<TreeNode> node(visibleItems->NodeAt(row));
        if (node->IsVirtualPlaceholder() || !adapter->GetIsSelected(*this, node->Item())) continue;
        reported.push_back(node);
        if (isSingle) break;
    }
    ChangeSelection([&] {
        // The first reported node becomes the anchor.
        for (const auto& node : reported) AddToSelection(*node, true, node == reported.front());
    });
}

void TreeListBox::SelectAgain(const std::vector<Ref<TreeNode>>& former) {
    // Read before the loop, as each AddToSelection notes its own item as the selected one; it is
    // put back at the end.
    Value selectedItem = SelectedItem();
    // If none of the former nodes is still selected, the first one found again replaces the
    // selection and the others are added to it.
    bool isAdded = std::ranges::any_of(former, &TreeNode::IsSelected);
    for (const auto& node : former) {
        auto* again = node->IsSelected() ? nullptr : FirstOfItem(node->ItemOrPlaceholder());
        if (!again || !again->IsVisible()) continue;
        AddToSelection(*again, isAdded, false);
        isAdded = true;
    }
    if (isAdded && !isSelectedItemAwaited) NoteSelectedItem(selectedItem);
}

// --- Settings

void TreeListBox::OnSelectedItemChanged() {
    // Also stops the callback caused by UpdateSelectedItem, which has already set lastSelected.
    if (SelectedItem() == lastSelected) return;
    NoteSelectedItem(SelectedItem());
    // Has to follow NoteSelectedItem, which clears this flag.
    isSelectedItemAwaited = !lastSelected.IsNull();
    ChangeSelection([&] {
        if (isSelectedItemAwaited) SelectAwaitedItem(true);
        // A value that is null or has no node to show yet leaves nothing selected.
        if (isSelectedItemAwaited || lastSelected.IsNull()) Deselect(SelectedNodes());
    });
    isSearchDue = isSelectedItemAwaited;
    EndSearchLater();
    if (!selectedItems->IsEmpty()) BringItemIntoView(Value(lastSelected));
}

void TreeListBox::EndSearchLater() {
    // A search that is due outlives the delay only while the list has no root item.
    if (isSearchDue) RunLater([this] { isSearchDue = isSearchDue && RootItem().IsNull(); });
}

void TreeListBox::OnSelectionModeChanged() {
    if (SelectionMode() != SelectionMode::Single || selectedItems->Count() < 2) return;
    // Going to Single keeps the last selected node. It is selected already, so handlers aren't
    // asked about it again.
    AddToSelection(*Ref<TreeNode>(selectedItems->NodeAt(selectedItems->Count() - 1)), false, true);
}

void TreeListBox::UpdateSelectedTreeNodeVisualStyles() {
    // Runs when IsKeyboardFocusWithin changes; rows that aren't selected are left as they are.
    for (const auto& row : Rows()) {
        if (row->IsSelected()) row->UpdateVisualState(true);
    }
}

}  // namespace veltramond::grids
