#pragma once

#include "veltramond/charts/axes/axis_plotter.h"
#include "veltramond/platform/elements/framework_element.h"

#include <vector>

namespace veltramond::charts {

class XYChart;
class XYChartPlotter;

/// The axes whose ticks have lines across the plot.
enum class GridLineVisibility { None = 0, X = 1, Y = 2, All = 3 };
/// The axes between whose ticks the ground changes.
enum class GridStripeVisibility { None = 0, X = 1, Y = 2 };

/// Draws lines and stripes behind the plot, for the first axis of each direction. Belongs to the chart.
class GridVisual : public platform::FrameworkElement {
    CLASS(GridVisual, platform::FrameworkElement)
public:
    explicit GridVisual(const XYChart& chart) : chart(chart) {}

    void Refresh(const XYChartPlotter& plotter);

protected:
    void OnRender(platform::DrawingSession& session) override;

private:
    struct Ticks {
        std::vector<double> major;
        std::vector<double> minor;
    };
    static Ticks TicksOf(const std::vector<std::unique_ptr<XYAxisPlotterBase>>& axes);
    void DrawStripes(platform::DrawingSession& session, const Ticks& ticks, bool isXAxis) const;
    void DrawLines(platform::DrawingSession& session, const std::vector<double>& ticks, bool isXAxis,
                   const Ref<platform::Brush>& brush) const;

    const XYChart& chart;
    Ticks xTicks;
    Ticks yTicks;
};

}  // namespace veltramond::charts

FLAGS(veltramond::charts::GridLineVisibility, u"GridLineVisibility", {u"None", 0}, {u"X", 1}, {u"Y", 2}, {u"All", 3})
FLAGS(veltramond::charts::GridStripeVisibility, u"GridStripeVisibility", {u"None", 0}, {u"X", 1}, {u"Y", 2})
