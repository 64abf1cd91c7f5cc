/*
 * Tests dates and times from plain text conversion up to the boxes, pickers and the month
 * calendar. The helper tests pin how text and steps become a DateTime, and the box tests check
 * that parts which the format hides or the user leaves alone survive an edit. The calendar tests
 * drive clicks, keys and view changes through the host, waiting for its animations where the
 * layout or focus matters. Month layouts and week numbers are compared with ICU as an independent
 * reference.
 */
#include "veltramond/base/calendar.h"
#include "veltramond/base/clock.h"
#include "veltramond/editboxes/boxes/date_time_edit_box.h"
#include "veltramond/editboxes/calendar/month_calendar.h"
#include "veltramond/editboxes/pickers/date_time_picker.h"
#include "veltramond/editboxes/tests/edit_box_test.h"
#include "veltramond/platform/input/focus_manager.h"

#include <unicode/ucal.h>

namespace veltramond::editboxes {
namespace {

using base::DateTime;
using base::TimeSpan;

// The time parts are optional, so a bare date means midnight.
DateTime At(int year, int month, int day, int hour = 0, int minute = 0, int second = 0) {
    return DateTime(year, month, day,
                    std::chrono::hours(hour) + std::chrono::minutes(minute) + std::chrono::seconds(second));
}

class DateTimeTest : public EditBoxTest {
protected:
    // Several tests below open a further scope inside this one, which holds until the end of their
    // block.
    base::CultureScope english{u"en-US"};
};

TEST_F(DateTimeTest, ReadsWhateverPeopleWrite) {
    struct Case {
        std::string culture;
        std::u16string format;
        std::u16string text;
        std::optional<DateTime> value;
    };
    int year = base::LocalNow().Year();
    // Digits alone are divided in the order of the format, so 030521 is read month first in en-US
    // and 05032021 day first in de-DE. A missing year is the current one and a missing date is
    // today, which makes "0930" today plus 570 minutes. Days that don't exist, such as 2/30, give
    // no value instead of rolling over into March.
    for (const auto& [culture, format, text, value] : std::vector<Case>{
             {"en-US", u"d", u"3/5/2021", At(2021, 3, 5)},
             {"en-US", u"d", u"030521", At(2021, 3, 5)},
             {"en-US", u"MM/dd/yyyy", u"03052021", At(2021, 3, 5)},
             {"de-DE", u"d", u"05032021", At(2021, 3, 5)},
             {"de-DE", u"d", u"5.3.21", At(2021, 3, 5)},
             {"de-DE", u"d", u"5. März 2021", At(2021, 3, 5)},
             {"en-US", u"g", u"mar 5 2021 2:30 pm", At(2021, 3, 5, 14, 30)},
             {"en-US", u"g", u"5 march", At(year, 3, 5)},
             {"en-US", u"g", u"2021-03-05 14:30:15", At(2021, 3, 5, 14, 30, 15)},
             {"en-US", u"g", u"12:05 am", base::LocalNow().Date().Add(std::chrono::minutes(5))},
             {"en-US", u"t", u"0930", base::LocalNow().Date().Add(std::chrono::minutes(570))},
             {"en-US", u"d", u"2/30/2021", std::nullopt},
             {"en-US", u"d", u"13/13/2021", std::nullopt},
             {"en-US", u"d", u"soon", std::nullopt},
             {"en-US", u"t", u"9:75", std::nullopt},
         }) {
        SCOPED_TRACE(base::ToUtf8(text));
        // The scope must be open before the format is resolved, since "d" stands for a different
        // pattern in each culture.
        base::CultureScope scope(base::FromUtf8(culture));
        EXPECT_EQ(DateTimeHelper::TryConvertFromString(text, DateTimeHelper::GetResolvedFormat(format)), value);
    }
    // What is written comes back in each culture.
    for (auto culture :
         {u"en-US", u"de-DE", u"fr-FR", u"sv-SE", u"ja-JP", u"pl-PL", u"pt-BR", u"ru-RU", u"fi-FI", u"en-GB"}) {
        base::CultureScope scope(culture);
        // There are no seconds in this moment because the two formats don't show them, and they
        // would be lost on the way.
        auto date = At(2021, 3, 5, 14, 30);
        for (auto format : {u"g", u"f"}) {
            auto resolved = DateTimeHelper::GetResolvedFormat(format);
            auto text = DateTimeHelper::ConvertToString(date, resolved);
            EXPECT_EQ(DateTimeHelper::TryConvertFromString(text, resolved), date) << base::ToUtf8(text);
        }
    }
}

TEST_F(DateTimeTest, KeepsWhatTheFormatHidesAndTakesWhatItShows) {
    struct Case {
        std::u16string format;
        std::u16string text;
        std::string value;
    };
    // An afternoon on the 31st with seconds and a fraction, so that a lost part shows in the
    // result. The odd century tells whether a two-digit year was matched with the known one.
    const auto known = At(1895, 3, 31, 17, 30, 15).Add(std::chrono::milliseconds(250));
    // Parts the format hides come from the known moment, and parts it shows come from the text. So
    // "05:31" without a designator stays in the afternoon, while "g" with a date alone gives
    // midnight. A day that the new month lacks is cut, as June 31 to 30. "6/95" is the known 1895,
    // but "2/21" is 2021. Text may bring more than the format shows, such as the hour in "5:7:09".
    for (const auto& [format, text, value] : std::vector<Case>{
             {u"t", u"0930", "1895-03-31 09:30:15.25"},
             {u"t", u"0930 pm", "1895-03-31 21:30:15.25"},
             {u"t", u"6:15 PM", "1895-03-31 18:15:15.25"},
             {u"T", u"6:15:20 PM", "1895-03-31 18:15:20.25"},
             {u"hh:mm", u"05:31", "1895-03-31 17:31:15.25"},
             {u"hh:mm", u"5:31", "1895-03-31 17:31:15.25"},
             {u"hh:mm", u"05:31 am", "1895-03-31 05:31:15.25"},
             {u"HH", u"5", "1895-03-31 05:30:15.25"},
             {u"mm:ss", u"31:20", "1895-03-31 17:31:20.25"},
             {u"mm:ss", u"3120", "1895-03-31 17:31:20.25"},
             {u"mm:ss", u"5:7", "1895-03-31 17:05:07.25"},
             {u"mm:ss", u"5:7:09", "1895-03-31 05:07:09.25"},
             {u"mm:ss.FFF", u"15:07", "1895-03-31 17:15:07"},
             {u"mm:ss.FFF", u"15:7.5", "1895-03-31 17:15:07.5"},
             {u"ss", u"45", "1895-03-31 17:30:45.25"},
             {u"ss.fff", u"45.125", "1895-03-31 17:30:45.125"},
             {u"MM/yyyy", u"06/1896", "1896-06-30 17:30:15.25"},
             {u"MM/yy", u"2/21", "2021-02-28 17:30:15.25"},
             {u"MM/yy", u"0221", "2021-02-28 17:30:15.25"},
             {u"MM/yy", u"6/95", "1895-06-30 17:30:15.25"},
             {u"MM/yy", u"6/2/21", "2021-06-02 17:30:15.25"},
             {u"yy-MM", u"21-2", "2021-02-28 17:30:15.25"},
             {u"MMMM yy", u"jun 21", "2021-06-30 17:30:15.25"},
             {u"dd/MM", u"5/6", "1895-06-05 17:30:15.25"},
             {u"dd/MM", u"5-6", "1895-06-05 17:30:15.25"},
             {u"dd/MM", u"5/6/21", "2021-06-05 17:30:15.25"},
             {u"dd", u"5", "1895-03-05 17:30:15.25"},
             {u"yyyy", u"21", "2021-03-31 17:30:15.25"},
             {u"g", u"4/5/2021", "2021-04-05 00:00:00"},
             // Nothing that has a place
             {u"mm:ss", u"5.7", "-"},
             {u"t", u"4/5/2021", "-"},
             {u"d", u"5:07", "-"},
         }) {
        SCOPED_TRACE(base::ToUtf8(format + u" " + text));
        auto result = DateTimeHelper::TryConvertFromString(text, DateTimeHelper::GetResolvedFormat(format), known);
        // The F places drop trailing zeros, so 250 milliseconds appear as ".25" and a whole second
        // has no fraction. A dash stands for text that was refused.
        auto shown = result ? DateTimeHelper::ConvertToString(*result, u"yyyy-MM-dd HH:mm:ss.FFF") : u"-";
        EXPECT_EQ(base::ToUtf8(shown), value);
    }
}

TEST_F(DateTimeTest, StepsGoThroughTheirUnit) {
    using enum DateTimeField;
    using enum SpinWrapping;
    struct Case {
        DateTime value;
        DateTimeField field;
        int amount;
        DateTime results[3];  // without wrapping, within the unit, with the larger units
    };
    // SimpleWrap stops at the end of the unit first and jumps to the other side only from the end
    // itself. So April 28 plus 7 days gives the 30th, but hour 0 less 3 gives 23. Wrap carries
    // into the larger units instead, up to the largest DateTime there is. January 31 plus a month
    // is cut to February 28 in each mode.
    for (const auto& [value, field, amount, results] : std::vector<Case>{
             {At(2021, 12, 5), Month, 1, {At(2021, 12, 5), At(2021, 1, 5), At(2022, 1, 5)}},
             {At(2021, 1, 31), Month, 1, {At(2021, 2, 28), At(2021, 2, 28), At(2021, 2, 28)}},
             {At(2021, 4, 28), Day, 7, {At(2021, 4, 30), At(2021, 4, 30), At(2021, 5, 5)}},
             {At(2021, 4, 5, 0), Hour, -3, {At(2021, 4, 5), At(2021, 4, 5, 23), At(2021, 4, 4, 21)}},
             {At(9999, 4, 5), Year, 1, {At(9999, 4, 5), At(1, 4, 5), DateTime::MaxValue}},
         }) {
        for (auto wrapping : {NoWrap, SimpleWrap, Wrap}) {
            // The enum value is the index into the results, so the three modes must be numbered 0,
            // 1 and 2 in the order of that array.
            EXPECT_EQ(DateTimeHelper::Increment(value, field, amount, {}, {}, wrapping),
                      results[static_cast<int>(wrapping)]);
        }
    }
}

TEST_F(DateTimeTest, BoxesKeepWhatNobodyTouched) {
    auto value = At(1895, 3, 5, 14, 30, 15);
    auto both = Add<DateTimeEditBox>([&](auto& each) {
        each.SetFormat(u"MM/dd/yy HH:mm");
        each.SetValue(value);
    });
    EXPECT_EQ(Shown(*both), "03/05/95 14:30");
    // Only the month is typed over. The year must stay 1895 although the box shows just "95", and
    // so must the 15 seconds it doesn't show.
    TextOf(*both).Focus(platform::FocusState::Pointer);
    host.PressKey(VirtualKey::Home);
    host.PressKey(VirtualKey::Right);
    host.Type(u"04");
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(both->Value(), At(1895, 4, 5, 14, 30, 15));
    // Now the day and the whole time are hidden, and both are kept.
    both->SetFormat(u"MM/yyyy");
    Enter(*both, u"06/1896");
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(both->Value(), At(1896, 6, 5, 14, 30, 15));

    // Unless told to retain the time, a date box sets it to midnight when a new date is entered.
    auto day = Add<DateEditBox>([&](auto& each) { each.SetValue(value); });
    Enter(*day, u"040521");
    Leave();
    EXPECT_EQ(day->Value(), At(2021, 4, 5));
    EXPECT_EQ(Shown(*day), "4/5/2021");
    day->SetCanRetainTime(true);
    day->SetValue(value);
    Enter(*day, u"4/5/2021");
    Leave();
    EXPECT_EQ(day->Value(), At(2021, 4, 5, 14, 30, 15));

    auto time = Add<TimeEditBox>([&](auto& each) { each.SetValue(value); });
    EXPECT_EQ(Shown(*time), "2:30 PM");
    // Hours and minutes change, while the date and the hidden 15 seconds stay.
    Enter(*time, u"0915");
    Leave();
    EXPECT_EQ(time->Value(), At(1895, 3, 5, 9, 15, 15));
    TextOf(*time).Focus(platform::FocusState::Pointer);
    // At the end of the text the caret is on the designator, so Up turns AM into PM and leaves the
    // hour alone.
    host.PressKey(VirtualKey::End);
    host.PressKey(VirtualKey::Up);
    EXPECT_EQ(Shown(*time), "9:15 PM");
}

TEST_F(DateTimeTest, BoxesKeepWhatTheMomentIsCountedFrom) {
    // The kind and the 250 milliseconds are both invisible in the box. They must survive all three
    // ways of editing below: text, calendar and time picker.
    auto value =
        DateTimeHelper::WithKind(At(2021, 3, 5, 14, 30).Add(std::chrono::milliseconds(250)), base::DateTimeKind::Utc);
    auto box = Add<DateTimeEditBox>([&](auto& each) { each.SetValue(value); });
    auto expect = [&](const DateTime& moment) {
        EXPECT_EQ(box->Value(), moment.Add(std::chrono::milliseconds(250)));
        // The kind is compared on its own, since At sets none on the expected moment.
        EXPECT_EQ(box->Value()->Kind(), base::DateTimeKind::Utc);
    };
    Enter(*box, u"3/5/2021 2:31 PM");
    host.PressKey(VirtualKey::Enter);
    expect(At(2021, 3, 5, 14, 31));
    box->SetIsPopupOpen(true);
    host.RunUntilIdle();
    const auto& popup = *host.View().OpenPopups().back()->Child();
    // Picking a day keeps the time typed before, and setting the minute keeps the day just picked.
    ui::VisualTreeHelperExtended::GetDescendant<MonthCalendar>(popup)->SelectDateCommand()->Execute(At(2021, 3, 17));
    expect(At(2021, 3, 17, 14, 31));
    ui::VisualTreeHelperExtended::GetDescendant<TimePicker>(popup)->SetMinute(45);
    expect(At(2021, 3, 17, 14, 45));
}

TEST_F(DateTimeTest, APopupThatOnlyShowsIsLeftWithItsBox) {
    auto box = Add<DateEditBox>([](auto& each) { each.SetIsReadOnly(true); });
    // The box has the focus before the popup opens, and opening must not count as leaving it.
    // Moving the focus away then closes the popup.
    TextOf(*box).Focus(platform::FocusState::Keyboard);
    box->SetIsPopupOpen(true);
    host.RunUntilIdle();
    EXPECT_TRUE(box->IsPopupOpen());
    Leave();
    EXPECT_FALSE(box->IsPopupOpen());
}

TEST_F(DateTimeTest, PicksADayAndATime) {
    auto box = Add<DateEditBox>([](auto& each) {
        each.SetIsNullAllowed(true);
        each.SetCanRetainTime(true);
        each.SetValue(At(2021, 3, 5, 14, 30));
    });
    box->SetIsPopupOpen(true);
    host.RunUntilIdle();
    auto calendar = ui::VisualTreeHelperExtended::GetDescendant<MonthCalendar>(*host.View().OpenPopups().back()->Child());
    ASSERT_TRUE(calendar);
    EXPECT_EQ(calendar->Title(), u"March 2021");
    // An opened calendar puts the focus on the selected day, so that keys work from there.
    auto focused = base::As<MonthCalendarItem>(platform::FocusManager::GetFocusedElement());
    EXPECT_TRUE(focused && focused->Date() == At(2021, 3, 5));
    calendar->SelectDateCommand()->Execute(At(2021, 3, 17));
    // The day comes from the calendar and the time from the old value. Choosing also closes the
    // popup.
    EXPECT_EQ(box->Value(), At(2021, 3, 17, 14, 30));
    EXPECT_FALSE(box->IsPopupOpen());

    // Quick fingers do not wait until a month has slid into its place.
    box->SetIsPopupOpen(true);
    host.RunUntilIdle();
    // There is no wait between the keys. From March 17, two months and a day lead to May 18, which
    // fails if a key is lost during the slide.
    for (auto key : {VirtualKey::PageDown, VirtualKey::PageDown, VirtualKey::Right, VirtualKey::Enter}) host.PressKey(key);
    EXPECT_EQ(box->Value(), At(2021, 5, 18, 14, 30));
    EXPECT_FALSE(box->IsPopupOpen());

    auto picker = Add<TimePicker>([](auto& each) { each.SetValue(At(2021, 3, 5, 14, 30, 15)); });
    // An hour is 30 degrees and a day takes two turns, so 14 hours are 420. The 30 minutes don't
    // move the hand.
    EXPECT_EQ(picker->HourDegreeValue(), 420);
    // 720 degrees would be hour 24. It is held at 23, and the hand then goes back to 690.
    picker->SetHourDegreeValue(720);  // the end of the second turn
    EXPECT_EQ(picker->Value(), At(2021, 3, 5, 23, 30, 15));
    EXPECT_EQ(picker->HourDegreeValue(), 690);
    picker->SetValue(std::nullopt);
    EXPECT_EQ(picker->Value(), std::nullopt);
    // Minutes are held at 59, and without a value the picker starts from today at midnight.
    picker->SetMinute(75);
    EXPECT_EQ(picker->Value(), base::LocalNow().Date().Add(std::chrono::minutes(59)));
    // Seconds are left out even if the format has them. With a 24-hour format the designator is
    // empty, hence the space at the end.
    for (auto [format, text] : {std::pair{u"t", "1:05 PM"}, {u"h:mm:ss tt", "1:05 PM"}, {u"HH:mm", "13:05 "}}) {
        picker->SetFormat(format);
        picker->SetValue(At(2021, 3, 5, 13, 5));
        EXPECT_EQ(base::ToUtf8(picker->TimeText() + u" " + picker->DesignatorText()), text);
    }
}

TEST_F(DateTimeTest, AReadOnlyBoxOnlyShowsItsCalendar) {
    auto box = Add<DateEditBox>([](auto& each) {
        each.SetIsReadOnly(true);
        each.SetValue(At(2021, 3, 5));
    });
    EXPECT_TRUE(box->IsPopupButtonVisible());
    // Opens the popup, clicks the day in March and returns what the box holds afterwards. Headers
    // are skipped because the click is meant for the day itself.
    auto press = [&](int day) {
        box->SetIsPopupOpen(true);
        host.RunUntilIdle();
        auto popup = host.View().OpenPopups().back()->Child();
        for (const auto& item : ui::VisualTreeHelperExtended::GetAllDescendants<MonthCalendarItem>(*popup)) {
            if (item->Date() == At(2021, 3, day) && !item->IsHeader()) host.Click(*item);
        }
        return box->Value();
    };
    EXPECT_EQ(press(17), At(2021, 3, 5));
    // The refused click has left the popup open, so its calendar can still be found here.
    auto calendar = ui::VisualTreeHelperExtended::GetDescendant<MonthCalendar>(*host.View().OpenPopups().back()->Child());
    // Moving about is allowed in a read-only box, so the active month changes. Space must not
    // choose the day, and neither may the command for today.
    for (auto key : {VirtualKey::PageDown, VirtualKey::Right, VirtualKey::Space}) {
        host.PressKey(key);
        host.RunUntilIdle();
    }
    EXPECT_EQ(calendar->ActiveDate().Month(), 4);
    calendar->SelectTodayCommand()->Execute(nullptr);
    EXPECT_EQ(box->Value(), At(2021, 3, 5));
    box->SetIsPopupOpen(false);
    box->SetIsReadOnly(false);
    // The same click as before, to show that it was the read-only state that held the value.
    EXPECT_EQ(press(17), At(2021, 3, 17));
}

// --- The calendar

class MonthCalendarTest : public DateTimeTest {
protected:
    // The month is fixed so that the tests don't depend on the day they run.
    MonthCalendarTest() {
        calendar = Add<MonthCalendar>([](auto& each) { each.SetActiveDate(At(2021, 3, 10)); });
    }

    // Finds the item that shows this date in the current view, or null if there is none. Items are
    // searched anew on each call, as a change of view may give them other dates.
    Ref<MonthCalendarItem> ItemOf(const DateTime& date) {
        for (const auto& item : ui::VisualTreeHelperExtended::GetAllDescendants<MonthCalendarItem>(*calendar)) {
            if (item->Date() == date && !item->IsHeader()) return item;
        }
        return nullptr;
    }
    // The day must be in view, as the result of ItemOf is used unchecked. The modifier is held
    // down around the click and released again, so that it doesn't reach the next one.
    void Click(int day, VirtualKey modifier = VirtualKey::None) {
        if (modifier != VirtualKey::None) host.KeyDown(modifier);
        host.Click(*ItemOf(At(2021, 3, day)));
        if (modifier != VirtualKey::None) host.KeyUp(modifier);
    }
    /// Days of March: "3-5 8".
    std::string Selection() {
        std::string text;
        for (const auto& range : calendar->SelectedDates()) {
            text += (text.empty() ? "" : " ") + std::to_string(range.StartDate().Day());
            if (range.Count() > 1) text += "-" + std::to_string(range.EndDate().Day());
        }
        return text;
    }
    std::string Focused() {
        // Half a second lets the slide to another month end before the focus is read.
        host.Advance(std::chrono::milliseconds(500));
        auto item = base::As<MonthCalendarItem>(platform::FocusManager::GetFocusedElement());
        if (!item || !item->Date()) return "nothing";
        return base::ToUtf8(DateTimeHelper::ConvertToString(*item->Date(), u"yyyy-MM-dd"));
    }

    // Created in the constructor and used by the helpers above.
    Ref<MonthCalendar> calendar;
};

TEST_F(MonthCalendarTest, SelectsAsItsModeSays) {
    using enum MonthCalendarSelectionMode;
    int commits = 0;
    auto committed = calendar->SelectionCommitted().Subscribe([&](auto&, auto) { ++commits; });
    Click(9);
    EXPECT_EQ(Selection(), "9");
    // Only the click in the initial mode commits. The count is still 1 at the end, so neither the
    // clicks in the other modes nor the changes of mode may raise the event.
    EXPECT_EQ(commits, 1);

    calendar->SetSelectionMode(Extended);
    Click(3);
    Click(10, VirtualKey::LeftShift);
    EXPECT_EQ(Selection(), "3-10");
    // The range is drawn again from the same start, the 3rd, and replaces 3-10. Control then adds
    // a day without dropping the range.
    Click(5, VirtualKey::LeftShift);
    Click(8, VirtualKey::LeftControl);
    EXPECT_EQ(Selection(), "3-5 8");
    // March 1 is a Monday, so the 6th and 7th are a weekend. A range across it is split around the
    // disabled days.
    calendar->SetDisabledDaysOfWeek(DaysOfWeek::Weekend);
    Click(1);
    Click(12, VirtualKey::LeftShift);
    EXPECT_EQ(Selection(), "1-5 8-12");
    calendar->SelectDayOfWeekCommand()->Execute(base::DayOfWeek::Tuesday);
    EXPECT_EQ(Selection(), "2 9 16 23 30");

    calendar->SetSelectionMode(Multiple);
    calendar->SetMaxSelectionCount(2);
    calendar->SetSelectedDate(std::nullopt);
    // With 3 and 4 chosen the limit is reached and 5 is refused. The second click on 3 takes it
    // out again, which leaves 4.
    for (int day : {3, 4, 5, 3}) Click(day);
    EXPECT_EQ(Selection(), "4");
    calendar->SetSelectionMode(Single);
    EXPECT_EQ(calendar->SelectedDate(), At(2021, 3, 4));
    EXPECT_EQ(commits, 1);
}

TEST_F(MonthCalendarTest, KeysGoFromDayToDayAndFromLevelToLevel) {
    Click(31);
    struct Step {
        VirtualKey key;
        VirtualKeyModifiers modifiers;
        std::string focused;
        std::u16string title;
    };
    constexpr auto None = VirtualKeyModifiers::None;
    constexpr auto Control = VirtualKeyModifiers::Control;
    // Each step starts where the last one ended. Arrows leave the month when they pass its edge
    // and the title follows. Control with minus climbs from days to months, years and decades, and
    // the focus goes to the item that holds the former date. Down in the year moves four months,
    // as its rows hold four. On the way back Enter descends like Control with plus, and August is
    // still remembered.
    for (const auto& [key, modifiers, focused, title] : std::vector<Step>{
             {VirtualKey::Right, None, "2021-04-01", u"April 2021"},
             {VirtualKey::Up, None, "2021-03-25", u"March 2021"},
             {VirtualKey::PageDown, None, "2021-04-25", u"April 2021"},
             {VirtualKey::Subtract, Control, "2021-04-01", u"2021"},
             {VirtualKey::Down, None, "2021-08-01", u"2021"},
             {VirtualKey::Subtract, Control, "2021-01-01", u"2020-2029"},
             {VirtualKey::Subtract, Control, "2020-01-01", u"2000-2099"},
             {VirtualKey::Enter, None, "2021-01-01", u"2020-2029"},
             {VirtualKey::Add, Control, "2021-08-01", u"2021"},
             {VirtualKey::Add, Control, "2021-08-01", u"August 2021"},
         }) {
        host.PressKey(key, modifiers);
        EXPECT_EQ(Focused(), focused);
        EXPECT_EQ(calendar->Title(), title);
    }
}

TEST_F(MonthCalendarTest, KeysLeaveADayThatIsDisabled) {
    calendar->SetDisabledDaysOfWeek(DaysOfWeek::Weekend);
    Click(10);
    // April 10 is a Saturday and may hold the focus for now. Right then skips Sunday the 11th and
    // stops on Monday.
    host.PressKey(VirtualKey::PageDown);  // to a Saturday
    host.PressKey(VirtualKey::Right);
    EXPECT_EQ(Focused(), "2021-04-12");
    int questions = 0;
    // Nothing after April 12 can be chosen now, so a search forward finds no day to stop on.
    calendar->SetIsDateDisabledFunc(Make<ui::Predicate>([&](const Value& date) {
        ++questions;
        return date.As<DateTime>() > At(2021, 4, 12);
    }));
    // Counting starts again here, so that questions asked while the function was being set don't
    // matter.
    questions = 0;
    host.PressKey(VirtualKey::Right);
    EXPECT_EQ(Focused(), "2021-04-12");
    // The search has to give up after a reasonable distance and not ask about each day up to the
    // end of time.
    EXPECT_LT(questions, 1000);
}

TEST_F(MonthCalendarTest, BecomesNarrowerAgain) {
    for (double width : {600, 300}) {
        calendar->SetWidth(width);
        host.RunUntilIdle();
        auto right = calendar->TransformToVisual(nullptr).Transform(Point{width, 0}).x;
        // Weeks begin on Sunday in en-US, so a Saturday stands in the last column and shows
        // whether the days still fit the width.
        auto last = ItemOf(At(2021, 3, 13));  // a Saturday
        EXPECT_LE(last->TransformToVisual(nullptr).Transform(Point{last->ActualWidth(), 0}).x, right);
        // Going to the year and back has both views laid out at 600 before the calendar is
        // narrowed to 300.
        for (auto mode : {MonthCalendarViewMode::Year, MonthCalendarViewMode::Month}) {
            calendar->SetActiveViewMode(mode);
            host.Advance(std::chrono::milliseconds(500));
        }
    }
}

TEST_F(MonthCalendarTest, IsAsHighForEachMonth) {
    double height = calendar->ActualHeight();
    // March and April 2021 fill five weeks from Sunday to Saturday, but May begins on a Saturday
    // and touches six. The height must not follow.
    for (int i = 0; i < 2; ++i) {
        calendar->GoToNextViewCommand()->Execute(nullptr);
        host.Advance(std::chrono::milliseconds(500));
        EXPECT_EQ(calendar->ActualHeight(), height);
    }
}

TEST_F(MonthCalendarTest, NothingFailsAtTheEndsOfTime) {
    calendar->SetMinimum(DateTime::MinValue);
    calendar->SetMaximum(DateTime::MaxValue);
    for (auto date : {DateTime::MinValue, DateTime::MaxValue}) {
        // At either end one of the two commands below leads out of the range of DateTime. They are
        // tried in each of the four view modes.
        calendar->SetActiveDate(date);
        for (int mode = 0; mode < 4; ++mode) {
            calendar->SetActiveViewMode(static_cast<MonthCalendarViewMode>(mode));
            host.Advance(std::chrono::milliseconds(500));
            calendar->GoToNextViewCommand()->Execute(nullptr);
            calendar->GoToPreviousViewCommand()->Execute(nullptr);
            for (const auto& item : ui::VisualTreeHelperExtended::GetAllDescendants<MonthCalendarItem>(*calendar)) {
                // Places beyond the first or last date have nothing to show, so an item without a
                // date must be disabled.
                EXPECT_TRUE(item->IsHeader() || item->Date() || !item->IsEnabled());
            }
        }
    }
}

TEST_F(MonthCalendarTest, MonthsAreThoseOfTheCulture) {
    // The months below reach from year 1 to 9999, so the limits have to be opened first.
    calendar->SetMinimum(DateTime::MinValue);
    calendar->SetMaximum(DateTime::MaxValue);
    for (std::string tag : {"en-US", "de-DE", "fr-FR", "ar-EG", "fa-IR", "pt-BR", "ja-JP", "sv-SE", "he-IL", "en-GB"}) {
        base::CultureScope scope(base::FromUtf8(tag));
        UErrorCode error = U_ZERO_ERROR;
        UCalendar* reference = ucal_open(u"UTC", -1, tag.c_str(), UCAL_GREGORIAN, &error);
        // ICU uses the Julian calendar before October 1582 by default and leaves out ten days of
        // that month. DateTime counts by Gregorian rules throughout, so the change is moved far
        // into the past.
        ucal_setGregorianChange(reference, -1e15, &error);  // as if it had always been in use
        for (auto month : {At(1, 1, 1), At(4, 2, 1), At(1582, 10, 1), At(1900, 2, 1), At(2000, 2, 1), At(9999, 12, 1)}) {
            SCOPED_TRACE(tag + " " + std::to_string(month.Year()));
            // ICU counts months from 0. Noon keeps the moment well inside the day.
            ucal_setDateTime(reference, month.Year(), month.Month() - 1, 1, 12, 0, 0, &error);
            int firstDay = ucal_getAttribute(reference, UCAL_FIRST_DAY_OF_WEEK);
            // Counts the places before the 1st in its week. Adding 7 keeps this from going
            // negative: a Sunday, 1, in a week that starts on Monday, 2, gives (1 - 2 + 7) % 7 =
            // 6.
            int offset = (ucal_get(reference, UCAL_DAY_OF_WEEK, &error) - firstDay + 7) % 7;
            calendar->SetActiveDate(month);
            host.Advance(std::chrono::milliseconds(500));
            int place = 0, first = -1, count = 0;
            for (const auto& item : ui::VisualTreeHelperExtended::GetAllDescendants<MonthCalendarItem>(*calendar)) {
                if (item->IsHeader()) continue;
                // Days of the neighbouring months are inactive but still take up a place. So the
                // first active place is the column of the 1st, and the active ones add up to the
                // length of the month.
                if (item->Date() && !item->IsInactive()) {
                    if (first < 0) first = place;
                    ++count;
                }
                ++place;
            }
            EXPECT_EQ(first, offset);
            EXPECT_EQ(count, ucal_getLimit(reference, UCAL_DAY_OF_MONTH, UCAL_ACTUAL_MAXIMUM, &error));
        }
        ucal_close(reference);
    }
}

TEST_F(MonthCalendarTest, WeeksAreThoseOfTheCulture) {
    for (std::string tag : {"en-US", "de-DE", "fr-FR", "ar-EG", "fa-IR", "pt-BR", "ja-JP", "sv-SE", "he-IL", "en-GB"}) {
        auto weeks = base::WeeksOf(base::Culture::Get(base::FromUtf8(tag)));
        UErrorCode error = U_ZERO_ERROR;
        UCalendar* reference = ucal_open(u"UTC", -1, tag.c_str(), UCAL_GREGORIAN, &error);
        for (int year : {1999, 2000, 2004, 2015, 2020, 2021, 2026}) {
            // Odd years are checked day by day and even ones at every fifth day. As 5 and 7 share
            // no factor, each weekday still gets its turn.
            for (auto day = At(year, 1, 1); day.Year() == year; day = day.AddDays(year % 2 ? 1 : 5)) {
                ucal_setDateTime(reference, year, day.Month() - 1, day.Day(), 12, 0, 0, &error);
                // The last days of December may belong to week 1 of the next year, and the first
                // days of January to the last week of the old one. The culture's first weekday and
                // its least number of days in the first week decide which.
                EXPECT_EQ(DateTimeHelper::GetWeekOfYear(day, weeks.daysInFirstWeek, weeks.firstDay),
                          ucal_get(reference, UCAL_WEEK_OF_YEAR, &error))
                    << tag << " " << year << "-" << day.Month() << "-" << day.Day();
            }
        }
        ucal_close(reference);
    }
}

}  // namespace
}  // namespace veltramond::editboxes
