/*
 * Listens to the key events of an element and runs the command of the first binding whose key and
 * modifiers both match exactly.
 */
#include "app/ui/controls/key_binding_watcher.h"

#include "veltramond/platform/input/core_window.h"
#include "veltramond/ui/input/keyboard.h"

namespace veltramond::app {

using platform::VirtualKeyModifiers;

// The handler holds this, so a watcher must not be moved while it listens. The subscription is
// declared after the bindings, and so it goes before them on destruction.
KeyBindingWatcher::KeyBindingWatcher(platform::UIElement& element, std::vector<KeyBinding> bindings)
    : bindings(std::move(bindings)),
      keyDown(element.KeyDown().Subscribe(
          [this](auto&, platform::KeyRoutedEventArgs& arguments) { OnElementKeyDown(arguments); })) {}

VirtualKeyModifiers KeyBindingWatcher::ModifierKeys() {
    if (ui::Keyboard::IsKeyDown(platform::VirtualKey::RightMenu)) return VirtualKeyModifiers::None;
    return ui::Keyboard::ModifierKeys();
}

void KeyBindingWatcher::OnElementKeyDown(platform::KeyRoutedEventArgs& arguments) const {
    if (arguments.Handled()) return;
    auto modifiers = ModifierKeys();
    for (const auto& binding : bindings) {
        if (binding.Key() != arguments.Key() || binding.Modifiers() != modifiers) continue;
        auto command = binding.Command();
        // An impossible command leaves the key unhandled, and no later binding with the same keys
        // is tried.
        if (!command->CanExecute({})) return;
        arguments.SetHandled(true);
        return command->Execute({});
    }
}

}  // namespace veltramond::app
