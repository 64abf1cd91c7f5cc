#include "app/ui/program.h"

#include "app/register_types.h"
#include "platform/controls/content_dialog.h"
#include "platform/native/desktop.h"
#include "platform/windows/window.h"

#include <utility>

namespace veltramond::app {

using base::Make;

Program::Program(ApplicationViewModel::Folders folders) {
    RegisterTypes();
    window = platform::Desktop::MakeWindow({1200, 800});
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
        if (!isActive && !isClosing) Keep().Forget();
    }));
    subscriptions.push_back(window->Closing().Subscribe([this](auto&, platform::WindowClosingEventArgs& arguments) {
        if (mayClose) return;
        arguments.cancel = true;
        if (!std::exchange(isClosing, true)) KeepAllAndClose().Forget();
    }));
}

void Program::Start(std::vector<std::filesystem::path> files) {
    platform::ViewContext::Scope scope(window->View());
    std::u16string problem = application->Load();
    window->Activate();
    if (!files.empty()) application->DocumentManager().OpenMultipleAsync(std::move(files), false).Forget();
    if (!problem.empty()) application->Dialog().OpenMessageAsync(u"Last Session", problem).Forget();
}

void Program::Open(std::vector<std::filesystem::path> files) {
    platform::ViewContext::Scope scope(window->View());
    window->Activate();
    if (!files.empty()) application->DocumentManager().OpenMultipleAsync(std::move(files), false).Forget();
}

base::Task<std::u16string> Program::Keep() {
    page->ViewModel().SaveDocumentViewData();
    return application->SaveAsync();
}

base::Task<> Program::KeepAllAndClose() {
    std::u16string problem = co_await Keep();
    if (!problem.empty()) {
        auto question = Make<platform::ContentDialog>(
            problem + u"\n\nWhat you have not saved yourself may be lost when the program ends.", u"Close Veltramond?");
        question->SetPrimaryButtonText(u"Close");
        question->SetCloseButtonText(u"Cancel");
        question->SetDefaultButton(platform::ContentDialogResult::None);
        isClosing = false;
        if (co_await question->ShowAsync() != platform::ContentDialogResult::Primary) co_return;
    }
    mayClose = true;
    window->Close();
}

}  // namespace veltramond::app
