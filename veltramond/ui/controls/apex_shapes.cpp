/*
 * Draws outlines in a square of side 1 and lets the path stretch them over the element. The
 * figures are described through At, in distances along the base and up to the apex, so that one
 * description serves all four sides. A change of a property builds the geometry anew.
 */
#include "veltramond/ui/controls/apex_shapes.h"

#include "veltramond/platform/drawing/geometry.h"

#include <algorithm>

namespace veltramond::ui {

using platform::Affects;
using platform::BezierSegment;
using platform::LineSegment;
using platform::PathFigure;

DEFINE_PROPERTY(ApexShape, ApexSide, Side::Top, Affects::Nothing, &ApexShape::UpdatePathData)
DEFINE_PROPERTY(SemiEllipse, IsClosed, true, Affects::Nothing, &SemiEllipse::UpdatePathData)
DEFINE_PROPERTY(Triangle, IsClosed, true, Affects::Nothing, &Triangle::UpdatePathData)
DEFINE_PROPERTY(ToothedEdge, ApexCount, 20, Affects::Nothing, &ToothedEdge::UpdatePathData)
DEFINE_PROPERTY(ToothedEdge, IsInverted, false, Affects::Nothing, &ToothedEdge::UpdatePathData)

void ApexShape::OnConstructed() {
    Path::OnConstructed();
    SetStretch(platform::Stretch::Fill);
    UpdatePathData();
}

void ApexShape::UpdatePathData() {
    auto geometry = Make<platform::PathGeometry>();
    geometry->AddFigure(BuildFigure());
    SetData(geometry);
}

// Coordinates grow to the right and downwards. At(0.5, 1) is the middle of the apex side: (0.5, 0)
// for Top and (0, 0.5) for Left.
Point ApexShape::At(double along, double up) const {
    switch (ApexSide()) {
        case Side::Left:
            return {1 - up, along};
        case Side::Top:
            return {along, 1 - up};
        case Side::Bottom:
            return {along, up};
        default:
            return {up, along};
    }
}

Ref<PathFigure> SemiEllipse::BuildFigure() const {
    using enum platform::SweepDirection;
    bool isClockwise = ApexSide() != Side::Left && ApexSide() != Side::Bottom;
    auto figure = Make<PathFigure>(At(0, 0), IsClosed());
    // The half circle is only 0.5 high; Stretch::Fill draws it out to the apex side.
    figure->AddSegment(platform::ArcSegment{.point = At(1, 0),
                                            .size = {0.5, 0.5},
                                            .isLargeArc = true,
                                            .sweepDirection = isClockwise ? Clockwise : Counterclockwise});
    return figure;
}

Ref<PathFigure> Triangle::BuildFigure() const {
    auto figure = Make<PathFigure>(At(0, 0), IsClosed());
    figure->AddSegment(LineSegment{At(0.5, 1)});
    figure->AddSegment(LineSegment{At(1, 0)});
    return figure;
}

Ref<PathFigure> ToothedEdge::BuildFigure() const {
    auto figure = Make<PathFigure>(At(0, IsInverted() ? 1 : 0));
    // The inverted outline comes down from the apex side, follows the teeth and goes back up, so
    // its fill lies beyond them.
    if (IsInverted()) figure->AddSegment(LineSegment{At(0, 0)});
    // At least one tooth keeps the divisions below from dividing by zero; a count of 20 makes
    // teeth 0.05 wide.
    int count = std::max(1, ApexCount());
    for (int i = 0; i < count; ++i) AddTooth(*figure, static_cast<double>(i) / count, 1.0 / count);
    if (IsInverted()) figure->AddSegment(LineSegment{At(1, 1)});
    return figure;
}

void Wave::AddTooth(PathFigure& figure, double start, double width) const {
    // Control points at the height of the ends make the curve level at base and crest, so the
    // teeth join without a corner.
    double quarter = width / 4;
    double crest = start + width / 2;
    figure.AddSegment(BezierSegment{At(start + quarter, 0), At(start + quarter, 1), At(crest, 1)});
    figure.AddSegment(BezierSegment{At(crest + quarter, 1), At(crest + quarter, 0), At(start + width, 0)});
}

void ZigZag::AddTooth(PathFigure& figure, double start, double width) const {
    figure.AddSegment(LineSegment{At(start + width / 2, 1)});
    figure.AddSegment(LineSegment{At(start + width, 0)});
}

}  // namespace veltramond::ui
