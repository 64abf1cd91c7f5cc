#pragma once

#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/properties/property.h"
#include "veltramond/ui/names.h"

namespace veltramond::ui {

/// A control for a number between two others. A new range moves the number into it; setting the number itself does not.
class RangeBase : public platform::Control {
    CLASS(RangeBase, platform::Control)
public:
    using DependencyObject::SetValue;
    PROPERTY(double, Value)
    PROPERTY(double, Minimum)
    PROPERTY(double, Maximum)
    PROPERTY(double, SmallChange)
    PROPERTY(double, LargeChange)

    Event<RangeBase&, std::nullptr_t>& ValueChanged() { return valueChanged; }

protected:
    virtual void OnMaximumChanged(double /*oldMaximum*/, double /*newMaximum*/) {}
    virtual void OnMinimumChanged(double /*oldMinimum*/, double /*newMinimum*/) {}
    virtual void OnValueChanged(double /*oldValue*/, double /*newValue*/) {}

private:
    void MaximumHasChanged(double oldMaximum, double newMaximum);
    void MinimumHasChanged(double oldMinimum, double newMinimum);
    void ValueHasChanged(double oldValue, double newValue);
    void EnsureValueInBounds();

    Event<RangeBase&, std::nullptr_t> valueChanged;
};

}  // namespace veltramond::ui
