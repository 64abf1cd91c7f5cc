/*
 * Both actions work on the history of the document, not on one of the view. Each Execute asks its
 * own CanExecute first, so calling it directly does nothing when the base class refuses or the
 * history is exhausted.
 */
#include "veltramond/editor/editing/undo_actions.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/text/model/undo_history.h"

namespace veltramond::editor {

bool UndoAction::CanExecute(EditorView& view) const {
    return TextChangeActionBase::CanExecute(view) && view.Corvanta().Document()->UndoHistory().CanUndo();
}

void UndoAction::Execute(EditorView& view) {
    if (CanExecute(view)) view.Corvanta().Document()->UndoHistory().Undo();
}

bool RedoAction::CanExecute(EditorView& view) const {
    return TextChangeActionBase::CanExecute(view) && view.Corvanta().Document()->UndoHistory().CanRedo();
}

void RedoAction::Execute(EditorView& view) {
    if (CanExecute(view)) view.Corvanta().Document()->UndoHistory().Redo();
}

}  // namespace veltramond::editor
