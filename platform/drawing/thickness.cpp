/*
 * Builds corner radii and refuses bad ones on construction, while zero is accepted.
 */
#include "platform/drawing/thickness.h"

#include "base/errors.h"

#include <cmath>

namespace veltramond::platform {

CornerRadius::CornerRadius(double topLeft, double topRight, double bottomRight, double bottomLeft)
    : topLeft(topLeft), topRight(topRight), bottomRight(bottomRight), bottomLeft(bottomLeft) {
    for (double radius : {topLeft, topRight, bottomRight, bottomLeft}) {
        // The test for finite values also catches NaN, which is not less than zero.
        if (!std::isfinite(radius) || radius < 0) throw base::ArgumentException(u"value");
    }
}

}  // namespace veltramond::platform
