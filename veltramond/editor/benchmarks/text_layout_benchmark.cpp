/*
 * Measures scrolling, typing and opening in two extreme texts: a million short lines, and a single
 * line of a million characters. Most of the benchmarks run with and without word wrap. Those that
 * draw frame by frame also report the slowest frame, which the mean would hide.
 */
#include "veltramond/editor/benchmarks/editor_screen.h"

#include <benchmark/benchmark.h>
#include <memory>

namespace veltramond::editor {
namespace {

void MillionLinesByWheel(benchmark::State& state) {
    Screen screen(Repeat(CodeLine, 1'000'000), state.range(0) != 0);
    screen.Show();
    for (auto _ : state) {
        // Three lines further down in each round.
        screen.Scroller().ScrollByPixels(0, 3 * screen.View().DefaultLineHeight());
        screen.DrawFrame();
    }
    state.counters["worst"] = screen.WorstFrame();
}
BENCHMARK(MillionLinesByWheel)->ArgName("wraps")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

/// Somebody drags the thumb of the scroll bar from one end to the other: every frame shows other lines.
void MillionLinesByThumb(benchmark::State& state) {
    Screen screen(Repeat(CodeLine, 1'000'000), state.range(0) != 0);
    screen.Show();
    int line = 0;
    for (auto _ : state) {
        line = (line + 10'007) % 1'000'000;
        screen.Scroller().ScrollTo({.verticalAnchorTextPosition = {line, 0}});
        screen.DrawFrame();
    }
    state.counters["worst"] = screen.WorstFrame();
}
BENCHMARK(MillionLinesByThumb)->ArgName("wraps")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

void TypeInMillionLines(benchmark::State& state) {
    Screen screen(Repeat(CodeLine, 1'000'000));
    screen.Show();
    screen.Scroller().ScrollTo({.verticalAnchorTextPosition = {500'000, 0}});
    screen.DrawFrame();
    for (auto _ : state) {
        // Ten lines below the top of the view, so the changed line is on the screen and has to be
        // painted again.
        screen.Type(screen.View().PositionToOffset({500'010, 8}));
        screen.DrawFrame();
    }
    state.counters["worst"] = screen.WorstFrame();
}
BENCHMARK(TypeInMillionLines)->Unit(benchmark::kMillisecond);

/// A million characters without a line break.
std::u16string LongLine() {
    // The cut drops the line break and also the comment, which would otherwise turn all the rest
    // of the line into one comment.
    return Repeat(CodeLine.substr(0, 100), 10'000);
}

/// From the finished document to the first picture.
void OpenLongLine(benchmark::State& state) {
    std::u16string text = LongLine();
    for (auto _ : state) {
        state.PauseTiming();
        // On the heap, so that the screen can be destroyed while the clock is paused. A local one
        // would be destroyed at the end of the round, with the clock running.
        auto screen = std::make_unique<Screen>(text, state.range(0) != 0);
        state.ResumeTiming();
        screen->Show();
        state.PauseTiming();
        screen.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(OpenLongLine)->ArgName("wraps")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

void ScrollLongLine(benchmark::State& state) {
    bool wraps = state.range(0) != 0;
    Screen screen(LongLine(), wraps);
    screen.Show();
    constexpr double Step = 300;
    for (auto _ : state) {
        // Wrapped, the line fills many rows and is scrolled down; unwrapped, it is one row and is
        // scrolled to the right.
        screen.Scroller().ScrollByPixels(wraps ? 0 : Step, wraps ? Step : 0);
        screen.DrawFrame();
    }
    state.counters["worst"] = screen.WorstFrame();
}
BENCHMARK(ScrollLongLine)->ArgName("wraps")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

void TypeInLongLine(benchmark::State& state) {
    Screen screen(LongLine(), state.range(0) != 0);
    screen.Show();
    for (auto _ : state) {
        // Near the start of the line, so nearly a million characters behind it move with each
        // letter.
        screen.Type(50);
        screen.DrawFrame();
    }
    state.counters["worst"] = screen.WorstFrame();
}
BENCHMARK(TypeInLongLine)->ArgName("wraps")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::editor
