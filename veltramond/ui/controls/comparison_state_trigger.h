#pragma once

#include "veltramond/platform/markup/state_trigger.h"
#include "veltramond/ui/names.h"

namespace veltramond::ui {

/// Puts its visual state in force while a value equals another. An enumeration's value also equals its number.
class ComparisonStateTrigger : public platform::StateTriggerBase {
    CLASS(ComparisonStateTrigger, platform::StateTriggerBase)
public:
    using DependencyObject::SetValue;
    PROPERTY(base::Value, Value)
    PROPERTY(base::Value, ComparisonValue)

private:
    void Compare();
};

}  // namespace veltramond::ui
