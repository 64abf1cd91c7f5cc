/*
 * Checks that vertical strokes of a monospaced font fall on whole pixel columns. Each letter is
 * drawn into its own cell of a bitmap, and the alpha of every pixel column in the cell is summed.
 * The darkest column must hold nearly all of a stroke's ink, which it could not if the stroke were
 * spread evenly over two columns.
 */
#include "platform/drawing/canvas_bitmap.h"
#include "platform/drawing/canvas_text_layout.h"
#include "platform/drawing/drawing_session.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

TEST(GridFont, PutsUprightStrokesOnWholePixels) {
    const std::u16string letters = u"LHITilhnt1|";
    for (double size : {12.0, 13.0, 14.0, 16.0}) {
        CanvasTextFormat format{.font = {.family = {u"DejaVu Sans Mono"}, .size = size}};
        int column = static_cast<int>(MeasureFont(format.font).spaceWidth);
        CanvasRenderTarget target({200, 24});
        target.CreateDrawingSession().DrawTextLayout(CanvasTextLayout(letters, format, 0), {0, 0}, Colors::Black);
        for (int letter = 0; letter < static_cast<int>(letters.size()); ++letter) {
            // At size 12 the limit is 0.5 * 0.9 * 255 * 12 = 1377: nine tenths of six opaque
            // pixels, one above the other.
            int darkest = 0;
            for (int x = letter * column; x < (letter + 1) * column; ++x) {
                int ink = 0;
                for (int y = 0; y < 24; ++y) ink += target.PixelAt(x, y).a;
                darkest = std::max(darkest, ink);
            }
            // The stroke is half as high as the font is large, or higher.
            EXPECT_GT(darkest, 0.5 * 0.9 * 255 * size) << "size " << size << ", letter " << letter;
        }
    }
}

}  // namespace
}  // namespace veltramond::platform
