/*
 * Raises ElementSelected on the automation peer of a list's selected container. Nothing happens
 * when no listener exists, no index is selected, or the container or its peer is missing.
 */
#include "veltramond/platform/automation/selection_announcement.h"

#include "veltramond/platform/automation/automation_peer.h"
#include "veltramond/platform/controls/selector.h"

namespace veltramond::platform {

void AnnounceSelectedItem(const Selector& list) {
    int index = list.SelectedIndex();
    auto container = AutomationPeer::ListenerExists() && index >= 0 ? list.ContainerFromIndex(index) : nullptr;
    auto peer = container ? container->GetOrCreateAutomationPeer() : nullptr;
    if (peer) peer->RaiseAutomationEvent(AutomationEvents::ElementSelected);
}

}  // namespace veltramond::platform
