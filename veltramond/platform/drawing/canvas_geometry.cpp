/*
 * Wraps Qt painter paths as outlines that are shared and not altered, and builds them from
 * figures. Each factory fills a path of its own and moves it into a new geometry.
 * CanvasPathBuilder keeps a path that can still change, and Build copies it, so adding more later
 * leaves earlier geometries as they were. Lines, curves and arcs go on from the current point, so
 * BeginFigure comes before them.
 */
#include "veltramond/platform/drawing/canvas_geometry.h"

#include "veltramond/platform/drawing/qt_values.h"

#include <QPainterPath>
#include <QPainterPathStroker>
#include <algorithm>
#include <cmath>
#include <numbers>

namespace veltramond::platform {

CanvasGeometry::CanvasGeometry() : CanvasGeometry(QPainterPath()) {}

CanvasGeometry::CanvasGeometry(QPainterPath path) : path(std::make_shared<const QPainterPath>(std::move(path))) {}

CanvasGeometry CanvasGeometry::Rectangle(const Rect& rect) {
    QPainterPath path;
    if (!rect.IsEmpty()) path.addRect(ToQt(rect));
    return CanvasGeometry(std::move(path));
}

CanvasGeometry CanvasGeometry::RoundedRectangle(const Rect& rect, double radiusX, double radiusY) {
    QPainterPath path;
    if (!rect.IsEmpty()) path.addRoundedRect(ToQt(rect), radiusX, radiusY);
    return CanvasGeometry(std::move(path));
}

CanvasGeometry CanvasGeometry::Ellipse(Point center, double radiusX, double radiusY) {
    QPainterPath path;
    path.addEllipse(ToQt(center), std::abs(radiusX), std::abs(radiusY));
    return CanvasGeometry(std::move(path));
}

static Qt::FillRule ToQt(FillRule fillRule) {
    return fillRule == FillRule::EvenOdd ? Qt::OddEvenFill : Qt::WindingFill;
}

// The group's own fill rule counts; addPath takes over the parts' elements, not their rules.
CanvasGeometry CanvasGeometry::Group(std::span<const CanvasGeometry> parts, FillRule fillRule) {
    QPainterPath path;
    path.setFillRule(platform::ToQt(fillRule));
    for (const auto& part : parts) path.addPath(part.Path());
    return CanvasGeometry(std::move(path));
}

CanvasGeometry CanvasGeometry::Transform(const Matrix3x2& matrix) const {
    return CanvasGeometry(ToQt(matrix).map(*path));
}

Rect CanvasGeometry::Bounds() const {
    return path->isEmpty() ? Rect::Empty : FromQt(path->boundingRect());
}

std::optional<Rect> CanvasGeometry::AsRectangle() const {
    // addRect writes one move and four lines. A rectangle whose first side runs down fails at i =
    // 1 and is treated like any other outline.
    if (path->elementCount() != 5) return std::nullopt;
    for (int i = 1; i < 5; ++i) {
        auto from = path->elementAt(i - 1);
        auto to = path->elementAt(i);
        // Sides take turns: across, then down, and back.
        bool isAcross = i % 2 == 1;
        if (!to.isLineTo() || (isAcross ? from.y != to.y : from.x != to.x)) return std::nullopt;
    }
    return Bounds();
}

bool CanvasGeometry::FillContains(Point point) const {
    return path->contains(ToQt(point));
}

bool CanvasGeometry::StrokeContains(Point point, double thickness) const {
    if (thickness <= 0) return false;
    // The stroke lies half on either side: with a thickness of 4, points up to 2 from the outline
    // are hit.
    QPainterPathStroker stroker;
    stroker.setWidth(thickness);
    return stroker.createStroke(*path).contains(ToQt(point));
}

CanvasPathBuilder::CanvasPathBuilder() : path(std::make_unique<QPainterPath>()) {}
CanvasPathBuilder::~CanvasPathBuilder() = default;

void CanvasPathBuilder::SetFillRule(FillRule fillRule) {
    path->setFillRule(platform::ToQt(fillRule));
}

void CanvasPathBuilder::BeginFigure(Point startPoint) {
    path->moveTo(ToQt(startPoint));
}

void CanvasPathBuilder::AddLine(Point endPoint) {
    path->lineTo(ToQt(endPoint));
}

void CanvasPathBuilder::AddCubicBezier(Point controlPoint1, Point controlPoint2, Point endPoint) {
    path->cubicTo(ToQt(controlPoint1), ToQt(controlPoint2), ToQt(endPoint));
}

void CanvasPathBuilder::AddArc(Point endPoint, double radiusX, double radiusY, double rotationAngle,
                               SweepDirection sweepDirection, bool isLargeArc) {
    Point start = FromQt(path->currentPosition());
    radiusX = std::abs(radiusX);
    radiusY = std::abs(radiusY);
    // Equal ends would make halfLength 0, which is divided by below.
    if (start == endPoint) return;
    if (radiusX == 0 || radiusY == 0) return AddLine(endPoint);

    // In the ellipse's own axes and units the arc lies on a unit circle.
    Matrix3x2 toCircle = Matrix3x2::Rotation(-rotationAngle) * Matrix3x2::Scale(1 / radiusX, 1 / radiusY);
    Point from = toCircle.Transform(start);
    Point to = toCircle.Transform(endPoint);
    Point half = {(to.x - from.x) / 2, (to.y - from.y) / 2};
    double halfLength = std::hypot(half.x, half.y);
    // Radii that are too short grow here: with radii of 2 and ends 10 apart, halfLength is 2.5, so
    // both act as 5.
    double radius = std::max(1.0, halfLength);
    double toCenter = std::sqrt(std::max(0.0, radius * radius - halfLength * halfLength)) / halfLength;
    // Two circles pass through both points; the sign chooses the one that gives the wanted size in
    // the wanted direction.
    if (isLargeArc == (sweepDirection == SweepDirection::Clockwise)) toCenter = -toCenter;
    Point center = {from.x + half.x - half.y * toCenter, from.y + half.y + half.x * toCenter};

    double startAngle = std::atan2(from.y - center.y, from.x - center.x);
    double sweep = std::atan2(to.y - center.y, to.x - center.x) - startAngle;
    if (sweepDirection == SweepDirection::Clockwise && sweep < 0) sweep += 2 * std::numbers::pi;
    if (sweepDirection == SweepDirection::Counterclockwise && sweep > 0) sweep -= 2 * std::numbers::pi;

    // Up to a quarter of a circle, one cubic curve is exact enough for any screen.
    int pieces = std::max(1, static_cast<int>(std::ceil(std::abs(sweep) / (std::numbers::pi / 2) - 1e-9)));
    // A half circle takes two pieces; the 1e-9 above keeps a rounding error from making it three.
    double step = sweep / pieces;
    // The length of the control arms, about 0.55 for a quarter of the unit circle. It has the sign
    // of the sweep, so the same formulas serve both directions.
    double handle = 4.0 / 3.0 * std::tan(step / 4) * radius;
    Matrix3x2 fromCircle = toCircle.Inverse();
    for (int piece = 0; piece < pieces; ++piece) {
        double angle = startAngle + step * piece;
        double next = angle + step;
        Point first = {center.x + radius * std::cos(angle), center.y + radius * std::sin(angle)};
        Point last = {center.x + radius * std::cos(next), center.y + radius * std::sin(next)};
        Point control1 = {first.x - handle * std::sin(angle), first.y + handle * std::cos(angle)};
        Point control2 = {last.x + handle * std::sin(next), last.y - handle * std::cos(next)};
        // The last piece ends on endPoint itself, so the next segment starts without a rounding
        // error.
        AddCubicBezier(fromCircle.Transform(control1), fromCircle.Transform(control2),
                       piece == pieces - 1 ? endPoint : fromCircle.Transform(last));
    }
}

void CanvasPathBuilder::EndFigure(bool isClosed) {
    if (isClosed) path->closeSubpath();
}

void CanvasPathBuilder::AddGeometry(const CanvasGeometry& geometry) {
    path->addPath(geometry.Path());
}

CanvasGeometry CanvasPathBuilder::Build() const {
    return CanvasGeometry(*path);
}

}  // namespace veltramond::platform
