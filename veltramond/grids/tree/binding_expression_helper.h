#pragma once

#include "veltramond/grids/names.h"
#include "veltramond/platform/properties/binding.h"

namespace veltramond::grids {

/// Reads and writes items through bindings that belong to no element.
class BindingExpressionHelper {
public:
    /// Null when there is no binding, or nothing where it leads.
    static Value GetBindingValue(const Ref<const platform::Binding>& binding, const Value& dataContext);
    /// Null when the value has another type.
    template <class T>
    static T GetBindingValue(const Ref<const platform::Binding>& binding, const Value& dataContext) {
        Value value = GetBindingValue(binding, dataContext);
        return value.Is<T>() ? value.As<T>() : T();
    }
    /// False for null. Anything but a truth value is an InvalidCastException.
    static bool GetBooleanBindingValue(const Ref<const platform::Binding>& binding, const Value& dataContext);
    /// Only two-way bindings write.
    static void SetBindingValue(const Ref<const platform::Binding>& binding, const Value& dataContext, const Value& value);
};

}  // namespace veltramond::grids
