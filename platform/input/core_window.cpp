/*
 * Keeps which keys are down in one bit each and answers questions about keys and modifiers from
 * those bits, so SetKeyState has to hear of presses and releases alike. It also passes a changed
 * pointer cursor on to the native window.
 */
#include "platform/input/core_window.h"

#include "platform/windows/window.h"

namespace veltramond::platform {

CoreWindow* CoreWindow::GetForCurrentThread() {
    auto* view = ViewContext::Current();
    return view ? &view->CoreWindow() : nullptr;
}

static size_t IndexOf(VirtualKey key) {
    // Keeps the index within the 256 bits; codes that differ only above the low byte share one.
    return static_cast<size_t>(key) & 0xFF;
}

CoreVirtualKeyStates CoreWindow::GetKeyState(VirtualKey key) const {
    auto isDown = [this](VirtualKey one) { return pressed[IndexOf(one)]; };
    bool answer = isDown(key);
    // For the keys without a side, only the two sided bits count. With LeftShift down, Shift is
    // down too, and it stays so until both sides are up.
    if (key == VirtualKey::Shift) answer = isDown(VirtualKey::LeftShift) || isDown(VirtualKey::RightShift);
    if (key == VirtualKey::Control) answer = isDown(VirtualKey::LeftControl) || isDown(VirtualKey::RightControl);
    if (key == VirtualKey::Menu) answer = isDown(VirtualKey::LeftMenu) || isDown(VirtualKey::RightMenu);
    return answer ? CoreVirtualKeyStates::Down : CoreVirtualKeyStates::None;
}

VirtualKeyModifiers CoreWindow::KeyModifiers() const {
    auto modifiers = VirtualKeyModifiers::None;
    auto add = [&](VirtualKey key, VirtualKeyModifiers modifier) {
        if (GetKeyState(key) == CoreVirtualKeyStates::Down) modifiers |= modifier;
    };
    add(VirtualKey::Control, VirtualKeyModifiers::Control);
    add(VirtualKey::Menu, VirtualKeyModifiers::Menu);
    add(VirtualKey::Shift, VirtualKeyModifiers::Shift);
    add(VirtualKey::LeftWindows, VirtualKeyModifiers::Windows);
    add(VirtualKey::RightWindows, VirtualKeyModifiers::Windows);
    return modifiers;
}

void CoreWindow::SetKeyState(VirtualKey key, bool isDown) {
    pressed[IndexOf(key)] = isDown;
}

void CoreWindow::SetPointerCursor(Ref<const CoreCursor> cursor) {
    // An unchanged cursor does not reach the native window. A new one is stored first, so that it
    // is owned here when its bare pointer is handed on.
    if (cursor == pointerCursor) return;
    pointerCursor = std::move(cursor);
    window.Native().SetCursor(pointerCursor.get());
}

}  // namespace veltramond::platform
