/*
 * Runs an analytics service on a headless window and a scratch folder and checks which reports it
 * leaves on disk. A test raises events through the Notify methods; Reports then suspends the
 * service, waits for it and reads a report file back. The service shares its options object with
 * the test, so settings changed between two events take effect at once. The last test puts a shell
 * script named curl on the search path to watch the sending without a network.
 */
#include "app/core/exception_extensions.h"
#include "app/core/models/options.h"
#include "app/core/services/analytics_service.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/platform/windows/headless_host.h"

#include <chrono>
#include <cstdlib>
#include <functional>
#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>

namespace veltramond::app {
namespace {

class AnalyticsTest : public testing::Test {
protected:
    // The members are built before this body runs, so the service is constructed while the folder
    // may not exist yet.
    AnalyticsTest() { std::filesystem::create_directories(folder); }
    ~AnalyticsTest() override { std::filesystem::remove_all(folder); }

    // Waits for the suspension first, since the file is read straight afterwards. A missing file
    // counts as empty, so "" also stands for nothing written at all.
    std::string Reports(const char* file = "queue.jsonl") {
        analytics.NotifyAppSuspendingCore().Wait();
        auto path = folder / "reports" / file;
        return std::filesystem::exists(path) ? base::ReadFile(path) : "";
    }
    // Fails for real to get the very exception that ReadFile throws. Null if the file could be
    // read after all.
    static std::exception_ptr FailureOf(const std::filesystem::path& missingFile) {
        try {
            base::ReadFile(missingFile);
        } catch (...) {
            return std::current_exception();
        }
        return nullptr;
    }

    // The process id keeps test processes that run side by side apart. Tests within one process
    // share the path, which is why the destructor empties it.
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / ("reports" + std::to_string(getpid()));
    platform::HeadlessHost host;
    base::Ref<GeneralOptions> options = base::Make<GeneralOptions>();
    // Must stay below the options, the host and the folder, because it is built from all three.
    AnalyticsService analytics{*options, host.Window(), folder};
};

TEST_F(AnalyticsTest, NotesOnlyWhatTheUserAllows) {
    options->SetAreAnalyticsEnabled(false);
    analytics.NotifyAppStartingCore();
    analytics.NotifyUriVisited(u"https://example.org/");
    analytics.NotifyException(std::make_exception_ptr(base::Exception(u"secret")));
    EXPECT_EQ(Reports(), "");
    // The switch itself is noted in both directions, even the one that ends the noting.
    options->SetAreAnalyticsEnabled(true);
    options->SetAreAnalyticsEnabled(false);
    auto reports = Reports();
    EXPECT_NE(reports.find("Analytics opt-in toggle: On"), reports.npos);
    EXPECT_NE(reports.find("Analytics opt-in toggle: Off"), reports.npos);
}

TEST_F(AnalyticsTest, CountsInPowersOfTen) {
    // Of the counts 1 to 100 two are to be reported, 10 and 100. The count 1 gives no report.
    for (int count = 1; count <= 100; ++count) {
        analytics.NotifyUsageStatisticIncremented(u"new", u"Documents created", count, u"Text");
    }
    auto reports = Reports();
    size_t found = 0;
    // Moves one character past each hit, else the search would find the same place forever.
    for (size_t place = 0; (place = reports.find("Documents created: Text", place)) != reports.npos; ++place) ++found;
    EXPECT_EQ(found, 2u);
    EXPECT_NE(reports.find("\"value\":10,"), reports.npos);
    EXPECT_NE(reports.find("\"value\":100,"), reports.npos);
}

TEST_F(AnalyticsTest, OnlyCountsWhatOftenHappensToFiles) {
    auto failure = FailureOf(folder / "missing");
    EXPECT_FALSE(IsLoggableFileAccessException(failure));
    EXPECT_TRUE(IsFileNotFoundException(failure));
    EXPECT_TRUE(IsLoggableFileAccessException(std::make_exception_ptr(base::Exception(u"x"))));
    analytics.NotifyExceptionIfNotCommon(failure, u"Error saving all settings.", u"SettingsService.SaveAll");
    EXPECT_NE(Reports().find("Exception: FileException: 0x00000002 (File not found) - SettingsService.SaveAll"),
              std::string::npos);
}

/// Reports leave the machine only with a server and a key, and are gone only when the server has them.
TEST_F(AnalyticsTest, SendsNothingUnlessAServerIsNamed) {
    auto programs = folder / "programs";
    std::filesystem::create_directories(programs);
    auto sent = folder / "sent";
    auto answer = folder / "reports" / "answer";
    // Copies its input to one file and then creates the other, so once the answer exists, the copy
    // is complete. It calls cat by its full path because PATH will hold nothing but this folder.
    base::WriteFileSafely(programs / "curl",
                          "#!/bin/sh\n/bin/cat > '" + sent.string() + "'\n: > '" + answer.string() + "'\n");
    std::filesystem::permissions(programs / "curl", std::filesystem::perms::owner_all);
    std::string formerPath = std::getenv("PATH");
    setenv("PATH", programs.c_str(), 1);
    // Polls up to 2000 times, a millisecond apart, and asks once more at the end.
    auto waitUntil = [](const std::function<bool()>& hasHappened) {
        for (int i = 0; i < 2000 && !hasHappened(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return hasHappened();
    };

    analytics.NotifyPageVisitedCore(u"Help");
    // The quote at the end of the address is there to see it escaped in what curl reads. With a
    // server but no key the report stays in the queue.
    options->SetReportServer(u"https://reports.example/\"");
    EXPECT_NE(Reports().find("Page: Help"), std::string::npos);
    EXPECT_FALSE(std::filesystem::exists(sent));

    options->SetReportKey(u"key");
    EXPECT_NE(Reports("sending.jsonl").find("Page: Help"), std::string::npos);
    ASSERT_TRUE(waitUntil([&] { return std::filesystem::exists(answer); }));
    auto settings = base::ReadFile(sent);
    EXPECT_NE(settings.find("url = \"https://reports.example/\\\"\"\n"), settings.npos) << settings;
    // The next parcel has none of what has arrived.
    EXPECT_TRUE(waitUntil([&] { return Reports("sending.jsonl").find("Page: Help") == std::string::npos; }));
    setenv("PATH", formerPath.c_str(), 1);
}

}  // namespace
}  // namespace veltramond::app
