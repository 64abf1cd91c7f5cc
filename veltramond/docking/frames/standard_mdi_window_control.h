#pragma once

#include "veltramond/docking/frames/window_control.h"
#include "veltramond/docking/layout/hierarchy.h"
#include "veltramond/platform/controls/items_control.h"
#include "veltramond/platform/elements/panel.h"

namespace veltramond::docking {

/// The frame of one document among standard MDI windows: its content is the document, which it stands for in the layout. The
/// host places it when its state changes.
class StandardMdiWindowControl : public WindowControl, public virtual IMdiContainer {
    CLASS(StandardMdiWindowControl, WindowControl)
public:
    /// Null when the content is something else.
    Ref<DockingWindow> GetDockingWindow() const;
    DockSite* GetDockSite() const;

    // For the host
    Ref<StandardMdiHost> GetStandardMdiHost() const { return host.lock(); }
    void SetStandardMdiHost(const Ref<StandardMdiHost>& value) { host = value; }
    /// How far above the host's lower edge a minimized window stands.
    double MinimizedOffset() const { return minimizedOffset; }
    void SetMinimizedOffset(double value) { minimizedOffset = value; }

    DockHost* GetDockHost() const override;
    bool IsActive() const override { return WindowControl::IsActive(); }
    void UpdateIsActive() override;
    Ref<DockingWindow> SelectedWindow() const override;
    void SelectWindow(const Ref<DockingWindow>& window) override;
    std::vector<Ref<DockingWindow>> GetWindows() const override;
    bool RemoveWindow(const DockingWindow& window) override;
    bool IsWrapper() const override { return true; }
    IMdiHost* GetMdiHost() const override;

    Rect GetAdjustedBounds(const Rect& bounds, ResizeOperation operation) const override;

protected:
    bool AreWindowStateBoundsChangedWithExternalLogic() const override { return true; }
    void OnActivated() override;
    void OnClosed() override;
    void OnContentChanged(const Value& oldContent, const Value& newContent) override;
    void OnLocationChanged() override;
    void OnStateChanged() override;
    void OnTitleBarMenuOpening(DockingMenuEventArgs& arguments) override;

private:
    WeakRef<StandardMdiHost> host;
    double minimizedOffset = 0;
};

/// The windows of a standard MDI host: its items are the documents, each of which gets a frame.
class StandardMdiItemsControl : public platform::ItemsControl {
    CLASS(StandardMdiItemsControl, platform::ItemsControl)
protected:
    bool IsItemItsOwnContainerOverride(const Value& item) const override;
    Ref<platform::UIElement> GetContainerForItemOverride() const override;
    void PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) override;
    void ClearContainerForItemOverride(platform::UIElement& container, const Value& item) override;
};

/// Puts each frame where it wants to be, and is large enough for all that are not maximized.
class StandardMdiPanel : public platform::Panel {
    CLASS(StandardMdiPanel, platform::Panel)
protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;
};

}  // namespace veltramond::docking
