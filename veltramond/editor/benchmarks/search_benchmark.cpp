#include "veltramond/editor/benchmarks/editor_screen.h"
#include "veltramond/editor/search/editor_view_searcher.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/text/lexing/search/text_searcher.h"
#include "veltramond/text/model/undo_history.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <functional>
#include <thread>

namespace veltramond::editor {
namespace {

constexpr int LinesOf100Megabytes = 930'000;

Ref<EditorSearchOptions> Find(std::u16string text) {
    auto options = Make<EditorSearchOptions>();
    options->SetFindText(std::move(text));
    return options;
}

/// Lets the window work until something has come about.
void DrawUntil(Screen& screen, const std::function<bool()>& hasHappened) {
    while (!hasHappened()) {
        screen.DrawFrame();
        std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
}

/// A match at the very end of 100 MB: with TextSearcher alone, and as a letter in the search box asks for it.
void FindFarAway(benchmark::State& state) {
    std::u16string text = Repeat(CodeLine, LinesOf100Megabytes) + u"needle";
    Screen screen(text);
    screen.Show();
    auto options = Find(u"needle");
    auto& view = screen.View();
    for (auto _ : state) {
        if (state.range(0) == 0) {
            text::TextSearcher::FindNext(view.CurrentSnapshot(), *options, 0, true, view.CurrentSnapshot()->TextRange());
            continue;
        }
        view.Selection().SetCaretOffset(0);
        view.Searcher().SearchAsync(text::SearchOperationType::FindNext, *options, true).Forget();
        DrawUntil(screen, [&] { return view.Selection().Length() > 0; });
    }
    state.counters["worst frame (ms)"] = screen.WorstFrame();
}
BENCHMARK(FindFarAway)->ArgName("in view")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(5)->UseRealTime();

/// From a new find text to marks on the screen, in 100 MB: as many lines, or a single one.
void MarkMatches(benchmark::State& state) {
    std::u16string text = Repeat(CodeLine, LinesOf100Megabytes);
    if (state.range(0) == 1) {
        std::ranges::replace(text, u'\n', u' ');
        std::ranges::replace(text, u'/', u' ');  // or all of it were one comment
    }
    Screen screen(text);
    screen.Show();
    auto& view = screen.View();
    auto options = Find(u"");
    view.SetHighlightedResultSearchOptions(options);
    auto isMarked = [&] {
        for (const auto& line : view.VisibleViewLines())
            if (!line->GetBackgroundBorderRuns().empty()) return true;
        return false;
    };
    for (auto _ : state) {
        options->SetFindText(u"i");
        DrawUntil(screen, isMarked);
        state.PauseTiming();
        options->SetFindText(u"");
        DrawUntil(screen, [&] { return !isMarked(); });
        state.ResumeTiming();
    }
    state.counters["worst frame (ms)"] = screen.WorstFrame();
}
BENCHMARK(MarkMatches)->ArgName("in one line")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(10)->UseRealTime();

/// In every second line, as matches mostly lie apart.
void ReplaceHundredThousandMatches(benchmark::State& state) {
    Screen screen(Repeat(std::u16string(CodeLine) + u"    return;\n", 100'000));
    screen.Show();
    auto options = Find(u"static_cast");
    options->SetReplaceText(u"cast");
    for (auto _ : state) {
        screen.View().Searcher().ReplaceAll(*options);
        screen.DrawFrame();
        if (state.range(0) == 0) state.PauseTiming();
        screen.View().Corvanta().Document()->UndoHistory().Undo();
        screen.DrawFrame();
        if (state.range(0) == 0) state.ResumeTiming();
    }
}
BENCHMARK(ReplaceHundredThousandMatches)->ArgName("and undo")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
}  // namespace veltramond::editor
