/*
 * Builds pie and donut charts from markup, shows them in a host of 500 by 300 and checks shares,
 * pixels, labels, clicks and the legend. A test calls ShowPie, which fills the first series with
 * samples, and then reads the visual tree or the picture. The pixel tests count on a pie centred
 * at (250, 150) with a radius of 150, which holds while no labels or legend take room. After a
 * change to a pie that is already shown, host.RunUntilIdle must run before anything is read again.
 */
#include "veltramond/charts/pies/pie_chart.h"

#include "veltramond/charts/pies/pie_slice.h"
#include "veltramond/charts/tests/chart_test.h"
#include "veltramond/platform/controls/tool_tip_service.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/shapes.h"

#include <numbers>
#include <random>

namespace veltramond::charts {
namespace {

// Keeps the latest pie, so a test may call ShowPie repeatedly; each call replaces the content of
// the host.
class PieChartTest : public ChartTest {
protected:
    /// The markup of the chart's series; the first one gets the items.
    void ShowPie(const std::string& series, const std::vector<std::pair<Value, Value>>& items,
                 const std::string& attributes = "", const std::string& kind = "PieChart") {
        std::string text = "<" + kind + " xmlns='charts' " + attributes + ">" + series + "</" + kind + ">";
        // Build gets the copy stored in texts, which lives on after this call, unlike the local
        // string.
        pie = base::As<PieChart>(platform::Markup::Build(*texts.insert(texts.end(), text)));
        // A chart without any series is a valid case, and there Series()[0] would not exist.
        if (pie->Series().Count() > 0) {
            pie->Series()[0]->SetSliceTitlePath(u"Category");
            pie->Series()[0]->SetSliceValuePath(u"Amount");
            pie->Series()[0]->SetItemsSource(Samples(items));
        }
        host.SetContent(pie);
    }
    // Slices come in the order of the visual tree, which the tests use as an index. Hidden ones
    // are left out, so an index counts only what can be seen.
    std::vector<Ref<PieSlice>> Slices() const {
        std::vector<Ref<PieSlice>> slices;
        for (const auto& slice : platform::VisualTreeHelper::GetAllDescendants<PieSlice>(*pie)) {
            if (IsShown(*slice)) slices.push_back(slice);
        }
        return slices;
    }
    std::vector<std::pair<std::string, int>> Shares() const {
        std::vector<std::pair<std::string, int>> shares;
        for (const auto& slice : Slices()) {
            // Percentage is a fraction, so 0.25 becomes 25; rounding keeps the comparison free of
            // floating point noise.
            shares.emplace_back(base::ToUtf8(slice->Title()), static_cast<int>(std::lround(slice->Percentage() * 100)));
        }
        return shares;
    }
    // Takes a place as a part of a full turn and a distance from the centre. Sine for x and minus
    // cosine for y make turn 0 point upwards and let turns run clockwise: PixelAt(0.25, 148) reads
    // (398, 150), two pixels inside the right edge.
    Color PixelAt(double turn, double distance) const {
        double angle = turn * 2 * std::numbers::pi;
        return host.Picture().PixelAt(static_cast<int>(250 + distance * std::sin(angle)),
                                      static_cast<int>(150 - distance * std::cos(angle)));
    }

    Ref<PieChart> pie;
};

// Covers which amounts get a slice and which are merged. Null, text, negative numbers and zero get
// none. The threshold is inclusive: of 5, 85 and 10, the 10 is exactly 10% and still joins the 5
// in "Other". As an absolute limit of 10, it merges 5 and 4 out of 20, which gives 45%.
TEST_F(PieChartTest, GivesEachAmountItsShare) {
    using Shares = std::vector<std::pair<std::string, int>>;
    struct Case {
        const char* series;
        std::vector<std::pair<Value, Value>> items;
        Shares shares;
    };
    for (const auto& row : {
             Case{"<PieSeries/>", {{u"a", 1}, {u"b", 3}}, {{"a", 25}, {"b", 75}}},
             Case{"<PieSeries/>", {{u"a", nullptr}, {u"b", u"n/a"}, {u"c", -5}, {u"d", 0}, {u"e", 2}}, {{"e", 100}}},
             Case{"<PieSeries OtherThreshold='0.1'/>", {{u"a", 5}, {u"b", 85}, {u"c", 10}}, {{"b", 85}, {"Other", 15}}},
             Case{"<PieSeries OtherThreshold='0.1'/>", {{u"a", 1}, {u"b", 99}}, {{"b", 99}, {"Other", 1}}},
             Case{"<PieSeries OtherThreshold='10' IsOtherThresholdPercent='False'/>",
                  {{u"a", 5}, {u"b", 11}, {u"c", 4}},
                  {{"b", 55}, {"Other", 45}}},
             Case{"<PieSeries/>", {}, {}},
             Case{"", {}, {}},
         }) {
        ShowPie(row.series, row.items);
        EXPECT_EQ(Shares(row.shares), this->Shares());
    }
}

// With amounts of 5, 85 and 10 the merged slice comes last, so "b" fills the first 0.85 of the
// turn and "Other" the rest up to the top.
TEST_F(PieChartTest, SlicesTellWhatTheyStandFor) {
    ShowPie("<PieSeries OtherThreshold='0.1'/>", {{u"a", 5}, {u"b", 85}, {u"c", 10}});
    std::vector<Value> clicked;
    auto pressed = pie->PointerPressed().Subscribe([&](auto&, auto& arguments) {
        auto slice = base::As<PieSlice>(arguments.OriginalSource());
        // Assigning drops what the former click left; the categories of the slice's items then
        // follow its values.
        clicked.assign(slice->Values()->begin(), slice->Values()->end());
        for (const Value& item : *slice->OriginalItems()) clicked.push_back(base::As<Sample>(item.Object())->Category());
    });
    auto click = [&](Point place) {
        host.MovePointer(place);
        host.PressPointer();
        host.ReleasePointer();
    };
    // 50 pixels right of the centre is a quarter of a turn, inside "b".
    click({300, 150});
    EXPECT_THAT(clicked, ElementsAre(85.0, u"b"));
    // 20 left of and 70 above the centre is about 0.96 of a turn, so this hits "Other", which must
    // still name both of its items.
    click({230, 80});
    EXPECT_THAT(clicked, ElementsAre(5.0, 10.0, u"a", u"c"));
}

TEST_F(PieChartTest, HasTheGroundAndTheEdgesThatItIsGiven) {
    Color red = Color::FromRgb(0xFF0000);
    Color yellow = Color::FromRgb(0xFFFF00);
    ShowPie("<PieSeries/>", {{u"a", 1}, {u"b", 1}}, "Background='Yellow'");
    // The corner lies outside the circle, so only the chart's background can colour it.
    EXPECT_EQ(host.Picture().PixelAt(5, 5), yellow);
    EXPECT_NE(PixelAt(0, 70), red);
    pie->SetBorderBrush(Make<platform::SolidColorBrush>(red));
    pie->SetBorderThickness(platform::Thickness(6));
    host.RunUntilIdle();
    // At this distance 0.005 of a turn is about 2 pixels beside the edge between the slices,
    // within a border of 6.
    EXPECT_EQ(PixelAt(0.005, 70), red);
    EXPECT_EQ(PixelAt(0.25, 148), red);
}

// The amounts 1, 1 and 2 put the edges at 0.25 and 0.5 of the turn. Half of the radius of 150 is
// hole, so a distance of 70 is white and 80 is already blue.
TEST_F(PieChartTest, RunsClockwiseFromTheTopAroundItsHole) {
    ShowPie("<PieSeries/>", {{u"a", 1}, {u"b", 1}, {u"c", 2}}, "HoleRadiusPercentage='0.5'", "DonutChart");
    Color blue = Color::FromRgb(0x4978b1);
    EXPECT_EQ(PixelAt(0.12, 100), blue);
    EXPECT_NE(PixelAt(0.3, 100), blue);
    EXPECT_EQ(PixelAt(0.3, 100), PixelAt(0.45, 100));
    EXPECT_EQ(PixelAt(0.12, 70), Color::FromRgb(0xFFFFFF));
    EXPECT_EQ(PixelAt(0.12, 80), blue);

    // A single item has to give a closed ring, coloured up to 0.99 of the turn and with the hole
    // still open.
    pie->Series()[0]->SetItemsSource(Samples({{u"all", 1}}));
    host.RunUntilIdle();
    EXPECT_EQ(PixelAt(0.99, 100), blue);
    EXPECT_EQ(PixelAt(0.5, 20), Color::FromRgb(0xFFFFFF));
}

// The category of each outer item is itself a list, which ChildrenPath picks up. Both parents have
// half of the pie, and "y" has 3 of 4 within its half, hence 0.375.
TEST_F(PieChartTest, ShowsItemsOfItemsInARingOfTheirOwn) {
    ShowPie(
        "<PieSeries ChildrenPath='Category' ChildSliceValuePath='Amount' ChildSliceTitlePath='Category' "
        "ChildrenLength='3'/>",
        {{Samples({{u"x", 1}, {u"y", 3}}), 1}, {Samples({{u"z", 9}}), 1}});
    auto slices = Slices();
    // Two parents come first, then "x", "y" and "z", which makes "y" number 3.
    ASSERT_EQ(slices.size(), 5u);
    EXPECT_EQ(slices[3]->Title(), u"y");
    EXPECT_DOUBLE_EQ(slices[3]->Percentage(), 0.375);
    // The inner ring has a quarter of the radius.
    EXPECT_THAT(slices[0]->PathData()->Bounds().height, DoubleNear(75, 1));
    // "z" fills a whole half of the outer ring, so it is as high as the full pie.
    EXPECT_THAT(slices[4]->PathData()->Bounds().height, DoubleNear(300, 2));
}

TEST_F(PieChartTest, LabelsItsSlicesWhereThereIsRoom) {
    // The leading {} keeps markup from taking the braces for an extension. In the format {1} is
    // the amount and {2} the title.
    ShowPie("<PieSeries AreLabelsVisible='True' SliceToolTipFormat='{}{2}: {1}'/>", {{u"a", 97}, {u"b", 2}, {u"c", 1}});
    EXPECT_THAT(TextsIn(*pie), ElementsAre("97%"));
    EXPECT_EQ(platform::ToolTipService::GetToolTip(*Slices()[1]), Value(u"b: 2"));

    // In a column they keep apart, and the smallest give way.
    std::mt19937 random(1);
    // The fixed seed repeats the same amounts, from 1 to 20, in every run. Up to 20 labels must
    // all be shown, while 60 must not all fit.
    for (int count : {2, 7, 20, 60}) {
        std::vector<std::pair<Value, Value>> items;
        for (int i = 0; i < count; ++i) items.emplace_back(base::FromUtf8(std::to_string(i)), 1 + random() % 20 * 1.0);
        ShowPie("<PieSeries AreLabelsVisible='True' LabelPosition='Sides' SliceLabelFormat='{}{2}: {0:P0}'/>", items);
        std::vector<Rect> places;
        for (const auto& text : platform::VisualTreeHelper::GetAllDescendants<platform::TextBlock>(*pie)) {
            if (!IsShown(*text)) continue;
            Rect place = text->TransformToVisual(pie.get()).TransformBounds(Rect({}, text->RenderSize()));
            EXPECT_TRUE(Rect(0, 0, 500, 300).Contains(place));
            // Half a pixel is taken off each side, so labels that merely touch do not count as
            // overlapping.
            for (const Rect& other : places) EXPECT_TRUE(place.Inflate(-0.5, -0.5).Intersect(other).IsEmpty());
            places.push_back(place);
        }
        EXPECT_EQ(places.size() == static_cast<size_t>(count), count <= 20);
    }
}

// Ten tiny slices crowd together right of the top, less than 5% of the turn in all, so their lines
// have to reach labels without crossing the large slice.
TEST_F(PieChartTest, LeadsLinesAroundThePie) {
    std::vector<std::pair<Value, Value>> items;
    for (int i = 0; i < 10; ++i) items.emplace_back(u"Small", 1);
    items.emplace_back(u"Large", 200);
    ShowPie("<PieSeries AreLabelsVisible='True' LabelPosition='Sides'/>", items);
    Rect slice = Slices().back()->PathData()->Bounds();  // nearly all of the pie
    Ref<platform::Path> lines;
    for (const auto& path : platform::VisualTreeHelper::GetAllDescendants<platform::Path>(*pie)) {
        // The leader lines are the path that has data but no fill.
        if (path->Data() && !path->Fill()) lines = path;
    }
    ASSERT_TRUE(lines);
    // Walks around a circle 3 pixels inside the edge, in steps of at most 1.5 pixels, and expects
    // no line there.
    for (double angle = 0; angle < 2 * std::numbers::pi; angle += 0.01) {
        double distance = slice.height / 2 - 3;
        Point place = slice.Center() + Point{distance * std::cos(angle), distance * std::sin(angle)};
        EXPECT_FALSE(lines->Data()->Outline().StrokeContains(place, 1)) << angle;
    }
}

TEST_F(PieChartTest, ShortensOnlyLongTitles) {
    ShowPie("<PieSeries AreLabelsVisible='True' LabelPosition='Sides' SliceLabelFormat='{}{2}'/>",
            {{std::u16string(200, u'x'), 1}, {u"short", 1}, {std::u16string(200, u'y'), 1}});
    EXPECT_EQ(TextsIn(*pie).size(), 3u);
    for (const auto& text : platform::VisualTreeHelper::GetAllDescendants<platform::TextBlock>(*pie)) {
        if (!IsShown(*text)) continue;
        EXPECT_TRUE(
            Rect(0, 0, 500, 300).Contains(text->TransformToVisual(pie.get()).TransformBounds(Rect({}, text->RenderSize()))));
        // Comparing two truths checks both ways: long titles must be trimmed and the short one
        // must not.
        EXPECT_EQ(text->TextTrimming() != platform::TextTrimming::None, text->Text() != u"short");
    }
    // A third of the pie, from the top clockwise, is 1.5 radii high, so this asks for a radius
    // above 53 despite the long labels.
    EXPECT_GT(Slices()[0]->PathData()->Bounds().height, 80);
}

TEST_F(PieChartTest, NamesItsSlicesInTheLegend) {
    ShowPie("<PieSeries/>", {{u"a", 1}, {u"b", 3}}, "IsLegendVisible='True'");
    auto legend = platform::VisualTreeHelper::GetDescendant<Legend>(*pie);
    EXPECT_THAT(TextsIn(*legend), ElementsAre("a", "b"));
    auto keys = platform::VisualTreeHelper::GetAllDescendants<ChartMarker>(*legend);
    ASSERT_EQ(keys.size(), 2u);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(keys[i]->Background(), Slices()[i]->Background());

    // Where there are more of them than the pie is high, the room above it is used.
    std::vector<std::pair<Value, Value>> many;
    for (int i = 0; i < 13; ++i) many.emplace_back(u"A longer name", 1);
    ShowPie("<PieSeries/>", many, "IsLegendVisible='True' Width='300' Height='240'");
    legend = platform::VisualTreeHelper::GetDescendant<Legend>(*pie);
    Rect place = legend->TransformToVisual(pie.get()).TransformBounds(Rect({}, legend->RenderSize()));
    EXPECT_TRUE(Rect(0, 0, 300, 240).Contains(place)) << place.y << " " << place.height;

    // The series is held here so that it can still be changed after its removal.
    auto former = pie->Series()[0];
    pie->Series().Clear();
    host.RunUntilIdle();
    EXPECT_THAT(Slices(), IsEmpty());
    // The count is taken at rest; a removed series that still had a hold on the chart would cause
    // another frame below.
    int frames = host.FrameCount();
    former->SetLength(3);
    host.RunUntilIdle();
    EXPECT_EQ(host.FrameCount(), frames);
}

}  // namespace
}  // namespace veltramond::charts
