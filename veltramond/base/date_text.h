#pragma once

#include "veltramond/base/date_time.h"

#include <string>
#include <string_view>

namespace veltramond::base {

class Culture;

/// Writes a date as the format says; an unknown one is a FormatException.
///
/// One letter for a usual form: d and D short and long date, t and T short and long time, f and F long date with either, g
/// and G (also for an empty format) short date with either, M month and day, Y year and month; the same in every culture are
/// O with all digits, R for mail and web, s sortable, u sortable with "Z".
///
/// Or the parts one by one: yyyy M MMM MMMM d ddd dddd H h m s f F t g K z, doubled for two digits; "/" and ":" are the
/// culture's separators; text in quotes and after "\" stands as it is. A single letter alone has a "%" in front.
std::u16string FormatDate(const DateTime& date, std::u16string_view format, const Culture& culture);
/// The parts that a letter for a usual form stands for.
std::u16string DatePatternOf(char16_t letter, const Culture& culture);

}  // namespace veltramond::base
