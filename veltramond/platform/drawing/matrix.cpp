/*
 * Does the arithmetic of affine transforms: turning, chaining, inverting, and applying them to
 * points and rectangles. Points are row vectors, so in a product the left transform acts first.
 */
#include "veltramond/platform/drawing/matrix.h"

#include "veltramond/base/errors.h"

#include <cmath>
#include <numbers>

namespace veltramond::platform {

Matrix3x2 Matrix3x2::Rotation(double degrees, Point center) {
    double radians = degrees * std::numbers::pi / 180;
    // Right angles stay exact: what is turned by one keeps its sharp edges.
    bool isRightAngle = std::fmod(degrees, 90) == 0;
    // At 180 degrees std::sin gives about 1.2e-16 rather than 0; rounding removes the rest.
    double sine = isRightAngle ? std::round(std::sin(radians)) : std::sin(radians);
    double cosine = isRightAngle ? std::round(std::cos(radians)) : std::cos(radians);
    // The last two values keep the center in place. For 90 degrees around (10, 0) they are 10 and
    // -10, and (10, 0) maps to itself.
    return {cosine,
            sine,
            -sine,
            cosine,
            center.x - cosine * center.x + sine * center.y,
            center.y - sine * center.x - cosine * center.y};
}

Matrix3x2 Matrix3x2::operator*(const Matrix3x2& next) const {
    // The first shift passes through the second transform: Translation(5, 0) * Scale(2, 2) shifts
    // by 10, the reverse order by 5.
    return {m11 * next.m11 + m12 * next.m21,
            m11 * next.m12 + m12 * next.m22,
            m21 * next.m11 + m22 * next.m21,
            m21 * next.m12 + m22 * next.m22,
            m31 * next.m11 + m32 * next.m21 + next.m31,
            m31 * next.m12 + m32 * next.m22 + next.m32};
}

Matrix3x2 Matrix3x2::Inverse() const {
    if (!HasInverse()) throw base::InvalidOperationException(u"The transform has no inverse.");
    double determinant = m11 * m22 - m12 * m21;
    return {m22 / determinant,
            -m12 / determinant,
            -m21 / determinant,
            m11 / determinant,
            (m21 * m32 - m22 * m31) / determinant,
            (m12 * m31 - m11 * m32) / determinant};
}

Point Matrix3x2::Transform(Point point) const {
    return {point.x * m11 + point.y * m21 + m31, point.x * m12 + point.y * m22 + m32};
}

Rect Matrix3x2::TransformBounds(const Rect& rect) const {
    if (rect.IsEmpty()) return rect;
    // Without turning or mirroring, the corners keep their order and the size can be scaled
    // directly.
    if (m12 == 0 && m21 == 0 && m11 >= 0 && m22 >= 0) {
        return {rect.x * m11 + m31, rect.y * m22 + m32, rect.width * m11, rect.height * m22};
    }
    // One diagonal is not enough: a square turned by 45 degrees has one that is level and one that
    // is upright.
    Rect first(Transform({rect.x, rect.y}), Transform({rect.Right(), rect.Bottom()}));
    Rect second(Transform({rect.Right(), rect.y}), Transform({rect.x, rect.Bottom()}));
    return first.Union(second);
}

}  // namespace veltramond::platform
