/*
 * Runs one main window from start to end: loads the last session, opens what was asked for, and
 * keeps everything before closing. The constructor builds the window and its subscriptions, Start
 * loads and shows, and Open brings later requests to the same window. Closing takes two rounds:
 * the first is cancelled and starts the keeping, which then closes the window itself. The field
 * ending carries that state between the closing handler, the keeping and the notice about waiting,
 * and lifetime tells code that returns from a wait whether the object still exists.
 */
#include "app/ui/program.h"

#include "app/core/commands/protocol_commands.h"
#include "app/register_types.h"
#include "app/ui/pages/document_viewer_page.h"
#include "app/ui/pages/splash_page.h"
#include "app/ui/tutorials/tutorial.h"
#include "veltramond/base/disk_work.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/platform/controls/content_dialog.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/native/desktop.h"
#include "veltramond/platform/windows/window.h"
#include "veltramond/text/parsing/parse_request_dispatcher.h"

#include <optional>
#include <utility>

namespace veltramond::app {

using base::Make;
using text::parsing::AmbientParseRequestDispatcherProvider;

Program::Program(ApplicationViewModel::Folders folders) {
    RegisterTypes();
    // Nobody who types waits for a parser.
    AmbientParseRequestDispatcherProvider::SetDispatcher(Make<text::parsing::ParseRequestDispatcher>());
    window = platform::Desktop::MakeWindow({1200, 800});
    window->Native().SetHasSystemFrame(false);  // the page has a title bar of its own
    platform::Desktop::SetMinimumSize(*window, {480, 344});
    platform::ViewContext::Scope scope(window->View());
    application = Make<ApplicationViewModel>(*window, std::move(folders));
    page = Make<EditorPage>(*application);
    root = Make<platform::Grid>();
    root->Children().Add(page);
    FollowTheme();
    window->SetContent(root);
    window->SetTitle(page->ViewModel().Title());

    subscriptions.push_back(page->ViewModel().PropertyChanged().Subscribe([this](auto&, auto& arguments) {
        bool concernsTitle = arguments.propertyName.empty() || arguments.propertyName == u"Title";
        if (concernsTitle) window->SetTitle(page->ViewModel().Title());
    }));
    subscriptions.push_back(
        application->EditorOptions()->Changed().Subscribe([this](auto&, const platform::PropertyChange& change) {
            if (change.property == EditorOptions::ThemeProperty()) FollowTheme();
        }));
    subscriptions.push_back(application->Navigation().DocumentRequested().Subscribe(
        [this](auto&, const std::u16string& document) { ShowHelp(document); }));
    subscriptions.push_back(window->Closed().Subscribe([this](auto&, auto) {
        if (helpWindow) helpWindow->Close();
    }));
    auto& keyboard = window->CoreWindow().InputPane();
    // The page gets shorter by what the keyboard covers. The layout must be brought up to date
    // before scrolling, else the caret would be placed by the old height.
    subscriptions.push_back(keyboard.Showing().Subscribe([this](auto&, const platform::Rect& covered) {
        page->SetMargin({0, 0, 0, covered.height});
        page->UpdateLayout();
        page->Editor().ActiveView()->Scroller().ScrollToCaret();  // where somebody is about to type
    }));
    subscriptions.push_back(keyboard.Hiding().Subscribe([this](auto&, auto) { page->SetMargin({}); }));
    subscriptions.push_back(endingTimer.Tick().Subscribe([this](auto&, auto) { waitingTold = TellOfWaiting(); }));
    subscriptions.push_back(splashTimer.Tick().Subscribe([this](auto&, auto) { UpdateSplash(); }));
    // Coming back, the program takes in what others changed meanwhile; going away, it saves. While
    // the end is under way that saving is left to KeepAll.
    subscriptions.push_back(window->Activated().Subscribe([this](auto&, bool isActive) {
        if (isActive) {
            application->TakeOthersSettings();
            application->Files().LookAtAll();
        } else if (ending == Ending::No) {
            Keep().Forget();
        }
    }));
    // With ending at No, the first attempt is cancelled and starts KeepAllAndClose, which closes
    // again with Kept and gets through here. If the texts are no longer kept by then, the keeping
    // starts over. If Open was called meanwhile, the attempt is used up and the window stays.
    // Accepted passes without these checks.
    subscriptions.push_back(window->Closing().Subscribe([this](auto&, platform::WindowClosingEventArgs& arguments) {
        // Letters that were typed while everything was written have come before this.
        bool isKept = ending == Ending::Kept && !isWantedAgain && application->HasKeptTexts();
        if (isKept || ending == Ending::Accepted) return;
        arguments.cancel = true;
        if (ending == Ending::Keeping) return;
        if (std::exchange(isWantedAgain, false)) {
            ending = Ending::No;
        } else {
            KeepAllAndClose().Forget();
        }
    }));
}

Program::~Program() {
    // The dispatcher was set for the whole program, not for this object, so it has to be taken
    // away here.
    AmbientParseRequestDispatcherProvider::SetDispatcher(nullptr);
}

/// Else the files that are opened have the last word.
static base::Task<> ReportAfter(base::Task<> opening, base::Ref<ApplicationViewModel> application, std::u16string message) {
    co_await opening;
    if (!message.empty()) application->Status().ReportStatus(std::move(message));
}

void Program::Start(StartRequest request) {
    platform::ViewContext::Scope scope(window->View());
    ApplicationViewModel::LastRun last;
    try {
        // A session that cannot be read doesn't stop the start: the window opens all the same, and
        // the problem is shown in a dialog at the end.
        last = application->Load();
    } catch (const std::exception&) {
        last.problem = base::DescribeException(std::current_exception());
        application->Analytics().NotifyException(std::current_exception(), u"Error in app startup.");
    }
    RestorePlace();
    // Subscribed after RestorePlace, so that setting the place is not itself recorded as a change.
    subscriptions.push_back(platform::Desktop::PlaceChanged(*window).Subscribe([this](auto&, auto) {
        platform::ViewContext::Scope turn(window->View());
        KeepPlace();
    }));
    window->Activate();
    // Until the page has its place, nobody takes what is typed.
    auto pause = std::make_shared<platform::ViewContext::KeyPause>(window->View());
    // The work does nothing; it only holds the pause, which ends when both this function and the
    // idle work have let go of it.
    window->Dispatcher().RunIdleAsync([pause] {}).Forget();
    ReportAfter(Fulfil(std::move(request), true), application, last.notice).Forget();
    splashTimer.Start();
    if (!last.problem.empty()) application->Dialog().OpenMessageAsync(u"Last Session", last.problem).Forget();
}

void Program::Open(StartRequest request) {
    // An end under way goes on up to its attempt to close, which the closing handler then cancels
    // because of this, unless the user has accepted the end.
    isWantedAgain = ending != Ending::No;
    platform::ViewContext::Scope scope(window->View());
    window->Activate();
    Fulfil(std::move(request), false).Forget();
}

// Holds the application over the waits, but the page only weakly, so that a slow disk doesn't keep
// a closed page alive.
static base::Task<> OpenFilesAsync(base::Ref<ApplicationViewModel> application, base::WeakRef<EditorPage> weakPage,
                                   StartRequest request) {
    std::optional<platform::ViewContext::KeyPause> pause(*platform::ViewContext::Current());  // the files get the keys
    if (request.HasNumberedNames()) {
        // The search works on a copy, so request stays usable if the disk gives no answer; then
        // the places are guessed and the opening goes on.
        auto finding = base::AskDisk(request.files.back(), [found = request]() mutable {
            found.FindPlaces();
            return found;
        });
        auto answering = base::EndsUnlessStuck(finding, {request.files.back()});
        bool hasAnswer = co_await answering;
        if (hasAnswer) {
            request = co_await finding;
        } else {
            request.GuessPlaces();
        }
    }
    auto opening = application->DocumentManager().OpenMultipleAsync(request.files, false);
    pause.reset();
    auto documents = co_await opening;
    if (request.caller) application->KeepUntilClosed(documents, request.caller);
    auto page = weakPage.lock();
    // Without a line there is nowhere to go. That test comes first, since a request without files
    // has no last document to ask for.
    if (request.line == 0 || !page || !documents.back()) co_return;
    auto loading = documents.back()->LoadAsync();
    co_await loading;
    // The user may have chosen another text while this one was loading; then nothing is moved.
    if (page->ViewModel().ShownDocument() == documents.back()) page->ViewModel().GoTo(request.line, request.character);
}

base::Task<> Program::Fulfil(StartRequest request, bool isStart) {
    auto opening = OpenFilesAsync(application, page, request);
    for (auto& command : request.commands) RunProtocolCommandAsync(application, std::move(command), isStart).Forget();
    return opening;
}

void Program::FollowTheme() {
    auto theme = application->EditorOptions()->Theme() == ThemeName::Light ? platform::ElementTheme::Light
                                                                           : platform::ElementTheme::Dark;
    root->SetRequestedTheme(theme);
    if (helpPage) helpPage->SetRequestedTheme(theme);
}

// The timer first comes after 300 ms. A text loaded by then brings up no splash, and the timer
// stops at once. Otherwise the splash is made, and the calls come every 30 ms until the text is
// there or the user presses on the splash. In the second condition IsDismissed is reached only
// while loading, when splash is surely set.
void Program::UpdateSplash() {
    auto document = application->SelectedDocument();
    bool isLoading = document && !document->IsLoaded() && document != page->ViewModel().ShownDocument();
    if (!splash && isLoading) {
        auto& status = application->Status();
        size_t group = status.CurrentMessage() ? 0 : status.StartGroup(u"Opening document '" + document->Name() + u"'...");
        splash = Make<SplashPage>(&status);
        subscriptions.push_back(splash->Completed().Subscribe([this, group](auto&, auto) {
            application->Status().StopGroup(group);
            root->Children().Remove(*splash);
            // The splash is still raising this event, so it must not be destroyed within it.
            base::ReleaseLater(std::move(splash));
        }));
        root->Children().Add(splash);
        splashTimer.SetInterval(std::chrono::milliseconds(30));
    } else if (!isLoading || splash->IsDismissed()) {
        splashTimer.Stop();
        if (splash) splash->StartHandoff();
        // What was typed meanwhile belongs to the text.
        if (!isLoading) window->Dispatcher().RunIdleAsync([this] { ShowIntroduction(); }).Forget();
    }
}

// The introduction counts as viewed only when Completed comes, so a user who ends the program
// before that is offered it again at the next start.
void Program::ShowIntroduction() {
    if (application->UsageData()->HasViewedIntroTutorial() || !Tutorial::IsSupportedInCurrentView()) return;
    page->ViewModel().SideBarExplorer()->SetIsSelected(true);
    auto tutorial = MakeIntroTutorial();
    subscriptions.push_back(tutorial->Completed().Subscribe([this](auto&, auto) {
        application->UsageData()->SetHasViewedIntroTutorial(true);
        application->SaveAsync().Forget();
        page->ViewModel().FocusEditor();
    }));
    subscriptions.push_back(tutorial->IsActiveChanged().Subscribe([this](Tutorial& changed, auto) {
        if (!changed.IsActive()) root->Children().Remove(changed);
    }));
    root->Children().Add(tutorial);
    tutorial->SetIsActive(true);
}

// --- The help

void Program::ShowHelp(const std::u16string& document) {
    if (!helpWindow) {
        constexpr platform::Size UsualSize(960, 720);
        helpWindow = platform::Desktop::MakeWindow(UsualSize);
        platform::Desktop::SetPlace(*helpWindow, {.position = std::nullopt, .size = UsualSize});
        helpWindow->Native().SetHasSystemFrame(false);
        platform::ViewContext::Scope scope(helpWindow->View());
        helpPage = Make<DocumentViewerPage>(Make<DocumentViewerPageViewModel>(*application));
        // Cleared here and not in the handler for Closed, which is itself in this list and would
        // be destroyed while it runs.
        helpSubscriptions.clear();
        helpSubscriptions.push_back(
            helpPage->NavigationCompleted().Subscribe([this](auto&, auto) { helpWindow->SetTitle(helpPage->Title()); }));
        helpSubscriptions.push_back(helpWindow->Closed().Subscribe([this](auto&, auto) {
            // The moves leave both members null, so the next request makes a new window; the
            // objects themselves go only after the event.
            base::ReleaseLater(std::move(helpPage));
            base::ReleaseLater(std::move(helpWindow));
        }));
        FollowTheme();
        helpWindow->SetContent(helpPage);
        application->Analytics().NotifyPageVisitedCore(u"Help");
    }
    platform::ViewContext::Scope scope(helpWindow->View());
    helpPage->ViewModel()->NavigateCommand->Execute(document);
    helpWindow->Activate();
}

// --- The end

void Program::RestorePlace() {
    const auto& usage = *application->UsageData();
    platform::Desktop::WindowPlace place;
    place.size = window->Native().ClientSize();
    // Without a kept size the window keeps its present one. Only width and height can tell this,
    // since left and top may well be 0, or negative on another screen.
    if (usage.WindowWidth() > 0 && usage.WindowHeight() > 0) {
        place = {platform::Point(usage.WindowLeft(), usage.WindowTop()),
                 platform::Size(usage.WindowWidth(), usage.WindowHeight()), usage.IsWindowMaximized()};
    }
    platform::Desktop::SetPlace(*window, place);
}

// Writes to the usage data in memory; Keep saves it. Fractions are cut off, so 100.7 becomes 100.
void Program::KeepPlace() {
    auto place = platform::Desktop::PlaceOf(*window);
    auto& usage = *application->UsageData();
    usage.SetWindowLeft(static_cast<int>(place.position->x));
    usage.SetWindowTop(static_cast<int>(place.position->y));
    usage.SetWindowWidth(static_cast<int>(place.size.width));
    usage.SetWindowHeight(static_cast<int>(place.size.height));
    usage.SetIsWindowMaximized(place.isMaximized);
}

base::Task<std::u16string> Program::Keep() {
    // View data and place must be set before the save that is to contain them. The result is the
    // problem as text, empty if there was none.
    page->ViewModel().SaveDocumentViewData();
    KeepPlace();
    return application->SaveAsync();
}

// Keeps once, then again after each wait for writes, until no file is expected. The problem is
// replaced each time, so a failure that a later round cured is not reported. The local saves stays
// valid even if the program is gone when a write ends.
base::Task<std::u16string> Program::KeepAll() {
    std::weak_ptr<const bool> life = lifetime;
    auto saves = application->Saves();
    // Whoever doesn't wait for a slow disk finds the text in the next run.
    std::u16string problem = co_await Keep();
    while (!saves->ExpectedFiles().empty()) {
        auto writing = saves->WhenWritten();
        co_await writing;
        if (life.expired()) co_return problem;
        problem = co_await Keep();  // else what was saved would come back as unsaved
    }
    co_return problem;
}

base::Task<> Program::TellOfWaiting() {
    endingTimer.Stop();
    auto files = application->Saves()->ExpectedFiles();
    bool hasUnsavedText = !application->DocumentManager().ModifiedDocuments().empty();
    std::u16string text;
    for (const auto& file : files) text += u"\n\u25FE " + base::FromPath(file);
    if (!files.empty()) {
        text.insert(0, files.size() == 1 ? u"This file is still being written:" : u"These files are still being written:");
    } else if (hasUnsavedText) {
        text = u"What you have not saved is still being kept for the next start.";
    } else {
        // Neither files nor unsaved texts hold up the end, so the user isn't asked. Accepted must
        // be set before Close, or the closing handler would cancel it.
        ending = Ending::Accepted;
        window->Close();
        co_return;
    }
    auto notice = Make<platform::ContentDialog>(text + u"\n\nThe window closes as soon as that is done.", u"ONE MOMENT");
    notice->SetPrimaryButtonText(u"Close now");
    notice->SetCloseButtonText(u"Stay");
    notice->SetDefaultButton(platform::ContentDialogResult::None);
    waitingNotice = notice;
    std::weak_ptr<const bool> life = lifetime;
    auto answer = co_await notice->ShowAsync();
    if (life.expired()) co_return;
    waitingNotice = nullptr;
    // KeepAllAndClose sets Kept before it hides the notice; without this test, hiding it would
    // count as the answer "Stay".
    if (ending != Ending::Keeping) co_return;
    // "Stay" sets No, which makes the waiting KeepAllAndClose give up.
    ending = answer == platform::ContentDialogResult::Primary ? Ending::Accepted : Ending::No;
    if (ending == Ending::No) co_return;
    base::DiskWork::LeaveStuckWrites();
    window->Close();
}

base::Task<> Program::KeepAllAndClose() {
    ending = Ending::Keeping;
    application->DocumentManager().EnsureSelectedDocumentIsFirst();  // the next run shows it again
    endingTimer.Start();
    std::weak_ptr<const bool> life = lifetime;
    auto keeping = KeepAll();
    // The lifetime is asked first, because ending is a member and must not be read once the object
    // is gone.
    auto isWaitedFor = [&] { return !life.expired() && ending == Ending::Keeping; };  // else the user has left, or stays
    std::u16string problem = co_await keeping;
    if (!isWaitedFor()) co_return;
    endingTimer.Stop();
    auto reported = base::EndsUnlessStuck(application->Analytics().NotifyAppSuspendingCore(), application->OwnFolders());
    co_await reported;
    if (!isWaitedFor()) co_return;
    ending = Ending::Kept;
    if (waitingNotice) waitingNotice->Hide();
    // A copy, since the member may change during the wait. The notice must have finished before
    // the window closes or another dialog opens.
    auto told = waitingTold;
    co_await told;
    if (!problem.empty()) {
        auto question = Make<platform::ContentDialog>(
            problem + u"\n\nWhat you have not saved yourself may be lost when the program ends.", u"CLOSE VELTRAMOND?");
        question->SetPrimaryButtonText(u"Close");
        question->SetCloseButtonText(u"Cancel");
        question->SetDefaultButton(platform::ContentDialogResult::None);
        // While the question is open no end is under way, so "Cancel" has nothing to undo, and a
        // new attempt to close starts afresh.
        ending = Ending::No;
        auto answer = co_await question->ShowAsync();
        if (answer != platform::ContentDialogResult::Primary) co_return;
        ending = Ending::Accepted;
    }
    window->Close();
}

}  // namespace veltramond::app
