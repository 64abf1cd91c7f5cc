#pragma once

#include "veltramond/editor/editing/edit_action_base.h"

namespace veltramond::editor {

/// An action that records others, or plays them: it is in no macro itself.
class MacroRecordingActionBase : public EditActionBase {
    CLASS(MacroRecordingActionBase, EditActionBase)
public:
    bool CanRecordInMacro() const override { return false; }
};

/// Starts to record, or stops and keeps what was recorded.
EDIT_ACTION(ToggleMacroRecording, MacroRecordingActionBase)
CONDITIONAL_EDIT_ACTION(PauseResumeMacroRecording, MacroRecordingActionBase)
CONDITIONAL_EDIT_ACTION(CancelMacroRecording, MacroRecordingActionBase)
/// Does in the active view again what was recorded last.
CONDITIONAL_EDIT_ACTION(RunMacro, MacroRecordingActionBase)

}  // namespace veltramond::editor
