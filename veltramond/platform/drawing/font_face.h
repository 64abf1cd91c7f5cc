#pragma once

#include "veltramond/platform/drawing/font.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

class QFont;
class QRawFont;

namespace veltramond::platform {

class GridFont;

/// The installed font that stands for the one that was asked for. There is one object per font, which lives as long as the
/// program; for the user-interface thread only.
///
/// In a fixed-pitch font the usual characters stand on a grid of whole pixels, so that every letter looks the same wherever
/// it stands. They need no shaping: character i of a text lies at i times GridWidth.
class FontFace {
public:
    static const FontFace& For(const Font& font);
    ~FontFace();

    /// The font that was asked for.
    const Font& Wanted() const { return wanted; }

    /// Whole numbers, so that lines stay evenly spaced.
    double LineHeight() const { return lineHeight; }
    double Baseline() const { return baseline; }
    double SpaceWidth() const { return spaceWidth; }
    /// Downward from the baseline to the top of the line that is drawn.
    double UnderlineOffset() const { return underlineOffset; }
    double StrikethroughOffset() const { return strikethroughOffset; }
    double LineThickness() const { return lineThickness; }

    /// 0 for proportional fonts.
    double GridWidth() const { return gridWidth; }
    /// The glyph of a character that stands on the grid, or 0.
    uint32_t GridGlyph(char16_t character) const { return gridWidth > 0 ? Page(character >> 8)[character & 255] : 0; }
    /// For drawing the characters on the grid.
    const GridFont& GridFontAt(double scale) const;
    /// Whether the font draws some neighbours as one, so that even text on the grid must be shaped.
    bool HasLigatures() const { return hasLigatures; }

    /// For text that must be shaped. Keeping to the grid adds some distance between letters.
    const QFont& ShapingFont(bool keepsToGrid) const { return keepsToGrid ? *gridFont : *font; }

private:
    using GlyphPage = std::array<uint32_t, 256>;

    explicit FontFace(const Font& wanted);
    void FindGrid();
    bool FindLigatures() const;
    const GlyphPage& Page(int number) const;

    Font wanted;
    std::unique_ptr<QFont> font;
    std::unique_ptr<QFont> gridFont;
    std::unique_ptr<QRawFont> glyphFont;
    double lineHeight;
    double baseline;
    double spaceWidth;
    double underlineOffset;
    double strikethroughOffset;
    double lineThickness;
    double gridWidth = 0;
    bool hasLigatures = false;
    mutable std::array<std::unique_ptr<GlyphPage>, 256> pages;
    mutable std::vector<std::unique_ptr<const GridFont>> gridFonts;  // of the last few scales
};

/// The font with its glyphs in another size. The last few are kept, since each has to draw its glyphs anew.
const QRawFont& ScaledFont(const QRawFont& font, double scale);

}  // namespace veltramond::platform
