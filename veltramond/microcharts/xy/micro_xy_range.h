#pragma once

#include "veltramond/microcharts/names.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/elements/stack_panel.h"

namespace veltramond::microcharts {

class MicroXYChart;
class MicroXYChartPlotter;

/// A band behind the data of a chart, from one value to another. Like a series it shows nothing itself: the chart draws it
/// with its background and border.
class MicroXYRange : public platform::Control {
    CLASS(MicroXYRange, platform::Control)
public:
    /// Null reaches to the edge.
    PROPERTY(Value, Minimum)
    PROPERTY(Value, Maximum)
    /// Horizontal lies between two values of Y, Vertical between two of X.
    PROPERTY(platform::Orientation, Orientation)

    /// Null while it belongs to none.
    MicroXYChart* Chart() const { return chart; }
    void SetChart(MicroXYChart* value) { chart = value; }
    void PlotRange(MicroXYChartPlotter& plotter) const;

protected:
    void OnPropertyChanged(const platform::PropertyChange& change) override;

private:
    MicroXYChart* chart = nullptr;  // owns the range
};

}  // namespace veltramond::microcharts
