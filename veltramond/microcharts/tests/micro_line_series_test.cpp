/*
 * Checks where line, area and scatter series paint, where they break off, how they stack and how
 * their special points are marked. The charts have fixed sizes, so the place of a value can be
 * worked out by hand: the points spread evenly over the width, and limits in the markup fix the
 * ends of an axis. Where several series or markers meet, the color of a pixel tells which one
 * covers it.
 */
#include "veltramond/microcharts/series/micro_line_series.h"

#include "veltramond/microcharts/primitives/micro_chart_marker.h"
#include "veltramond/microcharts/tests/micro_chart_test.h"
#include "veltramond/platform/markup/style.h"

namespace veltramond::microcharts {
namespace {

using MicroLineSeriesTest = MicroChartTest;

TEST_F(MicroLineSeriesTest, FillsTheChart) {
    struct Case {
        std::string what;
        std::string chart;
        std::string series;
        Rect painted;
    };
    // Semicolons separate the values, and an empty entry is a gap. For the limits, five points lie
    // 25 pixels apart and the last stretch climbs from 0 at 75 to 100 at 100. It passes the
    // minimum of 50 at 87.5, so paint begins in column 87 and is 13 wide. In the scatter case the
    // positions are 0, 1 and 2; the first is below the minimum of 1, and only the two markers at
    // the top remain, 5 pixels high.
    const Case cases[] = {
        {"a line", "", "MicroLineSeries ItemsSource='1;9;4'", {0, 0, 100, 40}},
        {"room for markers", "", "MicroLineSeries ItemsSource='1;9' MarkerVisibility='All'", {0, 0, 100, 40}},
        {"one value has its marker in the middle",
         "",
         "MicroLineSeries ItemsSource='7' MarkerVisibility='All'",
         {47, 17, 5, 5}},
        {"or is a dot", "", "MicroLineSeries ItemsSource='7'", {49, 18, 3, 3}},
        {"an area reaches down to the baseline", "YAxisMinimum='0'", "MicroAreaSeries ItemsSource='5;10'", {0, 0, 100, 40}},
        {"one value of an area is a dot, too", "", "MicroAreaSeries ItemsSource='7'", {49, 20, 3, 3}},
        {"also between gaps", "YAxisMinimum='0'", "MicroAreaSeries ItemsSource=';9;'", {49, 0, 3, 3}},
        {"below zero it hangs", "YAxisMaximum='0'", "MicroAreaSeries ItemsSource='-5;-5'", {0, 0, 100, 40}},
        {"limits cut off",
         "YAxisMaximum='100' YAxisMinimum='50'",
         "MicroAreaSeries ItemsSource='0;0;0;0;100'",
         {87, 0, 13, 40}},
        {"and leave markers out", "XAxisMinimum='1'", "MicroScatterSeries ItemsSource='3;5;5'", {0, 0, 100, 5}},
        {"nothing to show", "", "MicroLineSeries", Rect::Empty},
        {"no numbers", "", "MicroLineSeries ItemsSource='one;two'", Rect::Empty},
    };
    for (const auto& [what, settings, series, painted] : cases) {
        SCOPED_TRACE(what);
        Show<MicroXYChart>("MicroXYChart Width='100' Height='40' " + settings, "<m:" + series + "/>");
        EXPECT_EQ(Painted(), painted);
    }
    // Without any width there is no room even for a marker, and nothing may be drawn.
    Show<MicroXYChart>("MicroXYChart Width='0' Height='40'",
                       "<m:MicroLineSeries ItemsSource='1;9' MarkerVisibility='All'/>");
    EXPECT_EQ(Painted(), Rect::Empty);
}

TEST_F(MicroLineSeriesTest, IsNoThickerWhereValuesAreEqual) {
    Show<MicroXYChart>("MicroXYChart Width='100' Height='40'", "<m:MicroLineSeries ItemsSource='5;5;5'/>");
    int full = 0;
    // Only pixels that are covered completely equal Blue. A stroke of 1.5 fills one and blends the
    // rest with white, while a doubled one of 3 would fill at least two.
    for (int y = 0; y < 40; ++y) full += PixelAt(30, y) == Blue;
    EXPECT_EQ(full, 1) << "of a stroke of 1.5";
}

TEST_F(MicroLineSeriesTest, EndsAtAMissingValue) {
    auto readings = Make<ReadingList>();
    // The points are 25 pixels apart and the middle one has no value. The area therefore stops at
    // 25 and starts again at 75; if the gap were bridged, the pixel at 50 would be blue.
    for (int i = 0; i < 5; ++i) readings->Add(Make<Reading>(i, i == 2 ? std::nullopt : std::optional<double>(3)));
    Show<MicroXYChart>("MicroXYChart Width='100' Height='40'",
                       "<m:MicroAreaSeries XPath='X' YPath='Y' ItemsSource='{Binding}'/>", readings);
    EXPECT_EQ(PixelAt(10, 30), Blue);
    EXPECT_EQ(PixelAt(50, 30), platform::Colors::White);
    EXPECT_EQ(PixelAt(90, 30), Blue);
}

TEST_F(MicroLineSeriesTest, HasAnotherColorBelowTheBaseline) {
    // The scale runs from -5 to 5, so zero lies in the middle row of the 41. The line crosses it
    // halfway between the second and third points, which puts x = 10 above the baseline and x = 90
    // below.
    Show<MicroXYChart>("MicroXYChart Width='100' Height='41'",
                       "<m:MicroAreaSeries ItemsSource='5;5;-5;-5' AreaStyleKinds='Negative'/>");
    EXPECT_EQ(PixelAt(10, 10), Blue);
    EXPECT_EQ(PixelAt(90, 30), Color::FromRgb(0xb6874e));
    EXPECT_EQ(PixelAt(90, 10), platform::Colors::White);
}

TEST_F(MicroLineSeriesTest, StandsOnTheVisibleSeriesBelow) {
    const std::string series =
        "<m:MicroAreaSeries ItemsSource='1;1' StackKind='$'/><m:MicroAreaSeries ItemsSource='1;1' "
        "StackKind='$'/><m:MicroAreaSeries ItemsSource='2;2' StackKind='$'/>";
    auto show = [&](std::string kind) {
        std::string content = series;
        // Ends only because no kind contains a $ itself.
        for (size_t place; (place = content.find('$')) != content.npos;) content.replace(place, 1, kind);
        return Show<MicroXYChart>("MicroXYChart Width='40' Height='40' YAxisMinimum='0'", content);
    };
    // Stacked, the values reach 1, 2 and 4, with 10 pixels for each unit: the first series fills
    // rows 30 to 39, the second 20 to 29, the third the rest. The three samples take one row from
    // each.
    auto colors = [&] { return std::vector{PixelAt(20, 35), PixelAt(20, 25), PixelAt(20, 10)}; };
    const Color green = Color::FromRgb(0x91af53);
    const Color orange = Color::FromRgb(0xe78c41);
    auto chart = show("Normal");
    EXPECT_EQ(colors(), (std::vector{Blue, green, orange}));
    // Now 3 units share the 40 pixels, about 13 each. The second series fills the bottom up to row
    // 27 and the third everything above. Both keep their colors, as a hidden series still holds
    // its place in the palette.
    chart->Series()[0]->SetVisibility(platform::Visibility::Collapsed);
    host.RunUntilIdle();
    EXPECT_EQ(colors(), (std::vector{green, orange, orange}));
    show("Percentage");
    EXPECT_EQ(colors(), (std::vector{Blue, green, orange}));
}

TEST_F(MicroLineSeriesTest, StandsOnALongerListBelow) {
    for (std::string kind : {"Area", "Bar"}) {
        SCOPED_TRACE(kind);
        std::string series = "<m:Micro" + kind + "Series StackKind='Normal' IsAggregationEnabled='True'/>";
        auto chart = Show<MicroXYChart>("MicroXYChart Width='100' Height='40' YAxisMinimum='0'", series + series);
        // The longer one rises where the shorter one ends.
        std::vector<double> numbers(1100, 4);
        std::fill(numbers.begin() + 700, numbers.end(), 8);
        chart->Series()[0]->SetItemsSource(Make<base::ObservableCollection<double>>(numbers));
        chart->Series()[1]->SetItemsSource(Make<base::ObservableCollection<double>>(std::vector<double>(700, 4)));
        host.RunUntilIdle();
        const Color orange = Color::FromRgb(0xe78c41);
        EXPECT_EQ((std::vector{PixelAt(30, 30), PixelAt(30, 10), PixelAt(90, 10)}), (std::vector{Blue, orange, Blue}));
    }
}

TEST_F(MicroLineSeriesTest, MarksSpecialPoints) {
    // Yellow, high and low, before first and last.
    auto chart =
        Show<MicroXYChart>("MicroXYChart Width='65' Height='40'", "<m:MicroScatterSeries ItemsSource='1;5;3;9;4'/>");
    auto series = chart->Series()[0];
    // The special styles differ only in blue, from 1 to 4, and have no red. Gray and white do have
    // red, so marked reads the number of the style straight from the pixel and gives 0 for an
    // ordinary marker.
    auto styleOf = [](Color color) {
        auto brush = Make<platform::SolidColorBrush>(color);
        return Make<platform::Style>(MicroChartMarker::StaticType(),
                                     std::vector<platform::Setter>{{platform::Control::BackgroundProperty(), brush}});
    };
    series->SetMarkerStyle(styleOf(platform::Colors::Gray));
    series->SetMarkerLowStyle(styleOf(Color::FromRgb(1)));
    series->SetMarkerHighStyle(styleOf(Color::FromRgb(2)));
    series->SetMarkerFirstStyle(styleOf(Color::FromRgb(3)));
    series->SetMarkerLastStyle(styleOf(Color::FromRgb(4)));
    auto marked = [&] {
        host.RunUntilIdle();
        std::vector<int> colors;
        // The centres of the 5 pixel wide markers run from 2.5 to 62.5 in steps of 15. Each column
        // is searched from top to bottom, so the height of a point does not matter.
        for (int x : {2, 17, 32, 47, 62}) {
            int found = 0;
            for (int y = 0; y < 40; ++y) {
                if (PixelAt(x, y).r == 0) found = PixelAt(x, y).b;
            }
            colors.push_back(found);
        }
        return colors;
    };
    // Setting the styles is not enough; the kinds decide which of them apply.
    EXPECT_EQ(marked(), (std::vector{0, 0, 0, 0, 0}));
    series->SetMarkerStyleKinds(MicroChartMarkerStyleKinds::All);
    // The first point, 1, is also the lowest and shows the low style. With First alone, the same
    // point shows 3.
    EXPECT_EQ(marked(), (std::vector{1, 0, 0, 2, 4}));
    series->SetMarkerStyleKinds(MicroChartMarkerStyleKinds::First);
    EXPECT_EQ(marked(), (std::vector{3, 0, 0, 0, 0}));
}

}  // namespace
}  // namespace veltramond::microcharts
