/*
 * Lets a menu item be chosen by pointer, Enter, Space or access key, all ending in Invoke. The
 * pointer also moves the focus, so arrow keys continue from the item under it.
 */
#include "veltramond/platform/controls/menu_flyout_item.h"

#include "veltramond/base/unicode.h"
#include "veltramond/platform/automation/control_automation_peers.h"
#include "veltramond/platform/windows/popup.h"

namespace veltramond::platform {

DEFINE_PROPERTY(MenuFlyoutItem, Text, {})
DEFINE_PROPERTY(MenuFlyoutItem, Command, nullptr, Affects::Nothing, &MenuFlyoutItem::OnCommandChanged)
DEFINE_PROPERTY(MenuFlyoutItem, CommandParameter, nullptr, Affects::Nothing, &MenuFlyoutItem::OnCommandChanged)
DEFINE_PROPERTY(MenuFlyoutItem, AccessKey, {})
DEFINE_PROPERTY(ToggleMenuFlyoutItem, IsChecked, false, Affects::Nothing, &ToggleMenuFlyoutItem::OnIsCheckedChanged)

void MenuFlyoutItem::Invoke() {
    // Closing the menu or a click handler may drop the last other reference to the item.
    auto keep = RefTo(this);
    if (auto* menu = Popup::Around(*this)) menu->ChangeValue(Popup::IsOpenProperty(), false);
    // A toggle item flips its mark here, so click handlers and the command already find the new
    // IsChecked.
    OnInvoked();
    click.Raise(*this, nullptr);
    command.Execute();
}

bool MenuFlyoutItem::HasAccessKey(VirtualKey key) const {
    auto letter = AccessKey();
    // Letter keys have the codes of capital letters, so an AccessKey of "f" matches the F key. The
    // size test keeps front() from an empty string; longer texts never match.
    return letter.size() == 1 && static_cast<char16_t>(key) == base::ToUpper(letter.front());
}

void MenuFlyoutItem::OnViewChanged() {
    Interactive::OnViewChanged();
    if (View()) command.Update();  // the menu opens
}

void MenuFlyoutItem::OnPointerEntered(PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerEntered(arguments);
    Focus(FocusState::Pointer);
}

void MenuFlyoutItem::OnPointerReleased(PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerReleased(arguments);
    if (arguments.Handled()) return;
    arguments.SetHandled(true);
    Invoke();
}

void MenuFlyoutItem::OnKeyDown(KeyRoutedEventArgs& arguments) {
    Interactive::OnKeyDown(arguments);
    // Other keys stay unhandled, so the presenter around the item can use them for moving and
    // access keys.
    if (arguments.Handled() || (arguments.Key() != VirtualKey::Enter && arguments.Key() != VirtualKey::Space)) return;
    arguments.SetHandled(true);
    Invoke();
}

void ToggleMenuFlyoutItem::UpdateStates(bool useTransitions) {
    MenuFlyoutItem::UpdateStates(useTransitions);
    // The mark is a state of its own beside those the base sets, so both calls are needed.
    VisualStateManager::GoToState(*this, IsChecked() ? u"Checked" : u"Unchecked", useTransitions);
}

Ref<AutomationPeer> MenuFlyoutItem::OnCreateAutomationPeer() {
    return Make<MenuFlyoutItemAutomationPeer>(*this);
}

Ref<AutomationPeer> ToggleMenuFlyoutItem::OnCreateAutomationPeer() {
    return Make<ToggleMenuFlyoutItemAutomationPeer>(*this);
}

}  // namespace veltramond::platform
