#pragma once

#include "veltramond/platform/input/pointer_events.h"

namespace veltramond::platform {

/// How far fingers have moved, spread or drawn together.
struct ManipulationDelta {
    Point translation;
    double scale = 1;
};

/// A touch that moves an element: what ManipulationStarting and ManipulationCompleted tell.
class ManipulationRoutedEventArgs : public RoutedEventArgs {
    CLASS(ManipulationRoutedEventArgs, RoutedEventArgs)
public:
    using RoutedEventArgs::RoutedEventArgs;

    platform::PointerDeviceType PointerDeviceType() const { return platform::PointerDeviceType::Touch; }
};

class ManipulationDeltaRoutedEventArgs : public ManipulationRoutedEventArgs {
    CLASS(ManipulationDeltaRoutedEventArgs, ManipulationRoutedEventArgs)
public:
    ManipulationDeltaRoutedEventArgs(const Ref<UIElement>& originalSource, ManipulationDelta delta, bool isInertial)
        : ManipulationRoutedEventArgs(originalSource), delta(delta), isInertial(isInertial) {}

    const ManipulationDelta& Delta() const { return delta; }
    bool IsInertial() const { return isInertial; }

private:
    ManipulationDelta delta;
    bool isInertial;
};

/// The fingers have left while moving: handlers say how fast the movement ends.
class ManipulationInertiaStartingRoutedEventArgs : public ManipulationRoutedEventArgs {
    CLASS(ManipulationInertiaStartingRoutedEventArgs, ManipulationRoutedEventArgs)
public:
    using ManipulationRoutedEventArgs::ManipulationRoutedEventArgs;

    /// In pixels per square millisecond.
    double desiredDeceleration = 0.00096;
};

}  // namespace veltramond::platform
