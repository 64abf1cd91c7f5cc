/*
 * Reads the items of a source into points with one number per axis, and works out where these are
 * drawn. The constructor finds out which coordinate is a mere place and calls Read, where two
 * Readers aggregate runs of items. SumSlots may then merge the points of a category. Resolve comes
 * after that: it applies the baseline and the stack and finds the extents, which KindsOf relies
 * on. A gap is NaN on the whole way, so comparisons with it are false and sums with it stay
 * missing.
 */
#include "veltramond/plotting/xy_data_points.h"

#include "veltramond/base/date_time.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/ui/data/double_extensions.h"

#include <algorithm>
#include <utility>

namespace veltramond::plotting {
namespace {

/// The number that stands for those of several items.
class Aggregate {
public:
    explicit Aggregate(AggregationKind kind) : kind(kind) {}

    void Add(double number) {
        if (kind == AggregationKind::Last) {
            // A gap overwrites the number before it here; the other kinds pass over gaps.
            result = number;
        } else if (!std::isnan(number)) {
            // The count is already raised when Combine runs, so it includes the new number: 10 and
            // 30 give 10 + 20 / 2 = 20.
            result = count++ == 0 ? number : Combine(number);
        }
    }
    double Take() {
        // Starts the next run afresh; a run without numbers thus yields Missing and not the result
        // of the one before.
        count = 0;
        return std::exchange(result, Missing);
    }

private:
    double Combine(double number) const {
        switch (kind) {
            case AggregationKind::Average:
                return result + (number - result) / count;
            case AggregationKind::Maximum:
                return std::max(result, number);
            case AggregationKind::Minimum:
                return std::min(result, number);
            default:
                // For First, the number that began the run stays.
                return result;
        }
    }

    AggregationKind kind;
    int count = 0;
    double result = Missing;
};

Ref<base::IReadOnlyList> ListOf(const Value& source) {
    if (const auto* text = source.TryGet<std::u16string>()) {
        // Text as a source is a list of numbers, such as 1;2;3.5.
        return Make<base::ObservableCollection<double>>(DataTypeHelper::ParseNumbers(*text));
    }
    return base::As<base::IReadOnlyList>(source.Object());
}

/// The type of an axis for the values, or else their own. Categories are as the first one.
const Type* FindType(const base::IReadOnlyList& source, const PropertyPathParser& path, bool isCategory) {
    const Type* found = nullptr;
    for (int i = 0; i < source.Count(); ++i) {
        Value value = path.GetValue(source.ItemAt(i));
        if (value.IsNull()) continue;
        // The first value that has an axis type decides for the whole list.
        if (const Type* axisType = DataTypeHelper::AxisTypeOf(*value.Type())) return axisType;
        if (isCategory) return value.Type();
        // Files bring their numbers as text.
        if (!std::isnan(DataTypeHelper::ToNumber(base::TypeOf<double>(), value))) return &base::TypeOf<double>();
        // Remembered only in case nothing better follows: n/a, 3.5 finds text first but still ends
        // as a number.
        if (!found) found = value.Type();
    }
    return found;
}

/// On which side of the baseline a value lies: 1, 0 or -1.
double SideOf(double value, double baseline) {
    if (std::isnan(value)) return Missing;
    // Compares with a tolerance, so that rounding does not push a value off the baseline.
    if (ui::DoubleExtensions::IsEffectivelyEqual(value, baseline)) return 0;
    return value > baseline ? 1 : -1;
}

}  // namespace

/// Reads one coordinate of all items.
class XYDataPointCollectionView::Reader {
public:
    Reader(Coordinate& coordinate, const base::IReadOnlyList& source, bool isCategory, AggregationKind kind)
        : coordinate(coordinate), isCategory(isCategory), aggregate(kind) {
        // The type stays null if the list has only null values; then hasNumbers is false and Read
        // gives gaps.
        coordinate.type = coordinate.isPlace ? &base::TypeOf<double>() : FindType(source, coordinate.path, isCategory);
        hasNumbers = coordinate.type && DataTypeHelper::AxisTypeOf(*coordinate.type);
    }

    void Add(const Value& item, int place) { aggregate.Add(Read(item, place)); }
    /// Of the items since the last call.
    double Take() { return aggregate.Take(); }

private:
    double Read(const Value& item, int place) const {
        // Comes before the path is used: a null item has its place too.
        if (coordinate.isPlace) return place;
        Value value = coordinate.path.GetValue(item);
        if (hasNumbers) return DataTypeHelper::ToNumber(*coordinate.type, value);
        // Categories without numbers, such as names, stand side by side at their places. Values
        // without numbers cannot be drawn.
        return isCategory && !value.IsNull() ? place : Missing;
    }

    // Refers to a member of the view and sees its type as set above, so a Reader must not outlive
    // the view.
    const Coordinate& coordinate;
    bool isCategory;
    bool hasNumbers;
    Aggregate aggregate;
};

XYDataPointCollectionView::XYDataPointCollectionView(const Value& itemsSource, const XYSeriesReading& reading)
    : isHorizontal(reading.orientation == platform::Orientation::Horizontal),
      source(ListOf(itemsSource)),
      x{PropertyPathParser(reading.xPath)},
      y{PropertyPathParser(reading.yPath)} {
    // The coordinate of the categories is x for horizontal series and y for vertical ones. Without
    // a path, or with a blank one, the items are numbered instead.
    const auto& path = isHorizontal ? reading.xPath : reading.yPath;
    (isHorizontal ? x : y).isPlace = !path || path->find_first_not_of(u" \t\r\n") == path->npos;
    if (source) Read(reading);
}

void XYDataPointCollectionView::Read(const XYSeriesReading& reading) {
    int count = source->Count();
    // Rounded down, so there can be more points than asked for, but runs have at least one item.
    // Both inner limits matter: a wish for 0 points must not divide by zero.
    int runLength = reading.optimalAggregationCount ? std::max(1, count / std::max(1, *reading.optimalAggregationCount)) : 1;
    auto kindOf = [&](bool isCategory) {
        return isCategory ? reading.secondaryAggregationKind : reading.primaryAggregationKind;
    };
    Reader xReader(x, *source, isHorizontal, kindOf(isHorizontal));
    Reader yReader(y, *source, !isHorizontal, kindOf(!isHorizontal));
    points.reserve(count / runLength + 1);
    // Runs are counted from the items that have already left the list. Otherwise its items would
    // be regrouped with each one that leaves, and the drawn values would jump.
    auto taken = static_cast<int>(reading.countOfLeft % runLength);  // of the first run
    for (int start = 0, end; start < count; start = end, taken = 0) {
        end = std::min(start + runLength - taken, count);
        for (int i = start; i < end; ++i) {
            Value item = source->ItemAt(i);
            // With slots, the items of a run share the number of points so far, which gives
            // neighbouring places without holes.
            int place = reading.requiresSlottedLayout ? Count() : i;
            xReader.Add(item, place);
            yReader.Add(item, place);
        }
        // Keeps the first item of the run, by which the original value is found later.
        points.push_back({.index = Count(), .xValue = xReader.Take(), .yValue = yReader.Take(), .item = start});
    }
}

// Takes one slot for each point, in their order; a negative one drops the point.
void XYDataPointCollectionView::SumSlots(std::span<const int> slots) {
    auto category = isHorizontal ? &XYDataPoint::xValue : &XYDataPoint::yValue;
    auto value = isHorizontal ? &XYDataPoint::yValue : &XYDataPoint::xValue;
    auto& valueType = (isHorizontal ? y : x).type;
    // If there is no number at all, the points count as 1 each. The type has to change along with
    // them, or YValue would read the text again instead of the count.
    bool isCounting = std::ranges::all_of(points, [&](const XYDataPoint& point) { return std::isnan(point.*value); });
    if (isCounting) valueType = &base::TypeOf<double>();
    // Two moments have no sum, so the first one in a slot is kept.
    bool canAdd = valueType != &base::TypeOf<base::DateTime>();

    std::vector<size_t> order;
    for (size_t i = 0; i < points.size(); ++i) {
        if (slots[i] >= 0) order.push_back(i);
    }
    // A stable sort leaves the points of a slot in their former order, and the first of them
    // supplies category and item.
    std::ranges::stable_sort(order, {}, [&](size_t i) { return slots[i]; });
    std::vector<XYDataPoint> sums;
    for (size_t i : order) {
        XYDataPoint point = points[i];
        if (isCounting) point.*value = 1;
        if (sums.empty() || sums.back().slot != slots[i]) {
            // Indexes are given anew, as KindsOf compares them with the first and last index.
            point.index = static_cast<int>(sums.size());
            point.slot = slots[i];
            sums.push_back(point);
            continue;
        }
        XYDataPoint& sum = sums.back();
        if (std::isnan(sum.*category)) sum.*category = point.*category;
        // Adding to a gap would leave a gap, so the first real number replaces it.
        if (std::isnan(sum.*value)) {
            sum.*value = point.*value;
        } else if (canAdd && !std::isnan(point.*value)) {
            sum.*value += point.*value;
        }
    }
    points = std::move(sums);
}

void XYDataPointCollectionView::Resolve(const Value& givenBaseline, const XYResolving& resolving) {
    auto resolved = isHorizontal ? &XYDataPoint::yValueResolved : &XYDataPoint::xValueResolved;
    const Type* valueType = isHorizontal ? y.type : x.type;
    baseline = DataTypeHelper::ConvertBaselineTo(valueType ? *valueType : base::TypeOf<double>(), givenBaseline);
    XYStack* stack = resolving.stack;
    for (XYDataPoint& point : points) {
        // Starts from the values as read, so that a second call does not build on the results of
        // the first.
        point.xValueResolved = point.xValue;
        point.yValueResolved = point.yValue;
        double& end = point.*resolved;
        // Only the side is left, one unit from the baseline; Missing stays Missing.
        if (resolving.isNormalized) end = baseline + SideOf(end, baseline);
        if (!stack) continue;
        double category = CategoryOf(point);
        bool isLower = resolving.hasTwoSides && end < baseline;
        // Set even for a gap, which thus knows where the series below ends. The gap leaves the
        // stack as it was, so the next series stands on the same end.
        double below = point.stackedValue = isLower ? stack->LowerEndAt(category) : stack->EndAt(category);
        if (point.IsMissing()) continue;
        if (!std::isnan(below)) end += below;
        // A value of the opposite sign must not turn back into the series below: on 3, a value of
        // -2 gives 1 and is held at 3. If nothing is below, neither comparison holds.
        if (below > baseline) end = std::max(below, end);
        if (below < baseline) end = std::min(below, end);
        isLower ? stack->SetLowerEnd(category, end) : stack->SetEnd(category, end);
    }
    FindExtents(resolving.isNormalized);
}

bool XYDataPointCollectionView::Meets(const XYDataPointCollectionView& other) const {
    // If items and points match one to one, the last item is Count() - 1. A higher one shows that
    // some items share a point: 7 items in runs of 3 make 3 points, the last from item 6.
    auto hasRuns = [](const auto& view) { return !view.points.empty() && view.points.back().item >= view.Count(); };
    if (!hasRuns(*this) && !hasRuns(other)) return true;
    auto isSame = [&](const XYDataPoint& point, const XYDataPoint& otherPoint) {
        double category = CategoryOf(point);
        double otherCategory = other.CategoryOf(otherPoint);
        // Missing categories are not equal to themselves and need a test of their own.
        bool areMissing = std::isnan(category) && std::isnan(otherCategory);
        return point.item == otherPoint.item && (category == otherCategory || areMissing);
    };
    return std::ranges::equal(points, other.points, isSame);
}

void XYDataPointCollectionView::FindExtents(bool isNormalized) {
    auto value = isHorizontal ? &XYDataPoint::yValue : &XYDataPoint::xValue;
    auto& valueExtent = isHorizontal ? y.extent : x.extent;
    values = x.extent = y.extent = {};
    firstIndex = lastIndex = -1;
    if (isNormalized) {
        // Both sides are included from the start, so wins keep their half even if there are no
        // losses.
        valueExtent.Include(baseline - 1);
        valueExtent.Include(baseline + 1);
    }
    for (const XYDataPoint& point : points) {
        // A gap still has its place among the categories.
        if (isHorizontal || !point.IsMissing()) x.extent.Include(point.xValueResolved);
        if (!isHorizontal || !point.IsMissing()) y.extent.Include(point.yValueResolved);
        if (point.IsMissing()) continue;
        // Takes the values as read and not the stacked ones, so High and Low mean the extremes of
        // this series alone.
        values.Include(point.*value);
        if (firstIndex < 0) firstIndex = point.index;
        lastIndex = point.index;
    }
}

void XYDataPointCollectionView::Extent::Include(double value) {
    // Whatever is missing gives way.
    minimum = std::fmin(minimum, value);
    maximum = std::fmax(maximum, value);
}

double XYDataPointCollectionView::CategoryOf(const XYDataPoint& point) const {
    // Once summed up, points meet in the stack by their slots; before that, by their category
    // numbers.
    if (point.slot >= 0) return point.slot;
    return isHorizontal ? point.xValue : point.yValue;
}

ChartMarkerVisibility XYDataPointCollectionView::KindsOf(const XYDataPoint& point) const {
    using enum ChartMarkerVisibility;
    if (point.IsMissing()) return None;
    double value = isHorizontal ? point.yValue : point.xValue;
    double resolved = isHorizontal ? point.yValueResolved : point.xValueResolved;
    // The side is judged after stacking, and a point right at the baseline counts as positive.
    auto kinds = SideOf(resolved, baseline) < 0 ? Negative : Positive;
    // Several points can be lowest or highest, and one can be both if the values do not differ.
    if (SideOf(value, values.minimum) == 0) kinds = kinds | Low;
    if (SideOf(value, values.maximum) == 0) kinds = kinds | High;
    if (point.index == firstIndex) kinds = kinds | First;
    if (point.index == lastIndex) kinds = kinds | Last;
    return kinds;
}

Value XYDataPointCollectionView::ValueOf(const Coordinate& coordinate, double number, const XYDataPoint& point) const {
    if (std::isnan(number)) return nullptr;
    // A number that is not missing implies that a type was found, so this needs no test for null.
    // Other categories hold only their place as a number, and their value is read from the item
    // once more.
    bool isNumber = DataTypeHelper::AxisTypeOf(*coordinate.type);
    return isNumber ? DataTypeHelper::FromNumber(*coordinate.type, number) : coordinate.path.GetValue(OriginalValue(point));
}

// A point made of several items answers with the first of them.
Value XYDataPointCollectionView::OriginalValue(const XYDataPoint& point) const {
    // The list may have become shorter since it was read.
    return point.item < source->Count() ? source->ItemAt(point.item) : nullptr;
}

}  // namespace veltramond::plotting
