/*
 * Builds random chart markup, puts one chart after the other on the test page and checks that
 * nothing is logged and nothing is painted outside the chart. One generator makes all charts of a
 * run, so each depends on every draw before it, and adding or removing a draw changes all that
 * follow. The loop ends at the first failure, whose trace holds the whole markup; that text is
 * enough to build the chart again by hand.
 */
#include "veltramond/base/log.h"
#include "veltramond/microcharts/tests/micro_chart_test.h"

#include <cstdlib>
#include <random>

namespace veltramond::microcharts {
namespace {

/// By hand: RANDOM_MICRO_CHARTS_SEED for others, and RANDOM_MICRO_CHARTS for their number.
int FromOutside(const char* name, int otherwise) {
    // Text that is no number counts as 0, which as the number of charts means that none is made.
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

/// Charts of any data, size and settings.
class RandomMicroChart {
public:
    explicit RandomMicroChart(unsigned seed) : random(seed) {}

    std::string Make() {
        // 3 and 4 both fall to the default, so about two charts in five are XY charts, which have
        // the most settings to combine.
        switch (Pick(5)) {
            case 0:
                return MakeElement("MicroBoxPlot", " Values='" + Numbers() + "' IqrMultiplier='" + Number() + "'" +
                                                       Maybe("AreOutliersVisible='True'") + Maybe("IsMeanVisible='True'") +
                                                       Maybe("WhiskerAscent='100%'") + Limits() + Upright());
            case 1:
                // The second range has no Value, so there is always a band that reaches to the end
                // of the scale.
                return MakeElement("MicroBulletGraph",
                                   " FeaturedMeasureValue='" + Number() + "'" +
                                       Maybe("ProjectedMeasureValue='" + Number() + "'") +
                                       Maybe("ComparativeMeasureValue='" + Number() + "' ComparativeMeasureExtent='9px'") +
                                       Limits() + Upright(),
                                   "<m:MicroQualitativeRange Value='" + Number() + "'/><m:MicroQualitativeRange/>");
            case 2:
                // The four values are drawn independently: the low may well lie above the high.
                return MakeElement("MicroCandlestickChart", " OpenValue='" + Number() + "' CloseValue='" + Number() +
                                                                "' LowValue='" + Number() + "' HighValue='" + Number() +
                                                                "'" + Limits() + Upright());
            default:
                return MakeXYChart();
        }
    }

private:
    // From 0 to count - 1. The count must be above 0, since it is a divisor.
    int Pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
    // Keeps about one setting in three. The argument is built before the toss, so a Number() in it
    // uses up a draw even when the setting is dropped.
    std::string Maybe(const std::string& setting) { return Pick(3) == 0 ? " " + setting : ""; }
    std::string Upright() { return Maybe("Orientation='Vertical'"); }
    std::string Number() {
        const std::string numbers[] = {"0", "1", "-1", "3.25", "-7.5", "100", "0.001", "-1e9", "1e15", "NaN"};
        // The 10 has to match the length of the list above.
        return numbers[Pick(10)];
    }
    std::string Numbers() {
        std::string numbers;
        // Half of the lists hold whole numbers from -30 to 69 only, which give ordinary plots; the
        // others mix in NaN and huge values.
        bool isTame = Pick(2) == 0;
        // One list in four has up to 399 numbers, the others up to 7. A count of 0 gives an empty
        // text.
        for (int count = Pick(4) == 0 ? Pick(400) : Pick(8); count > 0; --count) {
            numbers += (isTame ? std::to_string(Pick(100) - 30) : Number()) + ";";
        }
        return numbers;
    }
    std::string Limits(const std::string& axis = {}) {
        // With "XAxis" this sets XAxisMinimum and XAxisMaximum. Nothing keeps the minimum below
        // the maximum.
        return Maybe(axis + "Minimum='" + Number() + "'") + Maybe(axis + "Maximum='" + Number() + "'");
    }
    std::string MakeElement(const std::string& name, const std::string& settings, const std::string& content = {}) {
        // One chart in four is at most 5 wide, and both sizes can be 0.
        return "<m:" + name + " xmlns='platform' xmlns:m='microcharts' Canvas.Left='20' Canvas.Top='20' Width='" +
               std::to_string(Pick(4) == 0 ? Pick(6) : Pick(160)) + "' Height='" + std::to_string(Pick(60)) + "'" +
               settings + ">" + content + "</m:" + name + ">";
    }

    std::string MakeXYChart() {
        std::string content =
            Maybe("<m:MicroXYChart.Ranges><m:MicroXYRange" + Limits() + Upright() + "/></m:MicroXYChart.Ranges>");
        for (int count = Pick(4); count > 0; --count) content += MakeSeries();
        return MakeElement("MicroXYChart",
                           Limits("XAxis") + Limits("YAxis") + Maybe("AxisBaselineValue='" + Number() + "'") +
                               Maybe("IsAxisBaselineVisible='True'"),
                           content);
    }
    std::string MakeSeries() {
        std::string common = " ItemsSource='" + Numbers() + "'" + Maybe("StackKind='Normal'") +
                             Maybe("Visibility='Collapsed'") + Maybe("AggregationFactor='0'") +
                             Maybe("MarkerStyleKinds='All'");
        std::string markers = Maybe("MarkerVisibility='All'");
        std::string line = markers + Maybe("LineKind='Spline'") + Maybe("LineStyleKinds='Negative'");
        switch (Pick(5)) {
            case 0:
                return "<m:MicroLineSeries" + common + line + "/>";
            case 1:
                return "<m:MicroAreaSeries" + common + line + Maybe("AreaStyleKinds='Negative'") +
                       Maybe("LineVisibility='All'") + "/>";
            case 2:
                return "<m:MicroBarSeries" + common + markers + Upright() + Maybe("BarSpacing='40%'") + "/>";
            case 3:
                return "<m:MicroWinLossSeries" + common + markers + Upright() + "/>";
            default:
                return "<m:MicroScatterSeries" + common + "/>";
        }
    }

    std::mt19937 random;
};

using RandomMicroChartsTest = MicroChartTest;

TEST_F(RandomMicroChartsTest, ComeToRestAndStayInside) {
    std::string complaint;
    // Any logged line counts as a complaint. The text is declared before the listener, so that it
    // outlives the callback that writes to it.
    base::LogListener listener([&](const std::u16string& line) { complaint = base::ToUtf8(line); });
    RandomMicroChart charts(static_cast<unsigned>(FromOutside("RANDOM_MICRO_CHARTS_SEED", 1)));
    for (int i = FromOutside("RANDOM_MICRO_CHARTS", 3000); i > 0 && !HasFailure(); --i) {
        std::string markup = charts.Make();
        SCOPED_TRACE(markup);
        auto chart = base::As<platform::FrameworkElement>(platform::Markup::Build(markup));
        // The former chart has to go first, or Painted would take in its shapes as well.
        page->Children().Clear();
        page->Children().Add(chart);
        host.RunUntilIdle();
        EXPECT_EQ(complaint, "");
        // Painted counts from the corner of the chart, so the room begins at 0. Nothing painted is
        // fine: a chart may have no data or no size.
        Rect room(0, 0, chart->Width(), chart->Height());
        Rect painted = Painted();
        EXPECT_TRUE(painted.IsEmpty() || room.Contains(painted));
    }
}

}  // namespace
}  // namespace veltramond::microcharts
