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
#include "veltramond/grids/properties/property_value_converter.h"
#include "veltramond/grids/string_resources.h"
#include "veltramond/grids/tree/tree_list_box.h"
#include "veltramond/grids/tree/tree_list_box_item.h"
#include "veltramond/grids/tree/tree_list_box_item_adapter.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/markup/resource_dictionary.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/properties/owned_collection.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/ui/register_types.h"

namespace veltramond::grids {
namespace {

constexpr std::u16string_view Library = u"grids";

/// An observable list as markup fills it.
template <class Item>
class MarkupList : public Object, public platform::IItemCollection {
    CLASS(MarkupList, Object)
public:
    using List = base::ObservableCollection<Ref<Item>>;
    explicit MarkupList(Ref<List> list) : list(std::move(list)) {}
    int Count() const override { return list->Count(); }
    Value ItemAt(int index) const override { return list->ItemAt(index); }
    void AddItem(const Value& item) override { list->Add(item.As<Ref<Item>>()); }

private:
    Ref<List> list;
};

template <class Item, class Owner, class List>
void DescribeList(std::u16string_view name, List& (Owner::*getter)()) {
    base::RegisterProperty(Owner::StaticType(), {std::u16string(name), &MarkupList<Item>::StaticType(),
                                                 [getter](const Object& object) {
                                                     auto& owner = const_cast<Owner&>(dynamic_cast<const Owner&>(object));
                                                     return Value(Make<MarkupList<Item>>(
                                                         Ref<List>(owner.shared_from_this(), &(owner.*getter)())));
                                                 },
                                                 nullptr});
}

bool RegisterAll() {
    ui::RegisterTypes();
    base::DescribeAll<TreeItemContentPresenter, TreeItemExpansionToggleButton, TreeListBox, TreeListBoxItem,
                      TreeListBoxItemAdapter>(Library);
    base::DescribeAll<TreeListView, TreeListViewColumn, TreeListViewColumnHeader, TreeListViewColumnResizeGripper,
                      TreeListViewHeaderRowPanel, TreeListViewItem, TreeListViewItemCell, TreeListViewItemRowPanel,
                      TreeListViewRowPanelBase, TreeListViewRowsPanel>(Library);
    base::DescribeAll<GridsCellTemplates, PropertyGrid, PropertyGridItem, PropertyGridItemRowPanel,
                      PropertyGridSummaryContentControl, PropertyGridSummaryResizeGripper, PropertyModel,
                      PropertyModelBooleanFilter, PropertyModelStringFilter, PropertyValueConverter>(Library);
    base::DescribeAll<CategoryEditorModel, CategoryModel, CollectionPropertyDescriptorPropertyModel, MergedPropertyModel,
                      PropertyDescriptorPropertyModel, RootModel>(Library);
    using Column = TreeListViewColumn;
    base::Describe<Column>(Library)
        .Property(u"DisplayMemberBinding", &Column::DisplayMemberBinding, &Column::SetDisplayMemberBinding)
        .Property(u"SizeToFitCommand", &Column::SizeToFitCommand)
        .Property(u"ToggleVisibilityCommand", &Column::ToggleVisibilityCommand);
    base::Describe<TreeListView>(Library).Property(u"SizeAllColumnsToFitCommand", &TreeListView::SizeAllColumnsToFitCommand);
    base::Describe<PropertyGrid>(Library).Property(u"ToggleSummaryVisibilityCommand",
                                                   &PropertyGrid::ToggleSummaryVisibilityCommand);
    using Adapter = TreeListBoxItemAdapter;
    base::Describe<Adapter>(Library)
        .Property(u"ChildrenBinding", &Adapter::ChildrenBinding, &Adapter::SetChildrenBinding)
        .Property(u"ChildrenPath", &Adapter::ChildrenPath, &Adapter::SetChildrenPath)
        .Property(u"ChildrenQueryModeDefault", &Adapter::ChildrenQueryModeDefault, &Adapter::SetChildrenQueryModeDefault)
        .Property(u"ExpandabilityDefault", &Adapter::ExpandabilityDefault, &Adapter::SetExpandabilityDefault)
        .Property(u"IsDraggableBinding", &Adapter::IsDraggableBinding, &Adapter::SetIsDraggableBinding)
        .Property(u"IsEditableBinding", &Adapter::IsEditableBinding, &Adapter::SetIsEditableBinding)
        .Property(u"IsEditableDefault", &Adapter::IsEditableDefault, &Adapter::SetIsEditableDefault)
        .Property(u"IsEditingBinding", &Adapter::IsEditingBinding, &Adapter::SetIsEditingBinding)
        .Property(u"IsEditingPath", &Adapter::IsEditingPath, &Adapter::SetIsEditingPath)
        .Property(u"IsExpandedBinding", &Adapter::IsExpandedBinding, &Adapter::SetIsExpandedBinding)
        .Property(u"IsExpandedDefault", &Adapter::IsExpandedDefault, &Adapter::SetIsExpandedDefault)
        .Property(u"IsExpandedPath", &Adapter::IsExpandedPath, &Adapter::SetIsExpandedPath)
        .Property(u"IsLoadingBinding", &Adapter::IsLoadingBinding, &Adapter::SetIsLoadingBinding)
        .Property(u"IsLoadingPath", &Adapter::IsLoadingPath, &Adapter::SetIsLoadingPath)
        .Property(u"IsSelectableBinding", &Adapter::IsSelectableBinding, &Adapter::SetIsSelectableBinding)
        .Property(u"IsSelectablePath", &Adapter::IsSelectablePath, &Adapter::SetIsSelectablePath)
        .Property(u"IsSelectedBinding", &Adapter::IsSelectedBinding, &Adapter::SetIsSelectedBinding)
        .Property(u"IsSelectedPath", &Adapter::IsSelectedPath, &Adapter::SetIsSelectedPath)
        .Property(u"PathBinding", &Adapter::PathBinding, &Adapter::SetPathBinding)
        .Property(u"SearchTextBinding", &Adapter::SearchTextBinding, &Adapter::SetSearchTextBinding)
        .Property(u"TopLevelExpandabilityDefault", &Adapter::TopLevelExpandabilityDefault,
                  &Adapter::SetTopLevelExpandabilityDefault);
    DescribePropertyModels();
    DescribePropertyEditors();
    DescribeList<PropertyEditor>(u"PropertyEditors", &PropertyGridPropertyEditorsModifier::PropertyEditors);
    DescribeList<PropertyEditor>(u"PropertyEditors", &PropertyGrid::PropertyEditors);
    DescribeList<PropertyModelBase>(u"Properties", &PropertyGrid::Properties);
    DescribeList<CategoryEditor>(u"CategoryEditors", &PropertyGrid::CategoryEditors);
    DescribeList<CategoryEditorProperty>(u"Properties", &CategoryEditor::Properties);
    platform::Markup::SetContentProperty<CategoryEditor>(u"Properties");
    platform::Markup::SetContentProperty<PropertyGridPropertyEditorsModifier>(u"PropertyEditors");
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
