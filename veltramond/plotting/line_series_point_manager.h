#pragma once

#include "veltramond/plotting/names.h"
#include "veltramond/plotting/series_kinds.h"

#include <vector>

namespace veltramond::plotting {

/// Collects the points of a line on their way to the screen, and makes the outlines of the line and of the area below it.
class LineSeriesPointManager {
public:
    explicit LineSeriesPointManager(XYSeriesLineKind lineKind) : lineKind(lineKind) {}

    /// The area reaches down to `bottom`: the baseline, or the series that this one stands on.
    void AddPoint(Point point, double bottom);
    /// Ends the line. It begins anew with the next point.
    void AddGap();

    // For the Data of a Path. Null when there is nothing to see.
    /// Moved down by this much: half a pixel makes a line of odd thickness sharp. A point that stands alone is a dot of this
    /// size, or nothing.
    Ref<platform::Geometry> CreateLine(double offset = 0.5, double dotSize = 0) const;
    /// One that stands alone is a dot of this size, or nothing.
    Ref<platform::Geometry> CreateArea(double dotSize = 0) const;

private:
    struct Run {
        std::vector<Point> points;
        std::vector<Point> bottoms;
    };

    XYSeriesLineKind lineKind;
    std::vector<Run> runs;
    bool isRunOpen = false;
};

}  // namespace veltramond::plotting
