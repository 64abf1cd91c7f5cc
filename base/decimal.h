#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace veltramond::base {

/// Whole numbers in plain decimal digits, the same in every culture.
std::u16string ToDecimal(int64_t number);
/// Reads a sign and digits, with white space around them. None when the text is anything else, or the number does not fit.
std::optional<int32_t> ParseInt32(std::u16string_view text);

}  // namespace veltramond::base
