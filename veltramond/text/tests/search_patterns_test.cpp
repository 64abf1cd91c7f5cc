/*
 * Checks which part of a text each search pattern provider finds, and which expressions it
 * refuses. A find text passes through three stages: the provider turns it into a pattern, the
 * parser compiles that into code, and a matcher runs the code over the sample text. The other
 * tests stop at the first stage, where unsupported syntax must already raise an exception.
 */
#include "veltramond/text/lexing/regex/regex_matcher.h"
#include "veltramond/text/lexing/regex/regex_node.h"
#include "veltramond/text/lexing/regex/regex_parser.h"
#include "veltramond/text/lexing/search/search_pattern_provider.h"

#include <gtest/gtest.h>

namespace veltramond::text {
namespace {

using Providers = SearchPatternProviders;

TEST(SearchPatternProviders, ReadTheFindText) {
    struct {
        Providers::Provider provider;
        std::u16string_view findText;
        std::u16string_view text;
        // The characters expected from the first match, not their offsets. For "x[!a]" in "xa xb"
        // the earlier "xa" has to be passed over to reach "xb".
        std::u16string_view match;
    } cases[] = {
        {Providers::Normal(), u"a\"\\d*", u"a\"\\d*", u"a\"\\d*"},
        {Providers::RegularExpression(), u"\\d+", u"a12", u"12"},
        {Providers::RegularExpression(), u"foo bar", u"foobar foo bar", u"foo bar"},
        {Providers::RegularExpression(), u"\"a +\"", u"a\"a  \"", u"\"a  \""},
        {Providers::RegularExpression(), u"[ \"_-]+(?# a \"b)\\p{Lu}{2} ?", u"a-\" _BC", u"-\" _BC"},
        {Providers::RegularExpression(), u"(?<=a)(b|{)+\\101", u"ab{ba", u"b{ba"},
        {Providers::RegularExpression(), u"\\[[^]]*\\]", u"a[b]c]", u"[b]"},
        {Providers::RegularExpression(), u"[]a]+{", u"b]a{", u"]a{"},
        {Providers::RegularExpression(), u"a\\r\\nb", u"a\nb", u"a\nb"},
        {Providers::RegularExpression(), u"\\r\\n?|\\n", u"a\nb", u"\n"},
        {Providers::Wildcard(), u"*", u"any text\n", u"any text"},
        {Providers::Wildcard(), u"a?#*z", u"a-1 xz a--z", u"a-1 xz a--z"},
        {Providers::Wildcard(), u"[a-]+.", u"ab -+.", u"-+."},
        {Providers::Wildcard(), u"x[!a]", u"xa xb", u"xb"},
        {Providers::Wildcard(), u"x[!a", u"xa xb", u"xb"},
        {Providers::Wildcard(), u"[\U0001F600\U0001F389]?", u"\U0001F601\U0001F389\U0001F600", u"\U0001F389\U0001F600"},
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
        // The provider decides on case, because for some find texts capitals carry meaning: the
        // acronym "ts" must pass over "textsnap" and stop at "textS".
        auto caseSensitivity =
            provider->RequiresCaseSensitivity() ? CaseSensitivity::Sensitive : CaseSensitivity::Insensitive;
        RegexCode code(RegexParser::ParseSearch(provider->GetFindPattern(findText), caseSensitivity));
        FlatTextRunSource source(text);
        auto length = static_cast<int32_t>(text.size());
        RegexMatch found = RegexMatcher(source).FindNext(code, 0, length, length);
        // Fatal, because the next line reads the offsets of the match. For "\d+" in "a12" they are
        // 1 and 3, so the slice is "12".
        ASSERT_TRUE(found) << base::ToUtf8(findText);
        EXPECT_EQ(text.substr(found.start, found.end - found.start), match) << base::ToUtf8(findText);
    }
}

TEST(SearchPatternProviders, NameWhatExpressionsLack) {
    struct {
        std::u16string_view findText;
        // The piece of the expression that the message must quote, such as "{2}{" for a quantifier
        // applied to a quantifier.
        std::u16string_view unknown;
    } cases[] = {{u"a.*?b", u"*?"},       {u"a{2,3}?", u"{2,3}?"}, {u"a++", u"++"},   {u"(?:a)b", u"(?:"},
                 {u"(?<x>a)", u"(?<x"},   {u"(a)\\1", u"\\1"},     {u"a\\Z", u"\\Z"}, {u"[\\b]", u"\\b"},
                 {u"[[:alpha:]]", u"[:"}, {u"a{2}{3}", u"{2}{"},   {u"(a)b)c", u")"}};
    for (const auto& [findText, unknown] : cases) {
        try {
            Providers::RegularExpression()->GetFindPattern(findText);
            // Reached only if the expression was accepted. The failure is not fatal, so the
            // remaining cases still run.
            ADD_FAILURE() << base::ToUtf8(findText);
        } catch (const InvalidRegexPatternException& exception) {
            // The quotes are part of what is looked for, so a message that quotes ".*?" does not
            // pass for "*?".
            EXPECT_NE(exception.Message().find(u'"' + std::u16string(unknown) + u'"'), std::u16string::npos)
                << base::ToUtf8(exception.Message());
        }
    }
    EXPECT_THROW(Providers::RegularExpression()->GetFindPattern(u"f(a"), InvalidRegexPatternException);
    EXPECT_THROW(Providers::RegularExpression()->GetReplacePattern(u"\\1"), InvalidRegexPatternException);
    // The doubled backslash is an escaped one, so the 1 after it is plain text and no back
    // reference, unlike in the line above.
    EXPECT_EQ(Providers::RegularExpression()->GetReplacePattern(u"\\\\1\\t$1"), u"\\\\1\\t$1");
}

TEST(SearchPatternProviders, AreOfferedInOrder) {
    std::u16string keys;
    // Joining the keys into one string lets a single comparison catch a missing, additional or
    // misplaced provider.
    for (const auto& provider : DefaultSearchPatternProviderFactory().CreateProviders()) keys += provider->Key() + u" ";
    EXPECT_EQ(keys, u"Normal RegularExpression Wildcard Acronym Shorthand ");
    EXPECT_EQ(Providers::Normal()->Description(), u"Normal");
}

}  // namespace
}  // namespace veltramond::text
