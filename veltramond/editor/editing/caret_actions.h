#pragma once

#include "veltramond/editor/editing/edit_action_base.h"

namespace veltramond::editor {

// These move every caret, and leave nothing selected.

/// Selected text is not left by a character, but at its side.
EDIT_ACTION(MoveLeft, EditActionBase)
EDIT_ACTION(MoveRight, EditActionBase)
EDIT_ACTION(MoveToNextWord, EditActionBase)
EDIT_ACTION(MoveToPreviousWord, EditActionBase)

// Along the rows of the screen. The start of a row is that of its text; from there, it is the first blank.
EDIT_ACTION(MoveToLineStart, EditActionBase)
EDIT_ACTION(MoveToLineStartAfterIndentation, EditActionBase)
EDIT_ACTION(MoveToLineEnd, EditActionBase)
EDIT_ACTION(MoveToNextLineStartAfterIndentation, EditActionBase)
EDIT_ACTION(MoveToPreviousLineStartAfterIndentation, EditActionBase)

// Up and down. A caret comes back to its column behind short lines.
EDIT_ACTION(MoveUp, EditActionBase)
EDIT_ACTION(MoveDown, EditActionBase)
EDIT_ACTION(MovePageUp, EditActionBase)
EDIT_ACTION(MovePageDown, EditActionBase)

// With one caret left.
EDIT_ACTION(MoveToVisibleTop, EditActionBase)
EDIT_ACTION(MoveToVisibleBottom, EditActionBase)
EDIT_ACTION(MoveToDocumentStart, EditActionBase)
EDIT_ACTION(MoveToDocumentEnd, EditActionBase)

}  // namespace veltramond::editor
