#pragma once

#include "veltramond/base/task.h"
#include "veltramond/editor/search/editor_search_options.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/text/lexing/search/search_result.h"

#include <optional>
#include <stop_token>
#include <vector>

namespace veltramond::editor {

class EditorView;

/// A view has searched its text.
struct EditorViewSearchEventArgs {
    EditorView& view;
    const text::SearchResultSet& resultSet;
};

/// Finds and replaces text in a view, starting from what is selected there, and selects what it has found. Part of its view.
///
/// Each search ends with the control's ViewSearch event. A find text that is no expression, where it should be one, is an
/// InvalidRegexPatternException.
class EditorViewSearcher {
public:
    using SearchResultSet = text::SearchResultSet;
    using SearchOperationType = text::SearchOperationType;

    explicit EditorViewSearcher(EditorView& view) : view(view) {}
    EditorViewSearcher(const EditorViewSearcher&) = delete;
    ~EditorViewSearcher() { Cancel(); }

    // For programs: the search has ended when the call returns.
    SearchResultSet FindNext(const EditorSearchOptions& options);
    /// The match that is selected may be found again.
    SearchResultSet FindCurrentOrNext(const EditorSearchOptions& options);
    /// Replaces what is selected if that is a match, then finds the next one. The results tell of both.
    SearchResultSet ReplaceNext(const EditorSearchOptions& options);
    SearchResultSet FindAll(const EditorSearchOptions& options);
    SearchResultSet ReplaceAll(const EditorSearchOptions& options);

    // For the user: the window goes on while a long text is searched. A new search takes the place of the one before; so
    // does a caret that the user moves meanwhile, unless all matches are searched for. Escape ends a search. In a macro that
    // runs, it ends before the next action.
    /// Nothing when the search was given up.
    base::Task<std::optional<SearchResultSet>> SearchAsync(SearchOperationType operation, const EditorSearchOptions& options,
                                                           bool canFindCurrent = false);
    /// The same for a command: a text that cannot be searched for is told to the user.
    base::Task<> SearchAndTell(SearchOperationType operation, Ref<const EditorSearchOptions> options);
    /// Starts or continues a search for what the user types from now on.
    void FindNextIncremental(bool searchUp);
    /// Answers whether there was a search to end.
    bool Cancel();

    // Where to search
    /// From now on, the scope Selection means what is selected at this moment: finding changes the selection.
    void FixScope();
    /// The scope ends as soon as the user selects something else.
    void ReleaseScope();
    /// The parts of the view's text that a scope stands for, in order. Without a selection it is the whole text.
    std::vector<text::TextRange> GetScopeRanges(EditorSearchScope scope);

private:
    struct Request;
    struct FixedScope {
        std::vector<text::TextSnapshotRange> ranges;
        EditorViewSelectionState selection;
    };
    enum class Pace { AtOnce, InBackground };

    static SearchResultSet Find(const Request& request, const std::stop_token& token);
    static SearchResultSet FindInRanges(const Request& request, const std::stop_token& token);
    static base::Task<SearchResultSet> Run(const Request& request, const std::stop_token& token, Pace pace);

    base::Task<std::optional<SearchResultSet>> Search(SearchOperationType operation, Ref<const EditorSearchOptions> options,
                                                      bool canFindCurrent, Pace pace);
    SearchResultSet SearchAtOnce(SearchOperationType operation, const EditorSearchOptions& options,
                                 bool canFindCurrent = false);
    Request MakeRequest(SearchOperationType operation, Ref<const EditorSearchOptions> options, bool canFindCurrent);
    /// Whether the user has selected something else, or the view shows another document.
    bool HasMovedSince(const Request& request) const;
    std::optional<SearchResultSet> ReplaceSelectedMatch(const EditorSearchOptions& options);
    void ReplaceFound(SearchResultSet& found);
    void Select(const text::TextSnapshotRange& match);
    void ScrollToSelection();
    void SetScope(std::optional<FixedScope> scope);
    /// Whether there is one in the text that the view shows.
    bool HasFixedScope() const;
    void SelectScope();
    SearchResultSet Tell(SearchResultSet results);

    EditorView& view;
    std::optional<FixedScope> fixedScope;
    Subscription selectionChanged;  // while the scope is released
    std::stop_source cancellation;  // of the search that runs
    WeakRef<const Request> running;
};

}  // namespace veltramond::editor
