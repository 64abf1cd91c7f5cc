/*
 * Shared layout work of panels that stack along either direction: lengths along the panel are
 * extents, those across it ascents. Items are measured first, then the visible range is found, and
 * then each item gets its place, which it glides to only if the way can be seen.
 */
#include "veltramond/taskboard/task_board_panel.h"

#include "veltramond/base/rounding.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/taskboard/task_board_item.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>
#include <cmath>

namespace veltramond::taskboard {

double TaskBoardPanel::MeasureItem(TaskBoardItem& item, platform::UIElement& element, Size available, double& ascent) const {
    element.Measure(CreateSize(platform::Infinity, GetSizeAscent(available)));
    // Halves go to the even number, 2.5 to 2 and 3.5 to 4, while the ascent below is rounded up so
    // that nothing is cut off.
    item.SetExtent(base::RoundHalfToEven(GetSizeExtent(element.DesiredSize())));
    ascent = std::max(ascent, std::ceil(GetSizeAscent(element.DesiredSize())));
    return item.Extent();
}

Rect TaskBoardPanel::CreateRect(double offset, double extent, double ascent) const {
    // Used as a position: the orientation decides whether the offset becomes x or y.
    Size start = CreateSize(offset, 0);
    return Rect(Point(start.width, start.height), CreateSize(extent, ascent));
}

std::pair<double, double> TaskBoardPanel::RangeOf(const TaskBoardItem& item) const {
    // Takes the place where the item belongs, not the animated one, so that answers do not waver
    // while it glides.
    double start = GetLocationExtent(item.ArrangeRect().Position());
    return {start, start + GetSizeExtent(item.ArrangeRect())};
}

std::optional<bool> TaskBoardPanel::IsBefore(double probe, const TaskBoardItem& item, double fraction) const {
    auto [start, end] = RangeOf(item);
    if (probe < start || probe >= end) return std::nullopt;
    // For an item from 100 to 200 and a fraction of 0.5, a probe at 120 is before and one at 150
    // is not. The end, 200, no longer belongs to the item.
    return start + (end - start) * fraction > probe;
}

void TaskBoardPanel::UpdateVisibleRange() {
    // Stays like this without a scroll viewer: everything from 0 on counts as visible.
    visibleRange = {0, platform::Infinity};
    if (auto* viewer = ui::VisualTreeHelperExtended::GetAncestor<platform::ScrollViewer>(*this)) {
        auto toPanel = ui::VisualTreeHelperExtended::TransformTo(*viewer, *this);
        Rect visible = toPanel.TransformBounds(Rect({}, viewer->RenderSize()));
        double start = GetLocationExtent(visible.Position());
        visibleRange = {start, start + GetSizeExtent(visible)};
    }
}

void TaskBoardPanel::Place(TaskBoardItem& item, const Rect& place, bool isDragged) const {
    Rect current = item.GetArrangeRectAnimated();
    // Covers start and goal, so an item that only passes through the visible part glides too. With
    // 0 to 500 visible, a way from 600 to -100 is seen.
    Rect way = current.Union(place);
    double start = GetLocationExtent(way.Position());
    bool isSeen = start < visibleRange.second && start + GetSizeExtent(way) > visibleRange.first;
    // What has no place yet does not fly in from the corner.
    item.SetArrangeRect(place, IsLoaded() && !isDragged && isSeen && current != Rect());
}

}  // namespace veltramond::taskboard
