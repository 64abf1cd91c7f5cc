#pragma once

#include "veltramond/editor/editing/edit_action_base.h"

namespace veltramond::editor {

/// Puts a copy of the selected text behind it and selects that; or a copy of the caret's line above it.
EDIT_ACTION(Duplicate, TextChangeActionBase)

// The characters or words on both sides of the caret change places. At an end of the line, those nearest to it do.
EDIT_ACTION(TransposeCharacters, TextChangeActionBase)
EDIT_ACTION(TransposeWords, TextChangeActionBase)

}  // namespace veltramond::editor
