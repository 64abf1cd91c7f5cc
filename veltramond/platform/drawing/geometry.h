#pragma once

#include "veltramond/platform/drawing/canvas_geometry.h"
#include "veltramond/platform/properties/drawn_resource.h"
#include "veltramond/platform/properties/owned_collection.h"

#include <string_view>
#include <variant>
#include <vector>

namespace veltramond::platform {

/// The outline of a shape or a clip. May be changed while it is shown.
class Geometry : public DrawnResource {
    CLASS(Geometry, DrawnResource)
public:
    /// Without the width of any stroke. Rect::Empty when nothing is there.
    virtual Rect Bounds() const;
    /// The form that a drawing session takes; built anew after a change only.
    const CanvasGeometry& Outline() const;

    /// Reads "M 0,0 L 4,4 8,0 Z": move, line, horizontal, vertical, cubic Bezier, arc, close, and F0 or F1 in front for the
    /// fill rule. Small letters count from the current point. Anything else is a FormatException.
    static Ref<Geometry> Parse(std::u16string_view text);

protected:
    virtual CanvasGeometry BuildOutline() const = 0;

private:
    mutable CanvasGeometry outline;
    mutable ChangeNumber outlineChange = static_cast<ChangeNumber>(-1);
};

class RectangleGeometry : public Geometry {
    CLASS(RectangleGeometry, Geometry)
public:
    RectangleGeometry() = default;
    explicit RectangleGeometry(const platform::Rect& rect);

    PROPERTY(platform::Rect, Rect)

protected:
    CanvasGeometry BuildOutline() const override;
};

class EllipseGeometry : public Geometry {
    CLASS(EllipseGeometry, Geometry)
public:
    PROPERTY(Point, Center)
    PROPERTY(double, RadiusX)
    PROPERTY(double, RadiusY)

protected:
    CanvasGeometry BuildOutline() const override;
};

struct LineSegment {
    Point point;
};
struct BezierSegment {
    Point point1;
    Point point2;
    Point point3;
};
struct ArcSegment {
    Point point;
    platform::Size size;
    double rotationAngle = 0;
    bool isLargeArc = false;
    platform::SweepDirection sweepDirection = platform::SweepDirection::Counterclockwise;
};
using PathSegment = std::variant<LineSegment, BezierSegment, ArcSegment>;

class PathGeometry;

/// One run of lines and curves. It tells the geometry that owns it about each change.
class PathFigure : public Object {
    CLASS(PathFigure, Object)
public:
    explicit PathFigure(Point startPoint = {}, bool isClosed = false) : startPoint(startPoint), isClosed(isClosed) {}
    PathFigure(Point startPoint, std::vector<PathSegment> segments, bool isClosed)
        : startPoint(startPoint), isClosed(isClosed), segments(std::move(segments)) {}

    Point StartPoint() const { return startPoint; }
    void SetStartPoint(Point value);
    /// Whether the outline returns to its start. The filled area always does.
    bool IsClosed() const { return isClosed; }
    void SetIsClosed(bool value);

    const std::vector<PathSegment>& Segments() const { return segments; }
    void AddSegment(const PathSegment& segment);
    void ClearSegments();

private:
    friend class PathGeometry;
    void Changed();

    PathGeometry* owner = nullptr;
    Point startPoint;
    bool isClosed;
    std::vector<PathSegment> segments;
};

class PathGeometry : public Geometry {
    CLASS(PathGeometry, Geometry)
public:
    ~PathGeometry() override;

    PROPERTY(platform::FillRule, FillRule)

    const std::vector<Ref<PathFigure>>& Figures() const { return figures; }
    /// A figure has one owner: one that stands in another geometry is an InvalidOperationException.
    void AddFigure(Ref<PathFigure> figure);
    void RemoveFigure(const PathFigure& figure);
    void ClearFigures();

    /// Cheap after each added figure.
    Rect Bounds() const override;

protected:
    CanvasGeometry BuildOutline() const override;

private:
    friend class PathFigure;
    void OnFigureChanged();

    std::vector<Ref<PathFigure>> figures;
    mutable Rect bounds = Rect::Empty;
    mutable size_t figuresInBounds = 0;
};

/// Several outlines filled as one.
class GeometryGroup : public Geometry {
    CLASS(GeometryGroup, Geometry)
public:
    GeometryGroup() : children([this] { Touch(); }) {}

    PROPERTY(platform::FillRule, FillRule)
    OwnedCollection<Geometry>& Children() { return children; }
    ChangeNumber LastChange() const override;

protected:
    CanvasGeometry BuildOutline() const override;

private:
    OwnedCollection<Geometry> children;
};

}  // namespace veltramond::platform

ENUMERATION(veltramond::platform::FillRule, u"FillRule", {u"EvenOdd", 0}, {u"Nonzero", 1})
