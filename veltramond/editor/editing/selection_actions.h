#pragma once

#include "veltramond/editor/editing/edit_action_base.h"

namespace veltramond::editor {

// These move the caret of every range as the caret movements of the same names do, and leave its anchor where it is. They do
// nothing when the control does not allow the present mode of selection.
EDIT_ACTION(SelectLeft, EditActionBase)
EDIT_ACTION(SelectRight, EditActionBase)
EDIT_ACTION(SelectToNextWord, EditActionBase)
EDIT_ACTION(SelectToPreviousWord, EditActionBase)
EDIT_ACTION(SelectToLineStart, EditActionBase)
EDIT_ACTION(SelectToLineStartAfterIndentation, EditActionBase)
EDIT_ACTION(SelectToLineEnd, EditActionBase)
EDIT_ACTION(SelectUp, EditActionBase)
EDIT_ACTION(SelectDown, EditActionBase)
EDIT_ACTION(SelectPageUp, EditActionBase)
EDIT_ACTION(SelectPageDown, EditActionBase)
EDIT_ACTION(SelectToVisibleTop, EditActionBase)
EDIT_ACTION(SelectToVisibleBottom, EditActionBase)
EDIT_ACTION(SelectToDocumentStart, EditActionBase)
EDIT_ACTION(SelectToDocumentEnd, EditActionBase)

// These make the primary range a block, or move its caret.
EDIT_ACTION(SelectBlockLeft, EditActionBase)
EDIT_ACTION(SelectBlockRight, EditActionBase)
EDIT_ACTION(SelectBlockUp, EditActionBase)
EDIT_ACTION(SelectBlockDown, EditActionBase)
EDIT_ACTION(SelectBlockToNextWord, EditActionBase)
EDIT_ACTION(SelectBlockToPreviousWord, EditActionBase)

EDIT_ACTION(SelectAll, EditActionBase)
EDIT_ACTION(SelectWord, EditActionBase)

/// Of several ranges, the primary one is left; a single one leaves its caret.
CONDITIONAL_EDIT_ACTION(CollapseSelection, EditActionBase)
// Every range, and every row of a block, leaves a caret at its side.
CONDITIONAL_EDIT_ACTION(CollapseSelectionLeft, EditActionBase)
CONDITIONAL_EDIT_ACTION(CollapseSelectionRight, EditActionBase)

}  // namespace veltramond::editor
