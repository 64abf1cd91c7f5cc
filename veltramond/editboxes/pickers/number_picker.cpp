/*
 * Keeps a number and its angle in step, so that a radial slider can edit numbers of five types.
 * The base class does the angle side in doubles, and the template beneath it reads and writes the
 * typed properties. A new range rebuilds the converter and every degree property; a new number
 * updates text and angle; a turned slider sends its angle back through the converter. The
 * isUpdating flag keeps these paths from setting each other off. OnConstructed makes the first
 * converter, and until then changes of the angle are ignored.
 */
#include "veltramond/editboxes/pickers/number_picker.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/editboxes/pickers/embedded_radial_slider.h"
#include "veltramond/editboxes/values/binding_helper.h"
#include "veltramond/platform/properties/value_conversion.h"
#include "veltramond/ui/input/delegate_command.h"

#include <algorithm>
#include <cmath>

namespace veltramond::editboxes {

using platform::Affects;

DEFINE_PROPERTY(RadialSliderPickerBase, DegreeMinimum, 0.0)
DEFINE_PROPERTY(RadialSliderPickerBase, DegreeMaximum, 0.0)
DEFINE_PROPERTY(RadialSliderPickerBase, DegreeSmallChange, 1.0)
DEFINE_PROPERTY(RadialSliderPickerBase, DegreeLargeChange, 6.0)
DEFINE_PROPERTY(RadialSliderPickerBase, DegreeValue, 0.0, Affects::Nothing, &RadialSliderPickerBase::OnDegreeValueChanged)
DEFINE_READ_ONLY_PROPERTY(RadialSliderPickerBase, ValueText, {})
DEFINE_PROPERTY(RadialSliderPickerBase, SetValueAndClosePopupCommand, nullptr)
DEFINE_PROPERTY(RadialSliderPickerBase, SmallDecrementValueCommand, nullptr)
DEFINE_PROPERTY(RadialSliderPickerBase, SmallIncrementValueCommand, nullptr)

RadialSliderPickerBase::RadialSliderPickerBase() = default;

// The range and the text are worked out once by hand here, since default values alone call no
// change handler.
void RadialSliderPickerBase::OnConstructed() {
    PickerBase::OnConstructed();
    auto command = [this](ui::DelegateCommand::Action action) {
        return Make<ui::DelegateCommand>(RefTo(this), std::move(action));
    };
    SetSmallIncrementValueCommand(command([this](const Value&) { Step(true); }));
    SetSmallDecrementValueCommand(command([this](const Value&) { Step(false); }));
    SetSetValueAndClosePopupCommand(command([this](const Value& parameter) {
        SetValueFrom(parameter);
        ClosePopup();
    }));
    OnRangeChanged();
    SetValue(ValueTextProperty(), CurrentText());
}

// Chooses how many degrees one unit takes, then derives all degree properties from it.
void RadialSliderPickerBase::OnRangeChanged() {
    auto [minimum, maximum, smallChange, isWhole] = CurrentRange();
    double magnitude = std::max(std::abs(minimum), std::abs(maximum));
    double span = std::abs(maximum - minimum);
    double degreesPerUnit = 0.36;
    double delta = 0;
    double factor = 5;
    bool isOneTurn = false;
    // Zero lies in the range and keeps the angle 0, so the side that reaches further gets the full
    // turn. For -50 to 100, a unit is 3.6 degrees and the slider runs from -180 to 360. Only a
    // range that starts at 0 is limited to just under one turn.
    if (minimum <= 0 && maximum >= 0 && magnitude >= 1 && magnitude <= 1000) {
        degreesPerUnit = 360 / magnitude;
        // Ranges away from zero, or too small for the case above, are shifted to start at angle 0.
        // For 10 to 22 the span is 12, a unit takes 30 degrees, the delta is -10 and the large
        // step is three small ones. What fits neither case keeps 0.36 degrees a unit, so 0 to 5000
        // takes 1800 degrees, or five turns.
        isOneTurn = minimum == 0;
    } else if (span >= (isWhole ? 1 : 0.01) && span <= 1000) {
        degreesPerUnit = 360 / span;
        delta = -minimum;
        isOneTurn = true;
        // Large steps that are no longer than the range, and no shorter than small ones
        factor = span < 10 ? 2 : span < 15 ? 3 : 5;
    }
    // The slider moves its value into the new range, which says nothing about ours.
    base::Temporarily updating(isUpdating, true);
    // The new converter has to be in place before the properties below change. The angle comes
    // last and is taken from our own number, which overrides whatever the slider did to it while
    // the bounds moved.
    converter = Make<ScalarDoubleToDegreeConverter>(degreesPerUnit, delta, isOneTurn);
    ChangeValue(DegreeMinimumProperty(), (minimum + delta) * degreesPerUnit);
    ChangeValue(DegreeMaximumProperty(), converter->ToDegrees(maximum));
    ChangeValue(DegreeSmallChangeProperty(), degreesPerUnit * smallChange);
    ChangeValue(DegreeLargeChangeProperty(), degreesPerUnit * smallChange * factor);
    ChangeValue(DegreeValueProperty(), converter->ToDegrees(CurrentNumber()));
}

// While the slider is the source, isUpdating is set and the angle is left where the user turned
// it. The text and the event follow in either case, and the text is new before listeners hear of
// the change.
void RadialSliderPickerBase::OnNumberChanged() {
    SetValue(ValueTextProperty(), CurrentText());
    if (converter && !isUpdating) {
        base::Temporarily updating(isUpdating, true);
        ChangeValue(DegreeValueProperty(), converter->ToDegrees(CurrentNumber()));
    }
    RaiseValueChangedEvent();
}

// Passes the slider's angle on as a number. The flag stays set during SetNumber, so
// OnNumberChanged doesn't write the angle again under the user's hand.
void RadialSliderPickerBase::OnDegreeValueChanged() {
    if (!converter || isUpdating) return;
    base::Temporarily updating(isUpdating, true);
    SetNumber(converter->ToScalar(DegreeValue()));
}

// --- The single types

template <class Picker, class Number>
std::optional<int> NumberPickerOf<Picker, Number>::Places() const {
    // Decided at compile time: only pickers that declare RoundingDecimalPlace have places, and
    // even there the property may hold none.
    if constexpr (requires(const Picker& picker) { picker.RoundingDecimalPlace(); }) {
        return Self().RoundingDecimalPlace();
    } else {
        return std::nullopt;
    }
}

template <class Picker, class Number>
RadialSliderPickerBase::Range NumberPickerOf<Picker, Number>::CurrentRange() const {
    return {static_cast<double>(Self().Minimum()), static_cast<double>(Self().Maximum()),
            static_cast<double>(Self().SmallChange()), !NumericHelper<Number>::IsFloating};
}

template <class Picker, class Number>
std::u16string NumberPickerOf<Picker, Number>::CurrentText() const {
    return NumericHelper<Number>::ConvertToString(Self().Value(), NumericHelper<Number>::DefaultFormat);
}

// Converts to the picker's own type without applying Minimum, Maximum or the rounding places,
// unlike Step and SetValueFrom.
template <class Picker, class Number>
void NumberPickerOf<Picker, Number>::SetNumber(double value) {
    Self().ChangeValue(Picker::ValueProperty(),
                       platform::ConvertTo(base::TypeOf<Number>(), base::Value(value)).template As<Number>());
}

template <class Picker, class Number>
void NumberPickerOf<Picker, Number>::Step(bool isIncrease) {
    auto small = Self().SmallChange();
    // Negating an int16_t gives an int, hence the cast back to the picker's type.
    auto delta = static_cast<Number>(isIncrease ? small : -small);
    if constexpr (NumericHelper<Number>::IsFloating) {
        // Keeps the places behind the step's own, unlike the spinner of a box
        if (std::isfinite(Self().Value())) {
            auto sum = static_cast<Number>(Self().Value() + delta);
            Self().ChangeValue(Picker::ValueProperty(),
                               NumericHelper<Number>::Range(sum, Self().Minimum(), Self().Maximum(), {Places()}));
            return;
        }
    }
    // Whole numbers come here, and so do floating values that are infinite or not a number, which
    // have no sum worth keeping.
    Self().ChangeValue(Picker::ValueProperty(),
                       NumericHelper<Number>::Increment(Self().Value(), delta, Self().Minimum(), Self().Maximum(),
                                                        SpinWrapping::NoWrap, Places()));
}

template <class Picker, class Number>
void NumberPickerOf<Picker, Number>::SetValueFrom(const base::Value& parameter) {
    const auto* own = parameter.TryGet<Number>();
    // A parameter of exactly the picker's type is used as it is, and anything else is read as
    // text. Text that is no number counts as 0, which the range then applies to: between 5 and 10
    // it ends as 5.
    Number number =
        own ? *own : NumericHelper<Number>::TryConvertFromString(BindingHelper::TextOf(parameter), u"").value_or(0);
    Self().ChangeValue(Picker::ValueProperty(),
                       NumericHelper<Number>::Range(number, Self().Minimum(), Self().Maximum(), {Places()}));
}

// Ties a picker's properties to the base class: the three that shape the range lead to
// OnRangeChanged, the value to OnNumberChanged. The explicit instantiation is needed because the
// template's bodies stand in this source file, out of reach of others that include the header.
#define DEFINE_PICKER(Picker, Number)                                                                        \
    DEFINE_PROPERTY(Picker, Minimum, Components<Number>::Minimum, Affects::Nothing, &Picker::OnRangeChanged) \
    DEFINE_PROPERTY(Picker, Maximum, Components<Number>::Maximum, Affects::Nothing, &Picker::OnRangeChanged) \
    DEFINE_PROPERTY(Picker, SmallChange, Uniform<Number>(1), Affects::Nothing, &Picker::OnRangeChanged)      \
    DEFINE_PROPERTY(Picker, Value, Uniform<Number>(0), Affects::Nothing, &Picker::OnNumberChanged)           \
    template class NumberPickerOf<Picker, Number>;

DEFINE_PICKER(DoublePicker, double)
DEFINE_PICKER(SinglePicker, float)
DEFINE_PICKER(Int16Picker, int16_t)
DEFINE_PICKER(Int32Picker, int32_t)
DEFINE_PICKER(Int64Picker, int64_t)
DEFINE_PROPERTY(DoublePicker, RoundingDecimalPlace, 8)
DEFINE_PROPERTY(SinglePicker, RoundingDecimalPlace, 7)

}  // namespace veltramond::editboxes
