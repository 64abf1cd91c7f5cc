/*
 * Declares the MDI host that lets documents overlap freely. It keeps them in its own collection,
 * while a template part displays them. The overrides of MdiHostBase let the rest of the library
 * add, remove, raise and arrange documents without knowing the kind of host, and the four commands
 * pair with the four methods for the primary window.
 */
#pragma once

#include "docking/layout/mdi_host.h"
#include "docking/windows/window_collections.h"

namespace veltramond::docking {

/// Documents as windows on a canvas. Template part: "PART_ItemsControl". Visual states: "ScrollingEnabled",
/// "ScrollingDisabled".
class StandardMdiHost : public MdiHostBase {
    CLASS(StandardMdiHost, MdiHostBase)
public:
    StandardMdiHost();

    PROPERTY(bool, AreWindowsMaximized)
    PROPERTY(bool, AreMaximizedWindowFramesVisible)
    PROPERTY(bool, CanWindowsMaximize)
    PROPERTY(bool, CanWindowsMinimize)
    PROPERTY(bool, IsAutoCascadeEnabled)
    PROPERTY(bool, IsScrollingEnabled)
    /// Whether the template shows the caption buttons that maximized windows lack.
    READ_ONLY_PROPERTY(bool, IsExternalMaximizedUIRequired)

    /// Not in the order in which they lie above each other.
    DockingWindowCollection& Windows() { return windows; }
    void ArrangeMinimizedWindows();
    void ClosePrimaryWindow();
    void MaximizePrimaryWindow();
    void MinimizePrimaryWindow();
    void RestorePrimaryWindow();
    const Ref<ui::DelegateCommand>& ClosePrimaryWindowCommand() const { return closePrimaryWindowCommand; }
    const Ref<ui::DelegateCommand>& MaximizePrimaryWindowCommand() const { return maximizePrimaryWindowCommand; }
    const Ref<ui::DelegateCommand>& MinimizePrimaryWindowCommand() const { return minimizePrimaryWindowCommand; }
    const Ref<ui::DelegateCommand>& RestorePrimaryWindowCommand() const { return restorePrimaryWindowCommand; }

    // For the rest of the library
    std::vector<Ref<StandardMdiWindowControl>> GetMdiWindows() const;
    int GetNextZIndex(const DockingWindow* dockingWindowToIgnore) const;
    Size GetCanvasSize() const;
    void NotifyWindowStateChanged(const Ref<DockingWindow>& window);

    // Fixed for the class, so a change to another kind means another host object.
    MdiKind Kind() const override { return MdiKind::Standard; }
    std::vector<Ref<DockingWindow>> GetDocuments() const override;
    void AddRange(const std::vector<Ref<DockingWindow>>& added) override;
    void Remove(const Ref<DockingWindow>& window, bool leaveBreadcrumb) override;
    bool BringToFront(const Ref<DockingWindow>& window) override;
    int GetIndexInContainer(const DockingWindow& window) const override;
    Ref<IDockTarget> GetDefaultDockTarget() override;
    bool RestoreToDefaultLocation(const Ref<DockingWindow>& window) override;
    // Cascading and tiling are offered whatever the number of windows, so both have to cope with
    // an empty host.
    bool CanCascade() const override { return true; }
    bool CanTile() const override { return true; }
    void Cascade() override;
    void TileHorizontally() override;
    void TileVertically() override;
    // Being const, this cannot move windows out of this host's own collection; the caller gets an
    // owning reference to the result.
    Ref<IMdiHost> CloneForFloatingDockHost() const override;
    void DetachFromPrimaryDockHost() override;

    std::vector<Ref<IHierarchyNode>> ChildNodes() const override;
    // Only the count matters here, not the state of the windows.
    bool ContainsDockingWindows() const override { return windows.Count() > 0; }
    // A docked size is dropped on purpose. Together with the limits below, from a default size up
    // to infinity in both directions, this means that the host asks for no particular size.
    void SetDockedSize(Size) override {}
    Size MinSize() const override { return {}; }
    Size MaxSize() const override { return {platform::Infinity, platform::Infinity}; }
    bool HasDockGuides() const override { return true; }
    bool RequiresReverseOrderInsertion() const override { return true; }

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnPrimaryWindowChanged(const Ref<DockingWindow>& oldValue, const Ref<DockingWindow>& newValue) override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

private:
    // Windows() hands this out as a mutable reference, so it can change without AddRange() or
    // Remove() being called. ContainsDockingWindows() answers from it and therefore does not
    // depend on the template.
    DockingWindowCollection windows;
    // Null at first. A control exists before its template is applied, and a template may lack the
    // part, so it has to be checked before use.
    Ref<StandardMdiItemsControl> itemsControl;
    // Kept per host, and 0 in a new one.
    int cascadeInsertionIndex = 0;
    // The getters return references to these members; whoever needs a command for longer than the
    // host lives must copy the Ref.
    Ref<ui::DelegateCommand> closePrimaryWindowCommand;
    Ref<ui::DelegateCommand> maximizePrimaryWindowCommand;
    Ref<ui::DelegateCommand> minimizePrimaryWindowCommand;
    Ref<ui::DelegateCommand> restorePrimaryWindowCommand;
};

}  // namespace veltramond::docking
