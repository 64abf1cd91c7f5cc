/*
 * Measures children without a limit and places them by their attached coordinates at the size they
 * asked for. Children therefore may overlap or reach beyond the canvas.
 */
#include "veltramond/platform/elements/canvas.h"

namespace veltramond::platform {

DEFINE_ATTACHED_PROPERTY(Canvas, Left, Auto, Affects::ParentArrange)
DEFINE_ATTACHED_PROPERTY(Canvas, Top, Auto, Affects::ParentArrange)
DEFINE_ATTACHED_PROPERTY(Canvas, ZIndex, 0, Affects::Nothing, &Canvas::OnZIndexChanged)

void Canvas::OnZIndexChanged(DependencyObject& object, const PropertyChange&) {
    auto* element = dynamic_cast<UIElement*>(&object);
    if (!element) return;
    // The element keeps its own mark, since it may not have a parent yet. A parent that is there
    // is told that its children no longer simply follow their order of insertion.
    element->hasZIndex = true;
    if (element->parent) element->parent->hasOrderedChildren = true;
    element->OnPlacementChanged();
}

Size Canvas::MeasureOverride(Size) {
    for (const auto& child : VisualChildren()) child->Measure({Infinity, Infinity});
    return {};
}

Size Canvas::ArrangeOverride(Size finalSize) {
    auto placeOf = [](double given) { return std::isnan(given) ? 0 : given; };
    for (const auto& child : VisualChildren()) {
        child->Arrange(Rect({placeOf(GetLeft(*child)), placeOf(GetTop(*child))}, child->DesiredSize()));
    }
    return finalSize;
}

}  // namespace veltramond::platform
