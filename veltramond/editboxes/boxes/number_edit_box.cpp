/*
 * Lets the number boxes take infinity and NaN from single letters, and defines the properties of
 * all of them. The macros build on each other, so that plain, rounded and picker boxes differ only
 * in what they add. The template's member is defined here, which is why its instances for the box
 * types are listed at the end.
 */
#include "veltramond/editboxes/boxes/number_edit_box.h"

#include "veltramond/base/culture.h"
#include "veltramond/platform/markup/style.h"

#include <limits>

namespace veltramond::editboxes {

using platform::Affects;

template <class Box, class T>
bool NumberEditBoxOf<Box, T>::ProcessTextInput(char16_t letter) {
    using Number = typename Helper::Number;
    auto rules = Rules();
    auto* part = this->ActivePart();
    if (!part || !this->IsSpinnable(*part) || (letter != u'I' && letter != u'N')) return false;
    // The symbols come from the current culture, so their lengths are measured, not assumed.
    const auto& symbols = base::Culture::Current().Numbers();
    std::u16string infinity = symbols.infinitySymbol;
    std::u16string minusInfinity = symbols.negativeSign + infinity;
    // The caret counted from the start of the part: a part at 4 and a caret at 5 give 1.
    int place = this->CurrentSelectionStartOffset() - part->startOffset;
    auto write = [&](const std::u16string& text, int selectionStart) {
        this->SetPartStringValue(*part, text, selectionStart);
        return true;
    };
    if (this->IsEditable()) {
        // The selection starts behind the first letter of the NaN symbol, the one just typed,
        // whereas infinity puts it behind the whole symbol.
        if (letter == u'N') return rules.isNaNAllowed && place <= 0 && write(symbols.nanSymbol, 1);
        if (rules.isPositiveInfinityAllowed && place <= 0) return write(infinity, static_cast<int>(infinity.size()));
        bool isBehindMinus = place == 1 && part->stringValue.starts_with(symbols.negativeSign);
        return rules.isNegativeInfinityAllowed && isBehindMinus &&
               write(minusInfinity, static_cast<int>(minusInfinity.size()));
    }
    // Integers have neither infinity nor NaN, and one number cannot stand for a composite value,
    // so for those types this branch is not compiled and the letter is refused.
    if constexpr (!Helper::IsComposite && NumericHelper<Number>::IsFloating) {
        using Limits = std::numeric_limits<Number>;
        auto set = [&](Number value) {
            Self().ChangeValue(Box::ValueProperty(), std::optional<T>(value));
            return true;
        };
        if (letter == u'N') return rules.isNaNAllowed && set(Limits::quiet_NaN());
        if (part->stringValue == infinity && rules.isNegativeInfinityAllowed) return set(-Limits::infinity());
        return rules.isPositiveInfinityAllowed && set(Limits::infinity());
    }
    return false;
}

// The properties that every number box has. Value starts empty, while DefaultValue is zero in each
// component. Both ends of the range share one callback, and the box class has to provide each
// callback named here.
#define DEFINE_NUMBER_EDIT_BOX(Box, T)                                                                   \
    DEFINE_PROPERTY(Box, Value, std::nullopt, Affects::Nothing, &Box::OnValuePropertyChanged)            \
    DEFINE_PROPERTY(Box, DefaultValue, Uniform<T>(0))                                                    \
    DEFINE_PROPERTY(Box, Minimum, Components<T>::Minimum, Affects::Nothing, &Box::OnRangeChanged)        \
    DEFINE_PROPERTY(Box, Maximum, Components<T>::Maximum, Affects::Nothing, &Box::OnRangeChanged)        \
    DEFINE_PROPERTY(Box, SmallChange, Uniform<T>(1))                                                     \
    DEFINE_PROPERTY(Box, LargeChange, Uniform<T>(5))                                                     \
    DEFINE_PROPERTY(Box, Format, std::u16string(DefaultFormat), Affects::Nothing, &Box::OnFormatChanged) \
    DEFINE_READ_ONLY_PROPERTY(Box, ResolvedFormat, std::u16string(DefaultFormat))

// For types with fractions; the integer boxes use the plain macro, as they have nothing to round.
#define DEFINE_ROUNDED_EDIT_BOX(Box, T, places) \
    DEFINE_NUMBER_EDIT_BOX(Box, T)              \
    DEFINE_PROPERTY(Box, RoundingDecimalPlace, places, Affects::Nothing, &Box::OnRulesChanged)

/// Whether the value may be something that is no ordinary number.
#define DEFINE_ALLOWANCE(Box, Name) DEFINE_PROPERTY(Box, Name, false, Affects::Nothing, &Box::OnRulesChanged)

// Used for the boxes that hold a single number, not for composite ones.
#define DEFINE_NUMBER_PICKER(Box)                                      \
    DEFINE_PROPERTY(Box, PickerKind, NumberEditBoxPickerKind::Default) \
    DEFINE_PROPERTY(Box, CalculatorPopupContentTemplate, nullptr)      \
    DEFINE_PROPERTY(Box, CalculatorPopupPickerStyle, nullptr)

// Float gets 7 places, and double and the composite types 8. The allowances differ by type: a size
// has none for negative infinity, and a corner radius only the one for positive infinity.
DEFINE_ROUNDED_EDIT_BOX(DoubleEditBox, double, 8)
DEFINE_ALLOWANCE(DoubleEditBox, IsNaNAllowed)
DEFINE_ALLOWANCE(DoubleEditBox, IsNegativeInfinityAllowed)
DEFINE_ALLOWANCE(DoubleEditBox, IsPositiveInfinityAllowed)
DEFINE_NUMBER_PICKER(DoubleEditBox)

DEFINE_ROUNDED_EDIT_BOX(SingleEditBox, float, 7)
DEFINE_ALLOWANCE(SingleEditBox, IsNaNAllowed)
DEFINE_ALLOWANCE(SingleEditBox, IsNegativeInfinityAllowed)
DEFINE_ALLOWANCE(SingleEditBox, IsPositiveInfinityAllowed)
DEFINE_NUMBER_PICKER(SingleEditBox)

DEFINE_NUMBER_EDIT_BOX(Int16EditBox, int16_t)
DEFINE_NUMBER_PICKER(Int16EditBox)
DEFINE_NUMBER_EDIT_BOX(Int32EditBox, int32_t)
DEFINE_NUMBER_PICKER(Int32EditBox)
DEFINE_NUMBER_EDIT_BOX(Int64EditBox, int64_t)
DEFINE_NUMBER_PICKER(Int64EditBox)

DEFINE_ROUNDED_EDIT_BOX(PointEditBox, Point, 8)
DEFINE_ALLOWANCE(PointEditBox, IsNaNAllowed)
DEFINE_ALLOWANCE(PointEditBox, IsNegativeInfinityAllowed)
DEFINE_ALLOWANCE(PointEditBox, IsPositiveInfinityAllowed)

DEFINE_ROUNDED_EDIT_BOX(SizeEditBox, Size, 8)
DEFINE_ALLOWANCE(SizeEditBox, IsNaNAllowed)
DEFINE_ALLOWANCE(SizeEditBox, IsPositiveInfinityAllowed)

DEFINE_ROUNDED_EDIT_BOX(RectEditBox, Rect, 8)
DEFINE_ALLOWANCE(RectEditBox, IsNaNAllowed)
DEFINE_ALLOWANCE(RectEditBox, IsNegativeInfinityAllowed)
DEFINE_ALLOWANCE(RectEditBox, IsPositiveInfinityAllowed)

DEFINE_ROUNDED_EDIT_BOX(ThicknessEditBox, platform::Thickness, 8)
DEFINE_ALLOWANCE(ThicknessEditBox, IsNaNAllowed)
DEFINE_ALLOWANCE(ThicknessEditBox, IsNegativeInfinityAllowed)
DEFINE_ALLOWANCE(ThicknessEditBox, IsPositiveInfinityAllowed)

DEFINE_ROUNDED_EDIT_BOX(CornerRadiusEditBox, platform::CornerRadius, 8)
DEFINE_ALLOWANCE(CornerRadiusEditBox, IsPositiveInfinityAllowed)

template class NumberEditBoxOf<DoubleEditBox, double>;
// Other source files cannot see the body of ProcessTextInput, so a box type without its line here
// would fail to link.
template class NumberEditBoxOf<SingleEditBox, float>;
template class NumberEditBoxOf<Int16EditBox, int16_t>;
template class NumberEditBoxOf<Int32EditBox, int32_t>;
template class NumberEditBoxOf<Int64EditBox, int64_t>;
template class NumberEditBoxOf<PointEditBox, Point>;
template class NumberEditBoxOf<SizeEditBox, Size>;
template class NumberEditBoxOf<RectEditBox, Rect>;
template class NumberEditBoxOf<ThicknessEditBox, platform::Thickness>;
template class NumberEditBoxOf<CornerRadiusEditBox, platform::CornerRadius>;

}  // namespace veltramond::editboxes
