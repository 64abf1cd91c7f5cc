/*
 * Turns the data points of a series into bars that run from the baseline, or from the end of the
 * bar below in a stack, to the value. PlotSeries takes one axis for categories and one for values,
 * depending on the orientation. SpanOf gives each bar its extent along the values, and GroupOf
 * puts it into one of the looks that SelectStyles has prepared. Each look that has a style and
 * bars becomes one shape at the end, while markers are handed on point by point. The data points
 * must have been prepared before, as their resolved and stacked values are read here.
 */
#include "veltramond/microcharts/series/micro_bar_series.h"

#include "veltramond/microcharts/palettes/micro_series_style_selector.h"
#include "veltramond/microcharts/primitives/plot_shapes.h"
#include "veltramond/microcharts/series/micro_xy_series_marker_plotter.h"
#include "veltramond/microcharts/xy/micro_xy_chart_plotter.h"
#include "veltramond/platform/markup/style.h"

#include <algorithm>
#include <cmath>

namespace veltramond::microcharts {

using platform::Affects;

// These settings do not affect the layout of the series itself. A change goes through Refresh to
// the chart, which plots again.
DEFINE_PROPERTY(MicroBarSeriesBase, Orientation, platform::Orientation::Horizontal, Affects::Nothing,
                &MicroBarSeriesBase::Refresh)
DEFINE_PROPERTY(MicroBarSeriesBase, BarSpacing, ui::Unit::Pixel(1), Affects::Nothing, &MicroBarSeriesBase::Refresh)
DEFINE_PROPERTY(MicroBarSeriesBase, BarStyle, nullptr, Affects::Nothing, &MicroBarSeriesBase::Refresh)
DEFINE_PROPERTY(MicroBarSeriesBase, BarHighStyle, nullptr, Affects::Nothing, &MicroBarSeriesBase::Refresh)
DEFINE_PROPERTY(MicroBarSeriesBase, BarLowStyle, nullptr, Affects::Nothing, &MicroBarSeriesBase::Refresh)
DEFINE_PROPERTY(MicroBarSeriesBase, BarNegativeStyle, nullptr, Affects::Nothing, &MicroBarSeriesBase::Refresh)
DEFINE_PROPERTY(MicroBarSeriesBase, BarStyleKinds, MicroBarSeriesStyleKinds::None, Affects::Nothing,
                &MicroBarSeriesBase::Refresh)
DEFINE_PROPERTY(MicroBarSeriesBase, MarkerVisibility, MicroChartMarkerVisibility::None, Affects::Nothing,
                &MicroBarSeriesBase::Refresh)

namespace {

using Kind = MicroChartMarkerVisibility;

/// The bars of one look.
struct BarGroup {
    // What GroupOf searches by. The group with All stands last and takes the bars that no special
    // group has taken.
    Kind kind;
    // May be null; then PlotSeries leaves out the bars of this group.
    Ref<const platform::Style> style;
    std::vector<Rect> bars;
};

/// The special ones first. Those without a style of their own look like all others.
std::vector<BarGroup> SelectStyles(const MicroBarSeriesBase& series, const Ref<MicroSeriesStyleSelector>& selector) {
    using Selector = MicroSeriesStyleSelector;
    using Kinds = MicroBarSeriesStyleKinds;
    auto ownStyle = series.BarStyle();
    auto style = selector ? selector->SelectAreaStyle(series, ownStyle) : ownStyle;
    std::vector<BarGroup> groups;
    auto add = [&](Kinds styleKind, Kind kind, Ref<const platform::Style> special, auto select) {
        // Only the kinds that are asked for get a group. With High and Low set, the value is 6: 6
        // & 4 and 6 & 2 are not zero, but 6 & 1 is, so there are groups for Low, High and All.
        if ((static_cast<int>(series.BarStyleKinds()) & static_cast<int>(styleKind)) == 0) return;
        // The selector starts from the special style, or from the general one of the series if
        // there is none. If it returns null, the bar falls back to the look of all others.
        if (selector) special = (selector.get()->*select)(series, special ? special : ownStyle);
        groups.push_back({kind, special ? special : style, {}});
    };
    // The order is a ranking, because GroupOf takes the first group that fits: a bar that is both
    // low and negative looks low.
    add(Kinds::Low, Kind::Low, series.BarLowStyle(), &Selector::SelectAreaLowStyle);
    add(Kinds::High, Kind::High, series.BarHighStyle(), &Selector::SelectAreaHighStyle);
    add(Kinds::Negative, Kind::Negative, series.BarNegativeStyle(), &Selector::SelectAreaNegativeStyle);
    groups.push_back({Kind::All, style, {}});
    return groups;
}

/// The one that a bar belongs to.
BarGroup& GroupOf(std::vector<BarGroup>& groups, Kind kinds) {
    auto find = [&](Kind kind) {
        return std::ranges::find_if(groups, [&](const auto& group) { return plotting::Has(group.kind, kind); });
    };
    // Of equal values, each is the highest and the lowest.
    auto highest = find(Kind::High);
    // If High has no group of its own, the search ends at another group, so its kind is compared
    // before it is used. A positive bar that is both highest and lowest thus goes to High although
    // Low stands first; one that is not positive goes through the plain search, where Low wins.
    bool isHighest = plotting::Has(kinds, Kind::High) && plotting::Has(kinds, Kind::Positive) && highest->kind == Kind::High;
    return isHighest ? *highest : *find(kinds);
}

/// The pixels of a bar along its values.
struct Span {
    double start = 0;
    double end = 0;
};

/// From the pixel of the baseline, or from the end of the bar below. What the limits leave out is cut off.
Span SpanOf(double from, double to, bool isStacked, const MicroXYAxis& axis, double room) {
    // With limits at 0 and 19, a stacked bar from 25 to 30 lies wholly outside and gets an empty
    // span, which PlotSeries skips. One from 10 to 30 starts inside and is only cut.
    bool isBeyond = (to < axis.Start() && from <= axis.Start()) || (to > axis.End() && from >= axis.End());
    if (isBeyond) return {};
    double start = std::max(std::min(from, to), axis.Start());
    double end = std::max(from, to);
    // With the pixel of the baseline, where a line may lie, and at least one beyond it.
    if (!isStacked) end = to <= from ? end + 1 : std::max(end, from + 2);
    // With the baseline at 10, a value at 4 gives 4 to 11, and a value at 10.5 gives 10 to 12. The
    // end may go one pixel past the axis end, to keep the pixel that starts there, but not past
    // the room.
    end = std::min({end, axis.End() + 1, room});
    // A bar that stands alone keeps one pixel even if the cut leaves nothing: start 20 in a room
    // of 20 becomes 19 to 20. In a stack it may vanish, as a pixel of its own would cover its
    // neighbour.
    if (end <= start && !isStacked) {
        end = std::min(start + 1, room);
        start = end - 1;
    }
    return {start, end};
}

}  // namespace

platform::Thickness MicroBarSeriesBase::GetMinimumMargin() const {
    return MarkerVisibility() == MicroChartMarkerVisibility::None ? platform::Thickness() : MarkerMargin;
}

void MicroBarSeriesBase::PlotSeries(MicroXYChartPlotter& plotter) const {
    const auto& points = *DataPoints();
    const auto* xAxis = plotter.GetXAxis(points.XType());
    const auto* yAxis = plotter.GetYAxis(points.YType());
    if (!xAxis || !yAxis) return;

    bool isHorizontal = Orientation() == platform::Orientation::Horizontal;
    const auto& categories = isHorizontal ? *xAxis : *yAxis;
    const auto& values = isHorizontal ? *yAxis : *xAxis;
    double room = isHorizontal ? plotter.Room().height : plotter.Room().width;
    bool hasShares = StackKind() == MicroXYSeriesStackKind::Percentage;
    auto placeOf = [&](const plotting::XYDataPoint& point, double value) {
        return hasShares ? values.GetPercentagePosition(points.CategoryOf(point), value) : values.GetPosition(value);
    };
    // In whole pixels of the screen, or some bars would be wider than others.
    double pixel = categories.FloorToPixel(1);
    // With a pixel of 1 and slots of 10, a spacing of 2.5 is rounded up to 3 and leaves a
    // thickness of 7. Where the spacing uses up the slot, the bar still keeps one pixel of the
    // screen.
    double spacing = std::ceil(BarSpacing().GetPixels(categories.SlotSize())) * pixel;
    double thickness = std::max(pixel, categories.FloorToPixel(categories.SlotSize() - spacing));
    double baseline = values.GetPosition(values.Baseline());

    auto groups = SelectStyles(*this, plotter.SeriesStyleSelector());
    MicroXYSeriesMarkerPlotter markers(*this, plotter, MarkerVisibility());
    for (const auto& point : points) {
        if (point.IsMissing()) continue;
        double category = isHorizontal ? point.xValueResolved : point.yValueResolved;
        // A category outside the limits is left out as a whole, with its marker. Values outside
        // are cut by SpanOf instead.
        if (category < categories.Minimum() || category > categories.Maximum()) continue;
        double middle = categories.GetPosition(category);
        double place = placeOf(point, isHorizontal ? point.yValueResolved : point.xValueResolved);
        // NaN marks a point that stands on no other; such a bar starts at the baseline.
        bool isStacked = !std::isnan(point.stackedValue);
        auto [start, end] =
            SpanOf(isStacked ? placeOf(point, point.stackedValue) : baseline, place, isStacked, values, room);
        // Half of the spacing goes before the bar, rounded down: with a spacing of 3 and a slot
        // from 20 to 30, a bar of 7 lies from 21 to 28.
        double side =
            categories.FloorToPixel(categories.GetSlotStart(category) + categories.FloorToPixel(std::max(0.0, spacing) / 2));
        // Keeps the first and last bars within the axis. If a bar is thicker than the axis is
        // long, the start wins.
        side = std::max(categories.Start(), std::min(side, categories.End() - thickness));
        // Only the bar depends on this. A point whose bar has been cut away still goes to the
        // markers.
        if (end > start) {
            GroupOf(groups, points.KindsOf(point))
                .bars.push_back(isHorizontal ? Rect(side, start, thickness, end - start)
                                             : Rect(start, side, end - start, thickness));
        }
        markers.AddMarker(point, isHorizontal ? Point(middle, place) : Point(place, middle));
    }
    for (auto& [kind, style, bars] : groups) {
        if (style && !bars.empty()) {
            plotter.Surface().Add<PlotBars>(style, MicroXYChartPlotter::AreaLayer).Show(std::move(bars));
        }
    }
}

}  // namespace veltramond::microcharts
