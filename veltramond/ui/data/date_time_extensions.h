#pragma once

#include "veltramond/base/date_time.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

namespace veltramond::ui {

enum class TimeUnit { Millisecond = 0, Second = 1, Minute = 2, Hour = 3, Day = 4, Month = 5, Week = 6, Year = 7 };

/// So many of a unit, such as 3 months. Without either it is no interval at all.
struct DateTimeInterval {
    std::optional<int64_t> value;
    std::optional<TimeUnit> unit;

    /// "3 Month", as the user writes numbers.
    std::u16string ToString() const;
    bool operator==(const DateTimeInterval&) const = default;
};

/// Steps along an axis of dates. They count by the calendar and on a clock that nobody sets: where summer time begins or
/// ends, noon is followed by noon, and each hour is as long as the others.
class DateTimeExtensions {
public:
    /// The day stops at the end of a shorter month. Leaving the years 1 to 9999 is an ArgumentOutOfRangeException.
    static base::DateTime AddTimeInterval(const base::DateTime& date, int64_t count, TimeUnit unit);
    static base::DateTime AddTimeInterval(const base::DateTime& date, const DateTimeInterval& interval);

    /// The beginning of the year, month, day, hour or minute. Months that divide a year evenly go by their blocks: with 3,
    /// it is that of the quarter. Other units leave the date as it is.
    static base::DateTime SnapToStartOfTimeInterval(const base::DateTime& date, const DateTimeInterval& interval);
    /// Blocks of 1 to 11 months, counted from January.
    static base::DateTime SnapDateTimeToStartOfMonthInterval(const base::DateTime& date, int64_t monthCount);
};

}  // namespace veltramond::ui

ENUMERATION(veltramond::ui::TimeUnit, u"TimeUnit", {u"Millisecond", 0}, {u"Second", 1}, {u"Minute", 2}, {u"Hour", 3},
            {u"Day", 4}, {u"Month", 5}, {u"Week", 6}, {u"Year", 7})
VALUE_TYPE(veltramond::ui::DateTimeInterval, u"DateTimeInterval")

template <>
struct std::hash<veltramond::ui::DateTimeInterval> {
    size_t operator()(const veltramond::ui::DateTimeInterval& interval) const {
        return std::hash<std::optional<int64_t>>()(interval.value) * 397 ^
               std::hash<std::optional<veltramond::ui::TimeUnit>>()(interval.unit);
    }
};
