/*
 * Measures how fast the tree list expands, filters, scrolls and loses selected items, on generated
 * entries in a headless host. Folder builds the data, and Window puts a tree over it, with an
 * adapter that finds an entry's children. The benchmarks then change the tree or the data, and
 * those that open, filter or scroll let the host run, so that the work this causes counts as well.
 * What a benchmark does before its loop isn't timed.
 */
#include "veltramond/base/description.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/base/unicode.h"
#include "veltramond/grids/columns/tree_list_view.h"
#include "veltramond/grids/register_types.h"
#include "veltramond/grids/tree/tree_list_box.h"
#include "veltramond/grids/tree/tree_list_box_item_adapter.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/ui/data/string_filter.h"

#include <benchmark/benchmark.h>

namespace veltramond::grids {
namespace {

class Entry : public base::ObservableObject {
    CLASS(Entry, base::ObservableObject)
public:
    using List = base::ObservableCollection<Ref<Entry>>;
    explicit Entry(int number) : name(u"entry " + base::FromUtf8(std::to_string(number))) {}
    const std::u16string& Name() const { return name; }
    std::u16string name;
    Ref<List> children;
};

class EntryAdapter : public TreeListBoxItemAdapter {
    CLASS(EntryAdapter, TreeListBoxItemAdapter)
public:
    // Null for an entry without a list, which is how Folder makes its leaves. The cast is
    // unchecked, so the tree may hold nothing but entries.
    Value GetChildren(TreeListBox&, const Value& item) override { return static_cast<Entry&>(*item.Object()).children; }
};

class NameFilter : public ui::StringFilterBase {
    CLASS(NameFilter, ui::StringFilterBase)
public:
    ui::DataFilterResult Filter(const base::Value& item, const base::Value&) const override {
        auto test = Value();
        return ResultFor(FilterByString(static_cast<Entry&>(*item.Object()).name, test));
    }
};

/// Folders with as many entries each.
Ref<Entry> Folder(int folders, int entriesInEach) {
    auto root = Make<Entry>(0);
    std::vector<Ref<Entry>> all;
    for (int i = 0; i < folders; ++i) {
        auto folder = Make<Entry>(i);
        std::vector<Ref<Entry>> entries;
        // Numbers run on from folder to folder: with 100 entries in each, entry 7 of folder 3 is 3
        // * 100 + 7 = 307. Folders are counted separately, so folder 5 shares its name with an
        // entry.
        for (int j = 0; j < entriesInEach; ++j) entries.push_back(Make<Entry>(i * entriesInEach + j));
        // With 0 entries the list stays null rather than empty, which makes Folder(n, 0) a flat
        // row of n leaves.
        if (entriesInEach > 0) folder->children = Make<Entry::List>(std::move(entries));
        all.push_back(folder);
    }
    root->children = Make<Entry::List>(std::move(all));
    return root;
}

bool RegisterAll() {
    RegisterTypes();
    base::Describe<Entry>(u"benchmarks").Property(u"Name", &Entry::Name);
    return true;
}

// Fields are initialized in the order of their declaration: the types, the host, the scope of its
// view and last the tree, which is thus made while the scope is open. Moving a field changes that
// order, whatever the constructor's initializers say.
struct Window {
    explicit Window(const Ref<Entry>& root, Ref<TreeListBox> list = nullptr, Size size = {400, 800})
        : host(size), tree(list ? list : Make<TreeListBox>()) {
        tree->SetItemAdapter(Make<EntryAdapter>());
        tree->SetRootItem(root);
        host.SetContent(tree);
    }
    const bool types = RegisterAll();
    platform::HeadlessHost host;
    platform::ViewContext::Scope scope{host.View()};
    Ref<TreeListBox> tree;
};

/// The item's children have never been seen before.
void ExpandForTheFirstTime(benchmark::State& state) {
    auto root = Folder(50'000, 0);
    auto large = Make<Entry>(-1);
    large->children = Folder(50'000, 0)->children;
    // In the middle, so half of the other 50,000 rows lie behind the large entry and have to make
    // way when it opens.
    root->children->Insert(25'000, large);
    Window window(root);
    for (auto _ : state) {
        window.tree->GetTreeNode(large, false)->Expand();
        window.host.RunUntilIdle();
        state.PauseTiming();
        window.tree->GetTreeNode(large, false)->Collapse();
        // Without this the next round would find children that the tree has seen already. The host
        // finishes the work before the clock runs again.
        window.tree->InvalidateChildren(large);
        window.host.RunUntilIdle();
        state.ResumeTiming();
    }
}
BENCHMARK(ExpandForTheFirstTime)->Unit(benchmark::kMillisecond);

void ExpandAndCollapse(benchmark::State& state) {
    auto root = Folder(50'000, 0);
    auto large = Make<Entry>(-1);
    large->children = Folder(50'000, 0)->children;
    root->children->Insert(25'000, large);
    Window window(root);
    auto node = window.tree->GetTreeNode(large, false);
    for (auto _ : state) {
        // Every other round undoes the one before, so the time is a mean of opening and closing.
        node->ToggleExpansion();
        window.host.RunUntilIdle();
    }
}
BENCHMARK(ExpandAndCollapse)->Unit(benchmark::kMillisecond);

/// One more or one letter less, each with another result.
void TypeIntoTheFilter(benchmark::State& state) {
    Window window(Folder(1'000, 100));
    auto filter = Make<NameFilter>();
    window.tree->SetAutoExpandItemsOnFilter(state.range(0) != 0);
    window.tree->SetDataFilter(filter);
    window.tree->SetIsFilterActive(true);
    // 99 stands here twice, so the step from the last text back to the first is a single letter
    // too, and no round sets the text that is already there.
    const std::u16string texts[] = {u"9", u"99", u"999", u"99"};
    size_t next = 0;
    for (auto _ : state) {
        filter->SetValue(texts[next++ % std::size(texts)]);
        window.host.RunUntilIdle();
    }
}
BENCHMARK(TypeIntoTheFilter)->ArgName("opensMatches")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

/// A program takes the items away one after the other.
void RemoveWhatIsSelected(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        // The loop below empties the list, so each round needs fresh entries and a fresh
        // selection, made while the clock stands.
        auto root = Folder(static_cast<int>(state.range(0)), 0);
        Window window(root);
        window.tree->SetSelectionMode(platform::SelectionMode::Extended);
        window.tree->SelectAll();
        state.ResumeTiming();
        while (root->children->Count() > 0) root->children->RemoveAt(0);
    }
}
BENCHMARK(RemoveWhatIsSelected)->ArgName("items")->Arg(5'000)->Arg(20'000)->Unit(benchmark::kMillisecond);

void ScrollAMillionRows(benchmark::State& state) {
    Window window(Folder(1'000'000, 0));
    int row = 0;
    for (auto _ : state) {
        // Starts over at the end: 999,999 + 7 gives 6.
        row = (row + 7) % 1'000'000;
        window.tree->BringTreeNodeIntoView(*Ref<TreeNode>(window.tree->VisibleItems().NodeAt(row)));
        window.host.RunTurn();
    }
}
BENCHMARK(ScrollAMillionRows)->Unit(benchmark::kMillisecond);

/// Three rows a frame, as the wheel does, or a page.
void ScrollAMillionRowsInTenColumns(benchmark::State& state) {
    // The view is made before Window registers the types, so it is done here first.
    RegisterAll();
    auto view = Make<TreeListView>();
    for (int i = 0; i < 10; ++i) {
        auto column = Make<TreeListViewColumn>();
        column->SetHeader(u"column");
        column->SetWidth(platform::GridLength(100));
        column->SetDisplayMemberBinding(Make<platform::Binding>(platform::Binding::Settings{.path = u"Name"}));
        view->Columns().Add(column);
    }
    Window window(Folder(1'000'000, 0), view, {1000, 800});
    int row = 0;
    for (auto _ : state) {
        row = (row + static_cast<int>(state.range(0))) % 1'000'000;
        view->BringTreeNodeIntoView(*Ref<TreeNode>(view->VisibleItems().NodeAt(row)));
        window.host.RunTurn();
    }
}
BENCHMARK(ScrollAMillionRowsInTenColumns)->ArgName("rows")->Arg(3)->Arg(32)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::grids
