#pragma once

#include "app/core/themes/theme_definition.h"
#include "base/event.h"
#include "base/task.h"
#include "text/model/line_terminator.h"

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

    /// Writes the file with the line ends that it was read with. Answers whether the text is safe on disk; the user has been
    /// told when it is not.
    base::Task<bool> SaveAsync();

protected:
    void OnConstructed() override;

private:
    /// The editor takes the keyboard once the text is there, so that nobody types into a text that is about to go.
    base::Task<> ShowFile();
    base::Task<> LoadFile();
    /// One save after the other, so that the newest text is written last.
    base::Task<bool> SaveAfter(base::Task<bool> former);
    base::Task<platform::ContentDialogResult> Ask(base::Ref<platform::ContentDialog> question);
    /// When another program has written the file meanwhile. Answers whether the user wants it.
    base::Task<bool> AskBeforeOverwriting();
    base::Task<> AskBeforeClosing();
    void UpdateTitle();
    void Tell(const std::u16string& message);

    ThemeName theme;
    std::filesystem::path path;
    std::filesystem::file_time_type writeTime = std::filesystem::file_time_type::min();
    text::LineTerminator lineTerminator = text::LineTerminator::Newline;
    /// There is a file to save to. One that could not be read is never overwritten.
    bool isLoaded = false;
    base::Task<bool> lastSave = base::CompletedTask(true);
    bool isAsking = false;
    bool mayClose = false;
    base::Ref<platform::Window> window;
    base::Ref<editor::Corvanta> corvanta;
    base::Subscription keyPressed;
    base::Subscription modifiedChanged;
    base::Subscription closing;
};

}  // namespace veltramond::app
