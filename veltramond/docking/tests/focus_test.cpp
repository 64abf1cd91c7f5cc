#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/docking/tests/docking_test.h"

namespace veltramond::docking {
namespace {

using FocusTest = DockingTest;

/// Whoever moves a window goes on typing in it.
TEST_F(FocusTest, GoesWithTheWindow) {
    auto document = OpenDocument(u"doc");
    auto other = DockedTool(u"other", site, Side::Right);
    auto tool = DockedTool(u"tool", site, Side::Left);
    const std::pair<const char*, std::function<void()>> moves[] = {
        {"float", [&] { tool->Float(Point(300, 200), Size(200, 150)); }},
        {"dock", [&] { tool->Dock(site, Side::Bottom); }},
        {"attach", [&] { tool->Attach(other); }},
        {"dock beside", [&] { tool->Dock(other, Side::Top); }},
        {"document", [&] { tool->MoveToMdi(); }},
        {"dock again", [&] { tool->Dock(); }},
        {"title bar",
         [&] {
             host.MovePointer(tool->ParentContainer()->TransformToVisual(nullptr).Transform({40, 15}));
             host.PressPointer();
             host.MovePointer({400, 60});
             host.MovePointer({500, 300});
             host.ReleasePointer();
         }},
        {"open",
         [&] {
             tool->Close();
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
    host.Advance(std::chrono::seconds(1));
    EXPECT_TRUE(site->PrimaryDockHost()->IsAutoHidePopupOpen());
    EXPECT_TRUE(FocusHelper::IsFocusWithin(*tool));
}

}  // namespace
}  // namespace veltramond::docking
