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

MicroXYAxis::MicroXYAxis(const Type& type, bool isXAxis, const Value& minimum, const Value& maximum, const Value& baseline)
    : type(&type),
      isXAxis(isXAxis),
      extent{DataTypeHelper::ToNumber(type, minimum), DataTypeHelper::ToNumber(type, maximum)},
      baseline(DataTypeHelper::ConvertBaselineTo(type, baseline)),
      slotStep(type == base::TypeOf<base::DateTime>() ? platform::Infinity : 1) {
    isMinimumSet = !std::isnan(extent.minimum);
    isMaximumSet = !std::isnan(extent.maximum);
}

// --- What there is to show

void MicroXYAxis::Include(const Extent& values) {
    if (!isMinimumSet) extent.minimum = std::fmin(extent.minimum, values.minimum);
    if (!isMaximumSet) extent.maximum = std::fmax(extent.maximum, values.maximum);
}

void MicroXYAxis::AddSeries(const MicroXYSeriesBase& series) {
    Include(isXAxis ? series.DataPoints()->XExtent() : series.DataPoints()->YExtent());
    if (!series.RequiresSlottedLayout()) return;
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
    percentageStack = &stack;
    Include({baseline, baseline});  // nothing, of any whole
}

void MicroXYAxis::FindSlotStep(const MicroXYSeriesBase& series) {
    std::vector<double> categories;
    for (const auto& point : *series.DataPoints()) {
        double category = isXAxis ? point.xValue : point.yValue;
        if (!std::isnan(category)) categories.push_back(category);
    }
    std::ranges::sort(categories);
    if (categories.empty()) return;
    double leastStep = (categories.back() - categories.front()) * Tolerance;
    for (size_t i = 1; i < categories.size(); ++i) {
        double step = categories[i] - categories[i - 1];
        if (step > leastStep) slotStep = std::min(slotStep, step);
    }
}

double MicroXYAxis::Length() const {
    return std::fmax(0, extent.maximum - extent.minimum);
}

double MicroXYAxis::SlotCount() const {
    constexpr double Rounding = 0.001;
    return std::floor(Length() / slotStep + Rounding) + 1;
}

double MicroXYAxis::GetOptimalSize(double length) const {
    double count = SlotCount();
    return hasSlots && count <= length ? std::floor(length / count) * count : length;
}

// --- Where it lies

void MicroXYAxis::SetPlace(double newOffset, double newSize) {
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

double MicroXYAxis::GetPosition(double number) const {
    double position = GetPart(number) * size;
    if (hasSlots) {
        double slotSize = SlotSize();
        position = (size - slotSize) * (SlotCount() > 1 ? GetPart(number) : 0) + std::ceil(slotSize / 2 - Tolerance);
    }
    return std::floor(offset + (isXAxis ? position : size - position) + Tolerance);
}

double MicroXYAxis::GetSlotStart(double category) const {
    double half = std::ceil(SlotSize() / 2 - Tolerance);
    return GetPosition(category) + (isXAxis ? -half : half - SlotSize());
}

double MicroXYAxis::GetPercentagePosition(double category, double number) const {
    double whole = percentageStack ? percentageStack->EndAt(category) : plotting::Missing;
    if (std::isnan(whole) || whole == baseline) return GetPosition(number);
    double full = whole < baseline ? extent.minimum : extent.maximum;
    return GetPosition(baseline + (number - baseline) / (whole - baseline) * (full - baseline));
}

double MicroXYAxis::GetValue(double position) const {
    double part = position - offset;
    if (!isXAxis) part = size - part;
    double room = size;
    if (hasSlots) {
        part -= SlotSize() / 2;
        room -= SlotSize();
    }
    return room > 0 ? extent.minimum + part / room * Length() : extent.minimum;
}

}  // namespace veltramond::microcharts
