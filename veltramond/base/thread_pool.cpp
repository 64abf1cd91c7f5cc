#include "veltramond/base/thread_pool.h"

#include "veltramond/base/disk_work.h"
#include "veltramond/base/log.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <cstdio>
#include <cstdlib>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace veltramond::base {
namespace {

std::atomic<bool> isPoolEnding = false;
thread_local bool isWorker = false;

class ThreadPool {
public:
    /// Drops what nobody has begun, unless a worker waits for some of it, and waits for the rest.
    void End() {
        isPoolEnding = true;
        std::unique_lock guard(lock);
        isEnding = true;
        wake.notify_all();
        auto haveAllEnded = [this] { return workerCount == 0; };
        auto isHopeless = [this] { return workerCount == PauseCount() && DiskWork::IsEachStuck(); };
        while (!ended.wait_for(guard, std::chrono::milliseconds(20), haveAllEnded) && !isHopeless()) {
        }
        bool isWhole = haveAllEnded();
        guard.unlock();
        for (auto& worker : workers) isWhole ? worker.join() : worker.detach();
        // Who still waits for a disk may wake at any time, and would find the static objects gone.
        if (!isWhole) on_exit(EndAtOnce, nullptr);
    }

    void Post(std::function<void()> function) {
        {
            std::lock_guard guard(lock);
            queue.push_back(std::move(function));
            if (!isEnding) AddWorkerIfNeeded();
        }
        wake.notify_one();
    }

    void Pause(WorkerPause::Reason reason) {
        std::lock_guard guard(lock);
        ++pauses[static_cast<size_t>(reason)];
        AddWorkerIfNeeded();
    }
    void Resume(WorkerPause::Reason reason) {
        std::lock_guard guard(lock);
        --pauses[static_cast<size_t>(reason)];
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

    size_t PauseCount() const { return pauses[0] + pauses[1]; }

    void AddWorkerIfNeeded() {
        bool isAnyoneFree = queue.size() <= idleCount;
        if (isAnyoneFree || workerCount - PauseCount() >= mostWorkers) return;
        workers.emplace_back([this] { Work(); });
        ++workerCount;
    }

    void Work() {
        isWorker = true;
        std::unique_lock guard(lock);
        while (true) {
            ++idleCount;
            wake.wait(guard, [this] { return isEnding || !queue.empty(); });
            --idleCount;
            bool isQueueNeeded = pauses[static_cast<size_t>(WorkerPause::Reason::Task)] > 0;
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
            idle.notify_all();
        }
        --workerCount;
        ended.notify_all();
    }

    std::mutex lock;
    std::condition_variable wake;
    std::condition_variable idle;
    std::condition_variable ended;
    int runningCount = 0;
    // Never freed: at the end of the process, what nobody has run may hold things that need others that are gone.
    std::deque<std::function<void()>>& queue = *new std::deque<std::function<void()>>;
    bool isEnding = false;
    const size_t mostWorkers = std::clamp(std::thread::hardware_concurrency(), 2u, 8u);
    size_t idleCount = 0;
    size_t pauses[2] = {};   // by their reason
    size_t workerCount = 0;  // without those that have come to their end
    std::vector<std::thread> workers;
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

WorkerPause::WorkerPause(Reason reason) : reason(reason) {
    if (isWorker) SharedPool().Pause(reason);
}

WorkerPause::~WorkerPause() {
    if (isWorker) SharedPool().Resume(reason);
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
