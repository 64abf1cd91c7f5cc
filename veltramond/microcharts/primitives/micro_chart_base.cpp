/*
 * Plots a chart again when its style selector is replaced or raises Changed.
 */
#include "veltramond/microcharts/primitives/micro_chart_base.h"

namespace veltramond::microcharts {

DEFINE_PROPERTY(MicroChartBase, SeriesStyleSelector, nullptr, platform::Affects::Nothing,
                &MicroChartBase::OnSeriesStyleSelectorChanged)

void MicroChartBase::OnSeriesStyleSelectorChanged() {
    auto selector = SeriesStyleSelector();
    // One subscription at a time; a null selector leaves an empty one.
    selectorChanged = selector ? selector->Changed().Subscribe([this](auto&, const auto&) { Refresh(); }) : Subscription();
    Refresh();
}

}  // namespace veltramond::microcharts
