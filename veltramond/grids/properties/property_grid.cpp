/*
 * Shows the properties of one or several objects as a tree of rows, with a column for names, one
 * for values and a summary of the selected row. A change of the objects or of most settings
 * requests a refresh, which runs later on the dispatcher and puts a new RootModel in place.
 * Children are made when the item adapter is first asked for them: InitializeChildren hands the
 * current settings to the data factory and stores the models it returns. Cells find their
 * templates through selectors that lead from the model back to its grid, where a matching property
 * editor is looked up and remembered on the model.
 */
#include "veltramond/grids/properties/property_grid.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/grids/columns/column_header.h"
#include "veltramond/grids/columns/row_panels.h"
#include "veltramond/grids/properties/property_grid_item.h"
#include "veltramond/grids/string_resources.h"
#include "veltramond/grids/tree/automation_peers.h"
#include "veltramond/grids/tree/tree_list_box_item_adapter.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/windows/core_dispatcher.h"
#include "veltramond/ui/elements/framework_element_extensions.h"
#include "veltramond/ui/input/keyboard.h"

#include <algorithm>

// Lets one Value hold a whole list of values, which GetIdentity needs for a row that stands for
// several objects.
VALUE_TYPE(std::vector<veltramond::base::Value>, u"Values")

namespace veltramond::grids {

using platform::Affects;

// Settings that decide which models there are request a refresh, those of the two columns only
// call UpdateColumns, and IsReadOnly is passed on to the models that exist. The two for automatic
// expansion have no callback: they are read when a request is created, so a change counts for
// models made after it.
DEFINE_READABLE_PROPERTY(Ordinary, PropertyGrid, DataObject, nullptr, Affects::Nothing, &PropertyGrid::OnDataObjectChanged)
DEFINE_PROPERTY(PropertyGrid, DataObjects, nullptr, Affects::Nothing, &PropertyGrid::OnDataObjectsChanged)
DEFINE_PROPERTY(PropertyGrid, DataFactory, Make<TypeReflectionFactory>(), Affects::Nothing, &PropertyGrid::RequestRefresh)
DEFINE_PROPERTY(PropertyGrid, AreInheritedPropertiesBrowsable, true, Affects::Nothing, &PropertyGrid::RequestRefresh)
DEFINE_PROPERTY(PropertyGrid, AreReadOnlyPropertiesBrowsable, true, Affects::Nothing, &PropertyGrid::RequestRefresh)
DEFINE_PROPERTY(PropertyGrid, CollectionPropertyDisplayMode, CollectionPropertyDisplayMode::Default, Affects::Nothing,
                &PropertyGrid::RequestRefresh)
DEFINE_PROPERTY(PropertyGrid, PropertyExpandability, PropertyExpandability::Default, Affects::Nothing,
                &PropertyGrid::RequestRefresh)
DEFINE_PROPERTY(PropertyGrid, CanClearDataObjectOnUnload, false)
DEFINE_PROPERTY(PropertyGrid, IsCategorized, true, Affects::Nothing, &PropertyGrid::RequestRefresh)
DEFINE_PROPERTY(PropertyGrid, AreNestedCategoriesSupported, false, Affects::Nothing, &PropertyGrid::RequestRefresh)
DEFINE_PROPERTY(PropertyGrid, MiscCategoryName, u"Misc", Affects::Nothing, &PropertyGrid::RequestRefresh)
DEFINE_PROPERTY(PropertyGrid, SortComparer, Make<DataModelSortComparer>(), Affects::Nothing, &PropertyGrid::RequestRefresh)
DEFINE_PROPERTY(PropertyGrid, AreCategoriesAutoExpanded, true)
DEFINE_PROPERTY(PropertyGrid, ArePropertiesAutoExpanded, false)
DEFINE_PROPERTY(PropertyGrid, IsReadOnly, false, Affects::Nothing, &PropertyGrid::OnIsReadOnlyChanged)
DEFINE_PROPERTY(PropertyGrid, IsDefaultItemContextMenuEnabled, true)
DEFINE_PROPERTY(PropertyGrid, NameColumnMaxWidth, 250.0, Affects::Nothing, &PropertyGrid::UpdateColumns)
DEFINE_PROPERTY(PropertyGrid, NameTemplate, nullptr, Affects::Nothing, &PropertyGrid::UpdateColumns)
DEFINE_PROPERTY(PropertyGrid, ValueTemplate, nullptr, Affects::Nothing, &PropertyGrid::UpdateColumns)
DEFINE_PROPERTY(PropertyGrid, NameTemplateSelector, nullptr, Affects::Nothing, &PropertyGrid::UpdateColumns)
DEFINE_PROPERTY(PropertyGrid, ValueTemplateSelector, nullptr, Affects::Nothing, &PropertyGrid::UpdateColumns)
DEFINE_PROPERTY(PropertyGrid, NameContainerStyle, nullptr, Affects::Nothing, &PropertyGrid::UpdateColumns)
DEFINE_PROPERTY(PropertyGrid, ValueContainerStyle, nullptr, Affects::Nothing, &PropertyGrid::UpdateColumns)
DEFINE_PROPERTY(PropertyGrid, IsSummaryVisible, true)
DEFINE_PROPERTY(PropertyGrid, IsSummaryToggleAllowed, true)
DEFINE_PROPERTY(PropertyGrid, IsSummaryResizable, true)
DEFINE_PROPERTY(PropertyGrid, CanSummaryAutoSize, false)
DEFINE_PROPERTY(PropertyGrid, SummaryHeight, 78.0)
DEFINE_PROPERTY(PropertyGrid, SummaryTemplate, nullptr, Affects::Nothing, &PropertyGrid::OnSummaryTemplateChanged)
DEFINE_PROPERTY(PropertyGrid, SummaryTemplateSelector, nullptr, Affects::Nothing, &PropertyGrid::OnSummaryTemplateChanged)
DEFINE_READ_ONLY_PROPERTY(PropertyGrid, HasSummaryTemplate, false)
DEFINE_READ_ONLY_PROPERTY(PropertyGrid, SummaryTitle, {})
DEFINE_READ_ONLY_PROPERTY(PropertyGrid, SummaryText, {})
DEFINE_READ_ONLY_PROPERTY(PropertyGrid, SummaryError, nullptr)
DEFINE_PROPERTY(PropertyGrid, DefaultCategoryItemContainerStyle, nullptr)
DEFINE_PROPERTY(PropertyGrid, DefaultCategoryEditorItemContainerStyle, nullptr)
DEFINE_PROPERTY(PropertyGrid, DefaultPropertyItemContainerStyle, nullptr)
DEFINE_PROPERTY(PropertyGrid, DefaultStringNameTemplate, nullptr)
DEFINE_PROPERTY(PropertyGrid, ImmediateStringValueTemplate, nullptr)
#define DEFINE_TEMPLATE(Kind) DEFINE_PROPERTY(PropertyGrid, Default##Kind##ValueTemplate, nullptr)
VALUE_TEMPLATES(DEFINE_TEMPLATE)
#undef DEFINE_TEMPLATE

namespace {

/// Opens the models as somebody looks at them.
class PropertyGridItemAdapter : public TreeListBoxItemAdapter {
    CLASS(PropertyGridItemAdapter, TreeListBoxItemAdapter)
public:
    PropertyGridItemAdapter() {
        // These paths name the same state that the overrides below read and write directly; the
        // two have to agree.
        SetChildrenPath(u"Children");
        SetIsExpandedPath(u"IsExpanded");
        SetIsSelectedPath(u"IsSelected");
    }
    // The cast does not check anything, so the item has to hold a DataModelBase and must not be
    // null.
    static DataModelBase& Of(const Value& item) { return static_cast<DataModelBase&>(*item.Object()); }

    Value GetChildren(TreeListBox& owner, const Value& item) override {
        // A category editor does have children, but its template shows them within the one row, so
        // the tree must not make rows of them.
        if (base::As<CategoryEditorModel>(item.Object())) return nullptr;
        // Children are made on demand. Building them all beforehand would never end for two
        // objects that refer to each other.
        if (!Of(item).IsInitialized()) static_cast<PropertyGrid&>(owner).InitializeChildren(Of(item));
        return Of(item).Children();
    }
    bool GetIsExpanded(TreeListBox&, const Value& item) override { return Of(item).IsExpanded(); }
    void SetIsExpanded(TreeListBox&, const Value& item, bool value) override {
        Of(item).ChangeValue(DataModelBase::IsExpandedProperty(), value);
    }
    bool GetIsSelected(TreeListBox&, const Value& item) override { return Of(item).IsSelected(); }
    void SetIsSelected(TreeListBox&, const Value& item, bool value) override {
        Of(item).ChangeValue(DataModelBase::IsSelectedProperty(), value);
    }
    std::optional<std::u16string> GetPath(TreeListBox&, const Value& item) override { return Of(item).Name(); }
    std::optional<std::u16string> GetSearchText(TreeListBox&, const Value& item) override { return Of(item).DisplayName(); }
    /// Its values: two objects that refer to each other have new models on each level.
    Value GetIdentity(TreeListBox&, const Value& item) override {
        auto* property = base::As<PropertyModelBase>(&Of(item));
        auto values = property ? property->Values() : std::vector<Value>();
        // Numbers, texts and other values that are no objects give no identity, since equal ones
        // on two rows are not the same thing. Only the first value is tested.
        if (values.empty() || !values.front().Object()) return nullptr;
        // A single object stands for itself, while several count together as one list.
        return values.size() == 1 ? values.front() : Value(std::move(values));
    }
    /// The row of a category editor stands for the rows of its properties.
    ui::DataFilterResult Filter(TreeListBox& owner, const Value& item) override {
        using enum ui::DataFilterResult;
        auto result = TreeListBoxItemAdapter::Filter(owner, item);
        auto editor = base::As<CategoryEditorModel>(item.Object());
        // Only the case in between needs a closer look: the editor's row was let in for the sake
        // of its descendants, which have no rows of their own here.
        if (!editor || result != IncludedByDescendants) return result;
        // Asks the base class about each property directly, because the question is whether the
        // property itself matches and not merely something below it.
        bool isWanted = std::ranges::any_of(*editor->Children(), [&](const auto& property) {
            auto own = TreeListBoxItemAdapter::Filter(owner, property);
            return own == Included || own == IncludedWithDescendants;
        });
        // If the filter matches Width below a row called Size, that row counts as a match of its
        // own.
        return isWanted ? Included : result;
    }
    double GetIndentAmount(TreeListBox& owner, const Value& item, int depth) override {
        // Properties stand below their category's name, not further in.
        bool isInCategory = base::As<CategoryModel>(Of(item).TopLevelAncestor()) && !base::As<CategoryModel>(item.Object());
        // Below a category, depth 2 is indented like depth 1, and max keeps depth 0 from becoming
        // -1. Categories keep their full depth, so nested ones still step inwards.
        return TreeListBoxItemAdapter::GetIndentAmount(owner, item, isInCategory ? std::max(0, depth - 1) : depth);
    }
};

// Serves both columns: the member pointer decides whether the grid is asked for the template of
// the name or of the value.
class PropertyTemplateSelector : public platform::DataTemplateSelector {
    CLASS(PropertyTemplateSelector, platform::DataTemplateSelector)
public:
    using Find = Ref<platform::DataTemplate> (PropertyGrid::*)(PropertyModelBase&, platform::DependencyObject&);
    explicit PropertyTemplateSelector(Find find = &PropertyGrid::FindValueTemplate) : find(find) {}
    Ref<platform::DataTemplate> SelectTemplate(const Value& item, platform::DependencyObject& cell) override {
        auto property = base::As<PropertyModelBase>(item.Object());
        // The grid is found through the model and not stored here, which is why one selector can
        // serve several grids. An item that is no property, or stands in no grid, gets no
        // template.
        auto grid = property ? PropertyGrid::Of(*property) : nullptr;
        return grid ? (grid.get()->*find)(*property, cell) : nullptr;
    }

private:
    Find find;
};

// Chooses among the three container styles of the grid by the class of the model. These are read
// from the grid at each call, and a model outside a grid gets none.
class PropertyGridItemStyleSelector : public platform::StyleSelector {
    CLASS(PropertyGridItemStyleSelector, platform::StyleSelector)
public:
    Ref<const platform::Style> SelectStyle(const Value& item, platform::DependencyObject&) override {
        auto model = base::As<DataModelBase>(item.Object());
        auto grid = model ? PropertyGrid::Of(*model) : nullptr;
        if (!grid) return nullptr;
        if (base::As<CategoryModel>(model)) return grid->DefaultCategoryItemContainerStyle();
        return base::As<CategoryEditorModel>(model) ? grid->DefaultCategoryEditorItemContainerStyle()
                                                    : grid->DefaultPropertyItemContainerStyle();
    }
};

}  // namespace

PropertyGrid::PropertyGrid() = default;
PropertyGrid::~PropertyGrid() = default;

void PropertyGrid::OnConstructed() {
    TreeListView::OnConstructed();
    properties = Make<base::ObservableCollection<Ref<PropertyModelBase>>>();
    categoryEditors = Make<base::ObservableCollection<Ref<CategoryEditor>>>();
    propertyEditors = Make<PropertyEditorCollection>();
    // One handler for the three collections. RequestRefresh joins requests, so adding many items
    // in a row leads to one refresh.
    auto refresh = [this](auto&, auto&) { RequestRefresh(); };
    collectionsChanged.push_back(properties->CollectionChanged().Subscribe(refresh));
    collectionsChanged.push_back(categoryEditors->CollectionChanged().Subscribe(refresh));
    collectionsChanged.push_back(propertyEditors->CollectionChanged().Subscribe(refresh));
    // Letting go of the object when the grid is unloaded is opt-in, as CanClearDataObjectOnUnload
    // is false by default. DataObjects and the rows follow from the change of DataObject.
    unloaded = Unloaded().Subscribe([this](auto&, auto) {
        if (CanClearDataObjectOnUnload()) ChangeValue(DataObjectProperty(), nullptr);
    });
    toggleSummaryVisibilityCommand = Make<ui::DelegateCommand>(
        RefTo(this), [this](auto&) { ChangeValue(IsSummaryVisibleProperty(), !IsSummaryVisible()); });

    // Both columns have star widths and so share the room that there is, down to minimum widths of
    // 100 and 60.
    auto addColumn = [&](SRName header, double minWidth) {
        auto column = Make<TreeListViewColumn>();
        column->SetHeader(SR::GetString(header));
        column->SetWidth(platform::GridLength::Star());
        column->SetMinWidth(minWidth);
        column->SetCellVerticalAlignment(platform::VerticalAlignment::Stretch);
        Columns().Add(column);
        return column;
    };
    nameColumn = addColumn(SRName::UIPropertyGridColumnHeaderNameText, 100);
    // The one unit on the right draws the line between names and values.
    nameColumn->SetCellBorderThickness({0, 0, 1, 0});
    nameColumn->SetCellPadding({7, 0, 0, 0});
    valueColumn = addColumn(SRName::UIPropertyGridColumnHeaderValueText, 60);
    valueColumn->SetCellPadding({});
    UpdateColumns();

    SetItemContainerStyleSelector(Make<PropertyGridItemStyleSelector>());
    SetItemAdapter(Make<PropertyGridItemAdapter>());
    // Nothing is selected yet, so this puts in the texts for an empty summary.
    UpdateSummary();
}

void PropertyGrid::UpdateColumns() {
    // A property may change before OnConstructed has made the columns. The value column is made
    // last, so once it is there, both are.
    if (!valueColumn) return;
    // Never goes below 16: a NameColumnMaxWidth of 5 or a negative one gives 16, and 250 stays
    // 250.
    nameColumn->SetMaxWidth(std::max(16.0, NameColumnMaxWidth()));
    // Shared by all grids, which works because the selectors keep no grid of their own.
    static const Ref<platform::DataTemplateSelector> names = Make<PropertyTemplateSelector>(&PropertyGrid::FindNameTemplate);
    static const Ref<platform::DataTemplateSelector> values = Make<PropertyTemplateSelector>();
    nameColumn->SetCellTemplateSelector(NameTemplateSelector() ? NameTemplateSelector() : names);
    valueColumn->SetCellTemplateSelector(ValueTemplateSelector() ? ValueTemplateSelector() : values);
    nameColumn->SetCellTemplate(NameTemplate());
    nameColumn->SetCellContainerStyle(NameContainerStyle());
    valueColumn->SetCellTemplate(ValueTemplate());
    valueColumn->SetCellContainerStyle(WithItemButtons(ValueContainerStyle()));
}

// Lets a program restyle the value cells without losing the cell template that the grid's default
// style brings along. It takes that template from the ValueContainerStyle set there and puts it on
// top of the given style, unless that style has chosen a template itself.
Ref<const platform::Style> PropertyGrid::WithItemButtons(const Ref<const platform::Style>& own) const {
    const auto& property = TemplateProperty();
    const Value* found = DefaultStyle() ? DefaultStyle()->Find(ValueContainerStyleProperty()) : nullptr;
    auto usual = found ? found->As<Ref<const platform::Style>>() : nullptr;
    const Value* withButtons = usual ? usual->Find(property) : nullptr;
    auto plain = platform::Theme::FindDefaultStyle(TreeListViewItemCell::StaticType(), ActualTheme());
    // A style counts as plain if it sets no template, or the very one that the cell has by default
    // in the current theme. Without a style, or where one of the default styles is not found, the
    // given one is returned as it is.
    bool isPlain = own && withButtons && plain && (!own->Find(property) || *own->Find(property) == *plain->Find(property));
    if (!isPlain) return own;
    // Makes a new style based on the given one, so its other setters still count and the program's
    // object stays unchanged.
    return Make<platform::Style>(own->TargetType(), std::vector<platform::Setter>{{property, *withButtons}}, own);
}

// --- The objects

void PropertyGrid::SetDataObject(Value value) {
    // With DataObjects at [a, b], DataObject is a already, and storing a again is no change that
    // would call anybody. The direct call below still cuts the list down to [a]. After a real
    // change it finds the list in step and returns.
    DependencyObject::SetValue(DataObjectProperty(), std::move(value));
    OnDataObjectChanged();  // it may have been the first of several already
}

void PropertyGrid::OnDataObjectChanged() {
    // OnDataObjectsChanged is writing the first object of its list. Going on would replace a list
    // of several objects with a list of that one.
    if (isSyncingDataObjects) return;
    Value object = DataObject();
    auto* shown = base::As<base::IReadOnlyList>(DataObjects().Object().get());
    // The list already holds just this object, so there is no need for a new list and another
    // refresh.
    if (shown && shown->Count() == 1 && shown->ItemAt(0) == object) return;
    using List = base::ObservableCollection<Value>;
    // A null object leads to no list at all, not to a list with a null in it.
    ChangeValue(DataObjectsProperty(), object.IsNull() ? Value() : Value(Make<List>(std::vector<Value>{object})));
}

void PropertyGrid::OnDataObjectsChanged() {
    auto* list = base::As<base::IReadOnlyList>(DataObjects().Object().get());
    {
        // The block ends the flag right after the assignment, so later changes of DataObject are
        // taken as the program's own again.
        base::Temporarily syncing(isSyncingDataObjects, true);
        // An empty list, or a value that is no list, leaves DataObject null.
        ChangeValue(DataObjectProperty(), list && list->Count() > 0 ? list->ItemAt(0) : Value());
    }
    // Ended before the new list is looked at, because that one may be null or unable to tell of
    // changes. The former list must not refresh the grid any more either way.
    dataObjectsChanged.End();
    if (auto* notifier = base::As<base::INotifyCollectionChanged>(DataObjects().Object().get())) {
        dataObjectsChanged = notifier->CollectionChanged().Subscribe([this](auto&, auto&) { RequestRefresh(); });
    }
    RequestRefresh();
}

void PropertyGrid::SetBrowsableAttributes(std::vector<Value> value) {
    browsableAttributes = std::move(value);
    // The attributes are a plain member without a property callback, so the refresh has to be
    // requested here.
    RequestRefresh();
}

// Joins the requests of one burst. Each call raises the version and remembers its number: after
// three calls that got 5, 6 and 7, only the last callback still finds its own number and
// refreshes. So a program can change several settings without the tree being built for each.
void PropertyGrid::RequestRefresh() {
    int version = ++refreshVersion;
    Dispatcher()
        ->RunAsync(platform::CoreDispatcherPriority::High,
                   [version, weak = WeakRefTo(this)] {
                       // The grid may be gone by the time this runs, so the callback holds it
                       // weakly and does nothing then.
                       auto self = weak.lock();
                       if (self && self->refreshVersion == version) self->Refresh();
                   })
        .Forget();
}

void PropertyGrid::Refresh() {
    // Held in a local reference, since replacing the root item may let go of the last other one,
    // and the former root is still needed below.
    auto former = base::As<RootModel>(RootItem().Object());
    std::vector<Value> objects;
    auto* list = base::As<base::IReadOnlyList>(DataObjects().Object().get());
    for (int i = 0; list && i < list->Count(); ++i) objects.push_back(list->ItemAt(i));
    Ref<RootModel> root;
    // The grid's own properties can be shown without any object. With neither a list nor such
    // properties the root becomes null, which empties the grid.
    if (list || properties->Count() > 0) {
        root = Make<RootModel>(RefTo(this), std::move(objects));
        // Set before the root goes into the tree, so that its first rows are made with the right
        // state.
        root->SetIsHostReadOnly(IsReadOnly());
    }
    ChangeValue(RootItemProperty(), root);
    // Comes after the assignment, when the new root already stands in its place.
    if (former) former->Leave();
    SelectFirstPropertyOrCategoryEditor();
}

// Passes over category rows and takes the first visible row of another kind. Where only categories
// can be seen, the selection stays as it is.
void PropertyGrid::SelectFirstPropertyOrCategoryEditor() {
    for (int row = 0; row < VisibleItems().Count(); ++row) {
        Ref<TreeNode> node(VisibleItems().NodeAt(row));
        if (!base::As<CategoryModel>(node->Item().Object())) return AddToSelection(*node, false, true);
    }
}

// Gathers the settings as they are now. The lists of editors and properties are copied, so
// changing the grid's collections while a factory works does not disturb its loops. The objects
// and the parent are left for the caller to fill in.
DataFactoryRequest PropertyGrid::CreateRequest() const {
    DataFactoryRequest request;
    request.isCategorized = IsCategorized();
    request.areNestedCategoriesSupported = AreNestedCategoriesSupported();
    request.areCategoriesAutoExpanded = AreCategoriesAutoExpanded();
    request.arePropertiesAutoExpanded = ArePropertiesAutoExpanded();
    request.areInheritedPropertiesBrowsable = AreInheritedPropertiesBrowsable();
    request.areReadOnlyPropertiesBrowsable = AreReadOnlyPropertiesBrowsable();
    request.isHostReadOnly = IsReadOnly();
    request.miscCategoryName = MiscCategoryName();
    request.browsableAttributes = browsableAttributes;
    request.categoryEditors.assign(categoryEditors->begin(), categoryEditors->end());
    request.properties.assign(properties->begin(), properties->end());
    request.collectionPropertyDisplayMode = CollectionPropertyDisplayMode();
    request.propertyExpandability = PropertyExpandability();
    request.sortComparer = SortComparer();
    // The request takes a grid that can be changed, although this method changes nothing itself.
    request.source = RefTo(const_cast<PropertyGrid*>(this));
    return request;
}

void PropertyGrid::InitializeChildren(DataModelBase& model) {
    auto* property = base::As<PropertyModelBase>(&model);
    // Only properties have values to look into. Categories and category editors come back
    // untouched and keep the children they have.
    if (!property) return;
    auto request = CreateRequest();
    request.dataObjects = property->Values();
    // The root is not passed on as a parent, so a request without one is for the top level.
    if (!base::As<RootModel>(property)) request.parent = RefTo(property);
    auto factory = DataFactory();
    // Marked before the children go in. Assign tells of a change, and a listener that asks the
    // adapter for the children at once would otherwise start the same work again.
    property->SetIsInitialized(true);
    // Without a factory the former children are still replaced, by none.
    property->Children()->Assign(factory ? factory->GetDataModels(request) : std::vector<Ref<DataModelBase>>());
}

void PropertyGrid::OnIsReadOnlyChanged() {
    // Also those that nobody has opened up.
    std::vector<Ref<DataModelBase>> models;
    if (auto root = base::As<DataModelBase>(RootItem().Object())) models.push_back(root);
    // The list grows while the loop walks it, level by level, hence the index: inserting may move
    // the elements, which would break iterators.
    for (size_t i = 0; i < models.size(); ++i) {
        // A reference of its own, as one into the list would not survive the insertion below.
        auto model = models[i];
        if (auto* property = base::As<PropertyModelBase>(model.get())) property->SetIsHostReadOnly(IsReadOnly());
        // Asks the model and not the adapter, so the walk does not have new children built. Those
        // made later get the state from CreateRequest.
        models.insert(models.end(), model->Children()->begin(), model->Children()->end());
    }
}

// --- Rows

bool PropertyGrid::IsItemItsOwnContainerOverride(const Value& item) const {
    return base::As<PropertyGridItem>(item.Object()) != nullptr;
}

Ref<platform::UIElement> PropertyGrid::GetContainerForItemOverride() const {
    return Make<PropertyGridItem>();
}

void PropertyGrid::PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) {
    TreeListView::PrepareContainerForItemOverride(container, item);
    auto editor = base::As<CategoryEditorModel>(item.Object());
    auto* row = base::As<PropertyGridItem>(&container);
    auto property = base::As<PropertyModelBase>(item.Object());
    // Only rows of properties follow a model this way; the rows of category editors get their
    // template below.
    if (row && property) row->FollowLooks(*property);
    if (!editor || !row) return;
    const auto& own = editor->CategoryEditor()->EditorTemplate();
    // The editor's own template goes first, then the resource under its key. With neither, the
    // template is set to null, which also takes away one that the row had before.
    row->SetContentTemplate(own ? own : FindTemplateResource(editor->CategoryEditor()->EditorTemplateKey()));
}

Ref<platform::AutomationPeer> PropertyGrid::OnCreateAutomationPeer() {
    return Make<TreeListBoxAutomationPeer>(*this, u"property grid");
}

// A null key, a key that is not found and a resource that is no template all give null, so callers
// can go on to their next choice.
Ref<platform::DataTemplate> PropertyGrid::FindTemplateResource(const Value& key) const {
    if (key.IsNull()) return nullptr;
    return base::As<platform::DataTemplate>(ui::UIElementExtensions::TryFindResource(*this, key).Object());
}

// Tries the template itself, then the selector, then the key. A selector that answers null does
// not end the search: the resource under the key is still looked up.
Ref<platform::DataTemplate> PropertyGrid::FindTemplate(const TemplateSource& source, PropertyModelBase& property,
                                                       platform::DependencyObject& cell) const {
    if (source.dataTemplate) return source.dataTemplate;
    auto selected = source.selector ? source.selector->SelectTemplate(RefTo(&property), cell) : nullptr;
    return selected ? selected : FindTemplateResource(source.key);
}

void PropertyGrid::KeepEditor(PropertyModelBase& property, const platform::DependencyProperty& kind,
                              const Ref<PropertyEditor>& editor) {
    // The flag is up only while the property changes, so that the grid's own choice can be told
    // from one that the program makes.
    base::Temporarily choosing(isChoosingEditor, true);
    property.ChangeValue(kind, editor);
}

// Takes back the value editor if it comes from this grid's collection or from the shared one, so
// the next search starts afresh. An editor in neither of them was given to the property directly
// and stays.
void PropertyGrid::ForgetChosenEditor(PropertyModelBase& property) {
    auto editor = property.ValuePropertyEditor();
    bool isOwn = editor && (propertyEditors->Contains(editor) || DefaultPropertyEditors().Contains(editor));
    if (isOwn) KeepEditor(property, PropertyModelBase::ValuePropertyEditorProperty(), nullptr);
}

Ref<platform::DataTemplate> PropertyGrid::FindNameTemplate(PropertyModelBase& property, platform::DependencyObject& cell) {
    // An editor already on the property goes before the search.
    auto editor = property.NamePropertyEditor() ? property.NamePropertyEditor() : propertyEditors->GetNameEditor(property);
    auto found = editor ? FindTemplate(editor->NameSource(), property, cell) : nullptr;
    // Remembered only if it brought a template. Otherwise the default name template is used and
    // the property stays as it was.
    if (found) KeepEditor(property, PropertyModelBase::NamePropertyEditorProperty(), editor);
    return found ? found : DefaultStringNameTemplate();
}

Ref<platform::DataTemplate> PropertyGrid::FindValueTemplate(PropertyModelBase& property, platform::DependencyObject& cell) {
    auto editor =
        property.ValuePropertyEditor() ? property.ValuePropertyEditor() : propertyEditors->GetValueEditor(property);
    auto kind = DefaultValueTemplateKind::None;
    if (editor) {
        // Kept before any template is found, unlike a name editor, because a value editor may name
        // just a kind and still be the right one.
        KeepEditor(property, PropertyModelBase::ValuePropertyEditorProperty(), editor);
        if (auto found = FindTemplate(editor->ValueSource(), property, cell)) return found;
        kind = editor->ValueTemplateKind();
        // A Boolean editor on a property that may be null needs a third state, so its kind is
        // switched to the template that has one.
        bool hasThirdState = kind == DefaultValueTemplateKind::Boolean && property.IsNullable();
        if (hasThirdState) kind = DefaultValueTemplateKind::NullableBoolean;
    }
    switch (kind) {
// Makes one case for each kind in VALUE_TEMPLATES, returning the grid property called after it.
// ImmediateString is written out because its property does not have Default in its name.
#define CASE_TEMPLATE(Kind)              \
    case DefaultValueTemplateKind::Kind: \
        return Default##Kind##ValueTemplate();
        VALUE_TEMPLATES(CASE_TEMPLATE)
#undef CASE_TEMPLATE
        case DefaultValueTemplateKind::ImmediateString:
            return ImmediateStringValueTemplate();
        case DefaultValueTemplateKind::None:
            break;
    }
    // Reached without an editor or with one of kind None; the standard values decide now. None of
    // them gives a plain text, and mere suggestions give the suggesting one. A fixed choice gives
    // the limited text for strings and the limited object for other types.
    if (!property.HasStandardValues()) return DefaultStringValueTemplate();
    if (!property.IsLimitedToStandardValues()) return DefaultSuggestedStringValueTemplate();
    bool isText = property.ValueType() == base::TypeOf<std::u16string>();
    return isText ? DefaultLimitedStringValueTemplate() : DefaultLimitedObjectValueTemplate();
}

void PropertyGrid::OnApplyTemplate() {
    TreeListView::OnApplyTemplate();
    // Resources are made when somebody looks them up. This one then changes the editors of all grids.
    ui::UIElementExtensions::TryFindResource(*this, PropertyEditorsModifierKey);
}

// --- Editing

void PropertyGrid::ProcessKeyDown(platform::KeyRoutedEventArgs& arguments) {
    using platform::VirtualKey;
    auto key = arguments.Key();
    // Keys that the tree might take for itself but that can also begin or change a value.
    bool isForValue = key == VirtualKey::Back || key == VirtualKey::Space || key == VirtualKey::Multiply ||
                      key == VirtualKey::Add || key == VirtualKey::Subtract || key == VirtualKey::Divide;
    // Holds for Control alone; with Shift added it is false.
    bool isControl = ui::Keyboard::ModifierKeys() == platform::VirtualKeyModifiers::Control;
    // Leaves the event as it is, so the key can still reach the value of the selected property. On
    // other rows, or with Control, the tree handles it as usual.
    if (isForValue && !isControl && base::As<PropertyModelBase>(SelectedItem().Object())) return;
    TreeListView::ProcessKeyDown(arguments);
}

// Made on the first call and shared by all grids, like the two tables below. A handler added here
// counts for grids that exist already, too.
PropertyGridItemActionHandlerDictionary& PropertyGrid::StartPropertyValueEditHandlers() {
    static auto table = PropertyGridItemActionHandlerDictionary::CreateForStartPropertyValueEdit();
    return table;
}

PropertyGridItemActionHandlerDictionary& PropertyGrid::CommitPropertyValueEditHandlers() {
    static auto table = PropertyGridItemActionHandlerDictionary::CreateForCommitPropertyValueEdit();
    return table;
}

PropertyGridItemActionHandlerDictionary& PropertyGrid::CancelPropertyValueEditHandlers() {
    static auto table = PropertyGridItemActionHandlerDictionary::CreateForCancelPropertyValueEdit();
    return table;
}

bool PropertyGrid::TryCommitPropertyValueEdit() {
    // The selected item may have no row at the moment, or nothing may be selected; the answer is
    // false then.
    auto row = base::As<PropertyGridItem>(ContainerFromItem(SelectedItem()));
    return row && row->TryCommitPropertyValueEdit();
}

void PropertyGrid::OnItemMenuRequested(TreeListBoxItemMenuEventArgs& arguments) {
    auto property = base::As<PropertyModelBase>(arguments.item.Object());
    auto row = base::As<PropertyGridItem>(arguments.container);
    if (arguments.cancel || !IsDefaultItemContextMenuEnabled()) return;
    // Without a pointer location there is no place to compare, so the menu is made wherever the
    // focus may be.
    auto cell = property && row && arguments.pointerLocation ? row->GetValueCellControl() : nullptr;
    if (cell) {
        // Editors have menus of their own.
        Point place = row->TransformToVisual(cell.get()).Transform(*arguments.pointerLocation);
        // The location is relative to the row and was converted to the cell's coordinates, where
        // the cell begins at zero. Inside the cell the grid adds no menu.
        if (Rect({}, cell->RenderSize()).Contains(place)) return;
    }
    // For a category the property is null, which gives a menu without the reset command.
    arguments.menu = CreateItemContextMenu(property.get());
}

Ref<platform::MenuFlyout> PropertyGrid::CreateItemContextMenu(PropertyModelBase* property) {
    auto menu = Make<platform::MenuFlyout>();
    if (property) {
        auto reset = Make<platform::MenuFlyoutItem>();
        reset->SetText(SR::GetString(SRName::UICommandResetText));
        reset->SetCommand(property->ResetValueCommand());
        menu->Items().Add(reset);
    }
    if (IsSummaryToggleAllowed()) {
        // Separates the two commands, so it is needed only where the reset command stands above.
        if (property) menu->Items().Add(Make<platform::MenuFlyoutSeparator>());
        auto description = Make<platform::ToggleMenuFlyoutItem>();
        description->SetText(SR::GetString(SRName::UICommandDescriptionText));
        // Read once, which is enough because a new menu is made for each request.
        description->SetIsChecked(IsSummaryVisible());
        description->SetCommand(toggleSummaryVisibilityCommand);
        menu->Items().Add(description);
    }
    // A category in a grid that does not allow toggling the summary has no commands; null then
    // stands for no menu, in place of an empty one.
    return menu->Items().Count() > 0 ? menu : nullptr;
}

// --- Summary

void PropertyGrid::OnSelectionChanged(const platform::SelectionChangedEventArgs& change) {
    TreeListView::OnSelectionChanged(change);
    UpdateSummary();
    // Ended before the test below, so that a model no longer selected cannot update the summary,
    // even when nothing follows it.
    selectedModelChanged.End();
    auto model = base::As<DataModelBase>(SelectedItem().Object());
    if (!model) return;
    selectedModelChanged = model->PropertyChanged().Subscribe([this](Object&, const base::PropertyChangedEventArgs& news) {
        const auto& name = news.propertyName;
        // The summary shows only these three, so other changes, such as expanding the row, need no
        // update.
        if (name == u"DisplayName" || name == u"Description" || name == u"Error") UpdateSummary();
    });
}

void PropertyGrid::UpdateSummary() {
    auto model = base::As<DataModelBase>(SelectedItem().Object());
    auto description = model ? model->Description() : std::u16string();
    // A selected row without a description says so, while an empty selection leaves the text empty
    // and changes only the title.
    if (model && description.empty()) description = SR::GetString(SRName::UIPropertyGridSummaryNoDescriptionText);
    SetValue(SummaryTitleProperty(),
             model ? model->DisplayName() : SR::GetString(SRName::UIPropertyGridSummaryNoDisplayNameText));
    SetValue(SummaryTextProperty(), description);
    auto property = base::As<PropertyModelBase>(model);
    auto errors = property ? property->GetErrorMessages() : std::vector<std::u16string>();
    // The messages of the property itself go first; those of its objects are asked for only if it
    // has none.
    if (property && errors.empty()) errors = property->GetObjectErrorMessages();
    // Shows just the first message. Null stands for no error, which differs from an empty text.
    SetValue(SummaryErrorProperty(), errors.empty() ? Value() : Value(errors.front()));
}

}  // namespace veltramond::grids
