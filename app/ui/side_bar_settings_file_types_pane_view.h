#pragma once

#include "app/core/services/dialog_service.h"
#include "app/core/services/known_file_types.h"
#include "platform/elements/control.h"

namespace veltramond::grids {
class PropertyGrid;
}

namespace veltramond::app {

/// Which file types the user wants to see, and which files belong to them besides the usual ones. Template parts:
/// "PART_SearchBox", "PART_Grid".
class SideBarSettingsFileTypesPaneView : public platform::Control {
    CLASS(SideBarSettingsFileTypesPaneView, platform::Control)
public:
    /// Both outlive the view, which shows nothing without them.
    void Show(KnownFileTypeService& fileTypes, DialogService& dialog);

protected:
    void OnApplyTemplate() override;

private:
    void ShowFileTypes();
    void ListenToGrid();

    KnownFileTypeService* fileTypes = nullptr;
    DialogService* dialog = nullptr;
    base::Ref<grids::PropertyGrid> grid;
    std::vector<base::Subscription> subscriptions;
};

}  // namespace veltramond::app
