#pragma once

#include "veltramond/editor/search/editor_view_searcher.h"
#include "veltramond/editor/view/text_view_scroll_state.h"

#include <memory>

namespace veltramond::editor {

/// Finds in a view what somebody types into a search box. Each letter is looked for from where the view was when the typing
/// began, and what is not found leads back to it. Whoever goes on from a match, or chooses something else, begins anew
/// there.
class TypedSearch {
public:
    /// Nothing when there is nothing to find, or when the search was given up. Whoever asks keeps this alive meanwhile.
    base::Task<std::optional<text::SearchResultSet>> Find(EditorView& view, const EditorSearchOptions& options);

private:
    struct Start;
    void SelectStart(EditorView& view);
    void ScrollToStart();

    std::shared_ptr<Start> start;
};

}  // namespace veltramond::editor
