#pragma once

#include "veltramond/editor/editing/edit_action_base.h"

namespace veltramond::editor {

// These need a document whose language knows more than colours.

/// An action for languages that know which delimiters belong together.
class MatchingBracketActionBase : public EditActionBase {
    CLASS(MatchingBracketActionBase, EditActionBase)
public:
    using EditActionBase::CanExecute;
    bool CanExecute(EditorView& view) const override;
};
EDIT_ACTION(MoveToMatchingBracket, MatchingBracketActionBase)
EDIT_ACTION(SelectToMatchingBracket, MatchingBracketActionBase)

/// An action for languages that know blocks of code. The selection grows from block to block, and back again.
class CodeBlockActionBase : public TextChangeActionBase {
    CLASS(CodeBlockActionBase, TextChangeActionBase)
public:
    using TextChangeActionBase::CanExecute;
    bool CanExecute(EditorView& view) const override;
};
EDIT_ACTION(CodeBlockSelectionExpand, CodeBlockActionBase)
EDIT_ACTION(CodeBlockSelectionContract, CodeBlockActionBase)

/// An action for languages with comments.
class CommentActionBase : public TextChangeActionBase {
    CLASS(CommentActionBase, TextChangeActionBase)
public:
    using TextChangeActionBase::CanExecute;
    bool CanExecute(EditorView& view) const override;
};
EDIT_ACTION(CommentLines, CommentActionBase)
EDIT_ACTION(UncommentLines, CommentActionBase)

/// An action for languages that can lay out their code.
class FormatActionBase : public TextChangeActionBase {
    CLASS(FormatActionBase, TextChangeActionBase)
public:
    using TextChangeActionBase::CanExecute;
    bool CanExecute(EditorView& view) const override;
};
EDIT_ACTION(FormatDocument, FormatActionBase)
EDIT_ACTION(FormatSelection, FormatActionBase)

}  // namespace veltramond::editor
