#pragma once

#include "veltramond/editor/editing/edit_action_base.h"

namespace veltramond::editor {

/// Deletes the blank lines that are selected. A lone caret deletes those from its line down, or from the line above up.
EDIT_ACTION(DeleteBlankLines, TextChangeActionBase)
/// Leaves one blank between words and none at the ends of lines; done again on selected text, none at all.
EDIT_ACTION(DeleteHorizontalWhitespace, TextChangeActionBase)
/// Deletes the blanks at the ends of the selected lines, or of the caret's line.
EDIT_ACTION(TrimTrailingWhitespace, TextChangeActionBase)
EDIT_ACTION(TrimAllTrailingWhitespace, TextChangeActionBase)

}  // namespace veltramond::editor
