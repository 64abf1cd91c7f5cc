#pragma once

#include "veltramond/editboxes/names.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/platform/properties/property_path.h"

#include <string>

namespace veltramond::editboxes {

class BindingHelper {
public:
    static Ref<platform::Binding> CreateBinding(Ref<Object> source, platform::PropertyPath path, platform::BindingMode mode,
                                                Ref<platform::IValueConverter> converter = nullptr,
                                                Value converterParameter = nullptr);
    /// How a value is shown where there is no template for it; empty for null.
    static std::u16string TextOf(const Value& value);
};

}  // namespace veltramond::editboxes
