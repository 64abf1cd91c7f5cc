/*
 * Tests ParseDate against a table of typed texts, and against what FormatDate writes in cultures
 * of differing order, separators and script. Text that can't be read gives nullopt and no
 * exception, so good and bad rows share one table.
 */
#include "veltramond/base/date_parser.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/date_text.h"
#include "veltramond/base/unicode.h"

#include <gtest/gtest.h>

namespace veltramond::base {
namespace {

TEST(DateParser, ReadsWhatPeopleOfACultureWrite) {
    using namespace std::chrono;
    const DateTime day(2026, 3, 4);
    struct Case {
        const char16_t* culture;
        const char16_t* text;
        std::optional<DateTime> date;
    };
    // The order of day and month comes from the culture: 3/4 in en-US and 4.3. in de-DE are the
    // same day. 12:00 AM is midnight, so that row equals the bare day. A month without a day means
    // its first. 31.2. and 13:00 AM are refused, not carried over.
    const Case cases[] = {
        {u"en-US", u"3/4/2026", day},
        {u"en-US", u" March 4, 2026 1:05 pm ", day.Add(hours(13) + minutes(5))},
        {u"en-US", u"3/4/26 12:00 AM", day},
        {u"de-DE", u"4.3.2026 17:30", day.Add(hours(17) + minutes(30))},
        {u"de-DE", u"4. März 2026", day},
        {u"de-DE", u"2026-03-04T05:06:07", day.Add(hours(5) + minutes(6) + seconds(7))},
        {u"de-DE", u"31.2.2026", std::nullopt},
        {u"de-DE", u"4.3.2026 25:00", std::nullopt},
        {u"en-US", u"March 2026", DateTime(2026, 3, 1)},
        {u"en-US", u"3/4/2026 5 pm", day.Add(hours(17))},
        {u"es-ES", u"4 de marzo de 2026", day},
        {u"fi-FI", u"4.3.2026 17.30", day.Add(hours(17) + minutes(30))},
        {u"ja-JP", u"2026年3月4日 17:30", day.Add(hours(17) + minutes(30))},
        {u"en-US", u"3/4/2026 13:00 AM", std::nullopt},
        {u"en-US", u"2026", std::nullopt},
        {u"en-US", u"tomorrow", std::nullopt},
        {u"en-US", u"1 2 3 4", std::nullopt},
        {u"en-US", u"", std::nullopt},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(ParseDate(each.text, Culture::Get(each.culture)), each.date) << ToUtf8(each.text);
    }
}

TEST(DateParser, ReadsWhatFormatDateWrites) {
    // The seconds are zero, so formats that stop at the minute still give back the whole time of
    // day.
    const DateTime date(2021, 3, 5, std::chrono::hours(14) + std::chrono::minutes(30));
    for (std::u16string_view name : {u"en-US", u"de-DE", u"fr-CA", u"ar-EG", u"bg-BG", u"da-DK", u"ja-JP", u"ca-ES"}) {
        const Culture& culture = Culture::Get(name);
        for (char16_t format : std::u16string_view(u"dDfFgGoOrRsutT")) {
            auto text = FormatDate(date, {&format, 1}, culture);
            auto read = ParseDate(text, culture);
            // Ends the test here on failure, since read is dereferenced below.
            ASSERT_TRUE(read) << ToUtf8(text);
            bool hasTime = format != u'd' && format != u'D';
            bool hasDay = format != u't' && format != u'T';
            EXPECT_EQ(read->TimeOfDay(), hasTime ? date.TimeOfDay() : TimeSpan()) << ToUtf8(text);
            // t and T write no day, so the one that ParseDate fills in is left unchecked.
            EXPECT_TRUE(!hasDay || read->Date() == date.Date()) << ToUtf8(text);
        }
    }
    EXPECT_EQ(ParseDate(u"2021-03-05T14:30:00Z", Culture::Get(u"en-US"))->Kind(), DateTimeKind::Utc);
}

}  // namespace
}  // namespace veltramond::base
