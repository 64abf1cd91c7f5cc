/*
 * Places a popup beside a target element or a rectangle and keeps it in the window where it can.
 * Placement and target are stored on the popup as attached properties. SetPosition reads them,
 * turns the target into window coordinates, lets FindPlace choose a side and writes the offsets
 * back. It works once per call, so a later move of the target needs another call.
 */
#include "ui/shared/compatibility/popup_extensions.h"

#include "platform/properties/weak_reference.h"
#include "platform/windows/popup.h"
#include "platform/windows/window.h"
#include "ui/shared/compatibility/compatibility_helper.h"

#include <algorithm>

namespace veltramond::ui {

using platform::PlacementMode;

DEFINE_ATTACHED_PROPERTY(PopupExtensions, Placement, PlacementMode::Bottom)

static const platform::DependencyProperty& PlacementTargetProperty() {
    // The value is a weak reference, so that a popup does not keep its target alive.
    // GetPlacementTarget therefore has to cope with a target that is gone.
    static const auto& property = platform::DependencyProperty::Register(
        u"PlacementTarget", platform::WeakReference::StaticType(), PopupExtensions::StaticType(),
        std::make_shared<const platform::PropertyMetadata>(Value()));
    return property;
}

Ref<platform::UIElement> PopupExtensions::GetPlacementTarget(const platform::Popup& popup) {
    auto link = popup.Get<Ref<platform::WeakReference>>(PlacementTargetProperty());
    return link ? base::As<platform::UIElement>(link->Target()) : nullptr;
}

void PopupExtensions::SetPlacementTarget(platform::Popup& popup, const Ref<platform::UIElement>& target) {
    popup.SetValue(PlacementTargetProperty(), Make<platform::WeakReference>(target));
}

/// Moves a popup back from the far end of the window, but never beyond its beginning.
static double Inside(double start, double length, double windowLength) {
    // The lower limit is applied last, so it wins when the popup is longer than the window: a
    // length of 300 in 200 gives -100 and then 0. A start of 150 with a length of 100 in 200 gives
    // 100.
    return std::max(0.0, std::min(start, windowLength - length));
}

// The wanted side is left for the opposite one when the popup does not fit there, and the other
// axis is clamped. For Bottom, a target from 70 to 90 and a popup 40 high in a window of 100 give
// 130, so the popup goes above, to 30.
static Point FindPlace(PlacementMode placement, const Rect& target, Size popup, Size window) {
    switch (placement) {
        case PlacementMode::Right: {
            bool fits = target.Right() + popup.width <= window.width;
            return {fits ? target.Right() : target.x - popup.width, Inside(target.y, popup.height, window.height)};
        }
        case PlacementMode::Left: {
            bool fits = target.x >= popup.width;
            return {fits ? target.x - popup.width : target.Right(), Inside(target.y, popup.height, window.height)};
        }
        case PlacementMode::Top: {
            bool fits = target.y >= popup.height;
            return {Inside(target.x, popup.width, window.width), fits ? target.y - popup.height : target.Bottom()};
        }
        default: {
            bool fits = target.Bottom() + popup.height <= window.height;
            return {Inside(target.x, popup.width, window.width), fits ? target.Bottom() : target.y - popup.height};
        }
    }
}

void PopupExtensions::SetPosition(platform::Popup& popup, const Rect& placementRectangle) {
    auto* window = platform::Window::Current();
    if (!window) return;
    auto target = GetPlacementTarget(popup);
    Rect targetPlace = target ? CompatibilityHelper::GetElementScreenRect(*target) : Rect();
    // The rectangle is relative to the target, or to the window's origin when there is none. An
    // empty one means the whole target.
    Rect beside = placementRectangle.IsEmpty() ? targetPlace : placementRectangle.Offset(targetPlace.Position());
    auto child = popup.Child();
    // Without a child the popup counts as having no size, so just its corner is tested.
    Point place = FindPlace(GetPlacement(popup), beside, child ? child->RenderSize() : Size(), window->Bounds().Size());
    popup.SetHorizontalOffset(place.x);
    popup.SetVerticalOffset(place.y);
}

}  // namespace veltramond::ui
