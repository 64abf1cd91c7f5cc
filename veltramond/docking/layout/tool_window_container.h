/*
 * Puts a title bar and a set of commands on top of the tabbed base container, which keeps the
 * windows, the selection and the state. The base drives this class through the protected
 * overrides: a change of selection or state makes it call UpdateCommands and then
 * UpdateTitleBarButtonVisibility, and a window is checked by ValidateChildType before it enters
 * the list. The title bar also takes pointer input, where a remembered press location decides
 * whether a drag may begin. Commands, template parts and subscriptions are held by the container
 * itself.
 */
#pragma once

#include "veltramond/docking/layout/window_container_base.h"

namespace veltramond::docking {

/// Tool windows as tabs under one title bar. Template parts, beside the base's: "PART_TitleBar", "PART_OptionsButton".
/// Visual states: "Active", "Inactive"; "Docked", "AutoHide"; "TabStripLeft", …
class ToolWindowContainer : public DockingWindowContainerBase {
    CLASS(ToolWindowContainer, DockingWindowContainerBase)
public:
    // The Has… properties can be set from outside. The Is…Visible ones are read-only, and
    // UpdateTitleBarButtonVisibility is the hook through which the base has them brought up to
    // date.
    PROPERTY(bool, HasCloseButton)
    PROPERTY(bool, HasTitleBarIcon)
    PROPERTY(bool, HasToggleAutoHideButton)
    READ_ONLY_PROPERTY(bool, IsCloseButtonVisible)
    READ_ONLY_PROPERTY(bool, IsMaximizeButtonVisible)
    READ_ONLY_PROPERTY(bool, IsMinimizeButtonVisible)
    READ_ONLY_PROPERTY(bool, IsOptionsButtonVisible)
    READ_ONLY_PROPERTY(bool, IsRestoreButtonVisible)
    READ_ONLY_PROPERTY(bool, IsToggleAutoHideButtonVisible)
    PROPERTY(docking::SingleTabLayoutBehavior, SingleTabLayoutBehavior)
    PROPERTY(double, TitleBarMinHeight)
    PROPERTY(ContextContentAlignment, TitleBarContextContentAlignment)
    PROPERTY(platform::FontFamily, TitleFontFamily)
    PROPERTY(double, TitleFontSize)
    PROPERTY(platform::FontWeight, TitleFontWeight)
    PROPERTY(Ref<const platform::Style>, EmbeddedButtonStyle)
    PROPERTY(Ref<platform::DataTemplate>, CloseButtonContentTemplate)
    PROPERTY(Ref<platform::DataTemplate>, MaximizeButtonContentTemplate)
    PROPERTY(Ref<platform::DataTemplate>, MenuButtonContentTemplate)
    PROPERTY(Ref<platform::DataTemplate>, MinimizeButtonContentTemplate)
    PROPERTY(Ref<platform::DataTemplate>, PinButtonContentTemplate)
    PROPERTY(Ref<platform::DataTemplate>, RestoreButtonContentTemplate)
    PROPERTY(Ref<platform::DataTemplate>, UnpinButtonContentTemplate)

    Ref<ToolWindow> SelectedToolWindow() const;
    void AutoHide(std::optional<Side> side = std::nullopt);
    bool Close();
    void Dock();
    void OpenOptionsMenu(const Ref<platform::FrameworkElement>& placementTarget = nullptr);

    // The accessors hand out references to the members, so a caller that may outlive the container
    // must copy the Ref.
    const Ref<ui::DelegateCommand>& AutoHideCommand() const { return autoHideCommand; }
    const Ref<ui::DelegateCommand>& CloseCommand() const { return closeCommand; }
    const Ref<ui::DelegateCommand>& DockCommand() const { return dockCommand; }
    const Ref<ui::DelegateCommand>& MaximizeCommand() const { return maximizeCommand; }
    const Ref<ui::DelegateCommand>& MinimizeCommand() const { return minimizeCommand; }
    const Ref<ui::DelegateCommand>& RestoreCommand() const { return restoreCommand; }
    const Ref<ui::DelegateCommand>& ToggleAutoHideCommand() const { return toggleAutoHideCommand; }
    const Ref<ui::DelegateCommand>& OpenOptionsMenuCommand() const { return openOptionsMenuCommand; }

    // For the rest of the library
    Size AutoHideSize() const;
    void SetAutoHideSize(Size value);
    std::optional<Side> AutoHideSide() const;
    bool OpenContextMenu(const ui::InputPointerButtonEventArgs& arguments);

    // Counts containers, not windows: with three tool windows the answer is still 1, and it is 0
    // when ContainsDockingWindows is false.
    int GetVisibleToolWindowContainerCount() const override { return ContainsDockingWindows() ? 1 : 0; }
    // The side is ignored, because all windows here share the one state of the container.
    DockingWindowState GetState(std::optional<Side>) const override { return State(); }
    bool HasDockGuides() const override { return true; }
    bool SupportsAttach(const docking::DockHost* draggedDockHost) const override;
    bool SupportsInnerSideDock(const docking::DockHost* draggedDockHost) const override;
    bool SupportsOuterSideDock(const docking::DockHost*) const override { return false; }
    bool IsOverTitleBar(Point point) const override;

protected:
    void OnConstructed() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnApplyTemplate() override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    // The base has already stored the new site in dockSite when it calls this. Either argument can
    // be null.
    void OnDockSiteChanged(docking::DockSite* oldValue, docking::DockSite* newValue) override;
    void OnTabControlMenuOpening(AdvancedTabControlMenuEventArgs& arguments) override;
    void UpdateCommands() override;
    // Called when the dock host changes and again when a template is applied, so it must also work
    // while there is no dock host.
    void UpdateDockingWindowStates() override;
    void UpdateIsTabStripVisible() override;
    void UpdateTitleBarButtonVisibility() override;
    void UpdateVisualState(bool useTransitions) override;
    // Returns nothing, so throwing is its way to refuse. It runs before the list changes, and a
    // refused window therefore leaves the list as it was.
    void ValidateChildType(const DockingWindow& window) const override;

private:
    bool CanAutoHide() const;
    bool CanDock() const;
    void ExecuteAutoHide();
    void ExecuteDock();
    void ExecuteToggleAutoHide();
    void SetFloatingWindowState(WindowState value);
    // Takes a member function as the test, and returns owning references, so the result stays
    // valid while the windows in it are moved or closed.
    std::vector<Ref<ToolWindow>> ToolWindowsThat(bool (ToolWindow::*may)() const) const;

    void OnPointerPressedOver(const ui::InputPointerButtonEventArgs& arguments);
    void OnPointerMovedOver(const ui::InputPointerEventArgs& arguments);
    void OnPointerReleasedOver(const ui::InputPointerButtonEventArgs& arguments);
    void OnDoubleTappedOver(const ui::InputDoubleTappedEventArgs& arguments);
    /// Whether the whole floating window moves with this title bar.
    bool MovesDockHost() const;
    void DragMove(Point delta, const ui::InputPointerEventArgs& sourceEventArgs);

    std::unique_ptr<ui::InputAdapter> adapter;
    // Separate from the base's list of the same name. Declared after the adapter, so these
    // subscriptions end before the adapter is destroyed.
    std::vector<Subscription> subscriptions;
    // Both parts are null until a template has supplied them.
    Ref<platform::FrameworkElement> titleBar;
    Ref<platform::FrameworkElement> optionsButton;
    /// Where the title bar was pressed, as long as a drag may begin there.
    std::optional<Point> titleBarPointerDownLocation;
    Ref<ui::DelegateCommand> autoHideCommand;
    Ref<ui::DelegateCommand> closeCommand;
    Ref<ui::DelegateCommand> dockCommand;
    Ref<ui::DelegateCommand> maximizeCommand;
    Ref<ui::DelegateCommand> minimizeCommand;
    Ref<ui::DelegateCommand> restoreCommand;
    Ref<ui::DelegateCommand> toggleAutoHideCommand;
    Ref<ui::DelegateCommand> openOptionsMenuCommand;
};

}  // namespace veltramond::docking
