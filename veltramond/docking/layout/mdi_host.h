/*
 * Describes what holds the documents of a dock host, as an interface, a shared base and a version
 * with tabs. The layout speaks to IMdiHost, which is at once a node that takes room and a target
 * for dragged windows. MdiHostBase keeps the link to dock host and dock site, the primary window
 * and whether there are documents; how these are arranged is left to the class derived from it.
 * TabbedMdiHost keeps them in a tree under Child.
 */
#pragma once

#include "veltramond/docking/docking_events.h"
#include "veltramond/docking/layout/layout_part.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/properties/property.h"
#include "veltramond/ui/input/delegate_command.h"

namespace veltramond::docking {

/// What holds the documents of a dock host: all that the layout asks of it.
class IMdiHost : public virtual IHierarchyContainer, public virtual IDragDockTarget {
    INTERFACE(IMdiHost)
public:
    // Declared again because a node and a target each have a GetDockHost; one override answers for
    // both.
    docking::DockHost* GetDockHost() const override = 0;
    virtual MdiKind Kind() const = 0;
    virtual Ref<DockingWindow> PrimaryWindow() const = 0;
    virtual std::vector<Ref<DockingWindow>> GetDocuments() const = 0;
    virtual void AddRange(const std::vector<Ref<DockingWindow>>& windows) = 0;
    virtual void Remove(const Ref<DockingWindow>& window, bool leaveBreadcrumb) = 0;
    /// Answers whether something changed.
    virtual bool BringToFront(const Ref<DockingWindow>& window) = 0;
    /// -1 when it is not here.
    virtual int GetIndexInContainer(const DockingWindow& window) const = 0;
    /// Where a document goes when nobody names a target.
    virtual Ref<IDockTarget> GetDefaultDockTarget() = 0;
    virtual bool RestoreToDefaultLocation(const Ref<DockingWindow>& window) = 0;

    virtual bool CanCascade() const = 0;
    virtual bool CanTile() const = 0;
    virtual void Cascade() = 0;
    virtual void TileHorizontally() = 0;
    virtual void TileVertically() = 0;

    /// A host of the same kind, which follows this one's settings until it is detached.
    virtual Ref<IMdiHost> CloneForFloatingDockHost() const = 0;
    virtual void DetachFromPrimaryDockHost() = 0;
    virtual void UpdateIsEmpty() = 0;
};

/// What both kinds of MDI host share.
class MdiHostBase : public LayoutControl<platform::Control>, public virtual IMdiHost {
    CLASS(MdiHostBase, platform::Control)
public:
    // Starts as true and is a stored value: it follows the documents only when UpdateIsEmpty is
    // called.
    READ_ONLY_PROPERTY(bool, IsEmpty)
    static const platform::DependencyProperty& PrimaryWindowProperty();
    /// The document in front.
    Ref<DockingWindow> PrimaryWindow() const override;
    Event<MdiHostBase&, DockingWindowEventArgs&>& PrimaryWindowChanged() { return primaryWindowChanged; }
    docking::DockHost* GetDockHost() const override { return dockHost; }
    docking::DockSite* GetDockSite() const override;

    // For the rest of the library
    void SetPrimaryWindow(const Ref<DockingWindow>& value);
    // Not owned. The same host again does nothing; with another one, the documents follow its site
    // before OnDockHostChanged is called.
    void SetDockHost(docking::DockHost* value) override;
    /// The dock host may stand in another dock site now.
    void UpdateDockSiteFromDockHost();
    void UpdateIsEmpty() override;

    bool ContainsWorkspace() const override { return false; }
    // Documents are no tool windows, so a sum over the tree gains nothing here.
    int GetVisibleToolWindowContainerCount() const override { return 0; }
    Size DockedSize() const override { return {}; }
    // Beside the documents a window becomes a docked one; without a side it joins them as a
    // document.
    DockingWindowState GetState(std::optional<Side> side) const override {
        return side ? DockingWindowState::Docked : DockingWindowState::Document;
    }
    // Yes without a dragged host. Otherwise it takes all of its windows or none: one that must
    // stay a tool window is enough to refuse.
    bool SupportsAttach(const docking::DockHost* draggedDockHost) const override;
    bool SupportsInnerSideDock(const docking::DockHost*) const override { return false; }
    bool SupportsOuterSideDock(const docking::DockHost* draggedDockHost) const override;
    /// Whether none of the windows must stay a tool window.
    static bool CanTakeAllWindowsOf(const docking::DockHost& draggedDockHost);

protected:
    // Called when GetDockHost already answers with the new host.
    virtual void OnDockHostChanged(docking::DockHost* /*oldValue*/, docking::DockHost* /*newValue*/) {}
    // Called before the event, so a subclass is up to date when subscribers hear of the window.
    virtual void OnPrimaryWindowChanged(const Ref<DockingWindow>& /*oldValue*/, const Ref<DockingWindow>& /*newValue*/) {}

    void OnApplyTemplate() override;

private:
    void FollowDockSite();
    void PrimaryWindowHasChanged(const Ref<DockingWindow>& oldValue, const Ref<DockingWindow>& newValue);

    // Not owned; null while the host stands in no tree.
    docking::DockHost* dockHost = nullptr;
    // The site whose activations are subscribed to, for comparison with the present one. Weak, so
    // that it is not kept alive from below; a site that is gone counts as none.
    WeakRef<docking::DockSite> followedDockSite;
    // Its handler uses this object, so it must not outlive it.
    Subscription windowActivated;
    Event<MdiHostBase&, DockingWindowEventArgs&> primaryWindowChanged;
};

/// Documents as tabs, in one group or in several beside each other.
class TabbedMdiHost : public MdiHostBase {
    CLASS(TabbedMdiHost, MdiHostBase)
public:
    PROPERTY(bool, CanDocumentsAttach)
    PROPERTY(bool, CanDocumentsCloseOnMiddleClick)
    PROPERTY(bool, CanDocumentsDock)
    PROPERTY(bool, CanDocumentTabsDrag)
    /// The root of the documents' tree.
    PROPERTY(Ref<platform::FrameworkElement>, Child)
    PROPERTY(bool, ContainersHaveNewTabButtons)
    /// What is shown while there is no document.
    PROPERTY(Value, EmptyContent)
    PROPERTY(Ref<platform::DataTemplate>, EmptyContentTemplate)
    PROPERTY(bool, HasTabCloseButtons)
    PROPERTY(bool, HasTabImages)
    PROPERTY(bool, HasTabPinButtons)
    PROPERTY(bool, HasTabPromoteButtons)
    PROPERTY(Ref<const platform::Style>, TabControlStyle)
    PROPERTY(docking::TabOverflowBehavior, TabOverflowBehavior)
    PROPERTY(Side, TabStripPlacement)

    void TileHorizontally(int maxColumnCount);
    void TileVertically(int maxRowCount);

    // For the rest of the library
    Ref<TabbedMdiContainer> PrimaryMdiContainer() const;
    void UpdatePrimaryWindow(const TabbedMdiContainer* sourceContainer = nullptr);
    bool IgnoresChildDockHostClearing() const { return ignoresChildDockHostClearing; }
    // Meant for KeepDockHostOfChildren, which ends with false. It is no count: two of them on one
    // host must not overlap, or the first to end lifts it for both.
    void SetIgnoresChildDockHostClearing(bool value) { ignoresChildDockHostClearing = value; }

    MdiKind Kind() const override { return MdiKind::Tabbed; }
    std::vector<Ref<DockingWindow>> GetDocuments() const override;
    void AddRange(const std::vector<Ref<DockingWindow>>& windows) override;
    void Remove(const Ref<DockingWindow>& window, bool leaveBreadcrumb) override;
    bool BringToFront(const Ref<DockingWindow>& window) override;
    int GetIndexInContainer(const DockingWindow& window) const override;
    Ref<IDockTarget> GetDefaultDockTarget() override;
    bool RestoreToDefaultLocation(const Ref<DockingWindow>& window) override;
    bool CanCascade() const override { return true; }
    bool CanTile() const override { return true; }
    void Cascade() override;
    void TileHorizontally() override;
    void TileVertically() override;
    Ref<IMdiHost> CloneForFloatingDockHost() const override;
    void DetachFromPrimaryDockHost() override;

    std::vector<Ref<IHierarchyNode>> ChildNodes() const override;
    bool ContainsDockingWindows() const override;
    void SetDockedSize(Size value) override;
    Size MinSize() const override;
    Size MaxSize() const override;
    // A search for a target takes the outermost one with guides, so a host that showed them over
    // its documents would hide the containers within.
    bool HasDockGuides() const override { return !ContainsDockingWindows(); }

protected:
    void OnConstructed() override;
    void OnDockHostChanged(docking::DockHost* oldValue, docking::DockHost* newValue) override;

private:
    void OnChildChanged(const Ref<platform::FrameworkElement>& oldChild, const Ref<platform::FrameworkElement>& newChild);
    void OnDocumentSettingChanged(const platform::PropertyChange& change);
    Ref<TabbedMdiContainer> GetDefaultContainer();

    Subscription loaded;
    bool ignoresChildDockHostClearing = false;
};

}  // namespace veltramond::docking
