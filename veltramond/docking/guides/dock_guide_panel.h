#pragma once

#include "veltramond/docking/guides/dock_guides.h"
#include "veltramond/platform/elements/grid.h"

namespace veltramond::platform {
class Canvas;
class Geometry;
}  // namespace veltramond::platform

namespace veltramond::docking {

/// Shows where windows would land. Its template draws the geometry.
class DockPreview : public platform::Control {
    CLASS(DockPreview, platform::Control)
public:
    PROPERTY(Ref<platform::Geometry>, Geometry)
};

/// Of what is dragged, as it stands in a layout.
struct DockSize {
    Size wanted;
    Size least;
};

/// The guides over a dock host while something is dragged over it, and the preview of the drop: dock_preview.cpp.
class DockGuidePanel : public platform::Grid {
    CLASS(DockGuidePanel, platform::Grid)
public:
    struct Drag {
        Ref<DockHost> draggedDockHost;
        Ref<DockHost> targetDockHost;
        DockSize dockSize;
        bool canDock = true;
        bool canAttach = true;
        bool canBecomeDocument = true;
    };

    explicit DockGuidePanel(Drag drag);

    const Ref<DockHost>& TargetDockHost() const { return drag.targetDockHost; }
    /// At a point of the panel.
    void HitTest(Point location);
    const std::optional<DockGuideTargetResult>& TargetResult() const { return targetResult; }

    // What a drop would fill, in coordinates of the dock host
    static Rect GetBoundsForDropOnDockHostSide(const DockHost& dockHost, Side side, const DockSize& dockSize);
    static Rect GetBoundsForDropOnNestedContainerSide(const DockHost& dockHost, const platform::FrameworkElement& container,
                                                      Side side, const DockSize& dockSize);

protected:
    void OnConstructed() override;

private:
    // Guides
    void ShowOuterGuides();
    Ref<DockGuideBase> FindGuide(Point location) const;
    Ref<IDragDockTarget> FindContainer(Point location) const;
    std::optional<DockGuideTargetResult> FindTabs(const Ref<IDragDockTarget>& container, Point location) const;
    void SetTargetContainer(const Ref<IDragDockTarget>& value);
    void SetTargetResult(const std::optional<DockGuideTargetResult>& value);
    bool UpdateCross();
    void KeepCrossClear();
    DockGuideKinds AskDockSite(const Ref<IDragDockTarget>& target, DockGuideKinds supported) const;

    // Preview
    struct PreviewShape {
        Point position;
        Ref<platform::Geometry> geometry;
    };
    std::optional<PreviewShape> FindPreview() const;
    void ShowPreview(const std::optional<PreviewShape>& shape);

    struct Fade {
        bool isClosing = false;
        bool scales = false;
        double seconds = 0.2;
    };
    void Animate(platform::Control& control, const Fade& fade) const;

    Drag drag;
    Ref<IDragDockTarget> ignoredTarget;  // where the dragged windows still are
    Ref<platform::Canvas> canvas;
    Ref<DockPreview> preview;
    Ref<DockPreview> fadingPreview;
    bool isPreviewShown = false;
    Ref<DockGuideCross> cross;
    std::vector<Ref<DockGuideBase>> outerGuides;
    Subscription loaded;
    Ref<IDragDockTarget> targetContainer;
    std::optional<DockGuideTargetResult> targetResult;
};

}  // namespace veltramond::docking
