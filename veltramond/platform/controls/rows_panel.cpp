#include "veltramond/platform/controls/rows_panel.h"

#include "veltramond/platform/controls/items_control.h"
#include "veltramond/platform/controls/scroll_content_presenter.h"
#include "veltramond/platform/elements/visual_tree_helper.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace veltramond::platform {

void RowsPanel::SetScrollOffset(double newOffset) {
    newOffset = std::round(newOffset);
    if (std::exchange(offset, newOffset) != newOffset) InvalidateMeasure();
}

/// The viewport asks how many rows there are when it is arranged, and it may keep its size meanwhile.
static void TellViewport(const RowsPanel& panel) {
    if (auto* viewport = VisualTreeHelper::GetAncestor<ScrollContentPresenter>(panel)) viewport->InvalidateArrange();
}

void RowsPanel::OnItemsChanged() {
    widest = 0;
    InvalidateMeasure();
    TellViewport(*this);
}

double RowsPanel::MeasureRow(int index, double width) {
    // Rows may ask their items for more, and find that some are gone. Then all are measured once more.
    if (index >= ItemCount()) return 0;
    auto container = MakeContainer(index);
    container->Measure({width, Infinity});
    widest = std::max(widest, container->DesiredSize().width);
    return container->DesiredSize().height;
}

Size RowsPanel::MeasureOverride(Size available) {
    // Rows that have nothing to show count as a pixel, or a list of them would have to be made as a whole.
    constexpr double LeastHeight = 1;
    first = std::clamp(static_cast<int>(offset), 0, std::max(0, ItemCount() - 1));
    last = first - 1;
    double height = 0;
    double room = available.height;
    while (last + 1 < ItemCount() && room > 0) {
        double row = MeasureRow(++last, available.width);
        height += row;
        room -= std::max(row, LeastHeight);
    }
    // Near the end of the list, rows from above fill what room is left. One that does not fit keeps its container: if it
    // came and went, each measure would ask for another.
    int firstMeasured = first;
    while (firstMeasured > 0 && room > 0) {
        double above = MeasureRow(--firstMeasured, available.width);
        room -= std::max(above, LeastHeight);
        if (room < 0) break;
        height += above;
        first = firstMeasured;
    }
    KeepContainers(firstMeasured, last);
    int rows = std::max(last - first + (height > available.height ? 0 : 1), std::min(ItemCount(), 1));
    if (std::exchange(fullRows, rows) != rows) TellViewport(*this);
    return {std::min(widest, available.width), std::min(height, available.height)};
}

Size RowsPanel::ArrangeOverride(Size finalSize) {
    double top = 0;
    for (int i = first; i <= std::min(last, ItemCount() - 1); ++i) {
        auto container = MakeContainer(i);
        double height = container->DesiredSize().height;
        container->Arrange({0, top, finalSize.width, height});
        top += height;
    }
    return finalSize;
}

}  // namespace veltramond::platform
