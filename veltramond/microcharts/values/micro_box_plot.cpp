/*
 * Turns a list of numbers into the shapes of a box plot. A change of Values or IqrMultiplier goes
 * through ReadValues, which works out the statistics once and keeps them; the other properties
 * only ask for a new plot through Refresh. Plot lays a PlotScale over the room and adds whiskers,
 * box, mean, median and outliers from the kept statistics, and UpdateToolTip shows the same
 * numbers. Shapes are placed along and across the scale, so that one piece of code serves both
 * orientations.
 */
#include "veltramond/microcharts/values/micro_box_plot.h"

#include "veltramond/base/observable_collection.h"
#include "veltramond/microcharts/primitives/micro_chart_marker.h"
#include "veltramond/microcharts/primitives/plot_shapes.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/plotting/xy_data_points.h"

#include <algorithm>
#include <cmath>

namespace veltramond::microcharts {

using platform::Affects;

DEFINE_PROPERTY(MicroBoxPlot, Values, nullptr, Affects::Nothing, &MicroBoxPlot::OnValuesChanged)
DEFINE_PROPERTY(MicroBoxPlot, Orientation, platform::Orientation::Horizontal, Affects::Nothing, &MicroBoxPlot::Refresh)
DEFINE_PROPERTY(MicroBoxPlot, Minimum, plotting::Missing, Affects::Nothing, &MicroBoxPlot::Refresh)
DEFINE_PROPERTY(MicroBoxPlot, Maximum, plotting::Missing, Affects::Nothing, &MicroBoxPlot::Refresh)
DEFINE_PROPERTY(MicroBoxPlot, BoxStyle, nullptr, Affects::Nothing, &MicroBoxPlot::Refresh)
DEFINE_PROPERTY(MicroBoxPlot, IqrMultiplier, 1.5, Affects::Nothing, &MicroBoxPlot::ReadValues)
DEFINE_PROPERTY(MicroBoxPlot, WhiskerStyle, nullptr, Affects::Nothing, &MicroBoxPlot::Refresh)
DEFINE_PROPERTY(MicroBoxPlot, WhiskerAscent, ui::Unit::Percentage(50), Affects::Nothing, &MicroBoxPlot::Refresh)
DEFINE_PROPERTY(MicroBoxPlot, IsMedianVisible, true, Affects::Nothing, &MicroBoxPlot::Refresh)
DEFINE_PROPERTY(MicroBoxPlot, MedianStyle, nullptr, Affects::Nothing, &MicroBoxPlot::Refresh)
DEFINE_PROPERTY(MicroBoxPlot, IsMeanVisible, false, Affects::Nothing, &MicroBoxPlot::Refresh)
DEFINE_PROPERTY(MicroBoxPlot, MeanStyle, nullptr, Affects::Nothing, &MicroBoxPlot::Refresh)
DEFINE_PROPERTY(MicroBoxPlot, AreOutliersVisible, false, Affects::Nothing, &MicroBoxPlot::Refresh)
DEFINE_PROPERTY(MicroBoxPlot, OutlierStyle, nullptr, Affects::Nothing, &MicroBoxPlot::Refresh)
DEFINE_PROPERTY(MicroBoxPlot, LegendStringFormat, {}, Affects::Nothing, &MicroBoxPlot::Refresh)

// --- Numbers

void MicroBoxPlot::OnValuesChanged() {
    // Null for values that cannot tell of changes, such as text. The empty subscription then takes
    // the place of the one to the former list.
    auto list = base::As<base::INotifyCollectionChanged>(Values().Object());
    valuesChanged =
        list ? list->CollectionChanged().Subscribe([this](auto&, const auto&) { ReadValues(); }) : Subscription();
    ReadValues();
}

void MicroBoxPlot::ReadValues() {
    // NaN must not get through: it has no place in an ascending order and would make the mean NaN
    // as well.
    std::vector<double> numbers;
    for (const auto& point : plotting::XYDataPointCollectionView(Values(), {})) {
        if (!std::isnan(point.yValue)) numbers.push_back(point.yValue);
    }
    statistics = BoxPlotStatistics(std::move(numbers), IqrMultiplier());
    Refresh();
}

double MicroBoxPlot::LowestShown() const {
    // The values are sorted, so the ends are the first and the last. For 1;2;3;4;5;6;30 and a
    // multiplier of 1.5 the quartiles are 2 and 6 and the whiskers end at 1 and 6; the highest
    // shown is 30 with outliers, 6 without.
    return AreOutliersVisible() && !statistics.values.empty() ? statistics.values.front() : statistics.lowerWhisker;
}

double MicroBoxPlot::HighestShown() const {
    return AreOutliersVisible() && !statistics.values.empty() ? statistics.values.back() : statistics.upperWhisker;
}

// --- Plot

PlotScale MicroBoxPlot::MakeScale(Size room) const {
    double lowest = LowestShown();
    double highest = HighestShown();
    // Half a stroke sticks out beyond the end of a whisker; a thickness of 3 needs a margin of 2.
    double ofWhisker = std::ceil(StrokeThicknessOf(WhiskerStyle()) / 2);
    ScaleMargins margins{ofWhisker, ofWhisker};
    if (AreOutliersVisible()) {
        // This marker is never shown. It takes on the style only to tell its size along the scale;
        // fmax turns a size of NaN into 0.
        auto marker = Make<MicroChartMarker>();
        marker->SetStyle(OutlierStyle());
        bool isHorizontal = Orientation() == platform::Orientation::Horizontal;
        double ofOutlier = std::ceil(std::fmax(0, isHorizontal ? marker->Width() : marker->Height()) / 2);
        // Only a side that has outliers gets room for half a marker; the other keeps the margin of
        // the whisker.
        if (lowest < statistics.lowerWhisker) margins.low = ofOutlier;
        if (highest > statistics.upperWhisker) margins.high = ofOutlier;
    }
    return {Orientation(), room, std::isnan(Minimum()) ? lowest : Minimum(), std::isnan(Maximum()) ? highest : Maximum(),
            margins};
}

void MicroBoxPlot::Plot(Size room) {
    // Without values the statistics are all 0, which would otherwise be drawn as a box at zero.
    if (statistics.values.empty()) return;
    PlotScale scale = MakeScale(room);
    if (IqrMultiplier() > 0) PlotWhiskers(scale);
    if (BoxStyle()) {
        double start = scale.GetPosition(statistics.lowerQuartile);
        double end = scale.GetPosition(statistics.upperQuartile);
        Surface().Add<PlotBars>(BoxStyle(), BoxLayer).Show({scale.MakeRect(start, end, scale.Thickness())});
    }
    if (IsMeanVisible()) PlotMark(scale, statistics.mean, MeanStyle(), MeanLayer);
    if (IsMedianVisible()) PlotMark(scale, statistics.median, MedianStyle(), MedianLayer);
    if (AreOutliersVisible()) PlotOutliers(scale);
}

/// The middle of a line across the scale: sharp, and never beyond the ends.
static double FindMark(const PlotScale& scale, double value, double thickness) {
    // An odd stroke is centred on half a pixel to fill whole ones: thickness 1 at 10 becomes 10.5
    // and covers 10 to 11. The limits then keep it inside, from 1.5 to 98.5 for thickness 3 on a
    // length of 100. On a scale shorter than the stroke, the lower limit wins.
    double place = scale.GetPosition(value) + (std::fmod(thickness, 2) == 0 ? 0 : 0.5);
    return std::max(thickness / 2, std::min(place, scale.Length() - thickness / 2));
}

void MicroBoxPlot::PlotWhiskers(const PlotScale& scale) {
    // The names bind by position, so they must follow the order of the members in
    // BoxPlotStatistics. Two of them swapped would still compile.
    const auto& [values, lowerWhisker, lowerQuartile, median, upperQuartile, upperWhisker, mean] = statistics;
    if (!WhiskerStyle() || (lowerWhisker == lowerQuartile && upperWhisker == upperQuartile)) return;
    double thickness = StrokeThicknessOf(WhiskerStyle());
    Lines lines;
    double length = std::floor(WhiskerAscent().GetPixels(scale.Thickness()));
    // An odd length has a middle pixel. Of a thickness of 21, 50% gives 10, then 11, and a side of
    // 5: the stroke runs from 5 to 16.
    if (length < scale.Thickness() && std::fmod(length, 2) == 0) ++length;
    double side = std::floor(std::max(0.0, scale.Thickness() - length) / 2);
    double middle = scale.FindMiddle(thickness);
    auto addWhisker = [&](double from, double to) {
        // Nothing to draw for a whisker without length, or for one that lies wholly beyond an end
        // of the scale.
        if (from == to || (scale.GetPosition(from) == scale.GetPosition(to) && !scale.Contains(to))) return;
        double end = scale.Contains(to) ? FindMark(scale, to, thickness) : scale.GetPosition(to);
        lines.emplace_back(scale.MakePoint(scale.GetPosition(from), middle), scale.MakePoint(end, middle));
        // A whisker cut off by the scale gets no end stroke, which would claim that it ends there.
        if (WhiskerAscent().Value() == 0 || !scale.Contains(to)) return;
        lines.emplace_back(scale.MakePoint(end, side), scale.MakePoint(end, scale.Thickness() - side));
    };
    addWhisker(lowerQuartile, lowerWhisker);
    addWhisker(upperQuartile, upperWhisker);
    Surface().Add<PlotPath>(WhiskerStyle(), WhiskerLayer).Show(MakeOutline(lines), Rect({}, Surface().RoomSize()));
}

void MicroBoxPlot::PlotMark(const PlotScale& scale, double value, const Ref<const platform::Style>& style, Layer layer) {
    // A value beyond the limits is left out rather than drawn at the edge, where it would be
    // misread.
    if (!style || !scale.Contains(value)) return;
    double place = FindMark(scale, value, StrokeThicknessOf(style));
    auto line = MakeOutline({{scale.MakePoint(place, 0), scale.MakePoint(place, scale.Thickness())}});
    Surface().Add<PlotPath>(style, layer).Show(line, Rect({}, Surface().RoomSize()));
}

void MicroBoxPlot::PlotOutliers(const PlotScale& scale) {
    for (double value : statistics.values) {
        // A value equal to the end of a whisker belongs to the whisker.
        bool isOutside = value < statistics.lowerWhisker || value > statistics.upperWhisker;
        if (!isOutside || !scale.Contains(value)) continue;
        Point place = scale.MakePoint(scale.GetPosition(value), std::floor(scale.Thickness() / 2));
        Surface().AddMarker(place, OutlierStyle(), OutlierLayer);
    }
}

void MicroBoxPlot::UpdateToolTip() {
    // The order is what {0} to {8} in a page's format refer to, {3} being the median and {8} the
    // count. Moving an entry changes the meaning of existing formats.
    ShowLegend(
        *this, LegendStringFormat(),
        {LowestShown(), statistics.lowerWhisker, statistics.lowerQuartile, statistics.median, statistics.upperQuartile,
         statistics.upperWhisker, HighestShown(), statistics.mean, static_cast<double>(statistics.values.size())});
}

}  // namespace veltramond::microcharts
