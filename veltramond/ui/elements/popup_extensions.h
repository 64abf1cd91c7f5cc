#pragma once

#include "veltramond/platform/controls/placement_mode.h"
#include "veltramond/platform/properties/property.h"
#include "veltramond/ui/names.h"

namespace veltramond::platform {
class Popup;
class UIElement;
}  // namespace veltramond::platform

namespace veltramond::ui {

/// Places popups beside another element: say once where, then call SetPosition whenever the popup has to move.
class PopupExtensions : public Object {
    CLASS(PopupExtensions, Object)
public:
    ATTACHED_PROPERTY(platform::PlacementMode, Placement)
    /// Held weakly, since the target often owns the popup.
    static Ref<platform::UIElement> GetPlacementTarget(const platform::Popup& popup);
    static void SetPlacementTarget(platform::Popup& popup, const Ref<platform::UIElement>& target);

    /// Puts the popup beside a rectangle of the target; an empty one means the whole target. Where the window ends, the
    /// popup goes to the other side.
    static void SetPosition(platform::Popup& popup, const Rect& placementRectangle);
};

}  // namespace veltramond::ui
