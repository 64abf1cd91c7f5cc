/*
 * Stateless helpers for points, rectangles, sizes and corner radii. They assume that y grows
 * downwards, which is why sines, cosines and differences carry signs that a textbook would not
 * have.
 */
#include "veltramond/ui/drawing/geometry_extensions.h"

#include "veltramond/base/rounding.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace veltramond::ui {
namespace {

constexpr double RadiansPerDegree = std::numbers::pi / 180;

}  // namespace

Point PointExtensions::GetRadiusPointAtRotation(Point center, double angle, double radius) {
    double radians = angle * RadiansPerDegree;
    // An angle of 90 and a radius of 10 around (0, 0) give (10, 0), and an angle of 0 gives (0,
    // -10).
    return {center.x + std::sin(radians) * radius, center.y - std::cos(radians) * radius};
}

double PointExtensions::GetDegreeAngle(Point origin, Point point) {
    // The sideways distance comes first, so that the angle is counted from the upward axis: a
    // point straight to the right answers 90.
    return std::atan2(point.x - origin.x, origin.y - point.y) / RadiansPerDegree;
}

Point PointExtensions::Rotate(Point point, double angle) {
    // The angle is negated because the usual formula turns clockwise where y grows downwards.
    // Turning (1, 0) by 90 gives (0, -1).
    double sine = std::sin(-angle * RadiansPerDegree);
    double cosine = std::cos(-angle * RadiansPerDegree);
    return {point.x * cosine - point.y * sine, point.x * sine + point.y * cosine};
}

Point PointExtensions::AtMidPixelPosition(Point point) {
    // Halves go to the even neighbour: 2.5 becomes 2.5, but 3.5 becomes 4.5.
    return {base::RoundHalfToEven(point.x) + 0.5, base::RoundHalfToEven(point.y) + 0.5};
}

bool PointExtensions::IsWithinRadius(Point point, Point other, double radius) {
    return radius >= std::hypot(point.x - other.x, point.y - other.y);
}

bool PointExtensions::IsInsidePolygon(Point point, std::span<const Point> corners) {
    // Fewer corners enclose nothing, and an empty span has no last corner to start from.
    if (corners.size() < 3) return false;
    auto whole = [](double value) { return std::trunc(value); };
    bool isInside = false;
    Point previous = corners.back();
    for (Point current : corners) {
        // Each edge that the point lies below changes sides.
        auto [left, right] = previous.x < current.x ? std::pair(previous, current) : std::pair(current, previous);
        // An edge counts its right end but not its left, so a corner shared by two edges that run
        // on in the same direction is counted once. Upright edges never count.
        bool spansPoint = (current.x < point.x) == (point.x <= previous.x);
        // Compares heights at the point's x, multiplied by the edge's width to avoid a division.
        // For the edge from (0, 0) to (10, 10) and the point (5, 3), 30 < 50 changes the side.
        if (spansPoint && (whole(point.y) - whole(left.y)) * whole(right.x - left.x) <
                              (whole(right.y) - whole(left.y)) * whole(point.x - left.x)) {
            isInside = !isInside;
        }
        previous = current;
    }
    return isInside;
}

bool RectExtensions::IsCollidingWith(const Rect& rectangle, const Rect& other) {
    Point corners[] = {
        rectangle.Position(), {rectangle.Right(), rectangle.y}, {rectangle.x, rectangle.Bottom()}, BottomRight(rectangle)};
    return std::ranges::any_of(corners, [&](Point corner) { return other.Contains(corner); });
}

Rect RectExtensions::RoundToPixels(const Rect& rectangle) {
    auto round = base::RoundHalfAwayFromZero;
    auto roundLength = [&](double start, double length) {
        // Adds up what rounding took from start and length. A start of 0.4 and a length of 10.4
        // lose 0.8, which rounds to 1, so the length becomes 11. A surplus is not taken back.
        double loss = (start - round(start)) + (length - round(length));
        return round(length) + (round(loss) == 1 ? 1 : 0);
    };
    return {round(rectangle.x), round(rectangle.y), roundLength(rectangle.x, rectangle.width),
            roundLength(rectangle.y, rectangle.height)};
}

Size SizeExtensions::GetNonInfiniteSize(Size size, Size instead) {
    return {std::isfinite(size.width) ? size.width : instead.width,
            std::isfinite(size.height) ? size.height : instead.height};
}

platform::CornerRadius CornerRadiusExtensions::SetCorners(platform::CornerRadius radius, Corners corners,
                                                          const platform::CornerRadius& other) {
    if (Has(corners, Corners::TopLeft)) radius.topLeft = other.topLeft;
    if (Has(corners, Corners::TopRight)) radius.topRight = other.topRight;
    if (Has(corners, Corners::BottomRight)) radius.bottomRight = other.bottomRight;
    if (Has(corners, Corners::BottomLeft)) radius.bottomLeft = other.bottomLeft;
    return radius;
}

}  // namespace veltramond::ui
