#pragma once

#include "veltramond/taskboard/task_board_panel.h"

#include <vector>

namespace veltramond::taskboard {

class TaskBoard;
class TaskColumn;

/// Lays out the columns of a task board. A dragged column is where the user holds it, and the others make room.
class TaskColumnPanel : public TaskBoardPanel {
    CLASS(TaskColumnPanel, TaskBoardPanel)
public:
    /// By how much the dragged column lies above the others.
    static constexpr int ZIndexDragBuff = 1000;

    READ_ONLY_PROPERTY(platform::Orientation, Orientation, override)
    void SetOrientation(platform::Orientation value);

    /// As they stand on the screen.
    std::vector<Ref<TaskColumn>> GetChildElements() const;
    /// The place among them of a dragged column whose leading edge is at the offset.
    int GetTargetIndex(const TaskColumn& draggedColumn, double offset) const;

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    void EnsureOwnerBound();
    double ChildSpacing() const;
    bool CanWait(const TaskColumn& column, double offset, Size available) const;
    /// Shows one more of those that wait, whenever nothing else is to be done.
    void ShowNextLater();
    std::optional<bool> GetIsOverChild(const TaskColumn& draggedColumn, const TaskColumn& child, double offset) const;

    WeakRef<TaskBoard> owner;
    bool willShowNext = false;
};

}  // namespace veltramond::taskboard
