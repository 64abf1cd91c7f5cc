/*
 * Answers questions about one line of a laid-out text: where its characters end, how high it is,
 * which character lies at a point and which boxes cover a range. The numbers come from the
 * platform's canvas layout, whose metrics the line points to without owning them. Positions behind
 * the text are worked out from the width of a blank.
 */
#include "veltramond/ui/drawing/text_layout_line.h"

#include "veltramond/ui/drawing/text_layout.h"

#include <algorithm>
#include <cmath>
#include <string_view>

namespace veltramond::ui {

TextLayoutLine::TextLayoutLine(const TextLayout& layout, int lineIndex)
    : layout(&layout), metrics(&layout.canvasLayout.LineMetrics()[static_cast<size_t>(lineIndex)]), lineIndex(lineIndex) {}

// The metrics count the line break with the line, so it is taken off here: a line at 0 with
// "ab\r\n" counts four characters and ends at 2.
int TextLayoutLine::EndCharacterIndex() const {
    int end = StartCharacterIndex() + CharacterCount();
    if (!HasHardLineBreak()) return end;
    auto text = std::u16string_view(layout->canvasLayout.Text()).substr(0, static_cast<size_t>(end));
    return end - (text.ends_with(u"\r\n") ? 2 : 1);
}

double TextLayoutLine::Baseline() const {
    return layout->SpaceAbove() + metrics->baseline;
}

// Rounding up the text's height keeps the sum whole, as both spaces are whole already: a spacing
// of 5 gives 3 above and 2 below.
double TextLayoutLine::Height() const {
    return layout->SpaceAbove() + std::ceil(metrics->height) + layout->SpaceBelow();
}

std::optional<int> TextLayoutLine::HitTest(Point point) const {
    if (point.y < 0 || point.y >= Height()) return std::nullopt;
    if (point.x >= Width() && point.x < Width() + layout->SpaceWidth()) return EndCharacterIndex();
    // Asking at the line's top makes the added space above and below count as the text beside it.
    auto hit = layout->canvasLayout.HitTest({point.x, metrics->top});
    return hit.isInside ? std::optional(hit.region.characterIndex) : std::nullopt;
}

TextBounds TextLayoutLine::GetCharacterBounds(int characterIndex, bool allowVirtualSpace) const {
    if (characterIndex < EndCharacterIndex()) {
        auto region = layout->canvasLayout.GetCharacterRegions(characterIndex, 1).front();
        return {{region.bounds.x, 0, region.bounds.width, Height()}, region.isRightToLeft};
    }
    double distance = allowVirtualSpace ? (characterIndex - EndCharacterIndex()) * layout->SpaceWidth() : 0;
    return {{Width() + distance, 0, layout->SpaceWidth(), Height()}};
}

std::vector<TextBounds> TextLayoutLine::GetTextBounds(int characterIndex, int characterCount, bool allowVirtualSpace) const {
    int lineEnd = StartCharacterIndex() + CharacterCount();
    int start = std::max(characterIndex, StartCharacterIndex());
    int end = characterIndex + characterCount;
    // Only the last line has virtual space: behind the others, the text goes on.
    bool isLastLine = lineEnd == layout->textProvider.Length();
    if (!isLastLine) end = std::min(end, lineEnd);
    if (end < start) return {};

    double blank = layout->SpaceWidth();
    auto behindText = [&](int from, double width) { return TextBounds{{Width() + from * blank, 0, width, Height()}}; };
    int textEnd = EndCharacterIndex();
    // For a text end of 10 and a range from 12 to 15, virtual space gives a box two blanks behind
    // the text and three blanks wide.
    if (start >= textEnd) {
        return {allowVirtualSpace ? behindText(start - textEnd, (end - start) * blank) : behindText(0, 0)};
    }

    std::vector<TextBounds> bounds;
    for (const auto& region : layout->canvasLayout.GetCharacterRegions(start, std::min(end, lineEnd) - start)) {
        bounds.push_back({{region.bounds.x, 0, region.bounds.width, Height()}});
    }
    if (end > textEnd && allowVirtualSpace) bounds.push_back(behindText(0, (end - textEnd) * blank));
    if (end > textEnd && !allowVirtualSpace && HasHardLineBreak()) bounds.push_back(behindText(0, blank));
    return bounds;
}

}  // namespace veltramond::ui
