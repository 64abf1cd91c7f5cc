/*
 * Builds bindings from their settings in one call and finds a text for an arbitrary value. The
 * text comes from the first of three sources that works: the string itself, the platform's
 * conversion, or the name of the value's type.
 */
#include "veltramond/editboxes/values/binding_helper.h"

#include "veltramond/platform/properties/value_conversion.h"

namespace veltramond::editboxes {

Ref<platform::Binding> BindingHelper::CreateBinding(Ref<Object> source, platform::PropertyPath path,
                                                    platform::BindingMode mode, Ref<platform::IValueConverter> converter,
                                                    Value converterParameter) {
    return Make<platform::Binding>(platform::Binding::Settings{.path = std::move(path),
                                                               .source = std::move(source),
                                                               .mode = mode,
                                                               .converter = std::move(converter),
                                                               .converterParameter = std::move(converterParameter)});
}

std::u16string BindingHelper::TextOf(const Value& value) {
    // Null has to leave here, since the last line asks the value for its type.
    if (value.IsNull()) return {};
    if (const auto* text = value.TryGet<std::u16string>()) return *text;
    Value text = platform::ConvertTo(base::TypeOf<std::u16string>(), value);
    // The conversion may yield something other than a string; the type name then stands in for it.
    return text.Is<std::u16string>() ? text.As<std::u16string>() : std::u16string(value.Type()->Name());
}

}  // namespace veltramond::editboxes
