#pragma once

#include "veltramond/platform/properties/property.h"

#include <utility>

namespace veltramond::platform {

/// Stands in a visual state, and puts it in force as long as the trigger is active. Subclasses decide when; at first it is
/// not.
class StateTriggerBase : public DependencyObject {
    CLASS(StateTriggerBase, DependencyObject)
public:
    bool IsActive() const { return isActive; }
    Event<StateTriggerBase&, std::nullptr_t>& IsActiveChanged() { return isActiveChanged; }

protected:
    void SetActive(bool value) {
        if (std::exchange(isActive, value) != value) isActiveChanged.Raise(*this, nullptr);
    }

private:
    bool isActive = false;
    Event<StateTriggerBase&, std::nullptr_t> isActiveChanged;
};

}  // namespace veltramond::platform
