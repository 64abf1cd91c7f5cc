/*
 * Starts searches from the keyboard, with or without the search pane. The find text is taken from
 * the selection or the word at the caret and stored in the control's search options, which the
 * pane and the searches share. Finding again uses that stored text, while finding the selected
 * text replaces it first; both fall back to showing the pane when there is nothing to look for.
 * Incremental search goes directly to the view's searcher.
 */
#include "veltramond/editor/editing/search_actions.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/popups/overlay_pane_collection.h"
#include "veltramond/editor/search/editor_view_searcher.h"
#include "veltramond/editor/search/search_overlay_pane.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/text/lexing/regex/regex_parser.h"

#include <utility>

namespace veltramond::editor {

/// Whether the selection lies in one line, or is one with its line break.
static bool IsSingleLine(const EditorViewSelection& selection) {
    text::TextPosition first = selection.FirstPosition();
    text::TextPosition last = selection.LastPosition();
    return first.line == last.line || (first.line + 1 == last.line && last.character == 0);
}

/// What the user probably wants to find: none when there is no telling.
static std::u16string GetFindText(EditorView& view) {
    auto& selection = view.Selection();
    if (!IsSingleLine(selection)) return {};
    if (selection.IsZeroLength()) {
        std::u16string word = view.GetCurrentWordText();
        // A caret among blanks yields a word of white space only, which is no use as find text.
        return base::Trim(word).empty() ? std::u16string() : word;
    }
    // Asking for plain newlines means that a line selected with its break ends in exactly one
    // character to remove, whatever the document uses.
    std::u16string text =
        view.CurrentSnapshot()->GetSubstring(selection.TextRange().NormalizedTextRange(), text::LineTerminator::Newline);
    if (text.ends_with(u'\n')) text.pop_back();
    return text;
}

bool SearchActionBase::TakeFindText(EditorView& view) {
    auto options = view.Corvanta().SearchOptions();
    std::u16string text = GetFindText(view);
    // On false the options keep their earlier find text, and callers rely on true meaning that
    // there are options.
    if (!options || text.empty()) return false;
    // The text itself is meant, whatever it would be as an expression.
    bool isExpression = options->PatternProvider() == text::SearchPatternProviders::RegularExpression();
    if (isExpression) text = text::RegexHelper::Escape(text);
    options->SetFindText(std::move(text));
    return true;
}

static Ref<SearchOverlayPane> FindPane(EditorView& view) {
    // Null when there is no pane under that key or it is of another type.
    return base::As<SearchOverlayPane>(view.OverlayPanes().Find(OverlayPaneKeys::Search));
}

static void Search(EditorView& view, bool searchUp) {
    // The direction is set on a copy, so searching upwards once does not change the options that
    // the pane shows.
    auto options = Make<EditorSearchOptions>(*view.Corvanta().SearchOptions());
    options->SetSearchUp(searchUp);
    view.Searcher().SearchAndTell(text::SearchOperationType::FindNext, options).Forget();
}

void SearchActionBase::ShowSearchPane(EditorView& view, bool isReplaceVisible) {
    auto pane = FindPane(view);
    // While the box has the focus, what is selected is what it has found.
    bool isInPane = pane && !view.HasFocus();
    // Text typed into the pane is kept when the command is given from there.
    if (!isInPane) TakeFindText(view);
    // A control with a single line gets the find text but no pane.
    if (!view.Corvanta().IsMultiLine()) return;

    auto options = view.Corvanta().SearchOptions();
    auto& selection = view.Selection();
    if (options && !isInPane) {
        // No selection means the whole document, and one over several lines means searching within
        // it. A selection inside one line is taken as the text to find, so the scope stays as it
        // was.
        if (selection.IsZeroLength()) options->SetScope(EditorSearchScope::Document);
        if (!IsSingleLine(selection)) options->SetScope(EditorSearchScope::Selection);
    }
    if (pane) {
        // A pane that is already open is used again, so the mark left by an earlier search without
        // results has to be cleared.
        pane->ChangeValue(SearchViewBase::HasNoSearchResultsProperty(), false);
        pane->ChangeValue(SearchViewBase::IsReplaceVisibleProperty(), isReplaceVisible);
        if (options) pane->ChangeValue(SearchViewBase::SearchOptionsProperty(), options);
    } else {
        pane = view.OverlayPanes().AddSearch(isReplaceVisible);
    }
    if (isInPane) {
        // The pane is already active here, so only the focus moves back to its text box.
        pane->FocusFindWhatTextBox();
    } else {
        pane->Activate();
    }
}

void SearchActionBase::FindAgain(EditorView& view, bool searchUp) {
    auto options = view.Corvanta().SearchOptions();
    // Without options or find text there is nothing to repeat, so the user is asked for it in the
    // pane.
    if (!options || options->FindText().empty()) return ShowSearchPane(view, false);
    Search(view, searchUp);
}

void SearchActionBase::FindSelected(EditorView& view, bool searchUp) {
    // Must come first: it stores the text that Search copies below, and makes sure that the
    // options used without a check further down exist.
    if (!TakeFindText(view)) return ShowSearchPane(view, false);
    if (auto pane = FindPane(view)) {
        pane->ChangeValue(SearchViewBase::HasNoSearchResultsProperty(), false);
    } else if (view.Corvanta().HasSearchOverlayPaneKeyBindings()) {  // else the program has another place for it
        // A newly opened pane starts with the whole document, so a scope left from an earlier
        // search does not limit this one.
        view.Corvanta().SearchOptions()->SetScope(EditorSearchScope::Document);
        view.OverlayPanes().AddSearch(false);
    }
    Search(view, searchUp);
}

void FindAction::Execute(EditorView& view) {
    ShowSearchPane(view, false);
}

void ReplaceAction::Execute(EditorView& view) {
    ShowSearchPane(view, true);
}

void FindNextAction::Execute(EditorView& view) {
    FindAgain(view, false);
}

void FindPreviousAction::Execute(EditorView& view) {
    FindAgain(view, true);
}

void FindNextSelectedAction::Execute(EditorView& view) {
    FindSelected(view, false);
}

void FindPreviousSelectedAction::Execute(EditorView& view) {
    FindSelected(view, true);
}

static void SearchIncrementally(EditorView& view, bool searchUp) {
    // While the search pane is open, incremental search does nothing.
    bool hasSearchBox = view.OverlayPanes().Contains(OverlayPaneKeys::Search);
    if (!hasSearchBox) view.Searcher().FindNextIncremental(searchUp);
}

void IncrementalSearchAction::Execute(EditorView& view) {
    SearchIncrementally(view, false);
}

void ReverseIncrementalSearchAction::Execute(EditorView& view) {
    SearchIncrementally(view, true);
}

void SearchAgainAction::Execute(EditorView& view) {
    // Runs with the action's own options, which must be set by then, and not with those of the
    // control. The result is not waited for.
    view.Searcher().SearchAsync(operation, *options, canFindCurrent).Forget();
}

}  // namespace veltramond::editor
