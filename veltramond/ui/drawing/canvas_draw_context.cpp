/*
 * Turns the drawing requests of one frame into calls on the platform's session. Colours become
 * pens through the canvas's brush cache, and lines and rectangles are first moved by half their
 * thickness. The Push methods change the bounds, the clip or the scale and hand back a Scope that
 * remembers the former values and restores them when it is destroyed. Scopes must therefore end in
 * the reverse order of their making, or an older state overwrites a newer one.
 */
#include "veltramond/ui/drawing/canvas_draw_context.h"

#include "veltramond/ui/drawing/canvas_control.h"
#include "veltramond/ui/drawing/text_layout.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace veltramond::ui {

using platform::CanvasGeometry;
using platform::Paint;

namespace {

// A pen without a brush becomes transparent paint, so the methods that draw outlines need no null
// check of their own.
Paint PaintOf(const Pen& pen) {
    return pen.brush ? Paint(*pen.brush) : Paint(platform::Colors::Transparent);
}

/// Where the middle of an outline runs that lies wholly inside the rectangle.
Rect InsetFor(const Rect& rect, double thickness) {
    // A stroke is centred on its path, so a rectangle from 0 to 10 with a thickness of 2 gets a
    // path from 1 to 9: x is 1 and the width 8. The lower limit of 1 keeps the extent from
    // becoming zero or negative when the pen is as thick as the rectangle.
    return {rect.x + thickness / 2, rect.y + thickness / 2, std::max(1.0, rect.width - thickness),
            std::max(1.0, rect.height - thickness)};
}

platform::DashStyle DashStyleOf(LineKind lineKind) {
    switch (lineKind) {
        case LineKind::Dot:
            return platform::DashStyle::Dot;
        case LineKind::Dash:
            return platform::DashStyle::Dash;
        case LineKind::DashDot:
            return platform::DashStyle::DashDot;
        // LineKind::None lands here too and gives a solid line, not a missing one.
        default:
            return platform::DashStyle::Solid;
    }
}

}  // namespace

// Until the first PushClip the whole frame counts as the clip, and DrawSquiggleLine relies on that
// to find what is visible.
CanvasDrawContext::CanvasDrawContext(CanvasControl& canvas, platform::DrawingSession& platformRenderer, const Rect& bounds)
    : canvas(canvas), platformRenderer(platformRenderer), bounds(bounds), clipBounds(bounds) {}

// --- State

CanvasDrawContext::Scope::Scope(CanvasDrawContext& context)
    : context(&context), formerBounds(context.bounds), formerClipBounds(context.clipBounds), formerScale(context.scale) {}

// Takes the context away from the other scope, whose destructor then restores nothing. Without
// that, the state would be put back as soon as a moved-from scope ended.
CanvasDrawContext::Scope::Scope(Scope&& other) noexcept
    : context(std::exchange(other.context, nullptr)),
      formerBounds(other.formerBounds),
      formerClipBounds(other.formerClipBounds),
      formerScale(other.formerScale),
      formerTransform(other.formerTransform),
      clip(std::move(other.clip)) {}

CanvasDrawContext::Scope::~Scope() {
    if (!context) return;
    context->bounds = formerBounds;
    context->clipBounds = formerClipBounds;
    context->scale = formerScale;
    // Only PushScaleTransform fills this in; the other scopes leave the session's transform alone.
    // The clip layer is released after this body, when the member itself is destroyed.
    if (!formerTransform) return;
    // Reads the transform anew and puts back just the two scale factors, so an offset that was
    // changed in the meantime stays.
    auto transform = context->platformRenderer.Transform();
    transform.m11 = formerTransform->m11;
    transform.m22 = formerTransform->m22;
    context->platformRenderer.SetTransform(transform);
}

// Makes the scope before it changes anything, as the other Push methods do, because the scope's
// constructor copies the values to restore. Only the answer of Bounds changes: nothing is cut or
// moved.
CanvasDrawContext::Scope CanvasDrawContext::PushBounds(const Rect& rect) {
    Scope scope(*this);
    bounds = rect;
    return scope;
}

CanvasDrawContext::Scope CanvasDrawContext::PushClip(const Rect& rect) {
    Scope scope(*this);
    scope.clip = platformRenderer.CreateLayer(1, rect);
    clipBounds = rect;
    return scope;
}

CanvasDrawContext::Scope CanvasDrawContext::PushScaleTransform(double newScale) {
    Scope scope(*this);
    scale = newScale;
    auto transform = platformRenderer.Transform();
    scope.formerTransform = transform;
    // Sets the factors instead of multiplying them: a scale of 3 pushed within a scale of 2 draws
    // at 3, not at 6.
    transform.m11 = transform.m22 = newScale;
    platformRenderer.SetTransform(transform);
    return scope;
}

// --- Outlines

Pen CanvasDrawContext::CreatePen(Ref<const platform::Brush> brush, LineKind lineKind, double thickness) {
    return {std::move(brush), thickness, {.dashStyle = DashStyleOf(lineKind)}};
}

Pen CanvasDrawContext::CreatePen(Color color, LineKind lineKind, double thickness) {
    return CreatePen(canvas.GetSolidColorBrush(color), lineKind, thickness);
}

void CanvasDrawContext::DrawLine(Point start, Point end, const Pen& pen) {
    // An upright line moves only sideways, so that it covers the pixels from its start up to its end.
    Point inset = {start.y == end.y ? 0 : pen.thickness / 2, start.x == end.x ? 0 : pen.thickness / 2};
    // A level line from (0, 5) to (10, 5) with a thickness of 1 is drawn at y 5.5 and so covers
    // the row from 5 to 6. A slanted line moves by half the thickness both ways.
    platformRenderer.DrawLine(start + inset, end + inset, PaintOf(pen), pen.thickness, pen.strokeStyle);
}

void CanvasDrawContext::DrawRectangle(const Rect& rect, const Pen& pen) {
    platformRenderer.DrawRectangle(InsetFor(rect, pen.thickness), PaintOf(pen), pen.thickness, pen.strokeStyle);
}

void CanvasDrawContext::DrawRectangle(const Rect& rect, Color color, LineKind lineKind, double thickness) {
    DrawRectangle(rect, CreatePen(color, lineKind, thickness));
}

void CanvasDrawContext::DrawRoundedRectangle(const Rect& rect, double cornerRadius, const Pen& pen) {
    platformRenderer.DrawRoundedRectangle(InsetFor(rect, pen.thickness), cornerRadius, cornerRadius, PaintOf(pen),
                                          pen.thickness, pen.strokeStyle);
}

void CanvasDrawContext::DrawRoundedRectangle(const Rect& rect, double cornerRadius, Color color, LineKind lineKind,
                                             double thickness) {
    DrawRoundedRectangle(rect, cornerRadius, CreatePen(color, lineKind, thickness));
}

// Not inset as rectangles are: the middle of the outline runs along the edge of the bounds, so
// half the thickness lies outside them.
void CanvasDrawContext::DrawEllipse(const Rect& ellipseBounds, const Pen& pen) {
    platformRenderer.DrawEllipse(ellipseBounds.Center(), ellipseBounds.width / 2, ellipseBounds.height / 2, PaintOf(pen),
                                 pen.thickness, pen.strokeStyle);
}

void CanvasDrawContext::DrawGeometry(Point location, const CanvasGeometry& geometry, const Pen& pen) {
    platformRenderer.DrawGeometry(geometry, location, PaintOf(pen), pen.thickness, pen.strokeStyle);
}

void CanvasDrawContext::DrawGeometry(Point location, const CanvasGeometry& geometry, Color color, LineKind lineKind,
                                     double thickness) {
    DrawGeometry(location, geometry, CreatePen(color, lineKind, thickness));
}

// --- Areas

void CanvasDrawContext::FillRectangle(const Rect& rect, const Paint& paint) {
    platformRenderer.FillRectangle(rect, paint);
}

void CanvasDrawContext::FillEllipse(const Rect& ellipseBounds, const Paint& paint) {
    platformRenderer.FillEllipse(ellipseBounds.Center(), ellipseBounds.width / 2, ellipseBounds.height / 2, paint);
}

void CanvasDrawContext::FillGeometry(Point location, const CanvasGeometry& geometry, const Paint& paint) {
    platformRenderer.FillGeometry(geometry, location, paint);
}

// --- Text

void CanvasDrawContext::DrawText(const TextLayoutLine& line, Point location) {
    const TextLayout& layout = *line.layout;
    // The layout's space above its text is added here, so that callers can pass the top of the
    // whole line.
    location.y += layout.SpaceAbove();
    platformRenderer.DrawTextLine(layout.canvasLayout, line.lineIndex, location, layout.foreground);
}

// The heights repeat every four steps, which is 6 units: points at 0.5, 2, 3.5 and 5 lie 1.5, 0,
// 1.5 and 3 below the top of the band.
void CanvasDrawContext::DrawSquiggleLine(const Rect& squiggleBounds, Color color) {
    constexpr double Step = 1.5;
    constexpr double Heights[] = {1.5, 0, 1.5, 3};
    constexpr double Period = 4 * Step;
    // There the wave runs through the middles of pixels.
    constexpr double Inset = 0.5;

    Rect band(squiggleBounds.x, squiggleBounds.Bottom() - 3, squiggleBounds.width, 3);
    Rect visible = clipBounds.Intersect(band);
    if (visible.IsEmpty() || visible.width == 0) return;

    // Only what can be seen, since a mistake may be as long as its line.
    double start = std::floor((visible.x - band.x) / Period - 1) * Period + Inset;
    // The path starts at least half a unit less than a period before the visible part and goes on
    // past its end, so neither end of the line shows inside it.
    double end = visible.Right() - band.x + Step;
    platform::CanvasPathBuilder path;
    path.BeginFigure({start, Heights[0]});
    // The start lies a whole number of periods from the band's edge, so the wave keeps its phase
    // whichever part is redrawn. If the visible part begins 20 units in, floor(20 / 6 - 1) is 2
    // and the path starts at 12.5.
    for (int i = 1; start + i * Step < end; ++i) path.AddLine({start + i * Step, Heights[i % 4]});
    path.EndFigure(false);

    // Cuts off what the path has too much on both sides. The scope needs a name, since an unnamed
    // one would end before the drawing.
    auto clip = PushClip(visible);
    DrawGeometry(band.Position(), path.Build(), canvas.GetSquiggleLinePen(color));
}

}  // namespace veltramond::ui
