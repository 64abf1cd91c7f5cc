#pragma once

#include "veltramond/platform/controls/placement_mode.h"
#include "veltramond/platform/elements/content_control.h"

namespace veltramond::platform {

class Popup;

/// A small explanation that appears beside an element while the pointer rests on it. The pointer passes through it.
class ToolTip : public ContentControl {
    CLASS(ToolTip, ContentControl)
public:
    /// Opened and closed by ToolTipService, or by code.
    PROPERTY(bool, IsOpen)
    /// Without one it opens at the pointer.
    PROPERTY(Ref<FrameworkElement>, PlacementTarget)
    PROPERTY(PlacementMode, Placement)
    PROPERTY(double, HorizontalOffset)
    PROPERTY(double, VerticalOffset)

    /// The element that the tip belongs to; counts when there is no PlacementTarget.
    void SetOwner(FrameworkElement& element) { owner = WeakRefTo(&element); }

protected:
    Ref<AutomationPeer> OnCreateAutomationPeer() override;

private:
    void OnIsOpenChanged();
    void Open();
    void Close();
    void Place();
    Point FindPlace(Size size) const;
    Ref<FrameworkElement> Target() const;

    WeakRef<Popup> popup;  // the window holds it while it is open
    WeakRef<FrameworkElement> owner;
    Point openedAt;  // where the pointer was
};

}  // namespace veltramond::platform
