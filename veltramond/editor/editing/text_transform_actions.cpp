#include "veltramond/editor/editing/text_transform_actions.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/document_edit.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/text_position_finder.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <algorithm>

namespace veltramond::editor {

using text::TextChangeTypes;
using text::TextPosition;
using text::TextPositionRange;
using text::TextRange;

// Copies

static void DuplicateLine(EditorView& view, const TextPosition& caret) {
    if (view.IsVirtualLine(caret)) return;
    auto lines = view.CurrentSnapshot()->Lines();
    text::Range shown = GetShownLines(view, TextPositionRange(caret));
    TextRange text(lines.GetLineTextRange(shown.min).startOffset, lines.GetLineTextRange(shown.max).endOffset);
    auto change = CreateEdit(view, TextChangeTypes::Duplicate);
    change->InsertText(text.startOffset, view.CurrentSnapshot()->GetSubstring(text) + u"\n");
    TextPositionRange newCaret(TextPosition{caret.line + shown.Length() + 1, caret.character});
    change->SetPostSelectionPositionRanges(TextPositionRange::CreateCollection(newCaret, false));
    change->Apply();
}

/// Each row is repeated behind itself.
static void DuplicateBlock(EditorView& view) {
    auto change = CreateEdit(view, TextChangeTypes::Duplicate);
    for (const TextRange& row : view.Selection().GetTextRanges()) {
        change->InsertText(row.LastOffset(), view.CurrentSnapshot()->GetSubstring(row));
    }
    ApplyEdit(view, *change);
}

void DuplicateAction::Execute(EditorView& view) {
    const auto& selection = view.Selection();
    if (selection.IsZeroLength()) return DuplicateLine(view, selection.CaretPosition());
    if (selection.Mode() == SelectionModes::Block) return DuplicateBlock(view);
    TextRange selected = selection.TextRange().NormalizedTextRange();
    auto change = CreateEdit(view, TextChangeTypes::Duplicate);
    change->InsertText(selected.endOffset, view.CurrentSnapshot()->GetSubstring(selected));
    TextRange copy(selected.endOffset, selected.endOffset + selected.Length());
    change->Apply({&copy, 1}, 0, std::nullopt);
}

// Exchanges

/// Two ranges of one text change places; the caret goes behind the second. What is not to be seen takes no part.
static void Transpose(EditorView& view, const text::TextChangeType& type, const TextRange& first, const TextRange& second) {
    const text::TextSnapshot& snapshot = *view.CurrentSnapshot();
    if (HasHiddenText(view, {first.startOffset, second.endOffset})) return;
    auto change = CreateEdit(view, type);
    change->ReplaceText(first, snapshot.GetSubstring(second));
    change->ReplaceText(second, snapshot.GetSubstring(first));
    TextRange caret(second.endOffset);
    change->Apply({&caret, 1}, 0, std::nullopt);
}

void TransposeCharactersAction::Execute(EditorView& view) {
    auto line = view.CurrentSnapshotLine();
    auto step = [&](int32_t offset, int32_t delta) {
        TextRange character = view.CurrentSnapshot()->GetCharacterTextRange(offset + delta);
        return delta > 0 ? character.endOffset : character.startOffset;
    };
    int32_t middle = view.Selection().EndOffset();
    if (line.Length() == 0) return;
    if (middle == line.StartOffset()) {
        middle = step(middle, 1);
    } else if (middle == line.EndOffset()) {
        middle = step(middle, -1);
    }
    bool isBetweenCharacters = line.StartOffset() < middle && middle < line.EndOffset();
    if (!isBetweenCharacters) return;
    Transpose(view, TextChangeTypes::TransposeCharacters, {step(middle, -1), middle}, {middle, step(middle, 1)});
}

void TransposeWordsAction::Execute(EditorView& view) {
    auto reader = view.CurrentSnapshot()->GetReader(view.Selection().EndOffset());
    auto isAtWord = [&] { return base::IsLetterOrDigit(reader.Character()); };
    auto readWord = [&] {
        int32_t start = reader.Offset();
        reader.GoToCurrentWordEnd();
        return TextRange(start, reader.Offset());
    };
    reader.GoToCurrentWordStart();
    if (!isAtWord()) reader.GoToPreviousWordStart();
    if (!isAtWord()) return;
    TextRange first = readWord();
    reader.GoToNextWordStart();
    if (!isAtWord()) reader.GoToNextWordStart();
    if (!isAtWord()) return;
    Transpose(view, TextChangeTypes::TransposeWords, first, readWord());
}

}  // namespace veltramond::editor
