#pragma once

#include "veltramond/base/observable_collection.h"
#include "veltramond/grids/names.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/properties/property.h"
#include "veltramond/ui/input/delegate_command.h"

#include <limits>
#include <optional>
#include <string>
#include <vector>

namespace veltramond::grids {

class DataModelBase;
class PropertyModelBase;

/// The value templates that every grid has.
enum class DefaultValueTemplateKind {
    None = 0,
    Boolean = 1,
    Brush = 2,
    Color = 3,
    ExtendedString = 4,
    FontFamily = 5,
    FontStretch = 6,
    FontStyle = 7,
    FontWeight = 8,
    ImmediateString = 9,
    LimitedObject = 10,
    LimitedString = 11,
    NullableBoolean = 12,
    String = 13,
    SuggestedString = 14,
};

/// Which properties are meant: those of a class, of a name, of a type of value, or any mix of them.
struct PropertyMatch {
    const Type* objectType = nullptr;
    std::u16string propertyName = {};
    const Type* propertyType = nullptr;
    /// Only properties that may be null, or only those that may not.
    std::optional<bool> isNullable = {};

    /// As the type of a property: every enumeration.
    static const Type& AnyEnumeration();

    static constexpr int NoMatchScore = std::numeric_limits<int32_t>::max();
    /// The lower, the better.
    int GetMatchScore(const PropertyModelBase& property) const;
};

/// Where a template comes from. The first that is there counts.
struct TemplateSource {
    Ref<platform::DataTemplate> dataTemplate = {};
    Ref<platform::DataTemplateSelector> selector = {};
    /// The key of a resource around the grid.
    Value key = {};

    bool IsSet() const { return dataTemplate || selector || !key.IsNull(); }
};

/// Says which properties are meant, in a way that markup can write.
class PropertyChoice : public base::ObservableObject {
    CLASS(PropertyChoice, base::ObservableObject)
public:
    explicit PropertyChoice(PropertyMatch match = {}) : match(std::move(match)) {}

    const PropertyMatch& Match() const { return match; }
    const Type* ObjectType() const { return match.objectType; }
    void SetObjectType(const Type* value) { SetProperty(match.objectType, value, u"ObjectType"); }
    const std::u16string& PropertyName() const { return match.propertyName; }
    void SetPropertyName(std::u16string value) { SetProperty(match.propertyName, std::move(value), u"PropertyName"); }
    const Type* PropertyType() const { return match.propertyType; }
    void SetPropertyType(const Type* value) { SetProperty(match.propertyType, value, u"PropertyType"); }

private:
    PropertyMatch match;
};

/// Says what shows the names and values of some properties:
///
///     auto editor = Make<PropertyEditor>(PropertyMatch{.propertyType = &TypeOf<Angle>()});
///     editor->SetValueTemplate(dial);
///     grid->PropertyEditors().Add(editor);
class PropertyEditor : public PropertyChoice {
    CLASS(PropertyEditor, PropertyChoice)
public:
    explicit PropertyEditor(PropertyMatch match = {},
                            DefaultValueTemplateKind valueTemplateKind = DefaultValueTemplateKind::None)
        : PropertyChoice(std::move(match)), valueTemplateKind(valueTemplateKind) {}

    /// None leaves it to the property.
    virtual std::optional<bool> GetIsReadOnly(const PropertyModelBase&) const { return std::nullopt; }

    const TemplateSource& NameSource() const { return name; }
    const Ref<platform::DataTemplate>& NameTemplate() const { return name.dataTemplate; }
    void SetNameTemplate(Ref<platform::DataTemplate> value) {
        SetProperty(name.dataTemplate, std::move(value), u"NameTemplate");
    }
    const Ref<platform::DataTemplateSelector>& NameTemplateSelector() const { return name.selector; }
    void SetNameTemplateSelector(Ref<platform::DataTemplateSelector> value) {
        SetProperty(name.selector, std::move(value), u"NameTemplateSelector");
    }
    const Value& NameTemplateKey() const { return name.key; }
    void SetNameTemplateKey(Value value) { SetProperty(name.key, std::move(value), u"NameTemplateKey"); }

    const TemplateSource& ValueSource() const { return value; }
    const Ref<platform::DataTemplate>& ValueTemplate() const { return value.dataTemplate; }
    void SetValueTemplate(Ref<platform::DataTemplate> newValue) {
        SetProperty(value.dataTemplate, std::move(newValue), u"ValueTemplate");
    }
    const Ref<platform::DataTemplateSelector>& ValueTemplateSelector() const { return value.selector; }
    void SetValueTemplateSelector(Ref<platform::DataTemplateSelector> newValue) {
        SetProperty(value.selector, std::move(newValue), u"ValueTemplateSelector");
    }
    const Value& ValueTemplateKey() const { return value.key; }
    void SetValueTemplateKey(Value newValue) { SetProperty(value.key, std::move(newValue), u"ValueTemplateKey"); }
    DefaultValueTemplateKind ValueTemplateKind() const { return valueTemplateKind; }
    void SetValueTemplateKind(DefaultValueTemplateKind newValue) {
        SetProperty(valueTemplateKind, newValue, u"ValueTemplateKind");
    }

    bool CanMatchNameTemplate() const { return name.IsSet(); }
    bool CanMatchValueTemplate() const { return value.IsSet() || valueTemplateKind != DefaultValueTemplateKind::None; }

private:
    TemplateSource name, value;
    DefaultValueTemplateKind valueTemplateKind;
};

/// A text with a button beside it, for whatever helps to find the value: a file dialog, a larger editor.
class ExtendedStringPropertyEditor : public PropertyEditor {
    CLASS(ExtendedStringPropertyEditor, PropertyEditor)
public:
    explicit ExtendedStringPropertyEditor(PropertyMatch match = {})
        : PropertyEditor(std::move(match), DefaultValueTemplateKind::ExtendedString) {}

    /// Its parameter is the property (PropertyModelBase).
    const Ref<platform::ICommand>& ButtonCommand() const { return buttonCommand; }
    void SetButtonCommand(Ref<platform::ICommand> value) { SetProperty(buttonCommand, std::move(value), u"ButtonCommand"); }

private:
    Ref<platform::ICommand> buttonCommand;
};

class PropertyEditorCollection : public base::ObservableCollection<Ref<PropertyEditor>> {
    CLASS(PropertyEditorCollection, base::ObservableCollection<Ref<PropertyEditor>>)
public:
    /// The best one of these and of those that every grid has; null when none fits. Of two equal ones the later counts.
    Ref<PropertyEditor> GetValueEditor(const PropertyModelBase& property) const;
    Ref<PropertyEditor> GetNameEditor(const PropertyModelBase& property) const;
    /// Those of all grids.
    static PropertyEditorCollection& Default();

private:
    using CanMatch = bool (PropertyEditor::*)() const;
    Ref<PropertyEditor> Find(const PropertyModelBase& property, CanMatch canMatch, int& score) const;
    Ref<PropertyEditor> FindBest(const PropertyModelBase& property, CanMatch canMatch) const;
};

/// Changes the editors that every grid has, from markup. Stands in resources around a grid under the key
/// PropertyGrid::PropertyEditorsModifierKey, and works from the moment when the first such grid gets its looks.
class PropertyGridPropertyEditorsModifier : public platform::DependencyObject {
    CLASS(PropertyGridPropertyEditorsModifier, platform::DependencyObject)
public:
    /// Takes out all that there are.
    PROPERTY(bool, Clear)
    /// Each one that comes in here is added to those of all grids, and stays there.
    PropertyEditorCollection& PropertyEditors() { return *propertyEditors; }

protected:
    void OnConstructed() override;

private:
    void OnClearChanged();

    Ref<PropertyEditorCollection> propertyEditors;
    Subscription added;
};

/// One of the properties that a category editor takes over.
class CategoryEditorProperty : public PropertyChoice {
    CLASS(CategoryEditorProperty, PropertyChoice)
public:
    using PropertyChoice::PropertyChoice;
};

/// One row that edits several properties of a category together. Its template finds them in Children, in their order here:
///
///     <grids:PropertyGrid.CategoryEditors>
///         <grids:CategoryEditor Category="Layout" DisplayName="Size" EditorTemplate="{StaticResource SizeTemplate}">
///             <grids:CategoryEditorProperty PropertyName="Width"/>
///             <grids:CategoryEditorProperty PropertyName="Height"/>
///         </grids:CategoryEditor>
///     </grids:PropertyGrid.CategoryEditors>
class CategoryEditor : public base::ObservableObject {
    CLASS(CategoryEditor, base::ObservableObject)
public:
    const std::u16string& Category() const { return category; }
    void SetCategory(std::u16string value) { SetProperty(category, std::move(value), u"Category"); }
    const std::u16string& DisplayName() const { return displayName; }
    void SetDisplayName(std::u16string value) { SetProperty(displayName, std::move(value), u"DisplayName"); }
    const std::u16string& Description() const { return description; }
    void SetDescription(std::u16string value) { SetProperty(description, std::move(value), u"Description"); }
    const Ref<platform::DataTemplate>& EditorTemplate() const { return editorTemplate; }
    void SetEditorTemplate(Ref<platform::DataTemplate> value) {
        SetProperty(editorTemplate, std::move(value), u"EditorTemplate");
    }
    /// Where there is no template: the key of a resource around the grid.
    const Value& EditorTemplateKey() const { return editorTemplateKey; }
    void SetEditorTemplateKey(Value value) { SetProperty(editorTemplateKey, std::move(value), u"EditorTemplateKey"); }
    base::ObservableCollection<Ref<CategoryEditorProperty>>& Properties() { return *properties; }

    /// The properties that it takes over; none when one of them is missing.
    std::optional<std::vector<Ref<PropertyModelBase>>> FindProperties(const std::vector<Ref<DataModelBase>>& models) const;

private:
    std::u16string category, displayName, description;
    Ref<platform::DataTemplate> editorTemplate;
    Value editorTemplateKey;
    Ref<base::ObservableCollection<Ref<CategoryEditorProperty>>> properties =
        Make<base::ObservableCollection<Ref<CategoryEditorProperty>>>();
};

/// Lets markup make editors and put them into grids.
void DescribePropertyEditors();

}  // namespace veltramond::grids

ENUMERATION(veltramond::grids::DefaultValueTemplateKind, u"DefaultValueTemplateKind", {u"None", 0}, {u"Boolean", 1},
            {u"Brush", 2}, {u"Color", 3}, {u"ExtendedString", 4}, {u"FontFamily", 5}, {u"FontStretch", 6}, {u"FontStyle", 7},
            {u"FontWeight", 8}, {u"ImmediateString", 9}, {u"LimitedObject", 10}, {u"LimitedString", 11},
            {u"NullableBoolean", 12}, {u"String", 13}, {u"SuggestedString", 14})
