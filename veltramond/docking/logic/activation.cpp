/*
 * Makes a window the active one, or finds a successor when the active one goes. Activate opens the
 * window if necessary, then BringToFront shows it in its container, auto-hide popup or MDI host
 * and gives it the focus. Deactivation picks a window with ChooseSuccessor and sends it through
 * the same BringToFront. Handlers can run along the way, so whether the window is still open is
 * asked again before the focus moves.
 */
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/docking/logic/layout_change_processor.h"

#include <algorithm>

namespace veltramond::docking {

void LayoutChangeProcessor::Activate(const Ref<DockingWindow>& window, bool focus) {
    if (!window) return;
    InvalidateDockingWindow(window);
    auto opened = AnnounceOpening({window});
    // Empty when no opening was announced; the window is then only brought to the front.
    if (!opened.empty()) {
        OpenTo(window, {});
        AnnounceOpened(opened);
    }
    // A handler may have closed it again, or sent it elsewhere.
    if (window->IsCurrentlyOpen() && window->GetDockSite() == &dockSite) {
        if (focus) dockSite.ChangeValue(DockSite::ActiveWindowProperty(), window);
        BringToFront(window, focus);
    }
    // Stands outside the check above, so an announced opening is also ended when a handler has
    // closed the window again.
    if (!opened.empty()) EndTransaction();
}

void LayoutChangeProcessor::Deactivate(const Ref<DockingWindow>& window) {
    DeactivateCore(window);
}

void LayoutChangeProcessor::BringToFront(const Ref<DockingWindow>& window, bool focus) {
    // A handler may have closed it meanwhile.
    if (!window || !window->IsCurrentlyOpen()) return;
    // This reference keeps the container alive while the raw mdiContainer pointer taken from it is
    // in use.
    auto active = window->ParentActiveContainer();
    auto* mdiContainer = dynamic_cast<IMdiContainer*>(active.get());
    if (auto container = base::As<ToolWindowContainer>(active)) {
        auto dockHost = RefOf(container->GetDockHost());
        if (container->SelectedWindow() != window) {
            // Else the focus would fall anywhere when the former window goes.
            if (focus && dockHost) dockHost->Focus(platform::FocusState::Programmatic);
            container->SelectWindow(window);
        }
        auto toolWindow = base::As<ToolWindow>(window);
        bool isHidden = container->State() == DockingWindowState::AutoHide;
        // A popup that already shows this window is left as it is.
        if (isHidden && dockHost && dockHost->AutoHidePopupToolWindow() != toolWindow)
            dockHost->OpenAutoHidePopup(toolWindow);
    } else if (mdiContainer && mdiContainer->GetMdiHost()) {
        mdiContainer->GetMdiHost()->BringToFront(window);
    }
    // Selecting or opening above may have run handlers that closed the window, and a closed one
    // must not take the focus.
    if (!focus || !window->IsCurrentlyOpen()) return;
    if (!window->IsActive() && window->GetDockSite())
        window->GetDockSite()->ChangeValue(DockSite::ActiveWindowProperty(), window);
    FocusHelper::FocusWithin(*window);
}

/// The one that was active last takes over; of several, one that stands where the user looks.
static Ref<DockingWindow> ChooseSuccessor(const DockingWindow& window, LayoutChangeProcessor::Windows candidates) {
    // The caller must make sure that the window has a container with a dock host, as both are used
    // below without a check; DeactivateCore returns early otherwise.
    auto time = [](const Ref<DockingWindow>& candidate) { return candidate->LastActiveDateTime(); };
    std::ranges::stable_sort(candidates, std::greater(), time);
    if (candidates.empty()) return nullptr;
    // Finds the first candidate that was active earlier than the front one. Times 5, 9, 9 are
    // sorted to 9, 9, 5, and erasing from the 5 onwards leaves the two that tie.
    auto isLater = [&](const auto& candidate) { return time(candidate) != time(candidates.front()); };
    candidates.erase(std::ranges::find_if(candidates, isLater), candidates.end());

    auto container = window.ParentActiveContainer();
    auto isBeside = [&](const auto& candidate) { return candidate->ParentActiveContainer() == container; };
    auto beside = std::ranges::find_if(candidates, isBeside);
    // Among those that tie, a neighbour in the same container wins, then the primary window of the
    // MDI host, then the first one found, whose order the stable sort has kept.
    if (beside != candidates.end()) return *beside;
    auto mdiHost = container->GetDockHost()->MdiHostInternal();
    auto* dockSite = window.GetDockSite();
    if (!mdiHost && dockSite) mdiHost = dockSite->PrimaryMdiHost();
    auto primary = mdiHost ? mdiHost->PrimaryWindow() : nullptr;
    return std::ranges::find(candidates, primary) != candidates.end() ? primary : candidates.front();
}

void LayoutChangeProcessor::DeactivateCore(const Ref<DockingWindow>& window, const Windows& windowsToIgnore) {
    auto container = window && window->IsActive() ? window->ParentActiveContainer() : nullptr;
    auto dockHost = container ? RefOf(container->GetDockHost()) : nullptr;
    if (!dockHost) return;
    auto isCandidate = [&](const DockingWindow& candidate) {
        // Auto-hidden windows are left out, since BringToFront would open their popup.
        return &candidate != window.get() && candidate.CurrentState() != DockingWindowState::AutoHide &&
               std::ranges::find(windowsToIgnore, &candidate, &Ref<DockingWindow>::get) == windowsToIgnore.end();
    };
    // The window's own dock host is searched first, so an older candidate there wins over one in
    // another dock host that was active more recently. The whole dock site is searched only when
    // this finds nobody.
    auto successor = ChooseSuccessor(*window, HierarchyHelper::FindAll<DockingWindow>(*dockHost, isCandidate));
    if (!successor) {
        successor = ChooseSuccessor(*window, HierarchyHelper::FindAll<DockingWindow>(dockSite, isCandidate));
    }
    if (successor) return BringToFront(successor, true);
    // With no successor the focus goes to a dock host, the primary one if there is one, and does
    // not stay with the window that is leaving.
    const auto& primary = dockSite.PrimaryDockHost();
    (primary ? primary : dockHost)->Focus(platform::FocusState::Programmatic);
}

}  // namespace veltramond::docking
