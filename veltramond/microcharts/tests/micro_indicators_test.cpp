/*
 * Checks three small displays of single values: a cell that tells a number by its color or size, a
 * row of segments that commands count up and down, and an indicator that compares a value with an
 * origin. Each is set by markup, properties or commands, and the result is read from pixels, from
 * the segments in the visual tree or from the state of the commands.
 */
#include "veltramond/microcharts/primitives/micro_chart_marker.h"
#include "veltramond/microcharts/tests/micro_chart_test.h"
#include "veltramond/microcharts/values/micro_heat_map_presenter.h"
#include "veltramond/microcharts/values/micro_segment_chart.h"
#include "veltramond/microcharts/values/micro_trend_indicator.h"
#include "veltramond/ui/elements/framework_element_extensions.h"
#include "veltramond/ui/input/delegate_command.h"

namespace veltramond::microcharts {
namespace {

using MicroIndicatorsTest = MicroChartTest;

TEST_F(MicroIndicatorsTest, HeatMapTellsAValueByColor) {
    const std::string stops = "<m:MicroHeatMapPresenter.GradientStops><m:GradientStopCollection>";
    const std::string end = "</m:GradientStopCollection></m:MicroHeatMapPresenter.GradientStops>";
    // The higher offset comes first on purpose: the order in the markup must not matter.
    const std::string redToBlue =
        stops + "<GradientStop Color='Blue' Offset='0.8'/><GradientStop Color='Red' Offset='0.2'/>" + end;
    struct Case {
        std::string settings;
        std::string content;
        Color color;
    };
    // 0.35 is a quarter of the way from 0.2 to 0.8, so red is 255 * 0.75 = 191 (bf) and blue 255 *
    // 0.25 = 63 (3f), both rounded down. Values outside the stops or the scale take the nearest
    // stop, and a scale without extent counts as its low end. A missing or empty collection gives
    // black, while NaN leaves the cell unpainted.
    const Case cases[] = {
        {"ColorValue='0.35'", redToBlue, Color::FromRgb(0xbf003f)},
        {"ColorValue='0.1'", redToBlue, Color::FromRgb(0xff0000)},
        {"ColorValue='500' ColorMaximum='100'", redToBlue, Color::FromRgb(0x0000ff)},
        {"ColorValue='5' ColorMinimum='5' ColorMaximum='5'", redToBlue, Color::FromRgb(0xff0000)},
        {"", stops + "<GradientStop Color='Lime' Offset='0.8'/>" + end, Color::FromRgb(0x00ff00)},
        {"", stops + end, platform::Colors::Black},
        {"GradientStops='{x:Null}'", "", platform::Colors::Black},
        {"ColorValue='1'", "", Color::FromRgb(0x1d3a5c)},
        {"ColorValue='NaN'", "", platform::Colors::White},
    };
    for (const auto& [settings, content, color] : cases) {
        SCOPED_TRACE(settings + content);
        Show<MicroHeatMapPresenter>("MicroHeatMapPresenter Width='20' Height='20' " + settings, content);
        EXPECT_EQ(PixelAt(10, 10), color);
    }
}

TEST_F(MicroIndicatorsTest, HeatMapTellsAnotherValueBySize) {
    auto cell =
        Show<MicroHeatMapPresenter>("MicroHeatMapPresenter Width='20' Height='20' IsSizingEnabled='True' SizeMaximum='10'");
    // 5 of 10 is half of the 20 pixels, centred with 5 on each side. 4.7 would be 9.4 pixels and
    // is expected to touch the same 10. Values above the maximum stop at the full cell.
    const std::pair<double, Rect> cases[] = {
        {5, {5, 5, 10, 10}}, {4.7, {5, 5, 10, 10}}, {0, Rect::Empty}, {99, {0, 0, 20, 20}}};
    for (const auto& [value, expected] : cases) {
        cell->SetSizeValue(value);
        host.RunUntilIdle();
        EXPECT_EQ(Painted(), expected);
    }
    cell->SetIsSizingEnabled(false);
    host.RunUntilIdle();
    EXPECT_EQ(Painted(), Rect(0, 0, 20, 20));
}

TEST_F(MicroIndicatorsTest, SegmentsAreCountedByCommands) {
    auto chart = Show<MicroSegmentChart>("MicroSegmentChart Total='5'");
    // Searched anew on each call, because a new Total adds or removes segments.
    auto segments = [&] { return ui::VisualTreeHelperExtended::GetAllDescendants<MicroSegmentChartItem>(*chart); };
    // Runs the host first, so that the segments have caught up with the properties. The length of
    // the text is the number of segments.
    auto highlighted = [&] {
        host.RunUntilIdle();
        std::string found;
        for (const auto& segment : segments()) found += segment->IsHighlighted() ? "x" : "-";
        return found;
    };
    // Buttons ask CanExecute again when this event is raised, so the step from 0 to 1 has to raise
    // it.
    int announced = 0;
    auto listening = chart->DecreaseCommand()->CanExecuteChanged().Subscribe([&](auto&, auto) { ++announced; });
    EXPECT_EQ(highlighted(), "-----");
    EXPECT_EQ(Painted(), Rect(0, 0, 58, 10));
    EXPECT_FALSE(chart->DecreaseCommand()->CanExecute());
    chart->IncreaseCommand()->Execute();
    EXPECT_EQ(highlighted(), "x----");
    EXPECT_EQ(PixelAt(5, 5), Blue);
    EXPECT_EQ(announced, 1) << "a button would stay disabled";
    EXPECT_TRUE(chart->DecreaseCommand()->CanExecute());

    // A value beyond the total lights all five segments, and the next decrease counts from 5, not
    // from 12.
    chart->SetValue(12);
    EXPECT_EQ(highlighted(), "xxxxx");
    EXPECT_FALSE(chart->IncreaseCommand()->CanExecute());
    chart->DecreaseCommand()->Execute();
    EXPECT_EQ(chart->Value(), 4);

    // The binding brings in the value of a new chart, and one increase makes it 1. The later 5
    // from the source must still arrive, so a command may change the value but not replace the
    // binding.
    auto source = Make<MicroSegmentChart>();
    ui::FrameworkElementExtensions::BindToProperty(*chart, MicroSegmentChart::ValueProperty(), source,
                                                   MicroSegmentChart::ValueProperty());
    chart->IncreaseCommand()->Execute();
    EXPECT_EQ(chart->Value(), 1);
    source->SetValue(5);
    EXPECT_EQ(chart->Value(), 5) << "the button ends the host's binding";

    // Segments that remain must be the same objects, not new ones. Their data contexts count from
    // 1.
    auto first = segments()[0];
    chart->SetTotal(2);
    EXPECT_EQ(highlighted(), "xx");
    EXPECT_EQ(segments()[0], first);
    EXPECT_EQ(segments()[1]->DataContext(), Value(2));
    chart->SetTotal(-1);
    EXPECT_EQ(highlighted(), "");
    // Segments are real elements in the tree, so their number is limited to 1000 whatever the
    // total.
    chart->SetTotal(2'000'000'000);
    EXPECT_EQ(highlighted().size(), 1000u) << "it would take all memory";
}

TEST_F(MicroIndicatorsTest, TrendComparesWithTheOrigin) {
    auto trend = Show<MicroTrendIndicator>("MicroTrendIndicator OriginValue='1'");
    // A difference of 1e-15 still counts as equal. NaN takes the color of a value below the
    // origin.
    const std::pair<double, uint32_t> cases[] = {
        {1, 0x5c646d}, {1 + 1e-15, 0x5c646d}, {2, 0x1a7f37}, {0, 0xb3261e}, {NAN, 0xb3261e}};
    for (const auto& [value, color] : cases) {
        trend->SetValue(value);
        host.RunUntilIdle();
        EXPECT_EQ(PixelAt(6, 5), Color::FromRgb(color)) << value;
    }
}

}  // namespace
}  // namespace veltramond::microcharts
