#pragma once

#include "veltramond/charts/axes/scale_plotter.h"
#include "veltramond/ui/data/date_time_extensions.h"

#include <optional>

namespace veltramond::charts {

/// An axis of dates, divided by the calendar: months and years are as long as they are.
class DateTimePlotter : public ScalePlotter {
public:
    /// Of 0 or less there are no ticks, and automatic slots.
    struct Interval {
        int64_t count = 0;
        ui::TimeUnit unit = ui::TimeUnit::Year;
    };
    struct Intervals {
        std::optional<Interval> slot;
        std::optional<Interval> tickMajor;
        ui::TimeUnit longestUnit = ui::TimeUnit::Year;  // of an automatic one
        std::optional<Interval> tickMinor;
    };
    DateTimePlotter(const XYAxisBase& axis, bool isXAxis, Settings settings, Intervals intervals)
        : ScalePlotter(axis, isXAxis, std::move(settings)), intervals(intervals) {}

    std::vector<AxisTick> TickMinorPositions() const override;

protected:
    std::vector<double> DivideIntoSlots() override;
    std::vector<double> MakeSlotForEach(const std::vector<double>& categories) override;
    std::vector<AxisTick> FindTicks() const override { return GetTicksForInterval(TickMajorInterval(), true); }
    std::u16string DefaultLabelFormat() const override;
    bool AreLabelsTimes() const override;
    int TicksInWhole() const override;
    double LastBefore(double slotEnd) const override { return slotEnd - 1; }

private:
    Interval TickMajorInterval() const;
    /// One of the ticks. Automatic ones begin with a full hour, day, month and so on, unless the axis has a baseline.
    double TickOrigin() const;
    std::vector<AxisTick> GetTicksForInterval(Interval interval, bool isMajor) const;
    /// From the first slot to the one that holds the last date.
    std::vector<double> DivideByCalendar(const base::DateTime& first, Interval interval) const;
    /// What labels have to tell.
    ui::TimeUnit LabelUnit() const;

    Intervals intervals;
    ui::TimeUnit slotUnit = ui::TimeUnit::Day;
};

}  // namespace veltramond::charts
