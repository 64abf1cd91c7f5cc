#pragma once

#include "veltramond/plotting/names.h"

#include <limits>
#include <string_view>
#include <vector>

namespace veltramond::plotting {

/// A value that is not there, is infinite, or is nothing that an axis could show.
inline constexpr double Missing = std::numeric_limits<double>::quiet_NaN();

/// The values that a chart can place on an axis: numbers, decimals and dates. They come boxed, of whatever type an item or
/// markup has, and are reckoned with as doubles. Text is read in the invariant culture.
class DataTypeHelper {
public:
    /// The type of the axis for values of a type: Double for all numbers, Decimal, DateTime; null when there is none.
    static const Type* AxisTypeOf(const Type& type);

    /// A value as a double on the axis of a type. Dates count the time from the year 2000, which keeps every millisecond.
    static double ToNumber(const Type& axisType, const Value& value);
    /// The same, or the axis' zero where there is none: for dates their first moment.
    static double ConvertBaselineTo(const Type& axisType, const Value& baseline);
    /// Back again; null for Missing. A decimal has 15 digits.
    static Value FromNumber(const Type& axisType, double number);

    /// Reads "1;2;3.5". Parts that are no numbers are left out.
    static std::vector<double> ParseNumbers(std::u16string_view text);
};

}  // namespace veltramond::plotting
