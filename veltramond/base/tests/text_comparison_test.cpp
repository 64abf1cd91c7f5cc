/*
 * Checks comparing and searching text under the different kinds of comparison, and matching with
 * regular expressions. Comparisons by current culture depend on the CultureScope set up at the
 * start of a test, while ordinal ones go by code units. Searches and matches report a TextMatch,
 * whose position and length refer to the searched text.
 */
#include "veltramond/base/text_comparison.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/regular_expression.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace veltramond::base {
namespace {

using enum StringComparison;

TEST(TextComparison, SortsAsPeopleDo) {
    CultureScope english(u"en-US");
    std::vector<std::u16string> words = {u"beta", u"Zeta", u"alpha2", u"élan", u"Alpha", u"eland"};
    // Accents decide only between words whose letters are equal, so élan sorts as elan and comes
    // before the longer eland.
    std::ranges::sort(words, [](const auto& a, const auto& b) { return CompareText(a, b, CurrentCultureIgnoreCase) < 0; });
    EXPECT_EQ(words, (std::vector<std::u16string>{u"Alpha", u"alpha2", u"beta", u"élan", u"eland", u"Zeta"}));
    // By code unit Z (0x5A) comes before a (0x61); ignoring case reverses this.
    EXPECT_LT(CompareText(u"Zeta", u"alpha", Ordinal), 0);
    EXPECT_GT(CompareText(u"Zeta", u"alpha", OrdinalIgnoreCase), 0);
    EXPECT_EQ(CompareText(u"ALPHA", u"alpha", OrdinalIgnoreCase), 0);
}

TEST(TextComparison, FindsParts) {
    CultureScope english(u"en-US");
    // A match may be longer than the part sought: the single unit é matches e and its combining
    // accent, hence {3, 2}. An empty part matches with length 0, at the start for a prefix and at
    // the end for a suffix.
    struct {
        std::u16string_view text;
        std::u16string_view part;
        StringComparison comparison;
        std::optional<TextMatch> first, prefix, suffix;
    } cases[] = {
        {u"xAby", u"ab", CurrentCultureIgnoreCase, TextMatch{1, 2}, {}, {}},
        {u"xAby", u"ab", CurrentCulture, {}, {}, {}},
        {u"Abab", u"ab", OrdinalIgnoreCase, TextMatch{0, 2}, TextMatch{0, 2}, TextMatch{2, 2}},
        {u"ab", u"abc", Ordinal, {}, {}, {}},
        {u"ab", u"", Ordinal, TextMatch{0, 0}, TextMatch{0, 0}, TextMatch{2, 0}},
        {u"", u"é", InvariantCulture, {}, {}, {}},
        // One letter written as two units is the same letter.
        {u"Cafe\u0301", u"é", InvariantCultureIgnoreCase, TextMatch{3, 2}, {}, TextMatch{3, 2}},
        {u"Cafe\u0301", u"é", Ordinal, {}, {}, {}},
        {u"École", u"éc", CurrentCultureIgnoreCase, TextMatch{0, 2}, TextMatch{0, 2}, {}},
    };
    for (const auto& [text, part, comparison, first, prefix, suffix] : cases) {
        EXPECT_EQ(FindText(text, part, comparison), first);
        EXPECT_EQ(FindPrefix(text, part, comparison), prefix);
        EXPECT_EQ(FindSuffix(text, part, comparison), suffix);
    }
    EXPECT_TRUE(EqualsText(u"ÉCOLE", u"e\u0301cole", CurrentCultureIgnoreCase));
    // Ignoring case does not ignore accents.
    EXPECT_FALSE(EqualsText(u"ÉCOLE", u"ecole", CurrentCultureIgnoreCase));
}

TEST(TextComparison, FindsLettersThatSortAsOne) {
    // Czech sorts ch as one letter, yet a search for c alone must still find it.
    CultureScope czech(u"cs-CZ");
    EXPECT_TRUE(FindText(u"chleba", u"c", CurrentCultureIgnoreCase));
}

TEST(RegularExpression, FindsGroups) {
    RegularExpression expression(u"(a)(b)?");
    // The whole match comes first, then one entry for each group. The optional group took no part,
    // which std::nullopt tells apart from a match of length 0.
    EXPECT_EQ(expression.Match(u"xa"),
              (std::vector<std::optional<TextMatch>>{TextMatch{1, 1}, TextMatch{1, 1}, std::nullopt}));
    EXPECT_EQ(expression.Match(u"xyz"), std::nullopt);
    // Singleline is what lets the dot match a line break.
    EXPECT_TRUE(RegularExpression(u"A.B", RegexOptions::IgnoreCase | RegexOptions::Singleline).IsMatch(u"a\nb"));
    EXPECT_TRUE(RegularExpression(u"").IsMatch(u""));
    EXPECT_THROW(RegularExpression(u"(half"), ArgumentException);
    // Would take for ever.
    EXPECT_FALSE(RegularExpression(u"(a+)+$").IsMatch(std::u16string(60, u'a') + u"b"));
}

}  // namespace
}  // namespace veltramond::base
