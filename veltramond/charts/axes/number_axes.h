#pragma once

#include "veltramond/base/decimal.h"
#include "veltramond/charts/axes/xy_axis_base.h"
#include "veltramond/charts/function.h"

#include <limits>

namespace veltramond::charts {

/// An axis for numbers. LabelFunc writes all labels: of ticks from their value, of slots from their start and end.
class XYDoubleAxis : public XYAxisBase {
    CLASS(XYDoubleAxis, XYAxisBase)
public:
    using LabelFunction = Function<std::u16string(double start, double end)>;
    /// The bound that no axis has: the values decide.
    static constexpr double Unset = std::numeric_limits<double>::lowest();

    PROPERTY(double, Minimum)
    PROPERTY(double, Maximum)
    /// Bars and areas grow from there, and ticks are counted from there.
    PROPERTY(double, Baseline)
    // 0 is automatic.
    PROPERTY(double, SlotInterval)
    PROPERTY(double, TickMajorInterval)
    PROPERTY(double, TickMinorInterval)
    PROPERTY(Ref<const LabelFunction>, LabelFunc)

    bool CanShow(const Type& valueType) const override;
    std::unique_ptr<XYAxisPlotterBase> CreatePlotter(bool isXAxis) const override;
};

/// An axis for sums of money and the like: its labels have two decimals.
class XYDecimalAxis : public XYAxisBase {
    CLASS(XYDecimalAxis, XYAxisBase)
public:
    using LabelFunction = Function<std::u16string(const base::Decimal& start, const base::Decimal& end)>;

    /// Decimal::MinValue where the values decide.
    PROPERTY(base::Decimal, Minimum)
    PROPERTY(base::Decimal, Maximum)
    PROPERTY(base::Decimal, Baseline)
    // 0 is automatic.
    PROPERTY(base::Decimal, SlotInterval)
    PROPERTY(base::Decimal, TickMajorInterval)
    PROPERTY(base::Decimal, TickMinorInterval)
    PROPERTY(Ref<const LabelFunction>, LabelFunc)

    bool CanShow(const Type& valueType) const override;
    std::unique_ptr<XYAxisPlotterBase> CreatePlotter(bool isXAxis) const override;
};

/// Shows what part of its stack each value is, from 0 to 1.
class XYPercentageAxis : public XYAxisBase {
    CLASS(XYPercentageAxis, XYAxisBase)
public:
    using LabelFunction = Function<std::u16string(double share)>;

    PROPERTY(double, TickMajorInterval)
    PROPERTY(double, TickMinorInterval)
    PROPERTY(Ref<const LabelFunction>, LabelFunc)

    /// No values of its own: series that are stacked by percentage find it.
    bool CanShow(const Type&) const override { return false; }
    std::unique_ptr<XYAxisPlotterBase> CreatePlotter(bool isXAxis) const override;
};

}  // namespace veltramond::charts
