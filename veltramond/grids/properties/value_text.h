#pragma once

#include "veltramond/grids/names.h"
#include "veltramond/platform/properties/value_conversion.h"

#include <optional>
#include <string>
#include <string_view>

namespace veltramond::grids {

/// How values are written for people of the current culture, and what they type is read back.
struct ValueText {
    std::u16string (*write)(const Value& value);
    /// None for what is no value of the type.
    std::optional<Value> (*read)(std::u16string_view text);

    /// Null for a type whose values have no text of their own.
    static const ValueText* Find(const Type& type);
    /// With what the text says nothing about, as it was before: the seconds of a time.
    static Value WithHidden(const Value& read, std::u16string_view text, const Value& former);
};

}  // namespace veltramond::grids
