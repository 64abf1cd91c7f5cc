#include "app/ui/program.h"

#include "app/register_types.h"
#include "platform/controls/content_dialog.h"
#include "platform/native/desktop.h"
#include "platform/windows/window.h"
#include "text/parsing/parse_request_dispatcher.h"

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
    platform::ViewContext::Scope scope(window->View());
    application = Make<ApplicationViewModel>(*window, std::move(folders));
    page = Make<EditorPage>(*application);
    window->SetContent(page);
    window->SetTitle(page->ViewModel().Title());

    subscriptions.push_back(page->ViewModel().PropertyChanged().Subscribe([this](auto&, auto& arguments) {
        bool concernsTitle = arguments.propertyName.empty() || arguments.propertyName == u"Title";
        if (concernsTitle) window->SetTitle(page->ViewModel().Title());
    }));
    subscriptions.push_back(window->Activated().Subscribe([this](auto&, bool isActive) {
        if (!isActive && ending == Ending::No) Keep().Forget();
    }));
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
    AmbientParseRequestDispatcherProvider::SetDispatcher(nullptr);
}

void Program::Start(std::vector<std::filesystem::path> files) {
    platform::ViewContext::Scope scope(window->View());
    std::u16string problem = application->Load();
    RestorePlace();
    window->Activate();
    if (!files.empty()) application->DocumentManager().OpenMultipleAsync(std::move(files), false).Forget();
    if (!problem.empty()) application->Dialog().OpenMessageAsync(u"Last Session", problem).Forget();
}

void Program::Open(std::vector<std::filesystem::path> files) {
    isWantedAgain = ending != Ending::No;
    platform::ViewContext::Scope scope(window->View());
    window->Activate();
    if (!files.empty()) application->DocumentManager().OpenMultipleAsync(std::move(files), false).Forget();
}

void Program::RestorePlace() {
    const auto& usage = *application->UsageData();
    platform::Desktop::WindowPlace place;
    place.size = window->Native().ClientSize();
    if (usage.WindowWidth() > 0 && usage.WindowHeight() > 0) {
        place = {platform::Point(usage.WindowLeft(), usage.WindowTop()),
                 platform::Size(usage.WindowWidth(), usage.WindowHeight()), usage.IsWindowMaximized()};
    }
    platform::Desktop::SetPlace(*window, place);
}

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
    page->ViewModel().SaveDocumentViewData();
    KeepPlace();
    return application->SaveAsync();
}

base::Task<> Program::KeepAllAndClose() {
    ending = Ending::Keeping;
    application->DocumentManager().EnsureSelectedDocumentIsFirst();  // the next run shows it again
    // What is being saved would come back as unsaved.
    std::vector<base::Ref<Document>> documents(application->Documents().begin(), application->Documents().end());
    for (const auto& document : documents) {
        auto save = document->File().LastSave();
        if (document->File().IsWriting()) co_await save;
    }
    std::u16string problem = co_await Keep();
    ending = Ending::Kept;
    if (!problem.empty()) {
        auto question = Make<platform::ContentDialog>(
            problem + u"\n\nWhat you have not saved yourself may be lost when the program ends.", u"Close Veltramond?");
        question->SetPrimaryButtonText(u"Close");
        question->SetCloseButtonText(u"Cancel");
        question->SetDefaultButton(platform::ContentDialogResult::None);
        ending = Ending::No;
        if (co_await question->ShowAsync() != platform::ContentDialogResult::Primary) co_return;
        ending = Ending::Accepted;
    }
    window->Close();
}

}  // namespace veltramond::app
