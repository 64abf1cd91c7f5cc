/*
 * Paints one line of text at a time. DrawLine chooses the coordinates and stores them in the
 * members that all later steps read, so nothing else may be called before it. DrawFragment splits
 * what can be seen into parts of equal looks, and DrawPart sends each to the grid or the shaped
 * way and then draws its decorations. Both ways place glyphs relative to the origin, which lies on
 * the baseline, and multiply text units by the scale.
 */
#include "veltramond/platform/drawing/text_painter.h"

#include "veltramond/platform/drawing/grid_font.h"
#include "veltramond/platform/drawing/qt_paint.h"
#include "veltramond/platform/drawing/qt_values.h"

#include <QGlyphRun>
#include <QImage>
#include <QPainter>
#include <QRawFont>
#include <QTextLayout>
#include <algorithm>
#include <array>
#include <cmath>

namespace veltramond::platform {

void TextPainter::DrawLine(const TextContent& content, int line, Point position) {
    const auto& metrics = content.Lines().Metrics()[static_cast<size_t>(line)];
    Point baseline = {position.x, position.y + metrics.baseline};
    QTransform former = painter.transform();
    // With nothing but a move and an even scale, the painter keeps its transform, and positions
    // and fonts are scaled here instead. So the baseline can be rounded to a whole pixel: at a
    // scale of 1.5, a y of 10.2 becomes 15.3 and then 15.
    if (toDevice.m12 == 0 && toDevice.m21 == 0 && toDevice.m11 == toDevice.m22 && toDevice.m11 > 0) {
        scale = toDevice.m11;
        Point device = toDevice.Transform(baseline);
        origin = {std::round(device.x), std::round(device.y)};
        // Back in text units from the start of the line: a visible edge at 100, an origin at 20
        // and a scale of 2 give 40.
        visibleLeft = (visible.x - origin.x) / scale;
        visibleRight = (visible.Right() - origin.x) / scale;
    } else {
        // The painter turns or stretches by itself, so everything below stays in text units. The
        // visible area is not carried back through the transform; the whole line counts as
        // visible.
        painter.setTransform(ToQt(toDevice), true);
        scale = 1;
        origin = baseline;
        visibleLeft = 0;
        visibleRight = metrics.widthIncludingTrailingWhitespace;
    }
    // In painter units like the origin, since brushes are laid out over it. Trailing blanks do not
    // count.
    lineBounds = {origin.x, origin.y - metrics.baseline * scale, metrics.width * scale, metrics.height * scale};
    for (const TextFragment& fragment : content.Lines().FragmentsOf(line)) {
        if (fragment.x <= visibleRight && fragment.x + fragment.width >= visibleLeft) DrawFragment(content, fragment);
    }
    painter.setTransform(former);
}

void TextPainter::DrawFragment(const TextContent& content, const TextFragment& fragment) {
    int position = fragment.start;
    int end = fragment.end;
    if (fragment.piece->kind == TextPiece::Kind::Grid) {
        // Only what can be seen, since a line may have a million characters.
        double width = fragment.piece->font->GridWidth();
        // One character more than needed on either side. With cells of 10 and edges at 45 and 95,
        // it starts at 4 - 1 = 3 and ends before 9 + 2 = 11. Counting from the left works because
        // grid pieces do not run to the left.
        position += std::max(0, static_cast<int>((visibleLeft - fragment.x) / width) - 1);
        end = std::min<int64_t>(end, fragment.start + static_cast<int64_t>((visibleRight - fragment.x) / width) + 2);
    }
    while (position < end) {
        int next = content.decorations.RunEnd(position, content.brushes.RunEnd(position, end));
        // A group is not divided between two looks; it takes those of its first character.
        next = std::min(end, fragment.piece->GroupEnd(next - 1));
        const auto& brush = content.brushes.At(position);
        DrawPart(content, {fragment, position, next, brush ? Paint(brush) : defaultPaint, content.decorations.At(position)});
        position = next;
    }
}

// Tabs and objects have no glyphs here, but lines under or through the text run across them.
void TextPainter::DrawPart(const TextContent& content, const Part& part) {
    if (!part.paint.IsVisible()) return;
    if (part.fragment.piece->kind == TextPiece::Kind::Grid) DrawGridGlyphs(content.text, part);
    if (part.fragment.piece->kind == TextPiece::Kind::Shaped) DrawShapedGlyphs(part);

    const FontFace& font = *part.fragment.piece->font;
    if (part.decoration.hasUnderline) DrawDecoration(part, font.UnderlineOffset());
    if (part.decoration.hasStrikethrough) DrawDecoration(part, font.StrikethroughOffset());
}

void TextPainter::DrawGridGlyphs(std::u16string_view text, const Part& part) {
    const FontFace& font = *part.fragment.piece->font;
    const GridFont& gridFont = font.GridFontAt(scale);
    glyphs.clear();
    QList<QPointF> positions;
    positions.reserve(part.end - part.start);
    double x = part.fragment.LeftOf(part.start, part.end) * scale;
    double width = font.GridWidth() * scale;
    // When both the start and the step are whole, so is the place of each character.
    bool standsOnPixels = x == std::floor(x) && width == std::floor(width);
    // The short way writes masks straight to the pixels. It knows one plain colour and no scaling
    // or turning, so all else goes through the painter.
    if (standsOnPixels && surface && !part.paint.brush && painter.transform().type() <= QTransform::TxTranslate) {
        surface->SetColor(part.paint.color);
        for (int i = part.start; i < part.end; ++i, x += width) {
            char16_t character = text[static_cast<size_t>(i)];
            if (character == u' ') continue;
            surface->DrawGlyph(gridFont.Mask(font.GridGlyph(character)), static_cast<int>(origin.x + x),
                               static_cast<int>(origin.y));
        }
        return;
    }
    for (int i = part.start; i < part.end; ++i, x += width) {
        char16_t character = text[static_cast<size_t>(i)];
        if (character == u' ') continue;
        uint32_t glyph = font.GridGlyph(character);
        glyphs.push_back(glyph);
        positions.append({standsOnPixels ? x + gridFont.Shift(glyph) : x, 0});
    }
    if (glyphs.empty()) return;

    QGlyphRun run;
    run.setRawFont(gridFont.Font());
    // The run only points to both lists, so they must stay unchanged until it is drawn.
    run.setRawData(glyphs.data(), positions.constData(), static_cast<int>(glyphs.size()));
    DrawGlyphs(run, part.paint);
}

void TextPainter::DrawShapedGlyphs(const Part& part) {
    const TextPiece& piece = *part.fragment.piece;
    const ShapedText& shaped = *piece.shaped;
    int start = part.start - piece.start;
    int end = part.end - piece.start;
    // The way from the layout's coordinates to those of the line: a part that stands at 50 on the
    // line and at 12 in the layout moves by 38.
    double left = part.fragment.LeftOf(part.start, part.end) - shaped.LeftInLayout(start, end);
    // Places in the layout may differ from indices in the text, so the length is also taken
    // between two places.
    int place = shaped.PlaceInLayout(start);
    for (QGlyphRun& run : shaped.Layout().glyphRuns(place, shaped.PlaceInLayout(end) - place)) {
        auto positions = run.positions();
        for (QPointF& position : positions) {
            position = {(position.x() + left) * scale, (position.y() - shaped.BaselineInLayout()) * scale};
        }
        run.setPositions(positions);
        // The positions are scaled already, so the font must grow with them.
        run.setRawFont(ScaledFont(run.rawFont(), scale));
        DrawGlyphs(run, part.paint);
    }
}

/// Whether its glyphs have colours of their own.
static bool IsColored(const QRawFont& font) {
    // Tables that hold coloured glyphs. Their tags have four characters, hence the blank.
    return std::ranges::any_of(std::to_array({"COLR", "CBDT", "sbix", "SVG "}),
                               [&](const char* table) { return !font.fontTable(table).isEmpty(); });
}

/// Paper takes outlines only.
static void DrawAsPicture(QPainter& painter, QPointF origin, const QGlyphRun& run) {
    // Such fonts tell the size of their own pictures, and not that of the letters.
    double size = run.rawFont().pixelSize();
    // Leaves room around the glyphs. At a size of 10, with glyphs from 0 to 30, the picture
    // reaches from -10 to 50 across and from -20 to 10 down. The run must not be empty.
    auto [first, last] = std::ranges::minmax(run.positions(), {}, &QPointF::x);
    QRectF area = QRectF(first.x() - size, -2 * size, last.x() - first.x() + 3 * size, 3 * size).toAlignedRect();
    QImage picture(area.size().toSize(), QImage::Format_ARGB32_Premultiplied);
    picture.fill(Qt::transparent);
    QPainter(&picture).drawGlyphRun(-area.topLeft(), run);
    painter.drawImage(origin + area.topLeft(), picture);
}

void TextPainter::DrawGlyphs(const QGlyphRun& run, const Paint& paint) {
    if (IsPaper(painter) && IsColored(run.rawFont())) return DrawAsPicture(painter, ToQt(origin), run);
    Color color = paint.color;
    painter.setPen(QPen(MakeBrush(paint, lineBounds), 1));
    painter.drawGlyphRun(ToQt(origin), run);
    // The strength comes from a single colour, which a brush does not have.
    if (paint.brush) return;
    // Once more, so that only the edges take on more colour.
    if (auto strength = static_cast<uint8_t>(color.a * EdgeStrength(color)); strength > 0) {
        painter.setPen(ToQt(color.WithAlpha(strength)));
        painter.drawGlyphRun(ToQt(origin), run);
    }
}

// Both edges are rounded, and not the width, so that neighbouring parts share an edge: a part from
// 10.4 to 20.6 fills 10 to 21, and the next begins at 21.
void TextPainter::DrawDecoration(const Part& part, double offset) {
    const FontFace& font = *part.fragment.piece->font;
    double left = std::round(part.fragment.LeftOf(part.start, part.end) * scale);
    double right =
        std::round((part.fragment.LeftOf(part.start, part.end) + part.fragment.WidthOf(part.start, part.end)) * scale);
    double thickness = std::max(1.0, std::round(font.LineThickness() * scale));
    painter.fillRect(QRectF(origin.x + left, origin.y + std::round(offset * scale), right - left, thickness),
                     MakeBrush(part.paint, lineBounds));
}

}  // namespace veltramond::platform
