/*
 * Runs date arithmetic, the rounding of dates to the start of an interval and the choice of a
 * label's edge through tables of cases. Each test loops over its table and prints the unit,
 * interval or angle of a failing row, so a new case is a new row.
 */
#include "veltramond/base/culture.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/unicode.h"
#include "veltramond/ui/data/date_time_extensions.h"
#include "veltramond/ui/data/label_info.h"

#include <gtest/gtest.h>
#include <limits>

namespace veltramond::ui {
namespace {

using namespace std::chrono_literals;
using base::DateTime;

// Month and year steps fall back to the last day of a shorter month: January 31 plus one month is
// February 29. Local dates count by the clock on the wall, so 1:00 plus three hours is 4:00
// although an hour is skipped that night.
TEST(DateTimeExtensions, AddsByTheCalendar) {
    constexpr int64_t Most = std::numeric_limits<int64_t>::max();
    struct {
        DateTime date;
        int64_t count;
        TimeUnit unit;
        DateTime result;
    } cases[] = {
        {DateTime(2024, 1, 31), 1, TimeUnit::Month, DateTime(2024, 2, 29)},
        {DateTime(2024, 2, 29), -1, TimeUnit::Year, DateTime(2023, 2, 28)},
        {DateTime(2024, 1, 1), 2, TimeUnit::Week, DateTime(2024, 1, 15)},
        {DateTime(2024, 1, 1), -1, TimeUnit::Millisecond, DateTime(2023, 12, 31, 24h - 1ms)},
        {DateTime(2024, 1, 1), 90, TimeUnit::Minute, DateTime(2024, 1, 1, 90min)},
        // Summer time begins in most of Europe.
        {DateTime(2024, 3, 30, 12h, base::DateTimeKind::Local), 1, TimeUnit::Day, DateTime(2024, 3, 31, 12h)},
        {DateTime(2024, 3, 31, 1h, base::DateTimeKind::Local), 3, TimeUnit::Hour, DateTime(2024, 3, 31, 4h)},
    };
    for (const auto& [date, count, unit, result] : cases) {
        EXPECT_EQ(DateTimeExtensions::AddTimeInterval(date, {count, unit}), result) << static_cast<int>(unit);
        // A count this large overflows int64_t once it is multiplied, by seven for weeks for
        // example, so it has to be caught before that.
        for (int64_t tooMany : {Most, -Most}) {
            EXPECT_THROW(DateTimeExtensions::AddTimeInterval(date, tooMany, unit), base::ArgumentOutOfRangeException);
        }
    }
    EXPECT_EQ(DateTimeExtensions::AddTimeInterval(DateTime(2024, 1, 1), {5, std::nullopt}), DateTime(2024, 1, 1));
    EXPECT_EQ((DateTimeInterval{5, TimeUnit::Day}).ToString(), u"5 Day");
}

// Months are grouped from January when the count divides twelve: August falls in July to September
// for 3 and in May to August for 4, while 5 and 0 give August 1. In these rows days, hours and
// minutes ignore the count, so 15 minutes leaves 13:47.
TEST(DateTimeExtensions, FindsTheStartOfAnInterval) {
    DateTime date(2024, 8, 17, 13h + 47min + 12s + 5ms, base::DateTimeKind::Utc);
    struct {
        DateTimeInterval interval;
        DateTime start;
    } cases[] = {
        {{1, TimeUnit::Year}, DateTime(2024, 1, 1)},
        {{3, TimeUnit::Month}, DateTime(2024, 7, 1)},
        {{4, TimeUnit::Month}, DateTime(2024, 5, 1)},
        {{5, TimeUnit::Month}, DateTime(2024, 8, 1)},
        {{0, TimeUnit::Month}, DateTime(2024, 8, 1)},
        {{2, TimeUnit::Day}, DateTime(2024, 8, 17)},
        {{6, TimeUnit::Hour}, DateTime(2024, 8, 17, 13h)},
        {{15, TimeUnit::Minute}, DateTime(2024, 8, 17, 13h + 47min)},
        {{1, TimeUnit::Week}, date},
        {{std::nullopt, TimeUnit::Year}, date},
    };
    for (const auto& [interval, start] : cases) {
        auto result = DateTimeExtensions::SnapToStartOfTimeInterval(date, interval);
        EXPECT_EQ(result, start) << base::ToUtf8(interval.ToString());
        // A label would show another offset otherwise.
        EXPECT_EQ(result.Kind(), base::DateTimeKind::Utc);
    }
}

// Without isHorizontal, half a turn swaps the ends: a label moved up has its right edge at the
// point for 0 degrees, but not for 180.
TEST(LabelInfoExtensions, KnowsWhichEndIsNextToThePoint) {
    struct {
        double angle;
        bool isHorizontal, isMovedUp, isRight;
    } cases[] = {
        {0, false, true, true},    {180, false, true, false}, {-180, false, false, true},
        {90, false, false, false}, {-45, false, true, true},  {45, true, true, true},
        {200, true, true, false},  {-90, true, false, true},  {180, true, false, false},
    };
    for (const auto& [angle, isHorizontal, isMovedUp, isRight] : cases) {
        LabelInfo label{.angle = angle, .isHorizontal = isHorizontal};
        EXPECT_EQ(LabelInfoExtensions::IsRightEdgeOfLabelClosestToDataPoint(label, isMovedUp), isRight) << angle;
    }
    // 540 is a full turn more than 180, so the angle has to be reduced first.
    LabelInfo turned{.angle = 540, .isAboveBaseline = true};
    EXPECT_TRUE(LabelInfoExtensions::IsLeftEdgeOfLabelClosestToDataPointAboveBaseline(turned));
    EXPECT_FALSE(LabelInfoExtensions::IsRightEdgeOfLabelClosestToDataPointBelowBaseline(turned));
}

}  // namespace
}  // namespace veltramond::ui
