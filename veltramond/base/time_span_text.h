#pragma once

#include "veltramond/base/date_time.h"

#include <optional>
#include <string>
#include <string_view>

namespace veltramond::base {

class Culture;

/// "-1.02:03:04.5": days, hours, minutes, seconds. Days and a fraction stand there only if there are some. The culture says
/// how the fraction begins; the invariant one writes what ParseTimeSpan reads, markup and stored files.
std::u16string FormatTimeSpan(TimeSpan time, const Culture& culture);

/// Reads "1.02:03:04.5", "2:03:04" and "2:03", each with or without a sign. None for anything else, and for what is too
/// long.
std::optional<TimeSpan> ParseTimeSpan(std::u16string_view text);

}  // namespace veltramond::base
