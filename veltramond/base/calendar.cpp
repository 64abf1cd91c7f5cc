/*
 * Asks ICU for a culture's week layout, and turns the current clock's time into a local date.
 */
#include "veltramond/base/calendar.h"

#include "veltramond/base/clock.h"
#include "veltramond/base/culture.h"

#include <ctime>
#include <string>
#include <unicode/ucal.h>

namespace veltramond::base {

CalendarWeeks WeeksOf(const Culture& culture) {
    CalendarWeeks weeks{DayOfWeek::Sunday, 1};
    if (culture.Name().empty()) return weeks;
    std::string tag(culture.Name().begin(), culture.Name().end());
    UErrorCode error = U_ZERO_ERROR;
    UCalendar* calendar = ucal_open(nullptr, 0, tag.c_str(), UCAL_GREGORIAN, &error);
    if (U_SUCCESS(error)) {
        // ICU numbers Sunday 1 and Monday 2; the subtraction makes them 0 and 1, as the cast to
        // DayOfWeek needs.
        weeks.firstDay = static_cast<DayOfWeek>(ucal_getAttribute(calendar, UCAL_FIRST_DAY_OF_WEEK) - UCAL_SUNDAY);
        weeks.daysInFirstWeek = ucal_getAttribute(calendar, UCAL_MINIMAL_DAYS_IN_FIRST_WEEK);
    }
    if (calendar) ucal_close(calendar);
    return weeks;
}

DateTime LocalNow() {
    auto now = Clock::Current().UtcNow();
    // A time_t holds whole seconds only, so the part below a second is added again further down.
    // Rounding down, not towards zero, keeps that part from being negative before 1970.
    auto seconds = std::chrono::floor<std::chrono::seconds>(now);
    std::time_t time = std::chrono::system_clock::to_time_t(seconds);
    std::tm local{};
    localtime_r(&time, &local);
    TimeSpan timeOfDay = std::chrono::hours(local.tm_hour) + std::chrono::minutes(local.tm_min) +
                         std::chrono::seconds(local.tm_sec) + std::chrono::duration_cast<TimeSpan>(now - seconds);
    return DateTime(local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, timeOfDay, DateTimeKind::Local);
}

}  // namespace veltramond::base
