#pragma once

#include "veltramond/base/errors.h"
#include "veltramond/platform/input/virtual_key.h"
#include "veltramond/platform/properties/command.h"

namespace veltramond::ui {

/// A key, with the modifiers that are held, and the command that it runs. Controls keep lists of them.
class KeyBinding {
public:
    KeyBinding(base::Ref<platform::ICommand> command, platform::VirtualKey key, platform::VirtualKeyModifiers modifiers)
        : command(std::move(command)), key(key), modifiers(modifiers) {
        if (!this->command) throw base::ArgumentNullException(u"command");
    }

    const base::Ref<platform::ICommand>& Command() const { return command; }
    platform::VirtualKey Key() const { return key; }
    platform::VirtualKeyModifiers Modifiers() const { return modifiers; }

private:
    base::Ref<platform::ICommand> command;
    platform::VirtualKey key;
    platform::VirtualKeyModifiers modifiers;
};

}  // namespace veltramond::ui
