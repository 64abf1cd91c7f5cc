#pragma once

#include "veltramond/charts/names.h"

#include <initializer_list>
#include <string>
#include <string_view>

namespace veltramond::charts {

/// As the user writes numbers, but never with a blank in front of the percent sign: labels are short.
std::u16string FormatPercentage(std::u16string_view format, std::initializer_list<Value> arguments);

}  // namespace veltramond::charts
