/*
 * Defines the settings of a dock site with their defaults and with what has to happen when one
 * changes. Where windows work out a setting for themselves, the callback goes over the tool
 * windows or the documents and calls one update method on each. The icon and title of floating
 * windows are passed on to the dock hosts, and the last group calls members of the dock site, for
 * instance to close a switcher that is being replaced. Properties without a callback trigger
 * nothing from here when they change.
 */
#include "docking/dock_site.h"
#include "docking/layout/mdi_host.h"
#include "docking/switcher/switcher.h"
#include "platform/markup/data_template.h"
#include "platform/markup/style.h"

namespace veltramond::docking {

using platform::Affects;

/// Runs when a setting has changed that windows resolve for themselves.
template <auto Update>
static void UpdateToolWindows(DockSite& dockSite) {
    // The update method is a template argument, so each setting gets a plain function of its own
    // that fits as a callback and needs no captured state. When CanToolWindowsFloat goes from true
    // to false, for example, UpdateCanFloatResolved() runs once on each window in ToolWindows(). A
    // new setting that windows resolve needs such a callback too, or they keep the result they
    // worked out before.
    for (const auto& window : dockSite.ToolWindows()) (window.get()->*Update)();
}
// The counterpart for documents. It is separate because its member pointers belong to
// DocumentWindow: CanDocumentWindowsClose and CanToolWindowsClose are independent settings, and a
// change of one must not make the windows of the other kind resolve anew.
template <auto Update>
static void UpdateDocuments(DockSite& dockSite) {
    for (const auto& window : dockSite.DocumentWindows()) (window.get()->*Update)();
}

// Tool windows
DEFINE_PROPERTY(DockSite, CanToolWindowsAttach, true, Affects::Nothing,
                &UpdateToolWindows<&ToolWindow::UpdateCanAttachResolved>)
DEFINE_PROPERTY(DockSite, CanToolWindowsAutoHide, true, Affects::Nothing,
                &UpdateToolWindows<&ToolWindow::UpdateCanAutoHideResolved>)
DEFINE_PROPERTY(DockSite, CanToolWindowsBecomeDocuments, true, Affects::Nothing,
                &UpdateToolWindows<&ToolWindow::UpdateCanBecomeDocumentResolved>)
DEFINE_PROPERTY(DockSite, CanToolWindowsClose, true, Affects::Nothing,
                &UpdateToolWindows<&ToolWindow::UpdateCanCloseResolved>)
DEFINE_PROPERTY(DockSite, CanToolWindowsCloseOnMiddleClick, true)
DEFINE_PROPERTY(DockSite, CanToolWindowsDock, true, Affects::Nothing, &UpdateToolWindows<&ToolWindow::UpdateCanDockResolved>)
DEFINE_PROPERTY(DockSite, CanToolWindowsDragToFloatingDockHostsWithWorkspaces, true)
DEFINE_PROPERTY(DockSite, CanToolWindowsDragToLinkedDockSites, true, Affects::Nothing,
                &UpdateToolWindows<&ToolWindow::UpdateCanDragToLinkedDockSitesResolved>)
DEFINE_PROPERTY(DockSite, CanToolWindowsFloat, true, Affects::Nothing,
                &UpdateToolWindows<&ToolWindow::UpdateCanFloatResolved>)
DEFINE_PROPERTY(DockSite, CanToolWindowTabsDrag, true, Affects::Nothing,
                &UpdateToolWindows<&ToolWindow::UpdateCanDragTabResolved>)
DEFINE_PROPERTY(DockSite, ToolWindowsHaveCloseButtons, true)
DEFINE_PROPERTY(DockSite, ToolWindowsHaveOptionsButtons, true, Affects::Nothing,
                &UpdateToolWindows<&ToolWindow::UpdateHasOptionsButtonResolved>)
DEFINE_PROPERTY(DockSite, ToolWindowsHaveTabImages, false)
DEFINE_PROPERTY(DockSite, ToolWindowsHaveTitleBarIcons, false)
DEFINE_PROPERTY(DockSite, ToolWindowsHaveTitleBars, true, Affects::Nothing,
                &UpdateToolWindows<&ToolWindow::UpdateHasTitleBarResolved>)
DEFINE_PROPERTY(DockSite, ToolWindowsHaveToggleAutoHideButtons, true)
DEFINE_PROPERTY(DockSite, ToolWindowsSingleTabLayoutBehavior, SingleTabLayoutBehavior::Hide)
DEFINE_PROPERTY(DockSite, ToolWindowsTabOverflowBehavior, TabOverflowBehavior::Shrink)
DEFINE_PROPERTY(DockSite, ToolWindowsTabStripPlacement, Side::Bottom)
DEFINE_PROPERTY(DockSite, ToolWindowsTitleBarContextContentAlignment, ContextContentAlignment::Far)

// Documents
DEFINE_PROPERTY(DockSite, CanDocumentWindowsClose, true, Affects::Nothing,
                &UpdateDocuments<&DocumentWindow::UpdateCanCloseResolved>)
DEFINE_PROPERTY(DockSite, CanDocumentWindowsDragToLinkedDockSites, true, Affects::Nothing,
                &UpdateDocuments<&DocumentWindow::UpdateCanDragToLinkedDockSitesResolved>)
DEFINE_PROPERTY(DockSite, CanDocumentWindowsFloat, false, Affects::Nothing,
                &UpdateDocuments<&DocumentWindow::UpdateCanFloatResolved>)
DEFINE_PROPERTY(DockSite, AreDocumentWindowsDestroyedOnClose, true)

// The layout
DEFINE_PROPERTY(DockSite, AreNewTabsInsertedBeforeExistingTabs, true)
DEFINE_PROPERTY(DockSite, AutoHidePerContainer, true)
DEFINE_PROPERTY(DockSite, ClosePerContainer, false)
DEFINE_PROPERTY(DockSite, IsDockGuideAnimationEnabled, true)
DEFINE_PROPERTY(DockSite, IsLiveSplittingEnabled, true)
DEFINE_PROPERTY(DockSite, IsTabLayoutAnimationEnabled, true)
DEFINE_PROPERTY(DockSite, SplitterSize, 5.0)
DEFINE_PROPERTY(DockSite, UseDragFloatPreviews, false)
DEFINE_PROPERTY(DockSite, AutoHidePopupOpenAnimationDuration, 150.0)
DEFINE_PROPERTY(DockSite, AutoHidePopupCloseAnimationDuration, 150.0)
DEFINE_PROPERTY(DockSite, AutoHideTabItemTemplate, nullptr)
DEFINE_PROPERTY(DockSite, AutoHideTabItemTemplateSelector, nullptr)

// Floating windows
DEFINE_PROPERTY(DockSite, FloatingWindowIcon, nullptr, Affects::Nothing, &DockSite::UpdateFloatingTitles)
DEFINE_PROPERTY(DockSite, FloatingWindowTitle, u"", Affects::Nothing, &DockSite::UpdateFloatingTitles)
DEFINE_PROPERTY(DockSite, FloatingWindowSnapToScreenThreshold, 70.0)
DEFINE_PROPERTY(DockSite, IsFloatingWindowSnapToScreenEnabled, true)
DEFINE_PROPERTY(DockSite, HostedFloatingWindowContainer, nullptr)
DEFINE_PROPERTY(DockSite, IsInactiveFloatingWindowFadeEnabled, true)
DEFINE_PROPERTY(DockSite, InactiveFloatingWindowFadeDelay, 20000.0)
DEFINE_PROPERTY(DockSite, InactiveFloatingWindowFadeDuration, 20000.0)
DEFINE_PROPERTY(DockSite, InactiveFloatingWindowFadeOpacity, 0.25)
DEFINE_PROPERTY(DockSite, MagnetismGapDistance, 1.0)
DEFINE_PROPERTY(DockSite, MagnetismSnapDistance, 5.0)

// What it shows
DEFINE_PROPERTY(DockSite, ActiveWindow, nullptr, Affects::Nothing, &DockSite::OnActiveWindowChanged)
DEFINE_PROPERTY(DockSite, PrimaryDocument, nullptr, Affects::Nothing, &DockSite::PrimaryDocumentHasChanged)
DEFINE_PROPERTY(DockSite, MdiKind, docking::MdiKind::None, Affects::Nothing, &DockSite::MdiKindHasChanged)
DEFINE_PROPERTY(DockSite, Switcher, nullptr, Affects::Nothing, &DockSite::OnSwitcherChanged)
DEFINE_PROPERTY(DockSite, Child, nullptr)

void DockSite::UpdateFloatingTitles() {
    // Serves both FloatingWindowIcon and FloatingWindowTitle, as a host renews the two in one
    // call. Nothing is filtered here: every host from AllDockHosts() is told, whether or not it
    // has a title to show.
    for (const auto& dockHost : AllDockHosts()) dockHost->UpdateTitleAndIcon();
}

// Once replaced, the old switcher can no longer be reached through the property, so it is closed
// here if it is still open. The old value is null when there was no switcher before. The new one
// needs no preparation, which is why its parameter has no name.
void DockSite::OnSwitcherChanged(const Ref<SwitcherBase>& oldValue, const Ref<SwitcherBase>&) {
    if (oldValue && oldValue->IsOpen()) oldValue->Close();
}

}  // namespace veltramond::docking
