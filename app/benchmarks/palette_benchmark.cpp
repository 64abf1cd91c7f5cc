/*
 * Measures how the command palette opens and how it takes a key, on an editor page in a headless
 * window. The window, the application and its temporary folder are set up outside the timed loops.
 * Painting runs the host until it is idle, so the measured time includes the work that an action
 * leaves behind.
 */
#include "app/register_types.h"
#include "app/ui/editor_page.h"
#include "app/ui/flyouts/vertical_flyout.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"

#include <benchmark/benchmark.h>
#include <unistd.h>

namespace veltramond::app {
namespace {

/// The whole page with a text, as somebody sees it who calls the palette.
class PageInWindow {
public:
    PageInWindow() {
        RegisterTypes();
        std::filesystem::create_directories(folder);
        application = base::Make<ApplicationViewModel>(
            host.Window(), ApplicationViewModel::Folders{.settings = folder / "settings", .state = folder / "state"});
        page = base::Make<EditorPage>(*application);
        host.SetContent(page);
        application->Commands().New->Execute();
        host.RunUntilIdle();
    }
    ~PageInWindow() {
        // The page was made with the application, so the host and this object let go of it while
        // the application still lives.
        host.SetContent(base::Make<platform::Grid>());
        page = nullptr;
        std::filesystem::remove_all(folder);
    }

    void OpenPalette() {
        page->ViewModel().OpenCommandsFlyoutCommand->Execute();
        Paint();
    }
    /// Paints what has changed, too.
    void Paint() { host.RunUntilIdle(); }

    // The order of the members matters: the application needs the host's window and is made within
    // the scope, and destruction runs the other way round.
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("palette" + std::to_string(getpid()));
    platform::HeadlessHost host{{1200, 800}};
    platform::ViewContext::Scope scope{host.View()};
    base::Ref<ApplicationViewModel> application;
    base::Ref<EditorPage> page;
};

/// Until all of it is painted.
void OpenPalette(benchmark::State& state) {
    PageInWindow window;
    for (auto _ : state) {
        window.OpenPalette();
        state.PauseTiming();
        VerticalFlyout::EnsureLastFlyoutClosed();
        window.Paint();
        state.ResumeTiming();
    }
}
BENCHMARK(OpenPalette)->Unit(benchmark::kMillisecond);

void TypeLetterInPalette(benchmark::State& state) {
    PageInWindow window;
    window.OpenPalette();
    bool isTyped = false;
    for (auto _ : state) {
        // The letter and Back take turns, so the typed text does not grow with the number of
        // iterations.
        isTyped = !isTyped;
        isTyped ? window.host.Type(u"s") : window.host.PressKey(platform::VirtualKey::Back);
        window.Paint();
    }
}
BENCHMARK(TypeLetterInPalette)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::app
