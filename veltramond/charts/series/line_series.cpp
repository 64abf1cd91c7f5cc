/*
 * Draws line and area series along one shared way. PlotSeriesInternal walks the points once,
 * feeding them to a PlotLine and adding markers and labels as it goes, and then asks the PlotLine
 * for an area, a line or both. LineSeries wants the line only, while AreaSeries passes an area
 * style and lets LineVisibility decide on the line.
 */
#include "veltramond/charts/series/line_series.h"

#include "veltramond/charts/axes/xy_axis_base.h"
#include "veltramond/charts/layout/stroke.h"
#include "veltramond/charts/palettes/series_style_selector.h"
#include "veltramond/charts/series/plot_line.h"
#include "veltramond/charts/series_plot.h"
#include "veltramond/charts/xy_chart.h"
#include "veltramond/charts/xy_chart_plotter.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/shapes.h"

namespace veltramond::charts {

using plotting::ChartMarkerVisibility;
using plotting::LineSeriesVisibility;

DEFINE_PROPERTY(LineSeriesBase, LineKind, plotting::XYSeriesLineKind::Normal)
DEFINE_PROPERTY(LineSeriesBase, LineStyle, nullptr)
DEFINE_PROPERTY(LineSeriesBase, MarkerVisibility, ChartMarkerVisibility::None)
DEFINE_PROPERTY(LineSeriesBase, LabelPositioningMode, ui::LabelPositioningMode::FromAverage)
DEFINE_PROPERTY(AreaSeries, AreaStyle, nullptr)
DEFINE_PROPERTY(AreaSeries, LineVisibility, LineSeriesVisibility::None)

namespace {

Ref<platform::Path> MakePath(Ref<platform::Geometry> data, const Ref<const platform::Style>& style) {
    auto path = Make<platform::Path>();
    path->SetStyle(style);
    path->SetData(std::move(data));
    return path;
}

/// The part of the plot on one side of the baseline, for lines that are shown on that side only.
Ref<platform::Geometry> SideOf(LineSeriesVisibility side, double baseline, Size plotSize) {
    // Null means no clip, so the whole line is seen.
    if (side == LineSeriesVisibility::All) return nullptr;
    bool isAbove = side == LineSeriesVisibility::Positive;
    // Y grows downwards. With the baseline at 120 in a plot 200 high, the positive side is 0 to
    // 120 and the other 120 to 200.
    return Make<platform::RectangleGeometry>(
        Rect(Point{0, isAbove ? 0 : baseline}, Point{plotSize.width, isAbove ? baseline : plotSize.height}));
}

}  // namespace

Ref<const platform::Style> LineSeriesBase::GetLineStyle() const {
    auto selector = Chart() ? Chart()->SeriesStyleSelector() : nullptr;
    // Without a chart or a selector, the series' own style is used as it is.
    return selector ? selector->SelectLineStyle(*this, LineStyle()) : LineStyle();
}

void LineSeriesBase::PlotSeriesInternal(XYChartPlotter& plotter, const SeriesPlot& plot, LineSeriesVisibility lineVisibility,
                                        const Ref<const platform::Style>* areaStyle) const {
    const auto& points = plot.DataPoints();
    PlotLine way(LineKind(), plotter.Surroundings());
    // Places before the first and after the last point count as gaps, so a single point, or an end
    // point beside a missing one, is alone. It relies on point.index being the position in points.
    auto isGap = [&](int index) { return index < 0 || index >= points.Count() || points[index].IsMissing(); };
    Ref<const platform::Style> markerStyle = GetMarkerStyle();
    for (const auto& point : points) {
        if (point.IsMissing()) {
            // The gap has to be passed on; skipping the point alone would join its neighbours.
            way.AddGap();
            continue;
        }
        Point position = plot.PositionOf(point);
        // The second value is where the area below this point begins, which is the top of the
        // series underneath when stacked.
        way.AddPoint(position, plot.StartOf(point));
        bool isAlone = isGap(point.index - 1) && isGap(point.index + 1);
        if (isAlone || Has(points.KindsOf(point), MarkerVisibility())) plotter.AddMarker(position, markerStyle);
        AddLabel(plotter, plot, point.index, LabelPositioningMode());
    }
    if (areaStyle) {
        // The test above is for the pointer, not the style: an area whose style is null is still
        // added.
        if (auto area = way.CreateArea()) plotter.Add(PlotLayer::Areas, MakePath(std::move(area), *areaStyle));
    }
    if (lineVisibility == LineSeriesVisibility::None) return;
    auto lineStyle = GetLineStyle();
    // The line of an area hides its edge.
    if (auto line = way.CreateLine(areaStyle ? 0 : MiddleOfPixel(lineStyle))) {
        auto path = MakePath(std::move(line), lineStyle);
        // The clip cuts at the baseline itself, so a line that crosses it between two points ends
        // exactly there.
        path->SetClip(SideOf(lineVisibility, plot.ValueAxis().GetBaselinePosition(), plotter.PlotSize()));
        plotter.Add(PlotLayer::Lines, std::move(path));
    }
}

void LineSeries::PlotSeries(XYChartPlotter& plotter, const SeriesPlot& plot) const {
    PlotSeriesInternal(plotter, plot, LineSeriesVisibility::All, nullptr);
}

void AreaSeries::PlotSeries(XYChartPlotter& plotter, const SeriesPlot& plot) const {
    auto selector = Chart() ? Chart()->SeriesStyleSelector() : nullptr;
    auto style = selector ? selector->SelectAreaStyle(*this, AreaStyle()) : AreaStyle();
    // The address of a local is enough, as the style is copied into the path before the call
    // returns.
    PlotSeriesInternal(plotter, plot, LineVisibility(), &style);
}

}  // namespace veltramond::charts
