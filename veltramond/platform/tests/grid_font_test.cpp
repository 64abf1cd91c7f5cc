/*
 * Draws monospaced signs into an off-screen bitmap and judges them by the alpha of its pixels. One
 * test sums ink down pixel columns to find blurred strokes, the other compares the ink centres of
 * bracket pairs with those at a large size. Both take signs to stand a whole number of pixels
 * apart: the space width, cut to an integer.
 */
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/canvas_text_layout.h"
#include "veltramond/platform/drawing/drawing_session.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

// An upright on whole pixels puts its full alpha into one column; one that straddles two columns
// splits it and can miss the bound. At size 12 the bound is 0.5 * 0.9 * 255 * 12 = 1377.
TEST(GridFont, PutsUprightStrokesOnWholePixels) {
    const std::u16string letters = u"LHITilhnt1|";
    for (double size : {12.0, 13.0, 14.0, 16.0}) {
        CanvasTextFormat format{.font = {.family = {u"DejaVu Sans Mono"}, .size = size}};
        int column = static_cast<int>(MeasureFont(format.font).spaceWidth);
        CanvasRenderTarget target({200, 24});
        target.CreateDrawingSession().DrawTextLayout(CanvasTextLayout(letters, format, 0), {0, 0}, Colors::Black);
        for (int letter = 0; letter < static_cast<int>(letters.size()); ++letter) {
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

/// How much nearer two signs stand than their cells do, in parts of the font's size.
double MeasureNearness(const std::u16string& pair, double size) {
    CanvasTextFormat format{.font = {.family = {u"DejaVu Sans Mono"}, .size = size}};
    int column = static_cast<int>(MeasureFont(format.font).spaceWidth);
    int height = static_cast<int>(2 * size);
    CanvasRenderTarget target({2.0 * column, static_cast<double>(height)});
    target.CreateDrawingSession().DrawTextLayout(CanvasTextLayout(pair, format, 0), {0, 0}, Colors::Black);
    // Counts from the cell's own left edge. Centres at 6 and 3 with size 12 give (6 - 3) / 12 =
    // 0.25. Both cells must hold ink, or this divides zero by zero.
    auto middleOfInk = [&](int letter) {
        double ink = 0;
        double sum = 0;
        for (int x = 0; x < column; ++x) {
            for (int y = 0; y < height; ++y) {
                double coverage = target.PixelAt(letter * column + x, y).a;
                ink += coverage;
                sum += coverage * x;
            }
        }
        return sum / ink;
    };
    return (middleOfInk(0) - middleOfInk(1)) / size;
}

TEST(GridFont, KeepsPairsOfSignsTogether) {
    for (const char16_t* pair : {u"()", u"[]", u"{}", u"<>"}) {
        // At size 200 rounding to whole pixels hardly shows, so it serves as the measure. A
        // nearness of 0.15 means 1.8 pixels at size 12, where 1.6 to 2.0 passes.
        double ofFont = MeasureNearness(pair, 200);
        for (double size : {12.0, 13.0, 14.0, 15.0, 16.0, 30.0})
            EXPECT_NEAR(MeasureNearness(pair, size) * size, ofFont * size, 0.2) << size;
    }
}

}  // namespace
}  // namespace veltramond::platform
