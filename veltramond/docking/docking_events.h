#pragma once

#include "veltramond/docking/docking_types.h"
#include "veltramond/docking/layout/hierarchy.h"
#include "veltramond/ui/data/event_args.h"

#include <optional>
#include <vector>

namespace veltramond::ui {
class InputPointerEventArgs;
}

namespace veltramond::docking {

// What the dock site's events carry. Handlers get them by reference: what they change is what happens.

struct DockingWindowEventArgs : ui::CancelableEventArgs {
    Ref<DockingWindow> window;
};

struct DockingWindowsEventArgs : ui::CancelableEventArgs {
    DockingWindowsEventArgs() = default;
    explicit DockingWindowsEventArgs(std::vector<Ref<DockingWindow>> windows) : windows(std::move(windows)) {}
    /// All windows of the host.
    explicit DockingWindowsEventArgs(const DockHost& dockHost);

    std::vector<Ref<DockingWindow>> windows;
};

struct DockingWindowsAutoHidingEventArgs : DockingWindowsEventArgs {
    using DockingWindowsEventArgs::DockingWindowsEventArgs;
    Side side = Side::Right;
};

struct DockingWindowsDragOverEventArgs : DockingWindowsEventArgs {
    DockingWindowsDragOverEventArgs(const Ref<DockHost>& draggedDockHost, Ref<IDockTarget> target, DockGuideKinds supported);

    Ref<DockHost> draggedDockHost;
    Ref<IDockTarget> target;
    DockGuideKinds supportedDockGuideKinds;
    /// Handlers may take kinds away.
    DockGuideKinds allowedDockGuideKinds;
};

struct DockingWindowDefaultLocationEventArgs : DockingWindowEventArgs {
    DockingWindowState state = DockingWindowState::Docked;
    // For the handlers to set.
    Ref<IDockTarget> target;
    std::optional<Side> side;
    bool shouldFloat = false;
    std::optional<Point> floatingLocation;
};

struct DockingMenuEventArgs : DockingWindowEventArgs {
    DockingMenuKind kind = DockingMenuKind::Unknown;
    Ref<platform::MenuFlyout> menu;
};

struct FloatingWindowOpeningEventArgs {
    Ref<DockHost> dockHost;
    Size size;
    /// What the window is about to show.
    Ref<platform::FrameworkElement> DockHostChild() const;
};

}  // namespace veltramond::docking
