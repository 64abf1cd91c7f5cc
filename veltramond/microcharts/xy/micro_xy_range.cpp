/*
 * Draws a band between two values across the whole room of a chart, margins included. The chart's
 * plotter calls PlotRange once the axes have their places, and a change of any property asks the
 * chart for a new plot.
 */
#include "veltramond/microcharts/xy/micro_xy_range.h"

#include "veltramond/microcharts/primitives/plot_shapes.h"
#include "veltramond/microcharts/xy/micro_xy_chart.h"
#include "veltramond/microcharts/xy/micro_xy_chart_plotter.h"

#include <algorithm>

namespace veltramond::microcharts {

DEFINE_PROPERTY(MicroXYRange, Minimum, nullptr)
DEFINE_PROPERTY(MicroXYRange, Maximum, nullptr)
DEFINE_PROPERTY(MicroXYRange, Orientation, platform::Orientation::Horizontal)

void MicroXYRange::OnPropertyChanged(const platform::PropertyChange& change) {
    Control::OnPropertyChanged(change);
    // Of its own settings and of those of all controls, most change how it looks, and none changes often.
    if (chart) chart->Refresh();
}

void MicroXYRange::PlotRange(MicroXYChartPlotter& plotter) const {
    Size room = plotter.Room();
    bool isHorizontal = Orientation() == platform::Orientation::Horizontal;
    auto positionOf = [&](const Value& value, double edge) {
        return isHorizontal ? plotter.GetYPosition(value, edge) : plotter.GetXPosition(value, edge);
    };
    double length = isHorizontal ? room.height : room.width;
    // Y grows downwards, so a horizontal band starts at its Maximum. With Maximum at 4 and Minimum
    // at 12 in a height of 16, it starts at 4 and is 8 high. The end is never before the start:
    // limits in the wrong order give an empty band.
    double start = std::clamp(positionOf(isHorizontal ? Maximum() : Minimum(), 0), 0.0, length);
    double end = std::clamp(positionOf(isHorizontal ? Minimum() : Maximum(), length), start, length);
    Rect band = isHorizontal ? Rect(0, start, room.width, end - start) : Rect(start, 0, end - start, room.height);
    auto& shape = plotter.Surface().Add<PlotBars>(nullptr, MicroXYChartPlotter::RangeLayer);
    shape.SetFill(Background());
    shape.SetStroke(BorderBrush());
    // The left thickness serves for all sides.
    shape.SetStrokeThickness(BorderThickness().left);
    shape.Show({band});
}

}  // namespace veltramond::microcharts
