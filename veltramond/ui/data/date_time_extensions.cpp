#include "veltramond/ui/data/date_time_extensions.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"

#include <algorithm>
#include <limits>

namespace veltramond::ui {

using base::DateTime;
using base::TimeSpan;

namespace {

/// Of a unit that is always as long.
TimeSpan LengthOf(TimeUnit unit) {
    switch (unit) {
        case TimeUnit::Millisecond:
            return std::chrono::milliseconds(1);
        case TimeUnit::Second:
            return std::chrono::seconds(1);
        case TimeUnit::Minute:
            return std::chrono::minutes(1);
        case TimeUnit::Hour:
            return std::chrono::hours(1);
        case TimeUnit::Day:
            return std::chrono::days(1);
        case TimeUnit::Week:
            return std::chrono::weeks(1);
        default:
            return TimeSpan(0);
    }
}

}  // namespace

std::u16string DateTimeInterval::ToString() const {
    return base::FormatComposite(u"{0} {1}", {value, unit}, base::Culture::Current());
}

DateTime DateTimeExtensions::AddTimeInterval(const DateTime& date, int64_t count, TimeUnit unit) {
    // More than there are: such a step leaves the calendar from any date.
    constexpr int64_t MostMonths = 12 * 10'000;
    if (unit == TimeUnit::Month) return date.AddMonths(static_cast<int>(std::clamp(count, -MostMonths, MostMonths)));
    if (unit == TimeUnit::Year) return date.AddYears(static_cast<int>(std::clamp(count, -MostMonths, MostMonths)));
    int64_t ticks;
    if (__builtin_mul_overflow(count, LengthOf(unit).count(), &ticks)) ticks = std::numeric_limits<int64_t>::max();
    return date.Add(TimeSpan(ticks));
}

DateTime DateTimeExtensions::AddTimeInterval(const DateTime& date, const DateTimeInterval& interval) {
    return interval.value && interval.unit ? AddTimeInterval(date, *interval.value, *interval.unit) : date;
}

DateTime DateTimeExtensions::SnapToStartOfTimeInterval(const DateTime& date, const DateTimeInterval& interval) {
    if (!interval.value || !interval.unit) return date;
    switch (*interval.unit) {
        case TimeUnit::Year:
            return DateTime(date.Year(), 1, 1, {}, date.Kind());
        case TimeUnit::Month: {
            bool dividesYear = *interval.value > 0 && *interval.value < 12 && 12 % *interval.value == 0;
            return SnapDateTimeToStartOfMonthInterval(date, dividesYear ? *interval.value : 1);
        }
        case TimeUnit::Day:
        case TimeUnit::Hour:
        case TimeUnit::Minute:
            return date.Add(-(date.TimeOfDay() % LengthOf(*interval.unit)));
        default:
            return date;
    }
}

DateTime DateTimeExtensions::SnapDateTimeToStartOfMonthInterval(const DateTime& date, int64_t monthCount) {
    int month = date.Month() - static_cast<int>((date.Month() - 1) % std::max<int64_t>(monthCount, 1));
    return DateTime(date.Year(), month, 1, {}, date.Kind());
}

}  // namespace veltramond::ui
