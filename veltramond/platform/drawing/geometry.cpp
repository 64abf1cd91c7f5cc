/*
 * Builds the canvas outline of rectangles, ellipses, paths and groups, and keeps it until
 * something changes. Outline compares the number from LastChange with the one stored beside the
 * outline, and calls the subclass's BuildOutline when they differ. A path also gathers its bounds
 * figure by figure. Its figures report changes through a plain pointer back to the path, so
 * whatever adds or drops a figure must keep that pointer in step.
 */
#include "veltramond/platform/drawing/geometry.h"

#include <algorithm>

namespace veltramond::platform {

DEFINE_PROPERTY(RectangleGeometry, Rect, platform::Rect())
DEFINE_PROPERTY(EllipseGeometry, Center, Point())
DEFINE_PROPERTY(EllipseGeometry, RadiusX, 0.0)
DEFINE_PROPERTY(EllipseGeometry, RadiusY, 0.0)
DEFINE_PROPERTY(PathGeometry, FillRule, FillRule::EvenOdd)
DEFINE_PROPERTY(GeometryGroup, FillRule, FillRule::EvenOdd)

Rect Geometry::Bounds() const {
    return Outline().Bounds();
}

const CanvasGeometry& Geometry::Outline() const {
    // The stored number starts as -1 converted to ChangeNumber, so that the first call builds. A
    // group answers LastChange for its children too, which is how a change deep inside reaches
    // this test.
    if (ChangeNumber change = LastChange(); outlineChange != change) {
        outline = BuildOutline();
        outlineChange = change;
    }
    return outline;
}

RectangleGeometry::RectangleGeometry(const platform::Rect& rect) {
    SetRect(rect);
}

CanvasGeometry RectangleGeometry::BuildOutline() const {
    return CanvasGeometry::Rectangle(Rect());
}

CanvasGeometry EllipseGeometry::BuildOutline() const {
    return CanvasGeometry::Ellipse(Center(), RadiusX(), RadiusY());
}

void PathFigure::SetStartPoint(Point value) {
    startPoint = value;
    Changed();
}

void PathFigure::SetIsClosed(bool value) {
    isClosed = value;
    Changed();
}

void PathFigure::AddSegment(const PathSegment& segment) {
    segments.push_back(segment);
    Changed();
}

void PathFigure::ClearSegments() {
    segments.clear();
    Changed();
}

void PathFigure::Changed() {
    if (owner) owner->OnFigureChanged();
}

PathGeometry::~PathGeometry() {
    // Figures are shared and may outlive the geometry; a pointer left behind would be followed at
    // their next change.
    for (auto& figure : figures) figure->owner = nullptr;
}

void PathGeometry::AddFigure(Ref<PathFigure> figure) {
    if (!figure) throw base::ArgumentNullException(u"figure");
    // This also refuses a figure that already stands in this geometry, so none is listed twice.
    if (figure->owner) throw base::InvalidOperationException(u"The figure belongs to another geometry.");
    figure->owner = this;
    figures.push_back(std::move(figure));
    // Touch alone is enough here: the bounds of the earlier figures still hold, and Bounds has
    // just the new one left to measure.
    Touch();
}

void PathGeometry::RemoveFigure(const PathFigure& figure) {
    auto place = std::ranges::find_if(figures, [&](const auto& other) { return other.get() == &figure; });
    if (place == figures.end()) return;
    (*place)->owner = nullptr;
    figures.erase(place);
    // A union cannot be made smaller by taking a part away, so the bounds must be gathered again
    // from the first figure.
    OnFigureChanged();
}

void PathGeometry::ClearFigures() {
    for (auto& figure : figures) figure->owner = nullptr;
    figures.clear();
    OnFigureChanged();
}

void PathGeometry::OnFigureChanged() {
    figuresInBounds = 0;
    Touch();
}

static void AddFigureTo(CanvasPathBuilder& builder, const PathFigure& figure) {
    builder.BeginFigure(figure.StartPoint());
    for (const auto& segment : figure.Segments()) {
        if (auto* line = std::get_if<LineSegment>(&segment)) {
            builder.AddLine(line->point);
        } else if (auto* curve = std::get_if<BezierSegment>(&segment)) {
            builder.AddCubicBezier(curve->point1, curve->point2, curve->point3);
        } else if (auto* arc = std::get_if<ArcSegment>(&segment)) {
            builder.AddArc(arc->point, arc->size.width, arc->size.height, arc->rotationAngle, arc->sweepDirection,
                           arc->isLargeArc);
        }
    }
    builder.EndFigure(figure.IsClosed());
}

Rect PathGeometry::Bounds() const {
    if (figuresInBounds == 0) bounds = Rect::Empty;
    // With three figures measured and a fourth added, the count stands at 3 and the loop runs
    // once. After OnFigureChanged it is 0 and all are measured again.
    for (; figuresInBounds < figures.size(); ++figuresInBounds) {
        CanvasPathBuilder builder;
        AddFigureTo(builder, *figures[figuresInBounds]);
        bounds = bounds.Union(builder.Build().Bounds());
    }
    return bounds;
}

CanvasGeometry PathGeometry::BuildOutline() const {
    CanvasPathBuilder builder;
    builder.SetFillRule(FillRule());
    for (const auto& figure : figures) AddFigureTo(builder, *figure);
    return builder.Build();
}

DrawnResource::ChangeNumber GeometryGroup::LastChange() const {
    ChangeNumber latest = Geometry::LastChange();
    // The newest change anywhere below counts, through nested groups as well. This needs change
    // numbers that can be compared between objects.
    for (const auto& child : children) latest = std::max(latest, child->LastChange());
    return latest;
}

CanvasGeometry GeometryGroup::BuildOutline() const {
    std::vector<CanvasGeometry> parts;
    // Each child hands over its own kept outline, so unchanged children are not built again.
    for (const auto& child : children) parts.push_back(child->Outline());
    return CanvasGeometry::Group(parts, FillRule());
}

}  // namespace veltramond::platform
