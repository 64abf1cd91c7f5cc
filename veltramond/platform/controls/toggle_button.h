#pragma once

#include "veltramond/platform/controls/button_base.h"

#include <optional>

namespace veltramond::platform {

/// A button that stays down. When it is not unchecked, the names of its common states say so first: "CheckedPointerOver",
/// "IndeterminateDisabled".
class ToggleButton : public ButtonBase {
    CLASS(ToggleButton, ButtonBase)
public:
    /// None stands for neither: shown for a mixed selection.
    PROPERTY(std::optional<bool>, IsChecked)
    /// Whether clicks also lead to neither.
    PROPERTY(bool, IsThreeState)

    /// After each change, however it came about.
    Event<ToggleButton&, std::optional<bool>>& IsCheckedChanged() { return isCheckedChanged; }

protected:
    Ref<AutomationPeer> OnCreateAutomationPeer() override;
    void OnClick() override;
    virtual void OnToggle();
    std::u16string CommonState() const override;

private:
    void OnIsCheckedChanged();

    Event<ToggleButton&, std::optional<bool>> isCheckedChanged;
};

/// A toggle button that shows its state as a mark in a box.
class CheckBox : public ToggleButton {
    CLASS(CheckBox, ToggleButton)
protected:
    Ref<AutomationPeer> OnCreateAutomationPeer() override;
};

}  // namespace veltramond::platform
