#pragma once

#include "veltramond/platform/properties/command.h"

#include <functional>
#include <optional>

namespace veltramond::ui {

/// A command made of functions: what it does, and whether that is possible now.
///
///     closeCommand = Make<DelegateCommand>(RefTo(this), [this](auto&) { Close(); }, [this](auto&) { return CanClose(); });
///
/// A function that needs the parameter takes it out with As<T>(), which fails before anything is done when it has another
/// type.
class DelegateCommand : public base::Object, public platform::ICommand {
    CLASS(DelegateCommand, base::Object)
public:
    using Action = std::function<void(const base::Value& parameter)>;
    using Predicate = std::function<bool(const base::Value& parameter)>;

    /// For functions of an object that may end before the last button lets go of the command: from then on, the command
    /// cannot be executed.
    DelegateCommand(const base::Ref<base::Object>& owner, Action executeAction, Predicate canExecuteFunc = nullptr);
    explicit DelegateCommand(Action executeAction, Predicate canExecuteFunc = nullptr);

    bool CanExecute(const base::Value& parameter = {}) const override;
    /// Does nothing when the command cannot be executed now.
    void Execute(const base::Value& parameter = {}) override;
    ChangedEvent& CanExecuteChanged() override { return canExecuteChanged; }
    /// Lets buttons and menu items ask again.
    void RaiseCanExecuteChanged() { canExecuteChanged.RaiseToAll(*this, nullptr); }

private:
    std::optional<base::WeakRef<base::Object>> owner;
    Action executeAction;
    Predicate canExecuteFunc;
    ChangedEvent canExecuteChanged;
};

}  // namespace veltramond::ui
