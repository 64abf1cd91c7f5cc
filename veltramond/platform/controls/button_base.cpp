/*
 * Turns pointer and key input into clicks. The holder records whether the pointer or Space keeps
 * the button down, and input from the other is ignored until that ends; isPressed is what is shown
 * and what decides at the release. A press runs through Press and Release, while Enter and Invoke
 * go straight to OnClick. Losing the capture, the focus or the enabled state ends a press without
 * a click.
 */
#include "veltramond/platform/controls/button_base.h"

#include "veltramond/platform/automation/control_automation_peers.h"
#include "veltramond/platform/windows/view_context.h"

#include <utility>

namespace veltramond::platform {

DEFINE_PROPERTY(ButtonBase, Command, nullptr, Affects::Nothing, &ButtonBase::OnCommandChanged)
DEFINE_PROPERTY(ButtonBase, CommandParameter, nullptr, Affects::Nothing, &ButtonBase::OnCommandChanged)

void ButtonBase::OnClick() {
    auto keep = RefTo(this);
    click.Raise(*this, nullptr);
    command.Execute();
}

std::u16string ButtonBase::CommonState() const {
    return isPressed && IsEnabled() ? u"Pressed" : Interactive::CommonState();
}

void ButtonBase::SetPressed(bool value) {
    // States and OnPressedChanged follow real changes only, so callers may set the same value
    // again.
    if (std::exchange(isPressed, value) == value) return;
    UpdateStates(true);
    OnPressedChanged();
}

void ButtonBase::OnPropertyChanged(const PropertyChange& change) {
    Interactive::OnPropertyChanged(change);
    if (change.property == IsEnabledProperty() && !IsEnabled()) {
        // The holder is cleared before the capture is released, so OnPointerCaptureLost finds
        // nothing left to do.
        holder = Holder::Nobody;
        SetPressed(false);
        ReleasePointerCaptures();
    }
}

void ButtonBase::Press() {
    auto keep = RefTo(this);
    SetPressed(true);
    if (ClicksWhenPressed()) OnClick();
}

void ButtonBase::Release() {
    // Has to be read before SetPressed clears it. A pointer that has left the button has already
    // set it to false, so letting go outside does not click.
    bool isClick = isPressed && !ClicksWhenPressed();
    holder = Holder::Nobody;
    SetPressed(false);
    ReleasePointerCaptures();
    // The click comes last, so its handlers find a button that is no longer held or pressed.
    if (isClick) OnClick();
}

bool ButtonBase::IsUnderItsPointer() const {
    // Space counts as being over the button; with no holder, or a pointer but no view, the answer
    // is false.
    if (holder != Holder::Pointer || !View()) return holder == Holder::Space;
    // The pointer's position is in window coordinates, and the inverse brings it into the button's
    // own, where its area starts at 0, 0.
    Point pointer = TransformToVisual(nullptr).Inverse().Transform(View()->CoreWindow().PointerPosition());
    return Rect({}, RenderSize()).Contains(pointer);
}

// --- Pointer

void ButtonBase::OnPointerPressed(PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerPressed(arguments);
    bool isLeft = arguments.GetCurrentPoint(this).properties.pointerUpdateKind == PointerUpdateKind::LeftButtonPressed;
    if (arguments.Handled() || !isLeft || holder != Holder::Nobody) return;
    arguments.SetHandled(true);
    if (IsTabStop()) Focus(FocusState::Pointer);
    // Without the capture, a release outside the button might never arrive and it would stay
    // pressed, so no press begins.
    if (!CapturePointer(arguments.Pointer())) return;
    holder = Holder::Pointer;
    Press();
}

void ButtonBase::OnPointerMoved(PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerMoved(arguments);
    // Sliding off the button lifts it and coming back presses it again, while the holder stays the
    // same.
    if (holder == Holder::Pointer) SetPressed(Rect({}, RenderSize()).Contains(arguments.GetPosition(this)));
}

void ButtonBase::OnPointerReleased(PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerReleased(arguments);
    // If the left button is still down, it was another one that was let go, and the press goes on.
    bool isOtherButton = arguments.GetCurrentPoint(this).properties.isLeftButtonPressed;
    if (holder != Holder::Pointer || isOtherButton) return;
    arguments.SetHandled(true);
    Release();
}

void ButtonBase::OnPointerCaptureLost(PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerCaptureLost(arguments);
    if (holder != Holder::Pointer) return;
    holder = Holder::Nobody;
    SetPressed(false);
}

// --- Keys

void ButtonBase::OnKeyDown(KeyRoutedEventArgs& arguments) {
    Interactive::OnKeyDown(arguments);
    // Keys typed into an element within the content are left to that element.
    if (arguments.Handled() || arguments.OriginalSource().get() != this) return;
    if (arguments.Key() == VirtualKey::Enter) {
        arguments.SetHandled(true);
        // A held Enter is swallowed but clicks only once.
        if (!arguments.IsRepeat()) OnClick();
    } else if (arguments.Key() == VirtualKey::Space && holder != Holder::Pointer) {
        arguments.SetHandled(true);
        // Repeats of a held Space find Space as the holder already and do not press again.
        if (std::exchange(holder, Holder::Space) == Holder::Nobody) Press();
    }
}

void ButtonBase::OnKeyUp(KeyRoutedEventArgs& arguments) {
    Interactive::OnKeyUp(arguments);
    if (arguments.Handled() || arguments.Key() != VirtualKey::Space || holder != Holder::Space) return;
    arguments.SetHandled(true);
    Release();
}

void ButtonBase::OnLostFocus(RoutedEventArgs& arguments) {
    Interactive::OnLostFocus(arguments);
    if (holder != Holder::Space) return;
    holder = Holder::Nobody;
    SetPressed(false);
}

Ref<AutomationPeer> ButtonBase::OnCreateAutomationPeer() {
    return Make<ButtonAutomationPeer>(*this);
}

}  // namespace veltramond::platform
