#pragma once

#include "veltramond/charts/names.h"
#include "veltramond/plotting/chart_canvas_base.h"

#include <vector>

namespace veltramond::charts {

/// One layer of a plot.
class ChartCanvas : public plotting::ChartCanvasBase {
    CLASS(ChartCanvas, plotting::ChartCanvasBase)
public:
    /// Elements that are shown already stay where they are.
    void Show(const std::vector<Ref<platform::UIElement>>& elements);
};

}  // namespace veltramond::charts
