#pragma once

#include "veltramond/taskboard/task_board_panel.h"

namespace veltramond::taskboard {

class TaskCard;
class TaskColumn;

/// Lays out the cards of a column, and opens a gap where a dragged card would go.
class TaskCardPanel : public TaskBoardPanel {
    CLASS(TaskCardPanel, TaskBoardPanel)
public:
    READ_ONLY_PROPERTY(platform::Orientation, Orientation, override)
    void SetOrientation(platform::Orientation value);

    /// Before which child a dragged card goes whose leading edge is at the offset; none where it should stay. The gap is at
    /// the current drop index, or at -1 while it is in another column.
    std::optional<int> GetTargetIndex(const TaskCard& draggedCard, double offset, int currentDropIndex) const;

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    struct Drag;

    void EnsureOwnerBound();
    double ChildSpacing() const;
    Drag FindDrag() const;
    std::optional<bool> GetIsOverChild(const TaskCard& draggedCard, const TaskCard& child, double offset,
                                       int currentDropIndex) const;

    WeakRef<TaskColumn> owner;
};

}  // namespace veltramond::taskboard
