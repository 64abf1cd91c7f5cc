/*
 * Ties an MDI host to its dock host and, through it, to the dock site. FollowDockSite is the hub:
 * a new dock host, one that has changed its site and a new template lead there, and it subscribes
 * to the site's activations and hands site and state to the documents. An activated document
 * becomes the primary window, which is told first to the subclass and then by the event.
 */
#include "veltramond/docking/layout/mdi_host.h"

#include "veltramond/docking/dock_site.h"

#include <algorithm>

namespace veltramond::docking {

DEFINE_READ_ONLY_PROPERTY(MdiHostBase, IsEmpty, true)
DEFINE_READABLE_PROPERTY(Ordinary, MdiHostBase, PrimaryWindow, nullptr, platform::Affects::Nothing,
                         &MdiHostBase::PrimaryWindowHasChanged)

void MdiHostBase::SetPrimaryWindow(const Ref<DockingWindow>& value) {
    ChangeValue(PrimaryWindowProperty(), value);
}

void MdiHostBase::PrimaryWindowHasChanged(const Ref<DockingWindow>& oldValue, const Ref<DockingWindow>& newValue) {
    OnPrimaryWindowChanged(oldValue, newValue);
    DockingWindowEventArgs arguments;
    arguments.window = newValue;
    primaryWindowChanged.Raise(*this, arguments);
}

docking::DockSite* MdiHostBase::GetDockSite() const {
    return dockHost ? dockHost->GetDockSite() : nullptr;
}

void MdiHostBase::SetDockHost(docking::DockHost* value) {
    if (value == dockHost) return;
    auto* former = std::exchange(dockHost, value);
    // After dockHost is replaced, for the site is read through it; the subclass hears last, when
    // the documents already follow.
    FollowDockSite();
    OnDockHostChanged(former, value);
}

void MdiHostBase::UpdateDockSiteFromDockHost() {
    FollowDockSite();
}

void MdiHostBase::OnApplyTemplate() {
    Control::OnApplyTemplate();
    FollowDockSite();
}

void MdiHostBase::FollowDockSite() {
    auto documents = GetDocuments();
    auto dockSite = RefOf(GetDockSite());
    if (dockSite != followedDockSite.lock()) {
        followedDockSite = dockSite;
        // The old site must no longer choose the primary window, even when there is no new one.
        windowActivated.End();
        if (dockSite) {
            windowActivated = dockSite->WindowActivated().Subscribe([this](auto&, DockingWindowEventArgs& arguments) {
                // Asked anew at each activation, since documents come and go after the
                // subscription.
                auto current = GetDocuments();
                if (std::ranges::find(current, arguments.window) != current.end()) SetPrimaryWindow(arguments.window);
            });
            for (const auto& document : documents) document->SetDockSite(dockSite);
        }
    }
    // Outside the check above, so that documents that came under the same site get their state
    // too.
    for (const auto& document : documents) document->SetStateWithoutLayoutUpdate(DockingWindowState::Document);
}

void MdiHostBase::UpdateIsEmpty() {
    SetValue(IsEmptyProperty(), !ContainsDockingWindows());
}

bool MdiHostBase::CanTakeAllWindowsOf(const docking::DockHost& draggedDockHost) {
    // Looks for the windows that stand in the way; none found, as in an empty host, means yes.
    auto mustStayTool = [](const DockingWindow& window) { return !window.CanBecomeDocumentResolved(); };
    return HierarchyHelper::FindAll<DockingWindow>(draggedDockHost, mustStayTool).empty();
}

bool MdiHostBase::SupportsAttach(const docking::DockHost* draggedDockHost) const {
    return !draggedDockHost || CanTakeAllWindowsOf(*draggedDockHost);
}

bool MdiHostBase::SupportsOuterSideDock(const docking::DockHost* draggedDockHost) const {
    return draggedDockHost && draggedDockHost->HoldsToolWindowsOnly() && dockHost &&
           dockHost->GetVisibleToolWindowContainerCount() > 0;
}

}  // namespace veltramond::docking
