#pragma once

#include "veltramond/docking/guides/dock_guide_panel.h"
#include "veltramond/docking/logic/floating_window.h"
#include "veltramond/platform/input/key_events.h"

#include <optional>
#include <vector>

namespace veltramond::docking {

/// One drag of one floating window: it finds the dock host under the pointer, shows the guides there, and docks the windows
/// where they are dropped.
///
/// Control hides the guides and lets the window float wherever it is dropped, Shift aims at the next of several nested dock
/// hosts, Escape puts everything back.
class WindowDragProcessor : public Object {
    CLASS(WindowDragProcessor, Object)
public:
    WindowDragProcessor(docking::DockSite& dockSite, const Ref<IFloatingWindow>& draggedFloatingWindow);

    void Start();
    /// To a point of the dock site.
    void NotifyMove(Point location);
    /// Answers whether the windows are docked now.
    bool Stop(bool allowTargetDrop);
    void Cancel();

    const Ref<IFloatingWindow>& DraggedFloatingWindow() const { return floatingWindow; }
    const Ref<DockHost>& TargetDockHost() const { return targetDockHost; }
    bool HasTarget() const { return isTargetDropEnabled && dockGuidePanel && dockGuidePanel->TargetResult(); }
    Event<WindowDragProcessor&, std::nullptr_t>& TargetResultChanged() { return targetResultChanged; }

private:
    /// A dock host that can be seen, and the frame that it stands in; null for the one in the middle of its dock site.
    struct Place {
        Ref<DockHost> dockHost;
        Ref<FloatingWindowControl> window;
    };
    std::vector<Place> FindPlaces() const;
    Ref<DockHost> FindTargetDockHost(Point location) const;
    bool CanDragTo(const DockHost& target) const;
    void SetTargetDockHost(const Ref<DockHost>& value);
    DockSize FindDockSize() const;

    void OpenDockGuides(Point location);
    void CloseDockGuides();
    void HitTestDockGuides(Point location);
    void UpdateDockGuideVisibility();
    void AdjustDockSizeForTarget(const DockGuideTargetResult& result);

    void OnKeyChanged(platform::KeyRoutedEventArgs& arguments, bool isDown);

    docking::DockSite& dockSite;
    Ref<IFloatingWindow> floatingWindow;
    Ref<DockHost> draggedDockHost;
    Point originalLocation;
    DockSize dockSize;

    // What all dragged windows allow
    bool canAttach = true;
    bool canBecomeDocument = true;
    bool canDock = true;
    bool canDockToFloatingDockHostsWithWorkspaces = true;
    bool canDragToLinkedDockSites = true;

    Ref<DockHost> targetDockHost;
    Ref<DockGuidePanel> dockGuidePanel;
    WeakRef<docking::DockSite> dockGuidePanelDockSite;
    bool isControlKeyDown = false;
    bool isShiftKeyDown = false;
    bool isTargetDropEnabled = true;
    std::vector<Subscription> keys;
    Event<WindowDragProcessor&, std::nullptr_t> targetResultChanged;
};

}  // namespace veltramond::docking
