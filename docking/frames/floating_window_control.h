#pragma once

#include "docking/frames/window_control.h"

namespace veltramond::docking {

/// The frame of a floating dock host, on the canvas of the dock site. Fades when it has not been active for a while.
class FloatingWindowControl : public WindowControl {
    CLASS(FloatingWindowControl, WindowControl)
public:
    /// Waits anew.
    void ResetFade();
};

/// What stands for windows that are being dragged and still have their old place.
class FloatPreview : public platform::Control {
    CLASS(FloatPreview, platform::Control)
};

}  // namespace veltramond::docking
