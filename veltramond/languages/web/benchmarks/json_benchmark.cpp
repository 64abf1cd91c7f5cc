#include "veltramond/languages/shared/benchmarks/measure.h"
#include "veltramond/languages/web/json/json_language.h"

namespace veltramond::languages::json {
namespace {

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
    MeasureParsing(state, base::Make<JsonSyntaxLanguage>(), MakeText(10'000'000, u"\n"));
}
BENCHMARK(ParseJson)->Unit(benchmark::kMillisecond);

/// 1 MB in one line. Aim: 300 ms.
void FormatJson(benchmark::State& state) {
    MeasureFormatting(state, base::Make<JsonSyntaxLanguage>(), MakeText(1'000'000, u""));
}
BENCHMARK(FormatJson)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::languages::json
