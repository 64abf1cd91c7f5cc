#pragma once

#include "veltramond/base/value.h"

#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace veltramond::base {

class Culture;

/// A value as people read it: numbers and dates by the format, time spans as they are always written, texts as they are,
/// members of enumerations by name, nothing for null, objects by the name of their class.
std::u16string FormatValue(const Value& value, std::u16string_view format, const Culture& culture);

/// The number that a value is, or whose text it is: a float 0.1 gives 0.1, and not the nearest double of the float.
std::optional<double> ReadDouble(const Value& value, const Culture& culture);

/// Replaces "{0}", "{1:0.##}", "{2:d}" by the arguments, "{{" and "}}" by single braces. "{0,8}" fills up to a width with
/// blanks on the left, "{0,-8}" on the right. A placeholder that is not closed, or has no argument, is a FormatException.
std::u16string FormatComposite(std::u16string_view format, std::span<const Value> arguments, const Culture& culture);
std::u16string FormatComposite(std::u16string_view format, std::initializer_list<Value> arguments, const Culture& culture);

}  // namespace veltramond::base
