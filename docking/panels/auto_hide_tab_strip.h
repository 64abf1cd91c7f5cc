#pragma once

#include "docking/docking_types.h"
#include "platform/controls/items_control.h"

namespace veltramond::docking {

/// The tabs of the containers that are hidden at one side of a dock host.
class AutoHideTabStrip : public platform::ItemsControl {
    CLASS(AutoHideTabStrip, platform::ItemsControl)
public:
    PROPERTY(Side, Placement)
    PROPERTY(Ref<platform::DataTemplate>, TabItemTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, TabItemTemplateSelector)

    /// Whether the tabs show the images of their windows has changed.
    void UpdateIsImageVisibleRecursive();
};

}  // namespace veltramond::docking
