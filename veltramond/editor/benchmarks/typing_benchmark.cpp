#include "veltramond/editor/benchmarks/editor_screen.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"

#include <benchmark/benchmark.h>

namespace veltramond::editor {
namespace {

/// From the key event to the painted frame. The lines show what a large file costs over a small one.
void PressKeyInLines(benchmark::State& state) {
    auto lines = static_cast<int>(state.range(0));
    Screen screen(Repeat(CodeLine, lines));
    screen.Show();
    screen.View().Selection().SetCaretPosition({lines / 2, 8});
    screen.DrawFrame();
    for (auto _ : state) screen.PressKey();
}
BENCHMARK(PressKeyInLines)->Arg(100)->Arg(1'000'000)->Unit(benchmark::kMillisecond);

/// In the middle of a million characters without a line break.
void PressKeyInLongLine(benchmark::State& state) {
    Screen screen(Repeat(CodeLine.substr(0, 100), 10'000), state.range(0) != 0);
    screen.Show();
    screen.View().Selection().SetCaretPosition({0, 500'000});
    screen.DrawFrame();
    for (auto _ : state) screen.PressKey();
}
BENCHMARK(PressKeyInLongLine)->ArgName("wraps")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

/// A thousand carets, one on each line or many on a few.
void PressKeyAtThousandCarets(benchmark::State& state) {
    auto caretsInLine = static_cast<int32_t>(state.range(0));
    Screen screen(Repeat(CodeLine, static_cast<int>(state.range(1))));
    screen.Show();
    std::vector<text::TextPositionRange> carets;
    for (int32_t i = 0; i < 1000; ++i) {
        carets.emplace_back(text::TextPosition{i / caretsInLine, 5 + 2 * (i % caretsInLine)});
    }
    screen.View().Selection().SelectRanges(carets);
    screen.DrawFrame();
    for (auto _ : state) screen.PressKey();
}
BENCHMARK(PressKeyAtThousandCarets)
    ->ArgNames({"perLine", "lines"})
    ->Args({1, 1000})
    ->Args({40, 1000})
    ->Args({1, 1'000'000})
    ->Unit(benchmark::kMillisecond);

/// A block of ten thousand rows.
void PressKeyInBlock(benchmark::State& state) {
    constexpr int32_t Rows = 10'000;
    Screen screen(Repeat(CodeLine, 2 * Rows), state.range(1) != 0);
    if (state.range(0) == 0) screen.View().Corvanta().Document()->SetLanguage(text::SyntaxLanguage::PlainText());
    screen.Show();
    screen.View().Selection().SelectRange({{0, 8}, {Rows - 1, 8}}, SelectionModes::Block);
    screen.DrawFrame();
    for (auto _ : state) screen.PressKey();
}
BENCHMARK(PressKeyInBlock)
    ->ArgNames({"colors", "wraps"})
    ->Args({0, 0})
    ->Args({1, 0})
    ->Args({1, 1})
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::editor
