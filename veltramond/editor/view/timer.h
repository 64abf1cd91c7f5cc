#pragma once

#include "veltramond/platform/windows/dispatcher_timer.h"

#include <functional>

namespace veltramond::editor {

/// Calls a function once, some time after each start. A member of whoever the function belongs to: it ends with its owner.
///
///     Timer blinkTimer{[this] { OnBlink(); }};
class Timer {
public:
    explicit Timer(std::function<void()> tick);

    bool IsEnabled() const { return timer.IsEnabled(); }
    /// A timer that runs already starts anew. The function itself may start it again.
    void Start(int milliseconds);
    void Stop() { timer.Stop(); }

private:
    std::function<void()> tick;
    platform::DispatcherTimer timer;
    base::Subscription ticked;
};

}  // namespace veltramond::editor
