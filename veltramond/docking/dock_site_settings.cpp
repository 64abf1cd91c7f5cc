/*
 * Defines the dock site's properties with their defaults and, for some of them, the method that
 * runs on a change. Most window settings share OnWindowSettingChanged, which hands the changed
 * property to the docking windows. The other handlers here refresh just the part that depends on
 * the value: auto-hide tab images, splitters, floating titles or the switcher. Definitions that
 * name no handler start none of this work. The handlers store nothing themselves; they make
 * windows, hosts and panels look at the site's settings again.
 */
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/split_container.h"
#include "veltramond/docking/panels/auto_hide_popup_panel.h"
#include "veltramond/docking/panels/auto_hide_tab_strip.h"
#include "veltramond/docking/panels/split_container_panel.h"
#include "veltramond/docking/switcher/switcher.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"

namespace veltramond::docking {

using platform::Affects;

// Tool windows
DEFINE_PROPERTY(DockSite, CanToolWindowsAttach, true, Affects::Nothing, &DockSite::OnWindowSettingChanged)
DEFINE_PROPERTY(DockSite, CanToolWindowsAutoHide, true, Affects::Nothing, &DockSite::OnWindowSettingChanged)
DEFINE_PROPERTY(DockSite, CanToolWindowsBecomeDocuments, true, Affects::Nothing, &DockSite::OnWindowSettingChanged)
DEFINE_PROPERTY(DockSite, CanToolWindowsClose, true, Affects::Nothing, &DockSite::OnWindowSettingChanged)
DEFINE_PROPERTY(DockSite, CanToolWindowsCloseOnMiddleClick, true)
DEFINE_PROPERTY(DockSite, CanToolWindowsDock, true, Affects::Nothing, &DockSite::OnWindowSettingChanged)
DEFINE_PROPERTY(DockSite, CanToolWindowsDragToFloatingDockHostsWithWorkspaces, true)
DEFINE_PROPERTY(DockSite, CanToolWindowsDragToLinkedDockSites, true, Affects::Nothing, &DockSite::OnWindowSettingChanged)
DEFINE_PROPERTY(DockSite, CanToolWindowsFloat, true, Affects::Nothing, &DockSite::OnWindowSettingChanged)
DEFINE_PROPERTY(DockSite, CanToolWindowTabsDrag, true, Affects::Nothing, &DockSite::OnWindowSettingChanged)
DEFINE_PROPERTY(DockSite, ToolWindowsHaveCloseButtons, true)
DEFINE_PROPERTY(DockSite, ToolWindowsHaveOptionsButtons, true, Affects::Nothing, &DockSite::OnWindowSettingChanged)
DEFINE_PROPERTY(DockSite, ToolWindowsHaveTabImages, false, Affects::Nothing, &DockSite::UpdateTabImages)
DEFINE_PROPERTY(DockSite, ToolWindowsHaveTitleBarIcons, false)
DEFINE_PROPERTY(DockSite, ToolWindowsHaveTitleBars, true, Affects::Nothing, &DockSite::OnWindowSettingChanged)
DEFINE_PROPERTY(DockSite, ToolWindowsHaveToggleAutoHideButtons, true)
DEFINE_PROPERTY(DockSite, ToolWindowsSingleTabLayoutBehavior, SingleTabLayoutBehavior::Hide)
DEFINE_PROPERTY(DockSite, ToolWindowsTabOverflowBehavior, TabOverflowBehavior::Shrink)
DEFINE_PROPERTY(DockSite, ToolWindowsTabStripPlacement, Side::Bottom)
DEFINE_PROPERTY(DockSite, ToolWindowsTitleBarContextContentAlignment, ContextContentAlignment::Far)

// Documents
DEFINE_PROPERTY(DockSite, CanDocumentWindowsClose, true, Affects::Nothing, &DockSite::OnWindowSettingChanged)
DEFINE_PROPERTY(DockSite, CanDocumentWindowsDragToLinkedDockSites, true, Affects::Nothing, &DockSite::OnWindowSettingChanged)
DEFINE_PROPERTY(DockSite, CanDocumentWindowsFloat, false, Affects::Nothing, &DockSite::OnWindowSettingChanged)
DEFINE_PROPERTY(DockSite, AreDocumentWindowsDestroyedOnClose, true)

// The layout
DEFINE_PROPERTY(DockSite, AreNewTabsInsertedBeforeExistingTabs, true)
DEFINE_PROPERTY(DockSite, AutoHidePerContainer, true)
DEFINE_PROPERTY(DockSite, ClosePerContainer, false)
DEFINE_PROPERTY(DockSite, IsDockGuideAnimationEnabled, true)
DEFINE_PROPERTY(DockSite, IsLiveSplittingEnabled, true)
DEFINE_PROPERTY(DockSite, IsTabLayoutAnimationEnabled, true)
DEFINE_PROPERTY(DockSite, SplitterSize, 5.0, Affects::Nothing, &DockSite::UpdateSplitters)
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
DEFINE_PROPERTY(DockSite, IsInactiveFloatingWindowFadeEnabled, true, Affects::Nothing,
                &DockSite::ResetHostedFloatingWindowFades)
DEFINE_PROPERTY(DockSite, InactiveFloatingWindowFadeDelay, 20000.0)
DEFINE_PROPERTY(DockSite, InactiveFloatingWindowFadeDuration, 20000.0)
DEFINE_PROPERTY(DockSite, InactiveFloatingWindowFadeOpacity, 0.25, Affects::Nothing,
                &DockSite::ResetHostedFloatingWindowFades)
DEFINE_PROPERTY(DockSite, MagnetismGapDistance, 1.0)
DEFINE_PROPERTY(DockSite, MagnetismSnapDistance, 5.0)

// What it shows
DEFINE_READ_ONLY_PROPERTY(DockSite, ActiveWindow, nullptr, Affects::Nothing, &DockSite::OnActiveWindowChanged)
DEFINE_READ_ONLY_PROPERTY(DockSite, PrimaryDocument, nullptr, Affects::Nothing, &DockSite::PrimaryDocumentHasChanged)
DEFINE_PROPERTY(DockSite, MdiKind, docking::MdiKind::None, Affects::Nothing, &DockSite::MdiKindHasChanged)
DEFINE_PROPERTY(DockSite, Switcher, nullptr, Affects::Nothing, &DockSite::OnSwitcherChanged)
DEFINE_PROPERTY(DockSite, Child, nullptr)

void DockSite::OnWindowSettingChanged(const platform::PropertyChange& change) {
    // Tool window settings go to documents too, and the other way round. Each window gets the
    // property and works out for itself what depends on it, so a new setting that uses this
    // handler must also be dealt with in UpdateWhatFollowsFrom.
    for (const auto& window : AllDockingWindows()) window->UpdateWhatFollowsFrom(change.property);
    // Properties are told apart by address, which works because each accessor returns a reference
    // to one and the same object. Both closing settings count, since tool windows can be among the
    // documents.
    bool isAboutClosing =
        &change.property == &CanToolWindowsCloseProperty() || &change.property == &CanDocumentWindowsCloseProperty();
    // Comes after the loop, so that the windows have taken in the new setting before the document
    // commands are updated. A change of CanToolWindowsFloat, for example, stops at the loop.
    if (isAboutClosing) UpdateDocumentCommands();
}

void DockSite::UpdateTabImages() {
    // Only the auto-hide tab strips are brought up to date here, on all sides of each dock host.
    // Tabs within tool window containers are not touched by this method.
    for (const auto& dockHost : AllDockHosts()) {
        for (const auto& strip : dockHost->AllAutoHideTabStrips()) strip->UpdateIsImageVisibleRecursive();
    }
}

void DockSite::UpdateSplitters() {
    // A new SplitterSize changes how much room is left for the children, so the panels have to
    // measure again. The split containers themselves and their order stay as they are.
    for (const auto& split : HierarchyHelper::FindAll<SplitContainer>(*this)) {
        // A split container can be without a panel, and then there is nothing to invalidate.
        if (split->Panel()) split->Panel()->InvalidateMeasure();
    }
    // The popup panels are no split containers and need their own pass. There is no null check
    // here, so each dock host must have its popup panel by the time SplitterSize changes.
    for (const auto& dockHost : AllDockHosts()) dockHost->AutoHidePopupPanel()->InvalidateMeasure();
}

// Serves both FloatingWindowIcon and FloatingWindowTitle, as the host renews the two together. All
// dock hosts are asked, not only the floating ones.
void DockSite::UpdateFloatingTitles() {
    for (const auto& dockHost : AllDockHosts()) dockHost->UpdateTitleAndIcon();
}

void DockSite::OnSwitcherChanged(const Ref<SwitcherBase>& oldValue, const Ref<SwitcherBase>&) {
    // A switcher that is replaced or removed while open would stay on the screen with no site that
    // refers to it. The new one is not opened in its place.
    if (oldValue && oldValue->IsOpen()) oldValue->Close();
}

}  // namespace veltramond::docking
