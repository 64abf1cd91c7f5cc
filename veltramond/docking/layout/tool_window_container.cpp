/*
 * Runs a container of tool windows with its title bar, its commands and its drags. Settings of the
 * dock site decide whether a command takes the selected window alone or all that permit it; a
 * LayoutChangeProcessor then makes the change. The title bar buttons follow from the selected
 * window, the container's own switches and the commands, so OnConstructed has to make the commands
 * before the buttons are worked out. Pointer input comes through one adapter: a press on the title
 * bar either moves a floating dock host at once or waits until the pointer has gone far enough for
 * a drag.
 */
#include "veltramond/docking/layout/tool_window_container.h"

#include "veltramond/docking/automation/docking_automation_peers.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/docking/logic/layout_change_processor.h"
#include "veltramond/docking/string_resources.h"
#include "veltramond/docking/tabs/advanced_tab_control.h"
#include "veltramond/docking/tabs/advanced_tab_item.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"
#include "veltramond/ui/input/keyboard.h"

#include <algorithm>
#include <cmath>

namespace veltramond::docking {

using platform::Affects;

// HasCloseButton and HasToggleAutoHideButton say what is wanted. The read-only values say what is
// shown, and UpdateTitleBarButtonVisibility derives them from the wish and the selected window.
DEFINE_PROPERTY(ToolWindowContainer, HasCloseButton, true, Affects::Nothing,
                &ToolWindowContainer::UpdateTitleBarButtonVisibility)
DEFINE_PROPERTY(ToolWindowContainer, HasTitleBarIcon, false)
DEFINE_PROPERTY(ToolWindowContainer, HasToggleAutoHideButton, true, Affects::Nothing,
                &ToolWindowContainer::UpdateTitleBarButtonVisibility)
DEFINE_READ_ONLY_PROPERTY(ToolWindowContainer, IsCloseButtonVisible, true)
DEFINE_READ_ONLY_PROPERTY(ToolWindowContainer, IsMaximizeButtonVisible, false)
DEFINE_READ_ONLY_PROPERTY(ToolWindowContainer, IsMinimizeButtonVisible, false)
DEFINE_READ_ONLY_PROPERTY(ToolWindowContainer, IsOptionsButtonVisible, true)
DEFINE_READ_ONLY_PROPERTY(ToolWindowContainer, IsRestoreButtonVisible, false)
DEFINE_READ_ONLY_PROPERTY(ToolWindowContainer, IsToggleAutoHideButtonVisible, true)
DEFINE_PROPERTY(ToolWindowContainer, SingleTabLayoutBehavior, docking::SingleTabLayoutBehavior::Hide, Affects::Nothing,
                &ToolWindowContainer::UpdateIsTabStripVisible)
DEFINE_PROPERTY(ToolWindowContainer, TitleBarMinHeight, 22.0)
DEFINE_PROPERTY(ToolWindowContainer, TitleBarContextContentAlignment, ContextContentAlignment::Far)
DEFINE_PROPERTY(ToolWindowContainer, TitleFontFamily, platform::FontFamily(u"Global User Interface"))
DEFINE_PROPERTY(ToolWindowContainer, TitleFontSize, 16.0)
DEFINE_PROPERTY(ToolWindowContainer, TitleFontWeight, platform::FontWeight::Normal)
DEFINE_PROPERTY(ToolWindowContainer, EmbeddedButtonStyle, nullptr)
DEFINE_PROPERTY(ToolWindowContainer, CloseButtonContentTemplate, nullptr)
DEFINE_PROPERTY(ToolWindowContainer, MaximizeButtonContentTemplate, nullptr)
DEFINE_PROPERTY(ToolWindowContainer, MenuButtonContentTemplate, nullptr)
DEFINE_PROPERTY(ToolWindowContainer, MinimizeButtonContentTemplate, nullptr)
DEFINE_PROPERTY(ToolWindowContainer, PinButtonContentTemplate, nullptr)
DEFINE_PROPERTY(ToolWindowContainer, RestoreButtonContentTemplate, nullptr)
DEFINE_PROPERTY(ToolWindowContainer, UnpinButtonContentTemplate, nullptr)

void ToolWindowContainer::OnConstructed() {
    DockingWindowContainerBase::OnConstructed();
    // Makes a command from an action and an optional test. Without a test the command can always
    // run, which suits the floating window commands because their action does nothing without a
    // dock host.
    auto command = [&](std::function<void()> execute, std::function<bool()> canExecute = nullptr) {
        return Make<ui::DelegateCommand>(
            RefTo(this), [execute = std::move(execute)](auto&) { execute(); },
            [canExecute = std::move(canExecute)](auto&) { return !canExecute || canExecute(); });
    };
    autoHideCommand = command([this] { ExecuteAutoHide(); }, [this] { return CanAutoHide(); });
    closeCommand = command([this] { Close(); }, [this] { return SelectedWindow() && SelectedWindow()->CanCloseResolved(); });
    dockCommand = command([this] { ExecuteDock(); }, [this] { return CanDock(); });
    maximizeCommand = command([this] { SetFloatingWindowState(WindowState::Maximized); });
    minimizeCommand = command([this] { SetFloatingWindowState(WindowState::Minimized); });
    restoreCommand = command([this] { SetFloatingWindowState(WindowState::Normal); });
    // An auto-hidden container toggles to docked, any other to auto-hidden. The test makes the
    // same choice as ExecuteToggleAutoHide, so both have to change together.
    toggleAutoHideCommand = command([this] { ExecuteToggleAutoHide(); },
                                    [this] { return State() == DockingWindowState::AutoHide ? CanDock() : CanAutoHide(); });
    openOptionsMenuCommand = command([this] {
        // The button can be used while another container is active, so the focus is moved here
        // before the menu opens.
        if (!IsActive() && SelectedWindow()) FocusHelper::FocusWithin(*SelectedWindow());
        OpenOptionsMenu();
    });

    adapter = std::make_unique<ui::InputAdapter>(RefTo(this));
    using enum ui::InputAdapterEventKinds;
    // Only these kinds are asked for. A handler for another kind needs its flag here as well.
    adapter->SetAttachedEventKinds(PointerPressed | PointerMoved | PointerReleased | PointerCaptureLost | DoubleTapped);
    subscriptions.push_back(adapter->PointerPressed().Subscribe([this](auto&, auto& args) { OnPointerPressedOver(args); }));
    subscriptions.push_back(adapter->PointerMoved().Subscribe([this](auto&, auto& args) { OnPointerMovedOver(args); }));
    subscriptions.push_back(
        adapter->PointerReleased().Subscribe([this](auto&, auto& args) { OnPointerReleasedOver(args); }));
    // Losing the capture gives up a waiting drag: the next move finds no start point and returns
    // at once.
    subscriptions.push_back(
        adapter->PointerCaptureLost().Subscribe([this](auto&, auto&) { titleBarPointerDownLocation.reset(); }));
    subscriptions.push_back(adapter->DoubleTapped().Subscribe([this](auto&, auto& args) { OnDoubleTappedOver(args); }));
}

Ref<platform::AutomationPeer> ToolWindowContainer::OnCreateAutomationPeer() {
    return Make<DockingWindowContainerAutomationPeer>(*this, u"tool window container");
}

Ref<ToolWindow> ToolWindowContainer::SelectedToolWindow() const {
    return base::As<ToolWindow>(SelectedWindow());
}

// Throws for anything but a tool window. ToolWindowsThat relies on this rule when it casts without
// a check.
void ToolWindowContainer::ValidateChildType(const DockingWindow& window) const {
    if (dynamic_cast<const ToolWindow*>(&window)) return;
    throw base::ArgumentException(u"item", SR::GetString(SRName::ExToolWindowRequired, {window.ToString()}));
}

// --- Commands

std::vector<Ref<ToolWindow>> ToolWindowContainer::ToolWindowsThat(bool (ToolWindow::*may)() const) const {
    std::vector<Ref<ToolWindow>> windows;
    for (const auto& window : Windows()) {
        // A static cast is enough, because ValidateChildType turns away every other type.
        auto toolWindow = std::static_pointer_cast<ToolWindow>(window);
        // A null member pointer means no condition, so all windows are taken.
        if (!may || (toolWindow.get()->*may)()) windows.push_back(toolWindow);
    }
    return windows;
}

// Copies the references into the list type that the processor takes, in the same order.
static LayoutChangeProcessor::Windows AsWindows(const std::vector<Ref<ToolWindow>>& windows) {
    return {windows.begin(), windows.end()};
}

void ToolWindowContainer::AutoHide(std::optional<Side> side) {
    // Takes every window without asking whether it may be hidden. ExecuteAutoHide is the one that
    // asks.
    if (GetDockSite()) LayoutChangeProcessor(*GetDockSite()).AutoHide(ToolWindowsThat(nullptr), side);
}

bool ToolWindowContainer::Close() {
    auto* site = GetDockSite();
    if (!site) return false;
    LayoutChangeProcessor::Windows windows;
    // Here only the selected window goes. Whether it may be closed is asked by the test of
    // closeCommand, not by this method.
    if (!site->ClosePerContainer()) {
        if (SelectedWindow()) windows.push_back(SelectedWindow());
    } else {
        // The others stay when one of them may not go.
        windows = GetWindows();
        // Windows that may not be closed are struck from the list and stay, and the rest are
        // closed: of three windows with one that must stay, two go.
        std::erase_if(windows, [](const auto& window) { return !window->CanCloseResolved(); });
    }
    return LayoutChangeProcessor(*site).Close(windows, DockingWindowCloseReason::Close, false, true);
}

void ToolWindowContainer::Dock() {
    // Docks all windows, whereas ExecuteDock leaves out those that may not be docked.
    if (GetDockSite()) LayoutChangeProcessor(*GetDockSite()).Dock(GetWindows(), DockingWindowState::Docked, nullptr);
}

bool ToolWindowContainer::CanAutoHide() const {
    if (State() != DockingWindowState::Docked) return false;
    auto* host = GetDockHost();
    // The selected window alone decides, even where the command then hides several. A missing dock
    // host does not stand in the way, but one that merely floats does.
    return !(host && host->IsMerelyFloating()) && SelectedToolWindow() && SelectedToolWindow()->CanAutoHideResolved();
}

bool ToolWindowContainer::CanDock() const {
    if (!SelectedToolWindow() || !SelectedToolWindow()->CanDockResolved()) return false;
    auto* host = GetDockHost();
    // Being docked already is a reason to refuse only in a host that does not merely float. In one
    // that does, there is still somewhere to dock to.
    return State() != DockingWindowState::Docked || (host && host->IsMerelyFloating());
}

void ToolWindowContainer::ExecuteAutoHide() {
    auto* site = GetDockSite();
    if (!site) return;
    auto selected = SelectedToolWindow();
    // The window's own command runs only if the site hides windows singly and that command can
    // run. Otherwise all windows that permit it are hidden together.
    if (!site->AutoHidePerContainer() && selected && selected->AutoHideCommand()->CanExecute()) {
        selected->AutoHideCommand()->Execute();
    } else {
        LayoutChangeProcessor(*site).AutoHide(ToolWindowsThat(&ToolWindow::CanAutoHideResolved), std::nullopt);
    }
}

void ToolWindowContainer::ExecuteDock() {
    auto* site = GetDockSite();
    if (!site) return;
    auto selected = SelectedToolWindow();
    // A single window is docked only out of the auto-hide state. From any other state, all windows
    // that permit it are docked together, whatever AutoHidePerContainer says.
    if (State() == DockingWindowState::AutoHide && !site->AutoHidePerContainer() && selected &&
        selected->DockCommand()->CanExecute()) {
        selected->DockCommand()->Execute();
    } else {
        LayoutChangeProcessor(*site).Dock(AsWindows(ToolWindowsThat(&ToolWindow::CanDockResolved)),
                                          DockingWindowState::Docked, nullptr);
    }
}

void ToolWindowContainer::ExecuteToggleAutoHide() {
    (State() == DockingWindowState::AutoHide ? dockCommand : autoHideCommand)->Execute();
}

void ToolWindowContainer::SetFloatingWindowState(WindowState value) {
    // The state is that of the whole dock host, so other containers in the same floating window
    // are affected too.
    if (GetDockHost()) GetDockHost()->SetFloatingWindowState(value);
}

void ToolWindowContainer::UpdateCommands() {
    // Before OnConstructed has made the commands there is nobody to notify. They are all made in
    // one go, so testing the first is enough.
    if (!autoHideCommand) return;
    // Only commands with a test are listed, since the answer of the others never changes.
    for (const auto& command : {autoHideCommand, closeCommand, dockCommand, toggleAutoHideCommand}) {
        command->RaiseCanExecuteChanged();
    }
}

// --- What follows from the state, the windows and the dock site

void ToolWindowContainer::UpdateTitleBarButtonVisibility() {
    // Without a selected window all three buttons disappear.
    auto selected = SelectedToolWindow();
    SetValue(IsCloseButtonVisibleProperty(), selected && HasCloseButton() && selected->CanCloseResolved());
    SetValue(IsOptionsButtonVisibleProperty(), selected && selected->HasOptionsButtonResolved());
    // Shown only while the command can run, so a change of the state or of a permission has to
    // lead here again.
    SetValue(IsToggleAutoHideButtonVisibleProperty(),
             selected && HasToggleAutoHideButton() && toggleAutoHideCommand->CanExecute());
}

void ToolWindowContainer::UpdateIsTabStripVisible() {
    // A single window has a tab strip only with Show, two or more have one in either case. An
    // auto-hidden container has none, however many windows it holds.
    bool isVisible = Windows().Count() > 1 || SingleTabLayoutBehavior() == docking::SingleTabLayoutBehavior::Show;
    SetValue(IsTabStripVisibleProperty(), State() == DockingWindowState::Docked && isVisible);
}

void ToolWindowContainer::UpdateDockingWindowStates() {
    // The container's state leads and its windows take it over.
    for (const auto& window : GetWindows()) window->SetStateWithoutLayoutUpdate(State());
}

void ToolWindowContainer::OnDockSiteChanged(docking::DockSite* oldValue, docking::DockSite* newValue) {
    DockingWindowContainerBase::OnDockSiteChanged(oldValue, newValue);
    using Site = docking::DockSite;
    static const SharedSetting settings[] = {
        {CanTabsCloseOnMiddleClickProperty(), Site::CanToolWindowsCloseOnMiddleClickProperty()},
        {HasCloseButtonProperty(), Site::ToolWindowsHaveCloseButtonsProperty()},
        {HasTabImagesProperty(), Site::ToolWindowsHaveTabImagesProperty()},
        {HasTitleBarIconProperty(), Site::ToolWindowsHaveTitleBarIconsProperty()},
        {HasToggleAutoHideButtonProperty(), Site::ToolWindowsHaveToggleAutoHideButtonsProperty()},
        {SingleTabLayoutBehaviorProperty(), Site::ToolWindowsSingleTabLayoutBehaviorProperty()},
        {TabOverflowBehaviorProperty(), Site::ToolWindowsTabOverflowBehaviorProperty()},
        {TabStripPlacementProperty(), Site::ToolWindowsTabStripPlacementProperty()},
        {TitleBarContextContentAlignmentProperty(), Site::ToolWindowsTitleBarContextContentAlignmentProperty()},
    };
    // Comes before the test for null, so that leaving a site also reaches the settings, with a
    // null source.
    FollowSettings(settings, RefOf(newValue));
    if (!newValue) return;
    for (const auto& window : GetWindows()) window->SetDockSite(RefOf(newValue));
}

void ToolWindowContainer::OnApplyTemplate() {
    DockingWindowContainerBase::OnApplyTemplate();
    // A template may lack these parts. Without a title bar IsOverTitleBar and OpenContextMenu
    // answer no, and OpenOptionsMenu looks for another place.
    titleBar = GetTemplateChild<platform::FrameworkElement>(u"PART_TitleBar");
    optionsButton = GetTemplateChild<platform::FrameworkElement>(u"PART_OptionsButton");
    UpdateTitleBarButtonVisibility();
    // Without transitions, so that a new template shows the current state at once.
    UpdateVisualState(false);
}

void ToolWindowContainer::UpdateVisualState(bool useTransitions) {
    DockingWindowContainerBase::UpdateVisualState(useTransitions);
    bool isAutoHidden = State() == DockingWindowState::AutoHide;
    // Activity and place are set separately, so every combination can be shown, such as Inactive
    // together with AutoHide.
    platform::VisualStateManager::GoToState(*this, IsActive() ? u"Active" : u"Inactive", useTransitions);
    platform::VisualStateManager::GoToState(*this, isAutoHidden ? u"AutoHide" : u"Docked", useTransitions);
}

Size ToolWindowContainer::AutoHideSize() const {
    // The size is kept by the selected window and not by the container. It can therefore change
    // with the selection, and setting it leaves the other windows as they were.
    auto selected = SelectedToolWindow();
    return selected ? selected->ContainerAutoHideSize() : Size();
}

void ToolWindowContainer::SetAutoHideSize(Size value) {
    if (auto selected = SelectedToolWindow()) selected->ChangeValue(ToolWindow::ContainerAutoHideSizeProperty(), value);
}

std::optional<Side> ToolWindowContainer::AutoHideSide() const {
    // Only the dock host knows on which side it keeps the container; without a host there is no
    // side.
    return GetDockHost() ? GetDockHost()->GetSideForAutoHideToolWindowContainer(this) : std::nullopt;
}

// --- As a target of drags

bool ToolWindowContainer::SupportsInnerSideDock(const docking::DockHost* draggedDockHost) const {
    // Unlike SupportsAttach, this also refuses a host that shows auto-hidden tool windows, but it
    // does not ask the windows already here.
    return draggedDockHost && !draggedDockHost->HasVisibleAutoHideToolWindows() && draggedDockHost->HoldsToolWindowsOnly();
}

bool ToolWindowContainer::SupportsAttach(const docking::DockHost* draggedDockHost) const {
    // One window that cannot attach refuses the drop for the whole container. An empty container
    // does not object.
    return draggedDockHost && draggedDockHost->HoldsToolWindowsOnly() &&
           std::ranges::all_of(Windows(), [](const auto& window) { return window->CanAttachResolved(); });
}

bool ToolWindowContainer::IsOverTitleBar(Point point) const {
    if (!titleBar) return false;
    // The title bar's rectangle is brought into the container's coordinates, in which the point is
    // given. A title bar of 200 by 22 that lies at (1, 1) covers the area up to (201, 23), so (50,
    // 10) is over it.
    auto toContainer = ui::VisualTreeHelperExtended::TransformTo(*titleBar, *this);
    return toContainer.TransformBounds(Rect({}, titleBar->RenderSize())).Contains(point);
}

// --- The title bar under the pointer

bool ToolWindowContainer::MovesDockHost() const {
    // True when this title bar serves to move the floating window, because the dock host does not
    // require one of its own.
    auto* host = GetDockHost();
    return host && host->IsFloatingDockHost() && !host->RequiresTitleBar();
}

void ToolWindowContainer::OnPointerPressedOver(const ui::InputPointerButtonEventArgs& arguments) {
    // Cleared before any return, so that no start point of an earlier press can begin a drag.
    titleBarPointerDownLocation.reset();
    if (arguments.Handled()) return;
    // Comes before the test of the button, so that a press with any button, anywhere in the
    // container, activates it.
    if (!IsActive() && SelectedWindow()) FocusHelper::FocusWithin(*SelectedWindow());
    if (!arguments.IsPrimaryButton() || !arguments.IsPositionOver(titleBar.get())) return;
    // A maximized host is not moved at once. It takes the other branch, where the pointer first
    // has to pass the threshold, so a mere click never gets as far as DragMove.
    if (MovesDockHost() && GetDockHost()->FloatingWindowState() != WindowState::Maximized) {
        arguments.SetHandled(true);
        DragMove({}, arguments);
    } else {
        titleBarPointerDownLocation = arguments.GetPosition(titleBar.get());
        // With the capture, moves and the release still arrive when the pointer leaves the title
        // bar.
        adapter->CapturePointer(arguments);
    }
}

void ToolWindowContainer::OnPointerMovedOver(const ui::InputPointerEventArgs& arguments) {
    if (!titleBarPointerDownLocation) return;
    constexpr double stillPressed = 10;
    // Measured from the press: from (50, 10) to (58, 4) is (8, -6) and still counts as a press,
    // while (61, 4) gives 11 across and starts the drag. Exactly 10 is not enough. If the title
    // bar has gone meanwhile, the press ends without a drag.
    auto delta = titleBar ? arguments.GetPosition(titleBar.get()) - *titleBarPointerDownLocation : Point();
    if (titleBar && std::abs(delta.x) <= stillPressed && std::abs(delta.y) <= stillPressed) return;
    // The press is over before DragMove begins, so neither the lost capture nor a further move can
    // start a second drag from the same point.
    titleBarPointerDownLocation.reset();
    adapter->ReleasePointerCaptures();
    if (titleBar) DragMove(delta, arguments);
}

void ToolWindowContainer::OnPointerReleasedOver(const ui::InputPointerButtonEventArgs& arguments) {
    // Released before the threshold was passed, so it was a click and no drag follows.
    if (titleBarPointerDownLocation) {
        titleBarPointerDownLocation.reset();
        adapter->ReleasePointerCaptures();
    }
    bool isForMenu = arguments.ButtonKind() == ui::InputPointerButtonKind::Secondary &&
                     arguments.IsPositionOver(titleBar.get()) && !arguments.Handled();
    // Handled only if a menu was really shown; otherwise the release is left to others.
    if (isForMenu && OpenContextMenu(arguments)) arguments.SetHandled(true);
}

void ToolWindowContainer::OnDoubleTappedOver(const ui::InputDoubleTappedEventArgs& arguments) {
    if (arguments.Handled() || !arguments.IsPositionOver(titleBar.get())) return;
    // Set before the remaining tests, so a double tap on the title bar is used up even if nothing
    // floats afterwards.
    arguments.SetHandled(true);
    auto* host = GetDockHost();
    if (!host || !GetDockSite()) return;
    if (host->LayoutKind() == DockHostLayoutKind::ToolWindowInnerFill || host->LayoutKind() == DockHostLayoutKind::Normal) {
        // Windows that may not float are left out and stay where they are.
        LayoutChangeProcessor(*GetDockSite())
            .Float(ToolWindowsThat(&ToolWindow::CanFloatResolved), std::nullopt, std::nullopt);
    }
}

void ToolWindowContainer::DragMove(Point delta, const ui::InputPointerEventArgs& sourceEventArgs) {
    if (MovesDockHost()) {
        // The dock host moves as a whole, so the distance covered since the press is not passed
        // on.
        GetDockHost()->DragMove({}, &sourceEventArgs);
    } else if (GetDockSite() &&
               std::ranges::all_of(Windows(), [](const auto& window) { return window->CanDragTabResolved(); })) {
        // The container is floated as a unit, which is why one window whose tab may not be dragged
        // holds back all of them. The distance already covered goes along.
        LayoutChangeProcessor(*GetDockSite()).FloatAndDrag(RefTo(this), delta, sourceEventArgs);
    }
}

// --- Menus

bool ToolWindowContainer::OpenContextMenu(const ui::InputPointerButtonEventArgs& arguments) {
    if (!GetDockSite() || !SelectedWindow() || !titleBar) return false;
    auto menu = FinishMenu(DockingMenuKind::ToolWindowContainerTitleBarContextMenu, SelectedWindow(),
                           DockSite::CreateToolWindowContainerContextMenu(RefTo(this)));
    // FinishMenu can leave no menu or an empty one. Nothing is shown then, and false tells the
    // caller not to mark the event as handled.
    if (!menu || menu->Items().Count() == 0) return false;
    menu->ShowAt(*titleBar, arguments.GetPosition(titleBar.get()));
    return true;
}

void ToolWindowContainer::OpenOptionsMenu(const Ref<platform::FrameworkElement>& placementTarget) {
    auto selected = SelectedToolWindow();
    if (!GetDockSite() || !selected) return;
    auto menu = FinishMenu(DockingMenuKind::ToolWindowContainerTitleBarOptionsMenu, selected,
                           DockSite::CreateToolWindowContextMenu(selected));
    if (!menu || menu->Items().Count() == 0) return;
    // The first target that exists wins, so the order matters: the one asked for, then the options
    // button, then the title bar.
    for (const auto& target : {placementTarget, optionsButton, titleBar}) {
        if (!target) continue;
        menu->SetPlacement(platform::PlacementMode::Bottom);
        return menu->ShowAt(*target);
    }
    // Reached when there is none of the three; the container itself then has to do.
    menu->SetPlacement(platform::PlacementMode::Top);
    menu->ShowAt(*this);
}

void ToolWindowContainer::OnTabControlMenuOpening(AdvancedTabControlMenuEventArgs& arguments) {
    auto window = arguments.tabItem ? base::As<ToolWindow>(arguments.tabItem->Content().Object()) : nullptr;
    // Stands in when the menu is not for a tab, or when the tab holds no tool window.
    if (!window) window = SelectedToolWindow();
    if (!GetDockSite() || !window) return;
    // A tab gets a menu made here, while the overflow menu arrives with the arguments and only
    // passes through FinishMenu.
    arguments.menu = arguments.tabItem
                         ? FinishMenu(DockingMenuKind::ToolWindowContainerTabContextMenu, window,
                                      DockSite::CreateToolWindowContextMenu(window))
                         : FinishMenu(DockingMenuKind::ToolWindowContainerOverflowMenu, window, arguments.menu);
}

void ToolWindowContainer::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    DockingWindowContainerBase::OnKeyDown(arguments);
    // The key works only while the button is shown, so a selected window without an options button
    // has no Alt+Minus either.
    if (arguments.Handled() || !IsOptionsButtonVisible()) return;
    if (!ui::Keyboard::IsAltWith(platform::VirtualKey::Minus, arguments)) return;
    // Set before the menu is made, so the key is used up even if the menu turns out to be empty.
    arguments.SetHandled(true);
    OpenOptionsMenu();
}

}  // namespace veltramond::docking
