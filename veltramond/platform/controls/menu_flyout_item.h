#pragma once

#include "veltramond/platform/controls/command_link.h"
#include "veltramond/platform/controls/interactive.h"

#include <string>

namespace veltramond::platform {

/// What can stand in a menu.
class MenuFlyoutItemBase : public Control {
    CLASS(MenuFlyoutItemBase, Control)
};

class MenuFlyoutSeparator : public MenuFlyoutItemBase {
    CLASS(MenuFlyoutSeparator, MenuFlyoutItemBase)
};

/// Something to choose. The menu closes first, so that the focus is back where it was; then come the event and the command.
class MenuFlyoutItem : public Interactive<MenuFlyoutItemBase> {
    CLASS(MenuFlyoutItem, MenuFlyoutItemBase)
public:
    PROPERTY(std::u16string, Text)
    PROPERTY(Ref<ICommand>, Command)
    PROPERTY(Value, CommandParameter)
    /// The letter that chooses the item while the menu is open.
    PROPERTY(std::u16string, AccessKey)

    Event<MenuFlyoutItem&, std::nullptr_t>& Click() { return click; }
    void Invoke();
    bool HasAccessKey(VirtualKey key) const;

protected:
    Ref<AutomationPeer> OnCreateAutomationPeer() override;
    virtual void OnInvoked() {}
    void OnViewChanged() override;
    void OnPointerEntered(PointerRoutedEventArgs& arguments) override;
    void OnPointerReleased(PointerRoutedEventArgs& arguments) override;
    void OnKeyDown(KeyRoutedEventArgs& arguments) override;

private:
    void OnCommandChanged() { command.Follow(Command(), CommandParameter()); }

    CommandLink command{*this};
    Event<MenuFlyoutItem&, std::nullptr_t> click;
};

/// An item with a mark that each choice sets or takes.
class ToggleMenuFlyoutItem : public MenuFlyoutItem {
    CLASS(ToggleMenuFlyoutItem, MenuFlyoutItem)
public:
    PROPERTY(bool, IsChecked)

protected:
    Ref<AutomationPeer> OnCreateAutomationPeer() override;
    void OnInvoked() override { ChangeValue(IsCheckedProperty(), !IsChecked()); }
    void UpdateStates(bool useTransitions) override;

private:
    void OnIsCheckedChanged() { UpdateStates(true); }
};

}  // namespace veltramond::platform
