#include "veltramond/editor/benchmarks/editor_screen.h"
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"

#include <benchmark/benchmark.h>

namespace veltramond::editor {
namespace {

/// So many coloured lines go to the clipboard: with their colours, unless there are very many.
void CopyLines(benchmark::State& state) {
    Screen screen(Repeat(CodeLine, static_cast<int>(state.range())));
    screen.Show();
    screen.View().Selection().SelectRange(screen.View().CurrentSnapshot()->TextRange());
    for (auto _ : state) screen.View().ExecuteEditAction(*EditorCommands::CopyToClipboard());
}
BENCHMARK(CopyLines)->Arg(1'000)->Arg(9'000)->Arg(100'000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::editor
