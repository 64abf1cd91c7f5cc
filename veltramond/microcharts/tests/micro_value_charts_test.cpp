/*
 * Checks the box plot, the bullet graph and the candlestick chart. The statistics behind the box
 * plot are tested by themselves, without a window. The charts are drawn from settings in markup,
 * and their parts are told apart by color, so each expected rectangle shows how a value was placed
 * on the scale or cut off by it. Tool tips show which numbers reach the legend text.
 */
#include "veltramond/microcharts/tests/micro_chart_test.h"
#include "veltramond/microcharts/values/micro_box_plot.h"
#include "veltramond/microcharts/values/micro_bullet_graph.h"
#include "veltramond/microcharts/values/micro_candlestick_chart.h"
#include "veltramond/platform/controls/tool_tip_service.h"

namespace veltramond::microcharts {
namespace {

// Painted compares colors exactly, so softened edges stay outside the expected rectangles.
const Color Featured = Color::FromRgb(0x4978b1);
const Color Comparative = Color::FromRgb(0x1f2328);  // and medians
const Color Box = Color::FromRgb(0xa4bbd8);
const Color Whisker = Color::FromRgb(0x5c646d);  // and candles

// Tells a missing tip from an empty one, and keeps the conversion away from a null value.
std::string TipOf(const platform::UIElement& chart) {
    Value tip = platform::ToolTipService::GetToolTip(chart);
    return tip.IsNull() ? "none" : base::ToUtf8(tip.As<std::u16string>());
}

TEST(BoxPlotStatistics, SumUpNumbers) {
    struct Case {
        std::vector<double> values;
        double multiplier;
        std::vector<double> summary;  // whiskers outside, then quartiles and median
    };
    // The quartiles fit position (n + 1) / 4 from either end of the sorted values, or the mean of
    // its two neighbours if that is not whole: for six values it is 1.75, hence the mean of 1 and
    // 2. Whiskers end at the last value within the multiplier times the box's length. For 1 to 6
    // and 100 the box is 2 to 6, the limit 6 + 1.5 * 4 = 12, and 100 is left out. With 5 and 100
    // in one quartile the limit rises to 129 and 100 stays. A multiplier of zero or less puts the
    // whiskers on the box.
    const Case cases[] = {
        {{4}, 1.5, {4, 4, 4, 4, 4}},
        {{8, 2}, 1.5, {2, 2, 5, 8, 8}},
        {{5, 3, 1, 2, 4}, 1.5, {1, 1.5, 3, 4.5, 5}},
        {{1, 2, 3, 4, 5, 6, 100}, 1.5, {1, 2, 4, 6, 6}},
        {{1, 2, 3, 4, 5, 100}, 1.5, {1, 1.5, 3.5, 52.5, 100}},
        {{1, 2, 3, 4, 5, 6, 7, 8, 9, 10}, 0, {2.5, 2.5, 5.5, 8.5, 8.5}},
        {{1, 2, 3, 4, 5, 6, 7, 8}, -3, {2.5, 2.5, 4.5, 6.5, 6.5}},
    };
    for (const auto& [values, multiplier, summary] : cases) {
        BoxPlotStatistics found(values, multiplier);
        EXPECT_EQ(
            (std::vector{found.lowerWhisker, found.lowerQuartile, found.median, found.upperQuartile, found.upperWhisker}),
            summary);
    }
}

using MicroBoxPlotTest = MicroChartTest;

TEST_F(MicroBoxPlotTest, DrawsWhatIsOnItsScale) {
    struct Case {
        std::string settings;
        Rect all;
        Rect box;
    };
    const Case cases[] = {
        {"Values='1;2;3;4;5;6;100'", {1, 0, 99, 20}, {20, 0, 80, 20}},
        {"Values='1;2;3;4;5;6;100' AreOutliersVisible='True'", {1, 0, 100, 20}, {1, 0, 4, 20}},
        {"Values='2;3;x;7;8' Minimum='0' Maximum='10'", {20, 0, 61, 20}, {25, 0, 50, 20}},
        {"Values='2;3;7;8' Maximum='5'", {1, 0, 100, 20}, {17, 0, 82, 20}},
        {"Values='2;3;7;8' Minimum='20' Maximum='30' BoxStyle='{x:Null}'", Rect::Empty, Rect::Empty},
        {"Values='4'", {0, 0, 2, 20}, Rect::Empty},
        {"Values=''", Rect::Empty, Rect::Empty},
    };
    for (const auto& [settings, all, box] : cases) {
        SCOPED_TRACE(settings);
        Show<MicroBoxPlot>("MicroBoxPlot Width='101' Height='20' " + settings);
        EXPECT_EQ(Painted(), all);
        EXPECT_EQ(Painted(Box), box);
    }
    // The leading {} keeps the markup from reading the next brace as an extension. Placeholder 3
    // is the median and 8 the number of values.
    auto plot =
        Show<MicroBoxPlot>("MicroBoxPlot Width='101' Height='20' Values='1;2;3;4' LegendStringFormat='{}{3:0.0} of {8}'");
    EXPECT_EQ(TipOf(*plot), "2.5 of 4");
    auto values = Make<base::ObservableCollection<double>>(std::vector<double>{7});
    // The value is added after the list was assigned, so the plot has to listen to the list, and
    // the tip has to follow.
    plot->SetValues(values);
    values->Add(8);
    host.RunUntilIdle();
    EXPECT_EQ(TipOf(*plot), "7.5 of 2");
    plot->SetLegendStringFormat({});
    host.RunUntilIdle();
    EXPECT_EQ(TipOf(*plot), "none");
}

using MicroBulletGraphTest = MicroChartTest;

TEST_F(MicroBulletGraphTest, ComparesMeasures) {
    struct Case {
        std::string settings;
        Rect featured;
        Rect comparative;
    };
    // Without a maximum the scale ends at the largest measure, so 75 alone fills the width. Bars
    // start at zero: from -30 to 50, zero is at 30 / 80 of 100 pixels, 37.5, and 37 of them are
    // full. The featured bar takes a third of the thickness and the comparative mark two thirds.
    // Vertical bars grow from the bottom, so 6 of 12 covers the lower half.
    const Case cases[] = {
        {"FeaturedMeasureValue='75'", {0, 8, 100, 8}, Rect::Empty},
        {"FeaturedMeasureValue='NaN' Minimum='-10' Maximum='10'", Rect::Empty, Rect::Empty},
        {"FeaturedMeasureValue='50' ComparativeMeasureValue='100'", {0, 8, 50, 8}, {98, 4, 2, 16}},
        {"FeaturedMeasureValue='-30' ComparativeMeasureValue='50'", {0, 8, 37, 8}, {98, 4, 2, 16}},
        {"FeaturedMeasureValue='200' Maximum='100'", {0, 8, 100, 8}, Rect::Empty},
        {"FeaturedMeasureValue='20' Minimum='20' Maximum='40'", {1, 5, 7, 14}, Rect::Empty},  // a dot, without its soft edge
        {"FeaturedMeasureValue='5' Maximum='10' ComparativeMeasureExtent='100%' ComparativeMeasureValue='9'",
         {0, 8, 50, 8},
         {0, 4, 90, 16}},
        {"Orientation='Vertical' FeaturedMeasureValue='6' Maximum='12'", {33, 12, 34, 12}, Rect::Empty},
    };
    for (const auto& [settings, featured, comparative] : cases) {
        SCOPED_TRACE(settings);
        Show<MicroBulletGraph>("MicroBulletGraph Width='100' Height='24' " + settings);
        EXPECT_EQ(Painted(Featured), featured);
        EXPECT_EQ(Painted(Comparative), comparative);
    }
}

TEST_F(MicroBulletGraphTest, LaysShorterBandsOnLongerOnes) {
    auto graph = Show<MicroBulletGraph>(
        "MicroBulletGraph Width='100' Height='24' ThemeBaseColor='Black' LegendStringFormat='{}{0} {4} {5} {6} {7} {8}'",
        "<m:MicroQualitativeRange/><m:MicroQualitativeRange Value='50'/><m:MicroQualitativeRange Value='100'/>");
    EXPECT_EQ(TipOf(*graph), "0 100 100 50 100 0");
    // Row 1 is above both measures, so only the bands show there. The band up to 50 stands before
    // the one up to 100 in the markup; drawn in that order, it would be hidden and both pixels
    // would be equal.
    Color low = PixelAt(10, 1);
    Color high = PixelAt(90, 1);
    EXPECT_LT(low.r, high.r);
    // At 95 this band is still the shorter one, but it now reaches past x = 90.
    graph->QualitativeRanges()[1]->SetValue(95.0);
    host.RunUntilIdle();
    EXPECT_EQ(PixelAt(90, 1), low);
    graph->QualitativeRanges()[1]->SetBackground(Make<platform::SolidColorBrush>(platform::Colors::Gray));
    host.RunUntilIdle();
    EXPECT_EQ(PixelAt(90, 1), platform::Colors::Gray);
    graph->QualitativeRanges().Clear();
    host.RunUntilIdle();
    EXPECT_EQ(Painted(), Rect::Empty);
}

using MicroCandlestickChartTest = MicroChartTest;

TEST_F(MicroCandlestickChartTest, IsHollowWhenItGains) {
    struct Case {
        std::string settings;
        Rect candle;
        Rect body;
        bool isHollow;
    };
    const std::string market = "Minimum='0' Maximum='100' LowValue='10' HighValue='90' ";
    // On a scale of 0 to 100 a value is as many pixels from the bottom as it says: 10 to 90 covers
    // rows 10 to 89. An open equal to the close leaves a body one pixel high. In the case with a
    // minimum of 50, the body is below the scale and only the wick remains, one pixel wide in
    // column 4. A candle without any extent, or with NaN, is not drawn.
    const Case cases[] = {
        {market + "OpenValue='20' CloseValue='70'", {0, 10, 9, 80}, {0, 29, 9, 51}, true},
        {market + "OpenValue='70' CloseValue='20'", {0, 10, 9, 80}, {0, 29, 9, 51}, false},
        {market + "OpenValue='40' CloseValue='40'", {0, 10, 9, 80}, {0, 59, 9, 1}, false},
        {"LowValue='0' HighValue='10' OpenValue='0' CloseValue='10'", {0, 0, 9, 100}, {0, 0, 9, 100}, true},
        {"LowValue='0' HighValue='10' OpenValue='0' CloseValue='0'", {0, 0, 9, 100}, {0, 99, 9, 1}, false},
        {"Minimum='50' Maximum='100' LowValue='10' HighValue='75' OpenValue='20' CloseValue='30'",
         {4, 50, 1, 50},
         {0, 100, 9, 0},
         false},
        {"LowValue='5' HighValue='5' OpenValue='5' CloseValue='5'", Rect::Empty, Rect::Empty, false},
        {market + "OpenValue='NaN' CloseValue='70'", Rect::Empty, Rect::Empty, false},
    };
    for (const auto& [settings, candle, body, isHollow] : cases) {
        SCOPED_TRACE(settings);
        auto chart =
            Show<MicroCandlestickChart>("MicroCandlestickChart Orientation='Vertical' Width='9' Height='100' " + settings);
        EXPECT_EQ(Painted(), candle);
        // Taken from the shapes, because a body without height cannot be found by its pixels.
        auto bodies = Bars(*chart);
        EXPECT_EQ(bodies.empty() ? Rect::Empty : bodies[0], body);
        // Thinner bodies have no inside to look at. Column 4 is also that of the wick, so a hollow
        // body must not let it show through.
        if (!bodies.empty() && body.height > 2) {
            Color middle = PixelAt(4, static_cast<int>(body.Center().y));
            EXPECT_EQ(middle, isHollow ? platform::Colors::White : Whisker);
        }
    }
}

}  // namespace
}  // namespace veltramond::microcharts
