/*
 * Geometry of rectangles whose edges belong to them. Empty is marked by a negative infinite width,
 * which the public constructors refuse, so the methods that compute a new rectangle deal with
 * Empty before they build one.
 */
#include "veltramond/platform/drawing/rect.h"

#include "veltramond/base/errors.h"

#include <algorithm>
#include <cmath>

namespace veltramond::platform {

void Size::ThrowNegative(bool isWidth) {
    throw base::ArgumentException(isWidth ? u"width" : u"height", u"The value may not be negative.");
}

// The points may come in either order; the absolute differences keep the size from being negative.
Rect::Rect(Point first, Point second)
    : Rect(std::min(first.x, second.x), std::min(first.y, second.y), std::abs(first.x - second.x),
           std::abs(first.y - second.y)) {}

bool Rect::Contains(Point point) const {
    return point.x >= x && point.x <= Right() && point.y >= y && point.y <= Bottom();
}

bool Rect::Contains(const Rect& other) const {
    return !other.IsEmpty() && other.x >= x && other.Right() <= Right() && other.y >= y && other.Bottom() <= Bottom();
}

bool Rect::IntersectsWith(const Rect& other) const {
    // Touching is enough: {0, 0, 10, 10} and {10, 0, 5, 10} intersect in {10, 0, 0, 10}, which has
    // no width but isn't Empty.
    return !IsEmpty() && !other.IsEmpty() && other.x <= Right() && other.Right() >= x && other.y <= Bottom() &&
           other.Bottom() >= y;
}

Rect Rect::Intersect(const Rect& other) const {
    if (!IntersectsWith(other)) return Empty;
    double left = std::max(x, other.x);
    double top = std::max(y, other.y);
    return {left, top, std::max(0.0, std::min(Right(), other.Right()) - left),
            std::max(0.0, std::min(Bottom(), other.Bottom()) - top)};
}

Rect Rect::Union(const Rect& other) const {
    // With two Empty ones the other comes back, before infinities are subtracted.
    if (IsEmpty()) return other;
    if (other.IsEmpty()) return *this;
    double left = std::min(x, other.x);
    double top = std::min(y, other.y);
    return {left, top, std::max(Right(), other.Right()) - left, std::max(Bottom(), other.Bottom()) - top};
}

Rect Rect::Offset(Point distance) const {
    if (IsEmpty()) return *this;
    return {x + distance.x, y + distance.y, width, height};
}

Rect Rect::Inflate(double horizontal, double vertical) const {
    // Tested before building, since the constructor would throw: a width of 10 inflated by -5
    // keeps 0, by -6 gives Empty.
    if (IsEmpty() || width + 2 * horizontal < 0 || height + 2 * vertical < 0) return Empty;
    return {x - horizontal, y - vertical, width + 2 * horizontal, height + 2 * vertical};
}

}  // namespace veltramond::platform
