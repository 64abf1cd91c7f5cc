/*
 * Moves, transposes and opens whole lines, each time in one text change. Moving merges the
 * selected lines into blocks, lets each change places with its neighbour through ExchangeLines,
 * and shifts the selection by the number of lines passed. Transposing uses the same exchange for
 * two neighbours and places the caret itself. Offsets are taken from the snapshot before the
 * change, so the new selection has to be worked out before the change is applied.
 */
#include "veltramond/editor/editing/line_actions.h"

#include "veltramond/editor/editing/document_edit.h"
#include "veltramond/editor/editing/indent_provider.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/editor_view_text_change_actions.h"

#include <algorithm>

namespace veltramond::editor {

using text::TextChangeTypes;
using text::TextPosition;
using text::TextPositionRange;

// Moving

static text::TextRange GetRangeOfLines(const text::TextSnapshotLineCollection& lines, const text::Range& lineRange) {
    // Ends before the terminator of the last line. ExchangeLines counts on that, as it adds the
    // line break itself.
    return {lines.GetLineTextRange(lineRange.min).startOffset, lines.GetLineTextRange(lineRange.max).endOffset};
}

/// The lines that go with the carets, from top to bottom. Between two of them there are others.
static std::vector<text::Range> GetSelectedBlocks(EditorView& view) {
    std::vector<text::Range> blocks;
    for (const TextPositionRange& range : view.Selection().Ranges()) {
        if (view.IsVirtualLine(range.LastPosition())) continue;
        text::Range lines = GetSelectedLines(view, range);
        // Blocks that overlap or touch become one, so that 2 to 3 and 4 to 5 make 2 to 5. Apart,
        // each would have the other as its neighbour. Only the last block is compared, which needs
        // ranges from top to bottom.
        if (!blocks.empty() && lines.min <= blocks.back().max + 1) {
            blocks.back().max = std::max(blocks.back().max, lines.max);
        } else {
            blocks.push_back(lines);
        }
    }
    return blocks;
}

/// Lets two pieces of whole lines, one right below the other, change places. One is what moves: the other one stays as it
/// is, with all that hangs on it.
static void ExchangeLines(text::TextChange& change, const text::TextRange& staying, const text::TextRange& moved) {
    // The moved text is copied, inserted on the far side and deleted where it was, along with one
    // line break. AddMovedText then records where it has gone.
    std::u16string text = change.Snapshot()->GetSubstring(moved);
    bool movesDown = moved.startOffset < staying.startOffset;
    if (movesDown) {
        change.DeleteText({moved.startOffset, staying.startOffset});
        change.InsertText(staying.endOffset, u"\n" + text);
        // If `ab` at 0 to 2 moves below `cde` at 3 to 6, the text becomes `cde`, a break and `ab`.
        // The moved piece starts at 6 - 2 = 4.
        change.AddMovedText(moved, staying.endOffset - moved.Length());
    } else {
        change.InsertText(staying.startOffset, text + u"\n");
        change.DeleteText({staying.endOffset, moved.endOffset});
        change.AddMovedText(moved, staying.startOffset);
    }
    // The other text begins or ends there, and would take an empty last line along.
    int32_t distance = moved.Length() + 1;
    // In the same example the distance is 3, two letters and the break, and the end of `cde` goes
    // from 6 to 3.
    change.AddMovedText(text::TextRange(staying.endOffset), staying.endOffset + (movesDown ? -distance : distance));
}

/// Lets each block of selected lines change places with the line above or below it.
static void MoveSelectedLines(EditorView& view, const text::TextChangeType& type, bool up) {
    const auto& snapshot = view.CurrentSnapshot();
    auto lines = snapshot->Lines();
    int32_t lastLine = lines.Count() - 1;
    auto change = CreateEdit(view, type);
    auto blocks = GetSelectedBlocks(view);
    // A block at the edge of the document keeps a delta of 0, while the others still move.
    std::vector<int32_t> lineDeltas(blocks.size());
    for (size_t i = 0; i < blocks.size(); ++i) {
        bool isAtEdge = up ? blocks[i].min == 0 : blocks[i].max == lastLine;
        if (isAtEdge) continue;
        int32_t next = up ? blocks[i].min - 1 : blocks[i].max + 1;
        // The neighbour is all that is shown together with that line, which can be several lines.
        text::Range neighbour = GetShownLines(view, TextPositionRange(TextPosition{next, 0}));
        // The block is what stays, and the neighbour is carried past it.
        ExchangeLines(*change, GetRangeOfLines(lines, blocks[i]), GetRangeOfLines(lines, neighbour));
        lineDeltas[i] = (neighbour.Length() + 1) * (up ? -1 : 1);
    }
    if (change->Operations().empty()) return;

    const auto& selection = view.Selection();
    std::vector<TextPositionRange> ranges(selection.Ranges().begin(), selection.Ranges().end());
    for (TextPositionRange& range : ranges) {
        int32_t first = range.FirstPosition().line;
        // Blocks are in ascending order, so the first one that does not end above the range is its
        // own. A range below all of them keeps its place.
        auto block = std::ranges::find_if(blocks, [&](const text::Range& each) { return first <= each.max; });
        if (block == blocks.end()) continue;
        int32_t lineDelta = lineDeltas[static_cast<size_t>(block - blocks.begin())];
        for (TextPosition* position : {&range.startPosition, &range.endPosition}) {
            // The start of the next line may have been selected, and there is none any more.
            bool isGone = block->max + lineDelta == lastLine && position->line > block->max;
            if (isGone) *position = {block->max, lines.GetLineTextRange(block->max).Length()};
            position->line += lineDelta;
        }
    }
    // A block selection is described by one range, and has to be built as a block again to remain
    // one.
    change->SetPostSelectionPositionRanges(
        selection.Ranges().IsBlock() ? TextPositionRange::CreateCollection(ranges.front(), true)
                                     : TextPositionRange::CreateCollection(ranges, selection.Ranges().PrimaryIndex()));
    change->Apply();
}

void MoveSelectedLinesUpAction::Execute(EditorView& view) {
    MoveSelectedLines(view, TextChangeTypes::MoveSelectedLinesUp, true);
}

void MoveSelectedLinesDownAction::Execute(EditorView& view) {
    MoveSelectedLines(view, TextChangeTypes::MoveSelectedLinesDown, false);
}

void TransposeLinesAction::Execute(EditorView& view) {
    auto lines = view.CurrentSnapshot()->Lines();
    TextPosition caret = view.Selection().EndPosition();
    if (view.IsVirtualLine(caret)) return;
    text::Range upper = GetShownLines(view, TextPositionRange(caret));
    // If all lines are shown as one, there is nothing to change places with.
    if (upper.min == 0 && upper.max == lines.Count() - 1) return;
    // At the end of the document the pair moves up by one. There is a line above, as the test
    // before has ruled out that upper starts at 0.
    if (upper.max == lines.Count() - 1) upper = GetShownLines(view, TextPositionRange(TextPosition{upper.min - 1, 0}));
    text::Range lower = GetShownLines(view, TextPositionRange(TextPosition{upper.max + 1, 0}));

    auto change = CreateEdit(view, TextChangeTypes::TransposeLines);
    ExchangeLines(*change, GetRangeOfLines(lines, upper), GetRangeOfLines(lines, lower));
    // From the last line, the caret comes to the one above: to a place that is shown, and not into a letter or emoji.
    text::TextRange caretLine = lines.GetLineTextRange(std::clamp(caret.line, upper.min, upper.max));
    // The line above may be shorter than the caret's, so the caret goes no further than its end.
    int32_t place = caretLine.startOffset + std::min(caret.character, caretLine.Length());
    text::TextRange character = view.CurrentSnapshot()->GetCharacterTextRange(place);
    if (!character.IsZeroLength()) place = character.startOffset;
    TextPosition newCaret = view.OffsetToPosition(view.CollapsedRegionManager()->GetVisibleOffset(place, false));
    newCaret.line += lower.Length() + 1;
    change->SetPostSelectionPositionRanges(TextPositionRange::CreateCollection(TextPositionRange(newCaret), false));
    change->Apply();
}

// New lines

void InsertLineBreakAction::Execute(EditorView& view) {
    EditorViewTextChangeOptions options;
    options.checkReadOnly = true;
    options.canApplyToMultipleSelections = true;
    options.virtualCharacterFill = false;
    view.TextChangeActions().ReplaceSelectedText(TextChangeTypes::Enter, u"\n", options);
}

static void OpenLines(EditorView& view, bool isAbove) {
    const auto& snapshot = view.CurrentSnapshot();
    auto lines = snapshot->Lines();
    const auto& ranges = view.Selection().Ranges();
    auto change = CreateEdit(view, TextChangeTypes::OpenLine);
    std::vector<text::TextRange> carets;
    int32_t primaryIndex = 0;
    int32_t lastLine = -1;
    for (int32_t i = 0; i < ranges.Count(); ++i) {
        text::Range shown =
            GetShownLines(view, TextPositionRange(isAbove ? ranges[i].FirstPosition() : ranges[i].LastPosition()));
        auto line = lines[isAbove ? shown.min : shown.max];
        // Ranges that share a line open one new line and share its caret. Only the line before is
        // remembered, so this too needs ranges in order.
        if (line.Index() != lastLine) {
            lastLine = line.Index();
            int32_t place = isAbove ? line.StartOffset() : line.EndOffset();
            // Either way the offset is in the existing line, so GetNewLineIndentText repeats the
            // blanks of that one.
            int32_t context = isAbove ? line.FirstNonWhitespaceCharacterOffset() : place;
            auto indentation = GetNewLineIndentText(*view.Corvanta().Document(), {snapshot, context}, line.IndentAmount());
            change->InsertText(place, isAbove ? indentation + u"\n" : u"\n" + indentation);
            // Above, the inserted text ends with the break, so the caret steps back over it. Two
            // spaces and a break put in at 10 end at 13, and the caret belongs at 12.
            carets.emplace_back(change->Operations().back().InsertionEndOffset() - (isAbove ? 1 : 0));
        }
        // The primary range may have opened no line itself; it then takes the caret of the range
        // before, which is the last one in the list.
        if (i == ranges.PrimaryIndex()) primaryIndex = static_cast<int32_t>(carets.size()) - 1;
    }
    change->Apply(carets, primaryIndex, std::nullopt);
}

void OpenLineAboveAction::Execute(EditorView& view) {
    OpenLines(view, true);
}

void OpenLineBelowAction::Execute(EditorView& view) {
    OpenLines(view, false);
}

}  // namespace veltramond::editor
