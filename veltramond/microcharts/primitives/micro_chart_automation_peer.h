#pragma once

#include "veltramond/microcharts/names.h"
#include "veltramond/platform/automation/framework_element_automation_peer.h"

namespace veltramond::microcharts {

/// Assistive programs see a micro chart as one element without parts.
class MicroChartAutomationPeer : public platform::FrameworkElementAutomationPeer {
    CLASS(MicroChartAutomationPeer, platform::FrameworkElementAutomationPeer)
public:
    using FrameworkElementAutomationPeer::FrameworkElementAutomationPeer;

protected:
    std::vector<Ref<platform::AutomationPeer>> GetChildrenCore() const override { return {}; }
};

}  // namespace veltramond::microcharts
