/*
 * Shows bar, line, area and scatter series and checks where their bars, markers, paths and labels
 * end up, in layout units or in pixels of the picture. Tests build a chart with Show or ShowItems
 * and then read it with Places, Paths or Labels. Places are relative to the plot and come series
 * by series, so indexes run through the first series before the second. Tests about display
 * scaling make a host of their own, since the shared one has a single scale. Changes to a shown
 * chart need host.RunUntilIdle before they can be read.
 */
#include "veltramond/base/date_time.h"
#include "veltramond/charts/series/bar_series.h"
#include "veltramond/charts/series/line_series.h"
#include "veltramond/charts/series/scatter_series.h"
#include "veltramond/charts/series/xy_data_point.h"
#include "veltramond/charts/tests/chart_test.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/shapes.h"

#include <set>

namespace veltramond::charts {
namespace {

class SeriesTest : public ChartTest {
protected:
    // Picks one side or measure out of every place, so a whole row of bars can be matched at once.
    static std::vector<double> Get(const std::vector<Rect>& places, double Rect::*member) {
        std::vector<double> numbers;
        for (const Rect& place : places) numbers.push_back(place.*member);
        return numbers;
    }
    // Looks only inside the chart canvases, which keeps paths elsewhere in the chart, such as in
    // axes, out of the result.
    std::vector<Ref<platform::Path>> Paths() const {
        std::vector<Ref<platform::Path>> paths;
        for (const auto& layer : platform::VisualTreeHelper::GetAllDescendants<ChartCanvas>(*chart)) {
            auto found = platform::VisualTreeHelper::GetAllDescendants<platform::Path>(*layer);
            paths.insert(paths.end(), found.begin(), found.end());
        }
        return paths;
    }
};

// The Y axis has no labels or ticks, so the plot keeps the full width of 500 and five items get
// slots of exactly 100.
TEST_F(SeriesTest, BarsOfSeveralSeriesStandSideBySide) {
    Show(
        "<XYChart.YAxes><XYDoubleAxis AreLabelsVisible='False' AreMajorTicksVisible='False' AreMinorTicksVisible='False'/>"
        "</XYChart.YAxes><BarSeries ItemsSource='4;8;2;6;1'/><BarSeries ItemsSource='1;2;0;4;5'/>");
    // Slots of 100: 1 between two bars, 35 between the groups.
    auto bars = Places<platform::Border>();
    ASSERT_EQ(bars.size(), 10u);
    EXPECT_THAT(Get(bars, &Rect::width), testing::Each(32));
    // Two bars of 32 and the 1 between them make 65, which leaves 17.5 on each side, rounded to
    // 18. The second bar then starts at 18 + 32 + 1 = 51.
    EXPECT_EQ(bars[0].x, 18);
    EXPECT_EQ(bars[5].x, 51);
    EXPECT_EQ(bars[1].x, 118);
    // A value of zero still shows.
    EXPECT_EQ(bars[7].height, 1);

    // What is hidden, or no bar, takes no room.
    chart->Series()[1]->SetVisibility(platform::Visibility::Collapsed);
    chart->Series().Add(Make<LineSeries>());
    chart->Series()[2]->SetItemsSource(u"1;2;3;4;5");
    host.RunUntilIdle();
    // With one bar series left, each bar has its slot of 100 less the gap of 1. The line series
    // must not claim a share of it.
    EXPECT_THAT(Get(Places<platform::Border>(), &Rect::width), testing::Each(99));
}

TEST_F(SeriesTest, BarsGrowFromTheBaselineInBothDirections) {
    ShowItems("<BarSeries/>", {{u"a", 10}, {u"b", -10}, {u"c", nullptr}, {u"d", u"n/a"}, {u"e", 5}});
    // Amounts of 10 and -10 span the axis evenly, so the baseline lies halfway up.
    double middle = Plot().height / 2;
    auto bars = Places<platform::Border>();
    // Null and text get no bar, yet their categories keep their labels below.
    ASSERT_EQ(bars.size(), 3u);  // no bar for what is no number, but a place
    EXPECT_THAT(bars[0].Bottom(), DoubleNear(middle, 1));
    EXPECT_THAT(bars[1].y, DoubleNear(middle, 1));
    EXPECT_THAT(Labels<XAxisVisual>(), ElementsAre("a", "b", "c", "d", "e"));

    ShowItems("<BarSeries Orientation='Vertical'/>", {{u"a", 10}, {u"b", 5}});
    bars = Places<platform::Border>();
    EXPECT_THAT(Get(bars, &Rect::x), testing::Each(0.5));  // in the middle of the axis' line
    // 10 is the largest amount, so its bar reaches across the whole plot.
    EXPECT_THAT(bars[0].width, DoubleNear(Plot().width, 1));
    EXPECT_LT(bars[0].y, bars[1].y);  // read from the top
}

TEST_F(SeriesTest, BarsShowTheSumOfTheirGroup) {
    // Also where runs of items would become one point: none of them may come from different groups.
    std::vector<std::pair<Value, Value>> items;
    // 1500 items of 1 and 1500 items of 2 alternate, giving sums of 1500 and 3000. If neighbours
    // were merged first, the two groups would mix.
    for (int i = 0; i < 3000; ++i) items.emplace_back(i % 2 ? u"odd" : u"even", i % 2 ? 2 : 1);
    for (const char* series : {"<BarSeries IsAggregationEnabled='True'/>", "<ScatterSeries IsAggregationEnabled='True'/>"}) {
        ShowItems(
            "<XYChart.YAxes><XYDoubleAxis Minimum='0' TickMajorInterval='1500'/></XYChart.YAxes>" + std::string(series),
            items);
        EXPECT_THAT(Labels<XAxisVisual>(), ElementsAre("even", "odd"));
        // With an interval of 1500 the last label shows the largest sum, so a lost or doubled item
        // would change the labels.
        EXPECT_THAT(Labels<YAxisVisual>(), ElementsAre("0", "1500", "3000"));
    }
    // Without any values the items are counted.
    ShowItems("<BarSeries/>", {{u"a", nullptr}, {u"a", nullptr}, {u"b", nullptr}});
    auto bars = Places<platform::Border>();
    ASSERT_EQ(bars.size(), 2u);
    // "a" occurs twice and "b" once, so counting makes one bar twice as high as the other.
    EXPECT_THAT(bars[0].height, DoubleNear(bars[1].height * 2, 1));
}

// The two items of "a" share a bar that shows 5 + 2 = 7, while OriginalValue still leads back to a
// sample with its category.
TEST_F(SeriesTest, BarsTellWhatTheyStandFor) {
    ShowItems(
        "<BarSeries><BarSeries.BarTemplate><DataTemplate xmlns='platform'><StackPanel>"
        "<TextBlock Text='{Binding OriginalValue.Category}'/><TextBlock Text='{Binding YValue}'/>"
        "</StackPanel></DataTemplate></BarSeries.BarTemplate></BarSeries>",
        {{u"a", 5}, {u"b", 3}, {u"a", 2}});
    std::vector<std::string> inside;
    // Texts are collected from the canvases alone, otherwise the axis labels would be among them.
    for (const auto& layer : platform::VisualTreeHelper::GetAllDescendants<ChartCanvas>(*chart)) {
        for (const auto& text : TextsIn(*layer)) inside.push_back(text);
    }
    EXPECT_THAT(inside, ElementsAre("a", "7", "b", "3"));

    ShowItems("<BarSeries/>", {{u"a", 5}, {u"b", 3}, {u"a", 2}});
    Value clicked;
    auto pressed = chart->PointerPressed().Subscribe([&](auto&, auto& arguments) {
        // The data point is the data context of whatever element was hit, so a handler finds it
        // without knowing how the bar is built.
        auto source = base::As<platform::FrameworkElement>(arguments.OriginalSource());
        clicked = base::As<XYDataPoint>(source->DataContext().Object())->OriginalValue();
    });
    // Places are relative to the plot but the pointer moves in the host, so the plot's position is
    // added.
    host.MovePointer(Places<platform::Border>()[1].Center() + Plot().Position());
    host.PressPointer();
    EXPECT_EQ(clicked.As<Ref<Sample>>()->Category(), u"b");
}

// Slots follow the calendar and not the number of items, and a bar is one slot wide less a gap of
// 1.
TEST_F(SeriesTest, GivesEachDateABarOfItsOwn) {
    using base::DateTime;
    struct Case {
        const char* name;
        std::vector<DateTime> dates;
        int slots;
    };
    std::vector<DateTime> months, workingDays;
    // Months differ in length, yet twelve of them must give twelve equal slots.
    for (int i = 0; i < 12; ++i) months.push_back(DateTime(2023, 1, 1).AddMonths(i));
    for (int i = 0; i < 12; ++i) {
        // The first of January 2024 is a Monday, so this keeps ten working days. They span twelve
        // days, and the weekend between them keeps its two empty slots.
        if (i % 7 < 5) workingDays.push_back(DateTime(2024, 1, 1).AddDays(i));
    }
    for (const auto& row :
         {Case{"months", months, 12}, Case{"working days", workingDays, 12}, Case{"one", {DateTime(2024, 1, 1)}, 1}}) {
        SCOPED_TRACE(row.name);
        std::vector<std::pair<Value, Value>> items;
        for (const auto& date : row.dates) items.emplace_back(date, 5);
        ShowItems("<BarSeries/>", items);
        auto bars = Places<platform::Border>();
        ASSERT_EQ(bars.size(), row.dates.size());
        // The slot is rounded down to whole units before the gap is taken off, which is what keeps
        // the bars equal.
        EXPECT_THAT(bars.front().width, DoubleNear(std::floor(Plot().width / row.slots) - 1, 0.1));
    }
}

// Steps of 0.1 are not exact in floating point, so this also shows that no two neighbours fall
// into one slot and none is skipped.
TEST_F(SeriesTest, ShowsABarForEachNumberAndFillsThePlot) {
    for (int count : {100, 101, 230}) {
        std::vector<std::pair<Value, Value>> items;
        for (int i = 0; i < count; ++i) items.emplace_back(i / 10.0, 5);
        ShowItems("<BarSeries/>", items);
        auto bars = Places<platform::Border>();
        ASSERT_EQ(bars.size(), count);
        EXPECT_THAT(Get(bars, &Rect::width), testing::Each(bars[0].width));
        // The row must start and end within 3 units of the plot's sides.
        EXPECT_LT(bars.front().x, 3);
        EXPECT_GT(bars.back().Right(), Plot().width - 3);
        std::set<double> distances;
        for (int i = 1; i < count; ++i) distances.insert(bars[i].x - bars[i - 1].x);
        // Slots rarely divide the width evenly; distances may differ by one unit to make up for
        // it, but widths may not.
        EXPECT_LE(*distances.rbegin() - *distances.begin(), 1);
    }
    // More of them than pixels are no longer one each, but nothing is summed up.
    ShowItems("<BarSeries/>", std::vector<std::pair<Value, Value>>(20'000, {nullptr, 5}));
    // Without a path the items are placed by their number instead of their null category.
    chart->Series()[0]->SetXPath(std::nullopt);
    host.RunUntilIdle();
    EXPECT_LE(Places<platform::Border>().size(), Plot().width + 1);
    // The top label stays at 5, the value of each item. Had the items behind one bar been added
    // up, the axis would reach further.
    EXPECT_EQ(Labels<YAxisVisual>().back(), "5");

    // What has no neighbours keeps its distance from them, and its label.
    ShowItems("<BarSeries/>", {{2, 5}, {4, 5}, {10, 5}});
    auto bars = Places<platform::Border>();
    ASSERT_EQ(bars.size(), 3u);
    // From 4 to 10 is three times as far as from 2 to 4.
    EXPECT_THAT(bars[2].x - bars[1].x, DoubleNear(3 * (bars[1].x - bars[0].x), 2));
    EXPECT_THAT(Labels<XAxisVisual>(), ElementsAre("2", "4", "10"));
    // Only who wants sums has them.
    ShowItems("<XYChart.XAxes><XYDoubleAxis SlotInterval='5'/></XYChart.XAxes><BarSeries/>", {{2, 5}, {4, 5}, {10, 5}});
    // Slots of 5 put 2 and 4 together and leave 10 alone.
    EXPECT_EQ(Places<platform::Border>().size(), 2u);
}

// At these scales a slot rarely ends on a whole pixel, and bars rounded one by one would differ in
// width. The test measures runs of bar colour along one row of pixels.
TEST_F(SeriesTest, HasEqualBarsAtEveryScale) {
    for (double scale : {1.25, 1.5, 1.75}) {
        platform::HeadlessHost scaled({503, 151}, scale);
        platform::ViewContext::Scope ownScope(scaled.View());
        auto page = base::As<XYChart>(platform::Markup::Build("<XYChart xmlns='charts'><BarSeries/></XYChart>"));
        page->Series()[0]->SetItemsSource(Make<base::ObservableCollection<double>>(std::vector<double>(90, 5)));
        scaled.SetContent(page);
        std::set<int> widths;
        int width = 0;
        for (int x = 0; x < scaled.Picture().PixelWidth(); ++x) {
            bool isBar = scaled.Picture().PixelAt(x, 80) == Color::FromRgb(0x4978B1);
            // A run is recorded at the first pixel of another colour after it, so the gaps between
            // bars separate the widths.
            if (!isBar && width > 0) widths.insert(width);
            width = isBar ? width + 1 : 0;
        }
        EXPECT_EQ(widths.size(), 1u) << scale;
    }
}

// 365 or 1500 bars on 440 units leave hardly more than a pixel or two for each, so gaps for only
// some of them would come and go with rounding.
TEST_F(SeriesTest, HasGapsBetweenAllBarsOrNone) {
    // A few of them would look like missing values. Those that are missing still show.
    for (double scale : {1.0, 1.25, 1.5}) {
        for (const char* orientation : {"Horizontal", "Vertical"}) {
            for (int count : {365, 1500}) {
                platform::HeadlessHost scaled({440, 440}, scale);
                platform::ViewContext::Scope ownScope(scaled.View());
                texts.push_back("<XYChart xmlns='charts'><BarSeries Orientation='" + std::string(orientation) +
                                "'/></XYChart>");
                auto page = base::As<XYChart>(platform::Markup::Build(texts.back()));
                std::vector<double> values(count, 5);
                // Takes out one block in the middle: 7 of 365 values or 30 of 1500, enough to be
                // seen at each scale.
                std::fill_n(values.begin() + count / 2, count / 50, Missing);
                page->Series()[0]->SetItemsSource(Make<base::ObservableCollection<double>>(values));
                scaled.SetContent(page);
                const auto& picture = scaled.Picture();
                int gaps = 0;
                bool wasBar = false;
                for (int i = 0; i < picture.PixelWidth(); ++i) {
                    // The host is square, so one middle and one loop serve both orientations; the
                    // scan runs across the bars.
                    int middle = picture.PixelWidth() / 2;
                    Color color = orientation[0] == 'H' ? picture.PixelAt(i, middle) : picture.PixelAt(middle, i);
                    bool isBar = color == Color::FromRgb(0x4978B1);
                    // Counts each change from a bar to something else. One comes from the missing
                    // block and one from the end of the last bar, hence 2.
                    gaps += wasBar && !isBar;
                    wasBar = isBar;
                }
                EXPECT_EQ(gaps, 2) << count << " at " << scale << ", " << orientation;  // and the end
            }
        }
    }
    // Who wants wide gaps has them.
    Show("<XYChart.XAxes><XYDoubleAxis BarSpacing='5'/></XYChart.XAxes><BarSeries/>");
    // 90 items leave slots of at most 5.6, so a spacing of 5 uses up nearly everything and the
    // bars keep a width of 1.
    chart->Series()[0]->SetItemsSource(Make<base::ObservableCollection<double>>(std::vector<double>(90, 5)));
    host.RunUntilIdle();
    EXPECT_THAT(Get(Places<platform::Border>(), &Rect::width), testing::Each(1));
}

// Even 0 and 0.001 must show beside the line that is drawn along the baseline, on one side of it
// or the other, at every scale.
TEST_F(SeriesTest, ShowsAPixelOfEachBarBesideTheBaseline) {
    for (double scale : {1.0, 1.25, 1.5, 2.0}) {
        platform::HeadlessHost scaled({203, 151}, scale);
        platform::ViewContext::Scope ownScope(scaled.View());
        auto page =
            base::As<XYChart>(platform::Markup::Build("<XYChart xmlns='charts' IsAxisBaselineVisible='True'><BarSeries "
                                                      "ItemsSource='0;0.001;-0.001;5;-5'/></XYChart>"));
        scaled.SetContent(page);
        const auto& picture = scaled.Picture();
        // Where the line is, and what is above and below it.
        std::set<std::string> sides;
        for (int x = 0; x < picture.PixelWidth(); ++x) {
            std::string column;
            for (int y = 0; y < picture.PixelHeight(); ++y) {
                Color color = picture.PixelAt(x, y);
                char sign = color == Color::FromRgb(0x4978B1) ? 'b' : color == Color::FromRgb(0x868E97) ? '-' : ' ';
                // A column becomes a short text from top to bottom, where equal neighbours count
                // once. A bar that stands on the line reads as " b- ", however high it is.
                if (column.empty() || column.back() != sign) column += sign;
            }
            if (column.find('b') != column.npos) sides.insert(column);
        }
        // Only these two patterns may occur: a bar directly below the line or directly above it. A
        // blank between them, or a line painted over the bar, would give another text.
        EXPECT_THAT(sides, ElementsAre(" -b ", " b- ")) << scale;
    }
}

// At this size neighbouring doubles are 256 apart, so the two numbers in the second chart are as
// close as doubles can be and still differ.
TEST_F(SeriesTest, ShowsABarForHugeNumbersThatLieCloseTogether) {
    constexpr int64_t Now = 1'700'000'000'000'000'000;
    ShowItems("<BarSeries/>", {{Now, 5}});
    EXPECT_EQ(Places<platform::Border>().size(), 1u);
    ShowItems("<BarSeries/>", {{Now, 5}, {Now + 256, 7}});
    EXPECT_EQ(Places<platform::Border>().size(), 2u);
}

// Each of the three series adds two bars, so bars 0, 2 and 4 form the first stack and 1, 3 and 5
// the second.
TEST_F(SeriesTest, StacksStandOnEachOtherWhateverIsHidden) {
    Show(
        "<BarSeries StackKind='Normal' ItemsSource='4;6'/><BarSeries StackKind='Normal' ItemsSource='4;2'/>"
        "<BarSeries StackKind='Normal' ItemsSource='8;8'/>");
    auto bars = Places<platform::Border>();
    ASSERT_EQ(bars.size(), 6u);
    // Compared without tolerance: the bottom of a bar must be the very top of the one below, or a
    // seam would show.
    EXPECT_EQ(bars[2].Bottom(), bars[0].y);
    EXPECT_EQ(bars[4].Bottom(), bars[2].y);
    // Both stacks add up to 16, so they fill the plot to its top.
    EXPECT_THAT(bars[4].y, DoubleNear(0, 1));
    chart->Series()[1]->SetVisibility(platform::Visibility::Collapsed);
    host.RunUntilIdle();
    bars = Places<platform::Border>();
    EXPECT_EQ(bars[2].Bottom(), bars[0].y);
    // Without the middle series the stacks are 12 and 14. Now the second is the highest, and its
    // upper bar is number 3.
    EXPECT_THAT(bars[3].y, DoubleNear(0, 1));
}

// Positive parts add up to 9 above the baseline and -3 hangs below it, so the plot covers 12
// units. The 4 stands on the 5 as if the -3 between them were not there.
TEST_F(SeriesTest, WhatIsNegativeInAStackHangsFromTheBaseline) {
    Show(
        "<BarSeries StackKind='Normal' ItemsSource='5'/><BarSeries StackKind='Normal' ItemsSource='-3'/>"
        "<BarSeries StackKind='Normal' ItemsSource='4'/>");
    auto bars = Places<platform::Border>();
    ASSERT_EQ(bars.size(), 3u);
    double unit = Plot().height / 12;
    // From the top, the 5 begins after the 4 units stacked on it, the -3 at the baseline after 9
    // units, and the 4 at the very top.
    EXPECT_THAT(Get(bars, &Rect::y), ElementsAre(DoubleNear(4 * unit, 1), DoubleNear(9 * unit, 1), DoubleNear(0, 1)));
    EXPECT_THAT(Get(bars, &Rect::height),
                ElementsAre(DoubleNear(5 * unit, 1), DoubleNear(3 * unit, 1), DoubleNear(4 * unit, 1)));
}

TEST_F(SeriesTest, StacksMeetWhenLongListsBecomeFewerPoints) {
    // Shows two series of different length, 1100 and 700 items of 4, both with more items than the
    // plot has pixels. Reduced separately, their points need not fall on the same items.
    auto showTwo = [&](const std::string& axes, const std::string& series) {
        Show(axes + series + series);
        for (const auto& [index, count] : {std::pair(0, 1100), std::pair(1, 700)}) {
            chart->Series()[index]->SetItemsSource(Make<base::ObservableCollection<double>>(std::vector<double>(count, 4)));
        }
        host.RunUntilIdle();
    };
    showTwo("<XYChart.YAxes><XYDoubleAxis Minimum='0' Maximum='8'/></XYChart.YAxes>", "<AreaSeries StackKind='Normal'/>");
    ASSERT_EQ(Paths().size(), 2u);
    // The second area lies between 4 and 8 on an axis up to 8, so its lower edge must be at half
    // the height throughout.
    EXPECT_THAT(Paths()[1]->Data()->Bounds().Bottom(), DoubleNear(Plot().height / 2, 1));
    // Bars are numbered, however many items each one shows.
    showTwo("<XYChart.XAxes><XYDoubleAxis SlotInterval='100'/></XYChart.XAxes>",
            "<BarSeries StackKind='Normal' IsAggregationEnabled='True'/>");
    // Slots of 100 items give 1100 / 100 = 11 and 700 / 100 = 7 bars.
    EXPECT_EQ(Places<platform::Border>().size(), 11u + 7u);
}

// Nulls at 2 and 4 split the data into a line from 0 to 1, a lone point at 3 and a line from 5 to
// 6. X runs from 0 to 6, so a value x stands at width * x / 6.
TEST_F(SeriesTest, LinesEndAtGapsAndShowPointsThatStandAlone) {
    ShowItems("<LineSeries/>", {{0, 1}, {1, 3}, {2, nullptr}, {3, 2}, {4, nullptr}, {5, 1}, {6, 2}});
    ASSERT_EQ(Paths().size(), 1u);
    auto line = Paths()[0]->Data()->Outline();
    double width = Plot().width;
    // Shows that the first part is really drawn, at its midpoint; without this the search for
    // strokes below could pass on an empty path.
    EXPECT_TRUE(line.StrokeContains({width * 0.5 / 6, Plot().height / 2}, 6));
    // Sweeps from just after the first line to just before the last one over the full height, so a
    // line bridging either gap would be hit.
    for (double x = 1.2; x < 4.8; x += 0.1) {
        for (double y = 0; y < Plot().height; y += 3) EXPECT_FALSE(line.StrokeContains({width * x / 6, y}, 4)) << x;
    }
    auto markers = Places<ChartMarker>();
    ASSERT_EQ(markers.size(), 1u);
    // The lone point would be invisible as a line, so it gets the only marker, at 3 of 6 and thus
    // in the middle.
    EXPECT_THAT(markers[0].Center().x, DoubleNear(width / 2, 1));
}

// The area and its line are separate paths. The first has no clip, while the line is cut off at
// the baseline, which lies halfway up for 1 and -1.
TEST_F(SeriesTest, AreasMayHaveTheirLineOnOneSideOfTheBaseline) {
    Show("<AreaSeries ItemsSource='1;-1' LineVisibility='Positive'/>");
    ASSERT_EQ(Paths().size(), 2u);
    EXPECT_FALSE(Paths()[0]->Clip());
    Rect side = Paths()[1]->Clip()->Bounds();
    EXPECT_THAT(side.y, DoubleNear(0, 1));
    EXPECT_THAT(side.Bottom(), DoubleNear(Plot().height / 2, 1));
}

TEST_F(SeriesTest, MarksThePointsThatItIsAskedTo) {
    using enum plotting::ChartMarkerVisibility;
    Show("<LineSeries ItemsSource='3;-1;7;2'/>");
    auto series = base::As<LineSeries>(chart->Series()[0]);
    // In 3, -1, 7 and 2, High marks the 7 and Negative the -1. Flags combine, so First with Last
    // gives two.
    for (const auto& [visibility, count] : {std::pair(None, 0u), std::pair(High, 1u), std::pair(Negative, 1u),
                                            std::pair(First | Last, 2u), std::pair(All, 4u)}) {
        series->SetMarkerVisibility(visibility);
        host.RunUntilIdle();
        EXPECT_EQ(Places<ChartMarker>().size(), count);
    }
}

// A series must follow changes to its present list and let go of the one it had before.
TEST_F(SeriesTest, FollowsItsItems) {
    auto first = Make<base::ObservableCollection<double>>(std::vector<double>{1, 2});
    auto second = Make<base::ObservableCollection<double>>(std::vector<double>{1, 2, 3});
    Show("<ScatterSeries/>");
    // A series without a source shows nothing, and that must not fail.
    EXPECT_THAT(Places<ChartMarker>(), IsEmpty());
    chart->Series()[0]->SetItemsSource(first);
    host.RunUntilIdle();
    first->Add(5);
    host.RunUntilIdle();
    EXPECT_EQ(Places<ChartMarker>().size(), 3u);
    chart->Series()[0]->SetItemsSource(second);
    host.RunUntilIdle();
    // Taken when all is drawn, so that a frame caused by the former list would show up in the
    // comparison.
    int frames = host.FrameCount();
    first->Add(5);
    host.RunUntilIdle();
    EXPECT_EQ(host.FrameCount(), frames);
    EXPECT_THROW(chart->Series()[0]->SetAggregationFactor(1.5), base::ArgumentException);
}

}  // namespace
}  // namespace veltramond::charts
