/*
 * Checks ranges of whole days, which include both their ends, and a collection that keeps such
 * ranges sorted and joins those that overlap. The collection's fixture counts change events, so
 * the tests also see that one call causes at most one notice, however many ranges it touches, and
 * none when nothing changes.
 */
#include "veltramond/base/culture.h"
#include "veltramond/ui/data/date_range_collection.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

using base::DateTime;
using namespace std::chrono_literals;

DateRange March(int first, int last) {
    return {DateTime(2024, 3, first), DateTime(2024, 3, last)};
}

TEST(DateRange, HoldsWholeDays) {
    // The ends are given in the wrong order and with times of day. The range swaps them and drops
    // the times, which leaves 10 - 5 + 1 = 6 days.
    DateRange range(DateTime(2024, 3, 10, 18h), DateTime(2024, 3, 5, 9h));
    EXPECT_EQ(range, March(5, 10));
    EXPECT_EQ(range.Count(), 6);
    EXPECT_EQ(std::vector(range.begin(), range.end()).back(), DateTime(2024, 3, 10));
    EXPECT_TRUE(March(1, 5).OverlapsWith(March(5, 9)));
    EXPECT_FALSE(March(1, 5).OverlapsWith(March(6, 9)));

    base::CultureScope english(u"en-US");
    EXPECT_EQ(March(5, 5).ToString(), u"3/5/2024");
    EXPECT_EQ(March(5, 6).ToString(), u"3/5/2024-3/6/2024");
}

TEST(DateRange, CoversPeriods) {
    EXPECT_EQ(DateRange::FromMonth(DateTime(2024, 2, 15)), DateRange(DateTime(2024, 2, 1), DateTime(2024, 2, 29)));
    EXPECT_EQ(DateRange::FromMonth(DateTime(2024, 12, 15)).EndDate(), DateTime(2024, 12, 31));
    EXPECT_EQ(DateRange::FromDecade(DateTime(2027, 6, 1)), DateRange(DateTime(2020, 1, 1), DateTime(2029, 12, 31)));
    // The decade of year 5 would begin in year 0, which a DateTime cannot hold, so it begins in
    // year 1.
    EXPECT_EQ(DateRange::FromDecade(DateTime(5, 6, 1)), DateRange(DateTime(1, 1, 1), DateTime(9, 12, 31)));
    // The last day has to be found without stepping to the following January 1, which is beyond
    // the largest DateTime.
    EXPECT_EQ(DateRange::FromYear(DateTime::MaxValue).EndDate(), DateTime::MaxValue.Date());
}

class DateRangeCollectionTest : public testing::Test {
protected:
    std::vector<DateRange> Ranges() const { return {ranges->begin(), ranges->end()}; }

    Ref<DateRangeCollection> ranges = Make<DateRangeCollection>();
    int notices = 0;
    Subscription changed = ranges->CollectionChanged().Subscribe([this](auto&, auto&) { ++notices; });
};

TEST_F(DateRangeCollectionTest, JoinsWhatMeets) {
    ranges->Add(March(1, 5));
    ranges->Add(March(10, 12));
    // The single day 6 follows the 5 directly and lengthens the first range.
    ranges->Add(March(6, 6));
    EXPECT_EQ(Ranges(), (std::vector{March(1, 6), March(10, 12)}));
    // Ends the day before the 10 and so joins the range behind it, while the 7 stays free and
    // keeps the two ranges apart.
    ranges->Add(March(8, 9));
    EXPECT_EQ(Ranges(), (std::vector{March(1, 6), March(8, 12)}));
    notices = 0;
    ranges->Add(March(2, 3));
    EXPECT_EQ(notices, 0);
    // Overlaps both ranges and replaces them by one, with a single notice.
    ranges->Add(March(4, 20));
    EXPECT_EQ(Ranges(), std::vector{March(1, 20)});
    EXPECT_EQ(notices, 1);
    // Only a single day joins what ends before it.
    ranges->Add(March(21, 22));
    EXPECT_EQ(ranges->Count(), 2);
    EXPECT_EQ(ranges->DayCount(), 22);
    EXPECT_EQ(ranges->ToString(), u"DateRangeCollection[22 days]");
}

TEST_F(DateRangeCollectionTest, TakesDaysOut) {
    struct {
        DateRange removed;
        std::vector<DateRange> left;
    } cases[] = {
        {March(1, 5), {March(10, 12)}},
        {March(1, 2), {March(3, 5), March(10, 12)}},
        {March(4, 8), {March(1, 3), March(10, 12)}},
        {March(3, 3), {March(1, 2), March(4, 5), March(10, 12)}},
        {March(5, 10), {March(1, 4), March(11, 12)}},
        {March(1, 31), {}},
        {March(7, 8), {March(1, 5), March(10, 12)}},
    };
    for (const auto& [removed, left] : cases) {
        // The ranges are given out of order, and each case starts from the same two.
        ranges->SetToMultipleDateRanges({March(10, 12), March(1, 5)});
        notices = 0;
        // Remove tells whether a day was taken out: the free days 7 and 8 leave the ranges as they
        // were and give false.
        EXPECT_EQ(ranges->Remove(removed), left != (std::vector{March(1, 5), March(10, 12)}));
        EXPECT_EQ(Ranges(), left);
        EXPECT_LE(notices, 1);
    }
}

// A day inside a range gives the index of that range, whatever its time. Otherwise the result is
// the complement of the index where the day would go: March 15 lies before the range at 1 and
// gives ~1, which is -2.
TEST_F(DateRangeCollectionTest, FindsDays) {
    ranges->SetToMultipleDateRanges({March(10, 12), March(20, 25)});
    EXPECT_EQ(ranges->BinarySearch(DateTime(2024, 3, 12, 23h)), 0);
    EXPECT_EQ(ranges->BinarySearch(DateTime(2024, 3, 1)), ~0);
    EXPECT_EQ(ranges->BinarySearch(DateTime(2024, 3, 15)), ~1);
    EXPECT_EQ(ranges->BinarySearch(DateTime(2024, 3, 31)), ~2);
    EXPECT_TRUE(ranges->OverlapsWith(March(12, 13)));
    EXPECT_FALSE(ranges->OverlapsWith(March(13, 19)));
    ranges->SetToSingleDateRange(March(1, 2));
    notices = 0;
    ranges->SetToSingleDateRange(March(1, 2));
    EXPECT_EQ(notices, 0);
}

}  // namespace
}  // namespace veltramond::ui
