/*
 * Answers for a line without text by plain arithmetic on a grid of blanks. A character index is
 * the same number as a position's character, and a place is that number times the default blank's
 * width, behind the left padding. No text has to be laid out for this.
 */
#include "veltramond/editor/view/lines/virtual_text_view_line.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/text_view.h"

#include <algorithm>
#include <cmath>

namespace veltramond::editor {

VirtualTextViewLine::VirtualTextViewLine(TextView& view, const text::TextPosition& startPosition)
    : view(view), snapshot(view.CurrentSnapshot()), startPosition(startPosition) {}

int32_t VirtualTextViewLine::StartOffset() const {
    // Whatever the line number, the offset is the end of the text as it was at construction.
    return snapshot->Length();
}

int VirtualTextViewLine::PositionToCharacterIndex(const text::TextPosition& position) const {
    // Negative characters become 0, and there is no upper limit.
    return std::max(0, position.character);
}

text::TextPosition VirtualTextViewLine::CharacterIndexToPosition(int characterIndex) const {
    return {startPosition.line, std::max(0, characterIndex)};
}

TextBounds VirtualTextViewLine::BoundsOf(int characterIndex) const {
    double width = view.DefaultSpaceWidth();
    // With a padding of 10 and blanks 8 wide, index 3 starts at 34.
    return {Rect(view.TextAreaPadding().left + characterIndex * width, TextBounds::NoY, width, view.DefaultLineHeight())};
}

int VirtualTextViewLine::LocationToCharacterIndex(double x, LocationToPositionAlgorithm algorithm) const {
    double column = (x - view.TextAreaPadding().left) / view.DefaultSpaceWidth();
    bool isNearest = algorithm == LocationToPositionAlgorithm::BestFit;
    // With the same sizes, x = 30 is column 2.5: the nearest edge is 3, while the other two
    // algorithms give 2. Places left of the text give 0.
    return std::max(0, static_cast<int>(std::floor(column + (isNearest ? 0.5 : 0))));
}

text::TextPosition VirtualTextViewLine::LocationToPosition(double x, LocationToPositionAlgorithm algorithm,
                                                           bool forceVirtualSpace) const {
    bool hasVirtualSpace = forceVirtualSpace || view.Corvanta().IsVirtualSpaceAtLineEndEnabled();
    // Without virtual space, each place leads to the start of the line.
    return CharacterIndexToPosition(hasVirtualSpace ? LocationToCharacterIndex(x, algorithm) : 0);
}

}  // namespace veltramond::editor
