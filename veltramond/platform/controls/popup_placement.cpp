/*
 * Finds the place for something that opens beside a target. One axis, chosen by the side, goes
 * through PlaceAround, the other starts at the target's edge, and both are then clamped to the
 * bounds.
 */
#include "veltramond/platform/controls/popup_placement.h"

#include <algorithm>

namespace veltramond::platform {

/// In one dimension: behind the target, or before it when that is wanted or the only side with room.
static double PlaceAround(double start, double end, double length, bool isBefore, double least, double most) {
    double roomBefore = start - least;
    double roomBehind = most - end;
    // With bounds 0 to 150, a target from 100 to 120 and length 50, there is room for 30 behind
    // and 100 before, so it goes to 50.
    if (isBefore && length > roomBefore && roomBehind > roomBefore) isBefore = false;
    if (!isBefore && length > roomBehind && roomBefore > roomBehind) isBefore = true;
    return isBefore ? start - length : end;
}

Point PlaceBeside(const Rect& target, Size size, PlacementMode side, const Rect& bounds) {
    Point place = target.Position();
    if (side == PlacementMode::Left || side == PlacementMode::Right) {
        place.x = PlaceAround(target.Left(), target.Right(), size.width, side == PlacementMode::Left, bounds.Left(),
                              bounds.Right());
    } else {
        place.y = PlaceAround(target.Top(), target.Bottom(), size.height, side == PlacementMode::Top, bounds.Top(),
                              bounds.Bottom());
    }
    // If it is larger than the bounds, the left or top edge wins.
    return {std::max(bounds.Left(), std::min(place.x, bounds.Right() - size.width)),
            std::max(bounds.Top(), std::min(place.y, bounds.Bottom() - size.height))};
}

}  // namespace veltramond::platform
