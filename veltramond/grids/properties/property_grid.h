#pragma once

#include "veltramond/grids/columns/tree_list_view.h"
#include "veltramond/grids/properties/data_factory.h"
#include "veltramond/grids/properties/item_actions.h"
#include "veltramond/grids/properties/property_editor.h"
#include "veltramond/grids/properties/property_model.h"

namespace veltramond::grids {

// clang-format off
#define VALUE_TEMPLATES(TEMPLATE) \
    TEMPLATE(Boolean) TEMPLATE(Brush) TEMPLATE(Color) TEMPLATE(ExtendedString) TEMPLATE(FontFamily) \
    TEMPLATE(FontStretch) TEMPLATE(FontStyle) TEMPLATE(FontWeight) TEMPLATE(LimitedObject) TEMPLATE(LimitedString) \
    TEMPLATE(NullableBoolean) TEMPLATE(String) TEMPLATE(SuggestedString)
// clang-format on
#define DECLARE_TEMPLATE(Kind) PROPERTY(Ref<platform::DataTemplate>, Default##Kind##ValueTemplate)

/// Shows and edits the properties of any object, or of several at once:
///
///     auto grid = Make<PropertyGrid>();
///     grid->SetDataObject(options);
///
/// It shows what the class has described (base/description.h), and what it says about it in attributes
/// (property_attributes.h). Showing an object never changes it.
class PropertyGrid : public TreeListView, public PropertyModelHost {
    CLASS(PropertyGrid, TreeListView)
public:
    PropertyGrid();
    ~PropertyGrid() override;
    /// The one that shows a model, or null.
    static Ref<PropertyGrid> Of(const DataModelBase& model) { return std::dynamic_pointer_cast<PropertyGrid>(model.Host()); }

    // What it shows
    PROPERTY(Value, DataObject)
    /// A list; one that tells of its changes is followed.
    PROPERTY(Value, DataObjects)
    /// Rows for values that no object has.
    base::ObservableCollection<Ref<PropertyModelBase>>& Properties() { return *properties; }
    /// Makes the rows. Without one there are none.
    PROPERTY(Ref<DataFactoryBase>, DataFactory)
    const std::vector<Value>& BrowsableAttributes() const { return browsableAttributes; }
    /// Only properties that have all of them are shown.
    void SetBrowsableAttributes(std::vector<Value> value);
    PROPERTY(bool, AreInheritedPropertiesBrowsable)
    PROPERTY(bool, AreReadOnlyPropertiesBrowsable)
    PROPERTY(grids::CollectionPropertyDisplayMode, CollectionPropertyDisplayMode)
    PROPERTY(grids::PropertyExpandability, PropertyExpandability)
    PROPERTY(bool, CanClearDataObjectOnUnload)

    // In which order
    PROPERTY(bool, IsCategorized)
    /// "Layout\Margins" is a category in another one.
    PROPERTY(bool, AreNestedCategoriesSupported)
    PROPERTY(std::u16string, MiscCategoryName)
    /// Null for the order of the factory.
    PROPERTY(Ref<const DataModelSortComparer>, SortComparer)
    PROPERTY(bool, AreCategoriesAutoExpanded)
    PROPERTY(bool, ArePropertiesAutoExpanded)

    // How it is edited
    PROPERTY(bool, IsReadOnly)
    PropertyEditorCollection& PropertyEditors() { return *propertyEditors; }
    static PropertyEditorCollection& DefaultPropertyEditors() { return PropertyEditorCollection::Default(); }
    /// Of the resource that changes them: PropertyGridPropertyEditorsModifier.
    static constexpr std::u16string_view PropertyEditorsModifierKey = u"PropertyGridPropertyEditorsModifierKey";
    base::ObservableCollection<Ref<CategoryEditor>>& CategoryEditors() { return *categoryEditors; }
    static PropertyGridItemActionHandlerDictionary& StartPropertyValueEditHandlers();
    static PropertyGridItemActionHandlerDictionary& CommitPropertyValueEditHandlers();
    static PropertyGridItemActionHandlerDictionary& CancelPropertyValueEditHandlers();
    /// Of the selected row.
    bool TryCommitPropertyValueEdit();
    PROPERTY(bool, IsDefaultItemContextMenuEnabled)

    // Columns
    const Ref<TreeListViewColumn>& NameColumn() const { return nameColumn; }
    const Ref<TreeListViewColumn>& ValueColumn() const { return valueColumn; }
    PROPERTY(double, NameColumnMaxWidth)
    // In place of what each property has.
    PROPERTY(Ref<platform::DataTemplate>, NameTemplate)
    PROPERTY(Ref<platform::DataTemplate>, ValueTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, NameTemplateSelector)
    PROPERTY(Ref<platform::DataTemplateSelector>, ValueTemplateSelector)
    PROPERTY(Ref<const platform::Style>, NameContainerStyle)
    PROPERTY(Ref<const platform::Style>, ValueContainerStyle)

    // The description below the rows
    PROPERTY(bool, IsSummaryVisible)
    PROPERTY(bool, IsSummaryToggleAllowed)
    PROPERTY(bool, IsSummaryResizable)
    PROPERTY(bool, CanSummaryAutoSize)
    PROPERTY(double, SummaryHeight)
    // In place of the name and the description. They show the selected row's model.
    PROPERTY(Ref<platform::DataTemplate>, SummaryTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, SummaryTemplateSelector)
    READ_ONLY_PROPERTY(bool, HasSummaryTemplate)
    READ_ONLY_PROPERTY(std::u16string, SummaryTitle)
    READ_ONLY_PROPERTY(std::u16string, SummaryText)
    /// What is wrong with the value, or with its object as a whole; null when nothing is.
    READ_ONLY_PROPERTY(Value, SummaryError)
    const Ref<ui::DelegateCommand>& ToggleSummaryVisibilityCommand() const { return toggleSummaryVisibilityCommand; }

    // Looks of the rows, and of values by their kind
    PROPERTY(Ref<const platform::Style>, DefaultCategoryItemContainerStyle)
    PROPERTY(Ref<const platform::Style>, DefaultCategoryEditorItemContainerStyle)
    PROPERTY(Ref<const platform::Style>, DefaultPropertyItemContainerStyle)
    PROPERTY(Ref<platform::DataTemplate>, DefaultStringNameTemplate)
    VALUE_TEMPLATES(DECLARE_TEMPLATE)
    /// Writes each letter as it is typed.
    PROPERTY(Ref<platform::DataTemplate>, ImmediateStringValueTemplate)
    Ref<platform::DataTemplate> FindValueTemplate(PropertyModelBase& property, platform::DependencyObject& cell);
    Ref<platform::DataTemplate> FindNameTemplate(PropertyModelBase& property, platform::DependencyObject& cell);
    // The grid keeps the editors that it has found for a property with it.
    bool IsChoosingEditor() const { return isChoosingEditor; }
    void ForgetChosenEditor(PropertyModelBase& property);

    ItemEvent<PropertyModelValueChangeEventArgs>& PropertyValueChanging() { return propertyValueChanging; }
    ItemEvent<PropertyModelValueChangeEventArgs>& PropertyValueChanged() { return propertyValueChanged; }
    ItemEvent<PropertyModelChildChangeEventArgs>& ChildPropertyAdding() { return childPropertyAdding; }
    ItemEvent<PropertyModelChildChangeEventArgs>& ChildPropertyAdded() { return childPropertyAdded; }
    ItemEvent<PropertyModelChildChangeEventArgs>& ChildPropertyRemoving() { return childPropertyRemoving; }
    ItemEvent<PropertyModelChildChangeEventArgs>& ChildPropertyRemoved() { return childPropertyRemoved; }

    void ProcessKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    /// Reads everything anew; many requests make one.
    void RequestRefresh();

    // For the models
    void InitializeChildren(DataModelBase& model) override;
    void RaisePropertyValueChangingEvent(PropertyModelValueChangeEventArgs& e) override {
        propertyValueChanging.Raise(*this, e);
    }
    void RaisePropertyValueChangedEvent(PropertyModelValueChangeEventArgs& e) override {
        propertyValueChanged.Raise(*this, e);
    }
    void RaiseChildPropertyAddingEvent(PropertyModelChildChangeEventArgs& e) override {
        childPropertyAdding.Raise(*this, e);
    }
    void RaiseChildPropertyAddedEvent(PropertyModelChildChangeEventArgs& e) override { childPropertyAdded.Raise(*this, e); }
    void RaiseChildPropertyRemovingEvent(PropertyModelChildChangeEventArgs& e) override {
        childPropertyRemoving.Raise(*this, e);
    }
    void RaiseChildPropertyRemovedEvent(PropertyModelChildChangeEventArgs& e) override {
        childPropertyRemoved.Raise(*this, e);
    }

protected:
    void OnConstructed() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    bool IsItemItsOwnContainerOverride(const Value& item) const override;
    Ref<platform::UIElement> GetContainerForItemOverride() const override;
    void PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) override;
    void OnApplyTemplate() override;
    void OnItemMenuRequested(TreeListBoxItemMenuEventArgs& arguments) override;
    void OnSelectionChanged(const platform::SelectionChangedEventArgs& change) override;

private:
    void OnDataObjectChanged();
    void OnDataObjectsChanged();
    void OnIsReadOnlyChanged();
    void UpdateColumns();
    /// A page's own style leaves "+" and "−" beside the values, unless it has a template of its own.
    Ref<const platform::Style> WithItemButtons(const Ref<const platform::Style>& own) const;
    void Refresh();
    void SelectFirstPropertyOrCategoryEditor();
    void UpdateSummary();
    void OnSummaryTemplateChanged() {
        SetValue(HasSummaryTemplateProperty(), SummaryTemplate() || SummaryTemplateSelector());
    }
    DataFactoryRequest CreateRequest() const;
    Ref<platform::DataTemplate> FindTemplate(const TemplateSource& source, PropertyModelBase& property,
                                             platform::DependencyObject& cell) const;
    void KeepEditor(PropertyModelBase& property, const platform::DependencyProperty& kind,
                    const Ref<PropertyEditor>& editor);
    Ref<platform::DataTemplate> FindTemplateResource(const Value& key) const;
    Ref<platform::MenuFlyout> CreateItemContextMenu(PropertyModelBase* property);

    Ref<base::ObservableCollection<Ref<PropertyModelBase>>> properties;
    Ref<base::ObservableCollection<Ref<CategoryEditor>>> categoryEditors;
    Ref<PropertyEditorCollection> propertyEditors;
    std::vector<Subscription> collectionsChanged;
    std::vector<Value> browsableAttributes;
    Ref<TreeListViewColumn> nameColumn, valueColumn;
    Subscription dataObjectsChanged;
    Subscription unloaded;
    Subscription selectedModelChanged;
    bool isSyncingDataObjects = false;
    bool isChoosingEditor = false;
    int refreshVersion = 0;
    Ref<ui::DelegateCommand> toggleSummaryVisibilityCommand;

    ItemEvent<PropertyModelValueChangeEventArgs> propertyValueChanging, propertyValueChanged;
    ItemEvent<PropertyModelChildChangeEventArgs> childPropertyAdding, childPropertyAdded, childPropertyRemoving,
        childPropertyRemoved;
};
#undef DECLARE_TEMPLATE

}  // namespace veltramond::grids
