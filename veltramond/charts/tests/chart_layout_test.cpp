/*
 * Builds small charts from markup in a 500 by 300 host without a screen and checks where the
 * legend, plot, bars and axes end up and which colours the pixels get. The tests follow one path:
 * show a chart, change properties or series, let the host run until idle, then measure. Measuring
 * before the host is idle could see the old layout. Places of single elements are in the chart's
 * coordinates, while the bars found in the plot are relative to the plot's corner, so some tests
 * shift one to match the other.
 */
#include "veltramond/charts/axes/number_axes.h"
#include "veltramond/charts/palettes/series_palette_style_selector.h"
#include "veltramond/charts/series/bar_series.h"
#include "veltramond/charts/series/line_series.h"
#include "veltramond/charts/tests/chart_test.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/elements/element_painter.h"
#include "veltramond/platform/elements/stack_panel.h"

namespace veltramond::charts {
namespace {

class ChartLayoutTest : public ChartTest {
protected:
    // Fractions are cut off, not rounded. The place is in the chart's coordinates and fits the
    // picture because the chart starts at the host's corner.
    Color PixelAt(Point place) const { return host.Picture().PixelAt(static_cast<int>(place.x), static_cast<int>(place.y)); }
    std::vector<std::string> LegendTexts() const {
        // Needs a legend in the tree, as the result is dereferenced at once. Collapsed entries and
        // empty texts are left out by TextsIn.
        return TextsIn(*platform::VisualTreeHelper::GetDescendant<Legend>(*chart));
    }
};

TEST_F(ChartLayoutTest, NumbersItsSeriesAndNamesThemInTheLegend) {
    Show("<LineSeries/><LineSeries Description='Tests'/><LineSeries/>", "IsLegendVisible='True'");
    // A series without a description is named after its position counted from 1, so the third
    // stays "Series 3" although the second has a name of its own.
    EXPECT_THAT(LegendTexts(), ElementsAre("Series 1", "Tests", "Series 3"));
    // This reference keeps the series alive after its removal, so that it can be looked at and
    // inserted again.
    auto second = chart->Series()[1];
    chart->Series().RemoveAt(1);
    host.RunUntilIdle();
    EXPECT_EQ(second->Index(), -1);
    EXPECT_EQ(second->Chart(), nullptr);
    EXPECT_THAT(LegendTexts(), ElementsAre("Series 1", "Series 2"));
    // The order is now the old second, first and third. Position 1 gets collapsed and position 2
    // gets an empty description, which drops its entry, unlike a description that was not set.
    // "Tests" alone remains.
    chart->Series().Insert(0, second);
    chart->Series()[1]->SetVisibility(platform::Visibility::Collapsed);
    chart->Series()[2]->SetDescription(u"");
    host.RunUntilIdle();
    EXPECT_THAT(LegendTexts(), ElementsAre("Tests"));

    // A series that has left tells nobody of its changes.
    chart->Series().Clear();
    host.RunUntilIdle();
    // Counted after the host is idle, so that the frame for the cleared chart is not taken for one
    // that the departed series caused.
    int frames = host.FrameCount();
    second->SetItemsSource(u"1;2");
    host.RunUntilIdle();
    EXPECT_EQ(host.FrameCount(), frames);
    EXPECT_THAT(Labels<XAxisVisual>(), IsEmpty());  // and nothing is made up
}

TEST_F(ChartLayoutTest, PutsTheLegendOverThePlotOrBesideIt) {
    Show("<LineSeries ItemsSource='1;2;3' Description='Tests'/>", "IsLegendVisible='True'");
    using enum LegendHorizontalPosition;
    struct Case {
        LegendHorizontalPosition horizontal;
        LegendVerticalPosition vertical;
        bool isOver;
    };
    // The legend lies over the plot when both positions are inside. One outside position, in
    // either direction, is enough to put it beside the plot.
    for (const auto& row : {Case{RightInside, LegendVerticalPosition::TopInside, true},
                            Case{CenterInside, LegendVerticalPosition::BottomInside, true},
                            Case{RightOutside, LegendVerticalPosition::TopInside, false},
                            Case{LeftOutside, LegendVerticalPosition::CenterInside, false},
                            Case{LeftInside, LegendVerticalPosition::TopOutside, false},
                            Case{CenterInside, LegendVerticalPosition::BottomOutside, false}}) {
        chart->SetLegendHorizontalPosition(row.horizontal);
        chart->SetLegendVerticalPosition(row.vertical);
        host.RunUntilIdle();
        Rect legend = PlaceOf(*platform::VisualTreeHelper::GetDescendant<Legend>(*chart));
        // Both checks together rule out a partial overlap: the legend is either wholly within the
        // plot or does not touch it.
        EXPECT_EQ(Plot().Contains(legend), row.isOver);
        EXPECT_EQ(Plot().IntersectsWith(legend), row.isOver);
        EXPECT_TRUE(Rect(0, 0, 500, 300).Contains(legend));
    }
}

TEST_F(ChartLayoutTest, KeepsValuesClearOfTheLegend) {
    // In all three the largest value, 86, lies towards the corner where the legend stands, so
    // without the plot giving way they would meet.
    for (const char* series : {"<BarSeries ItemsSource='40;60;86' Description='Orders'/>",
                               "<LineSeries ItemsSource='40;60;86' Description='Orders'/>",
                               "<BarSeries Orientation='Vertical' ItemsSource='86;60;86' Description='Orders'/>"}) {
        Show(series, "IsLegendVisible='True'");
        // Moves the legend from the chart's coordinates to those of the plot, in which the plotter
        // and Places measure.
        Rect legend = PlaceOf(*platform::VisualTreeHelper::GetDescendant<Legend>(*chart)).Offset({-Plot().x, -Plot().y});
        EXPECT_FALSE(chart->Plotter().HasValuesIn(legend)) << series;
        EXPECT_EQ(legend.Right(), Plot().width - 8);
        for (const Rect& bar : Places<platform::Border>()) EXPECT_FALSE(bar.IntersectsWith(legend)) << series;
    }
    // Where nothing lies below it, there is no need to.
    Show("<LineSeries ItemsSource='86;60;40' Description='Orders'/>", "IsLegendVisible='True'");
    // The 86 stands at the left end here and the 40 at the right, under the legend, so the values
    // may use the full plot.
    EXPECT_EQ(chart->Plotter().PartOfValues(), Rect({}, Plot().Size()));
}

TEST_F(ChartLayoutTest, BreaksALongLegendIntoLines) {
    std::string series;
    for (int i = 0; i < 12; ++i) series += "<LineSeries ItemsSource='1;2'/>";
    Show(series, "IsLegendVisible='True' LegendVerticalPosition='TopOutside'");
    auto legend = platform::VisualTreeHelper::GetDescendant<Legend>(*chart);
    // Twelve entries do not fit side by side in 500, so they take two lines of 18, 36 in all.
    EXPECT_EQ(legend->RenderSize().height, 2 * 18);
    EXPECT_LE(legend->RenderSize().width, 500);
    EXPECT_GT(Plot().height, 200);
}

TEST_F(ChartLayoutTest, TakesAsMuchRoomAsItGets) {
    Show("<LineSeries ItemsSource='1;2;3'/>");
    auto panel = Make<platform::StackPanel>();
    // The panel replaces the chart as the host's content before it takes the chart in, as an
    // element has one parent at a time.
    host.SetContent(panel);
    panel->Children().Add(chart);
    host.RunUntilIdle();
    // A vertical panel offers its full width but no limit in height, so the chart falls back on a
    // height of its own, 200. In the horizontal panel below it is the width that falls back, on
    // 350.
    EXPECT_EQ(chart->RenderSize(), Size(500, 200));
    panel->SetOrientation(platform::Orientation::Horizontal);
    host.RunUntilIdle();
    EXPECT_EQ(chart->RenderSize(), Size(350, 300));
    chart->SetWidth(80);
    host.RunUntilIdle();
    // Even at a width of 80 the axis may not take more than half from the plot.
    EXPECT_GT(Plot().width, 40);
    // The legend gives way.
    chart->SetIsLegendVisible(true);
    chart->SetLegendHorizontalPosition(LegendHorizontalPosition::RightOutside);
    host.RunUntilIdle();
    EXPECT_GT(Plot().width, 40);
}

TEST_F(ChartLayoutTest, ShowsAnotherPaletteThemeOrFontAtOnce) {
    // The single bar reaches from 0 to the axis maximum of 1, so the centre of the plot lies
    // inside it and shows its fill.
    Show("<XYChart.YAxes><XYDoubleAxis Minimum='0' Maximum='1'/></XYChart.YAxes><BarSeries ItemsSource='1'/>");
    Point middle = Plot().Center();
    EXPECT_EQ(PixelAt(middle), Color::FromRgb(0x4978b1));
    auto selector = base::As<SeriesPaletteStyleSelector>(chart->SeriesStyleSelector());
    auto own = Make<SeriesPaletteStyleSelector>();
    chart->SetSeriesStyleSelector(own);
    // Changed after the selector was given to the chart, so the chart has to notice a change
    // inside the palette and not just a new selector.
    own->Palette()->SetKind(plotting::PaletteKind::Rainbow);
    host.RunUntilIdle();
    EXPECT_EQ(PixelAt(middle), Color::FromRgb(0xd00000));
    // A brush set for bars wins over the colour from the palette.
    own->SetBarBrushCustom(Make<platform::SolidColorBrush>(platform::Colors::Gray));
    host.RunUntilIdle();
    EXPECT_EQ(PixelAt(middle), platform::Colors::Gray);

    chart->SetRequestedTheme(platform::ElementTheme::Dark);
    // With the bar out of the way, the same pixel shows the background of the dark theme.
    base::As<BarSeries>(chart->Series()[0])->SetVisibility(platform::Visibility::Collapsed);
    host.RunUntilIdle();
    EXPECT_EQ(PixelAt(middle), Color::FromRgb(0x1E2024));

    double left = Plot().x;
    chart->SetFontSize(30);
    host.RunUntilIdle();
    // Larger labels on the y axis need more width, which pushes the left edge of the plot to the
    // right.
    EXPECT_GT(Plot().x, left + 5);
}

TEST_F(ChartLayoutTest, StandsOnTheColourBehindIt) {
    Show("<ScatterSeries ItemsSource='1;2;3' LabelVisibility='Visible'/>", "IsLegendVisible='True'");
    auto pane = Make<platform::Border>();
    host.SetContent(pane);
    pane->SetBackground(Make<platform::SolidColorBrush>(platform::Colors::Gray));
    pane->SetChild(chart);
    host.RunUntilIdle();
    const auto& picture = host.Picture();
    // Looks at every pixel, so a white background left behind the legend, the labels or the plot
    // would show up wherever it is.
    for (int y = 0; y < picture.PixelHeight(); ++y) {
        for (int x = 0; x < picture.PixelWidth(); ++x) EXPECT_NE(picture.PixelAt(x, y), platform::Colors::White);
    }
    // The middle point, 2 of 1 to 3, has its marker at the centre. A step of 20 both ways leaves
    // it and meets bare background.
    EXPECT_EQ(PixelAt(Plot().Center() + Point{20, 20}), platform::Colors::Gray);
}

TEST_F(ChartLayoutTest, IsDrawnWithoutAWindow) {
    // As a page that is only printed.
    auto page = base::As<XYChart>(
        platform::Markup::Build("<XYChart xmlns='charts' Width='200' Height='100'><BarSeries ItemsSource='1'/></XYChart>"));
    // The chart is in no host that would lay it out, so this has to happen before the picture is
    // taken.
    page->UpdateLayout();
    EXPECT_EQ(platform::ElementPainter::TakePicture(*page)->PixelAt(120, 50), Color::FromRgb(0x4978b1));
}

TEST_F(ChartLayoutTest, GoesOnInAnotherTemplate) {
    Show("<BarSeries ItemsSource='1;2'/>");
    auto bars = Places<platform::Border>();
    auto look = chart->Template();
    // First an empty template, then the former one again. The chart has to build its parts anew
    // and find its series and layout as they were.
    for (const auto& next : {decltype(look)(), look}) {
        chart->SetTemplate(next);
        host.RunUntilIdle();
    }
    EXPECT_EQ(Places<platform::Border>(), bars);
}

TEST_F(ChartLayoutTest, DrawsTheBaselineOfTheFirstSeriesThatIsSeen) {
    Show(
        "<XYChart.YAxes><XYDoubleAxis Minimum='-1' Maximum='1'/></XYChart.YAxes>"
        "<LineSeries ItemsSource='1;1'/><LineSeries ItemsSource='1;1'/>",
        "IsAxisBaselineVisible='True'");
    // The axis runs from -1 to 1, so zero is at the centre, while both lines lie at 1 on the upper
    // edge and cannot cover the baseline there.
    Point place = Plot().Center();
    EXPECT_EQ(PixelAt(place), Color::FromRgb(0x868E97));
    chart->Series()[0]->SetVisibility(platform::Visibility::Collapsed);
    host.RunUntilIdle();
    // The baseline passes to the second series once the first is collapsed, so the colour stays
    // the same.
    EXPECT_EQ(PixelAt(place), Color::FromRgb(0x868E97));
}

TEST_F(ChartLayoutTest, StripesAlternateFromEdgeToEdge) {
    Show(
        "<XYChart.YAxes><XYDoubleAxis Minimum='0' Maximum='4' TickMajorInterval='1'/></XYChart.YAxes>"
        "<LineSeries ItemsSource='0;0'/>",
        "GridStripeVisibility='Y'");
    chart->SetGridStripeBrush(Make<platform::SolidColorBrush>(platform::Colors::Gray));
    host.RunUntilIdle();
    Rect plot = Plot();
    for (int i = 0; i < 4; ++i) {
        // Samples the middle of each stripe from the top down: i = 1 gives 1.5 / 4, or 0.375 of
        // the height. Even stripes have the brush, odd ones the white background.
        Color color = PixelAt({plot.Center().x, plot.y + plot.height * (i + 0.5) / 4});
        EXPECT_EQ(color, i % 2 ? Color::FromRgb(0xFFFFFF) : platform::Colors::Gray) << i;
    }
}

}  // namespace
}  // namespace veltramond::charts
