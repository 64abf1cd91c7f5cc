/*
 * Draws series that run from point to point, as a line, as a filled area or as both. PlotSeries of
 * each class first chooses the styles, from the series and from the selector if there is one, and
 * then calls PlotOutlines. That method collects the points and gaps into one outline, makes the
 * line and the area from it, and adds them to the plotter, cut to the room where each style holds.
 * A style that stays null tells PlotOutlines what not to draw or not to split, so the styles must
 * be complete before the call.
 */
#include "veltramond/microcharts/series/micro_line_series.h"

#include "veltramond/microcharts/palettes/micro_series_style_selector.h"
#include "veltramond/microcharts/primitives/plot_shapes.h"
#include "veltramond/microcharts/series/micro_xy_series_marker_plotter.h"
#include "veltramond/microcharts/xy/micro_xy_chart_plotter.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/plotting/line_series_point_manager.h"
#include "veltramond/plotting/thickness_helper.h"

#include <algorithm>
#include <cmath>

namespace veltramond::microcharts {

using platform::Affects;

DEFINE_PROPERTY(MicroLineSeriesBase, LineKind, MicroXYSeriesLineKind::Normal, Affects::Nothing,
                &MicroLineSeriesBase::Refresh)
DEFINE_PROPERTY(MicroLineSeriesBase, LineStyle, nullptr, Affects::Nothing, &MicroLineSeriesBase::Refresh)
DEFINE_PROPERTY(MicroLineSeriesBase, LineNegativeStyle, nullptr, Affects::Nothing, &MicroLineSeriesBase::Refresh)
DEFINE_PROPERTY(MicroLineSeriesBase, LineStyleKinds, MicroLineSeriesStyleKinds::None, Affects::Nothing,
                &MicroLineSeriesBase::Refresh)
DEFINE_PROPERTY(MicroLineSeriesBase, MarkerVisibility, MicroChartMarkerVisibility::None, Affects::Nothing,
                &MicroLineSeriesBase::Refresh)
DEFINE_PROPERTY(MicroAreaSeries, AreaStyle, nullptr, Affects::Nothing, &MicroAreaSeries::Refresh)
DEFINE_PROPERTY(MicroAreaSeries, AreaNegativeStyle, nullptr, Affects::Nothing, &MicroAreaSeries::Refresh)
DEFINE_PROPERTY(MicroAreaSeries, AreaStyleKinds, MicroAreaSeriesStyleKinds::None, Affects::Nothing,
                &MicroAreaSeries::Refresh)
DEFINE_PROPERTY(MicroAreaSeries, LineVisibility, MicroLineSeriesVisibility::None, Affects::Nothing,
                &MicroAreaSeries::Refresh)

static bool Has(auto set, auto flag) {
    // One common bit is enough. All is 0x800001 and shares bit 1 with Negative, so it counts as
    // Negative too.
    return (static_cast<int>(set) & static_cast<int>(flag)) != 0;
}

// --- Looks

platform::Thickness MicroLineSeriesBase::GetMinimumMargin() const {
    platform::Thickness margin;
    if (MarkerVisibility() != MicroChartMarkerVisibility::None) margin = MarkerMargin;
    if (!HasLine()) return margin;
    // The line runs through the middle of pixels, so that half of it lies above and half below.
    double half = StrokeThicknessOf(LineStyle()) / 2;
    // A stroke of 3 has a half of 1.5 and needs 1 above and 2 below; a stroke of 1 needs 0 and 1.
    // The maximum with zero keeps strokes thinner than 1 from giving a negative margin.
    return plotting::ThicknessHelper::Max(margin, {0, std::round(std::max(0.0, half - 0.5)), 0, std::round(half + 0.5)});
}

void MicroLineSeriesBase::SelectLineStyles(const MicroXYChartPlotter& plotter, Styles& styles) const {
    auto selector = plotter.SeriesStyleSelector();
    styles.line = selector ? selector->SelectLineStyle(*this, LineStyle()) : LineStyle();
    // Leaves lineBelow null, which PlotOutlines reads as one style for both sides of the baseline.
    if (!Has(LineStyleKinds(), MicroLineSeriesStyleKinds::Negative)) return;
    styles.lineBelow = LineNegativeStyle();
    if (selector) {
        styles.lineBelow = selector->SelectLineNegativeStyle(*this, styles.lineBelow ? styles.lineBelow : LineStyle());
    }
    // From here on lineBelow is null only if line is null too.
    if (!styles.lineBelow) styles.lineBelow = styles.line;
}

void MicroLineSeries::PlotSeries(MicroXYChartPlotter& plotter) const {
    Styles styles;
    SelectLineStyles(plotter, styles);
    // The area styles are still null, so no area is made.
    PlotOutlines(plotter, styles, MicroLineSeriesVisibility::All);
}

void MicroAreaSeries::PlotSeries(MicroXYChartPlotter& plotter) const {
    Styles styles;
    // Without a line both line styles stay null, and PlotOutlines creates no line.
    if (HasLine()) SelectLineStyles(plotter, styles);
    auto selector = plotter.SeriesStyleSelector();
    styles.area = selector ? selector->SelectAreaStyle(*this, AreaStyle()) : AreaStyle();
    // The same order as for the line: the negative style, then the general one as a start for the
    // selector, and at last the style chosen for the area above.
    if (Has(AreaStyleKinds(), MicroAreaSeriesStyleKinds::Negative)) {
        styles.areaBelow = AreaNegativeStyle();
        if (selector) {
            styles.areaBelow = selector->SelectAreaNegativeStyle(*this, styles.areaBelow ? styles.areaBelow : AreaStyle());
        }
        if (!styles.areaBelow) styles.areaBelow = styles.area;
    }
    PlotOutlines(plotter, styles, LineVisibility());
}

// --- Outlines

void MicroLineSeriesBase::PlotOutlines(MicroXYChartPlotter& plotter, const Styles& styles,
                                       MicroLineSeriesVisibility lineVisibility) const {
    const auto& points = *DataPoints();
    const auto* xAxis = plotter.GetXAxis(points.XType());
    const auto* yAxis = plotter.GetYAxis(points.YType());
    if (!xAxis || !yAxis) return;

    // Areas end below the pixels of the baseline, or at the edge where that lies outside. Those that only hang begin above.
    Size room = plotter.Room();
    double ownPixels = yAxis->Baseline() < yAxis->Maximum() ? 1 : 0;
    // With an axis from 0 to 19 and the baseline at 19, the edge is 20, just below the pixel of
    // the baseline. A baseline at 40 is also brought back to 20, and one above the axis to 0.
    double baseline = std::clamp(yAxis->GetPosition(yAxis->Baseline()) + ownPixels, yAxis->Start(), yAxis->End() + 1);
    bool hasShares = StackKind() == MicroXYSeriesStackKind::Percentage;
    auto placeOf = [&](const plotting::XYDataPoint& point, double value) {
        return hasShares ? yAxis->GetPercentagePosition(points.CategoryOf(point), value) : yAxis->GetPosition(value);
    };
    plotting::LineSeriesPointManager outlines(LineKind());
    MicroXYSeriesMarkerPlotter markers(*this, plotter, MarkerVisibility());
    for (const auto& point : points) {
        if (point.IsMissing()) {
            // Just skipping the point would join its neighbours across the missing value.
            outlines.AddGap();
            continue;
        }
        Point place(xAxis->GetPosition(point.xValueResolved), placeOf(point, point.yValueResolved));
        // The second value is the other edge of an area at this point: the baseline, or the value
        // that the point is stacked on.
        outlines.AddPoint(place, std::isnan(point.stackedValue) ? baseline : placeOf(point, point.stackedValue));
        markers.AddMarker(point, place);
    }

    // Limits cut off the data, but no part of a stroke that runs along them.
    using enum MicroXYChartPlotter::Layer;
    Rect areaRoom = plotter.DataArea();
    areaRoom.height += 1;  // with the pixels of the lowest values
    double half = StrokeThicknessOf(styles.line) / 2;
    // The middle of a stroke may lie right on a limit, and then half of its thickness is outside
    // the data area.
    Rect lineRoom = areaRoom.Inflate(half, half);
    Rect above(0, 0, room.width, baseline);
    // Meets the room above exactly at the baseline, so that no pixel belongs to both. Its height
    // reaches past the bottom, which the intersections below cut off.
    Rect below(0, baseline, room.width, room.height);

    bool isSplit = styles.lineBelow && lineVisibility == MicroLineSeriesVisibility::All;
    // One geometry serves both sides; only the rooms that it is cut to differ. So it is needed as
    // soon as either style is there.
    auto line = styles.line || styles.lineBelow ? outlines.CreateLine(0.5, 2 * half) : nullptr;
    if (Has(lineVisibility, MicroLineSeriesVisibility::Positive)) {
        // The line is drawn in one piece only if both sides are shown and there is no style for
        // below. Otherwise this part ends at the baseline.
        bool isWhole = lineVisibility == MicroLineSeriesVisibility::All && !isSplit;
        plotter.AddPath(line, styles.line, LineLayer, isWhole ? lineRoom : lineRoom.Intersect(above));
    }
    if (Has(lineVisibility, MicroLineSeriesVisibility::Negative)) {
        plotter.AddPath(line, styles.lineBelow, LineLayer, lineRoom.Intersect(below));
    }
    constexpr double DotSize = 3;
    auto filled = styles.area ? outlines.CreateArea(DotSize) : nullptr;
    // With a style for below, the same area is added twice, and each copy is cut to its side of
    // the baseline.
    plotter.AddPath(filled, styles.area, AreaLayer, styles.areaBelow ? areaRoom.Intersect(above) : areaRoom);
    plotter.AddPath(filled, styles.areaBelow, AreaLayer, areaRoom.Intersect(below));
}

}  // namespace veltramond::microcharts
