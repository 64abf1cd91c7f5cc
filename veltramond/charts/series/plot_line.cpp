/*
 * Passes the points of a line on to manager, kept within the surroundings, so that far-off values
 * give no huge coordinates. For straight lines, the places where a segment crosses an edge are
 * added first.
 */
#include "veltramond/charts/series/plot_line.h"

#include <algorithm>
#include <vector>

namespace veltramond::charts {

void PlotLine::AddPoint(Point point, double bottom) {
    Stop stop{point, bottom};
    // Clamping alone would change the slope of a segment that leaves the surroundings. The
    // crossings lie on the straight connection, so they suit straight lines only.
    if (former && isStraight) AddCrossings(*former, stop);
    Add(stop);
    former = stop;
}

void PlotLine::AddGap() {
    manager.AddGap();
    // No crossings may be sought across a gap.
    former.reset();
}

void PlotLine::Add(const Stop& stop) {
    manager.AddPoint({std::clamp(stop.point.x, surroundings.x, surroundings.Right()),
                      std::clamp(stop.point.y, surroundings.y, surroundings.Bottom())},
                     std::clamp(stop.bottom, surroundings.y, surroundings.Bottom()));
}

void PlotLine::AddCrossings(const Stop& from, const Stop& to) {
    if (surroundings.Contains(from.point) && surroundings.Contains(to.point)) return;
    std::vector<double> crossings;
    auto cross = [&](double start, double end, double edge) {
        // Equal start and end never pass, which rules out a division by zero. From 10 to 30, edge
        // 15 lies at 0.25.
        if ((start < edge) != (end < edge)) crossings.push_back((edge - start) / (end - start));
    };
    cross(from.point.x, to.point.x, surroundings.x);
    cross(from.point.x, to.point.x, surroundings.Right());
    cross(from.point.y, to.point.y, surroundings.y);
    cross(from.point.y, to.point.y, surroundings.Bottom());
    // Found edge by edge, but needed in the order of travel.
    std::ranges::sort(crossings);
    auto between = [](double start, double end, double part) { return start + (end - start) * part; };
    for (double part : crossings) {
        Add({{between(from.point.x, to.point.x, part), between(from.point.y, to.point.y, part)},
             between(from.bottom, to.bottom, part)});
    }
}

}  // namespace veltramond::charts
