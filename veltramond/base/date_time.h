#pragma once

#include "veltramond/base/type.h"

#include <chrono>
#include <compare>
#include <cstdint>

namespace veltramond::base {

/// A time in ticks of 100 ns.
using TimeSpan = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;

enum class DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

/// Which clock a date was read from. Says nothing about its place in time: two dates are equal when their ticks are.
enum class DateTimeKind { Unspecified, Utc, Local };

/// A day and a time of day in the years 1 to 9999. Leaving them is an ArgumentOutOfRangeException.
class DateTime {
public:
    /// The first moment of all.
    constexpr DateTime() = default;
    DateTime(int year, int month, int day, TimeSpan timeOfDay = {}, DateTimeKind kind = DateTimeKind::Unspecified);
    /// Counted from the first moment.
    static DateTime FromTicks(int64_t ticks, DateTimeKind kind = DateTimeKind::Unspecified);
    static const DateTime MinValue;
    static const DateTime MaxValue;

    int64_t Ticks() const { return sinceStart.count(); }
    DateTimeKind Kind() const { return kind; }
    int Year() const { return int(YearMonthDay().year()); }
    int Month() const { return static_cast<int>(unsigned(YearMonthDay().month())); }
    int Day() const { return static_cast<int>(unsigned(YearMonthDay().day())); }
    base::DayOfWeek DayOfWeek() const;
    /// Midnight of the same day.
    DateTime Date() const { return DateTime(sinceStart - TimeOfDay(), kind); }
    TimeSpan TimeOfDay() const { return sinceStart % std::chrono::days(1); }

    DateTime Add(TimeSpan time) const;
    DateTime AddDays(int count) const { return Add(std::chrono::days(count)); }
    /// Stops at the last day of a shorter month.
    DateTime AddMonths(int months) const;
    DateTime AddYears(int years) const;

    friend TimeSpan operator-(const DateTime& left, const DateTime& right) { return left.sinceStart - right.sinceStart; }
    friend bool operator==(const DateTime& left, const DateTime& right) { return left.sinceStart == right.sinceStart; }
    friend auto operator<=>(const DateTime& left, const DateTime& right) { return left.Ticks() <=> right.Ticks(); }

private:
    constexpr DateTime(TimeSpan sinceStart, DateTimeKind kind) : sinceStart(sinceStart), kind(kind) {}
    std::chrono::year_month_day YearMonthDay() const;

    TimeSpan sinceStart{};
    DateTimeKind kind = DateTimeKind::Unspecified;
};

inline constexpr DateTime DateTime::MinValue{};
inline constexpr DateTime DateTime::MaxValue{std::chrono::days(3'652'059) - TimeSpan(1), DateTimeKind::Unspecified};

}  // namespace veltramond::base

VALUE_TYPE(veltramond::base::TimeSpan, u"TimeSpan")
VALUE_TYPE(veltramond::base::DateTime, u"DateTime")
ENUMERATION(veltramond::base::DayOfWeek, u"DayOfWeek", {u"Sunday", 0}, {u"Monday", 1}, {u"Tuesday", 2}, {u"Wednesday", 3},
            {u"Thursday", 4}, {u"Friday", 5}, {u"Saturday", 6})

template <>
struct std::hash<veltramond::base::DateTime> {
    size_t operator()(const veltramond::base::DateTime& date) const { return std::hash<int64_t>()(date.Ticks()); }
};
