#pragma once

#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/stroke_style.h"

#include <vector>

class QBrush;
class QPen;

namespace veltramond::platform {

// How Qt's painter sees our brushes and strokes.

/// The bounds are what the paint is stretched over; only gradients and pictures need them.
QBrush MakeBrush(const Paint& paint, const Rect& bounds);
QPen MakePen(const QBrush& brush, double thickness, const StrokeStyle& style);
/// Lengths of dashes and gaps in turn, in thicknesses. None for a solid line.
std::vector<int> DashesOf(DashStyle style);

}  // namespace veltramond::platform
