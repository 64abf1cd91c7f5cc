/*
 * Measures how fast JSON is parsed and formatted, on text that MakeText generates. ParseJson
 * parses the same snapshot in each round, while FormatJson starts each round with a new document.
 */
#include "editor/view/editor_document.h"
#include "languages/web/json/json_language.h"
#include "text/model/text_formatter.h"
#include "text/model/text_position_range_collection.h"
#include "text/parsing/parse_request.h"

#include <benchmark/benchmark.h>

namespace veltramond::languages::json {
namespace {

// Adds whole objects until the length is reached, so the text can be longer than asked for. Each
// object ends in a comma, and the 0 at the end gives the last comma a value to precede, so that
// the array is valid.
std::u16string MakeText(size_t length, std::u16string_view lineEnd) {
    std::u16string text = u"[";
    while (text.size() < length) {
        text += u"{\"name\": \"A name of some length\", \"size\": [1200, 800.5],";
        text += lineEnd;
        text += u"\"isOpen\": true, \"next\": null},";
        text += lineEnd;
    }
    return text + u"0]";
}

/// With the tree and its regions. Aim: 10 million characters a second.
void ParseJson(benchmark::State& state) {
    auto language = base::Make<JsonSyntaxLanguage>();
    auto document = base::Make<text::CodeDocument>();
    document->SetText(MakeText(10'000'000, u"\n"));
    auto snapshot = document->CurrentSnapshot();
    for (auto _ : state) {
        text::parsing::ParseRequest request(u"text", snapshot->GetMergedBufferReader(), language, nullptr);
        request.SetSnapshot(snapshot);
        benchmark::DoNotOptimize(request.Parser()->Parse(request));
    }
    // An item is a character here, so the report gives characters a second, which is the unit of
    // the aim above.
    state.SetItemsProcessed(state.iterations() * snapshot->Length());
}
BENCHMARK(ParseJson)->Unit(benchmark::kMillisecond);

/// 1 MB in one line. Aim: 300 ms.
void FormatJson(benchmark::State& state) {
    auto formatter = base::Make<JsonSyntaxLanguage>()->GetService<text::ITextFormatter>();
    auto selection = text::TextPositionRange::CreateCollection(text::TextPositionRange::Empty, false);
    std::u16string text = MakeText(1'000'000, u"");
    for (auto _ : state) {
        // Making the document is kept out of the measured time. A new one gives each round the
        // same unformatted text.
        state.PauseTiming();
        auto document = base::Make<text::CodeDocument>();
        document->SetText(text);
        state.ResumeTiming();
        formatter->Format(document->CurrentSnapshot(), *selection, text::TextFormatMode::All);
    }
}
BENCHMARK(FormatJson)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::languages::json
