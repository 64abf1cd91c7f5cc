#include "veltramond/plotting/canonical_spline.h"

#include <algorithm>
#include <cmath>

namespace veltramond::plotting {

using platform::Point;

/// How far a curve goes straight on at a point between these neighbours, on its way across a width.
static Point Reach(Point before, Point after, double width) {
    constexpr double Tension = 0.4;
    Point reach = {(after.x - before.x) * Tension / 3, (after.y - before.y) * Tension / 3};
    // Next to a much longer way it would run past its end, and back again.
    double part = std::abs(reach.x) > width ? width / std::abs(reach.x) : 1;
    return {reach.x * part, reach.y * part};
}

std::vector<CanonicalSpline::Segment> CanonicalSpline::CreateSegments(std::span<const Point> points) {
    std::vector<Segment> segments;
    for (size_t i = 1; i < points.size(); ++i) {
        Point start = points[i - 1];
        Point end = points[i];
        double width = std::abs(end.x - start.x);
        segments.push_back({start + Reach(points[i < 2 ? 0 : i - 2], end, width),
                            end - Reach(start, points[std::min(i + 1, points.size() - 1)], width), end});
    }
    return segments;
}

}  // namespace veltramond::plotting
