#pragma once

#include "veltramond/docking/layout/dock_host.h"

#include <map>
#include <vector>

namespace veltramond::docking {

/// One change of the layout. Make one, call one operation, and drop it:
///
///     LayoutChangeProcessor(*dockSite).Close(window, DockingWindowCloseReason::Close, false, true);
///
/// An operation notes the windows and hosts that it is about to touch, changes the tree, and ends the transaction: the tree
/// is tidied, hosts and windows are refreshed, the active window is settled, and the dock site tells of all of it once. The
/// marks on the hosts are cleared on every way out.
class LayoutChangeProcessor {
public:
    using Windows = std::vector<Ref<DockingWindow>>;

    explicit LayoutChangeProcessor(DockSite& dockSite);
    LayoutChangeProcessor(const LayoutChangeProcessor&) = delete;
    ~LayoutChangeProcessor();

    // Activation: activation.cpp
    void Activate(const Ref<DockingWindow>& window, bool focus);
    void Deactivate(const Ref<DockingWindow>& window);

    // Docking, attaching, moving: docking.cpp
    bool Dock(const Ref<DockingWindow>& window, const Ref<IDockTarget>& wantedTarget, Side side);
    /// Without a target, back to where the windows were in this state last.
    void Dock(const Windows& windows, DockingWindowState targetState, const Ref<IDockTarget>& target);
    /// Drops all windows of a dragged host; without a side as tabs.
    bool Dock(const Ref<DockHost>& sourceDockHost, const Ref<IDockTarget>& target, std::optional<Side> side);
    bool MoveToMdi(const Ref<DockingWindow>& window, const Ref<IDockTarget>& target);
    bool MoveToIndexInContainer(const Ref<DockingWindow>& window, int index);

    // Floating: floating.cpp
    void Float(const std::vector<Ref<ToolWindow>>& windows, std::optional<Point> location, std::optional<Size> size);
    void Float(const Ref<DocumentWindow>& window, std::optional<Point> location, std::optional<Size> size);
    void FloatAndDrag(const Ref<ToolWindowContainer>& container, Point overlayDelta,
                      const ui::InputPointerEventArgs& sourceEventArgs);
    void FloatAndDrag(const Ref<DockingWindow>& window, Point overlayDelta,
                      const ui::InputPointerEventArgs& sourceEventArgs);
    /// Makes a real window of a preview.
    bool FloatTransientDockHost(const Ref<DockHost>& sourceDockHost);

    // Documents as a whole: mdi.cpp
    void TileTabbedMdiDocuments(platform::Orientation orientation, int maxSlotColumnCount);
    void CascadeTabbedMdiDocuments();
    void ChangeMdiHost(const Ref<DockHost>& dockHost, const Ref<IMdiHost>& oldMdiHost, const Ref<IMdiHost>& newMdiHost);

    // Hiding, closing, opening: closing.cpp
    void AutoHide(const std::vector<Ref<ToolWindow>>& windows, std::optional<Side> side);
    /// False when somebody prevented it.
    bool Close(const Windows& windows, DockingWindowCloseReason closeReason, bool force, bool allowDocumentDestroy);
    bool Close(const Ref<DockingWindow>& window, DockingWindowCloseReason closeReason, bool force,
               bool allowDocumentDestroy) {
        return Close(Windows{window}, closeReason, force, allowDocumentDestroy);
    }
    /// The window leaves the dock site; with its item, if it was made from one, when it goes on to another.
    void Destroy(const Ref<DockingWindow>& window, const Ref<DockSite>& next = nullptr);
    void Open(const Ref<DockingWindow>& window);
    void Restore(const Windows& windows, const Ref<DockHost>& preferredDockHost, std::optional<DockingWindowState> state);
    void ClearLayout(bool includeDocumentWindows, bool allowDocumentDestroy);

    // The transaction: layout_change_processor.cpp
    void InvalidateDockingWindow(const Ref<DockingWindow>& window);
    void InvalidateDockingWindows(const Windows& windows);
    void InvalidateDockHost(const Ref<DockHost>& dockHost);
    void EndTransaction();
    /// Tidies a tree that was read and not changed.
    void EndLayoutDeserialization();

private:
    struct WindowBefore {
        Ref<DockingWindow> window;
        WeakRef<DockHost> dockHost;
        DockingWindowState state;
    };
    /// Takes what is dragged out of its old place; answers what is to be docked, or puts it into the target.
    using MoveAction = DockHost::VirtualChildMove;

    // Tidying
    void OptimizeLayout();
    static void OptimizeLayout(DockHost& dockHost);
    static void OptimizeLayout(TabbedMdiHost& mdiHost);
    static void OptimizeLayout(SplitContainer& root);
    void UpdateDockHosts();
    void UpdateDockingWindows();
    void EnsureActiveWindowIsValid();
    void UpdatePrimaryDocument();
    void RaiseChangeEvents();
    /// What holds after each change. Ends the program where it does not: see base/invariant.h.
    void CheckHierarchy() const;

    // Steps that many operations share
    void RemoveFromLayout(const Ref<DockingWindow>& window);
    void RemoveBreadcrumbs(const base::Guid& uniqueId, std::optional<DockingWindowState> state,
                           const DockHost* targetDockHost);
    /// Tells that windows are about to open; answers which of them are closed now.
    Windows AnnounceOpening(const Windows& windows);
    void AnnounceOpened(Windows opened);
    void BringToFront(const Ref<DockingWindow>& window, bool focus);
    void DeactivateCore(const Ref<DockingWindow>& window, const Windows& windowsToIgnore = {});
    bool CloseCore(const Windows& windows, DockingWindowCloseReason closeReason, bool force, bool allowDocumentDestroy);
    void DestroyCore(const Ref<DockingWindow>& window, const Ref<DockSite>& next = nullptr);
    void RemoveAllBreadcrumbs(bool includeDocumentWindows);
    static Ref<DockingWindow> LatestOf(const Windows& windows);
    /// In each tabbed MDI host with several documents: they are taken out, and the function gives them new places.
    void ArrangeTabbedMdiDocuments(const std::function<void(DockHost&, TabbedMdiHost&, const Windows&)>& arrange);

    // Finding a place for a window: beside the target, where it was, or where new ones go
    struct Destination {
        Ref<IDockTarget> target;
        std::optional<DockingWindowState> state;
        std::optional<Side> side;
        int attachIndex = 0;
    };
    void OpenTo(const Ref<DockingWindow>& window, const Destination& destination);
    void PlaceWindow(const Ref<DockingWindow>& window, const Destination& destination, DockingWindowState state,
                     const Ref<DockHost>& preferredDockHost);
    /// The one that the user sees: the active one, else the first that is selected.
    Ref<DockingWindow> FrontOf(const Windows& windows) const;
    /// A whole operation, which keeps the one in front there.
    void MoveTogether(const Windows& windows, const Ref<DockingWindow>& front, const Destination& destination);
    /// Each as a tab behind the one before it. When there is no place for them, the one in front stays there. Answers
    /// whether it was active.
    bool OpenTogether(const Windows& windows, const Ref<DockingWindow>& front, Destination destination);
    bool AttachToCore(const Ref<DockingWindow>& window, const Ref<IDockTarget>& target, int attachIndex);
    bool RestoreToState(const Ref<DockingWindow>& window, const Ref<DockHost>& preferredDockHost, DockingWindowState state,
                        std::optional<Side> side);
    void RestoreToDefaultLocationInState(const Ref<DockingWindow>& window, const Ref<DockHost>& targetDockHost,
                                         DockingWindowState state, std::optional<Side> side);
    Ref<DockHost> FindDefaultDockHost(const Ref<DockHost>& targetDockHost, DockingWindowState state);
    bool DockOnSideCore(const Ref<DockingWindow>& window, const Ref<IDockTarget>& target, Side side);
    void DockOnSideCore(const Ref<platform::FrameworkElement>& source, const Ref<IDockTarget>& target, Side side);
    bool DockBeside(const Ref<platform::FrameworkElement>& source, const Ref<IHierarchyContainer>& target, Side side);
    void DockAtEdge(const Ref<platform::FrameworkElement>& source, DockHost& dockHost, Side side);

    /// The windows of a container, and the places in it, in a new one.
    Ref<ToolWindowContainer> MoveContents(ToolWindowContainer& container, DockHost& targetDockHost);

    // Floating
    bool FloatCore(const Windows& windows, std::optional<Point> location, std::optional<Size> size,
                   bool useToolWindowContainer);
    bool RestoreToFloatingLocation(const Windows& windows, const Ref<DockingWindow>& primary, DockingWindowState state);
    /// A new container in a dock host that holds nothing yet; null when documents cannot float.
    Ref<DockingWindowContainerBase> CreateFloatingContainer(DockHost& dockHost, bool forToolWindows);
    void MoveToContainer(const Ref<DockingWindow>& window, DockingWindowContainerBase& container);
    struct DragStart {
        DockHost* draggedFrom;
        DockingWindowState state;
        platform::Control* overlayControl;
        Point overlayDelta;
        const ui::InputPointerEventArgs& sourceEventArgs;
        /// A preview is dragged, and the windows keep their places until the drop.
        bool isTransient;
    };
    void FloatAndDrag(const Ref<IHierarchyNode>& node, const DragStart& start, MoveAction move);

    DockSite& dockSite;
    WeakRef<platform::UIElement> formerFocus;
    // In the order in which the operation noted them, which events keep.
    std::vector<Ref<DockHost>> invalidatedDockHosts;
    std::vector<WindowBefore> invalidatedDockingWindows;
};

}  // namespace veltramond::docking
