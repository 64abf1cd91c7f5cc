#pragma once

#include "veltramond/microcharts/names.h"
#include "veltramond/plotting/chart_marker_base.h"

namespace veltramond::microcharts {

using MicroChartMarkerShapeKind = plotting::ChartMarkerShapeKind;

/// The small shape at a data point of a micro chart.
class MicroChartMarker : public plotting::ChartMarkerBase {
    CLASS(MicroChartMarker, plotting::ChartMarkerBase)
};

}  // namespace veltramond::microcharts
