#pragma once

#include "base/atomic_ref.h"
#include "base/task.h"
#include "editor/names.h"

#include <functional>
#include <thread>

namespace veltramond::editor {

/// Brings to the thread of a control what parsers and taggers report on theirs. Whoever listens for the control holds it as
/// well, since the control may be gone when they report.
class ControlThread {
public:
    /// Calls a function of an object, if that still lives: at once on the control's thread, else later there. Without a
    /// window there is no later.
    void Invoke(WeakRef<Object> owner, const std::function<void()>& function) const;
    /// The same, but never at once.
    void Post(WeakRef<Object> owner, std::function<void()> function) const;
    /// The control has come into the window whose code is running.
    void FollowToWindow() { window.Store(base::Scheduler::Current()); }

private:
    const std::thread::id id = std::this_thread::get_id();
    base::AtomicRef<base::Scheduler> window{base::Scheduler::Current()};
};

}  // namespace veltramond::editor
