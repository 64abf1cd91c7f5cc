#pragma once

#include "veltramond/docking/docking_types.h"
#include "veltramond/ui/controls/oriented_element.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

namespace veltramond::docking {

/// A node of the layout. From the root down:
///
///     dock site -> dock hosts -> split containers -> containers of tabs -> windows, and the places of those that are away
///                                              `---> workspace -> MDI host -> split containers -> containers -> documents
class IHierarchyNode {
    INTERFACE(IHierarchyNode)
public:
    virtual ~IHierarchyNode() = default;
    virtual std::vector<Ref<IHierarchyNode>> ChildNodes() const = 0;
};

/// A node that takes room in a dock host.
class IHierarchyContainer : public virtual IHierarchyNode {
    INTERFACE(IHierarchyContainer)
public:
    virtual bool ContainsDockingWindows() const = 0;
    virtual bool ContainsWorkspace() const = 0;
    /// The size that the node had, or is to have, where it is docked.
    virtual Size DockedSize() const = 0;
    virtual void SetDockedSize(Size value) = 0;
    virtual Size MinSize() const = 0;
    virtual Size MaxSize() const = 0;
    /// Of containers with windows in them, without auto-hidden ones.
    virtual int GetVisibleToolWindowContainerCount() const = 0;
    /// The host whose tree holds the node; null while it stands in none.
    virtual docking::DockHost* GetDockHost() const = 0;
    virtual void SetDockHost(docking::DockHost* value) = 0;
};

/// Something that windows can be docked to. Its host and site are asked with Get, since they are targets too, and a class
/// has no function of its own name.
class IDockTarget {
    INTERFACE(IDockTarget)
public:
    virtual ~IDockTarget() = default;
    virtual docking::DockHost* GetDockHost() const = 0;
    virtual docking::DockSite* GetDockSite() const = 0;
    /// What becomes of a window that is docked at this side; without one, into the target itself.
    virtual DockingWindowState GetState(std::optional<Side> side) const = 0;
};

/// A target that shows guides to a window that is dragged over it.
class IDragDockTarget : public virtual IDockTarget {
    INTERFACE(IDragDockTarget)
public:
    virtual bool HasDockGuides() const = 0;
    /// Whether windows that come together are inserted the last one first.
    virtual bool RequiresReverseOrderInsertion() const { return false; }
    virtual bool SupportsAttach(const docking::DockHost* draggedDockHost) const = 0;
    virtual bool SupportsInnerSideDock(const docking::DockHost* draggedDockHost) const = 0;
    virtual bool SupportsOuterSideDock(const docking::DockHost* draggedDockHost) const = 0;
};

/// A target with tabs.
class ITabbedDockTarget : public virtual IDragDockTarget {
    INTERFACE(ITabbedDockTarget)
public:
    // Points in the target's own coordinates.
    virtual bool IsOverTabStrip(Point point) const = 0;
    virtual bool IsOverTitleBar(Point point) const = 0;
    virtual Size TabPanelSize() const = 0;
    virtual Side TabStripPlacement() const = 0;
};

/// What holds windows, and shows one of them.
class IActiveContainer {
    INTERFACE(IActiveContainer)
public:
    virtual ~IActiveContainer() = default;
    virtual docking::DockHost* GetDockHost() const = 0;
    virtual bool IsActive() const = 0;
    /// The focus, or the active window, has changed.
    virtual void UpdateIsActive() = 0;
    virtual Ref<DockingWindow> SelectedWindow() const = 0;
    /// Ignores null, and what is not among the windows.
    virtual void SelectWindow(const Ref<DockingWindow>& window) = 0;
    virtual std::vector<Ref<DockingWindow>> GetWindows() const = 0;
    virtual bool RemoveWindow(const DockingWindow& window) = 0;
};

class IMdiHost;

/// A container inside an MDI host.
class IMdiContainer : public virtual IActiveContainer {
    INTERFACE(IMdiContainer)
public:
    /// Whether it is only the frame of a single window.
    virtual bool IsWrapper() const = 0;
    virtual IMdiHost* GetMdiHost() const = 0;
};

/// What holds the places of windows that are elsewhere.
class IBreadcrumbContainer {
    INTERFACE(IBreadcrumbContainer)
public:
    virtual ~IBreadcrumbContainer() = default;
    virtual docking::DockHost* GetDockHost() const = 0;
    virtual DockingWindowState State() const = 0;
    virtual void RemoveBreadcrumb(const DockingWindowBreadcrumb& breadcrumb) = 0;
};

/// While it lives, nodes that leave their holder keep their dock host: they go elsewhere in its tree.
template <class Holder>
class [[nodiscard]] KeepDockHostOfChildren {
public:
    explicit KeepDockHostOfChildren(Holder& holder) : holder(holder) { holder.SetIgnoresChildDockHostClearing(true); }
    KeepDockHostOfChildren(const KeepDockHostOfChildren&) = delete;
    ~KeepDockHostOfChildren() { holder.SetIgnoresChildDockHostClearing(false); }

private:
    Holder& holder;
};

template <class T>
struct HierarchySearchResult {
    int depth;                       // 1 for a child of the root
    Ref<IHierarchyNode> parentNode;  // null for the root
    Ref<T> node;
};

class HierarchyHelper {
public:
    /// Everything of a class or interface below the root, each node before what is below it. Places of windows that are away
    /// come in another order: the latest first.
    template <class T>
    static std::vector<HierarchySearchResult<T>> SearchHierarchy(const IHierarchyNode& root,
                                                                 const std::function<bool(const T&)>& condition = nullptr) {
        std::vector<HierarchySearchResult<T>> results;
        for (const auto& found : Walk(root)) {
            auto node = std::dynamic_pointer_cast<T>(found.node);
            if (node && (!condition || condition(*node))) results.push_back({found.depth, found.parentNode, node});
        }
        if constexpr (std::is_same_v<T, DockingWindowBreadcrumb>) {
            std::ranges::stable_sort(results, [](const auto& left, const auto& right) {
                return left.node->CreationDateTime() > right.node->CreationDateTime();
            });
        }
        return results;
    }

    /// The same without depth and parent.
    template <class T>
    static std::vector<Ref<T>> FindAll(const IHierarchyNode& root,
                                       const std::function<bool(const T&)>& condition = nullptr) {
        std::vector<Ref<T>> nodes;
        for (const auto& result : SearchHierarchy<T>(root, condition)) nodes.push_back(result.node);
        return nodes;
    }

    /// The outermost target with guides under a point of the host; null when there is none.
    static Ref<IDragDockTarget> SearchHierarchyForDockTargetAtLocation(const DockHost& dockHost, Point location);
    static std::u16string ToHierarchyString(const DockSite& dockSite);

private:
    /// The whole tree below the root, without the root.
    static std::vector<HierarchySearchResult<IHierarchyNode>> Walk(const IHierarchyNode& root);
};

}  // namespace veltramond::docking
