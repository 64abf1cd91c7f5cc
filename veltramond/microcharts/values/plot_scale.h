#pragma once

#include "veltramond/microcharts/names.h"
#include "veltramond/platform/elements/stack_panel.h"

namespace veltramond::microcharts {

/// The room that a scale keeps free at its ends.
struct ScaleMargins {
    double low = 0;
    double high = 0;
};

/// A scale that runs through the whole room of a chart, to the right or upwards. Places along it count from its low end, in
/// whole pixels; those across it from the middle.
class PlotScale {
public:
    PlotScale(platform::Orientation orientation, Size room, double minimum, double maximum, ScaleMargins margins = {});

    double Minimum() const { return minimum; }
    double Maximum() const { return maximum; }
    bool Contains(double value) const { return value >= minimum && value <= maximum; }
    /// A value beyond an end counts as the end.
    double GetPosition(double value) const;

    /// The room along the scale, and across it.
    double Length() const { return isHorizontal ? room.width : room.height; }
    double Thickness() const { return isHorizontal ? room.height : room.width; }
    /// Lies in the middle across the scale. Never leaves the room.
    Rect MakeRect(double from, double to, double thickness) const;
    Point MakePoint(double along, double across) const;
    /// Where a line along the scale is sharp.
    double FindMiddle(double strokeThickness) const;

private:
    bool isHorizontal;
    Size room;
    double minimum;
    double maximum;
    ScaleMargins margins;
};

}  // namespace veltramond::microcharts
