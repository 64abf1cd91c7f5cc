/*
 * Turns find texts into patterns through the search providers and runs them against sample texts.
 * A case goes from the provider's pattern through RegexParser to a RegexCode, and RegexMatcher
 * then looks for the first match. The second test fixes the order and the keys of the default
 * providers.
 */
#include "text/lexing/regex/regex_matcher.h"
#include "text/lexing/regex/regex_node.h"
#include "text/lexing/regex/regex_parser.h"
#include "text/lexing/search/search_pattern_provider.h"

#include <gtest/gtest.h>

namespace veltramond::text {
namespace {

using Providers = SearchPatternProviders;

// The expected match is the first one, so a text often starts with a near miss. The shorthand
// "txsnp" passes over "Text Snap", where a space interrupts the letters, and finds "TextSnap".
TEST(SearchPatternProviders, ReadTheFindText) {
    struct {
        Providers::Provider provider;
        std::u16string_view findText;
        std::u16string_view text;
        std::u16string_view match;
    } cases[] = {
        {Providers::Normal(), u"a\"\\d*", u"a\"\\d*", u"a\"\\d*"},
        {Providers::RegularExpression(), u"\\d+", u"a12", u"12"},
        {Providers::Wildcard(), u"*", u"any text\n", u"any text"},
        {Providers::Wildcard(), u"a?#*z", u"a-1 xz a--z", u"a-1 xz a--z"},
        {Providers::Wildcard(), u"[a-]+.", u"ab -+.", u"-+."},
        {Providers::Wildcard(), u"x[!a]", u"xa xb", u"xb"},
        {Providers::Wildcard(), u"x[!a", u"xa xb", u"xb"},
        {Providers::Wildcard(), u"a\r\nb", u"a\nb", u"a\nb"},
        {Providers::Wildcard(), u"(a|b)", u"a (a|b)", u"(a|b)"},
        {Providers::Shorthand(), u"txsnp", u"Text Snap TextSnapshot", u"TextSnap"},
        {Providers::Shorthand(), u"a b", u"alpha  beta", u"alpha  b"},
        {Providers::Shorthand(), u"a-]c", u"a-c ax-y]zc", u"ax-y]zc"},
        {Providers::Acronym(), u"tsr", u"TextRange TextSnapshotRange", u"TextSnapshotR"},
        {Providers::Acronym(), u"ts", u"textsnap textSnap", u"textS"},
        {Providers::Acronym(), u"t2.x", u"Text2.X", u"Text2.X"},
    };
    for (const auto& [provider, findText, text, match] : cases) {
        // The provider decides about case, not the table. The acronym "ts" skips "textsnap" and
        // matches "textS", because the capital marks the second part.
        auto caseSensitivity =
            provider->RequiresCaseSensitivity() ? CaseSensitivity::Sensitive : CaseSensitivity::Insensitive;
        RegexCode code(RegexParser::ParseSearch(provider->GetFindPattern(findText), caseSensitivity));
        FlatTextRunSource source(text);
        auto length = static_cast<int32_t>(text.size());
        RegexMatch found = RegexMatcher(source).FindNext(code, 0, length, length);
        // A failed assertion leaves the test here, since the positions read below mean nothing
        // without a match.
        ASSERT_TRUE(found) << base::ToUtf8(findText);
        EXPECT_EQ(text.substr(found.start, found.end - found.start), match) << base::ToUtf8(findText);
    }
}

TEST(SearchPatternProviders, AreOfferedInOrder) {
    std::u16string keys;
    // A space follows the last key too, hence the one at the end of the expected text.
    for (const auto& provider : DefaultSearchPatternProviderFactory().CreateProviders()) keys += provider->Key() + u" ";
    EXPECT_EQ(keys, u"Normal RegularExpression Wildcard Acronym Shorthand ");
    EXPECT_EQ(Providers::Normal()->Description(), u"Normal");
}

}  // namespace
}  // namespace veltramond::text
