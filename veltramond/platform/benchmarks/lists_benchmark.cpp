/*
 * Times list boxes under loads that grow with the number of rows: inserting, reading a selection,
 * replacing the items and showing rows without height. One more benchmark moves a large subtree
 * between two presenters. Where a benchmark runs with two sizes, comparing their times shows
 * whether the cost grows faster than the number of rows. The List struct sets up the host, window
 * scope, items and box that several of them share.
 */
#include "veltramond/platform/controls/list_box.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/content_presenter.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/windows/headless_host.h"

#include <benchmark/benchmark.h>

namespace veltramond::platform {
namespace {

using Numbers = base::ObservableCollection<int>;

/// A list box in a window, with all those rows.
struct List {
    explicit List(int count, SelectionMode mode = SelectionMode::Extended) {
        RegisterTypes();
        box->SetSelectionMode(mode);
        // The collection is kept in numbers as well as in the box, so that a benchmark can change
        // it from outside and the box hears of it.
        box->SetItemsSource(numbers = Make<Numbers>(std::vector<int>(count, 7)));
        host.SetContent(box);
    }

    // Stands before window, which takes its view from it. Members are destroyed in reverse order,
    // so the scope ends while the host still exists.
    HeadlessHost host;
    ViewContext::Scope window{host.View()};
    Ref<Numbers> numbers;
    Ref<ListBox> box = Make<ListBox>();
};

/// Rows that come below an expanded one, each with a notice of its own, in a list of 100,000.
void ExpandRowByRow(benchmark::State& state) {
    List list(100'000);
    for (auto _ : state) {
        // Each row goes right below the one before it: the first to index 10, the second to 11.
        for (int i = 0; i < state.range(); ++i) list.numbers->Insert(10 + i, i);
        // Going back to 100,000 rows is kept out of the time. Without it, each pass would start
        // with a longer list than the last.
        state.PauseTiming();
        list.box->SetItemsSource(list.numbers = Make<Numbers>(std::vector<int>(100'000, 7)));
        state.ResumeTiming();
    }
}
BENCHMARK(ExpandRowByRow)->Arg(2'000)->Arg(50'000)->Unit(benchmark::kMillisecond)->MinTime(0.1);

void ReadSelectedItems(benchmark::State& state) {
    List list(static_cast<int>(state.range()));
    list.box->SelectAll();
    for (auto _ : state) {
        auto& selected = list.box->SelectedItems();
        // Items are read one at a time by index, so a costly ItemAt shows up multiplied by the
        // number of selected rows.
        for (int i = 0; i < selected.Count(); ++i) benchmark::DoNotOptimize(selected.ItemAt(i));
    }
}
BENCHMARK(ReadSelectedItems)->Arg(2'000)->Arg(20'000)->Unit(benchmark::kMillisecond)->MinTime(0.1);

/// The list's own reset, while everything in it is selected.
void ResetWhileAllIsSelected(benchmark::State& state) {
    RegisterTypes();
    int count = static_cast<int>(state.range());
    List list(count);
    // These values run from 0 to count - 1, while the rows made by List are all 7.
    std::vector<int> different(count);
    for (int i = 0; i < count; ++i) different[i] = i;
    for (auto _ : state) {
        list.box->SetItemsSource(Make<Numbers>(different));
        list.box->SelectAll();
        // This is the reset the benchmark is about, as everything is selected by now. The two
        // calls before it prepare that state, and are timed along with it.
        list.box->SetItemsSource(Make<Numbers>(different));
    }
}
BENCHMARK(ResetWhileAllIsSelected)->Arg(2'000)->Arg(20'000)->Unit(benchmark::kMillisecond)->MinTime(0.1);

/// Rows that have nothing to show.
void ShowRowsWithoutHeight(benchmark::State& state) {
    RegisterTypes();
    for (auto _ : state) {
        HeadlessHost host;
        ViewContext::Scope window(host.View());
        auto box = Make<ListBox>();
        for (int i = 0; i < state.range(); ++i) {
            auto row = Make<ListBoxItem>();
            row->SetVisibility(Visibility::Collapsed);
            box->Items().Add(row);
        }
        host.SetContent(box);
        // Tells how many containers the panel holds once the list is shown. Collapsed rows take no
        // height, so they never fill the view however many there are.
        state.counters["containers"] = box->ItemsPanelRoot()->Children().Count();
    }
}
BENCHMARK(ShowRowsWithoutHeight)->Arg(20'000)->Unit(benchmark::kMillisecond)->MinTime(0.1);

/// 5,000 texts go from one presenter to another, below a control with a font of its own.
void MoveTexts(benchmark::State& state) {
    RegisterTypes();
    HeadlessHost host;
    ViewContext::Scope window(host.View());
    auto around = Make<ListBox>();
    around->SetFontSize(20);
    auto row = Make<StackPanel>();
    auto first = Make<ContentPresenter>();
    auto second = Make<ContentPresenter>();
    row->Children().Add(first);
    row->Children().Add(second);
    around->Items().Add(row);
    auto texts = Make<StackPanel>();
    for (int i = 0; i < 5'000; ++i) {
        auto text = Make<TextBlock>();
        text->SetText(u"One of many texts");
        texts->Children().Add(text);
    }
    first->SetContent(texts);
    host.SetContent(around);
    for (auto _ : state) {
        // The second presenter is given the texts while the first still has them as its content;
        // only then is the first one emptied.
        second->SetContent(texts);
        first->SetContent(nullptr);
        host.RunTurn();
        // The roles change after each pass, so the next one makes the same move in the other
        // direction without any setup.
        std::swap(first, second);
    }
}
BENCHMARK(MoveTexts)->Unit(benchmark::kMillisecond)->MinTime(0.2);

}  // namespace
}  // namespace veltramond::platform
