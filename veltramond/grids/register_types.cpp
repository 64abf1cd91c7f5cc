#include "veltramond/grids/register_types.h"

#include "veltramond/base/description.h"
#include "veltramond/grids/columns/column_header.h"
#include "veltramond/grids/columns/row_panels.h"
#include "veltramond/grids/columns/tree_list_view.h"
#include "veltramond/grids/columns/tree_list_view_item.h"
#include "veltramond/grids/properties/grids_cell_templates.h"
#include "veltramond/grids/properties/property_grid.h"
#include "veltramond/grids/properties/property_grid_item.h"
#include "veltramond/grids/properties/property_model_filters.h"
#include "veltramond/grids/string_resources.h"
#include "veltramond/grids/tree/tree_list_box.h"
#include "veltramond/grids/tree/tree_list_box_item.h"
#include "veltramond/grids/tree/tree_list_box_item_adapter.h"
#include "veltramond/platform/markup/resource_dictionary.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/ui/register_types.h"

namespace veltramond::grids {
namespace {

constexpr std::u16string_view Library = u"grids";

bool RegisterAll() {
    ui::RegisterTypes();
    base::DescribeAll<TreeItemExpansionToggleButton, TreeListBox, TreeListBoxItem, TreeListBoxItemAdapter>(Library);
    base::DescribeAll<TreeListView, TreeListViewColumn, TreeListViewColumnHeader, TreeListViewColumnResizeGripper,
                      TreeListViewHeaderRowPanel, TreeListViewItem, TreeListViewItemCell, TreeListViewItemRowPanel,
                      TreeListViewRowPanelBase, TreeListViewRowsPanel>(Library);
    base::DescribeAll<GridsCellTemplates, PropertyGrid, PropertyGridItem, PropertyGridItemRowPanel,
                      PropertyGridSummaryContentControl, PropertyGridSummaryResizeGripper, PropertyModel,
                      PropertyModelBooleanFilter, PropertyModelStringFilter>(Library);
    base::DescribeAll<CategoryEditorModel, CategoryModel, CollectionPropertyDescriptorPropertyModel, MergedPropertyModel,
                      PropertyDescriptorPropertyModel, RootModel>(Library);
    base::Describe<TreeListViewColumn>(Library).Property(u"DisplayMemberBinding", &TreeListViewColumn::DisplayMemberBinding,
                                                         &TreeListViewColumn::SetDisplayMemberBinding);
    using Adapter = TreeListBoxItemAdapter;
    base::Describe<Adapter>(Library)
        .Property(u"ChildrenBinding", &Adapter::ChildrenBinding, &Adapter::SetChildrenBinding)
        .Property(u"IsDraggableBinding", &Adapter::IsDraggableBinding, &Adapter::SetIsDraggableBinding)
        .Property(u"IsEditableBinding", &Adapter::IsEditableBinding, &Adapter::SetIsEditableBinding)
        .Property(u"IsEditingBinding", &Adapter::IsEditingBinding, &Adapter::SetIsEditingBinding)
        .Property(u"IsExpandedBinding", &Adapter::IsExpandedBinding, &Adapter::SetIsExpandedBinding)
        .Property(u"IsExpandedDefault", &Adapter::IsExpandedDefault, &Adapter::SetIsExpandedDefault)
        .Property(u"IsLoadingBinding", &Adapter::IsLoadingBinding, &Adapter::SetIsLoadingBinding)
        .Property(u"IsSelectableBinding", &Adapter::IsSelectableBinding, &Adapter::SetIsSelectableBinding)
        .Property(u"IsSelectedBinding", &Adapter::IsSelectedBinding, &Adapter::SetIsSelectedBinding)
        .Property(u"PathBinding", &Adapter::PathBinding, &Adapter::SetPathBinding)
        .Property(u"SearchTextBinding", &Adapter::SearchTextBinding, &Adapter::SetSearchTextBinding);
    DescribePropertyModels();
    DescribePropertyEditors();
    CollectionHelper::Register<base::ObservableCollection<std::u16string>>();
    using platform::ResourceDictionary;
    CollectionHelper::RegisterDictionary(
        ResourceDictionary::StaticType(),
        {.keys = [](const Object& all) { return dynamic_cast<const ResourceDictionary&>(all).Keys(); },
         .get = [](const Object& all,
                   const Value& key) { return dynamic_cast<const ResourceDictionary&>(all).Find(key).value_or(Value()); },
         .set = [](Object& all, const Value& key,
                   const Value& item) { dynamic_cast<ResourceDictionary&>(all).Insert(key, item); },
         .remove = [](Object& all, const Value& key) { dynamic_cast<ResourceDictionary&>(all).Remove(key); }});
    platform::DescribeCollection(u"Columns", &TreeListView::Columns);
    base::StringTable::Register(Library, SR::Table());
    platform::Theme::AddLibrary("grids");
    return true;
}

}  // namespace

void RegisterTypes() {
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

static const platform::LinkedLibrary linked(RegisterTypes);

}  // namespace veltramond::grids
