#pragma once

#include "app/ui/controls/view_user_control.h"

namespace veltramond::app {

/// Where to read more. Template part: "PART_Documentation", a panel whose links open the help document at their
/// places.
class SideBarHelpView : public ViewUserControl {
    CLASS(SideBarHelpView, ViewUserControl)
protected:
    void OnApplyTemplate() override;

private:
    std::vector<base::Subscription> subscriptions;
};

}  // namespace veltramond::app
