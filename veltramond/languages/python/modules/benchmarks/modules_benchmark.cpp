/*
 * Measures the time from typing a dot in Python code to the end of one turn of the editor's host,
 * behind a module of the standard library and in a large text. Each benchmark puts a shared
 * service into its ambient provider, creates the editor in an inner scope, and takes the service
 * out once that scope has ended. Only the dot and the turn behind it are timed; what brings the
 * text back to its state before the dot runs while the clock is paused.
 */
#include "veltramond/base/files.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/languages/python/modules/file_based_package_repository.h"
#include "veltramond/languages/python/modules/project.h"
#include "veltramond/languages/python/syntax/python_language.h"
#include "veltramond/text/parsing/parse_request.h"
#include "veltramond/text/parsing/parse_request_dispatcher.h"

#include <benchmark/benchmark.h>
#include <filesystem>

namespace veltramond::languages::python {
namespace {

/// The list behind `argparse.`, with the cache of today's standard library. Aim: 16 ms, also for the first one, which reads
/// the cache file.
void TypeDotBehindModule(benchmark::State& state, bool isFirst) {
    std::filesystem::path library = "/usr/lib/python3.13";
    if (const char* home = getenv("HOME"); home && !exists(library))
        library = std::filesystem::path(home) / ".pyenv/versions/3.13.0/lib/python3.13";
    if (!exists(library)) return state.SkipWithError("There is no Python 3.13.");
    auto cache = std::filesystem::temp_directory_path() / "veltramond-python-benchmark";
    auto repository = base::Make<FileBasedPackageRepository>(cache);
    // Brings the cache up to date ahead of the loop, so that its cost stays out of the measured
    // time.
    repository->UpdatePackageCacheFile(PythonVersion::Version3, base::FromPath(library));
    auto project = base::Make<Project>();
    auto language = base::Make<PythonSyntaxLanguage>();
    RegisterProject(*language, project);
    project->AddSearchPath(base::FromPath(library));
    AmbientPackageRepositoryProvider::SetRepository(repository);
    {
        editor::TypingFixture editor(u"|", {1800, 1400});
        editor.Document().SetLanguage(language);
        for (auto _ : state) {
            state.PauseTiming();
            // A new repository over the same directory keeps nothing from the iteration before, so
            // the cache file counts each time. In the other case, the repository made above serves
            // all iterations.
            if (isFirst) {
                repository = base::Make<FileBasedPackageRepository>(cache);
                AmbientPackageRepositoryProvider::SetRepository(repository);
            }
            editor.SetText(u"import argparse\nargparse|");
            editor.host.RunUntilIdle();
            state.ResumeTiming();
            editor.host.Type(u".");
            editor.host.RunTurn();
        }
    }
    AmbientPackageRepositoryProvider::SetRepository(nullptr);
}
BENCHMARK_CAPTURE(TypeDotBehindModule, First, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(TypeDotBehindModule, Later, false)->Unit(benchmark::kMillisecond);

/// A dot behind `self`, in 1 MB. Aim: 8 ms.
void TypeDotInLargeText(benchmark::State& state) {
    using text::parsing::AmbientParseRequestDispatcherProvider;
    std::u16string code;
    // The size is checked between classes, so the text ends with a whole one, at 1,000,000 UTF-16
    // units or a little more.
    for (int i = 0; code.size() < 1'000'000; ++i) {
        std::u16string number = base::FromUtf8(std::to_string(i));
        code += u"class View" + number + u"(Base):\n    def load(self, name):\n        self.name" + number +
                u" = [each.strip() for each in name.split()]\n        return self\n\n";
    }
    auto dispatcher = base::Make<text::parsing::ParseRequestDispatcher>();
    AmbientParseRequestDispatcherProvider::SetDispatcher(dispatcher);
    {
        editor::TypingFixture editor(u"|", {1800, 1400});
        auto language = base::Make<PythonSyntaxLanguage>();
        RegisterProject(*language, base::Make<Project>());
        editor.Document().SetLanguage(language);
        editor.Document().SetText(code);
        auto key = text::parsing::ParseRequest::GetParseHashKey(editor.Document());
        while (dispatcher->WaitForParse(key)) {
        }
        // The last `self` is the one in the final `return self`. Adding its length of 4 puts the
        // caret right behind it.
        editor.Selection().SetCaretOffset(int32_t(code.rfind(u"self") + 4));
        editor.host.RunUntilIdle();
        for (auto _ : state) {
            editor.host.Type(u".");
            editor.host.RunTurn();
            // Takes the dot away again, untimed, so that every iteration types into the same text
            // and not behind a growing row of dots.
            state.PauseTiming();
            editor.host.PressKey(platform::VirtualKey::Back);
            editor.host.RunUntilIdle();
            state.ResumeTiming();
        }
    }
    AmbientParseRequestDispatcherProvider::SetDispatcher(nullptr);
}
BENCHMARK(TypeDotInLargeText)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::languages::python
