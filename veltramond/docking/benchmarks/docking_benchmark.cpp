/*
 * Measures how docking feels with a text box in each pane: dragging a window, dragging a splitter,
 * and working with many documents. The screen is built before the timed loop, so its cost is not
 * in the times. Beside the mean time that the library reports, each benchmark gives the worst
 * single step as a counter, since a mean hides one slow frame.
 */
#include "veltramond/docking/benchmarks/docking_screen.h"
#include "veltramond/platform/controls/text_box.h"

#include <benchmark/benchmark.h>

namespace veltramond::docking {
namespace {

Ref<platform::UIElement> MakeTextBox() {
    return Make<platform::TextBox>();
}

void DragAWindowOverTheGuides(benchmark::State& state) {
    DockingScreen screen(&MakeTextBox);
    for (auto _ : state) screen.DragOverEverything();
    // The worst over all iterations, as the screen lives through the whole loop.
    state.counters["worst_frame_ms"] = screen.WorstFrame();
}
BENCHMARK(DragAWindowOverTheGuides)->Unit(benchmark::kMillisecond)->Iterations(3);

void DragASplitter(benchmark::State& state) {
    DockingScreen screen(&MakeTextBox);
    for (auto _ : state) screen.DragASplitter();
    state.counters["worst_frame_ms"] = screen.WorstFrame();
}
BENCHMARK(DragASplitter)->Unit(benchmark::kMillisecond)->Iterations(3);

/// 200 documents are open: switches to another one, opens one more, and closes it, each until it is painted.
void WorkWith200Documents(benchmark::State& state) {
    DockingScreen screen(&MakeTextBox);
    auto open = [&] { DocumentWindow::Create(screen.site, u"document", u"document", nullptr, MakeTextBox())->Activate(); };
    while (screen.site->DocumentWindows().Count() < 200) open();
    // Lets the work left over from opening the documents finish, so that it is not charged to the
    // first step.
    screen.host.Advance(std::chrono::seconds(1));
    double worst[3] = {};
    int next = 0;
    auto measure = [&](int index, const std::function<void()>& act) {
        double start = DockingScreen::ProcessorTime();
        act();
        screen.host.RunUntilIdle();
        // Processor time of the thread, up to the point where the host is idle. The time advanced
        // below comes after the reading and is not part of it.
        worst[index] = std::max(worst[index], DockingScreen::ProcessorTime() - start);
        screen.host.Advance(std::chrono::milliseconds(300));
    };
    for (auto _ : state) {
        // 77 and 200 have no common factor, so the walk 77, 154, 31, 108 and so on meets each
        // index once before one returns. No step activates the document of the step before.
        next = (next + 77) % 200;
        measure(0, [&] { screen.site->DocumentWindows()[next]->Activate(); });
        measure(1, open);
        // Closes the document that the step before has opened and activated. The count goes back
        // to 200, and the index above stays in range.
        measure(2, [&] { screen.site->ActiveWindow()->Close(); });
    }
    state.counters["worst_switch_ms"] = worst[0];
    state.counters["worst_open_ms"] = worst[1];
    state.counters["worst_close_ms"] = worst[2];
}
BENCHMARK(WorkWith200Documents)->Unit(benchmark::kMillisecond)->Iterations(20);

}  // namespace
}  // namespace veltramond::docking
