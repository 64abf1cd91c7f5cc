#pragma once

#include "app/ui/side_bars/settings_pane_base.h"

namespace veltramond::platform {
class Panel;
}

namespace veltramond::app {

/// The options, in panes of which one exists at a time. Each change holds at once. Template parts: "PART_RootGrid", whose
/// second row has the pane, and "PART_Tabs".
class SideBarSettingsView : public ViewUserControl {
    CLASS(SideBarSettingsView, ViewUserControl)
protected:
    void OnApplyTemplate() override;

private:
    void ShowPane(int index);

    base::Ref<platform::Panel> rootGrid;
    base::Ref<platform::UIElement> pane;
    base::Subscription selectionChanged;
};

/// How text is shown and edited. Template part: "PART_Options", which shows the editor's options.
class SideBarSettingsEditorPaneView : public SettingsPaneBase {
    CLASS(SideBarSettingsEditorPaneView, SettingsPaneBase)
protected:
    void ShowOptions(ApplicationViewModel& application) override;
};

/// What concerns the program. Template part: "PART_Options".
class SideBarSettingsGeneralPaneView : public SettingsPaneBase {
    CLASS(SideBarSettingsGeneralPaneView, SettingsPaneBase)
protected:
    void ShowOptions(ApplicationViewModel& application) override;
};

}  // namespace veltramond::app
