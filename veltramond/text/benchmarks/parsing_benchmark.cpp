/*
 * Measures the time and the memory of parsing JSON records, deeply nested brackets and long sums.
 * Each benchmark builds its text, counts the tokens once outside the timing and passes both with a
 * parser to ParseText, which parses the same reader again and again. Memory is read from the
 * process's own entries under /proc, so the figures need Linux and cover the whole process.
 */
#include "veltramond/text/model/text_buffer_readers.h"
#include "veltramond/text/parsing/parse_request.h"
#include "veltramond/text/tests/parsing_json.h"
#include "veltramond/text/tests/parsing_sums.h"

#include <benchmark/benchmark.h>
#include <fstream>
#include <malloc.h>
#include <string>

using namespace veltramond;
using namespace veltramond::text;
using namespace veltramond::text::parsing;

namespace {

/// Records as services send them: names, numbers, texts, lists and nested objects.
std::u16string MakeJson(size_t length) {
    std::string text = "[";
    for (int i = 0; text.size() < length; ++i) {
        std::string number = std::to_string(i);
        text += (i ? ",\n  " : "\n  ") + std::string("{\"id\": ") + number + ", \"name\": \"Person " + number +
                "\", \"isActive\": " + (i % 3 ? "true" : "false") + ", \"balance\": -" + number +
                ".25, \"tags\": [\"new\", \"x\", null], \"place\": {\"x\": 1.5, \"y\": " + number + "}}";
    }
    text += "\n]";
    // The text is pure ASCII, so widening each char by itself gives valid UTF-16.
    return {text.begin(), text.end()};
}

template <class TokenReader>
int32_t CountTokens(const std::u16string& text) {
    StringTextBufferReader reader(text);
    TokenReader tokens(reader);
    tokens.Initialize();
    while (!tokens.IsAtEnd()) tokens.Advance();
    return tokens.ConsumedCount();
}

/// A line of the process's status, in bytes.
double StatusBytes(const std::string& name) {
    std::ifstream status("/proc/self/status");
    // A line looks like "VmRSS:   1234 kB". The name and the colon are skipped, stod passes over
    // the blanks and stops before the unit, and 1234 becomes 1,263,616 bytes.
    for (std::string line; std::getline(status, line);)
        if (line.starts_with(name)) return std::stod(line.substr(name.size() + 1)) * 1024;
    return 0;
}

/// Parses the text again and again. The memory is the peak of one parse, tree included.
void ParseText(benchmark::State& state, const base::Ref<LLParserBase>& parser, const std::u16string& text,
               int32_t tokenCount) {
    auto reader = base::Make<StringTextBufferReader>(text);
    double memory = 0;
    for (auto _ : state) {
        state.PauseTiming();
        // Returns freed memory to the system. Otherwise the next parse could reuse what the
        // previous one left resident, and its peak would look too small.
        malloc_trim(0);
        // Writing 5 resets the peak, VmHWM, to the present resident size. The temporary stream is
        // closed at the end of the statement, so the reset has been written before VmRSS is read.
        std::ofstream("/proc/self/clear_refs") << "5";
        double before = StatusBytes("VmRSS");
        // The previous parse has moved the reader, so it has to go back to the start.
        reader->SetOffset(0);
        auto request = base::Make<ParseRequest>(u"benchmark", reader, parser, nullptr);
        state.ResumeTiming();

        auto data = parser->Parse(*request);

        state.PauseTiming();
        // The data is still held here. Each iteration overwrites the value, so the last one is
        // reported.
        memory = StatusBytes("VmHWM") - before;
        state.ResumeTiming();
        // Timing has resumed, so releasing the result counts as part of the parse.
        data.reset();
    }
    // The count is that of one parse; this flag multiplies it by the iterations before dividing by
    // the time.
    state.counters["tokens"] = benchmark::Counter(tokenCount, benchmark::Counter::kIsIterationInvariantRate);
    state.counters["memory per character"] = memory / double(text.size());
}

void ParseJson(benchmark::State& state, const std::u16string& text) {
    ParseText(state, base::Make<json::JsonParser>(), text, CountTokens<json::TokenReader>(text));
}

void JsonOfTenMegabytes(benchmark::State& state) {
    ParseJson(state, MakeJson(10'000'000));
}

void JsonInManyBrackets(benchmark::State& state) {
    std::u16string text(size_t(state.range()) * 2, u'[');
    // Overwrites the second half from the end: an argument of 3 gives "[[[]]]".
    std::fill_n(text.rbegin(), state.range(), u']');
    ParseJson(state, text);
}

void SumOfManyTerms(benchmark::State& state) {
    std::u16string text = u"1";
    // An argument of 4 gives "1-a+b-a", that is, four terms.
    for (int64_t i = 1; i < state.range(); ++i) text += i % 2 ? u"-a" : u"+b";
    auto parser = base::Make<sample::SampleParser>(base::Make<sample::SumGrammar>());
    ParseText(state, parser, text, CountTokens<sample::CharacterReader>(text));
}

}  // namespace

BENCHMARK(JsonOfTenMegabytes)->Unit(benchmark::kMillisecond);
BENCHMARK(JsonInManyBrackets)->Arg(100'000)->Arg(400'000)->Unit(benchmark::kMillisecond);
BENCHMARK(SumOfManyTerms)->Arg(100'000)->Arg(400'000)->Unit(benchmark::kMillisecond);
