/*
 * Brings key presses, typed characters and button commands together as calculator keys. All of
 * them end in Press, which hands the key to the Calculation and then calls Show to copy the
 * outcome into the display text, the value and the out-of-range flag. In the other direction, a
 * Value set from outside is loaded into the Calculation as if typed. isUpdating tells the two
 * directions apart, and shownNumber remembers the number shown last, so that showing it again does
 * not round the value.
 */
#include "veltramond/editboxes/calculator/calculator.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/editboxes/string_resources.h"
#include "veltramond/editboxes/values/numeric_helper.h"
#include "veltramond/platform/controls/button_base.h"
#include "veltramond/platform/input/core_window.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"
#include "veltramond/ui/input/delegate_command.h"
#include "veltramond/ui/input/keyboard.h"

#include <array>
#include <cmath>
#include <limits>
#include <map>
#include <utility>

namespace veltramond::editboxes {

using platform::Affects;
using platform::VirtualKey;
using platform::VirtualKeyModifiers;

DEFINE_PROPERTY(Calculator, Value, 0.0, Affects::Nothing, &Calculator::ValueHasChanged)
DEFINE_PROPERTY(Calculator, Minimum, std::numeric_limits<double>::lowest())
DEFINE_PROPERTY(Calculator, Maximum, std::numeric_limits<double>::max())
DEFINE_READ_ONLY_PROPERTY(Calculator, DisplayText, u"0")
DEFINE_READ_ONLY_PROPERTY(Calculator, IsOutOfRange, false)
DEFINE_PROPERTY(Calculator, HasDisplay, true)
DEFINE_PROPERTY(Calculator, HasMemoryButtons, true)
DEFINE_PROPERTY(Calculator, DisplayFontSize, 16.0)
DEFINE_PROPERTY(Calculator, DigitButtonStyle, nullptr)
DEFINE_PROPERTY(Calculator, OperationButtonStyle, nullptr)
DEFINE_PROPERTY(Calculator, MemoryButtonStyle, nullptr)
DEFINE_PROPERTY(Calculator, AcceptsEscape, true)
DEFINE_READ_ONLY_PROPERTY(Calculator, AddToMemoryCommand, nullptr)
DEFINE_READ_ONLY_PROPERTY(Calculator, BackspaceCommand, nullptr)
DEFINE_READ_ONLY_PROPERTY(Calculator, CalculateCommand, nullptr)
DEFINE_READ_ONLY_PROPERTY(Calculator, ClearCommand, nullptr)
DEFINE_READ_ONLY_PROPERTY(Calculator, ClearEntryCommand, nullptr)
DEFINE_READ_ONLY_PROPERTY(Calculator, ClearMemoryCommand, nullptr)
DEFINE_READ_ONLY_PROPERTY(Calculator, InsertDecimalSeparatorCommand, nullptr)
DEFINE_READ_ONLY_PROPERTY(Calculator, InsertDigitCommand, nullptr)
DEFINE_READ_ONLY_PROPERTY(Calculator, OperationCommand, nullptr)
DEFINE_READ_ONLY_PROPERTY(Calculator, RecallMemoryCommand, nullptr)
DEFINE_READ_ONLY_PROPERTY(Calculator, SetMemoryCommand, nullptr)
DEFINE_READ_ONLY_PROPERTY(Calculator, SubtractFromMemoryCommand, nullptr)

/// In the order of the keys.
static std::u16string CaptionOf(CalculatorKey key) {
    using enum SRName;
    // The key's own number is the index, so a key added to CalculatorKey needs its caption at the
    // same place here.
    static constexpr std::array Names{UICalculatorButtonDigit0Text,
                                      UICalculatorButtonDigit1Text,
                                      UICalculatorButtonDigit2Text,
                                      UICalculatorButtonDigit3Text,
                                      UICalculatorButtonDigit4Text,
                                      UICalculatorButtonDigit5Text,
                                      UICalculatorButtonDigit6Text,
                                      UICalculatorButtonDigit7Text,
                                      UICalculatorButtonDigit8Text,
                                      UICalculatorButtonDigit9Text,
                                      UICalculatorButtonDecimalSeparatorText,
                                      UICalculatorButtonBackspaceText,
                                      UICalculatorButtonClearEntryText,
                                      UICalculatorButtonClearText,
                                      UICalculatorButtonAddText,
                                      UICalculatorButtonSubtractText,
                                      UICalculatorButtonMultiplyText,
                                      UICalculatorButtonDivideText,
                                      UICalculatorButtonPercentText,
                                      UICalculatorButtonReciprocalText,
                                      UICalculatorButtonSquareRootText,
                                      UICalculatorButtonToggleSignText,
                                      UICalculatorButtonCalculateText,
                                      UICalculatorButtonClearMemoryText,
                                      UICalculatorButtonSetMemoryText,
                                      UICalculatorButtonAddToMemoryText,
                                      UICalculatorButtonSubtractFromMemoryText,
                                      UICalculatorButtonRecallMemoryText};
    return SR::GetString(Names[static_cast<size_t>(key)]);
}

/// Every command with its key, or the first of its keys.
static const auto& Commands() {
    using enum CalculatorKey;
    // InsertDigitCommand and OperationCommand stand for a row of keys that begins with the one
    // given here; KeyFor adds the parameter to it.
    static const std::vector<std::pair<const platform::DependencyProperty*, CalculatorKey>> All{
        {&Calculator::AddToMemoryCommandProperty(), AddToMemory},
        {&Calculator::BackspaceCommandProperty(), Backspace},
        {&Calculator::CalculateCommandProperty(), Calculate},
        {&Calculator::ClearCommandProperty(), Clear},
        {&Calculator::ClearEntryCommandProperty(), ClearEntry},
        {&Calculator::ClearMemoryCommandProperty(), ClearMemory},
        {&Calculator::InsertDecimalSeparatorCommandProperty(), DecimalSeparator},
        {&Calculator::InsertDigitCommandProperty(), Digit0},
        {&Calculator::OperationCommandProperty(), Add},
        {&Calculator::RecallMemoryCommandProperty(), RecallMemory},
        {&Calculator::SetMemoryCommandProperty(), SetMemory},
        {&Calculator::SubtractFromMemoryCommandProperty(), SubtractFromMemory},
    };
    return All;
}

/// The key that a command with this parameter presses; none if it does not fit.
static std::optional<CalculatorKey> KeyFor(CalculatorKey first, const base::Value& parameter) {
    bool isDigit = first == CalculatorKey::Digit0;
    // The other commands have a single key and ignore their parameter.
    if (!isDigit && first != CalculatorKey::Add) return first;
    auto index = parameter.IsNull() ? std::nullopt : parameter.ToInteger();
    // Text gives the digit itself or the name of the operation; other parameters are taken as
    // numbers.
    if (const auto* text = parameter.TryGet<std::u16string>()) {
        index = isDigit ? base::ParseInteger<int64_t>(*text, base::NumberStyles::Integer, base::Culture::Invariant())
                        : base::TypeOf<CalculatorOperationKind>().ParseMember(*text);
    }
    // The bounds keep the sum within the row: operation 7 is its last one, ToggleSign. The name
    // Percent has the value 4 and so gives the fourth key after Add.
    if (!index || *index < 0 || *index > (isDigit ? 9 : 7)) return std::nullopt;
    return static_cast<CalculatorKey>(static_cast<int64_t>(first) + *index);
}

void Calculator::OnConstructed() {
    Interactive::OnConstructed();
    for (auto [property, first] : Commands()) {
        auto press = [this, first](const base::Value& parameter) {
            // Takes the focus back from the button, so that typing can go on after a click.
            Focus(platform::FocusState::Programmatic);
            if (auto key = KeyFor(first, parameter)) Press(*key);
        };
        SetValue(*property, Ref<platform::ICommand>(Make<ui::DelegateCommand>(RefTo(this), press)));
    }
}

void Calculator::OnApplyTemplate() {
    Interactive::OnApplyTemplate();
    for (const auto& button : ui::VisualTreeHelperExtended::GetAllDescendants<platform::ButtonBase>(*this)) {
        for (auto [property, first] : Commands()) {
            // Buttons are recognised by holding the very command object of this calculator; others
            // in the template keep their content.
            if (!button->Command() || button->Command() != Get<Ref<platform::ICommand>>(*property)) continue;
            // The parameter decides among digits and operations, as it does on a press. One that
            // does not fit leaves the button as it is.
            if (auto key = KeyFor(first, button->CommandParameter())) button->SetContent(CaptionOf(*key));
        }
    }
}

void Calculator::Press(CalculatorKey key) {
    calculation.Press(key);
    Show();
}

void Calculator::Show() {
    // Keeps ValueHasChanged from loading the value back: with a Maximum of 100, typing 150 would
    // otherwise turn the entry into 100.
    base::Temporarily updating(isUpdating, true);
    double number = calculation.Number();
    SetValue(DisplayTextProperty(), calculation.DisplayText());
    // Nobody has changed it, and the value may have more digits.
    if (std::exchange(shownNumber, number) == number) return;
    NumberRules rules{.roundingDecimalPlace = 8};
    constexpr double Highest = std::numeric_limits<double>::max();
    bool hasResult = std::isfinite(number);
    // Without a result, as after a division by zero, the value stays at the last one.
    if (hasResult) ChangeValue(ValueProperty(), DoubleHelper::Range(number, Minimum(), Maximum(), rules));
    // Rounds in the same way but without the limits, so that only these make a difference: 150
    // with a Maximum of 100 is out of range, a third rounded to 0.33333333 is not.
    SetValue(IsOutOfRangeProperty(), !hasResult || Value() != DoubleHelper::Range(number, -Highest, Highest, rules));
}

void Calculator::ValueHasChanged() {
    if (!isUpdating) {
        // The value becomes the current entry, even in the middle of a calculation: after 5 + it
        // is the second number.
        calculation.Load(Value());
        // Show then finds nothing new, and the value keeps the digits with which it was set.
        shownNumber = Value();
        SetValue(DisplayTextProperty(), calculation.DisplayText());
        SetValue(IsOutOfRangeProperty(), false);
    }
    // Raised for changes from both sides.
    RaiseValueChangedEvent();
}

// --- Input

void Calculator::OnGotFocus(platform::RoutedEventArgs& arguments) {
    Interactive::OnGotFocus(arguments);
    if (!View()) return;
    // Characters come from the window and not from the calculator, so it listens just while it has
    // the focus.
    characterReceived =
        View()->CoreWindow().CharacterReceived().Subscribe([this](auto&, auto& typed) { OnCharacter(typed); });
}

void Calculator::OnLostFocus(platform::RoutedEventArgs& arguments) {
    Interactive::OnLostFocus(arguments);
    // The focus may have gone to one of its own buttons; then typing must still arrive.
    if (!ui::VisualTreeHelperExtended::IsFocusWithin(*this)) characterReceived.End();
    // Somebody who types 12 + 3 and leaves gets 15, while 12 + without a second number stays
    // pending.
    calculation.Finish();
    Show();
}

void Calculator::OnPointerPressed(platform::PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerPressed(arguments);
    Focus(platform::FocusState::Pointer);
    // Otherwise an element around the calculator could react to the same press and take the focus.
    arguments.SetHandled(true);
}

// Covers the keys that mean the same whatever they type. What they type is nothing that
// OnCharacter looks for, so a press counts once.
std::optional<CalculatorKey> Calculator::KeyOf(VirtualKey key) const {
    using enum CalculatorKey;
    static const std::map<VirtualKey, CalculatorKey> Plain{
        {VirtualKey::Back, Backspace}, {VirtualKey::Enter, Calculate}, {VirtualKey::Delete, ClearEntry},
        {VirtualKey::R, Reciprocal},   {VirtualKey::F9, ToggleSign},
    };
    static const std::map<VirtualKey, CalculatorKey> WithShift{{VirtualKey::Delete, Clear}};
    static const std::map<VirtualKey, CalculatorKey> WithControl{
        {VirtualKey::L, ClearMemory},        {VirtualKey::M, SetMemory},    {VirtualKey::P, AddToMemory},
        {VirtualKey::Q, SubtractFromMemory}, {VirtualKey::R, RecallMemory},
    };
    auto modifiers = ui::Keyboard::ModifierKeys();
    bool isPlain = modifiers == VirtualKeyModifiers::None;
    // When Escape is not accepted, it is in none of the tables either, so the key goes on
    // unhandled.
    if (isPlain && key == VirtualKey::Escape && AcceptsEscape()) return Clear;
    // Combinations of modifiers mean nothing here, such as Control with Alt, which types
    // characters on many keyboards.
    if (!isPlain && modifiers != VirtualKeyModifiers::Shift && modifiers != VirtualKeyModifiers::Control) return {};
    const auto& keys = isPlain ? Plain : modifiers == VirtualKeyModifiers::Shift ? WithShift : WithControl;
    auto found = keys.find(key);
    return found == keys.end() ? std::nullopt : std::optional(found->second);
}

/// Which key types a sign or a digit, and whether with Shift, is different in every country.
void Calculator::OnCharacter(platform::CharacterReceivedEventArgs& typed) {
    using enum CalculatorKey;
    constexpr std::u32string_view Signs = U"+-*/%=.,";
    // Each sign has its key at the same place. Point and comma both insert the separator,
    // whichever of them the culture shows.
    constexpr CalculatorKey Keys[] = {Add,     Subtract,  Multiply,         Divide,
                                      Percent, Calculate, DecimalSeparator, DecimalSeparator};
    if (typed.Handled()) return;
    std::optional<CalculatorKey> key;
    char32_t character = typed.KeyCode();
    if (size_t place = Signs.find(character); place != Signs.npos) {
        key = Keys[place];
    } else if (character >= U'0' && character <= U'9') {
        key = static_cast<CalculatorKey>(character - U'0');
    } else if (ui::Keyboard::ModifierKeys() == VirtualKeyModifiers::Shift &&
               View()->CoreWindow().GetKeyState(VirtualKey::Number2) == platform::CoreVirtualKeyStates::Down) {
        // Reached only when the press typed no digit or sign: where Shift+2 types @ it means the
        // square root, where it types 2 it is the digit.
        key = SquareRoot;
    }
    if (!key) return;
    typed.SetHandled(true);
    Press(*key);
}

void Calculator::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    Interactive::OnKeyDown(arguments);
    // A key that has been handled already is left alone.
    auto key = arguments.Handled() ? std::nullopt : KeyOf(arguments.Key());
    // Keys without a meaning stay unhandled, so that Tab and the like still work.
    if (!key) return;
    Press(*key);
    arguments.SetHandled(true);
}

}  // namespace veltramond::editboxes
