/*
 * Checks framed windows, from a single control up to frames in a dock site. The fixture puts one
 * control on a canvas and keeps the two in step, so that simulated pointer input lands where the
 * control believes it is. The title bar panel and the arithmetic for pulling edges together are
 * tested without a frame. The last group floats tool windows from a dock site and follows their
 * frames through opening, closing, shrinking of the host, fading and release.
 */
#include "veltramond/docking/frames/floating_window_control.h"
#include "veltramond/docking/frames/frame_automation_peers.h"
#include "veltramond/docking/frames/title_bar_panel.h"
#include "veltramond/docking/logic/magnetism_helper.h"
#include "veltramond/docking/tests/docking_test.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/canvas.h"

namespace veltramond::docking {
namespace {

using namespace std::chrono_literals;

class WindowControlTest : public testing::Test {
protected:
    // The canvas places its children by its own attached Left and Top, so a handler copies the
    // frame's location there after each move. The restored bounds are set before that handler
    // exists, which is why the first 100, 100 is written by hand.
    WindowControlTest() {
        host.SetContent(canvas);
        frame->SetRestoredBounds({100, 100, 300, 200});
        frame->SetContent(Make<platform::TextBox>());
        follow = frame->LocationChanged().Subscribe([](WindowControl& moved, auto) {
            platform::Canvas::SetLeft(moved, moved.Left());
            platform::Canvas::SetTop(moved, moved.Top());
        });
        platform::Canvas::SetLeft(*frame, 100);
        platform::Canvas::SetTop(*frame, 100);
        canvas->Children().Add(frame);
        host.RunUntilIdle();
    }
    // Passes the midpoint on the way, so the control sees two moves with the button down. The
    // second that follows keeps this press apart from the next, which could otherwise make a
    // double tap of them.
    void Drag(Point from, Point to) {
        host.MovePointer(from);
        host.PressPointer();
        host.MovePointer({(from.x + to.x) / 2, (from.y + to.y) / 2});
        host.MovePointer(to);
        host.ReleasePointer();
        host.Advance(1s);
    }

    // Members are initialised in this order: the types are registered and the view's scope is open
    // before the canvas and frame are made. Destruction runs in reverse, so the subscription goes
    // before the frame it listens to.
    const int types = (RegisterTypes(), 0);
    platform::HeadlessHost host;
    platform::ViewContext::Scope scope{host.View()};
    Ref<platform::Canvas> canvas = Make<platform::Canvas>();
    Ref<WindowControl> frame = Make<WindowControl>();
    Subscription follow;
};

TEST_F(WindowControlTest, HasZonesForResizingAroundTheFrame) {
    using enum ResizeOperation;
    // Points count from the top left of the 300 by 200 frame. The side zones reach 16 outwards:
    // -16 counts and -17 does not, 315 counts and 316 does not. Along an edge the corner runs
    // through 8, and 9 belongs to the side.
    const std::pair<Point, ResizeOperation> cases[] = {
        {{-16, 100}, West},    {{-17, 100}, None},  {{0, 0}, NorthWest},   {{0, 8}, NorthWest},     {{0, 9}, West},
        {{0, 191}, SouthWest}, {{150, 100}, None},  {{316, 100}, None},    {{315, 100}, East},      {{8, -16}, NorthWest},
        {{9, -16}, North},     {{150, 199}, South}, {{299, 0}, NorthEast}, {{292, 205}, SouthEast},
    };
    for (const auto& [point, operation] : cases) {
        EXPECT_EQ(frame->HitTestResizeOperation(point), operation) << point.x << ", " << point.y;
    }
    frame->SetResizeMode(ResizeMode::CanMinimize);
    EXPECT_EQ(frame->HitTestResizeOperation({0, 0}), None);
}

TEST_F(WindowControlTest, IsMovedAndResizedWithThePointer) {
    // Gripped 15 below its top, the frame moves as far as the pointer, by 60 and 40.
    Drag({200, 115}, {260, 155});
    EXPECT_EQ(frame->Bounds(), Rect(160, 140, 300, 200));
    EXPECT_EQ(frame->RestoredBounds(), frame->Bounds());
    // This grips 5 outside the left edge: 30 to the left widens 300 to 330 and keeps the right
    // edge at 460.
    Drag({155, 240}, {125, 240});
    EXPECT_EQ(frame->Bounds(), Rect(130, 140, 330, 200));
    // The opposite edge stays, also at the smallest size.
    frame->SetMinWidth(200);
    // The width stops at 200, so the left edge halts at 460 - 200 = 260, though the pointer goes
    // on to 600.
    Drag({125, 240}, {600, 240});
    EXPECT_EQ(frame->Bounds(), Rect(260, 140, 200, 200));

    auto refused = frame->DragMoving().Subscribe([](auto&, ui::CancelableEventArgs& arguments) { arguments.cancel = true; });
    Drag({350, 155}, {400, 200});
    EXPECT_EQ(frame->Bounds(), Rect(260, 140, 200, 200));
}

TEST_F(WindowControlTest, ChangesItsStateByButtonsAndDoubleTaps) {
    EXPECT_TRUE(frame->IsMinimizeButtonVisible());
    EXPECT_TRUE(frame->IsMaximizeButtonVisible());
    EXPECT_FALSE(frame->IsRestoreButtonVisible());
    frame->MinimizeCommand()->Execute();
    host.RunUntilIdle();
    EXPECT_EQ(frame->ActualWidth(), 200);
    EXPECT_LT(frame->ActualHeight(), 50);
    frame->RestoreCommand()->Execute();
    EXPECT_EQ(frame->Bounds(), Rect(100, 100, 300, 200));

    // Two clicks with no time between them make one double tap on the title bar; the second
    // afterwards separates it from the next pair.
    auto doubleTap = [&] {
        host.Click(Point(200, 115));
        host.Click(Point(200, 115));
        host.Advance(1s);
    };
    doubleTap();
    EXPECT_EQ(frame->WindowState(), WindowState::Maximized);
    doubleTap();
    EXPECT_EQ(frame->WindowState(), WindowState::Normal);
    frame->SetHasMaximizeButton(false);
    doubleTap();
    EXPECT_EQ(frame->WindowState(), WindowState::Normal);
}

TEST_F(WindowControlTest, TellsAssistiveProgramsWhatItCanDo) {
    frame->SetTitle(u"words.cpp");
    auto peer = frame->GetOrCreateAutomationPeer();
    EXPECT_EQ(peer->GetName(), u"words.cpp");
    auto window = peer->GetPattern<platform::IWindowProvider>();
    ASSERT_TRUE(window);
    EXPECT_TRUE(window->Maximizable());
    std::vector<platform::AutomationProperty> told;
    // The event is not tied to one peer, so listening starts after the set-up. The order counts
    // too: the new state is told before the changed ability to maximize.
    auto listening = platform::AutomationPeer::EventRaised().Subscribe(
        [&](auto&, const platform::AutomationEventArgs& arguments) { told.push_back(arguments.property); });
    window->SetVisualState(platform::WindowVisualState::Maximized);
    EXPECT_EQ(told,
              std::vector({platform::AutomationProperty::WindowVisualState, platform::AutomationProperty::CanMaximize}));
    EXPECT_EQ(frame->WindowState(), WindowState::Maximized);
    EXPECT_THROW(peer->GetPattern<platform::ITransformProvider>()->Rotate(90), base::InvalidOperationException);
}

TEST(TitleBar, ArrangesItsPiecesInOneRow) {
    RegisterTypes();
    platform::HeadlessHost host;
    platform::ViewContext::Scope scope(host.View());
    auto panel = Make<TitleBarPanel>();
    auto add = [&](double width, void (*mark)(platform::DependencyObject&, bool)) {
        auto piece = Make<platform::Border>();
        piece->SetWidth(width);
        piece->SetHeight(23);
        if (mark) mark(*piece, true);
        panel->Children().Add(piece);
        return piece;
    };
    auto icon = add(16, &TitleBarPanel::SetIsIcon);
    auto header = add(100, &TitleBarPanel::SetIsHeader);
    header->SetWidth(platform::Auto);
    header->SetMinWidth(0);
    auto text = Make<platform::Border>();
    text->SetWidth(100);
    header->SetChild(text);
    auto filler = add(platform::Auto, &TitleBarPanel::SetIsFiller);
    auto first = add(20, nullptr);
    auto second = add(20, nullptr);
    host.SetContent(panel);
    auto places = [&](double width) {
        panel->Measure({width, 24});
        panel->Arrange({0, 0, width, 24});
        std::vector<double> starts;
        for (const auto& piece : {icon, header, filler, first, second}) {
            starts.push_back(piece->TransformToVisual(panel.get()).Transform({}).x);
        }
        return starts;
    };
    // 16 + 100 puts the filler at 116, and the last two pieces take the right end from 300 - 40 =
    // 260. At 130 they start at 90, which leaves the header 74 and the filler nothing.
    EXPECT_EQ(places(300), std::vector<double>({0, 16, 116, 260, 280}));
    // Taken from the measuring at 300: 16 + 100 + 20 + 20, with nothing for the filler.
    EXPECT_EQ(panel->DesiredSize(), Size(156, 24));
    EXPECT_EQ(places(130), std::vector<double>({0, 16, 90, 90, 110}));
}

// --- Keeping together

struct FixedBounds : IBoundsProvider {
    explicit FixedBounds(const Rect& bounds) : bounds(bounds) {}
    Rect Bounds() const override { return bounds; }
    Rect bounds;
};

TEST(Magnetism, PullsEdgesThatComeNear) {
    FixedBounds other({0, 0, 100, 100});
    FixedBounds moving({});
    const std::vector<const IBoundsProvider*> windows{&other, &moving};
    const std::pair<Point, Point> cases[] = {
        {{103, 50}, {101, 50}},   {{105, 50}, {101, 50}},  // beside it, with a gap
        {{106, 50}, {106, 50}},                            // too far
        {{101, 3}, {101, 0}},                              // level with it
        {{103, 104}, {103, 101}},                          // below: too far down to count as beside
    };
    for (const auto& [from, to] : cases) {
        // The 1 is the gap to keep and the 5 bounds the pull. Left edges at 103 and 105 go to 100
        // + 1 = 101, and 106 stays. Tops line up without a gap, 3 with 0.
        auto bounds = MagnetismHelper::GetMagneticMoveLocation({1, 5}, windows, moving, {from, Size(50, 70)});
        EXPECT_EQ(bounds, Rect(to, Size(50, 70))) << from.x << ", " << from.y;
    }
    EXPECT_EQ(MagnetismHelper::GetMagneticResizeLocation({1, 5}, windows, moving, {103, 50, 50, 70}, 103, Side::Left), 101);
    EXPECT_EQ(MagnetismHelper::GetMagneticResizeLocation({1, 5}, windows, moving, {20, 110, 78, 70}, 98, Side::Right), 98);
    EXPECT_EQ(MagnetismHelper::GetMagneticMoveLocation({1, 0}, windows, moving, {103, 50, 50, 70}).x, 103);
}

TEST(Magnetism, KeepsNewWindowsInSight) {
    const Rect area(0, 0, 800, 600);
    // 70 have to stay in sight, so the left edge goes back to 800 - 70. Asking for 10 still leaves
    // 20. At 900 the window is wholly outside and comes in completely, to 800 - 300.
    EXPECT_EQ(MagnetismHelper::SnapToBounds({790, 10, 300, 100}, area, 70).x, 730);
    EXPECT_EQ(MagnetismHelper::SnapToBounds({790, 10, 300, 100}, area, 10).x, 780);
    EXPECT_EQ(MagnetismHelper::SnapToBounds({900, 10, 300, 100}, area, 70).x, 500);
    EXPECT_EQ(MagnetismHelper::SnapToBounds({-290, -500, 300, 100}, area, 70).Position(), Point(-230, 0));
    EXPECT_EQ(MagnetismHelper::SnapToBounds({900, 10, 300, 100}, {}, 70).x, 900);
}

// --- Floating windows

using FloatingWindowTest = DockingTest;

TEST_F(FloatingWindowTest, LastsAsLongAsItsDockHostIsOpen) {
    auto sized = site->FloatingWindowOpening().Subscribe([](auto&, FloatingWindowOpeningEventArgs& arguments) {
        if (arguments.size.width == 333) arguments.size = {640, 480};
    });
    auto tool = Tool(u"tool");
    tool->Float(std::nullopt, Size(333, 200));
    host.RunUntilIdle();
    ASSERT_EQ(site->GetHostedFloatingWindows().size(), 1u);
    // Held weakly, so that the test itself does not keep the frame alive and the check for its
    // release further down means something.
    WeakRef<FloatingWindowControl> frame = site->GetHostedFloatingWindows()[0];
    EXPECT_EQ(frame.lock()->Bounds().Size(), Size(640, 480));
    auto* dockHost = tool->GetDockHost();
    EXPECT_EQ(dockHost->FloatingWindowSize(), Size(640, 480));
    frame.lock()->SetLeft(77);
    EXPECT_EQ(dockHost->FloatingWindowLocation()->x, 77);

    tool->SetCanClose(false);
    frame.lock()->Close();
    EXPECT_TRUE(tool->IsOpen());
    tool->SetCanClose(true);
    frame.lock()->Close();
    host.RunUntilIdle();
    EXPECT_FALSE(tool->IsOpen());
    EXPECT_TRUE(site->GetHostedFloatingWindows().empty());
    EXPECT_TRUE(frame.expired());

    tool->Open();
    host.RunUntilIdle();
    ASSERT_EQ(site->GetHostedFloatingWindows().size(), 1u);
    EXPECT_EQ(site->GetHostedFloatingWindows()[0]->Left(), 77);
}

TEST_F(FloatingWindowTest, StaysInSightWhenTheWindowShrinks) {
    auto tool = Tool(u"tool");
    tool->Float(Point(900, 700), Size(300, 200));
    host.RunUntilIdle();
    auto frame = site->GetHostedFloatingWindows()[0];
    EXPECT_EQ(frame->Bounds().Position(), Point(900, 700));
    host.Resize({600, 400});
    // The old corner lies outside 600 by 400, so the frame is brought in whole: 600 - 300 and 400
    // - 200.
    EXPECT_EQ(frame->Bounds().Position(), Point(300, 200));
    tool->Close();
    tool->Float(Point(200, -150), Size(300, 200));
    host.RunUntilIdle();
    EXPECT_EQ(site->GetHostedFloatingWindows()[0]->Top(), 0);
}

TEST_F(FloatingWindowTest, FadesWhileNobodyUsesIt) {
    site->SetInactiveFloatingWindowFadeDelay(1000);
    site->SetInactiveFloatingWindowFadeDuration(500);
    auto document = OpenDocument(u"doc");
    auto tool = Tool(u"tool");
    tool->Float(Point(300, 300), Size(200, 200));
    host.RunUntilIdle();
    auto frame = site->GetHostedFloatingWindows()[0];
    host.Advance(2s);
    EXPECT_EQ(frame->Opacity(), 1);
    document->Activate();
    // Time counts from the moment the document takes over: 900 ms is within the delay of 1000, and
    // 1600 ms is past delay and fade together, 1500.
    host.Advance(900ms);
    EXPECT_EQ(frame->Opacity(), 1);
    host.Advance(700ms);
    EXPECT_EQ(frame->Opacity(), 0.25);
    host.MovePointer({400, 400});
    EXPECT_EQ(frame->Opacity(), 1);
}

TEST_F(FloatingWindowTest, NothingKeepsADockSiteWithFloatingWindowsAlive) {
    Tool(u"tool")->Float(Point(300, 300), Size(200, 200));
    OpenDocument(u"doc");
    host.RunUntilIdle();
    WeakRef<DockSite> weakSite = site;
    WeakRef<FloatingWindowControl> frame = site->GetHostedFloatingWindows()[0];
    // Gives up the references held by the host and the fixture. Pending work runs afterwards, as
    // it may hold the last ones; a site and frame that kept each other alive would then still be
    // there.
    host.SetContent(nullptr);
    workspace = nullptr;
    mdiHost = nullptr;
    site = nullptr;
    host.RunUntilIdle();
    EXPECT_TRUE(frame.expired());
    EXPECT_TRUE(weakSite.expired());
}

}  // namespace
}  // namespace veltramond::docking
