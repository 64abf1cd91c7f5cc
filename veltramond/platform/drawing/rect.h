#pragma once

#include "veltramond/base/type.h"

#include <limits>

namespace veltramond::platform {

/// An extent without a limit: as much as the content asks for.
inline constexpr double Infinity = std::numeric_limits<double>::infinity();

/// A place, in device-independent pixels (1/96 inch). NaN and infinity pass through.
struct Point {
    double x = 0;
    double y = 0;

    bool operator==(const Point&) const = default;
    friend constexpr Point operator+(Point left, Point right) { return {left.x + right.x, left.y + right.y}; }
    friend constexpr Point operator-(Point left, Point right) { return {left.x - right.x, left.y - right.y}; }
};

/// An extent. A negative width or height is an ArgumentException.
struct Size {
    double width = 0;
    double height = 0;

    constexpr Size() = default;
    constexpr Size(double width, double height) : width(width), height(height) {
        if (width < 0 || height < 0) ThrowNegative(width < 0);
    }
    bool operator==(const Size&) const = default;

    [[noreturn]] static void ThrowNegative(bool isWidth);
};

/// A rectangle with all four edges inside. `Empty` contains nothing, not even a point: unlike a 0 by 0 one it changes no
/// union, and as a clip it hides everything.
struct Rect {
    double x = 0;
    double y = 0;
    double width = 0;
    double height = 0;

    constexpr Rect() = default;
    constexpr Rect(double x, double y, double width, double height) : x(x), y(y), width(width), height(height) {
        if (width < 0 || height < 0) Size::ThrowNegative(width < 0);
    }
    constexpr Rect(Point position, Size size) : x(position.x), y(position.y), width(size.width), height(size.height) {}
    /// The smallest rectangle with both points on its edges.
    Rect(Point first, Point second);

    static const Rect Empty;
    constexpr bool IsEmpty() const { return width < 0; }

    constexpr double Left() const { return x; }
    constexpr double Top() const { return y; }
    constexpr double Right() const { return IsEmpty() ? -Infinity : x + width; }
    constexpr double Bottom() const { return IsEmpty() ? -Infinity : y + height; }
    constexpr Point Position() const { return {x, y}; }
    constexpr Point Center() const { return {x + width / 2, y + height / 2}; }
    /// Not for Empty, which has none.
    constexpr platform::Size Size() const { return {width, height}; }

    bool Contains(Point point) const;
    bool Contains(const Rect& other) const;
    bool IntersectsWith(const Rect& other) const;
    /// Empty when the two lie apart.
    Rect Intersect(const Rect& other) const;
    Rect Union(const Rect& other) const;
    Rect Offset(Point distance) const;
    /// Moves every edge outward, or inward by a negative amount; Empty when nothing is left.
    Rect Inflate(double horizontal, double vertical) const;

    bool operator==(const Rect&) const = default;

private:
    struct EmptyTag {};
    constexpr explicit Rect(EmptyTag) : x(Infinity), y(Infinity), width(-Infinity), height(-Infinity) {}
};

inline constexpr Rect Rect::Empty{Rect::EmptyTag()};

}  // namespace veltramond::platform

VALUE_TYPE(veltramond::platform::Point, u"Point")
VALUE_TYPE(veltramond::platform::Size, u"Size")
VALUE_TYPE(veltramond::platform::Rect, u"Rect")
