#pragma once

#include "veltramond/base/date_time.h"

namespace veltramond::base {

class Culture;

/// How people of a culture lay out their weeks.
struct CalendarWeeks {
    DayOfWeek firstDay;
    /// How many days of the first week of a year lie in that year at least.
    int daysInFirstWeek;
};
/// The invariant culture begins weeks on Sunday, and the first one on the first of January.
CalendarWeeks WeeksOf(const Culture& culture);

/// What the clock on the user's wall says.
DateTime LocalNow();

}  // namespace veltramond::base
