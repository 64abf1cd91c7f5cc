#pragma once

#include "veltramond/editor/editing/edit_action_base.h"

namespace veltramond::editor {

// These work on lines of the document, however many rows they take on the screen.

// The selected lines change places with the line above or below them, and stay selected.
EDIT_ACTION(MoveSelectedLinesUp, TextChangeActionBase)
EDIT_ACTION(MoveSelectedLinesDown, TextChangeActionBase)

/// The caret's line changes places with the next one and takes the caret along. The last line does so with the one above.
EDIT_ACTION(TransposeLines, TextChangeActionBase)

EDIT_ACTION(InsertLineBreak, TextChangeActionBase)
// New lines get an indentation, and the carets.
EDIT_ACTION(OpenLineAbove, TextChangeActionBase)
EDIT_ACTION(OpenLineBelow, TextChangeActionBase)

}  // namespace veltramond::editor
