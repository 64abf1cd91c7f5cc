/*
 * Checks both directions of the conversion at the limits of their ranges.
 */
#include "base/decimal.h"

#include <gtest/gtest.h>

using veltramond::base::ParseInt32;
using veltramond::base::ToDecimal;

TEST(Decimal, WritesWhatItReads) {
    for (int32_t number : {0, 7, -42, INT32_MAX, INT32_MIN}) EXPECT_EQ(ParseInt32(ToDecimal(number)), number);
    EXPECT_EQ(ToDecimal(INT64_MIN), u"-9223372036854775808");
    // Reading accepts a plus, leading zeros and white space, which writing does not produce.
    EXPECT_EQ(ParseInt32(u" +0012\t"), 12);
}

TEST(Decimal, RefusesEverythingElse) {
    // The last three are one past each limit and more than 64 bits hold.
    for (auto text :
         {u"", u" ", u"-", u"+-1", u"1 2", u"1.0", u"0x1", u"2147483648", u"-2147483649", u"99999999999999999999"})
        EXPECT_EQ(ParseInt32(text), std::nullopt);
}
