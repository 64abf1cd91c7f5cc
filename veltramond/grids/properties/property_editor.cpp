#include "veltramond/grids/properties/property_editor.h"

#include "veltramond/base/description.h"
#include "veltramond/grids/properties/property_grid.h"
#include "veltramond/grids/properties/property_model.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/font.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/properties/owned_collection.h"

namespace veltramond::grids {

DEFINE_PROPERTY(PropertyGridPropertyEditorsModifier, Clear, false, platform::Affects::Nothing,
                &PropertyGridPropertyEditorsModifier::OnClearChanged)

namespace {

/// How near one type is to another: 0 for the same, 1 for a class derived from it.
std::optional<int> GetTypeMatchScore(const Type& wanted, const Type& type) {
    if (wanted == type) return 0;
    if (wanted == PropertyMatch::AnyEnumeration()) return type.IsEnumeration() ? std::optional(1) : std::nullopt;
    return wanted.IsAssignableFrom(type) ? std::optional(1) : std::nullopt;
}

}  // namespace

const Type& PropertyMatch::AnyEnumeration() {
    static const Type type(u"Enumeration");
    return type;
}

int PropertyMatch::GetMatchScore(const PropertyModelBase& property) const {
    constexpr int MaximumTypeMatchScore = 5;  // the class that has the property counts for more than its value
    bool hasName = !propertyName.empty();
    if (hasName && property.Name() != propertyName) return NoMatchScore;
    if (objectType && !hasName && !propertyType) return NoMatchScore;
    auto object = objectType ? GetTypeMatchScore(*objectType, property.TargetType()) : std::optional(0);
    auto value = propertyType ? GetTypeMatchScore(*propertyType, property.ValueType()) : std::optional(0);
    if (!object || !value || (isNullable && property.IsNullable() != isNullable)) return NoMatchScore;
    if (objectType) {
        int level = hasName && propertyType ? 0 : hasName ? 1000 : 2000;
        return *object * MaximumTypeMatchScore + (hasName ? *value : 0) + level;
    }
    if (hasName) return propertyType ? *value + 3000 : 4000;
    return propertyType ? *value + 5000 : 6000;
}

// --- Choosing

PropertyEditorCollection& PropertyEditorCollection::Default() {
    static const auto editors = [] {
        using Kind = DefaultValueTemplateKind;
        auto all = Make<PropertyEditorCollection>();
        auto add = [&](const Type& type, Kind kind) {
            all->Add(Make<PropertyEditor>(PropertyMatch{.propertyType = &type}, kind));
        };
        add(base::TypeOf<platform::FontFamily>(), Kind::FontFamily);
        add(base::TypeOf<platform::FontStretch>(), Kind::FontStretch);
        add(base::TypeOf<platform::FontStyle>(), Kind::FontStyle);
        add(base::TypeOf<platform::FontWeight>(), Kind::FontWeight);
        add(base::TypeOf<Color>(), Kind::Color);
        add(platform::Brush::StaticType(), Kind::Brush);
        add(base::TypeOf<bool>(), Kind::Boolean);
        return all;
    }();
    return *editors;
}

Ref<PropertyEditor> PropertyEditorCollection::Find(const PropertyModelBase& property, CanMatch canMatch, int& score) const {
    Ref<PropertyEditor> best;
    score = PropertyMatch::NoMatchScore;
    for (int i = Count() - 1; i >= 0; --i) {
        const auto& editor = (*this)[i];
        int own = (editor.get()->*canMatch)() ? editor->Match().GetMatchScore(property) : PropertyMatch::NoMatchScore;
        if (own >= score) continue;
        score = own;
        best = editor;
    }
    return best;
}

Ref<PropertyEditor> PropertyEditorCollection::FindBest(const PropertyModelBase& property, CanMatch canMatch) const {
    int ownScore, defaultScore;
    auto own = Find(property, canMatch, ownScore);
    auto general = Default().Find(property, canMatch, defaultScore);
    return defaultScore < ownScore ? general : own;
}

Ref<PropertyEditor> PropertyEditorCollection::GetValueEditor(const PropertyModelBase& property) const {
    return FindBest(property, &PropertyEditor::CanMatchValueTemplate);
}

Ref<PropertyEditor> PropertyEditorCollection::GetNameEditor(const PropertyModelBase& property) const {
    return FindBest(property, &PropertyEditor::CanMatchNameTemplate);
}

void PropertyGridPropertyEditorsModifier::OnConstructed() {
    DependencyObject::OnConstructed();
    propertyEditors = Make<PropertyEditorCollection>();
    added = propertyEditors->CollectionChanged().Subscribe([](auto&, const base::CollectionChangedEventArgs& change) {
        if (change.action != base::CollectionChange::Add) return;
        auto& all = PropertyEditorCollection::Default();
        for (const auto& item : change.newItems) {
            auto editor = item.As<Ref<PropertyEditor>>();
            if (!all.Contains(editor)) all.Add(editor);
        }
    });
}

void PropertyGridPropertyEditorsModifier::OnClearChanged() {
    if (Clear()) PropertyEditorCollection::Default().Clear();
}

std::optional<std::vector<Ref<PropertyModelBase>>> CategoryEditor::FindProperties(
    const std::vector<Ref<DataModelBase>>& models) const {
    std::vector<Ref<PropertyModelBase>> found;
    for (const auto& wanted : *properties) {
        size_t before = found.size();
        for (const auto& model : models) {
            auto property = base::As<PropertyModelBase>(model);
            if (property && wanted->Match().GetMatchScore(*property) != PropertyMatch::NoMatchScore)
                found.push_back(property);
        }
        if (found.size() == before) return std::nullopt;
    }
    return found;
}

// --- Markup

namespace {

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

}  // namespace

void DescribePropertyEditors() {
    base::Describe<PropertyChoice>(u"grids")
        .Property(u"ObjectType", &PropertyChoice::ObjectType, &PropertyChoice::SetObjectType)
        .Property(u"PropertyName", &PropertyChoice::PropertyName, &PropertyChoice::SetPropertyName)
        .Property(u"PropertyType", &PropertyChoice::PropertyType, &PropertyChoice::SetPropertyType);
    base::Describe<CategoryEditorProperty>(u"grids").Maker();
    base::Describe<CategoryEditor>(u"grids")
        .Maker()
        .Property(u"Category", &CategoryEditor::Category, &CategoryEditor::SetCategory)
        .Property(u"DisplayName", &CategoryEditor::DisplayName, &CategoryEditor::SetDisplayName)
        .Property(u"Description", &CategoryEditor::Description, &CategoryEditor::SetDescription)
        .Property(u"EditorTemplate", &CategoryEditor::EditorTemplate, &CategoryEditor::SetEditorTemplate)
        .Property(u"EditorTemplateKey", &CategoryEditor::EditorTemplateKey, &CategoryEditor::SetEditorTemplateKey);
    base::Describe<PropertyEditor>(u"grids")
        .Maker()
        .Property(u"NameTemplate", &PropertyEditor::NameTemplate, &PropertyEditor::SetNameTemplate)
        .Property(u"NameTemplateKey", &PropertyEditor::NameTemplateKey, &PropertyEditor::SetNameTemplateKey)
        .Property(u"NameTemplateSelector", &PropertyEditor::NameTemplateSelector, &PropertyEditor::SetNameTemplateSelector)
        .Property(u"ValueTemplate", &PropertyEditor::ValueTemplate, &PropertyEditor::SetValueTemplate)
        .Property(u"ValueTemplateKey", &PropertyEditor::ValueTemplateKey, &PropertyEditor::SetValueTemplateKey)
        .Property(u"ValueTemplateKind", &PropertyEditor::ValueTemplateKind, &PropertyEditor::SetValueTemplateKind)
        .Property(u"ValueTemplateSelector", &PropertyEditor::ValueTemplateSelector,
                  &PropertyEditor::SetValueTemplateSelector);
    base::Describe<ExtendedStringPropertyEditor>(u"grids").Maker().Property(
        u"ButtonCommand", &ExtendedStringPropertyEditor::ButtonCommand, &ExtendedStringPropertyEditor::SetButtonCommand);
    base::DescribeAll<PropertyGridPropertyEditorsModifier>(u"grids");
    DescribeList<PropertyEditor>(u"PropertyEditors", &PropertyGridPropertyEditorsModifier::PropertyEditors);
    DescribeList<PropertyEditor>(u"PropertyEditors", &PropertyGrid::PropertyEditors);
    DescribeList<PropertyModelBase>(u"Properties", &PropertyGrid::Properties);
    DescribeList<CategoryEditor>(u"CategoryEditors", &PropertyGrid::CategoryEditors);
    DescribeList<CategoryEditorProperty>(u"Properties", &CategoryEditor::Properties);
    platform::Markup::SetContentProperty<CategoryEditor>(u"Properties");
    platform::Markup::SetContentProperty<PropertyGridPropertyEditorsModifier>(u"PropertyEditors");
}

}  // namespace veltramond::grids
