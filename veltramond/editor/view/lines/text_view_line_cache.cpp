/*
 * Keeps the rows in one vector sorted by offset, found by binary search, with gaps where text was
 * not laid out or was let go. An edit goes through it in two steps: Follow shifts the offsets of
 * the rows once for each operation, and MoveTo then brings their layouts and positions to the new
 * snapshot. Between the two steps a row and its layout disagree about offsets.
 */
#include "veltramond/editor/view/lines/text_view_line_cache.h"

#include "veltramond/editor/view/lines/text_layout.h"
#include "veltramond/text/model/text_change_operation.h"

#include <algorithm>

namespace veltramond::editor {

// An end offset belongs to the next row, except in the last line of the document. With rows 0 to 5
// and 5 to 9, offset 5 gives the second row.
size_t TextViewLineCache::IndexOf(int32_t offset) const {
    auto endsBefore = [offset](const Ref<TextViewLine>& line) {
        int32_t end = line->EndOffsetIncludingLineTerminator();
        return end < offset || (end == offset && !line->IsLastLine());
    };
    return static_cast<size_t>(std::ranges::partition_point(lines, endsBefore) - lines.begin());
}

bool TextViewLineCache::IsSameLayout(size_t index, size_t nextIndex) const {
    return nextIndex < lines.size() && lines[index]->layout == lines[nextIndex]->layout;
}

void TextViewLineCache::Erase(size_t first, size_t end, bool onlyWithStyles) {
    if (first >= end) return;
    auto start = lines.begin() + static_cast<std::ptrdiff_t>(first);
    auto last = lines.begin() + static_cast<std::ptrdiff_t>(end);
    auto isErased = [&](const Ref<TextViewLine>& line) { return !onlyWithStyles || line->layout->HasStyles(); };
    lines.erase(std::remove_if(start, last, isErased), last);
}

// The found row may begin behind the offset when there is a gap, hence the check of its start.
Ref<TextViewLine> TextViewLineCache::Find(int32_t offset) const {
    size_t index = IndexOf(offset);
    return index < lines.size() && lines[index]->StartOffset() <= offset ? lines[index] : nullptr;
}

void TextViewLineCache::Add(const Lines& rows) {
    int32_t end = rows.back()->EndOffsetIncludingLineTerminator();
    size_t index = IndexOf(rows.front()->StartOffset());
    size_t behind = index;
    while (behind < lines.size() && lines[behind]->StartOffset() < end) ++behind;
    Erase(index, behind);
    lines.insert(lines.begin() + static_cast<std::ptrdiff_t>(index), rows.begin(), rows.end());
}

void TextViewLineCache::Remove(int32_t firstOffset, int32_t lastOffset, bool onlyWithStyles) {
    size_t first = IndexOf(firstOffset);
    size_t end = IndexOf(lastOffset);
    if (end < lines.size() && lines[end]->StartOffset() <= lastOffset) ++end;
    // A very long line has several layouts, and where one ends depends on the others. Some may not be here.
    while (first > 0 && !lines[first - 1]->HasHardLineBreak()) --first;
    while (end < lines.size() && lines[end]->IsWrapped()) ++end;
    Erase(first, end, onlyWithStyles);
}

void TextViewLineCache::Trim(const TextViewLineCollection& visibleLines, bool keepsMeasuredLines) {
    bool onlyWithStyles = keepsMeasuredLines && lines.size() <= MostLines;
    int visibleCount = visibleLines.Count();
    if (visibleCount == 0 || lines.size() <= static_cast<size_t>(visibleCount) + 2 * SpareLines) return;
    // This may reach past the last row; Erase then does nothing.
    size_t end = IndexOf(visibleLines[visibleCount - 1]->StartOffset()) + SpareLines;
    while (end < lines.size() && IsSameLayout(end - 1, end)) ++end;
    Erase(end, lines.size(), onlyWithStyles);
    size_t first = IndexOf(visibleLines[0]->StartOffset());
    first -= std::min(first, SpareLines);
    while (first > 0 && IsSameLayout(first - 1, first)) --first;
    Erase(0, first, onlyWithStyles);
}

void TextViewLineCache::Follow(const text::TextChangeRangedOperation& operation) {
    Remove(operation.StartOffset(), operation.DeletionEndOffset());
    int32_t delta = operation.LengthDelta();
    if (delta == 0) return;
    // The offsets are still those before the edit. Inserting two characters at 5 removes the row 5
    // to 9 and turns 9 to 12 into 11 to 14.
    for (size_t i = IndexOf(operation.DeletionEndOffset()); i < lines.size(); ++i) lines[i]->TranslateOffsets(delta);
}

void TextViewLineCache::MoveTo(const Ref<text::TextSnapshot>& snapshot) {
    for (size_t i = 0; i < lines.size(); ++i) {
        TextLayout& layout = *lines[i]->layout;
        // A layout shared by several rows must move just once, by the distance its first row has
        // gone.
        if (i == 0 || !IsSameLayout(i - 1, i)) {
            layout.MoveTo(snapshot, lines[i]->StartOffset() - layout.Text().TextRange().startOffset);
        }
        lines[i]->ForgetPositions();
    }
}

}  // namespace veltramond::editor
