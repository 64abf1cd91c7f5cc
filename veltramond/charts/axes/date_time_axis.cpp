/*
 * Turns the properties of a date axis into the settings of the plotter that does the work. Dates
 * become plain numbers here, and the values that stand for "not set" become Missing or an empty
 * optional, so the plotter does not have to know them. CreatePlotter reads these properties once,
 * so a plotter keeps the settings it began with.
 */
#include "veltramond/charts/axes/date_time_axis.h"

#include "veltramond/charts/axes/date_time_plotter.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/plotting/data_type_helper.h"

namespace veltramond::charts {

using base::DateTime;
using ui::TimeUnit;

DEFINE_PROPERTY(XYDateTimeAxis, Minimum, {})
DEFINE_PROPERTY(XYDateTimeAxis, Maximum, {})
DEFINE_PROPERTY(XYDateTimeAxis, Baseline, {})
DEFINE_PROPERTY(XYDateTimeAxis, SlotInterval, XYDateTimeAxis::Automatic)
DEFINE_PROPERTY(XYDateTimeAxis, SlotIntervalUnit, TimeUnit::Year)
DEFINE_PROPERTY(XYDateTimeAxis, TickMajorInterval, XYDateTimeAxis::Automatic)
DEFINE_PROPERTY(XYDateTimeAxis, TickMajorIntervalUnit, TimeUnit::Year)
DEFINE_PROPERTY(XYDateTimeAxis, TickMinorInterval, XYDateTimeAxis::Automatic)
DEFINE_PROPERTY(XYDateTimeAxis, TickMinorIntervalUnit, TimeUnit::Year)
DEFINE_PROPERTY(XYDateTimeAxis, LabelFunc, nullptr)

bool XYDateTimeAxis::CanShow(const Type& valueType) const {
    return valueType == base::TypeOf<DateTime>();
}

std::unique_ptr<XYAxisPlotterBase> XYDateTimeAxis::CreatePlotter(bool isXAxis) const {
    const Type& type = base::TypeOf<DateTime>();
    auto boundOf = [&](const DateTime& date) {
        return date == DateTime::MinValue ? Missing : plotting::DataTypeHelper::ToNumber(type, date);
    };
    // Only Automatic becomes an empty optional. A count of 0 stays an interval, for which
    // GetTicksForInterval makes no ticks, whereas an empty one lets the plotter choose the major
    // step.
    auto intervalOf = [](int count, TimeUnit unit) {
        return count == Automatic ? std::nullopt : std::optional(DateTimePlotter::Interval{count, unit});
    };
    ScalePlotter::Settings settings{type, boundOf(Minimum()), boundOf(Maximum()), boundOf(Baseline())};
    if (auto function = LabelFunc()) {
        settings.label = [function](const Value& start, const Value& end) {
            return (*function)(start.As<DateTime>(), end.As<DateTime>());
        };
    }
    // TickMajorIntervalUnit goes in twice: as part of a fixed interval, and as the longest unit,
    // which matters only while the interval is automatic.
    return std::make_unique<DateTimePlotter>(
        *this, isXAxis, std::move(settings),
        DateTimePlotter::Intervals{.slot = intervalOf(SlotInterval(), SlotIntervalUnit()),
                                   .tickMajor = intervalOf(TickMajorInterval(), TickMajorIntervalUnit()),
                                   .longestUnit = TickMajorIntervalUnit(),
                                   .tickMinor = intervalOf(TickMinorInterval(), TickMinorIntervalUnit())});
}

}  // namespace veltramond::charts
