/*
 * Maps numbers to pixels along one direction of a plot, and back again. The extent and the
 * categories are gathered first through the Add methods; SetPlace then fixes offset and size, and
 * only after that do positions mean anything. Where slotted series have their categories on this
 * axis, numbers go through slots of equal width; otherwise they are spread evenly over the extent.
 */
#include "veltramond/microcharts/xy/micro_xy_axis.h"

#include "veltramond/base/date_time.h"
#include "veltramond/microcharts/series/micro_xy_series_base.h"
#include "veltramond/microcharts/xy/micro_xy_range.h"
#include "veltramond/platform/drawing/rect.h"

#include <algorithm>
#include <cmath>

namespace veltramond::microcharts {

using plotting::DataTypeHelper;

// What a sum may miss a whole pixel by.
static constexpr double Tolerance = 1e-6;

MicroXYAxis::MicroXYAxis(const Type& type, bool isXAxis, const Value& minimum, const Value& maximum, const Value& baseline,
                         double scale)
    : type(&type),
      isXAxis(isXAxis),
      extent{DataTypeHelper::ToNumber(type, minimum), DataTypeHelper::ToNumber(type, maximum)},
      baseline(DataTypeHelper::ConvertBaselineTo(type, baseline)),
      slotStep(type == base::TypeOf<base::DateTime>() ? platform::Infinity : 1),
      scale(scale) {
    // A limit given from outside stays fixed; Include moves only the others.
    isMinimumSet = !std::isnan(extent.minimum);
    isMaximumSet = !std::isnan(extent.maximum);
}

// --- What there is to show

void MicroXYAxis::Include(const Extent& values) {
    // std::fmin and std::fmax pass over a NaN, so the first real value replaces a limit that is
    // still unknown.
    if (!isMinimumSet) extent.minimum = std::fmin(extent.minimum, values.minimum);
    if (!isMaximumSet) extent.maximum = std::fmax(extent.maximum, values.maximum);
}

void MicroXYAxis::AddSeries(const MicroXYSeriesBase& series) {
    Include(isXAxis ? series.DataPoints()->XExtent() : series.DataPoints()->YExtent());
    if (!series.RequiresSlottedLayout()) return;
    // Horizontal series have their categories on the x axis, others on the y axis. The other axis
    // is the one their bars grow along.
    bool isCategoryAxis = isXAxis == (series.LogicalOrientation() == platform::Orientation::Horizontal);
    if (isCategoryAxis) {
        hasSlots = true;
        FindSlotStep(series);
    } else {
        hasBars = true;
    }
}

void MicroXYAxis::AddRange(const MicroXYRange& range) {
    Extent values;
    values.Include(DataTypeHelper::ToNumber(*type, range.Minimum()));
    values.Include(DataTypeHelper::ToNumber(*type, range.Maximum()));
    Include(values);
}

void MicroXYAxis::AddPercentageStack(const plotting::XYStack& stack) {
    // Only the address is kept, so the stack must live as long as the axis is asked for positions.
    percentageStack = &stack;
    Include({baseline, baseline});  // nothing, of any whole
}

void MicroXYAxis::FindSlotStep(const MicroXYSeriesBase& series) {
    for (const auto& point : *series.DataPoints()) {
        double category = isXAxis ? point.xValue : point.yValue;
        if (!std::isnan(category)) categories.push_back({category, 0});
    }
    if (categories.empty()) return;
    std::ranges::sort(categories, {}, &Category::number);
    // Categories closer than a millionth of the whole spread count as one. Otherwise rounding
    // noise between series would become the slot step and make countless slots.
    double leastStep = (categories.back().number - categories.front().number) * Tolerance;
    auto isSame = [&](const Category& category, const Category& next) { return next.number - category.number <= leastStep; };
    categories.erase(std::ranges::unique(categories, isSame).begin(), categories.end());
    auto stepAt = [&](size_t i) { return categories[i].number - categories[i - 1].number; };
    for (size_t i = 1; i < categories.size(); ++i) slotStep = std::min(slotStep, stepAt(i));
    for (size_t i = 1; i < categories.size(); ++i) {
        // Months of 31 and 28 days followed by a gap of 61 have a least step of 28. They get the
        // slots 0, 1, 2 and 4, so that the missing month leaves an empty one.
        categories[i].slot = categories[i - 1].slot + std::max(1.0, std::nearbyint(stepAt(i) / slotStep));
    }
}

double MicroXYAxis::GetSlot(double number) const {
    // Needs at least one category, which the callers check. Between two categories the slot is
    // interpolated, and beyond the outer ones slotStep carries on.
    auto next = std::ranges::upper_bound(categories, number, {}, &Category::number);
    if (next == categories.begin()) return (number - next->number) / slotStep;
    const Category& former = *(next - 1);
    if (next == categories.end()) return former.slot + (number - former.number) / slotStep;
    return former.slot + (number - former.number) / (next->number - former.number) * (next->slot - former.slot);
}

double MicroXYAxis::GetNumberAt(double slot) const {
    // The reverse of GetSlot. Slots rise by at least 1 from one category to the next, so the
    // division below is never by zero.
    auto next = std::ranges::upper_bound(categories, slot, {}, &Category::slot);
    if (next == categories.begin()) return next->number + slot * slotStep;
    const Category& former = *(next - 1);
    if (next == categories.end()) return former.number + (slot - former.slot) * slotStep;
    return former.number + (slot - former.slot) / (next->slot - former.slot) * (next->number - former.number);
}

double MicroXYAxis::Length() const {
    // Gives 0 for reversed limits and, as std::fmax passes over NaN, also when there are no
    // values.
    return std::fmax(0, extent.maximum - extent.minimum);
}

double MicroXYAxis::SlotCount() const {
    constexpr double Rounding = 0.001;
    double slots = categories.empty() ? Length() / slotStep : GetSlot(extent.maximum) - GetSlot(extent.minimum);
    // Slots 0 to 4 are five, hence the 1. The result is never below 1, so SlotSize can divide by
    // it.
    return std::floor(std::fmax(0, slots) + Rounding) + 1;
}

double MicroXYAxis::FloorToPixel(double length) const {
    return std::floor(length * scale + Tolerance) / scale;
}

double MicroXYAxis::GetOptimalSize(double length) const {
    double count = SlotCount();
    // Ten slots in 103 pixels at a scale of 1 take 100. With more slots than pixels each would
    // round down to nothing, so the whole length is kept.
    return hasSlots && count <= length * scale ? FloorToPixel(length / count) * count : length;
}

// --- Where it lies

void MicroXYAxis::SetPlace(double newOffset, double newSize) {
    // Comes after all the Add methods, because the test below depends on the finished extent. Bars
    // that all reach 5 from a baseline of 0 widen it to 0 to 5, unless the limits are set.
    offset = newOffset;
    size = newSize;
    // Bars of one length reach through the whole plot.
    if (hasBars && Length() == 0) Include({baseline, baseline});
}

double MicroXYAxis::GetPart(double number) const {
    // Far out, where a line still goes the right way.
    constexpr double Far = 100;
    if (number < extent.minimum && Length() == 0) return -Far;
    if (number > extent.maximum && Length() == 0) return Far;
    if (Length() == 0) return hasBars ? 0 : 0.5;
    return std::clamp((number - extent.minimum) / Length(), -Far, Far);
}

double MicroXYAxis::GetSlotPart(double number) const {
    double count = SlotCount();
    // A lone slot has no way to go along; GetPosition then adds half a slot and lands in its
    // middle.
    if (count < 2) return 0;
    if (categories.empty()) return GetPart(number);
    constexpr double Far = 100;
    return std::clamp((GetSlot(number) - GetSlot(extent.minimum)) / (count - 1), -Far, Far);
}

double MicroXYAxis::HalfSlot() const {
    return std::ceil(SlotSize() / 2 * scale - Tolerance) / scale;
}

double MicroXYAxis::GetPosition(double number) const {
    double position = GetPart(number) * size;
    if (!hasSlots) return std::floor(offset + (isXAxis ? position : size - position) + Tolerance);
    // Runs from the middle of the first slot to that of the last: five slots in a size of 100 put
    // the ends at 10 and 90.
    position = (size - SlotSize()) * GetSlotPart(number) + HalfSlot();
    return FloorToPixel(offset + (isXAxis ? position : size - position));
}

double MicroXYAxis::GetSlotStart(double category) const {
    // Takes back the half slot that GetPosition added. Upwards that half was subtracted, so the
    // first pixel lies a whole slot before the lower edge.
    return GetPosition(category) + (isXAxis ? -HalfSlot() : HalfSlot() - SlotSize());
}

double MicroXYAxis::GetPercentagePosition(double category, double number) const {
    double whole = percentageStack ? percentageStack->EndAt(category) : plotting::Missing;
    // Without a whole, or with one equal to the baseline, there is no share to take, and the
    // number is placed as it is.
    if (std::isnan(whole) || whole == baseline) return GetPosition(number);
    double full = whole < baseline ? extent.minimum : extent.maximum;
    // Stretches the stack so that its whole meets the end of the axis: with a baseline of 0 and a
    // maximum of 100, 2 out of 8 lies at 25.
    return GetPosition(baseline + (number - baseline) / (whole - baseline) * (full - baseline));
}

double MicroXYAxis::GetValue(double position) const {
    double part = position - offset;
    if (!isXAxis) part = size - part;
    double room = size;
    if (hasSlots) {
        // Undoes GetPosition: half a slot falls away at each end. For categories 1 to 5 across a
        // size of 100, pixel 50 is 40 of 80, hence slot 2 and the number 3.
        part -= SlotSize() / 2;
        room -= SlotSize();
    }
    // A single slot or an empty size leaves nothing to divide by.
    if (room <= 0) return extent.minimum;
    if (!categories.empty()) return GetNumberAt(GetSlot(extent.minimum) + part / room * (SlotCount() - 1));
    return extent.minimum + part / room * Length();
}

}  // namespace veltramond::microcharts
