/*
 * Evaluates bindings by hand against a data context, without an element that holds them. Reading
 * follows the path and then applies the converter. Writing walks to the object before the last
 * step and sets the property there, through the converter's way back.
 */
#include "veltramond/grids/tree/binding_expression_helper.h"

#include "veltramond/platform/properties/dependency_property.h"

namespace veltramond::grids {

// A source set on the binding wins; the data context counts only without one.
static Value StartOf(const platform::Binding& binding, const Value& dataContext) {
    return binding.HasSource() ? Value(binding.Source()) : dataContext;
}

Value BindingExpressionHelper::GetBindingValue(const Ref<const platform::Binding>& binding, const Value& dataContext) {
    if (!binding) return nullptr;
    Value value = binding->Path().Read(StartOf(*binding, dataContext));
    if (!binding->Converter()) return value;
    return binding->Converter()->Convert(value, Object::StaticType(), binding->ConverterParameter(),
                                         binding->ConverterLanguage());
}

bool BindingExpressionHelper::GetBooleanBindingValue(const Ref<const platform::Binding>& binding, const Value& dataContext) {
    Value value = GetBindingValue(binding, dataContext);
    return !value.IsNull() && value.As<bool>();
}

void BindingExpressionHelper::SetBindingValue(const Ref<const platform::Binding>& binding, const Value& dataContext,
                                              const Value& value) {
    // The check for an empty path also protects the subtraction below, which would wrap around for
    // zero steps.
    if (!binding || binding->Mode() != platform::BindingMode::TwoWay || binding->Path().Steps().empty()) return;
    const auto& steps = binding->Path().Steps();
    // Stops one step early: for a path A.B.C it reads A and B, and C is then written on what B
    // holds.
    Value target = binding->Path().Read(StartOf(*binding, dataContext), steps.size() - 1);
    platform::PropertyReference reference(target.Object(), steps.back());
    if (!reference || !reference.CanWrite()) return;
    const auto& converter = binding->Converter();
    reference.Write(converter ? converter->ConvertBack(value, reference.ValueType(), binding->ConverterParameter(),
                                                       binding->ConverterLanguage())
                              : value);
}

}  // namespace veltramond::grids
