/*
 * Lays children out in cells of one size, row by row. Measure settles the numbers of rows and
 * columns, offers each child one cell and sizes the grid by the largest wish. Arrange reuses those
 * numbers without working them out again, so it relies on an earlier measure; a change to any of
 * the three properties asks for one.
 */
#include "veltramond/ui/controls/uniform_grid.h"

#include <algorithm>
#include <cmath>

namespace veltramond::ui {

DEFINE_PROPERTY(UniformGrid, Columns, 0, platform::Affects::Measure)
DEFINE_PROPERTY(UniformGrid, Rows, 0, platform::Affects::Measure)
DEFINE_PROPERTY(UniformGrid, FirstColumn, 0, platform::Affects::Measure)

void UniformGrid::UpdateResolvedProperties() {
    resolvedColumns = std::max(0, Columns());
    resolvedRows = std::max(0, Rows());
    resolvedFirstColumn = std::max(0, FirstColumn());
    // An offset that skips the whole first row or more is dropped. With no number of columns
    // given, this leaves it at 0.
    if (resolvedFirstColumn >= resolvedColumns) resolvedFirstColumn = 0;
    if (resolvedColumns > 0 && resolvedRows > 0) return;

    auto isVisible = [](const auto& child) { return child->Visibility() == platform::Visibility::Visible; };
    // At least 1, so that an empty grid still has rows and columns to divide by.
    int count = std::max(1, static_cast<int>(std::ranges::count_if(VisualChildren(), isVisible)));
    if (resolvedColumns > 0) {
        // Rounds up, with the skipped cells counted in: 7 children after 2 empty cells in 4
        // columns need (7 + 2 + 3) / 4 = 3 rows.
        resolvedRows = (count + resolvedFirstColumn + resolvedColumns - 1) / resolvedColumns;
    } else if (resolvedRows > 0) {
        resolvedColumns = (count + resolvedRows - 1) / resolvedRows;
    } else {
        // The smallest square with enough cells: 5 children give 3 by 3.
        resolvedColumns = resolvedRows = static_cast<int>(std::ceil(std::sqrt(count)));
    }
}

Size UniformGrid::MeasureOverride(Size available) {
    UpdateResolvedProperties();
    Size cell(available.width / resolvedColumns, available.height / resolvedRows);
    Size largest;
    for (const auto& child : VisualChildren()) {
        child->Measure(cell);
        largest.width = std::max(largest.width, child->DesiredSize().width);
        largest.height = std::max(largest.height, child->DesiredSize().height);
    }
    return {std::ceil(resolvedColumns * largest.width), std::ceil(resolvedRows * largest.height)};
}

Size UniformGrid::ArrangeOverride(Size finalSize) {
    // Cells have whole pixels; what is left over goes to the first columns and rows, one for each.
    double width = std::floor(finalSize.width / resolvedColumns);
    double height = std::floor(finalSize.height / resolvedRows);
    // At a width of 101 with 3 columns, each gets 33 and the 2 left over widen the first two.
    int widerColumns = static_cast<int>(std::max(0.0, std::floor(finalSize.width - resolvedColumns * width)));
    int higherRows = static_cast<int>(std::max(0.0, std::floor(finalSize.height - resolvedRows * height)));

    int column = resolvedFirstColumn;
    int row = 0;
    // Skipped columns may be wider ones too: with 2 of those and a start at column 3, x is 3 *
    // width + 2.
    double x = column * width + std::min(column, widerColumns);
    double y = 0;
    for (const auto& child : VisualChildren()) {
        Rect cell(x, y, width + (column < widerColumns ? 1 : 0), height + (row < higherRows ? 1 : 0));
        child->Arrange(cell);
        // A collapsed child is arranged but uses up no cell, so the next child gets the same one.
        if (child->Visibility() == platform::Visibility::Collapsed) continue;
        ++column;
        x += cell.width;
        if (column < resolvedColumns) continue;
        column = 0;
        x = 0;
        ++row;
        y += cell.height;
    }
    return finalSize;
}

}  // namespace veltramond::ui
