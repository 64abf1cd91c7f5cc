/*
 * Turns what happens in the program into reports and hands them to a shared ReportQueue. The
 * notifications check the user's option, apart from the opt-in toggle, fill in a Report and end in
 * Submit, which on its first call also tells the queue about the version and the machine. Usage
 * goes through NotifyEventCore; failures are either reported in full or, by
 * NotifyExceptionIncremented, turned into usage events that carry only a summary.
 * NotifyAppStartingCore also subscribes to the option, so a change of it is noted by itself only
 * after that call.
 */
#include "app/core/services/analytics_service.h"

#include "app/core/exception_extensions.h"
#include "app/core/models/options.h"
#include "veltramond/base/culture.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/windows/window.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cxxabi.h>
#include <fstream>
#include <sys/utsname.h>

namespace veltramond::app {
namespace {

constexpr std::u16string_view Unknown = u"Unknown";

// A file that is missing or cannot be read does not throw here: the stream fails quietly, the line
// stays empty and the answer is "Unknown".
std::u16string FirstLineOf(const char* file) {
    std::ifstream stream(file);
    std::string line;
    std::getline(stream, line);
    return line.empty() ? std::u16string(Unknown) : base::FromUtf8(line);
}

std::u16string Language() {
    const auto& name = base::Culture::Current().Name();
    return name.empty() ? std::u16string(Unknown) : std::u16string(name);
}

// Rethrows the exception to see its type, and goes one step inward as long as it is a
// base::Exception with an inner one. Each break leaves the loop, not just the handler, so the last
// exception reached is the answer. Null gives null.
std::exception_ptr Innermost(std::exception_ptr exception) {
    while (exception) {
        try {
            std::rethrow_exception(exception);
        } catch (const base::Exception& failure) {
            if (!failure.InnerException()) break;
            exception = failure.InnerException();
        } catch (...) {
            break;
        }
    }
    return exception;
}

// Demangles the type's name and keeps what follows the last colon: "veltramond::base::Exception"
// becomes "Exception". Without a colon, rfind gives npos, and npos + 1 is 0, so the whole name
// stays. The demangled text comes from malloc and is therefore freed by hand; free accepts null.
std::u16string TypeNameOf(const std::exception_ptr& exception) {
    const auto* type = exception.__cxa_exception_type();
    int status = 0;
    char* readable = type ? abi::__cxa_demangle(type->name(), nullptr, nullptr, &status) : nullptr;
    std::string name = readable ? readable : "unknown";
    std::free(readable);
    return base::FromUtf8(name.substr(name.rfind(':') + 1));
}

}  // namespace

// The queue is built from the member, not from the parameter, so folder has to stay declared
// before queue.
AnalyticsService::AnalyticsService(GeneralOptions& options, platform::Window& window,
                                   const std::filesystem::path& stateFolder)
    : options(options), window(window), folder(stateFolder / "reports"), queue(std::make_shared<ReportQueue>(folder)) {}

bool AnalyticsService::IsEnabled() const {
    return options.AreAnalyticsEnabled();
}

// Sizes are rounded to whole numbers, and a scale of 1.25 becomes "Scale125Percent". A square
// window counts as landscape.
Report::Values AnalyticsService::DescribeEnvironment() const {
    auto bounds = window.Bounds();
    auto number = [](double value) { return base::ToText(static_cast<int>(std::lround(value))); };
    utsname system{};
    uname(&system);
    return {{u"Language", Language()},
            {u"WindowSize", number(bounds.width) + u"x" + number(bounds.height)},
            {u"DisplayOrientation", bounds.width >= bounds.height ? u"Landscape" : u"Portrait"},
            {u"ResolutionScale", u"Scale" + number(window.Native().Scale() * 100) + u"Percent"},
            {u"OperatingSystem", base::FromUtf8(std::string(system.sysname) + " " + system.release)},
            {u"SystemManufacturer", FirstLineOf("/sys/class/dmi/id/sys_vendor")},
            {u"SystemProductName", FirstLineOf("/sys/class/dmi/id/product_name")}};
}

void AnalyticsService::Submit(Report report) {
    // Done with the first report and not in the constructor, so the window is described as it is
    // by then. The build number is padded to four digits: 57 becomes "0057" behind the version and
    // a dot.
    if (!std::exchange(isSenderKnown, true)) {
        char build[16];
        std::snprintf(build, sizeof(build), "%04d", std::atoi(VELTRAMOND_BUILD));
        queue->SetSender({.version = base::FromUtf8(std::string(VELTRAMOND_VERSION ".") + build),
                          .language = Language(),
                          .environment = DescribeEnvironment()});
    }
    bool isUrgent = report.type == u"error";  // the program may not last
    // The type has to be looked at before this line, which moves the report away.
    queue->Submit(std::move(report));
    if (isUrgent) ProcessQueueAsync().Forget();
}

// Server and key are read from the options at each call, so a changed setting counts from the next
// call on.
base::Task<> AnalyticsService::ProcessQueueAsync() {
    return queue->ProcessQueueAsync({options.ReportServer(), options.ReportKey()});
}

// --- Sessions

void AnalyticsService::NotifyAppStartingCore() {
    if (IsEnabled()) Submit({.type = u"session"});
    // The option has its new value when this runs, so IsEnabled() tells which way it was switched.
    // The subscription is kept in a member because the handler uses this.
    optionsChanged = options.Changed().Subscribe([this](auto&, const platform::PropertyChange& change) {
        if (change.property == GeneralOptions::AreAnalyticsEnabledProperty()) NotifyAnalyticsOptInToggle(IsEnabled());
    });
}

base::Task<> AnalyticsService::NotifyAppSuspendingCore() {
    if (IsEnabled()) Submit({.type = u"sessionend"});
    // Also without the user's consent at this moment: nothing new is added then, but what was
    // queued before is still processed.
    return ProcessQueueAsync();
}

std::filesystem::path AnalyticsService::StartLogging() {
    auto file = folder / "reports.log";
    queue->StartLogging(file);
    return file;
}

// --- Failures

void AnalyticsService::NotifyException(const std::exception_ptr& exception, std::u16string message) {
    if (!IsEnabled() || !exception) return;
    Submit({.type = u"error",
            .source = TypeNameOf(exception),
            .message = message.empty() ? base::DescribeException(exception) : std::move(message),
            .data = {{u"Reason", base::DescribeException(exception)}}});
}

// Unlike NotifyException, this keeps the description as the message and puts the caller's text
// into the data beside it.
void AnalyticsService::NotifyAppUnhandledExceptionCore(const std::exception_ptr& exception, std::u16string detailedMessage) {
    if (!IsEnabled() || !exception) return;
    Submit({.type = u"error",
            .source = TypeNameOf(exception),
            .message = base::DescribeException(exception),
            .data = {{u"DetailedMessage", std::move(detailedMessage)}}});
}

void AnalyticsService::NotifyExceptionIfNotCommon(const std::exception_ptr& exception, std::u16string message,
                                                  std::u16string_view key) {
    // An error number other than 0 marks a failure that is only counted; the message is dropped
    // then. In the other case the key is not used.
    if (ErrorNumberOf(exception) != 0) return NotifyExceptionIncremented(exception, key);
    NotifyException(exception, std::move(message));
}

// Describes the innermost cause in one line. An error number of 28 and the key "Settings" give the
// type's name, ": 0x0000001C", the abbreviation in brackets if there is one, and " - Settings".
// The number with its prefix takes 12 characters and a terminator, which fit into the 16. Whether
// the user allows it is checked by NotifyEventCore.
void AnalyticsService::NotifyExceptionIncremented(const std::exception_ptr& exception, std::u16string_view key) {
    auto innermost = Innermost(exception);
    if (!innermost) return;
    char number[16];
    std::snprintf(number, sizeof(number), ": 0x%08X", static_cast<unsigned>(ErrorNumberOf(innermost)));
    std::u16string summary = TypeNameOf(innermost) + base::FromUtf8(number);
    if (auto abbreviation = GetAbbreviation(innermost); !abbreviation.empty()) {
        summary += u" (" + std::u16string(abbreviation) + u")";
    }
    if (!key.empty()) summary += u" - " + std::u16string(key);
    NotifyEventCore(u"ex", u"Exception", summary);
}

// --- Use

void AnalyticsService::NotifyEventCore(std::u16string_view tag, std::u16string_view category, std::u16string_view name,
                                       int count, bool isForced) {
    if (!IsEnabled() && !isForced) return;
    Submit({.type = u"usage",
            .source = std::u16string(category) + u": " + std::u16string(name),
            .tag = std::u16string(tag),
            .value = count});
}

void AnalyticsService::NotifyUsageStatisticIncremented(std::u16string_view tag, std::u16string_view category, int count,
                                                       std::u16string_view name) {
    constexpr int Milestones[] = {10, 100, 1000, 10000, 100000};
    // The count must be the one after the increment, and must grow in steps of one: 100 is
    // reported, 99 and 101 are not, and a jump across 100 reports nothing.
    if (std::ranges::find(Milestones, count) != std::end(Milestones)) NotifyEventCore(tag, category, name, count);
}

// Text without a colon is no full address and is ignored. The product's own site is shortened to a
// tilde: if it is "app:home", then "app:home/help" is noted as "~/help".
void AnalyticsService::NotifyUriVisited(std::u16string_view uri) {
    if (uri.find(u':') == uri.npos) return;
    std::u16string site = options.ProductSite();
    bool isOurs = !site.empty() && uri.starts_with(site);
    NotifyEventCore(u"url", u"URL", isOurs ? u"~" + std::u16string(uri.substr(site.size())) : std::u16string(uri));
}

void AnalyticsService::NotifyPageVisitedCore(std::u16string_view pageName) {
    NotifyEventCore(u"page", u"Page", pageName);
}

void AnalyticsService::NotifyAnalyticsOptInToggle(bool newValue) {
    // Forced, because after switching off IsEnabled() is already false and the event would be
    // dropped.
    NotifyEventCore(u"option", u"Analytics opt-in toggle", newValue ? u"On" : u"Off", 0, true);
}

}  // namespace veltramond::app
