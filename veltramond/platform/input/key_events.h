#pragma once

#include "veltramond/platform/input/routed_event.h"
#include "veltramond/platform/input/virtual_key.h"

namespace veltramond::platform {

/// A key that went down or up. Shift, Control and Menu come under their common codes.
class KeyRoutedEventArgs : public RoutedEventArgs {
    CLASS(KeyRoutedEventArgs, RoutedEventArgs)
public:
    KeyRoutedEventArgs(const Ref<UIElement>& originalSource, VirtualKey key, bool isRepeat = false)
        : RoutedEventArgs(originalSource), key(key), isRepeat(isRepeat) {}

    VirtualKey Key() const { return key; }
    /// Whether the key was down already and is being held.
    bool IsRepeat() const { return isRepeat; }

private:
    VirtualKey key;
    bool isRepeat;
};

/// One code point that was typed, or committed by an input method.
class CharacterReceivedEventArgs : public Object {
    CLASS(CharacterReceivedEventArgs, Object)
public:
    explicit CharacterReceivedEventArgs(char32_t keyCode) : keyCode(keyCode) {}

    char32_t KeyCode() const { return keyCode; }
    bool Handled() const { return isHandled; }
    void SetHandled(bool value) { isHandled = value; }

private:
    char32_t keyCode;
    bool isHandled = false;
};

}  // namespace veltramond::platform
