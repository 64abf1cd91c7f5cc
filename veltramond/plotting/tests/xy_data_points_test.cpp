/*
 * Follows values from the items of a list to the resolved numbers that a series is drawn with. The
 * first tests turn single values into axis numbers and read items through paths. Later ones
 * aggregate runs of items, stack several series through a shared XYStack, reduce values to their
 * side of the baseline and sum up slots. Most build a view, call Resolve where resolved values are
 * needed and compare one member of the points with a list.
 */
#include "veltramond/plotting/xy_data_points.h"

#include "veltramond/platform/properties/value_conversion.h"
#include "veltramond/plotting/tests/sale.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace veltramond::plotting {
namespace {

using base::DateTime;
using testing::DoubleEq;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::Matcher;
using testing::NanSensitiveDoubleEq;

// Picks one number out of each point, so that a whole series can be compared at once.
std::vector<double> Get(const XYDataPointCollectionView& points, double XYDataPoint::*member) {
    std::vector<double> numbers;
    for (const auto& point : points) numbers.push_back(point.*member);
    return numbers;
}

// Missing is not a number and would not even equal itself, so the comparison has to let two of
// them match.
Matcher<std::vector<double>> Are(std::vector<double> expected) {
    std::vector<Matcher<double>> each;
    for (double number : expected) each.push_back(NanSensitiveDoubleEq(number));
    return ElementsAreArray(each);
}

Value Numbers(std::vector<double> numbers) {
    return Make<base::ObservableCollection<double>>(std::move(numbers));
}

TEST(DataTypeHelper, TurnsValuesIntoNumbersOfAnAxisAndBack) {
    const Type& number = base::TypeOf<double>();
    const Type& date = base::TypeOf<DateTime>();
    // Numbers of other types and readable text are converted. Null, other text, a bool, infinity
    // and a date on an axis of numbers are Missing rather than errors.
    for (const auto& [value, expected] : std::initializer_list<std::pair<Value, double>>{{7, 7},
                                                                                         {int64_t{-3}, -3},
                                                                                         {2.5f, 2.5},
                                                                                         {uint8_t{200}, 200},
                                                                                         {base::Decimal(5) / 2, 2.5},
                                                                                         {u"3.5", 3.5},
                                                                                         {nullptr, Missing},
                                                                                         {u"n/a", Missing},
                                                                                         {true, Missing},
                                                                                         {platform::Infinity, Missing},
                                                                                         {DateTime(2024, 1, 1), Missing}}) {
        EXPECT_THAT(DataTypeHelper::ToNumber(number, value), NanSensitiveDoubleEq(expected));
    }
    for (DateTime moment :
         {DateTime::MinValue, DateTime(1789, 7, 14), DateTime(2024, 2, 29, std::chrono::milliseconds(86'399'123))}) {
        // There and back must give the same moment to the millisecond, from the smallest date to
        // the last second of a leap day.
        EXPECT_EQ(DataTypeHelper::FromNumber(date, DataTypeHelper::ToNumber(date, moment)), Value(moment));
    }
    // A number beyond the range of dates is held at its end.
    EXPECT_EQ(DataTypeHelper::FromNumber(date, 1e30), Value(DateTime::MaxValue));
    for (const Type* type : {&base::TypeOf<int8_t>(), &base::TypeOf<uint8_t>(), &base::TypeOf<uint16_t>()}) {
        EXPECT_EQ(DataTypeHelper::AxisTypeOf(*type), &number);
    }
    // One day after 2000-01-01, so the numbers of dates are ticks counted from that day.
    EXPECT_EQ(DataTypeHelper::ToNumber(date, u"2000-01-02"),
              std::chrono::duration_cast<base::TimeSpan>(std::chrono::days(1)).count());
    // The sum is slightly more than 0.3 as a double, but the Decimal comes out as exactly 0.3.
    EXPECT_EQ(DataTypeHelper::FromNumber(base::TypeOf<base::Decimal>(), 0.1 + 0.2), Value(base::Decimal(3) / 10));
    // Parts that are empty or no number are left out and leave no gap.
    EXPECT_THAT(DataTypeHelper::ParseNumbers(u"1;2;x;;3.5"), ElementsAre(1, 2, 3.5));
}

TEST(XYDataPoints, ReadItemsOfSeveralTypesThroughPaths) {
    Sale::Register();
    auto former = Make<Sale>(u"North", 4.0, DateTime(2023, 1, 1));
    auto sales = Make<SaleList>(std::vector<Ref<Sale>>{Make<OnlineSale>(u"North", 5.0, DateTime(2024, 1, 1), former),
                                                       nullptr, Make<Sale>(u"South", std::nullopt, DateTime(2024, 1, 3))});
    XYDataPointCollectionView points(sales, {.xPath = u"Day", .yPath = u"Former.Amount"});
    EXPECT_EQ(points.XType(), &base::TypeOf<DateTime>());
    // Only the first sale has a former one. The null item and the sale without a former one break
    // off the path and become gaps.
    EXPECT_THAT(Get(points, &XYDataPoint::yValue), Are({4, Missing, Missing}));
    // The x value is kept as a number and turned back into the date on request.
    EXPECT_EQ(points.XValue(points[2]), Value(DateTime(2024, 1, 3)));
    EXPECT_EQ(points.OriginalValue(points[0]), sales->ItemAt(0));

    // An empty path, an unknown name, an empty step, a trailing blank and a step into a plain
    // number.
    for (std::u16string path : {u"", u"Owner", u"Former..Amount", u"Amount ", u"Amount.Value"}) {
        EXPECT_THROW(XYDataPointCollectionView(sales, {.yPath = path}), InvalidPropertyPathException);
    }
    EXPECT_EQ(XYDataPointCollectionView(nullptr, {}).Count(), 0);
    // Without items there is nothing to look the name up in, so the wrong path goes unnoticed.
    EXPECT_EQ(XYDataPointCollectionView(Make<SaleList>(), {.yPath = u"Owner"}).Count(), 0);
}

TEST(XYDataPoints, AreAGapWhereAValueIsMissing) {
    auto items = Make<base::ObservableCollection<Value>>(std::vector<Value>{u"n/a", 3, nullptr, -7.5, platform::Infinity});
    XYDataPointCollectionView points(items, {});
    points.Resolve(nullptr);
    EXPECT_THAT(Get(points, &XYDataPoint::yValueResolved), Are({Missing, 3, Missing, -7.5, Missing}));
    EXPECT_EQ(points.YExtent().minimum, -7.5);
    // The last item is infinite and thus a gap, but it is still at place 4.
    EXPECT_EQ(points.XExtent().maximum, 4);  // its place stays free
    using enum ChartMarkerVisibility;
    EXPECT_EQ(points.KindsOf(points[0]), None);
    // 3 and -7.5 are the only values, so each is an extreme and an end of the series at once.
    EXPECT_EQ(points.KindsOf(points[1]), Positive | High | First);
    EXPECT_EQ(points.KindsOf(points[3]), Negative | Low | Last);
}

TEST(XYDataPoints, MayHaveAllTheirNumbersAsText) {
    auto items = Make<base::ObservableCollection<Value>>(std::vector<Value>{u"n/a", u"3.5", u"-7"});
    XYDataPointCollectionView points(items, {});
    // The first text is no number, yet the search goes on and finds 3.5.
    EXPECT_EQ(points.YType(), &base::TypeOf<double>());
    EXPECT_THAT(Get(points, &XYDataPoint::yValue), Are({Missing, 3.5, -7}));
}

TEST(XYDataPoints, BecomeFewerByRunsOfItems) {
    std::vector<double> numbers = {10, 30, Missing, 5, 1, Missing, 8};
    struct Case {
        std::optional<int> optimalCount;
        AggregationKind kind;
        std::vector<double> values;
    };
    // 7 items for 2 points make runs of 7 / 2 = 3: 10, 30 and a gap, then 5, 1 and a gap, then 8.
    // Last takes the gaps as they are. For 4 points the runs have a length of 1 and change
    // nothing, and 0 counts as one point for the whole list.
    for (const auto& row : {
             Case{2, AggregationKind::Average, {20, 3, 8}},
             Case{2, AggregationKind::Maximum, {30, 5, 8}},
             Case{2, AggregationKind::Minimum, {10, 1, 8}},
             Case{2, AggregationKind::First, {10, 5, 8}},
             Case{2, AggregationKind::Last, {Missing, Missing, 8}},
             Case{4, AggregationKind::Average, numbers},
             Case{0, AggregationKind::Maximum, {30}},
             Case{std::nullopt, AggregationKind::Average, numbers},
         }) {
        XYDataPointCollectionView points(Numbers(numbers),
                                         {.optimalAggregationCount = row.optimalCount, .primaryAggregationKind = row.kind});
        EXPECT_THAT(Get(points, &XYDataPoint::yValue), Are(row.values));
    }
    // In a list that moves on, they keep their items.
    numbers.erase(numbers.begin());
    // Of the runs of 3, four items have left: one whole run and the first item of the next. So the
    // first run here has only two, 30 and the gap.
    XYDataPointCollectionView moved(Numbers(numbers), {.optimalAggregationCount = 2, .countOfLeft = 4});
    EXPECT_THAT(Get(moved, &XYDataPoint::yValue), Are({30, 3, 8}));
    numbers.insert(numbers.begin(), 10);
    // Lines of one chart stand above each other, however many items their points have. Bars need a place each.
    XYDataPointCollectionView line(Numbers(numbers), {.optimalAggregationCount = 2});
    // A point of the line stands at the first index of its run, a bar at the number of points
    // before it.
    EXPECT_THAT(Get(line, &XYDataPoint::xValue), ElementsAre(0, 3, 6));
    XYDataPointCollectionView bars(Numbers(numbers), {.optimalAggregationCount = 2, .requiresSlottedLayout = true});
    EXPECT_THAT(Get(bars, &XYDataPoint::xValue), ElementsAre(0, 1, 2));
}

TEST(XYDataPoints, StandOnTheSeriesBelow) {
    XYStack stack;
    // The series have to be added from the lowest up, since each one stands on the ends that those
    // before it left in the stack.
    auto add = [&](std::vector<double> numbers) {
        XYDataPointCollectionView points(Numbers(std::move(numbers)), {});
        points.Resolve(0, {.stack = &stack});
        return points;
    };
    auto lowest = add({3, 3, -3, 2, 1, 0});
    auto middle = add({5, -2, -2, Missing, Missing, -4});
    auto highest = add({1, 1, 1, 4, 1});
    // 3 + 5 = 8 and -3 - 2 = -5. But 3 - 2 would fall back into the series below and is held at 3.
    EXPECT_THAT(Get(middle, &XYDataPoint::yValueResolved), Are({8, 3, -5, Missing, Missing, -4}));
    // -5 + 1 is likewise held at -5. Where the middle series has gaps, this one stands on the
    // lowest: 2 + 4 = 6 and 1 + 1 = 2.
    EXPECT_THAT(Get(highest, &XYDataPoint::yValueResolved), Are({9, 4, -5, 6, 2}));
    EXPECT_THAT(Get(highest, &XYDataPoint::stackedValue), Are({8, 3, -5, 2, 1}));
    EXPECT_EQ(stack.EndAt(0), 9);
    EXPECT_EQ(highest.YExtent().maximum, 9);
}

TEST(XYDataPoints, OfBarsHangFromTheBaselineWhereTheyAreNegative) {
    XYStack stack;
    std::vector<std::vector<double>> ends;
    // Four series of one bar each, all in the same category.
    for (double value : {5, -3, 4, -1}) {
        XYDataPointCollectionView points(Numbers({value}), {});
        points.Resolve(0, {.stack = &stack, .hasTwoSides = true});
        ends.push_back({points[0].stackedValue, points[0].yValueResolved});
    }
    // Each sign has its own pile: 4 goes on 5 and ends at 9, -1 goes on -3 and ends at -4. The
    // first of each pile has nothing below it.
    EXPECT_THAT(ends, ElementsAre(Are({Missing, 5}), Are({Missing, -3}), Are({5, 9}), Are({-3, -4})));
}

TEST(XYDataPoints, OfWinsAndLossesTellTheSideOfTheBaseline) {
    XYDataPointCollectionView points(Numbers({60, 50, Missing, 12}), {});
    points.Resolve(50, {.isNormalized = true});
    // Above, at and below 50 become 51, 50 and 49, however far away the values were; a gap stays a
    // gap.
    EXPECT_THAT(Get(points, &XYDataPoint::yValueResolved), Are({51, 50, Missing, 49}));
    XYDataPointCollectionView wins(Numbers({3}), {.orientation = platform::Orientation::Vertical});
    wins.Resolve(nullptr, {.isNormalized = true});
    // Vertical series have their values on x. Though there are only wins, room is kept for losses.
    EXPECT_EQ(wins.XExtent().minimum, -1);
    EXPECT_EQ(wins[0].yValue, 0);
}

TEST(XYDataPoints, AreSummedUpByTheirSlots) {
    Sale::Register();
    auto sales =
        Make<SaleList>(std::vector<Ref<Sale>>{Make<Sale>(u"b", 5.0), Make<Sale>(u"a", std::nullopt), Make<Sale>(u"B", 7.0),
                                              Make<Sale>(u"c", 1.0), Make<Sale>(u"d", std::nullopt)});
    XYDataPointCollectionView points(sales, {.xPath = u"Region", .yPath = u"Amount"});
    EXPECT_EQ(points.XValue(points[2]), Value(u"B"));
    // One slot per point: b and B share slot 1, c is left out by -1, and slot 2 stays empty.
    points.SumSlots(std::vector{1, 0, 1, -1, 3});
    points.Resolve(nullptr);
    // 5 + 7 = 12 in slot 1; slots 0 and 3 hold nothing but a missing amount and remain as gaps.
    EXPECT_THAT(Get(points, &XYDataPoint::yValueResolved), Are({Missing, 12, Missing}));
    // The first item of a slot gives it its name.
    EXPECT_EQ(points.XValue(points[1]), Value(u"b"));
    // The slot, not the index of the point, which is 2.
    EXPECT_EQ(points.CategoryOf(points[2]), 3);

    XYDataPointCollectionView counted(sales, {.xPath = u"Region", .yPath = u"Region"});
    counted.SumSlots(std::vector{1, 0, 1, 2, 2});
    // Regions are text and cannot be added, so the items of each slot are counted instead.
    EXPECT_THAT(Get(counted, &XYDataPoint::yValue), ElementsAre(1, 2, 2));
    EXPECT_EQ(counted.YValue(counted[1]), Value(2.0));
}

}  // namespace
}  // namespace veltramond::plotting
