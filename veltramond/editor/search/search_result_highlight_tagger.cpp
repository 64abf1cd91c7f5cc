/*
 * Finds the matches of a view's highlighted search in and near the visible text and turns them
 * into classification tags. A change of options, scope or document, or a layout that shows text
 * not yet searched, leads to MarkMatches. That packs a Request on the calling side, lets a pool
 * thread run Request::Find, and hands the Marks to UpdateTags. The member searchedRanges tells
 * which text needs no new search, and the stop source makes sure that an overtaken search changes
 * nothing.
 */
#include "veltramond/editor/search/search_result_highlight_tagger.h"

#include "veltramond/base/errors.h"
#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/popups/overlay_pane_collection.h"
#include "veltramond/editor/search/editor_view_searcher.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/text/lexing/search/text_searcher.h"

#include <algorithm>
#include <limits>
#include <set>
#include <utility>

namespace veltramond::editor {

using text::TextRange;
using text::TextSnapshotRange;

/// So many characters around the view are searched as well: scrolling a little finds its marks there.
static constexpr int32_t Surroundings = 10'000;

// The base class begins with the document that the view has now. OnConstructed sees to it that a
// later one replaces it.
SearchResultHighlightTagger::SearchResultHighlightTagger(EditorView& view)
    : CollectionTagger(std::u16string(text::TaggerKeys::FindMatchHighlight),
                       {text::Ordering(std::u16string(text::TaggerKeys::Token), text::OrderPlacement::Before),
                        text::Ordering(std::u16string(text::TaggerKeys::BookmarkIndicator), text::OrderPlacement::Before)},
                       view.Corvanta().Document(), false),
      view(view) {}

void SearchResultHighlightTagger::OnConstructed() {
    CollectionTagger::OnConstructed();
    subscriptions.push_back(view.TextAreaLayout().Subscribe([this](auto&, auto&) { OnViewLayout(); }));
    // The tagger has to move to the new document before Refresh, because the request and the tags
    // are made from the view's current snapshot, which belongs to that document by then.
    subscriptions.push_back(view.Corvanta().DocumentChanged().Subscribe([this](Corvanta& corvanta, auto&) {
        ChangeDocument(corvanta.Document());
        Refresh();
    }));
    subscriptions.push_back(view.Closed().Subscribe([this](auto&, auto&) { Close(); }));
}

// A search may still be running here. The stop request makes MarkMatches return after its wait
// without touching the tags, and dropping the subscriptions ends the callbacks that hold a plain
// pointer to this object.
void SearchResultHighlightTagger::OnClosed() {
    cancellation.request_stop();
    subscriptions.clear();
    optionsChanged = {};
}

void SearchResultHighlightTagger::Refresh() {
    auto newOptions = view.HighlightedResultSearchOptions();
    // The exchange stores the new options and compares the old ones with them, so that the
    // subscription is renewed just when the object is another one. A changed property of the same
    // object comes in through that subscription.
    if (std::exchange(options, newOptions) != newOptions) {
        optionsChanged = {};
        if (options) {
            optionsChanged = options->PropertyChanged().Subscribe([this](auto&, const auto& change) {
                // None of these changes which text matches: MakeRequest puts its own value in
                // place of MaximumResultCount, and the marks are the same for either direction and
                // any replacement.
                static const std::set<std::u16string_view> others = {u"MaximumResultCount", u"ReplaceText", u"SearchUp"};
                if (!others.contains(change.propertyName)) Refresh();
            });
        }
    }
    if (IsSearching()) return MarkMatches().Forget();
    // With nothing to look for, a search that still runs must not bring its marks back after they
    // are removed. UpdateTags may still mark the scope.
    cancellation.request_stop();
    UpdateTags({});
}

bool SearchResultHighlightTagger::IsSearching() const {
    return options && !options->FindText().empty();
}

void SearchResultHighlightTagger::OnViewLayout() {
    // A view lays out its next document before anybody hears of that.
    bool isOfDocument = Document() == view.Corvanta().Document();
    // A request made now would take its snapshot from the new document while the tags still belong
    // to the old one. The DocumentChanged handler starts the search once both agree.
    if (!isOfDocument || !IsSearching()) return;
    auto isSearched = [&](const TextRange& range) {
        return std::ranges::any_of(searchedRanges, [&](const TextSnapshotRange& searched) {
            // Each visible range must lie within one searched range of the very same snapshot. An
            // edit gives the view another snapshot, so after it no range counts as searched and
            // the next layout searches again.
            return searched.Snapshot() == view.CurrentSnapshot() && searched.TextRange().Contains(range);
        });
    };
    if (!std::ranges::all_of(GetRangesInView(), isSearched)) MarkMatches().Forget();
}

// Adjoining lines are joined, since their ranges include the line terminator: lines at 0 to 20 and
// 20 to 45 become one range from 0 to 45. Text that is not shown between two lines leaves a gap
// and so begins a new range.
std::vector<TextRange> SearchResultHighlightTagger::GetRangesInView() {
    double left = view.ScrollState().horizontalAmount;
    double right = left + view.TextAreaSize().width;
    std::vector<TextRange> ranges;
    for (const auto& line : view.VisibleViewLines()) {
        TextRange range = line->TextRangeIncludingLineTerminator();
        // A line of more than 10,000 characters counts just from the left to the right edge of the
        // text area, or else one huge line would be searched whole. The offsets are put in order
        // because the left edge can have the greater one where text runs from right to left.
        if (range.Length() > Surroundings) {
            auto offsetAt = [&](double x) {
                return line->CharacterIndexToOffset(line->LocationToCharacterIndex(x, LocationToPositionAlgorithm::BestFit));
            };
            range = TextRange(offsetAt(left), offsetAt(right)).NormalizedTextRange();
        }
        bool continuesLast = !ranges.empty() && range.startOffset <= ranges.back().endOffset;
        if (continuesLast) {
            ranges.back().endOffset = std::max(ranges.back().endOffset, range.endOffset);
        } else {
            ranges.push_back(range);
        }
    }
    return ranges;
}

struct SearchResultHighlightTagger::Marks {
    std::vector<TextSnapshotRange> matches;
    /// Where they are complete.
    std::vector<TextSnapshotRange> searchedRanges;
};

/// What is to be marked, as a worker needs it.
struct SearchResultHighlightTagger::Request {
    /// Some text that the user sees, and what is searched of the text around it.
    struct Place {
        TextRange inView;
        TextRange around;
        std::vector<TextRange> parts;
    };
    Ref<text::TextSnapshot> snapshot;
    Ref<const EditorSearchOptions> options;
    std::vector<Place> places;

    // Runs on a pool thread and therefore touches nothing but the request's own snapshot, options
    // and places. Each place yields one searched range, even if it has no parts or no matches.
    Marks Find(const std::stop_token& token) const {
        Marks marks;
        for (const Place& place : places) {
            TextRange searched = place.around;
            try {
                // The variable searched starts as the whole surroundings, and FindIn narrows it
                // where it leaves matches out.
                for (const TextRange& part : place.parts) FindIn(part, place.inView, token, marks.matches, searched);
            } catch (const base::Exception&) {
                // An expression that is still being typed matches nothing.
                marks.matches.clear();
            }
            // This also happens after an exception, so that a layout does not start the same vain
            // search over and over.
            marks.searchedRanges.emplace_back(snapshot, searched);
        }
        return marks;
    }

private:
    /// Of too many matches, those in view count, then those behind them. What is left out was not searched.
    void FindIn(const TextRange& part, const TextRange& inView, const std::stop_token& token,
                std::vector<TextSnapshotRange>& matches, TextRange& searched) const {
        auto found = text::TextSearcher::FindAll(snapshot, *options, part, token);
        auto rangeOf = [&](int32_t index) { return found.results[index].FindSnapshotRange().TextRange(); };
        int32_t count = found.results.Count();
        // Matches in view are kept beyond the limit, so there may already be more than 3000 of
        // them. Without the lower bound of zero the room would become negative.
        int32_t room = std::max(0, MaximumHighlightCount - static_cast<int32_t>(matches.size()));
        // Suppose 5000 matches, room for 3000, and 1200 matches that end before the view. Then
        // first stops at 1200 and last becomes 4200, and goes further only if matches in view
        // remain. With 2500 before the view, first stops at 2000, since the remaining 3000 fit.
        int32_t first = 0;
        while (count - first > room && rangeOf(first).endOffset <= inView.startOffset) ++first;
        int32_t last = std::min(count, first + room);
        while (last < count && rangeOf(last).startOffset < inView.endOffset) ++last;
        // The searched range shrinks to what lies between the matches left out. In the example it
        // begins at the end of match 1199 and ends at the start of match 4200, so scrolling past
        // either edge starts a new search.
        if (first > 0) searched.startOffset = rangeOf(first - 1).endOffset;
        if (last < count) searched.endOffset = std::min(searched.endOffset, rangeOf(last).startOffset);
        for (; first < last; ++first) {
            TextRange match = rangeOf(first);
            // What lies around two long lines may be the same text.
            bool isNew = matches.empty() || match.startOffset >= matches.back().EndOffset();
            if (isNew) matches.emplace_back(snapshot, match);
        }
    }
};

// Gathers on the caller's side whatever needs the view, so that the worker does not have to ask
// it.
SearchResultHighlightTagger::Request SearchResultHighlightTagger::MakeRequest() {
    // The worker gets a copy because the user can edit the original meanwhile. The copy has no
    // practical limit on results: FindIn must know all matches to choose those near the view.
    auto all = Make<EditorSearchOptions>(*options);
    all->SetMaximumResultCount(std::numeric_limits<int32_t>::max());
    Request request{view.CurrentSnapshot(), all, {}};
    auto scope = view.Searcher().GetScopeRanges(options->Scope());
    searchedRanges.clear();
    for (const TextRange& inView : GetRangesInView()) {
        // For a view of 4000 to 9000 in a text of 12,000 characters the surroundings are 0 to
        // 12,000, as both ends are cut at the text's limits.
        TextRange around(std::max(0, inView.startOffset - Surroundings),
                         std::min(request.snapshot->Length(), inView.endOffset + Surroundings));
        // The visible text counts as searched from now on, so that layouts during the search do
        // not cancel it and start it again. MarkMatches replaces this with what was really
        // covered.
        searchedRanges.emplace_back(request.snapshot, TextRange::Intersect(inView, around));
        auto& place = request.places.emplace_back(inView, around);
        for (const TextRange& range : scope) {
            TextRange part = TextRange::Intersect(range, around);
            // A scope range that misses the surroundings, or merely touches them, adds no part. A
            // place without parts stays in the request and finds nothing.
            if (!part.IsDeleted() && !part.IsZeroLength()) place.parts.push_back(part);
        }
    }
    return request;
}

base::Task<> SearchResultHighlightTagger::MarkMatches() {
    // The coroutine goes on after the search with members of the tagger and its view, so it holds
    // the control and the view until then.
    auto keepControl = platform::RefOf(view.Corvanta());
    auto keepView = platform::RefOf(view);
    // Each search has a stop source of its own. The old token stays stopped after the source is
    // replaced, so the earlier search can tell that it was overtaken.
    cancellation.request_stop();
    cancellation = {};
    std::stop_token token = cancellation.get_token();
    auto request = std::make_shared<const Request>(MakeRequest());
    auto search = base::RunOnThreadPool([request, token] { return request->Find(token); });
    auto marks = co_await search;
    // Both the searched ranges and the tags belong to the newest search. Without this test a slow
    // older one could overwrite them with matches for other options or an older snapshot.
    if (token.stop_requested()) co_return;
    searchedRanges = std::move(marks.searchedRanges);
    UpdateTags(marks.matches);
}

void SearchResultHighlightTagger::UpdateTags(const std::vector<TextSnapshotRange>& matches) {
    DisplayItemClassificationTypeProvider types(view.HighlightingStyleRegistry());
    std::vector<Range> ranges;
    // The scope is marked just while the search pane is open, and a scope range that covers the
    // whole text is not marked.
    if (options && view.OverlayPanes().Contains(OverlayPaneKeys::Search)) {
        const auto& snapshot = view.CurrentSnapshot();
        for (const TextRange& range : view.Searcher().GetScopeRanges(options->Scope())) {
            if (range != snapshot->TextRange()) ranges.push_back({{snapshot, range}, types.FindScopeHighlight()});
        }
    }
    for (const auto& match : matches) {
        // An expression can match an empty place, which has nothing to colour.
        if (match.Length() > 0) ranges.push_back({match, types.FindMatchHighlight()});
    }
    // Scrolling often finds the marks that are there already. Leaving them alone avoids removing
    // and adding equal tags.
    if (IsShown(ranges)) return;

    auto batch = CreateBatch();
    Clear();
    for (const auto& [snapshotRange, type] : ranges) Add(snapshotRange, Make<text::ClassificationTag>(type));
}

// Walks the present tags and the wanted ranges side by side. A different order counts as a
// difference too, which costs no more than building the tags again.
bool SearchResultHighlightTagger::IsShown(const std::vector<Range>& ranges) {
    auto expected = ranges.begin();
    int32_t count = 0;
    auto isNext = [&](const text::TagSnapshotRange<text::IClassificationTag>& shown) {
        ++count;
        return expected != ranges.end() && shown.snapshotRange == expected->snapshotRange &&
               shown.tag->ClassificationType() == (expected++)->type;
    };
    text::TagRequest request{text::NormalizedTextSnapshotRangeCollection(view.CurrentSnapshot()->SnapshotRange())};
    // GetTags has to run first, since it moves expected and count forward. The second test finds
    // wanted ranges that are not shown yet, the third finds tags that the request for the current
    // snapshot did not deliver.
    return GetTags(request, isNext) && expected == ranges.end() && count == Count();
}

}  // namespace veltramond::editor
