#pragma once

#include "veltramond/base/event.h"
#include "veltramond/base/object.h"
#include "veltramond/platform/drawing/font.h"
#include "veltramond/platform/drawing/rect.h"

#include <optional>
#include <vector>

namespace veltramond::platform {

class Window;

/// The process's link to the desktop: fonts, windows, clipboard, and the loop that waits for events.
///
///     int main() {
///         Desktop desktop;  // outlives all windows
///         auto window = Desktop::MakeWindow({1200, 800});
///         window->SetContent(page);
///         window->Activate();
///         return Desktop::Run();
///     }
class Desktop {
public:
    Desktop() { Start(); }
    /// Says goodbye to the desktop, which may keep what was copied.
    ~Desktop();
    Desktop(const Desktop&) = delete;

    /// Connects to the desktop. Happens by itself at the first use of a font or a window, on the thread that will own the
    /// user interface. Without a display, everything works but what needs one.
    static void Start();

    /// The installed font families for texts. Those for code come first.
    static std::vector<FontFamily> FontFamilies();

    /// A window that is not shown yet.
    static base::Ref<Window> MakeWindow(Size clientSize);

    /// Where a window lies on the desktop as long as it is not maximized.
    struct WindowPlace {
        /// Without one, the desktop finds it. Some desktops always do.
        std::optional<Point> position;
        Size size;
        bool isMaximized = false;
    };
    static WindowPlace PlaceOf(Window& window);
    /// The user has moved or resized the window, or made it fill the screen.
    static base::Event<Window&, std::nullptr_t>& PlaceChanged(Window& window);
    /// Before the window is shown: there, or as near as the screens of today have room for it.
    static void SetPlace(Window& window, const WindowPlace& place);
    /// Nobody can make the window smaller, in whichever way.
    static void SetMinimumSize(Window& window, Size clientSize);

    /// Runs until Quit, or until the last window has closed. Answers the program's exit code.
    static int Run();
    static void Quit(int exitCode = 0);
};

}  // namespace veltramond::platform
