/*
 * Tests drawing calls pixel by pixel on small, initially transparent pictures. Draw runs a
 * function on a new context and turns each pixel's alpha into a character, so expected results can
 * be read as pictures. What PushClip, PushBounds and PushScaleTransform return undoes the change
 * when it is destroyed, so the scope of those variables decides which calls a change affects.
 */
#include "veltramond/ui/drawing/canvas_draw_context.h"

#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/ui/drawing/canvas_control.h"
#include "veltramond/ui/drawing/text_layout.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

constexpr Color Ink = platform::Colors::Black;

/// Draws with a function, and answers which pixels have ink: one text per row, '#' for full ink and '+' for some.
std::vector<std::string> Draw(platform::Size size, const std::function<void(CanvasDrawContext&)>& function) {
    auto canvas = Make<CanvasControl>(true);
    platform::CanvasRenderTarget picture(size);
    {
        // Context and session end with this block, the context first, before any pixel is read.
        auto session = picture.CreateDrawingSession();
        CanvasDrawContext context(*canvas, session, Rect({}, size));
        function(context);
    }
    std::vector<std::string> rows;
    for (int y = 0; y < picture.PixelHeight(); ++y) {
        std::string row;
        for (int x = 0; x < picture.PixelWidth(); ++x) {
            // Only alpha is looked at, so these pictures can't show a wrong color.
            int alpha = picture.PixelAt(x, y).a;
            row += alpha == 255 ? '#' : alpha > 0 ? '+' : '.';
        }
        rows.push_back(row);
    }
    return rows;
}

using Rows = std::vector<std::string>;

TEST(CanvasDrawContext, KeepsOutlinesInsideTheirRectangles) {
    EXPECT_EQ(Draw({6, 5},
                   [](auto& context) {
                       // The rectangle covers columns 1 to 4 and rows 1 to 3, and the stroke fills
                       // its outermost pixels. Centered on the edge, it would spill half a pixel
                       // outside and show as '+'.
                       context.DrawRectangle({1, 1, 4, 3}, Ink, LineKind::Solid, 1);
                   }),
              (Rows{"......", ".####.", ".#..#.", ".####.", "......"}));
    EXPECT_EQ(Draw({6, 5},
                   [](auto& context) {
                       // Two pixels from each side leave only columns 2 and 3 of the middle row
                       // empty.
                       context.DrawRectangle({0, 0, 6, 5}, Ink, LineKind::Solid, 2);
                   }),
              (Rows{"######", "######", "##..##", "######", "######"}));
    // Wider than its rectangle, a stroke fills at least that.
    EXPECT_EQ(Draw({2, 2},
                   [](auto& context) {
                       context.DrawRectangle({0, 0, 2, 2}, Ink, LineKind::Solid, 20);
                   }),
              (Rows{"##", "##"}));
}

TEST(CanvasDrawContext, DrawsLinesFromTheirStartUpToTheirEnd) {
    EXPECT_EQ(Draw({5, 3},
                   [](auto& context) {
                       // A pen made with LineKind::None is expected to draw a solid line too.
                       Pen pen = CanvasDrawContext::CreatePen(Make<platform::SolidColorBrush>(Ink), LineKind::None, 1);
                       // From 1 up to 4 fills columns 1, 2 and 3; the end itself stays empty.
                       context.DrawLine({1, 1}, {4, 1}, pen);
                   }),
              (Rows{".....", ".###.", "....."}));
    EXPECT_EQ(Draw({3, 4},
                   [](auto& context) {
                       context.DrawLine({1, 0}, {1, 3}, {Make<platform::SolidColorBrush>(Ink)});
                       // A pen without a brush draws nothing, so column 0 stays empty.
                       context.DrawLine({0, 0}, {0, 3}, Pen());
                   }),
              (Rows{".#.", ".#.", ".#.", "..."}));
}

TEST(CanvasDrawContext, UndoesEachChangeOnEveryWayOut) {
    auto rows = Draw({4, 4}, [](CanvasDrawContext& context) {
        Rect all = context.ClipBounds();
        try {
            auto clip = context.PushClip({0, 0, 2, 4});
            auto bounds = context.PushBounds({0, 0, 1, 1});
            auto zoom = context.PushScaleTransform(3);
            // The clip is told in the units in which it was pushed, not in those of the later
            // scale.
            EXPECT_EQ(context.ClipBounds(), Rect(0, 0, 2, 4));
            EXPECT_EQ(context.Scale(), 3);
            // Scaled by 3, this is 12 wide and about one pixel high. The clip leaves two columns
            // of it; the bounds, one unit wide, don't cut anything.
            context.FillRectangle({0, 0, 4, 0.34}, Ink);
            // Unwinding destroys zoom, bounds and clip in that order, the reverse of their making.
            throw base::InvalidOperationException(u"");
        } catch (const base::InvalidOperationException&) {
        }
        EXPECT_EQ(context.ClipBounds(), all);
        EXPECT_EQ(context.Bounds(), all);
        EXPECT_EQ(context.Scale(), 1);
        // Four columns show that the clip is gone, a single row that the scale is.
        context.FillRectangle({0, 2, 4, 1}, Ink);
    });
    EXPECT_EQ(rows, (Rows{"##..", "....", "####", "...."}));
}

TEST(CanvasDrawContext, KeepsTheOriginWhenTheScaleChanges) {
    auto rows = Draw({6, 2}, [](CanvasDrawContext& context) {
        // The shift by 2 pixels must not be doubled by the scale: the unit square fills columns 2
        // and 3, not 4 and 5.
        context.PlatformRenderer().SetTransform(platform::Matrix3x2::Translation(2, 0));
        auto zoom = context.PushScaleTransform(2);
        context.FillRectangle({0, 0, 1, 1}, Ink);
    });
    EXPECT_EQ(rows, (Rows{"..##..", "..##.."}));

    // A page may be enlarged already, and is so again afterwards.
    Draw({1, 1}, [](CanvasDrawContext& context) {
        // Undoing has to bring back the matrix that was found, not the identity.
        context.PlatformRenderer().SetTransform(platform::Matrix3x2::Scale(2, 2));
        { auto unscaled = context.PushScaleTransform(1); }
        EXPECT_EQ(context.PlatformRenderer().Transform(), platform::Matrix3x2::Scale(2, 2));
    });
}

TEST(CanvasDrawContext, PaintsACharacterOfSeveralUnitsInTheColorOfTheFirst) {
    auto draw = [](int start, int count, Color color) {
        return Draw({40, 20}, [&](CanvasDrawContext& context) {
            // Four UTF-16 units make two characters: a letter with its combining accent at 0 and
            // 1, and a surrogate pair at 2 and 3.
            auto layout = context.Canvas().CreateTextLayout(u"e\u0301\U0001F600", 1, {.size = 13}, Ink);
            layout->SetForeground(start, count, color);
            context.DrawText(layout->Lines()[0], {});
        });
    };
    Rows whole = draw(0, 4, Ink);
    // Units 1 and 3 are the second ones of their characters, so making them transparent must
    // change nothing.
    EXPECT_EQ(draw(1, 1, platform::Colors::Transparent), whole);
    EXPECT_EQ(draw(3, 1, platform::Colors::Transparent), whole);
}

TEST(CanvasDrawContext, ShowsCharactersThatNoFontHasAtEveryScale) {
    for (double scale : {1.0, 2.0}) {
        auto rows = Draw({80, 40}, [&](CanvasDrawContext& context) {
            auto zoom = context.PushScaleTransform(scale);
            auto layout = context.Canvas().CreateTextLayout(u"\u0915\u0937", 1, {.size = 13}, Ink);
            context.DrawText(layout->Lines()[0], {});
        });
        // Compares with an empty picture of 40 rows: any ink at all will do, whatever stands in
        // for the characters.
        EXPECT_NE(rows, Rows(40, std::string(80, '.'))) << scale;
    }
}

TEST(CanvasDrawContext, DrawsSquigglesAlongTheBottom) {
    auto wave = [](const Rect& bounds, const Rect& clipRect) {
        return Draw({24, 12}, [&](CanvasDrawContext& context) {
            auto clip = context.PushClip(clipRect);
            context.DrawSquiggleLine(bounds, Ink);
            // Drawing the squiggle must leave the caller's clip as it was.
            EXPECT_EQ(context.ClipBounds(), clipRect);
        });
    };
    Rect all(0, 0, 24, 12);
    Rows rows = wave({2, 0, 18, 10}, all);
    for (size_t y = 0; y < rows.size(); ++y) {
        size_t inked = rows[y].find_first_not_of('.');
        // The bounds end at 10, and the wave takes the three rows above that: 7, 8 and 9, each
        // with some ink.
        EXPECT_EQ(inked != std::string::npos, y >= 7 && y < 10) << rows[y];
        if (inked == std::string::npos) continue;
        EXPECT_GE(inked, 2u);
        EXPECT_LT(rows[y].find_last_not_of('.'), 20u);
        // A wave is six pixels long, so columns 4 to 9 repeat in 10 to 15.
        EXPECT_EQ(rows[y].substr(4, 6), rows[y].substr(10, 6)) << "one wave like the other";
    }
    // Without width there is nothing to draw.
    EXPECT_EQ(wave({2, 0, 0, 10}, all), Rows(12, std::string(24, '.')));

    // A part of a long one looks like that part of the whole.
    Rows part = wave({2, 0, 18, 10}, {13, 0, 5, 12});
    // The clip starts at column 13, in the middle of a wave, as waves begin at 2, 8 and 14. The
    // pattern must therefore be counted from the left of the bounds, not of the clip. Outside
    // columns 13 to 17 nothing may show.
    for (size_t y = 0; y < rows.size(); ++y)
        EXPECT_EQ(part[y], std::string(13, '.') + rows[y].substr(13, 5) + std::string(6, '.'));
}

}  // namespace
}  // namespace veltramond::ui
