#pragma once

#include "veltramond/platform/drawing/canvas_geometry.h"
#include "veltramond/platform/drawing/thickness.h"

namespace veltramond::platform {

/// A frame around an area, each side with its own thickness and each corner with its own radius.
struct BorderShape {
    Rect bounds;
    Thickness thickness;
    CornerRadius radius;

    /// The outline between the frame's outer edge (0) and its inner one (1).
    CanvasGeometry OutlineAt(double depth) const;
    CanvasGeometry Frame() const;
};

}  // namespace veltramond::platform
