/*
 * Registers the libraries that the edit boxes need, then appends one property editor for each
 * listed value type to the given collection. An editor matches by property type alone and holds
 * the key of a value template, not the template itself, so the key has to be found among the
 * resources around the grid when a row is shown. Objects and names play no part in the match.
 */
#include "gridboxes/property_editors.h"

#include "base/date_time.h"
#include "base/guid.h"
#include "editboxes/register_types.h"
#include "grids/register_types.h"
#include "platform/drawing/brush.h"
#include "platform/drawing/thickness.h"
#include "platform/markup/theme.h"
#include "platform/properties/value_conversion.h"

namespace veltramond::gridboxes {

static void RegisterTypes() {
    // The initialiser of a local static runs once, even with several threads. A second call of
    // AddEditBoxes therefore skips the registration, yet still appends another fifteen editors.
    [[maybe_unused]] static const bool isRegistered = [] {
        editboxes::RegisterTypes();
        grids::RegisterTypes();
        platform::Theme::AddLibrary("gridboxes");
        return true;
    }();
}

void AddEditBoxes(grids::PropertyEditorCollection& editors) {
    RegisterTypes();
    struct Template {
        const base::Type* type;
        // A view is enough, as the literals below live as long as the program; the editor gets its
        // own copy.
        std::u16string_view key;
    };
    using base::TypeOf;
    for (const auto& [type, key] : {
             Template{&TypeOf<double>(), u"DoubleValueTemplate"},
             Template{&TypeOf<float>(), u"SingleValueTemplate"},
             Template{&TypeOf<int16_t>(), u"Int16ValueTemplate"},
             Template{&TypeOf<int32_t>(), u"Int32ValueTemplate"},
             Template{&TypeOf<int64_t>(), u"Int64ValueTemplate"},
             Template{&TypeOf<platform::Point>(), u"PointValueTemplate"},
             Template{&TypeOf<platform::Size>(), u"SizeValueTemplate"},
             Template{&TypeOf<platform::Rect>(), u"RectValueTemplate"},
             Template{&TypeOf<platform::Thickness>(), u"ThicknessValueTemplate"},
             Template{&TypeOf<platform::CornerRadius>(), u"CornerRadiusValueTemplate"},
             Template{&TypeOf<platform::Color>(), u"ColorValueTemplate"},
             Template{&platform::Brush::StaticType(), u"BrushValueTemplate"},
             Template{&TypeOf<base::DateTime>(), u"DateTimeValueTemplate"},
             Template{&TypeOf<base::TimeSpan>(), u"TimeSpanValueTemplate"},
             Template{&TypeOf<base::Guid>(), u"GuidValueTemplate"},
         }) {
        auto editor = base::Make<grids::PropertyEditor>(grids::PropertyMatch{.propertyType = type});
        editor->SetValueTemplateKey(std::u16string(key));
        editors.Add(editor);
    }
}

}  // namespace veltramond::gridboxes
