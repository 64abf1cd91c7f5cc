#pragma once

#include "veltramond/base/clock.h"
#include "veltramond/base/event.h"

#include <chrono>
#include <memory>

namespace veltramond::platform {

class CoreDispatcher;

/// Ticks in the view where it was started, again and again until it is stopped. Should that view close, it goes on in
/// another one. A member of whoever uses it: it ends with its owner.
class DispatcherTimer {
public:
    using Duration = std::chrono::steady_clock::duration;

    DispatcherTimer() = default;
    explicit DispatcherTimer(Duration interval) : interval(interval) {}
    DispatcherTimer(const DispatcherTimer&) = delete;
    ~DispatcherTimer() { Stop(); }

    Duration Interval() const { return interval; }
    /// While the timer runs, the wait starts anew.
    void SetInterval(Duration value);
    bool IsEnabled() const { return isEnabled; }
    /// Starts the wait anew when the timer runs already.
    void Start();
    void Stop();

    base::Event<DispatcherTimer&, std::nullptr_t>& Tick() { return tick; }

private:
    friend class CoreDispatcher;

    void GoOnIn(const std::shared_ptr<CoreDispatcher>& next);

    Duration interval{};
    bool isEnabled = false;
    base::Clock::Steady due;
    std::weak_ptr<CoreDispatcher> dispatcher;
    base::Event<DispatcherTimer&, std::nullptr_t> tick;
};

}  // namespace veltramond::platform
