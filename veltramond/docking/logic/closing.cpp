#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/docking/logic/layout_change_processor.h"
#include "veltramond/platform/input/focus_manager.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>

namespace veltramond::docking {

using State = DockingWindowState;

// --- Hiding at an edge

void LayoutChangeProcessor::AutoHide(const std::vector<Ref<ToolWindow>>& toolWindows, std::optional<Side> side) {
    if (toolWindows.empty()) return;
    Windows all(toolWindows.begin(), toolWindows.end());
    DockingWindowsAutoHidingEventArgs arguments(all);
    arguments.side = side ? *side : toolWindows.front()->GetCurrentSide().value_or(Side::Right);
    dockSite.RaiseWindowsAutoHidingEvent(arguments);
    if (arguments.cancel) return;

    Windows windows;
    for (const auto& window : toolWindows) {
        if (!window->IsCurrentlyOpen() || window->AutoHideSide() != arguments.side) windows.push_back(window);
    }
    if (windows.empty()) return;
    InvalidateDockingWindows(windows);
    auto opened = AnnounceOpening(windows);
    OpenTogether(windows, FrontOf(windows), {.state = State::AutoHide, .side = arguments.side});
    AnnounceOpened(opened);
    EndTransaction();
}

// --- Closing

bool LayoutChangeProcessor::Close(const Windows& windows, DockingWindowCloseReason closeReason, bool force,
                                  bool allowDocumentDestroy) {
    InvalidateDockingWindows(windows);
    bool isClosed = CloseCore(windows, closeReason, force, allowDocumentDestroy);
    auto focused = isClosed && dockSite.View() ? base::As<DockHost>(dockSite.View()->Focus().FocusedElement()) : nullptr;
    const auto& primary = dockSite.PrimaryDockHost();
    if (focused && primary && focused != primary && focused->IsEmpty()) {
        auto active = dockSite.ActiveWindow();
        FocusHelper::FocusWithin(active && active->IsCurrentlyOpen() ? *active
                                                                     : static_cast<platform::UIElement&>(*primary));
    }
    EndTransaction();
    return isClosed;
}

bool LayoutChangeProcessor::CloseCore(const Windows& windows, DockingWindowCloseReason closeReason, bool force,
                                      bool allowDocumentDestroy) {
    Windows closing;
    std::ranges::copy_if(windows, std::back_inserter(closing), [&](const auto& window) {
        return window && window->IsCurrentlyOpen() && window->GetDockSite() == &dockSite;
    });
    if (closing.empty()) return true;
    DockingWindowsEventArgs arguments(closing);
    dockSite.RaiseWindowsClosingEvent(arguments);
    if (arguments.cancel && !force) {
        for (const auto& window : closing) window->SetIsOpenWithoutLayoutUpdate(true);
        return false;
    }

    bool destroysDocuments = allowDocumentDestroy && dockSite.AreDocumentWindowsDestroyedOnClose();
    for (const auto& window : closing) {
        window->ChangeValue(DockingWindow::LastCloseReasonProperty(), closeReason);
        DeactivateCore(window, closing);
        if (window->GetDockSite() != &dockSite) continue;  // a handler has sent it elsewhere
        RemoveFromLayout(window);
        if (window == dockSite.PrimaryDocument()) {
            auto documents = dockSite.AllOpenDocuments();
            std::erase_if(documents, [&](const auto& each) { return std::ranges::find(closing, each) != closing.end(); });
            auto next = LatestOf(documents);
            dockSite.ChangeValue(DockSite::PrimaryDocumentProperty(), next);
            if (next) next->ChangeValue(DockingWindow::IsSelectedProperty(), true);
        }
        if (window == dockSite.ActiveWindow()) dockSite.ChangeValue(DockSite::ActiveWindowProperty(), nullptr);
    }
    DockingWindowsEventArgs closed(closing);
    dockSite.RaiseWindowsClosedEvent(closed);
    for (const auto& window : closing) {
        // A handler may have opened it again, or sent it elsewhere.
        bool isClosed = !window->IsCurrentlyOpen() && window->GetDockSite() == &dockSite;
        if (destroysDocuments && isClosed && base::As<DocumentWindow>(window)) DestroyCore(window);
    }
    return true;
}

void LayoutChangeProcessor::Destroy(const Ref<DockingWindow>& window, const Ref<DockSite>& next) {
    if (!window || dockSite.IsUnregistering(*window)) return;
    InvalidateDockingWindow(window);
    CloseCore({window}, DockingWindowCloseReason::Close, true, false);
    if (window->GetDockSite() == &dockSite) DestroyCore(window, next);
    EndTransaction();
}

void LayoutChangeProcessor::DestroyCore(const Ref<DockingWindow>& window, const Ref<DockSite>& next) {
    // Whoever has opened it again meanwhile comes too late.
    if (window->IsCurrentlyOpen()) RemoveFromLayout(window);
    RemoveBreadcrumbs(window->UniqueId(), std::nullopt, nullptr);
    auto leaving = dockSite.Unregister(*window);
    window->SetDockSite(next);
}

void LayoutChangeProcessor::ClearLayout(bool includeDocumentWindows, bool allowDocumentDestroy) {
    Windows windows(dockSite.ToolWindows().begin(), dockSite.ToolWindows().end());
    if (includeDocumentWindows) {
        windows.insert(windows.end(), dockSite.DocumentWindows().begin(), dockSite.DocumentWindows().end());
    }
    Close(windows, DockingWindowCloseReason::LayoutCleared, true, allowDocumentDestroy);
    RemoveAllBreadcrumbs(includeDocumentWindows);
    EndTransaction();
}

void LayoutChangeProcessor::RemoveAllBreadcrumbs(bool includeDocumentWindows) {
    for (const auto& found : HierarchyHelper::SearchHierarchy<DockingWindowBreadcrumb>(dockSite)) {
        auto window = dockSite.GetDockingWindowByUniqueId(found.node->UniqueId());
        if (window && !includeDocumentWindows && !base::As<ToolWindow>(window)) continue;
        auto* container = dynamic_cast<IBreadcrumbContainer*>(found.parentNode.get());
        if (!container) continue;
        auto dockHost = RefOf(container->GetDockHost());
        InvalidateDockHost(dockHost);
        container->RemoveBreadcrumb(*found.node);
        // It floated there. Others float because the program says so.
        if (window && dockHost && dockHost->IsFloatingDockHost()) {
            window->ChangeValue(DockingWindow::IsFloatingProperty(), false);
        }
    }
}

// --- Opening again

void LayoutChangeProcessor::Open(const Ref<DockingWindow>& window) {
    if (!window) return;
    if (!window->IsCurrentlyOpen()) {
        InvalidateDockingWindow(window);
        auto opened = AnnounceOpening({window});
        OpenTo(window, {});
        AnnounceOpened(opened);
    }
    EndTransaction();
}

void LayoutChangeProcessor::Restore(const Windows& windows, const Ref<DockHost>& preferredDockHost,
                                    std::optional<State> state) {
    if (windows.empty()) return;
    MoveTogether(windows, FrontOf(windows), {.target = preferredDockHost, .state = state});
}

}  // namespace veltramond::docking
