/*
 * Turns the keys of a pocket calculator into a number, with the text typed so far beside it. Press
 * sends each key to a step that changes the entry, the number, the memory or the pending
 * operation. While entry has text, number is what that text means; once it is empty, the next
 * digit starts a new number. An operation key first completes the one before it, so 2 + 3 * 4 is
 * 20.
 */
#include "veltramond/editboxes/calculator/calculation.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/number_text.h"

#include <cmath>

namespace veltramond::editboxes {

using enum CalculatorKey;

void Calculation::Press(CalculatorKey key) {
    if (key <= Digit9) return EnterDigit(static_cast<int>(key));
    switch (key) {
        case DecimalSeparator:
            if (entry.find(u'.') == entry.npos) SetEntry((entry.empty() ? u"0" : entry) + u".");
            break;
        case Backspace:
            RemoveLast();
            break;
        case ClearEntry:
            SetEntry(u"0");
            break;
        case Clear:
            pending.reset();
            repetition.reset();
            left = 0;
            SetNumber(0);
            break;
        case Percent:
            // For a pending sum or difference the percentage is taken of the left number: 200 + 10
            // % makes 20, and the result is 220. Otherwise it is just a hundredth: 200 * 10 %
            // makes 0.1 of the 10.
            SetNumber(number / 100 * (pending == Add || pending == Subtract ? left : 1));
            break;
        case Reciprocal:
            SetNumber(1 / number);
            break;
        case SquareRoot:
            SetNumber(std::sqrt(number));
            break;
        case CalculatorKey::ToggleSign:
            ToggleSign();
            break;
        case CalculatorKey::Calculate:
            Calculate();
            break;
        case ClearMemory:
            memory = 0;
            break;
        case SetMemory:
            memory = number;
            // The number stays on display, but the next digit begins a new one.
            entry.clear();
            break;
        case AddToMemory:
            memory += number;
            entry.clear();
            break;
        case SubtractFromMemory:
            memory -= number;
            entry.clear();
            break;
        case RecallMemory:
            SetNumber(memory);
            break;
        default:
            Begin(key);
    }
}

std::u16string Calculation::DisplayText() const {
    const auto& culture = base::Culture::Current();
    if (entry.empty()) return base::FormatNumber(number, u"G15", culture);
    std::u16string text = entry;
    if (size_t point = text.find(u'.'); point != text.npos) text.replace(point, 1, culture.Numbers().decimalSeparator);
    return text;
}

// --- Entering

void Calculation::SetEntry(std::u16string value) {
    entry = std::move(value);
    number = base::ParseDouble(entry, base::NumberStyles::Float, base::Culture::Invariant()).value_or(0);
    hasRight = true;
}

void Calculation::SetNumber(double value) {
    entry.clear();
    number = value;
    hasRight = true;
}

void Calculation::Load(double value) {
    SetEntry(base::FormatNumber(value, u"R", base::Culture::Invariant()));
    // Whatever parsing made of the text, the exact value counts.
    number = value;
}

void Calculation::EnterDigit(int digit) {
    // The sign and the point count towards the limit, too.
    if (entry.size() >= DisplayMaxDigits) return;
    std::u16string digits = entry == u"0" ? u"" : entry;
    SetEntry(digits + static_cast<char16_t>(u'0' + digit));
}

void Calculation::RemoveLast() {
    bool isLastDigit = entry.size() <= 1 || (entry.size() == 2 && entry.starts_with(u'-'));
    if (!isLastDigit) return SetEntry(entry.substr(0, entry.size() - 1));
    // With the last digit gone, the left number shows again: 12 + 5 and Backspace gives 12, still
    // waiting for a second number.
    SetNumber(left);
    hasRight = false;
}

void Calculation::ToggleSign() {
    if (number == 0 || !std::isfinite(number)) return;
    if (entry.empty()) return Load(-number);
    SetEntry(entry.starts_with(u'-') ? entry.substr(1) : u"-" + entry);
}

// --- Calculating

double Calculation::Apply(CalculatorKey operation, double left, double right) {
    switch (operation) {
        case Add:
            return left + right;
        case Subtract:
            return left - right;
        case Multiply:
            return left * right;
        default:
            return left / right;
    }
}

void Calculation::Begin(CalculatorKey operation) {
    Finish();
    pending = operation;
    left = number;
    entry.clear();
    hasRight = false;
}

void Calculation::Calculate() {
    if (pending) {
        // Without a second number, number still equals left, so 5 * = gives 25. The operation is
        // kept for the next time: after 10 - 3 = shows 7, further presses give 4 and 1.
        repetition = {*pending, number};
        pending.reset();
        SetNumber(Apply(repetition->operation, left, repetition->right));
    } else if (repetition) {
        SetNumber(Apply(repetition->operation, number, repetition->right));
    }
    left = number;
}

void Calculation::Finish() {
    if (pending && hasRight) Calculate();
}

}  // namespace veltramond::editboxes
