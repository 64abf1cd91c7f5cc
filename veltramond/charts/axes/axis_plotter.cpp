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
    // Slots of whole pixels, in the middle of their room: all bars are equally wide.
    if (double slotSize = std::floor(SlotSize()); slotSize > 0) {
        double rest = size - slotSize * SlotCount();
        size -= rest;
        nearMargin += std::floor(rest / 2);
        farMargin += rest - std::floor(rest / 2);
    }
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

std::vector<AxisTick> XYAxisPlotterBase::MakeSlotTicks() const {
    constexpr double SmallestDistance = 4;
    double slotSize = SlotSize();
    if (size < 1 || slotSize <= 0) return {};
    int step = std::max(1, static_cast<int>(std::ceil(SmallestDistance / slotSize)));
    // Those that fit into the margins have no text.
    int first = -static_cast<int>((RunsUp() ? farMargin : nearMargin) / (slotSize * step)) * step;
    double last = SlotCount() + std::floor((RunsUp() ? nearMargin : farMargin) / slotSize);
    std::vector<AxisTick> ticks;
    for (int slot = first; slot < last; slot += step) {
        bool isSlot = slot >= 0 && slot < SlotCount();
        ticks.push_back({GetSlotPosition(slot), isSlot ? GetLabelForSlot(slot) : u""});
    }
    return ticks;
}

}  // namespace veltramond::charts
