/*
 * Finds and replaces text for one view, either while the caller waits or in the background. Both
 * ways lead through Search, which packs its input into a Request, lets Run call Find here or on
 * the thread pool, and then replaces, selects, scrolls and tells listeners. Find and FindInRanges
 * use nothing but the request and a stop token, so they can run beside the view. The members
 * running and cancellation belong to the latest search. A fixed scope remembers the searched
 * selection, because selecting a match would otherwise replace it.
 */
#include "veltramond/editor/search/editor_view_searcher.h"

#include "veltramond/base/errors.h"
#include "veltramond/editor/editing/macro_recording.h"
#include "veltramond/editor/editing/search_actions.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/popups/overlay_pane_collection.h"
#include "veltramond/editor/search/incremental_search.h"
#include "veltramond/editor/string_resources.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/platform/controls/message_dialog.h"
#include "veltramond/text/lexing/search/text_searcher.h"

#include <algorithm>
#include <chrono>
#include <utility>

namespace veltramond::editor {

using text::SearchResultSet;
using text::TextRange;
using text::TextSearcher;
using BatchOptions = EditorViewSelectionBatchOptions;

/// What to find, as a worker needs it.
struct EditorViewSearcher::Request {
    SearchOperationType operation;
    Ref<const EditorSearchOptions> options;
    // Whether a match that is selected already may be the answer.
    bool canFindCurrent;
    // The offsets and ranges in the request refer to this snapshot, not to the view's latest one.
    Ref<text::TextSnapshot> snapshot;
    // Has at least one entry, as GetScopeRanges falls back to the whole text.
    std::vector<TextRange> ranges;
    // As it was when the search began; HasMovedSince compares against it.
    text::TextPositionRange selection;
    int32_t startOffset;
};

// For programs

SearchResultSet EditorViewSearcher::FindNext(const EditorSearchOptions& options) {
    return SearchAtOnce(SearchOperationType::FindNext, options);
}

SearchResultSet EditorViewSearcher::FindCurrentOrNext(const EditorSearchOptions& options) {
    // The same operation as FindNext, but it starts at the near edge of the selection, so a
    // selected match is found again.
    return SearchAtOnce(SearchOperationType::FindNext, options, true);
}

SearchResultSet EditorViewSearcher::ReplaceNext(const EditorSearchOptions& options) {
    return SearchAtOnce(SearchOperationType::ReplaceNext, options);
}

SearchResultSet EditorViewSearcher::FindAll(const EditorSearchOptions& options) {
    return SearchAtOnce(SearchOperationType::FindAll, options);
}

SearchResultSet EditorViewSearcher::ReplaceAll(const EditorSearchOptions& options) {
    return SearchAtOnce(SearchOperationType::ReplaceAll, options);
}

SearchResultSet EditorViewSearcher::SearchAtOnce(SearchOperationType operation, const EditorSearchOptions& options,
                                                 bool canFindCurrent) {
    // Taken before the search, which may change the text; an abandoned search returns an empty
    // result for this snapshot.
    auto snapshot = view.CurrentSnapshot();
    auto copy = Make<EditorSearchOptions>(options);
    // At this pace Run returns a finished task, so Wait does not depend on the thread pool.
    auto found = Search(operation, copy, canFindCurrent, Pace::AtOnce).Wait();
    // Whoever heard of a replacement may have given up what comes next.
    return found ? std::move(*found) : SearchResultSet{operation, copy, text::SearchResultCollection(snapshot, 0)};
}

// For the user

base::Task<std::optional<SearchResultSet>> EditorViewSearcher::SearchAsync(SearchOperationType operation,
                                                                           const EditorSearchOptions& options,
                                                                           bool canFindCurrent) {
    // The next step of a macro builds on the selection this search leaves, so it cannot run beside
    // it. This pace also keeps Search from recording the step again.
    bool isInMacro = view.Corvanta().MacroRecording().IsRunningMacro();
    return Search(operation, Make<EditorSearchOptions>(options), canFindCurrent,
                  isInMacro ? Pace::AtOnce : Pace::InBackground);
}

base::Task<> EditorViewSearcher::SearchAndTell(SearchOperationType operation, Ref<const EditorSearchOptions> options) {
    // Keeps the view alive while the coroutine is suspended.
    auto keepView = platform::RefOf(view);
    std::u16string failure;
    try {
        co_await SearchAsync(operation, *options);
    } catch (const base::Exception& exception) {
        // Only stored here, because co_await is not allowed inside a catch block. The dialog
        // follows below.
        failure = exception.Message();
    }
    if (!failure.empty() && view.View()) co_await Make<platform::MessageDialog>(failure)->ShowAsync();
}

void EditorViewSearcher::FindNextIncremental(bool searchUp) {
    view.Activate();
    if (!view.HasFocus()) view.Focus(platform::FocusState::Programmatic);
    view.Corvanta().IncrementalSearch().Start(view, searchUp);
}

// The search itself

base::Task<std::optional<SearchResultSet>> EditorViewSearcher::Search(SearchOperationType operation,
                                                                      Ref<const EditorSearchOptions> options,
                                                                      bool canFindCurrent, Pace pace) {
    // The coroutine uses members after waiting and after calling listeners, and either may drop
    // the last other reference to the control or the view.
    auto keepControl = platform::RefOf(view.Corvanta());
    auto keepView = platform::RefOf(view);
    // A key that is held down asks again and again. The search that runs already is the answer to all of them.
    auto former = running.lock();
    // A search joins the running one only if operation, options and canFindCurrent are the same
    // and the selection has not moved. Searches made at once never join, since their callers need
    // a result.
    bool isAskedAgain = pace == Pace::InBackground && former && !cancellation.stop_requested() &&
                        former->operation == operation && *former->options == *options &&
                        former->canFindCurrent == canFindCurrent && !HasMovedSince(*former);
    if (isAskedAgain) co_return std::nullopt;
    // Otherwise this coroutine would hold the former request, with its snapshot, for as long as it
    // waits itself.
    former.reset();
    // Comes after the return above, so a held key does not fill the macro with repeats.
    if (pace == Pace::InBackground) view.RecordInMacro(*Make<SearchAgainAction>(operation, options, canFindCurrent));
    Cancel();
    // A stop request cannot be withdrawn, so the new search needs a new source; with the old one
    // it would be stopped before it began.
    cancellation = {};
    // Must happen before a match is selected, or the next search would look inside that match
    // alone. ReleaseScope then lets a later change of the selection lift the scope.
    if (options->Scope() == EditorSearchScope::Selection && !HasFixedScope()) {
        FixScope();
        ReleaseScope();
    }

    std::optional<SearchResultSet> replaced;
    // Comes before MakeRequest, because it changes text and selection. If the match at 4 to 6
    // becomes three characters long, 4 to 7 is selected, and the search forward starts at 7.
    if (operation == SearchOperationType::ReplaceNext) replaced = ReplaceSelectedMatch(*options);
    auto request = std::make_shared<const Request>(MakeRequest(operation, options, canFindCurrent));
    // A weak reference: it expires when this coroutine lets go of the request, which is how Cancel
    // knows that nothing runs any more.
    running = request;
    // Taken now, because a newer search puts another source into the member while this one waits.
    std::stop_token token = cancellation.get_token();
    SearchResultSet found = co_await Run(*request, token, pace);
    // Whoever cancelled or started a newer search does not want this result, so the selection
    // stays and no listener is told.
    if (token.stop_requested()) co_return std::nullopt;
    if (operation == SearchOperationType::ReplaceAll) {
        // The ranges found fit this very snapshot. Replacing them in a changed text would hit the
        // wrong characters, so the whole operation is given up before the first replacement.
        if (view.CurrentSnapshot() != request->snapshot) {
            throw base::InvalidOperationException(SR::GetString(SRName::ExTextChangedWhileSearching));
        }
        ReplaceFound(found);
        co_return Tell(std::move(found));
    }
    // The user has gone elsewhere in the meantime; selecting the match would pull the caret back.
    if (HasMovedSince(*request)) co_return std::nullopt;

    // The second half of ReplaceNext is an ordinary find, so the result is marked with the
    // operation that was asked for.
    found.operationType = operation;
    if (operation == SearchOperationType::FindAll) co_return Tell(std::move(found));
    if (!found.results.IsEmpty()) {
        Select(found.results[0].FindSnapshotRange());
        ScrollToSelection();
    } else if (options->Scope() == EditorSearchScope::Selection && !view.Selection().IsZeroLength()) {
        // Nothing more was found in the scope, so the selection the search began with is shown
        // again instead of the last match.
        SelectScope();
    }
    // Only now, since the code above takes results[0] for the next match. Listeners get the
    // replacement first and then the match that follows, and a last replacement does not look like
    // an empty result.
    if (replaced) found.results.Prepend(replaced->results);
    co_return Tell(std::move(found));
}

bool EditorViewSearcher::Cancel() {
    // Read before the stop request, which would make the answer false. A search that was stopped
    // already does not count as running.
    bool isRunning = !running.expired() && !cancellation.stop_requested();
    cancellation.request_stop();
    return isRunning;
}

SearchResultSet EditorViewSearcher::Tell(SearchResultSet results) {
    // Listeners hear of the results before the caller of the search gets them, and may change the
    // view or its document in doing so.
    view.Corvanta().OnViewSearch({view, results});
    return results;
}

EditorViewSearcher::Request EditorViewSearcher::MakeRequest(SearchOperationType operation,
                                                            Ref<const EditorSearchOptions> options, bool canFindCurrent) {
    auto& selection = view.Selection();
    // With 10 to 14 selected, a search forward starts at 14, or at 10 if the current match may be
    // found. A search upward starts at 10, or at 14 with the current match.
    bool startsAtFirst = options->SearchUp() != canFindCurrent;
    // Like the line above, this reads the options before they are moved into the request.
    auto ranges = GetScopeRanges(options->Scope());
    return {operation,
            std::move(options),
            canFindCurrent,
            view.CurrentSnapshot(),
            std::move(ranges),
            selection.PositionRange(),
            startsAtFirst ? selection.FirstOffset() : selection.LastOffset()};
}

base::Task<SearchResultSet> EditorViewSearcher::Run(const Request& request, const std::stop_token& token, Pace pace) {
    if (pace == Pace::AtOnce) return base::CompletedTask(Find(request, token));
    // The lambda has its own copies of request and token, so the worker does not depend on how
    // long the view or the coroutine lives.
    auto search = base::RunOnThreadPool([request, token] { return Find(request, token); });
    // Most matches are near: whoever presses a key then has them in the next frame.
    constexpr auto Patience = std::chrono::milliseconds(8);
    // Blocks this thread for 8 milliseconds at most. A longer search goes on in the pool, and
    // Search awaits the same task.
    search.Wait(Patience);
    return search;
}

bool EditorViewSearcher::HasMovedSince(const Request& request) const {
    const auto& snapshot = view.CurrentSnapshot();
    // Positions can be translated only between snapshots of one document, so this has to be asked
    // first.
    if (!snapshot->Version()->IsOfSameDocument(*request.snapshot->Version())) return true;
    // As the selection itself follows what others edit.
    auto expected = snapshot == request.snapshot
                        ? request.selection
                        : snapshot->TranslatePositionRange(request.selection, *request.snapshot,
                                                           text::TextRangeTrackingModes::NegativeWhenZeroLength);
    // An edit elsewhere is not a move: if three characters are inserted earlier in the line,
    // expected and actual position both shift by three.
    return view.Selection().PositionRange() != expected;
}

SearchResultSet EditorViewSearcher::Find(const Request& request, const std::stop_token& token) {
    bool findsAll =
        request.operation == SearchOperationType::FindAll || request.operation == SearchOperationType::ReplaceAll;
    // Replacing all starts by finding all. The text itself is changed later in ReplaceFound, away
    // from the worker.
    if (findsAll) return TextSearcher::FindAll(request.snapshot, *request.options, request.ranges, token);
    auto found = FindInRanges(request, token);
    // Whoever stands on an empty match, such as the start of a line, wants the one behind it.
    bool isStuck = !request.canFindCurrent && !found.results.IsEmpty() && request.selection.IsZeroLength() &&
                   found.results[0].FindSnapshotRange().TextRange() == TextRange(request.startOffset);
    if (!isStuck) return found;
    Request next = request;
    // If the caret is at 20 and the match found is the empty one at 20, the second search starts
    // at 21. An offset past the end does no harm, because FindInRanges clamps it into the range it
    // searches.
    ++next.startOffset;
    return FindInRanges(next, token);
}

SearchResultSet EditorViewSearcher::FindInRanges(const Request& request, const std::stop_token& token) {
    const auto& ranges = request.ranges;
    const auto& options = *request.options;
    auto find = [&](const TextRange& range, int32_t startOffset, bool canWrap) {
        // The caret may stand outside the scope. For the range 10 to 20, a start at 5 becomes 10
        // and one at 30 becomes 20.
        return TextSearcher::FindNext(request.snapshot, options, std::clamp(startOffset, range.startOffset, range.endOffset),
                                      canWrap, range, token);
    };
    auto count = static_cast<int>(ranges.size());
    // With a single range, TextSearcher can wrap by itself and the steps below are not needed.
    if (count == 1) return find(ranges[0], request.startOffset, true);

    // From the range where the search starts through all others, and back to it.
    bool isUp = options.SearchUp();
    // The first range that ends at or behind the start. This relies on ranges in ascending order.
    auto behind =
        std::ranges::find_if(ranges, [&](const TextRange& range) { return range.endOffset >= request.startOffset; });
    int first = static_cast<int>(behind - ranges.begin());
    // With ranges 10 to 20 and 30 to 40 and a start at 25, a search forward begins in the second
    // range, while one upward has to step back to the first. A start at 5 going upward gives -1,
    // which counts as wrapped below and leads to the last range.
    bool startsBetween = isUp && (first == count || ranges[first].startOffset > request.startOffset);
    if (startsBetween) --first;
    // Takes up to count + 1 steps: the last one returns to the first range, this time from its
    // edge, to cover the part that the start offset left out.
    for (int step = 0;; ++step) {
        int index = isUp ? first - step : first + step;
        bool hasWrapped = index < 0 || index >= count;
        // The index can go down to -1 - count. Adding 2 * count keeps it from being negative, as %
        // would then give a negative result.
        const TextRange& range = ranges[(index + 2 * count) % count];
        int32_t startOffset = step == 0 && !hasWrapped ? request.startOffset : isUp ? range.endOffset : range.startOffset;
        auto found = find(range, startOffset, false);
        // A stopped search leaves the loop with what it has; Search discards it by the same token.
        if (found.results.IsEmpty() && step < count && !token.stop_requested()) continue;
        // The single searches were told not to wrap, so they cannot know this.
        found.wrapped = hasWrapped;
        return found;
    }
}

// Replacing

std::optional<SearchResultSet> EditorViewSearcher::ReplaceSelectedMatch(const EditorSearchOptions& options) {
    auto& selection = view.Selection();
    // Without a selection nothing is replaced, and ReplaceNext just goes to the next match.
    if (selection.IsZeroLength()) return std::nullopt;
    TextRange selected = selection.TextRange().NormalizedTextRange();
    // Backwards from here, there is but one place where a match can begin.
    int32_t startOffset = selected.startOffset + 1;
    // A copy, so that turning the direction does not affect the search that follows.
    auto exact = Make<EditorSearchOptions>(options);
    exact->SetSearchUp(true);
    auto found = TextSearcher::FindNext(view.CurrentSnapshot(), *exact, startOffset, false, selected);
    // The match has to cover the selection exactly. If 10 to 15 is selected and the match is 10 to
    // 13, the text is left alone.
    if (found.results.IsEmpty() || found.results[0].FindSnapshotRange().TextRange() != selected) return std::nullopt;

    // Marks the change of selection as the searcher's own; otherwise ReleaseScope's handler would
    // lift the fixed scope in the middle of replacing.
    auto batch = selection.CreateBatch(BatchOptions::NoResetSearchStartOffset);
    auto replaced = TextSearcher::ReplaceNext(*view.Corvanta().Document(), Value(platform::RefOf(view)), *exact, startOffset,
                                              false, selected);
    if (replaced.results.IsEmpty()) return std::nullopt;
    const auto newText = replaced.results[0].ReplaceSnapshotRange();
    // The new text is selected, so that the following search starts beyond it and does not find a
    // match inside the replacement.
    if (!newText.IsDeleted()) Select(newText);
    return replaced;
}

void EditorViewSearcher::ReplaceFound(SearchResultSet& found) {
    auto& selection = view.Selection();
    auto batch = selection.CreateBatch(BatchOptions::NoScrollToCaret | BatchOptions::NoResetSearchStartOffset);
    // Captured before the edits and restored after them, both within the batch, so the user keeps
    // the selection and the view does not scroll along with the replacements.
    auto former = selection.CaptureState();
    TextSearcher::ReplaceFound(*view.Corvanta().Document(), Value(platform::RefOf(view)), found);
    former.Restore();
}

// What the user sees of it

void EditorViewSearcher::Select(const text::TextSnapshotRange& match) {
    // Whoever has heard of the search may have set another document.
    if (!match.Snapshot()->Version()->IsOfSameDocument(*view.CurrentSnapshot()->Version())) return;
    // The match may come from an older snapshot, so its offsets are brought up to date before they
    // are used.
    auto range = match.TranslateTo(view.CurrentSnapshot(), text::TextRangeTrackingModes::Default);
    if (const auto& outlining = view.Corvanta().Document()->OutliningManager()) {
        outlining->EnsureExpanded({range.Snapshot(), range.StartOffset()});
        // The last character counts, not the place behind it: for 10 to 14 that is 13. The maximum
        // keeps an empty match at 10 from asking for 9.
        outlining->EnsureExpanded({range.Snapshot(), std::max(range.StartOffset(), range.EndOffset() - 1)});
    }
    // Scrolling is left to ScrollToSelection, and the fixed scope survives the change.
    auto batch = view.Selection().CreateBatch(BatchOptions::NoScrollToCaret | BatchOptions::NoResetSearchStartOffset);
    view.Selection().SelectRange(range.TextRange(), SelectionModes::ContinuousStream);
}

void EditorViewSearcher::ScrollToSelection() {
    auto& selection = view.Selection();
    auto& scroller = view.Scroller();
    auto isInView = [&](const text::TextPosition& position) {
        auto line = view.GetViewLine(position);
        Rect character = line->GetCharacterBounds(position).rect;
        double left = view.ScrollState().horizontalAmount;
        return line->Visibility() == TextViewLineVisibility::FullyVisible && character.x >= left &&
               character.x <= left + view.TextAreaSize().width;
    };
    // Both ends are checked, as a long match may be visible in part. If both are in view, this
    // step leaves the text where it is.
    if (!isInView(selection.FirstPosition()) || !isInView(selection.LastPosition())) {
        // New lines are read from their start, if the match can be seen from there.
        scroller.ScrollByPixels(-view.ScrollState().horizontalAmount, 0);
        scroller.ScrollToCaret();
        // Comes after the caret, so that the start of the match has the last word on the position.
        scroller.EnsureVisible(selection.FirstPosition());
    }

    // What lies below a pane cannot be seen either. The text moves down, or to the left where it is at its start already.
    Size pane = view.OverlayPanes().Extent();
    // Tells how far the end of the match reaches under the pane at the top right. With a text area
    // 800 wide, not scrolled, and a pane of 300 by 40, the edge is at 500: an end at 560 with its
    // top at 10 gives 60, and with its top at 45 gives 0.
    auto coveredWidth = [&] {
        Rect end = view.GetCharacterBounds(selection.LastPosition()).rect;
        double edge = view.ScrollState().horizontalAmount + view.TextAreaSize().width - pane.width;
        return end.Top() < pane.height ? std::max(0.0, end.Right() - edge) : 0;
    };
    if (coveredWidth() == 0) return;
    // In that example this scrolls by 10 - 40 = -30, which puts the line right below the pane. At
    // the start of the text the view cannot scroll that far, so the width is measured again and,
    // if need be, scrolled sideways.
    scroller.ScrollByPixels(0, view.GetCharacterBounds(selection.LastPosition()).rect.Top() - pane.height);
    if (double width = coveredWidth(); width > 0) scroller.ScrollByPixels(width, 0);
}

// Where to search

void EditorViewSearcher::FixScope() {
    // Otherwise GetScopeRanges would return the old fixed ranges instead of those of the
    // selection.
    fixedScope.reset();
    std::vector<text::TextSnapshotRange> ranges;
    for (const TextRange& range : GetScopeRanges(EditorSearchScope::Selection))
        ranges.emplace_back(view.CurrentSnapshot(), range);
    // The state of the selection is kept beside the ranges, so that SelectScope can bring it back
    // later.
    SetScope(FixedScope{std::move(ranges), view.Selection().CaptureState()});
}

void EditorViewSearcher::ReleaseScope() {
    if (!fixedScope) return;
    // Until this is called, a fixed scope stays whatever the selection does. From here on a change
    // lifts it, except for those made with NoResetSearchStartOffset, such as selecting a match.
    selectionChanged = view.SelectionChanged().Subscribe([this](auto&, const auto& arguments) {
        if (arguments.CanResetSearchStartOffset()) SetScope(std::nullopt);
    });
}

void EditorViewSearcher::SetScope(std::optional<FixedScope> scope) {
    // A subscription made for the former scope must not lift the new one.
    selectionChanged = {};
    fixedScope = std::move(scope);
    auto marked = view.HighlightedResultSearchOptions();
    // The same options are set again on purpose: they have not changed, but the scope that the
    // highlighted results depend on has.
    if (marked && marked->Scope() == EditorSearchScope::Selection) view.SetHighlightedResultSearchOptions(marked);
}

bool EditorViewSearcher::HasFixedScope() const {
    // After a change of document the old ranges mean nothing, so the scope counts as absent. The
    // first range exists because FixScope takes its list from GetScopeRanges.
    return fixedScope && fixedScope->ranges[0].Snapshot()->Version()->IsOfSameDocument(*view.CurrentSnapshot()->Version());
}

std::vector<TextRange> EditorViewSearcher::GetScopeRanges(EditorSearchScope scope) {
    const auto& snapshot = view.CurrentSnapshot();
    std::vector<TextRange> ranges;
    if (scope == EditorSearchScope::Selection && HasFixedScope()) {
        for (auto& range : fixedScope->ranges) {
            // Writes the translated range back, so the next translation starts from this snapshot.
            // Both edges expand, so text inserted right at the border, such as a longer
            // replacement, still belongs to the scope.
            range = range.TranslateTo(snapshot, text::TextRangeTrackingModes::ExpandBothEdges);
            ranges.push_back(range.TextRange());
        }
    } else if (scope == EditorSearchScope::Selection) {
        for (const TextRange& range : view.Selection().GetTextRanges()) {
            // Carets without a selected range add nothing, and ranges selected backwards are
            // turned around, as the search needs start before end.
            if (!range.IsZeroLength()) ranges.push_back(range.NormalizedTextRange());
        }
    }
    // Without any selected text the whole document is searched. FindInRanges relies on this, since
    // it divides by the number of ranges.
    if (ranges.empty()) ranges.push_back(snapshot->TextRange());
    return ranges;
}

void EditorViewSearcher::SelectScope() {
    if (!HasFixedScope()) return;
    // Without the second option, restoring the selection would lift the very scope that is being
    // shown.
    auto batch = view.Selection().CreateBatch(BatchOptions::NoScrollToCaret | BatchOptions::NoResetSearchStartOffset);
    fixedScope->selection.Restore();
}

}  // namespace veltramond::editor
