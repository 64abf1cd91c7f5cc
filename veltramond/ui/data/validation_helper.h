#pragma once

#include "veltramond/ui/names.h"

namespace veltramond::ui {

/// Tests for values that properties accept. Texts and other numbers count as what they say.
class ValidationHelper {
public:
    static bool ValidateDoubleIsBetweenInclusive(const Value& value, double minimum, double maximum, bool allowNaN);
    /// From 0 to 1.
    static bool ValidateDoubleIsPercentage(const Value& value) {
        return ValidateDoubleIsBetweenInclusive(value, 0, 1, false);
    }
};

}  // namespace veltramond::ui
