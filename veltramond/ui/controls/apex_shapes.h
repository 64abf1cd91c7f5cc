#pragma once

#include "veltramond/platform/elements/shapes.h"
#include "veltramond/ui/controls/sides.h"
#include "veltramond/ui/names.h"

namespace veltramond::platform {
class PathFigure;
}

namespace veltramond::ui {

/// A shape that fills its element and points to one of its sides.
class ApexShape : public platform::Path {
    CLASS(ApexShape, platform::Path)
public:
    PROPERTY(Side, ApexSide)

protected:
    void OnConstructed() override;
    void UpdatePathData();
    virtual Ref<platform::PathFigure> BuildFigure() const = 0;
    /// The point at a part of the way along the base, and at a part of the way from there to the apex.
    Point At(double along, double up) const;
};

/// Half an ellipse.
class SemiEllipse final : public ApexShape {
    CLASS(SemiEllipse, ApexShape)
public:
    /// Whether the stroke also runs along the base.
    PROPERTY(bool, IsClosed)

private:
    Ref<platform::PathFigure> BuildFigure() const override;
};

class Triangle final : public ApexShape {
    CLASS(Triangle, ApexShape)
public:
    /// Whether the stroke also runs along the base.
    PROPERTY(bool, IsClosed)

private:
    Ref<platform::PathFigure> BuildFigure() const override;
};

/// An edge of many equal teeth.
class ToothedEdge : public ApexShape {
    CLASS(ToothedEdge, ApexShape)
public:
    PROPERTY(int, ApexCount)
    /// Fills what the teeth leave free.
    PROPERTY(bool, IsInverted)

protected:
    virtual void AddTooth(platform::PathFigure& figure, double start, double width) const = 0;

private:
    Ref<platform::PathFigure> BuildFigure() const override;
};

/// With round teeth.
class Wave final : public ToothedEdge {
    CLASS(Wave, ToothedEdge)
private:
    void AddTooth(platform::PathFigure& figure, double start, double width) const override;
};

/// With pointed ones.
class ZigZag final : public ToothedEdge {
    CLASS(ZigZag, ToothedEdge)
private:
    void AddTooth(platform::PathFigure& figure, double start, double width) const override;
};

}  // namespace veltramond::ui
