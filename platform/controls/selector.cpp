/*
 * Keeps the selection as indexes with their items, sorted and without duplicates, and brings the
 * properties and the containers in line with it. A choice made through a property or a container
 * ends in Select, which tells what was added and removed. A change of the item list comes in two
 * steps: OnItemsMoved corrects the indexes and notes in untold what was lost or replaced, and
 * OnItemsChanged tells it once the containers fit again. Setting a property leads back into this
 * class, where a comparison with the current selection ends the round.
 */
#include "platform/controls/selector.h"

#include "platform/automation/control_automation_peers.h"
#include "platform/controls/scroll_area.h"
#include "platform/controls/scroll_viewer.h"
#include "platform/elements/panel.h"
#include "platform/elements/visual_tree_helper.h"
#include "platform/properties/property_path.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {

DEFINE_PROPERTY(Selector, SelectedIndex, -1, Affects::Nothing, &Selector::OnSelectedIndexChanged)
DEFINE_PROPERTY(Selector, SelectedItem, nullptr, Affects::Nothing, &Selector::OnSelectedItemChanged)
DEFINE_PROPERTY(Selector, SelectedValue, nullptr, Affects::Nothing, &Selector::OnSelectedValueChanged)
DEFINE_PROPERTY(Selector, SelectedValuePath, {}, Affects::Nothing, &Selector::UpdateProperties)

// --- Selection

bool Selector::IsSelected(int index) const {
    // Relies on selected being sorted by index, which Select and OnItemsMoved see to.
    return std::ranges::binary_search(selected, index, {}, &Selected::index);
}

std::vector<int> Selector::SelectedIndexes() const {
    std::vector<int> indexes;
    for (const auto& each : selected) indexes.push_back(each.index);
    return indexes;
}

void Selector::Select(std::vector<int> indexes) {
    std::ranges::sort(indexes);
    indexes.erase(std::unique(indexes.begin(), indexes.end()), indexes.end());
    std::vector<Selected> next;
    // An index outside the list throws here, before anything has changed.
    for (int index : indexes) next.push_back({index, Items()[index]});

    SelectionChangedEventArgs change;
    for (const auto& each : next) {
        // Compared with the former selection here, and with the new one after the exchange. Going
        // from 1, 3 to 2, 3 adds item 2 and removes item 1.
        if (!IsSelected(each.index)) change.addedItems.push_back(each.item);
    }
    auto former = std::exchange(selected, std::move(next));
    for (const auto& each : former) {
        if (!IsSelected(each.index)) change.removedItems.push_back(each.item);
    }
    // Needed without a change too: a SelectedIndex of 99 selects nothing in a short list and must
    // go back to -1.
    UpdateProperties();
    if (change.addedItems.empty() && change.removedItems.empty()) return;
    UpdateContainers();
    OnSelectionChanged(change);
    selectionChanged.Raise(*this, change);
}

void Selector::SetSelected(int index, bool isSelected) {
    if (IsSelected(index) == isSelected) return;
    // In a single selection the start is empty, so the new index replaces the former one. Select
    // does the sorting.
    auto indexes = IsSingleSelection() ? std::vector<int>() : SelectedIndexes();
    if (isSelected) {
        indexes.push_back(index);
    } else {
        std::erase(indexes, index);
    }
    Select(std::move(indexes));
}

// --- Properties

Selector::Selected Selector::FirstSelected() const {
    return selected.empty() ? Selected{-1, {}} : selected.front();
}

void Selector::UpdateProperties() {
    // Each of them may lead somebody to select something else.
    SetSelectedIndex(FirstSelected().index);
    // FirstSelected is asked anew for each property, so that a selection made during the setter
    // before is not overwritten with an old one.
    SetSelectedItem(FirstSelected().item);
    SetSelectedValue(ValueOf(FirstSelected().item));
}

void Selector::OnSelectedIndexChanged() {
    // Equal when UpdateProperties has set it, so nothing is selected again.
    if (SelectedIndex() != FirstSelected().index) SelectOnly(SelectedIndex());
}

void Selector::OnSelectedItemChanged() {
    Value item = SelectedItem();
    if (item != FirstSelected().item) SelectOnly(item.IsNull() ? -1 : Items().IndexOf(item));
}

void Selector::OnSelectedValueChanged() {
    Value value = SelectedValue();
    if (value != ValueOf(FirstSelected().item)) SelectOnly(FindValue(value));
}

void Selector::SelectOnly(int index) {
    if (Items().Count() == 0) return;  // the property waits for them
    // Any index outside the list, -1 included, clears the selection.
    Select(index >= 0 && index < Items().Count() ? std::vector{index} : std::vector<int>());
}

Value Selector::ValueOf(const Value& item) const {
    Value value = item;
    for (const auto& step : PropertyPath(SelectedValuePath()).Steps()) {
        PropertyReference reference(value.Object(), step);
        // A step that can't be followed gives null for the whole path.
        if (!reference) return {};
        value = reference.Read();
    }
    return value;
}

int Selector::FindValue(const Value& value) const {
    // ValueOf gives null for items on which the path fails; without this line a null would select
    // the first of them.
    if (value.IsNull()) return -1;
    auto place = std::ranges::find_if(Items(), [&](const Value& item) { return ValueOf(item) == value; });
    return place == Items().end() ? -1 : static_cast<int>(place - Items().begin());
}

// --- Items

void Selector::OnItemsMoved(CollectionChange kind, int index) {
    ItemsControl::OnItemsMoved(kind, index);
    // The list is taken out and filled again. With 2 and 5 selected, an insertion at 3 gives 2 and
    // 6; a removal at 2 leaves 4 and notes the lost item in untold.
    for (auto& each : std::exchange(selected, {})) {
        bool isThis = each.index == index;
        Value item = each.item;
        if (kind == CollectionChange::Reset) {
            each.index = Items().IndexOf(item);
        } else if (kind == CollectionChange::ItemInserted && each.index >= index) {
            ++each.index;
        } else if (kind == CollectionChange::ItemRemoved && each.index >= index) {
            each.index = isThis ? -1 : each.index - 1;
        } else if (kind == CollectionChange::ItemChanged && isThis) {
            // The place stays selected with another item in it: the former one is told as removed,
            // the new one as added.
            untold.removedItems.push_back(std::exchange(item, Items()[index]));
            untold.addedItems.push_back(item);
        }
        if (each.index < 0) {
            untold.removedItems.push_back(item);
        } else {
            selected.push_back({each.index, item});
        }
    }
    std::ranges::sort(selected, {}, &Selected::index);
    auto twice = std::ranges::unique(selected, {}, &Selected::index);  // equal items of a new list
    selected.erase(twice.begin(), twice.end());
}

void Selector::OnItemsChanged(const VectorChangedEventArgs& change) {
    ItemsControl::OnItemsChanged(change);
    // Nothing was selected before the change either, so the properties may hold a choice made
    // before its item was there.
    if (selected.empty() && untold.removedItems.empty()) return SelectWhatWaits();
    UpdateProperties();
    // Emptied before anybody is told, since a listener may change the items again and start a new
    // record.
    auto telling = std::exchange(untold, {});
    if (telling.addedItems.empty() && telling.removedItems.empty()) return;
    OnSelectionChanged(telling);
    selectionChanged.Raise(*this, telling);
}

void Selector::SelectWhatWaits() {
    int index = SelectedIndex();
    // SelectedValue goes before SelectedItem and that before SelectedIndex. If the stronger one is
    // not found, the weaker is not tried.
    if (!SelectedItem().IsNull()) index = Items().IndexOf(SelectedItem());
    if (!SelectedValue().IsNull()) index = FindValue(SelectedValue());
    if (index >= 0 && index < Items().Count()) Select({index});
}

// --- Scrolling

ScrollViewer* Selector::Viewer() const {
    return ItemsPanelRoot() ? VisualTreeHelper::FindAncestor<ScrollViewer>(*ItemsPanelRoot()) : nullptr;
}

bool Selector::ScrollsByRow() const {
    return As<IScrollArea>(ItemsPanelRoot().get()) != nullptr;
}

void Selector::ScrollIntoView(int index) {
    auto* viewer = Viewer();
    if (!viewer || index < 0) return;
    // Here the viewer needs the element itself, so an item without a container is not scrolled to.
    if (!ScrollsByRow()) {
        if (auto container = ContainerFromIndex(index)) viewer->BringIntoView(*container);
        return;
    }
    double first = viewer->VerticalOffset();
    double rows = viewer->ViewportHeight();
    // Offsets count rows here. At offset 10 with 5 rows, 10 to 14 are in view: 3 scrolls to 3, and
    // 17 to 17 - 5 + 1 = 13, which makes it the last row. 12 moves nothing.
    if (index < first) viewer->ChangeView(std::nullopt, index);
    if (index >= first + rows) viewer->ChangeView(std::nullopt, index - rows + 1);
}

// --- Containers

bool Selector::IsItemItsOwnContainerOverride(const Value& item) const {
    // Narrower than in the base class: any other element gets a container around it, since only a
    // SelectorItem can show that it is selected.
    return As<SelectorItem>(item.Object()) != nullptr;
}

void Selector::PrepareContainerForItemOverride(UIElement& container, const Value& item) {
    ItemsControl::PrepareContainerForItemOverride(container, item);
    auto* selectable = As<SelectorItem>(&container);
    if (!selectable) return;
    int index = IndexFromContainer(container);
    // An item that is its own container and comes selected joins the selection. In all other cases
    // the selection decides how the container looks.
    if (selectable->IsSelected() && item.Object().get() == &container) {
        SetSelected(index, true);
    } else {
        selectable->SetIsSelected(IsSelected(index));
    }
}

void Selector::ClearContainerForItemOverride(UIElement& container, const Value& item) {
    ItemsControl::ClearContainerForItemOverride(container, item);
    // An item that is its own container would otherwise select itself when it is put in again.
    if (auto* selectable = As<SelectorItem>(&container)) selectable->SetIsSelected(false);
}

void Selector::UpdateContainers() {
    // Runs over a copy, since setting a container may lead to a change of the entries.
    for (const auto& entry : std::vector(Containers().Entries())) {
        if (auto container = As<SelectorItem>(entry.container)) container->SetIsSelected(IsSelected(entry.index));
    }
}

void Selector::OnContainerChanged(const SelectorItem& container) {
    int index = IndexFromContainer(container);
    // A container without an index is ignored. If the selection has the same state already, as
    // when UpdateContainers sets it, SetSelected returns at once.
    if (index >= 0) SetSelected(index, container.IsSelected());
}

Ref<AutomationPeer> Selector::OnCreateAutomationPeer() {
    return Make<SelectorAutomationPeer>(*this);
}

}  // namespace veltramond::platform
