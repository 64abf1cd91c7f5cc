#pragma once

#include "veltramond/docking/docking_types.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/ui/controls/oriented_element.h"

namespace veltramond::platform {
class Storyboard;
}

namespace veltramond::docking {

class AutoHideContainerSplitter;

/// Lets one auto-hidden container slide in from its side, over the content of its dock host, which owns it. A splitter at
/// the inner edge resizes it.
class AutoHidePopupPanel : public platform::Panel, public ui::IOrientedElement {
    CLASS(AutoHidePopupPanel, platform::Panel)
public:
    /// How near to the other edge the panel may come.
    static constexpr double AutoHideDragPadding = 15;

    explicit AutoHidePopupPanel(DockHost& dockHost);

    DockHost& GetDockHost() const { return dockHost; }
    const Ref<docking::ToolWindowContainer>& ToolWindowContainer() const { return container; }
    /// Null lets go of it.
    void SetToolWindowContainer(const Ref<docking::ToolWindowContainer>& value);
    docking::Side Side() const { return side; }
    void SetSide(docking::Side value);
    platform::Orientation Orientation() const override { return OrientationOf(side); }

    void NotifyContainerResized();
    /// At once where the opening begins.
    void PrepareForOpenAnimation();
    void StartOpenAnimation();
    /// When it is over, the dock host closes the popup.
    void StartCloseAnimation();

protected:
    void OnConstructed() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;
    void OnRender(platform::DrawingSession& session) override;
    Rect RenderBounds() const override;

private:
    void Animate(bool isOpening, double milliseconds);

    DockHost& dockHost;
    docking::Side side = docking::Side::Right;
    Ref<docking::ToolWindowContainer> container;
    Ref<AutoHideContainerSplitter> splitter;
    Ref<platform::Storyboard> animation;
    Subscription closed;  // while the panel is closing
};

}  // namespace veltramond::docking
