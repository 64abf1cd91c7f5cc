/*
 * Builds the outline of a rounded frame at any depth between its outer and inner edge. The path
 * runs clockwise from the top left, and each of the four calls of addCorner adds a side and the
 * arc after it. Frame groups the outlines at both edges, with the frame lying between them.
 */
#include "veltramond/platform/drawing/border_shape.h"

#include <algorithm>

namespace veltramond::platform {

CanvasGeometry BorderShape::OutlineAt(double depth) const {
    Thickness inset = {thickness.left * depth, thickness.top * depth, thickness.right * depth, thickness.bottom * depth};
    double left = bounds.x + inset.left;
    double top = bounds.y + inset.top;
    // Insets larger than the area give an outline without width, not one turned inside out.
    double right = std::max(left, bounds.Right() - inset.right);
    double bottom = std::max(top, bounds.Bottom() - inset.bottom);

    // Corners too large for their side shrink evenly until they fit beside each other.
    auto shrink = [](double length, double radii) { return radii > length ? length / radii : 1; };
    // Radii of 30 and 50 on a side of 40 give a factor of 0.5. The smallest of the four factors
    // serves all corners, and it comes from the outer bounds at every depth.
    double fit = std::min({shrink(bounds.width, radius.topLeft + radius.topRight),
                           shrink(bounds.width, radius.bottomLeft + radius.bottomRight),
                           shrink(bounds.height, radius.topLeft + radius.bottomLeft),
                           shrink(bounds.height, radius.topRight + radius.bottomRight)});

    CanvasPathBuilder builder;
    builder.BeginFigure({left + std::max(0.0, radius.topLeft * fit - inset.left), top});
    auto addCorner = [&](Point corner, Point toEdge, double size, double horizontalInset, double verticalInset) {
        // A fitted radius of 10 within insets of 4 and 12 leaves 6 and 0.
        double radiusX = std::max(0.0, size * fit - horizontalInset);
        double radiusY = std::max(0.0, size * fit - verticalInset);
        // Along the side that leads to the corner, then round it.
        bool comesHorizontally = toEdge.x * toEdge.y > 0;
        Point horizontal = {corner.x - toEdge.x * radiusX, corner.y};
        Point vertical = {corner.x, corner.y - toEdge.y * radiusY};
        // At the top right the product is -1, so the line ends on the top side and the arc on the
        // right one. At the bottom right it is 1, and the two points swap.
        builder.AddLine(comesHorizontally ? vertical : horizontal);
        builder.AddArc(comesHorizontally ? horizontal : vertical, radiusX, radiusY, 0, SweepDirection::Clockwise);
    };
    addCorner({right, top}, {1, -1}, radius.topRight, inset.right, inset.top);
    addCorner({right, bottom}, {1, 1}, radius.bottomRight, inset.right, inset.bottom);
    addCorner({left, bottom}, {-1, 1}, radius.bottomLeft, inset.left, inset.bottom);
    addCorner({left, top}, {-1, -1}, radius.topLeft, inset.left, inset.top);
    builder.EndFigure(true);
    return builder.Build();
}

CanvasGeometry BorderShape::Frame() const {
    CanvasGeometry edges[] = {OutlineAt(0), OutlineAt(1)};
    return CanvasGeometry::Group(edges);
}

}  // namespace veltramond::platform
