/*
 * Pins down how cultures are found and replaced, and how dates, time spans and placeholders become
 * text under them. Tables pair a value or pattern with the exact text expected, and one loop per
 * table runs them. The formatting calls are given their culture, so the user's settings don't
 * change the results. The tests of the current culture do touch shared state, the scopes and
 * LC_ALL, and put it back.
 */
#include "veltramond/base/culture.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/date_text.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/time_span_text.h"
#include "veltramond/base/unicode.h"

#include <cstdlib>
#include <gtest/gtest.h>

namespace veltramond::base {
namespace {

using namespace std::chrono_literals;

TEST(Culture, IsFoundByItsTag) {
    EXPECT_EQ(Culture::Get(u"de_de").Name(), u"de-DE");
    // Compared by address: both spellings must lead to the same object, not to two equal ones.
    EXPECT_EQ(&Culture::Get(u"de-DE"), &Culture::Get(u"de-de"));
    EXPECT_EQ(&Culture::Get(u""), &Culture::Invariant());
    EXPECT_THROW(Culture::Get(u"not a culture"), ArgumentException);
    // Nobody knows it, so it must not borrow the user's signs.
    EXPECT_EQ(Culture::Get(u"tlh").Dates().shortDatePattern, Culture::Invariant().Dates().shortDatePattern);
}

TEST(Culture, CanBeReplacedForAWhile) {
    const Culture& users = Culture::Current();
    {
        CultureScope german(u"de-DE");
        EXPECT_EQ(Culture::Current().Numbers().decimalSeparator, u",");
        // Scopes nest. This one ends first and then the German one, so the user's culture is back
        // after the block.
        CultureScope english(u"en-US");
        EXPECT_EQ(Culture::CurrentUI().Name(), u"en-US");
    }
    EXPECT_EQ(&Culture::Current(), &users);
}

TEST(Culture, ComesFromTheEnvironment) {
    const char* former = std::getenv("LC_ALL");
    std::optional<std::string> kept;
    // Copied, because the setenv calls below may invalidate the pointer from getenv. An empty
    // optional means that the variable was unset, which differs from an empty value.
    if (former) kept = former;
    for (auto [locale, tag] :
         {std::pair("de_DE.UTF-8", u"de-DE"), {"sr_RS@latin", u"sr-Latn-RS"}, {"de_DE@euro", u"de-DE"}}) {
        // The variable changes between passes, so CurrentUI must not stick to its first answer.
        setenv("LC_ALL", locale, true);
        EXPECT_EQ(Culture::CurrentUI().Name(), tag);
    }
    kept ? setenv("LC_ALL", kept->c_str(), true) : unsetenv("LC_ALL");
}

TEST(Culture, MapsLetters) {
    // The dotted i keeps its dot in Turkish. The next line shows that a text may grow: ß becomes
    // two letters.
    EXPECT_EQ(Culture::Get(u"tr-TR").ToUpper(u"i"), u"İ");
    EXPECT_EQ(Culture::Invariant().ToUpper(u"straße"), u"STRASSE");
}

TEST(DateTime, StaysWithinItsYears) {
    DateTime date(2024, 1, 31, 10h);
    // February has no 31st, so the day falls back to the month's last: the 29th in 2024, a leap
    // year. Two months back it is 30 November of the year before.
    EXPECT_EQ(date.AddMonths(1), DateTime(2024, 2, 29, 10h));
    EXPECT_EQ(date.AddMonths(-2), DateTime(2023, 11, 30, 10h));
    EXPECT_EQ(DateTime(2024, 2, 29).AddYears(1), DateTime(2025, 2, 28));
    EXPECT_EQ(date.Date(), DateTime(2024, 1, 31));
    EXPECT_EQ(date.DayOfWeek(), DayOfWeek::Wednesday);
    EXPECT_EQ(DateTime::MaxValue.Date(), DateTime(9999, 12, 31));
    EXPECT_THROW(DateTime::MaxValue.AddDays(1), ArgumentOutOfRangeException);
    EXPECT_THROW(DateTime().AddMonths(-1), ArgumentOutOfRangeException);
    EXPECT_THROW(DateTime(2023, 2, 29), ArgumentOutOfRangeException);
}

TEST(DateTime, IsWrittenAsTheCultureDoes) {
    DateTime date(2024, 3, 5, 15h + 4min + 5s + 60ms, DateTimeKind::Utc);
    // In a custom pattern "/" stands for the culture's own separator, hence 2024.3.5 in German.
    // Polish has "marca" beside a day but "marzec" without one. The % makes a single letter a
    // custom pattern, and FFF drops trailing zeros, so 60 ms are written as .06.
    struct {
        std::u16string_view culture;
        std::u16string_view format;
        std::u16string_view text;
    } cases[] = {
        {u"en-US", u"d", u"3/5/2024"},
        {u"en-US", u"", u"3/5/2024 3:04:05 PM"},
        {u"en-US", u"D", u"Tuesday, March 5, 2024"},
        {u"de-DE", u"d", u"05.03.2024"},
        {u"de-DE", u"yyyy/M/d", u"2024.3.5"},
        {u"de-DE", u"s", u"2024-03-05T15:04:05"},
        {u"pl-PL", u"M", u"5 marca"},
        {u"pl-PL", u"MMMM yyyy", u"marzec 2024"},
        {u"ca-ES", u"Y", u"març de 2024"},
        {u"", u"o", u"2024-03-05T15:04:05.0600000Z"},
        {u"", u"r", u"Tue, 05 Mar 2024 15:04:05 GMT"},
        {u"", u"%h", u"3"},
        {u"", u"h:mm t 'o''clock'", u"3:04 P oclock"},
        {u"", u"yy\\d ss.FFF", u"24d 05.06"},
        {u"", u"ddd MMM HH:m", u"Tue Mar 15:4"},
    };
    for (const auto& [culture, format, text] : cases) {
        EXPECT_EQ(FormatDate(date, format, Culture::Get(culture)), text) << ToUtf8(format);
    }
    // Without a fraction, FFF writes nothing and takes the point before it away too: "0", not
    // "0.".
    EXPECT_EQ(FormatDate(date.Date(), u"s.FFF", Culture::Invariant()), u"0");
    EXPECT_THROW(FormatDate(date, u"x", Culture::Invariant()), FormatException);
    EXPECT_THROW(FormatDate(date, u"yy 'open", Culture::Invariant()), FormatException);
}

TEST(TimeSpan, IsWrittenAndRead) {
    struct {
        // Counted in ticks of 100 ns, so TimeSpan(-1) is 0.0000001 seconds below zero.
        TimeSpan time;
        std::u16string_view text;
        std::u16string_view german;
    } cases[] = {
        {-90min, u"-01:30:00", u"-01:30:00"},
        {26h + 3min + 4s, u"1.02:03:04", u"1.02:03:04"},
        {200ms, u"00:00:00.2", u"00:00:00,2"},
        {TimeSpan(-1), u"-00:00:00.0000001", u"-00:00:00,0000001"},
        {TimeSpan::max(), u"10675199.02:48:05.4775807", u"10675199.02:48:05,4775807"},
    };
    for (const auto& [time, text, german] : cases) {
        EXPECT_EQ(FormatTimeSpan(time, Culture::Invariant()), text);
        EXPECT_EQ(FormatValue(time, u"", Culture::Get(u"de-DE")), german);
        EXPECT_EQ(ParseTimeSpan(text), time);
    }
    EXPECT_EQ(ParseTimeSpan(u"0:0:0.25"), 250ms);
    // Two parts are hours and minutes, not minutes and seconds.
    EXPECT_EQ(ParseTimeSpan(u"1:30"), 90min);
    // "1.2" has days but no time of day, and 999999999 days are more than the 10675199 that fit.
    for (auto bad : {u"", u"5", u"1:", u"1:2:", u"1:2:3x", u"1:2:3.", u"--1:2", u"1.2", u"999999999.0:0"})
        EXPECT_EQ(ParseTimeSpan(bad), std::nullopt) << ToUtf8(bad);
}

TEST(CompositeFormat, FillsPlaceholders) {
    auto format = [](std::u16string_view text) {
        // The null argument writes nothing, so {2}{3} gives just "text".
        return FormatComposite(text, {1234.5, DateTime(2024, 3, 5), u"text", nullptr}, Culture::Get(u"de-DE"));
    };
    EXPECT_EQ(format(u"{0} {0:N2} {1:d} {2}{3} {{0}}"), u"1234,5 1.234,50 05.03.2024 text {0}");
    EXPECT_EQ(format(u"[{2,6}][{2,-6}]"), u"[  text][text  ]");
    // With four arguments 3 is the last index, so {4} fails, as does an index too large for an
    // int.
    for (auto bad : {u"{4}", u"{0", u"{}", u"}", u"{x}", u"{0:d", u"{99999999999}"})
        EXPECT_THROW(format(bad), FormatException);
}

}  // namespace
}  // namespace veltramond::base
