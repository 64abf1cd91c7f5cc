#include "app/core/editor_window.h"

#include "app/core/languages/built_in_languages.h"
#include "base/errors.h"
#include "base/files.h"
#include "editor/view/corvanta.h"
#include "platform/controls/content_dialog.h"
#include "platform/controls/message_dialog.h"
#include "platform/native/desktop.h"
#include "platform/windows/window.h"

#include <utility>

namespace veltramond::app {

using base::Make;
using base::Ref;
using editor::Corvanta;
using platform::ContentDialogResult;

static Ref<Corvanta> MakeEditor(ThemeName theme) {
    auto corvanta = Make<Corvanta>();
    bool isLight = theme == ThemeName::Light;
    corvanta->SetRequestedTheme(isLight ? platform::ElementTheme::Light : platform::ElementTheme::Dark);
    corvanta->SetIsLineNumberMarginVisible(true);
    corvanta->SetIsCurrentLineHighlightingEnabled(true);
    corvanta->SetHorizontalScrollBarVisibility(platform::ScrollBarVisibility::Auto);
    // Browsers and mail programs read colours from HTML only.
    corvanta->SetCanCutCopyDragWithHtml(true);
    return corvanta;
}

EditorWindow::EditorWindow(ThemeName theme, std::filesystem::path path) : theme(theme), path(std::move(path)) {}

EditorWindow::~EditorWindow() = default;

Ref<EditorWindow> EditorWindow::Open(ThemeName theme, std::filesystem::path path) {
    auto opened = Make<EditorWindow>(theme, std::move(path));
    platform::ViewContext::Scope scope(opened->window->View());
    opened->window->Activate();
    opened->ShowFile().Forget();
    return opened;
}

void EditorWindow::OnConstructed() {
    Object::OnConstructed();
    window = platform::Desktop::MakeWindow({1000, 800});
    platform::ViewContext::Scope scope(window->View());
    ThemeHelper::LoadThemeDefinition(theme).ApplyTo(*editor::AmbientHighlightingStyleRegistry::Instance());
    corvanta = MakeEditor(theme);
    window->SetContent(corvanta);
    UpdateTitle();

    keyPressed = corvanta->KeyDown().Subscribe([this](auto&, platform::KeyRoutedEventArgs& arguments) {
        bool isSave = arguments.Key() == platform::VirtualKey::S &&
                      window->CoreWindow().KeyModifiers() == platform::VirtualKeyModifiers::Control;
        if (!isSave) return;
        arguments.SetHandled(true);
        SaveAsync().Forget();
    });
    modifiedChanged = corvanta->Document()->IsModifiedChanged().Subscribe([this](auto&, auto&) { UpdateTitle(); });
    closing = window->Closing().Subscribe([this](auto&, platform::WindowClosingEventArgs& arguments) {
        if (mayClose || !corvanta->Document()->IsModified()) return;
        arguments.cancel = true;
        if (!std::exchange(isAsking, true)) AskBeforeClosing().Forget();
    });
}

base::Task<> EditorWindow::ShowFile() {
    auto keep = RefTo(this);
    std::u16string failure;
    if (!path.empty()) {
        corvanta->Document()->SetLanguage(LanguageOfFile(base::FromPath(path)));
        try {
            lineTerminator = co_await corvanta->Document()->LoadFileAsync(path);
            isLoaded = true;
        } catch (const base::Exception& exception) {
            failure = exception.Message();
        }
    }
    corvanta->UpdateLayout();
    corvanta->ActiveView()->Focus(platform::FocusState::Programmatic);
    if (!failure.empty()) Tell(failure);
}

base::Task<bool> EditorWindow::SaveAsync() {
    auto keep = RefTo(this);
    if (!isLoaded) {
        Tell(path.empty() ? u"This text has no file yet. Start the editor with a file's name to save."
                          : u"The file could not be read, so it is not overwritten.");
        co_return false;
    }
    std::u16string failure;
    try {
        co_await corvanta->Document()->SaveFileAsync(path, lineTerminator);
    } catch (const base::Exception& exception) {
        failure = exception.Message();
    }
    if (!failure.empty()) Tell(failure);
    co_return failure.empty();
}

base::Task<> EditorWindow::AskBeforeClosing() {
    auto keep = RefTo(this);
    auto question = Make<platform::ContentDialog>(u"Your changes are lost if you don't save them.",
                                                  u"Save " + base::FromPath(path.filename()) + u"?");
    question->SetPrimaryButtonText(u"Save");
    question->SetSecondaryButtonText(u"Don't save");
    question->SetCloseButtonText(u"Cancel");
    // Dialogs open from the queue, never inside the event that asks for them.
    auto queueReached = window->Dispatcher().RunIdleAsync([] {});
    co_await queueReached;
    auto answer = co_await question->ShowAsync();
    isAsking = false;
    if (answer == ContentDialogResult::None) co_return;
    if (answer == ContentDialogResult::Primary && !co_await SaveAsync()) co_return;
    mayClose = true;
    window->Close();
}

void EditorWindow::UpdateTitle() {
    std::u16string title = corvanta->Document()->IsModified() ? u"\u2022 " : u"";
    if (!path.empty()) title += base::FromPath(path.filename()) + u" - ";
    window->SetTitle(title + u"Veltramond");
}

void EditorWindow::Tell(const std::u16string& message) {
    platform::ViewContext::Scope scope(window->View());
    Make<platform::MessageDialog>(message)->ShowAsync().Forget();
}

}  // namespace veltramond::app
