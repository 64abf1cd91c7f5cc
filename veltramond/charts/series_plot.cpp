/*
 * Turns the points of one series into places in the plot. SumSlots merges points by slot, and
 * Resolve works out where each begins and ends, alone or on a stack. PositionOf, StartOf and
 * ReachesInto read those results, so they need Resolve first. All of them think in categories and
 * values, and the orientation decides which axis and coordinate that means.
 */
#include "veltramond/charts/series_plot.h"

#include "veltramond/charts/series/xy_series_base.h"

#include <algorithm>
#include <optional>
#include <set>

namespace veltramond::charts {

using plotting::XYDataPoint;

// The series and the axes are kept by reference and must outlive the plot. Orientation and stack
// kind are read once, here.
SeriesPlot::SeriesPlot(const XYSeriesBase& series, Points points, XYAxisPlotterBase& xAxis, XYAxisPlotterBase& yAxis)
    : series(series),
      points(std::move(points)),
      xAxis(xAxis),
      yAxis(yAxis),
      isHorizontal(series.LogicalOrientation() == platform::Orientation::Horizontal),
      isPercentage(series.StackKind() == XYSeriesStackKind::Percentage) {}

void SeriesPlot::SumSlots() {
    if (CategoryAxis().SlotCount() == 0) return;
    std::vector<int> slots;
    for (const auto& point : points) slots.push_back(CategoryAxis().FindSlot(points, point));
    // Bars and grouped axes merge whatever shares a slot. Otherwise the set must be as large as
    // the list: slots 0, 0, 1 have two distinct ones for three points, so these stay apart.
    bool isSummed = series.RequiresSlottedLayout() || CategoryAxis().IsGrouped();
    if (isSummed || std::set<int>(slots.begin(), slots.end()).size() == slots.size()) points.SumSlots(slots);
}

void SeriesPlot::Resolve(Ref<plotting::XYStack> givenStack) {
    stack = std::move(givenStack);
    bool hasTwoSides = series.MainPart() == SeriesPart::Bar && !isPercentage;
    points.Resolve(ValueAxis().Baseline(), {.stack = stack.get(), .hasTwoSides = hasTwoSides});
}

double SeriesPlot::PositionOfValue(double value, const XYDataPoint& point) const {
    if (isPercentage) {
        // A share needs the whole, so all series of the stack must be resolved before: 1 in a
        // whole of 4 stands at 0.25. A whole of 0 would divide by zero and gives 0.
        double whole = stack->EndAt(points.CategoryOf(point));
        value = whole == 0 ? 0 : value / whole;
    }
    return ValueAxis().GetPositionForValue(value);
}

Point SeriesPlot::PositionOf(const XYDataPoint& point) const {
    double category = isHorizontal ? point.xValue : point.yValue;
    double along =
        point.slot >= 0 ? CategoryAxis().GetSlotPosition(point.slot) : CategoryAxis().GetPositionForValue(category);
    double across = PositionOfValue(isHorizontal ? point.yValueResolved : point.xValueResolved, point);
    return isHorizontal ? Point{along, across} : Point{across, along};
}

double SeriesPlot::StartOf(const XYDataPoint& point) const {
    // Without anything stacked below it, a point begins at the baseline.
    return std::isnan(point.stackedValue) ? ValueAxis().GetBaselinePosition() : PositionOfValue(point.stackedValue, point);
}

bool SeriesPlot::ReachesInto(const Rect& area) const {
    auto part = series.MainPart();
    bool isJoined = part == SeriesPart::Line || part == SeriesPart::Area;
    bool isFilled = part == SeriesPart::Bar || part == SeriesPart::Area;
    double halfWidth = part == SeriesPart::Bar ? CategoryAxis().SlotSize() / 2 : 0;
    // Along the categories, and across.
    auto turned = [&](Point point) { return isHorizontal ? point : Point{point.y, point.x}; };
    Point start = turned({area.x, area.y});
    Point end = turned({area.Right(), area.Bottom()});

    std::optional<Point> former;
    for (const auto& point : points) {
        if (point.IsMissing()) {
            former.reset();
            continue;
        }
        Point place = turned(PositionOf(point));
        // The first point, and the first after a gap, has no way leading to it and stands for
        // itself.
        Point from = isJoined && former ? *former : place;
        former = place;
        // The part of the way that lies beside the area.
        double left = std::max(start.x, std::min(from.x, place.x) - halfWidth);
        double right = std::min(end.x, std::max(from.x, place.x) + halfWidth);
        // The clipped span is empty: a way from 0 to 10 and an area from 20 to 30 give left 20 and
        // right 10.
        if (!(left <= right)) continue;
        auto heightAt = [&](double x) {
            // Straight between both ends: from (0, 0) to (10, 20) the height at 5 is 10. Equal x,
            // as with bars, would divide by zero.
            return from.x == place.x ? place.y : from.y + (place.y - from.y) * (x - from.x) / (place.x - from.x);
        };
        double bottom = isFilled ? StartOf(point) : place.y;
        double low = std::min(heightAt(left), heightAt(right));
        double high = std::max(heightAt(left), heightAt(right));
        if (isFilled) low = std::min(low, bottom), high = std::max(high, bottom);
        if (low <= end.y && high >= start.y) return true;
    }
    return false;
}

}  // namespace veltramond::charts
