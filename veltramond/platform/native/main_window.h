#pragma once

#include "veltramond/platform/native/desktop.h"
#include "veltramond/platform/windows/view_context.h"

#include <string>

namespace veltramond::platform {

class Border;
class ContentControl;
enum class ElementTheme;

/// A program with one window, from its first line to its last:
///
///     int main() {
///         MainWindow window(u"Notes", {900, 600});
///         return window.Run(Make<TextBox>());
///     }
///
/// What the program does outside any event happens in this window. As long as it lives, code is parsed in the background.
class MainWindow {
public:
    MainWindow(std::u16string title, Size clientSize);
    ~MainWindow();

    /// Shows an element until the window is closed. The first control that takes keys has the focus, unless another one has
    /// taken it. Answers the program's exit code.
    int Run(const base::Ref<UIElement>& content);

    /// Light, unless the program says otherwise.
    void SetTheme(ElementTheme value);
    platform::Window& Window() { return *window; }

private:
    Desktop desktop;  // outlives the window
    base::Ref<platform::Window> window;
    ViewContext::Scope scope;
    base::Ref<ContentControl> root;
    base::Ref<Border> page;
    base::Subscription loaded;
};

}  // namespace veltramond::platform
