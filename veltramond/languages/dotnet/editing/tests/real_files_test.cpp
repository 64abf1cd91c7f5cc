/*
 * Formats whole source files and checks what must hold for each of them without a stored result:
 * the letters apart from white space stay, the tokens stay, and a second pass changes nothing.
 * Every file is read as UTF-16, handled by the rules that belong to its extension, and then tried
 * again with part of one line cut out, which covers broken code too.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/editing/text_formatter.h"
#include "veltramond/languages/shared/tests/formatted_text.h"
#include "veltramond/text/model/text_buffer_readers.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>
#include <random>

namespace veltramond::languages::dotnet {
namespace {

std::u16string ReadText(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    std::string bytes(std::istreambuf_iterator<char>(file), {});
    std::u16string text = base::FromUtf8(bytes);
    if (text.starts_with(u'\uFEFF')) text.erase(0, 1);
    // ListTokens and the cut below look for line breaks as a lone \n.
    std::erase(text, u'\r');
    return text;
}

/// A line for each token. White space in them counts.
std::string ListTokens(const LayoutRules& rules, const std::u16string& text) {
    text::StringTextBufferReader reader(text);
    auto tokens = rules.readTokens(reader);
    std::string list;
    for (int32_t place = 0; tokens->IdAt(place) != text::TokenIdProviderBase::DocumentEnd; ++place) {
        int32_t start = tokens->StartOffsetAt(place), length = tokens->EndOffsetAt(place) - start;
        // Line breaks stay out of the list, since the formatter may add or join lines.
        bool isText = length > 0 && text[size_t(start)] != u'\n';
        if (isText) list += base::ToUtf8(std::u16string_view(text).substr(size_t(start), size_t(length))) + "\n";
    }
    return list;
}

std::u16string WithoutWhiteSpace(std::u16string text) {
    std::erase_if(text, base::IsWhiteSpace);
    return text;
}

/// Only white space between tokens may change, and the second time nothing does.
void ExpectFormatted(const LayoutRules& rules, const std::u16string& text, const std::string& description) {
    DotNetTextFormatter formatter(rules);
    std::u16string formatted = FormatText(formatter, text, {}), again = FormatText(formatter, formatted, {});
    EXPECT_TRUE(WithoutWhiteSpace(formatted) == WithoutWhiteSpace(text)) << description;
    EXPECT_TRUE(ListTokens(rules, formatted) == ListTokens(rules, text)) << description;
    auto differing = std::ranges::mismatch(formatted, again);
    EXPECT_TRUE(formatted == again) << description << " in line " << std::count(formatted.begin(), differing.in1, u'\n') + 1;
}

/// What scripts/fetch-csharp-samples.sh has fetched, and the samples of VB. Each also without the end of a line.
TEST(RealFiles, KeepTheirTokensAndAreFormattedOnce) {
    int32_t count = 0;
    std::minstd_rand random(1);
    for (const char* folder : {"build/csharp-samples", "veltramond/languages/dotnet/vb/tests/samples"}) {
        // With the error code a missing folder gives an empty loop instead of an exception; the
        // count at the end still fails if neither folder had a file.
        std::error_code error;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, error)) {
            const auto& path = entry.path();
            if (path.extension() != ".cs" && path.extension() != ".vb") continue;
            const auto& rules = path.extension() == ".cs" ? CSharpLayoutRules : VBLayoutRules;
            std::u16string text = ReadText(path);
            ExpectFormatted(rules, text, path);
            ++count;
            if (text.empty()) continue;
            size_t start = random() % text.size();
            // Cuts from a random place up to the next line break, which stays, or to the end of
            // the text if none follows. With "ab\ncd" and a start of 1, "a\ncd" is left.
            text.erase(start, std::min(text.find(u'\n', start), text.size()) - start);
            ExpectFormatted(rules, text, path.string() + " without the end of a line");
        }
    }
    EXPECT_GT(count, 0);
}

}  // namespace
}  // namespace veltramond::languages::dotnet
