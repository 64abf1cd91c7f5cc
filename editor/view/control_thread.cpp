/*
 * Brings functions to a control's thread: Invoke calls directly when already there, otherwise Post
 * queues them on the window's scheduler.
 */
#include "editor/view/control_thread.h"

#include <utility>

namespace veltramond::editor {

void ControlThread::Invoke(WeakRef<Object> owner, const std::function<void()>& function) const {
    std::this_thread::get_id() == id ? function() : Post(std::move(owner), function);
}

void ControlThread::Post(WeakRef<Object> owner, std::function<void()> function) const {
    auto scheduler = window.Load();
    if (!scheduler) return;
    scheduler->Post([owner = std::move(owner), function = std::move(function)] {
        // Locking here keeps the owner alive during the call, but not while it waits.
        if (auto target = owner.lock()) function();
    });
}

}  // namespace veltramond::editor
