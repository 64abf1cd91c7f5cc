#pragma once

#include "veltramond/charts/names.h"
#include "veltramond/plotting/line_series_point_manager.h"

#include <optional>

namespace veltramond::charts {

/// The way of a line, as far as it comes near the plot. What lies further away runs along an edge that nobody sees.
class PlotLine {
public:
    PlotLine(plotting::XYSeriesLineKind lineKind, const Rect& surroundings)
        : manager(lineKind), isStraight(lineKind == plotting::XYSeriesLineKind::Normal), surroundings(surroundings) {}

    void AddPoint(Point point, double bottom);
    void AddGap();

    Ref<platform::Geometry> CreateLine(double offset) const { return manager.CreateLine(offset); }
    Ref<platform::Geometry> CreateArea() const { return manager.CreateArea(); }

private:
    struct Stop {
        Point point;
        double bottom;
    };
    void Add(const Stop& stop);
    /// Where the way to the next point crosses an edge.
    void AddCrossings(const Stop& from, const Stop& to);

    plotting::LineSeriesPointManager manager;
    bool isStraight;
    Rect surroundings;
    std::optional<Stop> former;
};

}  // namespace veltramond::charts
