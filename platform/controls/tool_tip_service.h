#pragma once

#include "platform/controls/placement_mode.h"
#include "platform/properties/property.h"

namespace veltramond::platform {

/// Gives elements their tool tips: a text, any other content, or a whole ToolTip. ClearValue or null takes it away.
class ToolTipService : public Object {
    CLASS(ToolTipService, Object)
public:
    ATTACHED_PROPERTY(Value, ToolTip)
    ATTACHED_PROPERTY(PlacementMode, Placement)
    /// Closes the tip that is open, or about to: whoever presses something knows what it is.
    static void Dismiss();

private:
    static void OnToolTipChanged(DependencyObject& object);
};

}  // namespace veltramond::platform
