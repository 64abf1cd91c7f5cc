/*
 * Draws into bitmaps in memory and reads the pixels back. Most tests go through Paint, which
 * clears a small target at a given scale and hands its session to a function; Rows then turns
 * pixels into text that can be compared or printed. Coordinates in drawing calls are independent
 * of the scale, while those of pixels are multiplied by it. Much here is about edges that fall
 * between pixels and still have to come out sharp.
 */
#include "veltramond/platform/drawing/drawing_session.h"

#include "veltramond/platform/drawing/canvas_bitmap.h"

#include <cmath>
#include <functional>
#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

constexpr Color Ink = Colors::Black;
constexpr Color Ground = Colors::White;

// The target is 40 units wide, which is 50 pixels at scale 1.25. The session ends as the function
// returns, so callers read a finished picture.
Ref<CanvasRenderTarget> Paint(double scale, const std::function<void(DrawingSession&)>& draw) {
    auto target = Make<CanvasRenderTarget>(Size(40, 40), 96 * scale);
    DrawingSession session = target->CreateDrawingSession();
    session.Clear(Ground);
    draw(session);
    return target;
}

/// Which pixels are painted, row by row; '?' stands for anything between ink and ground.
std::string Rows(const CanvasBitmap& picture, int width, int height) {
    std::string rows;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            Color color = picture.PixelAt(x, y);
            // The comparison is exact: a pixel that is off by a single step counts as '?' and
            // gives away a blurred edge.
            rows += color == Ink ? '#' : color == Ground ? '.' : '?';
        }
        rows += '\n';
    }
    return rows;
}

TEST(DrawingSession, KeepsUprightShapesSharpAtEveryScale) {
    for (double scale : {1.0, 1.25, 1.5, 2.0}) {
        auto picture = Paint(scale, [](DrawingSession& session) {
            // This one ends at 4.5, where the next begins. At scale 1 that is the middle of a
            // pixel, and both must round it the same way or leave a gap or a mixed colour.
            session.FillRectangle({1, 1, 9, 3.5}, Ink);
            session.FillRectangle({1, 4.5, 9, 3.5}, Ink);  // right below
            session.DrawRectangle({12.5, 1.5, 10, 10}, Ink);
            session.DrawLine({1, 20.5}, {30, 20.5}, Ink, 0.8);
            session.DrawBorder({12, 22, 10, 10}, Thickness(1), CornerRadius(), Ink, Ground);
            session.DrawLine({1, 35.5}, {30, 35.5}, Ink, 1, {.dashStyle = DashStyle::Dash});
            session.DrawRectangle({24.5, 22.5, 9, 9}, Ink, 1, {.dashStyle = DashStyle::Dot});
            session.DrawGeometry(CanvasGeometry::Rectangle({26.5, 1.5, 8, 8}), {0.3, 0}, Ink);
        });
        std::string rows = Rows(*picture, picture->PixelWidth(), picture->PixelHeight());
        EXPECT_EQ(rows.find('?'), rows.npos) << "scale " << scale << '\n' << rows;

        // No gap between neighbours.
        int x = static_cast<int>(5 * scale);
        // From 2 to 7 the column crosses the common edge at 4.5.
        for (int y = static_cast<int>(2 * scale); y < static_cast<int>(7 * scale); ++y)
            EXPECT_EQ(picture->PixelAt(x, y), Ink);
    }
}

TEST(DrawingSession, LeavesOutWhatIsFilledLater) {
    for (double scale : {1.0, 1.25, 2.0, 8.0}) {  // large areas are filled in another way
        auto picture = Paint(scale, [](DrawingSession& session) {
            Rect hidden(8, 0, 8, 40);
            // Given before the transform, the area stays at 8 to 16 of the target and is not moved
            // by the 4 that follow.
            session.LeaveOut({&hidden, 1});
            session.SetTransform(Matrix3x2::Translation(4, 0));
            session.FillRectangle({0, 0, 40, 40}, Ink);
            // A layer must respect the area too, or its fill would cover it after all.
            auto layer = session.CreateLayer(1, Rect(0, 0, 40, 40));
            session.FillRectangle({0, 0, 40, 40}, Ink);
            session.LeaveOut({});
            // With nothing left out any more, this paints 12 to 16 after the shift, so of the
            // hidden area just 8 to 12 stays empty.
            session.FillRectangle({8, 0, 4, 40}, Ink);
        });
        auto at = [&](double x) { return picture->PixelAt(static_cast<int>(x * scale), static_cast<int>(20 * scale)); };
        EXPECT_EQ(at(7), Ink);
        EXPECT_EQ(at(8), Ground);
        EXPECT_EQ(at(11), Ground);
        EXPECT_EQ(at(12), Ink);
        EXPECT_EQ(at(16), Ink);
    }
}

TEST(DrawingSession, DrawsOutlinesOnTheEdge) {
    auto picture = Paint(1, [](DrawingSession& session) {
        // The pen is centred on the edge: around 1.5 it covers 1 to 2, so a width of 4 paints five
        // columns, 1 to 5.
        session.DrawRectangle({1.5, 1.5, 4, 3}, Ink);
        session.DrawLine({7, 1.5}, {10, 1.5}, Ink);
        // The dots fall on columns 8 and 10, the second beyond the end of the line because of its
        // square cap.
        session.DrawLine({8, 4.5}, {10, 4.5}, Ink, 1, {.dashStyle = DashStyle::Dot, .lineCap = PenLineCap::Square});
    });
    EXPECT_EQ(Rows(*picture, 12, 6),
              "............\n"
              ".#####.###..\n"
              ".#...#......\n"
              ".#...#......\n"
              ".#####..#.#.\n"
              "............\n");
}

TEST(DrawingSession, KeepsIconsAsLightAsAtScaleOne) {
    // At scale 1.25 the pen would be 1.5625 pixels wide, yet one column is expected and not two;
    // at scale 2, its 2.5 pixels become two.
    for (auto [scale, width] : {std::pair(1.0, 1), std::pair(1.25, 1), std::pair(1.5, 2), std::pair(2.0, 2)}) {
        CanvasPathBuilder bar;
        bar.BeginFigure({10.5, 2});
        bar.AddLine({10.5, 30});
        bar.EndFigure(false);
        auto picture = Paint(scale, [&](DrawingSession& session) { session.DrawGeometry(bar.Build(), {}, Ink, 1.25); });
        int painted = 0;
        // Counts full ink across one row, so a column that is only shaded would not count.
        for (int x = 0; x < picture->PixelWidth(); ++x) painted += picture->PixelAt(x, static_cast<int>(15 * scale)) == Ink;
        EXPECT_EQ(painted, width) << "scale " << scale;
    }
}

TEST(DrawingSession, DrawsLongLinesWithoutGaps) {
    CanvasPathBuilder spiral;
    spiral.BeginFigure({20, 20});
    // The radius grows to 17.91 and the spiral stays within the 40 units.
    for (int i = 1; i < 200; ++i) {
        double radius = i * 0.09;
        spiral.AddLine({20 + radius * std::cos(i * 0.3), 20 + radius * std::sin(i * 0.3)});
    }
    spiral.EndFigure(false);
    auto draw = [&](Color color) {
        return Paint(1, [&](DrawingSession& session) { session.DrawGeometry(spiral.Build(), {}, color, 1.5); });
    };
    // Only opaque lines are drawn piece by piece.
    auto inPieces = draw(Ink);
    // Almost the same colour, but no longer opaque, so it is drawn in one go and serves as the
    // model.
    auto whole = draw(Ink.WithAlpha(254));
    constexpr int Shade = 40;
    for (int x = 0; x < 40; ++x) {
        for (int y = 0; y < 40; ++y) {
            // Higher means lighter, so this finds gaps between the pieces; that they are somewhat
            // darker where they meet is allowed.
            EXPECT_LT(inPieces->PixelAt(x, y).r, whole->PixelAt(x, y).r + Shade) << x << ' ' << y;
        }
    }
}

TEST(DrawingSession, CopiesAPictureMadeForItsScale) {
    for (double scale : {1.0, 1.25}) {
        auto fine = Make<CanvasRenderTarget>(Size(10.3, 10.3), 96 * scale);
        {
            DrawingSession session = fine->CreateDrawingSession();
            // Every other column of pixels: dividing by the scale makes each stripe exactly one
            // pixel wide. The session has to end with this block, before the picture is used.
            for (int x = 0; x < 10; x += 2) session.FillRectangle({x / scale, 0, 1 / scale, 20}, Ink);
        }
        // The place is between pixels at both scales. Were the picture resampled there, its
        // stripes would blur into '?'.
        auto picture = Paint(scale, [&](DrawingSession& session) { session.DrawImage(*fine, Point(3.4, 2.2)); });
        std::string rows = Rows(*picture, 20, 20);
        EXPECT_EQ(rows.find('?'), rows.npos) << rows;
    }
}

TEST(DrawingSession, LayersNestAndLeaveTheTransformAlone) {
    auto picture = Paint(1, [](DrawingSession& session) {
        session.SetTransform(Matrix3x2::Translation(2, 0));
        {
            auto outer = session.CreateLayer(1, Rect(0, 0, 6, 4));
            auto inner = session.CreateLayer(1, Rect(3, 1, 6, 6));
            // Layers keep the place they had when made. Shifted by 2, they cover 2 to 8 and 5 to
            // 11 across, which leaves 5 to 8, and going back to no shift does not move that.
            session.SetTransform(Matrix3x2::Translation(0, 0));
            session.FillRectangle({0, 0, 40, 40}, Ink);
            EXPECT_EQ(session.ClipBounds(), Rect(5, 1, 3, 3));
        }
        // The end of a layer takes back its clip but not a transform set meanwhile; the shift by 2
        // does not return.
        EXPECT_EQ(session.Transform(), Matrix3x2::Translation(0, 0));
        session.FillRectangle({0, 5, 1, 1}, Ink);
    });
    EXPECT_EQ(Rows(*picture, 9, 6),
              ".........\n"
              ".....###.\n"
              ".....###.\n"
              ".....###.\n"
              ".........\n"
              "#........\n");
}

TEST(DrawingSession, FadesALayerAsAWhole) {
    auto picture = Paint(1, [](DrawingSession& session) {
        auto layer = session.CreateLayer(0.5, Rect(0, 0, 10, 10));
        session.FillRectangle({0, 0, 6, 6}, Ink);
        session.FillRectangle({3, 3, 6, 6}, Ink);
    });
    // Where the two overlap it is no darker.
    EXPECT_EQ(picture->PixelAt(4, 4), picture->PixelAt(1, 1));
    // Half of black over white. Faded one by one, the two squares would come to about 64 where
    // they overlap.
    EXPECT_NEAR(picture->PixelAt(4, 4).r, 128, 1);
}

TEST(DrawingSession, ReachesOnlyTheGivenAreas) {
    auto target = Make<CanvasRenderTarget>(Size(8, 3));
    {
        Rect areas[] = {{1, 0, 2, 2}, {5, 1, 2, 2}};
        DrawingSession session = target->CreateDrawingSession(areas);
        session.Clear(Ground);
        session.FillRectangle({0, 1, 8, 1}, Ink);
    }
    // Here '?' is a pixel that was not reached and has neither colour. Clear keeps to the areas as
    // well, and the fill shows only where row 1 crosses them.
    EXPECT_EQ(Rows(*target, 8, 3),
              "?..?????\n"
              "?##??##?\n"
              "?????..?\n");
}

TEST(DrawingSession, SpreadsGradientsOverTheShape) {
    auto brush = Make<LinearGradientBrush>();
    brush->SetEndPoint({1, 0});
    brush->GradientStops().Add(Make<GradientStop>(Colors::Black, 0.5));
    brush->GradientStops().Add(Make<GradientStop>(Colors::White, 0.5));  // a hard edge
    // The brush counts from 0 to 1 across the shape, so the edge is 10 from its left side wherever
    // it stands. Fixed to the target, it would miss at the second place.
    for (double place : {0.0, 10.0}) {
        auto picture = Paint(1, [&](DrawingSession& session) { session.FillRectangle({place, 0, 20, 4}, brush); });
        EXPECT_EQ(picture->PixelAt(static_cast<int>(place) + 8, 1), Colors::Black);
        EXPECT_EQ(picture->PixelAt(static_cast<int>(place) + 11, 1), Colors::White);
    }
}

TEST(DrawingSession, KeepsCornersOfABorderInside) {
    for (double scale : {1.0, 1.25, 2.0}) {
        auto picture = Paint(scale, [](DrawingSession& session) {
            session.DrawBorder({4, 4, 20, 20}, Thickness(1), CornerRadius(4), Ink, Colors::Gray);
        });
        auto at = [&](double x, double y) {
            return picture->PixelAt(static_cast<int>(x * scale), static_cast<int>(y * scale));
        };
        // The rounding cuts off this corner, so neither frame nor filling may show there.
        EXPECT_EQ(at(4, 4), Ground);
        EXPECT_EQ(at(14, 4), Ink);
        EXPECT_EQ(at(4, 14), Ink);
        EXPECT_EQ(at(14, 14), Colors::Gray);
        // The first column outside is untouched, and so is the last one inside the frame.
        EXPECT_EQ(picture->PixelAt(static_cast<int>(4 * scale) - 1, static_cast<int>(14 * scale)), Ground);
    }
}

}  // namespace
}  // namespace veltramond::platform
