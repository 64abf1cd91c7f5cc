/*
 * Hosts a child in a template panel and turns that panel by 90 degrees when it is not horizontal.
 * Measuring and arranging swap width and height, so that the child is laid out as if unturned.
 */
#include "veltramond/ui/controls/oriented_container.h"

#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/elements/transform.h"

namespace veltramond::ui {

DEFINE_PROPERTY(OrientedContainer, Child, nullptr, platform::Affects::Measure, &OrientedContainer::OnChildChanged)
DEFINE_PROPERTY(OrientedContainer, IsHorizontal, true, platform::Affects::Measure, &OrientedContainer::UpdateTransform)

OrientedContainer::OrientedContainer() = default;

void OrientedContainer::OnApplyTemplate() {
    // An element can have only one parent, so the old panel must let the child go before a new one
    // takes it.
    if (rootPanel) rootPanel->Children().Clear();
    rootPanel = GetTemplateChild<platform::Panel>(u"PART_RootPanel");
    if (!rootPanel) return;
    transform = Make<platform::RotateTransform>();
    rootPanel->SetRenderTransform(transform);
    OnChildChanged();
    UpdateTransform();
}

void OrientedContainer::OnChildChanged() {
    if (!rootPanel) return;
    rootPanel->Children().Clear();
    if (auto child = Child()) rootPanel->Children().Add(child);
}

void OrientedContainer::UpdateTransform() {
    if (transform) transform->SetAngle(IsHorizontal() ? 0 : 90);
}

Size OrientedContainer::MeasureOverride(Size available) {
    if (!rootPanel) return {};
    rootPanel->Measure(IsHorizontal() ? available : Size(available.height, available.width));
    // Turned, a panel that wants 80 by 20 makes this control 20 by 80.
    Size desired = rootPanel->DesiredSize();
    return IsHorizontal() ? desired : Size(desired.height, desired.width);
}

// Turned at 20 by 80, the panel is placed at x = 20, 80 wide and 20 high, and swings down to cover
// 0 to 20 across.
Size OrientedContainer::ArrangeOverride(Size finalSize) {
    if (!rootPanel) return finalSize;
    // Turned about its upper left corner, the panel then covers exactly this control.
    rootPanel->Arrange(IsHorizontal() ? Rect({}, finalSize) : Rect(finalSize.width, 0, finalSize.height, finalSize.width));
    return finalSize;
}

}  // namespace veltramond::ui
