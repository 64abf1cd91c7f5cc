#pragma once

#include "base/clock.h"
#include "platform/elements/ui_element.h"
#include "platform/input/input_event.h"
#include "platform/windows/dispatcher_timer.h"

namespace veltramond::platform {

/// The tap that another one may double. It outlives its pointer, since a finger that comes back is a new one.
struct LastTap {
    base::Clock::Steady time;
    Point position;
    bool canDouble = false;
};

/// Tells taps, double taps and a resting finger from other movements of one pointer.
class TapRecognizer {
public:
    TapRecognizer();

    void OnPressed(const PointerInput& input, const Ref<UIElement>& below);
    void OnMoved(const PointerInput& input);
    /// Raises the tap, if it was one.
    void OnReleased(const PointerInput& input, const Ref<UIElement>& below, LastTap& last);
    void Cancel();

private:
    void OnHeld();

    PointerInput press;
    WeakRef<UIElement> pressed;  // nothing once the movement is no tap any more
    bool isHeld = false;
    DispatcherTimer holdTimer;
    Subscription held;
};

}  // namespace veltramond::platform
