#pragma once

#include "veltramond/platform/drawing/rect.h"

namespace veltramond::platform {

/// An affine transform: x' = x * m11 + y * m21 + m31, y' = x * m12 + y * m22 + m32.
struct Matrix3x2 {
    double m11 = 1;
    double m12 = 0;
    double m21 = 0;
    double m22 = 1;
    double m31 = 0;
    double m32 = 0;

    static constexpr Matrix3x2 Translation(double x, double y) { return {1, 0, 0, 1, x, y}; }
    static constexpr Matrix3x2 Scale(double x, double y, Point center = {}) {
        return {x, 0, 0, y, center.x - x * center.x, center.y - y * center.y};
    }
    /// Clockwise on the screen.
    static Matrix3x2 Rotation(double degrees, Point center = {});

    /// First this one, then the other.
    Matrix3x2 operator*(const Matrix3x2& next) const;
    /// Nothing has an inverse that flattens the plane.
    bool HasInverse() const { return m11 * m22 != m12 * m21; }
    Matrix3x2 Inverse() const;

    Point Transform(Point point) const;
    /// The smallest upright rectangle around the transformed one.
    Rect TransformBounds(const Rect& rect) const;

    bool IsIdentity() const { return *this == Matrix3x2(); }
    bool operator==(const Matrix3x2&) const = default;
};

}  // namespace veltramond::platform

VALUE_TYPE(veltramond::platform::Matrix3x2, u"Matrix3x2")
