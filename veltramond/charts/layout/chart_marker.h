#pragma once

#include "veltramond/charts/names.h"
#include "veltramond/plotting/chart_marker_base.h"

namespace veltramond::charts {

/// The marker of a data point, and the key of a series in the legend.
class ChartMarker : public plotting::ChartMarkerBase {
    CLASS(ChartMarker, plotting::ChartMarkerBase)
};

}  // namespace veltramond::charts
