#include "veltramond/base/task.h"

#include "veltramond/base/log.h"
#include "veltramond/base/object.h"
#include "veltramond/base/thread_pool.h"

#include <algorithm>
#include <atomic>
#include <deque>
#include <thread>

namespace veltramond::base {
namespace {

thread_local std::shared_ptr<Scheduler> currentScheduler;
std::atomic<bool> isPoolEnding = false;

class ThreadPool {
public:
    /// Drops what nobody has begun, unless a worker waits for some of it, and waits for the rest.
    void End() {
        isPoolEnding = true;
        std::unique_lock guard(lock);
        isEnding = true;
        wake.notify_all();
        // Their number may still grow.
        for (size_t index = 0; index < workers.size(); ++index) {
            std::thread worker = std::move(workers[index]);
            guard.unlock();
            worker.join();
            guard.lock();
        }
    }

    void Post(std::function<void()> function) {
        {
            std::lock_guard guard(lock);
            queue.push_back(std::move(function));
            if (!isEnding) AddWorkerIfNeeded();
        }
        wake.notify_one();
    }

    /// While a worker waits, another one takes its place: what it waits for may stand in the queue.
    class Wait {
    public:
        explicit Wait(ThreadPool* pool) : pool(pool) {
            if (!pool) return;
            std::lock_guard guard(pool->lock);
            ++pool->waitingCount;
            pool->AddWorkerIfNeeded();
        }
        ~Wait() {
            if (!pool) return;
            std::lock_guard guard(pool->lock);
            --pool->waitingCount;
        }
        Wait(const Wait&) = delete;

    private:
        ThreadPool* pool;
    };
    /// The pool that this thread works for, or null.
    static thread_local ThreadPool* current;

    void WaitUntilIdle() {
        std::unique_lock guard(lock);
        idle.wait(guard, [this] { return queue.empty() && runningCount == 0; });
    }

private:
    void AddWorkerIfNeeded() {
        bool isAnyoneFree = queue.size() <= idleCount;
        if (isAnyoneFree || workerCount - waitingCount >= mostWorkers) return;
        workers.emplace_back([this] { Work(); });
        ++workerCount;
    }

    void Work() {
        current = this;
        std::unique_lock guard(lock);
        while (true) {
            ++idleCount;
            wake.wait(guard, [this] { return isEnding || !queue.empty(); });
            --idleCount;
            if (isEnding && (queue.empty() || waitingCount == 0)) break;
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
    }

    std::mutex lock;
    std::condition_variable wake;
    std::condition_variable idle;
    int runningCount = 0;
    // Never freed: at the end of the process, what nobody has run may hold things that need others that are gone.
    std::deque<std::function<void()>>& queue = *new std::deque<std::function<void()>>;
    bool isEnding = false;
    const size_t mostWorkers = std::clamp(std::thread::hardware_concurrency(), 2u, 8u);
    size_t idleCount = 0;
    size_t waitingCount = 0;
    size_t workerCount = 0;  // without those that have come to their end
    std::vector<std::thread> workers;
};
thread_local ThreadPool* ThreadPool::current = nullptr;

}  // namespace

std::shared_ptr<Scheduler> Scheduler::Current() {
    return currentScheduler;
}

void ReleaseLater(Ref<const void> object) {
    if (currentScheduler && object) currentScheduler->ReleaseLater(std::move(object));
}

Scheduler::Scope::Scope(std::shared_ptr<Scheduler> scheduler)
    : former(std::exchange(currentScheduler, std::move(scheduler))) {}

Scheduler::Scope::~Scope() {
    currentScheduler = std::move(former);
}

SuspendedCoroutine::~SuspendedCoroutine() {
    if (coroutine) coroutine.destroy();
}

void SuspendedCoroutine::Resume(std::shared_ptr<SuspendedCoroutine> self) {
    auto scheduler = self->scheduler;
    // Only the queue holds it from here on. When nobody runs that any more, its thread frees the coroutine and not this one.
    auto waiting = std::make_shared<SuspendedCoroutine>(std::exchange(self->coroutine, nullptr));
    auto run = [waiting = std::move(waiting)] { std::exchange(waiting->coroutine, nullptr).resume(); };
    if (scheduler) {
        scheduler->Post(std::move(run));
    } else {
        run();
    }
}

TaskState::~TaskState() {
    if (failure && !wasObserved) Log(u"A task that nobody awaited failed", failure);
}

void TaskState::Complete(std::exception_ptr reason) {
    std::vector<std::function<void()>> waiting;
    {
        std::lock_guard guard(lock);
        failure = std::move(reason);
        isCompleted = true;
        waiting.swap(continuations);
        // Under the lock: whoever waits may free this object as soon as it sees the flag.
        completion.notify_all();
    }
    for (auto& continuation : waiting) continuation();
}

void TaskState::Abandon() {
    std::vector<std::function<void()>> waiting;
    std::lock_guard guard(lock);
    waiting.swap(continuations);
}

bool TaskState::IsCompleted() const {
    std::lock_guard guard(lock);
    return isCompleted;
}

bool TaskState::OnCompleted(std::function<void()> continuation) {
    std::lock_guard guard(lock);
    if (isCompleted) return false;
    continuations.push_back(std::move(continuation));
    return true;
}

void TaskState::Wait() const {
    if (IsCompleted()) return;
    ThreadPool::Wait wait(ThreadPool::current);
    std::unique_lock guard(lock);
    completion.wait(guard, [this] { return isCompleted; });
}

bool TaskState::Wait(std::chrono::steady_clock::duration timeout) const {
    if (IsCompleted()) return true;
    ThreadPool::Wait wait(ThreadPool::current);
    std::unique_lock guard(lock);
    return completion.wait_for(guard, timeout, [this] { return isCompleted; });
}

void TaskState::RethrowFailure() {
    std::unique_lock guard(lock);
    if (!failure) return;
    auto reason = failure;
    wasObserved = true;
    guard.unlock();
    std::rethrow_exception(reason);
}

Task<> CompletedTask() {
    TaskSource<> source;
    source.SetResult();
    return source.Result();
}

static ThreadPool& SharedPool() {
    static auto& pool = *new ThreadPool;
    return pool;
}

/// Workers read static objects, such as tables, and some came to be later than the pool. What belongs to the main thread
/// itself ends before all of them.
static bool EndPoolWithThisThread() {
    struct Guard {
        ~Guard() { SharedPool().End(); }
    };
    thread_local const Guard guard;
    return true;
}
[[maybe_unused]] static const bool endsWithMainThread = EndPoolWithThisThread();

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
