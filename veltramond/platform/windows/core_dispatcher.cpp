/*
 * Queues work by priority for the view of each window, and keeps its timers. Work may be enqueued
 * from any thread, under the dispatcher's lock; timers and `leaving` have no lock and are left to
 * the windows' thread. Run and RunDueTimers call what is there through Guard, so one failure does
 * not stop the rest. Open takes over what came while no window was open, and Close passes work and
 * timers on to the window that opened last among the others.
 */
#include "veltramond/platform/windows/core_dispatcher.h"

#include "veltramond/platform/windows/application.h"
#include "veltramond/platform/windows/dispatcher_timer.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>
#include <atomic>
#include <thread>
#include <utility>

namespace veltramond::platform {

namespace {

/// Those of all windows; only the windows' thread changes which they are. Never freed: what still waits when the process
/// ends may hold things that need others that are gone.
struct OpenDispatchers {
    // Guards `all` and `waiting`.
    std::mutex lock;
    std::vector<std::shared_ptr<CoreDispatcher>> all;  // the one that opened last at the end
    /// Takes what comes while none is open. The next one goes on with it.
    std::shared_ptr<CoreDispatcher> waiting = std::make_shared<CoreDispatcher>(nullptr);
    std::atomic<std::thread::id> thread;  // of their windows

    static OpenDispatchers& Get() {
        static auto* const dispatchers = new OpenDispatchers;
        return *dispatchers;
    }
    bool IsWaiting(const CoreDispatcher& dispatcher) {
        std::lock_guard guard(lock);
        return waiting.get() == &dispatcher;
    }
};

}  // namespace

void CoreDispatcher::Open() {
    auto& open = OpenDispatchers::Get();
    auto former = open.waiting;
    {
        // Taken together, because Enqueue asks for the list's lock while it holds its own; one
        // after the other could deadlock.
        std::scoped_lock guard(open.lock, lock, former->lock);
        open.all.push_back(shared_from_this());
        open.thread = std::this_thread::get_id();
        open.waiting = std::make_shared<CoreDispatcher>(nullptr);
        // Makes this one the heir, so a thread that found `former` just before still gets its work
        // here.
        former->LeaveWorkTo(shared_from_this());
    }
    former->LeaveTimersTo(shared_from_this());
}

std::shared_ptr<CoreDispatcher> CoreDispatcher::Find(const ViewContext* view) {
    auto& open = OpenDispatchers::Get();
    std::lock_guard guard(open.lock);
    // An open one keeps its view.
    for (const auto* wanted : {view, static_cast<const ViewContext*>(ViewContext::Current())}) {
        auto place = std::ranges::find(open.all, wanted, [](const auto& dispatcher) { return dispatcher->view; });
        if (place != open.all.end()) return *place;
    }
    return open.all.empty() ? open.waiting : open.all.back();
}

std::vector<std::shared_ptr<CoreDispatcher>> CoreDispatcher::AllOpen() {
    auto& open = OpenDispatchers::Get();
    std::lock_guard guard(open.lock);
    return open.all;
}

bool CoreDispatcher::HasThreadAccess() const {
    std::lock_guard guard(lock);
    // Once closed, `view` is null and would equal the current view of a thread that has none.
    return view && view == ViewContext::Current();
}

void CoreDispatcher::Enqueue(CoreDispatcherPriority priority, Work work) {
    std::unique_lock guard(lock);
    // Heirs form a chain: if A closed in favour of B and B of C, work for A goes through B to C.
    auto next = heir;
    if (!next && !view && !OpenDispatchers::Get().IsWaiting(*this)) {
        // It comes after the last window, and ends. What it holds, such as elements, only the windows' thread may free.
        next = Find();
        work = [ending = std::move(work)] {};
    }
    if (next) {
        guard.unlock();
        return next->Enqueue(priority, std::move(work));
    }
    queues[IndexOf(priority)].push_back(std::move(work));
    if (view) view->Wake();
}

void CoreDispatcher::Post(Work work) {
    Enqueue(CoreDispatcherPriority::Normal, std::move(work));
}

base::Task<> CoreDispatcher::RunAsync(CoreDispatcherPriority priority, Work work, std::shared_ptr<const void> keep) {
    base::TaskSource<> source;
    // The task takes the failure, so Guard sees none. `keep` is let go together with the work.
    Enqueue(priority, [source, work = std::move(work), keep = std::move(keep)] {
        try {
            work();
            source.SetResult();
        } catch (...) {
            source.SetException(std::current_exception());
        }
    });
    return source.Result();
}

CoreDispatcher::Work CoreDispatcher::TakeNext(CoreDispatcherPriority priority) {
    std::lock_guard guard(lock);
    auto& queue = queues[IndexOf(priority)];
    if (queue.empty()) return nullptr;
    // Moved out here and called by Run without the lock, since work may enqueue more.
    Work work = std::move(queue.front());
    queue.pop_front();
    return work;
}

void CoreDispatcher::Run(CoreDispatcherPriority priority) {
    size_t waiting;
    {
        std::lock_guard guard(lock);
        // What is added meanwhile waits for the next call, so work that posts itself again cannot
        // hold up the turn.
        waiting = queues[IndexOf(priority)].size();
    }
    // Taken one by one: a dialog that runs turns of its own goes on with the rest.
    while (waiting-- > 0) {
        Work work = TakeNext(priority);
        if (!work) return;
        Application::Current().Guard(u"Queued work", work);
    }
}

bool CoreDispatcher::HasWork(CoreDispatcherPriority lowest) const {
    std::lock_guard guard(lock);
    return std::any_of(queues.begin() + IndexOf(lowest), queues.end(), [](const auto& queue) { return !queue.empty(); });
}

void CoreDispatcher::ReleaseLater(std::shared_ptr<const void> object) {
    leaving.push_back(std::move(object));
}

void CoreDispatcher::ReleaseLeaving() {
    // What dies may let go of more.
    while (!leaving.empty()) auto dying = std::exchange(leaving, {});
}

void CoreDispatcher::Close() {
    auto& open = OpenDispatchers::Get();
    // The list may hold the last other reference.
    auto self = shared_from_this();
    auto others = open.all;
    std::erase(others, self);
    // Outlives the locks below: destroying work may run code that enqueues again.
    std::array<std::deque<Work>, 4> dropped;
    if (others.empty()) {
        std::scoped_lock guard(open.lock, lock);
        view = nullptr;
        open.all.clear();
        queues.swap(dropped);
    } else {
        std::scoped_lock guard(open.lock, lock, others.back()->lock);
        view = nullptr;
        open.all = others;
        LeaveWorkTo(others.back());
    }
    if (heir) LeaveTimersTo(heir);
    while (!timers.empty()) timers.back()->Stop();
    dropped = {};
    ReleaseLeaving();
}

// The caller holds both locks, and `next` must be open, as its view is woken.
void CoreDispatcher::LeaveWorkTo(const std::shared_ptr<CoreDispatcher>& next) {
    for (size_t i = 0; i < queues.size(); ++i) {
        std::ranges::move(std::exchange(queues[i], {}), std::back_inserter(next->queues[i]));
    }
    heir = next;
    next->view->Wake();
}

void CoreDispatcher::LeaveTimersTo(const std::shared_ptr<CoreDispatcher>& next) {
    while (!timers.empty()) {
        auto* timer = timers.back();
        // `due` stays as it is: a timer with 5 s left ticks in 5 s under its new dispatcher.
        timer->Stop();
        timer->GoOnIn(next);
    }
}

// --- Timers

void CoreDispatcher::RunDueTimers() {
    auto now = base::Clock::Current().SteadyNow();
    // Any tick may start, stop or end any timer.
    std::vector<DispatcherTimer*> due;
    std::ranges::copy_if(timers, std::back_inserter(due), [&](const DispatcherTimer* timer) { return timer->due <= now; });
    std::ranges::stable_sort(due, {}, &DispatcherTimer::due);
    for (auto* timer : due) {
        // Looked up before it is read, as an earlier tick may have ended it. One that was started
        // again is no longer due.
        if (std::ranges::find(timers, timer) == timers.end() || timer->due > now) continue;
        // Set before the tick, so that the handler can still change it. Missed ticks are not made
        // up for: with an interval of 10, due at 10 and run at 35, it ticks once and next at 45.
        timer->due = now + timer->interval;
        Application::Current().Guard(u"Timer", [&] { timer->tick.Raise(*timer, nullptr); });
    }
}

std::optional<base::Clock::Steady> CoreDispatcher::NextTimer() const {
    auto next = std::ranges::min_element(timers, {}, &DispatcherTimer::due);
    return next == timers.end() ? std::nullopt : std::optional((*next)->due);
}

void DispatcherTimer::SetInterval(Duration value) {
    interval = value;
    if (isEnabled) Start();
}

void DispatcherTimer::Start() {
    // Keeps it from being listed twice.
    Stop();
    auto thread = OpenDispatchers::Get().thread.load();
    // No thread is known until the first window opens; until then any may start one.
    if (thread != std::thread::id() && thread != std::this_thread::get_id()) {
        throw base::InvalidOperationException(u"A timer starts on the windows' thread only.");
    }
    due = base::Clock::Current().SteadyNow() + interval;
    GoOnIn(CoreDispatcher::Find());
}

void DispatcherTimer::GoOnIn(const std::shared_ptr<CoreDispatcher>& next) {
    dispatcher = next;
    isEnabled = true;
    next->timers.push_back(this);
    // The dispatcher that waits for a window has no view; Open moves its timers on.
    if (next->view) next->view->Wake();
}

void DispatcherTimer::Stop() {
    isEnabled = false;
    if (auto runningIn = dispatcher.lock()) std::erase(runningIn->timers, this);
    dispatcher.reset();
}

}  // namespace veltramond::platform
