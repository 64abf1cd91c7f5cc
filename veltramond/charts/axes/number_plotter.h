#pragma once

#include "veltramond/charts/axes/scale_plotter.h"

namespace veltramond::charts {

/// An axis of numbers, decimals or shares of a whole. Its ticks are counted from the baseline.
class NumberPlotter : public ScalePlotter {
public:
    /// 0 or less is automatic. An axis with major ticks of its own has minor ones only if it says so.
    struct Intervals {
        double slot = 0;
        double tickMajor = 0;
        double tickMinor = 0;
    };
    NumberPlotter(const XYAxisBase& axis, bool isXAxis, Settings settings, Intervals intervals,
                  std::u16string_view defaultLabelFormat)
        : ScalePlotter(axis, isXAxis, std::move(settings)), intervals(intervals), defaultLabelFormat(defaultLabelFormat) {}

    std::vector<AxisTick> TickMinorPositions() const override;

protected:
    std::vector<double> DivideIntoSlots() override;
    std::vector<AxisTick> FindTicks() const override { return GetTicksForInterval(TickMajorInterval(), true); }
    std::u16string DefaultLabelFormat() const override;
    int TicksInWhole() const override { return 10; }

private:
    double TickMajorInterval() const;
    double TickMinorInterval() const;
    std::vector<AxisTick> GetTicksForInterval(double interval, bool isMajor) const;

    Intervals intervals;
    std::u16string_view defaultLabelFormat;
};

}  // namespace veltramond::charts
