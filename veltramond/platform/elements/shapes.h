#pragma once

#include "veltramond/platform/drawing/stroke_style.h"
#include "veltramond/platform/elements/framework_element.h"

namespace veltramond::platform {

class Brush;
class CanvasGeometry;

enum class Stretch { None = 0, Fill = 1, Uniform = 2, UniformToFill = 3 };

/// An outline as an element. It is drawn from the element's origin at its own coordinates, and not cut to the element's box.
/// Without fill and stroke there is nothing to see or to hit.
class Shape : public FrameworkElement {
    CLASS(Shape, FrameworkElement)
public:
    PROPERTY(Ref<Brush>, Fill)
    PROPERTY(Ref<Brush>, Stroke)
    PROPERTY(double, StrokeThickness)
    PROPERTY(PenLineCap, StrokeLineCap)
    PROPERTY(PenLineJoin, StrokeLineJoin)
    PROPERTY(double, StrokeMiterLimit)
    PROPERTY(platform::DashStyle, StrokeDashStyle)
    PROPERTY(platform::Stretch, Stretch)

protected:
    /// The outline for an element of this size.
    virtual CanvasGeometry Outline(Size size) const = 0;

    Size MeasureOverride(Size available) override;
    void OnRender(DrawingSession& session) override;
    bool HitsOwnContent(Point point) const override;
    Rect RenderBounds() const override;

    /// The thickness as far as it is drawn.
    double VisibleThickness() const;

private:
    CanvasGeometry StretchedOutline(Size size) const;
};

class Line : public Shape {
    CLASS(Line, Shape)
public:
    PROPERTY(double, X1)
    PROPERTY(double, Y1)
    PROPERTY(double, X2)
    PROPERTY(double, Y2)

protected:
    CanvasGeometry Outline(Size size) const override;
};

using PointCollection = std::vector<Point>;

class Polyline : public Shape {
    CLASS(Polyline, Shape)
public:
    PROPERTY(PointCollection, Points)

protected:
    CanvasGeometry Outline(Size size) const override;
};

class Polygon : public Shape {
    CLASS(Polygon, Shape)
public:
    PROPERTY(PointCollection, Points)

protected:
    CanvasGeometry Outline(Size size) const override;
};

/// Fills its element, with the stroke inside.
class Rectangle : public Shape {
    CLASS(Rectangle, Shape)
public:
    PROPERTY(double, RadiusX)
    PROPERTY(double, RadiusY)

protected:
    CanvasGeometry Outline(Size size) const override;
    void OnRender(DrawingSession& session) override;
};

/// Fills its element, with the stroke inside.
class Ellipse : public Shape {
    CLASS(Ellipse, Shape)
protected:
    CanvasGeometry Outline(Size size) const override;
};

class Geometry;

/// Any outline.
class Path : public Shape {
    CLASS(Path, Shape)
public:
    PROPERTY(Ref<Geometry>, Data)

protected:
    CanvasGeometry Outline(Size size) const override;
};

}  // namespace veltramond::platform

VALUE_TYPE(veltramond::platform::PointCollection, u"PointCollection")
ENUMERATION(veltramond::platform::Stretch, u"Stretch", {u"None", 0}, {u"Fill", 1}, {u"Uniform", 2}, {u"UniformToFill", 3})
