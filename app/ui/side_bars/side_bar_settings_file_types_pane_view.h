#pragma once

#include "app/ui/side_bars/settings_pane_base.h"

namespace veltramond::grids {
class PropertyGrid;
}

namespace veltramond::app {

/// Which file types the user wants to see, and which files belong to them besides the usual ones. Template parts:
/// "PART_SearchBox", "PART_Grid".
class SideBarSettingsFileTypesPaneView : public SettingsPaneBase {
    CLASS(SideBarSettingsFileTypesPaneView, SettingsPaneBase)
protected:
    void ShowOptions(ApplicationViewModel& application) override;

private:
    void ShowFileTypes();
    void ListenToGrid();

    ApplicationViewModel* application = nullptr;  // outlives the view
    base::Ref<grids::PropertyGrid> grid;
    std::vector<base::Subscription> subscriptions;
};

}  // namespace veltramond::app
