#pragma once

#include "veltramond/docking/layout/mdi_host.h"
#include "veltramond/docking/windows/window_collections.h"

namespace veltramond::docking {

struct DockHostDragMoveRequestedEventArgs {
    Point dragDelta;
    // Borrowed, not owned. A handler should read it during the call and not keep the pointer,
    // since nothing here prolongs the life of the event.
    const ui::InputPointerEventArgs* sourceEventArgs;
};

/// The root of one tree of windows: the dock site's own, or a floating one. Around the tree stand the tabs of auto-hidden
/// windows, which slide in over it.
///
/// Template parts: "PART_ContentHost", "PART_AutoHideLeftTabStrip" and those of the other sides. It never changes its tree
/// itself: a LayoutChangeProcessor does, and the host reacts when that is done.
class DockHost : public LayoutControl<platform::Control>, public virtual IDragDockTarget, public virtual IHierarchyNode {
    CLASS(DockHost, platform::Control)
public:
    ~DockHost() override;

    PROPERTY(Ref<platform::FrameworkElement>, Child)
    PROPERTY(double, SplitterSize)
    PROPERTY(base::Guid, UniqueId)
    READ_ONLY_PROPERTY(std::u16string, Title)
    READ_ONLY_PROPERTY(Ref<platform::ImageSource>, Icon)
    PROPERTY(Ref<platform::DataTemplate>, AutoHideTabItemTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, AutoHideTabItemTemplateSelector)
    docking::DockSite* GetDockSite() const override { return dockSite; }
    Ref<docking::Workspace> Workspace() const { return workspace; }
    Ref<MdiHostBase> MdiHost() const;

    // Auto-hidden windows
    ToolWindowContainerCollection& AutoHideContainers(Side side) { return *autoHideContainers[static_cast<size_t>(side)]; }
    // Same lookup for a const host. The side is used directly as an index into an array of four,
    // so its numeric value must lie from 0 to 3, and the entry must have been filled, since it is
    // dereferenced without a test.
    const ToolWindowContainerCollection& AutoHideContainers(Side side) const {
        return *autoHideContainers[static_cast<size_t>(side)];
    }
    /// The window that has slid in; null when none has.
    READ_ONLY_PROPERTY(Ref<ToolWindow>, AutoHidePopupToolWindow)
    bool IsAutoHidePopupOpen() const { return AutoHidePopupToolWindow() != nullptr; }
    void CloseAutoHidePopup(bool closeImmediately, bool blurFocus);

    // For the rest of the library
    READ_ONLY_PROPERTY(DockHostLayoutKind, LayoutKind)
    bool HoldsToolWindowsOnly() const {
        // The answer comes from LayoutKind and not from a walk through the tree, so after a change
        // of the tree it is only right once UpdateLayoutKind has run.
        return LayoutKind() == DockHostLayoutKind::SingleToolWindowContainer ||
               LayoutKind() == DockHostLayoutKind::ToolWindowInnerFill;
    }
    void SetDockSite(docking::DockSite* value);
    void SetWorkspace(const Ref<docking::Workspace>& value);
    Ref<IMdiHost> MdiHostInternal() const;
    void SetMdiHostInternal(const Ref<IMdiHost>& value);

    bool IsPrimaryDockHost() const;
    bool IsFloatingDockHost() const;
    /// With nothing but tool windows: they go back into the dock site when somebody docks them, and cannot be auto-hidden.
    bool IsMerelyFloating() const { return IsFloatingDockHost() && !workspace; }
    bool IsFloatingInWindow() const;
    bool IsOpen() const;
    bool IsEmpty() const;
    bool CanClose() const;
    bool CanMinimize() const;
    bool RequiresTitleBar() const;
    int GetVisibleToolWindowContainerCount(bool includeAutoHiddenContainers = false) const;

    bool OpenAutoHidePopup(const Ref<ToolWindow>& toolWindow);
    std::optional<Side> GetSideForAutoHideToolWindowContainer(const ToolWindowContainer* container) const;
    std::vector<Ref<ToolWindowContainer>> GetAllAutoHideToolWindowContainers() const;
    bool HasVisibleAutoHideToolWindows() const;
    std::vector<Ref<AutoHideTabStrip>> AllAutoHideTabStrips() const;
    // This getter and ContentHost return a reference to the member, which starts out null. Copy
    // the Ref if the element must stay alive after the member changes.
    const Ref<docking::AutoHidePopupPanel>& AutoHidePopupPanel() const { return autoHidePopupPanel; }
    const Ref<platform::Panel>& ContentHost() const { return contentHost; }

    /// Answers whether it changed.
    bool UpdateLayoutKind();
    void UpdateSizeRestriction();
    void UpdateTitleAndIcon();
    void UpdateAllToolWindowCommands();
    bool IsInLayoutChange() const { return isInLayoutChange; }
    // A plain flag and not a counter. If two changes are nested, the false set by the inner one
    // also ends the state for the outer one, so code that nests must restore the value it found.
    void SetIsInLayoutChange(bool value) { isInLayoutChange = value; }
    bool IgnoresChildDockHostClearing() const { return ignoresChildDockHostClearing; }
    void SetIgnoresChildDockHostClearing(bool value) { ignoresChildDockHostClearing = value; }
    base::DateTime LastFocusedDateTime() const { return lastFocusedDateTime; }
    void SetLastFocusedDateTime(base::DateTime value) { lastFocusedDateTime = value; }

    // As a floating window
    const std::optional<Point>& FloatingWindowLocation() const { return floatingWindowLocation; }
    // Stores the value and moves nothing on the screen. An empty optional means that no location
    // is known, which is different from the location 0,0.
    void SetFloatingWindowLocation(std::optional<Point> value) { floatingWindowLocation = value; }
    Size FloatingWindowSize() const { return floatingWindowSize; }
    void SetFloatingWindowSize(Size value) { floatingWindowSize = value; }
    WindowState FloatingWindowState() const { return floatingWindowState; }
    void SetFloatingWindowState(WindowState value);
    Size MinSize() const { return minSize; }
    void ShowFloatingWindow(bool showActivated);
    bool Close(bool forceDestroy);
    void CloseFloatingWindowIfEmpty();
    void DragMove(Point dragDelta, const ui::InputPointerEventArgs* sourceEventArgs);
    void RestoreAllDockingWindowsToPriorLocations(std::optional<DockingWindowState> state = std::nullopt);
    // Null when no source host was set, and also when that host has been destroyed since, so test
    // the result each time.
    Ref<DockHost> DraggedFromDockHost() const { return draggedFromDockHost.lock(); }
    void SetDraggedFromDockHost(const Ref<DockHost>& value) { draggedFromDockHost = value; }
    /// Of the windows before a drag made them float; nothing when no drag did.
    const std::optional<DockingWindowState>& DragToFloatOriginalState() const { return dragToFloatOriginalState; }
    void SetDragToFloatOriginalState(std::optional<DockingWindowState> value) { dragToFloatOriginalState = value; }

    /// What a preview stands for, while the node itself still has its old place.
    using VirtualChildMove = std::function<Ref<IHierarchyNode>(LayoutChangeProcessor&, DockHost* target, bool onlyRemove)>;
    const Ref<IHierarchyNode>& VirtualChild() const { return virtualChild; }
    // Empty when no action was given. Calling an empty std::function throws
    // std::bad_function_call, so test it before the call.
    const VirtualChildMove& VirtualChildMoveAction() const { return virtualChildMoveAction; }
    void SetVirtualChild(Ref<IHierarchyNode> child, VirtualChildMove moveAction);
    // Looks at the child alone. A host that has a move action but no virtual child does not count
    // as transient.
    bool IsTransient() const { return virtualChild != nullptr; }
    bool IsTransientChildInMdi() const;

    using PlainEvent = Event<DockHost&, std::nullptr_t>;
    // The plain events carry no data: a handler gets the host and a null pointer, and reads the
    // new state from the host itself.
    PlainEvent& CanCloseRequeryRequested() { return canCloseRequeryRequested; }
    PlainEvent& Closed() { return closed; }
    PlainEvent& FloatingWindowStateChanged() { return floatingWindowStateChanged; }
    PlainEvent& LayoutKindChanged() { return layoutKindChanged; }
    PlainEvent& SizeRestrictionChanged() { return sizeRestrictionChanged; }
    Event<DockHost&, const DockHostDragMoveRequestedEventArgs&>& DragMoveRequested() { return dragMoveRequested; }

    // The root answers with itself. The cast is needed because a const method sees a const object
    // while the interface hands out a mutable pointer.
    docking::DockHost* GetDockHost() const override { return const_cast<docking::DockHost*>(this); }
    // The side is ignored, so the answer is Docked with or without one, even for a floating host.
    DockingWindowState GetState(std::optional<Side>) const override { return DockingWindowState::Docked; }
    // Guides are offered although attaching and inner docking are both refused below. What remains
    // for a drop is an outer side, and SupportsOuterSideDock decides that for the host being
    // dragged.
    bool HasDockGuides() const override { return true; }
    bool SupportsAttach(const docking::DockHost*) const override { return false; }
    bool SupportsInnerSideDock(const docking::DockHost*) const override { return false; }
    bool SupportsOuterSideDock(const docking::DockHost* draggedDockHost) const override;
    // HierarchyHelper walks the tree through this method, so the order of the children here is
    // also the order in which its searches meet them.
    std::vector<Ref<IHierarchyNode>> ChildNodes() const override;
    std::u16string ToString() const;

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    Size ArrangeOverride(Size finalSize) override;
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;
    void OnFocusMoved();
    void LetGo(const Ref<platform::FrameworkElement>& node);
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

private:
    void OnChildChanged(const Ref<platform::FrameworkElement>& oldChild, const Ref<platform::FrameworkElement>& newChild);
    void ShowChild(const Ref<platform::FrameworkElement>& oldChild, const Ref<platform::FrameworkElement>& newChild);
    void OnLayoutKindChanged();
    void OnAutoHideContainersChanged(const base::CollectionChangedEventArgs& change);
    void OnAutoHidePopupToolWindowChanged(const Ref<ToolWindow>& oldWindow, const Ref<ToolWindow>& newWindow);
    void UpdatePadding();
    bool IsDestroyable() const;

    // Not owned, and null as long as the host belongs to no dock site. Users of GetDockSite have
    // to expect null.
    docking::DockSite* dockSite = nullptr;
    // Decides IsMerelyFloating: a floating host stops being merely floating as soon as this is
    // set.
    Ref<docking::Workspace> workspace;
    Ref<platform::Panel> contentHost;
    // The position is the numeric value of Side, so changing the values of that enum would mix up
    // the sides.
    std::array<Ref<ToolWindowContainerCollection>, 4> autoHideContainers;  // by side
    std::array<Ref<AutoHideTabStrip>, 4> autoHideTabStrips;
    Ref<docking::AutoHidePopupPanel> autoHidePopupPanel;
    std::vector<Subscription> subscriptions;

    std::optional<Point> floatingWindowLocation;
    Size floatingWindowSize = DefaultDockedSize;
    WindowState floatingWindowState = WindowState::Normal;
    Size minSize;
    base::DateTime lastFocusedDateTime;
    // Weak, so that remembering where a drag began does not keep that host alive.
    WeakRef<docking::DockHost> draggedFromDockHost;
    std::optional<DockingWindowState> dragToFloatOriginalState;
    // A strong reference, so the previewed node lives on here even if its old place lets it go
    // during the drag.
    Ref<IHierarchyNode> virtualChild;
    VirtualChildMove virtualChildMoveAction;
    bool ignoresChildDockHostClearing = false;
    bool isInLayoutChange = false;
    bool isClosing = false;

    PlainEvent canCloseRequeryRequested;
    PlainEvent closed;
    PlainEvent floatingWindowStateChanged;
    PlainEvent layoutKindChanged;
    PlainEvent sizeRestrictionChanged;
    Event<docking::DockHost&, const DockHostDragMoveRequestedEventArgs&> dragMoveRequested;
};

}  // namespace veltramond::docking
