/*
 * Checks what the chart does for its series: numbering them, following their data, reporting wrong
 * paths, drawing the baseline and ranges, and handing out palette colors. Links and refused
 * settings are checked at once, as they take effect without a layout. Whatever is drawn is read
 * after the host has run.
 */
#include "veltramond/base/log.h"
#include "veltramond/microcharts/palettes/micro_series_palette_style_selector.h"
#include "veltramond/microcharts/series/micro_bar_series.h"
#include "veltramond/microcharts/series/micro_line_series.h"
#include "veltramond/microcharts/tests/micro_chart_test.h"

namespace veltramond::microcharts {
namespace {

using MicroXYChartTest = MicroChartTest;

TEST_F(MicroXYChartTest, KnowsItsSeriesAndTheyIt) {
    auto chart = Show<MicroXYChart>("MicroXYChart Width='100' Height='40'");
    auto first = Make<MicroLineSeries>();
    auto second = Make<MicroBarSeries>();
    // The second series is added first, so the insertion has to move it from index 0 to 1, and the
    // removal back to 0. A series outside any chart has the index -1.
    chart->Series().Add(second);
    chart->Series().Insert(0, first);
    EXPECT_EQ(first->Index(), 0);
    EXPECT_EQ(second->Index(), 1);
    EXPECT_EQ(second->SeriesCount(), 2);
    chart->Series().RemoveAt(0);
    EXPECT_EQ(first->Index(), -1);
    EXPECT_EQ(first->Chart(), nullptr);
    EXPECT_EQ(second->Index(), 0);
    // The page holds a reference as well, so the chart is gone only after it has left the page and
    // the test lets go. The series outlives it and must not keep a stale pointer.
    page->Children().Clear();
    host.RunUntilIdle();
    chart.reset();
    EXPECT_EQ(second->Chart(), nullptr);
}

TEST_F(MicroXYChartTest, FollowsItsData) {
    auto values = Make<base::ObservableCollection<double>>(std::vector<double>{1, 2});
    auto chart =
        Show<MicroXYChart>("MicroXYChart Width='100' Height='40'", "<m:MicroBarSeries ItemsSource='{Binding}'/>", values);
    EXPECT_EQ(Bars(*chart).size(), 2u);
    values->Add(3);
    host.RunUntilIdle();
    EXPECT_EQ(Bars(*chart).size(), 3u);
    // The list lives on after the chart has lost it, and adding to it must not bring the bars
    // back.
    chart->SetDataContext(nullptr);
    values->Add(4);
    host.RunUntilIdle();
    EXPECT_EQ(Bars(*chart).size(), 0u);
    EXPECT_EQ(Painted(), Rect::Empty);
}

TEST_F(MicroXYChartTest, RefusesWrongSettings) {
    auto readings = Make<ReadingList>(std::vector{Make<Reading>(1, 2), Make<Reading>(2, 3)});
    auto chart = Show<MicroXYChart>("MicroXYChart Width='100' Height='40'", "<m:MicroBarSeries ItemsSource='{Binding}'/>");
    auto series = chart->Series()[0];
    // A refused value leaves the old one in place.
    EXPECT_THROW(series->SetAggregationFactor(1.5), base::ArgumentException);
    EXPECT_EQ(series->AggregationFactor(), 0.2);

    // The window is told of a wrong path, and shows everything else.
    std::string told;
    base::LogListener listener([&](const std::u16string& line) { told += base::ToUtf8(line); });
    // Placed beyond the right edge of the chart. If the wrong path stopped the layout of the page,
    // this would not appear.
    auto neighbour = base::As<platform::FrameworkElement>(
        platform::Markup::Build("<Border xmlns='platform' Canvas.Left='150' Background='Lime' Width='10' Height='10'/>"));
    page->Children().Add(neighbour);
    series->SetYPath(u"Z");
    chart->SetDataContext(readings);
    host.RunUntilIdle();
    EXPECT_NE(told.find("Could not resolve property path Z"), told.npos) << told;
    EXPECT_EQ(Painted(Color::FromRgb(0x00ff00)).width, 10);
    // Correcting the path is enough; the data are not set again.
    series->SetYPath(u"Y");
    host.RunUntilIdle();
    EXPECT_EQ(Bars(*chart).size(), 2u);
}

TEST_F(MicroXYChartTest, ShowsTheBaselineOfItsFirstVisibleSeries) {
    // Zero lies in the middle of the 41 rows, so the baseline fills one row completely and keeps
    // its exact color.
    auto chart = Show<MicroXYChart>("MicroXYChart Width='100' Height='41' IsAxisBaselineVisible='True'",
                                    "<m:MicroLineSeries ItemsSource='-4;4'/><m:MicroLineSeries ItemsSource='-4;4'/>");
    const Color gray = Color::FromRgb(0x868e97);
    EXPECT_EQ(Painted(gray).width, 100);
    chart->Series()[0]->SetVisibility(platform::Visibility::Collapsed);
    host.RunUntilIdle();
    EXPECT_EQ(Painted(gray).width, 100);
    chart->SetYAxisMinimum(1);  // the baseline is beyond
    host.RunUntilIdle();
    EXPECT_EQ(Painted(gray), Rect::Empty);
}

TEST_F(MicroXYChartTest, ShowsRanges) {
    const Color band = Color::FromRgb(0xf4f4f4);
    // The data run from 0 to 10 over 40 pixels, so 5 to 10 is the upper 20. A maximum of 15
    // stretches the axis: 10 of 15 units are 26.7 pixels, of which 26 are full. Vertical ranges
    // follow the positions 0 to 10 of the eleven values, 10 pixels each. A limit that is missing
    // or not a number leaves that side open.
    const std::pair<std::string, Rect> cases[] = {
        {"Minimum='5' Maximum='10'", {0, 0, 100, 20}},
        {"Minimum='5'", {0, 0, 100, 20}},
        {"Minimum='5' Maximum='15'", {0, 0, 100, 26}},  // the data make room
        {"Orientation='Vertical' Minimum='5'", {50, 0, 50, 40}},
        {"Orientation='Vertical' Minimum='text' Maximum='2.5'", {0, 0, 25, 40}},
    };
    for (const auto& [settings, expected] : cases) {
        SCOPED_TRACE(settings);
        Show<MicroXYChart>("MicroXYChart Width='100' Height='40' SeriesStyleSelector='{x:Null}'",
                           "<m:MicroXYChart.Ranges><m:MicroXYRange " + settings +
                               "/></m:MicroXYChart.Ranges><m:MicroAreaSeries ItemsSource='0;0;0;0;0;0;0;0;0;0;10'/>");
        EXPECT_EQ(Painted(band), expected);
    }
}

TEST_F(MicroXYChartTest, TakesItsColorsFromAPalette) {
    auto chart = Show<MicroXYChart>("MicroXYChart Width='30' Height='40'", "<m:MicroBarSeries ItemsSource='1'/>");
    auto selector = Make<MicroSeriesPaletteStyleSelector>(Make<MicroPalette>(std::vector{Color::FromRgb(0x204060)}));
    chart->SetSeriesStyleSelector(selector);
    // Only the selector is changed here, so the chart has to notice changes within it.
    auto colorFor = [&](MicroSeriesBrushKind kind) {
        selector->SetAreaBrushKind(kind);
        host.RunUntilIdle();
        return PixelAt(10, 10);
    };
    using enum MicroSeriesBrushKind;
    EXPECT_EQ(colorFor(Default), Color::FromRgb(0x204060));
    // Each channel is taken from 255: 20 becomes df, 40 bf and 60 9f.
    EXPECT_EQ(colorFor(Complement), Color::FromRgb(0xdfbf9f));
    // Half of the color over white: (0x20 + 0xff) / 2 is 0x90 when rounded up.
    EXPECT_EQ(colorFor(SemiTransparent), Color::FromRgb(0x90a0b0));
    EXPECT_NE(colorFor(DarkToLightGradient), PixelAt(10, 30));
    // A custom brush goes before the kind, which is still the gradient.
    selector->SetAreaBrushCustom(Make<platform::SolidColorBrush>(platform::Colors::Gray));
    host.RunUntilIdle();
    EXPECT_EQ(PixelAt(10, 10), platform::Colors::Gray);
    selector->SetAreaBrushCustom(nullptr);
    // This was the only color. An empty palette must fall back to the default colors, and the
    // removal must be noticed without setting the palette again.
    selector->Palette()->BaseColors()->RemoveAt(0);
    EXPECT_EQ(colorFor(Default), Blue);
    EXPECT_THROW(selector->SetPalette(nullptr), base::ArgumentNullException);
}

}  // namespace
}  // namespace veltramond::microcharts
