#pragma once

#include "veltramond/taskboard/names.h"
#include "veltramond/ui/input/input_adapter.h"

#include <functional>
#include <vector>

namespace veltramond::taskboard {

class TaskBoard;

/// The pointer that drags something across a board: heard wherever it goes, until Stop. Other fingers are not heard.
class TaskBoardDragPointer {
public:
    using Moved = std::function<void(const ui::InputPointerEventArgs&)>;
    TaskBoardDragPointer(TaskBoard& board, const ui::InputPointerEventArgs& pressed, Moved moved,
                         std::function<void()> ended);
    void Stop();

    /// Where it holds an element, as fractions of the size: what is dragged tilts about this point.
    static Point GetGrip(const ui::InputPointerEventArgs& arguments, const platform::FrameworkElement& element);

private:
    ui::InputAdapter adapter;
    std::vector<Subscription> subscriptions;
};

}  // namespace veltramond::taskboard
