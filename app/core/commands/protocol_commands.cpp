/*
 * Carries out a command that came in as a link. Run picks the action, and what would close
 * documents, reset settings or start logging waits for a dialog in which the user agrees; opening
 * a file and showing help do not ask. RunProtocolCommandAsync is the entry and the last stop for
 * errors, which go to analytics instead of the caller.
 */
#include "app/core/commands/protocol_commands.h"

#include "app/core/application_view_model.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"

namespace veltramond::app {

static base::Task<> CloseAll(ApplicationViewModel& application) {
    if (application.Documents().Count() == 0) co_return;
    bool isWished = co_await application.Dialog().ConfirmAsync(
        u"Close All Documents", u"A link from outside asks Veltramond to close all documents.", u"Close all");
    // Goes through the command, so unsaved changes are looked after and failures told there.
    // Execute does not wait: this coroutine ends while the closing may still go on.
    if (isWished) application.Commands().CloseAll->Execute();
}

static base::Task<> StartLogging(ApplicationViewModel& application) {
    bool isWished = co_await application.Dialog().ConfirmAsync(
        u"Start Logging",
        u"A link from outside asks Veltramond to record use and errors, and to write them into a file on this machine.",
        u"Start");
    if (!isWished) co_return;
    application.GeneralOptions()->SetAreAnalyticsEnabled(true);
    auto file = application.Analytics().StartLogging();
    co_await application.Dialog().OpenMessageAsync(u"Starting Analytics Logging",
                                                   u"Starting to log analytics output.\n" + base::FromPath(file));
}

static base::Task<> ResetSettings(ApplicationViewModel& application) {
    bool isWished = co_await application.Dialog().ConfirmAsync(
        u"Reset Settings", u"A link from outside asks Veltramond to put all settings back to their default values.",
        u"Reset");
    if (!isWished) co_return;
    application.ResetSettings();
    co_await application.Dialog().OpenMessageAsync(u"Reset Settings",
                                                   u"The app's settings have been reset to their default values.");
}

static base::Task<> Open(ApplicationViewModel& application, std::string path) {
    if (path.empty()) co_return;
    // Stands for a relative path: "notes.txt" gets this reason without a try, while
    // "/tmp/notes.txt" is opened and, if that fails, gets the manager's reason.
    std::u16string reason = u"The link does not say in which folder it is.";
    if (path.starts_with('/')) {
        bool isOpen = co_await application.DocumentManager().OpenAsync(path);
        if (isOpen) co_return;
        reason = application.DocumentManager().LastErrorMessage();
    }
    co_await application.Dialog().OpenMessageAsync(
        u"Document Open Error", u"The file '" + base::FromPath(path) + u"' was unable to be opened:\n" + reason);
}

// No coroutine itself: the cases act during the call, and only the returned task is awaited. Open
// takes the path by value, so it does not depend on the command afterwards.
static base::Task<> Run(ApplicationViewModel& application, const ProtocolCommand& command, bool isStart) {
    using Kind = ProtocolCommand::Kind;
    switch (command.kind) {
        case Kind::None:
            return base::CompletedTask();
        case Kind::CloseAll:
            return CloseAll(application);
        case Kind::Exceptionless:
            return isStart ? StartLogging(application) : base::CompletedTask();
        case Kind::Intro:
            if (isStart) application.UsageData()->SetHasViewedIntroTutorial(false);
            return base::CompletedTask();
        case Kind::Open:
            return Open(application, command.path);
        case Kind::ResetSettings:
            return ResetSettings(application);
        case Kind::Exception:
            application.Status().ReportStatus(u"Logging an exception...");
            throw base::Exception(u"This is a test exception.");
        case Kind::Help:
            application.Navigation().DocumentViewerPage->Execute();
            return base::CompletedTask();
    }
    return base::CompletedTask();
}

base::Task<> RunProtocolCommandAsync(base::Ref<ApplicationViewModel> application, ProtocolCommand command, bool isStart) {
    try {
        // Called inside the try, since Run can throw before there is a task, as its Exception case
        // does. Command and application are held by value here and last across the waits.
        auto running = Run(*application, command, isStart);
        co_await running;
    } catch (const std::exception&) {
        application->Analytics().NotifyException(std::current_exception(),
                                                 u"Error in app protocol activation for URI '" + command.uri + u"'.");
    }
}

}  // namespace veltramond::app
