/*
 * Answers for one row of a shared TextLayout in the terms of the view: document offsets, positions
 * with virtual space, and places in the text area. Character indices given to or returned by this
 * class count from the start of the row, while the layout counts from the start of its whole text,
 * so the conversions add or subtract the row's first index. Places in the layout are relative to
 * the row; margin and y are added on the way out, and the left margin is taken off on the way in.
 * The row keeps its own offsets, which have to move together with those of the layout.
 */
#include "veltramond/editor/view/lines/text_view_line.h"

#include "veltramond/base/rounding.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/lines/text_layout.h"
#include "veltramond/editor/view/selection/text_position_finder.h"
#include "veltramond/editor/view/text_view.h"

#include <algorithm>

namespace veltramond::editor {

TextViewLine::TextViewLine(TextView& view, Ref<TextLayout> givenLayout, int layoutLineIndex,
                           const platform::Thickness& margin)
    : view(view), layout(std::move(givenLayout)), layoutLineIndex(layoutLineIndex), margin(margin) {
    auto row = layout->GetRow(layoutLineIndex);
    const auto& text = layout->Text();
    // The first row starts at the start of the range and not at its first visible character, so
    // hidden text at the very front still belongs to it.
    startOffset = layoutLineIndex == 0 ? text.TextRange().startOffset : text.ToOffset(row.characterIndex);
    endOffset = text.ToOffset(row.characterIndex + row.characterCount);
    hasHardLineBreak = row.hasHardLineBreak;
    // A first row is a continuation too if its range starts in the middle of a line, that is, if
    // no line feed stands in front of it.
    isWrapped = layoutLineIndex > 0 || (startOffset > 0 && (*Snapshot())[startOffset - 1] != u'\n');
    // Comes last, as it compares the spacers with the offsets set above.
    OpenGaps();
}

TextViewLine::~TextViewLine() = default;

// The row that holds the start of a spacer's range gets the top margin, the one that holds its end
// the bottom margin. With rows 0-30 and 30-60, a spacer over 5-40 opens a gap above the first and
// below the second.
void TextViewLine::OpenGaps() {
    for (const auto& spacer : layout->IntraLineSpacers()) {
        // An offset at the end of a row belongs to the next one. The last line has no next one, so
        // it also takes the offset at the end of the document.
        auto isHere = [&](int32_t offset) { return startOffset <= offset && (offset < endOffset || IsLastLine()); };
        double top = isHere(spacer.snapshotRange.StartOffset()) ? spacer.tag->TopMargin() : 0;
        double bottom = isHere(spacer.snapshotRange.EndOffset()) ? spacer.tag->BottomMargin() : 0;
        if (top <= 0 && bottom <= 0) continue;
        // Gaps at the same row overlap instead of adding up: margins of 4 and 10 make 10.
        margin.top = std::max(margin.top, top);
        margin.bottom = std::max(margin.bottom, bottom);
        intraLineSpacers.push_back(spacer);
    }
}

const Ref<text::TextSnapshot>& TextViewLine::Snapshot() const {
    return layout->Text().Snapshot();
}

std::vector<text::TextSnapshotRange> TextViewLine::VisibleSnapshotRanges() const {
    auto row = layout->GetRow(layoutLineIndex);
    std::vector<text::TextSnapshotRange> ranges;
    for (const auto& range : layout->Text().GetVisibleRanges(row.characterIndex, row.characterCount)) {
        ranges.emplace_back(Snapshot(), range);
    }
    return ranges;
}

// Positions

const TextViewLine::Positions& TextViewLine::GetPositions() const {
    // Worked out at the first request and then kept.
    if (!positions) {
        positions = {Snapshot()->OffsetToPosition(StartOffset()), Snapshot()->OffsetToPosition(EndOffset())};
        // The row above ends at the same position.
        positions->start.hasFarAffinity = IsWrapped();
    }
    return *positions;
}

text::TextPosition TextViewLine::StartPosition() const {
    return GetPositions().start;
}

text::TextPosition TextViewLine::EndPosition() const {
    return GetPositions().end;
}

text::TextPosition TextViewLine::VisibleStartPosition() const {
    if (layoutLineIndex > 0) return StartPosition();
    // Hidden text at the front sets the two apart: with 10-15 hidden at the start of the row, it
    // starts at 10 but is visible from 15. Later rows take their start from a character of the
    // layout and need no such test.
    int32_t visibleStart = layout->Text().VisibleStartOffset();
    return visibleStart == startOffset ? StartPosition() : Snapshot()->OffsetToPosition(visibleStart);
}

// Its place

Rect TextViewLine::Bounds() const {
    // Contains the margins, and with them the gaps from OpenGaps, while TextBounds leaves them
    // out. A row 200 wide with margins of 10 and 5 is 215 wide here.
    auto row = layout->GetRow(layoutLineIndex);
    return {0, y, row.width + margin.Horizontal(), row.height + margin.Vertical()};
}

Rect TextViewLine::TextBounds() const {
    auto row = layout->GetRow(layoutLineIndex);
    return {margin.left, y + margin.top, row.width, row.height};
}

double TextViewLine::Baseline() const {
    return layout->GetRow(layoutLineIndex).baseline;
}

void TextViewLine::SetChange(TextViewLineChange value) {
    change = value;
    // Must be read before toldY is overwritten below. A line last told at 100 that now stands at
    // 140 reports 40, and the next change counts from 140.
    translationY = value == TextViewLineChange::Translated ? y - toldY : 0;
    // A line that is gone stands where it was last seen.
    if (value == TextViewLineChange::Removed) y = toldY;
    toldY = y;
}

// Moves only the offsets of this row. The shared layout has to follow by the same delta through
// its MoveTo, or the conversions below would mix old offsets with new ones.
void TextViewLine::TranslateOffsets(int32_t delta) {
    startOffset += delta;
    endOffset += delta;
}

// Characters

int TextViewLine::CharacterCount() const {
    // Leaves out the line break, so this count is also the index of the end of the text.
    auto row = layout->GetRow(layoutLineIndex);
    return row.TextEndIndex() - row.characterIndex;
}

int TextViewLine::OffsetToCharacterIndex(int32_t offset) const {
    // Offsets outside the row count as its nearest end, so the index never leaves the row.
    offset = std::clamp(offset, StartOffset(), EndOffset());
    return layout->Text().ToCharacterIndex(offset) - layout->GetRow(layoutLineIndex).characterIndex;
}

int32_t TextViewLine::CharacterIndexToOffset(int characterIndex) const {
    characterIndex = std::clamp(characterIndex, 0, CharacterCount());
    return layout->Text().ToOffset(layout->GetRow(layoutLineIndex).characterIndex + characterIndex);
}

// Compares characters only and so expects a position on the line where the row ends. If the text
// ends at character 10, a position at 14 has 4 virtual characters before it.
int TextViewLine::VirtualCharactersBefore(const text::TextPosition& position) const {
    return position > EndPosition() ? position.character - EndPosition().character : 0;
}

// The offset stops at the end of the row, and virtual characters are added to it: in a row of 10
// characters at the start of its line, character 14 gives 10 + 4 = 14. CharacterIndexToPosition
// goes the opposite way.
int TextViewLine::PositionToCharacterIndex(const text::TextPosition& position) const {
    return OffsetToCharacterIndex(view.PositionToOffset(position)) + VirtualCharactersBefore(position);
}

text::TextPosition TextViewLine::CharacterIndexToPosition(int characterIndex) const {
    int beyond = characterIndex - CharacterCount();
    if (beyond > 0) return {EndPosition().line, EndPosition().character + beyond};
    return view.OffsetToPosition(CharacterIndexToOffset(characterIndex));
}

bool TextViewLine::IsVirtualCharacter(int characterIndex, bool isLineTerminatorVirtual) const {
    // In a row of 10 characters with a hard line break, index 10 is the break and virtual only if
    // the caller says so; 11 is virtual either way. Without a hard break virtual space starts at
    // 10.
    return characterIndex >= CharacterCount() + (hasHardLineBreak && !isLineTerminatorVirtual ? 1 : 0);
}

// From text to places

TextBounds TextViewLine::Place(const Rect& bounds, bool isRightToLeft) const {
    // A hidden line gets NoY for its height, but its horizontal places are still right.
    double top = visibility == TextViewLineVisibility::Hidden ? editor::TextBounds::NoY : y + margin.top + bounds.y;
    return {Rect(bounds.x + margin.left, top, bounds.width, bounds.height), isRightToLeft};
}

TextBounds TextViewLine::BoundsOf(int characterIndex) const {
    int index = layout->GetRow(layoutLineIndex).characterIndex + characterIndex;
    auto bounds = layout->GetCharacterBounds(layoutLineIndex, index);
    return Place(bounds.rect, bounds.isRightToLeft);
}

// The last index is exclusive. Neighbours that touch and run in the same direction become one box,
// so a text laid out in pieces does not fall apart: 0 to 100 and 100 to 250 give one box 250 wide.
std::vector<TextBounds> TextViewLine::BoundsOf(int firstCharacterIndex, int lastCharacterIndex) const {
    int start = layout->GetRow(layoutLineIndex).characterIndex + firstCharacterIndex;
    std::vector<editor::TextBounds> found;
    for (const auto& bounds : layout->GetTextBounds(layoutLineIndex, start, lastCharacterIndex - firstCharacterIndex)) {
        editor::TextBounds next = Place(bounds.rect, bounds.isRightToLeft);
        bool continuesLast =
            !found.empty() && found.back().rect.Right() == next.rect.x && found.back().isRightToLeft == next.isRightToLeft;
        if (continuesLast) {
            found.back().rect.width += next.rect.width;
        } else {
            found.push_back(next);
        }
    }
    return found;
}

TextBounds TextViewLine::GetCharacterBounds(int32_t offset) const {
    return BoundsOf(OffsetToCharacterIndex(offset));
}

TextBounds TextViewLine::GetCharacterBounds(const text::TextPosition& position) const {
    return BoundsOf(PositionToCharacterIndex(position));
}

int TextViewLine::GetCharacterColumn(int32_t offset) const {
    // Measures in blanks of the default width, so wide characters and tabs count for as many
    // columns as they cover. At 7 per blank, x = 56 is column 8; a half goes to the even
    // neighbour, so 17.5 is column 2. The lower limit of 1 prevents a division by zero.
    double x = GetCharacterBounds(offset).rect.x - margin.left;
    return static_cast<int>(base::RoundHalfToEven(x / std::max(1.0, layout->SpaceWidth())));
}

int TextViewLine::GetCharacterColumn(const text::TextPosition& position) const {
    // Virtual characters have no offset, so they are added as one column each.
    return GetCharacterColumn(view.PositionToOffset(position)) + VirtualCharactersBefore(position);
}

std::vector<TextBounds> TextViewLine::GetTextBounds(const text::TextRange& textRange) const {
    // OffsetToCharacterIndex stops at EndOffset(), so a hard line break inside the range is added
    // by hand to get a box as well.
    bool includesLineBreak =
        hasHardLineBreak && textRange.FirstOffset() <= EndOffset() && textRange.LastOffset() >= endOffset;
    int first = OffsetToCharacterIndex(textRange.FirstOffset());
    int last = OffsetToCharacterIndex(textRange.LastOffset()) + (includesLineBreak ? 1 : 0);
    return BoundsOf(first, last);
}

std::vector<TextBounds> TextViewLine::GetTextBounds(const text::TextPositionRange& positionRange) const {
    // Unlike the overload for offsets, this one reaches into virtual space, as the indices may
    // exceed the character count.
    return BoundsOf(PositionToCharacterIndex(positionRange.FirstPosition()),
                    PositionToCharacterIndex(positionRange.LastPosition()));
}

// From places to text

int TextViewLine::LocationToCharacterIndex(double x, LocationToPositionAlgorithm algorithm) const {
    x -= margin.left;
    auto row = layout->GetRow(layoutLineIndex);
    auto hit = layout->HitTest(layoutLineIndex, x);
    // Nothing was hit, so x lies beside the text. Absolute reports that with -1, the others take
    // the nearer end of the row.
    if (!hit) {
        if (algorithm == LocationToPositionAlgorithm::Absolute) return -1;
        return x < 0 ? 0 : CharacterCount();
    }

    int index = *hit - row.characterIndex;
    // The hit is the line break or the stretch just behind the text. Absolute accepts it only
    // where there is a hard line break.
    if (index >= CharacterCount())
        return algorithm == LocationToPositionAlgorithm::Absolute && !hasHardLineBreak ? -1 : CharacterCount();
    // Some fonts share the width of a character out among its code units.
    text::TextRange character = Snapshot()->GetCharacterTextRange(CharacterIndexToOffset(index));
    int first = character.IsZeroLength() ? index : OffsetToCharacterIndex(character.startOffset);
    if (algorithm != LocationToPositionAlgorithm::BestFit) return first;
    int end = OffsetToCharacterIndex(Snapshot()->GetCharacterTextRange(CharacterIndexToOffset(index + 1)).endOffset);
    auto bounds = layout->GetCharacterBounds(layoutLineIndex, row.characterIndex + first);
    Rect last = layout->GetCharacterBounds(layoutLineIndex, row.characterIndex + std::max(first, end - 1)).rect;
    double middle = (std::min(bounds.rect.x, last.x) + std::max(bounds.rect.Right(), last.Right())) / 2;
    return (x >= middle) == bounds.isRightToLeft ? first : end;
}

text::TextPosition TextViewLine::LocationToPosition(double x, LocationToPositionAlgorithm algorithm,
                                                    bool forceVirtualSpace) const {
    double right = Bounds().Right() - margin.right;
    bool hasVirtualSpace = forceVirtualSpace || view.Corvanta().IsVirtualSpaceAtLineEndEnabled();
    // Behind a soft line break the text goes on.
    if (hasVirtualSpace && x >= right && EndPosition() < MaxPosition()) {
        // Every blank's width behind the text is one virtual character, and BestFit rounds to the
        // nearest. With blanks of 8 and the text ending at 100, x = 122 gives (22 + 4) / 8, so 3
        // with BestFit and 22 / 8, so 2 otherwise.
        double blank = layout->SpaceWidth();
        double half = algorithm == LocationToPositionAlgorithm::BestFit ? blank / 2 : 0;
        return {EndPosition().line, EndPosition().character + static_cast<int>((x - right + half) / blank)};
    }
    int index = LocationToCharacterIndex(x, algorithm);
    // Only Absolute gets here with a negative index, for a place without a character.
    if (index < 0) return text::TextPosition::Empty;
    int32_t offset = CharacterIndexToOffset(index);
    text::TextPosition position = view.OffsetToPosition(offset);
    // The start of a wrapped row is the same offset as the end of the row above; the flag keeps
    // the position on this one.
    position.hasFarAffinity = offset == startOffset;
    return position;
}

// Gaps

std::vector<ITextViewLine::IntraTextSpacer> TextViewLine::IntraTextSpacers() const {
    auto row = layout->GetRow(layoutLineIndex);
    std::vector<IntraTextSpacer> found;
    for (auto& gap : layout->Text().GetGaps(row.characterIndex, row.characterCount)) found.push_back(std::move(gap.spacer));
    return found;
}

ITextViewLine::IntraTextSpacer TextViewLine::GetIntraTextSpacerTag(int characterIndex) const {
    // The line break and virtual space have no spacers, so such an index gets an empty one.
    if (characterIndex < 0 || characterIndex >= CharacterCount()) return {};
    auto gaps = layout->Text().GetGaps(layout->GetRow(layoutLineIndex).characterIndex + characterIndex, 1);
    return gaps.empty() ? IntraTextSpacer() : std::move(gaps.front().spacer);
}

TextBounds TextViewLine::GetIntraTextSpacerBounds(const Value& tagKey) const {
    auto row = layout->GetRow(layoutLineIndex);
    for (const auto& gap : layout->Text().GetGaps(row.characterIndex, row.characterCount)) {
        // The key is compared and not the tag, as a new tag for the same thing keeps its key.
        // Without a match the bounds are empty.
        if (gap.spacer.tag->Key() == tagKey) return BoundsOf(gap.characterIndex - row.characterIndex);
    }
    return {};
}

int TextViewLine::FirstNonWhitespaceCharacterIndex() const {
    // The index counts from the start of the row, so it stays right when text in front of the line
    // changes.
    if (!firstNonWhitespaceCharacterIndex) {
        firstNonWhitespaceCharacterIndex =
            layout->FindFirstNonWhitespace(layoutLineIndex) - layout->GetRow(layoutLineIndex).characterIndex;
    }
    return *firstNonWhitespaceCharacterIndex;
}

// Drawing

void TextViewLine::DrawText(ui::CanvasDrawContext& context, Point location) const {
    layout->DrawRow(layoutLineIndex, context, location);
}

std::vector<TextLayoutBackgroundBorderRun> TextViewLine::GetBackgroundBorderRuns() const {
    std::vector<TextLayoutBackgroundBorderRun> runs;
    for (const auto& run : layout->BackgroundBorderRuns()) {
        // The runs belong to the whole layout, and only those that overlap this row are taken. For
        // a row over 30-60, a run over 10-30 merely touches it and is left out, while 10-31 is
        // taken with its full range.
        if (run.textRange.startOffset < endOffset && run.textRange.endOffset > startOffset) runs.push_back(run);
    }
    return runs;
}

}  // namespace veltramond::editor
