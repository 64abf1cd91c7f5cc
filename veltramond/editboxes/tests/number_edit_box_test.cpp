/*
 * Drives number boxes, their text helpers and their pickers with keys, wheel, clipboard,
 * automation and bindings, then compares the value with the text shown. The two may differ for a
 * while: typed text waits in the box until Enter, a step, leaving or a commit trigger turns it
 * into a value. A text nobody changed must not be read back, because its format may hide digits.
 * The conversion and stepping tests call the static helpers directly, without a box. Box tests
 * share the fixture's host, and expected texts depend on the culture in force.
 */
#include "veltramond/editboxes/boxes/number_edit_box.h"

#include "veltramond/editboxes/pickers/component_picker.h"
#include "veltramond/editboxes/tests/edit_box_test.h"
#include "veltramond/platform/automation/automation_peer.h"
#include "veltramond/platform/automation/automation_providers.h"
#include "veltramond/platform/controls/selector.h"
#include "veltramond/platform/native/clipboard.h"

#include <bit>
#include <limits>
#include <random>

namespace veltramond::editboxes {
namespace {

class NumberEditBoxTest : public EditBoxTest {
protected:
    // Expected texts such as "1.23" need a decimal point, whatever the culture of the machine. A
    // test that needs another culture opens a scope of its own inside this one.
    base::CultureScope english{u"en-US"};
};

// F2 shows two decimals of a value that has eight. The test tells three things apart: a commit
// without an edit, an edit that is undone, and a shorter number that was really typed.
TEST_F(NumberEditBoxTest, UntouchedTextKeepsWhatItsFormatHides) {
    auto box = Add<DoubleEditBox>([](auto& each) {
        each.SetRoundingDecimalPlace(4);
        each.SetFormat(u" F2 ");
        each.SetCommitTriggers(PartEditBoxCommitTriggers::All);
        each.SetValue(1.23456789);
    });
    EXPECT_EQ(Shown(*box), "1.23");
    TextOf(*box).Focus(platform::FocusState::Keyboard);
    // The caret moves and Enter commits, but no character changes. Reading "1.23" back here would
    // lose the hidden 456789.
    for (auto key : {VirtualKey::End, VirtualKey::Left, VirtualKey::Enter}) host.PressKey(key);
    EXPECT_EQ(box->Value(), 1.23456789);
    host.PressKey(VirtualKey::End);
    // The text becomes "1.237", and with all triggers on it is committed without Enter. Three
    // decimals fit into the four that rounding leaves.
    host.Type(u"7");
    EXPECT_EQ(box->Value(), 1.237);
    // Deleting the 7 brings back the text first shown, so the full 1.23456789 must return and not
    // 1.23, although 1.237 was committed in between.
    host.PressKey(VirtualKey::Back);
    Leave();
    EXPECT_EQ(box->Value(), 1.23456789);
    // False, as nothing is left to commit.
    EXPECT_FALSE(box->Commit(true));
    // Whoever types does mean it.
    Enter(*box, u"1.2");
    // "1.2" differs from the shown "1.23", so it counts as an edit: the value becomes 1.2 and F2
    // pads the text to "1.20".
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(box->Value(), 1.2);
    EXPECT_EQ(Shown(*box), "1.20");
}

TEST_F(NumberEditBoxTest, TypingGoesOnAtTheEndAfterACommit) {
    auto box = Add<DoubleEditBox>();
    Enter(*box, u"-.5");
    // The commit turns the three characters "-.5" into the four of "-0.5". A caret left at its old
    // offset 3 would stand before the 5, and the next 7 would make "-0.75".
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(Shown(*box), "-0.5");
    host.Type(u"7");
    Leave();
    EXPECT_EQ(box->Value(), -0.57);
}

TEST_F(NumberEditBoxTest, TellsKeyboardsWhatIsAboutToBeTyped) {
    auto box = Add<DoubleEditBox>([](auto& each) { each.SetInputScopeNameValue(InputScopeNameValue::Number); });
    TextOf(*box).Focus(platform::FocusState::Pointer);
    // The scope belongs to the window, not to the text alone: it is set when the box gets the
    // focus, and must go back to the default when it leaves, or the next control would inherit it.
    EXPECT_EQ(host.View().CoreWindow().InputScope(), InputScopeNameValue::Number);
    Leave();
    EXPECT_EQ(host.View().CoreWindow().InputScope(), InputScopeNameValue::Default);
}

TEST_F(NumberEditBoxTest, UnderstandsTheDigitsOfEveryScript) {
    // Persian digits with the Arabic decimal separator, then Arabic, Devanagari and full-width
    // digits with a full stop. The culture stays en-US, so the digits must be known by themselves
    // and not through the culture.
    for (auto text : {u"-۱۲٫۵", u"-١٢.٥", u"-१२.५", u"-１２.５"}) {
        auto box = Add<DoubleEditBox>();
        Enter(*box, text);
        Leave();
        EXPECT_EQ(box->Value(), -12.5) << base::ToUtf8(text);
    }
}

TEST_F(NumberEditBoxTest, LeavingCommitsWhatIsShown) {
    // With this trigger the typed "1" is a value at once, without Enter.
    auto box = Add<Int32EditBox>([](auto& each) { each.SetCommitTriggers(PartEditBoxCommitTriggers::StringValueChange); });
    Enter(*box, u"1");
    EXPECT_EQ(box->Value(), 1);
    host.PressKey(VirtualKey::Down);  // back to where it began, and not committed yet
    EXPECT_EQ(Shown(*box), "0");
    // The box held 0 when the typing began and shows 0 again, yet its value is 1. Only a
    // comparison with the current value, not with the one at the start, finds that there is
    // something to commit.
    Leave();
    EXPECT_EQ(box->Value(), 0);
}

// Typing, stepping, limiting, resetting and picking all write the value locally. None of them may
// cut the binding, so after each one the source changes and the box has to follow.
TEST_F(NumberEditBoxTest, FollowsItsSourceWhateverItIsUsedFor) {
    auto to = [](std::u16string_view path) { return Make<platform::Binding>(platform::Binding::Settings{.path = path}); };
    auto box = Add<Int32EditBox>([&](auto& each) {
        each.SetDataContext(other);
        each.SetBinding(Int32EditBox::ValueProperty(), to(u"TabIndex"));
        each.SetBinding(Int32EditBox::IsPopupOpenProperty(), to(u"IsReadOnly"));
    });
    int next = 10;
    // Checks the outcome of the last action, then gives the source a new number. Pending work runs
    // first, so that a late update cannot pass for a missing one. The numbers count up from 11,
    // one for each call.
    auto use = [&](const char* what, std::optional<int> expected) {
        host.RunUntilIdle();
        EXPECT_EQ(box->Value(), expected) << what;
        other->SetTabIndex(++next);
        EXPECT_EQ(box->Value(), next) << what;
    };
    Enter(*box, u"5");
    host.PressKey(VirtualKey::Enter);
    use("typed", 5);
    // The box has followed the source to 11, so one step up gives 12.
    host.PressKey(VirtualKey::Up);
    use("stepped", 12);
    box->SetMaximum(3);
    use("limited", 3);
    box->SetMaximum(100);
    box->ResetValueCommand()->Execute(nullptr);
    use("reset", 0);
    // The popup's state is bound to this flag of the other control, so setting it opens the popup.
    other->SetIsReadOnly(true);
    host.RunUntilIdle();
    ui::VisualTreeHelperExtended::GetDescendant<Int32Picker>(*host.View().OpenPopups().back()->Child())->SetValue(7);
    use("picked", 7);
    // Escape closes the popup while the source still says true.
    host.PressKey(VirtualKey::Escape);
    EXPECT_FALSE(box->IsPopupOpen());
    // Going through false makes the following true a real change, which the binding can pass on to
    // open the popup again.
    other->SetIsReadOnly(false);
    other->SetIsReadOnly(true);
    EXPECT_TRUE(box->IsPopupOpen());
}

TEST_F(NumberEditBoxTest, APartThatNobodyTouchedKeepsItsDigits) {
    auto box = Add<PointEditBox>([](auto& each) {
        each.SetRoundingDecimalPlace(std::nullopt);
        each.SetValue(Point{1.23456789, 5});
    });
    EXPECT_EQ(Shown(*box), "1.2346, 5");
    TextOf(*box).Focus(platform::FocusState::Pointer);
    // The caret goes behind the last number, so the typed 0 turns 5 into 50 and leaves the text of
    // the first number as it was.
    host.PressKey(VirtualKey::End);
    host.Type(u"0");
    host.PressKey(VirtualKey::Enter);
    // Only the second part is read from the text. Reading both would cut the first to the shown
    // 1.2346.
    EXPECT_EQ(box->Value(), (Point{1.23456789, 50}));
}

TEST_F(NumberEditBoxTest, ReadsWhatPeopleType) {
    struct Case {
        std::string culture;
        std::u16string format;
        std::u16string text;
        // Empty where the text must be refused.
        std::optional<double> value;
    };
    // Each row is read under its own culture and format. In German the point groups digits: "2.05"
    // is refused, as it may be meant as a decimal, while "1.23,50" has its comma and gives 123.5.
    // Brackets or a word such as "nil" count because the format's negative or zero section has
    // them. A percent sign of the format divides by 100, so "12.5%" is 0.125, but a quoted one is
    // plain text and "12%" stays 12.
    for (const auto& [culture, format, text, value] : std::vector<Case>{
             {"en-US", u"G", u"-1,234.5", -1234.5},
             {"de-DE", u"G", u"-1.234,5", -1234.5},
             {"de-DE", u"G", u"2.05", std::nullopt},
             {"de-DE", u"N2", u"1.23,50", 123.5},  // somebody has just taken the 4 away
             {"hi-IN", u"G", u"1,23,456.5", 123456.5},
             {"fr-FR", u"G", u"1 234,5", 1234.5},
             {"en-US", u"#,##0.00;(#,##0.00)", u"(1,234.50)", -1234.5},
             {"en-US", u"0.00;-0.00;nil", u"NIL", 0},
             {"en-US", u"0.00' kg'", u"12.50kg", 12.5},
             {"en-US", u"0.00' kg'", u"12.5 lb", std::nullopt},
             {"en-US", u"0.00\\;x", u"3", 3},
             {"en-US", u"0.00;-0.00;'nil'", u"nil", 0},
             {"en-US", u"'x'0", u"-x12", -12},
             {"en-US", u"P1", u"12.5 %", 0.125},
             {"en-US", u"0.0%", u"12.5%", 0.125},
             {"en-US", u"0.0%;(0.0%)", u"(12.5%)", -0.125},
             {"en-US", u"0'%'", u"12%", 12},
             {"en-US", u"G", u"12abc", std::nullopt},
         }) {
        SCOPED_TRACE(base::ToUtf8(text));
        // Ends with each row, which brings back the culture of the fixture.
        base::CultureScope scope(base::FromUtf8(culture));
        EXPECT_EQ(DoubleHelper::TryConvertFromString(text, format), value);
    }
    EXPECT_EQ(Int32Helper::TryConvertFromString(u"ff", u"X4"), 255);
    // Hexadecimal digits give the bits of the number, so 32 set bits are -1 and not an overflow.
    EXPECT_EQ(Int32Helper::TryConvertFromString(u"FFFFFFFF", u"X"), -1);
    EXPECT_EQ(Int32Helper::TryConvertFromString(u"(12)", u"0;(0)"), -12);
    // Five billion does not fit 32 bits, but a hundredth of it does. The range may therefore be
    // checked only after the division by 100.
    EXPECT_EQ(Int32Helper::TryConvertFromString(u"5,000,000,000 %", u"P0"), 50'000'000);
    // 50 % is 0.5, which is no whole number, and it is refused instead of rounded.
    EXPECT_EQ(Int32Helper::TryConvertFromString(u"50 %", u"P0"), std::nullopt);
    // One more than the highest 32-bit number.
    EXPECT_EQ(Int32Helper::TryConvertFromString(u"2147483648", u"D"), std::nullopt);
    EXPECT_EQ(Int32Helper::TryConvertFromString(u"1.5", u"D"), std::nullopt);
}

// Reads with the general format in the culture of the test, where a comma separates the numbers.
template <class T>
std::optional<T> Read(std::u16string_view text) {
    return ComponentHelper<T>::TryConvertFromString(text, u"G");
}

TEST_F(NumberEditBoxTest, ReadsValuesOfSeveralNumbers) {
    using platform::CornerRadius;
    using platform::Thickness;
    // Two numbers mean left and right, then top and bottom. A single one goes to all four sides.
    EXPECT_EQ(Read<Thickness>(u"4, 8"), Thickness(4, 8, 4, 8));
    EXPECT_EQ(Read<Thickness>(u"4"), Thickness(4));
    // A blank part counts as 0, but one that is not a number spoils the whole text.
    EXPECT_EQ(Read<Thickness>(u"1, , 3, 4"), Thickness(1, 0, 3, 4));
    EXPECT_EQ(Read<Thickness>(u"1, x, 3, 4"), std::nullopt);
    // Three numbers have no agreed meaning for four sides, so nothing is guessed.
    EXPECT_EQ(Read<Thickness>(u"1, 2, 3"), std::nullopt);
    EXPECT_EQ(Read<Size>(u"3"), Size(3, 3));
    EXPECT_EQ(Read<Size>(u"-3, 4"), std::nullopt);
    // Two numbers are width and height at the origin. One alone is refused, although a size takes
    // it for both sides.
    EXPECT_EQ(Read<Rect>(u"10, 20"), Rect(0, 0, 10, 20));
    EXPECT_EQ(Read<Rect>(u"7"), std::nullopt);
    // The comma at the end adds no second number, so 5 still goes to all corners.
    EXPECT_EQ(Read<CornerRadius>(u"5,"), CornerRadius(5));
    EXPECT_EQ(Read<CornerRadius>(u"1, 2"), std::nullopt);
    EXPECT_EQ(Read<CornerRadius>(u"-1"), std::nullopt);
}

TEST_F(NumberEditBoxTest, StepsStopAtTheBounds) {
    using enum SpinWrapping;
    // The plain sum would be 2.87, but the step is expected to land on 2.9.
    EXPECT_EQ(DoubleHelper::Increment(2.37, 0.5, 0, 10, NoWrap), 2.9);
    // 10.5 is beyond the end, yet wrapping stops at 10 first. Only the next step, from the bound
    // itself, goes round to 0.
    EXPECT_EQ(DoubleHelper::Increment(9.5, 1, 0, 10, Wrap), 10);
    EXPECT_EQ(DoubleHelper::Increment(10, 1, 0, 10, Wrap), 0);
    EXPECT_EQ(DoubleHelper::Increment(10, 1, 0, 10, NoWrap), 10);
    // NaN plus 1 would stay NaN for good, so stepping starts at the minimum instead.
    EXPECT_EQ(DoubleHelper::Increment(std::numeric_limits<double>::quiet_NaN(), 1, 5, 10, NoWrap), 5);
    constexpr auto Highest = std::numeric_limits<int64_t>::max();
    constexpr auto Lowest = std::numeric_limits<int64_t>::min();
    // Adding 1 here would overflow, which is undefined for signed integers, so the distance to the
    // bound has to be tested before the sum is made.
    EXPECT_EQ(Int64Helper::Increment(Highest, 1, Lowest, Highest, NoWrap), Highest);
    EXPECT_EQ(Int64Helper::Increment(Highest, 1, Lowest, Highest, Wrap), Lowest);
    // The minimum lies above the maximum here, and the minimum wins.
    EXPECT_EQ(Int32Helper::Increment(2, 1, 10, 5, NoWrap), 10);
}

TEST_F(NumberEditBoxTest, ArrowsStepTheNumberUnderTheCaretAndMoveBetweenThem) {
    auto box = Add<ThicknessEditBox>([](auto& each) {
        each.SetValue(platform::Thickness(1, 2, 3, 4));
        each.SetLargeChange(platform::Thickness(10, 20, 30, 40));
    });
    TextOf(*box).Focus(platform::FocusState::Pointer);
    host.PressKey(VirtualKey::Home);
    std::string way;
    // The first Right selects the number at the caret, "1", and the second goes on to "2". Up
    // makes it 3, PageUp adds this side's own large change of 20, and the last Right arrives at
    // the third number, which is 3 as well.
    for (auto key : {VirtualKey::Right, VirtualKey::Right, VirtualKey::Up, VirtualKey::PageUp, VirtualKey::Right}) {
        host.PressKey(key);
        way += Selected(*box) + " ";
    }
    EXPECT_EQ(way, "1 2 3 23 3 ");
    // Shift makes it the large step: 3 less 30 would be -27, which stops at 0.
    host.PressKey(VirtualKey::Down, VirtualKeyModifiers::Shift);
    EXPECT_EQ(Shown(*box), "1, 23, 0, 4");
    host.MovePointer(host.CenterOf(*box));
    host.Wheel(120, true);
    // Fifteen times 8 is 120, one notch. The small turns must be added up: a step for each would
    // give 15 more, and dropping each would give none. In all the third side goes from 0 to 1.
    for (int i = 0; i < 15; ++i) host.Wheel(8);  // as a touchpad sends one notch
    EXPECT_EQ(box->Value(), platform::Thickness(1, 23, 1, 4));
    // Escape takes back what is only typed.
    host.Type(u"9");
    EXPECT_EQ(Shown(*box), "1, 23, 9, 4");
    host.PressKey(VirtualKey::Escape);
    EXPECT_EQ(Shown(*box), "1, 23, 1, 4");
    // The two numbers are spread over four sides on commit, and the text is written anew to show
    // it.
    Enter(*box, u"4, 8");
    Leave();
    EXPECT_EQ(Shown(*box), "4, 8, 4, 8");
    // A step commits all that was typed, within the bounds.
    Enter(*box, u"5, 500, 6, 7");
    host.PressKey(VirtualKey::Home);
    // Only the first number is stepped, from 5 to 6, but 500 is committed too and limited to 100.
    host.PressKey(VirtualKey::Up);
    EXPECT_EQ(box->Value(), platform::Thickness(6, 100, 6, 7));
}

TEST_F(NumberEditBoxTest, ANewRangeMovesOnlyWhatLiesOutside) {
    auto box = Add<DoubleEditBox>();
    // Rounding is off while the long value is set. Turning it on again must then round the value
    // that is already there, from 7.123456789012 to 7.123456789.
    box->SetRoundingDecimalPlace(std::nullopt);
    box->SetValue(7.123456789012);
    box->SetRoundingDecimalPlace(10);
    EXPECT_EQ(box->Value(), 7.123456789);
    int changes = 0;
    auto changed = box->ValueChanged().Subscribe([&](auto&, auto) { ++changes; });
    // 7.12 already lies below 8, so listeners must hear nothing.
    box->SetMaximum(8);
    EXPECT_EQ(changes, 0);
    box->SetMaximum(5);
    EXPECT_EQ(box->Value(), 5);
    EXPECT_EQ(changes, 1);
    // A typed 9 is limited as well, and the text must follow the value, or the box would go on
    // showing 9.
    Enter(*box, u"9");
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(box->Value(), 5);
    EXPECT_EQ(Shown(*box), "5");
}

TEST_F(NumberEditBoxTest, EmptyIsAllowedOnlyWhereItIsSaid) {
    auto box = Add<Int32EditBox>([](auto& each) {
        each.SetMinimum(3);
        each.SetHasPopup(false);
    });
    EXPECT_EQ(box->Value(), 3);  // 0 brought into the range
    // Null is not allowed yet, so leaving drops the empty text and shows 3 again.
    Enter(*box, u"");
    EXPECT_FALSE(box->IsClearButtonVisible());
    Leave();
    EXPECT_EQ(Shown(*box), "3");
    box->SetIsNullAllowed(true);
    Enter(*box, u"");
    // The text is empty but the value is still 3, so there is something to clear. Once leaving has
    // made it null, the button goes.
    EXPECT_TRUE(box->IsClearButtonVisible());
    Leave();
    EXPECT_EQ(box->Value(), std::nullopt);
    EXPECT_FALSE(box->IsClearButtonVisible());
    TextOf(*box).Focus(platform::FocusState::Keyboard);
    // A step from null starts at the minimum itself and not one above it.
    host.PressKey(VirtualKey::Up);
    EXPECT_EQ(box->Value(), 3);
}

TEST_F(NumberEditBoxTest, AReadOnlyBoxIsReadOnlyForEverybody) {
    auto box = Add<Int32EditBox>([](auto& each) {
        each.SetIsEditable(false);
        each.SetHasPopup(false);
        each.SetMaximum(10);
        each.SetValue(5);
    });
    box->Focus(platform::FocusState::Keyboard);
    platform::Clipboard::SetText(u"8");
    // Pastes with the keyboard and returns the value after it.
    auto paste = [&] {
        host.PressKey(VirtualKey::V, VirtualKeyModifiers::Control);
        return box->Value();
    };
    // A box that is not editable still takes a paste, as only its typing is off.
    EXPECT_EQ(paste(), 8);
    // The clipboard gets another number before the box is locked. With 8 still in it, a paste that
    // went through would not be noticed.
    platform::Clipboard::SetText(u"7");
    box->SetIsReadOnly(true);
    EXPECT_EQ(paste(), 8);
    host.PressKey(VirtualKey::Up);
    EXPECT_EQ(box->Value(), 8);
    // The same provider is used before and after the lock is lifted, so it has to ask the box each
    // time.
    auto value = box->GetOrCreateAutomationPeer()->GetPattern<platform::IValueProvider>();
    value->SetValue(u"6");
    EXPECT_EQ(box->Value(), 8);
    box->SetIsReadOnly(false);
    value->SetValue(u"6");
    EXPECT_EQ(box->Value(), 6);
}

TEST_F(NumberEditBoxTest, LettersWriteWhatNoDigitsCanSay) {
    auto box = Add<DoubleEditBox>([](auto& each) {
        each.SetIsNaNAllowed(true);
        each.SetIsNegativeInfinityAllowed(true);
    });
    TextOf(*box).Focus(platform::FocusState::Keyboard);
    // One letter writes the whole NaN, since this box allows it.
    host.PressKey(VirtualKey::N);
    host.PressKey(VirtualKey::Enter);
    // NaN is not equal to itself, so a comparison would fail here.
    EXPECT_TRUE(std::isnan(*box->Value()));
    Enter(*box, u"-");
    // The minus is already typed, so the letter completes it to negative infinity, the only
    // infinity this box was set to allow.
    host.PressKey(VirtualKey::I);
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(box->Value(), -std::numeric_limits<double>::infinity());
    box->SetIsReadOnly(true);
    host.PressKey(VirtualKey::Home);
    host.PressKey(VirtualKey::N);
    EXPECT_EQ(Shown(*box), "-∞");

    auto point = Add<PointEditBox>([](auto& each) { each.SetIsNaNAllowed(true); });
    Enter(*point, u"NaN, 2");
    Leave();
    EXPECT_EQ(Shown(*point), "NaN, 2");
    // The first coordinate is NaN, which would make a comparison of whole points fail.
    EXPECT_EQ(point->Value()->y, 2);
}

// Angles are made from values and back. From 10 to 20 they are measured from the minimum, so 15 is
// half a turn, and the end stays just short of 360, where the dial would look as at 0. A range on
// both sides of zero is measured from 0: in -50 to 50, -25 is -180. From -2000 to 2000, a turn is
// 1000 and the maximum lies at 720.
TEST_F(NumberEditBoxTest, PickersTurnAValueWithinItsRange) {
    struct Case {
        double minimum;
        double maximum;
        double value;
        double degreeMaximum;
        double degreeValue;
    };
    for (auto [minimum, maximum, value, degreeMaximum, degreeValue] : std::vector<Case>{
             {0, 100, 25, 359.999999999, 90},
             {-50, 50, -25, 360, -180},
             {10, 20, 15, 359.999999999, 180},
             {0, 0.5, 0.25, 359.999999999, 180},
             {-2000, 2000, 1000, 720, 360},
         }) {
        auto picker = Make<DoublePicker>();
        picker->SetMinimum(minimum);
        picker->SetMaximum(maximum);
        picker->SetValue(value);
        EXPECT_NEAR(picker->DegreeMaximum(), degreeMaximum, 1e-12);
        // A quarter of 359.999999999 is 89.99999999975, so this needs more tolerance than the
        // maximum does.
        EXPECT_NEAR(picker->DegreeValue(), degreeValue, 1e-9);
        // The way back must hit the maximum exactly, not a number just below it.
        picker->SetDegreeValue(picker->DegreeMaximum());
        EXPECT_EQ(picker->Value(), maximum);
    }

    // Also on the screen: a new range leaves the value alone.
    auto box = Add<DoubleEditBox>([](auto& each) {
        each.SetMinimum(1001);
        each.SetMaximum(1500);
        each.SetValue(1400.123);
    });
    box->SetIsPopupOpen(true);
    host.RunUntilIdle();
    // The popup is open, so its picker gets the new range too. A value sent through an angle and
    // back could return with other last digits, hence the exact comparison.
    box->SetMaximum(3000);
    host.RunUntilIdle();
    EXPECT_EQ(box->Value(), 1400.123);
    auto picker = ui::VisualTreeHelperExtended::GetDescendant<DoublePicker>(*host.View().OpenPopups().back()->Child());
    ASSERT_TRUE(picker);
    picker->SmallIncrementValueCommand()->Execute(nullptr);
    EXPECT_EQ(box->Value(), 1401.123);
    host.PressKey(VirtualKey::Escape);
    EXPECT_FALSE(box->IsPopupOpen());
}

TEST_F(NumberEditBoxTest, APopupSetsOnlyWhatItsBoxAllows) {
    auto box = Add<DoubleEditBox>([](auto& each) {
        each.SetRoundingDecimalPlace(2);
        each.SetValue(5);
    });
    box->SetIsPopupOpen(true);
    host.RunUntilIdle();
    for (auto key : {VirtualKey::End, VirtualKey::Home, VirtualKey::Up}) host.PressKey(key);
    EXPECT_EQ(box->Value(), 6) << "without bounds there is no end to go to";
    box->SetIsPopupOpen(false);
    // The popup is closed before its kind of picker changes, and opens again with the calculator.
    box->SetValue(1.0);
    box->SetPickerKind(NumberEditBoxPickerKind::Calculator);
    box->SetIsPopupOpen(true);
    host.RunUntilIdle();
    // The calculator begins with the box's 1, so this is 1/3, which the box rounds to two places.
    host.Type(u"/3=");
    EXPECT_EQ(box->Value(), 0.33);
    EXPECT_EQ(Shown(*box), "0.33");
}

TEST_F(NumberEditBoxTest, APickerOfSeveralNumbersTurnsOneOfThem) {
    auto picker = Add<ThicknessPicker>([](auto& each) { each.SetValue(platform::Thickness(1, 2, 3, 4)); });
    auto selector = ui::VisualTreeHelperExtended::GetDescendant<platform::Selector>(*picker);
    auto number = ui::VisualTreeHelperExtended::GetDescendant<DoublePicker>(*picker);
    EXPECT_EQ(number->Value(), 1);
    // The selector decides which side the single picker stands for. Index 2 is the right one, and
    // writing it must leave the other three alone.
    selector->SetSelectedIndex(2);
    EXPECT_EQ(number->Value(), 3);
    number->SetValue(30);
    EXPECT_EQ(picker->Value(), platform::Thickness(1, 2, 30, 4));
}

/// What is shown and committed untouched is the same to the last bit; what a person of the culture would write is read as
/// it was meant.
TEST_F(NumberEditBoxTest, TenCulturesReadWhatTheyWrite) {
    std::mt19937_64 random(Seed());
    // Random bits give doubles of all magnitudes, not just handy ones. Infinities and NaN, which a
    // box does not allow unless told to, become 0.1.
    auto number = [&] {
        double value = std::bit_cast<double>(random());
        return std::isfinite(value) ? value : 0.1;
    };
    // Stays within 0 and 100, as a side beyond that would be limited.
    auto length = [&] { return std::uniform_real_distribution(0.0, 100.0)(random); };
    for (auto culture :
         {u"en-US", u"de-DE", u"fr-FR", u"sv-SE", u"de-CH", u"hi-IN", u"ja-JP", u"fa-IR", u"ar-EG", u"pl-PL"}) {
        SCOPED_TRACE(base::ToUtf8(culture));
        base::CultureScope scope(culture);
        auto box = Add<DoubleEditBox>([](auto& each) { each.SetRoundingDecimalPlace(std::nullopt); });
        auto sides = Add<ThicknessEditBox>([](auto& each) { each.SetRoundingDecimalPlace(std::nullopt); });
        for (int i = 0; i < Rounds(20); ++i) {
            double value = number();
            EXPECT_EQ(DoubleHelper::TryConvertFromString(DoubleHelper::ConvertToString(value, u"R"), u"R"), value);
            platform::Thickness thickness(length(), length(), length(), length());
            auto text = ThicknessHelper::ConvertToString(thickness, u"R");
            // In cultures with a decimal comma, the separator between the sides must still be told
            // from it.
            EXPECT_EQ(ThicknessHelper::TryConvertFromString(text, u"R"), thickness) << base::ToUtf8(text);
            // Thousands do not look like another number.
            EXPECT_EQ(SizeHelper::TryConvertFromString(SizeHelper::ConvertToString({1234, 5}, u"N1"), u"N1"), Size(1234, 5));

            box->SetValue(value);
            sides->SetValue(thickness);
            for (platform::UIElement* each : std::initializer_list<platform::UIElement*>{box.get(), sides.get()}) {
                TextOf(*each).Focus(platform::FocusState::Keyboard);
                // Nothing was typed, so Enter must keep every bit, even where the box shows fewer
                // digits.
                host.PressKey(VirtualKey::Enter);
            }
            EXPECT_EQ(box->Value(), value);
            EXPECT_EQ(sides->Value(), thickness);
        }
    }
}

}  // namespace
}  // namespace veltramond::editboxes
