/*
 * Declares a series that shows its points by markers alone and so claims the margin for them
 * without any condition.
 */
#pragma once

#include "veltramond/microcharts/series/micro_xy_series_base.h"

namespace veltramond::microcharts {

/// A marker for each value.
class MicroScatterSeries : public MicroXYSeriesBase {
    CLASS(MicroScatterSeries, MicroXYSeriesBase)
public:
    platform::Thickness GetMinimumMargin() const override { return MarkerMargin; }
    void PlotSeries(MicroXYChartPlotter& plotter) const override;
};

}  // namespace veltramond::microcharts
