#pragma once

#include "veltramond/editor/editing/edit_action_base.h"

namespace veltramond::editor {

// These delete what is selected. A caret without selected text deletes a character or a word, and hidden text as a whole.
CONDITIONAL_EDIT_ACTION(Backspace, TextChangeActionBase)
CONDITIONAL_EDIT_ACTION(BackspaceToPreviousWord, TextChangeActionBase)
CONDITIONAL_EDIT_ACTION(Delete, TextChangeActionBase)
EDIT_ACTION(DeleteToNextWord, TextChangeActionBase)

// Along the rows of the screen, with what is selected.
EDIT_ACTION(DeleteToLineStart, TextChangeActionBase)
EDIT_ACTION(DeleteToLineEnd, TextChangeActionBase)
EDIT_ACTION(DeleteLine, TextChangeActionBase)

}  // namespace veltramond::editor
