/*
 * Sends random values of each type through its edit box and demands them back unchanged. One way
 * opens the popup, tabs through it and closes it; the other commits the shown text untouched, then
 * types it over a different value. The first must keep every bit, but typed text can only mean
 * what the format shows, so there the texts are compared. The values come from one seeded
 * generator in the fixture, except for ids, and the second way runs once for each culture.
 */
#include "veltramond/editboxes/boxes/date_time_edit_box.h"
#include "veltramond/editboxes/boxes/guid_edit_box.h"
#include "veltramond/editboxes/boxes/number_edit_box.h"
#include "veltramond/editboxes/boxes/time_span_edit_box.h"
#include "veltramond/editboxes/colors/color_edit_box.h"
#include "veltramond/editboxes/tests/edit_box_test.h"

#include <random>

namespace veltramond::editboxes {
namespace {

using base::DateTime;
using base::TimeSpan;

class RandomValueTest : public EditBoxTest {
protected:
    template <class T>
    T Bits() {
        // Narrower types keep the low bits, so negative numbers and extremes come up as well.
        return static_cast<T>(random());
    }
    double Number() { return std::uniform_real_distribution(-50000.0, 50000.0)(random); }

    /// Opens the popup and goes through all that is there.
    template <class Box, class T>
    void Look(std::function<T()> next, const std::function<void(Box&)>& prepare = nullptr) {
        auto box = Add<Box>(prepare);
        for (int i = 0; i < Rounds(3); ++i) {
            T value = next();
            box->SetValue(value);
            SCOPED_TRACE(Shown(*box));
            box->SetIsPopupOpen(true);
            host.RunUntilIdle();
            // Without this, a popup that never opened would pass the test unnoticed.
            ASSERT_TRUE(box->IsPopupOpen());
            // Each field of the popup gains and loses the focus on the way. One that wrote its own
            // rounded text back would change the value.
            for (int tabs = 0; tabs < 8; ++tabs) host.PressKey(VirtualKey::Tab);
            box->SetIsPopupOpen(false);
            Leave();
            ASSERT_EQ(box->Value(), value);
        }
        panel->Children().Remove(*box);
    }

    // Shared by all draws of a test, so an added draw changes every value after it, even with the
    // same seed.
    std::mt19937_64 random{Seed()};
};

TEST_F(RandomValueTest, LookingIntoAPopupChangesNothing) {
    base::CultureScope english(u"en-US");
    auto calculates = [](auto& box) { box.SetPickerKind(NumberEditBoxPickerKind::Calculator); };
    Look<DoubleEditBox, double>([&] { return Number(); });
    Look<DoubleEditBox, double>([&] { return Number(); }, calculates);
    Look<Int64EditBox, int64_t>([&] { return Bits<int64_t>(); });
    Look<Int64EditBox, int64_t>([&] { return Bits<int64_t>(); }, calculates);
    Look<PointEditBox, Point>([&] { return Point{Number(), Number()}; });
    // The shift leaves 51 bits of ticks and a sign, about seven years to either side of the date.
    Look<DateTimeEditBox, DateTime>([&] { return DateTime(2021, 3, 5).Add(TimeSpan(Bits<int64_t>() >> 12)); });
    // At most about 20,850 days, negative ones included.
    Look<TimeSpanEditBox, TimeSpan>([&] { return TimeSpan(Bits<int64_t>() >> 9); });
    Look<ColorEditBox, Color>([&] { return Color::FromArgb(Bits<uint32_t>()); });
}

/// What is shown and committed untouched is the same to the last bit. What is typed on a keyboard just as it is shown means
/// what it shows.
class RoundTripTest : public RandomValueTest, public testing::WithParamInterface<const char16_t*> {
protected:
    // Runs one format through a box of its own, several values in turn. The exact value must
    // survive a commit without an edit, and the shown text must survive being typed.
    template <class Box, class T>
    void Check(std::u16string_view format, std::function<T()> next) {
        SCOPED_TRACE(base::ToUtf8(format));
        auto box = Add<Box>([&](auto& self) {
            // Not every box has a format or a rounding. In this generic lambda the call is left
            // out at compile time where the method does not exist.
            if constexpr (requires { self.SetFormat(u""); }) self.SetFormat(std::u16string(format));
            if constexpr (requires { self.SetRoundingDecimalPlace(std::nullopt); }) {
                self.SetRoundingDecimalPlace(std::nullopt);
            }
        });
        for (int i = 0; i < Rounds(5); ++i) {
            T value = next();
            box->SetValue(value);
            auto shown = Shown(*box);
            SCOPED_TRACE(shown);
            // Now each caret key, Enter and leaving may commit, and none of them changes the text.
            box->SetCommitTriggers(PartEditBoxCommitTriggers::All);
            TextOf(*box).Focus(platform::FocusState::Keyboard);
            for (auto key : {VirtualKey::Right, VirtualKey::End, VirtualKey::Home, VirtualKey::Enter}) host.PressKey(key);
            Leave();
            ASSERT_EQ(box->Value(), value);

            // From here the text becomes what a keyboard can write. Some cultures group digits
            // with no-break spaces, which turn into plain ones.
            auto typed = TextOf(*box).Text();
            std::ranges::replace_if(
                typed, [](char16_t unit) { return unit == u'\u00A0' || unit == u'\u202F'; }, u' ');
            // Some cultures write a true minus sign, but the key gives a hyphen.
            std::ranges::replace(typed, u'\u2212', u'-');
            // Direction marks cannot be seen, and nobody would type them.
            std::erase_if(typed, [](char16_t unit) { return unit == u'\u200E' || unit == u'\u200F'; });
            box->SetCommitTriggers(PartEditBoxCommitTriggers::Default);
            // Another value has to be in the box first. Over the old one the text would count as
            // untouched and would not be read at all.
            box->SetValue(next());
            Enter(*box, typed);
            Leave();
            // With N2, 1234.5678 is shown as 1,234.57, and the rest cannot come back from the
            // text. The value itself is therefore not compared.
            ASSERT_EQ(Shown(*box), shown);
        }
        panel->Children().Remove(*box);
    }

    // Holds for the whole test, the creation of its boxes included.
    base::CultureScope culture{GetParam()};
};

TEST_P(RoundTripTest, Numbers) {
    for (auto format : {u"G", u"N2", u"P1", u"C", u"E3"}) {
        Check<DoubleEditBox, double>(format, [&] { return Number(); });
    }
    Check<SingleEditBox, float>(u"G", [&] { return static_cast<float>(Number()); });
    // Random bits are negative half of the time, which tests X8 with its highest bit set and the
    // brackets of the last format.
    for (auto format : {u"D", u"N0", u"X8", u"#,##0;(#,##0)"}) {
        Check<Int32EditBox, int32_t>(format, [&] { return Bits<int32_t>(); });
    }
    Check<Int64EditBox, int64_t>(u"N0", [&] { return Bits<int64_t>(); });
    for (auto format : {u"G", u"N1"}) {
        Check<PointEditBox, Point>(format, [&] { return Point{Number(), Number()}; });
    }
}

TEST_P(RoundTripTest, Dates) {
    constexpr int64_t First = 552877920000000000;  // 1753
    for (auto format : {u"g", u"G", u"f", u"F", u"d", u"D", u"t", u"T", u"Y", u"M", u"o", u"dd.MM.yy", u"yyyy-MM-dd HH:mm",
                        u"MM/yy", u"mm:ss.FFF"}) {
        // From 1753 to about the year 8760, as up to four times the first tick count is added to
        // it. The sum stays within the range of dates.
        Check<DateTimeEditBox, DateTime>(format, [&] {
            auto date = DateTime::FromTicks(First + static_cast<int64_t>(random() % (First * 4)));
            // Without its year, the last day of February may not fit the year that is hidden.
            return date.Month() == 2 && date.Day() == 29 ? date.AddDays(-1) : date;
        });
    }
}

TEST_P(RoundTripTest, TimeSpans) {
    for (auto format : {u"g", u"c", u"G", u"h:mm", u"m:ss", u"d 'days' h 'hours'"}) {
        // A shift of 0 to 49 bits gives spans from thousands of years down to a millisecond or so,
        // where plain random bits would nearly always be huge.
        Check<TimeSpanEditBox, TimeSpan>(format, [&] { return TimeSpan(Bits<int64_t>() >> (random() % 50)); });
    }
}

TEST_P(RoundTripTest, ColorsAndIds) {
    Check<ColorEditBox, Color>(u"", [&] { return Color::FromArgb(Bits<uint32_t>()); });
    // These ids do not come from the seeded generator, so the same seed does not repeat them.
    for (auto format : {u"D", u"b"}) Check<GuidEditBox, base::Guid>(format, [] { return base::Guid::NewGuid(); });
}

INSTANTIATE_TEST_SUITE_P(Cultures, RoundTripTest,
                         testing::Values(u"en-US", u"de-DE", u"fr-FR", u"sv-SE", u"de-CH", u"hi-IN", u"ja-JP", u"fi-FI",
                                         u"ar-EG", u"pl-PL", u"ko-KR", u"da-DK"),
                         [](const auto& info) {
                             auto name = base::ToUtf8(info.param);
                             // Test names may not contain a hyphen, so "de-DE" becomes "deDE".
                             std::erase(name, '-');
                             return name;
                         });

}  // namespace
}  // namespace veltramond::editboxes
