/*
 * Tests the masks without any box: a mask is parsed, compiled and then matched against texts, from
 * the first letter to the complete entry. Tables hold the expected results for chosen masks,
 * including those that must be refused. Beyond these, random masks are compared with std::regex as
 * a second opinion, and a last test keeps the matching of long texts from growing out of hand.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/editboxes/mask/mask_regex_code.h"
#include "veltramond/editboxes/tests/edit_box_test.h"
#include "veltramond/text/lexing/regex/regex_node.h"

#include <gtest/gtest.h>
#include <random>
#include <regex>

namespace veltramond::editboxes {
namespace {

constexpr char16_t Prompt = u'_';

// Parser and matcher get the same case sensitivity, so that both read the mask alike.
MaskRegexCode Compile(std::u16string_view mask, CaseSensitivity caseSensitivity = CaseSensitivity::Sensitive) {
    return MaskRegexCode(MaskRegexParser::ParsePattern(mask, caseSensitivity), caseSensitivity, Prompt);
}

/// "full", "part" or "none", the text with its prompts behind a bar, and the places of the mask's own characters.
std::string Describe(const MaskMatchResult& result) {
    // A text counts as "full" too when only characters that the mask dictates are missing; the
    // part behind the bar then shows them.
    std::string text = !result.isMatch ? "none " : result.isPartialMatch ? "part " : "full ";
    text += base::ToUtf8(result.matchedText) + "|" + base::ToUtf8(result.promptText);
    for (int offset : result.literalOffsets) text += " " + std::to_string(offset);
    return text;
}

TEST(Mask, TakesWhatFitsAndPromptsForTheRest) {
    using enum CaseSensitivity;
    struct Case {
        std::u16string mask;
        CaseSensitivity caseSensitivity;
        std::u16string text;
        std::string result;
    };
    auto phone = WildcardToRegexPattern(u"(###) ###-####");
    // An offset is listed when nothing else could stand there after what comes before. With
    // "yes|no" the first place may be y or n, but once y is typed, 1 and 2 are fixed and the text
    // is full. With "ab|ac" the place behind a stays open, so a prompt is shown. In "\d*-" the
    // dash has no fixed place and isn't listed. Surplus text is cut off: 12345 gives 123 for three
    // digits.
    for (const auto& [mask, caseSensitivity, text, result] : std::vector<Case>{
             {phone, Sensitive, u"", "none |(___) ___-____ 0 4 5 9"},
             {phone, Sensitive, u"(5", "part (5|__) ___-____ 0 4 5 9"},
             {phone, Sensitive, u"(512) ", "part (512) |___-____ 0 4 5 9"},
             {phone, Sensitive, u"(512) 555-0199", "full (512) 555-0199| 0 4 5 9"},
             {u"\\d{3}", Sensitive, u"12345", "full 123|"},
             {u"\\d\\d", Sensitive, u"1_", "part 1|_"},
             {u"\\d\\d\\)", Sensitive, u"12", "full 12|) 2"},
             {u"\\d*-", Sensitive, u"12-", "full 12-|"},
             {u"\"ab\"", Sensitive, u"aB", "part a|b 0 1"},
             {u"\"ab\"", AutoCorrect, u"AB", "full ab| 0 1"},
             {u"\"ab\"", Insensitive, u"AB", "full AB| 0 1"},
             {u"[a-c]", AutoCorrect, u"B", "full b|"},
             {u"[^ab]", Insensitive, u"A", "none |_"},
             {u"a|abc", Sensitive, u"ab", "full ab|c 0 1 2"},
             {u"yes|no", Sensitive, u"y__", "full y|es 1 2"},
             {u"ab|ac", Sensitive, u"a", "part a|_ 0"},
             {u"ab|a\\d\\d", Sensitive, u"a", "full a|b 0"},
             {u"\\d{2,4}", Sensitive, u"", "none |__"},
             {u"\\p{Lu}\\P{L}", Sensitive, u"Aa", "part A|_"},
         }) {
        SCOPED_TRACE(base::ToUtf8(mask) + " over " + base::ToUtf8(text));
        auto code = Compile(mask, caseSensitivity);
        EXPECT_EQ(Describe(code.Match(text, true)), result);
    }
    // Inside a wildcard class the dash is an ordinary character, so [!0-9] excludes just the dash,
    // 0 and 9. The unclosed [abc is taken as a class, and its neighbouring letters are written as
    // a range.
    EXPECT_EQ(WildcardToRegexPattern(u"a*b?[!0-9][abc"), u"a.*b.[^\\-09][a-c]");
}

TEST(Mask, RefusesWhatIsNone) {
    // Empty masks and alternatives, malformed counts, unclosed classes and quotes, and unknown
    // escapes. The last two are about size: 9999 * 9999 is nearly a hundred million copies, and
    // 99999999999 doesn't fit into 32 bits.
    for (auto mask : {u"", u"()", u"|a", u"a|", u"a||b", u"a{x}", u"a{,2}", u"[ab", u"\"ab", u"\\pL", u"\\p{Xx}", u"\\xG0",
                      u"((a{9999}){9999})", u"a{99999999999}"}) {
        SCOPED_TRACE(base::ToUtf8(mask));
        EXPECT_THROW(Compile(mask), text::InvalidRegexPatternException);
    }
    // Nesting this deep has to end in the exception and not in an exhausted stack.
    EXPECT_THROW(Compile(std::u16string(100'000, u'(') + u"a"), text::InvalidRegexPatternException);
}

/// A random mask of the signs that regular expressions share.
std::u16string RandomMask(std::mt19937& random, int depth) {
    std::u16string mask;
    for (int i = 1 + random() % 3; i > 0; --i) {
        // At depth 0 the kinds with groups are out of reach, which ends the recursion.
        int kind = random() % (depth > 0 ? 5 : 3);
        if (kind == 0) mask += u"ab1"[random() % 3];
        if (kind == 1) mask += u"[ab]";
        if (kind == 2) mask += u"\\d";
        if (kind == 3) mask += u"(" + RandomMask(random, depth - 1) + u")";
        if (kind == 4) mask += u"(" + RandomMask(random, depth - 1) + u"|" + RandomMask(random, depth - 1) + u")";
        // The empty entries are repeated so that three of eight pieces get no quantifier.
        const std::u16string_view quantifiers[] = {u"", u"", u"", u"*", u"+", u"?", u"{2}", u"{1,3}"};
        mask += quantifiers[random() % std::size(quantifiers)];
    }
    return mask;
}

TEST(Mask, AcceptsLetterByLetterWhatItsPatternAcceptsAtTheEnd) {
    std::mt19937 random(Seed());
    int accepted = 0;
    for (int i = 0; i < Rounds(300); ++i) {
        auto mask = RandomMask(random, 2);
        SCOPED_TRACE(base::ToUtf8(mask));
        auto code = Compile(mask);
        // It follows all ways at once as well. Others give up on some of these masks, or fail in loops that may be empty.
        std::regex expression(base::ToUtf8(mask), std::regex::ECMAScript | std::regex_constants::__polynomial);
        for (int j = 0; j < 30; ++j) {
            std::u16string text;
            for (int length = random() % 7; length > 0; --length) text += u"ab1"[random() % 3];
            SCOPED_TRACE(base::ToUtf8(text));
            auto whole = code.Match(text, false);
            // Match gets false here, unlike in the table above. A text that lacks only a dictated
            // character must not pass as complete, since std::regex_match would refuse it.
            bool isAccepted = whole.isMatch && !whole.isPartialMatch && whole.matchedText == text;
            ASSERT_EQ(isAccepted, std::regex_match(base::ToUtf8(text), expression));
            accepted += isAccepted;
            // Whoever types "ab1" passes through "", "a" and "ab", so the mask must keep each of
            // these beginnings whole.
            for (size_t end = 0; isAccepted && end < text.size(); ++end) {
                ASSERT_EQ(code.Match(text.substr(0, end), false).matchedText, text.substr(0, end));
            }
        }
    }
    // Without this the test could pass on random texts that hardly ever fit. The usual run tries
    // 300 * 30 = 9000 of them.
    EXPECT_GT(accepted, 300);
}

TEST(Mask, NoTextTakesItForEver) {
    // Whoever tries one way after the other needs more steps than there are atoms.
    auto code = Compile(u"((a*)*b?)*c");
    EXPECT_EQ(code.Match(std::u16string(2000, u'a'), true).promptText, u"c");
}

}  // namespace
}  // namespace veltramond::editboxes
