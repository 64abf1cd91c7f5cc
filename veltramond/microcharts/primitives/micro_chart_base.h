#pragma once

#include "veltramond/microcharts/palettes/micro_series_style_selector.h"
#include "veltramond/microcharts/primitives/plotted_control.h"

namespace veltramond::microcharts {

/// A micro chart with series, which a selector may give their looks.
class MicroChartBase : public PlottedControl {
    CLASS(MicroChartBase, PlottedControl)
public:
    /// Null leaves the series their own styles.
    PROPERTY(Ref<MicroSeriesStyleSelector>, SeriesStyleSelector)

private:
    void OnSeriesStyleSelectorChanged();

    Subscription selectorChanged;
};

}  // namespace veltramond::microcharts
