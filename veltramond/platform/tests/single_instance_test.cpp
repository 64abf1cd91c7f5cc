/*
 * Plays both sides of a hand-over in one process: a thread acts as the second start while the
 * test's own thread runs the desktop loop. Each Started handler quits that loop, so Run returns
 * once a start has arrived and the results can be checked. XDG_RUNTIME_DIR has to point at the
 * private folder before the first claim, because both sides must look in the same place.
 */
#include "veltramond/platform/native/single_instance.h"

#include "veltramond/platform/native/desktop.h"

#include <atomic>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace veltramond::platform {
namespace {

TEST(SingleInstance, TakesWhatASecondStartWasGiven) {
    std::string folder = (std::filesystem::temp_directory_path() / ("single-" + std::to_string(getpid()))).string();
    std::filesystem::create_directory(folder);
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
    setenv("XDG_RUNTIME_DIR", folder.c_str(), 1);

    // The blank, the empty argument and the 100,000 characters show that neither the borders
    // between arguments nor their lengths get lost on the way.
    SingleInstance::Start given{.folder = "/some/where", .arguments = {"a b", "", "--goto=3", std::string(100'000, 'x')}};
    auto first = SingleInstance::Claim("test", {});
    ASSERT_TRUE(first);
    SingleInstance::Start taken;
    std::string activationToken;
    setenv("XDG_ACTIVATION_TOKEN", "from the launcher", 1);
    auto started = first->Started().Subscribe([&](auto&, const SingleInstance::Start& start) {
        taken = start;
        // Copied inside the handler, since the variable is no longer set when the loop has ended.
        activationToken = getenv("XDG_ACTIVATION_TOKEN");
        Desktop::Quit();
    });
    bool isSecond = false;
    std::thread second([&] { isSecond = SingleInstance::Claim("test", given) == nullptr; });
    Desktop::Run();
    second.join();
    EXPECT_TRUE(isSecond);
    EXPECT_EQ(taken.folder, given.folder);
    EXPECT_EQ(taken.arguments, given.arguments);
    EXPECT_EQ(activationToken, "from the launcher");
    EXPECT_FALSE(getenv("XDG_ACTIVATION_TOKEN")) << "it is good for one window, once";

    // Who waits learns when nobody has the caller any more.
    std::shared_ptr<const void> caller;
    // The new handler keeps start.caller, and this reference is what holds HandOverAndWait back in
    // the other thread until it is dropped.
    started = first->Started().Subscribe([&](auto&, const SingleInstance::Start& start) {
        caller = start.caller;
        Desktop::Quit();
    });
    std::atomic<bool> isDone = false;
    std::thread waiting([&] { isDone = SingleInstance::HandOverAndWait("test", given); });
    Desktop::Run();
    // Gives the waiting thread time to return too early, which isDone would then show.
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    EXPECT_FALSE(isDone);
    caller = nullptr;
    waiting.join();
    EXPECT_TRUE(isDone);

    // Without a folder of the desktop's, or with another user's, they meet in one of their own.
    for (const char* missing : {"", "/nowhere/at/all", "/usr"}) {
        setenv("XDG_RUNTIME_DIR", missing, 1);
        EXPECT_TRUE(SingleInstance::Claim("test-alone", {})) << missing;
    }
    setenv("XDG_RUNTIME_DIR", folder.c_str(), 1);

    // A process that was killed leaves its names behind, and no lock.
    first.reset();
    // The name can be claimed again only because the first instance was released above; while it
    // lived, the same claim gave null.
    EXPECT_TRUE(SingleInstance::Claim("test", given));
    std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace veltramond::platform
