/*
 * Gives pickers their automation peer, a pane, and lets them close the popup they sit in.
 */
#include "veltramond/editboxes/pickers/picker_base.h"

#include "veltramond/editboxes/boxes/edit_box_automation_peers.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

namespace veltramond::editboxes {

Ref<platform::AutomationPeer> PickerBase::OnCreateAutomationPeer() {
    return Make<NamedControlAutomationPeer>(*this, platform::AutomationControlType::Pane);
}

// Looks the popup up anew on each call, so a picker keeps no reference to it.
void PickerBase::ClosePopup() const {
    if (auto* popup = ui::VisualTreeHelperExtended::GetAncestorPopup(*this))
        popup->ChangeValue(platform::Popup::IsOpenProperty(), false);
}

}  // namespace veltramond::editboxes
