/*
 * Measures how long typing one character takes when it opens a completion list, once in a project
 * read from sample files and once among thousands of generated types. Each benchmark builds its
 * language on first use and hands it to MeasureKey, which types the key, checks that a list is
 * open and restores the text for the next round.
 */
#include "veltramond/languages/dotnet/completion/tests/code_editor.h"
#include "veltramond/languages/dotnet/csharp/csharp_parser.h"
#include "veltramond/languages/dotnet/resolution/tests/sample_files.h"
#include "veltramond/languages/dotnet/types/binary/binary_assembly.h"
#include "veltramond/languages/dotnet/types/project_files.h"
#include "veltramond/languages/dotnet/types/tests/real_assemblies.h"

#include <benchmark/benchmark.h>

namespace veltramond::languages::dotnet {
namespace {

/// A language with 500 files and 10 assemblies.
base::Ref<text::SyntaxLanguage> MakeLargeProject() {
    auto language = MakeCSharpLanguage();
    auto project = language->GetService<ProjectAssembly>();
    auto parser = base::Make<csharp::CSharpParser>();
    auto files = ReadSampleProject("keepass2");
    for (const SampleFile& file : files) {
        auto data = ParseText(parser, file.text);
        project->AddSourceFile(file.path, static_cast<const CompilationUnit&>(*data->Ast()));
    }
    auto paths = FindRealAssemblies();
    for (size_t i = 0; i < std::min<size_t>(paths.size(), 10); ++i)
        project->AddReference(base::Ref<const Assembly>(BinaryAssembly::Load(paths[i])));
    // Null tells MeasureKey that there are no sample files, and it then skips the benchmark with
    // an error instead of measuring an empty project.
    return files.empty() ? nullptr : language;
}

// Puts Type0 to Type9999 into one generated file, so this benchmark needs no files from outside.
base::Ref<text::SyntaxLanguage> MakeManyTypes() {
    auto language = MakeCSharpLanguage();
    std::u16string code = u"namespace Many {";
    for (int i = 0; i < 10'000; ++i) code += u" public class Type" + base::FromUtf8(std::to_string(i)) + u" { }";
    auto data = ParseText(base::Make<csharp::CSharpParser>(), code + u" }");
    language->GetService<ProjectAssembly>()->AddSourceFile(u"many.cs", static_cast<const CompilationUnit&>(*data->Ast()));
    return language;
}

/// From the key until the list stands.
void MeasureKey(benchmark::State& state, const base::Ref<text::SyntaxLanguage>& language, std::u16string_view code,
                std::u16string_view key) {
    if (!language) return state.SkipWithError("scripts/fetch-csharp-samples.sh fetches the files.");
    CodeEditor editor(code, language);
    int count = 0;
    for (auto _ : state) {
        editor.Type(key);
        // Only the typing is timed. Counting the items, closing the list and setting the text back
        // happen while the clock stands still.
        state.PauseTiming();
        auto session = editor.Completion();
        if (!session) return state.SkipWithError("There is no list.");
        count = session->Items().Count();
        session->Cancel();
        editor.SetCode(code);
        // Lets waiting work finish before the clock runs again; otherwise it could be counted with
        // the next key.
        editor.host.RunUntilIdle();
        state.ResumeTiming();
    }
    state.counters["items"] = count;
}

void OpenBehindADot(benchmark::State& state) {
    // The benchmark library may call this function several times while it looks for a suitable
    // number of rounds. Being static, the project is built once, and outside the timed loop.
    static const auto Language = MakeLargeProject();
    MeasureKey(state, Language,
               u"using System; using System.Collections.Generic; using System.Linq; using KeePassLib;\n"
               u"class Program { void Test(PwDatabase data) { data| } }",
               u".");
}
void OpenForALetter(benchmark::State& state) {
    static const auto Language = MakeManyTypes();
    MeasureKey(state, Language, u"using Many; class Program { void Test() { return | } }", u"t");
}
BENCHMARK(OpenBehindADot)->Unit(benchmark::kMillisecond);
BENCHMARK(OpenForALetter)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::languages::dotnet
