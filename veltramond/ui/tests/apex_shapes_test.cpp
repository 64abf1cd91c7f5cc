#include "veltramond/ui/controls/apex_shapes.h"

#include "veltramond/platform/drawing/geometry.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

/// Whether the shape fills a point, given as fractions of its element.
bool Fills(const ApexShape& shape, Point point) {
    Rect bounds = shape.Data()->Bounds();
    point = {bounds.x + point.x * bounds.width, bounds.y + point.y * bounds.height};
    return shape.Data()->Outline().FillContains(point);
}

TEST(ApexShapes, PointToTheirSide) {
    struct Case {
        Side side;
        Point tip, awayFromTip;  // near the middle of a side, and near a corner beside the tip
    };
    for (const auto& row : {
             Case{Side::Left, {0.1, 0.5}, {0.1, 0.1}},
             Case{Side::Top, {0.5, 0.1}, {0.1, 0.1}},
             Case{Side::Right, {0.9, 0.5}, {0.9, 0.1}},
             Case{Side::Bottom, {0.5, 0.9}, {0.1, 0.9}},
         }) {
        std::vector<Ref<ApexShape>> shapes{Make<Triangle>(), Make<SemiEllipse>(), Make<Wave>(), Make<ZigZag>()};
        for (const auto& shape : shapes) {
            if (auto* edge = base::As<ToothedEdge>(shape.get())) edge->SetApexCount(0);  // one, at least
            shape->SetApexSide(row.side);
            EXPECT_TRUE(Fills(*shape, row.tip)) << static_cast<int>(row.side);
            EXPECT_FALSE(Fills(*shape, row.awayFromTip)) << static_cast<int>(row.side);
            if (auto* edge = base::As<ToothedEdge>(shape.get())) {
                edge->SetIsInverted(true);
                EXPECT_FALSE(Fills(*shape, row.tip));
                EXPECT_TRUE(Fills(*shape, row.awayFromTip));
            }
        }
    }
}

}  // namespace
}  // namespace veltramond::ui
