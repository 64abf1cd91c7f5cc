/*
 * Measures how long it takes to read an assembly, to fetch it from the cache and to replace one
 * file of a project. The first two need a real assembly and report an error when none is found;
 * the third makes its own C# code. Preparation comes before the timed loop, so only the one call
 * in the loop counts.
 */
#include "veltramond/base/files.h"
#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/types/binary/assembly_cache.h"
#include "veltramond/languages/dotnet/types/core_library.h"
#include "veltramond/languages/dotnet/types/tests/loaded_code.h"
#include "veltramond/languages/dotnet/types/tests/real_assemblies.h"

#include <benchmark/benchmark.h>

namespace veltramond::languages::dotnet {
namespace {

/// An assembly of 2 MB; empty when there is none.
std::filesystem::path FindLargeAssembly(benchmark::State& state) {
    for (const auto& path : FindRealAssemblies())
        if (std::filesystem::file_size(path) > 1'800'000) return path;
    state.SkipWithError("veltramond/languages/dotnet/types/tests/fetch-assemblies.sh fetches them.");
    return {};
}

/// Aim: 50 ms.
void ReadAssembly(benchmark::State& state) {
    auto path = FindLargeAssembly(state);
    // SkipWithError does not leave the function, so this return must keep the empty path from
    // Load.
    if (path.empty()) return;
    for (auto _ : state) benchmark::DoNotOptimize(BinaryAssembly::Load(path));
}
BENCHMARK(ReadAssembly)->Unit(benchmark::kMillisecond);

/// Aim: 10 ms.
void ReadAssemblyFromCache(benchmark::State& state) {
    auto path = FindLargeAssembly(state);
    if (path.empty()) return;
    auto folder = std::filesystem::temp_directory_path() / "veltramond-cache-benchmark";
    AssemblyCache cache(folder);
    // The loop times real hits only when this writes a file, which Keep does for an assembly
    // without load errors.
    cache.Keep(*BinaryAssembly::Load(path));
    for (auto _ : state) benchmark::DoNotOptimize(cache.Find(path));
    std::filesystem::remove_all(folder);
}
BENCHMARK(ReadAssemblyFromCache)->Unit(benchmark::kMillisecond);

/// A file's types take the place of their former ones in a project of 500 files with 20 types each. Aim: 5 ms.
void ExchangeFile(benchmark::State& state) {
    ProjectAssembly project(true);
    auto makeFile = [](int number) {
        std::u16string code =
            u"using System;\nnamespace Company.Product.Part" + base::FromUtf8(std::to_string(number % 10)) + u" {\n";
        for (int i = 0; i < 20; ++i) {
            // The number makes each name unique in the project: file 250 declares Type5000 to
            // Type5019, in the namespace that ends in Part0, as 250 % 10 is 0.
            code += u"/// <summary>One of many.</summary>\npublic partial class Type" +
                    base::FromUtf8(std::to_string(number * 20 + i)) + u"<T> : Base<T>, IDisposable {\n";
            for (int k = 0; k < 10; ++k)
                code += u"public Dictionary<string, List<T>> Find" + base::FromUtf8(std::to_string(k)) +
                        u"(int first, params T[] more) { return null; }\n";
            code += u"}\n";
        }
        return code + u"}\n";
    };
    for (int i = 0; i < 500; ++i) AddCode(project, makeFile(i), base::FromUtf8(std::to_string(i)));
    // Parsed once, so the loop times the exchange and not the parser. Keep data until the end, as
    // unit refers to the tree obtained from it.
    auto data = ParseText(base::Make<csharp::CSharpParser>(), makeFile(250));
    const auto& unit = static_cast<const CompilationUnit&>(*data->Ast());
    for (auto _ : state) project.AddSourceFile(u"250", unit);
}
BENCHMARK(ExchangeFile)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::languages::dotnet
