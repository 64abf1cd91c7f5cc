#pragma once

#include "veltramond/editor/editing/edit_action_base.h"

namespace veltramond::editor {

// The selected lines, one tab stop further in or out.
EDIT_ACTION(Indent, TextChangeActionBase)
EDIT_ACTION(Outdent, TextChangeActionBase)

/// What the Tab key does, if the control takes it for text: with a shift key it takes away what it had put there.
class TabActionBase : public TextChangeActionBase {
    CLASS(TabActionBase, TextChangeActionBase)
public:
    using TextChangeActionBase::CanExecute;
    /// Where a tab is no text, the key is free to move the focus.
    bool CanExecute(EditorView& view) const override;
};
/// A range within a line gives way to blanks up to the next tab stop. Several lines are indented.
EDIT_ACTION(InsertTabStopOrIndent, TabActionBase)
EDIT_ACTION(RemoveTabStopOrOutdent, TabActionBase)

}  // namespace veltramond::editor
