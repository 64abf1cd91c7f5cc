#pragma once

#include "platform/drawing/rect.h"
#include "platform/input/core_cursor.h"
#include "platform/input/key_events.h"

#include <bitset>

namespace veltramond::platform {

class Window;

enum class CoreVirtualKeyStates { None = 0, Down = 1 };

/// The keyboard and the pointer as one window sees them.
class CoreWindow {
public:
    explicit CoreWindow(Window& window) : window(window) {}

    /// Of the view whose code is running; null on a worker.
    static CoreWindow* GetForCurrentThread();

    /// At the moment of the call. Shift, Control and Menu count for both sides.
    CoreVirtualKeyStates GetKeyState(VirtualKey key) const;
    VirtualKeyModifiers KeyModifiers() const;
    void SetKeyState(VirtualKey key, bool isDown);
    void ReleaseAllKeys() { pressed.reset(); }

    /// Null hides the pointer.
    const Ref<const CoreCursor>& PointerCursor() const { return pointerCursor; }
    void SetPointerCursor(Ref<const CoreCursor> cursor);
    /// In the window's coordinates, as last reported.
    Point PointerPosition() const { return pointerPosition; }
    void SetPointerPosition(Point position) { pointerPosition = position; }

    /// Where somebody types, in the window's coordinates: input methods show their lists beside it.
    const Rect& CaretArea() const { return caretArea; }
    void SetCaretArea(const Rect& value) { caretArea = value; }

    /// What was typed, after the key went unhandled through the tree.
    Event<CoreWindow&, CharacterReceivedEventArgs&>& CharacterReceived() { return characterReceived; }

private:
    Window& window;
    std::bitset<256> pressed;
    Ref<const CoreCursor> pointerCursor;
    Point pointerPosition;
    Rect caretArea;
    Event<CoreWindow&, CharacterReceivedEventArgs&> characterReceived;
};

}  // namespace veltramond::platform
