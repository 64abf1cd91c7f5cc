#pragma once

#include "editboxes/calculator/calculation.h"
#include "editboxes/pickers/picker_base.h"
#include "platform/properties/command.h"

namespace veltramond::editboxes {

/// A pocket calculator. Each button of its template has the name of its key as command parameter; command and caption follow
/// from that.
class Calculator : public PickerBase {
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
    /// Whether Escape clears the number. Otherwise it is left to a popup around the calculator.
    PROPERTY(bool, AcceptsEscape)
    /// Presses the key in its parameter.
    Ref<platform::ICommand> KeyCommand() const { return keyCommand; }

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;

private:
    std::optional<CalculatorKey> KeyOf(platform::VirtualKey key) const;
    void Show();
    void ValueHasChanged();

    Calculation calculation;
    Ref<platform::ICommand> keyCommand;
    bool isUpdating = false;
};

}  // namespace veltramond::editboxes
