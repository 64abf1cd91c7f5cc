#pragma once

#include "veltramond/editboxes/names.h"

#include <optional>
#include <string>

namespace veltramond::editboxes {

/// The operations are in the order of CalculatorOperationKind.
enum class CalculatorKey {
    Digit0 = 0,
    Digit1,
    Digit2,
    Digit3,
    Digit4,
    Digit5,
    Digit6,
    Digit7,
    Digit8,
    Digit9,
    DecimalSeparator,
    Backspace,
    ClearEntry,
    Clear,
    Add,
    Subtract,
    Multiply,
    Divide,
    Percent,
    Reciprocal,
    SquareRoot,
    ToggleSign,
    Calculate,
    ClearMemory,
    SetMemory,
    AddToMemory,
    SubtractFromMemory,
    RecallMemory
};

/// What a pocket calculator makes of its keys. Operations follow each other in the order in which they are entered.
class Calculation {
public:
    void Press(CalculatorKey key);
    /// Puts a number there as if it had been typed.
    void Load(double value);
    /// Completes an operation that has both its numbers.
    void Finish();

    /// What is shown, or what the entry so far means. Infinite or no number at all after an impossible operation.
    double Number() const { return number; }
    /// In the current culture.
    std::u16string DisplayText() const;

private:
    static constexpr size_t DisplayMaxDigits = 15;

    void SetEntry(std::u16string value);
    void SetNumber(double value);
    void EnterDigit(int digit);
    void RemoveLast();
    void ToggleSign();
    void Begin(CalculatorKey operation);
    void Calculate();
    static double Apply(CalculatorKey operation, double left, double right);

    /// While somebody types, with a point for the decimals; otherwise empty.
    std::u16string entry;
    double number = 0;
    double memory = 0;

    std::optional<CalculatorKey> pending;
    double left = 0;
    /// Whether the pending operation has its second number.
    bool hasRight = false;
    /// What the key for the result does once more.
    struct Repetition {
        CalculatorKey operation;
        double right;
    };
    std::optional<Repetition> repetition;
};

}  // namespace veltramond::editboxes
