#pragma once

#include "veltramond/charts/pies/pie_rings.h"

#include <utility>
#include <vector>

namespace veltramond::charts {

/// Where a pie stands in its chart.
struct PiePlace {
    Point center;
    double radius = 0;

    /// `turn` is the way around the pie from the top on, from 0 to 1.
    Point At(double turn, double distance) const;
};

/// The text of one slice. It stands inside the slice, or in a column beside the pie.
struct PieLabel {
    const PieSliceInfo* slice;
    Size size;
    bool isInside;
    bool isKeptInside = false;  // or else hidden
    double innerRadius = 0;
    double outerRadius = 0;

    Rect bounds = {};
    bool isHidden = false;

    bool IsOnRight() const { return slice->Middle() <= 0.5; }
};

class PieLabelPlacer {
public:
    /// What the columns need on the left and on the right of the pie, and what their lines need above and below it.
    static platform::Thickness RoomBeside(const std::vector<PieLabel>& labels);
    /// How wide labels on the left and on the right may be, if both columns have this much room together.
    static std::pair<double, double> LongestBeside(const std::vector<PieLabel>& labels, double room);
    /// Keeps the labels of a column apart. Where they are too many, the smallest slices have none.
    static void Place(std::vector<PieLabel>& labels, const PiePlace& pie, double height);
    /// From a slice to its label beside the pie.
    static std::vector<Point> TetherOf(const PieLabel& label, const PiePlace& pie);
};

}  // namespace veltramond::charts
