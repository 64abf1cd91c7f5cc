#pragma once

#include "veltramond/platform/properties/property_metadata.h"

#include <atomic>
#include <functional>
#include <thread>

namespace veltramond::platform {

class ViewContext;

/// Brings to the thread of a control what workers report on theirs. Whoever listens for the control holds it as well, since
/// the control may be gone when they report. Where the object itself is at hand, its Dispatcher does.
class ControlThread {
public:
    ControlThread() { FollowToWindow(); }

    /// Calls a function of an object, if that still lives: at once on the control's thread, else later there.
    void Invoke(WeakRef<Object> owner, const std::function<void()>& function) const;
    /// The same, but never at once.
    void Post(WeakRef<Object> owner, std::function<void()> function) const;
    /// The control has come into the window whose code is running.
    void FollowToWindow();

private:
    const std::thread::id id = std::this_thread::get_id();
    std::atomic<const ViewContext*> window;  // may be gone
};

}  // namespace veltramond::platform
