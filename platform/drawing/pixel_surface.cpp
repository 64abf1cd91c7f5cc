/*
 * Draws glyph masks in one colour onto 32-bit pixels whose colours are premultiplied by alpha.
 * SetColor turns the colour into a table of 256 inks, one for each coverage, and DrawGlyph then
 * only looks up and blends. The colour therefore has to be set before the glyphs that use it are
 * drawn.
 */
#include "platform/drawing/pixel_surface.h"

#include <algorithm>
#include <cmath>

namespace veltramond::platform {

// Zero up to a lightness of 0.35, then rising evenly to 0.4 at 0.75 and above: black gives 0,
// white 0.4.
double EdgeStrength(Color color) {
    double lightness = (0.3 * color.r + 0.59 * color.g + 0.11 * color.b) / 255;
    return 0.4 * std::clamp((lightness - 0.35) / 0.4, 0.0, 1.0);
}

/// All four channels times a share from 0 to 255, two at a time.
static uint32_t Multiply(uint32_t pixel, uint32_t share) {
    constexpr uint32_t EveryOther = 0x00FF00FF;
    constexpr uint32_t Half = 0x00800080;
    // Each channel has 16 bits to itself, and 255 * 255 + 128 = 65153 still fits, so nothing
    // carries into its neighbour.
    uint32_t low = (pixel & EveryOther) * share + Half;
    uint32_t high = (pixel >> 8 & EveryOther) * share + Half;
    // Adding the high byte before the shift divides by 255 with rounding: 255 times 128 gives
    // 32768, then 32896, and so 128. The other pair skips the last shift, as its results already
    // stand in their own bytes.
    low = (low + (low >> 8 & EveryOther)) >> 8 & EveryOther;
    high = (high + (high >> 8 & EveryOther)) & ~EveryOther;
    return high | low;
}

/// What becomes of a coverage where edges are strengthened: a table for each of a few strengths, since this runs for every
/// change of colour in a text.
static const std::array<uint8_t, 256>& StrengthenedCoverage(double strength) {
    constexpr int Steps = 16;
    static const auto tables = [] {
        std::array<std::array<uint8_t, 256>, Steps + 1> result{};
        for (int step = 0; step <= Steps; ++step) {
            for (int coverage = 0; coverage < 256; ++coverage) {
                double share = coverage / 255.0;
                // Bends the middle up and leaves both ends alone: at step 6, a coverage of 128
                // becomes 152, while 0 and 255 stay.
                double strengthened = share + static_cast<double>(step) / Steps * share * (1 - share);
                result[static_cast<size_t>(step)][static_cast<size_t>(coverage)] =
                    static_cast<uint8_t>(std::lround(255 * strengthened));
            }
        }
        return result;
    }();
    // The strength must lie between 0 and 1. White's 0.4 gives 6.4 and so table 6.
    return tables[static_cast<size_t>(std::lround(strength * Steps))];
}

void PixelSurface::SetColor(Color value) {
    // A table whose fullest ink is zero does not count as ready, so a wholly transparent colour is
    // worked out on each call.
    if (value == color && inks[255] != 0) return;
    color = value;
    uint32_t full = Multiply(value.WithAlpha(255).ToArgb(), value.a);
    const auto& strengthened = StrengthenedCoverage(EdgeStrength(value));
    for (size_t coverage = 0; coverage < 256; ++coverage) inks[coverage] = Multiply(full, strengthened[coverage]);
}

// Clips the mask to each area in turn; an area that it misses gives empty loops. Areas must not
// overlap, or the shared pixels would take the ink twice.
void PixelSurface::DrawGlyph(const GlyphMask& mask, int x, int y) const {
    x += mask.left;
    y += mask.top;
    for (const Area& area : areas) {
        int first = std::max(x, area.left);
        int last = std::min(x + mask.width, area.right);
        int bottom = std::min(y + mask.height, area.bottom);
        for (int row = std::max(y, area.top); row < bottom; ++row) {
            const uint8_t* coverage = mask.coverage.data() + (row - y) * mask.width;
            uint32_t* line = pixels + static_cast<std::ptrdiff_t>(row - top) * pixelsPerLine;
            for (int column = first; column < last; ++column) {
                uint32_t ink = inks[coverage[column - x]];
                if (ink == 0) continue;
                uint32_t& pixel = line[column - left];
                // No channel of an ink exceeds its alpha, so the sum stays within 255 on
                // premultiplied pixels and cannot carry into the next channel.
                pixel = ink + Multiply(pixel, 255 - (ink >> 24));
            }
        }
    }
}

}  // namespace veltramond::platform
