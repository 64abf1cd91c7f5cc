/*
 * Draws charts at random from a seed and checks rules that must hold for whatever comes out:
 * layout comes to rest, nothing is logged, visible data point labels do not overlap, and scatter
 * points stand where the axis labels say. Check makes a chart and then alternates between checking
 * and changing it. The draws come from one generator, so a seed stands for a whole sequence of
 * chart, size and changes. The test at the end runs a range of seeds, stops at the first failure
 * and names its seed.
 */
#include "veltramond/base/date_time.h"
#include "veltramond/base/decimal.h"
#include "veltramond/base/log.h"
#include "veltramond/charts/axes/date_time_axis.h"
#include "veltramond/charts/axes/grouped_axis.h"
#include "veltramond/charts/axes/number_axes.h"
#include "veltramond/charts/labels/data_point_label.h"
#include "veltramond/charts/series/bar_series.h"
#include "veltramond/charts/series/line_series.h"
#include "veltramond/charts/series/scatter_series.h"
#include "veltramond/charts/tests/chart_test.h"
#include "veltramond/platform/elements/layout_pass.h"

#include <cmath>
#include <cstdlib>
#include <random>

namespace veltramond::charts {
namespace {

using base::DateTime;

/// Charts as nobody would draw them.
class RandomChart : public ChartTest {
public:
    // A fixture made by hand, one for each seed, rather than by TEST_F.
    explicit RandomChart(unsigned seed) : random(seed) {}

    void Check() {
        std::vector<std::u16string> faults;
        // Any line logged while the chart is built, laid out or changed counts as a fault. The
        // listener is declared after the list it writes to, so it is gone before the list is.
        base::LogListener listener([&](const std::u16string& line) { faults.push_back(line); });
        chart = MakeChart();
        host.Resize(MakeSize());
        host.SetContent(chart);
        // The checks run first in each round, so they see the chart as made and then the results
        // of the first two changes.
        for (int change = 0; change < 3; ++change) {
            host.RunUntilIdle();
            // RunUntilIdle has just returned, so a layout still pending would mean that the chart
            // keeps asking for another one.
            EXPECT_FALSE(platform::LayoutPass::IsNeeded(*chart)) << "it never comes to rest";
            CheckPoints();
            CheckLabels();
            Change();
        }
        for (const auto& fault : faults) ADD_FAILURE() << base::ToUtf8(fault);
    }

private:
    // testing::Test leaves this pure virtual, so it must be defined before the class can be
    // created directly; the work is in Check.
    void TestBody() override {}

    // Gives 0 to count - 1, and count must be above zero. Also used as a chance: Pick(3) is true
    // two times in three, !Pick(3) once in three.
    int Pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
    template <class T>
    T PickOf(const std::vector<T>& values) {
        // A value that is listed twice is drawn twice as often; the list must not be empty.
        return values[Pick(static_cast<int>(values.size()))];
    }
    Size MakeSize() { return {PickOf<double>({80, 300, 500, 1100}), PickOf<double>({60, 200, 300, 700})}; }

    double MakeNumber() {
        double number = std::uniform_real_distribution<>(-10, 10)(random);
        // Gives numbers up to 10000 either way, and exactly zero in one case of five.
        return number * PickOf<double>({0, 1, 1, 10, 1000});
    }
    Value MakeValue(int kind) {
        // One value in twelve ignores its kind and becomes null, text that is no number, or
        // infinity, so that odd values turn up in otherwise regular data.
        switch (Pick(12) ? kind : 9) {
            case 0:
                // Even the largest scale stays finite here: 10000 times 1e290 is 1e294.
                return MakeNumber() * scale;
            case 1:
                return Pick(30);
            case 2:
                return DateTime(2024, 3, 1).Add(std::chrono::hours(Pick(3000)));
            case 3:
                // One to six times the same letter from a to h, so long lists repeat their
                // categories.
                return std::u16string(Pick(6) + 1, static_cast<char16_t>(u'a' + Pick(8)));
            case 4:
                return base::Decimal(Pick(10000)) / 100;
            default:
                return PickOf<Value>({nullptr, u"n/a", platform::Infinity});
        }
    }

    Ref<XYSeriesBase> MakeSeries() {
        Ref<XYSeriesBase> series;
        switch (Pick(4)) {
            case 0:
                series = Make<LineSeries>();
                break;
            case 1:
                series = Make<AreaSeries>();
                break;
            case 2: {
                auto bars = Make<BarSeries>();
                bars->SetOrientation(
                    PickOf<platform::Orientation>({platform::Orientation::Horizontal, platform::Orientation::Vertical}));
                series = bars;
                break;
            }
            default:
                series = Make<ScatterSeries>();
        }
        // Two series in three have aggregation switched off, which CheckPoints needs; the others
        // keep their default.
        if (Pick(3)) series->SetIsAggregationEnabled(false);
        if (!Pick(3))
            series->SetStackKind(PickOf<XYSeriesStackKind>({XYSeriesStackKind::Normal, XYSeriesStackKind::Percentage}));
        series->SetLabelVisibility(PickOf<ui::LabelVisibility>(
            {ui::LabelVisibility::Hidden, ui::LabelVisibility::Visible, ui::LabelVisibility::PointerAxis}));
        series->SetLabelAngle(PickOf<double>({0, 0, 0, 45, 90, 200}));
        // Bars may have been turned above, so the orientation is asked only now. It decides which
        // path takes the categories and which the amounts.
        bool isHorizontal = series->LogicalOrientation() == platform::Orientation::Horizontal;
        // One series in five gets no category path and is placed without one.
        if (Pick(5)) (isHorizontal ? series->SetXPath(u"Category") : series->SetYPath(u"Category"));
        isHorizontal ? series->SetYPath(u"Amount") : series->SetXPath(u"Amount");
        series->SetItemsSource(MakeItems());
        return series;
    }
    Ref<SampleList> MakeItems() {
        std::vector<std::pair<Value, Value>> items;
        int count = PickOf<int>({0, 1, 2, 5, 20, 200});
        // Half of the lists have scaled numbers as amounts, the others small integers or decimals.
        // Categories use the kind that the whole chart shares.
        int amountKind = PickOf<int>({0, 0, 1, 4});
        for (int i = 0; i < count; ++i) items.emplace_back(MakeValue(categoryKind), MakeValue(amountKind));
        return Samples(items);
    }

    // Two axes in three are numeric, and the rest are split evenly between dates and groups.
    // Bounds are drawn independently, so a minimum may lie above its maximum.
    Ref<XYAxisBase> MakeAxis() {
        Ref<XYAxisBase> axis;
        if (Pick(3)) {
            auto numbers = Make<XYDoubleAxis>();
            if (!Pick(3)) numbers->SetMinimum(MakeNumber());
            if (!Pick(3)) numbers->SetMaximum(MakeNumber());
            if (!Pick(3)) numbers->SetBaseline(MakeNumber());
            // The factor 1e-9 gives intervals that would mean an enormous number of ticks, and
            // zero is possible too.
            if (!Pick(3)) numbers->SetTickMajorInterval(std::abs(MakeNumber()) * PickOf<double>({1e-9, 1}));
            if (!Pick(3)) numbers->SetSlotInterval(MakeNumber() * PickOf<double>({1e-9, 1}));
            axis = numbers;
        } else if (Pick(2)) {
            auto dates = Make<XYDateTimeAxis>();
            // Runs from -2 to 17, so zero and negative intervals are included.
            if (!Pick(2)) dates->SetTickMajorInterval(Pick(20) - 2);
            if (!Pick(2)) dates->SetSlotInterval(Pick(20) - 2);
            dates->SetTickMajorIntervalUnit(static_cast<ui::TimeUnit>(Pick(8)));
            dates->SetSlotIntervalUnit(static_cast<ui::TimeUnit>(Pick(8)));
            axis = dates;
        } else {
            axis = Make<XYGroupedAxis>();
        }
        if (Pick(2)) axis->SetTitle(u"Title");
        if (!Pick(3)) axis->SetPosition(AxisPosition::FarEdge);
        if (!Pick(3)) axis->SetLabelAngle(Pick(360));
        return axis;
    }

    Ref<XYChart> MakeChart() {
        auto made = Make<XYChart>();
        // The kind and the scale must be drawn before the series are made, as MakeItems and
        // MakeValue read them. They stay the same through later changes, so new items match the
        // old ones.
        categoryKind = Pick(5);
        scale = PickOf<double>({1, 1, 1e-6, 1e9, 1e290});
        // Counts down to and including zero, giving one to four series; Change relies on there
        // being a first one. The axis loops stop earlier and may add none.
        for (int i = Pick(4); i >= 0; --i) made->Series().Add(MakeSeries());
        for (int i = Pick(3); i > 0; --i) made->XAxes().Add(MakeAxis());
        for (int i = Pick(3); i > 0; --i) made->YAxes().Add(MakeAxis());
        made->SetIsLegendVisible(Pick(2));
        made->SetIsAxisBaselineVisible(Pick(2));
        made->SetGridLineMajorVisibility(GridLineVisibility::All);
        made->SetGridStripeVisibility(GridStripeVisibility::X);
        made->SetLegendHorizontalPosition(static_cast<LegendHorizontalPosition>(Pick(6)));
        made->SetLegendVerticalPosition(static_cast<LegendVerticalPosition>(Pick(6)));
        if (!Pick(3)) made->SetPaddingPercentage(platform::Thickness(PickOf<double>({0, 0.2, 0.7})));
        return made;
    }

    // Makes one of five changes, each equally likely. The pointer may land outside a chart that is
    // smaller than 500 by 300.
    void Change() {
        switch (Pick(5)) {
            case 0:
                host.Resize(MakeSize());
                break;
            case 1:
                chart->Series()[0]->SetItemsSource(MakeItems());
                break;
            case 2:
                chart->Series().Add(MakeSeries());
                break;
            case 3:
                chart->Series()[0]->SetVisibility(platform::Visibility::Collapsed);
                break;
            default:
                host.MovePointer({random() % 500 * 1.0, random() % 300 * 1.0});
        }
    }

    /// Between the labels of two ticks, the points of a scatter series stand in proportion to their values.
    void CheckPoints() {
        // The check applies just to a lone scatter series with at most one axis each way, since
        // otherwise it is unclear which scale a point belongs to.
        if (chart->Series().Count() != 1 || chart->XAxes().Count() > 1 || chart->YAxes().Count() > 1) return;
        auto series = base::As<ScatterSeries>(chart->Series()[0]);
        auto items = series ? base::As<SampleList>(series->ItemsSource().Object()) : nullptr;
        if (!items || series->IsAggregationEnabled() || series->StackKind() != XYSeriesStackKind::None) return;
        // Where the X axis has bounds or groups, not every point has a place.
        if (chart->XAxes().Count() > 0) {
            auto axis = base::As<XYDoubleAxis>(chart->XAxes()[0]);
            if (!axis || axis->Minimum() != XYDoubleAxis::Unset || axis->Maximum() != XYDoubleAxis::Unset) return;
        }
        auto isText = [](const Ref<Sample>& item) { return item->Category().Is<std::u16string>(); };
        // A single text among the categories, even a stray "n/a", skips the whole chart.
        if (std::ranges::any_of(*items, isText)) return;
        auto visual = platform::VisualTreeHelper::GetDescendant<YAxisVisual>(*chart);
        if (!visual) return;
        std::vector<std::pair<double, double>> ticks;  // value, place
        for (const auto& text : platform::VisualTreeHelper::GetAllDescendants<platform::TextBlock>(*visual)) {
            char* end = nullptr;
            std::string label = base::ToUtf8(text->Text());
            double value = std::strtod(label.c_str(), &end);
            // Only labels that are numbers to their last character count, as strtod must stop at
            // the end of the text.
            if (IsShown(*text) && !label.empty() && !*end) ticks.emplace_back(value, PlaceOf(*text).Center().y);
        }
        if (ticks.size() < 2) return;
        if (chart->YAxes().Count() > 0) {
            const auto& axis = chart->YAxes()[0];
            // Groups have no numeric scale, and the centre of a rotated label need not be level
            // with its tick.
            if (base::As<XYGroupedAxis>(axis) || axis->LabelAngle() != 0) return;
        }
        // Sorted by value, the ends give the widest span, which keeps the effect of rounded label
        // places small.
        std::ranges::sort(ticks);
        auto [low, bottom] = ticks.front();
        auto [high, top] = ticks.back();
        if (std::abs(high) > 1e6 || high - low < 0.1) return;  // its labels are rounded

        if (Plot().width < 1) return;  // the legend takes it all
        auto places = Places<ChartMarker>();
        for (const auto& item : *items) {
            double value = plotting::DataTypeHelper::ToNumber(base::TypeOf<double>(), item->Amount());
            // Without a path there is no category that could be invalid.
            bool hasCategory = !series->XPath() || IsCategory(item->Category());
            if (std::isnan(value) || !hasCategory) continue;
            // Interpolates between the outer labels. With 0 at y = 200 and 10 at y = 100, a value
            // of 4 is expected at 160, and the error allowed below is 2 * 1.4 + 0.1 = 2.9 pixels.
            double expected = bottom + (value - low) / (high - low) * (top - bottom);
            // Labels stand on whole pixels, which counts for more the further away they are.
            double error = 2 * (1 + std::abs(value - low) / (high - low)) + std::abs(top - bottom) * 0.01 / (high - low);
            // Points outside the plot cannot be seen; an infinite amount ends here as well.
            if (expected < Plot().y || expected > Plot().Bottom()) continue;
            // Marker places are relative to the plot and label places to the chart, hence the
            // added Plot().y. Only the height is compared, so any marker at that height will do.
            bool isThere = std::ranges::any_of(
                places, [&](const Rect& place) { return std::abs(place.Center().y + Plot().y - expected) < error; });
            EXPECT_TRUE(isThere) << "value " << value;
        }
    }
    // Tells whether a value can be placed on the axis, read as a date for the date kind and
    // otherwise as a number. Texts have been ruled out before.
    bool IsCategory(const Value& value) const {
        const Type& type = categoryKind == 2 ? base::TypeOf<DateTime>() : base::TypeOf<double>();
        return !std::isnan(plotting::DataTypeHelper::ToNumber(type, value));
    }

    void CheckLabels() {
        std::vector<Rect> labels;
        for (const auto& label : platform::VisualTreeHelper::GetAllDescendants<DataPointLabel>(*chart)) {
            // Shrunk by half a pixel on each side, so that neighbours may touch.
            if (IsShown(*label)) labels.push_back(PlaceOf(*label).Inflate(-0.5, -0.5));
        }
        for (size_t i = 0; i < labels.size(); ++i) {
            for (size_t j = 0; j < i; ++j) {
                Rect common = labels[i].Intersect(labels[j]);
                EXPECT_TRUE(common.IsEmpty()) << "two labels cover each other";
            }
        }
    }

    // Every draw moves the generator on, so adding or reordering a draw gives other charts for the
    // same seeds.
    std::mt19937 random;
    int categoryKind = 0;
    double scale = 1;
};

/// By hand: RANDOM_CHARTS_SEED for where to begin, and RANDOM_CHARTS_COUNT for how many.
unsigned Setting(const char* name, unsigned otherwise) {
    const char* value = std::getenv(name);
    // atoi turns text that is no number into 0, and a count of 0 checks no charts at all.
    return value ? static_cast<unsigned>(std::atoi(value)) : otherwise;
}

TEST(RandomCharts, AreDrawnAsTheirAxesSay) {
    RegisterTypes();
    Sample::Register();
    unsigned first = Setting("RANDOM_CHARTS_SEED", 1);
    unsigned count = Setting("RANDOM_CHARTS_COUNT", 300);
    for (unsigned seed = first; seed < first + count; ++seed) {
        // The trace is printed with a failure in the form of the setting, so it can be used to
        // start at that very chart.
        SCOPED_TRACE("RANDOM_CHARTS_SEED=" + std::to_string(seed));
        RandomChart(seed).Check();
        if (testing::Test::HasFailure()) return;
    }
}

}  // namespace
}  // namespace veltramond::charts
