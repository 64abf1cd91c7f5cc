/*
 * Keeps two lists in step: the windows, which the tab control shows, and the children, which also
 * hold breadcrumbs marking the places of windows that are elsewhere. A window passes Admit before
 * it enters, and WindowsHaveChanged then compares the lists, attaches and detaches windows and
 * repairs selection, visibility and size limits. Changes of selection, activity and state run
 * callbacks that refresh the commands, the visual state and the site's active window. The dock
 * site is always read from the dock host, so a host has to be set before anything that needs the
 * site can work.
 */
#include "veltramond/docking/layout/window_container_base.h"

#include "veltramond/base/string_table.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/split_container.h"
#include "veltramond/docking/layout/window_list.h"
#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/docking/logic/layout_change_processor.h"
#include "veltramond/docking/panels/split_container_panel.h"
#include "veltramond/docking/tabs/advanced_tab_control.h"
#include "veltramond/docking/tabs/advanced_tab_item.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/ui/elements/framework_element_extensions.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>

namespace veltramond::docking {

using platform::Affects;
using Container = DockingWindowContainerBase;

DEFINE_PROPERTY(DockingWindowContainerBase, CanTabsCloseOnMiddleClick, true)
DEFINE_PROPERTY(DockingWindowContainerBase, HasTabImages, false)
DEFINE_PROPERTY(DockingWindowContainerBase, MinTabExtent, 30.0)
DEFINE_PROPERTY(DockingWindowContainerBase, MaxTabExtent, 260.0)
DEFINE_PROPERTY(DockingWindowContainerBase, TabControlStyle, nullptr)
DEFINE_PROPERTY(DockingWindowContainerBase, TabItemContainerStyle, nullptr)
DEFINE_PROPERTY(DockingWindowContainerBase, TabOverflowBehavior, docking::TabOverflowBehavior::Shrink)
DEFINE_READABLE_PROPERTY(Ordinary, DockingWindowContainerBase, TabStripPlacement, Side::Bottom, Affects::Nothing,
                         [](Container& container) { container.UpdateVisualState(false); })
DEFINE_READ_ONLY_PROPERTY(DockingWindowContainerBase, IsTabStripVisible, true)
DEFINE_PROPERTY(DockingWindowContainerBase, IsTabLayoutAnimationEnabled, false, Affects::Nothing,
                &Container::UpdateIsTabLayoutAnimationEnabledResolved)
DEFINE_READ_ONLY_PROPERTY(DockingWindowContainerBase, IsTabLayoutAnimationEnabledResolved, false)
DEFINE_READABLE_PROPERTY(Ordinary, DockingWindowContainerBase, SelectedWindow, nullptr, Affects::Nothing,
                         &Container::SelectedWindowHasChanged)
DEFINE_READABLE_PROPERTY(Ordinary, DockingWindowContainerBase, IsActive, false, Affects::Nothing,
                         &Container::OnIsActiveChanged)
DEFINE_READABLE_PROPERTY(Ordinary, DockingWindowContainerBase, State, DockingWindowState::Docked, Affects::Nothing,
                         &Container::OnStateChanged)

void Container::SetTabStripPlacement(Side value) {
    SetValue(TabStripPlacementProperty(), value);
}

void Container::SetSelectedWindow(const Ref<DockingWindow>& value) {
    SetValue(SelectedWindowProperty(), value);
}

void Container::UpdateIsActive() {
    // Asked anew each time instead of being passed in, so focus events and selection changes can
    // call this without knowing where the focus is.
    ChangeValue(IsActiveProperty(), FocusHelper::IsInUse(*this));
}

void Container::SetState(DockingWindowState value) {
    ChangeValue(StateProperty(), value);
}

// --- The list of windows

Container::DockingWindowContainerBase()
    : windows(Make<WindowList>([this](const auto& window) { Admit(window); },
                               [this](const auto& change) { WindowsHaveChanged(change); })) {}

Container::~DockingWindowContainerBase() {
    // The tab control is given this same list as its items source, so the list can outlive the
    // container, while its callbacks capture a plain this. It has to be told before the members
    // go.
    static_cast<WindowList&>(*windows).Leave();
}

void Container::OnConstructed() {
    Control::OnConstructed();
    // Without a window it takes no room, even if it never had one.
    ChangeValue(VisibilityProperty(), platform::Visibility::Collapsed);
    // IsLoaded is one of the conditions for tab animation, and it changes without a callback of
    // the property, so loading must trigger the calculation.
    subscriptions.push_back(Loaded().Subscribe([this](auto&, auto) { UpdateIsTabLayoutAnimationEnabledResolved(); }));
}

/// Everything that can refuse the window runs here, before the list changes.
void Container::Admit(const Ref<DockingWindow>& window) {
    ValidateChildType(*window);
    static_cast<const WindowList&>(*windows).Admit(window, dockSite);
}

void Container::WindowsHaveChanged(const base::CollectionChangedEventArgs& change) {
    using enum base::CollectionChange;
    // A move brings no window in or out, so only the order of the children has to follow.
    // Selection, visibility and size limits stay as they are.
    if (change.action == Move) {
        auto window = (*windows)[change.newStartingIndex];
        // Taken out first, so that its old entry doesn't shift the place that PlaceAmongChildren
        // counts.
        children.Remove(window);
        children.Insert(PlaceAmongChildren(window), window);
    } else {
        // After a batch nobody says which ones came and went.
        std::vector<Ref<DockingWindow>> gone;
        // Collected first and removed afterwards, because OnWindowRemoved changes children and
        // would upset this loop. Breadcrumbs fail the cast and so stay where they are.
        for (const auto& child : children) {
            auto window = std::dynamic_pointer_cast<DockingWindow>(child);
            if (window && !windows->Contains(window)) gone.push_back(window);
        }
        for (const auto& window : gone) OnWindowRemoved(window);
        // Runs over a copy, so a change to the list while a window is being attached can't
        // invalidate the iteration. Windows that already name this container as their parent are
        // not newcomers and are passed over.
        for (const auto& window : std::vector(windows->begin(), windows->end())) {
            if (window->ParentActiveContainer().get() != this) OnWindowAdded(window);
        }
        if (dockHost) dockHost->UpdateSizeRestriction();
        ChangeValue(VisibilityProperty(),
                    windows->Count() > 0 ? platform::Visibility::Visible : platform::Visibility::Collapsed);
        // Comes after the windows are attached, because OnWindowAdded clears IsSelected and would
        // undo the mark on a newly selected window.
        UpdateSelectedWindow(change.oldStartingIndex);
        UpdateIsTabStripVisible();
        UpdateSizeLimits();
    }
    // Last, and for moves too, so that overrides find children and selection already up to date.
    OnWindowsChanged(change);
}

void Container::OnWindowRemoved(const Ref<DockingWindow>& window) {
    children.Remove(window);
    window->SetParentActiveContainer(nullptr);
    // A window that leaves must not go on claiming to be selected. SelectedWindow itself still
    // names it until UpdateSelectedWindow picks another.
    window->ChangeValue(DockingWindow::IsSelectedProperty(), false);
}

void Container::OnWindowAdded(const Ref<DockingWindow>& window) {
    window->SetParentActiveContainer(RefOf(this));
    window->SetStateWithoutLayoutUpdate(State());
    // A window that takes over a breadcrumb's place is among the children already and must not be
    // inserted twice.
    if (!children.Contains(window)) children.Insert(PlaceAmongChildren(window), window);
    window->ChangeValue(DockingWindow::IsSelectedProperty(), false);
}

/// Behind the window before it, and behind the places of others that follow there.
int Container::PlaceAmongChildren(const Ref<DockingWindow>& window) const {
    // With children A, breadcrumb, B and windows A, X, B, the window before X is A at 0, so the
    // place starts at 1, passes the breadcrumb and ends at 2: A, breadcrumb, X, B. Newcomers are
    // attached in list order, so the window before is already among the children.
    int index = windows->IndexOf(window);
    int place = 0;
    if (index > 0) {
        place = children.IndexOf((*windows)[index - 1]) + 1;
    } else if (isDeserializingLayout) {
        // While a layout is being read, the first window goes behind everything added so far,
        // which keeps the order in which the children arrive.
        place = children.Count();
    }
    while (place < children.Count() && base::As<DockingWindowBreadcrumb>(children[place])) ++place;
    return place;
}

/// When the selected window has gone, a neighbour takes its place.
void Container::UpdateSelectedWindow(int formerIndex) {
    auto selected = SelectedWindow();
    if (selected && windows->Contains(selected)) return;
    // If C at index 2 goes from A, B, C, two windows are left, 2 is clamped to 1 and B is
    // selected. If A at 0 goes, index 0 is now B. The inner max keeps the upper bound from
    // becoming -1 for an empty list, where the result is null. Without a former selection the
    // first window is taken.
    int index = selected ? std::clamp(formerIndex, 0, std::max(0, windows->Count() - 1)) : 0;
    ChangeValue(SelectedWindowProperty(), windows->Count() > 0 ? (*windows)[index] : nullptr);
}

std::vector<Ref<DockingWindow>> Container::GetWindows() const {
    return {windows->begin(), windows->end()};
}

bool Container::RemoveWindow(const DockingWindow& window) {
    // Compares addresses, since the caller passes a reference and not a Ref. A window that isn't
    // in the list gives false and changes nothing.
    auto place = std::ranges::find(*windows, &window, [](const auto& each) { return each.get(); });
    if (place == windows->end()) return false;
    windows->RemoveAt(static_cast<int>(place - windows->begin()));
    return true;
}

void Container::SelectWindow(const Ref<DockingWindow>& window) {
    // Null or a window of another container is ignored, and the selection stays.
    if (window && windows->Contains(window)) ChangeValue(SelectedWindowProperty(), window);
}

std::u16string Container::ToString() const {
    auto selected = SelectedWindow();
    auto title = selected ? selected->Title().value_or(u"(none)") : u"(none)";
    return base::FormatText(u"{0}[SelectedWindow={1}]", {GetType().Name(), title});
}

// --- The places of windows that are elsewhere

void Container::AddBreadcrumb(const Ref<DockingWindowBreadcrumb>& breadcrumb) {
    // Goes to the end of the children, so the order of calls decides the order of places.
    if (breadcrumb) children.Add(breadcrumb);
}

void Container::RemoveBreadcrumb(const DockingWindowBreadcrumb& breadcrumb) {
    auto place = std::ranges::find(children, static_cast<const IHierarchyNode*>(&breadcrumb),
                                   [](const auto& child) { return child.get(); });
    if (place != children.end()) children.RemoveAt(static_cast<int>(place - children.begin()));
}

void Container::ReplaceDockingWindowWithBreadcrumb(const Ref<DockingWindow>& window) {
    if (!window) return;
    int place = children.IndexOf(window);
    // Must come before RemoveWindow, while the window still marks the place. From A, B, C the
    // children become A, breadcrumb, B, C, and A, breadcrumb, C once B has been removed.
    if (place >= 0) children.Insert(place, Make<DockingWindowBreadcrumb>(*window));
    RemoveWindow(*window);
}

bool Container::ReplaceBreadcrumbWithDockingWindow(const DockingWindowBreadcrumb& breadcrumb,
                                                   const Ref<DockingWindow>& window) {
    auto isBreadcrumb = [&](const auto& child) { return child.get() == static_cast<const IHierarchyNode*>(&breadcrumb); };
    auto found = std::ranges::find_if(children, isBreadcrumb);
    if (!window || found == children.end()) return false;
    // Holds the breadcrumb while its entry in children is overwritten, as the parameter is only a
    // reference. It also serves to find the entry again later, when the iterator may no longer be
    // valid.
    auto kept = *found;
    // An auto-hidden container leaves the window's docked size alone. Otherwise the size is set
    // before the window joins, so the layout that follows can use it.
    if (State() != DockingWindowState::AutoHide) {
        auto parent = SplitContainer::GetParentSplitContainerData(*this);
        if (parent) {
            // The extent comes from the size the breadcrumb remembers and the ascent from the
            // split container as it is now, so the returning window fits in with its present
            // neighbours.
            const auto& split = *parent->container;
            window->ChangeValue(DockingWindow::ContainerDockedSizeProperty(),
                                split.CreateSize(split.GetSizeExtent(breadcrumb.ContainerDockedSize()),
                                                 split.GetSizeAscent(split.DockedSize())));
        } else if (ActualWidth() > 0 && ActualHeight() > 0) {
            // Without a split container around it, the window takes the size this container has on
            // screen, within its own limits: a width of 500 with a maximum of 300 becomes 300. A
            // container without an actual size has nothing to offer, and the window keeps its own.
            auto min = window->ContainerMinSizeResolved();
            auto max = window->ContainerMaxSizeResolved();
            window->ChangeValue(
                DockingWindow::ContainerDockedSizeProperty(),
                Size(std::clamp(ActualWidth(), min.width, max.width), std::clamp(ActualHeight(), min.height, max.height)));
        }
    }

    // Behind the last window that stands before the breadcrumb.
    int index = 0;
    // With children A, breadcrumb, B and windows A, B, the last window before the breadcrumb is A
    // at 0, so the index is 1 and the newcomer goes between A and B. With no window before it the
    // index stays 0.
    for (const auto& child : children) {
        if (isBreadcrumb(child)) break;
        auto before = std::dynamic_pointer_cast<DockingWindow>(child);
        if (before) index = windows->IndexOf(before) + 1;
    }
    // Asked here already, because the next line changes children. A refusal at the insert would
    // come too late to keep the breadcrumb.
    Admit(window);
    // Before the insert into windows, so that OnWindowAdded finds the window in its place and
    // leaves it there.
    children.Set(children.IndexOf(kept), window);
    windows->Insert(std::min(index, windows->Count()), window);
    // UpdateSizeLimits invalidates the panels only when a limit has changed, but here the docked
    // size may be new as well.
    SplitContainerPanel::InvalidateAllAround(*this);
    return true;
}

// --- Selection and activity

void Container::SelectedWindowHasChanged(const Ref<DockingWindow>& oldValue, const Ref<DockingWindow>& newValue) {
    if (oldValue) oldValue->ChangeValue(DockingWindow::IsSelectedProperty(), false);
    // What has gone may have taken the focus along.
    UpdateIsActive();
    // Has to follow UpdateIsActive, since the mark depends on IsActive while the container is
    // auto-hidden.
    UpdateIsSelected();
    UpdateCommandsAndTitleBarButtonVisibility();
    UpdateActiveWindow();
    OnSelectedWindowChanged(oldValue, newValue);
}

// An auto-hidden container marks its selected window only while it is active. In the other states
// the selected window is marked regardless of activity.
void Container::UpdateIsSelected() {
    if (auto selected = SelectedWindow())
        selected->ChangeValue(DockingWindow::IsSelectedProperty(), State() != DockingWindowState::AutoHide || IsActive());
}

void Container::UpdateActiveWindow() {
    auto selected = SelectedWindow();
    // The site is taken from the host, so a non-null dockSite means that dockHost is set too.
    // During a layout change the active window is left alone, because selection and focus may pass
    // through several windows on the way.
    if (IsActive() && selected && dockSite && !dockHost->IsInLayoutChange())
        dockSite->ChangeValue(DockSite::ActiveWindowProperty(), selected);
}

void Container::OnStateChanged() {
    UpdateCommandsAndTitleBarButtonVisibility();
    UpdateIsTabStripVisible();
    UpdateVisualState(false);
    UpdateIsSelected();
}

void Container::OnIsActiveChanged() {
    UpdateIsSelected();
    UpdateVisualState(true);
    UpdateActiveWindow();
}

void Container::OnGotFocus(platform::RoutedEventArgs& arguments) {
    Control::OnGotFocus(arguments);
    UpdateIsActive();
}

void Container::OnLostFocus(platform::RoutedEventArgs& arguments) {
    Control::OnLostFocus(arguments);
    // Losing focus needn't end the activity: the focus may have moved to another element inside
    // the container, so the question is asked again instead of setting false.
    UpdateIsActive();
}

void Container::UpdateCommandsAndTitleBarButtonVisibility() {
    UpdateCommands();
    UpdateTitleBarButtonVisibility();
}

void Container::UpdateVisualState(bool useTransitions) {
    platform::VisualStateManager::GoToState(*this, TabStripState(TabStripPlacement()), useTransitions);
}

// --- Sizes

Size Container::MinSize() const {
    // The windows share one area, so it must satisfy the largest minimum on each axis: 100 by 50
    // and 80 by 90 give 100 by 90.
    Size size;
    for (const auto& window : *windows) {
        auto each = window->ContainerMinSizeResolved();
        size = {std::max(size.width, each.width), std::max(size.height, each.height)};
    }
    return size;
}

Size Container::MaxSize() const {
    // The smallest maximum wins on each axis: 400 by 300 and 250 by 600 give 250 by 300. An empty
    // container has no upper limit.
    Size size(platform::Infinity, platform::Infinity);
    for (const auto& window : *windows) {
        auto each = window->ContainerMaxSizeResolved();
        size = {std::min(size.width, each.width), std::min(size.height, each.height)};
    }
    return size;
}

void Container::UpdateSizeLimits() {
    bool hasChanged = MinSize() != lastMinSize || MaxSize() != lastMaxSize;
    lastMinSize = MinSize();
    lastMaxSize = MaxSize();
    // The new limits are recorded even before loading, but the panels are invalidated only for a
    // loaded container.
    if (hasChanged && IsLoaded()) SplitContainerPanel::InvalidateAllAround(*this);
}

Size Container::DockedSize() const {
    auto selected = SelectedWindow();
    return selected ? selected->ContainerDockedSizeResolved() : Size();
}

void Container::SetDockedSize(Size value) {
    // Written to all windows, because DockedSize reads the selected one and would otherwise jump
    // when another tab is chosen. Breadcrumbs get it too, for use when their windows return.
    for (const auto& child : children) {
        if (auto window = std::dynamic_pointer_cast<DockingWindow>(child)) {
            window->ChangeValue(DockingWindow::ContainerDockedSizeProperty(), value);
        } else if (auto breadcrumb = std::dynamic_pointer_cast<DockingWindowBreadcrumb>(child)) {
            breadcrumb->SetContainerDockedSize(value);
        }
    }
}

std::vector<Ref<IHierarchyNode>> Container::ChildNodes() const {
    return {children.begin(), children.end()};
}

// --- Dock host and dock site

void Container::SetDockHost(docking::DockHost* value) {
    if (value == dockHost) return;
    // Stored first, as the site is read from it. The window states come last, when both host and
    // site are known.
    dockHost = value;
    UpdateDockSiteFromDockHost();
    UpdateDockingWindowStates();
}

void Container::UpdateDockSiteFromDockHost() {
    auto* value = dockHost ? dockHost->GetDockSite() : nullptr;
    if (value == dockSite) return;
    // Exchanged before the call, so that overrides which read dockSite see the new site and get
    // the old one only as an argument.
    auto* former = std::exchange(dockSite, value);
    OnDockSiteChanged(former, value);
}

void Container::OnDockSiteChanged(docking::DockSite*, docking::DockSite* newValue) {
    static const SharedSetting settings[] = {
        {IsTabLayoutAnimationEnabledProperty(), docking::DockSite::IsTabLayoutAnimationEnabledProperty()}};
    FollowSettings(settings, RefOf(newValue));
    // The site is itself a condition of the result, so this is needed even when the followed
    // setting keeps its value.
    UpdateIsTabLayoutAnimationEnabledResolved();
}

void Container::FollowSettings(std::span<const SharedSetting> settings, const Ref<platform::DependencyObject>& source) {
    for (const auto& setting : settings) {
        if (source) {
            ui::FrameworkElementExtensions::BindToProperty(*this, setting.own, source, setting.ofSource);
        } else {
            // Without a source the local value is dropped, and a style or the property's default
            // applies again.
            ClearValue(setting.own);
        }
    }
}

void Container::UpdateIsTabLayoutAnimationEnabledResolved() {
    // Animation needs the setting, a loaded container and a site that isn't reading a layout. Tabs
    // that appear during loading or restoring therefore don't animate.
    SetValue(IsTabLayoutAnimationEnabledResolvedProperty(),
             IsTabLayoutAnimationEnabled() && IsLoaded() && dockSite && !dockSite->IsDeserializingLayout());
}

// --- The tab control

void Container::OnApplyTemplate() {
    Control::OnApplyTemplate();
    UpdateDockSiteFromDockHost();
    UpdateDockingWindowStates();
    // A template without this part gives null, which still makes SetTabControl let go of the
    // former tab control.
    SetTabControl(GetTemplateChild<AdvancedTabControl>(u"PART_TabControl"));
}

void Container::SetTabControl(const Ref<AdvancedTabControl>& value) {
    // Ends the subscriptions to the former tab control first, or its events would go on reaching
    // this container.
    tabSubscriptions.clear();
    tabControl = value;
    if (!tabControl) return;
    // The tab control gets the list object itself and not a copy, so both work on the same order
    // of windows.
    tabControl->SetItemsSource(windows);
    tabSubscriptions.push_back(
        tabControl->MenuOpening().Subscribe([this](auto&, auto& arguments) { OnTabControlMenuOpening(arguments); }));
    tabSubscriptions.push_back(tabControl->NewTabRequested().Subscribe([this](auto&, auto) { OnNewTabRequested(); }));
    tabSubscriptions.push_back(
        tabControl->TabClosing().Subscribe([this](auto&, auto& arguments) { OnTabClosing(arguments); }));
    tabSubscriptions.push_back(
        tabControl->TabDragLeaving().Subscribe([this](auto&, auto& arguments) { OnTabDragLeaving(arguments); }));
    tabSubscriptions.push_back(
        tabControl->TabDragReordered().Subscribe([this](auto&, auto& arguments) { OnTabDragReordered(arguments); }));
}

static Ref<DockingWindow> WindowOf(const AdvancedTabItemEventArgs& arguments) {
    return arguments.tabItem ? base::As<DockingWindow>(arguments.tabItem->Content().Object()) : nullptr;
}

void Container::OnNewTabRequested() {
    if (!dockSite) return;
    auto selected = SelectedWindow();
    auto active = dockSite->ActiveWindow();
    // Makes the container where the request arose the active one before the event, so a handler
    // that goes by the active window finds the right place.
    if (selected && active && active != selected) selected->Activate();
    dockSite->RaiseNewWindowRequestedEvent();
}

void Container::OnTabClosing(AdvancedTabItemEventArgs& arguments) {
    auto window = WindowOf(arguments);
    if (!window) return;
    // The tab control must not take the tab away by itself. Closing goes through the window, and a
    // window that can't be closed simply stays.
    arguments.cancel = true;
    if (window->CanCloseResolved()) window->Close();
}

/// The only window of a floating host takes the whole host along.
void Container::OnTabDragLeaving(AdvancedTabItemDragEventArgs& arguments) {
    auto window = WindowOf(arguments);
    if (!dockSite || !window || !window->CanDragTabResolved()) return;
    arguments.cancel = true;
    // Runs after this handler has returned, so it holds its own references to the container, the
    // window and the source. The site may have gone by then and is tested again.
    arguments.postCancelAction = [self = RefOf(this), window, delta = arguments.dragDelta,
                                  source = arguments.sourceEventArgs] {
        if (!self->dockSite || !source) return;
        auto host = RefOf(self->dockHost);
        // Counts the windows of the whole host, not just of this container. If a second container
        // in the host holds a window, the count is 2 and the dragged window is floated off by
        // itself.
        if (host->IsFloatingDockHost() && HierarchyHelper::FindAll<DockingWindow>(*host).size() == 1) {
            host->DragMove(delta, source);
        } else {
            LayoutChangeProcessor(*self->dockSite).FloatAndDrag(window, delta, *source);
        }
    };
}

void Container::OnTabDragReordered(const AdvancedTabItemEventArgs& arguments) {
    auto window = WindowOf(arguments);
    if (!dockSite || !window) return;
    // Both events share one arguments object, so whatever a handler of the first writes into it is
    // seen by handlers of the second.
    DockingWindowsEventArgs windowsArguments({window});
    dockSite->RaiseWindowsDraggingEvent(windowsArguments);
    dockSite->RaiseWindowsDraggedEvent(windowsArguments);
}

Ref<platform::MenuFlyout> Container::FinishMenu(DockingMenuKind kind, const Ref<DockingWindow>& window,
                                                const Ref<platform::MenuFlyout>& menu) const {
    DockingMenuEventArgs arguments;
    arguments.window = window;
    arguments.kind = kind;
    arguments.menu = menu;
    // Needs a dockSite, so callers must have one. Handlers can replace the menu or cancel it, and
    // a null result means that no menu is to be opened.
    dockSite->RaiseMenuOpeningEvent(arguments);
    return arguments.cancel ? nullptr : arguments.menu;
}

void Container::BringSelectedWindowIntoView() {
    if (tabControl && SelectedWindow()) tabControl->EnsureItemVisible(SelectedWindow());
}

std::vector<Ref<AdvancedTabItem>> Container::GetVisibleTabs() const {
    std::vector<Ref<AdvancedTabItem>> tabs;
    if (!tabControl || !IsTabStripVisible()) return tabs;
    for (int i = 0; i < tabControl->Items().Count(); ++i) {
        // Items without a realized tab are left out, so the result can be shorter than Items, and
        // its indexes need not match those of the windows.
        if (auto tab = base::As<AdvancedTabItem>(tabControl->ContainerFromIndex(i))) tabs.push_back(tab);
    }
    return tabs;
}

bool Container::IsOverTabStrip(Point point) const {
    auto tabPanel = tabControl && IsTabStripVisible() ? tabControl->TabPanel() : nullptr;
    if (!tabPanel) return false;
    auto toContainer = ui::VisualTreeHelperExtended::TransformTo(*tabPanel, *this);
    // The point is in the container's coordinates, so the panel's rectangle is brought into them
    // before the test.
    return toContainer.TransformBounds(Rect({}, tabPanel->RenderSize())).Contains(point);
}

Size Container::TabPanelSize() const {
    auto tabPanel = tabControl ? tabControl->TabPanel() : nullptr;
    return tabPanel ? tabPanel->RenderSize() : Size();
}

platform::Orientation Container::TabStripOrientation() const {
    // Vertical is the answer as long as no template has supplied a tab control.
    return tabControl ? tabControl->TabStripOrientation() : platform::Orientation::Vertical;
}

}  // namespace veltramond::docking
