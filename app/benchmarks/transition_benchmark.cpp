/*
 * Measures the processor time of single frames while one code editor replaces another through a
 * transition, with one benchmark for each of three transitions. Two equal editors are made
 * beforehand and swapped back and forth, so building them is not counted. The reported figure is
 * the slowest of the 20 frames, after each frame has been reduced to its best run.
 */
#include "veltramond/editor/benchmarks/editor_screen.h"
#include "veltramond/ui/transitions/transitioning_content_presenter.h"

#include <array>
#include <benchmark/benchmark.h>
#include <vector>

namespace veltramond::app {
namespace {

using base::Make;
using base::Ref;

/// Of this thread, in milliseconds.
double ProcessorTime() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

Ref<editor::Corvanta> MakeEditor(const Ref<text::SyntaxLanguage>& language) {
    auto corvanta = Make<editor::Corvanta>();
    corvanta->Document()->SetLanguage(language);
    corvanta->Document()->SetText(editor::Repeat(editor::CodeLine, 10'000));
    corvanta->SetIsLineNumberMarginVisible(true);
    return corvanta;
}

/// One code editor gives way to another, on a big screen.
template <class Transition>
void LeadToAnotherEditor(benchmark::State& state) {
    editor::RegisterTypes();
    platform::HeadlessHost host({1800, 1400});
    platform::ViewContext::Scope scope(host.View());
    auto language = Make<text::SyntaxLanguage>(u"Code");
    editor::SyntaxLanguageDefinitionSerializer().InitializeFromStream(language, editor::ColoredCode);
    std::array pages = {MakeEditor(language), MakeEditor(language)};
    auto presenter = Make<ui::TransitioningContentPresenter>();
    presenter->SetTransition(Make<Transition>());
    presenter->SetContent(pages[0]);
    host.SetContent(presenter);
    // The first editor gets a second to appear, so that this work does not fall into the first
    // measured frame.
    host.Advance(std::chrono::seconds(1));

    // Each frame counts with its best run: what else the machine does is no part of it.
    std::vector<double> frames(20, 1e9);
    size_t shown = 0;
    for (auto _ : state) {
        double start = ProcessorTime();
        // The index flips between 0 and 1: the first run leads to pages[1], the next one back to
        // pages[0].
        presenter->SetContent(pages[shown = 1 - shown]);
        for (double& frame : frames) {
            host.Advance(std::chrono::milliseconds(16));
            double end = ProcessorTime();
            // The exchange yields the old start and sets the new one: with start 100 and end 103
            // the frame took 3, and the next counts from 103. The first frame also includes the
            // change of content.
            frame = std::min(frame, end - std::exchange(start, end));
        }
    }
    state.counters["worst_frame_ms"] = *std::ranges::max_element(frames);
}
BENCHMARK(LeadToAnotherEditor<ui::FadeContentTransition>)->Unit(benchmark::kMillisecond)->Iterations(10);
BENCHMARK(LeadToAnotherEditor<ui::FadedZoomContentTransition>)->Unit(benchmark::kMillisecond)->Iterations(10);
BENCHMARK(LeadToAnotherEditor<ui::SlideContentTransition>)->Unit(benchmark::kMillisecond)->Iterations(10);

}  // namespace
}  // namespace veltramond::app
