/*
 * Keeps the properties, looks and events of a window inside a window in step. Property callbacks
 * turn a new value into bounds, visible buttons, visual states and events; commands and title bar
 * gestures mostly just write WindowState and leave the work to its callback. Focus entering or
 * leaving decides IsActive. One input adapter listens on the whole control, another on the title
 * bar of the current template, and together they start, feed and end the drags of
 * window_control_drag.cpp. Where an event can be cancelled, the overridable function and the
 * subscribers share one arguments object, so either can stop the action.
 */
#include "veltramond/docking/frames/window_control.h"

#include "veltramond/docking/frames/frame_automation_peers.h"
#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/visual_state.h"

#include <cmath>

namespace veltramond::docking {

using platform::Affects;
using platform::FrameworkElement;

// Only the width of a minimized window is fixed. Its height is cleared instead, so Bounds() falls
// back to the measured height if that leaves Height as NaN.
static constexpr double MinimizedWidth = 200;

// Left and Top request no layout through their own metadata; a change is only announced by
// LocationHasChanged, and whoever places the window has to act on it.
DEFINE_PROPERTY(WindowControl, Left, 0.0, Affects::Nothing, &WindowControl::LocationHasChanged)
DEFINE_PROPERTY(WindowControl, Top, 0.0, Affects::Nothing, &WindowControl::LocationHasChanged)
DEFINE_PROPERTY(WindowControl, WindowState, docking::WindowState::Normal, Affects::Nothing,
                &WindowControl::WindowStateHasChanged)
DEFINE_PROPERTY(WindowControl, RestoredBounds, Rect(0, 0, 300, 200), Affects::Nothing,
                &WindowControl::OnRestoredBoundsChanged)
DEFINE_PROPERTY(WindowControl, ResizeMode, docking::ResizeMode::CanResize, Affects::Nothing,
                &WindowControl::UpdateButtonVisibility)
DEFINE_READ_ONLY_PROPERTY(WindowControl, IsActive, false, Affects::Nothing, &WindowControl::IsActiveHasChanged)
DEFINE_READ_ONLY_PROPERTY(WindowControl, IsMoving, false)
DEFINE_READ_ONLY_PROPERTY(WindowControl, IsResizing, false)

DEFINE_PROPERTY(WindowControl, Title, std::nullopt)
DEFINE_PROPERTY(WindowControl, Icon, nullptr)
DEFINE_PROPERTY(WindowControl, HasIcon, true)
DEFINE_PROPERTY(WindowControl, HasTitleBar, true)
DEFINE_PROPERTY(WindowControl, HasShadow, true)
DEFINE_PROPERTY(WindowControl, TitleBarFontWeight, platform::FontWeight::Normal)
DEFINE_PROPERTY(WindowControl, ContextContent, nullptr)
DEFINE_PROPERTY(WindowControl, ContextContentTemplate, nullptr)
DEFINE_PROPERTY(WindowControl, ContextContentTemplateSelector, nullptr)
DEFINE_PROPERTY(WindowControl, ReadOnlyContextContentTemplate, nullptr)
DEFINE_PROPERTY(WindowControl, IsMaximizedFrameVisible, true, Affects::Nothing, &WindowControl::OnLookChanged)
DEFINE_PROPERTY(WindowControl, IsReadOnly, false, Affects::Nothing, &WindowControl::OnLookChanged)

DEFINE_PROPERTY(WindowControl, CanClose, true, Affects::Nothing, &WindowControl::OnCanCloseChanged)
DEFINE_PROPERTY(WindowControl, HasCloseButton, true, Affects::Nothing, &WindowControl::UpdateButtonVisibility)
DEFINE_PROPERTY(WindowControl, HasMaximizeButton, true, Affects::Nothing, &WindowControl::UpdateButtonVisibility)
DEFINE_PROPERTY(WindowControl, HasMinimizeButton, true, Affects::Nothing, &WindowControl::UpdateButtonVisibility)
DEFINE_PROPERTY(WindowControl, HasRestoreButton, true, Affects::Nothing, &WindowControl::UpdateButtonVisibility)
DEFINE_READ_ONLY_PROPERTY(WindowControl, IsCloseButtonVisible, true)
DEFINE_READ_ONLY_PROPERTY(WindowControl, IsMaximizeButtonVisible, false)
DEFINE_READ_ONLY_PROPERTY(WindowControl, IsMinimizeButtonVisible, false)
DEFINE_READ_ONLY_PROPERTY(WindowControl, IsRestoreButtonVisible, false)

void WindowControl::OnConstructed() {
    ContentControl::OnConstructed();
    adapter = std::make_unique<ui::InputAdapter>(RefOf(this));
    // Release and loss of capture can both arrive for one drag. EndDrag returns at once when no
    // drag is running, so the second arrival raises no second event.
    subscriptions.push_back(adapter->PointerCaptureLost().Subscribe([this](auto&, auto&) { EndDrag(); }));
    subscriptions.push_back(adapter->PointerReleased().Subscribe([this](auto&, auto&) { EndDrag(); }));
    subscriptions.push_back(
        adapter->PointerMoved().Subscribe([this](auto&, const auto& move) { OnPointerMovedOver(move); }));
    subscriptions.push_back(
        adapter->PointerPressed().Subscribe([this](auto&, const auto& press) { OnPointerPressedOver(press); }));
    using enum ui::InputAdapterEventKinds;
    adapter->SetAttachedEventKinds(PointerCaptureLost | PointerMoved | PointerPressed | PointerReleased);

    // Wraps a plain function as a command of this window. Without a predicate the command gets an
    // empty one, as the three state commands do.
    auto command = [&](auto action, ui::DelegateCommand::Predicate canExecute = nullptr) {
        return Make<ui::DelegateCommand>(
            RefOf(this), [action](auto&) { action(); }, std::move(canExecute));
    };
    // The predicate guards the command only. Close() itself does not look at CanClose, so other
    // callers have to test it first, as OnTitleBarPressed does.
    closeCommand = command([this] { Close(); }, [this](auto&) { return CanClose(); });
    maximizeCommand = command([this] { ChangeValue(WindowStateProperty(), docking::WindowState::Maximized); });
    minimizeCommand = command([this] { ChangeValue(WindowStateProperty(), docking::WindowState::Minimized); });
    restoreCommand = command([this] { ChangeValue(WindowStateProperty(), docking::WindowState::Normal); });
}

Ref<platform::AutomationPeer> WindowControl::OnCreateAutomationPeer() {
    return Make<WindowControlAutomationPeer>(*this);
}

void WindowControl::OnApplyTemplate() {
    ContentControl::OnApplyTemplate();
    // A new template brings new parts, so the title bar is rewired and the icon looked up again.
    // Either may be null, and the code that uses them allows for that.
    SetTitleBar(GetTemplateChild<FrameworkElement>(u"PART_TitleBar"));
    icon = GetTemplateChild<FrameworkElement>(u"PART_Icon");
    UpdateButtonVisibility();
    // No transitions here: a fresh template should show the current state, not animate towards it.
    UpdateVisualState(false);
}

void WindowControl::UpdateVisualState(bool useTransitions) {
    using enum docking::WindowState;
    auto state = WindowState();
    // The frame can only be hidden while maximized. In the other states IsMaximizedFrameVisible
    // has no effect.
    bool isFrameHidden = state == Maximized && !IsMaximizedFrameVisible();
    // One name from each of four independent groups: activity, window state, frame and
    // editability. All four are applied on each call, so callers need not know which of them
    // changed.
    for (auto name : {IsActive() ? u"Active" : u"Inactive",
                      state == Normal      ? u"Restored"
                      : state == Maximized ? u"Maximized"
                                           : u"Minimized",
                      isFrameHidden ? u"FrameHidden" : u"FrameVisible", IsReadOnly() ? u"ReadOnly" : u"Editable"}) {
        platform::VisualStateManager::GoToState(*this, name, useTransitions);
    }
}

// Has… properties say what is wanted, the state and ResizeMode what makes sense. With everything
// wanted and CanResize, a normal window shows minimize and maximize, a maximized one minimize and
// restore, a minimized one restore and maximize. CanMinimize takes away maximize, NoResize also
// minimize; restore stays, so that the window can get back.
void WindowControl::UpdateButtonVisibility() {
    using enum docking::WindowState;
    auto state = WindowState();
    SetValue(IsMinimizeButtonVisibleProperty(),
             HasMinimizeButton() && state != Minimized && ResizeMode() != docking::ResizeMode::NoResize);
    SetValue(IsRestoreButtonVisibleProperty(), HasRestoreButton() && state != Normal);
    SetValue(IsMaximizeButtonVisibleProperty(),
             HasMaximizeButton() && state != Maximized && ResizeMode() == docking::ResizeMode::CanResize);
    // CanClose plays no part here: it disables the command behind the button but does not hide the
    // button.
    SetValue(IsCloseButtonVisibleProperty(), HasCloseButton());
}

void WindowControl::OnCanCloseChanged() {
    closeCommand->RaiseCanExecuteChanged();
}

// --- Place and state

Rect WindowControl::Bounds() const {
    // NaN means that no explicit size was set, so the size from the last layout stands in. Before
    // the first layout that may still be zero.
    return {Left(), Top(), std::isnan(Width()) ? ActualWidth() : Width(), std::isnan(Height()) ? ActualHeight() : Height()};
}

// Each coordinate is written on its own. A move along both axes therefore raises LocationChanged
// twice, and the first handler call sees the new Left with the old Top. An unset Width or Height
// is NaN, which differs from everything, so it gets written and becomes explicit.
void WindowControl::SetBounds(const Rect& value) {
    if (Left() != value.x) ChangeValue(LeftProperty(), value.x);
    if (Top() != value.y) ChangeValue(TopProperty(), value.y);
    if (Width() != value.width) ChangeValue(WidthProperty(), value.width);
    if (Height() != value.height) ChangeValue(HeightProperty(), value.height);
}

void WindowControl::LocationHasChanged() {
    OnLocationChanged();
    locationChanged.Raise(*this, nullptr);
}

void WindowControl::OnRestoredBoundsChanged() {
    // While minimized or maximized the new bounds are only remembered and take effect on return to
    // normal. Empty bounds mean there is nothing to return to.
    if (WindowState() == docking::WindowState::Normal && !RestoredBounds().IsEmpty()) SetBounds(RestoredBounds());
}

void WindowControl::WindowStateHasChanged(docking::WindowState oldValue, docking::WindowState newValue) {
    if (!AreWindowStateBoundsChangedWithExternalLogic()) {
        // Has to come before the sizes change below, or the minimized width would be remembered as
        // the normal one. Going from maximized to minimized skips it and keeps the older normal
        // bounds. Example: a window at (50, 40) sized 300 by 200 is minimized; these bounds are
        // stored and Width becomes 200. Back to normal, SetBounds writes 300 and 200 again.
        if (oldValue == docking::WindowState::Normal) ChangeValue(RestoredBoundsProperty(), Bounds());
        if (newValue == docking::WindowState::Minimized) {
            ChangeValue(WidthProperty(), MinimizedWidth);
            ClearValue(HeightProperty());
        } else if (!RestoredBounds().IsEmpty()) {
            // Runs for maximized as well as normal. Nothing here computes a maximized size; coming
            // from minimized, this step replaces the minimized width with the remembered one.
            SetBounds(RestoredBounds());
        }
    }
    // Only a peer that already exists is told; none is created just to report the change.
    if (auto peer = base::As<WindowControlAutomationPeer>(ExistingAutomationPeer())) {
        peer->RaiseWindowVisualStateChanged(oldValue, newValue);
    }
    // Buttons and visual states are brought up to date before the override and the subscribers
    // run, so these find the control already in its new state.
    UpdateButtonVisibility();
    UpdateVisualState(true);
    OnStateChanged();
    stateChanged.Raise(*this, nullptr);
}

void WindowControl::ToggleWindowState() {
    using enum docking::WindowState;
    // Minimized counts as "not normal" too, so it goes back to normal rather than to maximized.
    ChangeValue(WindowStateProperty(), WindowState() == Normal ? Maximized : Normal);
}

void WindowControl::Close() {
    ui::CancelableEventArgs arguments;
    OnClosing(arguments);
    // Subscribers are asked even if OnClosing has already cancelled, and they can read or change
    // that decision. The flag counts only after all have run.
    closing.Raise(*this, arguments);
    if (arguments.cancel) return;
    OnClosed();
    closed.Raise(*this, nullptr);
}

void WindowControl::Show() {
    OnOpened();
    opened.Raise(*this, nullptr);
}

// --- Activation: the window is active while the focus is inside

bool WindowControl::Activate() {
    // If the focus is already inside, it is left where it is; otherwise a click on the frame would
    // take it from the child that holds it.
    return FocusHelper::IsFocusWithin(*this) || FocusHelper::FocusWithin(*this);
}

void WindowControl::SetIsActive(bool value) {
    SetValue(IsActiveProperty(), value);
}

// Asks where the focus is instead of trusting which event came. Losing focus to another element
// inside the window thus leaves IsActive true.
void WindowControl::UpdateIsActive() {
    SetIsActive(FocusHelper::IsFocusWithin(*this));
}

void WindowControl::IsActiveHasChanged() {
    if (IsActive()) {
        OnActivated();
        activated.Raise(*this, nullptr);
    } else {
        OnDeactivated();
        deactivated.Raise(*this, nullptr);
    }
    UpdateVisualState(true);
}

void WindowControl::OnGotFocus(platform::RoutedEventArgs& arguments) {
    ContentControl::OnGotFocus(arguments);
    UpdateIsActive();
}

void WindowControl::OnLostFocus(platform::RoutedEventArgs& arguments) {
    ContentControl::OnLostFocus(arguments);
    UpdateIsActive();
}

// --- The title bar

void WindowControl::SetTitleBar(const Ref<FrameworkElement>& value) {
    if (value == titleBar) return;
    // The subscriptions belong to events of the old adapter, so they are dropped before it.
    // Without this the previous title bar could still start drags.
    titleBarSubscriptions.clear();
    titleBarAdapter.reset();
    titleBar = value;
    if (!titleBar) return;
    titleBarAdapter = std::make_unique<ui::InputAdapter>(titleBar);
    titleBarSubscriptions.push_back(
        titleBarAdapter->PointerPressed().Subscribe([this](auto&, const auto& press) { OnTitleBarPressed(press); }));
    titleBarSubscriptions.push_back(
        titleBarAdapter->PointerReleased().Subscribe([this](auto&, const auto& release) { OnTitleBarReleased(release); }));
    titleBarAdapter->SetAttachedEventKinds(ui::InputAdapterEventKinds::PointerPressed |
                                           ui::InputAdapterEventKinds::PointerReleased);
}

void WindowControl::OnTitleBarPressed(const ui::InputPointerButtonEventArgs& arguments) {
    if (arguments.Handled() || !arguments.IsPrimaryButton()) return;
    arguments.SetHandled(true);
    // A hidden icon counts as plain title bar: pressing there drags and double tapping there
    // toggles the state.
    bool isOverIcon = icon && icon->Visibility() == platform::Visibility::Visible && arguments.IsPositionOver(icon.get());
    // Also when the press starts a drag that moves the window away. Any pointer may miss as much as a finger.
    if (titleBarPresses.Add(arguments.GetPosition(this), platform::PointerDeviceType::Touch) > 1) {
        if (!isOverIcon) {
            // The first press may have begun a move. It has to end while the window is still
            // normal, since EndDrag stores RestoredBounds only then, and a running move would go
            // on shifting the window after it is maximized.
            EndDrag();
            DoubleTapTitleBar();
        } else if (CanClose()) {
            Close();
        }
        return;
    }
    Activate();
    if (isOverIcon) {
        // Opens just below the icon: for an icon 16 high, at y = 18.
        if (auto menu = FindTitleBarMenu()) menu->ShowAt(*icon, {0, icon->ActualHeight() + 2});
    } else if (WindowState() != docking::WindowState::Maximized) {
        // A maximized window stays put, while a minimized one can be moved.
        DragMove(arguments);
    }
}

void WindowControl::OnTitleBarReleased(const ui::InputPointerButtonEventArgs& arguments) {
    // The menu belongs to the release of the secondary button; other releases are left unhandled.
    if (arguments.Handled() || arguments.ButtonKind() != ui::InputPointerButtonKind::Secondary) return;
    Activate();
    if (auto menu = FindTitleBarMenu()) {
        // The position is measured from the same element that ShowAt gets, so the menu opens at
        // the pointer with or without an icon part.
        auto& target = icon ? *icon : *titleBar;
        menu->ShowAt(target, arguments.GetPosition(&target));
    }
    arguments.SetHandled(true);
}

/// Null when there is nothing to choose.
Ref<platform::MenuFlyout> WindowControl::FindTitleBarMenu() {
    DockingMenuEventArgs arguments;
    arguments.kind = DockingMenuKind::WindowControlContextMenu;
    // The override may supply a menu, then subscribers may fill or replace it. Only the final menu
    // is tested, so an empty one can still be filled by a subscriber.
    OnTitleBarMenuOpening(arguments);
    titleBarMenuOpening.Raise(*this, arguments);
    if (!arguments.menu || arguments.menu->Items().Count() == 0) return nullptr;
    arguments.menu->SetPlacement(platform::PlacementMode::Bottom);
    return arguments.menu;
}

void WindowControl::DoubleTapTitleBar() {
    ui::CancelableEventArgs arguments;
    OnTitleBarDoubleTapped(arguments);
    titleBarDoubleTapped.Raise(*this, arguments);
    if (arguments.cancel || ResizeMode() == docking::ResizeMode::NoResize) return;
    // Matters only when leaving normal. With CanMinimize a double tap does nothing to a normal
    // window but still restores a minimized one; NoResize has already returned above.
    bool canMaximize = ResizeMode() == docking::ResizeMode::CanResize && HasMaximizeButton();
    if (WindowState() != docking::WindowState::Normal || canMaximize) ToggleWindowState();
}

}  // namespace veltramond::docking
