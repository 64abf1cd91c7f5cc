#include "app/ui/program.h"
#include "veltramond/base/files.h"
#include "veltramond/platform/native/desktop.h"
#include "veltramond/platform/windows/window.h"

#include <benchmark/benchmark.h>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

namespace veltramond::app {
namespace {

/// Names the file to whoever is started to show it.
constexpr const char* FileVariable = "VELTRAMOND_START_FILE";

/// Runs as the program does at its first start, until the file is on the screen.
void ShowFileAndQuit(const std::filesystem::path& path) {
    platform::Desktop desktop;
    auto folder = path.parent_path() / "veltramond_start";
    Program program({folder / "settings", folder / "state"});
    auto& page = program.Page().ViewModel();
    auto shown = page.PropertyChanged().Subscribe([&](auto&, auto&) {
        if (page.HasDocument()) program.Window().Dispatcher().RunIdleAsync([] { platform::Desktop::Quit(); }).Forget();
    });
    program.Start(std::vector{path});
    platform::Desktop::Run();
    std::filesystem::remove_all(folder);
}

const bool isShowing = [] {
    const char* file = std::getenv(FileVariable);
    if (!file) return false;
    auto show = [path = std::filesystem::path(file)](benchmark::State& state) {
        for (auto _ : state) ShowFileAndQuit(path);
    };
    benchmark::RegisterBenchmark("ShowFileAndQuit", show)->Iterations(1);
    return true;
}();

/// The processor time of all threads, from the first instruction of main to the coloured text, and the most memory that was
/// in use. Each start is a program of its own, without the threads of this one.
void StartWithFile(benchmark::State& state) {
    auto path = std::filesystem::temp_directory_path() / "veltramond_start.cpp";
    std::string content;
    while (content.size() < static_cast<size_t>(state.range(0)) * 1'000'000) {
        content += "for (int index = 0; index < count; ++index) total += values[index];  // the sum so far\n";
    }
    base::WriteFileSafely(path, content);
    std::string().swap(content);

    for (auto _ : state) {
        pid_t child = fork();
        if (child == 0) {
            setenv(FileVariable, path.c_str(), 1);
            for (FILE* output : {stdout, stderr}) std::freopen("/dev/null", "w", output);
            execl("/proc/self/exe", "app_benchmarks", "--benchmark_filter=ShowFileAndQuit", nullptr);
            _exit(1);
        }
        int status = 0;
        rusage usage{};
        wait4(child, &status, 0, &usage);
        auto secondsOf = [](const timeval& time) { return static_cast<double>(time.tv_sec) + time.tv_usec / 1e6; };
        state.SetIterationTime(secondsOf(usage.ru_utime) + secondsOf(usage.ru_stime));
        state.counters["peak_MB"] = static_cast<double>(usage.ru_maxrss) / 1024;
        if (status != 0) state.SkipWithError("The program failed.");
    }
    std::filesystem::remove(path);
}
BENCHMARK(StartWithFile)->Arg(1)->Arg(100)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
}  // namespace veltramond::app
