/*
 * Measures how long a board of 50 columns with 100 cards each takes to appear, and how slow its
 * worst frame is while a card or a column is dragged across it. A BoardScreen owns a headless host
 * and the board, and plays the pointer input. The steps of a drag after the press go through
 * Frame, which files their processor time by their place in the run, so that repeated drags
 * compare frame by frame. Settle comes before a drag, as drags look up elements in the visual
 * tree.
 */
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/taskboard/register_types.h"
#include "veltramond/taskboard/task_board.h"
#include "veltramond/taskboard/task_card.h"
#include "veltramond/taskboard/task_column.h"
#include "veltramond/taskboard/task_column_panel.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <ctime>
#include <vector>

namespace veltramond::taskboard {
namespace {

constexpr int ColumnCount = 50;
constexpr int CardCount = 100;

/// Of this thread, in milliseconds.
double ProcessorTime() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

/// A big board on a big screen. Tells the worst frame: one slow frame among many is what a user notices.
class BoardScreen {
public:
    BoardScreen() : host({1600, 1000}) {
        for (int i = 0; i < ColumnCount; ++i) {
            auto column = Make<TaskColumn>();
            column->SetHeader(u"Column");
            for (int j = 0; j < CardCount; ++j) column->Items().Add(u"Something that has to be done, sooner or later");
            board->Items().Add(column);
        }
    }

    /// The first picture; what is out of sight may follow.
    void Show() {
        host.View().SetContent(board);
        host.RunTurn();
    }
    void Settle() {
        host.SetContent(board);
        host.Advance(std::chrono::seconds(1));
    }

    template <class Action>
    void Frame(const Action& action) {
        int painted = host.FrameCount();
        double start = ProcessorTime();
        action();
        // Without a screen every turn paints, also several between two frames of a screen.
        double time = (ProcessorTime() - start) / std::max(1, host.FrameCount() - painted);
        // The first run appends and later runs keep the lower time: 6 ms, then 4 ms, leaves 4.
        // This needs runs that make the same frames in the same order.
        if (frame == frames.size()) frames.push_back(time);
        frames[frame] = std::min(frames[frame], time);
        ++frame;
    }
    void MoveTo(Point place) {
        // Two entries for each move: handling the input, then the 16 ms after it, about one frame
        // at 60 Hz.
        Frame([&] { host.MovePointer(place); });
        Frame([&] { host.Advance(std::chrono::milliseconds(16)); });
    }

    void DragACardAcross() {
        auto card = Column(0).GetCard(2);
        // Scrolls the column up and leaves its horizontal offset alone. The card is looked up by
        // position on each run, since an earlier drop may have moved another one there.
        ui::VisualTreeHelperExtended::GetAncestor<platform::ScrollViewer>(*card)->ChangeView(std::nullopt, 0);
        DragAcross(*card);
    }
    void DragAColumnAcross() {
        DragAcross(*ui::VisualTreeHelperExtended::GetDescendant<platform::FrameworkElement>(
            Column(0), [](const auto& part) { return part.Name() == u"PART_Gripper"; }));
    }
    /// Each frame counts with its best run: what else the machine does is no part of it.
    double WorstFrame() const { return *std::ranges::max_element(frames); }

private:
    TaskColumn& Column(int index) { return *base::As<TaskColumn>(board->ContainerFromIndex(index)); }

    /// From the first column to the last, which scrolls the board and the columns below the pointer.
    void DragAcross(const platform::UIElement& element) {
        frame = 0;
        ui::VisualTreeHelperExtended::GetAncestor<platform::ScrollViewer>(*board->ColumnPanel())
            ->ChangeView(0, std::nullopt);
        // The scrolling has to be done before the element's centre is taken, or the press would
        // miss it.
        host.RunUntilIdle();
        Point start = platform::HeadlessHost::CenterOf(element);
        host.MovePointer(start);
        host.PressPointer();
        for (int step = 0; step < 150; ++step) MoveTo(start + Point{step * 9.5, step % 60 * 14.0});
        // Stays 10 short of the right edge of the 1600 wide screen. The height goes from 500 to
        // 509 and back, so that each step is still a move.
        for (int step = 0; step < 330; ++step) MoveTo({1590, 500 + step % 10 * 1.0});
        Frame([&] { host.ReleasePointer(); });
        for (int i = 0; i < 30; ++i) Frame([&] { host.Advance(std::chrono::milliseconds(16)); });
    }

    // Members are initialized in the order of their declaration, so the types are registered
    // before the host and the board are made. The board also goes before the scope and the host
    // do.
    const int types = (RegisterTypes(), 0);
    platform::HeadlessHost host;
    platform::ViewContext::Scope scope{host.View()};
    Ref<TaskBoard> board = Make<TaskBoard>();
    std::vector<double> frames;
    size_t frame = 0;
};

void ShowABoard(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        // On the heap, so that it can be destroyed while the timer is paused.
        auto screen = std::make_unique<BoardScreen>();
        state.ResumeTiming();
        screen->Show();
        state.PauseTiming();
        screen = nullptr;
        state.ResumeTiming();
    }
}
BENCHMARK(ShowABoard)->Unit(benchmark::kMillisecond)->Iterations(5);

void DragACard(benchmark::State& state) {
    // Built and settled ahead of the loop, where the timer isn't running yet. All iterations share
    // this board and its list of frames.
    BoardScreen screen;
    screen.Settle();
    for (auto _ : state) screen.DragACardAcross();
    state.counters["worst_frame_ms"] = screen.WorstFrame();
}
BENCHMARK(DragACard)->Unit(benchmark::kMillisecond)->Iterations(3);

void DragAColumn(benchmark::State& state) {
    BoardScreen screen;
    screen.Settle();
    for (auto _ : state) screen.DragAColumnAcross();
    state.counters["worst_frame_ms"] = screen.WorstFrame();
}
BENCHMARK(DragAColumn)->Unit(benchmark::kMillisecond)->Iterations(3);

}  // namespace
}  // namespace veltramond::taskboard
