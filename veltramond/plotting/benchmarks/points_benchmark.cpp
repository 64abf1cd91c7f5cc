/*
 * Times the way from a collection to the outline of a line, for plain numbers and for objects read
 * by property names. The items are made before the timed loop in Plot. Each pass builds a new view
 * and a new point manager, so nothing that these hold shortens the next pass.
 */
#include "veltramond/base/description.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/plotting/line_series_point_manager.h"
#include "veltramond/plotting/xy_data_points.h"

#include <benchmark/benchmark.h>

namespace veltramond::plotting {
namespace {

class Measurement : public Object {
    CLASS(Measurement, Object)
public:
    // Works out the sine here, so that reading Value during the timed part costs no more than
    // reading Time.
    explicit Measurement(double time) : time(time), value(std::sin(time / 1000)) {}
    double Time() const { return time; }
    double Value() const { return value; }

private:
    double time;
    double value;
};

/// From the items to the outline of a line that is 1,000 points wide.
void Plot(benchmark::State& state, const Value& items, const XYSeriesReading& reading) {
    for (auto _ : state) {
        XYDataPointCollectionView points(items, reading);
        points.Resolve(nullptr);
        // The range of x for one unit of the line: with a maximum of 999,999 it is 999.999, and a
        // point there lands at 1,000.
        double width = points.XExtent().maximum / 1000;
        LineSeriesPointManager line(XYSeriesLineKind::Normal);
        for (const auto& point : points) line.AddPoint({point.xValueResolved / width, point.yValueResolved * 100}, 0);
        benchmark::DoNotOptimize(line.CreateLine()->Outline());
    }
}

void BM_Numbers(benchmark::State& state) {
    std::vector<double> numbers(state.range(0));
    for (size_t i = 0; i < numbers.size(); ++i) numbers[i] = std::sin(static_cast<double>(i) / 1000);
    Plot(state, Make<base::ObservableCollection<double>>(numbers), {.optimalAggregationCount = 1000});
}
// The small run has as many items as the aggregation count, the large one 1,000 times as many.
BENCHMARK(BM_Numbers)->Arg(1000)->Arg(1'000'000)->Unit(benchmark::kMillisecond);

void BM_Objects(benchmark::State& state) {
    // These names must match the paths given below.
    base::Describe<Measurement>(u"plotting").Property(u"Time", &Measurement::Time).Property(u"Value", &Measurement::Value);
    std::vector<Ref<Measurement>> items;
    for (int i = 0; i < state.range(0); ++i) items.push_back(Make<Measurement>(i));
    Plot(state, Make<base::ObservableCollection<Ref<Measurement>>>(items),
         {.xPath = u"Time", .yPath = u"Value", .optimalAggregationCount = 1000});
}
BENCHMARK(BM_Objects)->Arg(1000)->Arg(1'000'000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::plotting
