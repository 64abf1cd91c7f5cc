#include "veltramond/charts/series/bar_series.h"

#include "veltramond/charts/axes/xy_axis_base.h"
#include "veltramond/charts/palettes/series_style_selector.h"
#include "veltramond/charts/series_plot.h"
#include "veltramond/charts/xy_chart.h"
#include "veltramond/charts/xy_chart_plotter.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/content_presenter.h"
#include "veltramond/platform/markup/data_template.h"

#include <algorithm>
#include <cmath>

namespace veltramond::charts {

DEFINE_PROPERTY(BarSeries, Orientation, platform::Orientation::Horizontal)
DEFINE_PROPERTY(BarSeries, BarStyle, nullptr)
DEFINE_PROPERTY(BarSeries, BarTemplate, nullptr)
DEFINE_PROPERTY(BarSeries, MarkerVisibility, plotting::ChartMarkerVisibility::None)
DEFINE_PROPERTY(BarSeries, LabelPositioningMode, ui::LabelPositioningMode::FromBaseline)

static Ref<platform::UIElement> MakeContent(const Ref<platform::DataTemplate>& content, const Value& item) {
    auto presenter = Make<platform::ContentPresenter>();
    presenter->SetContentTemplate(content);
    presenter->SetContent(item);
    return presenter;
}

BarSeries::Place BarSeries::FindPlace(const XYChartPlotter& plotter, const SeriesPlot& plot) const {
    const XYAxisPlotterBase& axis = plot.CategoryAxis();
    double slotSize = axis.SlotSize();
    double spacing = std::ceil(axis.Axis().BarSpacing().GetPixels(slotSize));
    auto [index, count] = plotter.PlaceAmongBars(plot);
    if (count < 2) {
        double width = std::max(1.0, slotSize - spacing);
        return {-std::floor(width / 2), width};
    }
    double groupSpacing = std::ceil(axis.Axis().BarGroupSpacing().GetPixels(slotSize));
    double width = std::max(1.0, std::floor((slotSize - (count - 1) * spacing - groupSpacing) / count));
    double whole = count * width + (count - 1) * spacing;
    return {index * (width + spacing) - std::floor(whole / 2), width};
}

void BarSeries::PlotSeries(XYChartPlotter& plotter, const SeriesPlot& plot) const {
    const auto& points = plot.DataPoints();
    auto selector = Chart() ? Chart()->SeriesStyleSelector() : nullptr;
    auto markerStyle = GetMarkerStyle();
    auto content = BarTemplate();
    auto [place, width] = FindPlace(plotter, plot);
    bool isHorizontal = plot.IsHorizontal();
    Point shift = isHorizontal ? Point{place + width / 2, 0} : Point{0, place + width / 2};
    for (const auto& point : points) {
        if (point.IsMissing()) continue;
        Point end = plot.PositionOf(point);
        double side = (isHorizontal ? end.x : end.y) + place;
        double top = isHorizontal ? end.y : end.x;
        double bottom = std::round(plot.StartOf(point));
        // A value of zero still shows, unless there are others to stand on.
        if (std::abs(top - bottom) < 1 && StackKind() == XYSeriesStackKind::None) top = bottom + (isHorizontal ? -1 : 1);

        Rect area = isHorizontal ? Rect(Point{side, top}, Point{side + width, bottom})
                                 : Rect(Point{bottom, side}, Point{top, side + width});
        const auto& bar = plotter.AddBar(PlotLayer::Areas, area);
        bar->SetStyle(selector ? selector->SelectBarStyle(*this, point.index, points.Count(), BarStyle()) : BarStyle());
        bar->SetChild(content ? MakeContent(content, points.OriginalValue(point)) : nullptr);
        if (Has(points.KindsOf(point), MarkerVisibility())) plotter.AddMarker(end + shift, markerStyle);
        AddLabel(plotter, plot, point.index, LabelPositioningMode(), shift);
    }
}

}  // namespace veltramond::charts
