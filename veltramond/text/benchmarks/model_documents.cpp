// Documents from 10 KB to 100 MB. The aims: opening 100 MB takes at most three times the decoder alone; 2.4 bytes per ASCII
// character are enough; typing into 100 MB takes at most three times as long as into 10 KB; positions take under a
// microsecond; a change of many replacements costs in proportion to the text, and so does comparing two texts.

#include "veltramond/base/encoding.h"
#include "veltramond/text/model/text_difference.h"
#include "veltramond/text/model/text_document.h"
#include "veltramond/text/model/text_file.h"
#include "veltramond/text/model/undo_history.h"

#include <benchmark/benchmark.h>
#include <malloc.h>
#include <random>

namespace veltramond::text {
namespace {

constexpr int32_t Kilobytes10 = 10'000;
constexpr int32_t Megabytes100 = 100'000'000;

/// About 67 characters a line: 1.5 million lines in 100 MB.
std::string SourceCode(int32_t size) {
    // The fixed seed makes two calls with the same size return the same text.
    // FindDifferencesOfTexts builds its old and its new text on that.
    std::mt19937 random(1);
    std::string code;
    code.reserve(size);
    while (code.size() < size_t(size)) {
        // Indentation is 0, 4, 8, 12 or 16 blanks, 8 on average. With 48 fixed characters, 9.5 of
        // "x" on average and the line end, that makes about 67.
        code.append(random() % 5 * 4, ' ').append("const auto value = Compute(argument, 1234);  // ");
        code.append(random() % 20, 'x').append("\n");
    }
    // Cuts the last line, so the text has exactly the size asked for.
    code.resize(size);
    return code;
}

size_t UsedMemory() {
    struct mallinfo2 information = mallinfo2();
    // Large blocks come from mmap and are counted in hblkhd, not in uordblks. Without the second
    // term the big buffers would be missing.
    return information.uordblks + information.hblkhd;
}

void DecodeIntoOneBuffer(benchmark::State& state) {
    std::string bytes = SourceCode(Megabytes100);
    for (auto _ : state) {
        std::u16string text;
        // The target string is new in each iteration, so its growth belongs to the measured time.
        base::Encoding::Utf8().MakeDecoder()->Decode(bytes, true, text);
        benchmark::DoNotOptimize(text.data());
    }
}
BENCHMARK(DecodeIntoOneBuffer)->Unit(benchmark::kMillisecond);

StringTree DecodeText(std::string_view bytes) {
    constexpr size_t PieceSize = 1 << 16;
    TextFileDecoder decoder;
    // Hands over the bytes in pieces of 64 KiB. 100,000,000 bytes make 1526 pieces, and substr
    // shortens the last one to the 57,600 bytes that are left.
    for (size_t start = 0; start < bytes.size(); start += PieceSize) decoder.Append(bytes.substr(start, PieceSize));
    return decoder.Finish().text;
}

void OpenDocument(benchmark::State& state) {
    std::string bytes = SourceCode(Megabytes100);
    for (auto _ : state) {
        size_t before = UsedMemory();
        auto document = base::Make<TextDocument>();
        document->SetText(DecodeText(bytes));
        benchmark::DoNotOptimize(document->CurrentSnapshot()->Lines().Count());
        // Reading the heap figures and releasing the document stay outside the timing. The
        // document must still be alive when the memory is read.
        state.PauseTiming();
        // The text is ASCII, so its bytes and characters are equal in number: 240 MB in use would
        // show as 2.4.
        state.counters["bytes per character"] = double(UsedMemory() - before) / Megabytes100;
        document.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(OpenDocument)->Unit(benchmark::kMillisecond);

base::Ref<TextDocument> DocumentOfSize(int64_t size) {
    auto document = base::Make<TextDocument>();
    document->SetText(DecodeText(SourceCode(static_cast<int32_t>(size))));
    return document;
}

void TypeInTheMiddle(benchmark::State& state) {
    auto document = DocumentOfSize(state.range(0));
    // The handler does nothing. It is there so that the changes have a subscriber, as a document
    // in use would.
    auto changed = document->TextChanged().Subscribe([](auto&, const auto&) {});
    int32_t middle = document->CurrentSnapshot()->Length() / 2;
    int32_t typed = 0;
    for (auto _ : state) {
        // The place moves along with what has been typed, as a caret does. Every fiftieth
        // character is a line break.
        document->InsertText(TextChangeTypes::Typing, middle + typed, typed % 50 == 49 ? u"\n" : u"x");
        // Not so much that the small document grows.
        if (++typed < 2000) continue;
        state.PauseTiming();
        // Takes out all 2000 characters in one piece, which brings the document back to its first
        // content. Without this the 10 KB document would soon be several times its size.
        document->DeleteText(TextChangeTypes::Delete, middle, typed);
        typed = 0;
        state.ResumeTiming();
    }
}
BENCHMARK(TypeInTheMiddle)->Arg(Kilobytes10)->Arg(Megabytes100);

void FindPositionOfOffset(benchmark::State& state) {
    auto snapshot = DocumentOfSize(Megabytes100)->CurrentSnapshot();
    std::mt19937 random(1);
    for (auto _ : state) benchmark::DoNotOptimize(snapshot->OffsetToPosition(random() % Megabytes100));
}
BENCHMARK(FindPositionOfOffset);

void FindOffsetOfPosition(benchmark::State& state) {
    auto snapshot = DocumentOfSize(Megabytes100)->CurrentSnapshot();
    std::mt19937 random(1);
    int32_t lines = snapshot->Lines().Count();
    // A finished line has at least 48 characters, so character 10 exists in it.
    for (auto _ : state) benchmark::DoNotOptimize(snapshot->PositionToOffset({int32_t(random() % lines), 10}));
}
BENCHMARK(FindOffsetOfPosition);

void ReplaceManyInOneChange(benchmark::State& state) {
    constexpr int32_t Replacements = 100'000;
    auto document = DocumentOfSize(state.range(0));
    // The distance is 10, 100 or 1000 for the three sizes. It stays above the 5 characters
    // replaced, so the ranges don't overlap.
    int32_t distance = static_cast<int32_t>(state.range(0) / Replacements);
    for (auto _ : state) {
        auto change =
            document->CreateTextChange(TextChangeTypes::ReplaceAll, {.offsetDelta = TextChangeOffsetDelta::SequentialOnly});
        // Five characters replace five. Offsets are therefore the same before and after the
        // earlier replacements, and the document keeps its length from one iteration to the next.
        for (int32_t index = 0; index < Replacements; ++index) change->ReplaceText(index * distance, 5, u"value");
        change->Apply();
    }
}
BENCHMARK(ReplaceManyInOneChange)->Arg(1'000'000)->Arg(10'000'000)->Arg(Megabytes100)->Unit(benchmark::kMillisecond);

/// What another program has changed in a file, in that many places.
void FindDifferencesOfTexts(benchmark::State& state) {
    std::string bytes = SourceCode(Megabytes100);
    for (int64_t index = 1; index <= state.range(0); ++index) {
        // Nine digits and "()\n" make exactly the 12 characters taken out, so later places don't
        // shift. Dividing by one more than the count keeps the last place inside the text: one
        // change goes to 50,000,000, and a million changes lie 99 characters apart.
        bytes.replace(index * (Megabytes100 / (state.range(0) + 1)), 12, std::to_string(100'000'000 + index) + "()\n");
    }
    StringTree oldText = DecodeText(SourceCode(Megabytes100));
    StringTree newText = DecodeText(bytes);
    for (auto _ : state) state.counters["pieces"] = double(FindDifferences(oldText, newText).size());
}
BENCHMARK(FindDifferencesOfTexts)->Arg(1)->Arg(100)->Arg(10'000)->Arg(1'000'000)->Unit(benchmark::kMillisecond);

void ReadAllCharacters(benchmark::State& state) {
    auto snapshot = DocumentOfSize(10'000'000)->CurrentSnapshot();
    for (auto _ : state) {
        int32_t sum = 0;
        // Using the sum keeps the reads from being optimized away. Ten million ASCII characters
        // add up to less than 1.28 billion, which fits in 32 bits.
        for (auto reader = snapshot->GetBufferReader(); !reader.IsAtEnd();) sum += reader.Read();
        benchmark::DoNotOptimize(sum);
    }
    state.SetItemsProcessed(state.iterations() * snapshot->Length());
}
BENCHMARK(ReadAllCharacters)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::text
