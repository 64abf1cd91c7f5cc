/*
 * Turns presses and keys in a list into a selection. A press on a ListBoxItem and a key that moves
 * the focus can both end in Choose, which selects one item, flips one or selects a range,
 * depending on the mode and the modifiers. Ranges start at the anchor, which other choices set and
 * which OnItemsMoved keeps on its item when the list changes. SelectedItemCollection stores
 * nothing itself: it reads and changes the owner's selection.
 */
#include "veltramond/platform/controls/list_box.h"

#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/input/core_window.h"
#include "veltramond/platform/input/focus_manager.h"

#include <algorithm>
#include <numeric>

namespace veltramond::platform {

DEFINE_PROPERTY(ListBox, SelectionMode, SelectionMode::Single)

bool ListBox::IsItemItsOwnContainerOverride(const Value& item) const {
    return As<ListBoxItem>(item.Object()) != nullptr;
}

// --- Selection

void ListBox::SelectAll() {
    std::vector<int> all(Items().Count());
    std::iota(all.begin(), all.end(), 0);
    if (!IsSingleSelection()) Select(std::move(all));
}

// Works in both directions and includes both ends: with the anchor at 5 and index 2 there are |2 -
// 5| + 1 = 4 entries, filled upwards from 2, so 2, 3, 4 and 5.
void ListBox::SelectRange(int index) {
    std::vector<int> range(std::abs(index - anchor) + 1);
    std::iota(range.begin(), range.end(), std::min(index, anchor));
    Select(std::move(range));
}

void ListBox::OnItemsMoved(const ItemsChange& change) {
    Selector::OnItemsMoved(change);
    // A reset gives no places to follow; Choose brings the anchor back into the list before it is
    // used.
    if (change.action == base::CollectionChange::Reset) return;
    int after = change.IndexAfter(anchor);
    anchor = after >= 0 ? after : change.oldStartingIndex;  // or whatever stands in its place
}

void ListBox::Choose(int index, VirtualKeyModifiers modifiers) {
    bool isExtended = SelectionMode() == SelectionMode::Extended;
    // After a reset the list may be shorter: an anchor of 8 with 5 items left becomes 4.
    anchor = std::min(anchor, Items().Count() - 1);
    // Shift is tested before Control, so both together select a range. The anchor stays, so the
    // next Shift choice turns around the same item: from 3, first 6 gives 3 to 6, then 1 gives 1
    // to 3.
    if (isExtended && Has(modifiers, VirtualKeyModifiers::Shift)) return SelectRange(index);
    anchor = index;
    if (SelectionMode() == SelectionMode::Multiple || (isExtended && Has(modifiers, VirtualKeyModifiers::Control))) {
        SetSelected(index, !IsSelected(index));
    } else {
        Select({index});
    }
}

void ListBoxItem::OnPointerPressed(PointerRoutedEventArgs& arguments) {
    SelectorItem::OnPointerPressed(arguments);
    auto* owner = As<ListBox>(Owner());
    if (arguments.Handled() || !owner) return;
    auto kind = arguments.GetCurrentPoint(this).properties.pointerUpdateKind;
    bool isRight = kind == PointerUpdateKind::RightButtonPressed;
    if (kind != PointerUpdateKind::LeftButtonPressed && !isRight) return;
    // Handled even when a right press leaves the selection alone.
    arguments.SetHandled(true);
    if (IsTabStop()) Focus(FocusState::Pointer);
    // A menu for the whole selection opens anywhere on it.
    if (!isRight || !IsSelected()) owner->Choose(owner->IndexFromContainer(*this), arguments.KeyModifiers());
}

// --- Keys

void ListBox::OnKeyDown(KeyRoutedEventArgs& arguments) {
    Selector::OnKeyDown(arguments);
    if (arguments.Handled() || Items().Count() == 0) return;
    auto* window = CoreWindow::GetForCurrentThread();
    auto modifiers = window ? window->KeyModifiers() : VirtualKeyModifiers::None;
    int last = Items().Count() - 1;
    int current = FocusedIndex();
    int target = current;
    // Movement keys only set the target, which may lie outside the list, such as -1 for Up on item
    // 0. With nothing focused current is -1, so Down leads to item 0.
    switch (arguments.Key()) {
        case VirtualKey::Up:
            target = current - 1;
            break;
        case VirtualKey::Down:
            target = current + 1;
            break;
        case VirtualKey::Home:
            target = 0;
            break;
        case VirtualKey::End:
            target = last;
            break;
        case VirtualKey::PageUp:
            target = current - RowsPerPage();
            break;
        case VirtualKey::PageDown:
            target = current + RowsPerPage();
            break;
        case VirtualKey::Space:
            // A text box inside an item needs its blanks.
            if (current < 0 || arguments.OriginalSource() != ContainerFromIndex(current)) return;
            Choose(current, modifiers);
            return arguments.SetHandled(true);
        case VirtualKey::A:
            if (!Has(modifiers, VirtualKeyModifiers::Control) || IsSingleSelection()) return;
            SelectAll();
            return arguments.SetHandled(true);
        default:
            return;
    }
    bool hasMoved = GoTowards(current, target, [&](int index) { return MoveFocus(index, modifiers); });
    // MoveFocus scrolls before it tries the focus, so after a failure the view must return to the
    // current item.
    if (!hasMoved) ScrollIntoView(current);
    arguments.SetHandled(hasMoved);
}

bool ListBox::MoveFocus(int index, VirtualKeyModifiers modifiers) {
    ScrollIntoView(index);
    // An item outside the view may get its container only in layout, so this must come between
    // scrolling and asking for the container.
    UpdateLayout();
    auto container = ContainerFromIndex(index);
    if (!container || !container->Focus(FocusState::Keyboard)) return false;
    // Here the keys move the focus and leave the selection as it is; Space then chooses the
    // focused item.
    bool isFocusOnly = SelectionMode() == SelectionMode::Multiple ||
                       (SelectionMode() == SelectionMode::Extended && Has(modifiers, VirtualKeyModifiers::Control));
    if (!isFocusOnly) Choose(index, modifiers);
    return true;
}

int ListBox::RowsPerPage() const {
    auto* viewer = Viewer();
    auto container = ContainerFromIndex(FocusedIndex());
    if (!viewer || !container) return 1;
    // When scrolling by row the viewport is counted in rows, so a row is 1 high. Otherwise a
    // viewport of 300 with rows of 40 gives 7 whole rows, less one that stays in sight: a page of
    // 6. The lower bound of 1 also prevents division by zero.
    double rowHeight = ScrollsByRow() ? 1 : std::max(1.0, container->RenderSize().height);
    return std::max(1, static_cast<int>(viewer->ViewportHeight() / rowHeight) - 1);
}

// --- Selected items

int SelectedItemCollection::Count() const {
    return owner.SelectedCount();
}

Value SelectedItemCollection::ItemAt(int index) const {
    if (index < 0 || index >= Count()) throw base::ArgumentOutOfRangeException(u"index");
    return owner.SelectedAt(index);
}

bool SelectedItemCollection::Contains(const Value& item) const {
    for (int i = 0; i < Count(); ++i) {
        if (owner.SelectedAt(i) == item) return true;
    }
    return false;
}

void SelectedItemCollection::AddItem(const Value& item) {
    int index = owner.Items().IndexOf(item);
    if (index < 0) throw base::ArgumentException(u"item", u"The list has no such item.");
    owner.SetSelected(index, true);
}

// Unlike AddItem, this ignores an item that is not in the list.
void SelectedItemCollection::Remove(const Value& item) {
    int index = owner.Items().IndexOf(item);
    if (index >= 0) owner.SetSelected(index, false);
}

void SelectedItemCollection::Clear() {
    owner.Select({});
}

}  // namespace veltramond::platform
