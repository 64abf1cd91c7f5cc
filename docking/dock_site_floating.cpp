/*
 * Creates floating dock hosts and their windows, and shows the windows as children of
 * adornmentHost. A host is first made or found by its id, then given a location, then wrapped in a
 * HostedFloatingWindow. Adding and removing windows does nothing while there is no adornmentHost.
 */
#include "docking/dock_site.h"
#include "docking/frames/floating_window_control.h"
#include "docking/layout/tool_window_container.h"
#include "docking/logic/hosted_floating_window.h"
#include "platform/elements/canvas.h"

#include <algorithm>
#include <cmath>

namespace veltramond::docking {

Ref<docking::DockHost> DockSite::CreateFloatingDockHost() {
    auto dockHost = Make<docking::DockHost>();
    floatingDockHosts.Add(dockHost);
    dockHost->SetDockSite(this);
    return dockHost;
}

Ref<docking::DockHost> DockSite::CreateOrFindFloatingDockHost(const base::Guid& uniqueId) {
    auto isWanted = [&](const auto& dockHost) { return dockHost->UniqueId() == uniqueId; };
    auto found = std::ranges::find_if(floatingDockHosts, isWanted);
    // An empty id matches nothing: each such call makes a new host, which is not given that id.
    if (uniqueId != base::Guid() && found != floatingDockHosts.end()) return *found;
    auto dockHost = CreateFloatingDockHost();
    if (uniqueId != base::Guid()) dockHost->SetUniqueId(uniqueId);
    return dockHost;
}

/// In the middle, or over what it is torn from.
Ref<IFloatingWindow> DockSite::CreateFloatingWindow(const Ref<docking::DockHost>& dockHost,
                                                    platform::Control* targetOverlayControl, Point overlayDelta, bool) {
    if (targetOverlayControl && adornmentHost) {
        // Maps the control's top left corner into adornmentHost, the space in which floating
        // locations are measured.
        auto place = targetOverlayControl->TransformToVisual(adornmentHost.get()).Transform({}) + overlayDelta;
        dockHost->SetFloatingWindowLocation(place);
        // The window also takes the size of the control it covers.
        dockHost->SetFloatingWindowSize(targetOverlayControl->RenderSize());
    } else if (!dockHost->FloatingWindowLocation() && adornmentHost) {
        // Rounds to whole units and never goes below zero: a length of 300 in a room of 1000 gives
        // 350, in a room of 200 it gives 0 instead of -50.
        auto center = [](double room, double length) { return std::max(0.0, std::nearbyint((room - length) / 2)); };
        dockHost->SetFloatingWindowLocation(
            Point(center(adornmentHost->ActualWidth(), dockHost->FloatingWindowSize().width),
                  center(adornmentHost->ActualHeight(), dockHost->FloatingWindowSize().height)));
    }
    return Make<HostedFloatingWindow>(dockHost);
}

void DockSite::AddHostedFloatingWindow(const Ref<FloatingWindowControl>& window) {
    // The check makes a repeated call harmless, as a window is added only once.
    if (adornmentHost && !adornmentHost->Children().Contains(*window)) adornmentHost->Children().Add(window);
}

void DockSite::RemoveHostedFloatingWindow(const Ref<FloatingWindowControl>& window) {
    if (adornmentHost) adornmentHost->Children().Remove(*window);
}

}  // namespace veltramond::docking
