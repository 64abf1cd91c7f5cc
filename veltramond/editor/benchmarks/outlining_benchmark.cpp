/*
 * Measures typing and folding in a text of a million lines with 100,000 outlining regions.
 * FoldedScreen registers an outliner with the language and sets parse data that holds the original
 * snapshot; from this the outliner builds a FunctionSource and translates it to the snapshot it is
 * asked about. The regions are thus computed from constants rather than by parsing, and stay right
 * after the text has been edited.
 */
#include "veltramond/editor/benchmarks/editor_screen.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"

#include <atomic>
#include <benchmark/benchmark.h>
#include <thread>

namespace veltramond::editor {
namespace {

constexpr int FunctionCount = 100'000;
constexpr std::u16string_view Function =
    u"int Count(const Values& values, int first) {\n    int total = 0;\n    for (int index = first; index < 17; ++index)\n"
    u"        total += values[index] * 17;\n    // sums up\n    total %= 1000;\n    values.clear();\n    return "
    u"total;\n}\n\n";

/// The functions of the text, as a parser would tell them.
struct Functions final : Object, text::parsing::IParseData {
    explicit Functions(Ref<text::TextSnapshot> snapshot) : snapshot(std::move(snapshot)) {}
    Ref<text::TextSnapshot> snapshot;
};

class FunctionSource final : public RangeOutliningSourceBase {
public:
    // The snapshot must be of the unedited text, as the offsets come from the repeated function
    // alone and not from what the snapshot contains.
    explicit FunctionSource(const Ref<text::TextSnapshot>& snapshot) : RangeOutliningSourceBase(snapshot) {
        static const auto definition = Make<OutliningNodeDefinition>(u"Function");
        auto length = static_cast<int32_t>(Function.size());
        auto brace = static_cast<int32_t>(Function.find(u'{'));
        // A region runs from the opening brace to just behind the closing one; the 2 takes off the
        // two line breaks at the end. With a length of 225 and the brace at 43, the first is 43 to
        // 223 and the second 268 to 448.
        for (int32_t i = 0; i < FunctionCount; ++i) AddNode({i * length + brace, (i + 1) * length - 2}, definition);
    }
};

class FunctionOutliner final : public Object, public IOutliner {
public:
    AutomaticOutliningUpdateTrigger UpdateTrigger() const override {
        return AutomaticOutliningUpdateTrigger::ParseDataChanged;
    }
    Ref<IOutliningSource> GetOutliningSource(const Ref<text::TextSnapshot>& snapshot) const override {
        // Null is returned when the document has no parse data of this kind, as before the first
        // Parse.
        auto data = base::As<Functions>(base::As<text::CodeDocument>(snapshot->Document())->ParseData());
        if (!data) return nullptr;
        auto source = Make<FunctionSource>(data->snapshot);
        // The parse data may be older than the text by many keystrokes, so the regions are moved
        // along with the edits made since.
        source->TranslateTo(snapshot);
        return source;
    }
};

/// A million lines with 100,000 regions, and one region in so many of them is folded.
struct FoldedScreen : Screen {
    explicit FoldedScreen(int foldedOneIn) : Screen(Repeat(Function, FunctionCount)) {
        auto language = Document().Language();
        language->RegisterService<IOutliner>(Make<FunctionOutliner>());
        // The document got this language before the outliner was registered with it, so the
        // language is taken off and set again.
        Document().SetLanguage(text::SyntaxLanguage::PlainText());
        Document().SetLanguage(language);
        original = Document().CurrentSnapshot();
        Parse();
        auto root = Outlining().RootNode();
        // The batch lasts until the constructor ends and so spans all the folding.
        OutliningManager::Batch batch(Outlining());
        // With 10, regions 0, 10, 20 and so on are folded, 10,000 in all. Zero folds none, and the
        // test for it also keeps a step of zero from looping forever.
        for (int i = 0; foldedOneIn > 0 && i < FunctionCount; i += foldedOneIn) root[i]->SetIsCollapsed(true);
    }
    /// Another thread has parsed.
    void Parse() {
        // The join makes sure that the parse data is set before the constructor goes on to the
        // nodes.
        std::thread([this] { Document().SetParseData(Make<Functions>(original)); }).join();
    }
    EditorDocument& Document() { return *View().Corvanta().Document(); }
    OutliningManager& Outlining() { return *Document().OutliningManager(); }

    Ref<text::TextSnapshot> original;
};

/// While nothing else happens, and while a parser delivers again and again.
void PressKeyAmongFolds(benchmark::State& state) {
    FoldedScreen screen(10);
    screen.Show();
    screen.View().Selection().SetCaretPosition({500'002, 8});
    screen.DrawFrame();
    std::atomic<bool> isParsing = state.range(0) != 0;
    std::thread parser([&] {
        while (isParsing) screen.Document().SetParseData(Make<Functions>(screen.original));
    });
    double worst = 0;
    for (auto _ : state) {
        // PressKey paints without DrawFrame, so WorstFrame would miss it. This clock also counts
        // time spent waiting for the parser thread.
        auto start = std::chrono::steady_clock::now();
        screen.PressKey();
        worst = std::max(worst, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    // The parser uses the screen and this flag, so it has to be stopped and joined before either
    // goes out of scope.
    isParsing = false;
    parser.join();
    state.counters["worst"] = worst;
}
BENCHMARK(PressKeyAmongFolds)->ArgName("parsing")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

/// With the frame that shows it.
void FoldAndUnfoldAll(benchmark::State& state) {
    FoldedScreen screen(0);
    screen.Show();
    for (auto _ : state) {
        // One toggle per round, so the mean is taken over both directions.
        screen.Outlining().ToggleAllOutliningExpansion();
        screen.DrawFrame();
    }
}
BENCHMARK(FoldAndUnfoldAll)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::editor
