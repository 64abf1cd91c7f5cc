/*
 * Fills the event arguments that are built from a dock host, taking the list of its windows once,
 * at construction.
 */
#include "veltramond/docking/docking_events.h"

#include "veltramond/docking/dock_site.h"

namespace veltramond::docking {

DockingWindowsEventArgs::DockingWindowsEventArgs(const DockHost& dockHost)
    : windows(HierarchyHelper::FindAll<DockingWindow>(dockHost)) {}

// The dragged host must not be null, as the base is built from it first. At the start everything
// supported is also allowed.
DockingWindowsDragOverEventArgs::DockingWindowsDragOverEventArgs(const Ref<DockHost>& draggedDockHost,
                                                                 Ref<IDockTarget> target, DockGuideKinds supported)
    : DockingWindowsEventArgs(*draggedDockHost),
      draggedDockHost(draggedDockHost),
      target(std::move(target)),
      supportedDockGuideKinds(supported),
      allowedDockGuideKinds(supported) {}

Ref<platform::FrameworkElement> FloatingWindowOpeningEventArgs::DockHostChild() const {
    return dockHost ? dockHost->Child() : nullptr;
}

}  // namespace veltramond::docking
