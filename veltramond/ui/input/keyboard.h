#pragma once

#include "veltramond/platform/input/virtual_key.h"

namespace veltramond::platform {
class KeyRoutedEventArgs;
}

namespace veltramond::ui {

/// The keys that are held at the moment of the question.
class Keyboard {
public:
    /// Shift, Control and Menu.
    static platform::VirtualKeyModifiers ModifierKeys();
    static bool IsKeyDown(platform::VirtualKey key);
    /// Whether the event is about this key while Menu alone is held.
    static bool IsAltWith(platform::VirtualKey key, const platform::KeyRoutedEventArgs& arguments);
};

}  // namespace veltramond::ui
