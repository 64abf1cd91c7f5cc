#pragma once

#include "veltramond/base/clock.h"
#include "veltramond/platform/input/pointer_events.h"

namespace veltramond::platform {

/// Counts taps or presses that follow each other quickly at one place: a double click is the second one.
class TapCounter {
public:
    struct Tap {
        Point position;
        base::Clock::Steady time;
    };
    /// The longest time between the two of a double tap, in milliseconds.
    static constexpr int DoubleTapTime = 500;
    static bool IsDouble(const Tap& first, const Tap& second, PointerDeviceType device);

    /// Answers how many in a row there are now.
    int Add(Point position, PointerDeviceType device);
    /// The same for a press, at its place in an element, or in the window for null.
    int Add(const PointerRoutedEventArgs& press, const UIElement* relativeTo) {
        return Add(press.GetPosition(relativeTo), press.Pointer().pointerDeviceType);
    }
    /// The next one is a first one again.
    void Clear() { count = 0; }

private:
    Tap last;
    int count = 0;
};

}  // namespace veltramond::platform
