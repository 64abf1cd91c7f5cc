#pragma once

#include "veltramond/platform/controls/placement_mode.h"
#include "veltramond/platform/drawing/rect.h"

namespace veltramond::platform {

/// Where something goes that opens beside a rectangle: on the wanted side, or on the opposite one when only that has room,
/// and moved along until it lies inside the bounds. Starts at the rectangle's left or top edge. For Mouse the rectangle is
/// that of the pointer.
Point PlaceBeside(const Rect& target, Size size, PlacementMode side, const Rect& bounds);

}  // namespace veltramond::platform
