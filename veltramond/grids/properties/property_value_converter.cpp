/*
 * Passes values through to a template, except where the target type could not take them, such as a
 * text meant for a Brush.
 */
#include "veltramond/grids/properties/property_value_converter.h"

#include "veltramond/grids/properties/property_editor.h"
#include "veltramond/platform/drawing/brush.h"

namespace veltramond::grids {

Value PropertyValueConverter::ToTarget(const Value& value, const Context& context) const {
    // The null test comes before Type() is followed, since a null has no type to ask.
    bool isRefused =
        (context.targetType == platform::Brush::StaticType() && !base::As<platform::Brush>(value.Object())) ||
        (context.targetType == PropertyMatch::AnyEnumeration() && !value.IsNull() && !value.Type()->IsEnumeration());
    return isRefused ? Value() : value;
}

}  // namespace veltramond::grids
