#include "veltramond/platform/windows/core_dispatcher.h"

#include "veltramond/platform/windows/application.h"
#include "veltramond/platform/windows/dispatcher_timer.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {

namespace {

/// Those of all windows, the one that opened last at the end.
struct OpenDispatchers {
    std::mutex lock;
    std::vector<std::shared_ptr<CoreDispatcher>> all;

    static OpenDispatchers& Get() {
        static OpenDispatchers dispatchers;
        return dispatchers;
    }
};

/// What came too late for its window. It holds elements, which only the user interface's thread may free: that does so when
/// the next window opens. At the end of the process nobody does.
struct LateWork {
    std::mutex lock;
    std::vector<CoreDispatcher::Work> all;

    static LateWork& Get() {
        static auto* const work = new LateWork;
        return *work;
    }
    void Keep(CoreDispatcher::Work work) {
        std::lock_guard guard(lock);
        all.push_back(std::move(work));
    }
    void Free() {
        std::vector<CoreDispatcher::Work> leaving;
        std::lock_guard guard(lock);
        leaving.swap(all);
    }
};

}  // namespace

void CoreDispatcher::Open() {
    LateWork::Get().Free();
    auto& open = OpenDispatchers::Get();
    std::lock_guard guard(open.lock);
    open.all.push_back(shared_from_this());
}

std::shared_ptr<CoreDispatcher> CoreDispatcher::Find(const ViewContext* view) {
    auto& open = OpenDispatchers::Get();
    std::lock_guard guard(open.lock);
    // An open one keeps its view.
    for (const auto* wanted : {view, static_cast<const ViewContext*>(ViewContext::Current())}) {
        auto place = std::ranges::find(open.all, wanted, [](const auto& dispatcher) { return dispatcher->view; });
        if (place != open.all.end()) return *place;
    }
    return open.all.empty() ? nullptr : open.all.back();
}

std::vector<std::shared_ptr<CoreDispatcher>> CoreDispatcher::AllOpen() {
    auto& open = OpenDispatchers::Get();
    std::lock_guard guard(open.lock);
    return open.all;
}

bool CoreDispatcher::HasThreadAccess() const {
    std::lock_guard guard(lock);
    return view && view == ViewContext::Current();
}

void CoreDispatcher::Enqueue(CoreDispatcherPriority priority, Work work) {
    std::lock_guard guard(lock);
    if (!view) return LateWork::Get().Keep(std::move(work));
    queues[IndexOf(priority)].push_back(std::move(work));
    view->Wake();
}

void CoreDispatcher::Post(Work work) {
    Enqueue(CoreDispatcherPriority::Normal, std::move(work));
}

base::Task<> CoreDispatcher::RunAsync(CoreDispatcherPriority priority, Work work, std::shared_ptr<const void> keep) {
    base::TaskSource<> source;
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
    Work work = std::move(queue.front());
    queue.pop_front();
    return work;
}

void CoreDispatcher::Run(CoreDispatcherPriority priority) {
    size_t waiting;
    {
        std::lock_guard guard(lock);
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
    {
        auto& open = OpenDispatchers::Get();
        std::lock_guard guard(open.lock);
        std::erase(open.all, shared_from_this());
    }
    std::array<std::deque<Work>, 4> dropped;
    {
        std::lock_guard guard(lock);
        view = nullptr;
        queues.swap(dropped);
    }
    ReleaseLeaving();
    // Whoever outlives the window goes on in another one.
    auto heir = Find();
    while (!timers.empty()) {
        auto* timer = timers.back();
        timer->Stop();
        if (heir) timer->GoOnIn(heir);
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
        if (std::ranges::find(timers, timer) == timers.end() || timer->due > now) continue;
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
    Stop();
    auto* view = ViewContext::Current();
    if (!view) throw base::InvalidOperationException(u"A timer starts in a window's code only.");
    due = base::Clock::Current().SteadyNow() + interval;
    GoOnIn(view->SharedDispatcher());
}

void DispatcherTimer::GoOnIn(const std::shared_ptr<CoreDispatcher>& next) {
    dispatcher = next;
    isEnabled = true;
    next->timers.push_back(this);
    next->view->Wake();
}

void DispatcherTimer::Stop() {
    isEnabled = false;
    if (auto runningIn = dispatcher.lock()) std::erase(runningIn->timers, this);
    dispatcher.reset();
}

}  // namespace veltramond::platform
