/*
 * Shows a tip by putting it into a new popup when IsOpen turns true, and takes it out again when
 * it turns false. Opening notes where the pointer is and hands the popup FindPlace, which sets the
 * tip beside that point or beside the target. A changed placement or offset is passed on to the
 * popup that is open.
 */
#include "veltramond/platform/controls/tool_tip.h"

#include "veltramond/platform/automation/control_automation_peers.h"
#include "veltramond/platform/controls/popup_placement.h"
#include "veltramond/platform/windows/dispatcher_timer.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/window.h"

namespace veltramond::platform {

DEFINE_PROPERTY(ToolTip, IsOpen, false, Affects::Nothing, &ToolTip::OnIsOpenChanged)
DEFINE_PROPERTY(ToolTip, PlacementTarget, nullptr)
DEFINE_PROPERTY(ToolTip, Placement, PlacementMode::Mouse, Affects::Nothing, &ToolTip::Place)
DEFINE_PROPERTY(ToolTip, HorizontalOffset, 0.0, Affects::Nothing, &ToolTip::Place)
DEFINE_PROPERTY(ToolTip, VerticalOffset, 0.0, Affects::Nothing, &ToolTip::Place)

Ref<FrameworkElement> ToolTip::Target() const {
    auto target = PlacementTarget();
    return target ? target : owner.lock();
}

void ToolTip::OnIsOpenChanged() {
    if (IsOpen()) {
        Open();
    } else {
        Close();
    }
}

void ToolTip::Open() {
    auto target = Target();
    auto* view = target ? target->View() : nullptr;
    if (!view) view = ViewContext::Current();
    // Noted once: later placing goes by this point, even when the pointer has moved on.
    if (view) openedAt = view->CoreWindow().PointerPosition();
    auto opening = Make<Popup>();
    opening->SetIsHitTestVisible(false);
    opening->SetChild(RefTo(this));
    opening->SetPlacement([this](Size size) { return FindPlace(size); });
    // The member is weak, so the local reference has to keep the popup alive until it is open.
    popup = opening;
    opening->OpenFor(target.get());
}

void ToolTip::Close() {
    auto closing = popup.lock();
    if (!closing) return;
    closing->SetIsOpen(false);
    // Taken out, so that the next opening can give the tip to another popup.
    closing->SetChild(nullptr);
}

void ToolTip::Place() {
    if (auto shownIn = popup.lock()) shownIn->FollowPlace();
}

Point ToolTip::FindPlace(Size size) const {
    if (!View()) return {};
    auto target = Target();
    // A target that is missing or in no view also leads to the pointer. Opened at (100, 50), the
    // tip then stands beside a strip without width from y 50 to 70.
    bool isAtPointer = Placement() == PlacementMode::Mouse || !target || !target->View();
    // The pointer's picture hides what lies right below its tip.
    Rect beside = isAtPointer ? Rect(openedAt, Size(0, 20))
                              : target->TransformToVisual(nullptr).TransformBounds(Rect({}, target->RenderSize()));
    beside.x += HorizontalOffset();
    beside.y += VerticalOffset();
    return PlaceBeside(beside, size, Placement(), View()->Window().Bounds());
}

Ref<AutomationPeer> ToolTip::OnCreateAutomationPeer() {
    return Make<LabelAutomationPeer>(*this, AutomationControlType::ToolTip);
}

}  // namespace veltramond::platform
