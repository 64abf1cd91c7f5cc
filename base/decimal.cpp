/*
 * Converts between whole numbers and UTF-16 decimal text without regard to the locale.
 */
#include "base/decimal.h"

#include "base/unicode.h"

#include <algorithm>
#include <charconv>

namespace veltramond::base {

std::u16string ToDecimal(int64_t number) {
    // Just enough for the longest result: a minus and the 19 digits of INT64_MIN.
    char digits[20];
    return {digits, std::to_chars(digits, std::end(digits), number).ptr};
}

std::optional<int32_t> ParseInt32(std::u16string_view text) {
    text = Trim(text);
    bool isNegative = text.starts_with(u'-');
    if (isNegative || text.starts_with(u'+')) text.remove_prefix(1);
    if (text.empty()) return std::nullopt;
    int64_t number = 0;
    for (char16_t digit : text) {
        if (digit < u'0' || digit > u'9') return std::nullopt;
        number = number * 10 + (digit - u'0');
        // Checked after each digit, so number cannot overflow; isNegative lets 2147483648 pass
        // behind a minus.
        if (number > int64_t(INT32_MAX) + isNegative) return std::nullopt;
    }
    return int32_t(isNegative ? -number : number);
}

}  // namespace veltramond::base
