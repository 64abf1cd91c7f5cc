/*
 * Takes a key through the element tree and, if nobody handles the press, turns its text into
 * characters for the CoreWindow. Key state is updated first, so handlers and the modifier checks
 * already see the key. Tab moves the focus when no handler wanted it.
 */
#include "platform/input/keyboard_router.h"

#include "base/unicode.h"
#include "platform/controls/tool_tip_service.h"
#include "platform/input/event_route.h"
#include "platform/windows/view_context.h"

namespace veltramond::platform {

// Events name a modifier without its side.
static VirtualKey WithoutSide(VirtualKey key) {
    // Only for the arguments of events: the key state needs the side, as GetKeyState derives
    // Shift, Control and Menu from it.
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
    keys.SetKeyState(input.key, input.isDown);
    if (input.isDown) ToolTipService::Dismiss();
    // A release types nothing, and neither does a press that was handled or moved the focus.
    if (Route(input) || !input.isDown) return;

    // Control and Menu make commands, not characters; together they are how AltGr reports itself on some keyboards.
    bool isCommand = Has(keys.KeyModifiers(), VirtualKeyModifiers::Control | VirtualKeyModifiers::Menu);
    bool isAltGr = keys.GetKeyState(VirtualKey::RightMenu) == CoreVirtualKeyStates::Down;
    // With the right Menu key down the text goes through, whatever the other modifiers say.
    if (!isCommand || isAltGr) Type(input.text);
}

void KeyboardRouter::Process(const TextInput& input) {
    // Text that arrives without a key skips the tree and the check for commands.
    Type(input.text);
}

bool KeyboardRouter::Route(const KeyInput& input) {
    auto source = view.Focus().FocusedElement();
    // With nothing focused, keys start at the window's content. Without content they count as
    // unhandled, so their text is still typed.
    if (!source) source = view.Content();
    if (!source) return false;

    auto route = EventRoute::OfKeys(*source);
    KeyRoutedEventArgs arguments(source, WithoutSide(input.key), input.isRepeat);
    if (!input.isDown) {
        route.Raise(RoutedEvents::KeyUp, arguments);
        return arguments.Handled();
    }
    // Both events share one set of arguments, so a mark set during the preview still counts in the
    // answer below.
    route.Raise(RoutedEvents::PreviewKeyDown, arguments);
    route.Raise(RoutedEvents::KeyDown, arguments);
    // MoveFocus runs only for an unhandled Tab. If the focus does not move, the Tab stays
    // unhandled and its text goes on to Type.
    return arguments.Handled() || (input.key == VirtualKey::Tab && MoveFocus());
}

bool KeyboardRouter::MoveFocus() {
    auto modifiers = view.CoreWindow().KeyModifiers();
    if (Has(modifiers, VirtualKeyModifiers::Control | VirtualKeyModifiers::Menu)) return false;
    bool isBack = Has(modifiers, VirtualKeyModifiers::Shift);
    return view.Focus().Move(isBack ? FocusNavigationDirection::Previous : FocusNavigationDirection::Next);
}

void KeyboardRouter::Type(const std::u16string& text) {
    for (size_t place = 0; place < text.size(); ++place) {
        char16_t unit = text[place];
        bool isPair = base::IsHighSurrogate(unit) && place + 1 < text.size() && base::IsLowSurrogate(text[place + 1]);
        // A surrogate pair makes one event, and the increment skips its second half: D83D DE00
        // arrives as 1F600. A half without its partner is passed on as it is.
        CharacterReceivedEventArgs arguments(isPair ? base::CodePointOf(unit, text[++place]) : unit);
        view.CoreWindow().CharacterReceived().Raise(view.CoreWindow(), arguments);
    }
}

}  // namespace veltramond::platform
