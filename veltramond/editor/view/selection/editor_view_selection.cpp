/*
 * Keeps the selected ranges of a view and turns requests to select something into one change that
 * listeners hear of. The outermost batch saves the former ranges, changes mark it as dirty, and
 * its end tells the view and the property listeners. Positions are first coerced to places where
 * the text or the virtual space has room. A block is stored as a single range and split into rows
 * when it is read. Expanding to a larger block of code stores the former range, which contracting
 * takes back.
 */
#include "veltramond/editor/view/selection/editor_view_selection.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/invariant.h"
#include "veltramond/base/log.h"
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/string_resources.h"
#include "veltramond/editor/view/adornments/span_geometry.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_text_change_actions.h"
#include "veltramond/editor/view/selection/text_position_finder.h"
#include "veltramond/text/model/undo_history.h"
#include "veltramond/text/parsing/code_block_finder.h"

#include <algorithm>
#include <utility>

namespace veltramond::editor {

using text::TextPosition;
using text::TextPositionRange;

// The view must have its current snapshot before it makes its selection.
EditorViewSelection::EditorViewSelection(EditorView& view) : view(view), snapshot(view.CurrentSnapshot()) {}

// Batches

EditorViewSelection::Batch::Batch(EditorViewSelection& selection, BatchOptions options)
    : view(std::static_pointer_cast<EditorView>(selection.View().shared_from_this())), options(options) {
    // The view is referenced first: shared_from_this throws for a view that no shared pointer
    // owns, and then no batch has begun that nobody would end.
    selection.StartBatch(options);
}

// An exception that left a destructor would terminate the program, so one from a listener ends in
// the log. EndBatch has reset the batch before it calls listeners, so the next one starts from
// level 0.
EditorViewSelection::Batch::~Batch() {
    try {
        view->Selection().EndBatch(options);
    } catch (...) {
        // The selection has changed, whatever its listeners make of it.
        base::Log(u"Change of an editor's selection", std::current_exception());
    }
}

EditorViewSelection::Batch EditorViewSelection::CreateBatch(BatchOptions options) {
    return Batch(*this, options);
}

// Only the outermost batch saves anything, so the wish of an inner one to keep the horizontal
// locations has no effect. Has to run before the ranges change, as it copies them and may measure
// their carets.
void EditorViewSelection::StartBatch(BatchOptions options) {
    if (batchLevel++ > 0) return;
    rangesBeforeBatch = CopyRanges();
    bool keepsLocations = Has(options, BatchOptions::NoPreferredCaretHorizontalLocationsUpdate);
    // With the option, the old locations are fixed now, so a caret that leaves 80 for a short line
    // still has 80 as its aim. Otherwise the empty list makes the next reader measure the new
    // carets.
    ranges.SetPreferredHorizontalLocations(keepsLocations ? GetPreferredCaretHorizontalLocations() : std::vector<double>());
}

// Holds at the end of inner batches too. Ranges are in the order of the text and do not touch:
// after one that ends at character 3 of a line, the next on that line begins at 4 or later.
static void CheckRanges(const EditorViewSelectionRangeCollection& ranges) {
    INVARIANT(ranges.Count() > 0);
    INVARIANT(!ranges.IsBlock() || ranges.Count() == 1);
    INVARIANT(ranges.PrimaryIndex() >= 0 && ranges.PrimaryIndex() < ranges.Count());
    for (int32_t i = 1; i < ranges.Count(); ++i) INVARIANT(ranges[i - 1].LastPosition() < ranges[i].FirstPosition());
}

// Of two nested batches, the inner one takes the level from 2 to 1 without an event, and the outer
// one from 1 to 0 with one, if anything was marked. Apart from ForceSelectionChangedEvent, only
// the options of the outermost batch count here.
void EditorViewSelection::EndBatch(BatchOptions options) {
    if constexpr (base::ChecksInvariants) CheckRanges(ranges);
    if (Has(options, BatchOptions::ForceSelectionChangedEvent)) isBatchDirty = true;
    if (--batchLevel > 0) return;
    // The state is reset before listeners run. One of them may select something else, which then
    // opens an outermost batch with former ranges and an event of its own.
    auto former = std::exchange(rangesBeforeBatch, nullptr);
    if (!std::exchange(isBatchDirty, false)) return;
    if (!Has(options, BatchOptions::NoClearCodeBlockSelectionHistory)) codeBlockHistory.clear();
    view.OnSelectionChanged({view, std::move(former), options});
    OnPropertyChanged(u"");
}

// An empty list means that nothing has been measured yet. That is unambiguous, as there is at
// least one range.
std::vector<double> EditorViewSelection::GetPreferredCaretHorizontalLocations() {
    if (ranges.PreferredHorizontalLocations().empty()) {
        std::vector<double> locations;
        for (const auto& range : ranges) locations.push_back(view.GetCharacterHorizontalLocation(range.endPosition));
        ranges.SetPreferredHorizontalLocations(std::move(locations));
    }
    return ranges.PreferredHorizontalLocations();
}

// Reading

int32_t EditorViewSelection::StartOffset() const {
    return view.PositionToOffset(StartPosition());
}

int32_t EditorViewSelection::EndOffset() const {
    return view.PositionToOffset(EndPosition());
}

text::TextSnapshotRange EditorViewSelection::SnapshotRange() const {
    return {view.CurrentSnapshot(), TextRange()};
}

text::TextSnapshotOffset EditorViewSelection::EndSnapshotOffset() const {
    return {view.CurrentSnapshot(), EndOffset()};
}

int EditorViewSelection::CaretCharacterColumn() const {
    return view.GetCharacterColumn(CaretPosition());
}

Ref<text::ITextPositionRangeCollection> EditorViewSelection::CopyRanges() const {
    return Make<text::TextPositionRangeSnapshot>(std::vector<TextPositionRange>(ranges.begin(), ranges.end()),
                                                 ranges.PrimaryIndex(), ranges.IsBlock());
}

bool EditorViewSelection::Contains(const TextPosition& position) const {
    if (!ranges.IsBlock()) {
        return std::ranges::any_of(ranges, [&](const TextPositionRange& range) { return range.Contains(position); });
    }
    // A block is tested by what is seen, since the same character index can stand elsewhere in
    // each line. With columns from 40 to 100, a position at 40 is inside and one at 100 is not, so
    // a block without width contains nothing.
    if (position.line < FirstPosition().line || position.line > LastPosition().line) return false;
    text::Range columns = SpanGeometry::GetXCoordinateRange(view, PositionRange());
    double x = view.GetCharacterHorizontalLocation(position);
    return columns.min <= x && x < columns.max;
}

// Answers no rows when the selection is no block, which tells the callers to use the ranges
// themselves. A minimum below 1 throws in either mode.
template <class Range, class Function>
static std::vector<Range> GetBlockRows(EditorView& view, int minimumLines, const Function& getRange) {
    if (minimumLines < 1) {
        throw base::ArgumentOutOfRangeException(u"minimumLines", SR::GetString(SRName::ExValueGreaterThanZero));
    }
    std::vector<Range> rows;
    if (view.Selection().Mode() != SelectionModes::Block) return rows;
    for (const auto& row : view.TextChangeActions().GetBlockRows(view.Selection().PositionRange(), minimumLines))
        rows.push_back(getRange(*row.line, row.columns));
    return rows;
}

std::vector<TextPositionRange> EditorViewSelection::GetPositionRanges(int minimumLines) const {
    auto rows = GetBlockRows<TextPositionRange>(view, minimumLines, [](const ITextViewLine& line, const text::Range& row) {
        return TextPositionRange(line.CharacterIndexToPosition(row.min), line.CharacterIndexToPosition(row.max));
    });
    return rows.empty() ? std::vector<TextPositionRange>(ranges.begin(), ranges.end()) : rows;
}

std::vector<text::TextRange> EditorViewSelection::GetTextRanges(int minimumLines) const {
    auto rows = GetBlockRows<text::TextRange>(view, minimumLines, [](const ITextViewLine& line, const text::Range& row) {
        return text::TextRange(line.CharacterIndexToOffset(row.min), line.CharacterIndexToOffset(row.max));
    });
    if (!rows.empty()) return rows;
    // A lone range keeps its direction, while several come out from first to last: one selected
    // from 9 back to 4 is 9 to 4 alone, but 4 to 9 beside others.
    if (ranges.Count() == 1) return {TextRange()};
    for (const auto& range : ranges) {
        rows.emplace_back(view.PositionToOffset(range.FirstPosition()), view.PositionToOffset(range.LastPosition()));
    }
    return rows;
}

bool EditorViewSelection::IsReadOnly() const {
    const auto& document = *view.Corvanta().Document();
    // Of an empty range, the character behind it counts.
    auto isReadOnly = [&](const text::TextRange& range) {
        return document.IsTextRangeReadOnly(range.IsZeroLength() ? text::TextRange(range.endOffset, range.endOffset + 1)
                                                                 : range);
    };
    // Rows of a block are tested one by one, so read-only text beside its columns does not count.
    return document.IsReadOnly() || std::ranges::any_of(GetTextRanges(), isReadOnly);
}

// Selecting

TextPosition EditorViewSelection::Coerce(TextPosition position, SelectionModes mode) const {
    position.line = std::max(0, position.line);
    position.character = std::max(0, position.character);
    // Applies to blocks too. When one character takes up the units 4 and 5, a position at 5 moves
    // on to 6.
    if (TextPositionFinder::IsWithinCharacter(*view.CurrentSnapshot(), view.PositionToOffset(position)))
        ++position.character;
    if (mode == SelectionModes::Block) return position;

    // Offsets exist only for real text, so the way there and back finds where the text ends:
    // character 15 in a line of 10 returns as 10. Where the position may stay, it is returned
    // itself and keeps its affinity.
    TextPosition textEnd = view.OffsetToPosition(view.PositionToOffset(position));
    const Corvanta& control = view.Corvanta();
    bool hasVirtualSpace = view.IsVirtualLine(position) ? control.IsVirtualSpaceAtDocumentEndEnabled()
                                                        : control.IsVirtualSpaceAtLineEndEnabled();
    return position > textEnd && !hasVirtualSpace ? textEnd : position;
}

TextPositionRange EditorViewSelection::Coerce(TextPositionRange range, SelectionModes mode) const {
    return {Coerce(range.startPosition, mode), Coerce(range.endPosition, mode)};
}

// Belongs inside a batch: outside, the mark would stay and make the next batch report a change.
// The new ranges lie in the view's current text, so the snapshot moves along.
void EditorViewSelection::MarkChanged() {
    isBatchDirty = true;
    snapshot = view.CurrentSnapshot();
}

/// At a soft line break, one position has two places.
static bool IsSamePlace(const TextPosition& left, const TextPosition& right) {
    return left == right && left.hasFarAffinity == right.hasFarAffinity;
}

void EditorViewSelection::SelectRange(const TextPositionRange& range, SelectionModes mode) {
    if (mode == SelectionModes::None) mode = Mode();
    if (mode != SelectionModes::ContinuousStream && mode != SelectionModes::Block) {
        throw base::ArgumentException(u"mode", SR::GetString(SRName::ExInvalidSelectionMode));
    }
    // Compared after coercion, so without virtual space a pointer that moves on behind the end of
    // a line raises no further events. Another mode counts as a change even with equal ends.
    TextPositionRange selected = Coerce(range, mode);
    bool isSelected = ranges.Count() == 1 && mode == Mode() && IsSamePlace(StartPosition(), selected.startPosition) &&
                      IsSamePlace(EndPosition(), selected.endPosition);
    if (isSelected) return;
    auto batch = CreateBatch();
    MarkChanged();
    ranges.SetMode(mode);
    ranges.ReplaceAll(selected);
}

void EditorViewSelection::SelectRange(const text::TextRange& range, SelectionModes mode) {
    SelectRange(TextPositionRange(view.OffsetToPosition(range.startOffset), view.OffsetToPosition(range.endOffset)), mode);
}

void EditorViewSelection::SelectRanges(std::vector<TextPositionRange> newRanges, std::optional<int32_t> primaryIndex) {
    // Thrown before the batch begins, so the selection stays as it was. Ranges equal to the
    // present ones are not filtered out here and still count as a change.
    if (newRanges.empty()) throw base::ArgumentOutOfRangeException(u"newRanges");
    for (auto& range : newRanges) range = Coerce(range, SelectionModes::ContinuousStream);
    auto batch = CreateBatch();
    MarkChanged();
    ranges.SetMode(SelectionModes::ContinuousStream);
    ranges.ReplaceAll(std::move(newRanges), primaryIndex);
}

bool EditorViewSelection::AddRange(const TextPositionRange& range, bool toggles) {
    // A block is a single range that tolerates no others, so the new range replaces it.
    if (ranges.IsBlock()) {
        SelectRange(range, SelectionModes::ContinuousStream);
        return true;
    }
    auto batch = CreateBatch();
    MarkChanged();
    // The answer is worked out before the batch ends, so listeners cannot alter it.
    return ranges.Add(Coerce(range, SelectionModes::ContinuousStream), true, toggles);
}

void EditorViewSelection::UpdatePrimaryRange(const TextPositionRange& range) {
    // The present mode stays, so a block remains a block.
    if (ranges.Count() == 1) return SelectRange(range);
    if (PositionRange() == range) return;
    std::vector<TextPositionRange> newRanges(ranges.begin(), ranges.end());
    newRanges[static_cast<size_t>(ranges.PrimaryIndex())] = range;
    SelectRanges(std::move(newRanges));
}

// The rows say where the text of the block lies after an edit. Aligned rows are still a block
// without word wrap; with it, the block is read again and must give exactly these rows.
void EditorViewSelection::KeepBlockRows(const std::vector<text::TextRange>& rows, bool areAligned) {
    bool canWrap = view.WordWrapMode() != WordWrapMode::None;
    bool isStillBlock = areAligned && (!canWrap || GetTextRanges() == rows);
    if (!ranges.IsBlock() || isStillBlock) return;
    std::vector<TextPositionRange> kept;
    for (const auto& row : rows)
        kept.emplace_back(view.OffsetToPosition(row.startOffset), view.OffsetToPosition(row.endOffset));
    // The row with the caret becomes the primary range: of 3 rows, index 2 when the block ran
    // downwards and 0 when it ran upwards.
    SelectRanges(std::move(kept), PositionRange().IsNormalized() ? static_cast<int32_t>(rows.size()) - 1 : 0);
    // Redoing the edit leads here as well.
    auto& undoStack = view.Corvanta().Document()->UndoHistory().UndoStack();
    // The copy already holds the new ranges, even within an outer batch, where only the event
    // waits.
    if (undoStack.Count() > 0) undoStack.GetTextChange(0)->SetPostSelectionPositionRanges(CopyRanges());
}

void EditorViewSelection::SetCaretPosition(const TextPosition& value) {
    SelectRange(TextPositionRange(value), SelectionModes::ContinuousStream);
}

void EditorViewSelection::SetCaretOffset(int32_t value) {
    SelectRange(text::TextRange(value));
}

// Keeps the primary range's anchor and the mode, and drops other ranges. With the anchor at 5,
// ends at 9 and then 2 select 5 to 9 and then 5 to 2, backwards.
void EditorViewSelection::SetEndPosition(const TextPosition& value) {
    SelectRange(TextPositionRange(StartPosition(), value));
}

void EditorViewSelection::SetEndOffset(int32_t value) {
    SetEndPosition(view.OffsetToPosition(value));
}

void EditorViewSelection::Execute(const Ref<EditActionBase>& action) {
    view.ExecuteEditAction(*action);
}

void EditorViewSelection::SelectWord() {
    Execute(EditorCommands::SelectWord());
}

void EditorViewSelection::Collapse() {
    Execute(EditorCommands::CollapseSelection());
}

void EditorViewSelection::CollapseLeft() {
    Execute(EditorCommands::CollapseSelectionLeft());
}

void EditorViewSelection::CollapseRight() {
    Execute(EditorCommands::CollapseSelectionRight());
}

// Blocks of code

bool EditorViewSelection::SelectCodeBlock(const text::TextSnapshotRange& snapshotRange) {
    if (snapshotRange.IsDeleted()) return false;
    // SelectRange opens a batch inside this one. As the outer options decide, its default ones do
    // not clear the history.
    auto batch = CreateBatch(BatchOptions::NoClearCodeBlockSelectionHistory);
    SelectRange(snapshotRange.TextRange(), SelectionModes::ContinuousStream);
    return true;
}

bool EditorViewSelection::CodeBlockExpand() {
    auto finder = view.Corvanta().Document()->Language()->GetService<text::ICodeBlockFinder>();
    auto former = SnapshotRange();
    // The former range is stored only after success. Expanding from 12 to 12, to 10 to 20, to 0 to
    // 50 stores the first two, so contracting leads to 10 to 20 first.
    if (!finder || !SelectCodeBlock(finder->FindContaining(former))) return false;
    codeBlockHistory.push_back(std::move(former));
    return true;
}

bool EditorViewSelection::CodeBlockContract() {
    if (codeBlockHistory.empty()) return false;
    // Moved out first, as pop_back destroys the element. An entry is used up even when its range
    // turns out to be deleted.
    auto former = std::move(codeBlockHistory.back());
    codeBlockHistory.pop_back();
    return SelectCodeBlock(former);
}

}  // namespace veltramond::editor
