/*
 * Measures how long charts take to show, resize, take a new point and scroll in a headless host.
 * Each benchmark first makes a Page, which registers the types and shows a small chart, so that
 * work done once stays outside the loop. First showings build their chart while the timer is
 * paused and time SetContent; the others keep their content, change it and let the host run until
 * idle.
 */
#include "veltramond/base/observable_collection.h"
#include "veltramond/charts/axes/number_axes.h"
#include "veltramond/charts/register_types.h"
#include "veltramond/charts/series/bar_series.h"
#include "veltramond/charts/series/line_series.h"
#include "veltramond/charts/series/scatter_series.h"
#include "veltramond/charts/xy_chart.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"

#include <benchmark/benchmark.h>
#include <cmath>

namespace veltramond::charts {
namespace {

using Numbers = base::ObservableCollection<double>;

// A wave from 10 to 90 with 0 to 6 added, the same in each run, so that results can be compared.
// One more shift moves the wave by 100 points, or 1 radian, which keeps the series from covering
// each other.
Ref<Numbers> MakeNumbers(int count, int shift) {
    std::vector<double> numbers;
    for (int i = 0; i < count; ++i) numbers.push_back(50 + 40 * std::sin((i + shift * 100) * 0.01) + i % 7);
    return Make<Numbers>(std::move(numbers));
}

template <class Series>
Ref<XYChart> MakeChart(int seriesCount, int pointCount) {
    auto chart = Make<XYChart>();
    chart->SetIsLegendVisible(true);
    chart->SetGridLineMajorVisibility(GridLineVisibility::All);
    // A bar for each point.
    auto axis = Make<XYDoubleAxis>();
    axis->SetSlotInterval(1);
    chart->XAxes().Add(axis);
    for (int i = 0; i < seriesCount; ++i) {
        auto series = Make<Series>();
        series->SetItemsSource(MakeNumbers(pointCount, i));
        chart->Series().Add(series);
    }
    return chart;
}

struct Page {
    Page() {
        RegisterTypes();
        // What all charts share is made once.
        host.SetContent(MakeChart<LineSeries>(1, 10));
    }

    platform::HeadlessHost host{{800, 600}};
    // Must stay below host, whose view it takes: members are made in this order and destroyed in
    // reverse.
    platform::ViewContext::Scope scope{host.View()};
};

void FirstShowingWithLabels(benchmark::State& state) {
    Page page;
    for (auto _ : state) {
        // Each round gets a new chart, since one already shown would not be a first showing.
        // Making it is not timed.
        state.PauseTiming();
        auto chart = MakeChart<LineSeries>(3, 1000);
        for (const auto& series : chart->Series()) series->SetLabelVisibility(ui::LabelVisibility::Visible);
        state.ResumeTiming();
        page.host.SetContent(chart);
    }
}
BENCHMARK(FirstShowingWithLabels)->Unit(benchmark::kMillisecond);

template <class Series, int SeriesCount, int PointCount>
void FirstShowing(benchmark::State& state) {
    Page page;
    for (auto _ : state) {
        state.PauseTiming();
        auto chart = MakeChart<Series>(SeriesCount, PointCount);
        state.ResumeTiming();
        page.host.SetContent(chart);
    }
}
BENCHMARK(FirstShowing<LineSeries, 3, 1000>)->Unit(benchmark::kMillisecond);
BENCHMARK(FirstShowing<BarSeries, 3, 1000>)->Unit(benchmark::kMillisecond);
BENCHMARK(FirstShowing<ScatterSeries, 3, 1000>)->Unit(benchmark::kMillisecond);
// That is 1,250 points for each of the 800 pixels of the host's width.
BENCHMARK(FirstShowing<LineSeries, 1, 1'000'000>)->Unit(benchmark::kMillisecond);

void FirstShowingOfManyBars(benchmark::State& state) {
    Page page;
    for (auto _ : state) {
        state.PauseTiming();
        // Unlike MakeChart, this adds no axis, so no slot interval is set either.
        auto chart = Make<XYChart>();
        auto series = Make<BarSeries>();
        series->SetItemsSource(MakeNumbers(1'000'000, 0));
        chart->Series().Add(series);
        state.ResumeTiming();
        page.host.SetContent(chart);
    }
}
BENCHMARK(FirstShowingOfManyBars)->Unit(benchmark::kMillisecond);

template <class Series>
void AnotherSize(benchmark::State& state) {
    Page page;
    page.host.SetContent(MakeChart<Series>(3, 1000));
    double width = 800;
    for (auto _ : state) {
        // Goes to 760 first and then back and forth, so that each round sets a size other than the
        // last.
        width = width == 800 ? 760 : 800;
        page.host.Resize({width, 600});
        page.host.RunUntilIdle();
    }
}
BENCHMARK(AnotherSize<LineSeries>)->Unit(benchmark::kMillisecond);
BENCHMARK(AnotherSize<BarSeries>)->Unit(benchmark::kMillisecond);
BENCHMARK(AnotherSize<ScatterSeries>)->Unit(benchmark::kMillisecond);

template <class Series>
void OneNewPoint(benchmark::State& state) {
    Page page;
    auto chart = MakeChart<Series>(3, 1000);
    page.host.SetContent(chart);
    // The very collection that the first series was given, to be changed in place.
    auto numbers = base::As<Numbers>(chart->Series()[0]->ItemsSource().Object());
    for (auto _ : state) {
        // One out and one in keep the count at 1000, however many rounds run. The new 70 lies
        // within the 10 to 96 of the other numbers, so it does not widen their extent.
        numbers->RemoveAt(0);
        numbers->Add(70);
        page.host.RunUntilIdle();
    }
}
BENCHMARK(OneNewPoint<LineSeries>)->Unit(benchmark::kMillisecond);
BENCHMARK(OneNewPoint<BarSeries>)->Unit(benchmark::kMillisecond);
BENCHMARK(OneNewPoint<ScatterSeries>)->Unit(benchmark::kMillisecond);

void OneNewPointWithLabels(benchmark::State& state) {
    Page page;
    auto chart = MakeChart<LineSeries>(3, 1000);
    // All three series have labels, though only the first gets new points.
    for (const auto& series : chart->Series()) series->SetLabelVisibility(ui::LabelVisibility::Visible);
    page.host.SetContent(chart);
    auto numbers = base::As<Numbers>(chart->Series()[0]->ItemsSource().Object());
    for (auto _ : state) {
        numbers->RemoveAt(0);
        numbers->Add(70);
        page.host.RunUntilIdle();
    }
}
BENCHMARK(OneNewPointWithLabels)->Unit(benchmark::kMillisecond);

/// One frame of 20 charts that move.
void Scrolling(benchmark::State& state) {
    Page page;
    auto panel = Make<platform::StackPanel>();
    for (int i = 0; i < 20; ++i) {
        // Bars and lines take turns, ten charts of each.
        auto chart = i % 2 ? MakeChart<LineSeries>(3, 200) : MakeChart<BarSeries>(2, 20);
        chart->SetHeight(200);
        panel->Children().Add(chart);
    }
    auto viewer = Make<platform::ScrollViewer>();
    viewer->SetContent(panel);
    page.host.SetContent(viewer);
    double offset = 0;
    for (auto _ : state) {
        // Twenty charts of 200 pixels make at least 4000, and the host shows 600, so there is
        // content to scroll to at each step. The largest offset is 82 * 37 = 3034, after which it
        // starts again at 0.
        offset = offset > 3000 ? 0 : offset + 37;
        viewer->ChangeView(std::nullopt, offset);
        page.host.RunUntilIdle();
    }
}
BENCHMARK(Scrolling)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::charts
