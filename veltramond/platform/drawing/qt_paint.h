#pragma once

#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/stroke_style.h"

#include <vector>

class QBrush;
class QPainter;
class QPainterPath;
class QPen;

namespace veltramond::platform {

// How Qt's painter sees our brushes and strokes.

/// For colours and gradients. The bounds are what a gradient is stretched over.
QBrush MakeBrush(const Paint& paint, const Rect& bounds);
/// Fills the area, in the coordinates that the painter has now; a unit of drawing is that long there. A picture starts at
/// the corner of the bounds, and there is nothing beyond it.
void Fill(QPainter& painter, const QPainterPath& area, const Paint& paint, const Rect& bounds, double unit);
/// Whether a pen or a brush of Qt cannot paint it there.
bool NeedsFill(const QPainter& painter, const Paint& paint);
/// Paper takes no pixels, and only whole pictures may be transparent.
bool IsPaper(const QPainter& painter);
QPen MakePen(const QBrush& brush, double thickness, const StrokeStyle& style);
/// Lengths of dashes and gaps in turn, in thicknesses. None for a solid line.
std::vector<int> DashesOf(DashStyle style);

}  // namespace veltramond::platform
