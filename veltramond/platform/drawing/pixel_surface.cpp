/*
 * Mixes glyph masks into 32-bit pixels and fills rectangles, both clipped to the surface's areas.
 * SetColor prepares one premultiplied ink for each of the 256 coverages, already strengthened for
 * light colours, so DrawGlyph only looks inks up and lays them over the ground. Before the first
 * SetColor all inks are zero and drawing changes nothing. Fill takes its own colour and leaves the
 * inks alone.
 */
#include "veltramond/platform/drawing/pixel_surface.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace veltramond::platform {

// Nothing up to a lightness of 0.35, then rising evenly to 0.4 at 0.75 and above: black gives 0,
// white 0.4, a grey of 128 about 0.15.
double EdgeStrength(Color color) {
    double lightness = (0.3 * color.r + 0.59 * color.g + 0.11 * color.b) / 255;
    return 0.4 * std::clamp((lightness - 0.35) / 0.4, 0.0, 1.0);
}

/// All four channels times a share from 0 to 255, two at a time.
static uint32_t Multiply(uint32_t pixel, uint32_t share) {
    constexpr uint32_t EveryOther = 0x00FF00FF;
    constexpr uint32_t Half = 0x00800080;
    // Each product has 16 bits to itself: 255 * 255 + 128 = 65153 still fits, so no channel spills
    // into the next. Adding the upper byte before the shift divides by 255 with rounding: 200 *
    // 128 becomes 25728, then 25828, then 100.
    uint32_t low = (pixel & EveryOther) * share + Half;
    uint32_t high = (pixel >> 8 & EveryOther) * share + Half;
    low = (low + (low >> 8 & EveryOther)) >> 8 & EveryOther;
    high = (high + (high >> 8 & EveryOther)) & ~EveryOther;
    return high | low;
}

/// Lays ink over two neighbours at once: here a page of text spends most of its time.
static void MixTwo(uint32_t* pixels, uint32_t firstInk, uint32_t secondInk) {
    using Bytes = uint8_t __attribute__((vector_size(8)));
    using Channels = uint16_t __attribute__((vector_size(16)));
    const uint32_t inks[] = {firstInk, secondInk};
    Bytes both;
    std::memcpy(&both, inks, sizeof(both));
    auto ink = __builtin_convertvector(both, Channels);
    std::memcpy(&both, pixels, sizeof(both));
    // Alpha is the fourth byte of a pixel in memory, as on little-endian machines; each one is
    // spread over its own pixel's four channels.
    auto alpha = __builtin_shufflevector(ink, ink, 3, 3, 3, 3, 7, 7, 7, 7);
    Channels rest = __builtin_convertvector(both, Channels) * (255 - alpha) + 128;
    // No sum passes 255, because a premultiplied ink has no channel above its alpha; otherwise
    // narrowing to bytes would wrap.
    both = __builtin_convertvector(ink + ((rest + (rest >> 8)) >> 8), Bytes);
    std::memcpy(pixels, &both, sizeof(both));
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
                // The gain is nothing at 0 and 255 and greatest in the middle: at step 6, a
                // coverage of 128 becomes 152.
                double strengthened = share + static_cast<double>(step) / Steps * share * (1 - share);
                result[static_cast<size_t>(step)][static_cast<size_t>(coverage)] =
                    static_cast<uint8_t>(std::lround(255 * strengthened));
            }
        }
        return result;
    }();
    // The strength must lie from 0 to 1 to stay inside the tables; 0.4 takes step 6.
    return tables[static_cast<size_t>(std::lround(strength * Steps))];
}

void PixelSurface::Fill(const Area& rectangle, Color value) const {
    for (const Area& area : areas) {
        int first = std::max(rectangle.left, area.left);
        int count = std::min(rectangle.right, area.right) - first;
        int start = std::max(rectangle.top, area.top);
        int end = std::min(rectangle.bottom, area.bottom);
        if (count <= 0 || start >= end) continue;
        uint32_t* line = pixels + static_cast<std::ptrdiff_t>(start - top) * pixelsPerLine + (first - left);
        std::fill_n(line, count, value.ToArgb());
        // The window system has read them last: copying whole lines spares fetching them back, and that is half of the time.
        for (uint32_t* next = line; ++start < end;) {
            next += pixelsPerLine;
            std::memcpy(next, line, static_cast<size_t>(count) * sizeof(uint32_t));
        }
    }
}

void PixelSurface::SetColor(Color value) {
    // Inks still at zero have to be made even when the colour equals the initial one.
    if (value == color && inks[255] != 0) return;
    color = value;
    uint32_t full = Multiply(value.WithAlpha(255).ToArgb(), value.a);
    const auto& strengthened = StrengthenedCoverage(EdgeStrength(value));
    for (size_t coverage = 0; coverage < 256; ++coverage) inks[coverage] = Multiply(full, strengthened[coverage]);
}

void PixelSurface::DrawGlyph(const GlyphMask& mask, int x, int y) const {
    x += mask.left;
    y += mask.top;
    for (const Area& area : areas) {
        int first = std::max(x, area.left);
        int count = std::min(x + mask.width, area.right) - first;
        if (count <= 0) continue;
        int bottom = std::min(y + mask.height, area.bottom);
        for (int row = std::max(y, area.top); row < bottom; ++row) {
            const uint8_t* coverage = mask.coverage.data() + (row - y) * mask.width + (first - x);
            uint32_t* line = pixels + static_cast<std::ptrdiff_t>(row - top) * pixelsPerLine + (first - left);
            int i = 0;
            for (; i + 1 < count; i += 2) {
                if (coverage[i] != 0 || coverage[i + 1] != 0) MixTwo(line + i, inks[coverage[i]], inks[coverage[i + 1]]);
            }
            if (i == count) continue;
            // An odd width leaves one pixel over, mixed by the same formula as the pairs.
            uint32_t ink = inks[coverage[i]];
            line[i] = ink + Multiply(line[i], 255 - (ink >> 24));
        }
    }
}

}  // namespace veltramond::platform
