/*
 * Lays out four bordered children, the third collapsed, at two widths on either side of the point
 * where the panel switches from a column to a row, and compares where the visible ones land.
 */
#include "app/ui/pages/responsive_stack_panel.h"

#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::app {
namespace {

TEST(ResponsiveStackPanels, StandSideBySideWhereThereIsRoom) {
    platform::HeadlessHost host;
    platform::ViewContext::Scope scope(host.View());
    auto panel = base::Make<ResponsiveStackPanel>();
    panel->SetSpacerLength(4);
    for (int i = 0; i < 4; ++i) {
        auto child = base::Make<platform::Border>();
        child->SetHeight(10);
        child->SetUseLayoutRounding(false);
        if (i == 2) child->SetVisibility(platform::Visibility::Collapsed);
        panel->Children().Add(child);
    }
    // At 100 the children are stacked, each 10 high plus a spacer of 4, so y runs 0, 14, 28. At
    // 101 three columns share 101 - 2 * 4 = 93, so each is 31 wide and x runs 0, 35, 70. The
    // collapsed child takes neither a column nor a spacer.
    struct {
        double width;
        platform::Point places[3];
    } cases[] = {
        {100, {{0, 0}, {0, 14}, {0, 28}}},
        {101, {{0, 0}, {35, 0}, {70, 0}}},
    };
    for (const auto& [width, places] : cases) {
        panel->Measure({width, 100});
        panel->Arrange({0, 0, width, 10});
        int place = 0;
        for (int i : {0, 1, 3}) {
            auto position = panel->Children()[i]->TransformToVisual(panel.get()).Transform({});
            EXPECT_NEAR(position.x, places[place].x, 0.5) << width << " " << i;
            if (width <= 100) {
                EXPECT_EQ(position.y, places[place].y) << i;
            }
            ++place;
        }
    }
}

}  // namespace
}  // namespace veltramond::app
