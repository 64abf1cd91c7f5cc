#pragma once

#include "veltramond/base/type.h"

namespace veltramond::platform {

/// Where something opens that belongs to an element: on one of its sides, or at the pointer.
enum class PlacementMode { Bottom = 2, Right = 4, Mouse = 7, Left = 9, Top = 10 };

}  // namespace veltramond::platform

ENUMERATION(veltramond::platform::PlacementMode, u"PlacementMode", {u"Bottom", 2}, {u"Right", 4}, {u"Mouse", 7},
            {u"Left", 9}, {u"Top", 10})
