#pragma once

#include "veltramond/base/clock.h"
#include "veltramond/platform/elements/ui_element.h"
#include "veltramond/platform/input/input_event.h"
#include "veltramond/platform/windows/dispatcher_timer.h"

#include <map>

namespace veltramond::platform {

/// Tells an element how fingers on it move together and apart, and lets the movement run out when they leave.
class ManipulationRecognizer {
public:
    ManipulationRecognizer();

    void OnPressed(const PointerInput& input, const Ref<UIElement>& below);
    void OnMoved(const PointerInput& input);
    void OnReleased(const PointerInput& input);

private:
    /// Where the fingers are: their middle, and how far they lie from it.
    struct Grip {
        Point center;
        double spread = 0;
    };

    Grip FindGrip() const;
    void MoveTo(const Grip& next);
    void Report(ManipulationDelta delta, bool isInertial);
    void StartInertia();
    void Coast();
    void Complete();

    std::map<uint32_t, Point> fingers;
    WeakRef<UIElement> source;
    Grip grip;
    bool hasMoved = false;

    // In pixels per millisecond, as of the last movement.
    Point velocity;
    base::Clock::Steady lastMove;
    double deceleration = 0;
    DispatcherTimer coastTimer;
    Subscription coasting;
};

}  // namespace veltramond::platform
