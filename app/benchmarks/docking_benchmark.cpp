/*
 * Measures how long it takes to rearrange a docking screen full of code editors, once by dragging
 * a window and once by dragging a splitter. The screen gets a factory for its editors and is built
 * before the timed loop, so the loop covers only the drags. The worst frame is read from the
 * screen after the last iteration.
 */
#include "veltramond/docking/benchmarks/docking_screen.h"
#include "veltramond/editor/benchmarks/editor_screen.h"

#include <benchmark/benchmark.h>

namespace veltramond::app {
namespace {

/// Ten code editors in colours, side by side.
docking::DockingScreen::MakeContent MakeEditors() {
    editor::RegisterTypes();
    auto language = base::Make<text::SyntaxLanguage>(u"Code");
    editor::SyntaxLanguageDefinitionSerializer().InitializeFromStream(language, editor::ColoredCode);
    // The factory holds the language, so the definition is loaded once and each editor made shares
    // it.
    return [language] {
        auto corvanta = base::Make<editor::Corvanta>();
        corvanta->Document()->SetLanguage(language);
        corvanta->Document()->SetText(editor::Repeat(editor::CodeLine, 10'000));
        corvanta->SetIsLineNumberMarginVisible(true);
        return corvanta;
    };
}

void DragAWindowOverEditors(benchmark::State& state) {
    docking::DockingScreen screen(MakeEditors());
    for (auto _ : state) screen.DragOverEverything();
    state.counters["worst_frame_ms"] = screen.WorstFrame();
}
BENCHMARK(DragAWindowOverEditors)->Unit(benchmark::kMillisecond)->Iterations(3);

void DragASplitterBetweenEditors(benchmark::State& state) {
    docking::DockingScreen screen(MakeEditors());
    for (auto _ : state) screen.DragASplitter();
    state.counters["worst_frame_ms"] = screen.WorstFrame();
}
BENCHMARK(DragASplitterBetweenEditors)->Unit(benchmark::kMillisecond)->Iterations(3);

}  // namespace
}  // namespace veltramond::app
