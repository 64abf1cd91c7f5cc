/*
 * Keeps the extent of an axis and derives pixels, slots and ticks from it. Include and
 * IncludeBaseline widen the extent, and MakeSlots lays slots over it, so it has to be complete by
 * then. Once there are slots, positions and ticks follow slotStarts instead of plain proportion,
 * and each slot takes the same room on screen, whatever its length in values. Subclasses supply
 * the division, the tick values and the default format.
 */
#include "veltramond/charts/axes/scale_plotter.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"
#include "veltramond/charts/axes/xy_axis_base.h"
#include "veltramond/plotting/data_type_helper.h"

#include <algorithm>
#include <cmath>

namespace veltramond::charts {

using plotting::DataTypeHelper;

/// Finite, also for the largest numbers of both signs.
static double DistanceOf(double start, double end) {
    return std::min(end - start, std::numeric_limits<double>::max());
}

ScalePlotter::ScalePlotter(const XYAxisBase& axis, bool isXAxis, Settings givenSettings)
    : XYAxisPlotterBase(axis, isXAxis), settings(std::move(givenSettings)) {
    Include({settings.minimum, settings.maximum});
    // Ranges widen the axis even where there is no data, but a fixed end holds, since Include
    // writes it back each time.
    for (const auto& range : axis.Ranges()) {
        Include({DataTypeHelper::ToNumber(settings.valueType, range->Minimum()),
                 DataTypeHelper::ToNumber(settings.valueType, range->Maximum())});
    }
}

// --- What there is to show

void ScalePlotter::Include(const Points::Extent& others) {
    values.Include(others.minimum);
    values.Include(others.maximum);
    // Fixed ends replace what the values gave. With a minimum of 100 and values up to 20, the
    // maximum is raised to 100, so the extent does not run backwards.
    if (!std::isnan(settings.minimum)) values.minimum = settings.minimum;
    if (!std::isnan(settings.maximum)) values.maximum = settings.maximum;
    // A fixed end may lie beyond all values.
    if (std::isnan(settings.minimum)) values.minimum = std::fmin(values.minimum, values.maximum);
    values.maximum = std::fmax(values.minimum, values.maximum);
}

void ScalePlotter::IncludeBaseline() {
    Include({BaselineNumber(), BaselineNumber()});
    // A chart of zeros has its bars at the bottom too.
    if (values.minimum == values.maximum) Include({values.minimum, values.minimum + 1});
}

double ScalePlotter::BaselineNumber() const {
    return std::isnan(settings.baseline) ? values.minimum : settings.baseline;
}

Value ScalePlotter::Baseline() const {
    return DataTypeHelper::FromNumber(settings.valueType, BaselineNumber());
}

void ScalePlotter::MakeSlots(std::span<const Points* const> series, std::span<const Points* const> bars) {
    // Without bars the axis stays a plain scale.
    if (bars.empty()) return;
    auto categoryOf = [this](const plotting::XYDataPoint& point) { return IsXAxis() ? point.xValue : point.yValue; };
    for (const auto* points : series) {
        for (const auto& point : *points) Include({categoryOf(point), categoryOf(point)});
    }
    std::vector<double> categories;
    for (const auto* points : bars) {
        for (const auto& point : *points) {
            double category = categoryOf(point);
            // NaN fails the comparison and gets no slot, nor do categories beyond a fixed end.
            if (category >= values.minimum && category <= values.maximum) categories.push_back(category);
        }
    }
    if (categories.empty()) return;
    // Needed below: unique merges neighbours only, and isSame expects the larger one second.
    std::ranges::sort(categories);
    // What the errors of a calculation set apart is the same.
    double error = 1e-9 * DistanceOf(categories.front(), categories.back());
    auto isSame = [error](double category, double next) { return next - category <= error; };
    categories.erase(std::ranges::unique(categories, isSame).begin(), categories.end());

    slotStarts = DivideIntoSlots();
    bool hasSlotForEach = slotStarts.empty();
    if (hasSlotForEach) slotStarts = MakeSlotForEach(categories);
    // Of huge numbers, those that lie close together are the same.
    slotStarts.erase(std::ranges::unique(slotStarts).begin(), slotStarts.end());
    // SlotFractionOf needs at least two entries, and the maximum must lie before the last. Where
    // huge numbers round together, the next double above the maximum closes the last slot.
    if (slotStarts.back() <= values.maximum) slotStarts.push_back(std::nextafter(values.maximum, platform::Infinity));
    if (!hasSlotForEach) return;
    // Slots that only keep the distance between categories stay marked, and HasTick denies them a
    // tick.
    emptySlots.assign(slotStarts.size(), true);
    for (double category : categories) {
        if (int slot = SlotOf(category); slot >= 0) emptySlots[slot] = false;
    }
}

std::vector<double> ScalePlotter::MakeSlotForEach(const std::vector<double>& categories) {
    double range = DistanceOf(values.minimum, values.maximum);
    // The smallest gap sets the length. Categories 1, 2 and 4 on an axis from 0 to 5 have length 1
    // and give starts 0 to 6: six slots, of which those at 0, 3 and 5 are empty.
    double length = range > 0 ? range : 1;
    for (size_t i = 1; i < categories.size(); ++i) length = std::min(length, DistanceOf(categories[i - 1], categories[i]));
    length = std::max(length, range / MostSlots);

    std::vector<double> starts;
    constexpr double Error = 1e-6;
    for (double i = std::ceil(DistanceOf(values.minimum, categories.front()) / length - Error); i > 0; --i) {
        starts.push_back(categories.front() - i * length);
    }
    for (size_t i = 0; i + 1 < categories.size(); ++i) {
        double gap = DistanceOf(categories[i], categories[i + 1]);
        // Each category begins a slot exactly, and the slots up to the next one stretch to fit: a
        // gap of 2.6 at length 1 becomes three slots of about 0.87.
        double count = std::max(1.0, std::nearbyint(gap / length));
        for (double k = 0; k < count; ++k) starts.push_back(categories[i] + k / count * gap);
    }
    double behind = std::floor(DistanceOf(categories.back(), values.maximum) / length + Error);
    for (double i = 0; i <= behind + 1; ++i) starts.push_back(categories.back() + i * length);
    return starts;
}

int ScalePlotter::FindSlot(const Points&, const plotting::XYDataPoint& point) const {
    return SlotOf(IsXAxis() ? point.xValue : point.yValue);
}

int ScalePlotter::SlotOf(double value) const {
    constexpr double Error = 1e-9;
    // Error lifts a value that rounding left just below a start into the slot that begins there.
    double slot = std::floor(SlotFractionOf(value) + Error);
    return slot >= 0 && slot < SlotCount() ? static_cast<int>(slot) : -1;
}

// --- Places

double ScalePlotter::FractionOf(double value) const {
    // Halves, since the largest numbers of both signs are too far apart.
    double range = values.maximum / 2 - values.minimum / 2;
    if (range > 0) return (value / 2 - values.minimum / 2) / range;
    constexpr double Outside = 1e9;
    // The only value of an axis stands in its middle, others far off.
    return value == values.minimum ? 0.5 : value < values.minimum ? -Outside : Outside;
}

double ScalePlotter::SlotFractionOf(double value) const {
    // The search skips the first and last entries, so a value outside is measured by the nearest
    // slot and gets a fraction below 0 or beyond the count. With starts 0, 1, 3 and 4, the value 2
    // gives 1 + 1/2 = 1.5.
    auto next = std::upper_bound(slotStarts.begin() + 1, slotStarts.end() - 1, value);
    double start = *(next - 1);
    return static_cast<double>(next - 1 - slotStarts.begin()) + (value / 2 - start / 2) / (*next / 2 - start / 2);
}

double ScalePlotter::GetPositionForValue(double value) const {
    if (std::isnan(value) || std::isnan(values.minimum)) return Missing;
    double distance = SlotCount() > 0 ? SlotFractionOf(value) * SlotSize() : FractionOf(value) * Size();
    // Far outside, nobody sees the difference, and no outline becomes too large to draw.
    constexpr double Furthest = 1e9;
    distance = std::clamp(distance, -Furthest, Furthest);
    return Place(RunsUp() ? Size() - distance : distance);
}

double ScalePlotter::GetPositionForValue(const Value& value) const {
    return GetPositionForValue(DataTypeHelper::ToNumber(settings.valueType, value));
}

XYAxisPlotterBase::Points::Extent ScalePlotter::VisibleValues() const {
    double range = values.maximum - values.minimum;
    // Margins are converted to values: 0 to 100 on 200 pixels, with 10 before and 20 behind, shows
    // -5 to 110. Where the axis runs up, the smallest value lies at the far margin.
    double before = RunsUp() ? Length() - Size() - NearMargin() : NearMargin();
    double behind = Length() - Size() - before;
    if (!std::isfinite(range) || range <= 0 || Size() <= 0) return values;
    constexpr double Largest = std::numeric_limits<double>::max();
    return {std::max(values.minimum - before / Size() * range, -Largest),
            std::min(values.maximum + behind / Size() * range, Largest)};
}

// --- Ticks

double ScalePlotter::CalculateMajorTickInterval(double range, double first, double last) const {
    constexpr double TickRoom = 50;
    // 300 pixels have room for 6 ticks. A range of 90 then wants steps of 18, and 20 is the
    // nearest candidate.
    double count = std::nearbyint(std::max(2.0, Length() / TickRoom));
    double wanted = range / (count - 1);
    double magnitude = std::pow(10, std::floor(std::log10(wanted)));
    // Digits below 1 serve only the loop that steps down until two ticks fit. From 21 to 39, steps
    // of 20 hit nothing, steps of 10 only 30, and steps of 5 hit three values.
    constexpr double Digits[] = {10, 5, 2, 1, 0.5, 0.2, 0.1};
    auto distance = [&](double digit) { return std::abs(std::log(digit * magnitude / wanted)); };
    const double* digit = std::ranges::min_element(Digits, {}, distance);
    // One tick alone does not make a scale.
    auto countTicks = [&](double interval) { return std::floor(last / interval) - std::ceil(first / interval) + 1; };
    while (digit + 1 != std::end(Digits) && countTicks(*digit * magnitude) < 2) ++digit;
    return *digit * magnitude;
}

std::vector<AxisTick> ScalePlotter::TickMajorPositions() const {
    if (SlotCount() > 0) return MakeSlotTicks();
    if (std::isnan(values.minimum) || Size() <= 0) return {};
    if (values.minimum < values.maximum) return FindTicks();
    // A single value has no interval to divide, so it gets the one tick itself.
    std::vector<AxisTick> only;
    AddTick(only, values.minimum, true);
    return only;
}

void ScalePlotter::AddTick(std::vector<AxisTick>& ticks, double value, bool isMajor) const {
    double position = GetPositionForValue(value);
    if (position < 0 || position > Length()) return;
    ticks.push_back(isMajor ? MakeTick(position, value, value) : AxisTick{position});
}

AxisTick ScalePlotter::GetTickForSlot(int slot) const {
    return MakeTick(GetSlotPosition(slot), slotStarts[slot], LastBefore(slotStarts[slot + 1]));
}

AxisTick ScalePlotter::MakeTick(double position, double start, double end) const {
    Value first = DataTypeHelper::FromNumber(settings.valueType, start);
    Value last = DataTypeHelper::FromNumber(settings.valueType, end);
    // The label function goes before the format of the axis, and that before the default. Formats
    // see the start as {0} and {1} and the end as {2}; only default labels that are times get
    // their day as a second text.
    if (settings.label) return {position, settings.label(first, last)};
    const auto& culture = base::Culture::Current();
    auto format = Axis().LabelFormat();
    if (!format.empty()) return {position, base::FormatComposite(format, {first, first, last}, culture)};
    return {position, base::FormatComposite(DefaultLabelFormat(), {first, first, last}, culture),
            AreLabelsTimes() ? base::FormatValue(first, u"d", culture) : u""};
}

}  // namespace veltramond::charts
