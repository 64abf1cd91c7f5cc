#pragma once

#include "veltramond/platform/drawing/matrix.h"

#include <memory>
#include <optional>
#include <span>

class QPainterPath;

namespace veltramond::platform {

/// Which points lie inside where outlines cross: those with an odd number of crossings, or all that are wound around.
enum class FillRule { EvenOdd = 0, Nonzero = 1 };
enum class SweepDirection { Counterclockwise = 0, Clockwise = 1 };

/// An outline ready to be drawn. Never changes; a copy costs nothing.
class CanvasGeometry {
public:
    CanvasGeometry();
    explicit CanvasGeometry(QPainterPath path);
    static CanvasGeometry Rectangle(const Rect& rect);
    static CanvasGeometry RoundedRectangle(const Rect& rect, double radiusX, double radiusY);
    static CanvasGeometry Ellipse(Point center, double radiusX, double radiusY);
    static CanvasGeometry Group(std::span<const CanvasGeometry> parts, FillRule fillRule = FillRule::EvenOdd);

    CanvasGeometry Transform(const Matrix3x2& matrix) const;
    /// Without the width of any stroke. Rect::Empty when nothing is there.
    Rect Bounds() const;
    /// The rectangle, if that is all there is.
    std::optional<Rect> AsRectangle() const;
    bool FillContains(Point point) const;
    bool StrokeContains(Point point, double thickness) const;

    const QPainterPath& Path() const { return *path; }

private:
    std::shared_ptr<const QPainterPath> path;
};

/// Collects figures: begin one, add to it, end it.
class CanvasPathBuilder {
public:
    CanvasPathBuilder();
    ~CanvasPathBuilder();

    void SetFillRule(FillRule fillRule);
    void BeginFigure(Point startPoint);
    void AddLine(Point endPoint);
    void AddCubicBezier(Point controlPoint1, Point controlPoint2, Point endPoint);
    /// Part of an ellipse, from the current point to the end point. Radii that cannot reach it grow until they do.
    void AddArc(Point endPoint, double radiusX, double radiusY, double rotationAngle, SweepDirection sweepDirection,
                bool isLargeArc = false);
    void EndFigure(bool isClosed);
    /// Between figures.
    void AddGeometry(const CanvasGeometry& geometry);

    CanvasGeometry Build() const;

private:
    std::unique_ptr<QPainterPath> path;
};

}  // namespace veltramond::platform
