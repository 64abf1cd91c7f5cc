#pragma once

#include "app/ui/controls/view_user_control.h"

namespace veltramond::app {

class ApplicationViewModel;

/// One pane of the settings. What was changed there is saved when it goes.
class SettingsPaneBase : public ViewUserControl {
    CLASS(SettingsPaneBase, ViewUserControl)
protected:
    void OnApplyTemplate() override;
    /// The template's parts exist.
    virtual void ShowOptions(ApplicationViewModel& /*application*/) {}

private:
    base::Subscription unloaded;
};

}  // namespace veltramond::app
