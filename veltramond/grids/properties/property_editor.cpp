/*
 * Holds the property editors that all grids share, lets markup change that list, and describes the
 * editor classes so that markup can write them. The list is made on the first call of
 * PropertyEditorCollection::Default and stays one shared object from then on. A
 * PropertyGridPropertyEditorsModifier works on it directly: setting Clear empties it, and an
 * editor added to the modifier is passed on to it. The order matters, since setting Clear after
 * adding editors takes those out as well.
 */
#include "veltramond/grids/properties/property_editor.h"

#include "veltramond/base/description.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/font.h"

namespace veltramond::grids {

DEFINE_PROPERTY(PropertyGridPropertyEditorsModifier, Clear, false, platform::Affects::Nothing,
                &PropertyGridPropertyEditorsModifier::OnClearChanged)

const Type& PropertyMatch::AnyEnumeration() {
    // Serves as a marker. PropertyMatch holds its types as pointers, so one static object gives
    // callers the same address to compare with.
    static const Type type(u"Enumeration");
    return type;
}

PropertyEditorCollection& PropertyEditorCollection::Default() {
    // Runs once, on the first call. Callers get the collection itself, so whatever they change
    // counts for all grids.
    static const auto editors = [] {
        using Kind = DefaultValueTemplateKind;
        auto all = Make<PropertyEditorCollection>();
        auto add = [&](const Type& type, Kind kind) {
            // These match by the type of the value alone and name a kind instead of a template, so
            // a grid can answer with its own template of that kind.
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

void PropertyGridPropertyEditorsModifier::OnConstructed() {
    DependencyObject::OnConstructed();
    propertyEditors = Make<PropertyEditorCollection>();
    added = propertyEditors->CollectionChanged().Subscribe([](auto&, const base::CollectionChangedEventArgs& change) {
        // Removing or replacing an editor here is not carried over; one that was passed on stays
        // in the shared list.
        if (change.action != base::CollectionChange::Add) return;
        auto& all = PropertyEditorCollection::Default();
        for (const auto& item : change.newItems) {
            auto editor = item.As<Ref<PropertyEditor>>();
            // An editor that is there already keeps its place and does not come in twice.
            if (!all.Contains(editor)) all.Add(editor);
        }
    });
}

void PropertyGridPropertyEditorsModifier::OnClearChanged() {
    // Going back to false does nothing and brings no editor back.
    if (Clear()) PropertyEditorCollection::Default().Clear();
}

// --- Markup

void DescribePropertyEditors() {
    // Has no Maker, unlike the classes derived from it, to which it lends these three properties.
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
}

}  // namespace veltramond::grids
