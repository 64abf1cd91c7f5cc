#pragma once

#include "veltramond/docking/layout/mdi_host.h"
#include "veltramond/docking/windows/window_collections.h"

#include <map>

namespace veltramond::docking {

/// Documents as windows on a canvas. Template part: "PART_ItemsControl". Visual states: "ScrollingEnabled",
/// "ScrollingDisabled".
///
/// Each document keeps its own bounds and its own state; the host places the frames by them. Documents that have no frame
/// yet belong to the host itself.
class StandardMdiHost : public MdiHostBase, public virtual IMdiContainer {
    CLASS(StandardMdiHost, MdiHostBase)
public:
    StandardMdiHost();
    ~StandardMdiHost() override;

    /// Whoever is brought to the front is maximized, too.
    PROPERTY(bool, AreWindowsMaximized)
    PROPERTY(bool, AreMaximizedWindowFramesVisible)
    PROPERTY(bool, CanWindowsMaximize)
    PROPERTY(bool, CanWindowsMinimize)
    PROPERTY(bool, IsAutoCascadeEnabled)
    PROPERTY(bool, IsScrollingEnabled)
    /// Whether the template shows the caption buttons that maximized windows lack.
    READ_ONLY_PROPERTY(bool, IsExternalMaximizedUIRequired)

    /// Not in the order in which they lie above each other.
    DockingWindowCollection& Windows() { return *windows; }
    const DockingWindowCollection& Windows() const { return *windows; }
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
    /// A frame that has just been made only shows what its window is already.
    void NotifyWindowStateChanged(const Ref<DockingWindow>& window, bool isFrameNew = false);

    MdiKind Kind() const override { return MdiKind::Standard; }
    std::vector<Ref<DockingWindow>> GetDocuments() const override { return GetWindows(); }
    void AddRange(const std::vector<Ref<DockingWindow>>& added) override;
    void Remove(const Ref<DockingWindow>& window, bool leaveBreadcrumb) override;
    bool BringToFront(const Ref<DockingWindow>& window) override;
    int GetIndexInContainer(const DockingWindow& window) const override;
    Ref<IDockTarget> GetDefaultDockTarget() override;
    bool RestoreToDefaultLocation(const Ref<DockingWindow>& window) override;
    bool CanCascade() const override { return true; }
    bool CanTile() const override { return true; }
    void Cascade() override;
    void TileHorizontally() override { Tile(platform::Orientation::Horizontal); }
    void TileVertically() override { Tile(platform::Orientation::Vertical); }
    Ref<IMdiHost> CloneForFloatingDockHost() const override;
    void DetachFromPrimaryDockHost() override;

    std::vector<Ref<IHierarchyNode>> ChildNodes() const override;
    bool ContainsDockingWindows() const override { return windows->Count() > 0; }
    void SetDockedSize(Size) override {}
    Size MinSize() const override { return {}; }
    Size MaxSize() const override { return {platform::Infinity, platform::Infinity}; }
    bool HasDockGuides() const override { return true; }
    bool RequiresReverseOrderInsertion() const override { return true; }

    // As the container of documents without a frame
    docking::DockHost* GetDockHost() const override { return MdiHostBase::GetDockHost(); }
    bool IsActive() const override { return false; }
    void UpdateIsActive() override {}
    Ref<DockingWindow> SelectedWindow() const override { return PrimaryWindow(); }
    void SelectWindow(const Ref<DockingWindow>& window) override;
    std::vector<Ref<DockingWindow>> GetWindows() const override { return {windows->begin(), windows->end()}; }
    bool RemoveWindow(const DockingWindow& window) override;
    bool IsWrapper() const override { return true; }
    IMdiHost* GetMdiHost() const override { return const_cast<StandardMdiHost*>(this); }

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnPrimaryWindowChanged(const Ref<DockingWindow>& oldValue, const Ref<DockingWindow>& newValue) override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

private:
    void OnWindowsChanged();
    void OnWindowAdded(const Ref<DockingWindow>& window);
    void OnLoaded();
    void OnSizeChanged();
    void AreWindowsMaximizedHasChanged();
    void OnPermissionChanged();
    void UpdateIsExternalMaximizedUIRequired();
    void UpdateVisualState(bool useTransitions);

    Ref<StandardMdiWindowControl> FrameOf(const DockingWindow& window) const;
    std::vector<Ref<DockingWindow>> WindowsIn(WindowState state) const;
    void Cascade(std::vector<Ref<DockingWindow>> cascaded, bool canSizeToContent);
    /// Where the next window of a cascade goes.
    Rect NextCascadeBounds(const DockingWindow& window, bool canSizeToContent);
    void Tile(platform::Orientation orientation);
    /// Answers how much room is left above them.
    double PlaceMinimizedWindows();
    Rect GetMinimizedBounds(const DockingWindow& window, const StandardMdiWindowControl& frame) const;
    void FocusTopMostWindow();

    Ref<DockingWindowCollection> windows;
    std::vector<Ref<DockingWindow>> knownWindows;
    /// They have a place in a cascade, but nobody knew yet how much room there is.
    std::map<Ref<DockingWindow>, Rect> roughlyPlaced;
    Subscription loaded;
    Ref<StandardMdiItemsControl> itemsControl;
    Subscription canvasSizeChanged;
    int cascadeInsertionIndex = 0;
    bool isLoaded = false;
    Ref<ui::DelegateCommand> closePrimaryWindowCommand;
    Ref<ui::DelegateCommand> maximizePrimaryWindowCommand;
    Ref<ui::DelegateCommand> minimizePrimaryWindowCommand;
    Ref<ui::DelegateCommand> restorePrimaryWindowCommand;
};

}  // namespace veltramond::docking
