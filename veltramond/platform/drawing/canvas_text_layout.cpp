/*
 * Keeps a text with the looks of its ranges, and breaks it into lines when a question needs them.
 * Range setters check their range and write to TextContent; setters that can move characters also
 * reset the cached lines, while brushes and decorations leave them. Measuring, caret and hit calls
 * go through Lines, which builds the cache again if it is gone. What LineMetrics returned must not
 * be used after a setter that resets the lines.
 */
#include "veltramond/platform/drawing/canvas_text_layout.h"

#include "veltramond/platform/drawing/text_content.h"

#include <algorithm>

namespace veltramond::platform {

TextContent::TextContent(std::u16string text, const CanvasTextFormat& format, double requestedWidth)
    : text(std::move(text)),
      format(format),
      requestedWidth(requestedWidth),
      shape{RangeMap(&FontFace::For(format.font)), {}} {}

const TextLines& TextContent::Lines() const {
    if (!lines) {
        // A distance of 0 or less stands for eight blanks of the format's font, whatever fonts the
        // ranges have: blanks 4 wide give stops every 32.
        double tabStop =
            format.incrementalTabStop > 0 ? format.incrementalTabStop : 8 * FontFace::For(format.font).SpaceWidth();
        lines =
            std::make_unique<TextLines>(text, shape,
                                        TextLines::Settings{requestedWidth, format.wordWrapping == CanvasWordWrapping::Wrap,
                                                            format.isRightToLeft, tabStop});
    }
    return *lines;
}

// The index may equal the length, for the place behind the last character, but then only a count
// of 0 fits. Comparing the count with what is left, instead of adding, cannot overflow: in a text
// of 5, index 3 with count 3 throws since 3 > 2.
void TextContent::CheckRange(int characterIndex, int characterCount) const {
    int length = static_cast<int>(text.size());
    if (characterIndex < 0 || characterIndex > length) throw base::ArgumentOutOfRangeException(u"characterIndex");
    if (characterCount < 0 || characterCount > length - characterIndex) {
        throw base::ArgumentOutOfRangeException(u"characterCount");
    }
}

// Starts from the font each face was asked for, changes one trait and looks up the face for the
// result, so traits set earlier stay. After size 20 on characters 0 to 4 and bold on 3 to 7,
// characters 3 and 4 have both. Other fonts have other widths, so the lines go.
template <class Change>
void TextContent::ChangeFonts(int characterIndex, int characterCount, const Change& change) {
    CheckRange(characterIndex, characterCount);
    shape.fonts.Update(characterIndex, characterIndex + characterCount, [&](const FontFace*& face) {
        Font font = face->Wanted();
        change(font);
        face = &FontFace::For(font);
    });
    lines.reset();
}

CanvasTextLayout::CanvasTextLayout(std::u16string text, const CanvasTextFormat& format, double requestedWidth)
    : content(std::make_unique<TextContent>(std::move(text), format, requestedWidth)) {}
// These stand here because the header only declares TextContent, and the pointer needs the full
// type to delete it. A layout that was moved from has no content; it may only be assigned to or
// destroyed.
CanvasTextLayout::CanvasTextLayout(CanvasTextLayout&&) noexcept = default;
CanvasTextLayout& CanvasTextLayout::operator=(CanvasTextLayout&&) noexcept = default;
CanvasTextLayout::~CanvasTextLayout() = default;

const std::u16string& CanvasTextLayout::Text() const {
    return content->text;
}

const CanvasTextFormat& CanvasTextLayout::Format() const {
    return content->format;
}

void CanvasTextLayout::SetFontFamily(int characterIndex, int characterCount, const FontFamily& family) {
    content->ChangeFonts(characterIndex, characterCount, [&](Font& font) { font.family = family; });
}

void CanvasTextLayout::SetFontSize(int characterIndex, int characterCount, double size) {
    content->ChangeFonts(characterIndex, characterCount, [&](Font& font) { font.size = size; });
}

void CanvasTextLayout::SetFontStyle(int characterIndex, int characterCount, FontStyle style) {
    content->ChangeFonts(characterIndex, characterCount, [&](Font& font) { font.style = style; });
}

void CanvasTextLayout::SetFontWeight(int characterIndex, int characterCount, FontWeight weight) {
    content->ChangeFonts(characterIndex, characterCount, [&](Font& font) { font.weight = weight; });
}

void CanvasTextLayout::SetBrush(int characterIndex, int characterCount, Ref<Brush> brush) {
    content->CheckRange(characterIndex, characterCount);
    content->brushes.Set(characterIndex, characterIndex + characterCount, brush);
}

void CanvasTextLayout::SetUnderline(int characterIndex, int characterCount, bool hasUnderline) {
    content->CheckRange(characterIndex, characterCount);
    // Update alters one flag in place, so that a strikethrough on the same characters stays.
    content->decorations.Update(characterIndex, characterIndex + characterCount,
                                [&](TextDecoration& decoration) { decoration.hasUnderline = hasUnderline; });
}

void CanvasTextLayout::SetStrikethrough(int characterIndex, int characterCount, bool hasStrikethrough) {
    content->CheckRange(characterIndex, characterCount);
    content->decorations.Update(characterIndex, characterIndex + characterCount,
                                [&](TextDecoration& decoration) { decoration.hasStrikethrough = hasStrikethrough; });
}

void CanvasTextLayout::SetInlineObject(int characterIndex, const CanvasInlineObject& object) {
    // An object needs a character to stand for, so the end of the text is refused here.
    content->CheckRange(characterIndex, 1);
    content->shape.objects[characterIndex] = object;
    content->lines.reset();
}

void CanvasTextLayout::SetWordWrapping(CanvasWordWrapping wordWrapping) {
    if (content->format.wordWrapping == wordWrapping) return;
    content->format.wordWrapping = wordWrapping;
    content->lines.reset();
}

void CanvasTextLayout::SetIncrementalTabStop(double distance) {
    if (content->format.incrementalTabStop == distance) return;
    content->format.incrementalTabStop = distance;
    content->lines.reset();
}

void CanvasTextLayout::SetRequestedWidth(double width) {
    if (content->requestedWidth == width) return;
    content->requestedWidth = width;
    // Without wrapping the width breaks no lines. It is kept all the same, and SetWordWrapping
    // resets the lines when it starts to matter.
    if (content->format.wordWrapping == CanvasWordWrapping::Wrap) content->lines.reset();
}

int CanvasTextLayout::LineCount() const {
    return static_cast<int>(LineMetrics().size());
}

const std::vector<CanvasLineMetrics>& CanvasTextLayout::LineMetrics() const {
    return content->Lines().Metrics();
}

int CanvasTextLayout::LineOf(int characterIndex) const {
    content->CheckRange(characterIndex, 0);
    return content->Lines().LineOf(characterIndex);
}

// Needs at least one line, which even an empty text has. Two lines, 40 and 25 wide and each 20
// high, give a box of 40 by 40.
static Rect BoundsOf(const std::vector<CanvasLineMetrics>& lines, double CanvasLineMetrics::*width) {
    double widest = 0;
    for (const auto& line : lines) widest = std::max(widest, line.*width);
    return {0, 0, widest, lines.back().top + lines.back().height};
}

Rect CanvasTextLayout::LayoutBounds() const {
    return BoundsOf(LineMetrics(), &CanvasLineMetrics::width);
}

Rect CanvasTextLayout::LayoutBoundsIncludingTrailingWhitespace() const {
    return BoundsOf(LineMetrics(), &CanvasLineMetrics::widthIncludingTrailingWhitespace);
}

std::vector<CanvasTextRegion> CanvasTextLayout::GetCharacterRegions(int characterIndex, int characterCount) const {
    content->CheckRange(characterIndex, characterCount);
    return content->Lines().FindRegions(characterIndex, characterIndex + characterCount);
}

Point CanvasTextLayout::GetCaretPosition(int characterIndex, bool isTrailingSide) const {
    content->CheckRange(characterIndex, 0);
    return content->Lines().FindCaret(characterIndex, isTrailingSide);
}

CanvasTextHit CanvasTextLayout::HitTest(Point point) const {
    return content->Lines().HitTest(point);
}

Ref<Brush> CanvasTextLayout::GetBrush(int characterIndex) const {
    content->CheckRange(characterIndex, 0);
    return content->brushes.At(characterIndex);
}

DrawnResource::ChangeNumber CanvasTextLayout::LastBrushChange() const {
    DrawnResource::ChangeNumber last = 0;
    int length = static_cast<int>(content->text.size());
    // Steps from run to run, so a brush is asked once per run and not per character; runs without
    // a brush are skipped.
    for (int start = 0; start < length; start = content->brushes.RunEnd(start, length)) {
        if (const auto& brush = content->brushes.At(start)) last = std::max(last, brush->LastChange());
    }
    return last;
}

FontMetrics MeasureFont(const Font& font) {
    const FontFace& face = FontFace::For(font);
    return {face.LineHeight(), face.Baseline(), face.SpaceWidth()};
}

double MeasureTextWidth(std::u16string text, const Font& font) {
    // The format doesn't wrap, so the requested width of 0 breaks nothing.
    return CanvasTextLayout(std::move(text), {.font = font}, 0).LayoutBoundsIncludingTrailingWhitespace().width;
}

}  // namespace veltramond::platform
