#pragma once

#include "veltramond/platform/drawing/rect.h"
#include "veltramond/platform/input/core_cursor.h"
#include "veltramond/platform/input/input_pane.h"
#include "veltramond/platform/input/key_events.h"
#include "veltramond/platform/input/text_composition.h"

#include <bitset>
#include <memory>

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

    /// What was typed, after the key went unhandled through the tree. Input methods are on while somebody listens.
    Event<CoreWindow&, CharacterReceivedEventArgs&>& CharacterReceived() { return characterReceived; }
    /// Whoever listens and changes nothing now, like an editor that is read-only, holds this: input methods stay off.
    std::shared_ptr<const void> RefuseText() const { return refusal; }
    bool TakesText() const { return characterReceived.HasHandlers() && refusal.use_count() == 1; }
    void Type(const std::u16string& text);
    /// Whoever expects a certain kind of text holds this.
    [[nodiscard]] std::shared_ptr<const void> Expect(InputScopeNameValue kind);
    InputScopeNameValue InputScope() const;
    platform::InputPane& InputPane() { return inputPane; }

    /// What an input method composes. Whoever takes the text shows it where it will stand.
    const TextComposition& Composition() const { return composition; }
    Event<CoreWindow&, const TextComposition&>& CompositionChanged() { return compositionChanged; }
    void SetComposition(TextComposition value);
    /// Commits what is composed, as it is. Comes before the caret or the focus goes elsewhere.
    void EndComposition();
    /// The input method has committed it.
    void Commit(const std::u16string& text);

private:
    Window& window;
    std::bitset<256> pressed;
    Ref<const CoreCursor> pointerCursor;
    Point pointerPosition;
    Rect caretArea;
    Event<CoreWindow&, CharacterReceivedEventArgs&> characterReceived;
    std::shared_ptr<const void> refusal = std::make_shared<int>();
    std::weak_ptr<const InputScopeNameValue> expected;
    platform::InputPane inputPane;
    TextComposition composition;
    Event<CoreWindow&, const TextComposition&> compositionChanged;
};

}  // namespace veltramond::platform
