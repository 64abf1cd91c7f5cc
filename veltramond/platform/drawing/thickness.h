#pragma once

#include "veltramond/platform/drawing/rect.h"

namespace veltramond::platform {

/// Widths of the four sides of a margin, a padding or a border. May be negative.
struct Thickness {
    double left = 0;
    double top = 0;
    double right = 0;
    double bottom = 0;

    constexpr Thickness() = default;
    constexpr explicit Thickness(double uniform) : Thickness(uniform, uniform, uniform, uniform) {}
    constexpr Thickness(double left, double top, double right, double bottom)
        : left(left), top(top), right(right), bottom(bottom) {}

    constexpr double Horizontal() const { return left + right; }
    constexpr double Vertical() const { return top + bottom; }
    /// What these widths leave of a size, and what they make of one. Never less than nothing.
    Size Inside(Size outer) const;
    Size Around(Size inner) const;

    friend constexpr Thickness operator+(const Thickness& first, const Thickness& second) {
        return {first.left + second.left, first.top + second.top, first.right + second.right, first.bottom + second.bottom};
    }
    bool operator==(const Thickness&) const = default;
};

/// The radii of four corners. A negative, infinite or missing one is an ArgumentException.
struct CornerRadius {
    double topLeft = 0;
    double topRight = 0;
    double bottomRight = 0;
    double bottomLeft = 0;

    constexpr CornerRadius() = default;
    explicit CornerRadius(double uniform) : CornerRadius(uniform, uniform, uniform, uniform) {}
    CornerRadius(double topLeft, double topRight, double bottomRight, double bottomLeft);

    bool operator==(const CornerRadius&) const = default;
};

}  // namespace veltramond::platform

VALUE_TYPE(veltramond::platform::Thickness, u"Thickness")
VALUE_TYPE(veltramond::platform::CornerRadius, u"CornerRadius")
