/*
 * Breaks children into lines along one direction and stacks the lines across it. Both layout
 * passes share one walk: measure gives it a callback that does nothing and keeps the resulting
 * size, while arrange gives it one that places each child. The walk reads desired sizes, so the
 * children must be measured before it.
 */
#include "veltramond/ui/controls/wrap_panel.h"

#include <algorithm>
#include <cmath>

namespace veltramond::ui {

DEFINE_PROPERTY(WrapPanel, Orientation, platform::Orientation::Horizontal, platform::Affects::Measure)

template <class Place>
Size WrapPanel::LayLines(Size room, const Place& place) const {
    bool isHorizontal = Orientation() == platform::Orientation::Horizontal;
    // Swaps the two for a vertical panel, so the loop can think in lines alone.
    auto turn = [&](double along, double across) { return isHorizontal ? Size(along, across) : Size(across, along); };
    double length = isHorizontal ? room.width : room.height;

    double along = 0;  // in the current line
    double across = 0;
    double lineHeight = 0;
    double longest = 0;
    for (const auto& child : VisualChildren()) {
        Size desired = child->DesiredSize();
        double childLength = isHorizontal ? desired.width : desired.height;
        // An exact fit stays: 60 + 40 in a room of 100 is no break. A first child that is too long
        // breaks an empty line, which adds 0 to the totals. Endless room never breaks.
        if (length < along + childLength) {
            longest = std::max(longest, along);
            across += lineHeight;
            along = lineHeight = 0;
        }
        Size start = turn(along, across);
        place(*child, Point(start.width, start.height));
        along += childLength;
        lineHeight = std::max(lineHeight, isHorizontal ? desired.height : desired.width);
    }
    // The last line is not closed in the loop, so it is added here.
    return turn(std::max(longest, along), across + lineHeight);
}

Size WrapPanel::MeasureOverride(Size available) {
    for (const auto& child : VisualChildren()) child->Measure(available);
    return LayLines(available, [](platform::UIElement&, Point) {});
}

Size WrapPanel::ArrangeOverride(Size finalSize) {
    Size used = LayLines(finalSize,
                         [](platform::UIElement& child, Point place) { child.Arrange(Rect(place, child.DesiredSize())); });
    // A stretched panel takes all the room it is given, unless that is infinite; then the size of
    // its lines counts.
    bool fillsWidth = HorizontalAlignment() == platform::HorizontalAlignment::Stretch && std::isfinite(finalSize.width);
    bool fillsHeight = VerticalAlignment() == platform::VerticalAlignment::Stretch && std::isfinite(finalSize.height);
    return {fillsWidth ? finalSize.width : used.width, fillsHeight ? finalSize.height : used.height};
}

}  // namespace veltramond::ui
