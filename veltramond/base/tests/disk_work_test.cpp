#include "veltramond/base/disk_work.h"

#include <cstdlib>
#include <gtest/gtest.h>
#include <unistd.h>
#include <vector>

using namespace veltramond::base;

namespace {

/// A disk that answers when it is told to.
struct SleepingDisk {
    ~SleepingDisk() { Wake(); }
    void Wake() {
        if (!std::exchange(isAwake, true)) answer.SetResult();
    }
    Task<int> Ask(std::filesystem::path path) const {
        return AskDisk(std::move(path), [answer = answer] {
            // Not as a task: a thread in the kernel tells nobody that it waits.
            while (!answer.Result().IsCompleted()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            return 1;
        });
    }

    TaskSource<> answer;
    bool isAwake = false;
};

}  // namespace

TEST(DiskWork, HoldsNoWorkerThatOthersNeed) {
    SleepingDisk disk;
    std::vector<Task<int>> questions;
    for (int i = 0; i < 30; ++i) questions.push_back(disk.Ask("/share/file"));
    EXPECT_EQ(RunOnThreadPool([] { return 7; }).Wait(), 7);
    disk.Wake();
    for (const auto& question : questions) EXPECT_EQ(question.Wait(), 1);
}

TEST(DiskWork, IsWaitedForAsLongAsTheDiskAnswers) {
    SleepingDisk disk;
    auto question = disk.Ask("/share/folder/file");
    TaskSource<> other;
    auto otherAnswer = EndsUnlessStuck(other.Result(), {"/share/folder2"});
    EXPECT_FALSE(EndsUnlessStuck(question, {"/home", "/share/folder"}).Wait());
    EXPECT_FALSE(otherAnswer.IsCompleted());
    other.SetResult();
    EXPECT_TRUE(otherAnswer.Wait());
    disk.Wake();
    EXPECT_TRUE(EndsUnlessStuck(question, {"/share/folder"}).Wait());
}

TEST(DiskWorkDeathTest, KeepsNoProcessThatEnds) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    auto end = [] {
        TaskSource<> start;
        auto question = AskDisk("/share/file", [start] {
            start.SetResult();
            pause();
        });
        // Another worker needs what never comes.
        PostToThreadPool([question] { question.Wait(); });
        start.Result().Wait();
        std::exit(3);
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(3), "");
}
