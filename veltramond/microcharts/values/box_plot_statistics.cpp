#include "veltramond/microcharts/values/box_plot_statistics.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace veltramond::microcharts {

BoxPlotStatistics::BoxPlotStatistics(std::vector<double> numbers, double iqrMultiplier) : values(std::move(numbers)) {
    if (values.empty()) return;
    std::ranges::sort(values);
    // Between two values, their middle.
    auto at = [&](double place) {
        return std::midpoint(values[static_cast<size_t>(std::floor(place))], values[static_cast<size_t>(std::ceil(place))]);
    };
    double last = static_cast<double>(values.size()) - 1;
    median = at(last / 2);
    for (size_t i = 0; i < values.size(); ++i) mean += (values[i] - mean) / static_cast<double>(i + 1);

    bool hasQuarters = values.size() >= 3;
    // The quartiles are the medians of what lies below and above the median, which belongs to neither half.
    double below = (last / 2 - 1) / 2;
    lowerQuartile = hasQuarters ? at(below) : values.front();
    upperQuartile = hasQuarters ? at(last - below) : values.back();

    double reach = (upperQuartile - lowerQuartile) * std::fmax(0, iqrMultiplier);
    lowerWhisker = std::min(lowerQuartile, *std::ranges::lower_bound(values, lowerQuartile - reach));
    upperWhisker = std::max(upperQuartile, *std::prev(std::ranges::upper_bound(values, upperQuartile + reach)));
}

}  // namespace veltramond::microcharts
