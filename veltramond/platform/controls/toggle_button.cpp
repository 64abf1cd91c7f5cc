/*
 * Steps IsChecked on each click and leaves the rest to the property's change callback, so that
 * clicks and code reach the visual states and the event by the same path.
 */
#include "veltramond/platform/controls/toggle_button.h"

#include "veltramond/platform/automation/control_automation_peers.h"

namespace veltramond::platform {

DEFINE_PROPERTY(ToggleButton, IsChecked, false, Affects::Nothing, &ToggleButton::OnIsCheckedChanged)
DEFINE_PROPERTY(ToggleButton, IsThreeState, false)

void ToggleButton::OnClick() {
    // Toggled first, so that whatever the base's click sets off finds the new value.
    OnToggle();
    ButtonBase::OnClick();
}

void ToggleButton::OnToggle() {
    auto isChecked = IsChecked();
    // With three states the cycle is false, true, none, false. With two, both true and none lead
    // to false.
    if (isChecked == true && IsThreeState()) {
        ChangeValue(IsCheckedProperty(), {});
    } else {
        ChangeValue(IsCheckedProperty(), isChecked == false);
    }
}

void ToggleButton::OnIsCheckedChanged() {
    UpdateStates(true);
    isCheckedChanged.Raise(*this, IsChecked());
}

std::u16string ToggleButton::CommonState() const {
    auto isChecked = IsChecked();
    return (isChecked ? (*isChecked ? u"Checked" : u"") : u"Indeterminate") + ButtonBase::CommonState();
}

Ref<AutomationPeer> ToggleButton::OnCreateAutomationPeer() {
    return Make<ToggleButtonAutomationPeer>(*this, AutomationControlType::Button);
}

Ref<AutomationPeer> CheckBox::OnCreateAutomationPeer() {
    return Make<ToggleButtonAutomationPeer>(*this, AutomationControlType::CheckBox);
}

}  // namespace veltramond::platform
