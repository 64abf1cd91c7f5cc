#include "veltramond/charts/axes/axis_plotter.h"

#include "veltramond/charts/axes/xy_axis_base.h"

#include <algorithm>
#include <cmath>

namespace veltramond::charts {

void XYAxisPlotterBase::SetLength(double length, double newNearMargin, double newFarMargin) {
    // Margins that leave nothing to the values share what there is.
    double part = std::min(1.0, length / std::max(newNearMargin + newFarMargin, 1.0));
    nearMargin = newNearMargin * part;
    farMargin = newFarMargin * part;
    size = std::max(0.0, length - nearMargin - farMargin);
}

double XYAxisPlotterBase::Place(double distance) const {
    // What an error of the calculation leaves just below a pixel belongs to it.
    constexpr double Error = 1e-6;
    return axis.UseDisplayOptimizations() ? std::floor(nearMargin + distance + Error) : nearMargin + distance;
}

double XYAxisPlotterBase::GetSlotPosition(int slot) const {
    double middle = (slot + 0.5) * SlotSize();
    return Place(RunsUp() ? size - middle : middle);
}

double XYAxisPlotterBase::GetBaselinePosition() const {
    double position = GetPositionForValue(Baseline());
    if (std::isnan(position)) position = isXAxis ? 0 : Length();
    return std::clamp(position, 0.0, Length());
}

int XYAxisPlotterBase::NextRound(int number, int whole) {
    if (number < whole) {
        do ++number;
        while (whole % number != 0);
        return number;
    }
    int power = whole;
    while (number / 10 >= power) power *= 10;
    return power * (number < 2 * power ? 2 : number < 5 * power ? 5 : 10);
}

int XYAxisPlotterBase::SlotsPerTick() const {
    constexpr double SmallestDistance = 8;
    int count = 0;
    for (int slot = 0; slot < SlotCount(); ++slot) count += HasTick(slot);
    int step = 1;
    while (step * size < SmallestDistance * count && step < count) step = NextRound(step, TicksInWhole());
    return step;
}

int XYAxisPlotterBase::NextLabelStep(int step) const {
    // Ticks divide some power of ten wholes, and labels then divide the ticks in there.
    int perTick = SlotsPerTick();
    int slots = TicksInWhole();
    while (slots < perTick) slots *= 10;
    int whole = slots / perTick;
    // A week has no equal parts: every second or third day.
    constexpr int Week = 7;
    return whole == Week && step < 3 ? step + 1 : NextRound(step, whole);
}

std::vector<AxisTick> XYAxisPlotterBase::MakeSlotTicks() const {
    if (size < 1) return {};
    std::vector<AxisTick> ticks;
    int step = SlotsPerTick();
    int number = 0;
    for (int slot = 0; slot < SlotCount(); ++slot) {
        if (HasTick(slot) && number++ % step == 0) ticks.push_back(GetTickForSlot(slot));
    }
    return ticks;
}

}  // namespace veltramond::charts
