#pragma once

#include "docking/frames/window_control.h"
#include "docking/layout/hierarchy.h"
#include "platform/controls/items_control.h"

namespace veltramond::docking {

/// The frame of one document among standard MDI windows. Tells its host when its state changes.
class StandardMdiWindowControl : public WindowControl, public virtual IMdiContainer {
    CLASS(StandardMdiWindowControl, WindowControl)
public:
    /// How far above the lower edge a minimized window stands.
    PROPERTY(double, MinimizedOffset)
};

/// The canvas of a standard MDI host: its items are the documents.
class StandardMdiItemsControl : public platform::ItemsControl {
    CLASS(StandardMdiItemsControl, platform::ItemsControl)
protected:
    Ref<platform::UIElement> GetContainerForItemOverride() const override;
};

}  // namespace veltramond::docking
