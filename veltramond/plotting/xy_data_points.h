#pragma once

#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/plotting/data_type_helper.h"
#include "veltramond/plotting/property_path_parser.h"
#include "veltramond/plotting/series_kinds.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <unordered_map>

namespace veltramond::base {
class IReadOnlyList;
}

namespace veltramond::plotting {

/// One point of a series, in numbers of its axes (DataTypeHelper). Each may be missing.
struct XYDataPoint {
    int index = 0;
    double xValue = Missing;
    double yValue = Missing;
    /// Where it is drawn: in a stack, at the end of all below it and its own.
    double xValueResolved = Missing;
    double yValueResolved = Missing;
    /// The end of what it stands on; missing when that is the baseline.
    double stackedValue = Missing;
    /// The slot or group that it stands for, or -1.
    int slot = -1;
    /// The item that it shows, or the first of several.
    int item = 0;

    /// A gap: no bar, no marker, and the line ends.
    bool IsMissing() const { return std::isnan(xValueResolved + yValueResolved); }
};

/// What a series says about its items.
struct XYSeriesReading {
    std::optional<std::u16string> xPath;
    std::optional<std::u16string> yPath;
    /// Horizontal: the categories run along X, the values along Y.
    platform::Orientation orientation = platform::Orientation::Horizontal;
    /// From twice as many items on, runs of them become one point each, so that about this many are left. None for series
    /// that sum up slots.
    std::optional<int> optimalAggregationCount;
    AggregationKind primaryAggregationKind = AggregationKind::Average;  // of the values
    AggregationKind secondaryAggregationKind = AggregationKind::First;  // of the categories
    /// Bars stand side by side: without a path to their categories they are numbered, however many items each one shows.
    bool requiresSlottedLayout = false;
    /// As ItemsFollower counts them.
    int64_t countOfLeft = 0;
};

/// How far the series of one stack reach, at each category. A chart has one for each kind of stack and orientation, and
/// hands it to its visible series in their order.
class XYStack {
public:
    /// Missing where nothing stands. When all series are resolved, this is the whole that their shares are taken of.
    double EndAt(double category) const { return EndIn(ends, category); }
    void SetEnd(double category, double end) { ends[category] = end; }
    // Of bars that hang from the baseline.
    double LowerEndAt(double category) const { return EndIn(lowerEnds, category); }
    void SetLowerEnd(double category, double end) { lowerEnds[category] = end; }

private:
    using Ends = std::unordered_map<double, double>;
    static double EndIn(const Ends& ends, double category) {
        auto end = ends.find(category);
        return end == ends.end() ? Missing : end->second;
    }

    Ends ends;
    Ends lowerEnds;
};

/// How points are placed.
struct XYResolving {
    XYStack* stack = nullptr;
    /// Bars: what is negative hangs from the baseline. Any other stack only grows, away from it.
    bool hasTwoSides = false;
    /// Each point stands one above or below the baseline.
    bool isNormalized = false;
};

/// The points of a series, made anew for each plot: read, then perhaps summed up by slots, then resolved. In this order, so
/// that nothing is averaged across categories.
class XYDataPointCollectionView {
public:
    struct Extent {
        double minimum = Missing;
        double maximum = Missing;
        void Include(double value);
    };

    /// The source is any list, or text such as "1;2;3.5"; anything else has no points. Without a path, a category is the
    /// place in the list and a value the item itself. A path that leads nowhere is an InvalidPropertyPathException.
    XYDataPointCollectionView(const Value& itemsSource, const XYSeriesReading& reading);

    /// Makes one point of all in a slot or group, with the sum of their values, in the order of the slots. `slots` says for
    /// each point where it belongs, and -1 leaves it out. If the series has no values at all, its points are counted.
    void SumSlots(std::span<const int> slots);
    /// Says where the points are drawn.
    void Resolve(const Value& baseline, const XYResolving& resolving = {});

    int Count() const { return static_cast<int>(points.size()); }
    const XYDataPoint& operator[](int index) const { return points[index]; }
    auto begin() const { return points.begin(); }
    auto end() const { return points.end(); }

    /// Those of the axes (DataTypeHelper::AxisTypeOf). Any other type is that of categories, which have no numbers. Null
    /// when nothing tells.
    const Type* XType() const { return x.type; }
    const Type* YType() const { return y.type; }
    /// What the axes have to show.
    const Extent& XExtent() const { return x.extent; }
    const Extent& YExtent() const { return y.extent; }

    // Boxed, for labels, and to compare categories. Null when missing.
    Value XValue(const XYDataPoint& point) const { return ValueOf(x, point.xValue, point); }
    Value YValue(const XYDataPoint& point) const { return ValueOf(y, point.yValue, point); }
    /// The item itself.
    Value OriginalValue(const XYDataPoint& point) const;

    /// Whether points of two series stand at the same categories, for the same items, or each for one: others can't be
    /// stacked.
    bool Meets(const XYDataPointCollectionView& other) const;
    /// Where the point stands in a stack: its slot or its category.
    double CategoryOf(const XYDataPoint& point) const;
    /// All that a point is within its series. Nothing for a gap.
    ChartMarkerVisibility KindsOf(const XYDataPoint& point) const;

private:
    struct Coordinate {
        PropertyPathParser path;
        bool isPlace = false;  // in the list, for want of a path
        const Type* type = nullptr;
        Extent extent;
    };
    class Reader;

    void Read(const XYSeriesReading& reading);
    void FindExtents(bool isNormalized);
    Value ValueOf(const Coordinate& coordinate, double number, const XYDataPoint& point) const;

    bool isHorizontal;
    Ref<base::IReadOnlyList> source;
    Coordinate x;
    Coordinate y;
    std::vector<XYDataPoint> points;

    // Known once they are resolved.
    double baseline = 0;
    Extent values;
    int firstIndex = -1;
    int lastIndex = -1;
};

/// Whether the series of each stack meet. A series answers with the stack in which it stands, or with nothing.
template <class Series, class StackOf, class PointsOf>
bool DoStacksMeet(const Series& series, StackOf stackOf, PointsOf pointsOf) {
    return std::ranges::all_of(series, [&](const auto& each) {
        auto stack = stackOf(each);
        return !stack || pointsOf(each).Meets(pointsOf(*std::ranges::find(series, stack, stackOf)));
    });
}

}  // namespace veltramond::plotting
