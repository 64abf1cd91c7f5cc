/*
 * Clips a grid to a rectangle with round corners, and rebuilds the clip during arrange only when
 * the size or the radius has changed.
 */
#include "veltramond/docking/frames/rounded_panel.h"

#include "veltramond/platform/drawing/geometry.h"

#include <algorithm>

namespace veltramond::docking {

DEFINE_PROPERTY(RoundedPanel, CornerRadius, {}, platform::Affects::Arrange)

static Ref<platform::Geometry> RoundedRectangle(Size size, double radius) {
    using platform::ArcSegment;
    using platform::LineSegment;
    auto [width, height] = size;
    auto arcTo = [&](double x, double y) {
        return ArcSegment{{x, y}, {radius, radius}, 0, false, platform::SweepDirection::Clockwise};
    };
    // Runs clockwise from (radius, 0): with 100 by 40 and a radius of 8, the top edge ends at (92,
    // 0) and the first arc at (100, 8).
    std::vector<platform::PathSegment> outline = {
        LineSegment{{width - radius, 0}},
        arcTo(width, radius),
        LineSegment{{width, height - radius}},
        arcTo(width - radius, height),
        LineSegment{{radius, height}},
        arcTo(0, height - radius),
        LineSegment{{0, radius}},
        arcTo(radius, 0),
    };
    auto geometry = Make<platform::PathGeometry>();
    geometry->AddFigure(Make<platform::PathFigure>(Point(radius, 0), std::move(outline), true));
    return geometry;
}

Size RoundedPanel::ArrangeOverride(Size finalSize) {
    // The top left radius serves all four corners. Half of each side is the limit, so that arcs do
    // not overlap: 100 by 12 turns a radius of 8 into 6.
    double radius = std::min({CornerRadius().topLeft, finalSize.width / 2, finalSize.height / 2});
    if (finalSize != clippedSize || radius != clippedRadius) {
        clippedSize = finalSize;
        clippedRadius = radius;
        SetClip(radius > 0 ? RoundedRectangle(finalSize, radius) : nullptr);
    }
    return Grid::ArrangeOverride(finalSize);
}

}  // namespace veltramond::docking
