/*
 * Builds lines and areas from points and gaps and probes their outlines with single points; a
 * second test holds the control points of CanonicalSpline within their segments.
 */
#include "veltramond/plotting/line_series_point_manager.h"

#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/plotting/canonical_spline.h"

#include <gtest/gtest.h>

namespace veltramond::plotting {
namespace {

TEST(LineSeriesPointManager, DrawsLinesWithGapsAndSteps) {
    LineSeriesPointManager line(XYSeriesLineKind::Normal);
    EXPECT_EQ(line.CreateLine(), nullptr);
    line.AddPoint({5, 50}, 100);
    line.AddGap();
    // One point between gaps makes neither a line nor an area.
    EXPECT_EQ(line.CreateLine(), nullptr);
    EXPECT_EQ(line.CreateArea(), nullptr);
    line.AddPoint({10, 20}, 100);
    line.AddPoint({20, 40}, 100);
    line.AddGap();
    line.AddPoint({40, 20}, 90);
    line.AddPoint({50, 20}, 60);
    auto outline = line.CreateLine()->Outline();
    // Without an argument the line is moved down by 0.5, so 20 to 40 becomes 20.5 to 40.5. It
    // begins at 10, as the lone point at 5 is not drawn.
    EXPECT_EQ(outline.Bounds(), Rect(10, 20.5, 40, 20));
    EXPECT_TRUE(outline.StrokeContains({15, 30.5}, 1));
    EXPECT_FALSE(outline.StrokeContains({30, 30.5}, 1));

    auto area = line.CreateArea()->Outline();
    EXPECT_TRUE(area.FillContains({15, 99}));
    EXPECT_FALSE(area.FillContains({30, 60}));
    // The lower edge falls from 90 to 60 between 40 and 50, which makes 75 in the middle: 70 is
    // inside and 80 is not.
    EXPECT_TRUE(area.FillContains({45, 70}));
    EXPECT_FALSE(area.FillContains({45, 80}));  // the series below

    LineSeriesPointManager steps(XYSeriesLineKind::Step);
    steps.AddPoint({0, 10}, 30);
    steps.AddPoint({10, 20}, 30);
    // A step keeps its height of 10 up to the next point; a straight line would be at 18 here.
    EXPECT_TRUE(steps.CreateLine(0)->Outline().StrokeContains({8, 10}, 1));
    EXPECT_FALSE(steps.CreateArea()->Outline().FillContains({9, 9}));
    EXPECT_TRUE(steps.CreateArea()->Outline().FillContains({9, 11}));
}

TEST(CanonicalSpline, NeverRunsBackwards) {
    std::vector<Point> points = {{0, 0}, {1, 10}, {200, 0}, {210, 5}};
    auto segments = CanonicalSpline::CreateSegments(points);
    ASSERT_EQ(segments.size(), 3u);
    for (size_t i = 0; i < segments.size(); ++i) {
        EXPECT_EQ(segments[i].end, points[i + 1]);
        for (Point control : {segments[i].controlPoint1, segments[i].controlPoint2}) {
            // A control point beyond either end could make the curve turn back in x, most easily
            // where a short segment meets a long one.
            EXPECT_GE(control.x, points[i].x);
            EXPECT_LE(control.x, points[i + 1].x);
        }
    }
    // Even points keep the usual bend.
    auto even = CanonicalSpline::CreateSegments(std::vector<Point>{{0, 0}, {30, 30}, {60, 0}});
    // Both neighbours of the middle point are equally high, so the curve is level there and the
    // control point stays at 30.
    EXPECT_EQ(even[0].controlPoint2, Point(22, 30));
}

}  // namespace
}  // namespace veltramond::plotting
