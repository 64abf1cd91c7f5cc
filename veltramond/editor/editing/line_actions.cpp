#include "veltramond/editor/editing/line_actions.h"

#include "veltramond/editor/editing/document_edit.h"
#include "veltramond/editor/editing/indent_provider.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/editor_view_text_change_actions.h"

#include <algorithm>

namespace veltramond::editor {

using text::TextChangeTypes;
using text::TextPosition;
using text::TextPositionRange;

// Moving

static text::TextRange GetRangeOfLines(const text::TextSnapshotLineCollection& lines, const text::Range& lineRange) {
    return {lines.GetLineTextRange(lineRange.min).startOffset, lines.GetLineTextRange(lineRange.max).endOffset};
}

/// Applies a change that has moved the selected lines, and the selection with them.
static void ApplyMove(EditorView& view, text::TextChange& change, const text::Range& selected, int32_t lineDelta) {
    auto& selection = view.Selection();
    auto lines = view.CurrentSnapshot()->Lines();
    TextPositionRange range = selection.PositionRange();
    bool isLastNow = selected.max + lineDelta == lines.Count() - 1;
    for (TextPosition* position : {&range.startPosition, &range.endPosition}) {
        // The start of the next line may have been selected, and there is none any more.
        bool isGone = isLastNow && position->line > selected.max;
        if (isGone) *position = {selected.max, lines.GetLineTextRange(selected.max).Length()};
        position->line += lineDelta;
    }
    change.SetPostSelectionPositionRanges(TextPositionRange::CreateCollection(range, selection.Ranges().IsBlock()));
    change.Apply();
}

void MoveSelectedLinesUpAction::Execute(EditorView& view) {
    auto lines = view.CurrentSnapshot()->Lines();
    text::Range selected = GetSelectedLines(view, view.Selection().PositionRange());
    if (selected.min == 0 || view.IsVirtualLine(view.Selection().LastPosition())) return;
    text::Range above = GetShownLines(view, TextPositionRange(TextPosition{selected.min - 1, 0}));
    text::TextRange textAbove = GetRangeOfLines(lines, above);

    auto change = CreateEdit(view, TextChangeTypes::MoveSelectedLinesUp);
    change->DeleteText({textAbove.startOffset, textAbove.endOffset + 1});
    change->InsertText(GetRangeOfLines(lines, selected).endOffset, u"\n" + view.CurrentSnapshot()->GetSubstring(textAbove));
    ApplyMove(view, *change, selected, -(above.Length() + 1));
}

void MoveSelectedLinesDownAction::Execute(EditorView& view) {
    auto lines = view.CurrentSnapshot()->Lines();
    text::Range selected = GetSelectedLines(view, view.Selection().PositionRange());
    if (selected.max == lines.Count() - 1) return;
    text::Range below = GetShownLines(view, TextPositionRange(TextPosition{selected.max + 1, 0}));
    text::TextRange textBelow = GetRangeOfLines(lines, below);

    auto change = CreateEdit(view, TextChangeTypes::MoveSelectedLinesDown);
    change->InsertText(GetRangeOfLines(lines, selected).startOffset,
                       view.CurrentSnapshot()->GetSubstring(textBelow) + u"\n");
    change->DeleteText({textBelow.startOffset - 1, textBelow.endOffset});
    ApplyMove(view, *change, selected, below.Length() + 1);
}

void TransposeLinesAction::Execute(EditorView& view) {
    auto lines = view.CurrentSnapshot()->Lines();
    TextPosition caret = view.Selection().EndPosition();
    if (view.IsVirtualLine(caret)) return;
    text::Range upper = GetShownLines(view, TextPositionRange(caret));
    if (upper.min == 0 && upper.max == lines.Count() - 1) return;
    if (upper.max == lines.Count() - 1) upper = GetShownLines(view, TextPositionRange(TextPosition{upper.min - 1, 0}));
    text::Range lower = GetShownLines(view, TextPositionRange(TextPosition{upper.max + 1, 0}));
    text::TextRange upperText = GetRangeOfLines(lines, upper);
    text::TextRange lowerText = GetRangeOfLines(lines, lower);

    auto change = CreateEdit(view, TextChangeTypes::TransposeLines);
    change->InsertText(upperText.startOffset, view.CurrentSnapshot()->GetSubstring(lowerText) + u"\n");
    change->DeleteText({upperText.endOffset, lowerText.endOffset});
    int32_t upperStart = upper.min + lower.Length() + 1;
    TextPositionRange newCaret(
        TextPosition{upperStart, std::min(caret.character, lines.GetLineTextRange(upper.min).Length())});
    change->SetPostSelectionPositionRanges(TextPositionRange::CreateCollection(newCaret, false));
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
        if (line.Index() != lastLine) {
            lastLine = line.Index();
            int32_t place = isAbove ? line.StartOffset() : line.EndOffset();
            int32_t context = isAbove ? line.FirstNonWhitespaceCharacterOffset() : place;
            auto indentation = GetNewLineIndentText(*view.Corvanta().Document(), {snapshot, context}, line.IndentAmount());
            change->InsertText(place, isAbove ? indentation + u"\n" : u"\n" + indentation);
            carets.emplace_back(change->Operations().back().InsertionEndOffset() - (isAbove ? 1 : 0));
        }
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
