#pragma once

#include "veltramond/editor/editing/edit_action_base.h"

namespace veltramond::editor {

// Actions on the regions of the document that can be folded. None of them changes the text.

CONDITIONAL_EDIT_ACTION(ApplyDefaultOutliningExpansion, EditActionBase)
CONDITIONAL_EDIT_ACTION(CollapseToDefinitions, EditActionBase)
CONDITIONAL_EDIT_ACTION(ExpandAllOutlining, EditActionBase)
CONDITIONAL_EDIT_ACTION(ToggleAllOutliningExpansion, EditActionBase)
CONDITIONAL_EDIT_ACTION(ToggleOutliningExpansion, EditActionBase)

// Who says what can be folded: the language, or the user
CONDITIONAL_EDIT_ACTION(StartAutomaticOutlining, EditActionBase)
/// Leaves it to the user; then, removes what the user has hidden.
CONDITIONAL_EDIT_ACTION(StopOutlining, EditActionBase)
CONDITIONAL_EDIT_ACTION(HideSelection, EditActionBase)
CONDITIONAL_EDIT_ACTION(StopHidingCurrent, EditActionBase)

}  // namespace veltramond::editor
