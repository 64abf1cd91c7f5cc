#pragma once

#include "veltramond/platform/drawing/pixel_surface.h"

#include <cstdint>
#include <memory>
#include <vector>

class QRawFont;

namespace veltramond::platform {

/// A fixed-pitch font as large as it stands on the screen. Each glyph has a place of its own between the pixels, a quarter
/// of one or two to a side, where its upright strokes are sharpest.
class GridFont {
public:
    GridFont(const QRawFont& font, double scale);
    ~GridFont();

    double Scale() const { return scale; }
    const QRawFont& Font() const { return *font; }
    /// How far to move a glyph that would start on a whole pixel.
    double Shift(uint32_t glyph) const;
    /// The glyph as it looks there.
    const GlyphMask& Mask(uint32_t glyph) const;

private:
    int8_t FindSharpestPlace(uint32_t glyph) const;
    GlyphMask DrawMask(uint32_t glyph) const;

    double scale;
    std::unique_ptr<const QRawFont> font;
    mutable std::vector<int8_t> shifts;  // in quarters of a pixel, by glyph
    mutable std::vector<std::unique_ptr<const GlyphMask>> masks;
};

}  // namespace veltramond::platform
