#pragma once

#include "veltramond/platform/drawing/color.h"

#include <array>
#include <cstdint>
#include <vector>

namespace veltramond::platform {

/// The shape of a glyph: how much of each pixel it covers, from 0 to 255. Its place counts from the start of the baseline.
struct GlyphMask {
    int left = 0;
    int top = 0;
    int width = 0;
    int height = 0;
    std::vector<uint8_t> coverage;
};

/// Pixels in memory that glyphs are mixed into and large areas filled, several times faster than through a general painter.
class PixelSurface {
public:
    struct Area {
        int left;
        int top;
        int right;
        int bottom;
    };

    /// The pixels hold 0xAARRGGBB with colours multiplied by alpha; the first one lies at (left, top). Only the areas are
    /// painted; they don't overlap.
    PixelSurface(uint32_t* pixels, int pixelsPerLine, int left, int top, std::vector<Area> areas)
        : pixels(pixels), pixelsPerLine(pixelsPerLine), left(left), top(top), areas(std::move(areas)) {}

    /// Replaces what is there. The color is opaque, and the rectangle in device pixels.
    void Fill(const Area& rectangle, Color value) const;

    void SetColor(Color color);
    void DrawGlyph(const GlyphMask& mask, int x, int y) const;

private:
    uint32_t* pixels;
    int pixelsPerLine;
    int left;
    int top;
    std::vector<Area> areas;
    Color color;
    std::array<uint32_t, 256> inks{};  // the colour by how much of a pixel it covers
};

/// Edges of letters are mixed from text and ground. On a screen that makes light text thinner than dark text, so the edges
/// of light text get more of its colour: this much, from 0 to 1.
double EdgeStrength(Color color);

}  // namespace veltramond::platform
