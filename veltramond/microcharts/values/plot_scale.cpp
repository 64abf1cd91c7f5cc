/*
 * Turns values into pixels along a chart, and lengths and places along it into rectangles and
 * points for either orientation.
 */
#include "veltramond/microcharts/values/plot_scale.h"

#include <algorithm>
#include <cmath>

namespace veltramond::microcharts {

PlotScale::PlotScale(platform::Orientation orientation, Size room, double minimum, double maximum, ScaleMargins margins)
    : isHorizontal(orientation == platform::Orientation::Horizontal),
      room(room),
      minimum(minimum),
      maximum(maximum),
      margins(margins) {}

double PlotScale::GetPosition(double value) const {
    double length = std::max(0.0, Length() - margins.low - margins.high);
    double part = maximum > minimum ? std::clamp((value - minimum) / (maximum - minimum), 0.0, 1.0) : 0;
    constexpr double Rounding = 1e-6;
    // The small addition keeps a product just short of a whole pixel from losing it: 0.29 * 100
    // gives 28.999… and must become 29. NaN lands at the low end.
    return std::floor(std::isnan(part) ? 0 : length * part + Rounding) + margins.low;
}

Rect PlotScale::MakeRect(double from, double to, double thickness) const {
    double length = std::min(to - from, Length());
    double start = std::clamp(from, 0.0, Length() - length);
    // Rounding the free side, not the thickness, keeps both edges on whole pixels.
    double side = std::nearbyint((Thickness() - std::min(thickness, Thickness())) / 2);
    double across = Thickness() - 2 * side;
    // Pixels count downwards but the scale runs upwards, hence the flip.
    return isHorizontal ? Rect(start, side, length, across) : Rect(side, room.height - start - length, across, length);
}

Point PlotScale::MakePoint(double along, double across) const {
    return isHorizontal ? Point(along, across) : Point(across, room.height - along);
}

double PlotScale::FindMiddle(double strokeThickness) const {
    double middle = Thickness() / 2;
    // A stroke of 1 in a thickness of 20 goes to 10.5, one of 2 to 10.
    return std::fmod(Thickness(), 2) == std::fmod(strokeThickness, 2) ? middle : middle + 0.5;
}

}  // namespace veltramond::microcharts
