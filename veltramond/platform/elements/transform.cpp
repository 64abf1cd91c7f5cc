/*
 * Computes matrices from the properties at each call and keeps none. A group multiplies those of
 * its children, and reports the latest change among itself and them.
 */
#include "veltramond/platform/elements/transform.h"

#include <algorithm>

namespace veltramond::platform {

DEFINE_PROPERTY(RotateTransform, Angle, 0.0)
DEFINE_PROPERTY(RotateTransform, CenterX, 0.0)
DEFINE_PROPERTY(RotateTransform, CenterY, 0.0)

DEFINE_PROPERTY(ScaleTransform, ScaleX, 1.0)
DEFINE_PROPERTY(ScaleTransform, ScaleY, 1.0)
DEFINE_PROPERTY(ScaleTransform, CenterX, 0.0)
DEFINE_PROPERTY(ScaleTransform, CenterY, 0.0)

DEFINE_PROPERTY(TranslateTransform, X, 0.0)
DEFINE_PROPERTY(TranslateTransform, Y, 0.0)

Matrix3x2 RotateTransform::Matrix() const {
    return Matrix3x2::Rotation(Angle(), {CenterX(), CenterY()});
}

Matrix3x2 ScaleTransform::Matrix() const {
    return Matrix3x2::Scale(ScaleX(), ScaleY(), {CenterX(), CenterY()});
}

Matrix3x2 TranslateTransform::Matrix() const {
    return Matrix3x2::Translation(X(), Y());
}

Matrix3x2 TransformGroup::Matrix() const {
    Matrix3x2 matrix;
    // The factors apply from left to right. Scaling by 2 and then moving by 10 takes 3 to 16,
    // while the other order takes it to 26.
    for (const auto& child : children) matrix = matrix * child->Matrix();
    return matrix;
}

DrawnResource::ChangeNumber TransformGroup::LastChange() const {
    // The group's own number covers children that come and go. A property changed on a child is
    // only seen by asking that child, and a nested group asks its own in turn.
    ChangeNumber last = Transform::LastChange();
    for (const auto& child : children) last = std::max(last, child->LastChange());
    return last;
}

}  // namespace veltramond::platform
