/*
 * Puts the children one behind the other along the orientation. Measuring offers each an endless
 * length and adds up what they want, and arranging walks the same children in the same order with
 * a running place. Both must skip a collapsed child and its gap alike, or the places would not fit
 * the measured length.
 */
#include "veltramond/platform/elements/stack_panel.h"

#include <algorithm>

namespace veltramond::platform {

DEFINE_PROPERTY(StackPanel, Orientation, Orientation::Vertical, Affects::Measure)
DEFINE_PROPERTY(StackPanel, Spacing, 0.0, Affects::Measure)

Size StackPanel::MeasureOverride(Size available) {
    bool isVertical = Orientation() == Orientation::Vertical;
    Size offer = isVertical ? Size(available.width, Infinity) : Size(Infinity, available.height);
    double length = 0;
    double breadth = 0;
    // The gap stands before each visible child but the first: three children of 20 with a Spacing
    // of 5 make 70.
    double gap = 0;
    for (const auto& child : VisualChildren()) {
        child->Measure(offer);
        if (child->Visibility() == Visibility::Collapsed) continue;
        Size desired = child->DesiredSize();
        length += gap + (isVertical ? desired.height : desired.width);
        breadth = std::max(breadth, isVertical ? desired.width : desired.height);
        gap = Spacing();
    }
    return isVertical ? Size(breadth, length) : Size(length, breadth);
}

Size StackPanel::ArrangeOverride(Size finalSize) {
    bool isVertical = Orientation() == Orientation::Vertical;
    double place = 0;
    for (const auto& child : VisualChildren()) {
        Size desired = child->DesiredSize();
        if (isVertical) {
            // A child broader than the panel keeps its breadth and reaches out of it.
            child->Arrange({0, place, std::max(finalSize.width, desired.width), desired.height});
        } else {
            child->Arrange({place, 0, desired.width, std::max(finalSize.height, desired.height)});
        }
        // It has been given a slot, but the next child starts at the same place.
        if (child->Visibility() == Visibility::Collapsed) continue;
        place += Spacing() + (isVertical ? desired.height : desired.width);
    }
    return finalSize;
}

}  // namespace veltramond::platform
