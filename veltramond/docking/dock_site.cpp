/*
 * Keeps the windows of a docking layout together with the dock hosts that show them, one primary
 * and any number of floating ones. Changes in the two window lists register or destroy windows;
 * changes of the primary dock host or its MDI host are carried over to the floating ones. The open
 * documents are a cached list that is marked as stale and rebuilt later. Most state changes end in
 * an event, where the overridable function runs before the handlers. Several functions are entered
 * again through the changes they make, so the order of storing a value and announcing it matters.
 */
#include "veltramond/docking/dock_site.h"

#include "veltramond/base/unicode.h"
#include "veltramond/docking/automation/docking_automation_peers.h"
#include "veltramond/docking/frames/floating_window_control.h"
#include "veltramond/docking/layout/split_container.h"
#include "veltramond/docking/layout/standard_mdi_host.h"
#include "veltramond/docking/layout/tabbed_mdi_container.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/layout/workspace.h"
#include "veltramond/docking/logic/handler_failures.h"
#include "veltramond/docking/logic/layout_change_processor.h"
#include "veltramond/docking/string_resources.h"
#include "veltramond/docking/switcher/standard_switcher.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/input/key_events.h"

#include <algorithm>

namespace veltramond::docking {

DockSite::DockSite() = default;

void DockSite::OnConstructed() {
    Control::OnConstructed();
    CreateCommands();
    SetSwitcher(Make<StandardSwitcher>());
    // Both lists get the same handler. The subscriptions are kept, so that the destructor can end
    // them before anything else goes.
    auto follow = [this](auto& windows) {
        subscriptions.push_back(windows.CollectionChanged().Subscribe(
            [this](auto&, const base::CollectionChangedEventArgs& change) { OnWindowsChanged(change); }));
    };
    follow(toolWindows);
    follow(documentWindows);
    subscriptions.push_back(Loaded().Subscribe([this](auto&, auto) { OnLoaded(); }));
}

/// Whatever others still hold does not refer to the dock site any more.
DockSite::~DockSite() {
    // This comes first: a window added to a list from here on would make OnWindowsChanged take a
    // reference to an object that is being destroyed.
    subscriptions.clear();
    for (const auto& dockHost : AllDockHosts()) dockHost->SetDockSite(nullptr);
    ending.Raise(*this, nullptr);
}

Ref<platform::AutomationPeer> DockSite::OnCreateAutomationPeer() {
    return Make<LayoutAutomationPeer>(*this, platform::AutomationControlType::Group, u"dock site");
}

void DockSite::OnApplyTemplate() {
    // Needs the old dock host, which is still the primary one at this point. The popup is closed
    // at once, since its host is about to be replaced.
    CloseAutoHidePopup(true);
    Control::OnApplyTemplate();
    // The former panel lets go of its children before the hosted floating windows are shown with
    // the new one; an element cannot stand in two panels.
    if (adornmentHost) adornmentHost->Children().Clear();
    adornmentHost = GetTemplateChild<platform::Panel>(u"PART_AdornmentHost");
    ShowHostedFloatingWindows();
    SetPrimaryDockHost(GetTemplateChild<docking::DockHost>(u"PART_DockHost"));
}

void DockSite::OnLoaded() {
    // Nobody has told of the windows that the first layout brought.
    InvalidateOpenDocuments();
    EnsurePrimaryDocument();
    // Loaded can come more than once, but the windows are sorted out only the first time that
    // there is a primary dock host. Until then the flag stays false, and the next Loaded tries
    // again.
    if (isInitialized || !primaryDockHost) return;
    isInitialized = true;
    CloseUnwanted(HierarchyHelper::FindAll<DockingWindow>(*this));
}

/// A layout may come with windows that are not to be open at the start.
void DockSite::CloseUnwanted(std::vector<Ref<DockingWindow>> windows) {
    // IsCurrentlyOpen tells whether the window stands in the layout, IsOpen whether it is meant
    // to. What remains is the windows that stand there with IsOpen false.
    std::erase_if(windows, [](const auto& window) { return window->IsOpen() || !window->IsCurrentlyOpen(); });
    if (!windows.empty()) LayoutChangeProcessor(*this).Close(windows, DockingWindowCloseReason::Other, true, true);
}

void DockSite::EnsurePrimaryDocument() {
    // A primary document that is set already is kept, whatever else is open.
    if (PrimaryDocument()) return;
    auto open = AllOpenDocuments();
    auto primary = PrimaryMdiHost() ? PrimaryMdiHost()->PrimaryWindow() : nullptr;
    auto latest = std::ranges::max_element(open, {}, [](const auto& window) { return window->LastActiveDateTime(); });
    // The choice of the MDI host counts only if it is among the open documents. Otherwise the
    // document that was active last is taken, or null when none is open; max_element answers the
    // end of an empty list.
    if (std::ranges::find(open, primary) == open.end()) primary = latest == open.end() ? nullptr : *latest;
    ChangeValue(PrimaryDocumentProperty(), primary);
}

// --- Windows

void DockSite::ThrowNotSupported() {
    throw base::NotSupportedException(u"Windows come and go one by one.");
}

void DockSite::CheckCanRegister(const DockingWindow& window) const {
    auto twin = GetDockingWindowByUniqueId(window.UniqueId());
    // Finding the window itself is no conflict. The check is about another window with the same
    // id, in either of the two lists.
    if (!twin || twin.get() == &window) return;
    throw base::InvalidOperationException(
        SR::GetString(SRName::ExDockSiteRegistryAlreadyContainsDockingWindow, {window.UniqueId().ToString()}));
}

void DockSite::CheckCanAdd(const DockingWindow* window) const {
    if (!window) throw base::ArgumentNullException(u"item");
    // A window that belongs to this site already may pass; one of another site must leave that
    // first.
    if (window->GetDockSite() && window->GetDockSite() != this) {
        throw base::InvalidOperationException(
            SR::GetString(SRName::ExDockSiteDockingWindowAlreadyRegistered, {window->Title().value_or(u"")}));
    }
    CheckCanRegister(*window);
}

void DockSite::OnWindowsChanged(const base::CollectionChangedEventArgs& change) {
    // A move changes the order and not who belongs to the site.
    if (change.action == base::CollectionChange::Move) return;
    for (const auto& item : change.newItems) item.As<Ref<DockingWindow>>()->SetDockSite(RefTo(this));
    for (const auto& item : change.oldItems) {
        auto window = item.As<Ref<DockingWindow>>();
        // A window that has left the site already is not destroyed again.
        // EnsureDockingWindowUnregistered also takes windows out of the lists and so leads here.
        if (window->GetDockSite() == this) window->Destroy();
    }
}

void DockSite::EnsureDockingWindowRegistered(const Ref<DockingWindow>& window, bool wasContainerForItem) {
    if (wasContainerForItem && CanUpdateItemsSourceOnUnregister()) {
        // The guard lasts until the end of the block: the items source may touch IsOpen while it
        // takes the window in, and that must not count as a wish to open or close it.
        auto ignoring = window->IgnoreIsOpenChanges();
        if (TryAddItemToItemsSource(window)) window->SetIsContainerForItem(true);
    }
    auto toolWindow = base::As<ToolWindow>(window);
    auto document = base::As<DocumentWindow>(window);
    // Add comes back to this object through OnWindowsChanged, and the window may be in the list
    // before this is called. The check keeps it from being added twice.
    if (toolWindow && !toolWindows.Contains(toolWindow)) toolWindows.Add(toolWindow);
    if (document && !documentWindows.Contains(document)) documentWindows.Add(document);
    DockingWindowEventArgs arguments;
    arguments.window = window;
    HandlerFailures::Call([&] {
        OnWindowRegistered(arguments);
        windowRegistered.Raise(*this, arguments);
    });
    OpenContainerIfWanted(window);
    // It stands in a later layout.
    if (isInitialized && window->IsCurrentlyOpen() && !window->IsOpen()) {
        // Put off until the layout has settled. CloseUnwanted looks at the window again when it
        // runs, so one that has been opened or taken out meanwhile is left alone.
        RunLater([this, window] { CloseUnwanted({window}); });
    }
}

bool DockSite::EnsureDockingWindowUnregistered(const Ref<DockingWindow>& window) {
    // Somebody may have taken it out of the list, which is how it comes to leave.
    if (auto toolWindow = base::As<ToolWindow>(window)) toolWindows.Remove(toolWindow);
    if (auto document = base::As<DocumentWindow>(window)) documentWindows.Remove(document);
    DockingWindowEventArgs arguments;
    arguments.window = window;
    HandlerFailures::Call([&] {
        OnWindowUnregistered(arguments);
        windowUnregistered.Raise(*this, arguments);
    });
    // The answer tells whether the window stood for an item, the same fact that
    // EnsureDockingWindowRegistered takes as wasContainerForItem.
    if (!window->IsContainerForItem()) return false;
    // Cleared even when the items source is not to be updated, so that the window no longer counts
    // as a container after it has left.
    window->SetIsContainerForItem(false);
    if (CanUpdateItemsSourceOnUnregister()) TryRemoveItemFromItemsSource(window);
    return true;
}

// Looks in both lists, since an id must be unique across tool windows and documents together.
Ref<DockingWindow> DockSite::GetDockingWindowByUniqueId(const base::Guid& uniqueId) const {
    if (auto toolWindow = toolWindows.Find(uniqueId)) return toolWindow;
    return documentWindows.Find(uniqueId);
}

std::vector<Ref<DockingWindow>> DockSite::AllDockingWindows() const {
    // Documents come first, then tool windows, each in the order of its list.
    std::vector<Ref<DockingWindow>> windows(documentWindows.begin(), documentWindows.end());
    windows.insert(windows.end(), toolWindows.begin(), toolWindows.end());
    return windows;
}

std::vector<Ref<DockingWindow>> DockSite::AllOpenDocuments() const {
    auto windows = AllDockingWindows();
    std::erase_if(windows, [](const auto& window) {
        // Decided by state and not by type: a tool window that is docked among the documents
        // counts as one.
        return !window->IsCurrentlyOpen() || window->CurrentState() != DockingWindowState::Document;
    });
    return windows;
}

const DockingWindowCollection& DockSite::Documents() {
    // The list is rebuilt only when somebody asks after it went stale.
    if (!areOpenDocumentsValid) UpdateOpenDocuments();
    return openDocuments;
}

void DockSite::InvalidateOpenDocuments() {
    areOpenDocumentsValid = false;
    // Without a view the list is merely marked, and the next call of Documents brings it up to
    // date. With one, a rebuild is put off; several marks before it runs cost one rebuild, because
    // Documents does nothing when the list is valid.
    if (!View()) return;
    RunLater([this] { Documents(); });
}

void DockSite::UpdateOpenDocuments() {
    {
        // Clearing and refilling count as one change for those who watch the list. The batch ends
        // with the inner block, before the commands are updated.
        ui::UpdateBatch batch(openDocuments);
        openDocuments.Clear();
        for (const auto& dockHost : AllDockHosts()) {
            if (auto mdiHost = dockHost->MdiHostInternal()) openDocuments.AddRange(mdiHost->GetDocuments());
        }
        // Set while the batch is still open, so that a watcher who calls Documents when he hears
        // of the change gets this list and does not start another rebuild.
        areOpenDocumentsValid = true;
    }
    UpdateDocumentCommands();
}

// --- The one in front

void DockSite::OnActiveWindowChanged(const Ref<DockingWindow>& oldValue, const Ref<DockingWindow>& newValue) {
    DockingWindowEventArgs arguments;
    if (oldValue) {
        // The old window goes inactive in full, handlers included, before the new one is touched.
        oldValue->ChangeValue(DockingWindow::IsActiveProperty(), false);
        if (auto container = oldValue->ParentActiveContainer()) container->UpdateIsActive();
        arguments.window = oldValue;
        HandlerFailures::Call([&] {
            OnWindowDeactivated(arguments);
            windowDeactivated.Raise(*this, arguments);
        });
        // An auto-hidden window that has slid in stays only while it is active. False lets the
        // popup take its normal way out.
        if (oldValue == AutoHidePopupToolWindow()) CloseAutoHidePopup(false);
    }
    // A handler may have activated another one.
    if (newValue && newValue == ActiveWindow()) {
        newValue->ChangeValue(DockingWindow::IsActiveProperty(), true);
        UpdateActiveContainer();
        auto* dockHost = newValue->GetDockHost();
        // Null when the window is in the main layout or has no dock host; then there is no frame
        // to bring forward.
        auto* frame = dockHost ? platform::VisualTreeHelper::GetAncestor<FloatingWindowControl>(*dockHost) : nullptr;
        if (frame) BringHostedFloatingWindowToFront(RefOf(frame));
        // Set before the activation is announced, so that handlers find the primary document up to
        // date. A tool window in the document state becomes it as well.
        if (newValue->CurrentState() == DockingWindowState::Document) ChangeValue(PrimaryDocumentProperty(), newValue);
        arguments.window = newValue;
        HandlerFailures::Call([&] {
            OnWindowActivated(arguments);
            windowActivated.Raise(*this, arguments);
        });
    }
}

void DockSite::UpdateActiveContainer() const {
    auto container = ActiveWindow() ? ActiveWindow()->ParentActiveContainer() : nullptr;
    // One that still shows another window follows when it selects this one.
    if (container && container->SelectedWindow() == ActiveWindow()) container->UpdateIsActive();
}

void DockSite::PrimaryDocumentHasChanged() {
    // The primary document may change for a moment while containers are rebuilt; no event tells of
    // that.
    if (isRebuildingContainers) return;
    DockingWindowEventArgs arguments;
    arguments.window = PrimaryDocument();
    HandlerFailures::Call([&] {
        OnPrimaryDocumentChanged(arguments);
        primaryDocumentChanged.Raise(*this, arguments);
    });
}

// --- Dock hosts

ToolWindowContainerCollection& DockSite::AutoHideContainers(Side side) {
    // The dock host has its own lists, and those of the site serve only while there is none. The
    // same call therefore means another place before and after primaryDockHost changes, which
    // SetPrimaryDockHost uses.
    return primaryDockHost ? primaryDockHost->AutoHideContainers(side) : autoHideContainers[static_cast<size_t>(side)];
}

/// Auto-hidden containers wait here while there is no dock host.
void DockSite::SetPrimaryDockHost(const Ref<docking::DockHost>& value) {
    if (value == primaryDockHost) return;
    std::array<std::vector<Ref<ToolWindowContainer>>, 4> waiting;
    for (size_t side = 0; side < waiting.size(); ++side) {
        auto& containers = AutoHideContainers(static_cast<Side>(side));
        while (containers.Count() > 0) {
            // Taken into the waiting list before it is removed, so that a reference holds the
            // container while it is in neither place. Taking from the front keeps the order.
            waiting[side].push_back(containers[0]);
            containers.RemoveAt(0);
        }
    }
    // The layout has gone over to the new one already, and is in this dock site all the time.
    auto former = std::exchange(primaryDockHost, value);
    if (primaryDockHost) primaryDockHost->SetDockSite(this);
    if (former) {
        former->SetDockSite(nullptr);
        // Somebody may still hold it, and it must not take the layout back when that changes.
        former->ClearValue(DockHost::ChildProperty());
    }
    // primaryDockHost has been exchanged by now, so this fills the lists of the new dock host, or
    // those of the site when there is no new one.
    for (size_t side = 0; side < waiting.size(); ++side) AutoHideContainers(static_cast<Side>(side)).AddRange(waiting[side]);
    // Comes last, since it compares the MDI host of the dock host that is now the primary one.
    CheckForPrimaryMdiHostChange();
}

std::vector<Ref<docking::DockHost>> DockSite::AllDockHosts() const {
    // A new list at each call, so callers can go through it while dock hosts come and go. Floating
    // ones come first, the primary one last.
    std::vector<Ref<docking::DockHost>> dockHosts(floatingDockHosts.begin(), floatingDockHosts.end());
    if (primaryDockHost) dockHosts.push_back(primaryDockHost);
    return dockHosts;
}

std::vector<Ref<IHierarchyNode>> DockSite::ChildNodes() const {
    auto dockHosts = AllDockHosts();
    return {dockHosts.begin(), dockHosts.end()};
}

Ref<docking::DockHost> DockSite::LastFocusedOpenDockHost() const {
    auto dockHosts = AllDockHosts();
    std::erase_if(dockHosts, [](const auto& dockHost) { return !dockHost->IsOpen(); });
    auto latest =
        std::ranges::max_element(dockHosts, {}, [](const auto& dockHost) { return dockHost->LastFocusedDateTime(); });
    // With no open dock host the primary one is the answer, and that may be null.
    return latest == dockHosts.end() ? primaryDockHost : *latest;
}

void DockSite::DestroyDockHost(const Ref<docking::DockHost>& dockHost) {
    // Remove answers true only for a floating dock host, whose MDI host then has to give up its
    // tie to the primary one.
    if (floatingDockHosts.Remove(dockHost)) {
        if (auto mdiHost = dockHost->MdiHostInternal()) mdiHost->DetachFromPrimaryDockHost();
    }
    // Goes through the setter, which moves auto-hidden containers back to the site and updates the
    // MDI host.
    if (dockHost == primaryDockHost) SetPrimaryDockHost(nullptr);
    dockHost->SetDockSite(nullptr);
}

Ref<ToolWindow> DockSite::AutoHidePopupToolWindow() const {
    for (const auto& dockHost : AllDockHosts()) {
        // The first open popup wins, and floating dock hosts are asked before the primary one.
        if (dockHost->IsAutoHidePopupOpen()) return dockHost->AutoHidePopupToolWindow();
    }
    return nullptr;
}

void DockSite::CloseAutoHidePopup(bool closeImmediately) {
    for (const auto& dockHost : AllDockHosts()) dockHost->CloseAutoHidePopup(closeImmediately, false);
}

Ref<SplitContainer> DockSite::CreateSplitContainer(docking::DockHost& dockHost, platform::Orientation orientation) {
    auto container = Make<SplitContainer>();
    // The container learns its dock host here, before the caller puts it into a layout. The two
    // functions below do the same.
    container->SetDockHost(&dockHost);
    container->SetOrientation(orientation);
    return container;
}

Ref<ToolWindowContainer> DockSite::CreateToolWindowContainer(docking::DockHost& dockHost) {
    auto container = Make<ToolWindowContainer>();
    container->SetDockHost(&dockHost);
    return container;
}

Ref<TabbedMdiContainer> DockSite::CreateTabbedMdiContainer(docking::DockHost& dockHost) {
    auto container = Make<TabbedMdiContainer>();
    container->SetDockHost(&dockHost);
    return container;
}

// --- The place for documents

void DockSite::CheckForPrimaryMdiHostChange() {
    auto mdiHost = primaryDockHost ? primaryDockHost->MdiHostInternal() : nullptr;
    // The site refers to the MDI host weakly and does not keep it alive.
    if (mdiHost == primaryMdiHost.lock()) return;
    // Stored before anything is announced: if one of the steps below leads back here, the
    // comparison above finds nothing new and ends it.
    primaryMdiHost = mdiHost;
    // MdiKindHasChanged compares the kind with the MDI host in place. Here the two agree already,
    // so it does not make another host.
    ChangeValue(MdiKindProperty(), mdiHost ? mdiHost->Kind() : docking::MdiKind::None);
    NotifyDockingWindowsOfPrimaryMdiHostChanged();
    // Goes through a copy, because closing an empty floating window can take its dock host out of
    // the collection.
    for (const auto& dockHost : std::vector(floatingDockHosts.begin(), floatingDockHosts.end())) {
        dockHost->SetMdiHostInternal(mdiHost ? mdiHost->CloneForFloatingDockHost() : nullptr);
        // The places that it may have held for documents are gone.
        if (!dockHost->IsInLayoutChange()) dockHost->CloseFloatingWindowIfEmpty();
    }
    primaryMdiHostChanged.Raise(*this, nullptr);
}

void DockSite::NotifyDockingWindowsOfPrimaryMdiHostChanged() {
    for (const auto& window : AllDockingWindows()) {
        // Whether a window can be maximized or minimized may come from the MDI host, so each
        // window has to work these values out again.
        window->UpdateWhatFollowsFrom(StandardMdiHost::CanWindowsMaximizeProperty());
        window->UpdateWhatFollowsFrom(StandardMdiHost::CanWindowsMinimizeProperty());
    }
}

void DockSite::MdiKindHasChanged() {
    auto current = primaryDockHost ? primaryDockHost->MdiHostInternal() : nullptr;
    // The kind can change from either end. If it follows a new MDI host, both agree and nothing is
    // made. If somebody sets it, a matching host is made, or for None the present one is taken
    // away.
    if (MdiKind() != (current ? current->Kind() : docking::MdiKind::None) && primaryDockHost) {
        Ref<IMdiHost> next;
        if (MdiKind() == docking::MdiKind::Tabbed) next = Make<TabbedMdiHost>();
        if (MdiKind() == docking::MdiKind::Standard) next = Make<StandardMdiHost>();
        primaryDockHost->SetMdiHostInternal(next);
    }
    UpdateMdiCommands();
    OnMdiKindChanged();
    mdiKindChanged.Raise(*this, nullptr);
}

// --- Events: the overridable function first, then the handlers

static void UpdateIsOpen(const DockingWindowsEventArgs& arguments) {
    for (const auto& window : arguments.windows) window->UpdateIsOpenFromIsCurrentlyOpen();
}

// Raised before the fact and without HandlerFailures::Call, unlike the event for opened windows.
// The caller reads from the arguments what handlers have set there.
void DockSite::RaiseWindowsOpeningEvent(DockingWindowsEventArgs& arguments) {
    OnWindowsOpening(arguments);
    windowsOpening.Raise(*this, arguments);
}

void DockSite::RaiseWindowsOpenedEvent(DockingWindowsEventArgs& arguments) {
    // IsOpen is brought in line with the layout first, so that handlers do not see the old value.
    UpdateIsOpen(arguments);
    HandlerFailures::Call([&] {
        OnWindowsOpened(arguments);
        windowsOpened.Raise(*this, arguments);
    });
}

void DockSite::RaiseWindowsClosingEvent(DockingWindowsEventArgs& arguments) {
    OnWindowsClosing(arguments);
    windowsClosing.Raise(*this, arguments);
}

void DockSite::RaiseWindowsClosedEvent(DockingWindowsEventArgs& arguments) {
    // As for opened windows, handlers find IsOpen already changed.
    UpdateIsOpen(arguments);
    HandlerFailures::Call([&] {
        OnWindowsClosed(arguments);
        windowsClosed.Raise(*this, arguments);
    });
}

void DockSite::RaiseWindowsAutoHidingEvent(DockingWindowsAutoHidingEventArgs& arguments) {
    OnWindowsAutoHiding(arguments);
    windowsAutoHiding.Raise(*this, arguments);
}

void DockSite::RaiseWindowAutoHidePopupOpenedEvent(const Ref<DockingWindow>& window) {
    DockingWindowEventArgs arguments;
    arguments.window = window;
    HandlerFailures::Call([&] {
        OnWindowAutoHidePopupOpened(arguments);
        windowAutoHidePopupOpened.Raise(*this, arguments);
    });
}

void DockSite::RaiseWindowAutoHidePopupClosedEvent(const Ref<DockingWindow>& window) {
    DockingWindowEventArgs arguments;
    arguments.window = window;
    HandlerFailures::Call([&] {
        OnWindowAutoHidePopupClosed(arguments);
        windowAutoHidePopupClosed.Raise(*this, arguments);
    });
}

void DockSite::RaiseWindowsDockHostChangedEvent(DockingWindowsEventArgs& arguments) {
    HandlerFailures::Call([&] {
        OnWindowsDockHostChanged(arguments);
        windowsDockHostChanged.Raise(*this, arguments);
    });
}

void DockSite::RaiseWindowsStateChangedEvent(DockingWindowsEventArgs& arguments) {
    HandlerFailures::Call([&] {
        OnWindowsStateChanged(arguments);
        windowsStateChanged.Raise(*this, arguments);
    });
}

void DockSite::RaiseWindowsDraggingEvent(DockingWindowsEventArgs& arguments) {
    HandlerFailures::Call([&] {
        OnWindowsDragging(arguments);
        windowsDragging.Raise(*this, arguments);
    });
}

void DockSite::RaiseWindowsDraggedEvent(DockingWindowsEventArgs& arguments) {
    HandlerFailures::Call([&] {
        OnWindowsDragged(arguments);
        windowsDragged.Raise(*this, arguments);
    });
}

DockGuideKinds DockSite::RaiseWindowsDragOverEvent(const Ref<docking::DockHost>& draggedDockHost,
                                                   const Ref<IDockTarget>& target, DockGuideKinds supported) {
    DockingWindowsDragOverEventArgs arguments(draggedDockHost, target, supported);
    OnWindowsDragOver(arguments);
    windowsDragOver.Raise(*this, arguments);
    // Handlers can only take guides away: a kind that was not supported stays out even if one
    // allows it. With the bits 0110 supported and 0011 allowed, 0010 remains.
    return supported & arguments.allowedDockGuideKinds;
}

void DockSite::RaiseWindowDefaultLocationRequestedEvent(DockingWindowDefaultLocationEventArgs& arguments) {
    OnWindowDefaultLocationRequested(arguments);
    windowDefaultLocationRequested.Raise(*this, arguments);
}

void DockSite::RaiseFloatingWindowOpeningEvent(FloatingWindowOpeningEventArgs& arguments) {
    // Goes through HandlerFailures::Call, although it comes before the window opens; the events
    // for opening windows and menus do not.
    HandlerFailures::Call([&] {
        OnFloatingWindowOpening(arguments);
        floatingWindowOpening.Raise(*this, arguments);
    });
}

void DockSite::RaiseMenuOpeningEvent(DockingMenuEventArgs& arguments) {
    OnMenuOpening(arguments);
    menuOpening.Raise(*this, arguments);
}

void DockSite::RaiseNewWindowRequestedEvent() {
    OnNewWindowRequested();
    newWindowRequested.Raise(*this, nullptr);
}

}  // namespace veltramond::docking
