#pragma once

#include "veltramond/editor/editing/edit_action_base.h"

namespace veltramond::editor {

// The text stays where it is on the screen; only its blanks are others.

// Where the selected lines begin.
EDIT_ACTION(TabifySelectedLines, TextChangeActionBase)
EDIT_ACTION(UntabifySelectedLines, TextChangeActionBase)

// In all of the selected text, or of the caret's line.
EDIT_ACTION(ConvertSpacesToTabs, TextChangeActionBase)
EDIT_ACTION(ConvertTabsToSpaces, TextChangeActionBase)

}  // namespace veltramond::editor
