#pragma once

#include "veltramond/platform/properties/property.h"

#include <string>

namespace veltramond::platform {

/// What an element tells assistive programs when its class does not know better. Set on any element, also in markup:
/// AutomationProperties.Name="Find next".
class AutomationProperties : public Object {
    CLASS(AutomationProperties, Object)
public:
    /// For what shows no text: a button with a picture.
    ATTACHED_PROPERTY(std::u16string, Name)
    /// Without one, the element's own name counts.
    ATTACHED_PROPERTY(std::u16string, AutomationId)
    ATTACHED_PROPERTY(std::u16string, HelpText)
    ATTACHED_PROPERTY(std::u16string, ItemStatus)
};

}  // namespace veltramond::platform
