#pragma once

#include "veltramond/platform/drawing/rect.h"

#include <span>
#include <vector>

namespace veltramond::plotting {

/// A smooth curve through points: from each it leaves in parallel to the line between its neighbours.
class CanonicalSpline {
public:
    /// Bends the way from one point to the next.
    struct Segment {
        platform::Point controlPoint1;
        platform::Point controlPoint2;
        platform::Point end;
    };

    /// The curves from the first point on; one fewer than there are points.
    static std::vector<Segment> CreateSegments(std::span<const platform::Point> points);
};

}  // namespace veltramond::plotting
