/*
 * Draws the points of a series as bars. FindPlace settles once per series where a bar lies across
 * its slot, and FindExtent settles for each point how far it reaches along the value axis.
 * PlotSeries joins the two into rectangles, swapping X and Y for bars that grow sideways, and adds
 * markers and labels. A finished bar is held back until the next one is known, because bars too
 * narrow to tell apart are merged.
 */
#include "veltramond/charts/series/bar_series.h"

#include "veltramond/charts/axes/xy_axis_base.h"
#include "veltramond/charts/palettes/series_style_selector.h"
#include "veltramond/charts/series/xy_data_point.h"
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

static Ref<platform::UIElement> MakeContent(const Ref<platform::DataTemplate>& content, const Ref<XYDataPoint>& point) {
    auto presenter = Make<platform::ContentPresenter>();
    presenter->SetContentTemplate(content);
    presenter->SetContent(point);
    return presenter;
}

BarSeries::Place BarSeries::FindPlace(const XYChartPlotter& plotter, const SeriesPlot& plot) const {
    const XYAxisPlotterBase& axis = plot.CategoryAxis();
    double slotSize = axis.SlotSize();
    double spacing = std::ceil(axis.Axis().BarSpacing().GetPixels(slotSize));
    auto [index, count] = plotter.PlaceAmongBars(plot);
    // All equally wide on the screen: what is left of a pixel goes to the gaps. Without any, neighbours have to meet.
    auto widthIn = [scale = plotter.Scale()](double room) { return std::max(1.0, std::floor(room * scale + 1e-6)) / scale; };
    if (count < 2) {
        // Where only some of them had room for a gap, it would look like a missing value.
        bool doMeet = spacing > 0 && slotSize < 1.5;
        // Without spacing the width is rounded up, so a slot of 7.3 gets a bar of 8 that overlaps
        // its neighbour rather than leaving a slit.
        double width = spacing > 0 ? widthIn(slotSize - spacing) : std::max(1.0, std::ceil(slotSize));
        return {-std::floor(width / 2), width, doMeet};
    }
    double groupSpacing = std::ceil(axis.Axis().BarGroupSpacing().GetPixels(slotSize));
    // With slots of 40, three bars, spacing 2 and group spacing 6 at scale 1, each bar is (40 - 4
    // - 6) / 3 = 10 wide. The whole is 34, so the bars start at -17, -5 and 7 from the middle of
    // the slot.
    double width = widthIn((slotSize - (count - 1) * spacing - groupSpacing) / count);
    double whole = count * width + (count - 1) * spacing;
    return {index * (width + spacing) - std::floor(whole / 2), width};
}

BarSeries::Extent BarSeries::FindExtent(const SeriesPlot& plot, const plotting::XYDataPoint& point, double end) const {
    const XYAxisPlotterBase& axis = plot.ValueAxis();
    // A stacked value that is not NaN marks a point that stands on others, so the bar starts where
    // they end instead of at the baseline.
    if (!std::isnan(point.stackedValue)) return {std::round(plot.StartOf(point)), end};
    // A line lies on the baseline, or could. The bar ends below its middle: at every scale they meet.
    double line = std::floor(std::min(axis.GetBaselinePosition(), axis.Length() - 1));
    bool isNegative = Has(plot.DataPoints().KindsOf(point), plotting::ChartMarkerVisibility::Negative);
    // Positions grow to the right and down. Positive bars that stand upright therefore end before
    // the line, and positive bars that lie end after it; negative values turn this round.
    bool isBeforeLine = plot.IsHorizontal() != isNegative;
    bool isSeen = isBeforeLine ? end < line : end > line + 1;
    if (isSeen) return {line + 0.5, end};
    // However small a value is, there is a pixel of it, unless others stand there.
    if (StackKind() != XYSeriesStackKind::None) return {end, end};
    // With the line at 100, the bar covers 100 to 99 or 101 to 102, next to the line and not under
    // it.
    return isBeforeLine ? Extent{line, line - 1} : Extent{line + 1, line + 2};
}

void BarSeries::PlotSeries(XYChartPlotter& plotter, const SeriesPlot& plot) const {
    const auto& points = plot.DataPoints();
    auto selector = Chart() ? Chart()->SeriesStyleSelector() : nullptr;
    auto markerStyle = GetMarkerStyle();
    auto content = BarTemplate();
    auto [place, width, doMeet] = FindPlace(plotter, plot);
    bool isHorizontal = plot.IsHorizontal();
    Point shift = isHorizontal ? Point{place + width / 2, 0} : Point{0, place + width / 2};

    struct Bar {
        Rect area;
        Ref<const platform::Style> style;
        Ref<XYDataPoint> point;
    };
    std::optional<Bar> next;
    auto draw = [&] {
        if (!next) return;
        const auto& bar = plotter.AddBar(PlotLayer::Areas, next->area);
        bar->SetStyle(next->style);
        bar->SetDataContext(next->point);
        bar->SetChild(content ? MakeContent(content, next->point) : nullptr);
    };
    // Bars with content of their own are never merged, as each shows its own point.
    bool areCrowded = plot.CategoryAxis().SlotSize() < 1 && !content;
    for (const auto& point : points) {
        if (point.IsMissing()) continue;
        Point end = plot.PositionOf(point);
        double side = (isHorizontal ? end.x : end.y) + place;
        auto [bottom, top] = FindExtent(plot, point, isHorizontal ? end.y : end.x);
        double breadth = width;
        if (doMeet) {
            const XYAxisPlotterBase& axis = plot.CategoryAxis();
            // The slot that follows on the screen may have the lower or the higher number,
            // depending on the direction of the axis; the larger position is the right one in both
            // cases. This next hides the waiting bar of the same name inside the block.
            double next = std::max(axis.GetSlotPosition(point.slot - 1), axis.GetSlotPosition(point.slot + 1));
            breadth = std::max(1.0, next - axis.GetSlotPosition(point.slot));
        }
        Rect area = isHorizontal ? Rect(Point{side, top}, Point{side + breadth, bottom})
                                 : Rect(Point{bottom, side}, Point{top, side + breadth});
        auto style = selector ? selector->SelectBarStyle(*this, point.index, points.Count(), BarStyle()) : BarStyle();
        // Those that stand on one pixel are one on the screen, too.
        if (areCrowded && next && next->style == style && (isHorizontal ? next->area.x == area.x : next->area.y == area.y)) {
            // The merged bar keeps the data context of its first point.
            next->area = next->area.Union(area);
        } else {
            draw();
            next = {area, style, Make<XYDataPoint>(points, point)};
        }
        if (Has(points.KindsOf(point), MarkerVisibility())) plotter.AddMarker(end + shift, markerStyle);
        AddLabel(plotter, plot, point.index, LabelPositioningMode(), shift);
    }
    // The last bar is still waiting here. If all points were missing, there is none and nothing is
    // drawn.
    draw();
}

}  // namespace veltramond::charts
