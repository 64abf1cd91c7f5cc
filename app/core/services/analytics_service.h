#pragma once

#include "app/core/services/report_queue.h"
#include "veltramond/base/event.h"

#include <exception>
#include <string_view>

namespace veltramond::platform {
class Window;
}

namespace veltramond::app {

class GeneralOptions;

/// Notes how the program is used and what fails in it, as long as the user lets it. Nothing of it leaves this machine unless
/// the settings name a server. None of these operations fails.
class AnalyticsService {
public:
    /// Both outlive this.
    AnalyticsService(GeneralOptions& options, platform::Window& window, const std::filesystem::path& stateFolder);

    bool IsEnabled() const;

    /// The settings are there, and the user can work.
    void NotifyAppStartingCore();
    /// The program ends, or may end at any time from now on.
    base::Task<> NotifyAppSuspendingCore();

    void NotifyException(const std::exception_ptr& exception, std::u16string message = {});
    /// Failures of the disk on which the settings lie are only counted, under the key.
    void NotifyExceptionIfNotCommon(const std::exception_ptr& exception, std::u16string message, std::u16string_view key);
    void NotifyExceptionIncremented(const std::exception_ptr& exception, std::u16string_view key = {});
    /// One that nobody has caught.
    void NotifyAppUnhandledExceptionCore(const std::exception_ptr& exception, std::u16string detailedMessage);

    /// Only the 10th, the 100th and so on.
    void NotifyUsageStatisticIncremented(std::u16string_view tag, std::u16string_view category, int count,
                                         std::u16string_view name);
    void NotifyUriVisited(std::u16string_view uri);
    void NotifyPageVisitedCore(std::u16string_view pageName);
    /// Also when the user has just switched everything off.
    void NotifyAnalyticsOptInToggle(bool newValue);

    /// All reports go into a file besides: "reports/reports.log" of the program's state. Answers where that is.
    std::filesystem::path StartLogging();

private:
    void NotifyEventCore(std::u16string_view tag, std::u16string_view category, std::u16string_view name, int count = 0,
                         bool isForced = false);
    void Submit(Report report);
    base::Task<> ProcessQueueAsync();
    Report::Values DescribeEnvironment() const;

    GeneralOptions& options;
    platform::Window& window;
    std::filesystem::path folder;
    std::shared_ptr<ReportQueue> queue;
    bool isSenderKnown = false;
    base::Subscription optionsChanged;
};

}  // namespace veltramond::app
