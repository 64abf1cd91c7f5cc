#pragma once

#include "docking/layout/hierarchy.h"
#include "platform/elements/grid.h"

#include <optional>

namespace veltramond::docking {

/// Where the windows will go when they are dropped now.
struct DockGuideTargetResult {
    Ref<platform::Control> dockGuide;
    Ref<IDragDockTarget> target;
    /// As tabs without one.
    std::optional<Side> side;

    bool operator==(const DockGuideTargetResult&) const = default;
};

/// The guides over a dock host while something is dragged over it, and the preview of the drop.
class DockGuidePanel : public platform::Grid {
    CLASS(DockGuidePanel, platform::Grid)
public:
    struct Drag {
        Ref<DockHost> draggedDockHost;
        Ref<DockHost> targetDockHost;
        Size desiredDockSize;
        bool canDock = true;
        bool canAttach = true;
        bool canBecomeDocument = true;
    };

    explicit DockGuidePanel(Drag drag) : drag(std::move(drag)) {}

    /// At a point of the panel.
    void HitTest(Point location);
    const std::optional<DockGuideTargetResult>& TargetResult() const { return targetResult; }

    // What a drop would fill, in coordinates of the dock host
    static Rect GetBoundsForDropOnDockHostSide(const DockHost& dockHost, Side side, Size dockSize);
    static Rect GetBoundsForDropOnNestedContainerSide(const DockHost& dockHost, const platform::FrameworkElement& container,
                                                      Side side, Size dockSize);

private:
    Drag drag;
    std::optional<DockGuideTargetResult> targetResult;
};

}  // namespace veltramond::docking
