#pragma once

#include "app/ui/controls/view_user_control.h"

namespace veltramond::app {

/// Where to read more. Template parts: "PART_Documentation", a panel whose links open the help document at their places;
/// "PART_Web", a panel whose links open pages of the web site, if the settings name one.
class SideBarHelpView : public ViewUserControl {
    CLASS(SideBarHelpView, ViewUserControl)
protected:
    void OnApplyTemplate() override;

private:
    std::vector<base::Subscription> subscriptions;
};

}  // namespace veltramond::app
