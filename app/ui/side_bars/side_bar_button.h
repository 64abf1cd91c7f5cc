#pragma once

#include "veltramond/platform/controls/button.h"
#include "veltramond/ui/input/delegate_command.h"

namespace veltramond::app {

/// A button beside a dock site: its panel stands in the same panel as the dock site. After its use the keys go back to the
/// document. Visual states: "FlyoutOpened", "FlyoutClosed".
class SideBarButton : public platform::Button {
    CLASS(SideBarButton, platform::Button)
public:
    /// For the keys that press it.
    const base::Ref<ui::DelegateCommand>& ClickCommand() const { return clickCommand; }

protected:
    void OnConstructed() override;
    void OnClick() override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;

private:
    void FollowFlyout();
    void OnFlyoutClosed();
    void ActivatePrimaryDocument(bool focus) const;

    base::Ref<ui::DelegateCommand> clickCommand;
    std::vector<base::Subscription> flyoutEvents;
};

}  // namespace veltramond::app
