#pragma once

#include "veltramond/platform/properties/command.h"
#include "veltramond/platform/properties/dependency_object.h"

namespace veltramond::platform {

class Control;

/// Ties a control to its command: the control is disabled as long as the command cannot be executed. Belongs to the control,
/// and keeps no hold on it in the command.
class CommandLink {
public:
    explicit CommandLink(Control& control) : control(control) {}

    void Follow(Ref<ICommand> nextCommand, Value nextParameter);
    void Execute() const;
    /// Asks the command again.
    void Update();

private:
    Control& control;
    Ref<ICommand> command;
    Value parameter;
    Subscription canExecuteChanged;
    DependencyObject::OverlayWriter disabling = 0;
};

}  // namespace veltramond::platform
