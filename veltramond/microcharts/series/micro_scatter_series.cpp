/*
 * Places a marker at each point that has a value, with shares of the category as heights in a
 * percentage stack, and leaves the drawing to the marker plotter.
 */
#include "veltramond/microcharts/series/micro_scatter_series.h"

#include "veltramond/microcharts/series/micro_xy_series_marker_plotter.h"
#include "veltramond/microcharts/xy/micro_xy_chart_plotter.h"

namespace veltramond::microcharts {

void MicroScatterSeries::PlotSeries(MicroXYChartPlotter& plotter) const {
    const auto& points = *DataPoints();
    const auto* xAxis = plotter.GetXAxis(points.XType());
    const auto* yAxis = plotter.GetYAxis(points.YType());
    if (!xAxis || !yAxis) return;
    bool hasShares = StackKind() == MicroXYSeriesStackKind::Percentage;
    // Fixed to All, as the markers are all that this series shows.
    MicroXYSeriesMarkerPlotter markers(*this, plotter, MicroChartMarkerVisibility::All);
    for (const auto& point : points) {
        // No gap has to be noted, since nothing joins the points.
        if (point.IsMissing()) continue;
        double y = hasShares ? yAxis->GetPercentagePosition(points.CategoryOf(point), point.yValueResolved)
                             : yAxis->GetPosition(point.yValueResolved);
        markers.AddMarker(point, {xAxis->GetPosition(point.xValueResolved), y});
    }
}

}  // namespace veltramond::microcharts
