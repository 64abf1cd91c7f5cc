/*
 * Shows the members of an enumeration as list items and keeps three things in step: the selection,
 * the choice and EnumValue. A change of the selection becomes a new choice, which goes on to
 * EnumValue at once or, on a popup, waits for CommitChoice. In the other direction a new EnumValue
 * goes through SetChoice to UpdateSelection. While the code itself changes items or selection,
 * isSynchronizing is set, so that OnSelectionChanged does not take this for a choice by the user.
 */
#include "veltramond/editboxes/enumerations/enum_list_box.h"

#include "veltramond/base/observable_collection.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/ui/elements/framework_element_extensions.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>

namespace veltramond::editboxes {

using platform::Affects;
using platform::SelectionMode;
using platform::VirtualKey;

DEFINE_READ_ONLY_PROPERTY(EnumListBoxItem, IsFlagsEnum, true)
DEFINE_READ_ONLY_PROPERTY(EnumListBoxItem, IsGroupStart, false, Affects::Nothing, &EnumListBoxItem::FollowStates)
DEFINE_READ_ONLY_PROPERTY(EnumListBoxItem, IsPartiallySelected, false, Affects::Nothing, &EnumListBoxItem::FollowStates)

DEFINE_PROPERTY(EnumListBox, EnumType, std::nullopt, Affects::Nothing, &EnumListBox::OnEnumTypeChanged)
DEFINE_PROPERTY(EnumListBox, EnumValue, nullptr, Affects::Nothing, &EnumListBox::OnEnumValueChanged)
DEFINE_PROPERTY(EnumListBox, EnumSortComparer, nullptr, Affects::Nothing, &EnumListBox::UpdateItems)
DEFINE_PROPERTY(EnumListBox, UseDisplayAttributes, false, Affects::Nothing, &EnumListBox::UpdateItems)
DEFINE_PROPERTY(EnumListBox, IsOnPopup, false)
DEFINE_READ_ONLY_PROPERTY(EnumListBox, IsFlagsEnum, false)

// --- Items

EnumListBoxItem::EnumListBoxItem(bool isFlagsEnum) {
    // The property defaults suit flags, so a member of a plain enumeration has to switch over to
    // the style of an ordinary list item.
    if (isFlagsEnum) return;
    SetValue(IsFlagsEnumProperty(), false);
    SetDefaultStyleKey(ListBoxItem::StaticType());
}

void EnumListBoxItem::UpdateStates(bool useTransitions) {
    ListBoxItem::UpdateStates(useTransitions);
    auto go = [&](std::u16string_view state) { platform::VisualStateManager::GoToState(*this, state, useTransitions); };
    go(IsGroupStart() ? u"GroupStart" : u"GroupNormal");
    // A selected item counts as checked even if it is also marked as partly selected.
    go(IsSelected() ? u"Checked" : IsPartiallySelected() ? u"Indeterminate" : u"Unchecked");
}

void EnumListBoxItem::OnTapped(platform::TappedRoutedEventArgs& arguments) {
    ListBoxItem::OnTapped(arguments);
    auto* owner = dynamic_cast<EnumListBox*>(Owner());
    if (owner && !arguments.Handled()) owner->OnItemTapped();
}

// --- The list

void EnumListBox::OnConstructed() {
    ListBox::OnConstructed();
    unloaded = Unloaded().Subscribe([this](auto&, auto) {
        // After a commit the choice equals EnumValue, so dropping it here changes nothing.
        if (IsOnPopup()) DropChoice();
    });
}

const Type* EnumListBox::ResolvedEnumType() const {
    const Type* type = EnumType() ? *EnumType() : EnumValue().Type();
    return type && type->IsEnumeration() ? type : nullptr;
}

void EnumListBox::OnEnumTypeChanged() {
    UpdateItems();
}

void EnumListBox::OnEnumValueChanged() {
    // The items have to come first, because SetChoice looks for the value among them.
    if (ResolvedEnumType() != shownType) UpdateItems();
    SetChoice(EnumValue());
}

std::vector<Value> EnumListBox::OrderedValues(const Type& type) {
    auto values = EnumHelper::GetBrowsableValues(type);
    // The groups of flags
    auto groupOf = [&](const Value& value) {
        auto number = static_cast<uint64_t>(*value.ToInteger());
        if (!type.IsFlags()) return 0;
        // Taking away the lowest bit tells the kinds apart: 6 & 5 leaves 4, so 6 is a combination,
        // while 4 & 3 leaves 0, so 4 is a single flag.
        return number == 0 ? 0 : (number & (number - 1)) != 0 ? 1 : 2;
    };
    auto comparer = EnumSortComparer();
    // The sort is stable, so without a comparer the members of a group keep the order in which
    // EnumHelper gave them.
    std::ranges::stable_sort(values, [&](const Value& left, const Value& right) {
        int leftGroup = groupOf(left);
        int rightGroup = groupOf(right);
        return leftGroup != rightGroup ? leftGroup < rightGroup : comparer && comparer->Compare(left, right) < 0;
    });
    groupStarts.clear();
    // The first value never starts a group, as nothing stands before it. Flags 0, 1, 2 and 3 are
    // listed as 0, 3, 1, 2, and the groups start at 3 and 1.
    for (size_t i = 1; i < values.size(); ++i) {
        if (groupOf(values[i]) != groupOf(values[i - 1])) groupStarts.push_back(values[i]);
    }
    return values;
}

void EnumListBox::UpdateItems() {
    shownType = ResolvedEnumType();
    {
        base::Temporarily synchronizing(isSynchronizing, true);
        // The list is emptied before its mode changes, so that containers made for the new items
        // already get the new IsFlagsEnum.
        ChangeValue(ItemsSourceProperty(), nullptr);
        SetValue(IsFlagsEnumProperty(), EnumHelper::IsFlagEnum(shownType));
        ChangeValue(SelectionModeProperty(), IsFlagsEnum() ? SelectionMode::Multiple : SelectionMode::Single);
        if (shownType)
            ChangeValue(ItemsSourceProperty(), Make<base::ObservableCollection<Value>>(OrderedValues(*shownType)));
    }
    // This has to stay outside the block above, since UpdateSelection does nothing while
    // isSynchronizing is set.
    UpdateSelection();
}

Ref<platform::UIElement> EnumListBox::GetContainerForItemOverride() const {
    return Make<EnumListBoxItem>(IsFlagsEnum());
}

void EnumListBox::PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) {
    ListBox::PrepareContainerForItemOverride(container, item);
    auto* element = dynamic_cast<EnumListBoxItem*>(&container);
    if (!element || !shownType) return;
    if (UseDisplayAttributes()) {
        auto name = EnumHelper::GetDisplayAttributeName(*shownType, item);
        if (!name.empty()) element->SetContent(name);
    }
    element->SetValue(EnumListBoxItem::IsGroupStartProperty(), std::ranges::find(groupStarts, item) != groupStarts.end());
    // A container can arrive after the selection was worked out, so the marks are set again here.
    UpdateMarks();
}

// --- The choice

void EnumListBox::SetChoice(Value value) {
    if (choice == value) return;
    // The choice is stored before EnumValue is written: OnEnumValueChanged then calls back with an
    // equal value, and the check above ends the round.
    choice = std::move(value);
    UpdateSelection();
    if (!IsOnPopup()) ChangeValue(EnumValueProperty(), choice);
}

std::optional<int64_t> EnumListBox::ChosenNumber() const {
    const Type* type = choice.Type();
    return type && type->IsEnumeration() && type != shownType ? std::nullopt : choice.ToInteger();
}

void EnumListBox::UpdateSelection() {
    if (isSynchronizing) return;
    base::Temporarily synchronizing(isSynchronizing, true);
    auto number = ChosenNumber();
    std::vector<int> selected;
    for (int i = 0; i < Items().Count() && number; ++i) {
        int64_t member = Items()[i].ToInteger().value_or(0);
        // A flag is selected if the value has all its bits: 3 selects 1, 2 and 3. Zero would fit
        // every value this way, so it is selected by equality alone.
        bool isIn = IsFlagsEnum() && member != 0 && (*number & member) == member;
        if (isIn || number == member) selected.push_back(i);
    }
    Select(std::move(selected));
    UpdateMarks();
}

void EnumListBox::UpdateMarks() {
    int64_t number = IsFlagsEnum() ? ChosenNumber().value_or(0) : 0;
    for (const auto& entry : Containers().Entries()) {
        int64_t member = entry.item.ToInteger().value_or(0);
        // With the value 1, the member 3 shares a bit but lacks another, so it is marked as partly
        // selected.
        bool isPartly = (number & member) != 0 && (number & member) != member;
        entry.container->SetValue(EnumListBoxItem::IsPartiallySelectedProperty(), isPartly);
    }
}

void EnumListBox::OnSelectionChanged(const platform::SelectionChangedEventArgs& change) {
    ListBox::OnSelectionChanged(change);
    if (isSynchronizing || !shownType) return;
    Value next = SelectedItem();
    if (IsFlagsEnum()) {
        auto numberOf = [](const Value& value) { return value.ToInteger().value_or(0); };
        // Flags that nobody has touched stay, also those that no item shows.
        int64_t number = ChosenNumber().value_or(0);
        // Starting from 3, deselecting 1 leaves 2. The new choice then makes UpdateSelection
        // deselect the combination 3 as well.
        for (const auto& item : change.addedItems) number |= numberOf(item);
        for (const auto& item : change.removedItems) number &= ~numberOf(item);
        // Picking the zero member clears every flag, even those that no item shows.
        if (change.addedItems.size() == 1 && numberOf(change.addedItems[0]) == 0) number = 0;
        next = shownType->MakeMember(number);
    }
    if (next == choice) {
        // The choice is the same but the list may look different: deselecting zero at the value 0
        // gives 0 again, so the item has to be selected once more.
        UpdateSelection();
    } else {
        SetChoice(next);
    }
}

void EnumListBox::CommitChoice() {
    ChangeValue(EnumValueProperty(), choice);
}

void EnumListBox::DropChoice() {
    SetChoice(EnumValue());
}

// --- On a popup

void EnumListBox::OnItemTapped() {
    if (!IsOnPopup()) return;
    CommitChoice();
    // With flags the popup stays open for further taps, each of which commits the choice so far.
    if (!IsFlagsEnum()) ClosePopup();
}

void EnumListBox::ClosePopup() {
    if (auto* popup = ui::VisualTreeHelperExtended::GetAncestorPopup(*this))
        popup->ChangeValue(platform::Popup::IsOpenProperty(), false);
}

void EnumListBox::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    ListBox::OnKeyDown(arguments);
    if (!IsOnPopup()) return;
    if (arguments.Key() == VirtualKey::Enter) {
        CommitChoice();
        ClosePopup();
    } else if (arguments.Key() == VirtualKey::Escape) {
        DropChoice();
    }
}

void EnumListBox::OnGotFocus(platform::RoutedEventArgs& arguments) {
    ListBox::OnGotFocus(arguments);
    // The exchange comes first, so the flag is set in any case. Focus moves to the selected item
    // just on entry into the list, and the call to Focus below cannot start this again.
    if (std::exchange(isFocusInside, true) || !IsOnPopup() || !IsSingleSelection() || SelectedIndex() < 0) return;
    auto container = std::dynamic_pointer_cast<platform::Control>(ContainerFromIndex(SelectedIndex()));
    if (container && container != arguments.OriginalSource()) ui::FrameworkElementExtensions::Focus(*container);
}

void EnumListBox::OnLostFocus(platform::RoutedEventArgs& arguments) {
    ListBox::OnLostFocus(arguments);
    // Focus that goes from one item to another stays inside and must not count as a new entry.
    isFocusInside = ui::VisualTreeHelperExtended::IsFocusWithin(*this);
}

}  // namespace veltramond::editboxes
