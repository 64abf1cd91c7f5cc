#pragma once

#include "ui/input/input_adapter.h"

#include <functional>
#include <vector>

namespace veltramond::ui {

class TaskBoard;

/// The pointer that drags something across a board: heard wherever it goes, until Stop. Other fingers are not heard.
class TaskBoardDragPointer {
public:
    using Moved = std::function<void(const InputPointerEventArgs&)>;
    TaskBoardDragPointer(TaskBoard& board, const InputPointerEventArgs& pressed, Moved moved, std::function<void()> ended);
    void Stop();

    /// Where it holds an element, as fractions of the size: what is dragged tilts about this point.
    static Point GetGrip(const InputPointerEventArgs& arguments, const platform::FrameworkElement& element);

private:
    InputAdapter adapter;
    std::vector<Subscription> subscriptions;
};

}  // namespace veltramond::ui
