#pragma once

#include "docking/docking_types.h"
#include "platform/elements/grid.h"

namespace veltramond::docking {

/// Lets one auto-hidden container slide in from its side, over the content of its dock host, which owns it.
class AutoHidePopupPanel : public platform::Grid {
    CLASS(AutoHidePopupPanel, platform::Grid)
public:
    /// How near to the other edge the panel may come.
    static constexpr double AutoHideDragPadding = 15;

    explicit AutoHidePopupPanel(DockHost& dockHost);

    Ref<docking::ToolWindowContainer> ToolWindowContainer() const;
    /// Null lets go of it.
    void SetToolWindowContainer(const Ref<docking::ToolWindowContainer>& value);
    docking::Side Side() const { return side; }
    void SetSide(docking::Side value);

    void NotifyContainerResized();
    /// At once where the opening begins.
    void PrepareForOpenAnimation();
    void StartOpenAnimation();
    /// When it is over, the dock host closes the popup.
    void StartCloseAnimation();

private:
    DockHost& dockHost;
    docking::Side side = docking::Side::Right;
};

}  // namespace veltramond::docking
