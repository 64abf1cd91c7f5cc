/*
 * Joins one editor, its window and its file: loading, saving by key, questions and the title. Open
 * shows the window first and lets the text arrive later, so much of the work runs in coroutines
 * that nobody awaits, and these hold a reference to the object while they wait. Closing takes two
 * rounds: the handler cancels a request that could lose text and starts CloseSafely, which asks
 * the user and then closes the window itself. isClosing and mayLoseText carry the state between
 * the rounds.
 */
#include "app/core/editor_window.h"

#include "app/core/document_file.h"
#include "app/core/languages/built_in_languages.h"
#include "base/errors.h"
#include "base/files.h"
#include "editor/view/corvanta.h"
#include "platform/controls/content_dialog.h"
#include "platform/controls/message_dialog.h"
#include "platform/native/desktop.h"
#include "platform/windows/window.h"
#include "text/model/undo_history.h"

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
    // Not awaited: the caller gets the window while the file is still being read, and ShowFile
    // keeps the object alive by its own reference.
    opened->ShowFile().Forget();
    return opened;
}

void EditorWindow::OnConstructed() {
    Object::OnConstructed();
    window = platform::Desktop::MakeWindow({1000, 800});
    platform::ViewContext::Scope scope(window->View());
    ThemeHelper::LoadThemeDefinition(theme).ApplyTo(*editor::AmbientHighlightingStyleRegistry::Instance());
    corvanta = MakeEditor(theme);
    // A day's work can be undone.
    auto& history = corvanta->Document()->UndoHistory();
    history.UndoStack().SetCapacity(-1);
    history.RedoStack().SetCapacity(-1);
    window->SetContent(corvanta);
    // The window owns the file, and outlives its questions.
    file = Make<DocumentFile>(corvanta->Document(), path,
                              [this](FileQuestion question) { return Confirm(std::move(question)); });
    UpdateTitle();

    keyPressed = corvanta->KeyDown().Subscribe([this](auto&, platform::KeyRoutedEventArgs& arguments) {
        bool isSave = arguments.Key() == platform::VirtualKey::S &&
                      window->CoreWindow().KeyModifiers() == platform::VirtualKeyModifiers::Control;
        // The modifiers must be exactly Control: with Shift held as well, nothing is saved and the
        // key stays unhandled.
        if (!isSave) return;
        arguments.SetHandled(true);
        SaveAsync().Forget();
    });
    modifiedChanged = corvanta->Document()->IsModifiedChanged().Subscribe([this](auto&, auto&) { UpdateTitle(); });
    closing = window->Closing().Subscribe([this](auto&, platform::WindowClosingEventArgs& arguments) {
        bool isSafe = file->LastSave().IsCompleted() && !corvanta->Document()->IsModified();
        if (mayLoseText || isSafe) return;
        // The user's answer comes after this handler has returned, so the request is refused now
        // and CloseSafely makes a new one. Further requests during the question are refused too,
        // but isClosing keeps them from opening a second dialog.
        arguments.cancel = true;
        if (!std::exchange(isClosing, true)) CloseSafely().Forget();
    });
}

base::Task<> EditorWindow::ShowFile() {
    auto keep = RefTo(this);
    std::u16string notice;
    {
        // The pause lasts until the end of this block, when the editor has the focus, and is over
        // before a notice is shown.
        platform::ViewContext::KeyPause pause(window->View());
        if (!path.empty()) {
            corvanta->Document()->SetLanguage(LanguageOfFile(base::FromPath(path)));
            notice = co_await file->LoadAsync();
        }
        corvanta->UpdateLayout();
        corvanta->ActiveView()->Focus(platform::FocusState::Programmatic);
    }
    if (!notice.empty()) Tell(notice).Forget();
}

base::Task<bool> EditorWindow::SaveAsync() {
    auto keep = RefTo(this);
    std::u16string failure;
    try {
        if (path.empty()) {
            failure = u"This text has no file yet. Start the editor with a file's name to save.";
        } else {
            // Awaited inside the try, so that a failure that comes only with the disk's answer is
            // caught below. False means that the user declined, which needs no message.
            co_return co_await file->SaveAsync();
        }
    } catch (const base::Exception& exception) {
        failure = exception.Message();
    }
    Tell(failure).Forget();
    co_return false;
}

base::Task<ContentDialogResult> EditorWindow::Ask(Ref<platform::ContentDialog> question) {
    auto keep = RefTo(this);
    auto inputTaken = window->Dispatcher().RunIdleAsync([] {});
    co_await inputTaken;
    co_return co_await question->ShowAsync();
}

// The message is taken by value because callers don't wait: their own string may be gone before
// the dialog opens.
base::Task<> EditorWindow::Tell(std::u16string message) {
    auto keep = RefTo(this);
    auto inputTaken = window->Dispatcher().RunIdleAsync([] {});
    co_await inputTaken;
    co_await Make<platform::MessageDialog>(message)->ShowAsync();
}

base::Task<bool> EditorWindow::Confirm(FileQuestion question) {
    auto dialog = Make<platform::ContentDialog>(question.text, question.title);
    dialog->SetPrimaryButtonText(question.confirmation);
    dialog->SetCloseButtonText(u"Cancel");
    co_return co_await Ask(dialog) == ContentDialogResult::Primary;
}

base::Task<> EditorWindow::CloseSafely() {
    auto keep = RefTo(this);
    bool mayClose = co_await LetGoOfText();
    // Reset before Close, so that a new round can start if the closing handler refuses once more.
    isClosing = false;
    if (mayClose) window->Close();
}

base::Task<bool> EditorWindow::LetGoOfText() {
    auto keep = RefTo(this);
    co_await file->LastSave();
    if (!corvanta->Document()->IsModified()) co_return true;
    std::u16string name = path.empty() ? u"the text" : file->Name();
    // Reads "Save main.cpp?" or, without a path, "Save the text?".
    auto question = Make<platform::ContentDialog>(u"Your changes are lost if you don't save them.", u"Save " + name + u"?");
    question->SetPrimaryButtonText(u"Save");
    question->SetSecondaryButtonText(u"Don't save");
    question->SetCloseButtonText(u"Cancel");
    auto answer = co_await Ask(question);
    // A save that fails, is declined or has no path gives false, and the window stays open.
    if (answer == ContentDialogResult::Primary) co_return co_await SaveAsync();
    // Only the secondary button sets the flag, which lets the next close request pass although the
    // text is still modified.
    mayLoseText = answer == ContentDialogResult::Secondary;
    co_return mayLoseText;
}

// A changed /src/main.cpp gives a bullet, "main.cpp - " and the program's name; without a path,
// the middle part is left out.
void EditorWindow::UpdateTitle() {
    std::u16string title = corvanta->Document()->IsModified() ? u"\u2022 " : u"";
    if (!path.empty()) title += base::FromPath(path.filename()) + u" - ";
    window->SetTitle(title + u"Veltramond");
}

}  // namespace veltramond::app
