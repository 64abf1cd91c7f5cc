#pragma once

#include "docking/layout/dock_host.h"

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
    bool Dock(const Ref<DockingWindow>& window, const Ref<IDockTarget>& target, Side side);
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
    void Destroy(const Ref<DockingWindow>& window);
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

    DockSite& dockSite;
    // In the order in which the operation noted them, which events keep.
    std::vector<Ref<DockHost>> invalidatedDockHosts;
    std::vector<WindowBefore> invalidatedDockingWindows;
};

}  // namespace veltramond::docking
