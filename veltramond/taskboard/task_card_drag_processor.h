#pragma once

#include "veltramond/taskboard/names.h"
#include "veltramond/taskboard/task_board_drag_pointer.h"
#include "veltramond/taskboard/task_board_drag_scroll_manager.h"

#include <memory>

namespace veltramond::taskboard {

class TaskBoard;
class TaskCard;
class TaskColumn;

/// One drag of a card, from the press to the release. A picture of the card floats below the pointer, while the card itself
/// keeps its place unseen; the panels open a gap where it would go.
class TaskCardDragProcessor : public Object {
    CLASS(TaskCardDragProcessor, Object)
public:
    /// Answers whether the press may become a drag.
    static bool StartPossibleChildDrag(TaskCard& child, const ui::InputPointerButtonEventArgs& arguments);

    TaskCardDragProcessor(TaskBoard& ownerBoard, TaskCard& child, const ui::InputPointerButtonEventArgs& arguments);

    /// Whether the pointer has gone far enough.
    bool IsDragging() const { return isDragging; }
    // Null and nothing unless it is dragging.
    TaskCard* DraggedChild() const { return isDragging ? draggedChild.get() : nullptr; }
    const TaskColumn* TargetColumn() const { return isDragging ? targetColumn.get() : nullptr; }
    Size DraggedChildSize() const { return isDragging ? draggedChildSize : Size(); }
    /// Before which card of the target column it would go.
    int TargetColumnDropIndex() const { return targetColumnDropIndex; }

    void StopChildDrag();

private:
    void Follow(const ui::InputPointerEventArgs& pressed);
    void StartOrContinueChildDragIfApplicable(const ui::InputPointerEventArgs& arguments);
    bool TryStart(const ui::InputPointerEventArgs& arguments);
    void CreateDragAdornment(const ui::InputPointerEventArgs& arguments);
    Ref<TaskColumn> FindColumnBelow(const ui::InputPointerEventArgs& arguments) const;
    void CheckForTarget(const ui::InputPointerEventArgs& arguments);
    void SetTarget(const Ref<TaskColumn>& column, int index);

    /// Both answer the card that shows the item now.
    Ref<TaskCard> CommitChildReorder(const Ref<TaskCard>& card);
    Ref<TaskCard> CommitColumnChange(const Ref<TaskCard>& card, int sourceIndex);
    /// Asks the listeners whether the card may go there.
    bool CanDrop(const Ref<TaskCard>& card, int sourceIndex, int targetIndex, bool isSamePlace = false);

    TaskBoard& ownerBoard;
    Ref<TaskCard> draggedChild;  // until the drag has ended
    Ref<TaskColumn> sourceColumn;
    Ref<TaskColumn> targetColumn;
    int targetColumnDropIndex;
    Point dragStartLocation;               // in the panel
    Point dragChildRelativeStartLocation;  // in the card
    bool isDragging = false;

    // The place that listeners were last asked about.
    Ref<TaskColumn> lastTargetColumn;
    int lastTargetIndex = -1;

    Ref<platform::FrameworkElement> dragAdornment;
    Size draggedChildSize;
    platform::DependencyObject::OverlayWriter hiding = 0;  // of the card itself, while it is dragged
    std::unique_ptr<TaskBoardDragScrollManager> scrollManager;
    std::unique_ptr<TaskBoardDragPointer> pointer;
};

}  // namespace veltramond::taskboard
