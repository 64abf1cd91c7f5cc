#pragma once

#include "veltramond/base/text_comparison.h"
#include "veltramond/base/value.h"

#include <compare>

namespace veltramond::base {

/// Numbers of any types by their amount, texts as the comparison says, dates, time spans, truth values, characters, and
/// members of one enumeration. Null comes before everything, NaN before all numbers; equal values are equivalent. All others
/// are unordered.
std::partial_ordering CompareValues(const Value& left, const Value& right,
                                    StringComparison comparison = StringComparison::CurrentCulture);

}  // namespace veltramond::base
