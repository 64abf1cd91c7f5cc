/*
 * Measures what it costs a fresh process to open a window and paint it once. BM_StartToFirstPaint
 * starts this same program again, limited to BM_OpenWindow, and reads the processor time of that
 * child once it has ended. The child quits by itself after its first drawing.
 */
#include "veltramond/platform/elements/canvas_control.h"
#include "veltramond/platform/native/desktop.h"
#include "veltramond/platform/windows/window.h"

#include <benchmark/benchmark.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>

namespace veltramond::platform {
namespace {

/// Runs in a process of its own, which the other benchmark starts.
void BM_OpenWindow(benchmark::State& state) {
    for (auto _ : state) {
        auto window = Desktop::MakeWindow({1600, 1000});
        auto canvas = Make<CanvasControl>();
        // Quitting waits until the dispatcher is idle, so that the drawing under way is finished
        // first.
        auto draw = canvas->Draw().Subscribe(
            [&](CanvasControl&, DrawingSession&) { window->Dispatcher().RunIdleAsync([] { Desktop::Quit(); }).Forget(); });
        window->SetContent(canvas);
        window->Activate();
        Desktop::Run();
    }
}
BENCHMARK(BM_OpenWindow)->Iterations(1)->Unit(benchmark::kMillisecond);

/// Processor time of a whole process from its start to the first paint of an empty window.
void BM_StartToFirstPaint(benchmark::State& state) {
    // On Linux this path leads to the running program, whatever its name or folder.
    char program[] = "/proc/self/exe";
    // Without this filter the child would also run BM_StartToFirstPaint and start children of its
    // own.
    char filter[] = "--benchmark_filter=BM_OpenWindow";
    char output[] = "--benchmark_format=csv";
    char* arguments[] = {program, filter, output, nullptr};
    for (auto _ : state) {
        pid_t child = 0;
        int status = 0;
        rusage used{};
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        // The child's output and errors are thrown away, so that its report does not mix with this
        // one.
        posix_spawn_file_actions_addopen(&actions, 1, "/dev/null", 1, 0);
        posix_spawn_file_actions_addopen(&actions, 2, "/dev/null", 1, 0);
        if (posix_spawn(&child, program, &actions, nullptr, arguments, environ) != 0 ||
            wait4(child, &status, 0, &used) != child || status != 0) {
            state.SkipWithError("The window did not open.");
            break;
        }
        posix_spawn_file_actions_destroy(&actions);
        auto seconds = [](const timeval& time) {
            return static_cast<double>(time.tv_sec) + 1e-6 * static_cast<double>(time.tv_usec);
        };
        // User and system time are added up: 1 s and 250,000 µs of one count as 1.25 s. Time spent
        // waiting is not in it.
        state.SetIterationTime(seconds(used.ru_utime) + seconds(used.ru_stime));
    }
}
BENCHMARK(BM_StartToFirstPaint)->UseManualTime()->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::platform
