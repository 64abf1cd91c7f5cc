/*
 * Works out the offsets that put a popup beside its target. The placement and the target are
 * stored as properties on the popup itself, and setting them moves nothing: SetPosition reads
 * both, so they have to be set before it is called.
 */
#include "veltramond/ui/elements/popup_extensions.h"

#include "veltramond/platform/controls/popup_placement.h"
#include "veltramond/platform/properties/weak_reference.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/window.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

namespace veltramond::ui {

using platform::PlacementMode;

DEFINE_ATTACHED_PROPERTY(PopupExtensions, Placement, PlacementMode::Bottom)

static const platform::DependencyProperty& PlacementTargetProperty() {
    // Registered once, at the first call; later calls get the same property.
    static const auto& property = platform::DependencyProperty::Register(
        u"PlacementTarget", platform::WeakReference::StaticType(), PopupExtensions::StaticType());
    return property;
}

Ref<platform::UIElement> PopupExtensions::GetPlacementTarget(const platform::Popup& popup) {
    auto link = popup.Get<Ref<platform::WeakReference>>(PlacementTargetProperty());
    // Null both when no target was set and when it has gone since.
    return link ? base::As<platform::UIElement>(link->Target()) : nullptr;
}

void PopupExtensions::SetPlacementTarget(platform::Popup& popup, const Ref<platform::UIElement>& target) {
    popup.SetValue(PlacementTargetProperty(), Make<platform::WeakReference>(target));
}

void PopupExtensions::SetPosition(platform::Popup& popup, const Rect& placementRectangle) {
    auto target = GetPlacementTarget(popup);
    // The target's view wins over the current one. Without either, the popup stays where it is.
    auto* view = target && target->View() ? target->View() : platform::ViewContext::Current();
    if (!view) return;
    Rect targetPlace = target ? VisualTreeHelperExtended::PlaceInWindow(*target) : Rect();
    // The rectangle counts from the target's corner. For a target at (100, 50), one at (10, 5)
    // lands at (110, 55).
    Rect beside = placementRectangle.IsEmpty() ? targetPlace : placementRectangle.Offset(targetPlace.Position());
    auto child = popup.Child();
    // This size comes from the last layout, so a child that has had none yet counts as having no
    // extent.
    Size size = child ? child->RenderSize() : Size();
    Point place = platform::PlaceBeside(beside, size, GetPlacement(popup), view->Window().Bounds());
    popup.SetHorizontalOffset(place.x);
    popup.SetVerticalOffset(place.y);
}

}  // namespace veltramond::ui
