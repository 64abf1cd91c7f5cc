/*
 * Finds for each glyph the quarter-pixel shift at which it looks sharpest, and draws its coverage
 * there. Mask calls DrawMask, which asks Shift, which calls FindSharpestPlace; shifts and masks
 * are made at first use and kept in vectors indexed by glyph. For scoring, the outline is painted
 * once with four columns to a pixel, and each shift just groups the columns differently. The const
 * methods fill these vectors without a lock, so they must not run on two threads at once.
 */
#include "veltramond/platform/drawing/grid_font.h"

#include "veltramond/platform/drawing/font_face.h"

#include <QGlyphRun>
#include <QImage>
#include <QPainter>
#include <QPainterPath>
#include <QRawFont>
#include <cmath>
#include <cstdlib>

namespace veltramond::platform {

namespace {

constexpr int Quarters = 4;
// Marks a glyph that has not been measured. Real shifts run from -1 to 2, so the two cannot be
// confused.
constexpr int8_t Unknown = 127;

/// The glyph with four columns for each pixel, and an empty pixel on either side.
QImage PaintInQuarters(const QPainterPath& outline) {
    // A blank glyph still gets a picture two pixels wide and one high, since an image without area
    // would be null.
    QRect bounds = outline.boundingRect().toAlignedRect().adjusted(-1, 0, 1, 0);
    // To paint in other formats, Qt wakes a pool of threads for each glyph.
    QImage image(bounds.width() * Quarters, std::max(1, bounds.height()), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    // The painter applies the later call first: the outline moves by whole pixels, then it is
    // stretched.
    painter.scale(Quarters, 1);
    painter.translate(-bounds.topLeft());
    painter.fillPath(outline, Qt::white);
    return image;
}

/// 1 when every pixel is either full or empty, less for each one between.
double SharpnessOf(const QImage& quarters, int shift) {
    double sum = 0;
    double squares = 0;
    const int width = quarters.width();
    for (int y = 0; y < quarters.height(); ++y) {
        const auto* row = reinterpret_cast<const QRgb*>(quarters.constScanLine(y));
        // One pixel more at each end catches the columns that a shift pushes over the edge. With
        // shift -1, column 0 falls into pixel -1.
        for (int pixel = -1; pixel <= width / Quarters; ++pixel) {
            double ink = 0;
            for (int column = pixel * Quarters - shift; column < (pixel + 1) * Quarters - shift; ++column) {
                if (column >= 0 && column < width) ink += qAlpha(row[column]) / (255.0 * Quarters);
            }
            sum += ink;
            squares += ink * ink;
        }
    }
    // A stroke on one full pixel gives 1 / 1 = 1; spread as 0.5 over two pixels it gives 0.5 / 1 =
    // 0.5. Without ink there is nothing to divide by.
    return sum > 0 ? squares / sum : 1;
}

}  // namespace

GridFont::GridFont(const QRawFont& font, double scale)
    : scale(scale), font(std::make_unique<const QRawFont>(ScaledFont(font, scale))) {}
GridFont::~GridFont() = default;

double GridFont::Shift(uint32_t glyph) const {
    if (glyph >= shifts.size()) shifts.resize(glyph + 1, Unknown);
    if (shifts[glyph] == Unknown) shifts[glyph] = FindSharpestPlace(glyph);
    return shifts[glyph] / static_cast<double>(Quarters);
}

const GlyphMask& GridFont::Mask(uint32_t glyph) const {
    if (glyph >= masks.size()) masks.resize(glyph + 1);
    // Masks are held by pointer, so references given out earlier stay valid when the vector grows.
    if (!masks[glyph]) masks[glyph] = std::make_unique<const GlyphMask>(DrawMask(glyph));
    return *masks[glyph];
}

GlyphMask GridFont::DrawMask(uint32_t glyph) const {
    QRect bounds = font->boundingRect(glyph).toAlignedRect().adjusted(-1, -1, 2, 1);
    QImage image(bounds.size(), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QGlyphRun run;
    run.setRawFont(*font);
    run.setGlyphIndexes({glyph});
    run.setPositions({QPointF(Shift(glyph), 0)});
    QPainter painter(&image);
    painter.setPen(Qt::black);
    painter.drawGlyphRun(-bounds.topLeft(), run);
    painter.end();

    GlyphMask mask{bounds.left(), bounds.top(), bounds.width(), bounds.height(), {}};
    mask.coverage.reserve(static_cast<size_t>(mask.width) * static_cast<size_t>(mask.height));
    for (int y = 0; y < mask.height; ++y) {
        for (int x = 0; x < mask.width; ++x) mask.coverage.push_back(static_cast<uint8_t>(qAlpha(image.pixel(x, y))));
    }
    return mask;
}

/// Signs that stand around something move together, or they would be wider apart than others.
static std::vector<uint32_t> FindPair(const QRawFont& font, uint32_t glyph) {
    for (const char* pair : {"()", "[]", "{}", "<>"}) {
        auto glyphs = font.glyphIndexesForString(QString::fromLatin1(pair));
        if (glyphs.contains(glyph)) return {glyphs.begin(), glyphs.end()};
    }
    return {glyph};
}

int8_t GridFont::FindSharpestPlace(uint32_t glyph) const {
    std::vector<QImage> pictures;
    // Both signs of a pair score the same two pictures and so arrive at the same shift, although
    // each is computed and kept by itself.
    for (uint32_t each : FindPair(*font, glyph)) pictures.push_back(PaintInQuarters(font->pathForGlyph(each)));
    int8_t best = 0;
    double bestScore = 0;
    for (int8_t shift : {0, 1, -1, 2}) {
        // A little sharpness is not worth an uneven distance between letters.
        double score = -0.01 * std::abs(shift);
        for (const QImage& picture : pictures) score += SharpnessOf(picture, shift) / static_cast<double>(pictures.size());
        // Ties go to the earlier shift, so a blank glyph stays at 0. A shift of 2 must gain more
        // than 0.02 in sharpness over none.
        if (score > bestScore) {
            bestScore = score;
            best = shift;
        }
    }
    return best;
}

}  // namespace veltramond::platform
