/*
 * Tests whether a value can be read as a number in the current culture and lies within two bounds.
 */
#include "veltramond/ui/data/validation_helper.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"

#include <cmath>

namespace veltramond::ui {

bool ValidationHelper::ValidateDoubleIsBetweenInclusive(const Value& value, double minimum, double maximum, bool allowNaN) {
    auto number = base::ReadDouble(value, base::Culture::Current());
    if (!number) return false;
    // NaN is asked for first, because each comparison with it is false and would refuse it even
    // where it is allowed.
    return std::isnan(*number) ? allowNaN : minimum <= *number && *number <= maximum;
}

}  // namespace veltramond::ui
