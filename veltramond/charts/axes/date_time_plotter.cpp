/*
 * Places slots and ticks on an axis of dates. Dates are numbers for the arithmetic and become
 * DateTime where the calendar has to count, since months and years differ in length. Average
 * lengths serve to choose an interval and to estimate how many steps there are; the exact dates
 * come from Advance. Making slots also sets slotUnit, which the labels read, so slots have to come
 * first.
 */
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
    // The list must not be empty. 1 January, 1 April and 1 July lie 0, 3 and 6 months from the
    // first, which gives 3. A single date gives 0 too, as its only distance is 0.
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

/// What tells dates apart: days, or the shortest unit of their times.
TimeUnit PrecisionOf(std::span<const double> dates) {
    // Each turn moves on to a shorter unit only if the present one leaves a remainder. 08:30 is no
    // whole day, so it gets minutes and stays there; 08:30:15 goes on to seconds.
    auto precision = TimeUnit::Day;
    for (TimeUnit unit : {TimeUnit::Minute, TimeUnit::Second, TimeUnit::Millisecond}) {
        auto divides = [length = LengthOf(precision)](double date) { return std::fmod(date, length) == 0; };
        if (!std::ranges::all_of(dates, divides)) precision = unit;
    }
    return precision;
}

/// The last date of the calendar that such steps lead to, at or before another one.
double SnapToStep(double number, DateTimePlotter::Interval step) {
    DateTime date = DateOf(number);
    switch (step.unit) {
        // Year 2023 in steps of 5 gives 2020. Year 5 in steps of 10 would give year 0, which
        // DateTime cannot hold, hence the limit. The count must not be 0; CalendarSteps has none
        // such.
        case TimeUnit::Year:
            return NumberOf(DateTime(std::max(1, date.Year() - date.Year() % static_cast<int>(step.count)), 1, 1));
        case TimeUnit::Month:
            return NumberOf(ui::DateTimeExtensions::SnapToStartOfTimeInterval(date, {step.count, step.unit}));
        // 14:20 in steps of 6 hours gives 12:00. Days and weeks are cut to one day, so they begin
        // at midnight of the date itself, not at the start of a week.
        default: {
            // Counted from a midnight, as all dates are.
            double length = std::min(static_cast<double>(step.count) * LengthOf(step.unit), LengthOf(TimeUnit::Day));
            return std::floor(number / length) * length;
        }
    }
}

/// Steps that divide clock and calendar evenly, the shortest first. Beyond the longest unit they go on in round numbers of
/// it.
std::vector<DateTimePlotter::Interval> CalendarSteps(TimeUnit longest, double furthest) {
    struct Row {
        TimeUnit unit;
        std::vector<int64_t> counts;
        int64_t whole;  // as many are about one of the next
    };
    static const Row Rows[] = {
        {TimeUnit::Millisecond, {1, 2, 5, 10, 20, 50, 100, 200, 500}, 1000},
        {TimeUnit::Second, {1, 2, 5, 10, 15, 30}, 60},
        {TimeUnit::Minute, {1, 2, 5, 10, 15, 30}, 60},
        {TimeUnit::Hour, {1, 3, 6, 12}, 24},
        {TimeUnit::Day, {1, 2}, 7},
        {TimeUnit::Week, {1, 2}, 4},
        {TimeUnit::Month, {1, 3, 6}, 12},
        {TimeUnit::Year, {}, 1},
    };
    std::vector<DateTimePlotter::Interval> steps;
    for (const auto& [unit, counts, whole] : Rows) {
        for (int64_t count : counts) steps.push_back({count, unit});
        if (unit != longest) continue;
        // With days as the longest unit and 100 days to cover, this adds 7, 14, 35, 70, 140 and
        // 350 days after 1 and 2. The steps have to stay ascending, as TickMajorInterval walks
        // back to shorter ones.
        for (int64_t power = whole; static_cast<double>(power) * LengthOf(unit) <= furthest; power *= 10) {
            for (int64_t digit : {1, 2, 5}) steps.push_back({digit * power, unit});
        }
        break;
    }
    return steps;
}

}  // namespace

// --- Slots

std::vector<double> DateTimePlotter::DivideIntoSlots() {
    if (!intervals.slot || intervals.slot->count <= 0) return {};
    double length = static_cast<double>(intervals.slot->count) * LengthOf(intervals.slot->unit);
    if ((Values().maximum - Values().minimum) / length >= MostSlots) return {};
    slotUnit = intervals.slot->unit;
    DateTime first = DateOf(Values().minimum);
    return DivideByCalendar(
        ui::DateTimeExtensions::SnapToStartOfTimeInterval(first, {intervals.slot->count, intervals.slot->unit}),
        *intervals.slot);
}

std::vector<double> DateTimePlotter::MakeSlotForEach(const std::vector<double>& categories) {
    slotUnit = PrecisionOf(categories);
    int64_t months = MonthsBetween(categories);
    if (months == 0) return ScalePlotter::MakeSlotForEach(categories);
    // Whole steps back, so that the slots still begin at the categories. With 1 April and 1 July
    // and a minimum of 10 January, about 2.7 months divided by 3 round up to 1 step, and the first
    // slot begins on 1 January.
    double before = std::ceil((categories.front() - Values().minimum) / LengthOf(TimeUnit::Month) / months);
    double first = Advance(DateOf(categories.front()), -before * months, TimeUnit::Month);
    return DivideByCalendar(DateOf(std::isnan(first) ? categories.front() : first), {months, TimeUnit::Month});
}

std::vector<double> DateTimePlotter::DivideByCalendar(const DateTime& first, Interval interval) const {
    // Holds one entry more than there are slots: the end of the last one. From 1 January by 3
    // months, a maximum of 15 May gives January, April and July, so two slots. Where the calendar
    // ends, infinity closes the list. A count of 0 would never end the loop; both callers rule it
    // out.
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
    // Labels are wide, and as high as others.
    double room = IsXAxis() ? 80 : 50;
    double wanted = range / (std::max(2.0, std::nearbyint(Length() / room)) - 1);
    auto steps = CalendarSteps(intervals.longestUnit, range);
    auto lengthOf = [](const Interval& step) { return static_cast<double>(step.count) * LengthOf(step.unit); };
    // Compared as ratios, so half and double the wanted length are equally far off. An x axis of
    // length 400 has room for 5 ticks, so a year of values wants 4 gaps of about 91 days, and 3
    // months come closest.
    auto step = std::ranges::min_element(steps, {},
                                         [&](const Interval& each) { return std::abs(std::log(lengthOf(each) / wanted)); });
    // One tick alone does not make a scale.
    auto hasTwoTicks = [&] {
        // Counts the gaps between ticks in the range. From 03:00, 20 hours in steps of 12 give 1 -
        // 1 = 0, as only 12:00 lies inside; steps of 6 give 3 - 1 = 2, which is enough.
        double behindTick = Values().minimum - SnapToStep(Values().minimum, *step);
        return std::floor((behindTick + range) / lengthOf(*step)) - std::ceil(behindTick / lengthOf(*step)) >= 1;
    };
    while (step != steps.begin() && !hasTwoTicks()) --step;
    return *step;
}

double DateTimePlotter::TickOrigin() const {
    if (HasBaseline() || intervals.tickMajor) return BaselineNumber();
    return SnapToStep(Values().minimum, TickMajorInterval());
}

std::vector<AxisTick> DateTimePlotter::TickMinorPositions() const {
    bool isScale = SlotCount() == 0 && intervals.tickMinor && Values().minimum < Values().maximum;
    return isScale ? GetTicksForInterval(*intervals.tickMinor, false) : std::vector<AxisTick>();
}

std::vector<AxisTick> DateTimePlotter::GetTicksForInterval(Interval interval, bool isMajor) const {
    auto visible = VisibleValues();
    double length = static_cast<double>(interval.count) * LengthOf(interval.unit);
    // Intervals of 0 or less end here, and so do those with more steps than the length of the
    // axis, before the loop below could grow long.
    if (length <= 0 || (visible.maximum - visible.minimum) / length > Length()) return {};
    // Counted from one of them, or a tick on the 31st would be lost to the first short month.
    DateTime origin = DateOf(TickOrigin());
    // Average lengths only estimate which steps are visible, so two more are tried on each side
    // and the exact dates decide. A date beyond the calendar is missing and fails both
    // comparisons, so it drops out too.
    double first = std::floor((visible.minimum - NumberOf(origin)) / length) - 2;
    double last = std::ceil((visible.maximum - NumberOf(origin)) / length) + 2;
    std::vector<AxisTick> ticks;
    for (double i = first; i <= last; ++i) {
        double date = Advance(origin, i * static_cast<double>(interval.count), interval.unit);
        if (date >= visible.minimum && date <= visible.maximum) AddTick(ticks, date, isMajor);
    }
    return ticks;
}

// --- Labels

int DateTimePlotter::TicksInWhole() const {
    Interval major = SlotCount() > 0 ? Interval() : TickMajorInterval();
    double length = SlotCount() > 0 ? AverageSlotLength() : static_cast<double>(major.count) * LengthOf(major.unit);
    for (TimeUnit unit :
         {TimeUnit::Second, TimeUnit::Minute, TimeUnit::Hour, TimeUnit::Day, TimeUnit::Week, TimeUnit::Year}) {
        // Finds the shortest of these units that holds at least two steps: 15 minutes give 4 to
        // the hour, a month gives 12 to the year. A day gives 7, which NextLabelStep treats apart.
        // Steps of a year or more fall through to 10.
        double count = std::nearbyint(LengthOf(unit) / length);
        if (count >= 2) return static_cast<int>(std::min(count, 1000.0));
    }
    return 10;
}

TimeUnit DateTimePlotter::LabelUnit() const {
    if (SlotCount() > 0) return slotUnit;
    double only = Values().minimum;
    return only < Values().maximum ? TickMajorInterval().unit : PrecisionOf({&only, 1});
}

bool DateTimePlotter::AreLabelsTimes() const {
    return LengthOf(LabelUnit()) < LengthOf(TimeUnit::Day);
}

std::u16string DateTimePlotter::DefaultLabelFormat() const {
    switch (LabelUnit()) {
        case TimeUnit::Hour:
        case TimeUnit::Minute:
            return u"{1:t}";
        case TimeUnit::Second:
            return u"{1:T}";
        case TimeUnit::Millisecond:
            return u"{1:H:mm:ss.fff}";
        default:
            return u"{1:d}";
    }
}

}  // namespace veltramond::charts
