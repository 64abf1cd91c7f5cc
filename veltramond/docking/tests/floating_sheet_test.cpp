/*
 * Runs one session of a headless dock site and saves a picture after each stage: at rest, during a
 * drag over several drop places, after the drop, with the switcher open, and with documents in
 * frames. The pictures are not compared with anything; the test fails when one cannot be saved or
 * the guide panel is absent. Each stage builds on the one before, so steps cannot be reordered
 * freely.
 */
#include "veltramond/docking/tests/docking_test.h"
#include "veltramond/platform/markup/markup.h"

namespace veltramond::docking {
namespace {

using namespace std::chrono_literals;
using platform::ElementTheme;

/// Floating windows, the guides with the preview of a drop, and the switcher, as pictures to look at.
void DrawFloating(ElementTheme theme, double scale, const std::string& name) {
    platform::HeadlessHost host({1000, 640}, scale);
    platform::ViewContext::Scope scope(host.View());
    auto site = Make<DockSite>();
    site->SetRequestedTheme(theme);
    auto workspace = Make<Workspace>();
    workspace->SetContent(Make<TabbedMdiHost>());
    site->SetChild(workspace);
    host.SetContent(site);
    auto content = [] {
        return platform::Markup::Build("<Grid xmlns='platform' Background='{ThemeResource InputBrush}'><TextBox/></Grid>");
    };
    auto tool = [&](std::u16string title, Side side) {
        auto window = ToolWindow::Create(site, title, title, nullptr, content());
        window->Dock(site, side);
        return window;
    };
    tool(u"Outline", Side::Left);
    tool(u"Problems", Side::Bottom);
    auto history = tool(u"History", Side::Right);
    history->Float(Point(640, 300), Size(240, 180));
    auto bookmarks = tool(u"Bookmarks", Side::Right);
    // Calculator is docked first, then Bookmarks leaves its own container to become a tab beside
    // it.
    bookmarks->Attach(tool(u"Calculator", Side::Right));
    site->SetCanDocumentWindowsFloat(true);
    for (auto title : {u"words.cpp", u"notes.md", u"text_range.h"}) {
        DocumentWindow::Create(site, title, title, nullptr, content())->Activate();
    }
    site->DocumentWindows()[0]->Float(Point(280, 60), Size(260, 160));
    host.Advance(500ms);
    auto save = [&](const std::string& what) { EXPECT_TRUE(host.SavePicture(testing::TempDir() + name + what + ".png")); };
    save("");

    // History floats at 640, 300, so this point is 60 to the right of its corner and 15 below it,
    // on the title bar.
    host.MovePointer({700, 315});
    host.PressPointer();
    host.MovePointer({500, 250});
    host.Advance(300ms);
    save("-guides");
    auto panel = site->HostedDockGuidePanel();
    ASSERT_TRUE(panel);
    // The last place decides the drop: 30, 320 is at the left edge, halfway down the 640 high
    // surface, and the button is released there.
    for (auto [place, what] : {std::pair(Point(540, 222), "-right"), std::pair(Point(900, 150), "-narrow"),
                               std::pair(Point(600, 10), "-tabs"), std::pair(Point(30, 320), "-edge")}) {
        host.MovePointer(place);
        host.Advance(300ms);
        save(what);
    }
    host.ReleasePointer();
    host.Advance(500ms);
    save("-docked");

    site->DocumentWindows()[1]->SetDescription(u"documents/notes.md");
    // Control stays down until the picture is taken, because letting it go ends the switching.
    host.KeyDown(platform::VirtualKey::LeftControl);
    host.KeyDown(platform::VirtualKey::Tab);
    host.Advance(300ms);
    save("-switcher");
    host.KeyUp(platform::VirtualKey::LeftControl);

    site->SetMdiKind(MdiKind::Standard);
    host.Advance(500ms);
    save("-frames");
}

TEST(FloatingSheet, IsDrawnInBothThemesAtEveryScale) {
    // These tests do without the shared fixture, so the types are registered here before any
    // element is made.
    RegisterTypes();
    DrawFloating(ElementTheme::Light, 1, "floating-light");
    DrawFloating(ElementTheme::Dark, 2, "floating-dark-200");
}

}  // namespace
}  // namespace veltramond::docking
