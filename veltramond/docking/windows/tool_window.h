#pragma once

#include "veltramond/docking/windows/docking_window.h"

namespace veltramond::docking {

/// A pane beside the documents: docked at a side, hidden at an edge, floating, or a tab among others. Closed ones stay with
/// the dock site, and open again where they were.
class ToolWindow : public DockingWindow {
    CLASS(ToolWindow, DockingWindow)
public:
    explicit ToolWindow(bool isContainerForItem = false);
    /// Made and registered.
    static Ref<ToolWindow> Create(const Ref<docking::DockSite>& dockSite, std::optional<std::u16string> serializationId = {},
                                  std::optional<std::u16string> title = {}, Ref<platform::ImageSource> imageSource = nullptr,
                                  const Value& content = {});

    PROPERTY(std::optional<bool>, CanAutoHide)
    PROPERTY(std::optional<bool>, CanBecomeDocument)
    PROPERTY(std::optional<bool>, HasOptionsButton)
    PROPERTY(std::optional<bool>, HasTitleBar)
    READ_ONLY_PROPERTY(bool, CanAutoHideResolved)
    READ_ONLY_PROPERTY(bool, HasOptionsButtonResolved)
    READ_ONLY_PROPERTY(bool, HasTitleBarResolved)
    PROPERTY(Size, ContainerAutoHideSize)
    Size ContainerAutoHideSizeResolved() const;
    PROPERTY(Side, DefaultDockSide)
    PROPERTY(bool, IsAutoHidePopupOpen)
    PROPERTY(Ref<platform::DataTemplate>, AutoHideTabContextContentTemplate)
    PROPERTY(Ref<platform::DataTemplate>, ToolWindowContainerTabContextContentTemplate)
    PROPERTY(Ref<platform::DataTemplate>, ToolWindowContainerTitleBarContextContentTemplate)

    /// Back to where it was docked last.
    void Dock();
    void Dock(const Ref<IDockTarget>& target, Side side);
    /// As a tab beside those of the target.
    void Attach(const Ref<IDockTarget>& target);
    void AutoHide(std::optional<Side> side = std::nullopt);
    using DockingWindow::Float;
    void Float(std::optional<Point> location, std::optional<Size> size) override;
    /// The side where it stands now.
    std::optional<Side> GetCurrentSide() const;
    std::u16string ToString() const override;

    const Ref<ui::DelegateCommand>& AutoHideCommand() const { return autoHideCommand; }
    const Ref<ui::DelegateCommand>& DockCommand() const { return dockCommand; }

    // For the rest of the library
    Ref<ToolWindowContainer> ParentToolWindowContainer() const;
    std::optional<Side> AutoHideSide() const;
    void UpdateCommands() override;

protected:
    void OnConstructed() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnStateChanged(DockingWindowState oldValue, DockingWindowState newValue) override;
    const std::vector<ResolvedSetting>& ResolvedSettings() const override;

private:
    bool CanExecuteAutoHide() const;
    bool CanExecuteDock() const;
    void ExecuteAutoHide();
    void ExecuteDock();

    Ref<ui::DelegateCommand> autoHideCommand;
    Ref<ui::DelegateCommand> dockCommand;
};

}  // namespace veltramond::docking
