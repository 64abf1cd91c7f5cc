/*
 * Measures two costs for each language sample: running its lexer over a large text, and loading
 * its definition. The text comes from the files under /usr, gathered once per process and sorted
 * by language; the sample fills it up where those are too few. The benchmarks are registered while
 * static objects are initialised, since their names come from the samples.
 */
#include "app/tests/colored_text.h"
#include "app/tests/language_of_file.h"
#include "app/tests/language_samples.h"
#include "veltramond/base/unicode.h"
#include "veltramond/text/lexing/lexers/lexing_run.h"
#include "veltramond/text/model/string_tree.h"
#include "veltramond/text/model/syntax_language.h"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>

namespace veltramond::app {
namespace {

constexpr size_t Enough = 4'000'000;

/// What the languages' files on this machine hold, each as far as it is enough.
const std::map<std::u16string, std::u16string>& TextsOnThisMachine() {
    static const auto texts = [] {
        std::map<std::u16string, std::u16string> result;
        auto options = std::filesystem::directory_options::skip_permission_denied;
        for (const auto& file : std::filesystem::recursive_directory_iterator("/usr", options)) {
            if (!file.is_regular_file()) continue;
            std::u16string& text = result[LanguageOfFile(base::FromUtf8(file.path().string()))->Key()];
            // The limit is checked before a file is read, and then the whole file is added: a text
            // of 3'999'999 units still grows by one more file, however big.
            if (text.size() >= Enough) continue;
            std::ostringstream content;
            content << std::ifstream(file.path()).rdbuf();
            text += base::FromUtf8(content.str());
        }
        return result;
    }();
    return texts;
}

/// Languages of which this machine has too little are measured by their sample.
void TokensOfLanguage(benchmark::State& state, const LanguageSample& sample) {
    const auto& texts = TextsOnThisMachine();
    auto found = texts.find(std::u16string(sample.language));
    std::u16string text = found == texts.end() ? u"" : found->second;
    // The sample must not be empty, as it is appended until the text has 400'000 units. A text
    // from this machine that is already that long stays as it is.
    const std::u16string sampleText = Unmark(sample.marked);
    while (text.size() < Enough / 10) text += sampleText;

    text::StringTree tree(text);
    auto lexer = sample.LoadLanguage()->GetService<text::IMergableLexer>();
    // Each iteration makes its own reader and session and runs from offset 0 to the end token.
    for (auto _ : state) {
        text::LexerText reader(tree);
        text::LexingRun run(base::Make<text::LexingSession>(lexer), reader, 0, text::TextPosition::Zero);
        while (run.Next().Id() != text::TokenIdProviderBase::DocumentEnd) {
        }
    }
    state.SetBytesProcessed(state.iterations() * tree.Length());
}

/// From the definition to a lexer that is ready to run.
void LoadLanguage(benchmark::State& state, const LanguageSample& sample) {
    for (auto _ : state) sample.LoadLanguage()->GetService<text::IMergableLexer>()->Program();
}

const bool isRegistered = [] {
    for (const LanguageSample& sample : Samples) {
        std::string name = base::ToUtf8(sample.language);
        benchmark::RegisterBenchmark(("Tokens/" + name).c_str(), TokensOfLanguage, sample)->Unit(benchmark::kMillisecond);
        benchmark::RegisterBenchmark(("Load/" + name).c_str(), LoadLanguage, sample)->Unit(benchmark::kMillisecond);
    }
    return true;
}();

}  // namespace
}  // namespace veltramond::app
