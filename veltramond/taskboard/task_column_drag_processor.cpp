/*
 * Carries a column along its panel from the press on its gripper to the release. Pointer moves and
 * the scroll manager both lead to StartOrContinueChildDragIfApplicable, which starts the drag past
 * the threshold, then places the column and looks for its target. Until the release only the sort
 * orders change; StopChildDrag then moves the item itself. Listeners can end the drag during any
 * event, which empties draggedChild, so it is checked again after events are raised.
 */
#include "veltramond/taskboard/task_column_drag_processor.h"

#include "veltramond/taskboard/task_board.h"
#include "veltramond/taskboard/task_column.h"
#include "veltramond/taskboard/task_column_panel.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

#include <algorithm>
#include <cmath>

namespace veltramond::taskboard {

// A press that moves no further is no drag.
static constexpr double DragThreshold = 10;

// --- Start

bool TaskColumnDragProcessor::StartPossibleChildDrag(TaskColumn& child, const ui::InputPointerButtonEventArgs& arguments) {
    auto* board = child.OwnerBoard();
    if (!board || board->IsDragging() || !board->CanColumnsDrag() || !board->ColumnPanel()) return false;
    auto source = board->ItemsSource().Object();
    // The drop moves the item within the source, which only a list allows. Without a source the
    // board's own items are moved.
    if (source && !base::As<base::IList>(source)) return false;
    // Another finger may have pressed a gripper that it has not moved yet.
    if (auto* earlier = board->ColumnDragProcessor()) earlier->StopChildDrag();

    auto processor = Make<TaskColumnDragProcessor>(*board, child, arguments);
    board->SetColumnDragProcessor(processor);
    // Comes after the board holds the processor, because StopChildDrag looks there for itself when
    // it clears the board.
    processor->Follow(arguments);
    return true;
}

TaskColumnDragProcessor::TaskColumnDragProcessor(TaskBoard& owner, TaskColumn& child,
                                                 const ui::InputPointerButtonEventArgs& arguments)
    : owner(owner),
      ownerPanel(owner.ColumnPanel()),
      draggedChild(std::static_pointer_cast<TaskColumn>(child.shared_from_this())),
      dragStartLocation(arguments.GetPosition(ownerPanel.get())),
      dragChildRelativeStartLocation(arguments.GetPosition(&child)) {
    // The scroll manager hands back the last pointer event, so the column takes its new place in
    // the panel by the same path as a real move.
    scrollManager = std::make_unique<TaskBoardDragScrollManager>(
        *ownerPanel, ownerPanel->Orientation(), nullptr, platform::Orientation::Horizontal,
        [this](const ui::InputPointerEventArgs& last) { StartOrContinueChildDragIfApplicable(last); });
}

void TaskColumnDragProcessor::Follow(const ui::InputPointerEventArgs& pressed) {
    pointer = std::make_unique<TaskBoardDragPointer>(
        owner, pressed, [this](const ui::InputPointerEventArgs& moved) { StartOrContinueChildDragIfApplicable(moved); },
        [this] { StopChildDrag(); });
}

bool TaskColumnDragProcessor::TryStart(const ui::InputPointerEventArgs& arguments) {
    Point moved = arguments.GetPosition(ownerPanel.get()) - dragStartLocation;
    // Only the way along the panel counts: 10 is still a press, 10.5 starts the drag, and any
    // distance across it does nothing.
    if (std::abs(ownerPanel->GetLocationExtent(moved)) <= DragThreshold) return false;
    int index = owner.IndexFromContainer(*draggedChild);
    TaskColumnEventArgs dragging{{}, draggedChild, index, index};
    owner.ColumnDragging().Raise(owner, dragging);
    if (dragging.cancel) StopChildDrag();
    // Covers both a cancelled event and a listener that stopped the drag itself. isDragging is
    // still false in either case, so StopChildDrag commits nothing.
    if (!draggedChild) return false;
    isDragging = true;

    // The tilt turns about the point where the user holds the column.
    draggedChild->ChangeValue(platform::UIElement::RenderTransformOriginProperty(),
                              TaskBoardDragPointer::GetGrip(arguments, *draggedChild));
    return true;
}

// --- Move

void TaskColumnDragProcessor::StartOrContinueChildDragIfApplicable(const ui::InputPointerEventArgs& arguments) {
    if (!draggedChild || (!isDragging && !TryStart(arguments))) return;
    Point place = arguments.GetPosition(ownerPanel.get());
    auto [start, end] = ownerPanel->GetDragOffsetRange();
    double last = end - ownerPanel->GetSizeExtent(draggedChild->RenderSize());
    double offset = ownerPanel->GetLocationExtent(place - dragChildRelativeStartLocation);
    // In a range from 0 to 900 a column of 300 stops at 600. If it is longer than the range, last
    // falls below start and start wins; std::clamp must not be given such bounds.
    draggedChildOffset = std::max(start, std::min(last, offset));

    CheckForTarget();
    if (!draggedChild) return;  // a listener has ended it
    ownerPanel->InvalidateArrange();
    bool isHorizontal = ownerPanel->Orientation() == platform::Orientation::Horizontal;
    // Along the panel the column reports its limited offset, across it the pointer's own place.
    draggedChild->NotifyDragging(isHorizontal ? Point(draggedChildOffset, place.y) : Point(place.x, draggedChildOffset));
    scrollManager->NotifyMove(arguments);
}

void TaskColumnDragProcessor::CheckForTarget() {
    int index = ownerPanel->GetTargetIndex(*draggedChild, draggedChildOffset);
    // Listeners are asked once per change of index. A refused index is remembered as well, so it
    // is not asked about again until the target changes, and the sort orders stay as they were.
    if (std::exchange(lastTargetIndex, index) == index) return;
    TaskColumnEventArgs dragOver{{}, draggedChild, owner.IndexFromContainer(*draggedChild), index};
    owner.ColumnDragOver().Raise(owner, dragOver);
    if (!dragOver.cancel && draggedChild) AdjustSortOrders(index);
}

void TaskColumnDragProcessor::AdjustSortOrders(int newOrder) {
    auto columns = ownerPanel->GetChildElements();
    auto place = std::ranges::find(columns, draggedChild);
    if (place == columns.end()) return;
    columns.erase(place);
    // The index counts places after the column was taken out: A to index 2 in A B C D gives B C A
    // D. The limit turns an index past the end into the last place.
    columns.insert(columns.begin() + std::min<size_t>(newOrder, columns.size()), draggedChild);
    for (int order = 0; const auto& column : columns) column->SetDragSortOrder(order++);
}

// --- End

void TaskColumnDragProcessor::StopChildDrag() {
    // Emptying the field first makes the stop happen once, even if a listener calls it again from
    // within.
    auto column = std::exchange(draggedChild, nullptr);
    if (!column) return;
    // The board may hold the last reference, which it gives up below.
    auto keepAlive = RefTo(this);
    bool wasDragging = std::exchange(isDragging, false);
    // Read before listeners run, as this order decides where the item goes.
    auto columns = ownerPanel->GetChildElements();
    scrollManager->Stop();
    column->NotifyDropped();

    // From here on the board is free for the next drag, whatever the listeners do.
    pointer->Stop();
    if (owner.ColumnDragProcessor() == this) owner.SetColumnDragProcessor(nullptr);
    // A press without a drag ends here, with no ColumnDropped event.
    if (!wasDragging) return;
    ownerPanel->InvalidateArrange();
    CommitChildReorder(*column, columns);
    if (column->View()) ui::FrameworkElementExtensions::BringIntoView(column);
}

void TaskColumnDragProcessor::CommitChildReorder(const TaskColumn& column, const std::vector<Ref<TaskColumn>>& columns) {
    auto place = std::ranges::find(columns, &column, &Ref<TaskColumn>::get);
    int oldIndex = owner.IndexFromContainer(column);
    if (place == columns.end() || oldIndex < 0) return;

    // It follows the column that stands before it now.
    int newIndex = place == columns.begin() ? 0 : owner.IndexFromContainer(**std::prev(place)) + 1;
    // The index so far counts the column at its old place. For A dropped after C in A B C D, C is
    // at 2, which gives 3, and taking A out makes it 2.
    if (newIndex > oldIndex) --newIndex;
    // An unchanged place starts out cancelled, so nothing moves, yet the listeners still hear of
    // the drop.
    TaskColumnEventArgs dropped{{newIndex == oldIndex}, *place, oldIndex, newIndex};
    owner.ColumnDropped().Raise(owner, dropped);
    // A listener may have moved the column itself.
    if (dropped.cancel || owner.IndexFromContainer(column) != oldIndex) return;
    // A listener may have removed items, so the index is held to the last one left.
    newIndex = std::min(newIndex, owner.Items().Count() - 1);
    if (auto list = base::As<base::IList>(owner.ItemsSource().Object())) {
        list->Move(oldIndex, newIndex);
    } else {
        owner.Items().Move(oldIndex, newIndex);
    }
}

}  // namespace veltramond::taskboard
