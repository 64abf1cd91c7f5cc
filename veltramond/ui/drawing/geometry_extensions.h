#pragma once

#include "veltramond/platform/drawing/thickness.h"
#include "veltramond/ui/controls/sides.h"
#include "veltramond/ui/names.h"

#include <span>

namespace veltramond::ui {

/// Angles are degrees: 0 points up, and they grow clockwise.
class PointExtensions {
public:
    static Point GetRadiusPointAtRotation(Point center, double angle, double radius);
    /// From -180 to 180.
    static double GetDegreeAngle(Point origin, Point point);
    /// About the point (0, 0), against the clock.
    static Point Rotate(Point point, double angle);
    /// The middle of the pixel that begins at the nearest whole place: thin lines are sharp there.
    static Point AtMidPixelPosition(Point point);
    static bool IsWithinRadius(Point point, Point other, double radius);
    static bool IsColliding(Point point, const Rect& rectangle) { return rectangle.Contains(point); }
    /// Compares whole units only.
    static bool IsInsidePolygon(Point point, std::span<const Point> corners);
};

class RectExtensions {
public:
    /// Whether a corner of the first lies in the other, edges included. A rectangle around the other does not count.
    static bool IsCollidingWith(const Rect& rectangle, const Rect& other);
    static Point BottomRight(const Rect& rectangle) { return {rectangle.Right(), rectangle.Bottom()}; }
    static bool HasSize(const Rect& rectangle) { return rectangle.width > 0 || rectangle.height > 0; }
    /// The nearest rectangle of whole pixels that loses none of them at its right and bottom.
    static Rect RoundToPixels(const Rect& rectangle);
};

class SizeExtensions {
public:
    /// The other's extent stands in for one that is infinite or no number.
    static Size GetNonInfiniteSize(Size size, Size instead = {});
};

class CornerRadiusExtensions {
public:
    /// The radius with some corners taken from the other.
    static platform::CornerRadius SetCorners(platform::CornerRadius radius, Corners corners,
                                             const platform::CornerRadius& other);
    static platform::CornerRadius SetCorners(const platform::CornerRadius& radius, Corners corners, double value) {
        return SetCorners(radius, corners, platform::CornerRadius(value));
    }
};

}  // namespace veltramond::ui
