#include "veltramond/grids/tree/binding_expression_helper.h"

#include "veltramond/platform/properties/dependency_property.h"

namespace veltramond::grids {
namespace {

Value StartOf(const platform::Binding& binding, const Value& dataContext) {
    return binding.HasSource() ? Value(binding.Source()) : dataContext;
}

/// Null when the way ends early.
Value ReadStep(const Value& from, const platform::PropertyPath::Step& step) {
    if (!from.Object()) return nullptr;
    platform::PropertyReference reference(from.Object(), step);
    Value value = reference ? reference.Read() : Value();
    return value == platform::DependencyProperty::UnsetValue() ? Value() : value;
}

}  // namespace

Value BindingExpressionHelper::GetBindingValue(const Ref<const platform::Binding>& binding, const Value& dataContext) {
    if (!binding) return nullptr;
    Value value = StartOf(*binding, dataContext);
    for (const auto& step : binding->Path().Steps()) value = ReadStep(value, step);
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
    if (!binding || binding->Mode() != platform::BindingMode::TwoWay || binding->Path().Steps().empty()) return;
    const auto& steps = binding->Path().Steps();
    Value target = StartOf(*binding, dataContext);
    for (size_t i = 0; i + 1 < steps.size(); ++i) target = ReadStep(target, steps[i]);
    if (!target.Object()) return;
    platform::PropertyReference reference(target.Object(), steps.back());
    if (!reference || !reference.CanWrite()) return;
    const auto& converter = binding->Converter();
    reference.Write(converter ? converter->ConvertBack(value, reference.ValueType(), binding->ConverterParameter(),
                                                       binding->ConverterLanguage())
                              : value);
}

}  // namespace veltramond::grids
