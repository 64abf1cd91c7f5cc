#pragma once

#include "base/observable_collection.h"
#include "grids/names.h"
#include "platform/markup/data_template.h"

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

    static constexpr int NoMatchScore = std::numeric_limits<int32_t>::max();
    /// The lower, the better.
    int GetMatchScore(const PropertyModelBase& property) const;
};

/// Says what shows the names and values of some properties:
///
///     auto editor = Make<PropertyEditor>(PropertyMatch{.propertyType = &TypeOf<Angle>()});
///     editor->SetValueTemplate(dial);
///     grid->PropertyEditors().Add(editor);
class PropertyEditor : public base::ObservableObject {
    CLASS(PropertyEditor, base::ObservableObject)
public:
    explicit PropertyEditor(PropertyMatch match = {},
                            DefaultValueTemplateKind valueTemplateKind = DefaultValueTemplateKind::None)
        : match(std::move(match)), valueTemplateKind(valueTemplateKind) {}

    const PropertyMatch& Match() const { return match; }
    /// None leaves it to the property.
    virtual std::optional<bool> GetIsReadOnly(const PropertyModelBase&) const { return std::nullopt; }

    const Ref<platform::DataTemplate>& NameTemplate() const { return nameTemplate; }
    void SetNameTemplate(Ref<platform::DataTemplate> value) { SetProperty(nameTemplate, std::move(value), u"NameTemplate"); }
    const Ref<platform::DataTemplate>& ValueTemplate() const { return valueTemplate; }
    void SetValueTemplate(Ref<platform::DataTemplate> value) {
        SetProperty(valueTemplate, std::move(value), u"ValueTemplate");
    }
    /// The key of a resource around the grid.
    const Value& ValueTemplateKey() const { return valueTemplateKey; }
    void SetValueTemplateKey(Value value) { SetProperty(valueTemplateKey, std::move(value), u"ValueTemplateKey"); }
    DefaultValueTemplateKind ValueTemplateKind() const { return valueTemplateKind; }
    void SetValueTemplateKind(DefaultValueTemplateKind value) {
        SetProperty(valueTemplateKind, value, u"ValueTemplateKind");
    }

    bool CanMatchNameTemplate() const { return nameTemplate != nullptr; }
    bool CanMatchValueTemplate() const {
        return valueTemplate || !valueTemplateKey.IsNull() || valueTemplateKind != DefaultValueTemplateKind::None;
    }

private:
    PropertyMatch match;
    Ref<platform::DataTemplate> nameTemplate;
    Ref<platform::DataTemplate> valueTemplate;
    Value valueTemplateKey;
    DefaultValueTemplateKind valueTemplateKind;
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

/// One row that edits several properties of a category together.
class CategoryEditor : public Object {
    CLASS(CategoryEditor, Object)
public:
    std::u16string category;
    std::u16string displayName;
    std::u16string description;
    Ref<platform::DataTemplate> editorTemplate;
    std::vector<PropertyMatch> properties;

    /// The properties that it takes over; none when one of them is missing.
    std::optional<std::vector<Ref<PropertyModelBase>>> FindProperties(const std::vector<Ref<DataModelBase>>& models) const;
};

}  // namespace veltramond::grids
