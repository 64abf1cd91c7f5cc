/*
 * Keeps the shared state of one docking surface: the registries of tool and document windows, the
 * dock hosts that lay them out, the frames of floating ones, the windows made from items, and the
 * events that report on all this. A window enters through a registry, which has it checked before
 * the insertion; the dock site then reacts to the collection's change. Other classes report
 * through the Raise functions, where the overridable function runs before the handlers and both
 * work on the caller's own argument object. The open documents and the bounds of the floating
 * container are cached, each with an Invalidate function that has to be called when its sources
 * change.
 */
#pragma once

#include "veltramond/base/temporarily.h"
#include "veltramond/docking/layout/dock_host.h"

namespace veltramond::docking {

// These two are used here only as the target of a Ref, so a declaration is enough. Code that calls
// their members needs the headers that define them.
class IFloatingWindow;
class XmlDockingWindow;

/// The root of one docking surface. It knows and owns all windows, the dock host in its middle and the floating ones.
/// Template parts: "PART_DockHost", and "PART_AdornmentHost" above it for what floats.
///
///     auto site = Make<DockSite>();
///     auto files = ToolWindow::Create(site, u"Files", u"Files", nullptr, tree);
///     files->Dock(site, Side::Left);
///
/// What belongs where: settings in dock_site_settings.cpp, commands and keys in dock_site_commands.cpp, windows made from
/// items in dock_site_items.cpp, menus in dock_site_menus.cpp, floating windows in dock_site_floating.cpp, links between
/// dock sites in dock_site_links.cpp.
class DockSite : public LayoutControl<platform::Control>, public virtual IDockTarget, public virtual IHierarchyNode {
    CLASS(DockSite, platform::Control)
public:
    DockSite();
    ~DockSite() override;

    // Windows. Adding one registers it, removing one destroys it. One that is refused changes nothing.
    ToolWindowCollection& ToolWindows() { return toolWindows; }
    // The const overload lets code that holds a const dock site read the windows without being
    // able to add or remove any, which would register or destroy them.
    const ToolWindowCollection& ToolWindows() const { return toolWindows; }
    DocumentWindowCollection& DocumentWindows() { return documentWindows; }
    const DocumentWindowCollection& DocumentWindows() const { return documentWindows; }
    /// The open ones.
    const DockingWindowCollection& Documents();
    // Not const, because Documents() is not: the list of open documents is cached, and neither the
    // list nor its valid flag is mutable.
    bool HasDocuments() { return Documents().Count() > 0; }
    READ_ONLY_PROPERTY(Ref<DockingWindow>, ActiveWindow)
    READ_ONLY_PROPERTY(Ref<DockingWindow>, PrimaryDocument)
    PROPERTY(docking::MdiKind, MdiKind)
    PROPERTY(Ref<SwitcherBase>, Switcher)
    /// The first layout, and later whatever stands at its root.
    PROPERTY(Ref<platform::FrameworkElement>, Child)

    const Ref<docking::DockHost>& PrimaryDockHost() const { return primaryDockHost; }
    // Handed out as const: others may read and watch the floating dock hosts, while adding and
    // removing them stays with the dock site.
    const base::ObservableCollection<Ref<docking::DockHost>>& FloatingDockHosts() const { return floatingDockHosts; }
    // There are two homes for these containers: the primary dock host and, while there is none,
    // the dock site's own array with one entry for each side. Do not keep the reference while the
    // primary dock host may change, since it would go on naming the former home.
    ToolWindowContainerCollection& AutoHideContainers(Side side);

    // What tool windows may do, unless they say otherwise themselves
    PROPERTY(bool, CanToolWindowsAttach)
    PROPERTY(bool, CanToolWindowsAutoHide)
    PROPERTY(bool, CanToolWindowsBecomeDocuments)
    PROPERTY(bool, CanToolWindowsClose)
    PROPERTY(bool, CanToolWindowsCloseOnMiddleClick)
    PROPERTY(bool, CanToolWindowsDock)
    PROPERTY(bool, CanToolWindowsDragToFloatingDockHostsWithWorkspaces)
    PROPERTY(bool, CanToolWindowsDragToLinkedDockSites)
    PROPERTY(bool, CanToolWindowsFloat)
    PROPERTY(bool, CanToolWindowTabsDrag)

    // The same for documents
    PROPERTY(bool, CanDocumentWindowsClose)
    PROPERTY(bool, CanDocumentWindowsDragToLinkedDockSites)
    PROPERTY(bool, CanDocumentWindowsFloat)
    PROPERTY(bool, AreDocumentWindowsDestroyedOnClose)

    // Looks of tool windows
    PROPERTY(bool, ToolWindowsHaveCloseButtons)
    PROPERTY(bool, ToolWindowsHaveOptionsButtons)
    PROPERTY(bool, ToolWindowsHaveTabImages)
    PROPERTY(bool, ToolWindowsHaveTitleBarIcons)
    PROPERTY(bool, ToolWindowsHaveTitleBars)
    PROPERTY(bool, ToolWindowsHaveToggleAutoHideButtons)
    PROPERTY(SingleTabLayoutBehavior, ToolWindowsSingleTabLayoutBehavior)
    PROPERTY(TabOverflowBehavior, ToolWindowsTabOverflowBehavior)
    PROPERTY(Side, ToolWindowsTabStripPlacement)
    PROPERTY(ContextContentAlignment, ToolWindowsTitleBarContextContentAlignment)

    // How the layout behaves
    PROPERTY(bool, AreNewTabsInsertedBeforeExistingTabs)
    PROPERTY(bool, AutoHidePerContainer)
    PROPERTY(bool, ClosePerContainer)
    PROPERTY(bool, IsDockGuideAnimationEnabled)
    PROPERTY(bool, IsLiveSplittingEnabled)
    PROPERTY(bool, IsTabLayoutAnimationEnabled)
    PROPERTY(double, SplitterSize)
    PROPERTY(bool, UseDragFloatPreviews)
    PROPERTY(double, AutoHidePopupOpenAnimationDuration)  // in milliseconds, like all durations here
    PROPERTY(double, AutoHidePopupCloseAnimationDuration)
    PROPERTY(Ref<platform::DataTemplate>, AutoHideTabItemTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, AutoHideTabItemTemplateSelector)

    // Floating windows
    PROPERTY(Ref<platform::ImageSource>, FloatingWindowIcon)
    PROPERTY(std::u16string, FloatingWindowTitle)
    PROPERTY(double, FloatingWindowSnapToScreenThreshold)
    PROPERTY(bool, IsFloatingWindowSnapToScreenEnabled)
    PROPERTY(Ref<platform::FrameworkElement>, HostedFloatingWindowContainer)
    PROPERTY(bool, IsInactiveFloatingWindowFadeEnabled)
    PROPERTY(double, InactiveFloatingWindowFadeDelay)
    PROPERTY(double, InactiveFloatingWindowFadeDuration)
    PROPERTY(double, InactiveFloatingWindowFadeOpacity)
    PROPERTY(double, MagnetismGapDistance)
    PROPERTY(double, MagnetismSnapDistance)

    // Windows made from items: one for each. They are closed until somebody opens them, as a container style with
    // IsOpen='True' does. Titles that follow the items are bound when WindowRegistered tells of the window.
    PROPERTY(Value, ToolItemsSource)
    PROPERTY(Ref<platform::DataTemplate>, ToolItemTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, ToolItemTemplateSelector)
    PROPERTY(Ref<const platform::Style>, ToolItemContainerStyle)
    PROPERTY(Ref<platform::StyleSelector>, ToolItemContainerStyleSelector)
    PROPERTY(Value, DocumentItemsSource)
    PROPERTY(Ref<platform::DataTemplate>, DocumentItemTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, DocumentItemTemplateSelector)
    PROPERTY(Ref<const platform::Style>, DocumentItemContainerStyle)
    PROPERTY(Ref<platform::StyleSelector>, DocumentItemContainerStyleSelector)
    PROPERTY(bool, CanUpdateItemsSourceOnUnregister)
    Ref<ToolWindow> ContainerFromToolItem(const Value& item) const;
    Ref<DocumentWindow> ContainerFromDocumentItem(const Value& item) const;
    Ref<DockingWindow> ContainerFromItem(const Value& item) const;
    /// The selector is asked where no style is given. A style that somebody else has set stays.
    static void ApplyContainerStyle(const Value& item, DockingWindow& container,
                                    const Ref<platform::StyleSelector>& selector, Ref<const platform::Style> style);

    // Commands for the documents
    void ActivateNextDocument();
    void ActivatePreviousDocument();
    void ActivatePrimaryDocument();
    void CascadeDocuments();
    void TileDocumentsHorizontally();
    void TileDocumentsVertically();
    // Closing can be cancelled in WindowsClosing, so look at the result before going on as if no
    // document were open.
    bool CloseAllDocuments();
    bool ClosePrimaryDocument();
    // The dock site owns one object for each command and hands out a reference to it. Buttons and
    // menus can therefore share the same command, and UpdateDocumentCommands has one place to
    // refresh.
    const Ref<ui::DelegateCommand>& ActivateNextDocumentCommand() const { return activateNextDocumentCommand; }
    const Ref<ui::DelegateCommand>& ActivatePreviousDocumentCommand() const { return activatePreviousDocumentCommand; }
    const Ref<ui::DelegateCommand>& ActivatePrimaryDocumentCommand() const { return activatePrimaryDocumentCommand; }
    const Ref<ui::DelegateCommand>& CascadeDocumentsCommand() const { return cascadeDocumentsCommand; }
    const Ref<ui::DelegateCommand>& CloseAllDocumentsCommand() const { return closeAllDocumentsCommand; }
    const Ref<ui::DelegateCommand>& ClosePrimaryDocumentCommand() const { return closePrimaryDocumentCommand; }
    const Ref<ui::DelegateCommand>& SetMdiKindCommand() const { return setMdiKindCommand; }
    const Ref<ui::DelegateCommand>& TileDocumentsHorizontallyCommand() const { return tileDocumentsHorizontallyCommand; }
    const Ref<ui::DelegateCommand>& TileDocumentsVerticallyCommand() const { return tileDocumentsVerticallyCommand; }

    // Dock sites between which windows can be dragged. A link holds both ways, and keeps neither alive.
    void LinkDockSite(const Ref<docking::DockSite>& dockSite);
    void UnlinkDockSite(const Ref<docking::DockSite>& dockSite);
    // The links are kept as weak references, but the result holds strong ones. The dock sites in
    // it stay alive as long as the caller keeps the vector, so it should not be stored.
    std::vector<Ref<docking::DockSite>> LinkedDockSites() const;
    bool IsLinkedDockSite(const docking::DockSite& dockSite) const;
    std::u16string ToHierarchyString() const { return HierarchyHelper::ToHierarchyString(*this); }

    // Events. The overridable function of the same name runs first, and may change what the handlers see.
    template <class Arguments>
    using SiteEvent = Event<docking::DockSite&, Arguments&>;
    // Handlers are attached to the event itself. Raising it directly from outside would skip the
    // overridable function that has to run first, so use the Raise functions for that.
    SiteEvent<DockingWindowEventArgs>& WindowRegistered() { return windowRegistered; }
    SiteEvent<DockingWindowEventArgs>& WindowUnregistered() { return windowUnregistered; }
    SiteEvent<DockingWindowEventArgs>& WindowActivated() { return windowActivated; }
    SiteEvent<DockingWindowEventArgs>& WindowDeactivated() { return windowDeactivated; }
    SiteEvent<DockingWindowEventArgs>& PrimaryDocumentChanged() { return primaryDocumentChanged; }
    SiteEvent<DockingWindowsEventArgs>& WindowsOpening() { return windowsOpening; }
    SiteEvent<DockingWindowsEventArgs>& WindowsOpened() { return windowsOpened; }
    /// May be cancelled.
    SiteEvent<DockingWindowsEventArgs>& WindowsClosing() { return windowsClosing; }
    SiteEvent<DockingWindowsEventArgs>& WindowsClosed() { return windowsClosed; }
    /// May be cancelled.
    SiteEvent<DockingWindowsAutoHidingEventArgs>& WindowsAutoHiding() { return windowsAutoHiding; }
    SiteEvent<DockingWindowEventArgs>& WindowAutoHidePopupOpened() { return windowAutoHidePopupOpened; }
    SiteEvent<DockingWindowEventArgs>& WindowAutoHidePopupClosed() { return windowAutoHidePopupClosed; }
    SiteEvent<DockingWindowsEventArgs>& WindowsDockHostChanged() { return windowsDockHostChanged; }
    SiteEvent<DockingWindowsEventArgs>& WindowsStateChanged() { return windowsStateChanged; }
    SiteEvent<DockingWindowsEventArgs>& WindowsDragging() { return windowsDragging; }
    SiteEvent<DockingWindowsEventArgs>& WindowsDragged() { return windowsDragged; }
    SiteEvent<DockingWindowsDragOverEventArgs>& WindowsDragOver() { return windowsDragOver; }
    SiteEvent<DockingWindowDefaultLocationEventArgs>& WindowDefaultLocationRequested() {
        return windowDefaultLocationRequested;
    }
    SiteEvent<FloatingWindowOpeningEventArgs>& FloatingWindowOpening() { return floatingWindowOpening; }
    /// May be cancelled.
    SiteEvent<DockingMenuEventArgs>& MenuOpening() { return menuOpening; }
    // These two have nothing to tell beyond the sender, so a null pointer type stands in for the
    // arguments. Their overridable functions take no parameters either.
    Event<docking::DockSite&, std::nullptr_t>& MdiKindChanged() { return mdiKindChanged; }
    Event<docking::DockSite&, std::nullptr_t>& NewWindowRequested() { return newWindowRequested; }

    // For the rest of the library. Each of these raises the event of its name.
    void RaiseWindowsOpeningEvent(DockingWindowsEventArgs& arguments);
    // The argument object belongs to the caller and is passed by reference through the overridable
    // function and the handlers. What they change in it is there for the caller to read once the
    // call returns.
    void RaiseWindowsOpenedEvent(DockingWindowsEventArgs& arguments);
    // Has to be raised before anything is closed, because the caller must still be able to stop.
    // Read the arguments afterwards to see whether somebody cancelled.
    void RaiseWindowsClosingEvent(DockingWindowsEventArgs& arguments);
    void RaiseWindowsClosedEvent(DockingWindowsEventArgs& arguments);
    void RaiseWindowsAutoHidingEvent(DockingWindowsAutoHidingEventArgs& arguments);
    // The popup events concern a single window, so the caller passes just that and the argument
    // object is made inside. Nothing comes back, as there is nothing to cancel.
    void RaiseWindowAutoHidePopupOpenedEvent(const Ref<DockingWindow>& window);
    void RaiseWindowAutoHidePopupClosedEvent(const Ref<DockingWindow>& window);
    void RaiseWindowsDockHostChangedEvent(DockingWindowsEventArgs& arguments);
    void RaiseWindowsStateChangedEvent(DockingWindowsEventArgs& arguments);
    void RaiseWindowsDraggingEvent(DockingWindowsEventArgs& arguments);
    void RaiseWindowsDraggedEvent(DockingWindowsEventArgs& arguments);
    /// The kinds to offer.
    DockGuideKinds RaiseWindowsDragOverEvent(const Ref<docking::DockHost>& draggedDockHost, const Ref<IDockTarget>& target,
                                             DockGuideKinds supported);
    // A request rather than a report: the answer, if a handler gives one, is left in the
    // arguments, so the caller has to read them after the call.
    void RaiseWindowDefaultLocationRequestedEvent(DockingWindowDefaultLocationEventArgs& arguments);
    void RaiseFloatingWindowOpeningEvent(FloatingWindowOpeningEventArgs& arguments);
    void RaiseMenuOpeningEvent(DockingMenuEventArgs& arguments);
    void RaiseNewWindowRequestedEvent();

    // Windows
    /// For whoever shows them and does not keep the dock site.
    Event<docking::DockSite&, std::nullptr_t>& Ending() { return ending; }
    void EnsureDockingWindowRegistered(const Ref<DockingWindow>& window, bool wasContainerForItem);
    /// As long as the result lives, the window is on its way out: nobody has to send it.
    base::Temporarily<const DockingWindow*> Unregister(const DockingWindow& window) { return {leaving, &window}; }
    // Compares addresses only. With no removal under way the stored pointer is null and the answer
    // is false for every window. There is one slot, so only one window at a time can be on its way
    // out.
    bool IsUnregistering(const DockingWindow& window) const { return leaving == &window; }
    // Removal from a registry destroys a window. Code that already has the window on its way out
    // marks it with Unregister and keeps the result in a named variable; a discarded result ends
    // with its statement, and the mark with it.
    bool EnsureDockingWindowUnregistered(const Ref<DockingWindow>& window);
    /// Throws when another window has the id.
    void CheckCanRegister(const DockingWindow& window) const;
    // At most one window can match, because CheckCanRegister refuses a second one with the same
    // id. Saved layouts depend on that to find their windows again.
    Ref<DockingWindow> GetDockingWindowByUniqueId(const base::Guid& uniqueId) const;
    std::vector<Ref<DockingWindow>> AllDockingWindows() const;
    std::vector<Ref<DockingWindow>> AllOpenDocuments() const;
    // Call this after a change that may affect which documents are open or their order; otherwise
    // Documents() and the document commands can go on working from the old list.
    void InvalidateOpenDocuments();
    void UpdateOpenDocuments();
    void UpdateDocumentCommands();
    // A window made from an item cannot move to another dock site alone: its item has to leave one
    // source and enter the other. The window waits in pendingAddContainer meanwhile, so that the
    // arriving item gets it back instead of a new one.
    bool TryAddItemToItemsSource(const Ref<DockingWindow>& container);
    bool TryRemoveItemFromItemsSource(const Ref<DockingWindow>& container);

    // Dock hosts: floating ones first, then the primary one
    std::vector<Ref<docking::DockHost>> AllDockHosts() const;
    // Has the same use as AllDockHosts, but reaches over the links as well, so that a dragged
    // window can find targets in other dock sites.
    std::vector<Ref<docking::DockHost>> AllLinkedDockHosts() const;
    Ref<docking::DockHost> LastFocusedOpenDockHost() const;
    void DestroyDockHost(const Ref<docking::DockHost>& dockHost);
    Ref<ToolWindow> AutoHidePopupToolWindow() const;
    /// Its container shows whether it is in use.
    void UpdateActiveContainer() const;
    void CloseAutoHidePopup(bool closeImmediately);
    // Null when there is no MDI host or when it has gone, since only a weak reference is kept.
    // Hold the result in a variable while using it instead of asking twice.
    Ref<IMdiHost> PrimaryMdiHost() const { return primaryMdiHost.lock(); }
    void CheckForPrimaryMdiHostChange();
    /// What windows may do among standard MDI windows depends on it.
    void NotifyDockingWindowsOfPrimaryMdiHostChanged();
    Event<docking::DockSite&, std::nullptr_t>& PrimaryMdiHostChanged() { return primaryMdiHostChanged; }
    // The key arrives with the dock host it was pressed in, which may be a floating one, so do not
    // assume the primary dock host here.
    virtual void ProcessDockHostKeyDown(docking::DockHost& dockHost, platform::KeyRoutedEventArgs& arguments);

    // New nodes of the layout
    Ref<SplitContainer> CreateSplitContainer(docking::DockHost& dockHost, platform::Orientation orientation);
    // The only one of these three that a derived dock site can replace. Code that builds a layout
    // has to come through here, or the replacement would be missing in some places.
    virtual Ref<ToolWindowContainer> CreateToolWindowContainer(docking::DockHost& dockHost);
    Ref<TabbedMdiContainer> CreateTabbedMdiContainer(docking::DockHost& dockHost);

    // Menus
    static Ref<platform::MenuFlyout> CreateToolWindowContainerContextMenu(const Ref<ToolWindowContainer>& container);
    // The static menu functions take all they need from their argument and work without naming a
    // dock site. The two for MDI windows are members, because they depend on the dock site they
    // are asked on.
    static Ref<platform::MenuFlyout> CreateToolWindowContextMenu(const Ref<ToolWindow>& toolWindow);
    Ref<platform::MenuFlyout> CreateTabbedMdiWindowContextMenu(const Ref<DockingWindow>& window);
    Ref<platform::MenuFlyout> CreateStandardMdiWindowContextMenu(const Ref<DockingWindow>& window);
    static Ref<platform::MenuFlyout> CreateAutoHideContextMenu(const Ref<docking::DockHost>& dockHost, Side side);

    // Floating windows, on a canvas above the rest
    const Ref<platform::Panel>& AdornmentHost() const { return adornmentHost; }
    // The frame is a separate step: a floating dock host exists first, and CreateFloatingWindow
    // then puts a window around it. In between, FindHostedFloatingWindow has no frame to return
    // for it.
    Ref<docking::DockHost> CreateFloatingDockHost();
    Ref<docking::DockHost> CreateOrFindFloatingDockHost(const base::Guid& uniqueId);
    Ref<IFloatingWindow> CreateFloatingWindow(const Ref<docking::DockHost>& dockHost,
                                              platform::Control* targetOverlayControl, Point overlayDelta, bool isTransient);
    // The list holds strong references, so a frame that has been added lives on until
    // RemoveHostedFloatingWindow is called for it, even if nobody else keeps it.
    void AddHostedFloatingWindow(const Ref<FloatingWindowControl>& window);
    void RemoveHostedFloatingWindow(const Ref<FloatingWindowControl>& window);
    const std::vector<Ref<FloatingWindowControl>>& GetHostedFloatingWindows() const { return hostedFloatingWindows; }
    /// The frame around a floating dock host; null when it is not shown.
    Ref<FloatingWindowControl> FindHostedFloatingWindow(const docking::DockHost& dockHost) const;
    std::vector<Ref<docking::DockHost>> GetFloatingDockHostsByZOrder() const;
    // Hosted frames share one canvas, so no window manager orders them. Which one covers the
    // others is decided by this function and the next.
    void BringHostedFloatingWindowToFront(const Ref<FloatingWindowControl>& window);
    void MoveHostedFloatingWindowBehind(const Ref<FloatingWindowControl>& window,
                                        const Ref<FloatingWindowControl>& targetWindow);
    // Const although it may fill the cache, which is mutable for that reason. An empty cache means
    // that the bounds have to be measured again.
    Rect HostedFloatingWindowContainerBounds() const;
    // Only drops the cached value; nothing is measured until somebody asks. That keeps it cheap
    // enough to call on each change of size or of the container, even several times in a row.
    void InvalidateHostedFloatingWindowContainerBounds() { hostedFloatingWindowContainerBounds.reset(); }

    // Dragging: one window at a time
    Ref<WindowDragProcessor> StartWindowDrag(const Ref<IFloatingWindow>& floatingWindow);
    // Ends what StartWindowDrag began, with the same floating window. Moves are reported through
    // NotifyWindowDragMove in between.
    bool StopWindowDrag(const Ref<IFloatingWindow>& floatingWindow, bool allowTargetDrop,
                        const std::function<void()>& noTargetAction);
    void NotifyWindowDragMove(Point location);
    // The drag processor serves as the flag. It has to be cleared on every way out of a drag, a
    // cancelled one included, or the dock site would count as dragging for good.
    bool IsWindowDragging() const { return windowDragProcessor != nullptr; }
    const Ref<DockGuidePanel>& HostedDockGuidePanel() const { return hostedDockGuidePanel; }
    void SetHostedDockGuidePanel(const Ref<DockGuidePanel>& value);

    // Restoring a layout: serialization/lazy_layout_data.cpp. What it says of windows that are not here yet waits for them.
    bool IsDeserializingLayout() const { return isDeserializingLayout; }
    void SetIsDeserializingLayout(bool value) { isDeserializingLayout = value; }
    // A reference to the live list. Since ApplyLazyLayoutData uses up entries, a loop that calls
    // it should run over a copy.
    const std::vector<Ref<XmlDockingWindow>>& LazyLayoutData() const { return lazyLayoutData; }
    // Appends and compares nothing, so the list has the order of the calls. Entries stay until
    // they are applied or the whole list is cleared.
    void AddLazyLayoutWindow(const Ref<XmlDockingWindow>& data) { lazyLayoutData.push_back(data); }
    void ClearLazyLayoutData() { lazyLayoutData.clear(); }
    // With mustBeToolWindow set, an entry for a document does not count even if its id fits, so
    // that a tool window is not given the place of a document.
    bool HasLazyLayoutData(const base::Guid& uniqueId, bool mustBeToolWindow) const;
    Ref<XmlDockingWindow> GetLazyLayoutData(const DockingWindow& window) const;
    /// Each is used once.
    void ApplyLazyLayoutData(const Ref<DockingWindow>& window);
    /// Of the open documents, the one that was in front last, unless there is a primary one already.
    void EnsurePrimaryDocument();

    // As a dock target the dock site stands for its primary dock host. The result is null while
    // there is none, and the pointer does not keep the dock host alive.
    docking::DockHost* GetDockHost() const override { return primaryDockHost.get(); }
    // The interface asks for a writable pointer from a const function, hence the cast. It removes
    // only the const that this function adds; changing a dock site through it is valid because the
    // object itself is not const.
    docking::DockSite* GetDockSite() const override { return const_cast<docking::DockSite*>(this); }
    // The side makes no difference: what is dropped on the dock site itself ends up docked, at any
    // edge or without one.
    DockingWindowState GetState(std::optional<Side>) const override { return DockingWindowState::Docked; }
    std::vector<Ref<IHierarchyNode>> ChildNodes() const override;

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

    // Run before the handlers of the events with these names
    virtual void OnFloatingWindowOpening(FloatingWindowOpeningEventArgs&) {}
    virtual void OnMdiKindChanged() {}
    virtual void OnMenuOpening(DockingMenuEventArgs&) {}
    virtual void OnNewWindowRequested() {}
    virtual void OnPrimaryDocumentChanged(DockingWindowEventArgs&) {}
    virtual void OnWindowActivated(DockingWindowEventArgs&) {}
    virtual void OnWindowAutoHidePopupClosed(DockingWindowEventArgs&) {}
    virtual void OnWindowAutoHidePopupOpened(DockingWindowEventArgs&) {}
    virtual void OnWindowDeactivated(DockingWindowEventArgs&) {}
    virtual void OnWindowDefaultLocationRequested(DockingWindowDefaultLocationEventArgs&) {}
    virtual void OnWindowRegistered(DockingWindowEventArgs&) {}
    virtual void OnWindowsAutoHiding(DockingWindowsAutoHidingEventArgs&) {}
    virtual void OnWindowsClosed(DockingWindowsEventArgs&) {}
    virtual void OnWindowsClosing(DockingWindowsEventArgs&) {}
    virtual void OnWindowsDockHostChanged(DockingWindowsEventArgs&) {}
    virtual void OnWindowsDragged(DockingWindowsEventArgs&) {}
    virtual void OnWindowsDragging(DockingWindowsEventArgs&) {}
    virtual void OnWindowsDragOver(DockingWindowsDragOverEventArgs&) {}
    virtual void OnWindowsOpened(DockingWindowsEventArgs&) {}
    virtual void OnWindowsOpening(DockingWindowsEventArgs&) {}
    virtual void OnWindowsStateChanged(DockingWindowsEventArgs&) {}
    virtual void OnWindowUnregistered(DockingWindowEventArgs&) {}

    // How items become windows
    virtual bool IsItemItsOwnContainerOverride(const Value& item, DockingWindowItemKind kind) const;
    virtual Ref<DockingWindow> GetContainerForItemOverride(DockingWindowItemKind kind);
    // Belongs together with the next function: what an override attaches to the window for its
    // item here has to be detached there, or a window that outlives its item would keep hold of
    // it.
    virtual void PrepareContainerForItemOverride(DockingWindow& container, const Value& item, DockingWindowItemKind kind);
    virtual void ClearContainerForItemOverride(DockingWindow& container, const Value& item, DockingWindowItemKind kind);
    // Empty on purpose: the windows are made in the private OnItemsSourceChanged, so an override
    // that does not call the base loses nothing.
    virtual void OnToolItemsSourceChanged(const Value& /*oldValue*/, const Value& /*newValue*/) {}
    virtual void OnDocumentItemsSourceChanged(const Value& /*oldValue*/, const Value& /*newValue*/) {}

private:
    /// Asks the dock site before a window comes, and refuses to be emptied or exchanged.
    template <class Window>
    class Registry : public DockingWindowCollectionBase<Window> {
        CLASS(Registry, DockingWindowCollectionBase<Window>)
    public:
        // Runs while the dock site is still being constructed, so it may only store the reference.
        // Calling anything on the dock site here would reach members that do not exist yet.
        explicit Registry(const docking::DockSite& dockSite) : dockSite(dockSite) {}

    protected:
        void InsertItem(int index, Ref<Window> window) override {
            // Must come before the insertion: if the check throws, the collection is untouched and
            // no change is reported. It must also come before the move below, which empties the
            // pointer. A plain pointer is passed, so an empty reference arrives as null.
            dockSite.CheckCanAdd(window.get());
            DockingWindowCollectionBase<Window>::InsertItem(index, std::move(window));
        }
        // An exchange would bring in a window past the check in InsertItem and drop another in the
        // same step. Callers remove the old window and add the new one instead.
        void SetItem(int, Ref<Window>) override { ThrowNotSupported(); }
        // Since removing a window destroys it, windows have to go one at a time, each with its own
        // change for the dock site to handle.
        void ClearItems() override { ThrowNotSupported(); }

    private:
        // Const, so a registry can ask the dock site but not alter it. The reference also ties the
        // registry to one address: a dock site must not be copied or moved, or the registries
        // would still ask the former one.
        const docking::DockSite& dockSite;
    };
    // Outside the template and static, so both kinds of registry share one definition. The
    // attribute tells the compiler that no code after the call is reached.
    [[noreturn]] static void ThrowNotSupported();

    void CheckCanAdd(const DockingWindow* window) const;
    // Hears of a change that has already happened and so cannot refuse it. Refusals belong in
    // CheckCanAdd, which the registries call beforehand.
    void OnWindowsChanged(const base::CollectionChangedEventArgs& change);
    void OnLoaded();
    // Takes the windows by value: closing changes the collections they came from, and a loop over
    // one of those would be disturbed.
    void CloseUnwanted(std::vector<Ref<DockingWindow>> windows);
    void SetPrimaryDockHost(const Ref<docking::DockHost>& value);
    void OnActiveWindowChanged(const Ref<DockingWindow>& oldValue, const Ref<DockingWindow>& newValue);
    void PrimaryDocumentHasChanged();
    void MdiKindHasChanged();
    void OnSwitcherChanged(const Ref<SwitcherBase>& oldValue, const Ref<SwitcherBase>& newValue);
    struct GeneratedWindows {
        // Position matters: the window at index 2 belongs to the item at index 2. Each insertion,
        // move or removal in the source has to be repeated here at the same index, or later
        // changes would hit the wrong windows.
        std::vector<Ref<DockingWindow>> windows;  // in the order of the items
        Subscription source;
    };
    Value ItemsSource(DockingWindowItemKind kind) const;
    // The kind is used as an index without a check, so the enumeration may have only the values 0
    // and 1. A third kind would need a larger array.
    GeneratedWindows& Generated(DockingWindowItemKind kind) { return generated[static_cast<size_t>(kind)]; }
    void OnItemsSourceChanged(const platform::PropertyChange& change);
    // Handles a change of single items, so that the other windows keep their place and state.
    // RebuildContainers is the costly way, which makes them all anew.
    void OnItemsChanged(DockingWindowItemKind kind, const base::CollectionChangedEventArgs& change);
    void RebuildContainers(DockingWindowItemKind kind);
    void RebuildToolContainers() { RebuildContainers(DockingWindowItemKind::Tool); }
    void RebuildDocumentContainers() { RebuildContainers(DockingWindowItemKind::Document); }
    /// The given one is used unless the item is a window itself; without one, a new window is made.
    Ref<DockingWindow> MakeContainer(const Value& item, DockingWindowItemKind kind, Ref<DockingWindow> container);
    void DestroyContainer(const Ref<DockingWindow>& container, const Value& item, DockingWindowItemKind kind);
    // Comes after the container is prepared, because it is the container style that may ask for an
    // open window.
    void OpenContainerIfWanted(const Ref<DockingWindow>& window);

    void CreateCommands();
    void UpdateMdiCommands();
    // The settings of the dock site are what windows fall back on, so a change here can alter what
    // they allow without any property of their own changing. They have to be told.
    void OnWindowSettingChanged(const platform::PropertyChange& change);
    void UpdateFloatingTitles();
    void UpdateTabImages();
    void UpdateSplitters();
    void ShowHostedFloatingWindows();
    void ResetHostedFloatingWindowFades();

    // Members are destroyed in reverse order, so by the time the registries go, the events further
    // down no longer exist. Whatever has to be reported about the last windows must be done in the
    // destructor's body.
    Registry<ToolWindow> toolWindows{*this};
    Registry<DocumentWindow> documentWindows{*this};
    DockingWindowCollection openDocuments;
    // The last chance for listeners with a plain pointer to let go of it. It has to be raised
    // while the dock site is still whole.
    Event<docking::DockSite&, std::nullptr_t> ending;
    // Serves only for comparison and keeps nothing alive, so it must not be used to reach the
    // window.
    const DockingWindow* leaving = nullptr;
    // Starts as false, so the first request builds the list instead of returning the empty one.
    bool areOpenDocumentsValid = false;
    std::vector<Subscription> subscriptions;

    Ref<docking::DockHost> primaryDockHost;
    base::ObservableCollection<Ref<docking::DockHost>> floatingDockHosts;
    // The order of the entries follows the values of Side, which therefore have to stay within 0
    // to 3.
    std::array<ToolWindowContainerCollection, 4> autoHideContainers;  // while there is no primary dock host
    Ref<platform::Panel> adornmentHost;
    // Weak, because the layout owns the MDI host and may drop it at any time; a strong reference
    // would keep a host alive that is no longer part of the layout.
    WeakRef<IMdiHost> primaryMdiHost;
    bool isInitialized = false;
    bool isDeserializingLayout = false;
    std::vector<Ref<XmlDockingWindow>> lazyLayoutData;

    std::array<GeneratedWindows, 2> generated;  // by kind
    // One flag for both kinds: while the containers of one kind are being rebuilt, it is set for
    // the other as well.
    bool isRebuildingContainers = false;
    // To be cleared once the item has arrived. If it stayed, the next unrelated item would be
    // given this window.
    Ref<DockingWindow> pendingAddContainer;  // comes with its item from another dock site

    // Both ends of a link are stored, one in each dock site. Strong references would form a
    // circle, and neither of the two would ever be destroyed.
    std::vector<WeakRef<docking::DockSite>> linkedDockSites;
    Ref<WindowDragProcessor> windowDragProcessor;
    Ref<DockGuidePanel> hostedDockGuidePanel;
    std::vector<Ref<FloatingWindowControl>> hostedFloatingWindows;
    // Empty means unknown, not an empty rectangle. It is mutable so that the const getter can fill
    // it.
    mutable std::optional<Rect> hostedFloatingWindowContainerBounds;

    // Filled in by CreateCommands; until then these are empty, so nothing may ask for a command
    // before that.
    Ref<ui::DelegateCommand> activateNextDocumentCommand;
    Ref<ui::DelegateCommand> activatePreviousDocumentCommand;
    Ref<ui::DelegateCommand> activatePrimaryDocumentCommand;
    Ref<ui::DelegateCommand> cascadeDocumentsCommand;
    Ref<ui::DelegateCommand> closeAllDocumentsCommand;
    Ref<ui::DelegateCommand> closePrimaryDocumentCommand;
    Ref<ui::DelegateCommand> setMdiKindCommand;
    Ref<ui::DelegateCommand> tileDocumentsHorizontallyCommand;
    Ref<ui::DelegateCommand> tileDocumentsVerticallyCommand;

    SiteEvent<DockingWindowEventArgs> windowRegistered;
    SiteEvent<DockingWindowEventArgs> windowUnregistered;
    SiteEvent<DockingWindowEventArgs> windowActivated;
    SiteEvent<DockingWindowEventArgs> windowDeactivated;
    SiteEvent<DockingWindowEventArgs> primaryDocumentChanged;
    SiteEvent<DockingWindowsEventArgs> windowsOpening;
    SiteEvent<DockingWindowsEventArgs> windowsOpened;
    SiteEvent<DockingWindowsEventArgs> windowsClosing;
    SiteEvent<DockingWindowsEventArgs> windowsClosed;
    SiteEvent<DockingWindowsAutoHidingEventArgs> windowsAutoHiding;
    SiteEvent<DockingWindowEventArgs> windowAutoHidePopupOpened;
    SiteEvent<DockingWindowEventArgs> windowAutoHidePopupClosed;
    SiteEvent<DockingWindowsEventArgs> windowsDockHostChanged;
    SiteEvent<DockingWindowsEventArgs> windowsStateChanged;
    SiteEvent<DockingWindowsEventArgs> windowsDragging;
    SiteEvent<DockingWindowsEventArgs> windowsDragged;
    SiteEvent<DockingWindowsDragOverEventArgs> windowsDragOver;
    SiteEvent<DockingWindowDefaultLocationEventArgs> windowDefaultLocationRequested;
    SiteEvent<FloatingWindowOpeningEventArgs> floatingWindowOpening;
    SiteEvent<DockingMenuEventArgs> menuOpening;
    Event<docking::DockSite&, std::nullptr_t> mdiKindChanged;
    Event<docking::DockSite&, std::nullptr_t> newWindowRequested;
    // Has no overridable function beside it, unlike the events above: it serves the rest of the
    // library.
    Event<docking::DockSite&, std::nullptr_t> primaryMdiHostChanged;
};

}  // namespace veltramond::docking
