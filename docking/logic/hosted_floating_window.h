#pragma once

#include "docking/logic/floating_window.h"

#include <vector>

namespace veltramond::docking {

/// Shows a floating dock host in a frame on the canvas of its dock site. The canvas owns the frame, and the frame owns this.
class HostedFloatingWindow : public Object, public IFloatingWindow {
    CLASS(HostedFloatingWindow, Object)
public:
    explicit HostedFloatingWindow(const Ref<DockHost>& dockHost) : dockHost(dockHost) {}

    void CancelDragMove() override {}
    Ref<DockHost> GetDockHost() const override { return dockHost.lock(); }
    Point Location() const override;
    void SetLocation(Point value) override;
    void Show(bool snapToScreen, bool showActivated, bool sizeToContent) override;
    Ref<FloatingWindowControl> VisualWindowControl() const override { return window.lock(); }

protected:
    void OnConstructed() override;

private:
    void OnDockHostClosed();

    WeakRef<DockHost> dockHost;
    WeakRef<FloatingWindowControl> window;
    Ref<FloatingWindowControl> unshownWindow;
    Subscription closed;
};

}  // namespace veltramond::docking
