/*
 * Sets up a plotter of numbers for three kinds of axes: doubles, decimals and shares of a whole.
 * All hand over their bounds and intervals as doubles, and they differ in the type that their
 * label function takes and in the format used without one. For the first two, bounds that are not
 * set become Missing before the plotter sees them.
 */
#include "veltramond/charts/axes/number_axes.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"
#include "veltramond/charts/axes/number_plotter.h"
#include "veltramond/charts/percentage_text.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/plotting/data_type_helper.h"

#include <cmath>

namespace veltramond::charts {

using base::Decimal;

DEFINE_PROPERTY(XYDoubleAxis, Minimum, XYDoubleAxis::Unset)
DEFINE_PROPERTY(XYDoubleAxis, Maximum, XYDoubleAxis::Unset)
DEFINE_PROPERTY(XYDoubleAxis, Baseline, 0.0)
DEFINE_PROPERTY(XYDoubleAxis, SlotInterval, 0.0)
DEFINE_PROPERTY(XYDoubleAxis, TickMajorInterval, 0.0)
DEFINE_PROPERTY(XYDoubleAxis, TickMinorInterval, 0.0)
DEFINE_PROPERTY(XYDoubleAxis, LabelFunc, nullptr)

DEFINE_PROPERTY(XYDecimalAxis, Minimum, Decimal::MinValue)
DEFINE_PROPERTY(XYDecimalAxis, Maximum, Decimal::MinValue)
DEFINE_PROPERTY(XYDecimalAxis, Baseline, {})
DEFINE_PROPERTY(XYDecimalAxis, SlotInterval, {})
DEFINE_PROPERTY(XYDecimalAxis, TickMajorInterval, {})
DEFINE_PROPERTY(XYDecimalAxis, TickMinorInterval, {})
DEFINE_PROPERTY(XYDecimalAxis, LabelFunc, nullptr)

DEFINE_PROPERTY(XYPercentageAxis, TickMajorInterval, 0.2)
DEFINE_PROPERTY(XYPercentageAxis, TickMinorInterval, 0.1)
DEFINE_PROPERTY(XYPercentageAxis, LabelFunc, nullptr)

namespace {

// Both axes take both types, so a decimal axis may have to show doubles. That is why Unbox
// converts instead of expecting its own type.
bool IsNumber(const Type& valueType) {
    return valueType == base::TypeOf<double>() || valueType == base::TypeOf<Decimal>();
}

/// A function of boxed values from one that knows their type; null for none.
template <class T, class LabelFunction>
std::function<std::u16string(const Value&, const Value&)> Unbox(const Ref<const LabelFunction>& function) {
    if (!function) return nullptr;
    return [function](const Value& start, const Value& end) {
        // A double may be too large for a decimal.
        auto unbox = [](const Value& value) { return value.As<std::optional<T>>().value_or(T()); };
        // A value that does not fit the type arrives as 0, so the function is called all the same.
        return (*function)(unbox(start), unbox(end));
    };
}

double BoundOf(double value) {
    // An infinite bound of either sign counts like one that is not set.
    return value == XYDoubleAxis::Unset || std::isinf(value) ? Missing : value;
}

double BoundOf(const Decimal& value) {
    // The smallest decimal means "not set" for the maximum as well, which also starts with it.
    return value == Decimal::MinValue ? Missing : value.ToDouble();
}

/// Nobody can draw at an infinite distance: such a setting counts as none.
double FiniteOf(double value) {
    // What is not a number becomes 0 too. For the baseline that is the value 0, for an interval it
    // is the same as the default.
    return std::isfinite(value) ? value : 0;
}

}  // namespace

bool XYDoubleAxis::CanShow(const Type& valueType) const {
    return IsNumber(valueType);
}

std::unique_ptr<XYAxisPlotterBase> XYDoubleAxis::CreatePlotter(bool isXAxis) const {
    // The last argument is the default format. It drops zeros at the end, so 2.5 and 3 stay as
    // they are, where that of the decimal axis writes 2.50 and 3.00.
    return std::make_unique<NumberPlotter>(
        *this, isXAxis,
        ScalePlotter::Settings{base::TypeOf<double>(), BoundOf(Minimum()), BoundOf(Maximum()), FiniteOf(Baseline()),
                               Unbox<double>(LabelFunc())},
        NumberPlotter::Intervals{FiniteOf(SlotInterval()), FiniteOf(TickMajorInterval()), FiniteOf(TickMinorInterval())},
        u"{1:0.##}");
}

bool XYDecimalAxis::CanShow(const Type& valueType) const {
    return IsNumber(valueType);
}

std::unique_ptr<XYAxisPlotterBase> XYDecimalAxis::CreatePlotter(bool isXAxis) const {
    return std::make_unique<NumberPlotter>(
        *this, isXAxis,
        ScalePlotter::Settings{base::TypeOf<Decimal>(), BoundOf(Minimum()), BoundOf(Maximum()), Baseline().ToDouble(),
                               Unbox<Decimal>(LabelFunc())},
        NumberPlotter::Intervals{SlotInterval().ToDouble(), TickMajorInterval().ToDouble(), TickMinorInterval().ToDouble()},
        u"{1:0.00}");
}

std::unique_ptr<XYAxisPlotterBase> XYPercentageAxis::CreatePlotter(bool isXAxis) const {
    auto label = [this](const Value& share, const Value&) {
        // The function comes first, then LabelFormat, then percents without decimals. Both
        // properties are read from the axis for each label, not when the plotter is made. As every
        // case returns a text, the plotter gets an empty default format.
        if (auto function = LabelFunc()) return (*function)(share.As<double>());
        auto format = LabelFormat();
        if (!format.empty()) return base::FormatComposite(format, {share}, base::Culture::Current());
        return FormatPercentage(u"{0:P0}", {share});
    };
    // Here 0 is no tick at all.
    double major = TickMajorInterval() > 0 ? TickMajorInterval() : platform::Infinity;
    // Bounds and baseline are fixed at 0, 1 and 0, so the scale shows the whole even if the values
    // reach only 0.6.
    return std::make_unique<NumberPlotter>(*this, isXAxis, ScalePlotter::Settings{base::TypeOf<double>(), 0, 1, 0, label},
                                           NumberPlotter::Intervals{.tickMajor = major, .tickMinor = TickMinorInterval()},
                                           u"");
}

}  // namespace veltramond::charts
