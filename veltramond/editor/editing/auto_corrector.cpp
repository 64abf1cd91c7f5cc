/*
 * Corrects typed text once the caret has left its line, so that nobody is interrupted in the
 * middle of a word. A change made in the view is either remembered with the document, while a
 * caret is still on its line, or corrected at once. When the selection moves, the remembered
 * ranges are sorted the same way. Both paths end in AutoCorrectLines, which widens the ranges to
 * whole lines and passes them to AutoCorrectAll. AutoCaseCorrector has its own version of that
 * last step, which replaces wrongly cased tokens in a single text change.
 */
#include "veltramond/editor/editing/auto_corrector.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/text/model/normalized_text_snapshot_range_collection.h"
#include "veltramond/text/model/text_snapshot_reader.h"
#include "veltramond/text/model/text_version_range.h"

#include <algorithm>
#include <numeric>
#include <set>
#include <utility>
#include <vector>

namespace veltramond::editor {

using text::TextChangeTypes;
using text::TextSnapshotRange;

/// What was typed into lines that a caret has not left since. The document keeps it.
class AutoCorrectorBase::UnfinishedText final : public Object {
    CLASS(UnfinishedText, Object)
public:
    // Each range is tied to the version of the text it was made in, so later edits need no upkeep
    // here; it is translated when the selection moves.
    std::vector<text::TextVersionRange> ranges;
};

// Views that share a document share this list too.
Ref<AutoCorrectorBase::UnfinishedText> AutoCorrectorBase::UnfinishedTextOf(text::CodeDocument& document) {
    return document.Properties().GetOrCreateSingleton(u"UnfinishedText", [] { return Make<UnfinishedText>(); });
}

// After a change

/// Text that takes the place of all there was, such as a file that is read.
static bool IsNewText(const text::TextChange& change) {
    return !change.Operations().empty() && change.Operations().back().IsProgrammaticTextReplacement();
}

static bool IsEditInView(const text::TextChange* change, const Ref<EditorView>& view) {
    // Corrections are left out by their type, or the corrector would take its own changes for
    // typing. Undo and redo are left out because correcting their text would alter what the user
    // has just brought back.
    return change && !change->IsUndo() && !change->IsRedo() && !IsNewText(*change) &&
           change->Type() != TextChangeTypes::AutoCorrect && change->Source() == Value(view);
}

/// The lines that typed text goes into, from the first to the last.
static std::vector<int32_t> GetCaretLines(const text::ITextPositionRangeCollection& ranges) {
    if (ranges.IsBlock()) {
        std::vector<int32_t> lines(static_cast<size_t>(ranges.Primary().Lines()));
        std::iota(lines.begin(), lines.end(), ranges.Primary().FirstPosition().line);
        return lines;
    }
    std::vector<int32_t> lines;
    for (int32_t i = 0; i < ranges.Count(); ++i) {
        int32_t line = ranges[i].endPosition.line;
        // Comparing with the last entry is enough to drop duplicates, as long as the ranges come
        // in text order.
        if (lines.empty() || lines.back() != line) lines.push_back(line);
    }
    return lines;
}

/// What each operation has inserted.
static std::vector<TextSnapshotRange> GetChangedRanges(const EditorSnapshotChangedEventArgs& arguments) {
    const auto& operations = arguments.textChange->Operations();
    // In ascending order no later operation shifts an earlier one, so the offsets of each hold in
    // the new snapshot: two letters inserted at 5 and then two at 12 are found at 5 to 7 and 12 to
    // 14. In another order they could be off, and one range around all the changes is used
    // instead.
    if (!std::ranges::is_sorted(operations, {}, &text::TextChangeOperation::StartOffset))
        return {arguments.ChangedSnapshotRange()};
    std::vector<TextSnapshotRange> changed;
    for (const auto& operation : operations)
        changed.emplace_back(arguments.newSnapshot, operation.StartOffset(), operation.InsertionEndOffset());
    return changed;
}

// This has to happen ahead of the change. Afterwards a move of the caret could already have sent
// the remembered ranges to be corrected.
void AutoCorrectorBase::NotifyDocumentTextChanging(Corvanta& corvanta, EditorSnapshotChangingEventArgs& arguments) {
    // The caret may leave its line with the change. To correct text that comes back would end what can be redone.
    const text::TextChange& change = *arguments.textChange;
    if (change.IsUndo() || change.IsRedo() || IsNewText(change)) UnfinishedTextOf(*corvanta.Document())->ranges.clear();
}

void AutoCorrectorBase::NotifyDocumentTextChanged(Corvanta& corvanta, EditorSnapshotChangedEventArgs& arguments) {
    auto view = corvanta.ActiveView();
    if (!corvanta.IsAutoCorrectEnabled() || !IsEditInView(arguments.textChange.get(), view)) return;
    auto& document = *corvanta.Document();
    const auto caretLines = GetCaretLines(view->Selection().Ranges());
    auto unfinished = UnfinishedTextOf(document);
    std::vector<TextSnapshotRange> finished;
    for (const auto& changed : GetChangedRanges(arguments)) {
        // The document may have moved on since the snapshot of this event, and the caret lines
        // belong to its present state.
        auto range = changed.TranslateTo(document.CurrentSnapshot(), text::TextRangeTrackingModes::Default);
        int32_t line = range.StartLine().Index();
        // A letter typed on the caret's line has to wait. A line break makes the range span two
        // lines, so both are corrected at once, as are inserted lines that no caret is on.
        if (line == range.EndLine().Index() && std::ranges::binary_search(caretLines, line)) {
            unfinished->ranges.push_back(*range.ToVersionRange(text::TextRangeTrackingModes::Default));
        } else {
            finished.push_back(std::move(range));
        }
    }
    // Only after the loop, since corrections change the text that the line numbers above refer to.
    AutoCorrectLines(std::move(finished));
}

void AutoCorrectorBase::AutoCorrectLines(std::vector<TextSnapshotRange> ranges) {
    // With their line ends, lines that follow each other touch, and become one range.
    for (auto& range : ranges)
        range = {range.Snapshot(), range.StartLine().StartOffset(), range.EndLine().EndOffsetIncludingLineTerminator()};
    std::vector<TextSnapshotRange> lines;
    for (const auto& range : text::NormalizedTextSnapshotRangeCollection(std::move(ranges))) {
        // The line end was needed for merging only and is taken off again: `ab\ncd\n` merges to 0
        // to 6 and becomes 0 to 5. The last line of the text may have none, and the test of the
        // length keeps an empty text from being read at -1.
        bool endsWithLine = range.Length() > 0 && (*range.Snapshot())[range.EndOffset() - 1] == u'\n';
        lines.emplace_back(range.Snapshot(), range.StartOffset(), range.EndOffset() - endsWithLine);
    }
    // AutoCaseCorrector takes the first range without asking, so an empty list must not get
    // through.
    if (!lines.empty()) AutoCorrectAll(lines);
}

void AutoCorrectorBase::AutoCorrectAll(const std::vector<TextSnapshotRange>& snapshotRanges) {
    // Each correction may change the text, so a range is translated only when its turn comes.
    for (const auto& range : snapshotRanges)
        AutoCorrect(
            range.TranslateTo(range.Snapshot()->Document()->CurrentSnapshot(), text::TextRangeTrackingModes::Default));
}

// After a move of the caret

void AutoCorrectorBase::NotifySelectionChanged(EditorView& view, const EditorViewSelectionEventArgs&) {
    auto& document = *view.Corvanta().Document();
    // Leaving here keeps the remembered ranges for a later move.
    if (!view.Corvanta().IsAutoCorrectEnabled() || !view.IsActive()) return;
    auto unfinished = UnfinishedTextOf(document);
    const auto caretLines = GetCaretLines(view.Selection().Ranges());
    std::set<int32_t> lines;
    std::vector<TextSnapshotRange> finished;
    // The list is emptied first and refilled with what still has to wait; adding to it while
    // walking through it would invalidate the loop.
    for (auto& typed : std::exchange(unfinished->ranges, {})) {
        TextSnapshotRange range = typed.Translate(document.CurrentSnapshot());
        int32_t line = range.StartLine().Index();
        if (!lines.insert(line).second) continue;
        std::ranges::binary_search(caretLines, line) ? unfinished->ranges.push_back(typed)
                                                     : finished.push_back(std::move(range));
    }
    AutoCorrectLines(std::move(finished));
}

// Letter case

void AutoCaseCorrector::AutoCorrectAll(const std::vector<TextSnapshotRange>& snapshotRanges) {
    // The ranges must share one snapshot and come in ascending order. The reader walks this
    // snapshot to the end before anything is applied, so the token offsets stay valid.
    const auto& snapshot = snapshotRanges.front().Snapshot();
    text::TextSnapshotReader reader(snapshot, snapshotRanges.front().StartOffset());
    reader.Options().primaryScanDirection = text::TextScanDirection::Forward;
    auto change =
        snapshot->CreateTextChange(TextChangeTypes::AutoCorrect, {.canMergeIntoPreviousChange = true,
                                                                  .checkReadOnly = true,
                                                                  .offsetDelta = text::TextChangeOffsetDelta::SequentialOnly,
                                                                  .retainSelection = true});
    for (const auto& range : snapshotRanges) {
        // An empty line has length 0, so the buffer is given at least 1.
        reader.Options().defaultTokenLoadBufferLength = std::max(range.Length(), 1);
        reader.SetOffset(range.StartOffset());
        while (reader.Offset() < range.EndOffset()) {
            if (auto token = reader.Token()) {
                std::u16string text = GetCaseCorrectText(*snapshot, *token);
                // An empty text means that the token is to be left alone. One that is right
                // already is skipped, so that the change holds real corrections only.
                if (!text.empty() && text != snapshot->GetSubstring(token->TextRange(), text::LineTerminator::Newline))
                    change->ReplaceText(token->TextRange(), text);
            }
            // At the end of the text the reader cannot go on, and without the break the loop might
            // never finish.
            if (!reader.GoToNextToken()) break;
        }
    }
    // Does nothing when all is right.
    change->Apply();
}

std::u16string AutoCaseCorrector::GetCaseCorrectText(const text::TextSnapshot&, const text::Token& token) const {
    // Only a token matched loosely can differ in case from its definition. If the definition says
    // `return`, a typed `Return` yields `return`; for other tokens the result is empty.
    return token.HasFlag(text::MergableLexerFlags::LooseMatch) ? std::u16string(token.AutoCaseCorrectText())
                                                               : std::u16string();
}

}  // namespace veltramond::editor
