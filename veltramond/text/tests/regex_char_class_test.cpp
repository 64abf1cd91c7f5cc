/*
 * Tests character classes as sets of UTF-16 units: how intervals merge, how a class is written as
 * a pattern, and whether derived forms keep the right members. The last test takes a list of
 * varied classes and goes through all 65,536 units for each class and each pair, with `Contains`
 * as the measure for negations, filters and unions.
 */
#include "veltramond/base/errors.h"
#include "veltramond/text/lexing/regex/char_class.h"
#include "veltramond/text/lexing/regex/char_filter.h"

#include <gtest/gtest.h>

namespace veltramond::text {
namespace {

using Intervals = std::vector<CharInterval>;

TEST(CharClass, MergesIntervalsThatTouch) {
    CharClass set{{u'a', u'c'}, {u'x', u'z'}};
    set.Add(u'e');
    EXPECT_EQ(set.Intervals(), (Intervals{{u'a', u'c'}, {u'e', u'e'}, {u'x', u'z'}}));
    // The d closes the gap between a-c and e, so three intervals become two.
    set.Add(u'd');
    EXPECT_EQ(set.Intervals(), (Intervals{{u'a', u'e'}, {u'x', u'z'}}));
    set.Add(u'z', u'y');
    set.Add(u'\0', u'\u00FF');
    EXPECT_EQ(set.Intervals(), (Intervals{{u'\0', u'\u00FF'}}));
    // `Remove` takes out an interval that is in the list as it stands. a-b merely lies inside one,
    // so nothing happens and the result is false.
    EXPECT_FALSE(set.Remove({u'a', u'b'}));
    EXPECT_TRUE(set.Remove({u'\0', u'\u00FF'}));
    EXPECT_EQ(set.CharacterCount(), 0);
}

TEST(CharClass, WritesItselfAsAPattern) {
    CharClass set = CharClass::Digit();
    set.Add(u'a', u'c');
    set.Add(u'-');
    set.Add(u'\u00E9');
    set.SetIsNegated(true);
    // Categories come first, then the intervals in code order, whatever the order of adding. The
    // hyphen is escaped, since it would otherwise read as a range.
    EXPECT_EQ(set.ToString(), u"[^\\p{Nd}\\-a-c\\u00E9]");
    EXPECT_EQ(CharClass::GetUnicodeCategories(u"N"), MaskOf(base::UnicodeCategory::DecimalDigitNumber) |
                                                         MaskOf(base::UnicodeCategory::LetterNumber) |
                                                         MaskOf(base::UnicodeCategory::OtherNumber));
    // Category names are case-sensitive, and a single letter such as N stands for the whole group.
    EXPECT_THROW(CharClass::GetUnicodeCategories(u"lu"), base::ArgumentException);
}

/// Sets of every make: with intervals, categories of both kinds, negated.
std::vector<CharClass> SomeSets() {
    std::vector<CharClass> sets = {CharClass::None(),           CharClass::All(),      CharClass::Word(),
                                   CharClass::NonWord(),        CharClass::HexDigit(), CharClass::NonWhitespace(),
                                   CharClass::LineTerminator(), CharClass(u"\u0100x")};
    CharClass mixed(u'a', u'\u0400');
    mixed.AddCategory(u"Lu", false);
    mixed.AddCategory(u"P", true);
    sets.push_back(mixed);
    sets.push_back(mixed.Complement());
    return sets;
}

/// The first unit for which the test fails, or -1.
template <class Test>
int FirstUnitWithout(Test test) {
    // An int, because a char16_t would wrap from 0xFFFF to 0 and the loop would not end.
    for (int unit = 0; unit <= 0xFFFF; ++unit) {
        if (!test(static_cast<char16_t>(unit))) return unit;
    }
    return -1;
}

TEST(CharClass, UnionsNegationsAndFiltersAgreeWithMembership) {
    for (const CharClass& left : SomeSets()) {
        SCOPED_TRACE(base::ToUtf8(left.ToString()));
        // For a negated class this gives the same members in plain form, for a plain one the
        // opposite members. Hence the two agree on a unit exactly when `left` is negated.
        CharClass negation = left.GetNegation();
        EXPECT_FALSE(negation.IsNegated());
        // A negated class is written out by it.
        EXPECT_EQ(FirstUnitWithout(
                      [&](char16_t unit) { return (negation.Contains(unit) == left.Contains(unit)) == left.IsNegated(); }),
                  -1);
        // The filter is exact below 0x80. Above that it may let through units that are not
        // members, but it must not turn a member away.
        CharFilter filter(left);
        EXPECT_EQ(FirstUnitWithout([&](char16_t unit) {
                      return unit < 0x80 ? filter.Contains(unit) == left.Contains(unit)
                                         : filter.Contains(unit) || !left.Contains(unit);
                  }),
                  -1);
        for (const CharClass& right : SomeSets()) {
            CharClass both = right;
            // Brings the receiver of `AddRange` into plain form with its members unchanged; `left`
            // may still be negated.
            if (both.IsNegated()) both = both.GetNegation();
            both.AddRange(left);
            EXPECT_EQ(FirstUnitWithout([&](char16_t unit) {
                          return both.Contains(unit) == (left.Contains(unit) || right.Contains(unit));
                      }),
                      -1)
                << base::ToUtf8(right.ToString());
        }
    }
}

}  // namespace
}  // namespace veltramond::text
