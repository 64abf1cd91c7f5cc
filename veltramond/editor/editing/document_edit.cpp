/*
 * Helpers for actions that build a text change of their own. An action creates the change, finds
 * the lines or ranges it is about, fills in operations and hands it to ApplyEdit, which also
 * carries the selection over. The line helpers build on each other: shown lines are widened by
 * collapsed regions, selected lines drop an untouched last line, and edited lines narrow a single
 * line again.
 */
#include "veltramond/editor/editing/document_edit.h"

#include "veltramond/editor/view/editor_view.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"

#include <algorithm>

namespace veltramond::editor {

Ref<text::TextChange> CreateEdit(EditorView& view, const text::TextChangeType& type) {
    return view.CurrentSnapshot()->CreateTextChange(type, {.checkReadOnly = true,
                                                           .offsetDelta = text::TextChangeOffsetDelta::SequentialOnly,
                                                           .source = Value(view.shared_from_this())});
}

bool ApplyEdit(EditorView& view, text::TextChange& change, text::TextRangeTrackingModes trackingModes) {
    if (change.Operations().empty()) return false;
    auto& selection = view.Selection();
    bool canWrapAnew = selection.Mode() == SelectionModes::Block && view.WordWrapMode() != WordWrapMode::None;
    if (!canWrapAnew) return change.Apply(*selection.CopyRanges(), trackingModes);

    // The rows are taken before the change, as their offsets belong to the old text. Once it is
    // applied they are translated to the new version and handed back, so that a block over wrapped
    // lines keeps its rows.
    auto rows = selection.GetTextRanges();
    auto batch = selection.CreateBatch();
    if (!change.Apply(*selection.CopyRanges(), trackingModes)) return false;
    for (auto& row : rows) {
        row = text::TextRange::Translate(*change.Snapshot()->Version(), *view.CurrentSnapshot()->Version(), row,
                                         trackingModes);
    }
    selection.KeepBlockRows(rows);
    return true;
}

text::TextRange GetTextRange(EditorView& view, const text::TextPositionRange& positionRange) {
    return {view.PositionToOffset(positionRange.startPosition), view.PositionToOffset(positionRange.endPosition)};
}

// If the last line, 2, has 5 characters, position 4;2 takes two line breaks and two blanks. A
// following call for 4;5 starts at 4;2 and adds only three blanks. A position within the text
// gives nothing and leaves filledUpTo alone.
std::u16string FillUpTo(EditorView& view, const text::TextPosition& position, text::TextPosition& filledUpTo) {
    text::TextPosition textEnd = view.OffsetToPosition(view.PositionToOffset(position));
    if (position <= textEnd) return {};
    text::TextPosition start = std::max(textEnd, filledUpTo);
    filledUpTo = position;
    int32_t lineBreaks = position.line - start.line;
    int32_t blanks = position.character - (lineBreaks > 0 ? 0 : start.character);
    return std::u16string(static_cast<size_t>(lineBreaks), u'\n') + std::u16string(static_cast<size_t>(blanks), u' ');
}

text::Range GetShownLines(EditorView& view, const text::TextPositionRange& positionRange) {
    auto lines = view.CurrentSnapshot()->Lines();
    auto& regions = *view.CollapsedRegionManager();
    int32_t lastLine = lines.Count() - 1;
    int32_t first = std::min(positionRange.FirstPosition().line, lastLine);
    int32_t last = std::min(positionRange.LastPosition().line, lastLine);
    // A region that hides the end of the line above joins both lines. The search goes on from the
    // line where it starts, since another region may end there.
    while (first > 0) {
        auto hidden = regions.GetCollapsedRange(lines.GetLineTextRange(first - 1).endOffset);
        if (hidden.IsDeleted()) break;
        first = lines.IndexOf(hidden.startOffset);
    }
    while (last < lastLine) {
        auto hidden = regions.GetCollapsedRange(lines.GetLineTextRange(last).endOffset);
        if (hidden.IsDeleted()) break;
        last = lines.IndexOf(hidden.endOffset);
    }
    return {first, last};
}

text::Range GetSelectedLines(EditorView& view, const text::TextPositionRange& positionRange) {
    bool isLastLineSelected = positionRange.LastPosition().character > 0 || positionRange.Lines() == 1;
    if (isLastLineSelected) return GetShownLines(view, positionRange);
    text::TextPosition last{positionRange.LastPosition().line - 1, 0};
    return GetShownLines(view, {{positionRange.FirstPosition().line, 0}, last});
}

text::Range GetEditedLines(EditorView& view, const text::TextPositionRange& positionRange) {
    text::Range lines = GetSelectedLines(view, positionRange);
    if (positionRange.Lines() == 1) lines.max = lines.min;
    return lines;
}

std::vector<text::TextRange> GetSelectedTextOrLines(EditorView& view) {
    auto lines = view.CurrentSnapshot()->Lines();
    std::vector<text::TextRange> found;
    for (text::TextRange range : view.Selection().GetTextRanges()) {
        range = range.NormalizedTextRange();
        if (range.IsZeroLength()) range = lines.GetLineTextRange(lines.IndexOf(range.startOffset));
        // Relies on ranges that come in order: 4 to 8 and 6 to 10 become 4 to 10. Two carets in
        // one empty line give equal ranges without an overlap, so the second is dropped by
        // comparison.
        if (!found.empty() && range.startOffset < found.back().endOffset) {
            found.back() = text::TextRange::Union(found.back(), range);
        } else if (found.empty() || found.back() != range) {
            found.push_back(range);
        }
    }
    return found;
}

bool HasHiddenText(EditorView& view, const text::TextRange& textRange) {
    auto hidden =
        view.CollapsedRegionManager()->GetCollapsedRanges({view.CurrentSnapshot(), textRange.NormalizedTextRange()});
    return hidden.Count() > 0;
}

}  // namespace veltramond::editor
