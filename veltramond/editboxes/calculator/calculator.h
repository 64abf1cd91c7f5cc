#pragma once

#include "veltramond/editboxes/calculator/calculation.h"
#include "veltramond/editboxes/pickers/picker_base.h"
#include "veltramond/platform/controls/interactive.h"
#include "veltramond/platform/properties/command.h"

namespace veltramond::editboxes {

/// What OperationCommand does.
enum class CalculatorOperationKind {
    Add = 0,
    Subtract = 1,
    Multiply = 2,
    Divide = 3,
    Percent = 4,
    Reciprocal = 5,
    SquareRoot = 6,
    ToggleSign = 7
};

/// A pocket calculator. The buttons of its template have its commands and get their captions from them.
class Calculator : public platform::Interactive<PickerBase> {
    CLASS(Calculator, PickerBase)
public:
    using DependencyObject::SetValue;
    /// What is shown, to 8 decimals. It stays within its limits, and where it is when something has no result.
    PROPERTY(double, Value)
    PROPERTY(double, Minimum)
    PROPERTY(double, Maximum)
    READ_ONLY_PROPERTY(std::u16string, DisplayText)
    /// Whether the value is not what is shown.
    READ_ONLY_PROPERTY(bool, IsOutOfRange)
    PROPERTY(bool, HasDisplay)
    PROPERTY(bool, HasMemoryButtons)
    PROPERTY(double, DisplayFontSize)
    PROPERTY(Ref<const platform::Style>, DigitButtonStyle)
    PROPERTY(Ref<const platform::Style>, OperationButtonStyle)
    PROPERTY(Ref<const platform::Style>, MemoryButtonStyle)
    /// Whether Escape clears the number. Otherwise it is left to a popup around the calculator.
    PROPERTY(bool, AcceptsEscape)

    READ_ONLY_PROPERTY(Ref<platform::ICommand>, AddToMemoryCommand)
    READ_ONLY_PROPERTY(Ref<platform::ICommand>, BackspaceCommand)
    READ_ONLY_PROPERTY(Ref<platform::ICommand>, CalculateCommand)
    READ_ONLY_PROPERTY(Ref<platform::ICommand>, ClearCommand)
    READ_ONLY_PROPERTY(Ref<platform::ICommand>, ClearEntryCommand)
    READ_ONLY_PROPERTY(Ref<platform::ICommand>, ClearMemoryCommand)
    READ_ONLY_PROPERTY(Ref<platform::ICommand>, InsertDecimalSeparatorCommand)
    /// Its parameter is the digit as text.
    READ_ONLY_PROPERTY(Ref<platform::ICommand>, InsertDigitCommand)
    /// Its parameter is a CalculatorOperationKind.
    READ_ONLY_PROPERTY(Ref<platform::ICommand>, OperationCommand)
    READ_ONLY_PROPERTY(Ref<platform::ICommand>, RecallMemoryCommand)
    READ_ONLY_PROPERTY(Ref<platform::ICommand>, SetMemoryCommand)
    READ_ONLY_PROPERTY(Ref<platform::ICommand>, SubtractFromMemoryCommand)

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;

private:
    std::optional<CalculatorKey> KeyOf(platform::VirtualKey key) const;
    void Press(CalculatorKey key);
    void Show();
    void ValueHasChanged();

    /// Signs stand on other keys in each country: they count as what is typed, everything else as its key.
    void OnCharacter(platform::CharacterReceivedEventArgs& typed);

    Calculation calculation;
    Subscription characterReceived;  // while it has the focus
    double shownNumber = 0;
    bool isUpdating = false;
};

}  // namespace veltramond::editboxes

ENUMERATION(veltramond::editboxes::CalculatorOperationKind, u"CalculatorOperationKind", {u"Add", 0}, {u"Subtract", 1},
            {u"Multiply", 2}, {u"Divide", 3}, {u"Percent", 4}, {u"Reciprocal", 5}, {u"SquareRoot", 6}, {u"ToggleSign", 7})
