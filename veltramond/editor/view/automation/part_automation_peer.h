#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/platform/automation/framework_element_automation_peer.h"

#include <string>

namespace veltramond::editor {

/// What assistive programs see of a part of the editor that has its own name for what it is.
class PartAutomationPeer : public platform::FrameworkElementAutomationPeer {
    CLASS(PartAutomationPeer, platform::FrameworkElementAutomationPeer)
public:
    PartAutomationPeer(platform::FrameworkElement& owner, platform::AutomationControlType controlType,
                       std::u16string localizedControlType)
        : FrameworkElementAutomationPeer(owner, controlType), localizedControlType(std::move(localizedControlType)) {}

protected:
    std::u16string GetLocalizedControlTypeCore() const override { return localizedControlType; }

private:
    std::u16string localizedControlType;
};

}  // namespace veltramond::editor
