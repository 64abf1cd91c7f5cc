/*
 * Takes key and text input for one view: the key state is updated first, then the key goes through
 * the event route, and only a press that nobody used is typed. Text from an input method skips the
 * route and goes straight to the core window.
 */
#include "veltramond/platform/input/keyboard_router.h"

#include "veltramond/platform/controls/tool_tip_service.h"
#include "veltramond/platform/input/event_route.h"
#include "veltramond/platform/windows/view_context.h"

namespace veltramond::platform {

// Events name a modifier without its side.
static VirtualKey WithoutSide(VirtualKey key) {
    switch (key) {
        case VirtualKey::LeftShift:
        case VirtualKey::RightShift:
            return VirtualKey::Shift;
        case VirtualKey::LeftControl:
        case VirtualKey::RightControl:
            return VirtualKey::Control;
        case VirtualKey::LeftMenu:
        case VirtualKey::RightMenu:
            return VirtualKey::Menu;
        default:
            return key;
    }
}

void KeyboardRouter::Process(const KeyInput& input) {
    auto& keys = view.CoreWindow();
    // Set before routing, so that handlers that ask for modifiers see this key already.
    keys.SetKeyState(input.key, input.isDown);
    if (input.isDown) ToolTipService::Dismiss();
    if (Route(input) || !input.isDown) return;

    // Control and Menu make commands, not characters; together they are how AltGr reports itself on some keyboards.
    bool isCommand = Has(keys.KeyModifiers(), VirtualKeyModifiers::Control | VirtualKeyModifiers::Menu);
    bool isAltGr = keys.GetKeyState(VirtualKey::RightMenu) == CoreVirtualKeyStates::Down;
    // With the right Menu key down, the text is typed even if the modifiers look like a command.
    if (!isCommand || isAltGr) keys.Type(input.text);
}

void KeyboardRouter::Process(const TextInput& input) {
    // Committed text goes in before the composition that continues after it.
    view.CoreWindow().Commit(input.text);
    view.CoreWindow().SetComposition(input.composition);
}

bool KeyboardRouter::Route(const KeyInput& input) {
    auto source = view.Focus().FocusedElement();
    if (!source) source = view.Content();
    // Without focus and content nobody can handle the key, yet a press is still typed.
    if (!source) return false;

    auto route = EventRoute::OfKeys(*source);
    KeyRoutedEventArgs arguments(source, WithoutSide(input.key), input.isRepeat);
    if (!input.isDown) {
        route.Raise(RoutedEvents::KeyUp, arguments);
        return arguments.Handled();
    }
    // Both events share the arguments and the route, so Handled set in the preview still counts
    // after KeyDown.
    route.Raise(RoutedEvents::PreviewKeyDown, arguments);
    route.Raise(RoutedEvents::KeyDown, arguments);
    // Tab moves the focus only if no handler took it; if the focus stays, its text may still be
    // typed.
    return arguments.Handled() || (input.key == VirtualKey::Tab && MoveFocus());
}

bool KeyboardRouter::MoveFocus() {
    auto modifiers = view.CoreWindow().KeyModifiers();
    if (Has(modifiers, VirtualKeyModifiers::Control | VirtualKeyModifiers::Menu)) return false;
    bool isBack = Has(modifiers, VirtualKeyModifiers::Shift);
    return view.Focus().Move(isBack ? FocusNavigationDirection::Previous : FocusNavigationDirection::Next);
}

}  // namespace veltramond::platform
