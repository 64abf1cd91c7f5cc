/*
 * Indents and outdents a selection in a single text change. A block selection is treated row by
 * row at its own column; any other goes through ForEachSelectedLine, which hands out whole lines
 * and ranges within lines from top to bottom. Outdenting depends on that order, as it remembers
 * only the offset up to which it has deleted. Indenting derives the new selection from the
 * operations of the change before applying it, while outdenting leaves the selection to ApplyEdit.
 */
#include "veltramond/editor/editing/indentation_actions.h"

#include "veltramond/editor/editing/document_edit.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"

#include <algorithm>
#include <vector>

namespace veltramond::editor {

using text::StringTreeWalker;
using text::TextChangeTypes;
using text::TextPosition;
using text::TextPositionRange;
using text::TextRange;
using text::TextRangeTrackingModes;

/// Goes through the selected lines once each, also when several ranges touch one. Ranges within a line may be another case.
/// Below the document there are no lines.
template <class ForRange, class ForLine>
static void ForEachSelectedLine(EditorView& view, bool hasRangesWithinLines, const ForRange& forRange,
                                const ForLine& forLine) {
    // Places are collected before anything is called, so that they can be sorted. The pointer
    // borrows a range of the selection, which has to stay as it is until the callbacks are
    // through.
    struct Place {
        TextPosition position;
        const TextPositionRange* range;  // null for a whole line
    };
    std::vector<Place> places;
    int32_t nextLine = 0;
    for (const TextPositionRange& range : view.Selection().Ranges()) {
        text::Range lines = GetEditedLines(view, range);
        if (hasRangesWithinLines && range.Lines() == 1) {
            // A range within a line is passed on even below the document, and its line counts as
            // taken for the ranges that follow.
            places.push_back({range.FirstPosition(), &range});
        } else if (!view.IsVirtualLine(range.FirstPosition())) {
            for (int32_t line = std::max(nextLine, lines.min); line <= lines.max; ++line) places.push_back({{line, 0}});
        }
        nextLine = std::max(nextLine, lines.max + 1);
    }
    // Lines that are hidden behind one range may lie below the next one.
    std::ranges::stable_sort(places, {}, &Place::position);
    for (const Place& place : places) place.range ? forRange(*place.range) : forLine(place.position.line);
}

/// What a block has selected in each of its rows, as far as there is text.
static std::vector<TextRange> GetRowsOfText(EditorView& view) {
    std::vector<TextRange> rows;
    for (const TextPositionRange& row : view.Selection().GetPositionRanges()) {
        if (!view.IsVirtualLine(row.startPosition)) rows.push_back(GetTextRange(view, row));
    }
    return rows;
}

// In

/// What leads from a column to the next tab stop.
static std::u16string GetIndentation(EditorView& view, int column) {
    const EditorDocument& document = *view.Corvanta().Document();
    if (!document.AutoConvertTabsToSpaces()) return u"\t";
    // With a tab size of 4, column 6 gets 2 spaces and column 8 gets 4, so the result is never
    // empty. The tab size has to be above zero.
    return std::u16string(static_cast<size_t>(document.TabSize() - column % document.TabSize()), u' ');
}

static void IndentBlock(EditorView& view) {
    auto change = CreateEdit(view, TextChangeTypes::Indent);
    for (const TextRange& row : GetRowsOfText(view)) {
        // Each row has its own column, as tabs further left can make the same offset in a line
        // mean different columns.
        int column = text::TextSnapshotOffset(view.CurrentSnapshot(), row.startOffset).Column();
        change->InsertText(row.startOffset, GetIndentation(view, column));
    }
    ApplyEdit(view, *change, TextRangeTrackingModes::ExpandLastEdge);
}

/// Where a range goes with a change that has not been applied yet. Lines that were selected from their start still are, and
/// one that only ends the selection stays outside, also when another range indents it.
static TextRange FollowIndentation(EditorView& view, const text::TextChange& change,
                                   const TextPositionRange& positionRange) {
    // Worked out from the start to the end, and turned round again at the end if the caret was in
    // front.
    TextRange range = GetTextRange(view, positionRange.NormalizedTextPositionRange());
    bool isNormalized = positionRange.IsNormalized();
    bool hasLastLine = GetEditedLines(view, positionRange).max >= positionRange.LastPosition().line;
    for (const auto& operation : change.Operations()) {
        // Operations run from top to bottom, so the first one behind the range ends the search.
        // The range has by then been moved by those before it, and the comparison counts on that.
        if (operation.StartOffset() > range.endOffset - (hasLastLine ? 0 : 1)) break;
        TextRange::AdjustForTextChangeOperation(range, operation, TextRangeTrackingModes::ExpandBothEdges);
    }
    return isNormalized ? range : TextRange(range.endOffset, range.startOffset);
}

static void Indent(EditorView& view, bool insertsTabStops) {
    auto& selection = view.Selection();
    if (selection.Mode() == SelectionModes::Block) return IndentBlock(view);

    auto lines = view.CurrentSnapshot()->Lines();
    auto change = CreateEdit(view, TextChangeTypes::Indent);
    std::vector<int32_t> tabStops;
    TextPosition filledUpTo;
    auto insertTabStop = [&](const TextPositionRange& range) {
        const TextPosition& first = range.FirstPosition();
        TextRange replaced = GetTextRange(view, range);
        std::u16string fill = FillUpTo(view, first, filledUpTo);
        // The width depends on where the range begins and not on what it replaces: from column 5,
        // with a tab size of 4, it gives way to 3 spaces.
        change->ReplaceText(replaced, fill + GetIndentation(view, view.GetCharacterColumn(first)));
        // Later operations lie further down, so this offset still holds when all of them are
        // there.
        tabStops.push_back(change->Operations().back().InsertionEndOffset());
    };
    auto indentLine = [&](int32_t line) {
        change->InsertText(lines.GetLineTextRange(line).startOffset, GetIndentation(view, 0));
    };
    ForEachSelectedLine(view, insertsTabStops, insertTabStop, indentLine);

    std::vector<TextRange> newRanges;
    auto tabStop = tabStops.begin();
    for (const TextPositionRange& range : selection.Ranges()) {
        bool hasTabStop = insertsTabStops && range.Lines() == 1;
        // Tab stops are used up in the order in which they were recorded, one for each range
        // within a line. The test has to match the one in ForEachSelectedLine, or ranges would get
        // each other's carets.
        newRanges.push_back(hasTabStop ? TextRange(*tabStop++) : FollowIndentation(view, *change, range));
    }
    change->Apply(newRanges, selection.Ranges().PrimaryIndex(), std::nullopt);
}

// Out

/// The visible blanks in front of an offset that make up a tab stop, or less.
static TextRange GetTabStopBefore(EditorView& view, StringTreeWalker& reader, int32_t offset, int32_t maxWidth) {
    // Spaces are read first, and a tab only if they fall short. With a width of 4, a tab and two
    // spaces in front of the offset go together, while four spaces leave a tab before them alone.
    // A width of 0 reads nothing.
    reader.SetOffset(offset);
    while (offset - reader.Offset() < maxWidth && reader.PeekReverse() == u' ') reader.ReadReverse();
    if (offset - reader.Offset() < maxWidth && reader.PeekReverse() == u'\t') reader.ReadReverse();
    // The start may have been moved to a visible place, and is held at the offset so that the
    // range cannot run backwards.
    return {std::min(view.CollapsedRegionManager()->GetVisibleOffset(reader.Offset(), true), offset), offset};
}

static TextRange GetTabStopBehind(StringTreeWalker& reader, int32_t offset, int32_t maxWidth) {
    // Up to maxWidth spaces, or fewer of them and the tab that follows. Two spaces before a word
    // give just those two, and a line without blanks gives an empty range, which DeleteBlanks
    // passes over.
    reader.SetOffset(offset);
    while (reader.Offset() - offset < maxWidth && reader.Peek() == u' ') reader.Read();
    if (reader.Offset() - offset < maxWidth && reader.Peek() == u'\t') reader.Read();
    return {offset, reader.Offset()};
}

/// Deletes blanks, as far as they are still there: carets may share them.
static void DeleteBlanks(text::TextChange& change, TextRange blanks, int32_t& deletedUpTo) {
    // Blanks are looked up in the text before the change, so two carets can find the same ones.
    // With carets at 10 and 12 behind spaces and a width of 4, the first deletes 6 to 10 and the
    // second only 10 to 12. This needs offsets that ascend.
    blanks.startOffset = std::max(blanks.startOffset, deletedUpTo);
    if (blanks.Length() <= 0) return;
    change.DeleteText(blanks);
    deletedUpTo = blanks.endOffset;
}

/// All rows move by the same width, so that the block stays one.
static void OutdentBlock(EditorView& view) {
    auto reader = view.CurrentSnapshot()->GetBufferReader();
    auto rows = GetRowsOfText(view);
    int32_t tabSize = view.CurrentSnapshot()->TabSize();
    int32_t width = tabSize;
    for (const TextRange& row : rows) {
        TextRange blanks = GetTabStopBefore(view, reader, row.startOffset, tabSize);
        bool hasTab = !blanks.IsZeroLength() && (*view.CurrentSnapshot())[blanks.startOffset] == u'\t';
        // The row with the least room decides, and one without blanks brings the width to 0 for
        // all. A tab is one character but counts as a full tab stop: rows with four spaces, two
        // spaces and a tab give 2, and the tab is still removed whole.
        width = std::min(width, hasTab ? tabSize : blanks.Length());
    }
    auto change = CreateEdit(view, TextChangeTypes::Indent);
    int32_t deletedUpTo = 0;
    for (const TextRange& row : rows) {
        DeleteBlanks(*change, GetTabStopBefore(view, reader, row.startOffset, width), deletedUpTo);
    }
    ApplyEdit(view, *change);
}

static void Outdent(EditorView& view, bool removesTabStops) {
    if (view.Selection().Mode() == SelectionModes::Block) return OutdentBlock(view);

    auto lines = view.CurrentSnapshot()->Lines();
    auto reader = view.CurrentSnapshot()->GetBufferReader();
    auto change = CreateEdit(view, TextChangeTypes::Indent);
    int32_t tabSize = view.CurrentSnapshot()->TabSize();
    // Shared by both cases below: a line outdented as the end of one range may hold a caret behind
    // the same blanks.
    int32_t deletedUpTo = 0;
    auto removeTabStop = [&](const TextPositionRange& range) {
        TextRange blanks = GetTabStopBefore(view, reader, view.PositionToOffset(range.FirstPosition()), tabSize);
        DeleteBlanks(*change, blanks, deletedUpTo);
    };
    auto outdentLine = [&](int32_t line) {
        TextRange blanks = GetTabStopBehind(reader, lines.GetLineTextRange(line).startOffset, tabSize);
        DeleteBlanks(*change, blanks, deletedUpTo);
    };
    ForEachSelectedLine(view, removesTabStops, removeTabStop, outdentLine);
    ApplyEdit(view, *change);
}

// Actions

void IndentAction::Execute(EditorView& view) {
    // Without tab stops, a range within a line indents its whole line and replaces nothing.
    Indent(view, false);
}

void OutdentAction::Execute(EditorView& view) {
    Outdent(view, false);
}

bool TabActionBase::CanExecute(EditorView& view) const {
    return view.Corvanta().AcceptsTab() && TextChangeActionBase::CanExecute(view);
}

void InsertTabStopOrIndentAction::Execute(EditorView& view) {
    // Asked again, so that a direct call does nothing either where tabs are not accepted.
    if (view.Corvanta().AcceptsTab()) Indent(view, true);
}

void RemoveTabStopOrOutdentAction::Execute(EditorView& view) {
    if (view.Corvanta().AcceptsTab()) Outdent(view, true);
}

}  // namespace veltramond::editor
