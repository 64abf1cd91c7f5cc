#pragma once

#include "veltramond/docking/logic/floating_window.h"
#include "veltramond/ui/input/input_adapter.h"

#include <vector>

namespace veltramond::docking {

/// Shows a floating dock host in a frame on the canvas of its dock site, and drags it with the pointer. The canvas owns the
/// frame, and the frame owns this.
class HostedFloatingWindow : public Object, public IFloatingWindow {
    CLASS(HostedFloatingWindow, Object)
public:
    explicit HostedFloatingWindow(const Ref<DockHost>& dockHost);

    void CancelDragMove() override { EndDrag(false); }
    Ref<DockHost> GetDockHost() const override { return dockHost.lock(); }
    Point Location() const override;
    void SetLocation(Point value) override;
    void Show(bool snapToScreen, bool showActivated, bool sizeToContent) override;
    Ref<FloatingWindowControl> VisualWindowControl() const override { return window.lock(); }

protected:
    void OnConstructed() override;
    virtual void UpdateWindowContent(FloatingWindowControl& frame, const Ref<DockHost>& host);
    virtual void UpdateWindowChrome(FloatingWindowControl& frame, const DockHost& host);
    virtual void OnTargetResultChanged() {}
    /// The drag has ended and nothing is docked.
    virtual void OnDropWithNoTarget(bool /*allowTargetDrop*/) {}

    /// Of the dock site, which keeps it.
    WeakRef<WindowDragProcessor> dragProcessor;  // while the window is dragged

private:
    void FollowDockHost(const Ref<DockHost>& host);
    void FollowWindow(const Ref<FloatingWindowControl>& frame, const Ref<DockHost>& host);
    void UpdateChrome();
    void OnDockHostClosed();
    void OnWindowLocationChanged();
    void OnWindowStateChanged();
    void OnDockSiteResized();
    void UpdateMinSize();
    /// Asks how large the window is to be that is about to open.
    void ApplySizeRestriction();
    void SnapToScreen();

    void OnDragMoveRequested(const DockHostDragMoveRequestedEventArgs& arguments);
    void StartDrag(const ui::InputPointerEventArgs& arguments);
    void OnDragMoved(const ui::InputPointerEventArgs& arguments);
    void EndDrag(bool allowTargetDrop);

    WeakRef<DockHost> dockHost;
    WeakRef<FloatingWindowControl> window;
    Ref<FloatingWindowControl> unshownWindow;
    std::vector<Subscription> subscriptions;
    Subscription dockSiteResized;

    // While the window is dragged
    Ref<ui::InputAdapter> adapter;
    std::vector<Subscription> dragSubscriptions;
    Point windowPointerOffset;
};

/// Shows where windows would float that still have their old places.
class HostedTransientFloatingWindow : public HostedFloatingWindow {
    CLASS(HostedTransientFloatingWindow, HostedFloatingWindow)
public:
    using HostedFloatingWindow::HostedFloatingWindow;

protected:
    void UpdateWindowContent(FloatingWindowControl& frame, const Ref<DockHost>& host) override;
    void UpdateWindowChrome(FloatingWindowControl& frame, const DockHost& host) override;
    void OnTargetResultChanged() override;
    void OnDropWithNoTarget(bool allowTargetDrop) override;
};

}  // namespace veltramond::docking
