/*
 * Builds one change that replaces the selection, and settles what is selected afterwards. Apply
 * chooses between separate ranges and the rows of a block; both walk from top to bottom through
 * the snapshot taken at the start and pass each place to Replace. Places are measured in the old
 * text throughout, while running totals turn them into places in the new one and keep neighbours
 * from being replaced or padded twice. These totals only grow, so the order matters, and an object
 * serves for one call of Apply.
 */
#include "veltramond/editor/view/selection/selected_text_replacement.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/indent_provider.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/text_position_finder.h"
#include "veltramond/text/model/string_helper.h"

#include <algorithm>
#include <cmath>

namespace veltramond::editor {

using text::TextPosition;
using text::TextPositionRange;

// Without a source the view itself is named, which lets its selection recognise the change as its
// own. Replace hands over offsets of the old text in ascending order, which is what the offset
// delta is set for.
static text::TextChangeOptions MakeChangeOptions(const EditorViewTextChangeOptions& options, EditorView& view) {
    return {.canMergeIntoPreviousChange = options.canMergeIntoPreviousChange,
            .customData = options.customData,
            .checkReadOnly = options.checkReadOnly,
            .offsetDelta = text::TextChangeOffsetDelta::SequentialOnly,
            .retainSelection = options.retainSelection,
            .source = options.source.IsNull() ? Value(view.shared_from_this()) : options.source};
}

SelectedTextReplacement::SelectedTextReplacement(EditorView& view, const text::TextChangeType& type, std::u16string text,
                                                 const EditorViewTextChangeOptions& options)
    : view(view),
      selection(view.Selection()),
      text(std::move(text)),
      options(options),
      snapshot(view.CurrentSnapshot()),
      change(snapshot->CreateTextChange(type, MakeChangeOptions(options, view))),
      isBlockSelected(selection.Mode() == SelectionModes::Block && !selection.IsZeroLength()) {}

bool SelectedTextReplacement::Apply() {
    // A caret that deletes has nothing to remove unless a function widens it, to the character
    // behind it for example.
    bool isLoneCaret = selection.Ranges().Count() == 1 && selection.IsZeroLength();
    if (isLoneCaret && text.empty() && !options.zeroLengthEditRangeAdjustFunc) return false;
    change->SetPreSelectionPositionRanges(selection.CopyRanges());
    bool isBlockText = options.isBlock && !text.empty();
    if (!isBlockSelected && !isBlockText) return ReplaceRanges();
    // The rows will hold views into this text, so it has to be complete before they are looked
    // for. Separate ranges get their own indent each, as they may be on lines with different ones.
    text += GetIndentText(selection.FirstOffset());
    return ReplaceRows();
}

// Takes a range of the old text and answers where its new text lies in the changed one. Replacing
// 4 to 6 by one letter answers 4 to 5 and leaves a delta of -1; the same letter inserted at 10
// then answers 9 to 10.
text::TextRange SelectedTextReplacement::Replace(text::TextRange range, std::u16string_view newText) {
    // No character loses one of its two units, and none is replaced twice.
    if (range.Length() > 0 && TextPositionFinder::IsWithinCharacter(*snapshot, range.startOffset)) --range.startOffset;
    if (range.Length() > 0 && TextPositionFinder::IsWithinCharacter(*snapshot, range.endOffset)) ++range.endOffset;
    // What an earlier range has replaced is cut off: after one that ended at 12, a range of 10 to
    // 15 becomes 12 to 15, and 10 to 11 becomes an empty one at 12.
    range.startOffset = std::max(range.startOffset, replacedUpTo);
    range.endOffset = std::max(range.endOffset, replacedUpTo);
    replacedUpTo = range.endOffset;

    // Nothing replaced by nothing adds no operation, so the callers can tell from an empty change
    // that there was nothing to do.
    if (range.Length() > 0 || !newText.empty()) change->ReplaceText(range, newText);
    int32_t start = range.startOffset + lengthDelta;
    auto newLength = static_cast<int32_t>(newText.size());
    lengthDelta += newLength - range.Length();
    return {start, start + newLength};
}

// Carets and ranges

bool SelectedTextReplacement::ReplaceRanges() {
    // With smart indentation, the blanks behind the caret would add to the indent of the new line,
    // so they are replaced along with the selection.
    bool dropsBlanks =
        change->Type() == text::TextChangeTypes::Enter && GetIndentMode(*view.Corvanta().Document()) == IndentMode::Smart;
    std::vector<text::TextRange> newSelection;
    for (const TextPositionRange& range : FindRanges()) {
        // An offset cannot lie in virtual space: such a position becomes the last real place
        // before it, and FillUpTo supplies the gap.
        text::TextRange place(view.PositionToOffset(range.FirstPosition()), view.PositionToOffset(range.LastPosition()));
        if (dropsBlanks) place.endOffset = FindEndOfBlanks(place.endOffset);
        // Where nothing is inserted or deleted, a caret in virtual space must not leave blanks
        // behind.
        bool hasTextBehind = !text.empty() || !place.IsZeroLength();
        std::u16string fill = hasTextBehind ? FillUpTo(range) : std::u16string();
        std::u16string indent = GetIndentText(place.startOffset);
        // A text without additions is passed on as it is, which spares a copy of a large one.
        bool isWhole = fill.empty() && indent.empty();
        text::TextRange inserted = isWhole ? Replace(place, text) : Replace(place, fill + text + indent);
        // The padding stays outside the selection; an indent that was added belongs to it.
        auto start = inserted.startOffset + static_cast<int32_t>(fill.size());
        newSelection.emplace_back(options.selectInsertedText ? start : inserted.endOffset, inserted.endOffset);
    }
    if (change->Operations().empty()) return false;

    // Without multiple selections only one range was replaced, so its index is 0 whatever the
    // selection had.
    int32_t primaryIndex = options.canApplyToMultipleSelections ? selection.Ranges().PrimaryIndex() : 0;
    // Applying the change moves the selection, so its former start is read before.
    TextPosition formerFirst = selection.FirstPosition();
    if (!change->Apply(newSelection, primaryIndex, std::nullopt)) return false;
    const auto& lines = view.VisibleViewLines();
    bool wasAboveView = !lines.IsEmpty() && formerFirst < lines[0]->StartPosition();
    if (wasAboveView && selection.Ranges().Count() == 1) CenterCaret();
    return true;
}

std::vector<TextPositionRange> SelectedTextReplacement::FindRanges() const {
    std::vector<TextPositionRange> ranges{selection.PositionRange()};
    if (options.canApplyToMultipleSelections) ranges.assign(selection.Ranges().begin(), selection.Ranges().end());
    if (!options.zeroLengthEditRangeAdjustFunc) return ranges;
    // Going backwards, the range before is still as the user selected it when it is compared. With
    // 2 to 5 selected and a caret at 7 that would take 4 to 7, the caret takes nothing. Where a
    // caret reaches forward over the next range, Replace cuts that one.
    for (size_t i = ranges.size(); i-- > 0;) {
        if (!ranges[i].IsZeroLength()) continue;
        TextPositionRange adjusted = options.zeroLengthEditRangeAdjustFunc(ranges[i].endPosition);
        bool overlapsPrevious = i > 0 && adjusted.FirstPosition() < ranges[i - 1].LastPosition();
        if (!overlapsPrevious) ranges[i] = adjusted;
    }
    return ranges;
}

int32_t SelectedTextReplacement::FindEndOfBlanks(int32_t offset) const {
    auto reader = snapshot->GetBufferReader(offset);
    // Blanks inside a collapsed region stay, as the user does not see them.
    auto isHidden = [&] { return !view.CollapsedRegionManager()->GetCollapsedRange(reader.Offset()).IsDeleted(); };
    while (reader.Peek() != u'\n' && base::IsWhiteSpace(reader.Peek()) && !isHidden()) reader.Read();
    return reader.Offset();
}

std::u16string SelectedTextReplacement::GetIndentText(int32_t offset) const {
    if (change->Type() != text::TextChangeTypes::Enter) return {};
    auto lines = snapshot->Lines();
    // Only the indent before the offset counts: when the caret stands within the blanks of a line,
    // those behind it are not added.
    int32_t amount = lines[lines.IndexOf(offset)].GetIndentAmountBefore(offset);
    return GetNewLineIndentText(*view.Corvanta().Document(), {snapshot, offset}, amount);
}

void SelectedTextReplacement::CenterCaret() const {
    // Starting from the present state leaves alone whatever is not set below.
    TextViewScrollState state = view.ScrollState();
    state.verticalAnchorTextPosition = selection.CaretPosition();
    state.verticalAnchorPlacement = TextViewVerticalAnchorPlacement::Center;
    state.verticalAmountOffset = 0;
    state.canScrollPastDocumentEnd = view.Corvanta().CanScrollPastDocumentEnd();
    view.Scroller().ScrollTo(state);
}

// Blocks

static void CollapseToEnd(text::TextRange& range) {
    range.startOffset = range.endOffset;
}

bool SelectedTextReplacement::ReplaceRows() {
    TextPosition firstStart, firstEnd, lastEnd;
    std::vector<text::TextRange> inserted;
    // Each row refers to the old text. The loop turns it into a replacement and works out where it
    // comes to lie, since the corners of the new block have to be known before the change is
    // applied.
    auto rows = FindRows();
    // What is selected as a block afterwards has to be one.
    size_t width = 0;
    bool isBlockKept = options.isBlock && options.selectInsertedText;
    // The longest row sets the width: with the rows "a" and "abc" it is 3. Where no block has to
    // be kept, it is 0 and pads nothing.
    for (const Row& row : rows) width = isBlockKept ? std::max(width, row.text.size()) : 0;
    // Beside tabs and wide letters, rows begin where they can.
    const double tolerance = view.DefaultSpaceWidth() / 4;
    bool areAligned = true;
    // What happens to a row moves those below: up, where a closed fold is replaced, and along the line that wrapped rows
    // share.
    int32_t deletedLines = 0, shift = 0;
    TextPosition formerEnd;
    for (const Row& row : rows) {
        areAligned &= std::abs(row.x - rows.front().x) < tolerance;
        // The shift only applies to a row that begins on the line where the one before ended, as
        // wrapped rows do.
        if (inserted.empty() || row.position.line != formerEnd.line) shift = 0;
        // A row that gets no text gets no padding either, so deleting a block does not lengthen
        // short lines.
        std::u16string fill = row.text.empty() ? std::u16string() : FillUpTo(TextPositionRange(row.position));
        std::u16string rowText(row.text);
        char16_t next = snapshot->GetBufferReader(row.range.endOffset).Peek();
        bool isFollowed = next != u'\n' && next != u'\0';
        // Blanks are added only where text follows that would otherwise move into the block. At
        // the end of a line, the missing width stays virtual.
        if (isFollowed) rowText.resize(std::max(width, rowText.size()), u' ');
        text::TextRange place = Replace(row.range, fill + rowText);
        auto length = static_cast<int32_t>(rowText.size());
        TextPosition start = FindStart(row, fill);
        start.line -= deletedLines;
        start.character += shift;
        // The corner counts the full width even where no blanks were written, as a block may end
        // in virtual space.
        lastEnd = {start.line, start.character + std::max(length, static_cast<int32_t>(width))};
        if (inserted.empty()) {
            firstStart = start;
            firstEnd = lastEnd;
        }
        // Counted from the end, the range leaves out the padding in front of the text.
        inserted.emplace_back(place.endOffset - length, place.endOffset);
        formerEnd = snapshot->OffsetToPosition(row.range.endOffset);
        // A row that contains a closed fold may span several lines. Replacing it moves the rows
        // below up by that many.
        deletedLines += formerEnd.line - snapshot->OffsetToPosition(row.range.startOffset).line;
        // Where 4 to 6 was replaced by one letter, the new text ends at 5, so the next row on that
        // line moves by -1.
        shift = start.character + length - formerEnd.character;
    }
    if (change->Operations().empty()) return false;

    // A deleted block, one line put into each row, and a pasted block that stays selected all
    // leave a block. Without inserted text to select, it has no width and is a caret in each row.
    bool leavesBlock = text.empty() || IsForEachRow() || (options.isBlock && options.selectInsertedText);
    if (leavesBlock) {
        if (!options.selectInsertedText) std::ranges::for_each(inserted, &CollapseToEnd);
        // The batch holds the change and the exact rows together, so that they count as one change
        // of the selection.
        auto batch = selection.CreateBatch();
        if (!ApplyToBlock(options.selectInsertedText ? firstStart : firstEnd, lastEnd)) return false;
        // Rows that are too short have nothing to delete, and still belong to the block.
        if (!areAligned && text.empty()) areAligned = selection.GetTextRanges() == inserted;
        // Two corners alone may describe other places than those that were replaced, as beside
        // tabs, so the selection is given the rows themselves.
        selection.KeepBlockRows(inserted, areAligned);
        return true;
    }
    // A block of text leaves one caret behind its last row. Any other text went into the first row
    // alone, so the caret belongs there.
    text::TextRange caret = options.isBlock ? inserted.back() : inserted.front();
    if (!options.selectInsertedText) CollapseToEnd(caret);
    return change->Apply({&caret, 1}, 0, std::nullopt);
}

// Finds where the text of a row begins once it is padded. Tabs take fewer characters than the
// columns they cover: a line of 3 characters that is padded with two tabs has its row begin at
// character 5. Padding that begins new lines starts counting at 0.
TextPosition SelectedTextReplacement::FindStart(const Row& row, std::u16string_view fill) const {
    if (fill.empty()) return row.position;
    TextPosition filled = text::StringHelper::GetTextPositionDelta(fill);
    int32_t before = filled.line > 0 ? 0 : view.OffsetToPosition(row.range.startOffset).character;
    return {row.position.line, before + filled.character};
}

bool SelectedTextReplacement::IsForEachRow() const {
    return isBlockSelected && options.canApplyToBlockEdit && !options.isBlock && text.find(u'\n') == std::u16string::npos;
}

std::vector<SelectedTextReplacement::Row> SelectedTextReplacement::FindRows() const {
    // These are views into the member, which therefore must not change while rows are in use. A
    // line break at the end gives one more, empty row.
    std::vector<std::u16string_view> texts{text};
    if (options.isBlock) {
        for (size_t end; (end = texts.back().find(u'\n')) != std::u16string_view::npos;) {
            std::u16string_view rest = texts.back().substr(end + 1);
            texts.back() = texts.back().substr(0, end);
            texts.push_back(rest);
        }
    }
    std::vector<Row> rows;
    // There are at least as many rows as lines of text, if need be below the selection or the end
    // of the document.
    for (auto& [line, columns] :
         view.TextChangeActions().GetBlockRows(selection.PositionRange(), static_cast<int>(texts.size()))) {
        // Whatever is not selected makes room, and stays.
        bool isRowSelected = isBlockSelected && line->StartPosition() <= selection.LastPosition();
        if (!isRowSelected) columns.max = columns.min;
        if (isRowSelected && options.blockEditRangeAdjustFunc) columns = options.blockEditRangeAdjustFunc(*line, columns);
        text::TextRange range(line->CharacterIndexToOffset(columns.min), line->CharacterIndexToOffset(columns.max));
        TextPosition position = line->CharacterIndexToPosition(columns.min);
        auto selectedPart = text::TextRange::Intersect(line->TextRange(), selection.TextRange());
        // When a block of text replaces an ordinary selection, each row replaces the selected part
        // of its own line.
        if (!isBlockSelected && selectedPart.Length() > 0) {
            range = selectedPart;
            position = view.OffsetToPosition(range.startOffset);
        }
        std::u16string_view rowText;
        if (IsForEachRow()) {
            rowText = text;
        } else if (rows.size() < texts.size()) {
            // Rows beyond the last line of text get an empty one, so their selected part is only
            // deleted.
            rowText = texts[rows.size()];
        }
        rows.push_back({range, position, line->GetCharacterBounds(position).rect.x, rowText});
    }
    return rows;
}

bool SelectedTextReplacement::ApplyToBlock(const TextPosition& first, const TextPosition& last) {
    // The caret keeps to the corner where it was: a block selected backwards has its end at the
    // first place again.
    bool isCaretFirst = isBlockSelected && !selection.IsNormalized();
    TextPositionRange block = isCaretFirst ? TextPositionRange(last, first) : TextPositionRange(first, last);
    // The block is recorded with the change, from where the selection takes it when it hears of
    // the edit, and again on redo.
    change->SetPostSelectionPositionRanges(TextPositionRange::CreateCollection(block, true));
    return change->Apply();
}

// Virtual space

std::u16string SelectedTextReplacement::FillUpTo(const TextPositionRange& range) {
    const TextPosition& position = range.FirstPosition();
    // Going to an offset and back gives the last real place at or before the position. If that is
    // the position itself, there is no gap.
    TextPosition textEnd = view.OffsetToPosition(view.PositionToOffset(position));
    if (position <= textEnd) return {};
    // Carets in the same virtual space share their padding. Where a line ends at 4, carets at 6
    // and 9 add 2 and then 3 columns, not 5.
    TextPosition start = std::max(textEnd, filledUpTo);
    filledUpTo = std::max(filledUpTo, range.LastPosition());
    // What is deleted behind one caret may reach over the next one.
    if (position <= start) return {};

    // A position below the last line needs line breaks first, and then blanks from the start of
    // its own line.
    int32_t newLines = position.line - start.line;
    std::u16string fill(static_cast<size_t>(newLines), u'\n');
    // Without the fill, the lines are still created, but the text begins at their start.
    if (!options.virtualCharacterFill) return fill;
    if (newLines == 0) return GetBlanks(view.GetCharacterColumn(start), position.character - start.character);
    // The columns of a block are counted in characters.
    return fill + (options.isBlock ? std::u16string(static_cast<size_t>(position.character), u' ')
                                   : GetBlanks(0, position.character));
}

std::u16string SelectedTextReplacement::GetBlanks(int column, int width) const {
    const auto& document = *view.Corvanta().Document();
    int tabSize = document.TabSize();
    // The distance to the next tab stop, and 0 at one. With a tab size of 4, column 6 gives 2 and
    // column 8 gives 0.
    int toTabStop = (tabSize - column % tabSize) % tabSize;
    // Up to the tab stop, blanks are exact where a tab could reach too far.
    if (document.AutoConvertTabsToSpaces() || width <= toTabStop) return std::u16string(static_cast<size_t>(width), u' ');
    std::u16string firstTab(toTabStop > 0 ? 1 : 0, u'\t');
    // The first tab only covers the rest of its stop. From column 6 with a width of 7 it takes 2,
    // and the other 5 are counted from a tab stop, as an indent is.
    return firstTab + text::StringHelper::GetIndentText(false, tabSize, width - toTabStop);
}

}  // namespace veltramond::editor
