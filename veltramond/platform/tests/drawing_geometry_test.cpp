/*
 * Checks how outlines are read from path text, and how geometries follow changes of their parts.
 * The results are seen through bounds and through points that are filled or not. Bounds are read
 * before and after each change, so that a geometry which kept an old result would be found out.
 */
#include "veltramond/platform/drawing/geometry.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

// For arcs and curves, whose bounds come from calculations that need not be exact.
void ExpectNear(const Rect& actual, const Rect& expected) {
    EXPECT_NEAR(actual.x, expected.x, 0.01);
    EXPECT_NEAR(actual.y, expected.y, 0.01);
    EXPECT_NEAR(actual.width, expected.width, 0.01);
    EXPECT_NEAR(actual.height, expected.height, 0.01);
}

// Three lines make four sides, as the last argument closes the figure back to its start.
Ref<PathFigure> Square(double x, double y, double size) {
    return Make<PathFigure>(
        Point(x, y),
        std::vector<PathSegment>{LineSegment{{x + size, y}}, LineSegment{{x + size, y + size}}, LineSegment{{x, y + size}}},
        true);
}

TEST(Geometry, ReadsOutlines) {
    struct Case {
        std::u16string_view text;
        Rect bounds;
    };
    // Separators may be missing: "M10-5 L-.5.5" goes from (10, -5) to (-0.5, 0.5). Small letters
    // are relative, while H2 goes to x = 2. The curve has control points at y = 10 but reaches
    // only 7.5, and the bounds follow the curve.
    const Case cases[] = {
        {u"M 0,0 L 4,4 8,0 Z", {0, 0, 8, 4}},         {u"m1 1h4v3H2", {1, 1, 4, 3}},
        {u"M10-5 L-.5.5", {-0.5, -5, 10.5, 5.5}},     {u"M0,5 A5,5 0 0 1 10,5", {0, 0, 10, 5}},  // over the top
        {u"M0,5 A5,5 0 0 0 10,5", {0, 5, 10, 5}},                                                // along the bottom
        {u"M0,0 A1,1 0 0 1 10,0", {0, -5, 10, 5}},  // too small: it grows until it reaches
        {u"M0,0 a5,5 0 1 1 5,5", {0, -5, 10, 10}},  // the long way round
        {u"M0,0 C 0,10 10,10 10,0", {0, 0, 10, 7.5}}, {u"", Rect::Empty},
    };
    for (const auto& [text, bounds] : cases) {
        SCOPED_TRACE(testing::PrintToString(std::u16string(text)));
        Rect actual = Geometry::Parse(text)->Bounds();
        if (bounds.IsEmpty()) {
            EXPECT_TRUE(actual.IsEmpty());
        } else {
            ExpectNear(actual, bounds);
        }
    }
    // A missing coordinate, an unknown command, and a letter where a number belongs.
    for (std::u16string_view wrong : {u"M 0", u"M 0,0 X 1,1", u"L 1,a"}) {
        EXPECT_THROW(Geometry::Parse(wrong), base::FormatException);
    }
}

TEST(Geometry, FollowsItsFigures) {
    auto geometry = Make<PathGeometry>();
    for (int i = 0; i < 3; ++i) {
        geometry->AddFigure(Square(10 * i, 0, 5));
        EXPECT_EQ(geometry->Bounds(), Rect(0, 0, 10 * i + 5, 5));
    }
    // The second square covers 10 to 15, and 7 lies in the gap after the first.
    EXPECT_TRUE(geometry->Outline().FillContains({12, 2}));
    EXPECT_FALSE(geometry->Outline().FillContains({7, 2}));

    auto last = geometry->Figures().back();
    last->ClearSegments();
    // The figure still starts at (20, 0), so this leaves an upright line: it fills nothing, yet
    // counts for the bounds.
    last->AddSegment(LineSegment{{20, 40}});
    EXPECT_EQ(geometry->Bounds(), Rect(0, 0, 20, 40));

    geometry->RemoveFigure(*last);
    EXPECT_EQ(geometry->Bounds(), Rect(0, 0, 15, 5));
    // A figure belongs to one geometry at a time: once removed it may go to another, while one
    // still in use is refused.
    EXPECT_NO_THROW(Make<PathGeometry>()->AddFigure(last));
    EXPECT_THROW(Make<PathGeometry>()->AddFigure(geometry->Figures().front()), base::InvalidOperationException);
}

TEST(Geometry, LeavesHolesWhereOutlinesOverlap) {
    auto outer = Make<PathGeometry>();
    outer->AddFigure(Square(0, 0, 30));
    auto group = Make<GeometryGroup>();
    group->Children().Add(outer);
    group->Children().Add(Make<RectangleGeometry>(Rect(10, 10, 10, 10)));
    EXPECT_TRUE(group->Outline().FillContains({5, 5}));
    // The point lies inside both shapes, and an even count leaves it open.
    EXPECT_FALSE(group->Outline().FillContains({15, 15}));

    // A change deep inside reaches the whole.
    outer->Figures().front()->SetStartPoint({-10, 0});
    EXPECT_EQ(group->Bounds(), Rect(-10, 0, 40, 30));
    group->SetFillRule(FillRule::Nonzero);
    EXPECT_TRUE(group->Outline().FillContains({15, 15}));
}

}  // namespace
}  // namespace veltramond::platform
