/*
 * Makes the types of the grids, their strings and their theme known to the base and platform
 * layers. RegisterTypes reaches RegisterAll through a static local, so the work is done on the
 * first call and later calls return at once. The types of the ui library are registered before
 * those described here, and the types and strings go under one library name.
 */
#include "grids/register_types.h"

#include "base/description.h"
#include "grids/columns/column_header.h"
#include "grids/columns/row_panels.h"
#include "grids/columns/tree_list_view.h"
#include "grids/columns/tree_list_view_item.h"
#include "grids/grids_strings.h"
#include "grids/properties/property_grid.h"
#include "grids/properties/property_grid_item.h"
#include "grids/properties/property_model_filters.h"
#include "grids/tree/tree_list_box.h"
#include "grids/tree/tree_list_box_item.h"
#include "grids/tree/tree_list_box_item_adapter.h"
#include "platform/markup/theme.h"
#include "ui/register_types.h"

namespace veltramond::grids {
namespace {

constexpr std::u16string_view Library = u"grids";

bool RegisterAll() {
    ui::RegisterTypes();
    base::DescribeAll<TreeItemExpansionToggleButton, TreeListBox, TreeListBoxItem, TreeListBoxItemAdapter>(Library);
    base::DescribeAll<TreeListView, TreeListViewColumn, TreeListViewColumnHeader, TreeListViewColumnResizeGripper,
                      TreeListViewHeaderRowPanel, TreeListViewItem, TreeListViewItemCell, TreeListViewItemRowPanel,
                      TreeListViewRowPanelBase, TreeListViewRowsPanel>(Library);
    base::DescribeAll<PropertyGrid, PropertyGridItem, PropertyGridItemRowPanel, PropertyGridSummaryContentControl,
                      PropertyGridSummaryResizeGripper, PropertyModelBooleanFilter, PropertyModelStringFilter>(Library);
    DescribePropertyModels();
    CollectionHelper::Register<base::ObservableCollection<std::u16string>>();
    platform::DescribeCollection(u"Columns", &TreeListView::Columns);
    base::StringTable::Register(Library, SR::Table());
    platform::Theme::AddLibrary("grids");
    return true;
}

}  // namespace

void RegisterTypes() {
    // The initialiser of a static local runs once, even when several threads arrive together: the
    // others wait until it is done. The value exists just to trigger the call and is not read,
    // hence the attribute.
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

}  // namespace veltramond::grids
