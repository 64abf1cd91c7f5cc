/*
 * Measures how long editor commands take together with drawing their result, once with many carets
 * in a short text and once with one selection over a long text. The screen is built and shown
 * before the loops, so its setup is not in the measured time. Each command comes in as a function,
 * and the registrations below each runner supply it.
 */
#include "veltramond/editor/benchmarks/editor_screen.h"
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/text/model/undo_history.h"

#include <benchmark/benchmark.h>

namespace veltramond::editor {
namespace {

using Command = const Ref<EditActionBase>& (*)();

/// A command and the frame that shows it, at a thousand carets.
void RunAtThousandCarets(benchmark::State& state, Command command) {
    Screen screen(Repeat(CodeLine, 1000));
    screen.Show();
    std::vector<text::TextPositionRange> carets;
    for (int32_t line = 0; line < 1000; ++line) carets.emplace_back(text::TextPosition{line, 40});
    for (auto _ : state) {
        // Setting the carets and drawing them stays out of the measurement. It is repeated because
        // the command moves the carets or changes the text.
        state.PauseTiming();
        screen.View().Selection().SelectRanges(carets);
        screen.DrawFrame();
        state.ResumeTiming();
        screen.View().ExecuteEditAction(*command());
        screen.DrawFrame();
    }
}
BENCHMARK_CAPTURE(RunAtThousandCarets, MoveRight, EditorCommands::MoveRight)->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK_CAPTURE(RunAtThousandCarets, MoveDown, EditorCommands::MoveDown)->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK_CAPTURE(RunAtThousandCarets, SelectToNextWord, EditorCommands::SelectToNextWord)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(20);
BENCHMARK_CAPTURE(RunAtThousandCarets, Backspace, EditorCommands::Backspace)->Unit(benchmark::kMillisecond)->Iterations(20);
// Nothing is undone in that loop, so further passes would start from text that already has the
// added breaks.
BENCHMARK_CAPTURE(RunAtThousandCarets, InsertLineBreak, EditorCommands::InsertLineBreak)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1);

/// A command on a whole text that is selected, and its undoing.
void RunOnAllLines(benchmark::State& state, Command command) {
    Screen screen(Repeat(CodeLine, 100'000));
    screen.Show();
    for (auto _ : state) {
        screen.View().ExecuteEditAction(*EditorCommands::SelectAll());
        screen.View().ExecuteEditAction(*command());
        screen.DrawFrame();
        // Undoing is measured too, and gives the next pass the former text to work on.
        screen.View().ExecuteEditAction(*EditorCommands::Undo());
        screen.DrawFrame();
    }
}
BENCHMARK_CAPTURE(RunOnAllLines, Indent, EditorCommands::Indent)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(RunOnAllLines, MakeUppercase, EditorCommands::MakeUppercase)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(RunOnAllLines, TrimAllTrailingWhitespace, EditorCommands::TrimAllTrailingWhitespace)
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::editor
