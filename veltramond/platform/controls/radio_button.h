#pragma once

#include "veltramond/platform/controls/toggle_button.h"

#include <string>

namespace veltramond::platform {

/// One of several choices: checking it unchecks the others beside it, or those with the same GroupName in the window. The
/// arrow keys go from one to the next.
class RadioButton : public ToggleButton {
    CLASS(RadioButton, ToggleButton)
public:
    PROPERTY(std::u16string, GroupName)

protected:
    Ref<AutomationPeer> OnCreateAutomationPeer() override;
    void OnToggle() override { ChangeValue(IsCheckedProperty(), true); }
    void OnPropertyChanged(const PropertyChange& change) override;
    void OnKeyDown(KeyRoutedEventArgs& arguments) override;

private:
    /// In the order of the tree, this one included.
    std::vector<Ref<RadioButton>> Group() const;
};

}  // namespace veltramond::platform
