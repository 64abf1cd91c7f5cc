/*
 * Compares both values anew when either changes, and is active while they count as equal.
 */
#include "veltramond/ui/controls/comparison_state_trigger.h"

namespace veltramond::ui {

DEFINE_PROPERTY(ComparisonStateTrigger, Value, nullptr, platform::Affects::Nothing, &ComparisonStateTrigger::Compare)
DEFINE_PROPERTY(ComparisonStateTrigger, ComparisonValue, nullptr, platform::Affects::Nothing,
                &ComparisonStateTrigger::Compare)

void ComparisonStateTrigger::Compare() {
    base::Value value = Value();
    base::Value other = ComparisonValue();
    // This holds in one direction: a number in Value and a member in ComparisonValue go to the
    // plain comparison.
    bool isMemberAndNumber = value.Type() && value.Type()->IsEnumeration() && other.Is<int>();
    SetActive(isMemberAndNumber ? value.ToInteger() == other.As<int>() : value == other);
}

}  // namespace veltramond::ui
