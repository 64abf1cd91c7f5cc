#pragma once

#include "veltramond/editboxes/values/enum_helper.h"
#include "veltramond/platform/controls/list_box.h"

#include <optional>
#include <vector>

namespace veltramond::editboxes {

/// A member of an enumeration in a list. Of flags it has a check mark, also for a member of which the value has only a part.
/// Visual states: "GroupStart", "GroupNormal"; "Checked", "Indeterminate", "Unchecked".
class EnumListBoxItem : public platform::ListBoxItem {
    CLASS(EnumListBoxItem, platform::ListBoxItem)
public:
    explicit EnumListBoxItem(bool isFlagsEnum = true);

    READ_ONLY_PROPERTY(bool, IsFlagsEnum)
    READ_ONLY_PROPERTY(bool, IsGroupStart)
    READ_ONLY_PROPERTY(bool, IsPartiallySelected)

protected:
    void UpdateStates(bool useTransitions) override;
    void OnTapped(platform::TappedRoutedEventArgs& arguments) override;
    /// The second of two quick taps takes back what the first has chosen.
    void OnDoubleTapped(platform::TappedRoutedEventArgs& arguments) override { OnTapped(arguments); }

private:
    friend class EnumListBox;
    void FollowStates() { UpdateStates(true); }
};

/// Lets people choose a member of an enumeration, or any combination of flags. On a popup only a tap or Enter makes the
/// choice; Escape, or a popup that closes, takes it back.
class EnumListBox : public platform::ListBox {
    CLASS(EnumListBox, platform::ListBox)
public:
    /// Null for that of the value.
    PROPERTY(std::optional<const Type*>, EnumType)
    PROPERTY(Value, EnumValue)
    PROPERTY(Ref<IEnumValueComparer>, EnumSortComparer)
    PROPERTY(bool, UseDisplayAttributes)
    PROPERTY(bool, IsOnPopup)
    READ_ONLY_PROPERTY(bool, IsFlagsEnum)

protected:
    void OnConstructed() override;
    Ref<platform::UIElement> GetContainerForItemOverride() const override;
    void PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) override;
    void OnSelectionChanged(const platform::SelectionChangedEventArgs& change) override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;

private:
    friend class EnumListBoxItem;

    const Type* ResolvedEnumType() const;
    void OnEnumTypeChanged();
    void OnEnumValueChanged();
    void UpdateItems();
    /// All members in the order of the list. Of flags first zero, then combinations, then single flags.
    std::vector<Value> OrderedValues(const Type& type);
    /// None while the value still belongs to another enumeration.
    std::optional<int64_t> ChosenNumber() const;
    /// Selects what the choice says.
    void UpdateSelection();
    void UpdateMarks();
    void SetChoice(Value value);
    void CommitChoice();
    void DropChoice();
    void OnItemTapped();
    void ClosePopup();

    /// What is selected now; runs ahead of EnumValue on a popup.
    Value choice;
    const Type* shownType = nullptr;
    std::vector<Value> groupStarts;
    bool isSynchronizing = false;
    bool isFocusInside = false;
    Subscription unloaded;
};

}  // namespace veltramond::editboxes
