#pragma once

#include "veltramond/editboxes/names.h"
#include "veltramond/platform/controls/button_base.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/ui/controls/radial_slider.h"

namespace veltramond::editboxes {

/// A radial slider with buttons for single steps, and an arc that shows where the value stands in a range of several turns.
///
/// Template parts, beside that of the radial slider: "PART_DecrementButton", "PART_IncrementButton". Visual states:
/// "Positive", "Negative"; "TotalVisible", "TotalCollapsed".
class EmbeddedRadialSlider : public ui::RadialSlider {
    CLASS(EmbeddedRadialSlider, ui::RadialSlider)
public:
    using RadialSlider::SetValue;
    /// What the buttons do in place of a step of the slider.
    PROPERTY(Ref<platform::ICommand>, DecrementValueCommand)
    PROPERTY(Ref<platform::ICommand>, IncrementValueCommand)
    // The arc, in degrees
    PROPERTY(double, TotalStartAngle)
    PROPERTY(double, TotalEndAngle)

protected:
    void OnApplyTemplate() override;
    void OnValueChanged(double oldValue, double newValue) override;
    void OnMinimumChanged(double oldMinimum, double newMinimum) override;
    void OnMaximumChanged(double oldMaximum, double newMaximum) override;

private:
    void UpdateTotal();
    void UpdateStates(bool useTransitions);
    void Step(bool isIncrement);

    Subscription decrementClick;
    Subscription incrementClick;
};

/// Between a number and an angle on a slider. A range that fills exactly one turn stops just short of it, so that its end is
/// not taken for its start.
class ScalarDoubleToDegreeConverter : public Object, public platform::IValueConverter {
    CLASS(ScalarDoubleToDegreeConverter, Object)
public:
    ScalarDoubleToDegreeConverter(double stepValue, double scalarDelta, bool requiresUpperLimit)
        : stepValue(stepValue == 0 ? 1 : stepValue), scalarDelta(scalarDelta), requiresUpperLimit(requiresUpperLimit) {}

    double ToDegrees(double scalar) const;
    double ToScalar(double degrees) const;
    base::Value Convert(const base::Value& value, const Type& targetType, const base::Value& parameter,
                        std::u16string_view language) override;
    base::Value ConvertBack(const base::Value& value, const Type& targetType, const base::Value& parameter,
                            std::u16string_view language) override;

private:
    double stepValue;
    double scalarDelta;
    bool requiresUpperLimit;
};

/// The same for whole numbers.
class ScalarInt32ToDegreeConverter : public Object, public platform::IValueConverter {
    CLASS(ScalarInt32ToDegreeConverter, Object)
public:
    explicit ScalarInt32ToDegreeConverter(double stepValue) : stepValue(stepValue == 0 ? 1 : stepValue) {}

    base::Value Convert(const base::Value& value, const Type& targetType, const base::Value& parameter,
                        std::u16string_view language) override;
    base::Value ConvertBack(const base::Value& value, const Type& targetType, const base::Value& parameter,
                            std::u16string_view language) override;

private:
    double stepValue;
};

}  // namespace veltramond::editboxes
