#pragma once

#include "veltramond/taskboard/names.h"
#include "veltramond/taskboard/task_board_drag_pointer.h"
#include "veltramond/taskboard/task_board_drag_scroll_manager.h"

#include <memory>
#include <vector>

namespace veltramond::taskboard {

class TaskBoard;
class TaskColumn;
class TaskColumnPanel;

/// One drag of a whole column, from the press on its gripper to the release. The panel shows the column where this says, and
/// lets the others make room.
class TaskColumnDragProcessor : public Object {
    CLASS(TaskColumnDragProcessor, Object)
public:
    /// Answers whether the press may become a drag.
    static bool StartPossibleChildDrag(TaskColumn& child, const ui::InputPointerButtonEventArgs& arguments);

    TaskColumnDragProcessor(TaskBoard& owner, TaskColumn& child, const ui::InputPointerButtonEventArgs& arguments);

    /// Whether the pointer has gone far enough.
    bool IsDragging() const { return isDragging; }
    /// Null unless it is dragging.
    TaskColumn* DraggedChild() const { return isDragging ? draggedChild.get() : nullptr; }
    /// Where its leading edge is, along the panel.
    double DraggedChildOffset() const { return draggedChildOffset; }

    void StopChildDrag();

private:
    void Follow(const ui::InputPointerEventArgs& pressed);
    void StartOrContinueChildDragIfApplicable(const ui::InputPointerEventArgs& arguments);
    bool TryStart(const ui::InputPointerEventArgs& arguments);
    void CheckForTarget();
    void AdjustSortOrders(int newOrder);
    void CommitChildReorder(const TaskColumn& column, const std::vector<Ref<TaskColumn>>& columns);

    TaskBoard& owner;
    Ref<TaskColumnPanel> ownerPanel;
    Ref<TaskColumn> draggedChild;          // until the drag has ended
    Point dragStartLocation;               // in the panel
    Point dragChildRelativeStartLocation;  // in the column
    double draggedChildOffset = 0;
    int lastTargetIndex = -1;  // the place that listeners were last asked about
    bool isDragging = false;

    std::unique_ptr<TaskBoardDragScrollManager> scrollManager;
    std::unique_ptr<TaskBoardDragPointer> pointer;
};

}  // namespace veltramond::taskboard
