#pragma once

#include "base/date_time.h"

#include <optional>
#include <string_view>

namespace veltramond::base {
class Culture;
}

namespace veltramond::grids {

/// Reads a date, a time of day or both, as people of the culture write them, or as yyyy-MM-dd. What is missing is today's;
/// without a time, it is midnight. None for anything else.
std::optional<base::DateTime> ParseDate(std::u16string_view text, const base::Culture& culture);

}  // namespace veltramond::grids
