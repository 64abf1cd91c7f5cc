/*
 * Keeps a tab container of documents in step with the tabbed MDI host that it finds through its
 * dock host. Changes of the windows or of the selection go up to the host, which then works out
 * its primary window again; the host's tab settings come down and are bound to the container. That
 * binding is made anew when the dock site changes and when the site reports another primary MDI
 * host. The rest answers whether a dragged dock host may be dropped here, and supplies the menus
 * for tabs and overflow.
 */
#include "veltramond/docking/layout/tabbed_mdi_container.h"

#include "veltramond/docking/automation/docking_automation_peers.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/tabs/advanced_tab_control.h"
#include "veltramond/docking/tabs/advanced_tab_item.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/ui/input/keyboard.h"

#include <algorithm>

namespace veltramond::docking {

using platform::VirtualKey;
using platform::VirtualKeyModifiers;

// BindToMdiHost pairs these with the host's properties of the same names, except that
// HasNewTabButton follows ContainersHaveNewTabButtons.
DEFINE_PROPERTY(TabbedMdiContainer, HasNewTabButton, false)
DEFINE_PROPERTY(TabbedMdiContainer, HasTabCloseButtons, true)
DEFINE_PROPERTY(TabbedMdiContainer, HasTabPinButtons, false)
DEFINE_PROPERTY(TabbedMdiContainer, HasTabPromoteButtons, true)

void TabbedMdiContainer::OnConstructed() {
    DockingWindowContainerBase::OnConstructed();
    SetState(DockingWindowState::Document);
}

Ref<platform::AutomationPeer> TabbedMdiContainer::OnCreateAutomationPeer() {
    return Make<DockingWindowContainerAutomationPeer>(*this, u"tabbed MDI container");
}

// Asked anew each time instead of being kept, so the answer follows the container to another dock
// host. Null without a dock host, and also when the MDI host there is not a tabbed one.
Ref<TabbedMdiHost> TabbedMdiContainer::MdiHost() const {
    return GetDockHost() ? base::As<TabbedMdiHost>(GetDockHost()->MdiHost()) : nullptr;
}

IMdiHost* TabbedMdiContainer::GetMdiHost() const {
    return MdiHost().get();
}

// --- Following the MDI host

void TabbedMdiContainer::OnWindowsChanged(const base::CollectionChangedEventArgs& change) {
    DockingWindowContainerBase::OnWindowsChanged(change);
    if (auto host = MdiHost()) host->UpdatePrimaryWindow(this);
}

// By passing itself, the container lets the host compare the newly selected window with the
// primary one by when each was last active. The host may well keep the primary window it has.
void TabbedMdiContainer::OnSelectedWindowChanged(const Ref<DockingWindow>& oldValue, const Ref<DockingWindow>& newValue) {
    DockingWindowContainerBase::OnSelectedWindowChanged(oldValue, newValue);
    if (auto host = MdiHost()) host->UpdatePrimaryWindow(this);
}

void TabbedMdiContainer::UpdateDockingWindowStates() {
    for (const auto& window : GetWindows()) window->SetStateWithoutLayoutUpdate(DockingWindowState::Document);
}

void TabbedMdiContainer::OnDockSiteChanged(docking::DockSite* oldValue, docking::DockSite* newValue) {
    DockingWindowContainerBase::OnDockSiteChanged(oldValue, newValue);
    // Ended before another subscription is made, so that only the current site can call
    // BindToMdiHost. Without a new site it stays ended.
    primaryMdiHostChanged.End();
    if (newValue) {
        primaryMdiHostChanged = newValue->PrimaryMdiHostChanged().Subscribe([this](auto&, auto) { BindToMdiHost(); });
        for (const auto& window : GetWindows()) window->SetDockSite(RefOf(newValue));
    }
    // Runs for a null site as well, so that the settings are looked at again when the container
    // leaves its site.
    BindToMdiHost();
}

// The table holds only the properties and no instance, so one static copy serves every container.
void TabbedMdiContainer::BindToMdiHost() {
    static const SharedSetting settings[] = {
        {CanTabsCloseOnMiddleClickProperty(), TabbedMdiHost::CanDocumentsCloseOnMiddleClickProperty()},
        {HasNewTabButtonProperty(), TabbedMdiHost::ContainersHaveNewTabButtonsProperty()},
        {HasTabCloseButtonsProperty(), TabbedMdiHost::HasTabCloseButtonsProperty()},
        {HasTabImagesProperty(), TabbedMdiHost::HasTabImagesProperty()},
        {HasTabPinButtonsProperty(), TabbedMdiHost::HasTabPinButtonsProperty()},
        {HasTabPromoteButtonsProperty(), TabbedMdiHost::HasTabPromoteButtonsProperty()},
        {TabControlStyleProperty(), TabbedMdiHost::TabControlStyleProperty()},
        {TabOverflowBehaviorProperty(), TabbedMdiHost::TabOverflowBehaviorProperty()},
        {TabStripPlacementProperty(), TabbedMdiHost::TabStripPlacementProperty()},
    };
    FollowSettings(settings, MdiHost());
}

// --- As a target of drags

bool TabbedMdiContainer::SupportsOuterSideDock(const docking::DockHost* draggedDockHost) const {
    // The outer sides are those of the whole host, so the host decides; without one the answer is
    // no.
    auto host = MdiHost();
    return host && host->SupportsOuterSideDock(draggedDockHost);
}

bool TabbedMdiContainer::SupportsInnerSideDock(const docking::DockHost* draggedDockHost) const {
    // The null test comes first because the other two tests dereference the dragged host.
    return draggedDockHost && !draggedDockHost->HasVisibleAutoHideToolWindows() &&
           MdiHostBase::CanTakeAllWindowsOf(*draggedDockHost);
}

bool TabbedMdiContainer::SupportsAttach(const docking::DockHost* draggedDockHost) const {
    // Every window already here has to agree, so a single one that cannot attach refuses the drop.
    // An empty container agrees, because all_of is true for an empty range.
    return draggedDockHost && MdiHostBase::CanTakeAllWindowsOf(*draggedDockHost) &&
           std::ranges::all_of(Windows(), [](const auto& window) { return window->CanAttachResolved(); });
}

// --- Menus

void TabbedMdiContainer::OnTabControlMenuOpening(AdvancedTabControlMenuEventArgs& arguments) {
    auto window = arguments.tabItem ? base::As<DockingWindow>(arguments.tabItem->Content().Object()) : nullptr;
    if (!window) window = SelectedWindow();
    if (!GetDockSite() || !window) return;
    // For a tab the menu is made here; for the overflow the menu that came with the arguments is
    // passed through FinishMenu instead.
    arguments.menu = arguments.tabItem ? FinishMenu(DockingMenuKind::TabbedMdiContainerTabContextMenu, window,
                                                    GetDockSite()->CreateTabbedMdiWindowContextMenu(window))
                                       : FinishMenu(DockingMenuKind::TabbedMdiContainerOverflowMenu, window, arguments.menu);
}

void TabbedMdiContainer::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    DockingWindowContainerBase::OnKeyDown(arguments);
    const auto& tabs = TabControl();
    if (arguments.Handled() || !tabs) return;
    if (ui::Keyboard::IsAltWith(VirtualKey::Minus, arguments)) {
        auto tab = base::As<AdvancedTabItem>(tabs->ContainerFromItem(SelectedWindow()));
        if (!tab) return;
        // Set only once the tab is found, so that the key press is otherwise left to others.
        arguments.SetHandled(true);
        tabs->NotifyTabMenuRequested(tab, std::nullopt);
    } else if (arguments.Key() == VirtualKey::Down && tabs->IsMenuButtonVisible() &&
               ui::Keyboard::ModifierKeys() == (VirtualKeyModifiers::Control | VirtualKeyModifiers::Menu)) {
        // The modifiers are compared with ==, so Ctrl+Alt+Down opens the menu but
        // Ctrl+Alt+Shift+Down does not.
        arguments.SetHandled(true);
        tabs->OpenMenu();
    }
}

}  // namespace veltramond::docking
