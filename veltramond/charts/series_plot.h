#pragma once

#include "veltramond/charts/axes/axis_plotter.h"

namespace veltramond::charts {

class XYSeriesBase;

/// One series of a plot: its points, and where they stand.
class SeriesPlot {
public:
    using Points = plotting::XYDataPointCollectionView;

    SeriesPlot(const XYSeriesBase& series, Points points, XYAxisPlotterBase& xAxis, XYAxisPlotterBase& yAxis);

    const XYSeriesBase& Series() const { return series; }
    const Points& DataPoints() const { return points; }
    bool IsHorizontal() const { return isHorizontal; }
    /// Along which the categories run, and the values.
    XYAxisPlotterBase& CategoryAxis() const { return isHorizontal ? xAxis : yAxis; }
    XYAxisPlotterBase& ValueAxis() const { return isHorizontal ? yAxis : xAxis; }

    /// Points that share a slot become one, those of a line only if it has one for each.
    void SumSlots();
    /// Series of one stack share it; null for one that stands alone.
    void Resolve(Ref<plotting::XYStack> stack);

    /// With a missing coordinate for a gap.
    Point PositionOf(const plotting::XYDataPoint& point) const;
    /// On the axis of the values: where the point's own part begins.
    double StartOf(const plotting::XYDataPoint& point) const;
    /// Whether something of the series lies in a part of the plot.
    bool ReachesInto(const Rect& area) const;

private:
    double PositionOfValue(double value, const plotting::XYDataPoint& point) const;

    const XYSeriesBase& series;
    Points points;
    XYAxisPlotterBase& xAxis;
    XYAxisPlotterBase& yAxis;
    bool isHorizontal;
    bool isPercentage;
    Ref<plotting::XYStack> stack;
};

}  // namespace veltramond::charts
