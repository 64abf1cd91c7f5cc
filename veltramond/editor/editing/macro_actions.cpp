/*
 * Steers the recording of macros and plays the last one. The actions hold no state: each asks the
 * MacroRecording of the view's Corvanta whenever it is tested or run. A paused recording is not
 * stopped, so it can still be cancelled and no macro can be run meanwhile.
 */
#include "veltramond/editor/editing/macro_actions.h"

#include "veltramond/editor/editing/macro_recording.h"
#include "veltramond/editor/view/corvanta.h"

namespace veltramond::editor {

static bool IsStopped(EditorView& view) {
    return view.Corvanta().MacroRecording().State() == MacroRecordingState::Stopped;
}

void ToggleMacroRecordingAction::Execute(EditorView& view) {
    auto& recording = view.Corvanta().MacroRecording();
    // The cast drops the macro that Stop returns, as both branches need the same type.
    IsStopped(view) ? recording.Record() : static_cast<void>(recording.Stop());
}

bool PauseResumeMacroRecordingAction::CanExecute(EditorView& view) const {
    return !IsStopped(view);
}

void PauseResumeMacroRecordingAction::Execute(EditorView& view) {
    auto& recording = view.Corvanta().MacroRecording();
    // In any state but Paused this calls Pause, which does nothing unless something is being
    // recorded.
    recording.State() == MacroRecordingState::Paused ? recording.Resume() : recording.Pause();
}

bool CancelMacroRecordingAction::CanExecute(EditorView& view) const {
    return !IsStopped(view);
}

void CancelMacroRecordingAction::Execute(EditorView& view) {
    view.Corvanta().MacroRecording().Cancel();
}

bool RunMacroAction::CanExecute(EditorView& view) const {
    return IsStopped(view) && view.Corvanta().MacroRecording().LastMacroAction();
}

void RunMacroAction::Execute(EditorView& view) {
    // Kept while it runs: it may end with another recording.
    auto macro = view.Corvanta().MacroRecording().LastMacroAction();
    if (macro) view.Corvanta().ActiveView()->ExecuteEditAction(*macro);
}

}  // namespace veltramond::editor
