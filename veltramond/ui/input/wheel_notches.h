#pragma once

#include "veltramond/ui/input/input_event_args.h"

namespace veltramond::ui {

/// Counts in whole notches. Touchpads and fine wheels send each of them in many small turns.
class WheelNotches {
public:
    /// How many this turn completes: positive away from the user. Turning back begins anew.
    int Add(int delta) {
        if ((delta > 0) != (gathered > 0)) gathered = 0;
        gathered += delta;
        int notches = gathered / InputPointerWheelEventArgs::SingleUnitDelta;
        gathered %= InputPointerWheelEventArgs::SingleUnitDelta;
        return notches;
    }

private:
    int gathered = 0;
};

}  // namespace veltramond::ui
