#include "veltramond/editor/editing/deletion_actions.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/document_edit.h"
#include "veltramond/editor/editing/typed_signs.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/editor_view_text_change_actions.h"
#include "veltramond/editor/view/selection/text_position_finder.h"

#include <algorithm>

namespace veltramond::editor {

using text::TextPosition;
using text::TextPositionRange;

/// Whether a position lies behind the end of its line, or below the document.
static bool IsInVirtualSpace(EditorView& view, const TextPosition& position) {
    return position > view.OffsetToPosition(view.PositionToOffset(position));
}

// What carets delete

static TextPosition GetPositionBeforeInVirtualSpace(EditorView& view, const TextPosition& caret) {
    if (caret.character > 0) return {caret.line, caret.character - 1};
    TextPosition above{caret.line - 1, 0};
    return view.IsVirtualLine(above) ? above : view.OffsetToPosition(view.CurrentSnapshot()->Length());
}

/// How many blanks more than one a caret deletes that goes back to a tab stop.
static int32_t CountBlanksToTabStop(EditorView& view, int32_t offset) {
    const EditorDocument& document = *view.Corvanta().Document();
    if (!document.AutoConvertTabsToSpaces() || !view.Corvanta().CanBackspaceOverSpacesToTabStop()) return 0;
    auto lines = view.CurrentSnapshot()->Lines();
    auto line = lines[lines.IndexOf(offset)];
    bool isInIndentation = line.StartOffset() < offset && offset <= line.FirstNonWhitespaceCharacterOffset();
    return isInIndentation ? line.GetIndentAmountBefore(offset - 1) % document.TabSize() : 0;
}

using FindStart = int32_t (*)(EditorView& view, int32_t offset);

/// From a place that is at least one character before the caret.
static TextPositionRange GetRangeBefore(EditorView& view, const TextPosition& caret, FindStart findStart) {
    if (IsInVirtualSpace(view, caret)) return {GetPositionBeforeInVirtualSpace(view, caret), caret};
    int32_t offset = view.PositionToOffset(caret);
    if (offset == 0) return TextPositionRange(caret);
    int32_t start = findStart(view, offset);
    return {view.OffsetToPosition(std::min(start, view.CollapsedRegionManager()->GetVisibleOffset(start, false))), caret};
}

/// To a place that is at least one character behind the caret. From virtual space, the next line comes to the caret.
static TextPositionRange GetRangeBehind(EditorView& view, const TextPosition& caret, int32_t end) {
    int32_t visible = view.CollapsedRegionManager()->GetVisibleOffset(view.PositionToOffset(caret), true);
    TextPosition endPosition = view.OffsetToPosition(std::min(std::max(end, visible), view.CurrentSnapshot()->Length()));
    // Below the document there is nothing behind a caret.
    return {caret, std::max(caret, endPosition)};
}

/// Accents go one by one, as they were typed. An emoji was typed as a whole, however many signs it is made of.
static int32_t FindTypedStart(EditorView& view, int32_t offset) {
    const text::TextSnapshot& snapshot = *view.CurrentSnapshot();
    text::TextRange character = snapshot.GetCharacterTextRange(offset - 1);
    bool isWhole = !character.IsZeroLength() && !base::IsLetter(snapshot[character.startOffset]);
    return isWhole ? character.startOffset : offset - 1 - CountBlanksToTabStop(view, offset);
}

static TextPositionRange GetCharacterBefore(EditorView& view, const TextPosition& caret) {
    return GetRangeBefore(view, caret, FindTypedStart);
}

/// The word in front of a caret begins in its line, and behind hidden text. Both a line break and hidden text go alone, when
/// the caret is right behind them.
static int32_t FindWordStart(EditorView& view, int32_t offset) {
    auto lines = view.CurrentSnapshot()->Lines();
    int32_t lineStart = lines.GetLineTextRange(lines.IndexOf(offset)).startOffset;
    if (offset == lineStart) return offset - 1;
    int32_t start = std::max(lineStart, view.PositionFinder().FindPreviousWordStart(offset));
    auto hidden = view.CollapsedRegionManager()->GetCollapsedRanges({view.CurrentSnapshot(), start, offset});
    if (hidden.Count() == 0) return start;
    text::TextRange last = hidden[hidden.Count() - 1].TextRange();
    return last.endOffset < offset ? last.endOffset : last.startOffset;
}

static TextPositionRange GetWordBefore(EditorView& view, const TextPosition& caret) {
    return GetRangeBefore(view, caret, FindWordStart);
}

static TextPositionRange GetCharacterBehind(EditorView& view, const TextPosition& caret) {
    int32_t next = view.PositionToOffset(caret) + 1;
    return GetRangeBehind(view, caret, view.CurrentSnapshot()->GetCharacterTextRange(next).endOffset);
}

static TextPositionRange GetWordBehind(EditorView& view, const TextPosition& caret) {
    int32_t offset = view.PositionToOffset(caret);
    int32_t word = view.PositionFinder().FindNextWordStart(offset);
    // Hidden text goes alone, when the caret is right in front of it.
    auto hidden = view.CollapsedRegionManager()->GetCollapsedRanges({view.CurrentSnapshot(), offset, word});
    if (hidden.Count() > 0) word = std::max(offset, hidden[0].StartOffset());
    return GetRangeBehind(view, caret, word);
}

// Deleting it

using GetCaretRange = TextPositionRange (*)(EditorView& view, const TextPosition& caret);

/// In virtual space there is nothing to delete, and carets only go where they would be afterwards.
static void MoveThroughVirtualSpace(EditorView& view, GetCaretRange getCaretRange) {
    auto& selection = view.Selection();
    if (selection.Mode() == SelectionModes::Block) return;
    std::vector<TextPositionRange> ranges(selection.Ranges().begin(), selection.Ranges().end());
    for (auto& range : ranges) {
        TextPositionRange crossed = range.IsZeroLength() ? getCaretRange(view, range.endPosition) : range;
        bool isWithoutText = view.PositionToOffset(crossed.startPosition) == view.PositionToOffset(crossed.endPosition);
        if (isWithoutText) range = TextPositionRange(crossed.FirstPosition());
    }
    if (!std::ranges::equal(ranges, selection.Ranges())) selection.SelectRanges(std::move(ranges));
}

/// Each row of a block without width loses what a caret there would delete, but no line break.
static text::Range AdjustRow(EditorView& view, const ITextViewLine& line, const text::Range& row,
                             GetCaretRange getCaretRange) {
    if (row.Length() > 0 || row.min > line.CharacterCount()) return row;
    TextPositionRange range = getCaretRange(view, line.CharacterIndexToPosition(row.min));
    return {line.PositionToCharacterIndex(std::max(range.FirstPosition(), line.StartPosition())),
            line.PositionToCharacterIndex(std::min(range.LastPosition(), line.EndPosition()))};
}

static void DeleteAtCarets(EditorView& view, GetCaretRange getCaretRange) {
    EditorViewTextChangeOptions options;
    options.checkReadOnly = true;
    options.canApplyToMultipleSelections = true;
    options.zeroLengthEditRangeAdjustFunc = [&](const TextPosition& caret) { return getCaretRange(view, caret); };
    options.blockEditRangeAdjustFunc = [&](const ITextViewLine& line, const text::Range& row) {
        return AdjustRow(view, line, row, getCaretRange);
    };
    auto batch = view.Selection().CreateBatch();
    bool isDone = view.TextChangeActions().DeleteSelectedText(text::TextChangeTypes::Delete, options);
    if (!isDone) MoveThroughVirtualSpace(view, getCaretRange);
}

static bool IsLoneCaretAtStart(EditorView& view) {
    return view.Selection().IsLoneCaret() && view.Selection().CaretPosition() == TextPosition::Zero;
}

bool BackspaceAction::CanExecute(EditorView& view) const {
    return TextChangeActionBase::CanExecute(view) && !IsLoneCaretAtStart(view);
}

void BackspaceAction::Execute(EditorView& view) {
    if (!TypedSigns::Of(view)->TakeBack(view)) DeleteAtCarets(view, GetCharacterBefore);
}

bool BackspaceToPreviousWordAction::CanExecute(EditorView& view) const {
    return TextChangeActionBase::CanExecute(view) && !IsLoneCaretAtStart(view);
}

void BackspaceToPreviousWordAction::Execute(EditorView& view) {
    DeleteAtCarets(view, GetWordBefore);
}

bool DeleteAction::CanExecute(EditorView& view) const {
    const auto& selection = view.Selection();
    bool isAtEnd = selection.IsLoneCaret() && selection.CaretOffset() >= view.CurrentSnapshot()->Length();
    return TextChangeActionBase::CanExecute(view) && !isAtEnd;
}

void DeleteAction::Execute(EditorView& view) {
    DeleteAtCarets(view, GetCharacterBehind);
}

void DeleteToNextWordAction::Execute(EditorView& view) {
    DeleteAtCarets(view, GetWordBehind);
}

// Lines

template <class Function>
static void DeleteWidenedRanges(EditorView& view, const Function& widen) {
    const auto& selection = view.Selection();
    auto change = CreateEdit(view, text::TextChangeTypes::Delete);
    std::vector<text::TextRange> widenedRanges;
    int32_t deletedUpTo = 0;
    for (const TextPositionRange& range : selection.GetPositionRanges()) {
        text::TextRange deleted = widen(range.NormalizedTextPositionRange());
        widenedRanges.push_back(deleted);
        deleted.startOffset = std::max(deleted.startOffset, deletedUpTo);
        if (deleted.Length() <= 0) continue;
        change->DeleteText(deleted);
        deletedUpTo = deleted.endOffset;
    }
    if (selection.Mode() == SelectionModes::Block || change->Operations().empty()) {
        ApplyEdit(view, *change);
    } else {
        // Carets that were in virtual space come back from there.
        change->Apply(widenedRanges, selection.Ranges().PrimaryIndex(), text::TextRangeTrackingModes::Default);
    }
}

void DeleteToLineStartAction::Execute(EditorView& view) {
    DeleteWidenedRanges(view, [&](const TextPositionRange& range) {
        return text::TextRange(view.GetViewLine(range.startPosition)->StartOffset(),
                               view.PositionToOffset(range.endPosition));
    });
}

void DeleteToLineEndAction::Execute(EditorView& view) {
    DeleteWidenedRanges(view, [&](const TextPositionRange& range) {
        return text::TextRange(view.PositionToOffset(range.startPosition), view.GetViewLine(range.endPosition)->EndOffset());
    });
}

void DeleteLineAction::Execute(EditorView& view) {
    DeleteWidenedRanges(view, [&](const TextPositionRange& range) {
        return text::TextRange(view.GetViewLine(range.startPosition)->StartOffset(),
                               view.GetViewLine(range.endPosition)->EndOffsetIncludingLineTerminator());
    });
}

}  // namespace veltramond::editor
