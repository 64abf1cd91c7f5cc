#pragma once

#include "veltramond/base/clock.h"
#include "veltramond/base/object.h"
#include "veltramond/base/task.h"

#include <array>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <vector>

namespace veltramond::platform {

class DispatcherTimer;
class ViewContext;

enum class CoreDispatcherPriority { Idle = -2, Low = -1, Normal = 0, High = 1 };

/// The queue of one view. Work runs on the user-interface thread, first in, first out within one priority, and never inside
/// the call that posts it. Anybody may post from any thread. When the view closes, what waits and what still comes goes on
/// in another open one, although the page that began it may be gone: work and coroutines hold what they use. With the last
/// window it ends.
class CoreDispatcher final : public base::Scheduler, public std::enable_shared_from_this<CoreDispatcher> {
public:
    using Work = std::function<void()>;

    explicit CoreDispatcher(ViewContext* view) : view(view) {}
    /// The queue of a view; where that is null or gone, of the one whose code is running, else of the one that opened last.
    /// From any thread.
    static std::shared_ptr<CoreDispatcher> Find(const ViewContext* view = nullptr);

    /// Whether the caller runs in this dispatcher's view.
    bool HasThreadAccess() const;

    /// Whoever awaits the task gets the work's failure. The object, if one is given, lives until the work is done.
    base::Task<> RunAsync(CoreDispatcherPriority priority, Work work, std::shared_ptr<const void> keep = nullptr);
    /// When neither input nor other work waits.
    base::Task<> RunIdleAsync(Work work) { return RunAsync(CoreDispatcherPriority::Idle, std::move(work)); }
    void Post(Work work) override;

    /// Keeps an object until the turn ends, since it may be the one whose method is running.
    void ReleaseLater(std::shared_ptr<const void> object) override;

private:
    friend class DispatcherTimer;
    friend class ViewContext;

    void Enqueue(CoreDispatcherPriority priority, Work work);
    /// Runs what waits now. What that adds itself waits for the next turn.
    void Run(CoreDispatcherPriority priority);
    Work TakeNext(CoreDispatcherPriority priority);
    bool HasWork(CoreDispatcherPriority lowest) const;

    void RunDueTimers();
    std::optional<base::Clock::Steady> NextTimer() const;
    void ReleaseLeaving();
    static std::vector<std::shared_ptr<CoreDispatcher>> AllOpen();
    void Open();
    /// The view is gone.
    void Close();
    /// Under the locks of both, so that nothing is posted between them.
    void LeaveWorkTo(const std::shared_ptr<CoreDispatcher>& next);
    void LeaveTimersTo(const std::shared_ptr<CoreDispatcher>& next);

    static constexpr size_t IndexOf(CoreDispatcherPriority priority) { return static_cast<size_t>(priority) + 2; }

    mutable std::mutex lock;
    ViewContext* view;                     // null once it is gone
    std::shared_ptr<CoreDispatcher> heir;  // goes on with everything once the view is gone
    std::array<std::deque<Work>, 4> queues;
    // Only the view's own thread touches these.
    std::vector<DispatcherTimer*> timers;
    std::vector<std::shared_ptr<const void>> leaving;
};

}  // namespace veltramond::platform
