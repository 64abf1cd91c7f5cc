/*
 * Lays out the columns of a board one after another along the panel's orientation, and works out
 * where a dragged one would land. Each measure first binds the panel to the board above it, then
 * lets new columns beyond the window wait, and an idle callback shows these one at a time.
 * Arranging gives the columns their sort orders while none is dragged; during a drag
 * GetChildElements sorts by them, so that layout and GetTargetIndex see the same order.
 */
#include "veltramond/taskboard/task_column_panel.h"

#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/platform/windows/window.h"
#include "veltramond/taskboard/task_board.h"
#include "veltramond/taskboard/task_column.h"
#include "veltramond/taskboard/task_column_drag_processor.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>
#include <cmath>

namespace veltramond::taskboard {

using platform::Visibility;

DEFINE_PROPERTY(TaskColumnPanel, Orientation, platform::Orientation::Horizontal, platform::Affects::Measure)

void TaskColumnPanel::EnsureOwnerBound() {
    // A panel that is not yet below a board finds none and searches again at the next measure;
    // until then ChildSpacing falls back to the default.
    if (owner.expired()) {
        if (auto* found = ui::VisualTreeHelperExtended::GetAncestor<TaskBoard>(*this)) owner = RefTo(found);
    }
    if (auto board = owner.lock()) board->SetColumnPanel(RefTo(this));
}

double TaskColumnPanel::ChildSpacing() const {
    auto board = owner.lock();
    return board ? board->ColumnSpacing() : TaskBoard::DefaultColumnSpacing;
}

std::vector<Ref<TaskColumn>> TaskColumnPanel::GetChildElements() const {
    std::vector<Ref<TaskColumn>> columns;
    for (const auto& child : VisualChildren()) {
        if (auto column = base::As<TaskColumn>(child)) columns.push_back(std::move(column));
    }
    auto board = owner.lock();
    // Without a drag the order of the visual children counts, whatever their sort orders are.
    if (board && board->ColumnDragProcessor()) std::ranges::stable_sort(columns, {}, &TaskColumn::DragSortOrder);
    return columns;
}

// --- Layout

Size TaskColumnPanel::MeasureOverride(Size available) {
    EnsureOwnerBound();
    double spacing = ChildSpacing();
    double total = 0;
    double ascent = 0;
    for (const auto& column : GetChildElements()) {
        if (column->Visibility() == Visibility::Collapsed) continue;
        if (CanWait(*column, total, available)) {
            column->WaitIfNew();
        } else {
            column->StopWaiting();
        }
        if (column->IsWaiting()) ShowNextLater();
        total += MeasureItem(*column, *column, available, ascent) + spacing;
    }
    auto board = owner.lock();
    bool hasFooter = board && board->HasFooter();
    // Each visible column has added a gap behind it. Three columns of 200 with gaps of 10 make
    // 630, which a footer keeps; otherwise 620 is left. Without columns the sum would be -10,
    // hence the lower bound.
    return CreateSize(std::max(0.0, hasFooter ? total : total - spacing), ascent);
}

bool TaskColumnPanel::CanWait(const TaskColumn& column, double offset, Size available) const {
    if (!View() || !std::isfinite(GetSizeAscent(available))) return false;
    // Only what lies outside the window at first, and takes the same room without its cards.
    bool isHorizontal = Orientation() == platform::Orientation::Horizontal;
    double length = isHorizontal ? column.Width() : column.Height();
    // In a window 700 wide, columns of 200 with gaps of 10 begin at 0, 210, 420, 630 and 840, so
    // the fifth is the first that may wait.
    return !std::isnan(length) && offset > GetSizeExtent(View()->Window().Bounds());
}

void TaskColumnPanel::ShowNextLater() {
    // At most one callback is pending. It clears the flag before it wakes a column, or it could
    // not ask for the next turn.
    if (std::exchange(willShowNext, true)) return;
    auto show = [this] {
        willShowNext = false;
        auto columns = GetChildElements();
        auto next = std::ranges::find_if(columns, &TaskColumn::IsWaiting);
        if (next == columns.end()) return;
        (*next)->StopWaiting();
        if (std::any_of(next, columns.end(), [](const auto& column) { return column->IsWaiting(); })) ShowNextLater();
    };
    Dispatcher()->RunAsync(platform::CoreDispatcherPriority::Idle, show, RefTo(this)).Forget();
}

Size TaskColumnPanel::ArrangeOverride(Size finalSize) {
    auto board = owner.lock();
    const auto* processor = board ? board->ColumnDragProcessor() : nullptr;
    const TaskColumn* dragged = processor ? processor->DraggedChild() : nullptr;
    UpdateVisibleRange();
    double spacing = ChildSpacing();
    double ascent = std::floor(GetSizeAscent(finalSize));
    double offset = 0;
    auto columns = GetChildElements();
    int remaining = static_cast<int>(columns.size());
    for (int order = 0; const auto& column : columns) {
        if (!dragged) column->SetDragSortOrder(order++);
        --remaining;
        bool isDragged = column.get() == dragged;
        platform::Canvas::SetZIndex(*column, remaining + (isDragged ? ZIndexDragBuff : 0));
        double place = isDragged ? processor->DraggedChildOffset() : offset;
        Place(*column, CreateRect(place, column->Extent(), ascent), isDragged);
        // A dragged column is placed where it is held but still takes its room here, which leaves
        // the gap: in the order b, a, c, each 200 wide, with a dragged, c is at 420.
        if (column->Visibility() != Visibility::Collapsed) offset += column->Extent() + (remaining > 0 ? spacing : 0);
    }
    childrenMaxOffset = offset;
    return finalSize;
}

// --- Dragging

std::optional<bool> TaskColumnPanel::GetIsOverChild(const TaskColumn& draggedColumn, const TaskColumn& child,
                                                    double offset) const {
    bool movesForward = draggedColumn.DragSortOrder() < child.DragSortOrder();
    double extent = GetSizeExtent(draggedColumn.RenderSize());
    // The edge in front is compared: a column 200 wide held at 250 is judged by 450 going forward,
    // by 250 going back.
    return movesForward ? IsBefore(offset + extent, child, 0.6) : IsBefore(offset, child, 0.4);
}

int TaskColumnPanel::GetTargetIndex(const TaskColumn& draggedColumn, double offset) const {
    std::optional<int> ownIndex;
    int index = 0;
    for (const auto& column : GetChildElements()) {
        if (column.get() == &draggedColumn) {
            ownIndex = index;
        } else if (column->Visibility() != Visibility::Collapsed) {
            if (auto isBefore = GetIsOverChild(draggedColumn, *column, offset)) {
                // The index still counts the dragged column if that stands earlier. When a is
                // dragged past b in a, b, c, the index goes from 1 to 2, and less its own place it
                // is 1.
                if (!*isBefore) ++index;
                // Its own place becomes free.
                return draggedColumn.DragSortOrder() < column->DragSortOrder() ? std::max(0, index - 1) : index;
            }
        }
        ++index;
    }
    return ownIndex.value_or(index);
}

}  // namespace veltramond::taskboard
