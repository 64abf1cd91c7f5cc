#pragma once

#include "veltramond/platform/drawing/thickness.h"

#include <algorithm>

namespace veltramond::plotting {

class ThicknessHelper {
public:
    /// The room that both need, side by side.
    static platform::Thickness Max(const platform::Thickness& first, const platform::Thickness& second) {
        return {std::max(first.left, second.left), std::max(first.top, second.top), std::max(first.right, second.right),
                std::max(first.bottom, second.bottom)};
    }
};

}  // namespace veltramond::plotting
