/*
 * Checks when a CanvasControl raises Draw, how much of it is painted again and which pixels come
 * out. A test hosts the control in a HeadlessHost, subscribes to Draw with a handler that paints
 * in known colours or notes the scale, and then compares single pixels of host.Picture() or what
 * was noted. SetContent already brings the first frame. For what changes later, the tests run the
 * host with RunUntilIdle or Advance before they look again.
 */
#include "veltramond/platform/elements/canvas_control.h"

#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/elements/shapes.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

TEST(CanvasControl, DrawsAFrameOnlyWhenAsked) {
    HeadlessHost host({100, 100});
    auto canvas = Make<CanvasControl>();
    std::vector<CanvasCreateResourcesReason> reasons;
    int frames = 0;
    auto resources = canvas->CreateResources().Subscribe([&](CanvasControl& sender, CanvasCreateResourcesReason reason) {
        EXPECT_TRUE(sender.ReadyToDraw());
        // Resources are asked for before the Draw of the same frame. At the first call frames is
        // still 0 and the reason must be FirstTime; when the device has been replaced frames is 2
        // and the reason must be another.
        EXPECT_EQ(frames > 0, reason != CanvasCreateResourcesReason::FirstTime);
        reasons.push_back(reason);
    });
    auto draw = canvas->Draw().Subscribe([&](CanvasControl&, DrawingSession& session) {
        ++frames;
        session.FillRectangle({10, 10, 20, 20}, Colors::Black);
    });
    auto grid = Make<Grid>();
    auto caret = Make<Rectangle>();
    caret->SetWidth(2);
    caret->SetHeight(10);
    caret->SetFill(Make<SolidColorBrush>(Colors::Gray));
    grid->Children().Add(canvas);
    grid->Children().Add(caret);
    EXPECT_FALSE(canvas->ReadyToDraw());
    host.SetContent(grid);
    EXPECT_EQ(frames, 1);
    EXPECT_EQ(host.Picture().PixelAt(15, 15), Colors::Black);

    // What blinks above it does not draw it again.
    caret->SetOpacity(0);
    host.RunUntilIdle();
    EXPECT_EQ(frames, 1);
    EXPECT_EQ(host.Picture().PixelAt(50, 50), Colors::White);

    // Requests that come before the host runs are joined: two of them raise frames from 1 to 2,
    // not to 3.
    canvas->Invalidate();
    canvas->Invalidate();
    host.RunUntilIdle();
    EXPECT_EQ(frames, 2);

    CanvasControl::ReplaceDevice();
    canvas->Invalidate();
    host.RunUntilIdle();
    using enum CanvasCreateResourcesReason;
    EXPECT_EQ(reasons, (std::vector{FirstTime, NewDevice}));
}

TEST(CanvasControl, HidesWhatLiesBelowWhenItIsOpaque) {
    constexpr Color red = Color::FromArgb(0xFFFF0000);
    constexpr Color green = Color::FromArgb(0xFF00FF00);
    constexpr Color blue = Color::FromArgb(0xFF0000FF);
    for (double scale : {1.0, 1.25, 2.0}) {
        HeadlessHost host({100, 100}, scale);
        auto below = Make<CanvasControl>();
        auto canvas = Make<CanvasControl>();
        auto above = Make<Rectangle>();
        canvas->SetIsOpaque(true);
        canvas->SetMargin(Thickness(0, 20, 0, 0));
        above->SetWidth(10);
        above->SetHeight(10);
        above->SetFill(Make<SolidColorBrush>(Colors::Black));
        int framesBelow = 0;
        int frames = 0;
        Color color = Colors::Gray;
        auto drawBelow = below->Draw().Subscribe([&](CanvasControl&, DrawingSession& session) {
            ++framesBelow;
            session.FillRectangle({0, 0, 100, 100}, red);
        });
        auto draw = canvas->Draw().Subscribe([&](CanvasControl&, DrawingSession& session) {
            ++frames;
            // Even with its transform reset the session draws from the canvas's own corner. The
            // blue square at 0, 0 is looked for at 2, 22 in the host, just below the margin of 20.
            session.SetTransform({});
            session.FillRectangle({0, 0, 100, 80}, color);
            session.FillRectangle({0, 0, 5, 5}, blue);
        });
        auto expect = [&](Color center) {
            auto at = [&](double x, double y) {
                return host.Picture().PixelAt(static_cast<int>(x * scale), static_cast<int>(y * scale));
            };
            EXPECT_EQ(at(50, 10), red);
            EXPECT_EQ(at(2, 22), blue);
            EXPECT_EQ(at(50, 50), center);
            EXPECT_EQ(at(90, 90), color);
        };
        auto grid = Make<Grid>();
        for (const Ref<UIElement>& element : std::initializer_list<Ref<UIElement>>{below, canvas, above}) {
            grid->Children().Add(element);
        }
        host.SetContent(grid);
        expect(Colors::Black);
        EXPECT_EQ(framesBelow, 1);

        // From y 30 to 80 the opaque canvas covers everything, as it starts at 20, so the canvas
        // below has no visible part to draw.
        below->Invalidate({0, 30, 100, 50});
        host.RunUntilIdle();
        EXPECT_EQ(framesBelow, 1) << "nobody sees it";
        color = green;
        canvas->Invalidate();
        below->Invalidate({0, 0, 100, 5});  // beside it
        host.RunUntilIdle();
        expect(Colors::Black);

        // What moves above it does not draw it for each step.
        above->SetOpacity(0);
        host.RunUntilIdle();
        expect(green);
        int framesBefore = frames;
        above->SetOpacity(1);
        host.RunUntilIdle();
        expect(Colors::Black);
        EXPECT_EQ(frames, framesBefore);
    }
}

TEST(CanvasControl, ShowsWhatLiesBesideIt) {
    HeadlessHost host({40, 40});
    auto canvas = Make<CanvasControl>();
    canvas->SetIsOpaque(true);
    // The height of 19.5 and the margin of 0.5 end exactly at 20. To round both up on their own
    // would give 1 + 20 = 21 and blacken row 20.
    canvas->SetHeight(19.5);
    canvas->SetMargin(Thickness(10, 0.5, 10, 0));
    canvas->SetVerticalAlignment(VerticalAlignment::Top);
    auto draw = canvas->Draw().Subscribe([&](CanvasControl&, DrawingSession& session) {
        session.FillRectangle({0, 0, 40, 40}, Colors::Black);
    });
    auto grid = Make<Grid>();
    grid->Children().Add(canvas);
    auto expect = [&](int x, int y, Color color) {
        host.RunUntilIdle();
        EXPECT_EQ(host.Picture().PixelAt(x, y), color) << x << ", " << y;
    };
    host.SetContent(grid);
    canvas->Invalidate();
    expect(20, 19, Colors::Black);
    expect(20, 20, Colors::White);  // half a pixel of the canvas is no pixel more

    auto square = Make<RectangleGeometry>();
    square->SetRect({2, 1.5, 16, 16});
    canvas->SetClip(square);
    expect(12, 3, Colors::Black);
    // The circle has the same bounds as the square, from 12, 2 to 28, 18 in the host, but the
    // middle of the pixel lies about 9.9 from its centre at 20, 10, beyond the radius of 8. An
    // opaque canvas must let the background show there.
    auto circle = Make<EllipseGeometry>();
    circle->SetCenter({10, 9.5});
    circle->SetRadiusX(8);
    circle->SetRadiusY(8);
    canvas->SetClip(circle);
    expect(12, 3, Colors::White);
}

TEST(CanvasControl, DrawsOnlyThePartThatIsAskedFor) {
    HeadlessHost host({100, 100});
    auto canvas = Make<CanvasControl>();
    Color color = Colors::Black;
    auto draw = canvas->Draw().Subscribe([&](CanvasControl&, DrawingSession& session) {
        session.FillRectangle({0, 0, 100, 100}, color);
    });
    host.SetContent(canvas);
    color = Colors::Gray;
    canvas->Invalidate({10, 10, 20, 20});
    host.RunUntilIdle();
    // The handler fills the whole canvas in gray, yet the area asked for runs from 10 up to but
    // not including 30: pixel 29 changes and pixel 30 keeps the black of the first frame.
    EXPECT_EQ(host.PaintedAreas(), std::vector{Rect(10, 10, 20, 20)});
    EXPECT_EQ(host.Picture().PixelAt(29, 29), Colors::Gray);
    EXPECT_EQ(host.Picture().PixelAt(30, 30), Colors::Black);
}

TEST(CanvasControl, IsDrawnAgainWhenAZoomHasComeToRest) {
    HeadlessHost host({100, 100});
    auto canvas = Make<CanvasControl>();
    std::vector<double> scales;
    auto draw =
        canvas->Draw().Subscribe([&](CanvasControl&, DrawingSession& session) { scales.push_back(session.Scale()); });
    auto zoom = Make<ScaleTransform>();
    canvas->SetRenderTransform(zoom);
    host.SetContent(canvas);
    // Steps 16 ms apart leave no rest between them, so the drawing made at scale 1 has to serve
    // during the zoom. The 200 ms further down are rest enough for one more Draw, at 1.25.
    for (double scale = 1.0; scale < 1.25; scale += 0.05) {
        zoom->SetScaleX(scale);
        zoom->SetScaleY(scale);
        host.Advance(std::chrono::milliseconds(16));
    }
    EXPECT_EQ(scales, std::vector{1.0});
    zoom->SetScaleX(1.25);
    zoom->SetScaleY(1.25);
    host.Advance(std::chrono::milliseconds(200));
    EXPECT_EQ(scales, (std::vector{1.0, 1.25}));
}

TEST(CanvasControl, HasAPixelForEachOfTheScreen) {
    for (double scale : {1.25, 2.0}) {
        HeadlessHost host({40, 40}, scale);
        auto canvas = Make<CanvasControl>();
        auto draw = canvas->Draw().Subscribe([&](CanvasControl&, DrawingSession& session) {
            session.DrawLine({0, 20.5}, {40, 20.5}, Colors::Black);
        });
        host.SetContent(canvas);
        // At 1.25 the middle of the line falls on 25.625, neither the edge nor the middle of a
        // pixel. A picture stretched or blurred to fit would leave mixed colours in this column.
        for (int y = 0; y < host.Picture().PixelHeight(); ++y) {
            Color color = host.Picture().PixelAt(5, y);
            EXPECT_TRUE(color == Colors::Black || color == Colors::White) << "row " << y;
        }
    }
}

}  // namespace
}  // namespace veltramond::platform
