/*
 * Gives a control an automation peer that reports a control type text chosen by its creator.
 */
#pragma once

#include "editor/names.h"
#include "platform/automation/framework_element_automation_peer.h"

#include <string>

namespace veltramond::editor {

/// What assistive programs see of the controls in popups.
class PopupAutomationPeer final : public platform::FrameworkElementAutomationPeer {
    CLASS(PopupAutomationPeer, platform::FrameworkElementAutomationPeer)
public:
    PopupAutomationPeer(platform::FrameworkElement& owner, platform::AutomationControlType controlType,
                        std::u16string localizedControlType)
        : FrameworkElementAutomationPeer(owner, controlType), localizedControlType(std::move(localizedControlType)) {}

protected:
    // Replaces the base class's text for the control type. The answer stays the same for the
    // peer's life, since only the constructor sets it.
    std::u16string GetLocalizedControlTypeCore() const override { return localizedControlType; }

private:
    std::u16string localizedControlType;
};

}  // namespace veltramond::editor
