/*
 * Answers from the core window of the calling thread. On a thread that has none, no key counts as
 * held.
 */
#include "veltramond/ui/input/keyboard.h"

#include "veltramond/platform/input/core_window.h"
#include "veltramond/platform/input/key_events.h"

namespace veltramond::ui {

using platform::CoreWindow;
using platform::VirtualKeyModifiers;

VirtualKeyModifiers Keyboard::ModifierKeys() {
    auto* window = CoreWindow::GetForCurrentThread();
    if (!window) return VirtualKeyModifiers::None;
    // The mask drops every other modifier, which lets IsAltWith compare for equality: Menu
    // together with Shift fails there, while a modifier dropped here doesn't disturb it.
    return window->KeyModifiers() & (VirtualKeyModifiers::Shift | VirtualKeyModifiers::Control | VirtualKeyModifiers::Menu);
}

bool Keyboard::IsKeyDown(platform::VirtualKey key) {
    auto* window = CoreWindow::GetForCurrentThread();
    return window && window->GetKeyState(key) == platform::CoreVirtualKeyStates::Down;
}

bool Keyboard::IsAltWith(platform::VirtualKey key, const platform::KeyRoutedEventArgs& arguments) {
    return arguments.Key() == key && ModifierKeys() == VirtualKeyModifiers::Menu;
}

}  // namespace veltramond::ui
