/*
 * Describes how an element's painting is moved, as resources that yield a matrix on request.
 * UIElement applies Matrix before it moves the element to its place in the parent, and LastChange
 * shows whether something drawn earlier is out of date. A group combines both from its children
 * and is a transform itself, so groups can be nested.
 */
#pragma once

#include "veltramond/platform/drawing/matrix.h"
#include "veltramond/platform/properties/drawn_resource.h"
#include "veltramond/platform/properties/owned_collection.h"

namespace veltramond::platform {

/// Turns, scales or moves what an element paints, without layout.
class Transform : public DrawnResource {
    CLASS(Transform, DrawnResource)
public:
    virtual Matrix3x2 Matrix() const = 0;
};

// The centre is given in units, not as a share of the size, and counts from the element's
// RenderTransformOrigin.
class RotateTransform : public Transform {
    CLASS(RotateTransform, Transform)
public:
    /// In degrees, clockwise.
    PROPERTY(double, Angle)
    PROPERTY(double, CenterX)
    PROPERTY(double, CenterY)

    Matrix3x2 Matrix() const override;
};

class ScaleTransform : public Transform {
    CLASS(ScaleTransform, Transform)
public:
    // The centre stays where it is: a ScaleX of 2 about a CenterX of 10 takes 15 to 20.
    PROPERTY(double, ScaleX)
    PROPERTY(double, ScaleY)
    PROPERTY(double, CenterX)
    PROPERTY(double, CenterY)

    Matrix3x2 Matrix() const override;
};

class TranslateTransform : public Transform {
    CLASS(TranslateTransform, Transform)
public:
    PROPERTY(double, X)
    PROPERTY(double, Y)

    Matrix3x2 Matrix() const override;
};

/// Several transforms, the first one applied first. Without any it changes nothing.
class TransformGroup : public Transform {
    CLASS(TransformGroup, Transform)
public:
    OwnedCollection<Transform>& Children() { return children; }
    const OwnedCollection<Transform>& Children() const { return children; }

    Matrix3x2 Matrix() const override;
    ChangeNumber LastChange() const override;

private:
    // Adding or removing a child changes the group's matrix although no child has changed, so the
    // group has to count it as a change of its own.
    OwnedCollection<Transform> children{[this] { Touch(); }};
};

}  // namespace veltramond::platform
