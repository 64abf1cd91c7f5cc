/*
 * Passes the application to the derived pane once the template is there, and saves the settings
 * when the pane is unloaded.
 */
#include "app/ui/side_bars/settings_pane_base.h"

#include "app/core/application_view_model.h"
#include "app/ui/side_bars/side_bar_view_models.h"

namespace veltramond::app {

void SettingsPaneBase::OnApplyTemplate() {
    ViewUserControl::OnApplyTemplate();
    // Dropped before the early return, so a template applied again neither saves twice nor keeps a
    // handler for a former application.
    unloaded = {};
    auto settings = base::As<SideBarSettingsViewModel>(DataContext().Object());
    if (!settings) return;
    auto& application = settings->Application();
    ShowOptions(application);
    // The window may go later than the application.
    base::WeakRef<base::Object> link = application.weak_from_this();
    unloaded = Unloaded().Subscribe([link](auto&, auto) {
        if (auto living = base::As<ApplicationViewModel>(link.lock())) living->SaveSettings();
    });
}

}  // namespace veltramond::app
