#pragma once

#include <vector>

namespace veltramond::microcharts {

/// What a box plot says about some numbers: the middle half of them as a box, what lies near it as whiskers.
struct BoxPlotStatistics {
    /// Whiskers reach this many times the length of the box at most.
    BoxPlotStatistics(std::vector<double> numbers, double iqrMultiplier);
    /// Of nothing: all 0.
    BoxPlotStatistics() = default;

    std::vector<double> values;  // in ascending order
    double lowerWhisker = 0;
    double lowerQuartile = 0;
    double median = 0;
    double upperQuartile = 0;
    double upperWhisker = 0;
    double mean = 0;
};

}  // namespace veltramond::microcharts
