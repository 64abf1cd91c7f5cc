/*
 * Measures what a completion list of 50,000 items costs to open, to narrow by one typed letter and
 * to sort. The items are built once per benchmark, before the timed loop, and MakeSession gives
 * the three of them the same options. Opening counts the building of the session as well, while
 * filtering and sorting get theirs ready outside the timed part.
 */
#include "veltramond/base/number_text.h"
#include "veltramond/editor/benchmarks/editor_screen.h"
#include "veltramond/editor/popups/completion_session.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"

#include <benchmark/benchmark.h>
#include <random>

namespace veltramond::editor {
namespace {

constexpr int ItemCount = 50'000;

/// Names of several words, as a large project has them.
std::vector<Ref<CompletionItem>> MakeItems() {
    constexpr std::u16string_view Words[] = {u"Text", u"View",  u"Line",   u"Get",   u"Set",  u"Range",  u"Snapshot",
                                             u"Make", u"Value", u"Change", u"Begin", u"Tree", u"Reader", u"Key"};
    // The fixed seed draws the same names in every run, so that results can be compared.
    std::mt19937 random(7);
    std::vector<Ref<CompletionItem>> items;
    for (int i = 0; i < ItemCount; ++i) {
        std::u16string name;
        // Two to four words: the remainder is 0, 1 or 2.
        for (int words = 2 + static_cast<int>(random() % 3); words > 0; --words) name += Words[random() % std::size(Words)];
        // No word holds a digit, so the index makes each name unique even where the same words are
        // drawn again.
        name += base::ToText(i);
        items.push_back(Make<CompletionItem>(name, CommonImageSourceProvider::Of(CommonImageKind::MethodPublic)));
    }
    return items;
}

Ref<CompletionSession> MakeSession(const std::vector<Ref<CompletionItem>>& items) {
    auto session = Make<CompletionSession>();
    session->Items().AddRange(items);
    session->SetMatchOptions(CompletionMatchOptions::UseAcronyms);
    session->SetCanFilterUnmatchedItems(true);
    return session;
}

/// From sorted items to the frame that shows the list.
void OpenCompletionList(benchmark::State& state) {
    Screen screen(u"x ");
    screen.Show();
    screen.View().Selection().SetCaretOffset(2);
    auto items = MakeItems();
    MakeSession(items)->SortItems();
    for (auto _ : state) {
        auto session = MakeSession(items);
        session->Open(screen.View());
        screen.DrawFrame();
        // The clock stands still while the list is closed and the screen painted without it, so
        // the next round starts from the same picture.
        state.PauseTiming();
        session->Cancel();
        screen.DrawFrame();
        session.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(OpenCompletionList)->Unit(benchmark::kMillisecond)->Iterations(30);

/// From the typed letter to the frame that shows what still fits.
void FilterCompletionList(benchmark::State& state) {
    Screen screen(u"g\n");
    screen.Show();
    auto session = MakeSession(MakeItems());
    for (auto _ : state) {
        state.PauseTiming();
        // SetText has replaced the text at the end of the round before, so the caret has to go
        // behind the `g` again before the session opens.
        screen.View().Selection().SetCaretOffset(1);
        session->Open(screen.View());
        screen.DrawFrame();
        state.ResumeTiming();
        screen.View().Corvanta().Document()->InsertText(text::TextChangeTypes::Typing, 1, u"e");
        screen.DrawFrame();
        state.PauseTiming();
        session->Cancel();
        screen.View().Corvanta().Document()->SetText(u"g\n");
        screen.DrawFrame();
        state.ResumeTiming();
    }
}
BENCHMARK(FilterCompletionList)->Unit(benchmark::kMillisecond)->Iterations(30);

void SortCompletionItems(benchmark::State& state) {
    auto items = MakeItems();
    for (auto _ : state) {
        state.PauseTiming();
        // Each round needs a new session: in a reused one the items would already be in order
        // after the first sort.
        auto session = MakeSession(items);
        state.ResumeTiming();
        session->SortItems();
    }
}
BENCHMARK(SortCompletionItems)->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
}  // namespace veltramond::editor
