#pragma once

#include "veltramond/charts/axes/axis_plotter.h"

#include <functional>

namespace veltramond::charts {

/// An axis whose values have an order and distances: numbers and dates, reckoned as DataTypeHelper does. Subclasses know
/// how it is divided.
class ScalePlotter : public XYAxisPlotterBase {
public:
    struct Settings {
        const Type& valueType;
        // Missing where the values decide.
        double minimum = Missing;
        double maximum = Missing;
        /// Missing for the minimum.
        double baseline = 0;
        /// Writes the labels; null to follow the axis' format.
        std::function<std::u16string(const Value& start, const Value& end)> label = nullptr;
    };
    ScalePlotter(const XYAxisBase& axis, bool isXAxis, Settings settings);

    void MakeSlots(std::span<const Points* const> series, std::span<const Points* const> bars) override;
    int SlotCount() const override { return slotStarts.empty() ? 0 : static_cast<int>(slotStarts.size()) - 1; }
    int FindSlot(const Points& points, const plotting::XYDataPoint& point) const override;
    void Include(const Points::Extent& values) override;
    void IncludeBaseline() override;

    double GetPositionForValue(double value) const override;
    double GetPositionForValue(const Value& value) const override;
    Value Baseline() const override;
    bool IsBaselineAtStart() const override { return BaselineNumber() <= values.minimum; }
    bool IsBaselineAtEnd() const override { return BaselineNumber() >= values.maximum; }

    std::vector<AxisTick> TickMajorPositions() const override;

protected:
    /// More would be thinner than any screen can show, and fill the memory.
    static constexpr int MostSlots = 10'000;
    /// One start for each slot, and the end of the last. None where the axis itself does not say how long they are.
    virtual std::vector<double> DivideIntoSlots() = 0;
    /// One for each category, and as many empty ones between them as keep their distances. The categories are sorted, each
    /// stands there once.
    virtual std::vector<double> MakeSlotForEach(const std::vector<double>& categories);
    virtual std::vector<AxisTick> FindTicks() const = 0;
    virtual std::u16string DefaultLabelFormat() const = 0;
    /// Whether the default labels are times, which say nothing without their day.
    virtual bool AreLabelsTimes() const { return false; }

    double AverageSlotLength() const { return (slotStarts.back() - slotStarts.front()) / SlotCount(); }

    /// What the whole axis shows, with its margins.
    Points::Extent VisibleValues() const;
    const Points::Extent& Values() const { return values; }
    double BaselineNumber() const;
    bool HasBaseline() const { return !std::isnan(settings.baseline); }
    /// Adds a tick, if it lies on the axis. Minor ones have no text.
    void AddTick(std::vector<AxisTick>& ticks, double value, bool isMajor) const;
    /// The last value before the end of a slot, as its label names it.
    virtual double LastBefore(double slotEnd) const { return slotEnd; }
    bool HasTick(int slot) const override { return emptySlots.empty() || !emptySlots[slot]; }
    AxisTick GetTickForSlot(int slot) const override;
    /// An automatic distance between major ticks: about one for each 50 pixels, at 1, 2 or 5 of something. Two of them at
    /// least lie between the first and the last number.
    double CalculateMajorTickInterval(double range, double first, double last) const;

private:
    AxisTick MakeTick(double position, double start, double end) const;
    /// From 0 at the smallest value to 1 at the largest.
    double FractionOf(double value) const;
    double SlotFractionOf(double value) const;
    /// -1 outside all.
    int SlotOf(double value) const;

    Settings settings;
    Points::Extent values;
    std::vector<double> slotStarts;
    std::vector<bool> emptySlots;  // those between the categories of bars; none where the axis says how it is divided
};

}  // namespace veltramond::charts
