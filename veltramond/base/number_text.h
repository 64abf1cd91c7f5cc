#pragma once

#include "veltramond/base/unicode.h"

#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>

namespace veltramond::base {

class Culture;

/// A number in plain decimal, whatever the culture.
std::u16string ToText(int64_t number);

/// Writes a number as the format says; an unknown one is a FormatException.
///
/// A letter with an optional count of digits: C currency, D digits of a whole number, E exponent, F fixed decimals,
/// G the shortest (also for an empty format), N with group separators, P percent, R the shortest that reads back as the
/// same number, X hexadecimal.
///
/// Or a picture: "0" a digit, "#" a digit unless it is a leading or trailing zero, "." the decimal separator, "," group
/// separators, "%" and "‰" multiply; text in quotes and after "\" stands as it is. Up to three of them, separated by ";",
/// are for positive numbers, negative ones and zero.
///
/// Halves round away from zero, from the 15 digits that a double has for sure.
std::u16string FormatNumber(double number, std::u16string_view format, const Culture& culture);
std::u16string FormatNumber(float number, std::u16string_view format, const Culture& culture);
std::u16string FormatInteger(bool isNegative, uint64_t bits, int byteCount, std::u16string_view format,
                             const Culture& culture);
template <std::integral Integer>
std::u16string FormatNumber(Integer number, std::u16string_view format, const Culture& culture) {
    return FormatInteger(number < 0, static_cast<uint64_t>(number), sizeof number, format, culture);
}

/// What may stand in a text beside digits.
enum class NumberStyles {
    None = 0,
    WhiteSpace = 1,  // around the number
    LeadingSign = 2,
    TrailingSign = 4,
    Parentheses = 8,  // around a negative number
    DecimalPoint = 16,
    Groups = 32,  // separators anywhere among the whole digits, as they stand while somebody types
    Exponent = 64,
    Currency = 128,
    Hexadecimal = 256,  // digits of the number's own bits, without any sign

    Integer = WhiteSpace | LeadingSign,
    Float = Integer | DecimalPoint | Exponent,
    Any = Float | TrailingSign | Parentheses | Groups | Currency,
};
constexpr NumberStyles operator|(NumberStyles left, NumberStyles right) {
    return static_cast<NumberStyles>(static_cast<int>(left) | static_cast<int>(right));
}
constexpr bool Has(NumberStyles set, NumberStyles any) {
    return (static_cast<int>(set) & static_cast<int>(any)) != 0;
}

/// None when the text is anything but a number in these styles, or one that the type cannot hold. The culture's symbols for
/// NaN and infinity read as such.
std::optional<double> ParseDouble(std::u16string_view text, NumberStyles styles, const Culture& culture);
/// "1.0" reads as 1, where a decimal point is allowed. The limits are those of the type; the lower one is ignored for
/// hexadecimal digits.
std::optional<int64_t> ParseInteger(std::u16string_view text, NumberStyles styles, const Culture& culture, int64_t minimum,
                                    int64_t maximum);
template <std::signed_integral Integer>
std::optional<Integer> ParseInteger(std::u16string_view text, NumberStyles styles, const Culture& culture) {
    using Limits = std::numeric_limits<Integer>;
    auto number = ParseInteger(text, styles, culture, Limits::min(), Limits::max());
    return number ? std::optional(static_cast<Integer>(*number)) : std::nullopt;
}

}  // namespace veltramond::base
