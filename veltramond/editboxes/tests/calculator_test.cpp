/*
 * Tests the calculator at three levels: the bare calculation fed with keys, the control with its
 * limits and commands, and the popup of a number box. The first needs no window, while the others
 * go through the fixture's host, which delivers keys and focus changes. Results are read from the
 * display text or from the value of the control or box, which follows the calculation.
 */
#include "veltramond/editboxes/calculator/calculator.h"

#include "veltramond/editboxes/boxes/number_edit_box.h"
#include "veltramond/editboxes/tests/edit_box_test.h"
#include "veltramond/platform/controls/button_base.h"
#include "veltramond/platform/elements/border.h"

namespace veltramond::editboxes {
namespace {

/// What the display shows after these keys. Letters: s root, r reciprocal, n sign, b backspace, e clear entry, M and R
/// memory.
std::string Calculated(std::string_view keys) {
    // The place of a letter is the number of its CalculatorKey, so the string must keep the order
    // of that enum. Searching finds the first match, so "1" and "2" are digits, and the second
    // pair after M merely holds two places.
    constexpr std::string_view Signs = "0123456789.bec+-*/%rsn=_M12R";
    Calculation calculation;
    for (char key : keys) calculation.Press(static_cast<CalculatorKey>(Signs.find(key)));
    return base::ToUtf8(calculation.DisplayText());
}

TEST(Calculation, FollowsItsKeys) {
    EXPECT_EQ(Calculated("2+3="), "5");
    // Each further "=" repeats the last step: 5, 8, 11.
    EXPECT_EQ(Calculated("2+3==="), "11");
    EXPECT_EQ(Calculated("2+3+"), "5");
    // There is no precedence: 2+3 is worked out when "*" comes, then 5*4.
    EXPECT_EQ(Calculated("2+3*4="), "20");
    // A second operator in a row replaces the first.
    EXPECT_EQ(Calculated("2+*4="), "8");
    // The percentage is taken of the left operand: 10% of 200 is 20.
    EXPECT_EQ(Calculated("200+10%="), "220");
    // The root applies to the entry 9 and not to the sum.
    EXPECT_EQ(Calculated("2+9s="), "5");
    EXPECT_EQ(Calculated("1.50"), "1.50");
    EXPECT_EQ(Calculated(".5"), "0.5");
    EXPECT_EQ(Calculated("12n"), "-12");
    EXPECT_EQ(Calculated("12nb"), "-1");
    EXPECT_EQ(Calculated("0n"), "0");
    EXPECT_EQ(Calculated("5+7b"), "5");
    EXPECT_EQ(Calculated("7M+1=R"), "7");
    // Digits after the fifteenth are dropped.
    EXPECT_EQ(Calculated("1234567890123456789"), "123456789012345");
}

class CalculatorTest : public EditBoxTest {};

TEST_F(CalculatorTest, KeepsItsValueWithinLimits) {
    auto calculator = Add<Calculator>([](auto& self) {
        self.SetMaximum(100);
        self.SetValue(12.5);
    });
    // The focus ring is found as the last border in the tree, so a border added after it in the
    // template would break this.
    auto ring = [&] { return ui::VisualTreeHelperExtended::GetAllDescendants<platform::Border>(*calculator).back(); };
    EXPECT_EQ(ring()->Visibility(), platform::Visibility::Collapsed);
    calculator->Focus(platform::FocusState::Keyboard);
    EXPECT_EQ(ring()->Visibility(), platform::Visibility::Visible);
    // Typing goes on from the value that was set, so 12.5 becomes 12.53.
    host.Type(u"3");
    EXPECT_EQ(calculator->Value(), 12.53);
    host.Type(u"*9");
    Leave();
    // 12.53 * 9 is 112.77. The value stops at the maximum while the display keeps the true result.
    EXPECT_EQ(calculator->Value(), 100);
    EXPECT_TRUE(calculator->IsOutOfRange());
    EXPECT_EQ(base::ToUtf8(calculator->DisplayText()), "112.77");

    // The commands take text, an enum value or a number as their parameter. A word that names no
    // operation leaves the division pending, so the last command divides by 0.
    calculator->InsertDigitCommand()->Execute(u"1");
    calculator->OperationCommand()->Execute(CalculatorOperationKind::Divide);
    calculator->OperationCommand()->Execute(u"nothing");
    calculator->InsertDigitCommand()->Execute(0);
    calculator->CalculateCommand()->Execute(nullptr);
    EXPECT_TRUE(calculator->IsOutOfRange());
    EXPECT_EQ(calculator->Value(), 0);  // where it was
}

TEST_F(CalculatorTest, OpensOnBoxesForNumbers) {
    auto box = Add<Int32EditBox>([](auto& self) {
        self.SetValue(12);
        self.SetPickerKind(NumberEditBoxPickerKind::Calculator);
    });
    box->SetIsPopupOpen(true);
    host.RunUntilIdle();
    const auto& popup = *host.View().OpenPopups().back()->Child();
    // Buttons whose content is not plain text are passed over. A caption that is not found fails
    // the test instead of being skipped silently.
    auto click = [&](std::u16string_view caption) {
        for (const auto& button : ui::VisualTreeHelperExtended::GetAllDescendants<platform::ButtonBase>(popup)) {
            const auto* text = button->Content().TryGet<std::u16string>();
            if (text && *text == caption) return button->Invoke();
        }
        ADD_FAILURE() << base::ToUtf8(caption);
    };
    // Key and character are given separately because keyboard layouts pair them differently, and
    // the character has to decide.
    auto press = [&](VirtualKey key, std::u16string character, bool isShifted) {
        if (isShifted) host.KeyDown(VirtualKey::LeftShift);
        host.KeyDown(key, character);
        host.KeyUp(key);
        if (isShifted) host.KeyUp(VirtualKey::LeftShift);
    };
    // A keyboard with a key of its own for "+", and "*" above it
    press(VirtualKey::Equal, u"+", false);
    press(VirtualKey::Number5, u"5", false);
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(box->Value(), 17);
    // Were the key to decide, Number7 would enter a 7 here instead of dividing.
    for (auto [key, sign] : {std::pair{VirtualKey::Equal, u"*"}, {VirtualKey::Number7, u"/"}, {VirtualKey::Number0, u"="}}) {
        press(key, sign, true);
        press(VirtualKey::Number2, u"2", false);
    }
    EXPECT_EQ(box->Value(), 2) << "17 * 2 / 2 = and then a new number";
    // One with signs in the row of digits, and these above them
    press(VirtualKey::Number6, u"-", false);
    press(VirtualKey::Number2, u"2", true);
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(box->Value(), 0);
    host.Type(u"289");
    // "@" is the key for the root, and 17 is the root of 289.
    press(VirtualKey::Number2, u"@", true);
    EXPECT_EQ(box->Value(), 17);
    // 17 plus the root of 9.
    for (const auto* caption : {u"+", u"9", u"\u221A", u"="}) click(caption);
    EXPECT_EQ(box->Value(), 20);
}

}  // namespace
}  // namespace veltramond::editboxes
