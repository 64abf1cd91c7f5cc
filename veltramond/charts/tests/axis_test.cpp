/*
 * Builds charts from markup, lets them be laid out, and reads back what the axes made of the
 * items: label texts, and the places of markers, bars, bands and the axes themselves. Show and
 * ShowItems put up a new chart, while Labels, Places and Plot read the current one. A test that
 * changes the chart through a setter must call RunUntilIdle before it reads again, or it would see
 * the former layout. Places are compared with a small tolerance.
 */
#include "veltramond/base/composite_format.h"
#include "veltramond/base/date_time.h"
#include "veltramond/charts/axes/date_time_axis.h"
#include "veltramond/charts/axes/grouped_axis.h"
#include "veltramond/charts/axes/number_axes.h"
#include "veltramond/charts/tests/chart_test.h"

namespace veltramond::charts {
namespace {

using base::DateTime;
using testing::ElementsAreArray;

class AxisTest : public ChartTest {};

// The dates become X. Y is the same for each, because the tests that use this read only the labels
// of the X axis.
std::vector<std::pair<Value, Value>> Days(const std::vector<DateTime>& days) {
    std::vector<std::pair<Value, Value>> items;
    for (const auto& day : days) items.emplace_back(day, 5.0);
    return items;
}

TEST_F(AxisTest, LabelsTicksAsTheValuesNeed) {
    struct Case {
        const char* name;
        // Markup of the X axis. If empty, the chart finds one that suits the values: numbers,
        // dates or groups.
        const char* axis;
        std::vector<std::pair<Value, Value>> items;
        std::vector<std::string> labels;
    };
    // Ticks count from the baseline: 5 in steps of 25 gives 5, 30, 55 and 80, as -20 and 105 lie
    // outside 0 to 100. An interval of 1e-9 would make 1e11 ticks there, and gets no labels.
    // Months count from the first date; one more month after February 29 would give March 29
    // instead of the 31st. Of the times, only the first tick of a day carries the date. Bounds and
    // intervals that aren't finite are passed over, so 0 to 20 gets automatic steps of 2.
    const Case cases[] = {
        {"automatic", "", {{0, 1}, {70, 1}}, {"0", "10", "20", "30", "40", "50", "60", "70"}},
        {"from a baseline",
         "<XYDoubleAxis Baseline='5' TickMajorInterval='25'/>",
         {{0, 1}, {100, 1}},
         {"5", "30", "55", "80"}},
        {"fixed bounds",
         "<XYDoubleAxis Minimum='-10' Maximum='10' TickMajorInterval='5'/>",
         {{0, 1}, {100, 1}},
         {"-10", "-5", "0", "5", "10"}},
        {"small steps",
         "",
         {{0, 1}, {0.008, 1}},
         {"0", "0.001", "0.002", "0.003", "0.004", "0.005", "0.006", "0.007", "0.008"}},
        {"huge values", "<XYDoubleAxis TickMajorInterval='1e300'/>", {{-1e300, 1}, {1e300, 1}}, {"-1E+300", "0", "1E+300"}},
        {"an interval that would never end", "<XYDoubleAxis TickMajorInterval='1e-9'/>", {{0, 1}, {100, 1}}, {}},
        {"one value", "", {{7, 1}}, {"7"}},
        {"decimals", "<XYDecimalAxis TickMajorInterval='0.1'/>", {{0.1, 1}, {0.3, 1}}, {"0.10", "0.20", "0.30"}},
        {"a range beyond the values",
         "<XYDoubleAxis TickMajorInterval='50'><XYRange Minimum='100' Maximum='200'/></XYDoubleAxis>",
         {{0, 1}, {100, 1}},
         {"0", "50", "100", "150", "200"}},
        {"months from the 31st",
         "<XYDateTimeAxis TickMajorInterval='1' TickMajorIntervalUnit='Month'/>",
         Days({{2024, 1, 31}, {2024, 4, 30}}),
         {"1/31/2024", "2/29/2024", "3/31/2024", "4/30/2024"}},
        {"a unit longer than the axis",
         "<XYDateTimeAxis/>",
         Days({{2024, 1, 1}, {2024, 1, 5}}),
         {"1/1/2024", "1/2/2024", "1/3/2024", "1/4/2024", "1/5/2024"}},
        {"seconds",
         "",
         Days({{2026, 12, 24}, {2026, 12, 24, std::chrono::seconds(90)}}),
         {"12:00:00 AM\n12/24/2026", "12:00:30 AM", "12:01:00 AM", "12:01:30 AM"}},
        {"hours",
         "",
         Days({{2026, 12, 24, std::chrono::hours(5)}, {2026, 12, 25, std::chrono::hours(21)}}),
         {"6:00 AM\n12/24/2026", "12:00 PM", "6:00 PM", "12:00 AM\n12/25/2026", "6:00 AM", "12:00 PM", "6:00 PM"}},
        {"months", "", Days({{2024, 1, 10}, {2026, 1, 1}}), {"7/1/2024", "1/1/2025", "7/1/2025", "1/1/2026"}},
        {"bounds that nobody can draw",
         "<XYDoubleAxis Minimum='-Infinity' Maximum='Infinity' TickMajorInterval='NaN'/>",
         {{0, 1}, {20, 1}},
         {"0", "2", "4", "6", "8", "10", "12", "14", "16", "18", "20"}},
        {"summer time begins",
         "<XYDateTimeAxis TickMajorInterval='1' TickMajorIntervalUnit='Hour' LabelFormat='{}{0:H:mm}'/>",
         Days({{2024, 3, 31}, {2024, 3, 31, std::chrono::hours(4)}}),
         {"0:00", "1:00", "2:00", "3:00", "4:00"}},
        {"groups", "", {{u"b", 1}, {u"a", 2}, {u"b", 3}}, {"b", "a"}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        std::string axes = *row.axis ? "<XYChart.XAxes>" + std::string(row.axis) + "</XYChart.XAxes>" : "";
        ShowItems(axes + "<ScatterSeries/>", row.items);
        // Compares number and order too, so a label too many fails as well as a wrong one.
        EXPECT_THAT(Labels<XAxisVisual>(), ElementsAreArray(row.labels));
    }
}

TEST_F(AxisTest, ComesToAnEndWithAnyNumbers) {
    // From -Largest to Largest the distance is more than a double can hold and becomes infinite.
    // Steps added to such numbers may also leave them unchanged, so a loop over ticks could run
    // forever.
    constexpr double Largest = std::numeric_limits<double>::max();
    for (const char* series : {"<LineSeries/>", "<BarSeries/>"}) {
        for (const char* axis :
             {"<XYDoubleAxis/>", "<XYDoubleAxis SlotInterval='NaN'/>", "<XYDoubleAxis Baseline='-1e308'/>",
              "<XYDoubleAxis Baseline='Infinity' SlotInterval='Infinity'/>"}) {
            std::string axes = "<XYChart.XAxes>" + std::string(axis) + "</XYChart.XAxes>";
            ShowItems(axes + "<XYChart.YAxes>" + axis + "</XYChart.YAxes>" + series, {{1, Largest}, {Largest, 1}});
            EXPECT_GT(Plot().width, 100);
            // Nothing is expected afterwards: the test passes this step by coming back from it.
            ShowItems(axes + series, {{-Largest, -Largest}, {Largest, Largest}});
        }
    }
}

TEST_F(AxisTest, LeavesOutLabelsThatWouldTouchAtEvenSteps) {
    std::vector<std::pair<Value, Value>> items;
    for (int i = 0; i < 40; ++i) items.emplace_back(u"Group " + base::FromUtf8(std::to_string(i)), 1);
    ShowItems("<BarSeries/>", items);
    auto labels = Labels<XAxisVisual>();
    ASSERT_GT(labels.size(), 3u);
    // Skips the six characters of "Group " to read the number. If the second label is "Group 4",
    // the step is 4, and the fourth must be "Group 12".
    int step = std::stoi(labels[1].substr(6));
    // A step of 1 would mean that no label was left out, and the loop below would prove nothing.
    EXPECT_GT(step, 1);
    for (size_t i = 0; i < labels.size(); ++i) EXPECT_EQ(labels[i], "Group " + std::to_string(i * step));

    // Slanting ones need less room.
    chart->XAxes().Add(Make<XYGroupedAxis>());
    // The markup declared no axis, so one had to be added before its angle could be set.
    chart->XAxes()[0]->SetLabelAngle(-60);
    host.RunUntilIdle();
    EXPECT_GT(Labels<XAxisVisual>().size(), labels.size());
}

TEST_F(AxisTest, LabelsEverySecondOrThirdDayOfAWeek) {
    std::vector<DateTime> week;
    // Seven days, October 5 to 11. Their six steps divide by 2 and by 3, so the last day has a
    // label in both widths.
    for (int day = 5; day < 12; ++day) week.push_back({2026, 10, day});
    ShowItems("<BarSeries/>", Days(week));
    chart->SetWidth(400);
    host.RunUntilIdle();
    EXPECT_THAT(Labels<XAxisVisual>(), ElementsAre("10/5/2026", "10/7/2026", "10/9/2026", "10/11/2026"));
    chart->SetWidth(250);
    host.RunUntilIdle();
    EXPECT_THAT(Labels<XAxisVisual>(), ElementsAre("10/5/2026", "10/8/2026", "10/11/2026"));
}

TEST_F(AxisTest, LabelsWholeWeeksWhereDaysStandClose) {
    std::vector<DateTime> year;
    std::vector<std::string> texts;
    for (int day = 0; day < 365; ++day) {
        year.push_back(DateTime(2026, 1, 1).AddDays(day));
        // The text at index i belongs to day i, so the index of a label tells its distance from
        // January 1.
        texts.push_back(base::ToUtf8(base::FormatValue(year.back(), u"d", base::Culture::Current())));
    }
    ShowItems("<BarSeries/>", Days(year));
    for (double width = 300; width <= 1700; width += 100) {
        host.Resize({width, 300});
        auto labels = Labels<XAxisVisual>();
        ASSERT_GT(labels.size(), 2u) << width;
        // Whole weeks have indices that divide by 7. A label that isn't among the texts gives 365,
        // which leaves 1, and fails too.
        for (const auto& label : labels) EXPECT_EQ((std::ranges::find(texts, label) - texts.begin()) % 7, 0) << width;
    }
}

TEST_F(AxisTest, LabelsUnevenDatesWhereThereIsRoom) {
    ShowItems("<BarSeries/>", Days({{2026, 1, 5}, {2026, 1, 6}, {2026, 1, 9}, {2026, 1, 20}, {2026, 2, 3}}));
    // No even step here: January 6 stands too close to the 5th and is left out, while the dates
    // after it have room.
    EXPECT_THAT(Labels<XAxisVisual>(), ElementsAre("1/5/2026", "1/9/2026", "1/20/2026", "2/3/2026"));
}

TEST_F(AxisTest, PutsEachValueWhereItsTickIs) {
    // In the middle of its slot, from the top down for groups, and from the bottom up for numbers.
    ShowItems("<XYChart.YAxes><XYDoubleAxis Minimum='0' Maximum='10'/></XYChart.YAxes><ScatterSeries/>",
              {{0, 0}, {5, 2.5}, {10, 10}});
    // X runs from 0 to 10, so the first marker stands on the left edge and 5 in the middle. On the
    // Y axis 2.5 is a quarter of the way up, which is three quarters of the height from the top.
    Rect plot = Plot();
    auto markers = Places<ChartMarker>();
    ASSERT_EQ(markers.size(), 3u);
    EXPECT_THAT(markers[0].Center().x, DoubleNear(0, 1));
    EXPECT_THAT(markers[1].Center().x, DoubleNear(plot.width / 2, 1));
    EXPECT_THAT(markers[1].Center().y, DoubleNear(plot.height * 0.75, 1));
    EXPECT_THAT(markers[2].Center().y, DoubleNear(0, 1));

    // A single value gives an axis without length; it stands in the middle and has the only label.
    ShowItems("<ScatterSeries/>", {{3, 8}});
    EXPECT_THAT(Places<ChartMarker>()[0].Center().y, DoubleNear(Plot().height / 2, 1));
    EXPECT_THAT(Labels<YAxisVisual>(), ElementsAre("8"));

    // Nowhere, if the axis ends before all of them.
    for (const char* bound : {"Minimum='100'", "Maximum='5'"}) {
        // The values are 10 and 20, so a minimum of 100 or a maximum of 5 shuts out both.
        ShowItems("<XYChart.YAxes><XYDoubleAxis " + std::string(bound) + "/></XYChart.YAxes><ScatterSeries/>",
                  {{0, 10}, {5, 20}});
        EXPECT_THAT(Places<ChartMarker>(), IsEmpty()) << bound;
    }
}

TEST_F(AxisTest, StandsAtAnyEdgeAndInAnyNumber) {
    Show(
        "<XYChart.XAxes><XYDoubleAxis Position='FarEdge' Title='Above'/></XYChart.XAxes>"
        "<XYChart.YAxes><XYDoubleAxis/><XYDoubleAxis Position='FarEdge'/><XYDoubleAxis Position='FarEdge'/></XYChart.YAxes>"
        "<LineSeries ItemsSource='1;2;3'/>");
    Rect plot = Plot();
    // With the X axis at the far edge, nothing takes room below the plot.
    EXPECT_GT(plot.Bottom(), 290);
    auto visuals = platform::VisualTreeHelper::GetAllDescendants<AxisVisual>(*chart);
    // The X axis comes first, then the Y axes as declared.
    ASSERT_EQ(visuals.size(), 4u);
    EXPECT_THAT(PlaceOf(*visuals[0]).Bottom(), DoubleNear(plot.y, 0.5));
    EXPECT_THAT(TextsIn(*visuals[0]), testing::Contains("Above"));
    EXPECT_THAT(PlaceOf(*visuals[1]).Right(), DoubleNear(plot.x, 0.5));
    // The last one lies next to the plot.
    EXPECT_THAT(PlaceOf(*visuals[3]).x, DoubleNear(plot.Right(), 0.5));
    // Of the two at the far edge, the one declared first stands further out.
    EXPECT_GT(PlaceOf(*visuals[2]).x, PlaceOf(*visuals[3]).x);
}

TEST_F(AxisTest, ServesTheSeriesThatNameIt) {
    Show(
        "<XYChart.YAxes><XYDoubleAxis/><XYDoubleAxis Position='FarEdge'/></XYChart.YAxes>"
        "<LineSeries ItemsSource='1;2;3'/><LineSeries ItemsSource='1000;3000'/>");
    // Until here neither series names an axis. The second moves to the other one, which then has
    // to scale by its values alone.
    chart->Series()[1]->SetYAxis(chart->YAxes()[1]);
    host.RunUntilIdle();
    // On a shared axis the top label would follow the 3000, and "3" could not be the last.
    EXPECT_EQ(Labels<YAxisVisual>(0).back(), "3");
    EXPECT_EQ(Labels<YAxisVisual>(1).back(), "3000");
}

TEST_F(AxisTest, MarksItsRangesAcrossThePlot) {
    Show(
        "<XYChart.XAxes><XYDoubleAxis><XYRange Minimum='1' Maximum='2'/></XYDoubleAxis></XYChart.XAxes>"
        "<LineSeries ItemsSource='1;2;3;1;2'/>");
    auto bands = Places<platform::Border>();
    ASSERT_EQ(bands.size(), 1u);
    double width = Plot().width;
    // Without an XPath, X counts the items: five of them run from 0 to 4. The range from 1 to 2
    // thus begins after a quarter of the width and is a quarter wide; up to 3 it takes half.
    EXPECT_THAT(bands[0].x, DoubleNear(width / 4, 1));
    EXPECT_THAT(bands[0].width, DoubleNear(width / 4, 1));
    EXPECT_THAT(bands[0].height, DoubleNear(Plot().height, 1));
    chart->XAxes()[0]->Ranges()[0]->SetMaximum(u"3");
    host.RunUntilIdle();
    EXPECT_THAT(Places<platform::Border>()[0].width, DoubleNear(width / 2, 1));
}

TEST_F(AxisTest, AsksFunctionsForLabelsGroupsAndOrder) {
    ShowItems("<XYChart.XAxes><XYGroupedAxis/></XYChart.XAxes><BarSeries/>", {{u"a", 1}, {u"B", 2}, {u"A", 4}});
    auto axis = base::As<XYGroupedAxis>(chart->XAxes()[0]);
    // Makes "a" and "A" one group, whose values add up to 5, beside "B" with 2.
    auto lower = [](const Value& value) { return base::Culture::Invariant().ToLower(value.As<std::u16string>()); };
    axis->SetGroupingFunc(Make<XYGroupedAxis::GroupingFunction>(
        [=](const Value& group, const Value& value) { return lower(group) == lower(value); }));
    // The arguments are compared the other way round, which sorts downwards: b before a.
    axis->SetSortingFunc(Make<XYGroupedAxis::SortingFunction>(
        [=](const Value& first, const Value& second) { return lower(second).compare(lower(first)); }));
    axis->SetLabelFunc(Make<XYGroupedAxis::LabelFunction>([=](const Value& group) { return u"<" + lower(group) + u">"; }));
    host.RunUntilIdle();
    EXPECT_THAT(Labels<XAxisVisual>(), ElementsAre("<b>", "<a>"));
    auto bars = Places<platform::Border>();
    ASSERT_EQ(bars.size(), 2u);
    // The bars follow the sorted groups, so the second is a with 5 against 2 for b.
    EXPECT_THAT(bars[1].height, DoubleNear(bars[0].height * 5 / 2, 1));
}

TEST_F(AxisTest, ShowsSharesFromTheBaselineUp) {
    Show(
        "<XYChart.YAxes><XYPercentageAxis TickMajorInterval='0.5'/></XYChart.YAxes>"
        "<BarSeries StackKind='Percentage' ItemsSource='1;3'/><BarSeries StackKind='Percentage' ItemsSource='3;1'/>");
    EXPECT_THAT(Labels<YAxisVisual>(), ElementsAre("0%", "50%", "100%"));
    double height = Plot().height;
    auto bars = Places<platform::Border>();
    ASSERT_EQ(bars.size(), 4u);
    // Bars come series by series, so 0 and 2 share the first category, with 1 and 3 of a whole of
    // 4. The first takes the lower quarter, and the other stands on it and reaches the top.
    EXPECT_THAT(bars[0].height, DoubleNear(height / 4, 1));
    EXPECT_THAT(bars[0].Bottom(), DoubleNear(height, 1));
    EXPECT_THAT(bars[2].height, DoubleNear(height * 3 / 4, 1));
    EXPECT_THAT(bars[2].y, DoubleNear(0, 1));
}

}  // namespace
}  // namespace veltramond::charts
