#pragma once

#include "veltramond/docking/layout/dock_host.h"

namespace veltramond::docking {

/// A floating dock host as a window: it ties the host to a frame, and keeps the two in step.
class IFloatingWindow {
    INTERFACE(IFloatingWindow)
public:
    virtual ~IFloatingWindow() = default;
    /// Ends a drag without dropping anything.
    virtual void CancelDragMove() = 0;
    virtual Ref<DockHost> GetDockHost() const = 0;
    /// Of the upper left corner, on the canvas.
    virtual Point Location() const = 0;
    virtual void SetLocation(Point value) = 0;
    virtual void Show(bool snapToScreen, bool showActivated, bool sizeToContent) = 0;
    virtual Ref<FloatingWindowControl> VisualWindowControl() const = 0;
};

}  // namespace veltramond::docking
