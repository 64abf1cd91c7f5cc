/*
 * Shows the settings as tabs with one pane below, made anew whenever another tab is chosen.
 * OnApplyTemplate finds the parts and subscribes to the tabs, whose selection then drives
 * ShowPane. The two small panes here only give an options object to a template part as its data
 * context and leave the rest to bindings.
 */
#include "app/ui/side_bars/side_bar_settings_view.h"

#include "app/core/application_view_model.h"
#include "app/ui/side_bars/side_bar_settings_file_types_pane_view.h"
#include "veltramond/platform/controls/selector.h"
#include "veltramond/platform/elements/grid.h"

namespace veltramond::app {

using base::Make;

void SideBarSettingsView::OnApplyTemplate() {
    ViewUserControl::OnApplyTemplate();
    // Handler and pane belong to the former template and must not outlast it.
    selectionChanged = {};
    pane = nullptr;
    rootGrid = GetTemplateChild<platform::Panel>(u"PART_RootGrid");
    auto tabs = GetTemplateChild<platform::Selector>(u"PART_Tabs");
    if (!rootGrid || !tabs) return;
    selectionChanged = tabs->SelectionChanged().Subscribe([this](auto& sender, auto&) { ShowPane(sender.SelectedIndex()); });
    // Comes after subscribing, so that this choice can already show the first pane.
    tabs->SetSelectedIndex(0);
}

void SideBarSettingsView::ShowPane(int index) {
    if (pane) rootGrid->Children().Remove(*pane);
    pane = nullptr;
    if (index == 0) pane = Make<SideBarSettingsEditorPaneView>();
    if (index == 1) pane = Make<SideBarSettingsFileTypesPaneView>();
    if (index == 2) pane = Make<SideBarSettingsGeneralPaneView>();
    // An index outside 0 to 2, such as -1 for no selection, leaves the place empty.
    if (!pane) return;
    platform::Grid::SetRow(*pane, 1);
    rootGrid->Children().Add(pane);
}

void SideBarSettingsEditorPaneView::ShowOptions(ApplicationViewModel& application) {
    auto options = GetTemplateChild<platform::FrameworkElement>(u"PART_Options");
    if (options) options->SetDataContext(application.EditorOptions());
}

void SideBarSettingsGeneralPaneView::ShowOptions(ApplicationViewModel& application) {
    auto options = GetTemplateChild<platform::FrameworkElement>(u"PART_Options");
    if (options) options->SetDataContext(application.GeneralOptions());
}

}  // namespace veltramond::app
