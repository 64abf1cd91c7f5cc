#pragma once

#include "veltramond/base/date_time.h"
#include "veltramond/charts/axes/xy_axis_base.h"
#include "veltramond/charts/function.h"
#include "veltramond/ui/data/date_time_extensions.h"

#include <limits>

namespace veltramond::charts {

/// An axis for dates. LabelFunc writes all labels: of ticks from their date, of slots from their first and last moment.
class XYDateTimeAxis : public XYAxisBase {
    CLASS(XYDateTimeAxis, XYAxisBase)
public:
    using LabelFunction = Function<std::u16string(const base::DateTime& start, const base::DateTime& end)>;
    /// The interval that no axis has: it is found for the values, or there are no minor ticks.
    static constexpr int Automatic = std::numeric_limits<int>::min();

    // The first moment of all stands for the values' own.
    PROPERTY(base::DateTime, Minimum)
    PROPERTY(base::DateTime, Maximum)
    /// Ticks are counted from there in both directions.
    PROPERTY(base::DateTime, Baseline)
    PROPERTY(int, SlotInterval)
    PROPERTY(ui::TimeUnit, SlotIntervalUnit)
    PROPERTY(int, TickMajorInterval)
    /// An automatic interval is in this unit, or in a shorter one if the whole axis is.
    PROPERTY(ui::TimeUnit, TickMajorIntervalUnit)
    PROPERTY(int, TickMinorInterval)
    PROPERTY(ui::TimeUnit, TickMinorIntervalUnit)
    PROPERTY(Ref<const LabelFunction>, LabelFunc)

    bool CanShow(const Type& valueType) const override;
    std::unique_ptr<XYAxisPlotterBase> CreatePlotter(bool isXAxis) const override;
};

}  // namespace veltramond::charts
