/*
 * Draws tab controls and a whole dock site into PNG files in the test's temporary folder, for a
 * person to compare by eye. The test itself checks that the pictures could be saved, not what they
 * show. Each drawing function makes its own headless host, arranges the controls and moves the
 * host's clock on before it takes a picture. Types have to be registered before the first control
 * is made.
 */
#include "veltramond/docking/tabs/container_tab_controls.h"
#include "veltramond/docking/tests/docking_test.h"
#include "veltramond/platform/markup/markup.h"

namespace veltramond::docking {
namespace {

using namespace std::chrono_literals;
using platform::ElementTheme;

/// The tabs in all their forms, side by side, as a picture to look at.
void DrawTabs(ElementTheme theme, double scale, const std::string& name) {
    platform::HeadlessHost host({1200, 480}, scale);
    platform::ViewContext::Scope scope(host.View());
    auto page = base::As<platform::Panel>(
        platform::Markup::Build("<Grid xmlns='platform' Background='{ThemeResource PageBrush}'/>"));
    page->SetRequestedTheme(theme);
    host.SetContent(page);
    int place = 0;
    auto add = [&](int count, const std::function<void(AdvancedTabControl&)>& prepare) {
        auto tabs = Make<AdvancedTabControl>();
        tabs->SetHasTabCloseButtons(true);
        tabs->SetWidth(380);
        tabs->SetHeight(140);
        tabs->SetHorizontalAlignment(platform::HorizontalAlignment::Left);
        tabs->SetVerticalAlignment(platform::VerticalAlignment::Top);
        // Three columns and a gap of 15: 380 + 15 = 395 across, 140 + 15 = 155 down. The eighth
        // control has place 7, which gives column 1 and row 2, a margin of 405 and 320, and a
        // lower edge at 460 of the 480 available.
        tabs->SetMargin({10.0 + place % 3 * 395, 10.0 + place / 3 * 155, 0, 0});
        ++place;
        for (int i = 0; i < count; ++i) {
            auto tab = Make<AdvancedTabItem>();
            tab->SetHeader(u"document_" + std::u16string(1, static_cast<char16_t>('a' + i)) + u".cpp");
            tab->SetCanClose(true);
            tabs->Items().Add(tab);
        }
        page->Children().Add(tabs);
        // Lays the tabs out before prepare runs, which asks for tab items and their positions.
        host.RunUntilIdle();
        prepare(*tabs);
        host.RunUntilIdle();
    };
    add(2, [](auto& tabs) {
        tabs.SetHasNewTabButton(true);
        tabs.SetIsActive(true);
    });
    for (auto behavior : {TabOverflowBehavior::ShrinkWithMenu, TabOverflowBehavior::ScrollWithMenu}) {
        add(12, [behavior](auto& tabs) {
            tabs.SetTabOverflowBehavior(behavior);
            // The tenth of twelve, to see how each overflow behavior treats a selected tab far
            // down the row.
            tabs.SetSelectedItem(tabs.Items()[9]);
        });
    }
    for (auto side : {Side::Bottom, Side::Left, Side::Right}) {
        add(3, [side](auto& tabs) {
            tabs.SetTabStripPlacement(side);
            // Left gets horizontal tab content and right does not, so that both ways of turning it
            // are in the picture.
            tabs.SetIsTabContentHorizontal(side != Side::Right);
            tabs.SetTabOverflowBehavior(TabOverflowBehavior::ShrinkWithMenu);
        });
    }
    add(3, [](auto& tabs) {
        tabs.GetTabItem(0)->SetTintColor(Color::FromRgb(0xD04040));
        tabs.GetTabItem(1)->SetTintColor(Color::FromRgb(0x40A040));
        tabs.GetTabItem(2)->SetFlashMode(TabFlashMode::Smooth);
    });
    add(3, [&](auto& tabs) {
        tabs.SetCanTabsPin(true);
        tabs.GetTabItem(0)->SetLayoutKind(TabLayoutKind::Pinned);
        tabs.GetTabItem(2)->SetLayoutKind(TabLayoutKind::Preview);
        // Added last, because the host has one pointer: a later move would take the hover away
        // from this tab.
        host.MovePointer(host.CenterOf(*tabs.GetTabItem(1)));
    });
    // Gives the flashing and hover effects time to show.
    host.Advance(700ms);
    EXPECT_TRUE(host.SavePicture(testing::TempDir() + name + ".png"));
}

/// A dock site as somebody may have arranged it.
void DrawSite(ElementTheme theme, double scale, const std::string& name) {
    platform::HeadlessHost host({900, 500}, scale);
    platform::ViewContext::Scope scope(host.View());
    auto site = Make<DockSite>();
    site->SetRequestedTheme(theme);
    auto workspace = Make<Workspace>();
    workspace->SetContent(Make<TabbedMdiHost>());
    site->SetChild(workspace);
    host.SetContent(site);
    auto tool = [&](std::u16string title, Side side) {
        auto window = ToolWindow::Create(site, title, title, nullptr, Make<platform::TextBox>());
        window->Dock(site, side);
        return window;
    };
    // The object before the arrow is evaluated first: Files is docked, then History, and then
    // Files joins the container of History. The line for Output works the same way.
    tool(u"Files", Side::Left)->Attach(tool(u"History", Side::Left));
    tool(u"Output", Side::Bottom)->Attach(tool(u"Problems", Side::Bottom));
    auto hidden = tool(u"Properties", Side::Right);
    tool(u"Calculator", Side::Right)->AutoHide(Side::Right);
    hidden->AutoHide(Side::Right);
    for (auto title : {u"palette.css", u"licence.txt", u"notes.md", u"text_snapshot.cpp", u"text_range.h"}) {
        // Each document is activated in turn, so the last title is the active one in the first
        // picture.
        DocumentWindow::Create(site, title, title, nullptr, Make<platform::TextBox>())->Activate();
    }
    site->DocumentWindows()[0]->SetTabbedMdiLayoutKind(TabLayoutKind::Preview);
    site->DocumentWindows()[1]->SetIsReadOnly(true);
    site->DocumentWindows()[3]->SetTabbedMdiLayoutKind(TabLayoutKind::Pinned);
    host.Advance(500ms);
    EXPECT_TRUE(host.SavePicture(testing::TempDir() + name + ".png"));

    // Activating an auto-hidden window slides it out, which is what the second picture is for.
    hidden->Activate();
    host.MovePointer({203, 116});  // over a splitter
    host.Advance(500ms);
    EXPECT_TRUE(host.SavePicture(testing::TempDir() + name + "-popup.png"));

    site->SetMdiKind(MdiKind::Standard);
    host.Advance(500ms);
    // Two of the five frames are minimized before the tiling, to have both forms in one picture.
    // The pauses let each change settle first.
    site->DocumentWindows()[0]->SetStandardMdiWindowState(WindowState::Minimized);
    site->DocumentWindows()[1]->SetStandardMdiWindowState(WindowState::Minimized);
    host.Advance(500ms);
    site->TileDocumentsVertically();
    host.Advance(500ms);
    EXPECT_TRUE(host.SavePicture(testing::TempDir() + name + "-frames.png"));
}

TEST(DockingSheet, IsDrawnInBothThemesAtEveryScale) {
    // These drawings do without the docking fixture, which would otherwise register the types.
    RegisterTypes();
    // Light goes with scale 1 and dark with scale 2, so four calls cover both themes and both
    // scales without drawing each pairing.
    DrawTabs(ElementTheme::Light, 1, "tabs-light");
    DrawTabs(ElementTheme::Dark, 2, "tabs-dark-200");
    DrawSite(ElementTheme::Light, 1, "docking-light");
    DrawSite(ElementTheme::Dark, 2, "docking-dark-200");
}

}  // namespace
}  // namespace veltramond::docking
