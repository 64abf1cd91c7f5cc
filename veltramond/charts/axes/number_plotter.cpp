/*
 * Divides a number axis into slots or ticks, while ScalePlotter keeps the extent and turns values
 * into pixels. A given slot interval is laid out from the minimum; without one the base class
 * makes slots from the categories. Ticks are multiples of an interval counted from the baseline,
 * and the distance of ticks or slots decides how many decimals the default labels get.
 */
#include "veltramond/charts/axes/number_plotter.h"

#include "veltramond/base/unicode.h"

#include <algorithm>
#include <cmath>

namespace veltramond::charts {
namespace {

constexpr double Error = 1e-9;

double RangeOf(const plotting::XYDataPointCollectionView::Extent& values) {
    return std::min(values.maximum - values.minimum, std::numeric_limits<double>::max());
}

}  // namespace

// --- Slots

std::vector<double> NumberPlotter::DivideIntoSlots() {
    if (intervals.slot == 0) return {};
    // Too small an interval is widened to keep within MostSlots. From 0 to 10 with interval 5,
    // count is 2 + 1 = 3 and the starts are 0, 5, 10 and 15: the last only ends the slot of the
    // maximum.
    double interval = std::max(std::abs(intervals.slot), RangeOf(Values()) / (MostSlots - 1));
    int count = static_cast<int>(RangeOf(Values()) / interval + Error) + 1;
    std::vector<double> starts;
    for (int i = 0; i <= count; ++i) starts.push_back(Values().minimum + i * interval);
    return starts;
}

// --- Ticks

double NumberPlotter::TickMajorInterval() const {
    if (intervals.tickMajor > 0) return intervals.tickMajor;
    auto visible = VisibleValues();
    return CalculateMajorTickInterval(RangeOf(Values()), visible.minimum - BaselineNumber(),
                                      visible.maximum - BaselineNumber());
}

double NumberPlotter::TickMinorInterval() const {
    // With major ticks set this may return 0 or less, for which GetTicksForInterval gives none.
    if (intervals.tickMinor > 0 || intervals.tickMajor > 0) return intervals.tickMinor;
    double major = TickMajorInterval();
    double whole = std::nearbyint(major);
    if (std::abs(major - whole) < Error) {
        // A major interval of 10 gets steps of 2, one of 2 steps of 1; 1 and 0.5 fall through to
        // fifths.
        for (int divisor : {5, 4, 3, 2}) {
            if (std::fmod(whole, divisor) == 0) return major / divisor;
        }
    }
    return major / 5;
}

std::vector<AxisTick> NumberPlotter::TickMinorPositions() const {
    bool isScale = SlotCount() == 0 && Values().minimum < Values().maximum;
    return isScale ? GetTicksForInterval(TickMinorInterval(), false) : std::vector<AxisTick>();
}

std::vector<AxisTick> NumberPlotter::GetTicksForInterval(double interval, bool isMajor) const {
    auto visible = VisibleValues();
    // Closer than a pixel they would be a bar.
    if (!(interval > 0) || std::isinf(interval) || RangeOf(visible) / interval > Length()) return {};
    // From -3 to 12 with interval 5 and baseline 0, first is 0 and last is 2: ticks at 0, 5 and
    // 10. Error keeps a tick that rounding sets just beyond an end.
    double first = std::ceil((visible.minimum - BaselineNumber()) / interval - Error);
    double last = std::floor((visible.maximum - BaselineNumber()) / interval + Error);
    std::vector<AxisTick> ticks;
    double count = std::min(last - first, Length());  // the largest numbers are infinitely far apart
    for (int i = 0; i <= count; ++i) AddTick(ticks, BaselineNumber() + (first + i) * interval, isMajor);
    return ticks;
}

std::u16string NumberPlotter::DefaultLabelFormat() const {
    double largest = std::max(std::abs(Values().minimum), std::abs(Values().maximum));
    double interval = SlotCount() > 0 ? AverageSlotLength() : TickMajorInterval();
    int places = interval > 0 ? static_cast<int>(std::ceil(-std::log10(interval) - Error)) : 0;
    constexpr double MostDigits = 15;
    // As many digits as tell neighbours apart.
    if (largest >= std::pow(10, MostDigits) || places > MostDigits) {
        // A largest value of 1e15 with ticks 1e5 apart needs 10 + 1 = 11 digits.
        double digits = interval > 0 ? std::ceil(std::log10(largest / interval)) + 1 : 0;
        constexpr double UsualDigits = 6;
        digits = std::clamp(digits, UsualDigits, MostDigits);
        return u"{1:G" + base::FromUtf8(std::to_string(static_cast<int>(digits))) + u"}";
    }
    std::u16string format(defaultLabelFormat);
    constexpr int UsualPlaces = 2;
    // Ticks 0.001 apart need three places, so one # goes in before the closing brace.
    if (places > UsualPlaces && format.ends_with(u'}')) format.insert(format.size() - 1, places - UsualPlaces, u'#');
    return format;
}

}  // namespace veltramond::charts
