#include "app/ui/controls/key_binding_watcher.h"

#include "platform/input/core_window.h"
#include "ui/elements/compatibility_helper.h"

namespace veltramond::app {

using platform::VirtualKeyModifiers;

KeyBindingWatcher::KeyBindingWatcher(platform::UIElement& element, std::vector<KeyBinding> bindings)
    : bindings(std::move(bindings)),
      keyDown(element.KeyDown().Subscribe(
          [this](auto&, platform::KeyRoutedEventArgs& arguments) { OnElementKeyDown(arguments); })) {}

VirtualKeyModifiers KeyBindingWatcher::ModifierKeys() {
    if (ui::CompatibilityHelper::IsKeyDown(platform::VirtualKey::RightMenu)) return VirtualKeyModifiers::None;
    return ui::CompatibilityHelper::ModifierKeys();
}

void KeyBindingWatcher::OnElementKeyDown(platform::KeyRoutedEventArgs& arguments) const {
    if (arguments.Handled()) return;
    auto modifiers = ModifierKeys();
    for (const auto& binding : bindings) {
        if (binding.Key() != arguments.Key() || binding.Modifiers() != modifiers) continue;
        auto command = binding.Command();
        if (!command->CanExecute({})) return;
        arguments.SetHandled(true);
        return command->Execute({});
    }
}

}  // namespace veltramond::app
