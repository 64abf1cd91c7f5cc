/*
 * Binds a drag to the pointer that began it. The board captures that pointer, its moves go to one
 * callback, and its release or the loss of the capture goes to the other.
 */
#include "veltramond/taskboard/task_board_drag_pointer.h"

#include "veltramond/taskboard/task_board.h"

#include <algorithm>

namespace veltramond::taskboard {

TaskBoardDragPointer::TaskBoardDragPointer(TaskBoard& board, const ui::InputPointerEventArgs& pressed, Moved moved,
                                           std::function<void()> ended)
    : adapter(platform::RefOf(board)) {
    auto pointer = pressed.WrappedEventArgs().Pointer();
    auto isOurs = [pointer](const ui::InputPointerEventArgs& arguments) {
        return arguments.WrappedEventArgs().Pointer() == pointer;
    };
    // Serves both the release and the lost capture, so the callback must bear being called more
    // than once for one press.
    auto end = [isOurs, ended](auto&, const ui::InputPointerEventArgs& arguments) {
        if (isOurs(arguments)) ended();
    };
    subscriptions.push_back(
        adapter.PointerMoved().Subscribe([isOurs, moved](auto&, const ui::InputPointerEventArgs& arguments) {
            if (isOurs(arguments)) moved(arguments);
        }));
    subscriptions.push_back(adapter.PointerReleased().Subscribe(end));
    subscriptions.push_back(adapter.PointerCaptureLost().Subscribe(end));
    adapter.CapturePointer(pressed);
    adapter.SetAttachedEventKinds(ui::InputAdapterEventKinds::PointerCaptureLost | ui::InputAdapterEventKinds::PointerMoved |
                                  ui::InputAdapterEventKinds::PointerReleased);
}

void TaskBoardDragPointer::Stop() {
    // Must come before the release below, or the capture that is lost there would be reported as
    // the end of the drag.
    subscriptions.clear();
    adapter.ReleasePointerCaptures();
}

Point TaskBoardDragPointer::GetGrip(const ui::InputPointerEventArgs& arguments, const platform::FrameworkElement& element) {
    // Held at 50 of a width of 200, this gives 0.25. An element without a length gives 0 instead
    // of a division by zero.
    auto fraction = [](double place, double length) { return length > 0 ? std::clamp(place / length, 0.0, 1.0) : 0; };
    Point place = arguments.GetPosition(&element);
    return {fraction(place.x, element.ActualWidth()), fraction(place.y, element.ActualHeight())};
}

}  // namespace veltramond::taskboard
