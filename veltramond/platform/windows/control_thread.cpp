/*
 * Brings a worker's call to the control's thread, through the dispatcher that Find gives for the
 * remembered window; that pointer is only compared.
 */
#include "veltramond/platform/windows/control_thread.h"

#include "veltramond/platform/windows/view_context.h"

#include <utility>

namespace veltramond::platform {

void ControlThread::Invoke(WeakRef<Object> owner, const std::function<void()>& function) const {
    std::this_thread::get_id() == id ? function() : Post(std::move(owner), function);
}

void ControlThread::Post(WeakRef<Object> owner, std::function<void()> function) const {
    CoreDispatcher::Find(window)->Post([owner = std::move(owner), function = std::move(function)] {
        // `target` keeps the object alive until the function has returned.
        if (auto target = owner.lock()) function();
    });
}

void ControlThread::FollowToWindow() {
    window = ViewContext::Current();
}

}  // namespace veltramond::platform
