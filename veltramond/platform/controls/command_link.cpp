/*
 * Keeps a control disabled while its command refuses the current parameter. Follow takes the
 * command and parameter, and Update turns the command's answer into an overlay on IsEnabled,
 * touched only when that answer changes.
 */
#include "veltramond/platform/controls/command_link.h"

#include "veltramond/platform/elements/control.h"

#include <utility>

namespace veltramond::platform {

void CommandLink::Follow(Ref<ICommand> nextCommand, Value nextParameter) {
    parameter = std::move(nextParameter);
    if (command != nextCommand) {
        command = std::move(nextCommand);
        canExecuteChanged =
            command ? command->CanExecuteChanged().Subscribe([this](auto&, auto) { Update(); }) : Subscription();
    }
    Update();
}

void CommandLink::Update() {
    const auto& isEnabled = Control::IsEnabledProperty();
    bool isDisabled = command && !command->CanExecute(parameter);
    // A nonzero writer means that the overlay is in place, so a repeated answer neither begins a
    // second one nor ends one twice.
    if (isDisabled == (disabling != 0)) return;
    // Above what was set on the control, which counts again as soon as the command can be executed.
    if (isDisabled) {
        disabling = DependencyObject::NewOverlayWriter();
        control.BeginOverlay(isEnabled, disabling);
        control.SetOverlay(isEnabled, false, disabling);
    } else {
        control.EndOverlay(isEnabled, std::exchange(disabling, 0));
    }
}

void CommandLink::Execute() const {
    // Holds the command while it runs, even if running it makes the control follow another.
    auto running = command;
    if (running && running->CanExecute(parameter)) running->Execute(parameter);
}

}  // namespace veltramond::platform
