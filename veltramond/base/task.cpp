/*
 * Carries a task's completion to whoever waits for it, by blocking or as a suspended coroutine.
 * Complete sets the result under the lock and then runs the continuations; for a coroutine these
 * call Resume, which posts it to the scheduler that was in force when it was suspended, or runs it
 * on the spot if there was none.
 */
#include "veltramond/base/task.h"

#include "veltramond/base/log.h"
#include "veltramond/base/object.h"
#include "veltramond/base/thread_pool.h"

namespace veltramond::base {

static thread_local std::shared_ptr<Scheduler> currentScheduler;

std::shared_ptr<Scheduler> Scheduler::Current() {
    return currentScheduler;
}

void ReleaseLater(Ref<const void> object) {
    if (currentScheduler && object) currentScheduler->ReleaseLater(std::move(object));
}

// Scopes may be nested: each restores the one before it, so they must end in reverse order on the
// thread that began them.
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
    // The handle is cleared before resuming, because a coroutine that runs to its end frees itself
    // and the destructor must not destroy it again.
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
    // Runs outside the lock, because a continuation may ask this same task for its result, which
    // takes the lock.
    for (auto& continuation : waiting) continuation();
}

void TaskState::Abandon() {
    // Declared before the guard and so destroyed after it: freeing the continuations can run
    // foreign destructors, which must not meet a held lock.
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
    WorkerPause pause(WorkerPause::Reason::Task);
    std::unique_lock guard(lock);
    completion.wait(guard, [this] { return isCompleted; });
}

bool TaskState::Wait(std::chrono::steady_clock::duration timeout) const {
    if (IsCompleted()) return true;
    WorkerPause pause(WorkerPause::Reason::Task);
    std::unique_lock guard(lock);
    return completion.wait_for(guard, timeout, [this] { return isCompleted; });
}

void TaskState::RethrowFailure() {
    std::unique_lock guard(lock);
    if (!failure) return;
    auto reason = failure;
    // Keeps the destructor from logging the failure. The failure itself stays, so a second waiter
    // gets it too.
    wasObserved = true;
    guard.unlock();
    std::rethrow_exception(reason);
}

Task<> CompletedTask() {
    TaskSource<> source;
    source.SetResult();
    return source.Result();
}

}  // namespace veltramond::base
