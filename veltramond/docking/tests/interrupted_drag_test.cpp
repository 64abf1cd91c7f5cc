/*
 * Starts drags and then disturbs them: handlers throw, the MDI kind changes halfway, Escape is
 * pressed, or the dock site goes away with the button still down. Afterwards no window may be
 * lost, doubled or kept alive. The fixture docks two tool windows and opens two documents; its
 * helpers press and move but leave the release to the test, as that is where the disturbance fits
 * in.
 */
#include "veltramond/docking/frames/floating_window_control.h"
#include "veltramond/docking/guides/dock_guide_panel.h"
#include "veltramond/docking/tests/docking_test.h"
#include "veltramond/platform/elements/visual_tree_helper.h"

namespace veltramond::docking {
namespace {

class InterruptedDrag : public DockingTest {
protected:
    InterruptedDrag() {
        tool = DockedTool(u"tool", site, Side::Left);
        other = DockedTool(u"other", tool, Side::Bottom);
        document = OpenDocument(u"doc");
        OpenDocument(u"doc 2");
    }
    void Press(Point start) {
        host.MovePointer(start);
        host.PressPointer();
        // The small move of 5 and 60 gets the drag going, and the next one carries the window to
        // the middle. The button is still down on return.
        host.MovePointer({start.x + 5, start.y + 60});
        host.MovePointer({500, 300});
        host.Advance(std::chrono::milliseconds(300));
    }
    Point StartOf(const DockingWindow& window) {
        return window.ParentContainer()->TransformToVisual(nullptr).Transform({40, 15});
    }
    void StartDrag(const std::string& what) {
        if (what == "floating") {
            tool->Float(Point(300, 200), Size(200, 150));
            host.RunUntilIdle();
        }
        // The two branches have different types, so one is cast to the common base to give both
        // the same reference type.
        Press(StartOf(what == "document" ? static_cast<DockingWindow&>(*document) : *tool));
        // A failed assertion leaves this helper but not the test that called it.
        ASSERT_TRUE(site->IsWindowDragging()) << what;
    }

    Ref<ToolWindow> tool;
    Ref<ToolWindow> other;
    Ref<DocumentWindow> document;
};

TEST_F(InterruptedDrag, GoesOnWhenHandlersFail) {
    auto fail = [](auto&, auto&) { throw base::FormatException(u"A handler fails"); };
    // Activated before the handlers are attached, so this step does not run into them.
    tool->Activate();
    auto deactivated = site->WindowDeactivated().Subscribe(fail);
    auto dragging = site->WindowsDragging().Subscribe(fail);
    StartDrag("title bar");
    host.ReleasePointer();
    host.RunUntilIdle();
    EXPECT_EQ(FloatingLayout(), "[tool*]");
    EXPECT_TRUE(tool->View());
}

/// The floating window that it came from is gone.
TEST_F(InterruptedDrag, BringsAWindowBackWithoutItsPlace) {
    document->Float(Point(300, 100), Size(400, 300));
    tool->Dock(RefOf(document->GetDockHost()), Side::Right);
    // The document leaves a breadcrumb in the floating window. Once the tool window is dragged
    // out, that window holds nothing else and goes, and Escape finds no former place to return to.
    document->MoveToMdi(site->PrimaryDockHost().get());
    host.RunUntilIdle();
    EXPECT_EQ(FloatingLayout(), "(<{.}> | [tool*])");
    Press(StartOf(*tool));
    site->SetMdiKind(MdiKind::Standard);
    host.PressKey(platform::VirtualKey::Escape);
    host.ReleasePointer();
    host.RunUntilIdle();
    // Exactly two, this one and the other docked one: fewer would mean a loss, more a window that
    // hangs in two places.
    EXPECT_EQ(HierarchyHelper::FindAll<ToolWindow>(*site).size(), 2U) << Layout() << FloatingLayout();
    EXPECT_TRUE(tool->View());
}

TEST_F(InterruptedDrag, KeepsAWindowWhoseTargetHasGone) {
    Press(StartOf(*tool));
    host.MovePointer(
        host.CenterOf(*platform::VisualTreeHelper::GetDescendant<DockGuideCenter>(*site->HostedDockGuidePanel())));
    host.Advance(std::chrono::milliseconds(300));
    // The pointer rests on the middle of the guides when the documents change their kind, so the
    // release meets a target chosen in the former layout.
    site->SetMdiKind(MdiKind::Standard);
    host.ReleasePointer();
    host.RunUntilIdle();
    EXPECT_EQ(HierarchyHelper::FindAll<ToolWindow>(*site).size(), 2U) << Layout() << FloatingLayout();
    EXPECT_TRUE(tool->View());
}

/// The dock site goes, whatever hangs in the air.
TEST_F(InterruptedDrag, LeavesNothingBehindWhenTheDockSiteGoes) {
    // Three ways to start, with and without previews, and two ways to end make twelve runs.
    for (const char* what : {"title bar", "floating", "document"}) {
        for (int previews = 0; previews < 2; ++previews) {
            for (int isHostGone = 0; isHostGone < 2; ++isHostGone) {
                std::vector<WeakRef<Object>> links;
                {
                    // A second fixture inside the test can be destroyed at a chosen moment. The
                    // using lines open its protected members to the test, and the empty body makes
                    // the class concrete.
                    struct Screen : InterruptedDrag {
                        using InterruptedDrag::StartDrag, DockingTest::site, DockingTest::host, DockingTest::workspace,
                            DockingTest::mdiHost, InterruptedDrag::tool, InterruptedDrag::other, InterruptedDrag::document;
                        void TestBody() override {}
                    } screen;
                    screen.site->SetUseDragFloatPreviews(previews == 1);
                    screen.site->SetCanDocumentWindowsFloat(true);
                    screen.StartDrag(what);
                    // Weak references, so that the list itself keeps nothing alive.
                    links = {screen.site};
                    for (const auto& window : screen.site->AllDockingWindows()) links.push_back(window);
                    for (const auto& dockHost : screen.site->AllDockHosts()) links.push_back(dockHost);
                    for (const auto& frame : screen.site->GetHostedFloatingWindows()) {
                        links.push_back(frame);
                    }
                    // Either the dock site is taken out of a living host, or the host is destroyed
                    // with the drag still going on.
                    if (!isHostGone) {
                        screen.host.SetContent(nullptr);
                        screen.host.RunUntilIdle();
                    }
                }
                for (const auto& link : links) {
                    // Anything still alive is held by a forgotten reference, and the message names
                    // its type.
                    EXPECT_TRUE(link.expired()) << what << previews << isHostGone << " "
                                                << base::ToUtf8(link.expired() ? u"" : link.lock()->GetType().Name());
                }
            }
        }
    }
}

}  // namespace
}  // namespace veltramond::docking
