#pragma once

#include "veltramond/base/type.h"

namespace veltramond::plotting {

/// What becomes of the values of several items that are drawn as one point. Missing ones count only for Last.
enum class AggregationKind { Average = 0, Maximum = 1, Minimum = 2, First = 3, Last = 4 };

/// Series of one kind stand on each other, with their values or with their shares of the whole.
enum class XYSeriesStackKind { None = 0, Normal = 1, Percentage = 2 };

enum class XYSeriesLineKind { Normal = 0, Spline = 1, Step = 2 };

/// The parts of a line above and below the baseline.
enum class LineSeriesVisibility { None = 0, Positive = 1, Negative = 2, All = 3 };

/// What a data point is within its series; also, which of them have markers.
enum class ChartMarkerVisibility {
    None = 0,
    Positive = 1,  // at the baseline or above
    Negative = 2,
    High = 4,
    Low = 8,
    First = 16,
    Last = 32,
    All = 63,
};
constexpr ChartMarkerVisibility operator|(ChartMarkerVisibility left, ChartMarkerVisibility right) {
    return static_cast<ChartMarkerVisibility>(static_cast<int>(left) | static_cast<int>(right));
}
constexpr bool Has(ChartMarkerVisibility set, ChartMarkerVisibility any) {
    return (static_cast<int>(set) & static_cast<int>(any)) != 0;
}

}  // namespace veltramond::plotting

ENUMERATION(veltramond::plotting::AggregationKind, u"AggregationKind", {u"Average", 0}, {u"Maximum", 1}, {u"Minimum", 2},
            {u"First", 3}, {u"Last", 4})
ENUMERATION(veltramond::plotting::XYSeriesStackKind, u"XYSeriesStackKind", {u"None", 0}, {u"Normal", 1}, {u"Percentage", 2})
ENUMERATION(veltramond::plotting::XYSeriesLineKind, u"XYSeriesLineKind", {u"Normal", 0}, {u"Spline", 1}, {u"Step", 2})
FLAGS(veltramond::plotting::LineSeriesVisibility, u"LineSeriesVisibility", {u"None", 0}, {u"Positive", 1}, {u"Negative", 2},
      {u"All", 3})
FLAGS(veltramond::plotting::ChartMarkerVisibility, u"ChartMarkerVisibility", {u"None", 0}, {u"Positive", 1},
      {u"Negative", 2}, {u"High", 4}, {u"Low", 8}, {u"First", 16}, {u"Last", 32}, {u"All", 63})
