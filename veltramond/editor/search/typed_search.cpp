/*
 * Searches again for each change of the typed text, from the place where the typing began and not
 * from the last match. Find first lets SelectStart bring back the original selection or remember a
 * new start, then waits for the searcher, and scrolls back if nothing is found. The shared Start
 * object holds that place together with the selection the last search left, and by comparing the
 * two SelectStart can tell whether the user has moved on.
 */
#include "veltramond/editor/search/typed_search.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"

#include <utility>
#include <vector>

namespace veltramond::editor {

// Shared, because an event handler may drop the member start while SelectStart or ScrollToStart
// still works with the object.
struct TypedSearch::Start {
    WeakRef<EditorView> view;
    EditorViewSelectionState selection;
    TextViewScrollState scrollState;
    /// What is selected since the last letter.
    text::TextSnapshotRange found;
    bool isSearching = false;
    std::vector<Subscription> subscriptions;
};

// An empty text also cancels a search that still runs, which could otherwise select a match for
// letters already deleted. A search that fails scrolls back as one without matches does, and the
// exception then goes on to the caller.
base::Task<std::optional<text::SearchResultSet>> TypedSearch::Find(EditorView& view, const EditorSearchOptions& options) {
    auto keepView = platform::RefOf(view);
    SelectStart(view);
    if (options.FindText().empty()) {
        view.Searcher().Cancel();
        ScrollToStart();
        co_return std::nullopt;
    }
    try {
        auto found = co_await view.Searcher().SearchAsync(text::SearchOperationType::FindNext, options, true);
        if (found && found->results.IsEmpty()) ScrollToStart();
        co_return found;
    } catch (const base::Exception&) {
        ScrollToStart();
        throw;
    }
}

void TypedSearch::SelectStart(EditorView& view) {
    auto& selection = view.Selection();
    // Whoever hears of the selection may give the view the focus, which ends the typing.
    auto current = start;
    // Say the caret is at 100 and "a" selects 120 to 121. For "ab" the selection is still that
    // match, so the caret goes back to 100 and the search starts there. Had the user gone on to a
    // match at 300 meanwhile, the selection would differ from found, and 300 would become the new
    // start.
    if (current && current->view.lock().get() == &view && current->found == selection.SnapshotRange()) {
        using Options = EditorViewSelectionBatchOptions;
        // Restoring is just a step before the next search, so it must neither scroll the view nor
        // move the place where searching starts. The batch ends with this block, before the
        // selection is read below.
        auto batch = selection.CreateBatch(Options::NoScrollToCaret | Options::NoResetSearchStartOffset);
        current->selection.Restore();
    } else {
        current = start = std::make_shared<Start>(std::static_pointer_cast<EditorView>(platform::RefOf(view)),
                                                  selection.CaptureState(), view.ScrollState());
        // Once the view has the focus, the user works in the text. The next letter typed in the
        // box then begins from wherever the selection is.
        current->subscriptions.push_back(view.HasFocusChanged().Subscribe([this, &view](auto&, auto&&) {
            if (view.HasFocus()) start = nullptr;
        }));
        current->subscriptions.push_back(
            view.Corvanta().ViewSearch().Subscribe([begun = current.get()](auto&, auto& arguments) {
                // Just the first search after each call of Find records its match. Later ones,
                // such as finding the next match, leave found as it is, and that is how
                // SelectStart notices them. The plain pointer is enough because the object owns
                // this subscription, while a shared one would keep it alive for ever.
                if (std::exchange(begun->isSearching, false)) begun->found = arguments.view.Selection().SnapshotRange();
            }));
    }
    // If the search finds nothing, the selection stays as it is now and still equals found, so the
    // next letter goes on from the same start.
    current->found = selection.SnapshotRange();
    current->isSearching = true;
}

void TypedSearch::ScrollToStart() {
    // The start may be gone after the wait for the search, if the view got the focus in between,
    // and the view itself may be gone as well. In both cases the scroll position is left alone.
    auto current = start;
    auto view = current ? current->view.lock() : nullptr;
    if (view) view->Scroller().ScrollTo(current->scrollState);
}

}  // namespace veltramond::editor
