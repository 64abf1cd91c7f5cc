/*
 * Holds the outcome of one layout pass as a shared constant vector, so copies are cheap and stay
 * intact when the view gets newer lines. The widest line is found once, on construction.
 */
#include "veltramond/editor/view/lines/text_view_line_collection.h"

#include <algorithm>

namespace veltramond::editor {

TextViewLineCollection::TextViewLineCollection() : TextViewLineCollection({}, {}, 0) {}

TextViewLineCollection::TextViewLineCollection(Lines lines, Size textAreaSize, double defaultLineHeight)
    : lines(std::make_shared<const Lines>(std::move(lines))),
      textAreaSize(textAreaSize),
      defaultLineHeight(defaultLineHeight) {
    // The parameter of the same name was moved from, so this must read the member.
    for (const auto& line : *this->lines) maxWidth = std::max(maxWidth, line->Bounds().width);
}

int TextViewLineCollection::IndexOf(const ITextViewLine& line) const {
    // Lines are compared by address, not by the text they show.
    auto place = std::ranges::find(*lines, &line, [](const auto& each) -> const ITextViewLine* { return each.get(); });
    return place == lines->end() ? -1 : static_cast<int>(place - lines->begin());
}

int TextViewLineCollection::FullyVisibleCount() const {
    auto isFullyVisible = [](const auto& line) { return line->Visibility() == TextViewLineVisibility::FullyVisible; };
    int count = static_cast<int>(std::ranges::count_if(*lines, isFullyVisible));
    if (count == 0 || defaultLineHeight <= 0 || !isFullyVisible(lines->back())) return count;
    // With three lines wholly in view, 65 left below and a line height of 20, a page has six
    // lines.
    double spaceBelow = textAreaSize.height - lines->back()->Bounds().Bottom();
    return count + std::max(0, static_cast<int>(spaceBelow / defaultLineHeight));
}

text::TextPosition TextViewLineCollection::FirstVisiblePosition() const {
    return lines->empty() ? text::TextPosition::Zero : lines->front()->VisibleStartPosition();
}

text::TextSnapshotRange TextViewLineCollection::SnapshotRange() const {
    if (lines->empty()) return text::TextSnapshotRange::Deleted;
    // The break that ends the last line is left out.
    return {lines->front()->Snapshot(), lines->front()->StartOffset(), lines->back()->EndOffset()};
}

}  // namespace veltramond::editor
