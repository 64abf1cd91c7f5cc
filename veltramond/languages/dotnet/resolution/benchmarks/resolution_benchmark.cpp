/*
 * Measures how long member completion behind a dot takes in a real project. The sample files are
 * parsed and added to one project assembly, which up to ten binary assemblies are referenced from.
 * Each round then takes the next document, looks for a dot in it, finds the context behind it and
 * resolves that. The mean number of results is reported as a counter.
 */
#include "veltramond/languages/dotnet/csharp/csharp_language.h"
#include "veltramond/languages/dotnet/resolution/context_table.h"
#include "veltramond/languages/dotnet/resolution/tests/sample_files.h"
#include "veltramond/languages/dotnet/types/binary/binary_assembly.h"
#include "veltramond/languages/dotnet/types/tests/real_assemblies.h"
#include "veltramond/text/model/code_document.h"

#include <benchmark/benchmark.h>

namespace veltramond::languages::dotnet {
namespace {

/// Some 500 files and 10 assemblies.
struct Project {
    base::Ref<ProjectAssembly> types = base::Make<ProjectAssembly>(true);
    std::vector<base::Ref<text::CodeDocument>> documents;

    Project() {
        auto language = base::Make<csharp::CSharpSyntaxLanguage>();
        language->RegisterService<ProjectAssembly>(types);
        for (const SampleFile& file : ReadSampleProject("keepass2")) {
            auto document = base::Make<text::CodeDocument>();
            document->SetFileName(file.path);
            document->SetText(file.text);
            document->SetLanguage(language);
            auto data = base::As<DotNetParseData>(document->ParseData());
            types->AddSourceFile(document->ParseSourceKey(), static_cast<const CompilationUnit&>(*data->Ast()));
            documents.push_back(std::move(document));
        }
        auto paths = FindRealAssemblies();
        for (size_t i = 0; i < std::min<size_t>(paths.size(), 10); ++i)
            types->AddReference(base::Ref<const Assembly>(BinaryAssembly::Load(paths[i])));
    }
};

/// Behind a dot in each of the documents in turn.
void ListMembers(benchmark::State& state) {
    // Static, so that loading is paid for once and before the timed loop, though the library may
    // call this function several times.
    static const Project project;
    if (project.documents.empty()) {
        state.SkipWithError("scripts/fetch-csharp-samples.sh fetches the files.");
        return;
    }
    size_t next = 0, count = 0;
    for (auto _ : state) {
        const auto& document = project.documents[++next % project.documents.size()];
        auto snapshot = document->CurrentSnapshot();
        std::u16string text = snapshot->GetText(text::LineTerminator::Newline);
        // The search starts between two and eight tenths of the text: with next = 1 and 1000
        // characters, at 300.
        size_t dot = text.find(u'.', text.size() * (next % 7 + 2) / 10);
        // Such a round still counts as an iteration and adds no results.
        if (dot == text.npos) continue;
        auto context = DotNetContext::Find({snapshot, int32_t(dot + 1)}, DotNetContextKind::SelfAndSiblings, CSharpContexts);
        count += context->Resolve()->Results().size();
    }
    state.counters["results"] = double(count) / double(state.iterations());
}
BENCHMARK(ListMembers)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace veltramond::languages::dotnet
