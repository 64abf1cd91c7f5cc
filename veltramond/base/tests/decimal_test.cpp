/*
 * Tests a decimal number of up to 28 digits: calculating, ordering, rounding, converting, reading
 * and writing. Results of calculations are compared as text, so the written form is checked along
 * with the amount. What is too large ends in one of two ways: operators throw
 * ArgumentOutOfRangeException, while reading and converting give nullopt. What is too small
 * becomes 0.
 */
#include "veltramond/base/decimal.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"
#include "veltramond/base/errors.h"

#include <gtest/gtest.h>
#include <limits>

namespace veltramond::base {
namespace {

Decimal Read(std::u16string_view text) {
    // A text that is no number makes value() throw, so a mistyped case fails instead of counting
    // as 0.
    return ParseDecimal(text, NumberStyles::Float, Culture::Invariant()).value();
}

std::string Write(const Decimal& number) {
    return ToUtf8(FormatNumber(number, u"", Culture::Invariant()));
}

TEST(Decimal, CalculatesWith28Digits) {
    // Sums are rounded to 28 digits, and a tie goes to the even one: 1000000000000000000000000001
    // + 0.5 ends in 2, while 1000000000000000000000000000 + 0.5 stays. With
    // 0.5000000000000000000000000001 it is no longer a tie and goes up, so the far digits must
    // count. Products follow the same rule at 28 places: 5e-29 becomes 0 and 1.5e-28 becomes
    // 2e-28.
    struct {
        std::u16string_view left;
        char sign;
        std::u16string_view right;
        std::string_view result;
    } cases[] = {
        {u"0.1", '+', u"0.2", "0.3"},
        {u"5", '-', u"5.0", "0"},
        {u"-1.5", '+', u"0.25", "-1.25"},
        {u"10000000000000", '-', u"0.000000000000001", "9999999999999.999999999999999"},
        {u"1000000000000000000000000000", '+', u"0.05", "1000000000000000000000000000"},
        {u"1000000000000000000000000001", '+', u"0.5", "1000000000000000000000000002"},
        {u"1000000000000000000000000000", '+', u"0.5", "1000000000000000000000000000"},
        {u"1000000000000000000000000000", '+', u"0.5000000000000000000000000001", "1000000000000000000000000001"},
        {u"-0.2", '*', u"-0.05", "0.01"},
        {u"12345678901234.567", '*', u"98765432109876.543", "1219326311370217861743636654"},
        {u"0.00000000000001", '*', u"0.000000000000005", "0"},
        {u"0.00000000000001", '*', u"0.000000000000015", "0.0000000000000000000000000002"},
        {u"1", '/', u"3", "0.3333333333333333333333333333"},
        {u"-20", '/', u"3", "-6.666666666666666666666666667"},
        {u"0.3", '/', u"0.1", "3"},
        {u"1", '/', u"0.000000000000000000000000001", "1000000000000000000000000000"},
        {u"-7.5", '%', u"2", "-1.5"},
        {u"7", '%', u"-0.3", "0.1"},
        {u"0.3", '%', u"7000000000000000000000000000", "0.3"},
    };
    for (const auto& [left, sign, right, result] : cases) {
        Decimal a = Read(left), b = Read(right);
        // The remainder takes the sign of the left side: -7.5 % 2 is -1.5, and 7 % -0.3 is 0.1, as
        // 23 times 0.3 is 6.9.
        Decimal number = sign == '+' ? a + b : sign == '-' ? a - b : sign == '*' ? a * b : sign == '/' ? a / b : a % b;
        EXPECT_EQ(Write(number), result) << ToUtf8(left) << sign << ToUtf8(right);
    }
    EXPECT_EQ(Write(Decimal::MaxValue), "9999999999999999999999999999");
    // The sum would need a 29th digit. It throws and is not rounded.
    EXPECT_THROW(Decimal::MaxValue + 1, ArgumentOutOfRangeException);
    EXPECT_THROW(Decimal::MinValue * 10, ArgumentOutOfRangeException);
    EXPECT_THROW(Decimal::MaxValue / Read(u"0.1"), ArgumentOutOfRangeException);
    EXPECT_THROW(Decimal(1) / 0, ArgumentOutOfRangeException);
    EXPECT_THROW(Decimal(1) % 0, ArgumentOutOfRangeException);
}

TEST(Decimal, OrdersAndHashesByAmount) {
    Decimal ascending[] = {Decimal::MinValue, -2, Read(u"-1.5"), 0, Read(u"1e-28"), Read(u"0.1"), 1, Decimal::MaxValue};
    // The list ascends, so comparing neighbours is enough.
    for (size_t i = 1; i < std::size(ascending); ++i) EXPECT_LT(ascending[i - 1], ascending[i]) << i;
    EXPECT_EQ(Read(u"-0.00"), 0);
    EXPECT_EQ(Value(Read(u"1.50")), Value(Read(u"15e-1")));
    // Equal amounts must hash alike however many zeros they were written with, or a hash table
    // would miss them.
    EXPECT_EQ(Value(Read(u"1.50")).Hash(), Value(Read(u"15e-1")).Hash());
}

TEST(Decimal, Rounds) {
    EXPECT_EQ(RoundHalfToEven(Read(u"2.5")), 2);
    EXPECT_EQ(RoundHalfToEven(Read(u"2.5000000001")), 3);
    // -0.135 lies midway between -0.13 and -0.14, and the even 4 wins.
    EXPECT_EQ(RoundHalfToEven(Read(u"-0.135"), 2), Read(u"-0.14"));
    EXPECT_EQ(RoundHalfAwayFromZero(Read(u"2.5")), 3);
    // The rounding carries through all digits, from -99.995 to -100.
    EXPECT_EQ(RoundHalfAwayFromZero(Read(u"-99.995"), 2), -100);
}

TEST(Decimal, ComesFromOtherNumbers) {
    // As a double this sum is 0.30000000000000004, so FromDouble must drop the last digits, which
    // are only noise.
    EXPECT_EQ(Decimal::FromDouble(0.1 + 0.2), Read(u"0.3"));
    EXPECT_EQ(Decimal::FromDouble(-1e-40), 0);
    for (double number : {1e28, -1e300, std::numeric_limits<double>::infinity(), std::numeric_limits<double>::quiet_NaN()}) {
        EXPECT_EQ(Decimal::FromDouble(number), std::nullopt) << number;
    }
    EXPECT_EQ(Read(u"-12.05").ToDouble(), -12.05);
    // A double can't hold 28 nines, and the nearest one is 1e28. FromDouble refuses that above, so
    // this way has no return.
    EXPECT_EQ(Decimal::MaxValue.ToDouble(), 1e28);
    EXPECT_EQ(Decimal::FromValue(std::numeric_limits<uint64_t>::max()), Read(u"18446744073709551615"));
    EXPECT_EQ(Decimal::FromValue(std::numeric_limits<int64_t>::min()), Read(u"-9223372036854775808"));
    // A float goes by its own digits. Widened to double first, it would read 0.100000001490116.
    EXPECT_EQ(Decimal::FromValue(0.1f), Read(u"0.1"));
    EXPECT_EQ(Decimal::FromValue(true), std::nullopt);
    EXPECT_EQ(Decimal::FromValue(u"1"), std::nullopt);
}

TEST(Decimal, ReadsAndWritesText) {
    const auto& german = Culture::Get(u"de-DE");
    EXPECT_EQ(FormatComposite(u"{0} {0:0.00} {0:N1} {0:E1}", {Read(u"-1234.5")}, german),
              u"-1234,5 -1234,50 -1.234,5 -1,2E+003");
    EXPECT_EQ(Write(Read(u"0.0000001")), "0.0000001");
    EXPECT_THROW(FormatNumber(Decimal(1), u"D", german), FormatException);
    EXPECT_EQ(ParseDecimal(u"1.234,50 €", NumberStyles::Any, german), Read(u"1234.5"));
    // 1e28 has 29 digits, one too many. The last exponent doesn't fit into an int either.
    for (auto text : {u"", u"x", u"1.5.2", u"NaN", u"1e28", u"1e99999999999"}) {
        EXPECT_EQ(ParseDecimal(text, NumberStyles::Float, Culture::Invariant()), std::nullopt) << ToUtf8(text);
    }
    // The same huge exponent below zero is no failure: the amount just rounds to 0.
    EXPECT_EQ(Read(u"1e-99999999999"), 0);
    // Digits past the 28th are not cut off but round the last one, from 3 to 4.
    EXPECT_EQ(Write(Read(u"0.33333333333333333333333333335000000000001")), "0.3333333333333333333333333334");
}

}  // namespace
}  // namespace veltramond::base
