/*
 * Collects edit actions into a macro and runs them again in the same order. NotifyEditAction adds
 * to the current macro while recording; Stop makes it the last macro, and Cancel drops it. Changes
 * of state go through SetState, which replaces the state and the current macro together. From
 * Record until Stop or Cancel there is a current macro, also during a pause.
 */
#include "veltramond/editor/editing/macro_recording.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/editor/string_resources.h"
#include "veltramond/editor/view/corvanta.h"

#include <utility>

namespace veltramond::editor {

// What was recorded

const Ref<EditActionBase>& MacroAction::operator[](int32_t index) const {
    if (index < 0 || index >= Count()) throw base::ArgumentOutOfRangeException(u"index");
    return actions[index];
}

void MacroAction::Add(Ref<EditActionBase> action) {
    if (!action) throw base::ArgumentNullException(u"action");
    if (!action->CanRecordInMacro()) {
        throw base::ArgumentException(u"action", SR::GetString(SRName::ExEditActionCannotRecord));
    }
    // Execute is going through the vector then, and growing it would invalidate the iterators.
    if (isRunning) throw base::InvalidOperationException(u"The macro is running.");
    actions.push_back(std::move(action));
}

void MacroAction::Execute(EditorView& view) {
    base::Temporarily running(isRunning, true);
    base::Temporarily runningMacro(view.Corvanta().MacroRecording().isRunningMacro, true);
    for (const auto& action : actions) view.ExecuteEditAction(*action);
}

// Recording

void MacroRecording::SetState(MacroRecordingState value, Ref<MacroAction> macro) {
    state = value;
    currentMacroAction = std::move(macro);
    // Told last, so that whoever reacts finds the new state and its macro.
    corvanta.OnMacroRecordingStateChanged();
}

void MacroRecording::Record() {
    // A recording that is still going on is replaced by an empty one.
    SetState(MacroRecordingState::Recording, Make<MacroAction>());
}

void MacroRecording::Pause() {
    // SetState overwrites the macro, so the current one is passed along to be kept.
    if (state == MacroRecordingState::Recording) SetState(MacroRecordingState::Paused, currentMacroAction);
}

void MacroRecording::Resume() {
    if (state == MacroRecordingState::Paused) SetState(MacroRecordingState::Recording, currentMacroAction);
}

Ref<MacroAction> MacroRecording::Stop() {
    if (state == MacroRecordingState::Stopped) return nullptr;
    // An empty recording gives null and leaves the last macro as it was. The reference is taken
    // before SetState clears the current one.
    Ref<MacroAction> recorded = currentMacroAction->IsEmpty() ? nullptr : currentMacroAction;
    if (recorded) lastMacroAction = recorded;
    SetState(MacroRecordingState::Stopped, nullptr);
    return recorded;
}

void MacroRecording::Cancel() {
    if (state != MacroRecordingState::Stopped) SetState(MacroRecordingState::Stopped, nullptr);
}

void MacroRecording::NotifyEditAction(EditActionBase& action) {
    if (state != MacroRecordingState::Recording || !action.CanRecordInMacro()) return;
    // The macro shares ownership of the action, which therefore has to be held by a shared pointer
    // already.
    currentMacroAction->Add(std::static_pointer_cast<EditActionBase>(action.shared_from_this()));
}

}  // namespace veltramond::editor
