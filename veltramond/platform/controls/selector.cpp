#include "veltramond/platform/controls/selector.h"

#include "veltramond/platform/automation/control_automation_peers.h"
#include "veltramond/platform/controls/scroll_area.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/properties/property_path.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

namespace veltramond::platform {

DEFINE_PROPERTY(Selector, SelectedIndex, -1, Affects::Nothing, &Selector::OnSelectedIndexChanged)
DEFINE_PROPERTY(Selector, SelectedItem, nullptr, Affects::Nothing, &Selector::OnSelectedItemChanged)
DEFINE_PROPERTY(Selector, SelectedValue, nullptr, Affects::Nothing, &Selector::OnSelectedValueChanged)
DEFINE_PROPERTY(Selector, SelectedValuePath, {}, Affects::Nothing, &Selector::UpdateProperties)

// --- Selection

bool Selector::IsSelected(int index) const {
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
    for (int index : indexes) next.push_back({index, Items()[index]});

    SelectionChangedEventArgs change;
    for (const auto& each : next) {
        if (!IsSelected(each.index)) change.addedItems.push_back(each.item);
    }
    auto former = std::exchange(selected, std::move(next));
    for (const auto& each : former) {
        if (!IsSelected(each.index)) change.removedItems.push_back(each.item);
    }
    Tell(change);
}

void Selector::SetSelected(int index, bool isSelected) {
    if (IsSelected(index) == isSelected) return;
    if (IsSingleSelection()) return Select(isSelected ? std::vector{index} : std::vector<int>());
    SelectionChangedEventArgs change;
    auto place = std::ranges::lower_bound(selected, index, {}, &Selected::index);
    if (isSelected) {
        change.addedItems = {Items()[index]};
        selected.insert(place, {index, Items()[index]});
    } else {
        change.removedItems = {place->item};
        selected.erase(place);
    }
    Tell(change);
}

void Selector::Tell(const SelectionChangedEventArgs& change) {
    UpdateProperties();
    if (change.addedItems.empty() && change.removedItems.empty()) return;
    UpdateContainers();
    OnSelectionChanged(change);
    selectionChanged.Raise(*this, change);
}

// --- Properties

Selector::Selected Selector::FirstSelected() const {
    return selected.empty() ? Selected{-1, {}} : selected.front();
}

void Selector::UpdateProperties() {
    // Each of them may lead somebody to select something else.
    SetSelectedIndex(FirstSelected().index);
    SetSelectedItem(FirstSelected().item);
    SetSelectedValue(ValueOf(FirstSelected().item));
}

void Selector::OnSelectedIndexChanged() {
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
    Select(index >= 0 && index < Items().Count() ? std::vector{index} : std::vector<int>());
}

Value Selector::ValueOf(const Value& item) const {
    Value value = item;
    for (const auto& step : PropertyPath(SelectedValuePath()).Steps()) {
        PropertyReference reference(value.Object(), step);
        if (!reference) return {};
        value = reference.Read();
    }
    return value;
}

int Selector::FindValue(const Value& value) const {
    if (value.IsNull()) return -1;
    auto place = std::ranges::find_if(Items(), [&](const Value& item) { return ValueOf(item) == value; });
    return place == Items().end() ? -1 : static_cast<int>(place - Items().begin());
}

// --- Items

void Selector::OnItemsMoved(const ItemsChange& change) {
    ItemsControl::OnItemsMoved(change);
    if (selected.empty()) return;
    if (change.action == base::CollectionChange::Reset) return FindSelectedAgain();
    bool isReplaced = change.action == base::CollectionChange::Replace && change.newItems.size() == change.oldItems.size();
    for (auto& [index, item] : selected) {
        int former = std::exchange(index, change.IndexAfter(index));
        if (index >= 0) continue;
        untold.removedItems.push_back(item);
        if (!isReplaced) continue;
        index = former;  // the new item is selected in its place
        item = Items()[index];
        untold.addedItems.push_back(item);
    }
    std::erase_if(selected, [](const Selected& each) { return each.index < 0; });
    if (change.action == base::CollectionChange::Move) std::ranges::sort(selected, {}, &Selected::index);
}

void Selector::FindSelectedAgain() {
    std::unordered_map<Value, int> wanted;
    for (const auto& each : selected) ++wanted[each.item];
    auto take = [&](const Value& item) {
        auto place = wanted.find(item);
        if (place == wanted.end()) return false;
        if (--place->second == 0) wanted.erase(place);
        return true;
    };
    auto former = std::exchange(selected, {});
    for (int i = 0; i < Items().Count() && !wanted.empty(); ++i) {
        if (take(Items()[i])) selected.push_back({i, Items()[i]});
    }
    for (const auto& each : former) {
        if (take(each.item)) untold.removedItems.push_back(each.item);
    }
}

void Selector::OnItemsChanged(const ItemsChange& change) {
    ItemsControl::OnItemsChanged(change);
    if (selected.empty() && untold.removedItems.empty()) return SelectWhatWaits();
    UpdateProperties();
    auto telling = std::exchange(untold, {});
    if (telling.addedItems.empty() && telling.removedItems.empty()) return;
    OnSelectionChanged(telling);
    selectionChanged.Raise(*this, telling);
}

void Selector::SelectWhatWaits() {
    int index = SelectedIndex();
    if (!SelectedItem().IsNull()) index = Items().IndexOf(SelectedItem());
    if (!SelectedValue().IsNull()) index = FindValue(SelectedValue());
    if (index >= 0 && index < Items().Count()) Select({index});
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
    if (selectable->IsSelected() && item.Object().get() == &container) {
        SetSelected(index, true);
    } else {
        selectable->SetIsSelected(IsSelected(index));
    }
}

void Selector::ClearContainerForItemOverride(UIElement& container, const Value& item) {
    ItemsControl::ClearContainerForItemOverride(container, item);
    if (auto* selectable = As<SelectorItem>(&container)) selectable->SetIsSelected(false);
}

void Selector::UpdateContainers() {
    for (const auto& entry : std::vector(Containers().Entries())) {
        if (auto container = As<SelectorItem>(entry.container)) container->SetIsSelected(IsSelected(entry.index));
    }
}

void Selector::OnContainerChanged(const SelectorItem& container) {
    int index = IndexFromContainer(container);
    if (index >= 0) SetSelected(index, container.IsSelected());
}

Ref<AutomationPeer> Selector::OnCreateAutomationPeer() {
    return Make<SelectorAutomationPeer>(*this);
}

}  // namespace veltramond::platform
