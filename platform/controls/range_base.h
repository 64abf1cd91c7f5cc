#pragma once

#include "platform/elements/control.h"

namespace veltramond::platform {

/// A control for a number between two others.
class RangeBase : public Control {
    CLASS(RangeBase, Control)
public:
    PROPERTY(double, Minimum)
    PROPERTY(double, Maximum)
    PROPERTY(double, SmallChange)
    PROPERTY(double, LargeChange)
    /// Kept within the limits: one that lies outside becomes the nearest limit.
    PROPERTY(double, Value)
    using DependencyObject::SetValue;

    /// Inside the set, with the new value.
    Event<RangeBase&, double>& ValueChanged() { return valueChanged; }

private:
    void Limit();

    double lastValue = 0;
    Event<RangeBase&, double> valueChanged;
};

}  // namespace veltramond::platform
