/*
 * Checks which data point labels are visible, what they say and where they stand: beside bars,
 * inside stacked parts, clear of each other, and near the pointer. The tests show a chart, move
 * the pointer or change a series, and then read the visible labels with their places. Those places
 * are in the chart's coordinates, whereas the bars from Places are relative to the plot, so
 * comparisons between them add the plot's corner.
 */
#include "veltramond/charts/labels/data_point_label.h"
#include "veltramond/charts/series/bar_series.h"
#include "veltramond/charts/series/line_series.h"
#include "veltramond/charts/tests/chart_test.h"
#include "veltramond/platform/elements/border.h"

#include <random>

namespace veltramond::charts {
namespace {

class DataPointLabelsTest : public ChartTest {
protected:
    // Keeps the order of the visual tree, which is not that of the places on the screen. Tests
    // that need the latter sort for themselves.
    std::vector<std::pair<std::string, Rect>> Shown() const {
        std::vector<std::pair<std::string, Rect>> labels;
        for (const auto& label : platform::VisualTreeHelper::GetAllDescendants<DataPointLabel>(*chart)) {
            if (IsShown(*label)) labels.emplace_back(base::ToUtf8(label->Text()), PlaceOf(*label));
        }
        return labels;
    }
    std::vector<std::string> ShownTexts() const {
        std::vector<std::string> texts;
        for (const auto& [text, place] : Shown()) texts.push_back(text);
        return texts;
    }
};

TEST_F(DataPointLabelsTest, StandAwayFromTheBaseline) {
    // In the format, {0} is the value and {1} the category, which makes "a: 10". The empty braces
    // in front let the text begin with a brace without being read as a markup extension.
    ShowItems("<BarSeries LabelVisibility='Visible' LabelFormat='{}{1}: {0}'/>", {{u"a", 10}, {u"b", -10}});
    auto labels = Shown();
    auto bars = Places<platform::Border>();
    ASSERT_EQ(labels.size(), 2u);
    EXPECT_EQ(labels[0].first, "a: 10");
    // The plot makes room for them.
    EXPECT_THAT(bars[0].y + Plot().y - labels[0].second.Bottom(), DoubleNear(10, 1));
    EXPECT_GE(labels[0].second.y, Plot().y);
    // The bar for -10 hangs down from the baseline, so its label stands 10 below the lower end and
    // not above the bar.
    EXPECT_THAT(labels[1].second.y - bars[1].Bottom() - Plot().y, DoubleNear(10, 1));

    // The bar for 0 has no length to tell a direction from, and yet its label must stand to the
    // right like that of 10.
    ShowItems("<BarSeries Orientation='Vertical' LabelVisibility='Visible'/>", {{u"a", 10}, {u"b", 0}});
    labels = Shown();
    bars = Places<platform::Border>();
    for (int i = 0; i < 2; ++i) EXPECT_GE(labels[i].second.x, bars[i].Right() + Plot().x);
}

TEST_F(DataPointLabelsTest, OfAStackStandInTheirOwnParts) {
    for (const char* series : {"<BarSeries StackKind='Normal' LabelVisibility='Visible' ItemsSource='",
                               "<AreaSeries StackKind='Normal' LabelVisibility='Visible' ItemsSource='"}) {
        std::string start = series;
        // The first category stacks 50, 2 and 40, the second 40, 30 and 30, which sums to 100 and
        // sets the top of the axis. The part for 2 is a fiftieth of a plot less than 300 high, so
        // under 6, too low for a label.
        Show(start + "50;40'/>" + start + "2;30'/>" + start + "40;30'/>");
        auto labels = Shown();
        ASSERT_EQ(labels.size(), 5u) << "2 has no room";
        // Turns a value from 0 to 100 into a y in the chart, where y grows downwards: 25 lies a
        // quarter of the plot's height above its bottom.
        auto heightOf = [&](double value) { return Plot().Bottom() - value / 100 * Plot().height; };
        EXPECT_EQ(labels[0].first, "50");
        EXPECT_THAT(labels[0].second.Center().y, DoubleNear(heightOf(25), 2));
        EXPECT_EQ(labels[2].first, "30");
        // Labels come series by series. The third is the 30 upon the 40 of the second category,
        // from 40 to 70 with its middle at 55. The fourth is the 40 upon 50 + 2, from 52 to 92
        // with its middle at 72.
        EXPECT_THAT(labels[2].second.Center().y, DoubleNear(heightOf(55), 2));
        EXPECT_EQ(labels[3].first, "40");
        EXPECT_THAT(labels[3].second.Center().y, DoubleNear(heightOf(72), 2));
    }
}

TEST_F(DataPointLabelsTest, OfOneCategoryMakeWayForEachOther) {
    Show(
        "<XYChart.YAxes><XYDoubleAxis Minimum='0' Maximum='10'/></XYChart.YAxes>"
        "<LineSeries ItemsSource='5;5;5' LabelVisibility='Visible'/><LineSeries ItemsSource='4.9;2;5' "
        "LabelVisibility='Visible'/>"
        "<LineSeries ItemsSource='5;9;5' LabelVisibility='Visible'/>");
    auto labels = Shown();
    // In the first and last category the three points coincide or nearly do. Still all nine labels
    // must be shown, so hiding one is no way to avoid an overlap.
    EXPECT_EQ(labels.size(), 9u);
    for (size_t i = 0; i < labels.size(); ++i) {
        for (size_t j = 0; j < i; ++j) EXPECT_FALSE(labels[i].second.IntersectsWith(labels[j].second));
    }
}

/// People read the value of a line from the label that stands where its point does among the others.
TEST_F(DataPointLabelsTest, StandInTheOrderOfTheirPoints) {
    // A fixed seed gives the same rounds in each run, so a failure can be repeated.
    std::mt19937 random(7);
    // EXPECT does not end a test, so the loop asks for failures itself and stops after the first
    // round that has one.
    for (int round = 0; round < 300 && !HasFailure(); ++round) {
        std::string series;
        std::vector<int> values;
        while (values.size() < 4) {
            int value = static_cast<int>(random() % 40);
            // Equal values would leave the order of their labels open, so the four must differ.
            if (std::ranges::find(values, value) != values.end()) continue;
            values.push_back(value);
            // The new value has already been counted, so in every third round it is the second
            // series that becomes a bar.
            std::string kind = round % 3 == 0 && values.size() == 2 ? "Bar" : "Line";
            series += "<" + kind + "Series LabelVisibility='PointerAxis' ItemsSource='" + std::to_string(value) + "'/>";
        }
        // The axis ends at 40 in even rounds and at 100 in odd ones, where the values crowd into
        // the lower two fifths and the labels have to move further from their points.
        Show("<XYChart.YAxes><XYDoubleAxis Minimum='0' Maximum='" + std::to_string(40 + 60 * (round % 2)) +
             "'/></XYChart.YAxes>" + series);
        host.MovePointer(Plot().Center() + Point{round % 5 * 1.0, 0});
        auto labels = Shown();
        EXPECT_EQ(labels.size(), 4u);
        // Sorted from the bottom up by turning the sign of y, to match the values sorted from
        // small to large.
        std::ranges::sort(labels, {}, [](const auto& label) { return -label.second.y; });
        std::ranges::sort(values);
        for (size_t i = 0; i < labels.size(); ++i) EXPECT_EQ(labels[i].first, std::to_string(values[i])) << series;
    }
}

TEST_F(DataPointLabelsTest, FollowThePointer) {
    Show(
        "<LineSeries ItemsSource='1;2;3' LabelVisibility='PointerAxis'/>"
        "<LineSeries ItemsSource='7;8;9' LabelVisibility='PointerAxis'/>");
    EXPECT_THAT(ShownTexts(), IsEmpty());
    Rect plot = Plot();
    // The points stand at 0, 0.5 and 1 of the width, so 0.4 is nearest to the second one. The
    // height plays no part: the pointer is close to the upper edge and the label of the low line
    // shows as well.
    host.MovePointer({plot.x + plot.width * 0.4, plot.y + 5});
    EXPECT_THAT(ShownTexts(), testing::UnorderedElementsAre("2", "8"));
    host.MovePointer({plot.Right() - 2, plot.y + 5});
    EXPECT_THAT(ShownTexts(), testing::UnorderedElementsAre("3", "9"));

    // And stay with it when data arrive.
    chart->Series()[0]->SetItemsSource(u"1;2;4");
    host.RunUntilIdle();
    // The pointer has not moved since, so the label of the last point goes from 3 to 4 by itself.
    EXPECT_THAT(ShownTexts(), testing::UnorderedElementsAre("4", "9"));
    // Puts the former values back, as the position worked out below relies on an axis from 1 to 9.
    chart->Series()[0]->SetItemsSource(u"1;2;3");

    chart->Series()[0]->SetLabelVisibility(ui::LabelVisibility::PointerProximity);
    chart->Series()[1]->SetLabelVisibility(ui::LabelVisibility::Hidden);
    host.RunUntilIdle();
    // The height of value 2: from 9 at the top down to 2 is 7 of the 8 units of the axis. The
    // hidden series still counts towards that range.
    double y = plot.y + plot.height * 7 / 8;
    // About 17 away from the point, which is near enough. The next position is about 25 away and
    // has to hide the label.
    host.MovePointer({plot.Center().x + 12, y + 12});
    EXPECT_THAT(ShownTexts(), ElementsAre("2"));
    host.MovePointer({plot.Center().x + 18, y + 18});
    EXPECT_THAT(ShownTexts(), IsEmpty());
}

TEST_F(DataPointLabelsTest, SayWhatAFunctionSays) {
    Show("<LineSeries ItemsSource='1;2;3' LabelVisibility='Visible'/>");
    chart->Series()[0]->SetLabelFunc(Make<XYSeriesBase::LabelFunction>(
        [](const Value& value, const Value&, const Value&, const Value&, const Value&) -> std::optional<std::u16string> {
            // No text means no label, so the points 1 and 3 stay bare instead of falling back on
            // their values.
            return value == Value(2.0) ? std::optional<std::u16string>(u"two") : std::nullopt;
        }));
    host.RunUntilIdle();
    EXPECT_THAT(ShownTexts(), ElementsAre("two"));

    // It may take its own series out of the chart.
    chart->Series()[0]->SetLabelFunc(Make<XYSeriesBase::LabelFunction>(
        [this](const Value&, const Value&, const Value&, const Value&, const Value&) -> std::optional<std::u16string> {
            // Takes the series away while its label is still being made. The text returned
            // afterwards must not appear, and the chart has to get through the rest of its update
            // without the series.
            chart->Series().Clear();
            return u"gone";
        }));
    host.RunUntilIdle();
    EXPECT_THAT(ShownTexts(), IsEmpty());
}

}  // namespace
}  // namespace veltramond::charts
