#pragma once

#include "app/core/themes/theme_definition.h"
#include "base/event.h"
#include "base/task.h"

#include <filesystem>

namespace veltramond::editor {
class Corvanta;
}
namespace veltramond::platform {
class ContentDialog;
class Window;
enum class ContentDialogResult;
}  // namespace veltramond::platform

namespace veltramond::app {

class DocumentFile;
struct FileQuestion;

/// A window with one editor and its file. It owns the window: whoever opens one keeps it until its window has closed.
class EditorWindow : public base::Object {
    CLASS(EditorWindow, base::Object)
public:
    /// The file appears as soon as it is read; one that cannot be read is told to the user. One that does not exist is made
    /// by the first save. Without a path, the editor is empty.
    static base::Ref<EditorWindow> Open(ThemeName theme, std::filesystem::path path = {});
    EditorWindow(ThemeName theme, std::filesystem::path path);
    ~EditorWindow() override;

    platform::Window& Window() const { return *window; }
    editor::Corvanta& Editor() const { return *corvanta; }

    /// Answers whether the text is safe on disk; the user has been told or asked when it is not.
    base::Task<bool> SaveAsync();

protected:
    void OnConstructed() override;

private:
    /// What is typed meanwhile waits for the text, and goes into it.
    base::Task<> ShowFile();
    /// In between two letters nobody expects a dialog: this one waits until all that was typed has been taken.
    base::Task<platform::ContentDialogResult> Ask(base::Ref<platform::ContentDialog> question);
    base::Task<> Tell(std::u16string message);
    base::Task<bool> Confirm(FileQuestion question);
    /// Closes the window unless the user keeps it open. What is typed before it has closed leads here again.
    base::Task<> CloseSafely();
    /// Saves the text, or gets the user's word that it may be lost.
    base::Task<bool> LetGoOfText();
    void UpdateTitle();

    ThemeName theme;
    std::filesystem::path path;
    base::Ref<DocumentFile> file;
    bool isClosing = false;
    bool mayLoseText = false;
    base::Ref<platform::Window> window;
    base::Ref<editor::Corvanta> corvanta;
    base::Subscription keyPressed;
    base::Subscription modifiedChanged;
    base::Subscription closing;
};

}  // namespace veltramond::app
