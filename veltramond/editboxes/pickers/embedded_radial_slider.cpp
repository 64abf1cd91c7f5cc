/*
 * Adds step buttons and a total arc to a radial slider, and converts between numbers and angles
 * for it. A button click ends either in a command or in a small step of the value. A change of the
 * value or a bound comes back through the overrides, which let the base class react first and then
 * recompute the arc and the visual states. The two converters stand apart from the slider and hold
 * only the factors they were made with.
 */
#include "veltramond/editboxes/pickers/embedded_radial_slider.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/rounding.h"
#include "veltramond/editboxes/values/numeric_helper.h"
#include "veltramond/platform/markup/visual_state.h"

#include <algorithm>

namespace veltramond::editboxes {

DEFINE_PROPERTY(EmbeddedRadialSlider, DecrementValueCommand, nullptr)
DEFINE_PROPERTY(EmbeddedRadialSlider, IncrementValueCommand, nullptr)
DEFINE_PROPERTY(EmbeddedRadialSlider, TotalStartAngle, 0.0)
DEFINE_PROPERTY(EmbeddedRadialSlider, TotalEndAngle, 0.0)

void EmbeddedRadialSlider::OnApplyTemplate() {
    RadialSlider::OnApplyTemplate();
    // Either button may be missing from the template; its subscription is then left empty, and no
    // click reaches Step.
    auto decrement = GetTemplateChild<platform::ButtonBase>(u"PART_DecrementButton");
    auto increment = GetTemplateChild<platform::ButtonBase>(u"PART_IncrementButton");
    decrementClick = decrement ? decrement->Click().Subscribe([this](auto&, auto) { Step(false); }) : Subscription();
    incrementClick = increment ? increment->Click().Subscribe([this](auto&, auto) { Step(true); }) : Subscription();
    UpdateStates(false);
}

void EmbeddedRadialSlider::Step(bool isIncrement) {
    // A command replaces the step entirely: the slider's value stays as it is unless the command
    // changes it.
    if (auto command = isIncrement ? IncrementValueCommand() : DecrementValueCommand()) return command->Execute(nullptr);
    SetValue(Value() + (isIncrement ? SmallChange() : -SmallChange()), ValueUpdateKind::Programmatic);
}

void EmbeddedRadialSlider::OnValueChanged(double oldValue, double newValue) {
    RadialSlider::OnValueChanged(oldValue, newValue);
    UpdateTotal();
    UpdateStates(true);
}

void EmbeddedRadialSlider::OnMinimumChanged(double oldMinimum, double newMinimum) {
    RadialSlider::OnMinimumChanged(oldMinimum, newMinimum);
    UpdateTotal();
    UpdateStates(true);
}

void EmbeddedRadialSlider::OnMaximumChanged(double oldMaximum, double newMaximum) {
    RadialSlider::OnMaximumChanged(oldMaximum, newMaximum);
    UpdateTotal();
    UpdateStates(true);
}

// Works out the value's share of the bound on its own side of zero, as part of 360 degrees. With a
// maximum of 720, a value of 180 gives an arc from 0 to 90. With a minimum of -720, a value of
// -180 gives a start of 270 and an end of 0.
void EmbeddedRadialSlider::UpdateTotal() {
    double value = Value();
    double start = 0;
    double end = 0;
    if (value >= 0) {
        if (Maximum() > 0) end = value / Maximum() * 360;
    } else {
        if (Minimum() < 0) start = 360 - value / Minimum() * 360;
        // An arc of one degree or less is dropped, here and for the end below; both angles are
        // then 0.
        if (360 - start <= 1) start = 0;
    }
    ChangeValue(TotalStartAngleProperty(), start);
    ChangeValue(TotalEndAngleProperty(), end > 1 ? end : 0);
}

void EmbeddedRadialSlider::UpdateStates(bool useTransitions) {
    // A range of exactly -360 to 360 still counts as having no further turns.
    bool hasTurns = Minimum() < -360 || Maximum() > 360;
    platform::VisualStateManager::GoToState(*this, Value() >= 0 ? u"Positive" : u"Negative", useTransitions);
    platform::VisualStateManager::GoToState(*this, hasTurns ? u"TotalVisible" : u"TotalCollapsed", useTransitions);
}

// --- Converters

/// 0 for what is no number.
static double NumberOf(const base::Value& value) {
    if (const auto* number = value.TryGet<double>()) return *number;
    if (const auto* number = value.TryGet<float>()) return *number;
    if (auto number = value.ToInteger()) return static_cast<double>(*number);
    const auto* text = value.TryGet<std::u16string>();
    return text ? base::ParseDouble(*text, base::NumberStyles::Float, base::Culture::Current()).value_or(0) : 0;
}

// With a step of 36, a delta of 0 and the limit on, 10 would give 360 and becomes 359.999999999.
double ScalarDoubleToDegreeConverter::ToDegrees(double scalar) const {
    double degrees = (scalar + scalarDelta) * stepValue;
    return requiresUpperLimit ? std::min(359.999999999, degrees) : degrees;
}

double ScalarDoubleToDegreeConverter::ToScalar(double degrees) const {
    // Rounding to 8 places undoes the upper limit: 359.999999999 / 36 is a hair under 10 and comes
    // back as 10. The delta is taken off only afterwards.
    return NumberHelper::Round(degrees / stepValue, 8) - scalarDelta;
}

base::Value ScalarDoubleToDegreeConverter::Convert(const base::Value& value, const Type&, const base::Value&,
                                                   std::u16string_view) {
    return ToDegrees(NumberOf(value));
}
base::Value ScalarDoubleToDegreeConverter::ConvertBack(const base::Value& value, const Type&, const base::Value&,
                                                       std::u16string_view) {
    return ToScalar(NumberOf(value));
}

base::Value ScalarInt32ToDegreeConverter::Convert(const base::Value& value, const Type&, const base::Value&,
                                                  std::u16string_view) {
    return NumberOf(value) * stepValue;
}
base::Value ScalarInt32ToDegreeConverter::ConvertBack(const base::Value& value, const Type&, const base::Value&,
                                                      std::u16string_view) {
    // Goes to the nearest whole step, halves away from zero: with a step of 36, 54 degrees give 2
    // and -54 give -2.
    return static_cast<int32_t>(base::RoundHalfAwayFromZero(NumberOf(value) / stepValue));
}

}  // namespace veltramond::editboxes
