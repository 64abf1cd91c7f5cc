#include "veltramond/charts/axes/date_time_plotter.h"

#include "veltramond/plotting/data_type_helper.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace veltramond::charts {

using base::DateTime;
using plotting::DataTypeHelper;
using ui::TimeUnit;

namespace {

DateTime DateOf(double number) {
    return DataTypeHelper::FromNumber(base::TypeOf<DateTime>(), number).As<DateTime>();
}

double NumberOf(const DateTime& date) {
    return DataTypeHelper::ToNumber(base::TypeOf<DateTime>(), date);
}

/// In ticks; months and years on average.
double LengthOf(TimeUnit unit) {
    constexpr double Second = 1e7;
    constexpr double Day = 86'400 * Second;
    switch (unit) {
        case TimeUnit::Millisecond:
            return Second / 1000;
        case TimeUnit::Second:
            return Second;
        case TimeUnit::Minute:
            return 60 * Second;
        case TimeUnit::Hour:
            return 3600 * Second;
        case TimeUnit::Week:
            return 7 * Day;
        case TimeUnit::Month:
            return 30.436875 * Day;
        case TimeUnit::Year:
            return 365.2425 * Day;
        default:
            return Day;
    }
}

/// So many units after a date; missing beyond the calendar's end.
double Advance(const DateTime& date, double count, TimeUnit unit) {
    try {
        return NumberOf(ui::DateTimeExtensions::AddTimeInterval(date, static_cast<int64_t>(count), unit));
    } catch (const base::ArgumentOutOfRangeException&) {
        return Missing;
    }
}

/// The number of months between dates that all lie on one day of theirs, at one time; 0 for others.
int64_t MonthsBetween(const std::vector<double>& dates) {
    DateTime first = DateOf(dates.front());
    int64_t months = 0;
    for (double number : dates) {
        DateTime date = DateOf(number);
        int64_t distance = (date.Year() - first.Year()) * 12 + date.Month() - first.Month();
        if (Advance(first, static_cast<double>(distance), TimeUnit::Month) != number) return 0;
        months = std::gcd(months, distance);
    }
    return months;
}

}  // namespace

// --- Slots

std::vector<double> DateTimePlotter::DivideIntoSlots(const std::vector<double>& categories) const {
    double range = Values().maximum - Values().minimum;
    if (intervals.slot && intervals.slot->count > 0) {
        double length = static_cast<double>(intervals.slot->count) * LengthOf(intervals.slot->unit);
        if (range / length < MostSlots) return DivideByCalendar(*intervals.slot);
    } else if (int64_t months = MonthsBetween(categories)) {
        return DivideByCalendar({months, TimeUnit::Month});
    }

    // One for each date where they are even, or nearly so: on working days the weekends stay free.
    double interval = range;
    for (size_t i = 1; i < categories.size(); ++i) interval = std::min(interval, categories[i] - categories[i - 1]);
    constexpr double EnoughSlots = 1000;
    auto count = static_cast<double>(categories.size());
    if (range / interval > std::max(EnoughSlots, 2 * count)) interval = range / count * (1 + 1 / count);
    interval = std::max({interval, range / (MostSlots - 1), 1.0});
    std::vector<double> starts;
    for (int i = 0; i <= static_cast<int>(range / interval + 1e-6) + 1; ++i) {
        starts.push_back(Values().minimum + i * interval);
    }
    return starts;
}

std::vector<double> DateTimePlotter::DivideByCalendar(Interval interval) const {
    auto first =
        ui::DateTimeExtensions::SnapToStartOfTimeInterval(DateOf(Values().minimum), {interval.count, interval.unit});
    std::vector<double> starts = {NumberOf(first)};
    while (starts.back() <= Values().maximum) {
        double next =
            Advance(first, static_cast<double>(starts.size()) * static_cast<double>(interval.count), interval.unit);
        starts.push_back(std::isnan(next) ? platform::Infinity : next);
    }
    return starts;
}

// --- Ticks

DateTimePlotter::Interval DateTimePlotter::TickMajorInterval() const {
    if (intervals.tickMajor) return *intervals.tickMajor;
    double range = Values().maximum - Values().minimum;
    TimeUnit unit = intervals.longestUnit;
    for (TimeUnit shorter :
         {TimeUnit::Month, TimeUnit::Day, TimeUnit::Hour, TimeUnit::Minute, TimeUnit::Second, TimeUnit::Millisecond}) {
        if (range >= 2 * LengthOf(unit)) break;
        if (LengthOf(shorter) < LengthOf(unit)) unit = shorter;
    }
    double amount = range / LengthOf(unit);
    double count = std::nearbyint(CalculateMajorTickInterval(amount, 0, amount));
    return {static_cast<int64_t>(std::max(1.0, count)), unit};
}

std::vector<AxisTick> DateTimePlotter::TickMinorPositions() const {
    bool isScale = SlotCount() == 0 && intervals.tickMinor && Values().minimum < Values().maximum;
    return isScale ? GetTicksForInterval(*intervals.tickMinor, false) : std::vector<AxisTick>();
}

std::vector<AxisTick> DateTimePlotter::GetTicksForInterval(Interval interval, bool isMajor) const {
    auto visible = VisibleValues();
    double length = static_cast<double>(interval.count) * LengthOf(interval.unit);
    if (length <= 0 || (visible.maximum - visible.minimum) / length > Length()) return {};
    // Counted from the baseline, or a tick on the 31st would be lost to the first short month.
    DateTime baseline = DateOf(BaselineNumber());
    double first = std::floor((visible.minimum - BaselineNumber()) / length) - 2;
    double last = std::ceil((visible.maximum - BaselineNumber()) / length) + 2;
    std::vector<AxisTick> ticks;
    for (double i = first; i <= last; ++i) {
        double date = Advance(baseline, i * static_cast<double>(interval.count), interval.unit);
        if (date >= visible.minimum && date <= visible.maximum) AddTick(ticks, date, isMajor);
    }
    return ticks;
}

std::u16string DateTimePlotter::DefaultLabelFormat() const {
    if (SlotCount() > 0) return u"{1:d}";
    return LengthOf(TickMajorInterval().unit) < LengthOf(TimeUnit::Day) ? u"{1:t}" : u"{1:d}";
}

}  // namespace veltramond::charts
