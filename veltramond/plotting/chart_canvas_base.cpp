/*
 * Measures children without any limit, then places each by its X, Y and alignments. PlaceOf turns
 * these into a start and a length, once across and once down.
 */
#include "veltramond/plotting/chart_canvas_base.h"

#include "veltramond/plotting/chart_marker_base.h"

#include <algorithm>
#include <cmath>

namespace veltramond::plotting {

using platform::Affects;

DEFINE_ATTACHED_PROPERTY(ChartCanvasBase, X, 0.0, Affects::ParentArrange)
DEFINE_ATTACHED_PROPERTY(ChartCanvasBase, Y, 0.0, Affects::ParentArrange)

namespace {

/// The same for both directions: an alignment by its number.
enum class Edge { Near, Center, Far, None };

struct Span {
    double start;
    double length;
};

Span PlaceOf(Edge edge, double place, double length, double room, bool isMarker) {
    // Keeps a stretched marker at its own size.
    if (isMarker && edge == Edge::None) edge = Edge::Center;
    switch (edge) {
        case Edge::Near:
            return {place, length};
        // A marker 5 wide at 10 starts at 10 - 2.5 + 0.5 = 8, one 10 wide at 5.
        case Edge::Center:
            // Markers of odd size keep to whole pixels.
            return {place - length / 2 + (isMarker && std::fmod(length, 2) != 0 ? 0.5 : 0), length};
        case Edge::Far:
            return {place - length, length};
        default:
            // In a room of 100, a child at 30 gets a length of 70; one at 120 gets 0 instead of a
            // negative length.
            return {place, std::max(0.0, room - place)};
    }
}

}  // namespace

Size ChartCanvasBase::MeasureOverride(Size) {
    for (const auto& child : VisualChildren()) child->Measure({platform::Infinity, platform::Infinity});
    return {};
}

Size ChartCanvasBase::ArrangeOverride(Size finalSize) {
    for (const auto& child : VisualChildren()) {
        const auto* element = dynamic_cast<const platform::FrameworkElement*>(child.get());
        // The cast relies on Edge having the order of both alignment types. A child that is no
        // FrameworkElement has no alignment and is centered.
        Edge horizontal = element ? static_cast<Edge>(element->HorizontalAlignment()) : Edge::Center;
        Edge vertical = element ? static_cast<Edge>(element->VerticalAlignment()) : Edge::Center;
        bool isMarker = dynamic_cast<const ChartMarkerBase*>(child.get()) != nullptr;
        Size size = child->DesiredSize();
        Span x = PlaceOf(horizontal, GetX(*child), size.width, finalSize.width, isMarker);
        Span y = PlaceOf(vertical, GetY(*child), size.height, finalSize.height, isMarker);
        child->Arrange({x.start, y.start, x.length, y.length});
    }
    return finalSize;
}

}  // namespace veltramond::plotting
