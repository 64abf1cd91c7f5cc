#pragma once

#include "veltramond/charts/names.h"
#include "veltramond/plotting/xy_data_points.h"

#include <span>
#include <string>
#include <vector>

namespace veltramond::charts {

class XYAxisBase;

/// A mark on an axis. A major one may have a text.
struct AxisTick {
    double position = 0;  // from the left or the top of the plot
    std::u16string label = {};
    /// The day of a label that is a time. It is shown where it changes.
    std::u16string day = {};

    bool operator==(const AxisTick&) const = default;
};

/// Turns the values of one axis into places on the plot. Each plot makes its own: it says what there is to show, then how
/// long the axis is, and from then on asks for places, from the left or the top of the plot.
class XYAxisPlotterBase {
public:
    using Points = plotting::XYDataPointCollectionView;

    /// The axis must stay as long as the plotter does.
    XYAxisPlotterBase(const XYAxisBase& axis, bool isXAxis) : axis(axis), isXAxis(isXAxis) {}
    virtual ~XYAxisPlotterBase() = default;

    const XYAxisBase& Axis() const { return axis; }
    bool IsXAxis() const { return isXAxis; }

    // What there is to show, in this order
    /// Gives the categories of these series places side by side: to all groups, or else to those of bars, which are some of
    /// the series.
    virtual void MakeSlots(std::span<const Points* const> series, std::span<const Points* const> bars) = 0;
    /// No slots: values stand where they are.
    virtual int SlotCount() const = 0;
    /// -1 for a point that has none.
    virtual int FindSlot(const Points& points, const plotting::XYDataPoint& point) const = 0;
    /// Several groups are no numbers: their points can only be summed up.
    virtual bool IsGrouped() const { return false; }
    /// Makes room for values. Those that the axis itself fixes stay.
    virtual void Include(const Points::Extent& values) = 0;
    /// Bars and areas begin at the baseline, so it has to be seen.
    virtual void IncludeBaseline() {}

    /// What is left of the length between the margins shows the values.
    void SetLength(double length, double nearMargin, double farMargin);
    double Length() const { return nearMargin + size + farMargin; }
    double Size() const { return size; }
    double NearMargin() const { return nearMargin; }

    // Places
    double GetSlotPosition(int slot) const;
    double SlotSize() const { return SlotCount() > 0 ? size / SlotCount() : 0; }
    virtual double GetPositionForValue(double value) const = 0;
    /// Of a value as markup names it; missing for one that the axis cannot show.
    virtual double GetPositionForValue(const Value& value) const = 0;
    /// What bars and areas grow from; null for the axis itself.
    virtual Value Baseline() const = 0;
    double GetBaselinePosition() const;
    /// Whether nothing lies between the baseline and the near end of the values, or the far one.
    virtual bool IsBaselineAtStart() const { return false; }
    virtual bool IsBaselineAtEnd() const { return false; }

    virtual std::vector<AxisTick> TickMajorPositions() const = 0;
    virtual std::vector<AxisTick> TickMinorPositions() const { return {}; }
    /// Where only some of the ticks have room for a label: how many they may be apart, if this many are too few.
    int NextLabelStep(int step) const;

protected:
    /// Where a point belongs that lies this far from the left or the top of the values.
    double Place(double distance) const;
    std::vector<AxisTick> MakeSlotTicks() const;
    /// Others only keep their place.
    virtual bool HasTick(int /*slot*/) const { return true; }
    virtual AxisTick GetTickForSlot(int slot) const = 0;
    /// As many ticks as make up something round.
    virtual int TicksInWhole() const = 0;

    /// Of slots: the groups of a vertical axis begin at its top, numbers at its bottom.
    virtual bool RunsUp() const { return !isXAxis; }

private:
    /// The next larger number that wholes are counted in: the equal parts of one, itself, then 2, 5, 10, 20 … of it.
    static int NextRound(int number, int whole);
    int SlotsPerTick() const;

    const XYAxisBase& axis;
    bool isXAxis;
    double size = 0;
    double nearMargin = 0;
    double farMargin = 0;
};

}  // namespace veltramond::charts
