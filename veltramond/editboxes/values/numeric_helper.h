#pragma once

#include "veltramond/editboxes/parts/incremental_change.h"
#include "veltramond/platform/properties/value_conversion.h"

#include <array>
#include <limits>
#include <optional>
#include <string>
#include <string_view>

namespace veltramond::editboxes {

/// How texts and formats of numbers are taken apart.
class NumberHelper {
public:
    /// What stands between two numbers of one value: ", ", or "; " where people write decimals with a comma.
    static std::u16string PartSeparator();
    /// Without blanks around it; the default for an empty one.
    static std::u16string GetResolvedFormat(std::u16string_view format, std::u16string_view defaultFormat);
    /// One letter with digits, and not a picture of the number.
    static bool IsStandardFormat(std::u16string_view format);

    struct Candidates {
        std::u16string positive;
        /// Empty when the format has no form of its own for negative numbers.
        std::u16string negative;
    };
    /// The text without what a picture puts around the digits.
    static Candidates CoerceTextForParsingCustomFormat(std::u16string_view text, std::u16string_view format);

    /// How many places behind the point a step has; 15 when it has no end.
    static int GetDecimalCount(double value);
    /// Halves go away from zero. None and negative places leave the number alone.
    static double Round(double value, std::optional<int> decimalPlace);
};

/// What a box lets into its value, beside the bounds.
struct NumberRules {
    std::optional<int> roundingDecimalPlace;
    bool isNaNAllowed = false;
    bool isNegativeInfinityAllowed = false;
    bool isPositiveInfinityAllowed = false;
};

/// One type of numbers in boxes: as people read and type them, within bounds, and step by step.
template <class Number>
class NumericHelper {
public:
    static constexpr bool IsFloating = std::numeric_limits<Number>::is_iec559;
    static constexpr std::u16string_view DefaultFormat = IsFloating ? u"G" : u"D";
    static constexpr Number DefaultMinimum = std::numeric_limits<Number>::lowest();
    static constexpr Number DefaultMaximum = std::numeric_limits<Number>::max();

    /// None for text that is no number; it is not empty.
    static std::optional<Number> TryConvertFromString(std::u16string_view text, std::u16string_view format);
    static std::u16string ConvertToString(Number value, std::u16string_view format);
    /// The nearest number that is allowed. The minimum wins over a lower maximum.
    static Number Range(Number value, Number minimum, Number maximum, const NumberRules& rules = {});
    /// A step that would pass a bound stops there; only the next one goes on at the other end.
    static Number Increment(Number value, Number delta, Number minimum, Number maximum, SpinWrapping wrapping,
                            std::optional<int> roundingDecimalPlace = std::nullopt);
};

using DoubleHelper = NumericHelper<double>;
using SingleHelper = NumericHelper<float>;
using Int16Helper = NumericHelper<int16_t>;
using Int32Helper = NumericHelper<int32_t>;
using Int64Helper = NumericHelper<int64_t>;

extern template class NumericHelper<double>;
extern template class NumericHelper<float>;
extern template class NumericHelper<int16_t>;
extern template class NumericHelper<int32_t>;
extern template class NumericHelper<int64_t>;

}  // namespace veltramond::editboxes
