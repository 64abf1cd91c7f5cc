#pragma once

#include "veltramond/microcharts/primitives/plotted_control.h"
#include "veltramond/platform/elements/stack_panel.h"

namespace veltramond::microcharts {

/// One stretch of time on a market: a body from the opening to the closing value, and wicks out to the lowest and highest
/// ones. Template part: "PART_Canvas".
class MicroCandlestickChart : public PlottedControl {
    CLASS(MicroCandlestickChart, PlottedControl)
public:
    PROPERTY(double, OpenValue)
    PROPERTY(double, HighValue)
    PROPERTY(double, LowValue)
    PROPERTY(double, CloseValue)
    PROPERTY(platform::Orientation, Orientation)
    /// NaN for the lowest and the highest value.
    PROPERTY(double, Minimum)
    PROPERTY(double, Maximum)
    PROPERTY(Ref<const platform::Style>, LossStyle)
    /// Without one a gain looks like a loss, but hollow.
    PROPERTY(Ref<const platform::Style>, GainStyle)
    /// Of the tip: the lowest, highest, opening and closing value.
    PROPERTY(std::u16string, LegendStringFormat)

protected:
    void Plot(Size room) override;
    void UpdateToolTip() override;
};

}  // namespace veltramond::microcharts
