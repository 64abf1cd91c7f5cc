#pragma once

#include "veltramond/platform/properties/property.h"
#include "veltramond/ui/names.h"

#include <optional>

namespace veltramond::ui {

/// Lets elements paint nothing outside their own box: ClipToBoundsBehavior::SetClipToBounds(*panel, true). The clip follows
/// the element's size.
class ClipToBoundsBehavior : public Object {
    CLASS(ClipToBoundsBehavior, Object)
public:
    ATTACHED_PROPERTY(bool, ClipToBounds)
    /// For controls that must decide for a while, whatever was asked for.
    ATTACHED_PROPERTY(std::optional<bool>, ClipToBoundsOverride)
    static bool GetClipToBoundsEffective(const platform::DependencyObject& element);

private:
    static void OnClipToBoundsChanged(platform::DependencyObject& object);
};

}  // namespace veltramond::ui
