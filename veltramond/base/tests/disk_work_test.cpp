/*
 * Checks that a disk which doesn't answer holds up only those who need it. Questions to a sleeping
 * disk pile up while the thread pool and other disks go on, and EndsUnlessStuck gives up on them
 * but not on others. The sleep is a closure that polls a TaskSource until the test sets it. The
 * death tests call std::exit while the pool still works: a stuck write can be left behind, other
 * work must finish first.
 */
#include "veltramond/base/disk_work.h"

#include <atomic>
#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <iterator>
#include <thread>
#include <unistd.h>
#include <vector>

using namespace veltramond::base;

namespace {

/// A disk that answers when it is told to.
struct SleepingDisk {
    // Without this, a test that ends early would leave workers polling for good.
    ~SleepingDisk() { Wake(); }
    void Wake() {
        // Wake runs again in the destructor, and the exchange lets only the first call set the
        // result.
        if (!std::exchange(isAwake, true)) answer.SetResult();
    }
    Task<int> Ask(std::filesystem::path path) const {
        // Captures a copy of the source and not this, as a question may still run when the disk
        // object is gone.
        return AskDisk(std::move(path), [answer = answer] {
            // Not as a task: a thread in the kernel tells nobody that it waits.
            while (!answer.Result().IsCompleted()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            return 1;
        });
    }

    TaskSource<> answer;
    bool isAwake = false;
};

// Linux shows one entry here for each thread of the process.
std::ptrdiff_t CountThreads() {
    return std::distance(std::filesystem::directory_iterator("/proc/self/task"), {});
}

}  // namespace

TEST(DiskWork, HoldsFewWorkersAndNoneThatOthersNeed) {
    SleepingDisk disk;
    std::vector<Task<int>> questions;
    for (int i = 0; i < 3000; ++i)
        questions.push_back(disk.Ask("/share/" + std::to_string(i % 99) + "/" + std::to_string(i)));
    // Needs a free worker while 3000 questions wait.
    EXPECT_EQ(RunOnThreadPool([] { return 7; }).Wait(), 7);
    EXPECT_EQ(AskDisk("/proc/file", [] { return 8; }).Wait(), 8) << "on another disk";
    EXPECT_EQ(AskDisk("/home/file", [] { return 9; }).Wait(), 9) << "the share is behind a link";
    EXPECT_LT(CountThreads(), 50);
    // Question 1000 went to folder 1000 % 99 = 10. It counts as stuck though it may not have
    // begun.
    EXPECT_FALSE(EndsUnlessStuck(questions[1000], {"/share/10/1000"}).Wait()) << "in line behind the others";
    disk.Wake();
    for (const auto& question : questions) EXPECT_EQ(question.Wait(), 1);
    // The loop below has no time limit, so spare workers that stay would show as a hang.
    WaitForThreadPool();
    while (CountThreads() > 12) std::this_thread::yield();
}

TEST(DiskWork, LetsFewTasksComputeWhenADiskWakes) {
    TaskSource<> waking;
    std::atomic<int> busyCount = 0, mostBusy = 0;
    std::vector<Task<>> tasks;
    for (int i = 0; i < 60; ++i) {
        tasks.push_back(RunOnThreadPool([&] {
            {
                DiskWork work("/share/file");
                while (!waking.Result().IsCompleted()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            }
            // Counted after the DiskWork has ended. All 60 tasks wake at once, so they must be let
            // back to computing a few at a time.
            int present = ++busyCount;
            // Raises mostBusy to the highest count seen. A failed exchange reloads most, and the
            // loop ends once another thread has stored as much.
            for (int most = mostBusy; most < present && !mostBusy.compare_exchange_weak(most, present);) {
            }
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            --busyCount;
        }));
    }
    waking.SetResult();
    for (const auto& task : tasks) task.Wait();
    EXPECT_LE(mostBusy, 8);
}

TEST(DiskWork, IsWaitedForAsLongAsTheDiskAnswers) {
    SleepingDisk disk;
    auto question = disk.Ask("/share/folder/file");
    TaskSource<> other;
    // folder2 is on the same disk but doesn't hold the file asked for, so this wait goes on until
    // its task ends.
    auto otherAnswer = EndsUnlessStuck(other.Result(), {"/share/folder2"});
    EXPECT_FALSE(EndsUnlessStuck(question, {"/home", "/share/folder"}).Wait());
    EXPECT_FALSE(otherAnswer.IsCompleted());
    other.SetResult();
    EXPECT_TRUE(otherAnswer.Wait());
    disk.Wake();
    EXPECT_TRUE(EndsUnlessStuck(question, {"/share/folder"}).Wait());
}

TEST(DiskWorkDeathTest, KeepsNoProcessThatIsLeft) {
    // This style starts the program anew for the test. A mere fork would copy none of the pool's
    // threads.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    auto end = [] {
        TaskSource<> start;
        auto question = AskDisk("/share/file", [start] {
            DiskWork writing("/share/file", DiskWork::Kind::Write);
            // Set only after the write is registered, so that Writes can list it when the main
            // thread goes on.
            start.SetResult();
            pause();
        });
        // Another worker needs what never comes.
        PostToThreadPool([question] { question.Wait(); });
        start.Result().Wait();
        // AskDisk names the same path, yet it must be listed just once, as a write.
        if (DiskWork::Writes() == std::vector<std::filesystem::path>{"/share/file"}) DiskWork::LeaveStuckWrites();
        std::exit(3);
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(3), "");
}

TEST(DiskWorkDeathTest, IsFinishedBeforeTheProcessEnds) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    auto writeSlowly = [] {
        TaskSource<> start;
        PostToThreadPool([start] {
            DiskWork writing("/stick/file", DiskWork::Kind::Write);
            start.SetResult();
            // The text comes long after exit was called, so finding it in the output proves that
            // exit waited.
            std::this_thread::sleep_for(std::chrono::milliseconds(1500));
            std::fputs("written", stderr);
        });
        start.Result().Wait();
        std::exit(0);
    };
    EXPECT_EXIT(writeSlowly(), testing::ExitedWithCode(0), "written");
    auto waitForAnotherThread = [] {
        TaskSource<> start, answer;
        PostToThreadPool([start, answer] {
            start.SetResult();
            answer.Result().Wait();
            std::fputs("finished", stderr);
        });
        start.Result().Wait();
        // The answer comes from outside the pool while exit is already waiting, so a pool task
        // that itself waits must not be given up. Detached, since destroying a joinable thread
        // would terminate the process.
        std::thread([answer] {
            std::this_thread::sleep_for(std::chrono::milliseconds(200));
            answer.SetResult();
        }).detach();
        std::exit(0);
    };
    EXPECT_EXIT(waitForAnotherThread(), testing::ExitedWithCode(0), "finished");
}
