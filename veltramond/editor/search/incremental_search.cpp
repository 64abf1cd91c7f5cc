/*
 * Gathers typed characters into one find text and has the view's searcher look for it again after
 * each change. A session runs from Start to Stop: Start creates the options and subscribes to the
 * events that end it, and typing and Backspace then lead through SetFindText and Find to a search
 * in the background. Such a search can outlast its session, so the options object also serves as
 * the session's mark, and code that resumes compares its own reference with the current one.
 */
#include "veltramond/editor/search/incremental_search.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/search/editor_view_searcher.h"
#include "veltramond/editor/view/adornments/text_area_layer_stack.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/custom_cursors.h"

#include <algorithm>
#include <utility>

namespace veltramond::editor {

void IncrementalSearch::Start(EditorView& searchedView, bool searchUp) {
    bool isNew = view != &searchedView;
    if (isNew) {
        Stop();
        view = &searchedView;
        options = Make<EditorSearchOptions>();
        ListenToView();
    }
    options->SetSearchUp(searchUp);
    view->TextArea()->SetCursor(searchUp ? CustomCursors::IncrementalSearchBackward()
                                         : CustomCursors::IncrementalSearchForward());
    if (isNew) {
        corvanta.OnViewIsIncrementalSearchActiveChanged(*view);
    } else {
        // The options are kept for the same view, so the text typed so far is searched for again,
        // now past the match that is selected.
        Find(false);
    }
}

void IncrementalSearch::ListenToView() {
    auto stop = [this](auto&, auto&) { Stop(); };
    subscriptions.push_back(corvanta.ActiveViewChanged().Subscribe(stop));
    subscriptions.push_back(corvanta.DocumentTextChanged().Subscribe(stop));
    subscriptions.push_back(corvanta.DocumentChanged().Subscribe(stop));
    subscriptions.push_back(view->HasFocusChanged().Subscribe(stop));
    // Each match that is found changes the selection too. Without this distinction the first match
    // would end the search.
    subscriptions.push_back(view->SelectionChanged().Subscribe([this](auto&, const auto& arguments) {
        bool isBySearch = !arguments.CanResetSearchStartOffset();
        if (!isBySearch) Stop();
    }));
    if (corvanta.IsSearchResultHighlightingEnabled()) view->SetHighlightedResultSearchOptions(options);
}

void IncrementalSearch::Stop(bool cancels) {
    if (!view) return;
    auto former = platform::RefOf(*view);
    // The view is cleared before anything else is called, so a nested Stop returns at once and
    // listeners already see the search as inactive.
    EditorView& formerView = *std::exchange(view, nullptr);
    subscriptions.clear();
    if (cancels) formerView.Searcher().Cancel();
    formerView.TextArea()->SetCursor(nullptr);
    if (formerView.HighlightedResultSearchOptions() == options) formerView.SetHighlightedResultSearchOptions(nullptr);
    options.reset();
    ignoresTyping = false;
    corvanta.OnViewIsIncrementalSearchActiveChanged(formerView);
}

bool IncrementalSearch::ProcessKey(const EditorView& source, platform::VirtualKey key) {
    if (view != &source) return false;
    if (key == platform::VirtualKey::Escape) {
        EditorView& formerView = *view;
        Stop();
        formerView.Selection().Collapse();
        return true;
    }
    if (key == platform::VirtualKey::Enter || key == platform::VirtualKey::Tab) {
        // What was typed last may not be found yet.
        Stop(false);
        return true;
    }
    if (key != platform::VirtualKey::Back) return false;
    std::u16string text = options->FindText();
    // A character outside the basic plane takes two code units and must go as a whole: a letter
    // followed by an emoji has size 3 and shrinks to 1. An empty text stays empty.
    bool isPair = text.size() > 1 && base::IsLowSurrogate(text.back()) && base::IsHighSurrogate(text[text.size() - 2]);
    text.resize(text.size() - std::min<size_t>(text.size(), isPair ? 2 : 1));
    SetFindText(std::move(text));
    return true;
}

bool IncrementalSearch::ProcessTyping(const EditorView& source, std::u16string_view text) {
    if (view != &source) return false;
    if (ignoresTyping) return true;
    SetFindText(options->FindText() + std::u16string(text));
    return true;
}

void IncrementalSearch::SetFindText(std::u16string text) {
    // Whoever hears of it may end the search.
    auto changed = options;
    changed->SetFindText(std::move(text));
    // If a listener ended the search, options is null or belongs to a new session, and this text
    // must not start a search there.
    if (changed == options) Find(true);
}

// With true, a match may grow in place: when "ca" is selected and "t" is typed, "cat" can be found
// at the same position. Each call also lets typing count again, so Backspace leads out of a text
// without matches.
void IncrementalSearch::Find(bool canFindCurrent) {
    ignoresTyping = false;
    if (options->FindText().empty()) {
        view->Searcher().Cancel();
    } else {
        FindAsync(canFindCurrent).Forget();
    }
}

base::Task<> IncrementalSearch::FindAsync(bool canFindCurrent) {
    auto keepControl = platform::RefOf(corvanta);
    auto searched = options;
    auto found =
        co_await view->Searcher().SearchAsync(text::SearchOperationType::FindNextIncremental, *options, canFindCurrent);
    // A search that was given up yields nothing, and one from an ended session holds other
    // options. Neither may block typing.
    bool isNews = found && searched == options;
    if (isNews && found->results.IsEmpty()) ignoresTyping = corvanta.CanIncrementalSearchTrimUnmatchedFindText();
}

}  // namespace veltramond::editor
