/*
 * Breaks a text into lines and answers where its characters stand. The constructor cuts the text
 * at hard breaks. Each paragraph is divided into pieces, FindLineEnd chooses how much of them fits
 * on a line, and AddLine turns that into fragments and metrics, which PlaceFragments puts in their
 * places from left to right. Fragments stay in the order of the text and their x tells the place
 * on the line, so the two orders differ where directions mix. Regions, carets and hits are read
 * from these finished lists. Indices count the units of the whole text, even inside a paragraph.
 */
#include "veltramond/platform/drawing/text_lines.h"

#include "veltramond/base/unicode.h"

#include <algorithm>
#include <cmath>
#include <unicode/ubidi.h>
#include <unicode/ubrk.h>

namespace veltramond::platform {

namespace {

bool IsLineBreak(char16_t character) {
    return character == u'\n' || character == u'\r' || character == 0x2028 || character == 0x2029;
}

}  // namespace

/// Where the lines of a paragraph may end. All places are found in one go, when the first line does not fit: asking for
/// single ones takes a look at the whole text each time when that has no place to break.
class TextLines::Breaks {
public:
    Breaks(std::u16string_view text, int start, int end) : text(text), start(start), end(end) {}

    /// The last one up to an index; the paragraph's start when there is none.
    int LastUpTo(int index) {
        // An empty list means that nothing was looked up yet. FindAll puts in at least the start,
        // so it runs no more than once for a paragraph.
        if (places.empty()) FindAll();
        // The first place is the paragraph's start. For an index from there on, upper_bound lies
        // behind the first place and the step back is valid.
        return *(std::upper_bound(places.begin(), places.end(), index) - 1);
    }

    int FirstAfter(int index) {
        if (places.empty()) FindAll();
        auto place = std::upper_bound(places.begin(), places.end(), index);
        return place == places.end() ? end : *place;
    }

private:
    void FindAll() {
        // One iterator serves all texts, since opening one is slow.
        static UBreakIterator* const iterator = [] {
            UErrorCode error = U_ZERO_ERROR;
            return ubrk_open(UBRK_LINE, "", nullptr, 0, &error);
        }();
        // Stands there even without an iterator. LastUpTo then gives the start, and FindLineEnd
        // cuts wherever the width ends.
        places.push_back(start);
        if (!iterator) return;
        UErrorCode error = U_ZERO_ERROR;
        // The iterator sees the paragraph alone and counts from 0, so the start is added to what
        // it gives.
        ubrk_setText(iterator, text.data() + start, end - start, &error);
        while (ubrk_next(iterator) != UBRK_DONE) places.push_back(start + ubrk_current(iterator));
    }

    std::u16string_view text;
    int start;
    int end;
    std::vector<int> places;
};

double TextFragment::WidthOf(int first, int last) const {
    // The width of a tab depends on where it stands on its line, so the fragment knows it and the
    // piece does not. AddLine sets it before anything is measured.
    if (piece->kind == TextPiece::Kind::Tab) return last > first ? width : 0;
    return piece->Offset(last) - piece->Offset(first);
}

// Text that runs to the left begins at the fragment's right edge, so the left edge of a range is
// where its last character ends. With x 10, width 30 and three characters of 10, the first one
// stands at 10 + 30 - 10 = 30; running to the right, it stands at 10.
double TextFragment::LeftOf(int first, int last) const {
    return piece->IsRightToLeft() ? x + width - WidthOf(start, last) : x + WidthOf(start, first);
}

// An empty text gets one empty line, and so does the end of a text behind its last break, since
// the loop stops only at a paragraph that reaches the end of the text.
TextLines::TextLines(std::u16string_view text, const TextShape& shape, const Settings& settings) : settings(settings) {
    int length = static_cast<int>(text.size());
    int start = 0;
    while (true) {
        int end = start;
        while (end < length && !IsLineBreak(text[static_cast<size_t>(end)])) ++end;
        AddParagraph(text, start, end, shape);
        if (end == length) break;

        bool isPair = text.substr(static_cast<size_t>(end)).starts_with(u"\r\n");
        start = end + (isPair ? 2 : 1);
        // The break belongs to the line in front of it, but adds no width. For "a\r\nb" the first
        // paragraph ends at 1 and the next starts at 3, so the count grows from 1 to 3.
        metrics.back().characterCount += start - end;
        metrics.back().hasHardLineBreak = true;
    }
}

std::span<const TextFragment> TextLines::FragmentsOf(int line) const {
    size_t first = firstFragments[static_cast<size_t>(line)];
    size_t last = firstFragments[static_cast<size_t>(line) + 1];
    return std::span(fragments).subspan(first, last - first);
}

void TextLines::AddParagraph(std::u16string_view text, int start, int end, const TextShape& shape) {
    // The pieces must stay where they are, since fragments point to them. When the outer vector
    // grows, it moves the inner ones, and their elements keep their addresses.
    std::span<const TextPiece> pieces =
        paragraphs.emplace_back(DivideParagraph(text, start, end, shape, settings.isRightToLeft));
    Breaks breaks(text, start, end);
    // Runs at least once, so that an empty paragraph gets its line too.
    do {
        while (!pieces.empty() && pieces.front().end <= start) pieces = pieces.subspan(1);
        // Lies behind the start as long as there is text left, because FindLineEnd takes at least
        // one group. Otherwise this loop would not end.
        int lineEnd = settings.isWrapping ? FindLineEnd(text, pieces, start, end, breaks) : end;
        AddLine(text, pieces, start, lineEnd, *shape.fonts.At(start));
        start = lineEnd;
    } while (start < end);
}

// Adds up widths in the order of the text and returns the index where the line ends. Pieces that
// fit are passed whole; only the one that crosses the width is searched group by group. No piece
// may end at or before the start, or its width would be negative.
int TextLines::FindLineEnd(std::u16string_view text, std::span<const TextPiece> pieces, int start, int end,
                           Breaks& breaks) const {
    double x = 0;
    for (const TextPiece& piece : pieces) {
        int index = std::max(start, piece.start);
        double width = piece.kind == TextPiece::Kind::Tab ? TabWidth(x) : piece.Offset(piece.end) - piece.Offset(index);
        if (x + width <= settings.requestedWidth) {
            x += width;
            continue;
        }
        while (index < piece.end) {
            int next = piece.GroupEnd(index);
            double step = piece.kind == TextPiece::Kind::Tab ? width : piece.Offset(next) - piece.Offset(index);
            bool isBlank = base::IsWhiteSpace(text[static_cast<size_t>(index)]) && piece.kind != TextPiece::Kind::Object;
            // Blanks may stick out, so a line does not break in front of them. The first group
            // stays on the line even when it is too wide.
            if (x + step > settings.requestedWidth && !isBlank && index > start) {
                int wordStart = breaks.LastUpTo(index);
                // No place to break on this line: the word is cut between two groups.
                if (wordStart <= start) return index;
                // A word that will be cut anyway begins beside its indentation.
                bool isIndented = std::all_of(text.begin() + start, text.begin() + wordStart, base::IsWhiteSpace);
                if (!isIndented) return wordStart;
                // The recursive call needs the pieces from the word on, by the same rule as here.
                auto isBefore = [&](const TextPiece& other) { return other.end <= wordStart; };
                auto rest = pieces.subspan(static_cast<size_t>(std::ranges::find_if_not(pieces, isBefore) - pieces.begin()));
                // Tries the word on a line of its own. With room for six characters of equal
                // width, "  longword" does not fit at index 6; from 2 the word would end at 8 and
                // not at 10, so it is cut anyway and stays beside its indentation up to 6. The
                // word in "  words" fits alone, so the line ends at 2.
                bool isCut = FindLineEnd(text, rest, wordStart, end, breaks) < breaks.FirstAfter(wordStart);
                return isCut ? index : wordStart;
            }
            x += step;
            index = next;
        }
    }
    return end;
}

// Leaves the hard break out of the count; the constructor adds it afterwards. The font only serves
// a line without characters.
void TextLines::AddLine(std::u16string_view text, std::span<const TextPiece> pieces, int start, int end,
                        const FontFace& font) {
    CanvasLineMetrics line;
    line.characterIndex = start;
    line.characterCount = end - start;
    while (line.trailingWhitespaceCount < end - start &&
           base::IsWhiteSpace(text[static_cast<size_t>(end - line.trailingWhitespaceCount - 1)])) {
        ++line.trailingWhitespaceCount;
    }
    int blanksStart = end - line.trailingWhitespaceCount;

    size_t first = fragments.size();
    if (firstFragments.empty()) firstFragments.push_back(0);
    // Heights above and below the baseline grow apart from each other. Text with 12 above and 4
    // below beside an object with 20 above and nothing below makes a line of 24, with its baseline
    // at 20.
    double above = start == end ? font.Baseline() : 0;
    double below = start == end ? font.LineHeight() - font.Baseline() : 0;
    double x = 0;
    for (const TextPiece& piece : pieces) {
        TextFragment fragment{&piece, std::max(start, piece.start), std::min(end, piece.end)};
        if (fragment.start >= fragment.end) break;
        // The tab starts at the sum of the widths in front of it in the text, as in FindLineEnd,
        // so both get the same width.
        fragment.width = piece.kind == TextPiece::Kind::Tab ? TabWidth(x) : fragment.WidthOf(fragment.start, fragment.end);
        x += fragment.width;
        fragments.push_back(fragment);

        bool isObject = piece.kind == TextPiece::Kind::Object;
        double baseline = isObject ? piece.object.baseline : piece.font->Baseline();
        double height = isObject ? piece.object.size.height : piece.font->LineHeight();
        above = std::max(above, baseline);
        below = std::max(below, height - baseline);
    }
    firstFragments.push_back(fragments.size());
    PlaceFragments(first);

    if (!metrics.empty()) line.top = metrics.back().top + metrics.back().height;
    line.height = above + below;
    line.baseline = above;
    line.widthIncludingTrailingWhitespace = line.width = x;
    // Takes the trailing blanks off again, from the last fragment backwards. The fragment in which
    // they begin loses only its part behind blanksStart.
    for (size_t i = fragments.size(); i > first && fragments[i - 1].end > blanksStart; --i) {
        line.width -= fragments[i - 1].WidthOf(std::max(fragments[i - 1].start, blanksStart), fragments[i - 1].end);
    }
    metrics.push_back(line);
}

/// Gives the fragments of a line their places from left to right, by their levels.
void TextLines::PlaceFragments(size_t first) {
    int count = static_cast<int>(fragments.size() - first);
    std::vector<UBiDiLevel> levels;
    bool isMixed = false;
    // When all levels are 0, the order of the text is that on the line, and ICU is not needed.
    for (int i = 0; i < count; ++i) isMixed |= fragments[first + static_cast<size_t>(i)].piece->level != 0;
    std::vector<int32_t> order;
    if (isMixed) {
        for (int i = 0; i < count; ++i) levels.push_back(fragments[first + static_cast<size_t>(i)].piece->level);
        order.resize(static_cast<size_t>(count));
        // Tells for each place from the left which fragment stands there: levels 0, 1, 1, 0 give
        // 0, 2, 1, 3.
        ubidi_reorderVisual(levels.data(), count, order.data());
    }
    double x = 0;
    for (int i = 0; i < count; ++i) {
        auto& fragment = fragments[first + static_cast<size_t>(isMixed ? order[static_cast<size_t>(i)] : i)];
        fragment.x = x;
        x += fragment.width;
    }
}

// With stops every 40, a tab at 30 is 10 wide, and one at 40 goes on to 80. So a tab has a width
// even at a stop.
double TextLines::TabWidth(double x) const {
    // A text that ends a hair before a stop has reached it.
    double next = (std::floor(x / settings.tabStop + 1e-4) + 1) * settings.tabStop;
    return next - x;
}

double TextLines::EndOfLine(const CanvasLineMetrics& line) const {
    return settings.isRightToLeft ? 0 : line.widthIncludingTrailingWhitespace;
}

// Lines begin at ascending indices, the first at 0. The text's length, and anything beyond,
// belongs to the last line.
int TextLines::LineOf(int index) const {
    auto next = std::upper_bound(metrics.begin(), metrics.end(), index,
                                 [](int value, const CanvasLineMetrics& line) { return value < line.characterIndex; });
    return static_cast<int>(next - metrics.begin()) - 1;
}

std::vector<CanvasTextRegion> TextLines::FindRegions(int start, int end) const {
    std::vector<CanvasTextRegion> regions;
    for (int lineIndex = LineOf(start); lineIndex < static_cast<int>(metrics.size()); ++lineIndex) {
        const auto& line = metrics[static_cast<size_t>(lineIndex)];
        if (line.characterIndex >= end) break;
        int textEnd = line.characterIndex;
        for (const TextFragment& fragment : FragmentsOf(lineIndex)) {
            textEnd = fragment.end;
            if (fragment.end <= start || fragment.start >= end) continue;
            // A group is selected whole, but no further than the fragment goes.
            int first = std::max(fragment.start, fragment.piece->GroupStart(std::max(start, fragment.start)));
            int last = std::min(fragment.end, fragment.piece->GroupEnd(std::min(end, fragment.end) - 1));
            bool isRightToLeft = fragment.piece->IsRightToLeft();
            Rect bounds(fragment.LeftOf(first, last), line.top, fragment.WidthOf(first, last), line.height);

            CanvasTextRegion* former = regions.empty() ? nullptr : &regions.back();
            bool isSameLine = former && former->characterIndex >= line.characterIndex;
            // In the direction of reading: text that runs to the left continues at the left edge
            // of the former region.
            double gap =
                isSameLine ? (isRightToLeft ? former->bounds.x - bounds.Right() : bounds.x - former->bounds.Right()) : 1;
            // Neighbours that touch become one region, so a change of font does not split it. The
            // tolerance takes up rounding.
            if (isSameLine && former->isRightToLeft == isRightToLeft && std::abs(gap) < 1e-3) {
                former->characterCount = last - former->characterIndex;
                former->bounds = former->bounds.Union(bounds);
            } else {
                regions.push_back({first, last - first, bounds, isRightToLeft});
            }
        }
        int lineEnd = line.characterIndex + line.characterCount;
        // What is left behind the last fragment is the hard break. It gets a region without width
        // at the end of the line: all of "ab\r\n" gives 0 to 2 and 2 to 4.
        int breakStart = std::max(start, textEnd);
        if (breakStart < std::min(end, lineEnd)) {
            regions.push_back({breakStart, std::min(end, lineEnd) - breakStart,
                               Rect(EndOfLine(line), line.top, 0, line.height), settings.isRightToLeft});
        }
    }
    return regions;
}

// An index at a hard break or at the end of the text lies in no fragment and ends up behind the
// last one.
Point TextLines::FindCaret(int index, bool isTrailingSide) const {
    int lineIndex = LineOf(index);
    const auto& line = metrics[static_cast<size_t>(lineIndex)];
    const TextFragment* lastFragment = nullptr;
    for (const TextFragment& fragment : FragmentsOf(lineIndex)) {
        lastFragment = &fragment;
        if (index < fragment.start || index >= fragment.end) continue;
        int edge = isTrailingSide ? fragment.piece->GroupEnd(index) : fragment.piece->GroupStart(index);
        return {fragment.LeftOf(edge, edge), line.top};
    }
    // Behind the last character, on the side to which it runs.
    if (!lastFragment) return {0, line.top};
    return {lastFragment->LeftOf(lastFragment->end, lastFragment->end), line.top};
}

// Points outside still hit something: above the text the first line, below it the last, and beside
// a line its nearest end. Only isInside tells them apart.
CanvasTextHit TextLines::HitTest(Point point) const {
    int lineIndex = 0;
    while (lineIndex + 1 < static_cast<int>(metrics.size()) && point.y >= metrics[static_cast<size_t>(lineIndex) + 1].top) {
        ++lineIndex;
    }
    const auto& line = metrics[static_cast<size_t>(lineIndex)];
    bool isInside = point.x >= 0 && point.x < line.widthIncludingTrailingWhitespace && point.y >= line.top &&
                    point.y < line.top + line.height;
    // Fragments do not include their right edge, so x must stay a hair in front of the line's.
    double x = std::clamp(point.x, 0.0, std::nextafter(line.widthIncludingTrailingWhitespace, 0.0));
    for (const TextFragment& fragment : FragmentsOf(lineIndex)) {
        if (x < fragment.x || x >= fragment.x + fragment.width) continue;
        // Along the text, groups only move away from the fragment's leading edge.
        double distance = fragment.piece->IsRightToLeft() ? fragment.x + fragment.width - x : x - fragment.x;
        // Looks for the last character whose leading edge is not beyond the distance. With four
        // characters of 10 and a distance of 27, 2 passes at 20 and 3 fails at 30. The middle is
        // rounded up, or the search would stand still at two candidates.
        int low = fragment.start;
        int high = fragment.end - 1;
        while (low < high) {
            int middle = (low + high + 1) / 2;
            if (fragment.WidthOf(fragment.start, middle) <= distance) {
                low = middle;
            } else {
                high = middle - 1;
            }
        }
        int first = std::max(fragment.start, fragment.piece->GroupStart(low));
        int last = std::min(fragment.end, fragment.piece->GroupEnd(low));
        double width = fragment.WidthOf(first, last);
        Rect bounds(fragment.LeftOf(first, last), line.top, width, line.height);
        // In the same example 27 - 20 = 7 is more than half of 10, so a caret belongs behind the
        // character.
        bool isTrailingHalf = distance - fragment.WidthOf(fragment.start, first) > width / 2;
        return {{first, last - first, bounds, fragment.piece->IsRightToLeft()}, isInside, isTrailingHalf};
    }
    return {{line.characterIndex, 0, Rect(0, line.top, 0, line.height), false}, false, false};
}

}  // namespace veltramond::platform
