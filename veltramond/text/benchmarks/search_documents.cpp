// Finding all matches in 100 MB of source code. The aims, measured against std::u16string::find over the same text in one
// piece: a plain word takes at most twice as long, a regular expression that starts with a literal at most four times.

#include "veltramond/text/lexing/search/search_pattern_provider.h"
#include "veltramond/text/lexing/search/text_searcher.h"
#include "veltramond/text/model/text_document.h"

#include <benchmark/benchmark.h>
#include <random>

namespace veltramond::text {
namespace {

// Only the text, the kind of pattern and the case rule differ between the benchmarks. The other
// options are fixed, and the text for replacing stays empty.
struct Options final : base::Object, ISearchOptions {
    Options(std::u16string findText, bool isRegex, bool matchCase)
        : findText(std::move(findText)), isRegex(isRegex), matchCase(matchCase) {}
    const std::u16string& FindText() const override { return findText; }
    const std::u16string& ReplaceText() const override { return replaceText; }
    bool MatchCase() const override { return matchCase; }
    bool MatchWholeWord() const override { return false; }
    bool SearchUp() const override { return false; }
    int32_t MaximumResultCount() const override { return 0; }
    base::Ref<ISearchPatternProvider> PatternProvider() const override {
        return isRegex ? SearchPatternProviders::RegularExpression() : SearchPatternProviders::Normal();
    }
    // Whatever else the constructor comes to take must be passed on here too, or the copy would
    // search differently.
    base::Ref<const ISearchOptions> Clone() const override { return base::Make<Options>(findText, isRegex, matchCase); }

    std::u16string findText;
    std::u16string replaceText;
    bool isRegex;
    bool matchCase;
};

/// 1.5 million lines; every line holds "argument", one in a thousand "needle17".
const std::u16string& SourceCode() {
    // Built on the first call and then shared by all benchmarks, so a run that filters them all
    // out doesn't pay for it.
    static const std::u16string text = [] {
        std::mt19937 random(1);
        std::u16string code;
        // The longest line has 16 + 48 + 19 + 1 = 84 characters, so the text ends at 100,000,083
        // at most. The extra 100 spare a reallocation.
        code.reserve(100'000'100);
        while (code.size() < 100'000'000) {
            code.append(random() % 5 * 4, u' ').append(u"const auto value = Compute(argument, 1234);  // ");
            // A remainder of zero, one in a thousand, gives the line with "needle17". The other
            // lines end in up to 19 of "x".
            code.append(random() % 1000 ? std::u16string(random() % 20, u'x') : u"needle17").append(u"\n");
        }
        return code;
    }();
    return text;
}

const base::Ref<TextSnapshot>& Snapshot() {
    static const base::Ref<TextDocument> document = [] {
        auto result = base::Make<TextDocument>();
        result->SetText(SourceCode());
        return result;
    }();
    // Document and snapshot are both static, so the reference handed out stays valid between
    // benchmarks.
    static const base::Ref<TextSnapshot> snapshot = document->CurrentSnapshot();
    return snapshot;
}

void FindInString(benchmark::State& state, std::u16string_view word) {
    const std::u16string& text = SourceCode();
    int64_t count = 0;
    for (auto _ : state) {
        // Starts again in each iteration, so the counter shows the matches of one pass.
        count = 0;
        // Goes on behind the match, so matches don't overlap.
        for (size_t place = text.find(word); place != text.npos; place = text.find(word, place + word.size())) ++count;
    }
    state.counters["matches"] = static_cast<double>(count);
}

void FindAll(benchmark::State& state, std::u16string findText, bool isRegex, bool matchCase) {
    const base::Ref<TextSnapshot>& snapshot = Snapshot();
    Options options(std::move(findText), isRegex, matchCase);
    int32_t count = 0;
    for (auto _ : state) count = TextSearcher::FindAll(snapshot, options, snapshot->TextRange()).results.Count();
    state.counters["matches"] = static_cast<double>(count);
}

// The four "rare" benchmarks look for the same places: "needle" occurs only in "needle17", in
// lower case and followed by digits. Their "matches" counters can be checked against each other.
BENCHMARK_CAPTURE(FindInString, rare, u"needle")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FindAll, rare, u"needle", false, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FindAll, rare_any_case, u"needle", false, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FindAll, rare_regex, u"needle\\d+", true, true)->Unit(benchmark::kMillisecond);
// "argument" stands once in each line, followed by a comma, a blank and digits, so these four also
// have the same places to find.
BENCHMARK_CAPTURE(FindInString, each_line, u"argument")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FindAll, each_line, u"argument", false, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FindAll, each_line_any_case, u"argument", false, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FindAll, each_line_regex, u"argument,\\s*\\d+", true, true)->Unit(benchmark::kMillisecond);
// Every run of lower-case letters is a candidate, but only "needle17" has a digit directly after
// its letters, so nearly all attempts fail.
BENCHMARK_CAPTURE(FindAll, regex_without_literal, u"[a-z]+\\d", true, true)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::text
