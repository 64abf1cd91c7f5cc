/*
 * Checks four small helpers on their own: a list of integers, a source of filler words, the
 * formatting of a statistic, and ranges kept under a key.
 */
#include "veltramond/base/culture.h"
#include "veltramond/base/errors.h"
#include "veltramond/text/model/integer_list.h"
#include "veltramond/text/model/lipsum_generator.h"
#include "veltramond/text/model/range_collection.h"
#include "veltramond/text/model/text_statistic.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace veltramond::text {
namespace {

TEST(IntegerList, KeepsItsNumbersWhenOneIsTooLargeForTheOthers) {
    // The constructor takes 10 yet the list has 50 places, so valid indexes run from 0 to 49 and
    // unset ones read as 0.
    IntegerList list(10);
    EXPECT_EQ(list.Count(), 50);
    list.Set(0, -5);
    list.Set(49, 32767);
    // 40000 and -40000 do not fit into 16 bits, while -5 and 32767 do. The numbers stored earlier
    // must be unchanged afterwards.
    list.Set(3, 40000);
    list.Set(4, -40000);
    EXPECT_EQ(list[0], -5);
    EXPECT_EQ(list[1], 0);
    EXPECT_EQ(list[3], 40000);
    EXPECT_EQ(list[4], -40000);
    EXPECT_EQ(list[49], 32767);
    EXPECT_THROW(list[50], base::IndexOutOfRangeException);
    EXPECT_THROW(list.Set(-1, 0), base::IndexOutOfRangeException);
    EXPECT_THROW(IntegerList(-1), base::ArgumentOutOfRangeException);
}

TEST(LipsumGenerator, TakesTheWordsOutOfItsTexts) {
    using Words = std::vector<std::u16string>;
    // Punctuation at the edges of a word is dropped, but the hyphen inside one stays. The starting
    // text may be empty, whereas the word text must yield at least one word.
    LipsumGenerator generator(u"", u"  Well-known, \u00e9t\u00e9 2x;\n");
    EXPECT_EQ(generator.StartingWordList(), Words());
    EXPECT_EQ(generator.WordList(), (Words{u"Well-known", u"\u00e9t\u00e9", u"2x"}));
    EXPECT_THROW(LipsumGenerator(u"a", u""), base::ArgumentNullException);
    EXPECT_THROW(LipsumGenerator(u"a", u".,;"), base::ArgumentException);

    LipsumGenerator usual;
    EXPECT_EQ(usual.StartingWordList().front(), u"Lorem");
    EXPECT_EQ(usual.WordList().size(), 207u);
    // With less_equal as the order, equal neighbours count as unsorted, so a repeated word fails
    // too.
    EXPECT_TRUE(std::ranges::is_sorted(usual.WordList(), std::ranges::less_equal())) << "in order, and each once";
}

TEST(TextStatistic, IsWrittenAsTheUserWritesNumbers) {
    // The culture applies while the scope lives. A double gets grouping and two decimals, an
    // integer neither, and a null value gives no text.
    base::CultureScope scope(u"de-DE");
    EXPECT_EQ((TextStatistic{u"A", u"", 1234.5}.StringValue()), u"1.234,50");
    EXPECT_EQ((TextStatistic{u"A", u"", 1234}.StringValue()), u"1234");
    EXPECT_EQ((TextStatistic{u"A", u"", nullptr}.StringValue()), u"");
}

TEST(RangeCollection, HoldsRangesUnderAKey) {
    RangeCollection ranges(u"rows", {{1, 4}, Range::Empty});
    EXPECT_EQ(ranges.Key(), u"rows");
    EXPECT_EQ(ranges[0].ToString(), u"{Min=1,Max=4}");
    EXPECT_TRUE(ranges[1].IsEmpty());
    EXPECT_THROW(ranges[2], base::ArgumentOutOfRangeException);
}

}  // namespace
}  // namespace veltramond::text
