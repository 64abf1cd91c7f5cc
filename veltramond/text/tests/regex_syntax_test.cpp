/*
 * Tests what the pattern syntax means and what it refuses, for definitions as well as searches,
 * and the syntax of replacements. Most checks parse a pattern to a node and let `Find` compile it
 * and return the first matching text, so meaning is judged by what is matched and not by the shape
 * of the node. Errors are compared by message where the cause matters and by type elsewhere. The
 * remaining tests cover nesting depth, nodes joined in code, and the escaping helpers.
 */
#include "veltramond/text/lexing/regex/regex_matcher.h"
#include "veltramond/text/lexing/regex/regex_node.h"
#include "veltramond/text/lexing/regex/regex_parser.h"
#include "veltramond/text/lexing/regex/replacement_pattern.h"
#include "veltramond/text/model/string_resources.h"

#include <gtest/gtest.h>
#include <map>
#include <string>

namespace veltramond::text {
namespace {

constexpr auto Sensitive = CaseSensitivity::Sensitive;
constexpr auto Insensitive = CaseSensitivity::Insensitive;

/// The first match in a text, or nullopt.
std::optional<std::u16string> Find(const RegexNode& pattern, std::u16string_view text) {
    FlatTextRunSource source(text);
    RegexMatcher matcher(source);
    auto length = static_cast<int32_t>(text.size());
    RegexMatch match = matcher.FindNext(RegexCode(pattern), 0, length, length);
    // Nullopt keeps a missing match apart from one that is empty.
    if (!match) return std::nullopt;
    return std::u16string(text.substr(match.start, match.end - match.start));
}

TEST(RegexSyntax, DefinitionPatterns) {
    // Quotes make a unit, so `"ab"*` takes abab where `ab*` stops at ab. Blanks between items are
    // skipped but count inside brackets. A `*` or `?` with nothing directly before it to repeat is
    // a plain character, as in `*a` and `a*?`. In `[\P{L}\P{N}]` the negated categories narrow
    // each other: what is left is neither letter nor number.
    struct {
        std::u16string_view pattern;
        std::u16string_view text;
        std::optional<std::u16string> match;
        CaseSensitivity caseSensitivity = Sensitive;
    } cases[] = {
        {u"{Digit}* \\. {Digit}+", u"a12.5b", u"12.5"},
        {u"\"Exit Sub\"", u"Exit Sub", u"Exit Sub"},
        {u"\"ab\"*", u"ababb", u"abab"},
        {u"ab*", u"ababb", u"ab"},
        {u"a *", u"aaa* ", u"a*"},
        {u"*a", u"b*a", u"*a"},
        {u"a*?", u"aa?", u"aa?"},
        {u"a\\ b", u"ab a b", u"a b"},
        {u"ab|cde", u"abde cde", u"ab"},
        {u"x(a|b|cd)y", u"xay xcdy", u"xay"},
        {u"a)b", u"ab", u"a"},
        {u"(ab", u"aab", u"ab"},
        {u"a(?#any (text\\) b", u"ab", u"ab"},
        {u"\\x41\\101\\u0041", u"AAA", u"AAA"},
        {u"\\0\\12x\\Z", u"012xZ", u"012xZ"},
        {u"[]", u"abc", std::nullopt},
        {u"[^]", u"\n", u"\n"},
        {u"[\\]a\\-]+", u"x-]a", u"-]a"},
        {u"[a c]+", u"b a c", u" a c"},
        {u"x{2,3}", u"xxxx", u"xxx"},
        {u"x{3}", u"xxxx", u"xxx"},
        {u"x{2,}", u"xxxx", u"xxxx"},
        {u"{Digit}{2}", u"1234", u"12"},
        {u"{AlphaMacro}+{NonAlpha}", u"12ab3", u"ab3"},
        {u"{Word}+ {Whitespace} {LineTerminator}", u"a_1 \n", u"a_1 \n"},
        {u"{None}", u"a", std::nullopt},
        {u"{All} {All}", u"\n\r", u"\n\r"},
        {u"[\\w\\W]+", u"a-1 ", u"a-1 "},
        {u"[\\D\\d]+", u"a-1 ", u"a-1 "},
        {u"[\\W\\d]+", u"a-1_", u"-1"},
        {u"[\\P{L}\\P{N}]+", u"a1-+b", u"-+"},
        {u"\\p{Lu}\\P{Lu}+", u"aBcd", u"Bcd"},
        {u"\\s\\S", u"a\u200Ab", u"\u200Ab"},
        // Each literal keeps the case rule that was asked for, whatever stands beside it.
        {u"[1]abc", u"1ABC", u"1ABC", Insensitive},
        {u"{M}c", u"abC ABC", u"abC", Insensitive},
        {u"[a-c]+[x]", u"BcX", u"BcX", Insensitive},
        {u"\u00B5", u"\u039C", u"\u039C", Insensitive},
    };
    struct Macros final : IRegexMacroMap {
        // Null stands for an unknown name. The pointer leads into this object, which therefore has
        // to exist while patterns are parsed.
        const RegexNode* GetRegexNodeForMacro(std::u16string_view key) const override {
            return key == u"M" ? &node : nullptr;
        }
        // Parsed as case-sensitive. In `{M}c`, parsed as insensitive, the macro keeps its own
        // rule, so `abC` matches and `ABC` would not.
        RegexNode node = RegexParser::ParseDefinition(u"ab", Sensitive);
    } macros;
    for (const auto& [pattern, text, match, caseSensitivity] : cases) {
        EXPECT_EQ(Find(RegexParser::ParseDefinition(pattern, caseSensitivity, &macros), text), match)
            << base::ToUtf8(pattern);
    }
}

TEST(RegexSyntax, Errors) {
    const std::map<std::u16string_view, SRName> messages = {
        {u"", SRName::ExRegexParserNoRegularExpression},
        {u"a()", SRName::ExRegexParserNoRegularExpression},
        {u"a|", SRName::ExRegexParserNoRegularExpression},
        {u"|a", SRName::ExRegexParserNoLeftExpressionForBarOperand},
        {u"a||b", SRName::ExRegexParserNoLeftExpressionForBarOperand},
        {u"a{1,3", SRName::ExRegexParserUnexpectedRangeEnd},
        {u"a{,3}", SRName::ExRegexParserNoRangeMinimum},
        {u"a{1-3}", SRName::ExRegexParserInvalidRangeCharacter},
        {u"{Digit", SRName::ExRegexParserUnexpectedMacroReferenceEnd},
        {u"\"\"", SRName::ExRegexParserEmptyQuotedString},
        {u"\"a", SRName::ExRegexParserUnexpectedQuotedStringEnd},
        {u"(?", SRName::ExRegexParserUnexpectedGroupingConstructEnd},
        {u"(?#a", SRName::ExRegexParserUnexpectedGroupingConstructEnd},
        {u"(?<", SRName::ExRegexParserUnexpectedLookBehindConstructEnd},
        {u"(?:a)", SRName::ExRegexParserUnknownGroupingConstruct},
        {u"[a-]", SRName::ExRegexParserUnexpectedCharClassEnd},
        {u"[a", SRName::ExRegexParserUnexpectedCharClassEnd},
        {u"\\pL", SRName::ExRegexParserOpenCurlyBraceExpected},
        {u"\\x4", SRName::ExInvalidEncodedCharacter},
        {u"\\u00G0", SRName::ExInvalidEncodedCharacter},
        {u"((a|bc){1000}){1000}", SRName::ExRegexPatternTooLarge},
    };
    for (const auto& [pattern, message] : messages) {
        try {
            // Compiles the node as well, so that an error raised at either step is caught below.
            RegexCode code(RegexParser::ParseDefinition(pattern, Sensitive));
            ADD_FAILURE() << base::ToUtf8(pattern);
        } catch (const InvalidRegexPatternException& exception) {
            EXPECT_EQ(exception.Message(), SR::GetString(message)) << base::ToUtf8(pattern);
        }
    }
    // Reversed counts and ranges, the emoji range being compared by whole characters, and a count
    // one above the largest 32-bit int.
    for (auto pattern : {u"a{3,2}", u"[b-a]", u"[\U0001F602-\U0001F600]", u"a{2147483648}"})
        EXPECT_THROW(RegexParser::ParseSearch(pattern, Sensitive), InvalidRegexPatternException) << base::ToUtf8(pattern);
    EXPECT_THROW(RegexParser::ParseDefinition(u"{Foo}", Sensitive), InvalidRegexPatternException);
    EXPECT_THROW(RegexParser::ParseDefinition(u"\\p{lu}", Sensitive), InvalidRegexPatternException);
    // In a search an unknown name in braces is plain text, while the same pattern is an error in a
    // definition.
    EXPECT_EQ(Find(RegexParser::ParseSearch(u"{Foo}", Sensitive), u"a{Foo}"), u"{Foo}");
}

TEST(RegexSyntax, DeepPatternsAreRefused) {
    std::u16string open(100'000, u'(');
    EXPECT_THROW(RegexParser::ParseSearch(open + u"a", Sensitive), InvalidRegexPatternException);
    // An open group is closed by the end of the pattern, so 200 of them are still valid and match
    // the a.
    EXPECT_EQ(Find(RegexParser::ParseSearch(open.substr(0, 200) + u"a", Sensitive), u"ba"), u"a");
    RegexNode node = RegexParser::ParseSearch(u"a", Sensitive);
    // Builds the depth without the parser, so the nodes must enforce a limit themselves. The whole
    // loop stands inside the check because the exception may come at any round.
    EXPECT_THROW(for (int count = 0; count < 100'000; ++count) node = RegexNode::LookAhead(std::move(node)),
                 InvalidRegexPatternException);
}

TEST(RegexSyntax, JoinedPatternsKeepTheirAlternatives) {
    auto parse = [](std::u16string_view pattern) { return RegexParser::ParseDefinition(pattern, Sensitive); };
    // Joined as nodes, both alternatives stay between the look-behind and the look-ahead. Joined
    // as text, the bar would split the whole, and `<cat` in `<category` would match without its
    // right-hand side.
    RegexNode joined = RegexNode::Concatenation(
        {RegexNode::LookBehind(parse(u"<|\\(")), parse(u"cat|dog"), RegexNode::LookAhead(parse(u">|\\)"))});
    // `<cat` lacks the closing sign and `dog)` the opening one, so the dog in `(dog>` is the first
    // match.
    EXPECT_EQ(Find(joined, u"cat dog <cat dog) (dog>"), u"dog");
    EXPECT_EQ(Find(joined, u"<category dog>"), std::nullopt);
}

TEST(RegexSyntax, EscapedTextMatchesItself) {
    std::u16string text;
    // All ASCII characters but zero, so every sign with a meaning in patterns or replacements is
    // among them.
    for (char16_t unit = 1; unit < 0x80; ++unit) text += unit;
    EXPECT_EQ(Find(RegexParser::ParseSearch(u"\"" + RegexHelper::Escape(text) + u"\"", Sensitive), text), text);
    ReplacementPattern replacement(RegexHelper::EscapeReplacement(text));
    // A dollar sign left unescaped would be read as a group or refused, and the result would
    // differ from the text.
    EXPECT_EQ(replacement.Expand([](int32_t) { return u"?"; }), text);
}

TEST(RegexSyntax, Replacements) {
    auto expand = [](std::u16string_view pattern) {
        return ReplacementPattern(pattern).Expand([](int32_t group) {
            // Shows group n as `<n>`, which works for the single digits used here.
            return std::u16string{u'<', char16_t(u'0' + group), u'>'};
        });
    };
    EXPECT_EQ(expand(u"a $1$2 $0$& $$\\$\\t"), u"a <1><2> <0><0> $$\t");
    // A group number has one digit: `$10` is group 1 followed by a 0.
    EXPECT_EQ(expand(u"$10$00"), u"<1>0<0>0");
    EXPECT_EQ(expand(u""), u"");
    // A dollar sign needs a digit, `&` or another dollar sign behind it; an x or the end of the
    // pattern is refused.
    EXPECT_THROW(expand(u"$x"), InvalidRegexPatternException);
    EXPECT_THROW(expand(u"a$"), InvalidRegexPatternException);
}

}  // namespace
}  // namespace veltramond::text
