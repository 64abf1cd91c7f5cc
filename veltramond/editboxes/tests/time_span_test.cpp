/*
 * Checks how time spans are written, read and stepped, first through the helper alone and then
 * through a live box and picker. Format and Read resolve the format string before they call the
 * helper, so the cases can name short formats such as "g". Read may also be given the value known
 * so far, which fills in what the text does not show. The control tests act through keys and child
 * controls and then look at the text or value that results.
 */
#include "veltramond/editboxes/boxes/time_span_edit_box.h"
#include "veltramond/editboxes/pickers/number_picker.h"
#include "veltramond/editboxes/tests/edit_box_test.h"
#include "veltramond/platform/controls/selector.h"

namespace veltramond::editboxes {
namespace {

using base::TimeSpan;
using namespace std::chrono_literals;

std::string Format(TimeSpan value, std::u16string_view format) {
    return base::ToUtf8(TimeSpanHelper::ConvertToString(value, TimeSpanHelper::GetResolvedFormat(format)));
}

std::optional<TimeSpan> Read(std::u16string_view text, std::u16string_view format, std::optional<TimeSpan> known = {}) {
    return TimeSpanHelper::TryConvertFromString(text, TimeSpanHelper::GetResolvedFormat(format), known);
}

TEST(TimeSpanHelper, WritesSpans) {
    EXPECT_EQ(Format(26h + 3min + 4500ms, u"g"), "1:2:03:04.5");
    EXPECT_EQ(Format(0s, u"g"), "0:00:00");
    EXPECT_EQ(Format(-(1h + 2min + 3s), u"g"), "-1:02:03");
    EXPECT_EQ(Format(1h + 2min + 3005ms, u"c"), "01:02:03.005");
    EXPECT_EQ(Format(5min + 30s, u"m:ss"), "5:30");
    EXPECT_EQ(Format(4500ms, u"s.ff"), "4.50");
    EXPECT_EQ(Format(90min, u"h 'h' m 'min'"), "1 h 30 min");
    // The fraction is cut, not rounded: the lowest span ends in .4775808 s and shows .477.
    EXPECT_EQ(Format(TimeSpan::min(), u"c"), "-10675199.02:48:05.477");
    EXPECT_THROW(TimeSpanHelper::GetResolvedFormat(u"x"), base::Exception);
}

TEST(TimeSpanHelper, ReadsSpans) {
    EXPECT_EQ(Read(u"1:2:03:04.5", u"g"), 26h + 3min + 4500ms);
    EXPECT_EQ(Read(u"1:30", u"g"), 90min);
    EXPECT_EQ(Read(u"-1:30:00", u"g"), -90min);
    // The format decides what a lone number means: 5 days under "g", but 5 hours under "h:mm".
    EXPECT_EQ(Read(u"5", u"g"), 120h);
    EXPECT_EQ(Read(u"5", u"h:mm"), 5h);
    EXPECT_EQ(Read(u"5:30", u"m:ss"), 5min + 30s);
    // A number may stand in front of the format's first part and then counts as the next larger
    // unit: 1 h + 5 min gives 65 min.
    EXPECT_EQ(Read(u"1:05:30", u"m:ss"), 65min + 30s);
    EXPECT_EQ(Read(u"1:05:30.5", u"m:ss"), 65min + 30500ms);
    EXPECT_EQ(Read(u"1 h 30 min", u"h 'h' m 'min'"), 90min);
    EXPECT_EQ(Read(u"4.05", u"s"), 4050ms);
    EXPECT_EQ(Read(u"5.30", u"h.mm"), 5h + 30min);
    // Under "g" a dot does not part hours from minutes, though it does where the format itself has
    // one, as in the case above.
    EXPECT_EQ(Read(u"5.30", u"g"), std::nullopt);
    EXPECT_EQ(Read(u"1:30.5", u"g"), std::nullopt);
    EXPECT_EQ(Read(u"1:75", u"g"), std::nullopt);
    for (auto format : {u"c", u"g", u"h:mm:ss", u"m"}) EXPECT_EQ(Read(u"5.03:00", format), 123h);
    // The same shape as "5.03:00" above, but here the format uses the dot itself, so 5 is hours
    // and not days.
    EXPECT_EQ(Read(u"5.03:07", u"h.mm:ss"), 5h + 3min + 7s);
    // The unit in the text wins over the order of parts: "min" makes 5 minutes although hours come
    // first.
    EXPECT_EQ(Read(u"5 min", u"h 'h' m 'min'"), 5min);
    EXPECT_EQ(Read(u"2h30", u"h 'h' m 'min'"), 150min);
    EXPECT_EQ(Read(u"5 s", u"m 'min' s[.ff]' s'"), 5s);
    // Somebody has taken away the number that stood there.
    EXPECT_EQ(Read(u"1::15", u"g"), 1h + 15s);
    EXPECT_EQ(Read(u":30", u"g"), 30min);
    EXPECT_EQ(Read(u"1:", u"g"), 1h);
    EXPECT_EQ(Read(u"soon", u"g"), std::nullopt);
    EXPECT_EQ(Read(u"10675199.05:00:00", u"c"), std::nullopt);
    // What does not show stays.
    EXPECT_EQ(Read(u"2:05", u"h:mm", 26h + 3min + 4s), 26h + 5min + 4s);
    // The known value shows the same .123, so its finer ticks survive: 1.1234567 s becomes
    // 2.1234567 s.
    EXPECT_EQ(Read(u"0:00:02.123", u"g", 1s + TimeSpan(1'234'567)), 2s + TimeSpan(1'234'567));
}

// A minus that the format could not show for the known value is kept; one that was visible and is
// missing from the text counts as deleted. With "m", -2h shows no minutes and hence no sign, so
// "5:00" gives -(2h + 5min), while -(2h + 1min) did show its minus and turns positive.
TEST(TimeSpanHelper, ASignThatIsHiddenStays) {
    struct Case {
        const char16_t* format;
        const char16_t* text;
        TimeSpan known;
        TimeSpan value;
    };
    for (const auto& [format, text, known, value] : std::vector<Case>{
             {u"m", u"0:05", -2h, -(2h + 5s)},
             {u"m", u"5:00", -2h, -(2h + 5min)},
             {u"m", u"+5:00", -2h, 2h + 5min},
             {u"m", u"5:00", -(2h + 1min), 2h + 5min},  // it was shown, and somebody took it away
             {u"m:ss", u"5:00", -(2h + 1min), -(2h + 5min)},
             {u"s", u"7", -1min, -67s},
             {u"h", u"3:0:0", -24h, -27h},
             {u"+h:mm", u"3:00", -5s, 3h + 5s},
             {u"g", u"3:00:00", -TimeSpan(7), 3h + TimeSpan(7)},
             {u"g", u"3:00:00", -24h, 3h},
             {u"c", u"-3:00:00", 24h, -3h},
         }) {
        EXPECT_EQ(Read(text, format, known), value) << base::ToUtf8(format) << " " << base::ToUtf8(text);
    }
}

TEST(TimeSpanHelper, StepsOnePart) {
    // The bounds are the whole range of the type, so it is the wrapping that limits a part, except
    // in the last case.
    auto step = [](TimeSpan value, TimeSpanField field, int amount, SpinWrapping wrapping) {
        return TimeSpanHelper::Increment(value, field, amount, TimeSpan::min(), TimeSpan::max(), wrapping);
    };
    using enum SpinWrapping;
    // SimpleWrap turns the minutes over without touching the hours, whereas Wrap in the next case
    // carries into them.
    EXPECT_EQ(step(59min, TimeSpanField::Minutes, 1, SimpleWrap), 0min);
    EXPECT_EQ(step(59min, TimeSpanField::Minutes, 1, Wrap), 1h);
    EXPECT_EQ(step(59min, TimeSpanField::Minutes, 1, NoWrap), 59min);
    // NoWrap stops at zero instead of crossing into negative spans; a span that is already
    // negative moves on away from zero, as the next case shows.
    EXPECT_EQ(step(3s, TimeSpanField::Seconds, -5, NoWrap), 0s);
    EXPECT_EQ(step(-5s, TimeSpanField::Seconds, -1, NoWrap), -6s);
    EXPECT_EQ(step(TimeSpan::max(), TimeSpanField::Days, 1, Wrap), TimeSpan::max());
}

class TimeSpanTest : public EditBoxTest {};

TEST_F(TimeSpanTest, BoxStepsThePartUnderTheCaret) {
    auto box = Add<TimeSpanEditBox>([](auto& self) { self.SetValue(90min); });
    EXPECT_EQ(Shown(*box), "1:30:00");
    EXPECT_TRUE(box->SmallIncrementValueCommand()->CanExecute(nullptr));  // without a caret it steps the first part
    TextOf(*box).Focus(platform::FocusState::Pointer);
    // Offset 3 in "1:30:00" lies between the 3 and the 0, so the caret is inside the minutes.
    TextOf(*box).Select(3, 0);
    host.PressKey(VirtualKey::Up);
    EXPECT_EQ(Shown(*box), "1:31:00");
    EXPECT_EQ(Selected(*box), "31");
    box->SetFormat(u"hh:mm");
    EXPECT_EQ(static_cast<int>(box->PickerEditableParts()), 6);
    box->SetIsPopupOpen(true);
    // The popup must be up before the next line, which takes the last open popup and searches its
    // tree.
    host.RunUntilIdle();
    auto parts = ui::VisualTreeHelperExtended::GetDescendant<platform::Selector>(*host.View().OpenPopups().back()->Child());
    parts->ContainerFromIndex(2)->Focus(platform::FocusState::Keyboard);
    // Either key would move on to the seconds if the selector still offered them.
    for (auto key : {VirtualKey::Right, VirtualKey::End}) host.PressKey(key);
    EXPECT_EQ(parts->SelectedIndex(), 2) << "seconds are hidden";
}

TEST_F(TimeSpanTest, PickerChangesOnePart) {
    auto picker = Add<TimeSpanPicker>([](auto& self) {
        self.SetValue(-90min);
        self.SetEditableParts(TimeSpanEditableParts(6));
    });
    auto selector = ui::VisualTreeHelperExtended::GetDescendant<platform::Selector>(*picker);
    auto number = ui::VisualTreeHelperExtended::GetDescendant<Int32Picker>(*picker);
    EXPECT_EQ(selector->SelectedIndex(), 2);
    // The number picker shows the part without its sign: -90 min is 1 h 30 min with a minus, and
    // setting 45 gives -(1 h 45 min).
    EXPECT_EQ(number->Value(), 30);
    number->SetValue(45);
    EXPECT_EQ(picker->Value(), -105min);
    EXPECT_EQ(picker->Hours(), 1);
    EXPECT_EQ(picker->Minutes(), 45);
    // One number picker serves all parts, so choosing the hours must load their value into it.
    selector->SetSelectedIndex(1);
    EXPECT_EQ(number->Value(), 1);
}

}  // namespace
}  // namespace veltramond::editboxes
