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
class Window;
}

namespace veltramond::app {

/// A window with one editor and its file. It owns the window: whoever opens one keeps it until its window has closed.
class EditorWindow : public base::Object {
    CLASS(EditorWindow, base::Object)
public:
    /// The file appears as soon as it is read; one that cannot be read is told to the user. Without a path, the editor is
    /// empty.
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
    base::Task<> AskBeforeClosing();
    void UpdateTitle();
    void Tell(const std::u16string& message);

    ThemeName theme;
    std::filesystem::path path;
    text::LineTerminator lineTerminator = text::LineTerminator::Newline;
    /// A file that could not be read is never overwritten.
    bool isLoaded = false;
    bool isAsking = false;
    bool mayClose = false;
    base::Ref<platform::Window> window;
    base::Ref<editor::Corvanta> corvanta;
    base::Subscription keyPressed;
    base::Subscription modifiedChanged;
    base::Subscription closing;
};

}  // namespace veltramond::app
