/*
 * Works out where a caret lands when it moves by characters, rows or words, without changing the
 * view. Character moves cross one character or collapsed region at a time within a row, and an
 * outer loop decides when to enter the next row or virtual space. Row moves rely on the geometry
 * of the view lines, word moves on the word break finder of the current snapshot.
 */
#include "veltramond/editor/view/selection/text_position_finder.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/text/model/word_break_finder.h"

#include <algorithm>

namespace veltramond::editor {

// Characters

bool TextPositionFinder::IsWithinCharacter(const text::TextSnapshot& snapshot, int32_t offset) {
    return offset > 0 && base::IsLowSurrogate(snapshot[offset]) && base::IsHighSurrogate(snapshot[offset - 1]);
}

// A place without a spacer is a step. A spacer over no text is a gap, and one over text counts
// only if the region collapsed at its start has exactly the same range.
bool TextPositionFinder::IsStep(const ITextViewLine& line, int characterIndex) const {
    auto spacer = line.GetIntraTextSpacerTag(characterIndex);
    if (!spacer.tag) return true;
    const text::TextRange& range = spacer.snapshotRange.TextRange();
    auto* regions = view.CollapsedRegionManager();
    return !range.IsZeroLength() && regions && regions->GetCollapsedRange(range.startOffset) == range;
}

// Passes over gaps until one real step is made. False means that only gaps, or nothing, lay before
// the start of the row, though the index may have moved.
bool TextPositionFinder::StepLeft(const ITextViewLine& line, int& characterIndex) const {
    bool hasStepped = false;
    while (characterIndex > 0 && !hasStepped) hasStepped = IsStep(line, --characterIndex);
    int32_t offset = line.CharacterIndexToOffset(characterIndex);
    // A landing inside a character goes back to its start: at offset 4 in a character from 3 to 5,
    // the index drops by 1.
    characterIndex -= offset - line.Snapshot()->GetCharacterTextRange(offset).startOffset;
    return hasStepped;
}

bool TextPositionFinder::StepRight(const ITextViewLine& line, int& characterIndex) const {
    bool hasStepped = false;
    while (characterIndex < line.CharacterCount() && !hasStepped) hasStepped = IsStep(line, characterIndex++);
    int32_t offset = line.CharacterIndexToOffset(characterIndex);
    characterIndex += line.Snapshot()->GetCharacterTextRange(offset).endOffset - offset;
    return hasStepped;
}

text::TextPosition TextPositionFinder::GetPositionForCharacterDelta(const text::TextPosition& position, int characterDelta,
                                                                    bool wrapsAtLineTerminators,
                                                                    bool forceVirtualSpace) const {
    if (characterDelta == 0) return position;
    bool hasVirtualSpace = forceVirtualSpace || view.Corvanta().IsVirtualSpaceAtLineEndEnabled();
    bool canWrap = wrapsAtLineTerminators && !hasVirtualSpace;
    bool isForward = characterDelta > 0;
    int steps = std::abs(characterDelta);

    auto line = view.GetViewLine(position);
    int index = line->PositionToCharacterIndex(position);
    if (hasVirtualSpace && !isForward) {
        // Virtual columns are given back first, one step each. With 10 characters, index 14 and 6
        // steps, 4 lead to index 10 and 2 remain for the text. Within the text the clamp yields 0.
        int back = std::clamp(index - line->CharacterCount(), 0, steps);
        index -= back;
        steps -= back;
    }
    // Without virtual space, a position beyond the row's end counts as the end itself.
    if (!hasVirtualSpace) index = std::min(index, line->CharacterCount());

    while (steps > 0) {
        if (isForward ? StepRight(*line, index) : StepLeft(*line, index)) {
            --steps;
            continue;
        }
        bool isAtEnd = isForward ? line->IsLastLine() || line->IsVirtualLine() : line->IsFirstLine();
        if (!canWrap || isAtEnd) break;
        // The row entered tells what kind of break was crossed: going forward, whether it
        // continues the row above; going back, whether it ends in a hard break. Only a hard break
        // uses up a step.
        line = isForward ? line->NextLine() : line->PreviousLine();
        index = isForward ? 0 : line->CharacterCount();
        // A soft line break takes no room in the text.
        bool wasHardLineBreak = isForward ? !line->IsWrapped() : line->HasHardLineBreak();
        if (wasHardLineBreak) --steps;
    }
    // Steps left over at the row's end become virtual columns: 3 left move the index 3 further.
    if (hasVirtualSpace && isForward) index += steps;

    text::TextPosition found = line->CharacterIndexToPosition(index);
    // The start of a wrapped row shares its offset with the end of the row above, so the flag
    // tells which of the two is meant.
    found.hasFarAffinity = index == 0 && line->IsWrapped();
    return found;
}

// Lines

text::TextPosition TextPositionFinder::GetPositionForLineDelta(const text::TextPosition& position, int lineDelta,
                                                               std::optional<double> preferredHorizontalLocation,
                                                               bool forceVirtualSpace) const {
    if (lineDelta == 0) return position;
    // A location given by the caller wins, so that repeated moves can keep their column across
    // short rows.
    double x = preferredHorizontalLocation ? *preferredHorizontalLocation : view.GetCharacterHorizontalLocation(position);
    auto line = view.GetViewLine(*view.GetViewLine(position), lineDelta);
    return line->LocationToPosition(x, LocationToPositionAlgorithm::BestFit, forceVirtualSpace);
}

text::TextPosition TextPositionFinder::GetPositionForLineStart(const text::TextPosition& position) const {
    return view.GetViewLine(position)->StartPosition();
}

text::TextPosition TextPositionFinder::GetPositionForLineEnd(const text::TextPosition& position) const {
    return view.GetViewLine(position)->EndPosition();
}

// Words

int32_t TextPositionFinder::Find(FindWord findWord, int32_t offset) const {
    auto snapshot = view.CurrentSnapshot();
    return (*text::WordBreakFinderOf(*snapshot).*findWord)({snapshot, offset});
}

int32_t TextPositionFinder::FindCurrentWordStart() const {
    return Find(&text::IWordBreakFinder::FindCurrentWordStart, view.Selection().CaretOffset());
}

int32_t TextPositionFinder::FindCurrentWordEnd() const {
    return Find(&text::IWordBreakFinder::FindCurrentWordEnd, view.Selection().CaretOffset());
}

int32_t TextPositionFinder::FindNextWordStart() const {
    return FindNextWordStart(view.Selection().CaretOffset());
}

int32_t TextPositionFinder::FindPreviousWordStart() const {
    return FindPreviousWordStart(view.Selection().CaretOffset());
}

int32_t TextPositionFinder::FindNextWordStart(int32_t offset) const {
    return Find(&text::IWordBreakFinder::FindNextWordStart, offset);
}

int32_t TextPositionFinder::FindPreviousWordStart(int32_t offset) const {
    return Find(&text::IWordBreakFinder::FindPreviousWordStart, offset);
}

}  // namespace veltramond::editor
