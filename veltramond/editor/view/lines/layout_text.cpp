/*
 * Maps a stretch of a snapshot to the characters that a layout shows. The constructor walks over
 * hidden ranges and spacers and cuts the stretch into parts: visible text, or a gap that counts as
 * one character. The parts are in order both by offset and by character index, so lookups in
 * either direction can use a binary search. ForEachPart cuts them to a span of characters for the
 * methods that collect text, ranges and gaps.
 */
#include "veltramond/editor/view/lines/layout_text.h"

#include "veltramond/ui/drawing/text_provider.h"

#include <algorithm>

namespace veltramond::editor {

// Hidden ranges must come in order and without overlaps, as position is set from each in turn. For
// text 0 to 10, with 3 to 6 hidden under its own spacer and another spacer at 8, the parts are
// text 0-3, gap at 3, text 6-8, gap at 8 and text 8-10. They begin at characters 0, 3, 4, 6 and 7,
// and the length is 9.
LayoutText::LayoutText(const text::TextSnapshotRange& snapshotRange, std::vector<text::TextRange> hiddenRanges,
                       std::vector<Spacer> givenSpacers)
    : snapshot(snapshotRange.Snapshot()), textRange(snapshotRange.TextRange()), spacers(std::move(givenSpacers)) {
    auto startOf = [](const Spacer& spacer) { return spacer.snapshotRange.StartOffset(); };
    std::ranges::stable_sort(spacers, {}, startOf);
    int32_t position = textRange.startOffset;
    size_t next = 0;
    auto addVisible = [&](int32_t end, bool includesEnd) {
        for (; next < spacers.size() && startOf(spacers[next]) < end + (includesEnd ? 1 : 0); ++next) {
            int32_t place = startOf(spacers[next]);
            if (place < position) continue;
            AddText(position, place);
            AddGap(place, 0, static_cast<int>(next));
            position = place;
        }
        AddText(position, end);
        position = end;
    };

    for (const text::TextRange& hidden : hiddenRanges) {
        text::TextRange range = text::TextRange::Intersect(hidden, textRange);
        if (range.IsDeleted() || range.IsZeroLength()) continue;
        // Leaves spacers at the start itself for the search below. One that starts before the
        // stretch is passed over, so a range hidden since an earlier stretch gets no gap here.
        addVisible(range.startOffset, false);
        auto isInPlace = [&](const Spacer& spacer) { return spacer.snapshotRange.TextRange() == hidden; };
        auto spacer = std::find_if(spacers.begin() + static_cast<std::ptrdiff_t>(next), spacers.end(), isInPlace);
        if (spacer != spacers.end()) {
            AddGap(range.startOffset, range.Length(), static_cast<int>(spacer - spacers.begin()));
        }
        // Other spacers that start in the hidden text are skipped and get no gap.
        position = range.endOffset;
        while (next < spacers.size() && startOf(spacers[next]) < position) ++next;
    }
    // What starts at the end belongs to the next line, if there is one.
    addVisible(textRange.endOffset, textRange.endOffset == snapshot->Length());
}

void LayoutText::AddText(int32_t start, int32_t end) {
    if (start >= end) return;
    parts.push_back({start, end - start, length, -1});
    length += end - start;
}

void LayoutText::AddGap(int32_t offset, int32_t hiddenLength, int spacerIndex) {
    parts.push_back({offset, hiddenLength, length++, spacerIndex});
}

// With 3 to 6 hidden behind a gap at character 3, offset 4 gives 3 and offset 6 gives 4. Hidden
// text without a spacer has no part, so the minimum stops at the end of the text before it.
int LayoutText::ToCharacterIndex(int32_t offset) const {
    // Of a gap and the text behind it, both at one offset, the text is meant.
    auto next = std::ranges::upper_bound(parts, offset, {}, &Part::offset);
    if (next == parts.begin()) return 0;
    const Part& part = *std::prev(next);
    if (part.IsText()) return part.characterIndex + std::min(offset - part.offset, part.textLength);
    return part.characterIndex + (offset >= part.offset + part.textLength ? 1 : 0);
}

std::vector<LayoutText::Part>::const_iterator LayoutText::FindPart(int characterIndex) const {
    auto next = std::ranges::upper_bound(parts, characterIndex, {}, &Part::characterIndex);
    return next == parts.begin() ? next : std::prev(next);
}

int32_t LayoutText::ToOffset(int characterIndex) const {
    if (characterIndex >= length) return textRange.endOffset;
    if (characterIndex < 0) return textRange.startOffset;
    auto part = FindPart(characterIndex);
    return part->offset + (part->IsText() ? characterIndex - part->characterIndex : 0);
}

// Passes on each part with its characters inside the span, last not included. The final test drops
// empty spans and those behind the end, for which FindPart still returns the last part.
template <class Function>
void LayoutText::ForEachPart(int characterIndex, int characterCount, const Function& function) const {
    int end = characterIndex + characterCount;
    for (auto part = FindPart(characterIndex); part != parts.end() && part->characterIndex < end; ++part) {
        int first = std::max(characterIndex, part->characterIndex);
        int last = std::min(end, part->EndIndex());
        if (first < last) function(*part, first, last);
    }
}

// The text holds no character for a gap, yet a gap's index counts the gaps before it. New gaps are
// added to what the list already holds.
std::u16string LayoutText::GetText(int characterIndex, int characterCount, std::vector<ui::TextSpacer>& gaps) const {
    std::u16string text;
    ForEachPart(characterIndex, characterCount, [&](const Part& part, int first, int last) {
        if (part.IsText()) {
            text += snapshot->GetSubstring(part.offset + first - part.characterIndex, last - first,
                                           text::LineTerminator::Newline);
        } else {
            const auto& tag = *spacers[static_cast<size_t>(part.spacerIndex)].tag;
            gaps.push_back({.characterIndex = first - characterIndex, .size = tag.Size(), .baseline = tag.Baseline()});
        }
    });
    return text;
}

std::vector<text::TextRange> LayoutText::GetVisibleRanges(int characterIndex, int characterCount) const {
    std::vector<text::TextRange> ranges;
    ForEachPart(characterIndex, characterCount, [&](const Part& part, int first, int last) {
        if (!part.IsText()) return;
        text::TextRange range(part.offset + first - part.characterIndex, part.offset + last - part.characterIndex);
        // A gap that hides nothing does not split the range: 6-8 and 8-10 become 6-10. Hidden text
        // leaves a hole.
        if (!ranges.empty() && ranges.back().endOffset == range.startOffset) {
            ranges.back().endOffset = range.endOffset;
        } else {
            ranges.push_back(range);
        }
    });
    return ranges;
}

std::vector<LayoutText::Gap> LayoutText::GetGaps(int characterIndex, int characterCount) const {
    std::vector<Gap> gaps;
    if (spacers.empty()) return gaps;
    ForEachPart(characterIndex, characterCount, [&](const Part& part, int first, int) {
        if (part.IsText()) return;
        const Spacer& spacer = spacers[static_cast<size_t>(part.spacerIndex)];
        // Built from the part's offset, since MoveTo shifts the parts but not the ranges in
        // spacers.
        gaps.push_back({first, {{snapshot, part.offset, part.offset + spacer.snapshotRange.Length()}, spacer.tag}});
    });
    return gaps;
}

int32_t LayoutText::VisibleStartOffset() const {
    if (parts.empty()) return textRange.startOffset;
    const Part& first = parts.front();
    bool isNothing =
        !first.IsText() && first.textLength > 0 && spacers[static_cast<size_t>(first.spacerIndex)].tag->Size().width == 0;
    return isNothing ? first.offset + first.textLength : first.offset;
}

// The text of the stretch must be unchanged, for lengths and character indexes stay as they are.
// The snapshot is exchanged even when nothing moves.
void LayoutText::MoveTo(const Ref<text::TextSnapshot>& newSnapshot, int32_t offsetDelta) {
    snapshot = newSnapshot;
    if (offsetDelta == 0) return;
    textRange = {textRange.startOffset + offsetDelta, textRange.endOffset + offsetDelta};
    for (Part& part : parts) part.offset += offsetDelta;
}

}  // namespace veltramond::editor
