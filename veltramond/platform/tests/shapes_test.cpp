/*
 * Checks shapes by their visible results: pixels of a 100 by 100 picture and the element found at
 * a point. The fixture makes one canvas the host's content, and Add puts each new shape on it. At
 * lets the host go idle before it reads a pixel, so changes made just before are already painted.
 * The hit tests come after such a call and so meet an up-to-date layout too.
 */
#include "veltramond/platform/elements/shapes.h"

#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

const Color Red = Color::FromRgb(0xFF0000);

class ShapesTest : public testing::Test {
protected:
    template <class T>
    Ref<T> Add() {
        auto shape = Make<T>();
        canvas->Children().Add(shape);
        return shape;
    }
    Color At(int x, int y) {
        host.RunUntilIdle();
        return host.Picture().PixelAt(x, y);
    }

    HeadlessHost host{{100, 100}};
    Ref<Canvas> canvas = Make<Canvas>();

    void SetUp() override { host.SetContent(canvas); }
};

TEST_F(ShapesTest, DrawNothingWithoutFillAndStroke) {
    auto shape = Add<Rectangle>();
    shape->SetWidth(20);
    shape->SetHeight(20);
    EXPECT_EQ(At(10, 10), Colors::White);
    EXPECT_EQ(host.View().HitTest({10, 10}), nullptr);

    // A transparent brush leaves the pixel white just as no brush does, but it makes the area
    // count as filled for hit testing.
    shape->SetFill(Make<SolidColorBrush>(Colors::Transparent));
    EXPECT_EQ(At(10, 10), Colors::White);
    EXPECT_EQ(host.View().HitTest({10, 10}), shape);
}

TEST_F(ShapesTest, FollowASharedBrush) {
    auto brush = Make<SolidColorBrush>(Red);
    for (int i = 0; i < 2; ++i) {
        auto shape = Add<Ellipse>();
        shape->SetWidth(20);
        shape->SetHeight(20);
        shape->SetFill(brush);
        Canvas::SetLeft(*shape, 30 * i);
    }
    // The second ellipse starts at x 30 and is 20 wide, so (40, 10) is its centre.
    EXPECT_EQ(At(40, 10), Red);
    brush->SetColor(Colors::Black);
    EXPECT_EQ(At(10, 10), Colors::Black);
    EXPECT_EQ(At(40, 10), Colors::Black);
}

TEST_F(ShapesTest, StretchTheirOutlineOverTheElement) {
    auto path = Add<Path>();
    path->SetData(Geometry::Parse(u"M 5,5 h 1 v 1 h -1 Z"));
    path->SetFill(Make<SolidColorBrush>(Red));
    path->SetWidth(40);
    path->SetHeight(20);
    // Without stretching, the unit square keeps its own coordinates and covers one pixel, however
    // large the element is.
    EXPECT_EQ(At(5, 5), Red);
    EXPECT_EQ(At(30, 10), Colors::White);
    path->SetStretch(Stretch::Fill);
    EXPECT_EQ(At(0, 0), Red);
    EXPECT_EQ(At(39, 19), Red);
}

TEST_F(ShapesTest, ReachBeyondTheirBox) {
    auto line = Add<Line>();
    line->SetX1(-10);
    line->SetY1(0.5);
    line->SetX2(20);
    line->SetY2(0.5);
    line->SetStroke(Make<SolidColorBrush>(Red));
    Canvas::SetLeft(*line, 20);
    Canvas::SetTop(*line, 20);
    // With the offset of 20 the line runs from x 10 to 40 at y 20.5, so its stroke fills row 20
    // alone. Column 12 lies left of the element's origin.
    EXPECT_EQ(At(12, 20), Red);
    EXPECT_EQ(At(12, 21), Colors::White);
    EXPECT_EQ(host.View().HitTest({12, 20}), line);
}

}  // namespace
}  // namespace veltramond::platform
