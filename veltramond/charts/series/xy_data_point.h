#pragma once

#include "veltramond/plotting/xy_data_points.h"

namespace veltramond::charts {

/// What a bar stands for: the data context of the bar, and of what its template shows.
class XYDataPoint : public Object {
    CLASS(XYDataPoint, Object)
public:
    XYDataPoint(const plotting::XYDataPointCollectionView& points, const plotting::XYDataPoint& point)
        : index(point.index),
          originalValue(points.OriginalValue(point)),
          xValue(points.XValue(point)),
          yValue(points.YValue(point)) {}

    int Index() const { return index; }
    /// The item, or the first of those that share the bar.
    const Value& OriginalValue() const { return originalValue; }
    // The category, and the value: of several items, their sum.
    const Value& XValue() const { return xValue; }
    const Value& YValue() const { return yValue; }

private:
    int index;
    Value originalValue;
    Value xValue;
    Value yValue;
};

}  // namespace veltramond::charts
