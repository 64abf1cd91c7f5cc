/*
 * Carries out the shared parts of a change to the dock layout: noting what is about to be touched,
 * tidying the trees, and refreshing and announcing the result. An operation first notes windows
 * and hosts, which records where each window stood, and then moves things. EndTransaction tidies
 * the trees, refreshes hosts and windows, settles the active window and the primary document, and
 * raises events by comparing the notes with the present state. The notes must therefore be taken
 * before anything moves. The destructor finishes the hosts that an interrupted operation has left
 * marked.
 */
#include "veltramond/docking/logic/layout_change_processor.h"

#include "veltramond/base/invariant.h"
#include "veltramond/base/log.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/split_container.h"
#include "veltramond/docking/layout/tabbed_mdi_container.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/layout/workspace.h"
#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/docking/logic/handler_failures.h"
#include "veltramond/platform/elements/visual_tree_helper.h"

#include <algorithm>

namespace veltramond::docking {

// The focused element is remembered here because moving windows in the tree can take the focus
// away; EndTransaction gives it back.
LayoutChangeProcessor::LayoutChangeProcessor(DockSite& dockSite)
    : dockSite(dockSite), formerFocus(FocusHelper::GetFocusedElement()) {
    HandlerFailures::BeginChange();
}

LayoutChangeProcessor::~LayoutChangeProcessor() {
    // A handler has thrown in the middle: what has been changed so far is to be sound, and no mark stays.
    while (!invalidatedDockHosts.empty()) {
        // After a normal EndTransaction the list is empty and this is skipped. Nothing may leave a
        // destructor that can run while an exception unwinds, so failures are logged.
        // UpdateDockHosts drops a host from the list before working on it, so the next round goes
        // on with the hosts behind it.
        try {
            OptimizeLayout();
            UpdateDockHosts();
        } catch (...) {
            base::Log(u"After a change of the layout", std::current_exception());
        }
    }
    HandlerFailures::EndChange();
}

// Call this before the window moves, since the host and state stored here are the "before" side of
// RaiseChangeEvents. A second call for the same window changes nothing, so the oldest values stay.
void LayoutChangeProcessor::InvalidateDockingWindow(const Ref<DockingWindow>& window) {
    auto isNoted = [&](const WindowBefore& before) { return before.window == window; };
    if (!window || std::ranges::any_of(invalidatedDockingWindows, isNoted)) return;
    auto container = window->ParentActiveContainer();
    invalidatedDockingWindows.push_back(
        {window, container ? RefOf(container->GetDockHost()) : nullptr, window->CurrentState()});
}

void LayoutChangeProcessor::InvalidateDockingWindows(const Windows& windows) {
    for (const auto& window : windows) InvalidateDockingWindow(window);
}

// The mark set here is taken off in UpdateDockHosts, so a host is marked exactly as long as it is
// in the list.
void LayoutChangeProcessor::InvalidateDockHost(const Ref<DockHost>& dockHost) {
    if (!dockHost || std::ranges::find(invalidatedDockHosts, dockHost) != invalidatedDockHosts.end()) return;
    invalidatedDockHosts.push_back(dockHost);
    dockHost->SetIsInLayoutChange(true);
}

// --- The end of a transaction

void LayoutChangeProcessor::EndTransaction() {
    // What has moved in the tree goes on with the focus.
    auto focused = FocusHelper::GetFocusedElement();
    auto former = formerFocus.lock();
    auto* window = former ? platform::VisualTreeHelper::GetAncestor<DockingWindow>(*former) : nullptr;
    // An element that lost the focus gets it back only if its window is still open; a focus that
    // has gone elsewhere in the meantime is left alone.
    if (!focused && window && window->IsCurrentlyOpen()) focused = former;
    OptimizeLayout();
    if (HandlerFailures::IsOutermostChange()) LayoutPart::InheritFromNewHolders();
    if (focused && FocusHelper::IsFocusFree()) FocusHelper::FocusWithin(*focused);
    UpdateDockHosts();
    UpdateDockingWindows();
    dockSite.InvalidateOpenDocuments();
    // This has to run before UpdatePrimaryDocument: it compares the lost active window with the
    // old primary document, and UpdatePrimaryDocument then prefers the new active window.
    EnsureActiveWindowIsValid();
    UpdatePrimaryDocument();
    RaiseChangeEvents();
    if constexpr (base::ChecksInvariants) CheckHierarchy();
    HandlerFailures::ThrowLater();
}

void LayoutChangeProcessor::EndLayoutDeserialization() {
    OptimizeLayout();
    LayoutPart::InheritFromNewHolders();
    // Comes after tidying, so that containers which were just removed are not visited.
    for (const auto& container : HierarchyHelper::FindAll<DockingWindowContainerBase>(dockSite)) {
        container->UpdateIsTabLayoutAnimationEnabledResolved();
    }
}

void LayoutChangeProcessor::UpdateDockHosts() {
    // Each host is taken off the list before its handlers run, and the list is read afresh every
    // round. Hosts that a handler notes meanwhile are thus handled too, and no iterator is left
    // dangling.
    while (!invalidatedDockHosts.empty()) {
        auto dockHost = invalidatedDockHosts.front();
        invalidatedDockHosts.erase(invalidatedDockHosts.begin());
        dockHost->SetIsInLayoutChange(false);
        if (!dockHost->UpdateLayoutKind()) dockHost->UpdateAllToolWindowCommands();
        if (auto mdiHost = dockHost->MdiHostInternal()) mdiHost->UpdateIsEmpty();
        if (!dockHost->VirtualChild()) dockHost->CloseFloatingWindowIfEmpty();
        dockHost->CanCloseRequeryRequested().Raise(*dockHost, nullptr);
    }
}

void LayoutChangeProcessor::UpdateDockingWindows() {
    // Walks a copy, because code called from here may note further windows and make the original
    // vector reallocate.
    for (const auto& [window, dockHost, state] : std::vector(invalidatedDockingWindows)) {
        window->UpdateResolvedProperties();
        window->UpdateIsOpenFromIsCurrentlyOpen();
        if (!window->IsCurrentlyOpen()) window->ChangeValue(DockingWindow::IsActiveProperty(), false);
    }
}

Ref<DockingWindow> LayoutChangeProcessor::LatestOf(const Windows& windows) {
    auto latest = std::ranges::max_element(windows, {}, [](const auto& window) { return window->LastActiveDateTime(); });
    return latest == windows.end() ? nullptr : *latest;
}

/// When the active window has gone, the latest document takes over, or else the latest window.
void LayoutChangeProcessor::EnsureActiveWindowIsValid() {
    auto active = dockSite.ActiveWindow();
    if (!active || (active->GetDockSite() == &dockSite && active->IsCurrentlyOpen())) return;
    // If the window that has gone was the primary document, another document is preferred.
    // Otherwise, or with no document open, any open window of the site will do. With none at all,
    // next stays null and the active window is cleared.
    auto next = active == dockSite.PrimaryDocument() ? LatestOf(dockSite.AllOpenDocuments()) : nullptr;
    if (!next) {
        auto windows = dockSite.AllDockingWindows();
        std::erase_if(windows, [](const auto& window) { return !window->IsCurrentlyOpen(); });
        next = LatestOf(windows);
    }
    dockSite.ChangeValue(DockSite::ActiveWindowProperty(), next);
    BringToFront(next, false);
}

void LayoutChangeProcessor::UpdatePrimaryDocument() {
    auto isDocument = [&](const Ref<DockingWindow>& window) {
        return window && window->GetDockSite() == &dockSite && window->IsCurrentlyOpen() &&
               window->CurrentState() == DockingWindowState::Document;
    };
    // An active document becomes primary. While a tool window is active, the old primary document
    // stays as long as it is still an open document here; failing that, the latest open one
    // follows, or null.
    auto next = dockSite.PrimaryDocument();
    if (isDocument(dockSite.ActiveWindow())) {
        next = dockSite.ActiveWindow();
    } else if (!isDocument(next)) {
        next = LatestOf(dockSite.AllOpenDocuments());
    }
    dockSite.ChangeValue(DockSite::PrimaryDocumentProperty(), next);
}

// Both lists are complete before the first event, so handlers cannot disturb the comparison. A
// window without a container counts as having no host, so opening or closing one is a change of
// host as well.
void LayoutChangeProcessor::RaiseChangeEvents() {
    Windows withOtherHost;
    Windows withOtherState;
    for (const auto& before : invalidatedDockingWindows) {
        auto container = before.window->ParentActiveContainer();
        auto dockHost = container ? RefOf(container->GetDockHost()) : nullptr;
        if (!base::IsSame(before.dockHost, dockHost)) withOtherHost.push_back(before.window);
        if (before.window->CurrentState() != before.state) withOtherState.push_back(before.window);
    }
    if (!withOtherHost.empty()) {
        DockingWindowsEventArgs arguments(withOtherHost);
        dockSite.RaiseWindowsDockHostChangedEvent(arguments);
    }
    if (!withOtherState.empty()) {
        DockingWindowsEventArgs arguments(withOtherState);
        dockSite.RaiseWindowsStateChangedEvent(arguments);
    }
}

// --- Tidying the trees. What holds nothing goes, and so does a split that does not split. The places of windows that are
// away count: they find their way back there.

namespace {

bool HoldsNothing(const Ref<platform::FrameworkElement>& element) {
    auto container = base::As<DockingWindowContainerBase>(element);
    return container && container->Children().Count() == 0;
}

/// The only child is about to stand in its parent's place. It gets the room that the parent has along its orientation.
void CarrySize(const SplitContainer& parent, const Ref<platform::FrameworkElement>& child) {
    auto* node = dynamic_cast<IHierarchyContainer*>(child.get());
    if (!node) return;
    double extent = parent.GetSizeExtent(parent.RenderSize());
    // The rendered size is zero before the first layout pass, hence the fallback. With a parent
    // extent of 300 and a child docked at extent 120 and ascent 80, the child gets 300 and 80.
    if (extent == 0) extent = parent.GetSizeExtent(parent.DockedSize());
    node->SetDockedSize(parent.CreateSize(extent, parent.GetSizeAscent(node->DockedSize())));
}

Ref<platform::FrameworkElement> TakeOut(SplitContainer& split, int index) {
    auto child = split.Children()[index];
    KeepDockHostOfChildren keep(split);
    split.Children().RemoveAt(index);
    return child;
}

void TidyChildren(SplitContainer& split) {
    auto& children = split.Children();
    // Backwards, so that a removal does not shift children still to be visited.
    for (int i = children.Count() - 1; i >= 0; --i) {
        auto inner = base::As<SplitContainer>(children[i]);
        if (HoldsNothing(children[i]) || (inner && inner->Children().Count() == 0)) {
            children.RemoveAt(i);
        } else if (inner && inner->Children().Count() == 1) {
            auto child = TakeOut(*inner, 0);
            CarrySize(*inner, child);
            TakeOut(split, i);
            // The increment cancels the loop's decrement: at i = 1 the child goes in at 1, i
            // becomes 2 and then 1 again. This matters because the child may itself be a split
            // with the orientation of this one.
            children.Insert(i++, child);  // and look at it again
        } else if (inner && inner->Orientation() == split.Orientation()) {
            TakeOut(split, i);
            // Splices the inner children in at the same place and in the same order: A, (B, C), D
            // becomes A, B, C, D. They need no second look when the inner split has been tidied
            // first, as TidyChild sees to.
            for (int place = i; inner->Children().Count() > 0; ++place) children.Insert(place, TakeOut(*inner, 0));
        }
    }
}

/// The holder is a dock host or a tabbed MDI host.
template <class Holder>
void TidyChild(Holder& holder) {
    auto root = base::As<SplitContainer>(holder.Child());
    if (HoldsNothing(holder.Child())) holder.SetChild(nullptr);
    if (!root) return;

    // Inner ones first.
    std::vector<Ref<SplitContainer>> splits{root};
    for (size_t i = 0; i < splits.size(); ++i) {
        for (const auto& child : std::vector(splits[i]->Children().begin(), splits[i]->Children().end())) {
            if (auto inner = base::As<SplitContainer>(child)) splits.push_back(inner);
        }
    }
    // The list holds parents before their children, so walking it in reverse tidies each split
    // after those inside it. Its references also keep splits alive that are taken out on the way.
    for (auto split = splits.rbegin(); split != splits.rend(); ++split) TidyChildren(**split);

    if (root->Children().Count() == 0) {
        holder.SetChild(nullptr);
    } else if (root->Children().Count() == 1) {
        // The size is read while the root is still in place; once replaced, it no longer tells the
        // room there was.
        CarrySize(*root, root->Children()[0]);
        holder.SetChild(TakeOut(*root, 0));
    }
}

}  // namespace

void LayoutChangeProcessor::OptimizeLayout() {
    for (const auto& dockHost : dockSite.AllDockHosts()) {
        for (auto side : {Side::Left, Side::Top, Side::Right, Side::Bottom}) {
            auto& containers = dockHost->AutoHideContainers(side);
            for (int i = containers.Count() - 1; i >= 0; --i) {
                if (HoldsNothing(containers[i])) containers.RemoveAt(i);
            }
        }
        TidyChild(*dockHost);
        if (auto mdiHost = base::As<TabbedMdiHost>(dockHost->MdiHost())) TidyChild(*mdiHost);
    }
}

// --- Steps that many operations share

void LayoutChangeProcessor::RemoveFromLayout(const Ref<DockingWindow>& window) {
    auto container = window->ParentActiveContainer();
    auto dockHost = container ? RefOf(container->GetDockHost()) : nullptr;
    InvalidateDockHost(dockHost);
    // Older places go first. The breadcrumb left further down could match the same id, state and
    // area, and would be removed with them.
    if (container) RemoveBreadcrumbs(window->UniqueId(), window->CurrentState(), dockHost.get());
    if (window == dockSite.AutoHidePopupToolWindow()) dockSite.CloseAutoHidePopup(true);
    if (auto tabs = window->ParentContainer()) {
        tabs->ReplaceDockingWindowWithBreadcrumb(window);
    } else if (auto* frame = dynamic_cast<IMdiContainer*>(container.get()); frame && frame->GetMdiHost()) {
        frame->GetMdiHost()->Remove(window, true);
    }
}

// Without a state, places of every state go; without a target host, those in both areas. For a
// floating target, places in all floating hosts are removed and those in the primary host stay.
// Each host is noted first, so that containers left empty are tidied.
void LayoutChangeProcessor::RemoveBreadcrumbs(const base::Guid& uniqueId, std::optional<DockingWindowState> state,
                                              const DockHost* targetDockHost) {
    auto isOfWindow = [&](const DockingWindowBreadcrumb& breadcrumb) { return breadcrumb.UniqueId() == uniqueId; };
    for (const auto& found : HierarchyHelper::SearchHierarchy<DockingWindowBreadcrumb>(dockSite, isOfWindow)) {
        auto* container = dynamic_cast<IBreadcrumbContainer*>(found.parentNode.get());
        if (!container || (state && container->State() != *state)) continue;
        // Floating windows count as one area, and the dock site itself as another.
        auto dockHost = RefOf(container->GetDockHost());
        if (targetDockHost && dockHost && dockHost->IsPrimaryDockHost() != targetDockHost->IsPrimaryDockHost()) continue;
        InvalidateDockHost(dockHost);
        container->RemoveBreadcrumb(*found.node);
    }
}

// Windows that are already open are left out, and with none closed no event is raised. Lazy layout
// data is applied before handlers see the windows.
LayoutChangeProcessor::Windows LayoutChangeProcessor::AnnounceOpening(const Windows& windows) {
    Windows closed;
    std::ranges::copy_if(windows, std::back_inserter(closed), [](const auto& window) { return !window->IsCurrentlyOpen(); });
    if (!closed.empty()) {
        for (const auto& window : closed) dockSite.ApplyLazyLayoutData(window);
        DockingWindowsEventArgs arguments(closed);
        dockSite.RaiseWindowsOpeningEvent(arguments);
    }
    return closed;
}

void LayoutChangeProcessor::AnnounceOpened(Windows opened) {
    // A handler may have closed them again.
    std::erase_if(opened, [](const auto& window) { return !window->IsCurrentlyOpen(); });
    if (opened.empty()) return;
    DockingWindowsEventArgs arguments(std::move(opened));
    dockSite.RaiseWindowsOpenedEvent(arguments);
}

}  // namespace veltramond::docking
