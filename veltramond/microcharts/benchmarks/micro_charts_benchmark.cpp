/*
 * Times how fast micro charts follow a change on a headless host, whose view context stays in
 * scope for the whole run. One benchmark changes a single line, the other scrolls a long list.
 * Both build their content before the loop, so setup is not measured, and end each pass with a
 * turn of the host.
 */
#include "veltramond/microcharts/series/micro_line_series.h"
#include "veltramond/microcharts/tests/library_list.h"
#include "veltramond/microcharts/xy/micro_xy_chart.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <benchmark/benchmark.h>
#include <chrono>

namespace veltramond::microcharts {
namespace {

/// From one more value in a line of 1,000 to the picture.
void BM_OneMoreValue(benchmark::State& state) {
    RegisterTypes();
    platform::HeadlessHost host({400, 100});
    platform::ViewContext::Scope scope(host.View());
    auto values = Make<Numbers>();
    // 37 and 101 have no common factor, so the values run through all of 0 to 100 before they
    // repeat: 0, 37, 74, 10.
    for (int i = 0; i < 1000; ++i) values->Add(i * 37 % 101);
    auto chart = Make<MicroXYChart>();
    auto series = Make<MicroLineSeries>();
    series->SetItemsSource(values);
    chart->Series().Add(series);
    host.SetContent(chart);
    for (auto _ : state) {
        // One value goes for each that comes, so the line stays at 1,000 and the passes are
        // comparable.
        values->RemoveAt(0);
        values->Add(50);
        host.RunTurn();
    }
}
BENCHMARK(BM_OneMoreValue)->Unit(benchmark::kMillisecond);

/// 10,000 rows with four charts each, scrolled by so many rows a frame: the time of a frame, and of the longest one.
void BM_ScrollList(benchmark::State& state) {
    platform::HeadlessHost host({700, 840});
    platform::ViewContext::Scope scope(host.View());
    auto libraries = Make<LibraryFigures::List>();
    for (unsigned i = 0; i < 10'000; ++i) libraries->Add(Make<LibraryFigures>(u"library", i));
    host.SetContent(MakeLibraryList(libraries, LinesColumn + BuildsColumn + CoveredColumn + TimesColumn));
    auto viewer = ui::VisualTreeHelperExtended::GetDescendant<platform::ScrollViewer>(*host.Window().Content());
    double longest = 0;
    for (auto _ : state) {
        double next = viewer->VerticalOffset() + static_cast<double>(state.range(0));
        // Timed by hand as well, since one slow frame would vanish in the mean.
        auto start = std::chrono::steady_clock::now();
        // Starts again at the top once the end is reached, so a run can have any number of frames.
        viewer->ChangeView(std::nullopt, next < viewer->ScrollableHeight() ? next : 0);
        host.RunTurn();
        std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
        longest = std::max(longest, time.count());
    }
    state.counters["longest"] = longest;
}
BENCHMARK(BM_ScrollList)->Arg(1)->Arg(3)->Arg(34)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::microcharts
