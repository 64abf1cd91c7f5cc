#pragma once

#include "base/unicode.h"

#include <cstdint>
#include <string>

namespace veltramond::base {

/// A number in plain decimal, whatever the culture.
inline std::u16string ToText(int64_t number) {
    return FromUtf8(std::to_string(number));
}

}  // namespace veltramond::base
