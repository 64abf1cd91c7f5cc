#pragma once

#include "veltramond/docking/frames/window_control.h"

#include <vector>

namespace veltramond::docking {

/// Pulls the edges of a window to those of the others around it when they come near.
class MagnetismHelper {
public:
    struct Settings {
        double gapDistance = 1;
        /// 0 switches it off.
        double snapDistance = 5;
    };

    static Rect GetMagneticMoveLocation(const Settings& settings, const std::vector<const IBoundsProvider*>& windows,
                                        const IBoundsProvider& sourceWindow, const Rect& sourceBounds);
    /// Where the dragged edge goes.
    static double GetMagneticResizeLocation(const Settings& settings, const std::vector<const IBoundsProvider*>& windows,
                                            const IBoundsProvider& sourceWindow, const Rect& sourceBounds, double location,
                                            Side side);
    /// Moves a window so that a part of it lies in the area.
    static Rect SnapToBounds(const Rect& bounds, const Rect& workingArea, double thresholdLength);
};

}  // namespace veltramond::docking
