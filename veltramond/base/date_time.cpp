/*
 * Does the calendar work for dates that are stored as ticks since the first day of year 1. Days,
 * months and weekdays are worked out from the ticks when asked for. New dates built here pass
 * through FromTicks, which checks the range.
 */
#include "veltramond/base/date_time.h"

#include "veltramond/base/errors.h"

#include <algorithm>

namespace veltramond::base {

using std::chrono::days;
using std::chrono::sys_days;
using std::chrono::year_month_day;

namespace {

constexpr sys_days FirstDay = std::chrono::year(1) / 1 / 1;

TimeSpan SinceStart(int year, int month, int day) {
    year_month_day date = std::chrono::year(year) / month / day;
    // The year is checked as a plain int, since the chrono type holds a smaller range. The last
    // test turns away days such as 30 February.
    if (year < 1 || year > 9999 || !date.ok()) throw ArgumentOutOfRangeException(u"date", u"There is no such day.");
    return sys_days(date) - FirstDay;
}

}  // namespace

DateTime::DateTime(int year, int month, int day, TimeSpan timeOfDay, DateTimeKind kind)
    : DateTime(FromTicks((SinceStart(year, month, day) + timeOfDay).count(), kind)) {}

DateTime DateTime::FromTicks(int64_t ticks, DateTimeKind kind) {
    if (ticks < 0 || ticks > MaxValue.Ticks()) {
        throw ArgumentOutOfRangeException(u"ticks", u"Dates lie in the years 1 to 9999.");
    }
    return {TimeSpan(ticks), kind};
}

year_month_day DateTime::YearMonthDay() const {
    return FirstDay + std::chrono::floor<days>(sinceStart);
}

DayOfWeek DateTime::DayOfWeek() const {
    std::chrono::weekday day(FirstDay + std::chrono::floor<days>(sinceStart));
    // Both count from Sunday as 0.
    return static_cast<base::DayOfWeek>(day.c_encoding());
}

DateTime DateTime::Add(TimeSpan time) const {
    int64_t ticks;
    // An overflow becomes -1, which FromTicks rejects.
    if (__builtin_add_overflow(Ticks(), time.count(), &ticks)) ticks = -1;
    return FromTicks(ticks, kind);
}

DateTime DateTime::AddMonths(int months) const {
    // A wider number, since any count may be asked for.
    int64_t month = int64_t(Year()) * 12 + Month() - 1 + months;
    // 12 is January of year 1.
    if (month < 12 || month >= 10'000 * 12) {
        throw ArgumentOutOfRangeException(u"months", u"Dates lie in the years 1 to 9999.");
    }
    auto year = std::chrono::year(static_cast<int>(month / 12));
    auto lastDay = (year / std::chrono::month(month % 12 + 1) / std::chrono::last).day();
    // 31 January plus one month gives 28 or 29 February.
    int day = std::min(Day(), static_cast<int>(unsigned(lastDay)));
    return {static_cast<int>(month / 12), static_cast<int>(month % 12 + 1), day, TimeOfDay(), kind};
}

DateTime DateTime::AddYears(int years) const {
    // The limits keep the product within an int and still lead out of range.
    return AddMonths(12 * std::clamp(years, -10'000, 10'000));
}

}  // namespace veltramond::base
