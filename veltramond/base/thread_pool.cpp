#include "veltramond/base/thread_pool.h"

#include "veltramond/base/disk_work.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/log.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <cstdio>
#include <cstdlib>
#include <deque>
#include <list>
#include <mutex>
#include <optional>
#include <system_error>
#include <thread>
#include <utility>

namespace veltramond::base {
namespace {

std::atomic<bool> isPoolEnding = false;
thread_local bool isWorker = false;
thread_local std::optional<WorkerPause::Reason> currentPause;

class ThreadPool {
public:
    /// Drops what nobody has begun, unless a worker waits for some of it, and waits for the rest.
    void End() {
        isPoolEnding = true;
        std::unique_lock guard(lock);
        isEnding = true;
        wake.notify_all();
        auto haveAllEnded = [this] { return workers.empty(); };
        auto isHopeless = [this] { return workers.size() == atTasks + atDisks && !DiskWork::IsWorthWaiting(atTasks > 0); };
        while (!ended.wait_for(guard, std::chrono::milliseconds(20), haveAllEnded) && !isHopeless()) {
        }
        // Who still waits for a disk may wake at any time, and would find the static objects gone.
        if (!haveAllEnded()) on_exit(EndAtOnce, nullptr);
        auto last = std::move(lastEnded);
        guard.unlock();
        if (last.joinable()) last.join();
    }

    void Post(std::function<void()> function) {
        std::lock_guard guard(lock);
        queue.push_back(std::move(function));
        bool isNeeded = !isEnding || atTasks > 0;
        if (!isNeeded || BeginNext()) return;
        function = std::move(queue.back());  // freed without the lock
        queue.pop_back();
        FailForWantOfThreads();
    }

    /// What a worker waits for now. None lets it go on, as soon as there is room.
    void ChangePause(std::optional<WorkerPause::Reason> former, std::optional<WorkerPause::Reason> present) {
        std::unique_lock guard(lock);
        Count(former, -1);
        if (!present) return GoOn(guard);
        Count(present, 1);
        if (BeginNext()) return;
        Count(present, -1);
        Count(former, 1);
        FailForWantOfThreads();
    }

    void WaitUntilIdle() {
        std::unique_lock guard(lock);
        idle.wait(guard, [this] { return queue.empty() && runningCount == 0; });
    }

private:
    static void EndAtOnce(int status, void*) {
        std::fflush(nullptr);
        std::_Exit(status);
    }
    [[noreturn]] static void FailForWantOfThreads() {
        throw InvalidOperationException(u"The system gives the program no more threads.");
    }

    void Count(std::optional<WorkerPause::Reason> reason, int change) {
        if (reason) (*reason == WorkerPause::Reason::Task ? atTasks : atDisks) += change;
    }
    /// Those who compute, and those who want to go on with it. Beyond a few dozen, nobody takes the place of who waits for a
    /// disk.
    size_t BusyCount() const { return runningCount - atTasks - std::min(atDisks, MostAtDisks); }
    size_t FreeCount() const { return mostBusy - std::min(BusyCount(), mostBusy); }

    /// Finds somebody for what stands in the queue, if there is room. Answers false if nobody will ever come to it.
    bool BeginNext() {
        wake.notify_one();
        bool isAnyoneFree = std::min(queue.size(), FreeCount()) <= idleCount;
        return isAnyoneFree || AddWorker() || workers.size() > atTasks;
    }

    void GoOn(std::unique_lock<std::mutex>& guard) {
        // Those who compute may need a lock that this one holds: when nothing moves, one more goes on.
        constexpr auto LongestRest = std::chrono::seconds(1);
        ++returningCount;
        while (BusyCount() - returningCount >= mostBusy && std::chrono::steady_clock::now() < lastMove + LongestRest)
            room.wait_until(guard, lastMove + LongestRest);
        --returningCount;
        NoteMove();
    }

    bool AddWorker() {
        auto worker = workers.emplace(workers.end());
        try {
            *worker = std::thread([this, worker] { Work(worker); });
        } catch (const std::system_error&) {
            workers.erase(worker);
            return false;
        }
        ++idleCount;
        return true;
    }

    void Work(std::list<std::thread>::iterator self) {
        isWorker = true;
        std::unique_lock guard(lock);
        while (true) {
            wake.wait(guard, [this] { return isEnding || (!queue.empty() && FreeCount() > 0); });
            --idleCount;
            bool isQueueNeeded = atTasks > 0;
            if (isEnding && (queue.empty() || !isQueueNeeded)) break;
            auto function = std::move(queue.front());
            queue.pop_front();
            ++runningCount;
            guard.unlock();
            try {
                function();
            } catch (...) {
                Log(u"Background work", std::current_exception());
            }
            function = nullptr;
            guard.lock();
            --runningCount;
            NoteMove();
            idle.notify_all();
            // More than that were only needed while others waited.
            if (idleCount >= mostBusy) break;
            ++idleCount;
        }
        wake.notify_one();
        // Each joins the one that ended before it, so that only the last is left to do.
        auto former = std::exchange(lastEnded, std::move(*self));
        workers.erase(self);
        ended.notify_all();
        guard.unlock();
        if (former.joinable()) former.join();
    }

    void NoteMove() {
        lastMove = std::chrono::steady_clock::now();
        if (returningCount > 0) room.notify_all();
    }

    static constexpr size_t MostAtDisks = 64;

    std::mutex lock;
    std::condition_variable wake;
    std::condition_variable room;
    std::condition_variable idle;
    std::condition_variable ended;
    // Never freed: at the end of the process, what nobody has run may hold things that need others that are gone.
    std::deque<std::function<void()>>& queue = *new std::deque<std::function<void()>>;
    bool isEnding = false;
    const size_t mostBusy = std::clamp(std::thread::hardware_concurrency(), 2u, 8u);
    std::list<std::thread> workers;
    std::thread lastEnded;
    size_t idleCount = 0;
    size_t runningCount = 0;    // also those who pause
    size_t atTasks = 0;         // who pause because they wait for a task
    size_t atDisks = 0;         // and for a disk
    size_t returningCount = 0;  // who have paused, and wait for room
    std::chrono::steady_clock::time_point lastMove;
};

ThreadPool& SharedPool() {
    static auto& pool = *new ThreadPool;
    return pool;
}

/// Workers read static objects, such as tables, and some came to be later than the pool. What belongs to the main thread
/// itself ends before all of them.
bool EndPoolWithThisThread() {
    struct Guard {
        ~Guard() { SharedPool().End(); }
    };
    thread_local const Guard guard;
    return true;
}
[[maybe_unused]] const bool endsWithMainThread = EndPoolWithThisThread();

}  // namespace

WorkerPause::WorkerPause(Reason reason) : former(currentPause) {
    if (isWorker) SharedPool().ChangePause(former, reason);
    currentPause = reason;
}

WorkerPause::~WorkerPause() {
    if (isWorker) SharedPool().ChangePause(currentPause, former);
    currentPause = former;
}

void PostToThreadPool(std::function<void()> function) {
    SharedPool().Post(std::move(function));
}

void WaitForThreadPool() {
    SharedPool().WaitUntilIdle();
}

bool IsThreadPoolEnding() {
    return isPoolEnding;
}

}  // namespace veltramond::base
