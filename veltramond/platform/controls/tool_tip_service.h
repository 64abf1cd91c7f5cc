#pragma once

#include "veltramond/platform/controls/placement_mode.h"
#include "veltramond/platform/properties/property.h"

namespace veltramond::platform {

/// Gives elements their tool tips: a text, any other content, or a whole ToolTip. ClearValue or null takes it away.
class ToolTipService : public Object {
    CLASS(ToolTipService, Object)
public:
    ATTACHED_PROPERTY(Value, ToolTip)
    ATTACHED_PROPERTY(PlacementMode, Placement)
    /// Closes the tip that is open, or about to: whoever presses something knows what it is.
    static void Dismiss();

    /// While one exists, elements come to the pointer and not the pointer to them. It has to move before their tips open.
    class Rest {
    public:
        Rest() { ++count; }
        ~Rest() { --count; }
        Rest(const Rest&) = delete;
        static bool IsOn() { return count > 0; }

    private:
        static inline int count = 0;
    };

private:
    static void OnToolTipChanged(DependencyObject& object);
};

}  // namespace veltramond::platform
