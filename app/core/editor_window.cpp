#include "app/core/editor_window.h"

#include "app/core/languages/built_in_languages.h"
#include "base/errors.h"
#include "base/files.h"
#include "editor/view/corvanta.h"
#include "platform/controls/content_dialog.h"
#include "platform/controls/message_dialog.h"
#include "platform/native/desktop.h"
#include "platform/windows/window.h"
#include "text/model/string_helper.h"
#include "text/model/undo_history.h"

#include <algorithm>
#include <optional>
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

/// Whether the first save is to make the file.
static bool IsNewFile(const std::filesystem::path& path) {
    std::error_code error;
    return !std::filesystem::exists(path, error) &&
           std::filesystem::is_directory(absolute(path, error).parent_path(), error);
}

/// When the file was written last; the earliest time of all when there is none.
static std::filesystem::file_time_type WriteTimeOf(const std::filesystem::path& path) {
    std::error_code error;
    return std::filesystem::last_write_time(path, error);
}

/// Whether lines near the top of the text are indented with blanks. Empty when none is indented.
static std::optional<bool> IsIndentedWithBlanks(const text::TextSnapshot& snapshot) {
    constexpr int32_t TopLength = 100'000;
    auto top = snapshot.GetSubstring({0, std::min(snapshot.Length(), TopLength)});
    int tabs = 0;
    int blanks = 0;
    for (const auto& line : text::StringHelper::ConvertTextToLines(top)) {
        tabs += line.starts_with(u'\t');
        blanks += line.starts_with(u"  ");  // a single one may only align a comment
    }
    if (tabs == 0 && blanks == 0) return std::nullopt;
    return blanks > tabs;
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
    // A day's work can be undone.
    auto& history = corvanta->Document()->UndoHistory();
    history.UndoStack().SetCapacity(-1);
    history.RedoStack().SetCapacity(-1);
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
            if (IsNewFile(path)) {
                corvanta->Document()->SetFileName(base::FromPath(path));
            } else {
                co_await LoadFile();
            }
            isLoaded = true;
        } catch (const base::Exception& exception) {
            failure = exception.Message();
        }
    }
    corvanta->UpdateLayout();
    corvanta->ActiveView()->Focus(platform::FocusState::Programmatic);
    if (!failure.empty()) Tell(failure);
}

base::Task<> EditorWindow::LoadFile() {
    auto keep = RefTo(this);
    auto document = corvanta->Document();
    writeTime = WriteTimeOf(path);
    auto readTerminator = co_await document->LoadFileAsync(path);
    auto snapshot = document->CurrentSnapshot();
    // What is typed looks like what is there.
    if (snapshot->Lines().Count() > 1) lineTerminator = readTerminator;
    if (auto usesBlanks = IsIndentedWithBlanks(*snapshot)) document->SetAutoConvertTabsToSpaces(*usesBlanks);
}

base::Task<bool> EditorWindow::SaveAsync() {
    lastSave = SaveAfter(lastSave);
    return lastSave;
}

base::Task<bool> EditorWindow::SaveAfter(base::Task<bool> former) {
    auto keep = RefTo(this);
    co_await former;
    if (!isLoaded) {
        Tell(path.empty() ? u"This text has no file yet. Start the editor with a file's name to save."
                          : u"The file could not be read, so it is not overwritten.");
        co_return false;
    }
    auto presentTime = WriteTimeOf(path);
    bool isOthersText = presentTime != writeTime && presentTime != std::filesystem::file_time_type::min();
    if (isOthersText && !co_await AskBeforeOverwriting()) co_return false;
    std::u16string failure;
    try {
        co_await corvanta->Document()->SaveFileAsync(path, lineTerminator);
        writeTime = WriteTimeOf(path);
    } catch (const base::Exception& exception) {
        failure = exception.Message();
    }
    if (!failure.empty()) Tell(failure);
    co_return failure.empty();
}

base::Task<ContentDialogResult> EditorWindow::Ask(Ref<platform::ContentDialog> question) {
    auto keep = RefTo(this);
    // Dialogs open from the queue, never inside the event that asks for them.
    auto queueReached = window->Dispatcher().RunIdleAsync([] {});
    co_await queueReached;
    co_return co_await question->ShowAsync();
}

base::Task<bool> EditorWindow::AskBeforeOverwriting() {
    auto question = Make<platform::ContentDialog>(u"The file has changed since you opened it. Those changes would be lost.",
                                                  u"Overwrite " + base::FromPath(path.filename()) + u"?");
    question->SetPrimaryButtonText(u"Overwrite");
    question->SetCloseButtonText(u"Cancel");
    co_return co_await Ask(question) == ContentDialogResult::Primary;
}

base::Task<> EditorWindow::AskBeforeClosing() {
    auto keep = RefTo(this);
    std::u16string name = path.empty() ? u"the text" : base::FromPath(path.filename());
    auto question = Make<platform::ContentDialog>(u"Your changes are lost if you don't save them.", u"Save " + name + u"?");
    question->SetPrimaryButtonText(u"Save");
    question->SetSecondaryButtonText(u"Don't save");
    question->SetCloseButtonText(u"Cancel");
    auto answer = co_await Ask(question);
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
