/*
 * Runs the functions of a command, asking first whether its owner is still there and its condition
 * holds.
 */
#include "veltramond/ui/input/delegate_command.h"

#include "veltramond/base/errors.h"

namespace veltramond::ui {

DelegateCommand::DelegateCommand(Action executeAction, Predicate canExecuteFunc)
    : executeAction(std::move(executeAction)), canExecuteFunc(std::move(canExecuteFunc)) {
    // The parameter of the same name has been moved from, so the check must look at the member.
    if (!this->executeAction) throw base::ArgumentNullException(u"executeAction");
}

DelegateCommand::DelegateCommand(const base::Ref<base::Object>& owner, Action executeAction, Predicate canExecuteFunc)
    : DelegateCommand(std::move(executeAction), std::move(canExecuteFunc)) {
    // A null owner given here counts as one that is gone: the command never runs.
    this->owner = owner;
}

bool DelegateCommand::CanExecute(const base::Value& parameter) const {
    auto keep = owner ? owner->lock() : nullptr;
    return (!owner || keep) && (!canExecuteFunc || canExecuteFunc(parameter));
}

void DelegateCommand::Execute(const base::Value& parameter) {
    // Holds the owner from the check to the end of the action; the hold inside CanExecute ends
    // when that returns.
    auto keep = owner ? owner->lock() : nullptr;
    if (CanExecute(parameter)) executeAction(parameter);
}

}  // namespace veltramond::ui
