/*
 * Holds which items are selected and makes three properties, the item containers and an event
 * agree with it. The sorted list of selected places is what counts. A change by a property, a
 * container or a derived class enters it through Replace or SetSelected, and Tell then updates
 * properties and containers before the event. Changes of the items come in two steps: OnItemsMoved
 * corrects the places and collects what was lost, OnItemsChanged tells of it. A property that asks
 * for something not among the items keeps its value, and SelectWhatWaits tries again later.
 */
#include "veltramond/platform/controls/selector.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/platform/automation/control_automation_peers.h"
#include "veltramond/platform/controls/scroll_area.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/properties/property_path.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

namespace veltramond::platform {

DEFINE_PROPERTY(Selector, SelectedIndex, -1, Affects::Nothing, &Selector::OnSelectedIndexChanged)
DEFINE_PROPERTY(Selector, SelectedItem, nullptr, Affects::Nothing, &Selector::OnSelectedItemChanged)
DEFINE_PROPERTY(Selector, SelectedValue, nullptr, Affects::Nothing, &Selector::OnSelectedValueChanged)
DEFINE_PROPERTY(Selector, SelectedValuePath, {}, Affects::Nothing, &Selector::OnSelectedValuePathChanged)

// --- Selection

bool Selector::IsSelected(int index) const {
    // A binary search: whoever changes the list has to keep it sorted by index.
    return std::ranges::binary_search(selected, index, {}, &Selected::index);
}

std::vector<int> Selector::SelectedIndexes() const {
    std::vector<int> indexes;
    for (const auto& each : selected) indexes.push_back(each.index);
    return indexes;
}

void Selector::Select(std::vector<int> indexes) {
    // Places may come in any order and repeatedly: {4, 1, 4} becomes {1, 4}. Each has to be a
    // valid place, since its item is read below without a check.
    std::ranges::sort(indexes);
    indexes.erase(std::unique(indexes.begin(), indexes.end()), indexes.end());
    std::vector<Selected> next;
    for (int index : indexes) next.push_back({index, Items()[index]});
    Replace(std::move(next), {});
}

void Selector::Replace(std::vector<Selected> next, const Choice& asked) {
    SelectionChangedEventArgs change;
    // Compared before the exchange, while IsSelected still answers for the former selection; the
    // removed items are compared after it. Going from {1, 3} to {3, 5} adds the item at 5 and
    // removes the one at 1.
    for (const auto& each : next) {
        if (!IsSelected(each.index)) change.addedItems.push_back(each.item);
    }
    auto former = std::exchange(selected, std::move(next));
    for (const auto& each : former) {
        if (!IsSelected(each.index)) change.removedItems.push_back(each.item);
    }
    // With nothing selected, the properties show what was asked for, which lets them keep a value
    // that is not there yet.
    Tell(change, selected.empty() ? asked : ChoiceMade());
}

void Selector::SetSelected(int index, bool isSelected) {
    if (IsSelected(index) == isSelected) return;
    if (IsSingleSelection()) return Select(isSelected ? std::vector{index} : std::vector<int>());
    SelectionChangedEventArgs change;
    // Finds the place to insert as well as the entry to erase, which exists because of the test at
    // the top. With 1 and 4 selected, 3 goes before the 4.
    auto place = std::ranges::lower_bound(selected, index, {}, &Selected::index);
    if (isSelected) {
        change.addedItems = {Items()[index]};
        selected.insert(place, {index, Items()[index]});
    } else {
        // The item is copied out first, as erasing its entry ends the use of this place.
        change.removedItems = {place->item};
        selected.erase(place);
    }
    Tell(change, ChoiceMade());
}

void Selector::Tell(const SelectionChangedEventArgs& change, const Choice& shown) {
    // Comes before the test for changes: when an absent item is asked for while nothing is
    // selected, the properties change though no event follows.
    UpdateProperties(shown);
    if (change.addedItems.empty() && change.removedItems.empty()) return;
    UpdateContainers();
    OnSelectionChanged(change);
    selectionChanged.Raise(*this, change);
}

// --- Properties

Selector::Choice Selector::ChoiceMade() const {
    if (selected.empty()) return {};
    const auto& [index, item] = selected.front();
    return {index, item, ValueOf(item)};
}

Selector::Choice Selector::ChoiceOfItem(const Value& item) const {
    // Null asks for no item, even if the list should contain a null.
    return {item.IsNull() ? -1 : Items().IndexOf(item), item, ValueOf(item)};
}

Selector::Choice Selector::ChoiceOfValue(const Value& value) const {
    // Without a path the value is the item itself, so SelectedItem can show it even while it
    // waits. With a path the item is unknown until it is found.
    return {FindValue(value), SelectedValuePath().empty() ? value : Value(), value};
}

void Selector::UpdateProperties(const Choice& shown) {
    // Set before the properties, whose callbacks compare with it and do nothing when they agree.
    // Otherwise each write here would start a new selection.
    choice = shown;
    // Each of them may lead somebody to select something else.
    auto update = [this](const DependencyProperty& property, const Value& value) {
        if (GetValue(property) != value) ChangeValue(property, value);
    };
    // These lines read the member and not the parameter: if a callback has selected something else
    // meanwhile, the later ones write the newer choice.
    update(SelectedIndexProperty(), choice.index);
    update(SelectedItemProperty(), choice.item);
    update(SelectedValueProperty(), choice.value);
}

void Selector::OnSelectedIndexChanged() {
    // Item and value stay null: for a place in the list ChoiceMade fills them in, for one outside
    // it they show that nothing is selected.
    if (SelectedIndex() != choice.index) SelectOnly({SelectedIndex(), {}, {}});
}

void Selector::OnSelectedItemChanged() {
    if (SelectedItem() != choice.item) SelectOnly(ChoiceOfItem(SelectedItem()));
}

void Selector::OnSelectedValueChanged() {
    if (SelectedValue() != choice.value) SelectOnly(ChoiceOfValue(SelectedValue()));
}

void Selector::OnSelectedValuePathChanged() {
    // With nothing selected, a waiting value may match an item by the new path. Otherwise the
    // selection stays and only its value is read anew, without an event.
    if (selected.empty()) return SelectWhatWaits();
    UpdateProperties(ChoiceMade());
}

void Selector::SelectOnly(const Choice& asked) {
    // Going on would write the null item and value of an asked index over others that still wait.
    if (Items().Count() == 0) return;  // each property waits for them
    std::vector<Selected> next;
    // A place outside the list selects nothing, but the former selection still ends.
    if (asked.index >= 0 && asked.index < Items().Count()) next.push_back({asked.index, Items()[asked.index]});
    Replace(std::move(next), asked);
}

Value Selector::ValueOf(const Value& item) const {
    return PropertyPath(SelectedValuePath()).Read(item);
}

int Selector::FindValue(const Value& value) const {
    // Null means no selection, so items whose value is null are not found by it. Among equal
    // values the first item wins.
    if (value.IsNull()) return -1;
    auto place = std::ranges::find_if(Items(), [&](const Value& item) { return ValueOf(item) == value; });
    return place == Items().end() ? -1 : static_cast<int>(place - Items().begin());
}

// --- Items

void Selector::OnItemsMoved(const ItemsChange& change) {
    ItemsControl::OnItemsMoved(change);
    // Only the first of several changes notes the focus; KeepFocus uses the note and clears it.
    if (focusedPlace < 0 && HoldsFocus()) {
        focusedPlace = std::max(0, FocusedIndex());
        formerFocus = View()->Focus().FocusState();
    }
    if (selected.empty()) return;
    // After a reset the old places say nothing, so the items themselves are looked for.
    if (change.action == base::CollectionChange::Reset) return FindSelectedAgain();
    bool isReplaced = change.action == base::CollectionChange::Replace && change.newItems.size() == change.oldItems.size();
    for (auto& [index, item] : selected) {
        // A negative place marks an item that is gone. The former one is kept for a replacement of
        // equal length, where old and new items pair up.
        int former = std::exchange(index, change.IndexAfter(index));
        if (index >= 0) continue;
        untold.removedItems.push_back(item);
        if (!isReplaced) continue;
        index = former;  // the new item is selected in its place
        item = Items()[index];
        untold.addedItems.push_back(item);
    }
    // Erased after the loop, which still walks the list. Only a move can upset the order of those
    // that remain.
    std::erase_if(selected, [](const Selected& each) { return each.index < 0; });
    if (change.action == base::CollectionChange::Move) std::ranges::sort(selected, {}, &Selected::index);
}

void Selector::FindSelectedAgain() {
    std::unordered_map<Value, int> wanted;
    // Counts equal items. With A selected twice and B once, a new list of A, C, A, A selects its
    // first two A, and B is told as removed.
    for (const auto& each : selected) ++wanted[each.item];
    auto take = [&](const Value& item) {
        auto place = wanted.find(item);
        if (place == wanted.end()) return false;
        if (--place->second == 0) wanted.erase(place);
        return true;
    };
    auto former = std::exchange(selected, {});
    // Going from the front keeps the list sorted, and the search ends once all are found.
    for (int i = 0; i < Items().Count() && !wanted.empty(); ++i) {
        if (take(Items()[i])) selected.push_back({i, Items()[i]});
    }
    for (const auto& each : former) {
        if (take(each.item)) untold.removedItems.push_back(each.item);
    }
}

int Selector::FocusedIndex() const {
    auto focused = FocusManager::GetFocusedElement();
    // The focus may be on something inside a container, so this climbs until an element belongs to
    // an item.
    for (auto* element = focused.get(); element; element = element->VisualParent()) {
        int index = IndexFromContainer(*element);
        if (index >= 0) return index;
    }
    return SelectedIndex();
}

void Selector::KeepFocus() {
    // If the last of five rows had the focus and is gone, place 4 becomes 3. In an empty list it
    // becomes -1, and the control itself takes the focus.
    int place = std::min(std::exchange(focusedPlace, -1), Items().Count() - 1);
    auto state = std::exchange(formerFocus, platform::FocusState::Unfocused);
    if (state == platform::FocusState::Unfocused || !View() || HoldsFocus()) return;
    // Somebody else may have it now.
    if (View()->Focus().FocusedElement()) return;
    if (place >= 0 && ItemsPanelRoot()) {
        // The row may have no container until it is scrolled to and laid out, so both steps come
        // before the lookup.
        ScrollIntoView(place);
        ItemsPanelRoot()->UpdateLayout();
        if (auto container = ContainerFromIndex(place); container && container->Focus(state)) return;
    }
    Focus(state);
}

void Selector::OnItemsChanged(const ItemsChange& change) {
    ItemsControl::OnItemsChanged(change);
    // The focus is settled first, so that handlers of the event below find it in place.
    KeepFocus();
    if (selected.empty() && untold.removedItems.empty()) {
        // A long list may come item by item.
        auto isAwaited = [&](const Value& item) { return item == SelectedItem() || ValueOf(item) == SelectedValue(); };
        // Spares a search through the whole list for each item added, unless an awaited one is
        // among the new items or an index is waiting.
        bool mayBeThere = change.action == base::CollectionChange::Reset || SelectedIndex() >= 0 ||
                          std::ranges::any_of(change.newItems, isAwaited);
        return mayBeThere ? SelectWhatWaits() : void();
    }
    // Needed without a lost item too: a row inserted before the selected place 2 makes
    // SelectedIndex 3, and no event follows.
    UpdateProperties(ChoiceMade());
    // Emptied before telling, so that a handler that changes the items starts a fresh record.
    auto telling = std::exchange(untold, {});
    if (telling.addedItems.empty() && telling.removedItems.empty()) return;
    OnSelectionChanged(telling);
    selectionChanged.Raise(*this, telling);
}

void Selector::SelectWhatWaits() {
    // A choice leaves null what it does not know, so the first property that is not null is what
    // was asked for. If several were set before the items came, the item wins over the value, and
    // the value over the index.
    if (!SelectedItem().IsNull()) return SelectOnly(ChoiceOfItem(SelectedItem()));
    if (!SelectedValue().IsNull()) return SelectOnly(ChoiceOfValue(SelectedValue()));
    SelectOnly({SelectedIndex(), {}, {}});
}

bool Selector::GoTowards(int from, int target, const std::function<bool(int)>& choose) const {
    int last = Items().Count() - 1;
    target = std::clamp(target, 0, last);
    if (target == from) return false;
    int step = target < from ? -1 : 1;
    // From 2 to 5 in a list of ten, this tries 5 to 9, and the second loop then 4 and 3, stopping
    // before 2. The first place that is accepted ends the search.
    for (int index = target; index >= 0 && index <= last; index += step) {
        if (choose(index)) return true;
    }
    for (int index = target - step; index != from && index >= 0 && index <= last; index -= step) {
        if (choose(index)) return true;
    }
    return false;
}

// --- Scrolling

ScrollViewer* Selector::Viewer() const {
    return ItemsPanelRoot() ? VisualTreeHelper::GetAncestor<ScrollViewer>(*ItemsPanelRoot()) : nullptr;
}

bool Selector::ScrollsByRow() const {
    return As<IScrollArea>(ItemsPanelRoot().get()) != nullptr;
}

void Selector::ScrollIntoView(int index) {
    auto* viewer = Viewer();
    if (!viewer || index < 0) return;
    if (!ScrollsByRow()) {
        if (auto container = ContainerFromIndex(index)) viewer->BringIntoView(*container);
        return;
    }
    double first = viewer->VerticalOffset();
    double rows = viewer->ViewportHeight();
    // With row 10 first and 5 rows visible, index 3 scrolls to 3, while 17 scrolls to 17 - 5 + 1 =
    // 13 and becomes the last row. Index 12 moves nothing.
    if (index < first) viewer->ChangeView(std::nullopt, index);
    if (index >= first + rows) viewer->ChangeView(std::nullopt, index - rows + 1);
}

// --- Containers

bool Selector::IsItemItsOwnContainerOverride(const Value& item) const {
    return As<SelectorItem>(item.Object()) != nullptr;
}

void Selector::PrepareContainerForItemOverride(UIElement& container, const Value& item) {
    ItemsControl::PrepareContainerForItemOverride(container, item);
    auto* selectable = As<SelectorItem>(&container);
    if (!selectable) return;
    int index = IndexFromContainer(container);
    // An item that is its own container may arrive already selected, and the selection then takes
    // that over. In other cases the container follows the selection.
    if (selectable->IsSelected() && item.Object().get() == &container) {
        SetSelected(index, true);
    } else {
        selectable->ChangeValue(SelectorItem::IsSelectedProperty(), IsSelected(index));
    }
}

void Selector::ClearContainerForItemOverride(UIElement& container, const Value& item) {
    ItemsControl::ClearContainerForItemOverride(container, item);
    // It may show the next item in the same place, which is selected as this one was.
    base::Temporarily clearingThis(clearing, &container);
    // Unless OnContainerChanged knew which container is being cleared, this would deselect the
    // item, though only its container goes.
    if (auto* selectable = As<SelectorItem>(&container)) selectable->ChangeValue(SelectorItem::IsSelectedProperty(), false);
}

void Selector::UpdateContainers() {
    // Walks a copy, so that the loop holds even if a change of a container alters the entries.
    for (const auto& entry : std::vector(Containers().Entries())) {
        auto container = As<SelectorItem>(entry.container);
        if (container) container->ChangeValue(SelectorItem::IsSelectedProperty(), IsSelected(entry.index));
    }
}

void Selector::OnContainerChanged(const SelectorItem& container) {
    int index = IndexFromContainer(container);
    // When UpdateContainers caused the change, the states already agree and SetSelected ends at
    // once. A container that belongs to no item here is ignored.
    if (index >= 0 && clearing != &container) SetSelected(index, container.IsSelected());
}

Ref<AutomationPeer> Selector::OnCreateAutomationPeer() {
    return Make<SelectorAutomationPeer>(*this);
}

}  // namespace veltramond::platform
