/*
 * Shows a marker in one of two ways. With a template, the path named PART_Path carries the shape,
 * and UpdatePath gives it a new outline when the kind changes. Without one, OnRender paints fill
 * and border itself, either directly or by copying a picture kept for that look. Both ways start
 * from the outline that OutlineOf keeps for the kind; Outline fits it to the marker's size for
 * drawing and hit testing.
 */
#include "veltramond/plotting/chart_marker_base.h"

#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/plotting/fixed_geometry.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <numbers>
#include <span>
#include <tuple>

namespace veltramond::plotting {
namespace {

using platform::CanvasGeometry;

// Needs at least one corner, as front has no meaning for an empty span.
CanvasGeometry ConnectCorners(std::span<const Point> corners) {
    platform::CanvasPathBuilder builder;
    builder.BeginFigure(corners.front());
    for (Point corner : corners.subspan(1)) builder.AddLine(corner);
    builder.EndFigure(true);
    return builder.Build();
}

/// With an odd number of corners one points up, else one points to the right. A star has as many inner corners between them.
CanvasGeometry MakePolygon(int count, bool isStar) {
    constexpr double InnerRadius = 0.4;
    // Five corners are turned back by 18 degrees, so the last of them lies at 4 * 72 - 18 = 270
    // degrees, which is straight up because y grows downwards.
    double turn = count % 2 == 0 ? 0 : std::numbers::pi / (2 * count);
    int cornerCount = isStar ? 2 * count : count;
    std::vector<Point> corners;
    for (int i = 0; i < cornerCount; ++i) {
        double radius = isStar && i % 2 == 1 ? InnerRadius : 1;
        double angle = i * 2 * std::numbers::pi / cornerCount - turn;
        // These corners lie around (0, 0), while the other shapes fill the square from 0 to 1.
        // Outline evens this out by means of the bounds.
        corners.push_back({radius * std::cos(angle), radius * std::sin(angle)});
    }
    return ConnectCorners(corners);
}

CanvasGeometry MakeOutline(ChartMarkerShapeKind kind) {
    switch (kind) {
        case ChartMarkerShapeKind::Diamond:
            return ConnectCorners(std::array<Point, 4>{{{0.5, 0}, {1, 0.5}, {0.5, 1}, {0, 0.5}}});
        case ChartMarkerShapeKind::Hexagon:
            return MakePolygon(6, false);
        case ChartMarkerShapeKind::Pentagon:
            return MakePolygon(5, false);
        case ChartMarkerShapeKind::Octagon:
            return MakePolygon(8, false);
        case ChartMarkerShapeKind::Rectangle:
            return CanvasGeometry::Rectangle({0, 0, 1, 1});
        case ChartMarkerShapeKind::Star4Points:
            return MakePolygon(4, true);
        case ChartMarkerShapeKind::Star5Points:
            return MakePolygon(5, true);
        case ChartMarkerShapeKind::Star6Points:
            return MakePolygon(6, true);
        case ChartMarkerShapeKind::Star8Points:
            return MakePolygon(8, true);
        case ChartMarkerShapeKind::Triangle:
            return ConnectCorners(std::array<Point, 3>{{{0.5, 0}, {1, 1}, {0, 1}}});
        default:
            return CanvasGeometry::Ellipse({0.5, 0.5}, 0.5, 0.5);
    }
}

/// All markers of a kind share one outline.
const Ref<FixedGeometry>& OutlineOf(ChartMarkerShapeKind kind) {
    // Never deleted, so no outline is released while the program ends. The references handed out
    // stay valid as the map grows, since a std::map does not move its entries.
    static auto& outlines = *new std::map<ChartMarkerShapeKind, Ref<FixedGeometry>>;
    auto& outline = outlines[kind];
    if (!outline) outline = Make<FixedGeometry>(MakeOutline(kind));
    return outline;
}

}  // namespace

DEFINE_PROPERTY(ChartMarkerBase, ShapeKind, ChartMarkerShapeKind::Ellipse, platform::Affects::Render,
                &ChartMarkerBase::UpdatePath)

void ChartMarkerBase::OnApplyTemplate() {
    Control::OnApplyTemplate();
    path = GetTemplateChild<platform::Path>(u"PART_Path");
    UpdatePath();
}

void ChartMarkerBase::UpdatePath() {
    // There is no path before a template is applied; a kind set until then reaches it through
    // OnApplyTemplate.
    if (path) path->SetData(OutlineOf(ShapeKind()));
}

CanvasGeometry ChartMarkerBase::Outline() const {
    // The left thickness stands for all sides. Without a border brush the outline takes the full
    // size.
    double thickness = BorderBrush() ? BorderThickness().left : 0;
    const CanvasGeometry& outline = OutlineOf(ShapeKind())->Outline();
    Rect bounds = outline.Bounds();
    Size size = RenderSize();
    // Moves the outline to the origin, scales it to the size less the border, then moves it in by
    // half the border, because a stroke lies half on either side of its line. With a width of 10
    // and a border of 2, the outline runs from 1 to 9 and the stroke reaches 0 and 10. A border
    // thicker than the marker gives a scale of 0 rather than a mirrored shape.
    return outline.Transform(platform::Matrix3x2::Translation(-bounds.x, -bounds.y) *
                             platform::Matrix3x2::Scale(std::max(0.0, size.width - thickness) / bounds.width,
                                                        std::max(0.0, size.height - thickness) / bounds.height) *
                             platform::Matrix3x2::Translation(thickness / 2, thickness / 2));
}

void ChartMarkerBase::OnRender(platform::DrawingSession& session) {
    if (Template()) return;
    platform::Paint fill = Background();
    platform::Paint stroke = BorderBrush();
    const auto& transform = session.Transform();
    // A mere shift does not count, since a picture can be copied to another place as it is.
    bool isZoomed = transform.m11 != 1 || transform.m12 != 0 || transform.m21 != 0 || transform.m22 != 1;
    constexpr double FinestScreen = 4;  // paper gets outlines
    // Brushes must be drawn directly: the key below holds only colors and could not tell two
    // brushes apart.
    if (fill.brush || stroke.brush || isZoomed || session.Scale() > FinestScreen) return Draw(session);

    // Thousands look the same: each look is painted once, and then copied.
    using Look = std::tuple<ChartMarkerShapeKind, double, double, uint32_t, uint32_t, double, double>;
    static auto& pictures = *new std::map<Look, Ref<platform::CanvasRenderTarget>>;
    constexpr size_t MostLooks = 200;
    // Done before the look-up, so that the reference taken next stays valid. At most 201 pictures
    // are held; the next call then starts afresh.
    if (pictures.size() > MostLooks) pictures.clear();
    Size size = RenderSize();
    // The key must name all that Draw depends on. If Draw comes to use another property, it
    // belongs in Look too, or markers that differ in it would share a picture.
    auto& picture = pictures[{ShapeKind(), size.width, size.height, fill.color.ToArgb(), stroke.color.ToArgb(),
                              BorderThickness().left, session.Scale()}];
    if (!picture) {
        // The size stays in units and the resolution carries the scale: at 1.5 it is 144 dots per
        // inch, so a marker 10 wide gets 15 pixels.
        picture = Make<platform::CanvasRenderTarget>(size, 96 * session.Scale());
        auto drawing = picture->CreateDrawingSession();
        Draw(drawing);
    }
    session.DrawImage(*picture, Point());
}

void ChartMarkerBase::Draw(platform::DrawingSession& session) const {
    CanvasGeometry outline = Outline();
    session.FillGeometry(outline, {}, Background());
    if (BorderThickness().left > 0) session.DrawGeometry(outline, {}, BorderBrush(), BorderThickness().left);
}

void ChartMarkerBase::OnPropertyChanged(const platform::PropertyChange& change) {
    Control::OnPropertyChanged(change);
    // Other controls leave these to their templates.
    const auto& property = change.property;
    if (property == BackgroundProperty() || property == BorderBrushProperty() || property == BorderThicknessProperty()) {
        InvalidateRender();
    }
}

bool ChartMarkerBase::HitsOwnContent(Point point) const {
    // Tests the shape and not its bounds, so a point in the corner beside an ellipse misses.
    // Without a background nothing is hit, not even the border.
    return !Template() && Background() && Outline().FillContains(point);
}

}  // namespace veltramond::plotting
