/*
 * Turns the text of a snapshot range, without its hidden parts and with gaps for spacers, into
 * laid-out pieces, and answers questions about rows, characters and places from them. The
 * constructor divides the text and lays out the first piece; LineOf and DrawRow lay out the others
 * when they are needed. Without wrapping, laying out a piece puts its measured width in the place
 * of the estimate and shifts the pieces behind it, so even const calls can change positions.
 * Styles come from classification tags, either together with the layout or later through
 * ApplyStyles, which first replaces a layout that is shared with others.
 */
#include "veltramond/editor/view/lines/text_layout.h"

#include "veltramond/base/log.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/lines/line_shapes.h"
#include "veltramond/editor/view/text_view.h"
#include "veltramond/editor/view/text_view_canvas.h"
#include "veltramond/ui/drawing/canvas_draw_context.h"
#include "veltramond/ui/drawing/text_layout.h"
#include "veltramond/ui/drawing/ui_color.h"

#include <algorithm>
#include <utility>

namespace veltramond::editor {

namespace {

// Without an aggregator there are no spacers. Entries with a null tag are dropped here, so callers
// may use spacer.tag without a test.
template <class T>
std::vector<text::TagSnapshotRange<T>> FindSpacers(const Ref<TextViewTagAggregator<T>>& tags,
                                                   const text::TextSnapshotRange& range) {
    if (!tags) return {};
    auto found = tags->GetTags(range);
    std::erase_if(found, [](const auto& spacer) { return !spacer.tag; });
    return found;
}

// Maps the last character back to the snapshot, because hidden parts make character indices differ
// from offsets. If no visible range belongs to it, the text counts as having no line break.
bool EndsInLineBreak(const LayoutText& text) {
    auto last = text.GetVisibleRanges(text.Length() - 1, 1);
    return !last.empty() && (*text.Snapshot())[last.front().startOffset] == u'\n';
}

// Also the slack in DivideIntoPieces: a text is cut only if more than this many characters remain
// behind the cut.
constexpr int CutSearchLength = 64;

/// Only line feeds break lines. Whatever else would do so becomes a blank.
void RemoveForeignLineBreaks(std::u16string& text) {
    // One unit replaces one unit, so the length and all character indices stay as they were. In a
    // carriage return with a line feed, the first becomes a blank and the second stays.
    std::ranges::replace_if(
        text, [](char16_t character) { return character == u'\r' || character == 0x2028 || character == 0x2029; }, u' ');
}

}  // namespace

// Cuts right behind the last blank within the search length, so the blank stays with the piece in
// front. For index 4096 the search covers 4032 to 4095; a blank at 4092 is number 60 of the 64
// characters, and 4096 - (64 - 60) + 1 gives 4093.
int TextLayout::FindCut(const LayoutText& text, int characterIndex) {
    std::vector<ui::TextSpacer> gaps;
    std::u16string before = text.GetText(characterIndex - CutSearchLength, CutSearchLength, gaps);
    size_t blank = before.find_last_of(u" \t");
    if (blank != std::u16string::npos) return characterIndex - static_cast<int>(before.size() - blank) + 1;
    // Without a blank the cut stays where it was asked for, unless it would part a surrogate pair.
    // Then it moves back by one, and both halves go to the next piece.
    bool isPairCut = !before.empty() && base::IsHighSurrogate(before.back());
    return characterIndex - (isPairCut ? 1 : 0);
}

// Merges collapsed regions with the ranges of spacers that hide their text. The list must stay
// sorted by start offset, since the insertion point is found by binary search.
std::vector<text::TextRange> TextLayout::FindHiddenRanges(TextView& view, const text::TextSnapshotRange& snapshotRange) {
    std::vector<text::TextRange> hidden;
    if (auto* regions = view.CollapsedRegionManager()) {
        for (const auto& region : regions->GetCollapsedRanges(snapshotRange)) hidden.push_back(region.TextRange());
    }
    for (const auto& spacer : FindSpacers(view.IntraTextSpacerTags(), snapshotRange)) {
        text::TextRange range = spacer.snapshotRange.TextRange();
        if (!spacer.tag->HidesText() || range.IsZeroLength()) continue;
        // Regions inside the spacer's range are not listed beside it. With regions 10-14 and
        // 30-35, a spacer over 8-20 removes the first and goes in front of the second, which
        // leaves 8-20 and 30-35.
        std::erase_if(hidden, [&](const text::TextRange& other) { return range.Contains(other); });
        hidden.insert(std::ranges::upper_bound(hidden, range.startOffset, {}, &text::TextRange::startOffset), range);
    }
    return hidden;
}

// The initializers rely on the order of the members in the class: endsInLineBreak reads text,
// which must exist by then. The first piece is laid out at once because RowCount uses its layout
// without a check.
TextLayout::TextLayout(TextView& view, const text::TextSnapshotRange& snapshotRange, double wrappingWidth, bool needsStyles)
    : view(view),
      text(snapshotRange, FindHiddenRanges(view, snapshotRange), FindSpacers(view.IntraTextSpacerTags(), snapshotRange)),
      endsInLineBreak(EndsInLineBreak(text)),
      isWrapping(view.WordWrapMode() != WordWrapMode::None),
      wrappingWidth(wrappingWidth),
      spaceWidth(view.DefaultSpaceWidth()),
      intraLineSpacers(FindSpacers(view.IntraLineSpacerTags(), snapshotRange)) {
    DivideIntoPieces();
    LayOut(0, needsStyles);
}

TextLayout::~TextLayout() = default;

// Only text that does not wrap is cut, so a wrapped text is one piece with any number of rows.
// 10000 characters without blanks or surrogate pairs give pieces at 0, 4096 and 8192, the last
// with 1808 characters. The loop runs once even for an empty text, so there is always a first
// piece.
void TextLayout::DivideIntoPieces() {
    int start = 0;
    double x = 0;
    do {
        int end = text.Length();
        if (!isWrapping && end - start > PieceLength + CutSearchLength) end = FindCut(text, start + PieceLength);
        bool hasLineBreak = endsInLineBreak && end == text.Length();
        // An estimate that gives each character the default width and the line break none. LayOut
        // corrects it.
        double width = (end - start - (hasLineBreak ? 1 : 0)) * view.DefaultCharacterWidth();
        pieces.push_back({start, end - start, x, width, nullptr});
        x += width;
        start = end;
    } while (start < text.Length());
}

// Finds the last piece that starts at or before the index. An index behind the text belongs to the
// last piece, a negative one to the first.
size_t TextLayout::PieceIndexOf(int characterIndex) const {
    auto next = std::ranges::upper_bound(pieces, characterIndex, {}, &Piece::characterIndex);
    return next == pieces.begin() ? 0 : static_cast<size_t>(next - pieces.begin()) - 1;
}

std::u16string TextLayout::GetText(const Piece& piece, std::vector<ui::TextSpacer>& gaps) const {
    std::u16string pieceText = text.GetText(piece.characterIndex, piece.characterCount, gaps);
    RemoveForeignLineBreaks(pieceText);
    return pieceText;
}

// Makes a layout without styles and stores it nowhere: the caller decides whether it belongs to
// one piece or is shared.
std::shared_ptr<ui::TextLayout> TextLayout::MakeLayout(std::u16string pieceText, std::vector<ui::TextSpacer> gaps) const {
    std::shared_ptr<ui::TextLayout> layout =
        view.Canvas()->CreateTextLayout(std::make_shared<ui::StringTextProvider>(std::move(pieceText)), wrappingWidth,
                                        view.DefaultFont(), view.DefaultForegroundColor(), std::move(gaps));
    layout->SetTabSize(text.Snapshot()->TabSize());
    layout->SetTextWrapping(isWrapping ? ui::TextLayoutWrapping::Wrap : ui::TextLayoutWrapping::NoWrap);
    return layout;
}

void TextLayout::LayOut(size_t pieceIndex, bool needsStyles) const {
    Piece& piece = pieces[pieceIndex];
    std::vector<ui::TextSpacer> gaps;
    std::u16string pieceText = GetText(piece, gaps);
    // A shared layout will do only while nobody needs styles, there are no gaps and LineShapes
    // finds the text even. Tab size, wrapping and width are part of the lookup because they change
    // how the same characters are laid out.
    bool isEven = !needsStyles && gaps.empty() && view.LineShapes().IsEven(pieceText);
    if (isEven) {
        piece.layout = view.LineShapes().Find(pieceText, {text.Snapshot()->TabSize(), isWrapping, wrappingWidth},
                                              [this](std::u16string shape) { return MakeLayout(std::move(shape), {}); });
        piece.isShared = piece.layout != nullptr;
    }
    if (!piece.layout) piece.layout = MakeLayout(std::move(pieceText), std::move(gaps));
    // Styles must be set before the width is read below, as bold type or another font size can
    // change it. Even text waits for ApplyStyles.
    if (!isEven) ApplyStyles(piece);

    if (isWrapping) return;
    // If 28672 was estimated and 28700 is measured, this piece grows by 28 and all pieces behind
    // it move right by 28. Those in front keep their places.
    double difference = piece.layout->Lines().front().Width() - piece.width;
    piece.width += difference;
    if (difference == 0) return;
    for (size_t i = pieceIndex + 1; i < pieces.size(); ++i) pieces[i].x += difference;
}

// The flag is set before the work is done, so tags that fail once are not asked for again for this
// piece.
void TextLayout::ApplyStyles(Piece& piece) const {
    if (std::exchange(piece.hasStyles, true)) return;
    // Styles set on a shared layout would show in every line that uses it, so the piece first gets
    // one of its own with the same text.
    if (std::exchange(piece.isShared, false)) {
        std::vector<ui::TextSpacer> gaps;
        std::u16string pieceText = GetText(piece, gaps);
        piece.layout = MakeLayout(std::move(pieceText), std::move(gaps));
    }
    try {
        ApplyTags(piece);
    } catch (...) {
        // Text without its colours is better than none.
        base::Log(u"Styles of an editor's text", std::current_exception());
    }
}

void TextLayout::ApplyTags(const Piece& piece) const {
    const auto& tags = view.ClassificationTags();
    auto registry = view.HighlightingStyleRegistry();
    auto visibleRanges = text.GetVisibleRanges(piece.characterIndex, piece.characterCount);
    if (!tags || !registry || visibleRanges.empty()) return;

    std::vector<text::TextSnapshotRange> snapshotRanges;
    for (const auto& range : visibleRanges) snapshotRanges.emplace_back(text.Snapshot(), range);
    text::TagRequest request{text::NormalizedTextSnapshotRangeCollection(std::move(snapshotRanges), false), true};
    tags->GetTags(request, [&](const text::TagSnapshotRange<text::IClassificationTag>& tagRange) {
        auto style = tagRange.tag ? registry->GetHighlightingStyle(*tagRange.tag) : nullptr;
        if (!style || style->HasDefaultFormatting()) return true;
        const text::TextRange& taggedText = tagRange.snapshotRange.TextRange();
        // A tag may reach across hidden text, so each visible part is styled on its own.
        for (const auto& visibleRange : visibleRanges) ApplyStyle(piece, visibleRange, taggedText, style);

        TextLayoutBackgroundBorderRun run{taggedText, style};
        bool isDrawn = style->HasBackground() || style->HasBorder();
        // This method runs for each piece, and a tag that crosses a cut can turn up more than
        // once. Its run must be listed only once for the whole text.
        if (isDrawn && std::ranges::find(backgroundBorderRuns, run) == backgroundBorderRuns.end()) {
            backgroundBorderRuns.push_back(std::move(run));
        }
        return true;
    });
}

void TextLayout::ApplyStyle(const Piece& piece, const text::TextRange& visibleRange, const text::TextRange& tagRange,
                            const Ref<HighlightingStyle>& style) const {
    text::TextRange range = text::TextRange::Intersect(visibleRange, tagRange);
    if (range.IsDeleted() || range.IsZeroLength()) return;
    int start = text.ToCharacterIndex(range.startOffset) - piece.characterIndex;
    // The end comes from the last character of the range, not from the offset behind it, which may
    // already lie beyond hidden text. In a piece that starts at 4093, characters 4100 to 4104 give
    // start 7 and count 5.
    int count = text.ToCharacterIndex(range.endOffset - 1) + 1 - piece.characterIndex - start;
    ui::TextLayout& layout = *piece.layout;

    if (auto foreground = style->Foreground()) layout.SetForeground(start, count, view.ReadableForeground(*foreground));
    // Bold and italic have three states: without a value the font stays as it is, while false sets
    // it back to normal. Underline and strikethrough are only ever switched on.
    if (auto isBold = style->Bold()) {
        layout.SetFontWeight(start, count, *isBold ? platform::FontWeight::Bold : platform::FontWeight::Normal);
    }
    if (auto isItalic = style->Italic()) {
        layout.SetFontStyle(start, count, *isItalic ? platform::FontStyle::Italic : platform::FontStyle::Normal);
    }
    if (style->FontFamilyName() && !style->FontFamilyName()->empty()) {
        layout.SetFontFamily(start, count, {*style->FontFamilyName()});
    }
    if (style->FontSize() > 0) layout.SetFontSize(start, count, style->FontSize());
    if (style->HasUnderline()) layout.SetUnderline(start, count, true);
    if (style->HasStrikethrough()) layout.SetStrikethrough(start, count, true);
}

// The reference is good only until ApplyStyles replaces a shared layout, so styles have to be
// applied before a line is fetched for drawing.
const ui::TextLayoutLine& TextLayout::LineOf(size_t pieceIndex, int rowIndex) const {
    if (!pieces[pieceIndex].layout) LayOut(pieceIndex);
    return pieces[pieceIndex].layout->Lines()[static_cast<size_t>(rowIndex)];
}

int TextLayout::RowCount() const {
    return static_cast<int>(pieces.front().layout->Lines().size());
}

TextLayout::Row TextLayout::GetRow(int rowIndex) const {
    const ui::TextLayoutLine& first = LineOf(0, rowIndex);
    Row row{first.StartCharacterIndex(),
            first.CharacterCount(),
            first.HasHardLineBreak(),
            first.Width(),
            first.Height(),
            first.Baseline()};
    // Several pieces exist only without wrapping and form a single row. Its width reaches to the
    // end of the last piece and contains estimates for those not laid out yet; height and baseline
    // stay those of the first piece.
    if (pieces.size() > 1) {
        const Piece& last = pieces.back();
        row.characterCount = text.Length();
        row.width = last.x + last.width;
        row.hasHardLineBreak = endsInLineBreak;
    }
    return row;
}

std::optional<int> TextLayout::HitTest(int rowIndex, double x) const {
    auto next = std::ranges::upper_bound(pieces, x, {}, &Piece::x);
    size_t index = next == pieces.begin() ? 0 : static_cast<size_t>(next - pieces.begin()) - 1;
    // Laying out this piece moves only the ones behind it, so the x by which it was chosen still
    // holds. The baseline serves as height because only the horizontal place matters.
    const ui::TextLayoutLine& line = LineOf(index, rowIndex);
    auto hit = line.HitTest({x - pieces[index].x, line.Baseline()});
    return hit ? std::optional(*hit + pieces[index].characterIndex) : std::nullopt;
}

ui::TextBounds TextLayout::GetCharacterBounds(int rowIndex, int characterIndex) const {
    size_t index = PieceIndexOf(characterIndex);
    ui::TextBounds bounds = LineOf(index, rowIndex).GetCharacterBounds(characterIndex - pieces[index].characterIndex, true);
    bounds.rect.x += pieces[index].x;
    return bounds;
}

// Goes from left to right on purpose: a piece laid out on the way shifts only later ones, so
// bounds already found stay right.
std::vector<ui::TextBounds> TextLayout::GetTextBounds(int rowIndex, int characterIndex, int characterCount) const {
    int end = characterIndex + characterCount;
    std::vector<ui::TextBounds> found;
    size_t last = PieceIndexOf(end);
    for (size_t index = PieceIndexOf(characterIndex); index <= last; ++index) {
        const Piece& piece = pieces[index];
        int first = std::max(characterIndex, piece.characterIndex);
        // Behind the last piece there is virtual space.
        int pieceEnd = index + 1 < pieces.size() ? std::min(end, piece.EndIndex()) : end;
        // If the range ends where a piece starts, that piece has no part in it: 100 to 8192 ends
        // before a piece at 8192. An empty range is let through, so that a caret gets its bounds.
        if (first >= pieceEnd && characterCount > 0) continue;
        // A selection may hold hundreds of pieces that nobody has seen.
        bool isEstimateEnough = !piece.layout && index < last && first == piece.characterIndex;
        if (isEstimateEnough) {
            found.push_back({{piece.x, 0, piece.width, LineOf(0, rowIndex).Height()}});
            continue;
        }
        const ui::TextLayoutLine& line = LineOf(index, rowIndex);
        for (ui::TextBounds bounds : line.GetTextBounds(first - piece.characterIndex, pieceEnd - first, true)) {
            bounds.rect.x += piece.x;
            found.push_back(bounds);
        }
    }
    return found;
}

void TextLayout::DrawRow(int rowIndex, ui::CanvasDrawContext& context, Point location) const {
    const Rect& clip = context.ClipBounds();
    double baseline = location.y + LineOf(0, rowIndex).Baseline();
    for (size_t index = 0; index < pieces.size(); ++index) {
        double x = location.x + pieces[index].x;
        if (x > clip.Right()) break;
        // Skips pieces left of the clip without laying them out. A lone piece is not tested,
        // because a wrapped one still has its estimated width.
        if (pieces.size() > 1 && x + pieces[index].width < clip.Left()) continue;
        if (!pieces[index].layout) LayOut(index, true);
        ApplyStyles(pieces[index]);
        const ui::TextLayoutLine& line = LineOf(index, rowIndex);
        // All pieces stand on the baseline of the first. If that is 12 and a piece with a larger
        // font has 15, the piece is drawn 3 higher.
        context.DrawText(line, {x, baseline - line.Baseline()});
    }
}

int TextLayout::FindFirstNonWhitespace(int rowIndex) const {
    Row row = GetRow(rowIndex);
    int32_t end = text.ToOffset(row.TextEndIndex());
    auto reader = text.Snapshot()->GetBufferReader(text.ToOffset(row.characterIndex));
    while (reader.Offset() < end && (reader.Peek() == u' ' || reader.Peek() == u'\t')) reader.Read();
    // The reader walks through the snapshot and so through hidden text as well; the clamp keeps
    // the answer within the row. A row of blanks gives the end of its text.
    return std::clamp(text.ToCharacterIndex(reader.Offset()), row.characterIndex, row.TextEndIndex());
}

// Layouts and pieces count in characters of this text and need no change. The runs hold document
// offsets: with 5 characters inserted in front, 20-30 becomes 25-35.
void TextLayout::MoveTo(const Ref<text::TextSnapshot>& newSnapshot, int32_t offsetDelta) {
    text.MoveTo(newSnapshot, offsetDelta);
    if (offsetDelta == 0) return;
    for (auto& run : backgroundBorderRuns) {
        run.textRange = {run.textRange.startOffset + offsetDelta, run.textRange.endOffset + offsetDelta};
    }
}

}  // namespace veltramond::editor
