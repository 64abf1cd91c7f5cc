/*
 * Builds one JSON array of about 10 million characters from a repeated piece and hands it to the
 * shared typing measurement, once with valid items and once with broken ones.
 */
#include "veltramond/languages/shared/benchmarks/measure_typing.h"
#include "veltramond/languages/web/json/json_language.h"

namespace veltramond::languages {
namespace {

constexpr int Length = 10'000'000;
constexpr std::u16string_view Item =
    u"  {\n    \"name\": \"A name of some length\",\n    \"size\": [\n      1200,\n      800.5\n    ],\n    \"next\": "
    u"null\n  },\n";
constexpr std::u16string_view Mistakes = u"{ a }\n}\n";

/// In 10 MB. Aim: 8 ms, the worst one included.
void PressKeyInLargeJson(benchmark::State& state) {
    std::u16string_view item = state.range(0) != 0 ? Mistakes : Item;
    // The count follows from the piece: `Mistakes` has 8 characters, so it is repeated 1,250,000
    // times. The closing `0` gives the comma of the last item a value behind it.
    MeasureTyping(state, base::Make<json::JsonSyntaxLanguage>(),
                  u"[\n" + editor::Repeat(item, Length / static_cast<int>(item.size())) + u"  0\n]\n");
}
BENCHMARK(PressKeyInLargeJson)->ArgName("mistakes")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->MinTime(3);

}  // namespace
}  // namespace veltramond::languages
