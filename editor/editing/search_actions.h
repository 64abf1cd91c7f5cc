#pragma once

#include "editor/editing/edit_action_base.h"

namespace veltramond::editor {

class EditorSearchOptions;

/// Something that the user can also do while a search box has the focus.
class SearchActionBase : public EditActionBase {
    CLASS(SearchActionBase, EditActionBase)
public:
    using EditActionBase::Execute;

    /// Makes the selected text, or the word at the caret, what is searched for. Answers whether there is one.
    static bool TakeFindText(EditorView& view);

protected:
    /// Opens the search box of the view, or changes the one that is there.
    static void ShowSearchPane(EditorView& view, bool isReplaceVisible);
    /// Searches again for what was searched for last; without that, opens the search box.
    static void FindAgain(EditorView& view, bool searchUp);
    /// Searches for the selected text, or for the word at the caret.
    static void FindSelected(EditorView& view, bool searchUp);
};

EDIT_ACTION(Find, SearchActionBase)
EDIT_ACTION(FindNext, SearchActionBase)
EDIT_ACTION(FindNextSelected, SearchActionBase)
EDIT_ACTION(FindPrevious, SearchActionBase)
EDIT_ACTION(FindPreviousSelected, SearchActionBase)
EDIT_ACTION(Replace, SearchActionBase)

/// From here on, the view searches for what is typed.
EDIT_ACTION(IncrementalSearch, EditActionBase)
EDIT_ACTION(ReverseIncrementalSearch, EditActionBase)

}  // namespace veltramond::editor
