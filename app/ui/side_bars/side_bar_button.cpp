/*
 * Hands the keyboard focus back to the primary document of a nearby dock site after the button was
 * used. Without a flyout this happens at the click; with one it waits until the flyout has closed.
 */
#include "app/ui/side_bars/side_bar_button.h"

#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/windows/docking_window.h"
#include "veltramond/platform/controls/flyout_base.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/markup/visual_state.h"

namespace veltramond::app {

using platform::VisualStateManager;

void SideBarButton::OnConstructed() {
    Button::OnConstructed();
    clickCommand = base::Make<ui::DelegateCommand>([this](auto&) {
        // The command is created without a test of its own for whether it may run, so the button's
        // state is checked here.
        if (IsEnabled()) Invoke();
    });
}

void SideBarButton::OnClick() {
    ActivatePrimaryDocument(!Flyout());  // which takes the keys, and gives them back
    Button::OnClick();
}

void SideBarButton::OnPropertyChanged(const platform::PropertyChange& change) {
    Button::OnPropertyChanged(change);
    if (change.property == FlyoutProperty()) FollowFlyout();
}

void SideBarButton::FollowFlyout() {
    // Comes before the null test, so a flyout that was taken away or replaced no longer reaches
    // this button.
    flyoutEvents.clear();
    auto flyout = Flyout();
    if (!flyout) return;
    flyoutEvents.push_back(
        flyout->Opening().Subscribe([this](auto&, auto) { VisualStateManager::GoToState(*this, u"FlyoutOpened", true); }));
    flyoutEvents.push_back(flyout->Closed().Subscribe([this](auto&, auto) { OnFlyoutClosed(); }));
}

void SideBarButton::OnFlyoutClosed() {
    VisualStateManager::GoToState(*this, u"FlyoutClosed", true);
    // Gives the focus away only while the button still has it, so a user who has moved elsewhere
    // stays there.
    if (FocusState() != platform::FocusState::Unfocused) ActivatePrimaryDocument(true);
}

// Climbs two levels, from the button to its panel and to the panel around that, and looks for dock
// sites among the children there. In any other layout nothing happens.
void SideBarButton::ActivatePrimaryDocument(bool focus) const {
    auto* panel = dynamic_cast<platform::Panel*>(VisualParent());
    auto* around = panel ? dynamic_cast<platform::Panel*>(panel->VisualParent()) : nullptr;
    if (!around) return;
    for (const auto& child : std::as_const(*around).Children()) {
        auto* dockSite = dynamic_cast<docking::DockSite*>(child.get());
        if (dockSite && dockSite->PrimaryDocument()) dockSite->PrimaryDocument()->Activate(focus);
    }
}

}  // namespace veltramond::app
