/*
 * Checks how much room three panels ask for and where they put their children. The tests measure
 * before they arrange, since arranging builds on what measuring found, and then compare the
 * children's rectangles in the panel's coordinates.
 */
#include "veltramond/platform/tests/box.h"
#include "veltramond/ui/controls/oriented_container.h"
#include "veltramond/ui/controls/uniform_grid.h"
#include "veltramond/ui/controls/wrap_panel.h"
#include "veltramond/ui/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

using platform::Box;
using platform::UIElement;

// Gives the bounds after the transforms up to parent, so a turned child shows up with its sides
// exchanged.
Rect PlaceOf(const UIElement& child, const UIElement& parent) {
    return child.TransformToVisual(&parent).TransformBounds(Rect({}, child.RenderSize()));
}

TEST(UniformGrid, FindsOutHowManyCellsThereAre) {
    struct Case {
        int children, columns, rows, firstColumn;
        Rect lastCell;  // in 120 by 120
    };
    // With neither count given, the grid is the smallest square that holds all: 5 children make 3
    // by 3, and the last, at index 4, stands in row 1, column 1. With firstColumn 2 the last one
    // moves to index 6, which needs a third row.
    for (const auto& row : {
             Case{5, 0, 0, 0, {40, 40, 40, 40}}, Case{4, 0, 0, 0, {60, 60, 60, 60}}, Case{5, 3, 0, 2, {0, 80, 40, 40}},
             Case{5, 3, 0, 3, {40, 60, 40, 60}},  // as many empty cells as columns: none
             Case{5, 0, 2, 0, {40, 60, 40, 60}}, Case{3, 2, 1, 0, {0, 120, 60, 120}},  // more children than cells
         }) {
        auto grid = Make<UniformGrid>();
        grid->SetColumns(row.columns);
        grid->SetRows(row.rows);
        grid->SetFirstColumn(row.firstColumn);
        for (int i = 0; i < row.children; ++i) grid->Children().Add(Make<Box>());
        grid->Measure({120, 120});
        grid->Arrange({0, 0, 120, 120});
        EXPECT_EQ(PlaceOf(*grid->VisualChildren().back(), *grid), row.lastCell) << row.children << " " << row.columns;
    }
}

TEST(UniformGrid, GivesLeftOverPixelsToTheFirstColumns) {
    auto grid = Make<UniformGrid>();
    grid->SetColumns(3);
    for (int i = 0; i < 4; ++i) grid->Children().Add(Make<Box>());
    grid->VisualChildren()[1]->SetVisibility(platform::Visibility::Collapsed);
    grid->Measure({100, 10});
    grid->Arrange({0, 0, 100, 10});
    // 100 pixels over 3 columns are 33 each with 1 left over, which the first one gets. The
    // collapsed child takes no cell, so the other three fit in one row.
    EXPECT_EQ(PlaceOf(*grid->VisualChildren()[0], *grid), Rect(0, 0, 34, 10));
    EXPECT_EQ(PlaceOf(*grid->VisualChildren()[2], *grid), Rect(34, 0, 33, 10));
    EXPECT_EQ(PlaceOf(*grid->VisualChildren()[3], *grid), Rect(67, 0, 33, 10));
}

TEST(WrapPanel, BeginsALineWhereTheNextChildDoesNotFit) {
    auto panel = Make<WrapPanel>();
    for (Size size : {Size(60, 10), Size(40, 20), Size(10, 5), Size(120, 5)}) panel->Children().Add(Make<Box>(size));
    panel->Measure({100, 500});
    // 60 + 40 fill the first line exactly, but 10 + 120 is too much for the next, so the heights
    // add up to 20 + 5 + 5. The last child is still placed with its full 120.
    EXPECT_EQ(panel->DesiredSize(), Size(100, 30));  // never more than it was offered
    panel->Arrange({0, 0, 100, 30});
    EXPECT_EQ(PlaceOf(*panel->VisualChildren()[1], *panel), Rect(60, 0, 40, 20));
    EXPECT_EQ(PlaceOf(*panel->VisualChildren()[2], *panel), Rect(0, 20, 10, 5));
    EXPECT_EQ(PlaceOf(*panel->VisualChildren()[3], *panel), Rect(0, 25, 120, 5));
    panel->SetOrientation(platform::Orientation::Vertical);
    panel->Measure({500, 30});
    // Now 10 + 20 fill the first column, 60 wide, and the other two children share the second, 120
    // wide.
    EXPECT_EQ(panel->DesiredSize(), Size(180, 30));
}

TEST(OrientedContainer, TurnsItsChildIntoTheSameRoom) {
    RegisterTypes();
    auto container = Make<OrientedContainer>();
    auto child = Make<Box>(Size(80, 20));
    container->SetChild(child);
    container->Measure({200, 200});
    EXPECT_EQ(container->DesiredSize(), Size(80, 20));
    container->SetIsHorizontal(false);
    // The limits have to be exchanged for the child too: its length of 80 fits into the 200, not
    // into the 30.
    container->Measure({30, 200});
    EXPECT_EQ(container->DesiredSize(), Size(20, 80));
    container->Arrange({0, 0, 20, 80});
    EXPECT_EQ(PlaceOf(*child, *container), Rect(0, 0, 20, 80));
    container->SetChild(nullptr);
    EXPECT_EQ(child->VisualParent(), nullptr);
}

}  // namespace
}  // namespace veltramond::ui
