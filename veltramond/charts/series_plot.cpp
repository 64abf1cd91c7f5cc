#include "veltramond/charts/series_plot.h"

#include "veltramond/charts/series/xy_series_base.h"

#include <set>

namespace veltramond::charts {

using plotting::XYDataPoint;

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
    return std::isnan(point.stackedValue) ? ValueAxis().GetBaselinePosition() : PositionOfValue(point.stackedValue, point);
}

}  // namespace veltramond::charts
