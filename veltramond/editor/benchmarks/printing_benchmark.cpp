/*
 * Measures how long it takes to turn a document of coloured lines into a PDF. The text is lexed to
 * its end before the clock starts, so lexing is kept apart from printing. The size of the PDF is
 * reported next to the time, which shows whether two runs produced comparable output.
 */
#include "veltramond/editor/benchmarks/editor_screen.h"
#include "veltramond/editor/printing/print_settings.h"
#include "veltramond/platform/printing/pdf_printer.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <benchmark/benchmark.h>

namespace veltramond::editor {
namespace {

/// Coloured lines on letter paper.
void PrintLines(benchmark::State& state) {
    Screen screen(Repeat(CodeLine, static_cast<int>(state.range())));
    screen.Show();
    Corvanta& corvanta = screen.View().Corvanta();
    platform::ViewContext::Scope scope(*corvanta.View());
    corvanta.PrintSettings()->isLineNumberMarginVisible = true;
    auto snapshot = corvanta.Document()->CurrentSnapshot();
    auto lexed = text::WhenLexed({snapshot, snapshot->Length()});
    while (!lexed.IsCompleted()) screen.DrawFrame();

    // 8.5 by 11 inches at 96 units per inch; the rectangle leaves no margin around the page.
    platform::PrintTaskOptions letter({{816, 1056}, {0, 0, 816, 1056}});
    size_t size = 0;
    for (auto _ : state) {
        // Created anew in each round, so that its cost is part of the result.
        auto document = corvanta.PrintSettings()->CreatePrintDocument(corvanta);
        size = platform::PrintToPdf(*document, letter).size();
    }
    state.counters["bytes"] = static_cast<double>(size);
}
BENCHMARK(PrintLines)->Arg(100)->Arg(10'000)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
}  // namespace veltramond::editor
