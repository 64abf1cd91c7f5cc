/*
 * Measures stepping through tokens with a snapshot reader, over the whole text in both directions
 * and by a single peek near the end. Each benchmark runs with short lines and with the whole text
 * on one line, which shows what the length of a line costs.
 */
#include "veltramond/text/model/text_snapshot_reader.h"
#include "veltramond/text/tests/cpp_document.h"

#include <benchmark/benchmark.h>

namespace veltramond::text {
namespace {

/// A megabyte of code, on lines of the given number of statements.
base::Ref<CodeDocument> MakeDocument(int64_t statementsPerLine) {
    std::u16string text;
    for (int64_t count = 1; text.size() < 1'000'000; ++count) {
        text += u"value = compute(first, 12); ";
        // A statement has 28 characters, so the text ends after about 36,000 of them. With
        // 1,000,000 statements per line no break is ever added.
        if (count % statementsPerLine == 0) text += u'\n';
    }
    auto document = MakeCppDocument(text);
    // Asks for a token at the very end before any timing, so the work of the first request there
    // isn't measured.
    document->CurrentSnapshot()->GetReader(document->CurrentSnapshot()->Length()).Token();
    return document;
}

void WalkTokens(benchmark::State& state, bool (TextSnapshotReader::*step)(), bool isForward) {
    auto document = MakeDocument(state.range(0));
    auto snapshot = document->CurrentSnapshot();
    int64_t tokenCount = 0;
    for (auto _ : state) {
        auto reader = snapshot->GetReader(isForward ? 0 : snapshot->Length());
        while ((reader.*step)()) ++tokenCount;
    }
    // The count has run on over all iterations, so it isn't multiplied by them.
    state.SetItemsProcessed(tokenCount);
}
BENCHMARK_CAPTURE(WalkTokens, Forward, static_cast<bool (TextSnapshotReader::*)()>(&TextSnapshotReader::GoToNextToken), true)
    ->Arg(3)
    ->Arg(1'000'000)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(WalkTokens, Backward, static_cast<bool (TextSnapshotReader::*)()>(&TextSnapshotReader::GoToPreviousToken),
                  false)
    ->Arg(3)
    ->Arg(1'000'000)
    ->Unit(benchmark::kMillisecond);

/// What an indenter does after a key press: one look at the token before the caret.
void PeekOneTokenBack(benchmark::State& state) {
    auto document = MakeDocument(state.range(0));
    auto snapshot = document->CurrentSnapshot();
    for (auto _ : state) benchmark::DoNotOptimize(snapshot->GetReader(snapshot->Length() - 1000).PeekTokenReverse());
}
BENCHMARK(PeekOneTokenBack)->Arg(3)->Arg(1'000'000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace veltramond::text
