#pragma once

#include "veltramond/platform/controls/interactive.h"
#include "veltramond/platform/controls/selector.h"

#include <string>

namespace veltramond::platform {

class Popup;

/// The container of an item in a combo box.
class ComboBoxItem : public SelectorItem {
    CLASS(ComboBoxItem, SelectorItem)
protected:
    void OnPointerEntered(PointerRoutedEventArgs& arguments) override;
    void OnPointerReleased(PointerRoutedEventArgs& arguments) override;
};

/// Shows the selected item, and drops down a list to select another one. Template part: "Popup", with the items in it.
class ComboBox : public Interactive<Selector> {
    CLASS(ComboBox, Selector)
public:
    PROPERTY(bool, IsDropDownOpen)
    PROPERTY(double, MaxDropDownHeight)
    /// Shown while nothing is selected.
    PROPERTY(std::u16string, PlaceholderText)
    // What the box shows, for the template.
    READ_ONLY_PROPERTY(Value, SelectionBoxItem)
    READ_ONLY_PROPERTY(Ref<DataTemplate>, SelectionBoxItemTemplate)

    Event<ComboBox&, std::nullptr_t>& DropDownOpened() { return dropDownOpened; }
    Event<ComboBox&, std::nullptr_t>& DropDownClosed() { return dropDownClosed; }
    /// The user has picked the item that was selected already.
    Event<ComboBox&, std::nullptr_t>& SelectedItemPicked() { return selectedItemPicked; }

protected:
    Ref<AutomationPeer> OnCreateAutomationPeer() override;
    void OnApplyTemplate() override;
    std::u16string CommonState() const override;
    void OnPropertyChanged(const PropertyChange& change) override;
    void OnViewChanged() override;
    bool IsItemItsOwnContainerOverride(const Value& item) const override;
    Ref<UIElement> GetContainerForItemOverride() const override { return Make<ComboBoxItem>(); }
    void OnPointerPressed(PointerRoutedEventArgs& arguments) override;
    void OnKeyDown(KeyRoutedEventArgs& arguments) override;

private:
    friend class ComboBoxItem;

    void OnIsDropDownOpenChanged();
    void Open();
    void PlaceList();
    void UpdateSelectionBox();
    /// The user has decided.
    void Commit(int index);
    void OnKeyDownInList(KeyRoutedEventArgs& arguments);
    bool CanChoose(int index);
    void MoveFocus(int target);
    bool FocusItem(int index);

    Ref<Popup> popup;
    Subscription popupClosed;
    Subscription layoutUpdated;
    Event<ComboBox&, std::nullptr_t> dropDownOpened;
    Event<ComboBox&, std::nullptr_t> dropDownClosed;
    Event<ComboBox&, std::nullptr_t> selectedItemPicked;
};

}  // namespace veltramond::platform
