#pragma once

#include "veltramond/editor/editing/edit_action_base.h"
#include "veltramond/text/lexing/search/search_result.h"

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

/// From here on, the view searches for what is typed. Macros hold the searches that come of it.
class IncrementalSearchActionBase : public EditActionBase {
    CLASS(IncrementalSearchActionBase, EditActionBase)
public:
    bool CanRecordInMacro() const override { return false; }
};
EDIT_ACTION(IncrementalSearch, IncrementalSearchActionBase)
EDIT_ACTION(ReverseIncrementalSearch, IncrementalSearchActionBase)

/// A search that the user has made by other means than an action, as macros make it again.
class SearchAgainAction final : public EditActionBase {
    CLASS(SearchAgainAction, EditActionBase)
public:
    SearchAgainAction(text::SearchOperationType operation, Ref<const EditorSearchOptions> options, bool canFindCurrent)
        : operation(operation), options(std::move(options)), canFindCurrent(canFindCurrent) {}

    using EditActionBase::Execute;
    void Execute(EditorView& view) override;

private:
    text::SearchOperationType operation;
    Ref<const EditorSearchOptions> options;
    bool canFindCurrent;
};

}  // namespace veltramond::editor
