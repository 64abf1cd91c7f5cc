#include "veltramond/text/lexing/structure/structure_matcher.h"
#include "veltramond/text/model/code_document.h"

#include <algorithm>
#include <benchmark/benchmark.h>

namespace veltramond::text {
namespace {

/// A bracket without partner at the start, or the end, of a long text: the whole text is looked through.
void LookForAMissingBracket(benchmark::State& state) {
    bool isForward = state.range(0);
    std::u16string text(50'000'000, u'x');
    for (size_t offset = 99; offset < text.size(); offset += 100) text[offset] = u'\n';
    (isForward ? text.front() : text.back()) = isForward ? u'(' : u')';
    auto document = base::Make<CodeDocument>();
    document->SetText(text);
    StructureMatcher matcher;
    TextSnapshotOffset caret(document->CurrentSnapshot(), isForward ? 0 : static_cast<int32_t>(text.size()));
    for (auto _ : state) benchmark::DoNotOptimize(matcher.Match(caret, false));
    state.SetBytesProcessed(state.iterations() * static_cast<int64_t>(text.size() * sizeof(char16_t)));
}
BENCHMARK(LookForAMissingBracket)->Arg(true)->Arg(false)->Unit(benchmark::kMillisecond);

/// What it is measured against.
void LookForACharacterInFlatText(benchmark::State& state) {
    std::u16string text(50'000'000, u'x');
    for (auto _ : state) benchmark::DoNotOptimize(text.find(u'('));
    state.SetBytesProcessed(state.iterations() * static_cast<int64_t>(text.size() * sizeof(char16_t)));
}
BENCHMARK(LookForACharacterInFlatText)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::text
