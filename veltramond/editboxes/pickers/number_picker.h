#pragma once

#include "veltramond/editboxes/pickers/picker_base.h"
#include "veltramond/editboxes/values/components.h"
#include "veltramond/platform/properties/command.h"

#include <optional>

namespace veltramond::ui {
class DelegateCommand;
}

namespace veltramond::editboxes {

class ScalarDoubleToDegreeConverter;

/// A picker that shows a number as an angle. Its template binds a radial slider to these properties; its own range and value
/// stand behind them.
///
/// Ranges of up to a thousand units fill one turn, wider ones take several.
class RadialSliderPickerBase : public PickerBase {
    CLASS(RadialSliderPickerBase, PickerBase)
public:
    using DependencyObject::SetValue;
    PROPERTY(double, DegreeMinimum)
    PROPERTY(double, DegreeMaximum)
    PROPERTY(double, DegreeSmallChange)
    PROPERTY(double, DegreeLargeChange)
    PROPERTY(double, DegreeValue)
    /// The value as people of the current culture write it.
    READ_ONLY_PROPERTY(std::u16string, ValueText)
    /// Takes the command's parameter as the value.
    PROPERTY(Ref<platform::ICommand>, SetValueAndClosePopupCommand)
    PROPERTY(Ref<platform::ICommand>, SmallDecrementValueCommand)
    PROPERTY(Ref<platform::ICommand>, SmallIncrementValueCommand)

protected:
    RadialSliderPickerBase();
    void OnConstructed() override;

    struct Range {
        double minimum;
        double maximum;
        double smallChange;
        bool isWhole;
    };
    virtual Range CurrentRange() const = 0;
    virtual double CurrentNumber() const = 0;
    virtual std::u16string CurrentText() const = 0;
    /// The user has turned the slider.
    virtual void SetNumber(double value) = 0;
    virtual void Step(bool isIncrease) = 0;
    virtual void SetValueFrom(const base::Value& parameter) = 0;

    void OnRangeChanged();
    void OnNumberChanged();

private:
    void OnDegreeValueChanged();

    Ref<ScalarDoubleToDegreeConverter> converter;
    bool isUpdating = false;
};

/// What the pickers of the single types have in common, with the properties that NUMBER_PICKER declares.
template <class Picker, class Number>
class NumberPickerOf : public RadialSliderPickerBase {
protected:
    Range CurrentRange() const override;
    double CurrentNumber() const override { return static_cast<double>(Self().Value()); }
    std::u16string CurrentText() const override;
    void SetNumber(double value) override;
    void Step(bool isIncrease) override;
    void SetValueFrom(const base::Value& parameter) override;

private:
    Picker& Self() { return static_cast<Picker&>(*this); }
    const Picker& Self() const { return static_cast<const Picker&>(*this); }
    std::optional<int> Places() const;
};

#define NUMBER_PICKER(Number)           \
public:                                 \
    using DependencyObject::SetValue;   \
    PROPERTY(Number, Minimum)           \
    PROPERTY(Number, Maximum)           \
    PROPERTY(Number, SmallChange)       \
    PROPERTY(Number, Value)             \
                                        \
private:                                \
    template <class Picker, class Type> \
    friend class NumberPickerOf;

class DoublePicker : public NumberPickerOf<DoublePicker, double> {
    CLASS(DoublePicker, RadialSliderPickerBase)
    NUMBER_PICKER(double)
public:
    PROPERTY(std::optional<int>, RoundingDecimalPlace)
};

class SinglePicker : public NumberPickerOf<SinglePicker, float> {
    CLASS(SinglePicker, RadialSliderPickerBase)
    NUMBER_PICKER(float)
public:
    PROPERTY(std::optional<int>, RoundingDecimalPlace)
};

class Int16Picker : public NumberPickerOf<Int16Picker, int16_t> {
    CLASS(Int16Picker, RadialSliderPickerBase)
    NUMBER_PICKER(int16_t)
};

class Int32Picker : public NumberPickerOf<Int32Picker, int32_t> {
    CLASS(Int32Picker, RadialSliderPickerBase)
    NUMBER_PICKER(int32_t)
};

class Int64Picker : public NumberPickerOf<Int64Picker, int64_t> {
    CLASS(Int64Picker, RadialSliderPickerBase)
    NUMBER_PICKER(int64_t)
};

}  // namespace veltramond::editboxes
