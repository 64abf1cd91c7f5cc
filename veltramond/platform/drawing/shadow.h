#pragma once

#include "veltramond/platform/drawing/color.h"
#include "veltramond/platform/drawing/rect.h"

class QPainter;

namespace veltramond::platform {

/// Paints the blurred picture of a rounded rectangle, all in the painter's own pixels.
void PaintShadow(QPainter& painter, const Rect& rect, double cornerRadius, double blurRadius, Color color);

}  // namespace veltramond::platform
