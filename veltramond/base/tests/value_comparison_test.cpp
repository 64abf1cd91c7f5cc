/*
 * Puts pairs of values through CompareValues and checks the order that comes out, once as given
 * and once with the sides swapped. One table holds the pairs: null, numbers of different types,
 * decimals, texts, dates, enumerations, and pairs that have no order at all. A last check asks for
 * ordinal comparison of texts explicitly.
 */
#include "veltramond/base/value_comparison.h"

#include "veltramond/base/date_time.h"
#include "veltramond/base/decimal.h"

#include <gtest/gtest.h>
#include <limits>

namespace veltramond::base {
namespace {

TEST(ValueComparison, OrdersWhatCanBeCompared) {
    // The table fixes a place for NaN: after null, before negative infinity, and equal to another
    // NaN, even one of type float.
    constexpr double NaN = std::numeric_limits<double>::quiet_NaN();
    constexpr double Infinity = std::numeric_limits<double>::infinity();
    // As a double this becomes 9'007'199'254'740'992, so the integer must come out greater than
    // its own conversion. Comparing both as doubles would call them equivalent.
    constexpr int64_t Long = 9'007'199'254'740'993;  // a double rounds it down
    // 0.1 + 0.2 is 0.30000000000000004 as a double, yet the table expects it to equal this 0.3.
    Value money = *Decimal::FromDouble(0.3);
    struct {
        Value left, right;
        std::partial_ordering order;
    } cases[] = {
        {nullptr, nullptr, std::partial_ordering::equivalent},
        {nullptr, NaN, std::partial_ordering::less},
        {3, int64_t(2), std::partial_ordering::greater},
        {2.0f, uint32_t(2), std::partial_ordering::equivalent},
        {-1, std::numeric_limits<uint64_t>::max(), std::partial_ordering::less},
        {Long, static_cast<double>(Long), std::partial_ordering::greater},
        {NaN, -Infinity, std::partial_ordering::less},
        {NaN, std::numeric_limits<float>::quiet_NaN(), std::partial_ordering::equivalent},
        {money, 0.1 + 0.2, std::partial_ordering::equivalent},
        {money, 1, std::partial_ordering::less},
        {Decimal::MaxValue, 1e300, std::partial_ordering::less},
        {money, NaN, std::partial_ordering::greater},
        {u"Zebra", u"\u00E4pfel", std::partial_ordering::greater},
        {DateTime(2024, 2, 29), DateTime(2024, 3, 1), std::partial_ordering::less},
        {TimeSpan(5), TimeSpan(-5), std::partial_ordering::greater},
        {false, true, std::partial_ordering::less},
        {DayOfWeek::Monday, DayOfWeek::Friday, std::partial_ordering::less},
        {u'b', u'a', std::partial_ordering::greater},
        {true, 1, std::partial_ordering::unordered},
        {u"1", 1, std::partial_ordering::unordered},
        {DateTime(), TimeSpan(), std::partial_ordering::unordered},
        {&TypeOf<double>(), &TypeOf<bool>(), std::partial_ordering::unordered},
    };
    for (int i = 0; const auto& [left, right, order] : cases) {
        EXPECT_TRUE(CompareValues(left, right) == order) << "case " << i;
        // Binds as CompareValues(right, left) == (0 <=> order): less and greater change places,
        // while equivalent and unordered stay as they are.
        EXPECT_TRUE(CompareValues(right, left) == 0 <=> order) << "case " << i << " turned round";
        ++i;
    }
    // By units "Z" (0x5A) comes before "a" (0x61). The table, which names no comparison, expects
    // "Zebra" after a word with an umlaut instead.
    EXPECT_TRUE(CompareValues(u"Zebra", u"apple", StringComparison::Ordinal) < 0);
}

}  // namespace
}  // namespace veltramond::base
