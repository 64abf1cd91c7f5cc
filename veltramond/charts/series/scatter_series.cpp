/*
 * Puts a marker at each point that isn't missing, then leaves its label to the base class, which
 * decides whether there is one.
 */
#include "veltramond/charts/series/scatter_series.h"

#include "veltramond/charts/series_plot.h"
#include "veltramond/charts/xy_chart_plotter.h"

namespace veltramond::charts {

void ScatterSeries::PlotSeries(XYChartPlotter& plotter, const SeriesPlot& plot) const {
    // Asked once, since all markers of the series share the style.
    auto markerStyle = GetMarkerStyle();
    for (const auto& point : plot.DataPoints()) {
        if (point.IsMissing()) continue;
        plotter.AddMarker(plot.PositionOf(point), markerStyle);
        AddLabel(plotter, plot, point.index, ui::LabelPositioningMode::FromAverage);
    }
}

}  // namespace veltramond::charts
