#pragma once

#include "veltramond/platform/elements/ui_element.h"
#include "veltramond/ui/input/key_binding.h"

#include <vector>

namespace veltramond::app {

/// Runs the commands of keys that nothing inside a page has used. Listens as long as it lives.
class KeyBindingWatcher {
public:
    using KeyBinding = ui::KeyBinding;
    /// Of two bindings with the same keys, the first counts.
    KeyBindingWatcher(platform::UIElement& element, std::vector<KeyBinding> bindings);

    /// What is held now. With the right Alt key, which types other characters on some keyboards, it is nothing.
    static platform::VirtualKeyModifiers ModifierKeys();

private:
    void OnElementKeyDown(platform::KeyRoutedEventArgs& arguments) const;

    std::vector<KeyBinding> bindings;
    base::Subscription keyDown;
};

}  // namespace veltramond::app
