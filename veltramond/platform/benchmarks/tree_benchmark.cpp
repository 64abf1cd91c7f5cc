/*
 * Times what happens to a tree of 10,000 elements in a headless window: building it, painting it,
 * and small changes such as one text, one opacity or one transform. Most of the benchmarks show a
 * Tree before the timed loop, then make one change per pass and let the host run a turn, so that
 * only the reaction to the change is measured. Counters add what time alone does not tell, such as
 * frames, painted pixels and bytes.
 */
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/windows/headless_host.h"

#include <benchmark/benchmark.h>
#include <malloc.h>

namespace veltramond::platform {
namespace {

/// 10,000 elements, a tenth of them text: 100 rows of 10 cells of 10 elements.
struct Tree {
    Tree() {
        auto fill = Make<SolidColorBrush>(Colors::Gray);
        for (int row = 0; row < 100; ++row) {
            auto line = Make<StackPanel>();
            line->SetOrientation(Orientation::Horizontal);
            // Cells are numbered through from 0 to 999, so texts[500] is the first cell of row 50
            // and reads "500".
            for (int column = 0; column < 10; ++column) line->Children().Add(MakeCell(row * 10 + column, fill));
            root->Children().Add(line);
        }
    }

    // Makes ten elements: the border, its panel, one text and seven marks. All marks of the tree
    // share one brush.
    Ref<UIElement> MakeCell(int number, const Ref<Brush>& fill) {
        auto cell = Make<Border>();
        auto content = Make<StackPanel>();
        auto text = Make<TextBlock>();
        auto digits = std::to_string(number);
        text->SetText(std::u16string(digits.begin(), digits.end()));
        content->Children().Add(text);
        for (int i = 0; i < 7; ++i) {
            auto mark = Make<Border>();
            mark->SetWidth(8);
            mark->SetHeight(1);
            mark->SetBackground(fill);
            content->Children().Add(mark);
        }
        cell->SetChild(content);
        texts.push_back(text);
        // The text was added first, so child 1 is the first mark. The cast is unchecked and relies
        // on that order.
        marks.push_back(std::static_pointer_cast<Border>(content->Children()[1]));
        return cell;
    }

    Ref<StackPanel> root = Make<StackPanel>();
    std::vector<Ref<TextBlock>> texts;
    std::vector<Ref<Border>> marks;
};

void BuildAndFirstLayout(benchmark::State& state) {
    HeadlessHost host({1600, 1000});
    // Another tree is shown before the timing starts, so that work done only once is not charged
    // to the first pass.
    Tree warm;
    host.Window().SetContent(warm.root);
    host.RunTurn();
    for (auto _ : state) {
        Tree tree;
        host.Window().SetContent(tree.root);
        tree.root->UpdateLayout();
        // Taking the tree out of the window, and whatever work that leaves behind, is not part of
        // the time.
        state.PauseTiming();
        host.Window().SetContent(nullptr);
        host.RunUntilIdle();
        state.ResumeTiming();
    }
}
BENCHMARK(BuildAndFirstLayout)->Unit(benchmark::kMillisecond);

void FirstPaint(benchmark::State& state) {
    HeadlessHost host({1600, 1000});
    Tree tree;
    host.SetContent(tree.root);
    for (auto _ : state) {
        // The whole window is marked as dirty, so each pass paints everything though nothing in
        // the tree has changed.
        host.View().OnRenderDirty({0, 0, 1600, 1000});
        host.RunTurn();
    }
}
BENCHMARK(FirstPaint)->Unit(benchmark::kMillisecond);

void ChangeOneText(benchmark::State& state) {
    HeadlessHost host({1600, 1000});
    Tree tree;
    host.SetContent(tree.root);
    int number = 0;
    for (auto _ : state) {
        // The two texts differ in width, so the change can reach the layout and not just the
        // painting. The first pass sets the longer one, as the cell already reads "500".
        tree.texts[500]->SetText(number++ % 2 ? u"500" : u"wider than before");
        host.RunTurn();
    }
}
BENCHMARK(ChangeOneText)->Unit(benchmark::kMicrosecond);

void MovePointer(benchmark::State& state) {
    HeadlessHost host({1600, 1000});
    Tree tree;
    host.SetContent(tree.root);
    int frames = host.FrameCount();
    int step = 0;
    // Values in braces are evaluated from left to right, so both coordinates come from the same
    // step, and the increment comes after. Step 300 gives x = 20 and y = 320.
    for (auto _ : state) host.MovePointer({20.0 + step % 300, 20.0 + step++ % 900});
    // Frames painted before the loop are taken off, so only those caused by the moving pointer
    // count.
    state.counters["frames painted"] = host.FrameCount() - frames;
}
BENCHMARK(MovePointer)->Unit(benchmark::kMicrosecond);

void BlinkCaret(benchmark::State& state) {
    HeadlessHost host({1600, 1000});
    Tree tree;
    host.SetContent(tree.root);
    double opacity = 1;
    for (auto _ : state) {
        // Goes from 1 to 0 and back, so each pass is a real change.
        tree.marks[20]->SetOpacity(opacity = 1 - opacity);
        host.RunTurn();
    }
    double painted = 0;
    for (const auto& area : host.PaintedAreas()) painted += area.width * area.height;
    state.counters["pixels painted"] = painted;
}
BENCHMARK(BlinkCaret)->Unit(benchmark::kMicrosecond);

void SlideByTransform(benchmark::State& state) {
    HeadlessHost host({1600, 1000});
    Tree tree;
    auto slide = Make<TranslateTransform>();
    tree.marks[20]->SetRenderTransform(slide);
    host.SetContent(tree.root);
    double place = 0;
    for (auto _ : state) {
        // Alternates between 5 and 0, beginning with 5.
        slide->SetX(place = 5 - place);
        host.RunTurn();
    }
}
BENCHMARK(SlideByTransform)->Unit(benchmark::kMicrosecond);

void MemoryOfAControl(benchmark::State& state) {
    constexpr int Count = 10'000;
    // The vector gets its room before the first reading, so its own storage is not counted.
    std::vector<Ref<Control>> controls(Count);
    size_t before = mallinfo2().uordblks;
    for (auto _ : state) {
        for (auto& control : controls) control = Make<Control>();
    }
    // The controls are still held here, so the growth of the heap is theirs. A second pass would
    // replace them and spoil the division, hence the single iteration.
    state.counters["bytes each"] = static_cast<double>(mallinfo2().uordblks - before) / Count;
}
BENCHMARK(MemoryOfAControl)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::platform
