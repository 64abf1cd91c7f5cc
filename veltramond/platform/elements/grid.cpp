/*
 * Lays children out in cells of rows and columns. MeasureOverride builds a new Layout from the
 * definitions and measures the children in groups, chosen by a filter over their spans, with
 * widths and heights shared out in between. What children ask makes the tracks grow, and the
 * shares depend on what the other tracks take, hence the order of the groups. ArrangeOverride uses
 * the same Layout and so needs a measure before it.
 */
#include "veltramond/platform/elements/grid.h"

#include "veltramond/platform/elements/grid_tracks.h"

#include <algorithm>

namespace veltramond::platform {

DEFINE_PROPERTY(ColumnDefinition, Width, {})
DEFINE_PROPERTY(ColumnDefinition, MinWidth, 0.0)
DEFINE_PROPERTY(ColumnDefinition, MaxWidth, Infinity)

DEFINE_PROPERTY(RowDefinition, Height, {})
DEFINE_PROPERTY(RowDefinition, MinHeight, 0.0)
DEFINE_PROPERTY(RowDefinition, MaxHeight, Infinity)

DEFINE_ATTACHED_PROPERTY(Grid, Row, 0, Affects::ParentMeasure)
DEFINE_ATTACHED_PROPERTY(Grid, Column, 0, Affects::ParentMeasure)
DEFINE_ATTACHED_PROPERTY(Grid, RowSpan, 1, Affects::ParentMeasure)
DEFINE_ATTACHED_PROPERTY(Grid, ColumnSpan, 1, Affects::ParentMeasure)

struct Grid::Layout {
    GridTracks columns;
    GridTracks rows;
    /// Not while children are measured without their height.
    bool canGrowRows = true;

    GridTracks::Span ColumnsOf(const UIElement& child) const { return columns.Clip(GetColumn(child), GetColumnSpan(child)); }
    GridTracks::Span RowsOf(const UIElement& child) const { return rows.Clip(GetRow(child), GetRowSpan(child)); }
};

Grid::Grid() = default;
// Defined here, where Layout is complete: destroying what the pointer owns needs the whole type.
Grid::~Grid() = default;

Size Grid::MeasureOverride(Size available) {
    std::vector<GridTracks::Track> columnTracks;
    for (const auto& column : columns) columnTracks.push_back({column->Width(), column->MinWidth(), column->MaxWidth()});
    std::vector<GridTracks::Track> rowTracks;
    for (const auto& row : rows) rowTracks.push_back({row->Height(), row->MinHeight(), row->MaxHeight()});
    layout = std::make_unique<Layout>(Layout{GridTracks(std::move(columnTracks)), GridTracks(std::move(rowTracks))});

    // These names refer into the layout itself, so setting canGrowRows below reaches MeasureCells.
    auto& [columnSizes, rowSizes, canGrowRows] = *layout;
    // One child in a star column but in no star row is enough: its height, such as that of a
    // wrapped text, counts for the row and depends on the width that the column gets.
    bool doHeightsFollowWidths = std::ranges::any_of(VisualChildren(), [&](const auto& child) {
        return columnSizes.HasStar(layout->ColumnsOf(*child)) && !rowSizes.HasStar(layout->RowsOf(*child));
    });
    if (doHeightsFollowWidths) {
        // Columns that follow their content come first, since their widths decide how much is left for the shares, and these
        // how high the texts in them become. How high the content of such a column is counts when the rows have their
        // shares.
        canGrowRows = false;
        MeasureCells([&](auto columns, auto) { return columnSizes.HasAuto(columns) && !columnSizes.HasStar(columns); });
        canGrowRows = true;
        columnSizes.Share(available.width);
        MeasureCells([&](auto, auto rows) { return !rowSizes.HasStar(rows); });
        rowSizes.Share(available.height);
        MeasureCells([&](auto, auto rows) { return rowSizes.HasStar(rows); });
    } else {
        // No child is measured without its height, which would make a list bring all its rows.
        MeasureCells([&](auto, auto rows) { return !rowSizes.HasStar(rows); });
        // A child measured so far spans no star column, or the other branch would have been taken,
        // so the widths did not have to be shared first.
        rowSizes.Share(available.height);
        MeasureCells([&](auto columns, auto rows) { return rowSizes.HasStar(rows) && !columnSizes.HasStar(columns); });
        columnSizes.Share(available.width);
        MeasureCells([&](auto columns, auto rows) { return rowSizes.HasStar(rows) && columnSizes.HasStar(columns); });
    }
    return {layout->columns.DesiredSize(), layout->rows.DesiredSize()};
}

Size Grid::ArrangeOverride(Size finalSize) {
    // Shared anew, as the final size may differ from the one that was available when measuring.
    layout->columns.Share(finalSize.width);
    layout->rows.Share(finalSize.height);
    for (int i = 0; i < columns.Count(); ++i) columns[i]->actualWidth = layout->columns.Size(i);
    for (int i = 0; i < rows.Count(); ++i) rows[i]->actualHeight = layout->rows.Size(i);
    for (const auto& child : VisualChildren()) {
        auto columnSpan = layout->ColumnsOf(*child);
        auto rowSpan = layout->RowsOf(*child);
        // The extent of the tracks before the span is where the child starts: with columns of 100
        // and 200, a child in the second lies at 100 and is 200 wide.
        child->Arrange({layout->columns.Extent({0, columnSpan.first}), layout->rows.Extent({0, rowSpan.first}),
                        layout->columns.Extent(columnSpan), layout->rows.Extent(rowSpan)});
    }
    return finalSize;
}

template <class Filter>
void Grid::MeasureCells(Filter filter) {
    for (const auto& child : VisualChildren()) {
        auto columnSpan = layout->ColumnsOf(*child);
        auto rowSpan = layout->RowsOf(*child);
        if (!filter(columnSpan, rowSpan)) continue;
        child->Measure({layout->columns.Offer(columnSpan), layout->rows.Offer(rowSpan)});
        // A child can be measured in two passes of one layout. Its width counts each time, its
        // height not in the pass that comes before the columns have their shares.
        layout->columns.Grow(columnSpan, child->DesiredSize().width);
        if (layout->canGrowRows) layout->rows.Grow(rowSpan, child->DesiredSize().height);
    }
}

}  // namespace veltramond::platform
