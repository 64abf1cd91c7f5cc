/*
 * Measures lexing of large C++ text: building a lexer's program, running a lexer over a bare
 * string, and asking a document's provider for the lines of a screen. The text comes from the
 * files below /usr/include/c++, repeated until there is enough of it. The document benchmarks draw
 * through a LargeFile, which ties one lexer, one document and one provider together. What a
 * benchmark replaces inside its loop decides what it measures: a new lexer, a new provider, or
 * only the text.
 */
#include "veltramond/text/lexing/lexers/lexer_context_provider.h"
#include "veltramond/text/lexing/lexers/lexing_run.h"
#include "veltramond/text/model/code_document.h"
#include "veltramond/text/tests/cpp_lexer.h"
#include "veltramond/text/tests/mixed_lexers.h"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace veltramond::text {
namespace {

/// The compiler's own headers, joined to so many characters.
std::u16string Headers(size_t length) {
    std::vector<std::filesystem::path> paths;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("/usr/include/c++"))
        if (entry.is_regular_file()) paths.push_back(entry.path());
    // A directory is listed in no fixed order. Sorting makes runs on the same files lex the same
    // text.
    std::sort(paths.begin(), paths.end());
    std::u16string text;
    // Goes through the files again when one pass is too short. The check inside stops after the
    // file that reaches the length, so the text overshoots by less than one file.
    while (text.size() < length) {
        for (const auto& path : paths) {
            std::ostringstream content;
            content << std::ifstream(path).rdbuf();
            text += base::FromUtf8(content.str());
            if (text.size() >= length) break;
        }
    }
    text.resize(length);
    return text;
}

void CompileCppLexer(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(base::Make<CppLexer>()->Program());
}
BENCHMARK(CompileCppLexer)->Unit(benchmark::kMillisecond);

/// On one thread, without a document.
template <class Lexer>
void TokensOfHeaders(benchmark::State& state) {
    StringTree tree(Headers(20'000'000));
    auto lexer = base::Make<Lexer>();
    int64_t tokens = 0;
    for (auto _ : state) {
        LexerText text(tree);
        // The run starts at offset zero in each iteration, but the lexer is made once outside the
        // loop and shared by all. The end token stops the loop and isn't counted.
        LexingRun run(base::Make<LexingSession>(lexer), text, 0, TextPosition::Zero);
        while (run.Next().Id() != TokenIdProviderBase::DocumentEnd) ++tokens;
    }
    // Length counts characters, so one character is reported as one byte.
    state.SetBytesProcessed(state.iterations() * tree.Length());
    state.counters["tokens"] = benchmark::Counter(tokens, benchmark::Counter::kIsRate);
}
BENCHMARK(TokensOfHeaders<CppLexer>)->Unit(benchmark::kMillisecond);
BENCHMARK(TokensOfHeaders<CodeLexer>)->Unit(benchmark::kMillisecond);

constexpr int32_t LinesOnScreen = 60;

/// A document of 100 million characters, whose lines are asked for as a view does.
struct LargeFile {
    LargeFile() : lexer(base::Make<CppLexer>()), document(base::Make<CodeDocument>()) {
        document->SetText(Headers(100'000'000));
        // Made after the text is set, so the provider first meets the document with its full
        // content.
        provider = base::Make<LexerContextProvider>(document);
    }

    void DrawScreen(int32_t firstLine) {
        auto snapshot = document->CurrentSnapshot();
        auto lines = snapshot->Lines();
        // The minimum keeps a document of fewer than 60 lines from being asked for lines it
        // doesn't have.
        for (int32_t line = firstLine; line < std::min(firstLine + LinesOnScreen, lines.Count()); ++line)
            benchmark::DoNotOptimize(provider->GetTokens(lexer, {snapshot, lines.GetLineTextRange(line)}, nullptr, true));
    }
    // With 1000 lines this gives 940, and DrawScreen then covers 940 to 999. It needs a document
    // of at least 60 lines.
    int32_t LastScreen() const { return document->CurrentSnapshot()->Lines().Count() - LinesOnScreen; }

    base::Ref<IMergableLexer> lexer;
    base::Ref<CodeDocument> document;
    base::Ref<LexerContextProvider> provider;
};

/// With a lexer that has to be compiled first.
void FirstScreenOfLargeFile(benchmark::State& state) {
    LargeFile file;
    for (auto _ : state) {
        file.lexer = base::Make<CppLexer>();
        file.DrawScreen(0);
    }
}
BENCHMARK(FirstScreenOfLargeFile)->Unit(benchmark::kMicrosecond);

/// All that lies before the last screen has to be lexed once.
void LastScreenOfLargeFile(benchmark::State& state) {
    LargeFile file;
    for (auto _ : state) {
        // A new provider can't use anything the previous one kept. The document and the lexer stay
        // as they are.
        file.provider = base::Make<LexerContextProvider>(file.document);
        file.DrawScreen(file.LastScreen());
    }
}
BENCHMARK(LastScreenOfLargeFile)->Unit(benchmark::kMillisecond);

/// A lexer that knows nothing of what it reads.
void LastScreenWithoutPatterns(benchmark::State& state) {
    LargeFile file;
    // A DynamicLexer as constructed has one state, "Default", to which nothing has been added.
    file.lexer = base::Make<DynamicLexer>();
    for (auto _ : state) {
        file.provider = base::Make<LexerContextProvider>(file.document);
        file.DrawScreen(file.LastScreen());
    }
}
BENCHMARK(LastScreenWithoutPatterns)->Unit(benchmark::kMillisecond);

void KeystrokeAtTheTopWithAViewAtTheBottom(benchmark::State& state) {
    LargeFile file;
    file.DrawScreen(0);
    // Both ends are drawn before the loop, so the first timed iteration isn't the one that lexes
    // the whole file.
    file.DrawScreen(file.LastScreen());
    int32_t offset = file.document->CurrentSnapshot()->Lines().GetLineTextRange(20).startOffset;
    for (auto _ : state) {
        state.PauseTiming();
        file.document->InsertText(TextChangeTypes::Typing, offset, u"x");
        state.ResumeTiming();
        file.DrawScreen(0);
        file.DrawScreen(file.LastScreen());
    }
}
BENCHMARK(KeystrokeAtTheTopWithAViewAtTheBottom)->Unit(benchmark::kMicrosecond)->Iterations(2000);

}  // namespace
}  // namespace veltramond::text
