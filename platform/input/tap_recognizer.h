#pragma once

#include "base/clock.h"
#include "platform/elements/ui_element.h"
#include "platform/input/input_event.h"
#include "platform/windows/dispatcher_timer.h"

namespace veltramond::platform {

/// Tells taps, double taps and a resting finger from other movements of one pointer.
class TapRecognizer {
public:
    TapRecognizer();

    void OnPressed(const PointerInput& input, const Ref<UIElement>& below);
    void OnMoved(const PointerInput& input);
    /// Raises the tap, if it was one.
    void OnReleased(const PointerInput& input, const Ref<UIElement>& below);
    void Cancel();

private:
    void OnHeld();

    PointerInput press;
    WeakRef<UIElement> pressed;  // nothing once the movement is no tap any more
    bool isHeld = false;
    DispatcherTimer holdTimer;
    Subscription held;

    base::Clock::Steady lastTapTime;
    Point lastTapPosition;
    bool canDouble = false;
};

}  // namespace veltramond::platform
