#pragma once

#include "veltramond/platform/elements/ui_element.h"
#include "veltramond/platform/input/input_event.h"
#include "veltramond/platform/input/tap_counter.h"
#include "veltramond/platform/windows/dispatcher_timer.h"

namespace veltramond::platform {

/// Tells taps, double taps and a resting finger from other movements of one pointer.
class TapRecognizer {
public:
    TapRecognizer();

    void OnPressed(const PointerInput& input, const Ref<UIElement>& below);
    void OnMoved(const PointerInput& input);
    /// Raises the tap, if it was one. The counter outlives the pointer, since a finger that comes back is a new one.
    void OnReleased(const PointerInput& input, const Ref<UIElement>& below, TapCounter& taps);
    void Cancel();
    /// Whether a finger has rested, and is where it was.
    bool IsHeld() const { return isHeld && !pressed.expired(); }

private:
    void OnHeld();

    PointerInput press;
    WeakRef<UIElement> pressed;  // nothing once the movement is no tap any more
    bool isHeld = false;
    DispatcherTimer holdTimer;
    Subscription held;
};

}  // namespace veltramond::platform
