/*
 * Declares the undo and redo actions, whose CanExecute depends on the view.
 */
#pragma once

#include "veltramond/editor/editing/edit_action_base.h"

namespace veltramond::editor {

CONDITIONAL_EDIT_ACTION(Undo, TextChangeActionBase)
CONDITIONAL_EDIT_ACTION(Redo, TextChangeActionBase)

}  // namespace veltramond::editor
