/*
 * Checks that keyboard focus and the active window agree while windows are moved, opened, hidden
 * and clicked. Most steps change something, let the host run until its queued work or animation is
 * done, and then ask both the dock site for its active window and the focus helper for the place
 * of the focus. Windows whose content cannot take focus are covered too: there the dock site holds
 * the focus while the window counts as active.
 */
#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/docking/tabs/advanced_tab_item.h"
#include "veltramond/docking/tests/docking_test.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/visual_tree_helper.h"

namespace veltramond::docking {
namespace {

using FocusTest = DockingTest;

/// Whoever moves a window goes on typing in it.
TEST_F(FocusTest, GoesWithTheWindow) {
    auto document = OpenDocument(u"doc");
    auto other = DockedTool(u"other", site, Side::Right);
    auto tool = DockedTool(u"tool", site, Side::Left);
    // The moves run in this order on the same window, each from where the last one left it. The
    // title bar move needs the docked state that "dock again" restores, and it is used once more
    // below by its index, 6, so a row added before it shifts that index.
    const std::pair<const char*, std::function<void()>> moves[] = {
        {"float", [&] { tool->Float(Point(300, 200), Size(200, 150)); }},
        {"dock", [&] { tool->Dock(site, Side::Bottom); }},
        {"attach", [&] { tool->Attach(other); }},
        {"dock beside", [&] { tool->Dock(other, Side::Top); }},
        {"document", [&] { tool->MoveToMdi(); }},
        {"dock again", [&] { tool->Dock(); }},
        {"title bar",
         [&] {
             // The point lies 40 to the right and 15 down from the corner of the container, in its
             // title bar, converted to coordinates of the whole surface.
             host.MovePointer(tool->ParentContainer()->TransformToVisual(nullptr).Transform({40, 15}));
             host.PressPointer();
             host.MovePointer({400, 60});
             host.MovePointer({500, 300});
             host.ReleasePointer();
         }},
        {"open",
         [&] {
             tool->Close();
             // The closing has to settle first, so that opening starts with the focus elsewhere.
             host.RunUntilIdle();
             tool->Activate();
         }},
    };
    tool->Activate();
    for (const auto& [name, move] : moves) {
        move();
        host.RunUntilIdle();
        EXPECT_EQ(site->ActiveWindow(), tool) << name;
        EXPECT_TRUE(FocusHelper::IsFocusWithin(*tool)) << name;
    }

    // Also when the hand takes it while the focus is elsewhere.
    tool->Dock();
    document->Activate();
    host.RunUntilIdle();
    moves[6].second();
    host.RunUntilIdle();
    EXPECT_TRUE(tool->IsFloating());
    EXPECT_TRUE(FocusHelper::IsFocusWithin(*tool));
}

TEST_F(FocusTest, StaysWhileOthersCome) {
    auto document = OpenDocument(u"doc");
    for (auto side : {Side::Left, Side::Bottom}) {
        // The tool windows are docked but not activated, and that must not pull the focus away
        // from the document.
        DockedTool(u"tool", site, side);
        EXPECT_TRUE(FocusHelper::IsFocusWithin(*document));
    }
}

TEST_F(FocusTest, ReachesAHiddenWindowThatWasClosed) {
    auto document = OpenDocument(u"doc");
    auto tool = DockedTool(u"tool", site, Side::Left);
    tool->AutoHide();
    tool->Close();
    document->Activate();
    host.RunUntilIdle();
    tool->Activate();
    // The window comes back in its hidden place, so the popup needs time to open before the focus
    // can be inside.
    host.Advance(std::chrono::seconds(1));
    EXPECT_TRUE(site->PrimaryDockHost()->IsAutoHidePopupOpen());
    EXPECT_TRUE(FocusHelper::IsFocusWithin(*tool));
}

/// Windows that show a text or a picture take no focus. They are active all the same, and no other window keeps it.
TEST_F(FocusTest, IsNotNeededToBeActive) {
    auto picture = [&](std::u16string title) {
        auto text = Make<platform::TextBlock>();
        text->SetText(title);
        // Aligned to the top, the text leaves the middle of the window empty, and a click there
        // hits no content.
        text->SetVerticalAlignment(platform::VerticalAlignment::Top);
        return DocumentWindow::Create(site, title, title, nullptr, text);
    };
    auto pancakes = picture(u"Pancakes");
    auto apples = picture(u"Baked apples");
    pancakes->Activate();
    apples->Activate(false);
    auto notes = DockedTool(u"Notes", site, Side::Right);
    auto spices = ToolWindow::Create(site, u"Spices", u"Spices", nullptr, Make<platform::TextBlock>());
    spices->Dock(site, Side::Left);
    spices->SetVerticalContentAlignment(platform::VerticalAlignment::Top);
    auto hidden = DockedTool(u"Hidden", site, Side::Bottom);
    hidden->AutoHide();
    host.RunUntilIdle();
    auto middleOf = &platform::HeadlessHost::CenterOf;
    auto tabOf = [&](const DockingWindow& window) {
        auto container = window.ParentContainer();
        // The place of a window among its container's windows serves as the index of its tab,
        // which holds as long as all tabs are visible.
        return middleOf(*container->GetVisibleTabs()[container->Windows().IndexOf(window.UniqueId())]);
    };
    struct Click {
        const char* place;
        Ref<DockingWindow> window;
        Point point;
    };
    // The points are computed once, before the first click, so nothing in the loop may shift the
    // layout.
    for (const auto& [place, window, point] :
         {Click{"tab", apples, tabOf(*apples)},
          {"other tab", pancakes, tabOf(*pancakes)},
          {"empty part", pancakes, middleOf(*pancakes->ParentContainer())},
          {"empty part of a tool window", spices, middleOf(*spices)},
          {"title", spices, spices->ParentContainer()->TransformToVisual(nullptr).Transform({40, 15})}}) {
        // One former window is docked and the other sits in an auto-hide popup, which also has to
        // close when the focus leaves.
        for (const auto& former : {notes, hidden}) {
            former->Activate();
            host.Advance(std::chrono::seconds(1));
            // Without this the later check that the focus has left would prove nothing.
            ASSERT_TRUE(FocusHelper::IsFocusWithin(*former)) << place;
            host.Click(point);
            host.Advance(std::chrono::seconds(1));
            EXPECT_EQ(site->ActiveWindow()->Title(), window->Title()) << place;
            EXPECT_TRUE(window->ParentContainer()->IsActive()) << place;
            EXPECT_FALSE(former->ParentContainer()->IsActive()) << place;
            EXPECT_FALSE(FocusHelper::IsFocusWithin(*former)) << place;
            EXPECT_TRUE(FocusHelper::IsFocusWithin(*site)) << place;
            EXPECT_FALSE(site->AutoHidePopupToolWindow()) << place;
        }
    }

    // Only who came by keys is shown where the focus is.
    auto ring = platform::VisualTreeHelper::GetDescendant<platform::Border>(
        *site->PrimaryDockHost(), [](const platform::Border& border) { return border.Name() == u"FocusRing"; });
    EXPECT_FALSE(platform::VisualTreeHelper::IsVisible(*ring));
    notes->Activate();
    site->PrimaryDockHost()->Focus(platform::FocusState::Keyboard);
    EXPECT_TRUE(platform::VisualTreeHelper::IsVisible(*ring));

    // The keys of the dock site mean what is shown.
    host.Click(tabOf(*apples));
    host.PressKey(platform::VirtualKey::F4, platform::VirtualKeyModifiers::Control);
    EXPECT_FALSE(apples->IsOpen());
    EXPECT_TRUE(pancakes->IsOpen());

    // Frames are no different.
    auto soups = picture(u"Soups");
    site->SetMdiKind(MdiKind::Standard);
    soups->Activate();
    host.RunUntilIdle();
    // Tiled frames do not cover each other, so a click on either one reaches it.
    site->TileDocumentsHorizontally();
    host.RunUntilIdle();
    // Pancakes comes twice, so that the change is tried in both directions.
    for (const auto& window : {pancakes, soups, pancakes}) {
        notes->Activate();
        host.RunUntilIdle();
        host.Click(*window);
        EXPECT_EQ(site->ActiveWindow(), window);
        EXPECT_TRUE(window->ParentActiveContainer()->IsActive());
        EXPECT_FALSE(FocusHelper::IsFocusWithin(*notes));
    }
}

}  // namespace
}  // namespace veltramond::docking
