/*
 * Keeps a legend's entries and direction up to date and works out where it stands in its chart.
 * The static functions deal in sizes and rectangles alone: RoomBeside takes the legend's strip off
 * the chart, LeavesRoom judges what remains, and BoundsIn places the legend against the chart or
 * the plot. IsOutside and RoomBeside both ask OrientationAt, so they agree on which positions make
 * a row.
 */
#include "veltramond/charts/legend.h"

#include "veltramond/platform/controls/items_presenter.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/ui/controls/wrap_panel.h"

#include <algorithm>
#include <cmath>

namespace veltramond::charts {

DEFINE_PROPERTY(Legend, Orientation, platform::Orientation::Vertical, platform::Affects::Nothing, &Legend::ShowOrientation)

void Legend::OnApplyTemplate() {
    ItemsControl::OnApplyTemplate();
    // Asks for the panel before ShowOrientation looks it up; with no panel to find, that call
    // would change nothing.
    if (auto presenter = platform::VisualTreeHelper::GetDescendant<platform::ItemsPresenter>(*this)) presenter->ShowPanel();
    ShowOrientation();
}

void Legend::ShowOrientation() {
    // Does nothing while there is no items panel, or one of another type. That is why
    // OnApplyTemplate calls this as well as the property.
    if (auto panel = base::As<ui::WrapPanel>(ItemsPanelRoot())) panel->SetOrientation(Orientation());
}

Size Legend::MeasureOverride(Size available) {
    // A fraction of a pixel too little would begin another line.
    Size size = ItemsControl::MeasureOverride(available);
    // Rounds up, never to the nearest: 80.2 by 19.5 becomes 81 by 20.
    return {std::ceil(size.width), std::ceil(size.height)};
}

void Legend::SetKeys(const std::vector<Ref<LegendKey>>& keys) {
    auto isSame = [](const Ref<LegendKey>& key, const Value& item) { return *key == *item.As<Ref<LegendKey>>(); };
    auto& items = Items();
    // With equal counts, one index is valid in both lists. The order matters too: the same keys in
    // another order count as a change.
    bool areSame = items.Count() == static_cast<int>(keys.size());
    for (int i = 0; areSame && i < items.Count(); ++i) areSame = isSame(keys[i], items.ItemAt(i));
    if (areSame) return;
    // One difference replaces all items, not just the key that differs.
    items.Clear();
    for (const auto& key : keys) items.Add(key);
}

// One outside direction is enough: LeftInside with TopOutside is outside. CenterOutside in either
// direction does not count by itself.
bool Legend::IsOutside(LegendHorizontalPosition horizontal, LegendVerticalPosition vertical) {
    return horizontal == LegendHorizontalPosition::LeftOutside || horizontal == LegendHorizontalPosition::RightOutside ||
           OrientationAt(vertical) == platform::Orientation::Horizontal;
}

platform::Orientation Legend::OrientationAt(LegendVerticalPosition position) {
    using enum LegendVerticalPosition;
    return position == TopOutside || position == BottomOutside ? platform::Orientation::Horizontal
                                                               : platform::Orientation::Vertical;
}

Rect Legend::BoundsIn(Size chart, const Rect& plot, Size legend, LegendHorizontalPosition horizontal,
                      LegendVerticalPosition vertical) {
    // LeftOutside and TopOutside leave their coordinate as it starts here, at the chart's edge.
    Point place;
    switch (horizontal) {
        using enum LegendHorizontalPosition;
        case CenterOutside:
            place.x = (chart.width - legend.width) / 2;
            break;
        case CenterInside:
            // Centred on the plot, not the chart: with a plot from 60 to 400 and a legend 100
            // wide, x is 230 - 50 = 180, where CenterOutside in a chart 400 wide gives 150.
            place.x = plot.Center().x - legend.width / 2;
            break;
        case LeftInside:
            place.x = plot.x;
            break;
        case LeftOutside:
            break;
        case RightInside:
            place.x = plot.Right() - legend.width;
            break;
        case RightOutside:
            place.x = chart.width - legend.width;
            break;
    }
    switch (vertical) {
        using enum LegendVerticalPosition;
        case CenterOutside:
            place.y = (chart.height - legend.height) / 2;
            break;
        case CenterInside:
            place.y = plot.Center().y - legend.height / 2;
            break;
        case TopOutside:
            break;
        case TopInside:
            place.y = plot.y;
            break;
        case BottomOutside:
            place.y = chart.height - legend.height;
            break;
        case BottomInside:
            place.y = plot.Bottom() - legend.height;
            break;
    }
    return {place, legend};
}

Rect Legend::RoomBeside(Size chart, Size legend, Size distance, LegendHorizontalPosition horizontal,
                        LegendVerticalPosition vertical) {
    // Without a legend the distance is not taken off either.
    if (legend == Size()) return Rect({}, chart);
    // A row at a corner only takes its height.
    bool isRow = OrientationAt(vertical) == platform::Orientation::Horizontal;
    bool isColumn = !isRow && IsOutside(horizontal, vertical);
    // The limit keeps the room from getting a negative width: a legend of 90 and a distance of 30
    // take only 100 from a chart 100 wide.
    double width = isColumn ? std::min(legend.width + distance.width, chart.width) : 0;
    double height = isRow ? std::min(legend.height + distance.height, chart.height) : 0;
    // The room's origin moves only for a legend on the left or at the top. In a chart of 400 by
    // 300, a row of height 60 at distance 5 on top leaves 400 by 235, starting at y = 65.
    return {horizontal == LegendHorizontalPosition::LeftOutside ? width : 0,
            vertical == LegendVerticalPosition::TopOutside ? height : 0, chart.width - width, chart.height - height};
}

bool Legend::LeavesRoom(Size chart, const Rect& room) {
    // With its axes.
    constexpr Size SmallestPlot(80, 50);
    // A direction from which the legend took nothing passes however small it is, since hiding the
    // legend would gain nothing there. The exact comparison works because RoomBeside subtracts 0
    // in that case.
    return (room.width == chart.width || room.width >= SmallestPlot.width) &&
           (room.height == chart.height || room.height >= SmallestPlot.height);
}

void Legend::ShowIf(bool hasRoom) {
    SetOpacity(hasRoom ? 1 : 0);
    // An element of opacity 0 can still be hit, so this has to change along with the opacity.
    SetIsHitTestVisible(hasRoom);
}

}  // namespace veltramond::charts
