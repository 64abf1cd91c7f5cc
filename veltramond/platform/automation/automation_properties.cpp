/*
 * Defines the attached texts that describe an element to assistive programs; each is empty until
 * it is set.
 */
#include "veltramond/platform/automation/automation_properties.h"

namespace veltramond::platform {

DEFINE_ATTACHED_PROPERTY(AutomationProperties, Name, {})
DEFINE_ATTACHED_PROPERTY(AutomationProperties, AutomationId, {})
DEFINE_ATTACHED_PROPERTY(AutomationProperties, HelpText, {})
DEFINE_ATTACHED_PROPERTY(AutomationProperties, ItemStatus, {})

}  // namespace veltramond::platform
