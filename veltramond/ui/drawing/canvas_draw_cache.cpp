/*
 * Makes the brush for a solid colour on its first request and keeps it for later ones; squiggle
 * pens are built around those same brushes.
 */
#include "veltramond/ui/drawing/canvas_draw_cache.h"

namespace veltramond::ui {

const Ref<platform::SolidColorBrush>& CanvasDrawCache::GetSolidColorBrush(Color color) {
    auto& brush = solidColorBrushes[color];
    if (!brush) brush = Make<platform::SolidColorBrush>(color);
    return brush;
}

Pen CanvasDrawCache::GetSquiggleLinePen(Color color) {
    return {GetSolidColorBrush(color), 1, {.lineJoin = platform::PenLineJoin::Round, .miterLimit = 10}};
}

}  // namespace veltramond::ui
