/*
 * Compares number formatting and parsing with literal texts, mostly through tables in which each
 * row pins one rule. Formatting is tried with standard formats, with pictures and with the
 * conventions of several cultures; parsing is tried with different styles, where std::nullopt
 * means that the text is refused. Whole numbers have tests of their own, because their limits and
 * bit patterns depend on the exact integer type.
 */
#include "veltramond/base/number_text.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/errors.h"

#include <cmath>
#include <gtest/gtest.h>

namespace veltramond::base {
namespace {

const Culture& In(std::u16string_view tag) {
    return Culture::Get(tag);
}

TEST(NumberText, WritesStandardFormats) {
    // Rounding goes by the decimal digits: the double nearest to 1.005 lies slightly below it, yet
    // F2 must give 1.01. A carry may add a digit (99.995 becomes 100.00), and a negative number
    // that rounds to zero loses its sign. G turns to an exponent when the precision is too small
    // for the whole part, so 1234.5 with G3 gives 1.23E+03.
    struct {
        double number;
        std::u16string_view format;
        std::u16string_view text;
    } cases[] = {
        {0, u"", u"0"},
        {0.1 + 0.2, u"G", u"0.3"},
        {0.1 + 0.2, u"R", u"0.30000000000000004"},
        {-0.05, u"G", u"-0.05"},
        {1e15, u"G", u"1E+15"},
        {123456789012345, u"G", u"123456789012345"},
        {0.0001, u"g", u"0.0001"},
        {0.00001, u"g", u"1e-05"},
        {1.7976931348623157e308, u"R", u"1.7976931348623157E+308"},
        {1234.5, u"G3", u"1.23E+03"},
        {300.6, u"F0", u"301"},
        {1.005, u"F2", u"1.01"},
        {99.995, u"F2", u"100.00"},
        {0.6, u"F0", u"1"},
        {-0.001, u"F2", u"0.00"},
        {1234567.891, u"N", u"1,234,567.89"},
        {999.5, u"N0", u"1,000"},
        {0.125, u"P0", u"13%"},
        {0, u"P1", u"0.0%"},
        {-2.5, u"C", u"-$2.50"},
        {12345, u"E2", u"1.23E+004"},
        {0, u"e1", u"0.0e+000"},
        {NAN, u"F2", u"NaN"},
        {-INFINITY, u"", u"-∞"},
    };
    // The format is printed on failure because the rows share one expectation, whose line alone
    // would not tell them apart.
    for (const auto& [number, format, text] : cases) {
        EXPECT_EQ(FormatNumber(number, format, In(u"en-US")), text) << ToUtf8(format);
    }
    // Widened to double, 0.1f is about 0.10000000149, so this result needs digits chosen at float
    // precision.
    EXPECT_EQ(FormatNumber(0.1f, u"", In(u"en-US")), u"0.1");
    EXPECT_THROW(FormatNumber(1.5, u"D", In(u"en-US")), FormatException);
    EXPECT_THROW(FormatNumber(1.5, u"Q2", In(u"en-US")), FormatException);
}

TEST(NumberText, WritesWholeNumbers) {
    EXPECT_EQ(FormatNumber(-7, u"D3", Culture::Invariant()), u"-007");
    // The magnitude of INT64_MIN does not fit in int64_t, so negating the number before writing it
    // would overflow.
    EXPECT_EQ(FormatNumber(INT64_MIN, u"", Culture::Invariant()), u"-9223372036854775808");
    // This is beyond int64_t and beyond the 53 bits of precision in a double; passing through
    // either would spoil the digits.
    EXPECT_EQ(FormatNumber(UINT64_MAX, u"N0", Culture::Invariant()), u"18,446,744,073,709,551,615");
    EXPECT_EQ(FormatNumber(255, u"x4", Culture::Invariant()), u"00ff");
    // Negative numbers are written as two's complement at the width of their own type: four digits
    // here, not the sixteen of a 64-bit value.
    EXPECT_EQ(FormatNumber(int16_t(-1), u"X", Culture::Invariant()), u"FFFF");
}

TEST(NumberText, WritesPictures) {
    // Each comma after the last digit place divides by 1000, so 1234567 under two of them becomes
    // 1.23 and is written as 1. Sections stand for positive, negative and zero, but a number that
    // rounds to zero takes the zero section: -0.4 gives "none", not "(0)".
    struct {
        double number;
        std::u16string_view format;
        std::u16string_view text;
    } cases[] = {
        {1234.5, u"0.00", u"1234.50"},
        {1234.5, u"#,##0.##", u"1,234.5"},
        {1234, u"#,##0.##", u"1,234"},
        {0.5, u"#.##", u".5"},
        {12.5, u".0", u"12.5"},
        {7, u"000", u"007"},
        {0, u"#", u""},
        {0.001, u"0.##", u"0"},
        {-0.001, u"0.##", u"0"},
        {-3.456, u"0.0", u"-3.5"},
        {0.256, u"0.#%", u"25.6%"},
        {0.256, u"0‰", u"256‰"},
        {1234567, u"0,,' million'", u"1 million"},
        {5551234, u"000-0000", u"555-1234"},
        {5, u"0 \\# \"0.0\"", u"5 # 0.0"},
        {-5, u"0;(0);none", u"(5)"},
        {0, u"0;(0);none", u"none"},
        {-0.4, u"0;(0);none", u"none"},
        {5, u"0;(0);none", u"5"},
    };
    for (const auto& [number, format, text] : cases) {
        EXPECT_EQ(FormatNumber(number, format, Culture::Invariant()), text) << ToUtf8(format);
    }
}

TEST(NumberText, FollowsTheCulture) {
    EXPECT_EQ(FormatNumber(-1234567.5, u"N1", In(u"de-DE")), u"-1.234.567,5");
    EXPECT_EQ(FormatNumber(1234567.5, u"#,##0.0", In(u"fr-FR")), u"1 234 567,5");
    // Here the last three digits form one group and those before them go in pairs.
    EXPECT_EQ(FormatNumber(1234567.5, u"N1", In(u"hi-IN")), u"12,34,567.5");
    EXPECT_EQ(FormatNumber(0.5, u"P0", In(u"de-DE")), u"50 %");
    EXPECT_EQ(FormatNumber(2, u"C", In(u"de-DE")), u"2,00 €");
}

TEST(NumberText, ReadsWhatPeopleType) {
    // Too large a number is refused, while one too small to represent becomes 0. The same text may
    // depend on the culture, as 1,5 does, or on the styles, as the trailing minus of 12- does.
    struct {
        std::u16string_view text;
        NumberStyles styles;
        std::u16string_view culture;
        std::optional<double> number;
    } cases[] = {
        {u" -1.5e2 ", NumberStyles::Float, u"", -150},
        {u".5", NumberStyles::Float, u"", 0.5},
        {u"5.", NumberStyles::Float, u"", 5},
        {u"1e-400", NumberStyles::Float, u"", 0},
        {u"1e400", NumberStyles::Float, u"", std::nullopt},
        {u"1,5", NumberStyles::Float, u"", std::nullopt},
        {u"1,5", NumberStyles::Float, u"de-DE", 1.5},
        {u"1.234,5", NumberStyles::Any, u"de-DE", 1234.5},
        {u"1 234,5", NumberStyles::Any, u"fr-FR", 1234.5},
        {u"1\u202F234,5 €", NumberStyles::Any, u"fr-FR", 1234.5},
        {u"1'234.5", NumberStyles::Any, u"de-CH", 1234.5},
        {u"($1,000.50)", NumberStyles::Any, u"en-US", -1000.5},
        {u"12-", NumberStyles::Any, u"", -12},
        {u"12-", NumberStyles::Float, u"", std::nullopt},
        {u"--12", NumberStyles::Any, u"", std::nullopt},
        {u"(12", NumberStyles::Any, u"", std::nullopt},
        {u"12px", NumberStyles::Any, u"", std::nullopt},
        {u"", NumberStyles::Any, u"", std::nullopt},
        {u"-", NumberStyles::Any, u"", std::nullopt},
        {u"-∞", NumberStyles::Float, u"en-US", -INFINITY},
    };
    for (const auto& [text, styles, culture, number] : cases) {
        EXPECT_EQ(ParseDouble(text, styles, In(culture)), number) << ToUtf8(text);
    }
    // NaN is unequal even to itself, so it could not be a row in the table above.
    EXPECT_TRUE(std::isnan(*ParseDouble(u" nan ", NumberStyles::Float, Culture::Invariant())));
}

TEST(NumberText, WritesWholeNumbersThatReadBack) {
    for (int64_t number : {int64_t(0), int64_t(-42), INT64_MAX, INT64_MIN}) {
        EXPECT_EQ(ParseInteger<int64_t>(ToText(number), NumberStyles::Integer, Culture::Invariant()), number);
    }
    EXPECT_EQ(ToText(INT64_MIN), u"-9223372036854775808");
}

TEST(NumberText, ReadsWholeNumbersWithinTheirType) {
    // A narrow type brings the limits close: -32768 fits, 32768 does not.
    auto read = [](std::u16string_view text, NumberStyles styles = NumberStyles::Any) {
        return ParseInteger<int16_t>(text, styles, Culture::Invariant());
    };
    // A fraction is accepted if it is zero and the styles allow a decimal point.
    EXPECT_EQ(read(u"1.0"), 1);
    EXPECT_EQ(read(u"1.5"), std::nullopt);
    EXPECT_EQ(read(u"1.0", NumberStyles::Integer), std::nullopt);
    EXPECT_EQ(read(u"3e2"), 300);
    EXPECT_EQ(read(u"-32768"), -32768);
    EXPECT_EQ(read(u"32768"), std::nullopt);
    // This exceeds even 64 bits, so overflow must be noticed while the digits are gathered, not
    // just by a range check afterwards.
    EXPECT_EQ(read(u"99999999999999999999"), std::nullopt);
    // Hexadecimal digits give the bits of the type: fffe is 65534 unsigned, which is -2 in 16
    // bits.
    EXPECT_EQ(read(u"fffe", NumberStyles::Hexadecimal), -2);
    // Needs 17 bits, and must be refused rather than cut down to 0.
    EXPECT_EQ(read(u"10000", NumberStyles::Hexadecimal), std::nullopt);
    EXPECT_EQ(ParseInteger<int64_t>(u"ffffffffffffffff", NumberStyles::Hexadecimal, Culture::Invariant()), -1);
}

}  // namespace
}  // namespace veltramond::base
