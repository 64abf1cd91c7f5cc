/*
 * Puts the built-in editors into a property grid and describes the editor classes for markup.
 * Setting IsEnabled to true calls AddTo, which makes sure the types are registered and then adds
 * new editors to the collection of the grid or modifier. Registration turns the settings of the
 * editors into properties, installs the handlers that end masked editing, and runs once however
 * often it is asked for.
 */
#include "veltramond/gridboxes/property_editors.h"

#include "veltramond/base/description.h"
#include "veltramond/editboxes/register_types.h"
#include "veltramond/grids/properties/property_grid.h"
#include "veltramond/grids/register_types.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/platform/register_types.h"

namespace veltramond::gridboxes {

using base::Make;

DEFINE_ATTACHED_PROPERTY(BuiltinPropertyEditors, IsEnabled, false, platform::Affects::Nothing,
                         [](platform::DependencyObject& object, const platform::PropertyChange& change) {
                             auto* grid = base::As<grids::PropertyGrid>(&object);
                             auto* modifier = base::As<grids::PropertyGridPropertyEditorsModifier>(&object);
                             // The target is checked before the value, so a change to false on any
                             // other object throws as well.
                             if (!grid && !modifier) {
                                 throw base::InvalidCastException(u"Only property grids have property editors.");
                             }
                             if (change.newValue != Value(true)) return;
                             BuiltinPropertyEditors::AddTo(grid ? grid->PropertyEditors() : modifier->PropertyEditors());
                         })

template <class... Editors>
static void Add(grids::PropertyEditorCollection& editors) {
    (editors.Add(Make<Editors>()), ...);
}

void BuiltinPropertyEditors::AddTo(grids::PropertyEditorCollection& editors) {
    // A program may call AddTo itself, without markup, so the types are registered here too. After
    // the first time this is only a check.
    RegisterTypes();
    // The fold adds from left to right, and an editor added later comes first, so the order of
    // this list matters. The editors for dates alone, times alone and masked strings are left out,
    // as they would compete for every date or string property. A program adds them where it wants
    // them.
    Add<NullableColorPropertyEditor, NullableCornerRadiusPropertyEditor, NullableDateTimePropertyEditor,
        NullableDoublePropertyEditor, NullableGuidPropertyEditor, NullableInt16PropertyEditor, NullableInt32PropertyEditor,
        NullableInt64PropertyEditor, NullablePointPropertyEditor, NullableRectPropertyEditor, NullableSinglePropertyEditor,
        NullableSizePropertyEditor, NullableThicknessPropertyEditor, NullableTimeSpanPropertyEditor, BrushPropertyEditor,
        ColorPropertyEditor, CornerRadiusPropertyEditor, GuidPropertyEditor, Int16PropertyEditor, Int64PropertyEditor,
        PointPropertyEditor, RectPropertyEditor, SinglePropertyEditor, SizePropertyEditor, ThicknessPropertyEditor,
        TimeSpanPropertyEditor, DateTimePropertyEditor, EnumPropertyEditor, Int32PropertyEditor, DoublePropertyEditor>(
        editors);
}

// --- Markup

/// Its settings are properties of the class.
template <class Editor>
static void DescribeEditor() {
    base::Describe<Editor>(u"gridboxes").Maker();
    auto editor = Make<Editor>();
    // A sample editor supplies the names and types. The accessors keep only the index, since the
    // sample is gone when this function returns, so each instance of a class must list its
    // settings in the same order.
    for (size_t i = 0; i < editor->Settings().size(); ++i) {
        const auto& setting = editor->Settings()[i];
        auto get = [i](const base::Object& object) {
            return dynamic_cast<const PropertyEditorBase&>(object).Settings()[i].value;
        };
        // The cast throws std::bad_cast for an object that is no editor. Writing goes through
        // ChangeSetting, not straight into the list.
        auto set = [i](base::Object& object, const Value& value) {
            dynamic_cast<PropertyEditorBase&>(object).ChangeSetting(i, value);
        };
        base::RegisterProperty(Editor::StaticType(), {setting.name, setting.type, get, set});
    }
}

template <class... Editors>
static void DescribeEditors() {
    (DescribeEditor<Editors>(), ...);
}

/// A mask takes its text when the editing ends, like any text.
static void RegisterMaskedTextActions() {
    using grids::PropertyGrid;
    using grids::PropertyGridItemActionRequest;
    auto textOf = [](const PropertyGridItemActionRequest& request) {
        return request.element.GetBindingExpression(editboxes::MaskedTextBox::MatchedTextProperty());
    };
    const Type& type = editboxes::MaskedTextBox::StaticType();
    // UpdateSource writes the text of the box to the bound property. A box without a binding
    // yields false. The handler holds its own copy of textOf because it outlives this function.
    PropertyGrid::CommitPropertyValueEditHandlers()[type] = [textOf](const PropertyGridItemActionRequest& request) {
        auto text = textOf(request);
        if (text) text->UpdateSource();
        return text != nullptr;
    };
    // UpdateTarget reads the property again, which drops what was typed: with 12-3 stored and 98-7
    // typed, the box goes back to 12-3.
    PropertyGrid::CancelPropertyValueEditHandlers()[type] = [textOf](const PropertyGridItemActionRequest& request) {
        auto text = textOf(request);
        if (text) text->UpdateTarget();
        return text != nullptr;
    };
}

static bool RegisterAll() {
    editboxes::RegisterTypes();
    grids::RegisterTypes();
    base::DescribeAll<PropertyEditorBase, PartEditBoxPropertyEditorBase, BuiltinPropertyEditors>(u"gridboxes");
    DescribeEditors<BrushPropertyEditor, ColorPropertyEditor, CornerRadiusPropertyEditor, DateTimePropertyEditor,
                    DoublePropertyEditor, EnumPropertyEditor, GuidPropertyEditor, Int16PropertyEditor, Int32PropertyEditor,
                    Int64PropertyEditor, MaskedStringPropertyEditor, PointPropertyEditor, RectPropertyEditor,
                    SinglePropertyEditor, SizePropertyEditor, ThicknessPropertyEditor, TimeSpanPropertyEditor>();
    // These declare no settings of their own, so no sample is needed. A nullable twin inherits
    // them from its plain class, the day and time editors from DateTimePropertyEditor.
    base::DescribeAll<DatePropertyEditor, NullableColorPropertyEditor, NullableCornerRadiusPropertyEditor,
                      NullableDatePropertyEditor, NullableDateTimePropertyEditor, NullableDoublePropertyEditor,
                      NullableGuidPropertyEditor, NullableInt16PropertyEditor, NullableInt32PropertyEditor,
                      NullableInt64PropertyEditor, NullablePointPropertyEditor, NullableRectPropertyEditor,
                      NullableSinglePropertyEditor, NullableSizePropertyEditor, NullableThicknessPropertyEditor,
                      NullableTimePropertyEditor, NullableTimeSpanPropertyEditor, TimePropertyEditor>(u"gridboxes");
    RegisterMaskedTextActions();
    platform::Theme::AddLibrary("gridboxes");
    return true;
}

// A static local is initialised once, even if several threads arrive together, so callers need not
// agree on who comes first. RegisterAll returns true just to give it a value.
void RegisterTypes() {
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

// Constructed during static initialisation, this hands RegisterTypes to the platform without a
// call from the program.
static const platform::LinkedLibrary linked(RegisterTypes);

}  // namespace veltramond::gridboxes
