/*
 * Keeps one window's key states, pointer and typed text, and turns text into events for whoever
 * listens. Key reports fill a bit set that the state and modifier queries read. Text arrives
 * through SetComposition while it is composed and through Commit when it is done; Commit and
 * EndComposition both empty the composition before they hand the text to Type, which raises one
 * event per character. The text that EndComposition remembers is shared by all windows, so that
 * its repetition is recognised in another window too.
 */
#include "veltramond/platform/input/core_window.h"

#include "veltramond/base/unicode.h"
#include "veltramond/platform/windows/window.h"

#include <utility>

namespace veltramond::platform {

CoreWindow* CoreWindow::GetForCurrentThread() {
    auto* view = ViewContext::Current();
    return view ? &view->CoreWindow() : nullptr;
}

// Keeps the index within the 256 bits of pressed, whose operator[] checks no bounds: 0x1A3 becomes
// 0xA3.
static size_t IndexOf(VirtualKey key) {
    return static_cast<size_t>(key) & 0xFF;
}

CoreVirtualKeyStates CoreWindow::GetKeyState(VirtualKey key) const {
    auto isDown = [this](VirtualKey one) { return pressed[IndexOf(one)]; };
    bool answer = isDown(key);
    // For Shift, Control and Menu the two sides alone decide; a bit set for the common key is
    // overridden.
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
    if (cursor == pointerCursor) return;
    pointerCursor = std::move(cursor);
    window.Native().SetCursor(pointerCursor.get());
}

// --- Text

/// What EndComposition has typed. Some input methods commit it once more when they are told, and do so to whichever window
/// has the focus by then.
static std::u16string endedComposition;

void CoreWindow::Type(const std::u16string& text) {
    endedComposition.clear();
    for (size_t place = 0; place < text.size(); ++place) {
        char16_t unit = text[place];
        // D83D followed by DE00 goes out as the single character 1F600; a surrogate without its
        // partner goes out alone.
        bool isPair = base::IsHighSurrogate(unit) && place + 1 < text.size() && base::IsLowSurrogate(text[place + 1]);
        CharacterReceivedEventArgs arguments(isPair ? base::CodePointOf(unit, text[++place]) : unit);
        characterReceived.Raise(*this, arguments);
    }
}

std::shared_ptr<const void> CoreWindow::Expect(InputScopeNameValue kind) {
    auto expecting = std::make_shared<const InputScopeNameValue>(kind);
    // Held weakly, so the kind lapses when the caller drops the result. The latest call wins, and
    // an earlier one does not come back after it.
    expected = expecting;
    return expecting;
}

InputScopeNameValue CoreWindow::InputScope() const {
    auto kind = expected.lock();
    return kind ? *kind : InputScopeNameValue::Default;
}

void CoreWindow::SetComposition(TextComposition value) {
    // An empty composition leaves the remembered text alone, so a repeated commit that follows it
    // is still caught.
    if (!value.text.empty()) endedComposition.clear();
    if (value == composition) return;
    composition = std::move(value);
    compositionChanged.Raise(*this, composition);
}

void CoreWindow::EndComposition() {
    if (composition.text.empty()) return;
    auto text = composition.text;
    window.Native().ResetInputMethod();
    SetComposition({});
    Type(text);
    // Has to come after Type, which clears it.
    endedComposition = std::move(text);
}

void CoreWindow::Commit(const std::u16string& text) {
    // The first commit with text uses up the memory, whether it matches or not, so typing the same
    // word again later works.
    if (text.empty() || text == std::exchange(endedComposition, {})) return;
    SetComposition({});
    Type(text);
}

}  // namespace veltramond::platform
