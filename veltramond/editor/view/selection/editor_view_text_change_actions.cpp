/*
 * Turns what is asked of the selection into changes of the document. Replacing and deleting are
 * left to a SelectedTextReplacement made for that one call, which comes back to GetBlockRows when
 * it works on a block. Surrounding text is simple enough to be built here, and typing goes through
 * an edit action of the view.
 */
#include "veltramond/editor/view/selection/editor_view_text_change_actions.h"

#include "veltramond/editor/editing/typing_action.h"
#include "veltramond/editor/view/adornments/span_geometry.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/selected_text_replacement.h"
#include "veltramond/text/model/stored_text.h"

#include <algorithm>

namespace veltramond::editor {

bool EditorViewTextChangeActions::ReplaceSelectedText(const text::TextChangeType& type, std::u16string_view text,
                                                      const Options& options) {
    // A pasted text may be as large as the memory: it is copied only where it has to be.
    bool isStored = text.find(u'\r') == text.npos;
    auto stored = isStored ? std::u16string(text) : text::ToStoredText(text).ToString();
    return SelectedTextReplacement(view, type, std::move(stored), options).Apply();
}

// With 4 to 7 selected and brackets as the texts, the first goes to 4, the selection becomes 5 to
// 8, and the second goes to 8. Then 5 to 8 is selected again, or the caret stands at 8, before the
// closing bracket.
bool EditorViewTextChangeActions::InsertSurroundingText(const text::TextChangeType& type, std::u16string_view preText,
                                                        std::u16string_view postText, bool reselects) {
    if (preText.empty() && postText.empty()) return false;
    auto& selection = view.Selection();
    auto batch = selection.CreateBatch();
    text::TextRange selected = selection.TextRange().NormalizedTextRange();
    // The view is named as the source, so that its selection knows the change as its own when it
    // hears of it.
    auto change =
        view.CurrentSnapshot()->CreateTextChange(type, {.checkReadOnly = true, .source = Value(view.shared_from_this())});
    change->SetPreSelectionPositionRanges(selection.CopyRanges());
    if (!preText.empty()) {
        change->InsertText(selected.startOffset, preText);
        // The second insertion is measured in the text that already has the first, so the range
        // moves by the length that was really inserted.
        int32_t length = change->Operations().back().InsertionLength();
        selected = {selected.startOffset + length, selected.endOffset + length};
    }
    if (!postText.empty()) change->InsertText(selected.endOffset, postText);
    text::TextRange left = reselects ? selected : text::TextRange(selected.endOffset);
    return change->Apply({&left, 1}, 0, std::nullopt);
}

void EditorViewTextChangeActions::PerformTyping(std::u16string_view typedText) {
    if (typedText.empty()) return;
    view.SetAreSelectionGrippersActive(false);
    view.ExecuteEditAction(*Make<TypingAction>(std::u16string(typedText), view.Corvanta().IsOverwriteModeActive()));
}

std::vector<EditorViewTextChangeActions::BlockRow> EditorViewTextChangeActions::GetBlockRows(
    const text::TextPositionRange& positionRange, int minimumLines) const {
    // The sides of a block are horizontal locations, not character indices: tabs and wide letters
    // give each line other indices for the same place.
    text::Range columns = SpanGeometry::GetXCoordinateRange(view, positionRange);
    auto indexAt = [](const ITextViewLine& line, int32_t x) {
        return line.PositionToCharacterIndex(line.LocationToPosition(x, LocationToPositionAlgorithm::BestFit, true));
    };
    std::vector<BlockRow> rows;
    auto line = view.GetViewLine(positionRange.FirstPosition());
    // Rows go on below the selection until there are enough. A block of two view lines with a
    // minimum of five gets three more.
    while (line->StartPosition() <= positionRange.LastPosition() || static_cast<int>(rows.size()) < minimumLines) {
        int32_t first = indexAt(*line, columns.min);
        // A block without width gets the same index twice, and so an empty range in each row.
        int32_t last = columns.min == columns.max ? first : indexAt(*line, columns.max);
        rows.push_back({line, {first, last}});
        bool isLast = line->IsVirtualLine() || line->IsLastLine();
        // Behind the last line there is no offset to ask for, so further rows are virtual lines,
        // found by stepping on from the one before.
        line = isLast ? view.GetViewLine(*line, 1, true) : view.GetViewLine(line->EndOffsetIncludingLineTerminator());
    }
    return rows;
}

}  // namespace veltramond::editor
