/*
 * Declares what the concrete window containers share: tab settings, selection, state and links to
 * the dock host and dock site. Two ordered collections run side by side: the windows that are
 * here, and the children, where breadcrumbs also stand for windows that are away. A derived class
 * must supply the states of its windows and may fill in the empty hooks for selection, menus,
 * commands and title bar. Whoever changes one of these parts has to leave windows, children,
 * selection and state in agreement, since CheckHierarchy compares them once the outermost layout
 * change is over.
 */
#pragma once

#include "veltramond/docking/layout/breadcrumb.h"
#include "veltramond/docking/windows/window_collections.h"
#include "veltramond/platform/elements/control.h"

#include <span>

namespace veltramond::docking {

// Declarations are enough here, as the members below take these types by reference only.
struct AdvancedTabControlMenuEventArgs;
struct AdvancedTabItemDragEventArgs;
struct AdvancedTabItemEventArgs;

/// Shows windows as tabs, one of them at a time. Keeps the places of those that went elsewhere. Template part:
/// "PART_TabControl".
class DockingWindowContainerBase : public LayoutControl<platform::Control>,
                                   public virtual IActiveContainer,
                                   public virtual IBreadcrumbContainer,
                                   public virtual IHierarchyContainer,
                                   public virtual ITabbedDockTarget {
    CLASS(DockingWindowContainerBase, platform::Control)
public:
    ~DockingWindowContainerBase() override;

    // Looks of the tabs
    PROPERTY(bool, CanTabsCloseOnMiddleClick)
    PROPERTY(bool, HasTabImages)
    PROPERTY(double, MinTabExtent)
    PROPERTY(double, MaxTabExtent)
    PROPERTY(Ref<const platform::Style>, TabControlStyle)
    PROPERTY(Ref<const platform::Style>, TabItemContainerStyle)
    PROPERTY(docking::TabOverflowBehavior, TabOverflowBehavior)
    static const platform::DependencyProperty& TabStripPlacementProperty();
    Side TabStripPlacement() const override;
    void SetTabStripPlacement(Side value);
    READ_ONLY_PROPERTY(bool, IsTabStripVisible)
    PROPERTY(bool, IsTabLayoutAnimationEnabled)
    READ_ONLY_PROPERTY(bool, IsTabLayoutAnimationEnabledResolved)

    // The windows, in the order of their tabs. One that is refused changes nothing; one that comes leaves its old place.
    DockingWindowCollection& Windows() { return *windows; }
    // Through a const container the collection can be read but not changed, though the pointer
    // behind it would allow it.
    const DockingWindowCollection& Windows() const { return *windows; }
    static const platform::DependencyProperty& SelectedWindowProperty();
    // Null exactly when there is no window here, even if breadcrumbs remain; CheckHierarchy
    // insists on it. Code that takes out the selected window must therefore select another one, or
    // null after the last.
    Ref<DockingWindow> SelectedWindow() const override;
    void SetSelectedWindow(const Ref<DockingWindow>& value);
    static const platform::DependencyProperty& IsActiveProperty();
    bool IsActive() const override;
    static const platform::DependencyProperty& StateProperty();
    // Has to equal the CurrentState of the windows whose ParentContainer this is. CheckHierarchy
    // compares the two for each of them.
    DockingWindowState State() const override;
    // A borrowed pointer that may be null. Callers that go on to run handlers should take a Ref
    // first, as BringToFront does with RefOf.
    docking::DockHost* GetDockHost() const override { return dockHost; }
    docking::DockSite* GetDockSite() const override { return dockSite; }
    virtual std::u16string ToString() const;

    // For the rest of the library
    void SetState(DockingWindowState value);
    void UpdateIsActive() override;
    void SetDockHost(docking::DockHost* value) override;
    void SelectWindow(const Ref<DockingWindow>& window) override;
    std::vector<Ref<DockingWindow>> GetWindows() const override;
    // WindowList::Admit calls this on a window's former active container before the window enters
    // its new list, so moving a window needs no separate removal by the caller.
    bool RemoveWindow(const DockingWindow& window) override;

    /// Windows and the places of those that are away, in the order of the tabs.
    const base::ObservableCollection<Ref<IHierarchyNode>>& Children() const { return children; }
    void AddBreadcrumb(const Ref<DockingWindowBreadcrumb>& breadcrumb);
    void RemoveBreadcrumb(const DockingWindowBreadcrumb& breadcrumb) override;
    void ReplaceDockingWindowWithBreadcrumb(const Ref<DockingWindow>& window);
    // The counterpart of ReplaceDockingWindowWithBreadcrumb: a breadcrumb gives its place among
    // the children to a window, instead of the window being added at the end.
    bool ReplaceBreadcrumbWithDockingWindow(const DockingWindowBreadcrumb& breadcrumb, const Ref<DockingWindow>& window);

    /// Null before there is a template.
    const Ref<AdvancedTabControl>& TabControl() const { return tabControl; }
    void BringSelectedWindowIntoView();
    std::vector<Ref<AdvancedTabItem>> GetVisibleTabs() const;
    void UpdateCommandsAndTitleBarButtonVisibility();
    void UpdateDockSiteFromDockHost();
    void UpdateIsTabLayoutAnimationEnabledResolved();
    bool IsDeserializingLayout() const { return isDeserializingLayout; }
    // Stores the flag and does nothing else: no update and no notification follows from setting or
    // clearing it.
    void SetIsDeserializingLayout(bool value) { isDeserializingLayout = value; }
    /// Along which the tabs lie.
    platform::Orientation TabStripOrientation() const;

    std::vector<Ref<IHierarchyNode>> ChildNodes() const override;
    // Breadcrumbs do not count. With one breadcrumb and no window, Children has one entry, yet the
    // answer is false; such a container is still valid, as its children are not empty.
    bool ContainsDockingWindows() const override { return windows->Count() > 0; }
    bool ContainsWorkspace() const override { return false; }
    Size DockedSize() const override;
    void SetDockedSize(Size value) override;
    Size MinSize() const override;
    Size MaxSize() const override;
    // The base counts as none. A derived container that is to be counted has to override this.
    int GetVisibleToolWindowContainerCount() const override { return 0; }
    bool IsOverTabStrip(Point point) const override;
    Size TabPanelSize() const override;

protected:
    DockingWindowContainerBase();
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;

    // Not empty in the base, unlike the hooks that follow, so an override should pass the call on.
    virtual void OnDockSiteChanged(docking::DockSite* oldValue, docking::DockSite* newValue);
    // An empty body here and in the similar hooks below means that an override loses nothing by
    // not calling the base.
    virtual void OnSelectedWindowChanged(const Ref<DockingWindow>& /*oldValue*/, const Ref<DockingWindow>& /*newValue*/) {}
    virtual void OnTabControlMenuOpening(AdvancedTabControlMenuEventArgs&) {}
    virtual void OnWindowsChanged(const base::CollectionChangedEventArgs&) {}
    virtual void UpdateCommands() {}
    // Keeps the class abstract. The implementation has to bring the windows in line with State(),
    // or the comparison in CheckHierarchy fails.
    virtual void UpdateDockingWindowStates() = 0;
    virtual void UpdateIsTabStripVisible() {}
    virtual void UpdateTitleBarButtonVisibility() {}
    virtual void UpdateVisualState(bool useTransitions);
    /// Throws when the window cannot be one of this container. Asked before anything changes.
    virtual void ValidateChildType(const DockingWindow&) const {}
    /// A setting that is taken over from whatever holds the container.
    struct SharedSetting {
        // Both properties are held by reference, so they must outlive the table of settings. One
        // belongs to this container, the other to the source given to FollowSettings.
        const platform::DependencyProperty& own;
        const platform::DependencyProperty& ofSource;
    };
    /// Without a source, back to the defaults.
    void FollowSettings(std::span<const SharedSetting> settings, const Ref<platform::DependencyObject>& source);
    /// The menu as the dock site's listeners leave it; null when it is not to open.
    Ref<platform::MenuFlyout> FinishMenu(DockingMenuKind kind, const Ref<DockingWindow>& window,
                                         const Ref<platform::MenuFlyout>& menu) const;

private:
    // Has the shape of WindowList::Asked, as WindowsHaveChanged has that of WindowList::Changed.
    // An exception thrown when a list asks leaves that list unaltered, because asking comes before
    // the insertion.
    void Admit(const Ref<DockingWindow>& window);
    void WindowsHaveChanged(const base::CollectionChangedEventArgs& change);
    void OnWindowRemoved(const Ref<DockingWindow>& window);
    void OnWindowAdded(const Ref<DockingWindow>& window);
    int PlaceAmongChildren(const Ref<DockingWindow>& window) const;
    void UpdateSelectedWindow(int formerIndex);
    void UpdateSizeLimits();

    void SelectedWindowHasChanged(const Ref<DockingWindow>& oldValue, const Ref<DockingWindow>& newValue);
    void OnStateChanged();
    void OnIsActiveChanged();
    void UpdateIsSelected();
    void UpdateActiveWindow();

    void SetTabControl(const Ref<AdvancedTabControl>& value);
    void OnTabClosing(AdvancedTabItemEventArgs& arguments);
    void OnTabDragLeaving(AdvancedTabItemDragEventArgs& arguments);
    void OnTabDragReordered(const AdvancedTabItemEventArgs& arguments);
    void OnNewTabRequested();

    // Shared ownership: somebody else may hold the list longer than the container lives.
    // WindowList has Leave for that case, which drops the callbacks into the owner.
    Ref<DockingWindowCollection> windows;
    base::ObservableCollection<Ref<IHierarchyNode>> children;
    // Raw pointers upwards, which keep neither the dock host nor the dock site alive. Both are
    // null until the container has been given a place.
    docking::DockHost* dockHost = nullptr;
    docking::DockSite* dockSite = nullptr;
    Ref<AdvancedTabControl> tabControl;
    // Separate from the other subscriptions, so that those of a tab control can go alone. Members
    // are destroyed in reverse order, so these end while tabControl still holds its reference.
    std::vector<Subscription> tabSubscriptions;
    std::vector<Subscription> subscriptions;
    // The starting limits: at least 30 in each direction and, being infinite, no upper bound.
    Size lastMinSize{30, 30};
    Size lastMaxSize{platform::Infinity, platform::Infinity};
    bool isDeserializingLayout = false;
};

}  // namespace veltramond::docking
