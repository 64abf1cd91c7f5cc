/*
 * Keeps a number in step with its range: a change of either end runs the subclass hook first and
 * then pulls the value inside. A value that is set directly is not bounded; its change goes to the
 * virtual hook before the event's listeners.
 */
#include "veltramond/ui/controls/range_base.h"

#include <algorithm>

namespace veltramond::ui {

using platform::Affects;

DEFINE_PROPERTY(RangeBase, Value, 0.0, Affects::Nothing, &RangeBase::ValueHasChanged)
DEFINE_PROPERTY(RangeBase, Minimum, 0.0, Affects::Nothing, &RangeBase::MinimumHasChanged)
DEFINE_PROPERTY(RangeBase, Maximum, 1.0, Affects::Nothing, &RangeBase::MaximumHasChanged)
DEFINE_PROPERTY(RangeBase, SmallChange, 1.0)
DEFINE_PROPERTY(RangeBase, LargeChange, 1.0)

void RangeBase::MaximumHasChanged(double oldMaximum, double newMaximum) {
    OnMaximumChanged(oldMaximum, newMaximum);
    EnsureValueInBounds();
}

void RangeBase::MinimumHasChanged(double oldMinimum, double newMinimum) {
    OnMinimumChanged(oldMinimum, newMinimum);
    EnsureValueInBounds();
}

void RangeBase::ValueHasChanged(double oldValue, double newValue) {
    OnValueChanged(oldValue, newValue);
    valueChanged.Raise(*this, nullptr);
}

void RangeBase::EnsureValueInBounds() {
    // The lower end wins when the range is turned round.
    double bounded = std::max(Minimum(), std::min(Maximum(), Value()));
    // A value of 12 becomes 10 when the maximum drops to 10. With a minimum of 5 and a maximum of
    // 3, it becomes 5.
    if (bounded != Value()) ChangeValue(ValueProperty(), bounded);
}

}  // namespace veltramond::ui
