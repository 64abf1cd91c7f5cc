#pragma once

#include "veltramond/editor/editing/edit_action_base.h"

#include <vector>

namespace veltramond::editor {

class Corvanta;

/// Actions that were recorded, in their order. As an action, it runs them again.
class MacroAction final : public EditActionBase {
    CLASS(MacroAction, EditActionBase)
public:
    int32_t Count() const { return static_cast<int32_t>(actions.size()); }
    bool IsEmpty() const { return actions.empty(); }
    /// One that there is not is an ArgumentOutOfRangeException.
    const Ref<EditActionBase>& operator[](int32_t index) const;
    auto begin() const { return actions.begin(); }
    auto end() const { return actions.end(); }
    /// An action that cannot be recorded is an ArgumentException.
    void Add(Ref<EditActionBase> action);

    using EditActionBase::CanExecute;
    using EditActionBase::Execute;
    /// Each action runs as if its key had been pressed. Those that cannot run now are left out.
    void Execute(EditorView& view) override;
    bool CanRecordInMacro() const override { return false; }

private:
    std::vector<Ref<EditActionBase>> actions;
    bool isRunning = false;
};

enum class MacroRecordingState { Stopped, Recording, Paused };

/// Records what runs in the views of a control, so that it can be done again. Part of its control, whose
/// MacroRecordingStateChanged tells of each change.
class MacroRecording {
public:
    explicit MacroRecording(Corvanta& corvanta) : corvanta(corvanta) {}

    MacroRecordingState State() const { return state; }
    /// What is being recorded, or null.
    const Ref<MacroAction>& CurrentMacroAction() const { return currentMacroAction; }
    /// The last recording that had anything in it, or null.
    const Ref<MacroAction>& LastMacroAction() const { return lastMacroAction; }

    /// Begins anew, whatever was recorded so far.
    void Record();
    void Pause();
    void Resume();
    /// Answers what was recorded; null for nothing, and then the last macro stays.
    Ref<MacroAction> Stop();
    /// Forgets what was recorded.
    void Cancel();

    /// Whether a macro does again what was recorded: what the user would wait for must be done before its next action.
    bool IsRunningMacro() const { return isRunningMacro; }

    /// An action is about to run.
    void NotifyEditAction(EditActionBase& action);

private:
    friend class MacroAction;
    void SetState(MacroRecordingState value, Ref<MacroAction> macro);

    Corvanta& corvanta;
    MacroRecordingState state = MacroRecordingState::Stopped;
    Ref<MacroAction> currentMacroAction;
    Ref<MacroAction> lastMacroAction;
    bool isRunningMacro = false;
};

}  // namespace veltramond::editor
