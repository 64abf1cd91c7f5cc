/*
 * Draws a featured measure over shaded bands, together with a projected measure and a mark to
 * compare with. A change to the collection of ranges runs OnRangesChanged, which points each range
 * back at the graph, so that a later change of a range can refresh it. Plot settles the ends of
 * the scale in FindEnds and places everything through one PlotScale. UpdateToolTip uses the same
 * ends and the same ValueOf, so that tip and picture agree.
 */
#include "veltramond/microcharts/values/micro_bullet_graph.h"

#include "veltramond/microcharts/primitives/plot_shapes.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/plotting/fixed_geometry.h"
#include "veltramond/plotting/xy_data_points.h"
#include "veltramond/ui/drawing/ui_color.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace veltramond::microcharts {

using platform::Affects;

// No handler here: OnPropertyChanged below passes the change on to the graph.
DEFINE_PROPERTY(MicroQualitativeRange, Value, plotting::Missing)

DEFINE_PROPERTY(MicroBulletGraph, Orientation, platform::Orientation::Horizontal, Affects::Nothing,
                &MicroBulletGraph::Refresh)
DEFINE_PROPERTY(MicroBulletGraph, Minimum, plotting::Missing, Affects::Nothing, &MicroBulletGraph::Refresh)
DEFINE_PROPERTY(MicroBulletGraph, Maximum, plotting::Missing, Affects::Nothing, &MicroBulletGraph::Refresh)
DEFINE_PROPERTY(MicroBulletGraph, FeaturedMeasureValue, 0.0, Affects::Nothing, &MicroBulletGraph::Refresh)
DEFINE_PROPERTY(MicroBulletGraph, FeaturedMeasureAscent, ui::Unit::Percentage(33.3), Affects::Nothing,
                &MicroBulletGraph::Refresh)
DEFINE_PROPERTY(MicroBulletGraph, FeaturedMeasureBrush, nullptr, Affects::Nothing, &MicroBulletGraph::Refresh)
DEFINE_PROPERTY(MicroBulletGraph, ProjectedMeasureValue, plotting::Missing, Affects::Nothing, &MicroBulletGraph::Refresh)
DEFINE_PROPERTY(MicroBulletGraph, ProjectedMeasureBrush, nullptr, Affects::Nothing, &MicroBulletGraph::Refresh)
DEFINE_PROPERTY(MicroBulletGraph, ComparativeMeasureValue, plotting::Missing, Affects::Nothing, &MicroBulletGraph::Refresh)
DEFINE_PROPERTY(MicroBulletGraph, ComparativeMeasureAscent, ui::Unit::Percentage(66.7), Affects::Nothing,
                &MicroBulletGraph::Refresh)
DEFINE_PROPERTY(MicroBulletGraph, ComparativeMeasureExtent, ui::Unit::Pixel(2), Affects::Nothing, &MicroBulletGraph::Refresh)
DEFINE_PROPERTY(MicroBulletGraph, ComparativeMeasureBrush, nullptr, Affects::Nothing, &MicroBulletGraph::Refresh)
DEFINE_PROPERTY(MicroBulletGraph, ThemeBaseColor, platform::Colors::Black, Affects::Nothing, &MicroBulletGraph::Refresh)
DEFINE_PROPERTY(MicroBulletGraph, LegendStringFormat, {}, Affects::Nothing, &MicroBulletGraph::Refresh)

// --- Ranges

void MicroQualitativeRange::OnPropertyChanged(const platform::PropertyChange& change) {
    Control::OnPropertyChanged(change);
    // Runs for every property, so a new Background repaints the graph just as a new Value does. A
    // range outside a graph has nobody to tell.
    if (chart) chart->Refresh();
}

MicroBulletGraph::~MicroBulletGraph() {
    // Others may hold references to the ranges and change them after the graph is gone; a pointer
    // left behind would then dangle.
    for (const auto& range : attachedRanges) range->SetChart(nullptr);
}

void MicroBulletGraph::OnRangesChanged() {
    // The collection has already changed, so a removed range is found only in this copy. All are
    // let go first, and those that stayed get their graph back below.
    for (const auto& range : attachedRanges) range->SetChart(nullptr);
    attachedRanges.assign(qualitativeRanges.begin(), qualitativeRanges.end());
    for (const auto& range : attachedRanges) range->SetChart(this);
    ShowParts({attachedRanges.begin(), attachedRanges.end()});
    Refresh();
}

double MicroBulletGraph::ValueOf(const MicroQualitativeRange& range, double maximum) const {
    return std::isnan(range.Value()) ? maximum : range.Value();
}

// --- Plot

std::pair<double, double> MicroBulletGraph::FindEnds() const {
    plotting::XYDataPointCollectionView::Extent extent;
    // Zero is always taken in, so that bars have a base to start from: a measure of 70 with ranges
    // to 50 and 100 gives 0 to 100. A Minimum or Maximum that is set replaces the found end.
    extent.Include(0);
    for (double value : {FeaturedMeasureValue(), ProjectedMeasureValue(), ComparativeMeasureValue()}) extent.Include(value);
    for (const auto& range : attachedRanges) extent.Include(range->Value());
    return {std::isnan(Minimum()) ? extent.minimum : Minimum(), std::isnan(Maximum()) ? extent.maximum : Maximum()};
}

Ref<platform::Brush> MicroBulletGraph::GetOrCreateBrush(Ref<platform::Brush> brush, double lightness) const {
    // A brush from the page wins and is not lightened.
    if (brush) return brush;
    ui::UIColor shade = ThemeBaseColor();
    shade.Lighten(lightness);
    return Make<platform::SolidColorBrush>(shade.ToColor());
}

void MicroBulletGraph::Plot(Size room) {
    auto [minimum, maximum] = FindEnds();
    PlotScale scale(Orientation(), room, minimum, maximum);
    PlotRanges(scale);
    // The projected bar is as thick as the featured one, so its lighter shade is what tells the
    // two apart.
    PlotMeasure(scale, ProjectedMeasureValue(), GetOrCreateBrush(ProjectedMeasureBrush(), 0.45), ProjectedLayer);
    PlotMeasure(scale, FeaturedMeasureValue(), GetOrCreateBrush(FeaturedMeasureBrush(), 0), FeaturedLayer);
    PlotComparativeMeasure(scale);
}

/// How light the bands are, from the lowest on: the more of them, the darker they begin.
static double LightnessOf(size_t index, size_t count) {
    static constexpr double Few[] = {0.65, 0.9};
    static constexpr double Three[] = {0.6, 0.75, 0.9};
    static constexpr double Many[] = {0.5, 0.65, 0.8, 0.9, 0.97};
    // One or two bands take the first list and four or more the last; beyond the fifth, all are
    // 0.99.
    auto shades = count < 3 ? std::span<const double>(Few) : count == 3 ? std::span<const double>(Three) : Many;
    return index < shades.size() ? shades[index] : 0.99;
}

void MicroBulletGraph::PlotRanges(const PlotScale& scale) {
    // Sorts a copy, since the tip counts the ranges in the order of the page. ValueOf puts those
    // without a value at the maximum, among the longest.
    auto ranges = attachedRanges;
    std::ranges::stable_sort(ranges, std::greater(), [&](const auto& range) { return ValueOf(*range, scale.Maximum()); });
    // Each lies on the longer ones.
    for (size_t i = 0; i < ranges.size(); ++i) {
        // The longest comes first and is the lightest. Ranges to 30, 60 and 100 are drawn as 100
        // with 0.9, 60 with 0.75 and 30 with 0.6.
        double lightness = LightnessOf(ranges.size() - 1 - i, ranges.size());
        auto& band = Surface().Add<PlotBars>(nullptr, RangeLayer);
        band.SetFill(GetOrCreateBrush(ranges[i]->Background(), lightness));
        // The 0 is a position, not a value: bands begin at the start of the scale even when that
        // is below zero.
        band.Show({scale.MakeRect(0, scale.GetPosition(ValueOf(*ranges[i], scale.Maximum())), scale.Thickness())});
    }
}

void MicroBulletGraph::PlotMeasure(const PlotScale& scale, double value, const Ref<platform::Brush>& brush, Layer layer) {
    if (std::isnan(value)) return;
    double end = scale.GetPosition(value);
    // Happens only with a Minimum set above zero, because FindEnds takes in zero otherwise.
    if (scale.Minimum() > 0) {
        constexpr double Width = 9;
        const auto share = ui::Unit::Percentage(66.7);
        // The dot covers 9 pixels with the value in the middle one: an end of 50 gives 46 to 55.
        double start = end - std::floor(Width / 2);
        Rect bounds = scale.MakeRect(start, start + Width, share.GetPixels(scale.Thickness()));
        auto outline = platform::CanvasGeometry::Ellipse(bounds.Center(), bounds.width / 2, bounds.height / 2);
        auto& dot = Surface().Add<PlotPath>(nullptr, layer);
        dot.SetFill(brush);
        dot.Show(Make<plotting::FixedGeometry>(std::move(outline)), bounds);
        return;
    }
    double zero = scale.GetPosition(0);
    auto& bar = Surface().Add<PlotBars>(nullptr, layer);
    bar.SetFill(brush);
    double thickness = FeaturedMeasureAscent().GetPixels(scale.Thickness());
    // A negative value ends before zero, so the two are put in order to keep the width from being
    // negative.
    bar.Show({scale.MakeRect(std::min(zero, end), std::max(zero, end), thickness)});
}

void MicroBulletGraph::PlotComparativeMeasure(const PlotScale& scale) {
    if (std::isnan(ComparativeMeasureValue())) return;
    auto extent = ComparativeMeasureExtent();
    double length = std::max(0.0, extent.GetPixels(scale.Length()));
    double end = scale.GetPosition(ComparativeMeasureValue());
    // An extent of exactly 100% means a bar from the start of the scale up to the value instead of
    // a mark around it.
    bool isBar = extent == ui::Unit::Percentage(100);
    // nearbyint rounds halves to even by default: a length of 9 at 50 starts at 46 and ends at 55.
    double start = isBar ? 0 : end - std::nearbyint(length / 2);
    auto& mark = Surface().Add<PlotBars>(nullptr, ComparativeLayer);
    mark.SetFill(GetOrCreateBrush(ComparativeMeasureBrush(), 0));
    double thickness = ComparativeMeasureAscent().GetPixels(scale.Thickness());
    mark.Show({scale.MakeRect(start, isBar ? end : start + length, thickness)});
}

void MicroBulletGraph::UpdateToolTip() {
    auto [minimum, maximum] = FindEnds();
    // Missing measures read 0 in the tip, as do ranges beyond the last one.
    auto known = [](double value) { return std::isnan(value) ? 0 : value; };
    auto rangeAt = [&, end = maximum](size_t index) {
        return index < attachedRanges.size() ? ValueOf(*attachedRanges[index], end) : 0;
    };
    // The order is what a page's format refers to: {3} and {4} are the ends of the scale, {5} to
    // {9} the ranges in the order of the collection, not by length.
    ShowLegend(*this, LegendStringFormat(),
               {FeaturedMeasureValue(), known(ProjectedMeasureValue()), known(ComparativeMeasureValue()), minimum, maximum,
                rangeAt(0), rangeAt(1), rangeAt(2), rangeAt(3), rangeAt(4)});
}

}  // namespace veltramond::microcharts
