#pragma once

#include "veltramond/base/task.h"
#include "veltramond/editor/names.h"
#include "veltramond/text/lexing/tagging/collection_tagger.h"

#include <stop_token>
#include <vector>

namespace veltramond::editor {

class EditorSearchOptions;
class EditorView;

/// Marks the matches of what is searched in a view, and the part of the text that a search box is limited to. Only what
/// the user sees is searched, with a little around it, so that the length of the text does not matter. Part of its view.
class SearchResultHighlightTagger final : public text::CollectionTagger<text::IClassificationTag> {
    CLASS(SearchResultHighlightTagger, text::CollectionTagger<text::IClassificationTag>)
public:
    /// So many marks at most, unless there are more in view.
    static constexpr int32_t MaximumHighlightCount = 3000;

    explicit SearchResultHighlightTagger(EditorView& view);

    /// The view has other options, or another scope.
    void Refresh();

protected:
    void OnConstructed() override;
    void OnClosed() override;

private:
    struct Marks;
    struct Request;
    struct Range {
        text::TextSnapshotRange snapshotRange;
        Ref<text::IClassificationType> type;
    };

    void OnViewLayout();
    /// The text that the user sees, in order. Of a very long line it is a part.
    std::vector<text::TextRange> GetRangesInView();
    bool IsSearching() const;
    Request MakeRequest();
    base::Task<> MarkMatches();
    void UpdateTags(const std::vector<text::TextSnapshotRange>& matches);
    bool IsShown(const std::vector<Range>& ranges);

    EditorView& view;
    Ref<EditorSearchOptions> options;  // those that are marked
    std::stop_source cancellation;     // of the search that runs
    /// Where the marks are complete, or will be soon.
    std::vector<text::TextSnapshotRange> searchedRanges;
    std::vector<Subscription> subscriptions;
    Subscription optionsChanged;
};

}  // namespace veltramond::editor
