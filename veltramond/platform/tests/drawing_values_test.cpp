/*
 * Pins down the edge cases of the small value types for drawing: empty and degenerate rectangles,
 * sizes that would be negative, refused arguments, colour names and matrices. Each test makes its
 * values on the spot and shares nothing with the others.
 */
#include "veltramond/base/errors.h"
#include "veltramond/platform/drawing/color.h"
#include "veltramond/platform/drawing/matrix.h"
#include "veltramond/platform/drawing/thickness.h"

#include <cmath>
#include <gtest/gtest.h>

namespace veltramond::platform {

// A rectangle without extent still has a place and contains it, while the empty one has none: it
// adds nothing to a union and stays empty when moved.
TEST(Rect, EmptyIsNoPointAtAll) {
    Rect nothing = Rect::Empty;
    Rect point(3, 4, 0, 0);

    EXPECT_TRUE(nothing.IsEmpty());
    EXPECT_FALSE(point.IsEmpty());
    EXPECT_TRUE(point.Contains(Point(3, 4)));
    EXPECT_FALSE(nothing.Contains(Point(0, 0)));
    EXPECT_EQ(nothing.Union(point), point);
    EXPECT_EQ(nothing.Intersect(point), Rect::Empty);
    EXPECT_EQ(nothing.Offset({1, 1}), Rect::Empty);
}

TEST(Rect, HasAllFourEdgesInside) {
    Rect rect(10, 20, 30, 40);
    for (Point corner : {Point(10, 20), Point(40, 20), Point(10, 60), Point(40, 60)}) EXPECT_TRUE(rect.Contains(corner));
    EXPECT_FALSE(rect.Contains(Point(40.01, 30)));

    // Touching at the corner is an overlap without extent, which is not the same as empty.
    EXPECT_EQ(rect.Intersect({40, 60, 5, 5}), Rect(40, 60, 0, 0));
    EXPECT_EQ(rect.Intersect({41, 60, 5, 5}), Rect::Empty);
    // Taking 16 from both sides of a width of 30 would leave -2.
    EXPECT_EQ(rect.Inflate(-16, 0), Rect::Empty);
}

TEST(Values, RefuseWhatTheyCannotHold) {
    // Gives the name of the parameter that was refused, or "nothing" if the value could be made.
    auto parameterOf = [](auto make) {
        try {
            make();
        } catch (const base::ArgumentException& exception) {
            return exception.ParameterName();
        }
        return std::u16string(u"nothing");
    };
    EXPECT_EQ(parameterOf([] { Rect(0, 0, -1, 0); }), u"width");
    EXPECT_EQ(parameterOf([] { Size(0, -1); }), u"height");
    EXPECT_EQ(parameterOf([] { CornerRadius(-1); }), u"value");
    EXPECT_EQ(parameterOf([] { static_cast<void>(CornerRadius{INFINITY}); }), u"value");
    EXPECT_EQ(parameterOf([] { static_cast<void>(CornerRadius{NAN}); }), u"value");
    // Unlike a radius, a thickness may be negative.
    EXPECT_EQ(parameterOf([] { Thickness(-1); }), u"nothing");
}

TEST(Thickness, LeavesAndTakesNoLessThanNothing) {
    Thickness sides(1, 2, 3, 4);
    // The sides take 4 across and 6 down: 3 - 4 stops at 0, and 10 - 6 leaves 4.
    EXPECT_EQ(sides.Inside({3, 10}), Size(0, 4));
    EXPECT_EQ(sides.Around({3, 10}), Size(7, 16));
    EXPECT_EQ(Thickness(-3).Around({2, 10}), Size(0, 4));
}

TEST(Colors, AreFoundByName) {
    EXPECT_EQ(Colors::All().size(), 141u);
    EXPECT_EQ(Colors::Find(u"cornflowerBLUE"), Color::FromRgb(0x6495ED));
    EXPECT_EQ(Colors::Find(u"Transparent"), Colors::Transparent);
    EXPECT_EQ(Colors::Find(u"Grey"), std::nullopt);
    EXPECT_EQ(Colors::Gray.ToString(), u"#FF808080");
    // Sum, "or" and "xor" of 1, 2, 4 and 8 are all 15, so this shows that every channel takes
    // part, not how.
    EXPECT_EQ(std::hash<Color>()(Color{1, 2, 4, 8}), 15u);
}

TEST(Matrix3x2, UndoesItself) {
    Matrix3x2 matrix = Matrix3x2::Scale(2, 3) * Matrix3x2::Rotation(30, {5, 5}) * Matrix3x2::Translation(7, -1);
    Point there = matrix.Transform({4, 9});
    Point back = matrix.Inverse().Transform(there);
    EXPECT_NEAR(back.x, 4, 1e-9);
    EXPECT_NEAR(back.y, 9, 1e-9);

    // A quarter turn around (10, 10) brings (0, 0) to (20, 0) and (10, 20) to (0, 10). The
    // comparison is exact, so no rounding error may remain.
    EXPECT_EQ(Matrix3x2::Rotation(90, {10, 10}).TransformBounds({0, 0, 10, 20}), Rect(0, 0, 20, 10));
    // A scale of 0 flattens everything onto a line, and there is no way back.
    EXPECT_THROW(Matrix3x2::Scale(0, 1).Inverse(), base::InvalidOperationException);
}

}  // namespace veltramond::platform
