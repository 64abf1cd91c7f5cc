/*
 * Shrinks and grows sizes by the widths of a frame, holding each dimension at 0 or above, and
 * refuses corner radii that are unusable.
 */
#include "veltramond/platform/drawing/thickness.h"

#include "veltramond/base/errors.h"

#include <algorithm>
#include <cmath>

namespace veltramond::platform {

// With left 6 and right 6, an outer width of 10 leaves 0, not -2.
Size Thickness::Inside(Size outer) const {
    return {std::max(0.0, outer.width - Horizontal()), std::max(0.0, outer.height - Vertical())};
}

Size Thickness::Around(Size inner) const {
    return {std::max(0.0, inner.width + Horizontal()), std::max(0.0, inner.height + Vertical())};
}

CornerRadius::CornerRadius(double topLeft, double topRight, double bottomRight, double bottomLeft)
    : topLeft(topLeft), topRight(topRight), bottomRight(bottomRight), bottomLeft(bottomLeft) {
    for (double radius : {topLeft, topRight, bottomRight, bottomLeft}) {
        if (!std::isfinite(radius) || radius < 0) throw base::ArgumentException(u"value");
    }
}

}  // namespace veltramond::platform
