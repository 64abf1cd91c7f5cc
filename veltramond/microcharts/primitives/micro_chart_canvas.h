#pragma once

#include "veltramond/microcharts/names.h"
#include "veltramond/plotting/chart_canvas_base.h"

namespace veltramond::microcharts {

/// The ground of a micro chart.
class MicroChartCanvas : public plotting::ChartCanvasBase {
    CLASS(MicroChartCanvas, plotting::ChartCanvasBase)
};

}  // namespace veltramond::microcharts
