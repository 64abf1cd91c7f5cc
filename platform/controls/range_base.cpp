/*
 * Pulls Value back between the limits when it or one of them changes, and raises ValueChanged only
 * if the number that results differs from the last one told.
 */
#include "platform/controls/range_base.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {

DEFINE_PROPERTY(RangeBase, Minimum, 0.0, Affects::Nothing, &RangeBase::Limit)
DEFINE_PROPERTY(RangeBase, Maximum, 1.0, Affects::Nothing, &RangeBase::Limit)
DEFINE_PROPERTY(RangeBase, SmallChange, 0.1)
DEFINE_PROPERTY(RangeBase, LargeChange, 1.0)
DEFINE_PROPERTY(RangeBase, Value, 0.0, Affects::Nothing, &RangeBase::Limit)

void RangeBase::Limit() {
    // Minimum wins where the limits cross: with 5 and 1, a Value of 3 becomes 5.
    double limited = std::max(Minimum(), std::min(Value(), Maximum()));
    if (limited != Value()) return SetValue(limited);  // comes here again
    if (std::exchange(lastValue, limited) != limited) valueChanged.Raise(*this, limited);
}

}  // namespace veltramond::platform
