#pragma once

#include "veltramond/microcharts/names.h"
#include "veltramond/microcharts/series/micro_xy_series_base.h"

#include <vector>

namespace veltramond::microcharts {

/// Puts markers on the data points of one series, as far as they shall be seen, each with the style for what it is.
class MicroXYSeriesMarkerPlotter {
public:
    MicroXYSeriesMarkerPlotter(const MicroXYSeriesBase& series, MicroXYChartPlotter& plotter,
                               MicroChartMarkerVisibility visibility);

    void AddMarker(const plotting::XYDataPoint& point, Point place) const;

private:
    struct SpecialStyle {
        MicroChartMarkerVisibility kind;
        Ref<const platform::Style> style;
    };

    const MicroXYSeriesBase& series;
    MicroXYChartPlotter& plotter;
    MicroChartMarkerVisibility visibility;
    std::vector<SpecialStyle> specialStyles;  // the first that fits counts
    Ref<const platform::Style> style;
};

}  // namespace veltramond::microcharts
