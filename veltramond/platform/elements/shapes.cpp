/*
 * Turns each kind of shape into a geometry and measures, paints and hit-tests it through that. A
 * derived class supplies its outline, and StretchedOutline fits it to a size. Painting, hit
 * testing and the render bounds all ask for that fitted outline at the current RenderSize, so they
 * agree on where the shape lies. The outline is not kept but built anew from the properties at
 * each call. Rectangle goes round the geometry when it paints a solid border with one radius.
 */
#include "veltramond/platform/elements/shapes.h"

#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/drawing/geometry.h"

#include <algorithm>
#include <cmath>

namespace veltramond::platform {

DEFINE_PROPERTY(Shape, Fill, nullptr, Affects::Render)
DEFINE_PROPERTY(Shape, Stroke, nullptr, Affects::Render)
DEFINE_PROPERTY(Shape, StrokeThickness, 1.0, Affects::Measure | Affects::Render)
DEFINE_PROPERTY(Shape, StrokeLineCap, PenLineCap::Flat, Affects::Render)
DEFINE_PROPERTY(Shape, StrokeLineJoin, PenLineJoin::Miter, Affects::Render)
DEFINE_PROPERTY(Shape, StrokeMiterLimit, 10.0, Affects::Render)
DEFINE_PROPERTY(Shape, StrokeDashStyle, DashStyle::Solid, Affects::Render)
DEFINE_PROPERTY(Shape, Stretch, Stretch::None, Affects::Measure | Affects::Render)
DEFINE_PROPERTY(Line, X1, 0.0, Affects::Measure | Affects::Render)
DEFINE_PROPERTY(Line, Y1, 0.0, Affects::Measure | Affects::Render)
DEFINE_PROPERTY(Line, X2, 0.0, Affects::Measure | Affects::Render)
DEFINE_PROPERTY(Line, Y2, 0.0, Affects::Measure | Affects::Render)
DEFINE_PROPERTY(Polyline, Points, {}, Affects::Measure | Affects::Render)
DEFINE_PROPERTY(Polygon, Points, {}, Affects::Measure | Affects::Render)
DEFINE_PROPERTY(Rectangle, RadiusX, 0.0, Affects::Render)
DEFINE_PROPERTY(Rectangle, RadiusY, 0.0, Affects::Render)
DEFINE_PROPERTY(Path, Data, nullptr, Affects::Measure | Affects::Render)

double Shape::VisibleThickness() const {
    // A thickness without a Stroke brush takes no room, and a negative one counts as 0.
    return Stroke() ? std::max(0.0, StrokeThickness()) : 0;
}

Size Shape::MeasureOverride(Size available) {
    // No size is known yet, so the outline is asked for at size zero. Lines, polygons and paths
    // have coordinates of their own and ignore it.
    Rect bounds = Outline({}).Bounds();
    if (bounds.IsEmpty()) return {};
    double thickness = VisibleThickness();
    if (Stretch() == Stretch::None) {
        // The size counts from the element's origin, not from the outline's left edge, because the
        // outline is drawn at its own coordinates. A line from (10, 10) to (50, 30) with a stroke
        // of 2 wants 51 by 31.
        return {std::max(0.0, bounds.Right() + thickness / 2), std::max(0.0, bounds.Bottom() + thickness / 2)};
    }
    // A stretched shape takes all of a finite offer. Only an endless one falls back to the
    // outline's own extent and its stroke.
    return {std::isfinite(available.width) ? available.width : bounds.width + thickness,
            std::isfinite(available.height) ? available.height : bounds.height + thickness};
}

CanvasGeometry Shape::StretchedOutline(Size size) const {
    CanvasGeometry outline = Outline(size);
    Rect bounds = outline.Bounds();
    if (Stretch() == Stretch::None || bounds.IsEmpty()) return outline;

    double thickness = VisibleThickness();
    Size room(std::max(0.0, size.width - thickness), std::max(0.0, size.height - thickness));
    // A level or upright line has no extent in one direction, and the scale of 1 avoids a division
    // by zero there.
    double scaleX = bounds.width > 0 ? room.width / bounds.width : 1;
    double scaleY = bounds.height > 0 ? room.height / bounds.height : 1;
    // An outline of 20 by 10 in a size of 104 by 44 with a stroke of 4 has room for 100 by 40, so
    // the scales are 5 and 4. Fill keeps both, Uniform takes 4 and UniformToFill takes 5.
    if (Stretch() == Stretch::Uniform) scaleX = scaleY = std::min(scaleX, scaleY);
    if (Stretch() == Stretch::UniformToFill) scaleX = scaleY = std::max(scaleX, scaleY);
    // The factors apply from left to right. The outline must lie at zero before it is scaled, or
    // the scaling would move it too, and the last step leaves room for the outer half of the
    // stroke.
    return outline.Transform(Matrix3x2::Translation(-bounds.x, -bounds.y) * Matrix3x2::Scale(scaleX, scaleY) *
                             Matrix3x2::Translation(thickness / 2, thickness / 2));
}

void Shape::OnRender(DrawingSession& session) {
    auto fill = Fill();
    double thickness = VisibleThickness();
    if (!fill && thickness == 0) return;
    CanvasGeometry outline = StretchedOutline(RenderSize());
    // The fill goes first, so that the inner half of the stroke lies over it.
    if (fill) session.FillGeometry(outline, {}, fill);
    if (thickness > 0) {
        session.DrawGeometry(outline, {}, Stroke(), thickness,
                             {StrokeDashStyle(), StrokeLineCap(), StrokeLineJoin(), StrokeMiterLimit()});
    }
}

bool Shape::HitsOwnContent(Point point) const {
    CanvasGeometry outline = StretchedOutline(RenderSize());
    // Without a Fill the inside lets the pointer through, and only the line is hit.
    return (Fill() && outline.FillContains(point)) || outline.StrokeContains(point, VisibleThickness());
}

Rect Shape::RenderBounds() const {
    // Pointed corners reach further out than half the stroke.
    double reach = VisibleThickness() * (StrokeLineJoin() == PenLineJoin::Miter ? 2 : 0.5);
    // With a thickness of 4 the bounds grow by 8 on every side for mitred corners, and by 2 for
    // other joins.
    return StretchedOutline(RenderSize()).Bounds().Inflate(reach, reach);
}

CanvasGeometry Line::Outline(Size) const {
    CanvasPathBuilder builder;
    builder.BeginFigure({X1(), Y1()});
    builder.AddLine({X2(), Y2()});
    return builder.Build();
}

static CanvasGeometry Connect(const PointCollection& points, bool isClosed) {
    CanvasPathBuilder builder;
    // The first point is read below, which an empty collection does not have.
    if (points.empty()) return {};
    builder.BeginFigure(points.front());
    for (size_t i = 1; i < points.size(); ++i) builder.AddLine(points[i]);
    builder.EndFigure(isClosed);
    return builder.Build();
}

CanvasGeometry Polyline::Outline(Size) const {
    return Connect(Points(), false);
}

CanvasGeometry Polygon::Outline(Size) const {
    return Connect(Points(), true);
}

// A stroke is centred on its outline, so the outline moves in by half of it: 100 by 50 with a
// thickness of 4 gives 96 by 46 at (2, 2). An element smaller than its stroke gets an extent of 0,
// not a negative one.
static Rect InsideStroke(Size size, double thickness) {
    return {thickness / 2, thickness / 2, std::max(0.0, size.width - thickness), std::max(0.0, size.height - thickness)};
}

CanvasGeometry Rectangle::Outline(Size size) const {
    return CanvasGeometry::RoundedRectangle(InsideStroke(size, VisibleThickness()), RadiusX(), RadiusY());
}

void Rectangle::OnRender(DrawingSession& session) {
    // The border call below takes one radius and no dash style, so unequal radii and dashed lines
    // go through the geometry.
    if (RadiusX() != RadiusY() || StrokeDashStyle() != DashStyle::Solid) return Shape::OnRender(session);
    session.DrawBorder(Rect({}, RenderSize()), Thickness(VisibleThickness()), CornerRadius(RadiusX()), Stroke(), Fill());
}

CanvasGeometry Ellipse::Outline(Size size) const {
    Rect bounds = InsideStroke(size, VisibleThickness());
    return CanvasGeometry::Ellipse(bounds.Center(), bounds.width / 2, bounds.height / 2);
}

CanvasGeometry Path::Outline(Size) const {
    auto data = Data();
    return data ? data->Outline() : CanvasGeometry();
}

}  // namespace veltramond::platform
