/*
 * Checks where bars stand, how wide they are and which style they get. The first two tests build a
 * chart from markup and compare the rectangles that Bars finds in it with whole numbers worked out
 * by hand. The other two read pixels of the drawn picture, as even widths at odd scales and the
 * colours of special bars show only there.
 */
#include "veltramond/microcharts/series/micro_bar_series.h"

#include "veltramond/base/date_time.h"
#include "veltramond/microcharts/tests/micro_chart_test.h"

#include <set>

namespace veltramond::microcharts {
namespace {

using MicroBarSeriesTest = MicroChartTest;

struct BarCase {
    std::string what;
    std::string chart;
    std::string series;
    std::vector<Rect> bars;
};

TEST_F(MicroBarSeriesTest, StandsOnTheBaseline) {
    // In the first case 7 units share 70 pixels, 10 for each, so the baseline is at 50. The bar of
    // 3 starts at 20 and is 31 high, not 30, because bars that go up include the row of the
    // baseline. Three slots of 30 leave bars of 29 and a gap of 1.
    const BarCase cases[] = {
        {"up and down", "", "MicroBarSeries ItemsSource='3;-2;5'", {{0, 20, 29, 31}, {30, 50, 29, 20}, {60, 0, 29, 51}}},
        {"wins and losses",
         "",
         "MicroWinLossSeries ItemsSource='3;-2;5;0'",
         {{0, 0, 21, 36}, {22, 35, 21, 35}, {44, 0, 21, 36}, {66, 35, 21, 1}}},
        {"a small loss is seen below the baseline",
         "",
         "MicroBarSeries ItemsSource='98;-1;-2'",
         {{0, 0, 29, 69}, {30, 68, 29, 2}, {60, 68, 29, 2}}},
        {"one value", "", "MicroBarSeries ItemsSource='7'", {{0, 0, 89, 70}}},
        {"equal values reach through", "", "MicroBarSeries ItemsSource='-7;-7'", {{0, 0, 44, 70}, {45, 0, 44, 70}}},
        {"nothing is a line at the bottom", "", "MicroBarSeries ItemsSource='0;0'", {{0, 69, 44, 1}, {45, 69, 44, 1}}},
        {"lying", "", "MicroBarSeries Orientation='Vertical' ItemsSource='9;-9'", {{0, 0, 46, 34}, {45, 35, 45, 34}}},
        {"cut off at the limits",
         "YAxisMinimum='0' YAxisMaximum='10'",
         "MicroBarSeries ItemsSource='5;20;-5'",
         {{0, 35, 29, 35}, {30, 0, 29, 70}}},
        {"a gap",
         "YAxisMinimum='0'",
         "MicroBarSeries XPath='X' YPath='Y' ItemsSource='{Binding}'",
         {{0, 0, 29, 70}, {60, 35, 29, 35}}},
    };
    // Only the case with the gap binds to these. The second reading has no Y, so its slot from 30
    // to 60 stays empty.
    auto readings = Make<ReadingList>(std::vector{Make<Reading>(1, 2), Make<Reading>(2, std::nullopt), Make<Reading>(3, 1)});
    for (const auto& [what, settings, series, bars] : cases) {
        SCOPED_TRACE(what);
        auto chart = Show<MicroXYChart>("MicroXYChart Width='90' Height='70' " + settings, "<m:" + series + "/>", readings);
        EXPECT_EQ(Bars(*chart), bars);
    }
}

TEST_F(MicroBarSeriesTest, HasASlotForEachCategory) {
    // Gives the left edges of the bars. The values are all 1, so only the categories make a
    // difference.
    auto show = [&](const std::vector<Value>& categories) {
        auto readings = Make<ReadingList>();
        for (const Value& category : categories) readings->Add(Make<Reading>(category, 1));
        auto chart = Show<MicroXYChart>("MicroXYChart Width='84' Height='20'",
                                        "<m:MicroBarSeries XPath='X' YPath='Y' ItemsSource='{Binding}'/>", readings);
        std::vector<double> starts;
        for (const Rect& bar : Bars(*chart)) starts.push_back(bar.x);
        return starts;
    };
    using base::DateTime;
    // 84 pixels for seven slots make 12 each. Differences such as 0.3 - 0.2 are not exactly 0.1 in
    // binary, and this must not upset the slots.
    EXPECT_EQ(show({0.1, 0.2, 0.3, 0.4, 0.5, 0.6, 0.7}), (std::vector<double>{0, 12, 24, 36, 48, 60, 72}));
    // The smallest step, 1, sets the slot: 1 to 4 needs four slots of 21, and the one for 3 stays
    // empty.
    EXPECT_EQ(show({1, 2, 4}), (std::vector<double>{0, 21, 63}));
    EXPECT_EQ(show({DateTime(2026, 2, 27), DateTime(2026, 2, 28), DateTime(2026, 3, 1)}), (std::vector<double>{0, 28, 56}));

    std::vector<Value> months;
    // The steps are 30 or 31 days long, yet the twelve months get even slots of 7 pixels.
    for (int i = 0; i < 12; ++i) months.push_back(DateTime(2025, 3, 1).AddMonths(i));
    EXPECT_EQ(show(months), (std::vector<double>{0, 7, 14, 21, 28, 35, 42, 49, 56, 63, 70, 77}));

    // More of them than pixels: none has the room that it needs, and all are seen.
    std::vector<Value> many;
    for (int i = 0; i < 500; ++i) many.push_back(i);
    EXPECT_EQ(show(many).size(), 500u);
    EXPECT_EQ(Painted(), Rect(0, 0, 84, 20));
}

TEST_F(MicroBarSeriesTest, IsEvenAtEveryScale) {
    for (double scale : {1.25, 1.5, 1.75, 2.0}) {
        platform::HeadlessHost scaled({101, 20}, scale);
        // The markup below is built for this host and its scale, not for the host of the fixture.
        platform::ViewContext::Scope ownScope(scaled.View());
        scaled.SetContent(base::As<platform::UIElement>(platform::Markup::Build(
            "<MicroXYChart xmlns='microcharts'><MicroBarSeries ItemsSource='1;1;1;1;1;1;1;1;1;1;1;1;1;1;1;1;1;1;1;1;1;1;1'/>"
            "</MicroXYChart>")));
        const auto& picture = scaled.Picture();
        // Pairs of "is a bar" and length in pixels. Equal runs fall together in the set, so two
        // entries mean one width for bars and one for gaps. A blurred edge would be a run of its
        // own and add a third.
        std::set<std::pair<bool, int>> runs;
        int start = 0;
        for (int x = 1; x < picture.PixelWidth() - 10; ++x) {
            if (picture.PixelAt(x, 10) == picture.PixelAt(x - 1, 10)) continue;
            // The run at the left edge is left out, and so is the one that the loop breaks off
            // near the right edge.
            if (start > 0) runs.insert({picture.PixelAt(start, 10) == Blue, x - start});
            start = x;
        }
        EXPECT_EQ(runs.size(), 2u) << "one for bars, one for gaps, at " << scale;
    }
}

TEST_F(MicroBarSeriesTest, GivesSpecialBarsTheirStyle) {
    auto chart = Show<MicroXYChart>("MicroXYChart Width='50' Height='40' SeriesStyleSelector='{x:Null}'", R"(
        <m:MicroXYChart.Resources>
          <Style x:Key='Red' TargetType='Rectangle'><Setter Property='Fill' Value='Red'/></Style>
          <Style x:Key='Green' TargetType='Rectangle'><Setter Property='Fill' Value='Lime'/></Style>
          <Style x:Key='Blue' TargetType='Rectangle'><Setter Property='Fill' Value='Blue'/></Style>
        </m:MicroXYChart.Resources>
        <m:MicroBarSeries ItemsSource='1;-1;5;5;-3' BarStyle='{StaticResource Blue}' BarNegativeStyle='{StaticResource Red}'
                          BarHighStyle='{StaticResource Green}'/>)");
    // Five slots of 10 pixels have their middles near these places. The values from -3 to 5 take 5
    // pixels a unit, so the baseline is at 25: row 24 lies in the bars that go up, row 28 in those
    // that go down.
    auto colors = [&] {
        std::string found;
        for (int x : {4, 14, 24, 34, 44}) {
            Color pixel = PixelAt(x, x == 14 || x == 44 ? 28 : 24);
            found += pixel.r ? 'r' : pixel.g ? 'g' : 'b';
        }
        return found;
    };
    auto series = std::static_pointer_cast<MicroBarSeries>(chart->Series()[0]);
    // With all kinds on, the last bar is both lowest and negative. Low is taken first and, having
    // no style, falls back to BarStyle, hence blue and not red. Both bars of 5 count as highest.
    const std::pair<MicroBarSeriesStyleKinds, std::string> cases[] = {
        {MicroBarSeriesStyleKinds::None, "bbbbb"},
        {MicroBarSeriesStyleKinds::Negative, "brbbr"},
        {MicroBarSeriesStyleKinds::High, "bbggb"},
        {MicroBarSeriesStyleKinds::All, "brggb"},  // the lowest has no style of its own
    };
    for (const auto& [kinds, expected] : cases) {
        series->SetBarStyleKinds(kinds);
        // The new kinds reach the picture only once the waiting work is done.
        host.RunUntilIdle();
        EXPECT_EQ(colors(), expected);
    }
}

}  // namespace
}  // namespace veltramond::microcharts
