/*
 * Checks coroutine tasks, the schedulers that resume them and the thread pool that runs work for
 * them. A task awaits a TaskSource or pool work, and its continuation goes to the scheduler that
 * was current when it began to wait. Small coroutines write to a log and hold a shared pointer,
 * which shows how far they got and when their frames are freed. Tests that exit the process or
 * starve it of threads run in a child process and report through its exit code.
 */
#include "veltramond/base/task.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/log.h"
#include "veltramond/base/thread_pool.h"

#include <atomic>
#include <cstdlib>
#include <deque>
#include <gtest/gtest.h>
#include <string>
#include <thread>

using namespace veltramond::base;

namespace {

// Holds posted functions until the test calls Run, so that the moment before a continuation can be
// examined.
class QueueScheduler : public Scheduler {
public:
    void Post(std::function<void()> function) override {
        std::lock_guard guard(lock);
        queue.push_back(std::move(function));
    }
    void Run() {
        std::unique_lock guard(lock);
        while (!queue.empty()) {
            auto function = std::move(queue.front());
            queue.pop_front();
            // The function runs without the lock, because it may post again and the mutex is not
            // recursive.
            guard.unlock();
            function();
            guard.lock();
        }
    }

private:
    std::mutex lock;
    std::deque<std::function<void()>> queue;
};

Task<int> AddOne(Task<int> number) {
    co_return co_await number + 1;
}

// The log is taken by reference and must outlive the task. The shared pointer is taken by value,
// so it lives as long as the coroutine's frame.
Task<> Append(std::string& log, Task<int> number, std::shared_ptr<int> held) {
    log += "start ";
    log += std::to_string(co_await number + *held);
}

}  // namespace

TEST(Task, GoesOnWhereItWasAwaited) {
    auto scheduler = std::make_shared<QueueScheduler>();
    Scheduler::Scope scope(scheduler);
    std::string log;
    TaskSource<int> source;
    auto task = Append(log, AddOne(source.Result()), std::make_shared<int>(10));
    EXPECT_EQ(log, "start ");

    // The copy in the thread shares its result with the original. Joining ensures that the result
    // is set before the log is looked at; the log must not have grown, since the continuation
    // waits in the queue.
    std::thread([source] { source.SetResult(1); }).join();
    EXPECT_EQ(log, "start ");
    scheduler->Run();
    // AddOne makes 2 of 1, and the held 10 brings it to 12.
    EXPECT_EQ(log, "start 12");
    EXPECT_TRUE(task.IsCompleted());
}

TEST(Task, ContinuesAtOnceWhenTheResultIsThere) {
    auto scheduler = std::make_shared<QueueScheduler>();
    Scheduler::Scope scope(scheduler);
    std::string log;
    // Run is never called here, so the full log proves that nothing went through the queue.
    Append(log, CompletedTask(1), std::make_shared<int>(1)).Forget();
    EXPECT_EQ(log, "start 2");
}

TEST(Task, FailuresReachTheAwaiterOrTheLog) {
    std::u16string logged;
    LogListener listener([&](const std::u16string& line) { logged += line; });
    auto failing = [] { return RunOnThreadPool([]() -> int { throw InvalidOperationException(u"broken"); }); };
    EXPECT_THROW(AddOne(failing()).Wait(), InvalidOperationException);
    // The exception reached a caller through Wait, so it must not be logged as well.
    EXPECT_EQ(logged, u"");
    {
        // Nobody asks for this failure, so it must be in the log once the source is gone at the
        // end of the block.
        TaskSource<> forgotten;
        forgotten.SetException(std::make_exception_ptr(InvalidOperationException(u"lost")));
    }
    EXPECT_NE(logged.find(u"lost"), logged.npos);
}

TEST(TaskDeathTest, WorkersEndBeforeStaticObjects) {
    // This style starts the test program afresh instead of only forking it, so threads from
    // earlier tests do not matter.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // Its destructor is trivial, so a worker may still read it while static objects are being
    // destroyed.
    static std::atomic<bool> isTableGone = false;
    auto endWhileWorkerReads = [] {
        TaskSource<> start;
        PostToThreadPool([start] {
            start.SetResult();
            for (int i = 0; i < 100; ++i) {
                if (isTableGone) std::_Exit(1);
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
            }
        });
        start.Result().Wait();
        // Made only after the pool is running, so at exit it is destroyed before static objects
        // that were complete by then. A worker that is still looping at that point would see the
        // flag and end with code 1.
        static const struct Table {
            ~Table() { isTableGone = true; }
        } table;
        std::exit(0);
    };
    EXPECT_EXIT(endWhileWorkerReads(), testing::ExitedWithCode(0), "");
}

TEST(Task, WorkersMayWaitForWorkThatIsQueued) {
    // More than there are workers at a time, each with one more to wait for
    std::vector<Task<int>> outer;
    for (int number = 0; number < 20; ++number)
        outer.push_back(RunOnThreadPool([number] { return RunOnThreadPool([number] { return number; }).Wait(); }));
    // 0 + 1 + ... + 19 is 190.
    int sum = 0;
    for (const auto& task : outer) sum += task.Wait();
    EXPECT_EQ(sum, 190);
}

TEST(TaskDeathTest, WorkersMayWaitWhileTheProcessEnds) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    auto end = [] {
        TaskSource<> start;
        PostToThreadPool([start] {
            start.SetResult();
            while (!IsThreadPoolEnding()) std::this_thread::yield();
            // Each time another worker may have to be found.
            for (int count = 0; count < 30; ++count) RunOnThreadPool([] {}).Wait();
        });
        // Makes sure that a worker is busy before the exit begins.
        start.Result().Wait();
        std::exit(0);
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(0), "");
}

/// While this lives, the system gives the process no more threads: no stack is as large as they would have.
struct ThreadShortage {
    ThreadShortage() {
        pthread_getattr_default_np(&usual);
        pthread_attr_t huge = usual;
        // 2^50 bytes is eight times the 2^47 that a 64-bit Linux process commonly has for
        // addresses, so creating a thread with this default fails.
        pthread_attr_setstacksize(&huge, size_t{1} << 50);
        pthread_setattr_default_np(&huge);
    }
    ~ThreadShortage() { pthread_setattr_default_np(&usual); }
    pthread_attr_t usual;
};

TEST(TaskDeathTest, WhatCanHaveNoThreadFails) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    auto run = [] {
        // Held in an optional so that the shortage can be ended halfway through.
        auto shortage = std::make_optional<ThreadShortage>();
        EXPECT_THROW(RunOnThreadPool([] {}).Wait(), InvalidOperationException);
        shortage.reset();
        // This worker exists before the shortage starts inside it. The inner work can get no
        // second worker, so waiting for it has to fail rather than block for ever.
        RunOnThreadPool([] {
            ThreadShortage inWorker;
            auto queued = RunOnThreadPool([] {});
            EXPECT_THROW(queued.Wait(), InvalidOperationException) << "waits for work that only this worker could do";
        }).Wait();
        EXPECT_EQ(RunOnThreadPool([] { return 7; }).Wait(), 7);
        // Failed expectations in the child process are unknown to its parent, so the exit code
        // carries them.
        std::exit(testing::Test::HasFailure());
    };
    EXPECT_EXIT(run(), testing::ExitedWithCode(0), "");
}

TEST(Task, WhatItsSchedulerDropsIsFreedThere) {
    struct EndedQueue : Scheduler {
        void Post(std::function<void()> function) override {
            // Destroys the continuation on another thread without running it, as a queue that has
            // ended might.
            std::thread([&] { function = nullptr; }).join();
            isFreed = held.expired();
        }
        std::weak_ptr<int> held;
        bool isFreed = false;
    };
    auto scheduler = std::make_shared<EndedQueue>();
    Scheduler::Scope scope(scheduler);
    std::string log;
    TaskSource<int> source;
    auto value = std::make_shared<int>(1);
    scheduler->held = value;
    // Moving the pointer leaves the coroutine as its only owner; a copy kept here would stop it
    // from ever expiring.
    Append(log, source.Result(), std::move(value)).Forget();
    source.SetResult(1);
    EXPECT_TRUE(scheduler->isFreed);
    EXPECT_EQ(log, "start ");
}

TEST(Task, WhatIsNeverResumedIsFreed) {
    std::string log;
    std::weak_ptr<int> held;
    {
        TaskSource<int> source;
        auto value = std::make_shared<int>(1);
        held = value;
        Append(log, source.Result(), std::move(value)).Forget();
        // Forget alone must not free the coroutine, as the source could still resume it.
        EXPECT_FALSE(held.expired());
    }
    EXPECT_TRUE(held.expired());
}
