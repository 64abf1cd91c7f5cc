/*
 * Checks in which order and on which thread a view does its work, and which parts of the picture
 * it paints anew. The TurnTest cases queue work, input and timers, let the host go on with
 * RunTurn, RunUntilIdle or Advance, and compare the log their handlers wrote. The Painting cases
 * have a host of their own, change a property after the first picture and look at the painted
 * areas or at single pixels. Time passes for the timers only as Advance says.
 */
#include "veltramond/base/log.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/shapes.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/tests/box.h"
#include "veltramond/platform/windows/application.h"
#include "veltramond/platform/windows/dispatcher_timer.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>
#include <latch>
#include <thread>

namespace veltramond::platform {
namespace {

using namespace std::chrono_literals;
using Log = std::vector<std::string>;

class TurnTest : public testing::Test {
protected:
    // The text and `then` are copied into the work, so another thread may call this and go. The
    // log itself is written when the host runs its turn. What `then` throws ends up in the task
    // that is forgotten here, not in UnhandledException.
    void Post(CoreDispatcherPriority priority, std::string what, std::function<void()> then = nullptr) {
        host.View()
            .Dispatcher()
            .RunAsync(priority,
                      [=, this] {
                          log.push_back(what);
                          if (then) then();
                      })
            .Forget();
    }

    HeadlessHost host;
    // Makes the view the current one of the test's thread; HasThreadAccess and timers go by that.
    // It stands after the host so that it ends before it.
    ViewContext::Scope scope{host.View()};
    Log log;
};

TEST_F(TurnTest, RunsWorkOfObjectsLaterWhoeverAsks) {
    auto box = Make<Box>();
    host.SetContent(box);
    box->RunLater([&] { log.push_back("own thread"); });
    // Joined at once, which settles the order of the two entries.
    std::thread([&] { box->RunLater([&] { log.push_back("other thread"); }); }).join();
    EXPECT_EQ(log, Log());
    host.RunUntilIdle();
    EXPECT_EQ(log, (Log{"own thread", "other thread"}));
}

TEST_F(TurnTest, RunsItsStagesInOrder) {
    class Painted : public Box {
    public:
        explicit Painted(Log& log) : log(log) {}

    private:
        void OnRender(DrawingSession&) override { log.push_back("paint"); }
        Log& log;
    };
    auto box = Make<Painted>(log);
    host.SetContent(box);
    log.clear();

    box->onMeasure = [&] { log.push_back("layout"); };
    auto moved = box->PointerMoved().Subscribe([&](auto&, auto&) { log.push_back("input"); });
    DispatcherTimer timer(0ms);
    auto tick = timer.Tick().Subscribe([&](auto&, auto) {
        // With an interval of 0 it would be due again in the second turn and add an entry there.
        timer.Stop();
        log.push_back("timer");
    });
    timer.Start();
    Post(CoreDispatcherPriority::Idle, "idle");
    Post(CoreDispatcherPriority::Low, "low", [&] { box->InvalidateMeasure(); });
    // Run counts what waits before it starts: two pieces of normal work here. The third, posted by
    // the first of them, is left for the next turn.
    Post(CoreDispatcherPriority::Normal, "normal 1", [&] { Post(CoreDispatcherPriority::Normal, "next turn"); });
    Post(CoreDispatcherPriority::Normal, "normal 2");
    Post(CoreDispatcherPriority::High, "high");
    host.View().Post(PointerInput{.position = {1, 1}});
    // Two moves in a row are delivered as one, so "input" appears once.
    host.View().Post(PointerInput{.position = {2, 2}});
    box->InvalidateMeasure();
    box->InvalidateRender();
    EXPECT_TRUE(log.empty()) << "nothing runs inside the call that posts it";

    host.RunTurn();
    // The low work invalidates the layout that has just been done, so a second one follows it
    // before the single paint. Idle work has to wait until the turn after.
    EXPECT_EQ(log, (Log{"input", "high", "normal 1", "normal 2", "timer", "layout", "low", "layout", "paint"}));
    log.clear();
    host.RunTurn();
    EXPECT_EQ(log, (Log{"next turn", "idle"}));
}

TEST_F(TurnTest, KeepsTheObjectOfQueuedWorkAlive) {
    auto box = Make<Box>();
    std::weak_ptr<Box> link = box;
    host.View()
        .Dispatcher()
        .RunAsync(
            CoreDispatcherPriority::Normal, [&] { EXPECT_FALSE(link.expired()); }, box)
        .Forget();
    // From here on only the queued work holds the box, through the last argument of RunAsync. It
    // lets go once it has run.
    box.reset();
    host.RunTurn();
    EXPECT_TRUE(link.expired());
}

TEST_F(TurnTest, ReleasesWhatLeavesTheTreeAtItsEnd) {
    auto panel = Make<StackPanel>();
    panel->Children().Add(Make<Box>());
    // Taken from the collection, so that the test holds no strong reference of its own.
    std::weak_ptr<UIElement> link = panel->Children()[0];
    host.SetContent(panel);
    panel->Children().Clear();
    EXPECT_FALSE(link.expired()) << "it may be the one whose method is running";
    host.RunTurn();
    EXPECT_TRUE(link.expired());
}

TEST_F(TurnTest, ReportsFailuresAndGoesOn) {
    std::vector<std::u16string> failures;
    auto reported =
        Application::Current().UnhandledException().Subscribe([&](auto&, UnhandledExceptionEventArgs& arguments) {
            failures.push_back(arguments.Message());
            // Keeps these expected failures out of the log. The Application is shared by the whole
            // process, so the handler must go when the test ends, as `reported` does.
            arguments.SetHandled(true);
        });
    auto fail = [](const char16_t* what) { throw base::InvalidOperationException(what); };
    auto box = Make<Box>();
    auto loaded = box->Loaded().Subscribe([&](auto&, auto) { fail(u"loaded"); });
    auto moved = box->PointerMoved().Subscribe([&](auto&, auto&) { fail(u"input"); });
    DispatcherTimer timer(10ms);
    auto tick = timer.Tick().Subscribe([&](auto&, auto) {
        // Before the throw, which would skip it and leave the timer running.
        timer.Stop();
        fail(u"timer");
    });
    host.SetContent(box);
    timer.Start();
    host.MovePointer({1, 1});
    host.Advance(10ms);
    auto dragged = box->DragOver().Subscribe([&](auto&, auto&) { fail(u"drag"); });
    box->SetAllowDrop(true);
    host.View().Drags().Over({1, 1}, Make<DataPackage>()->GetView());
    host.View().Drags().Leave();
    // Set only now, since the first layout has to succeed for Loaded to be raised.
    box->onMeasure = [&] { fail(u"layout"); };
    box->InvalidateMeasure();
    // Four failures have been reported by now, and the turn still does its normal work; the layout
    // fails behind it.
    Post(CoreDispatcherPriority::Normal, "after");
    host.RunTurn();
    EXPECT_EQ(failures, (std::vector<std::u16string>{u"loaded", u"input", u"timer", u"drag", u"layout"}));
    EXPECT_EQ(log, Log{"after"});
}

TEST_F(TurnTest, TicksByTheClockAndCanBeChangedInATick) {
    DispatcherTimer timer(20s);
    auto tick = timer.Tick().Subscribe([&](auto&, auto) {
        log.push_back("tick");
        if (log.size() == 2) timer.SetInterval(1s);
        if (log.size() == 3) timer.Stop();
    });
    timer.Start();
    host.Advance(19s);
    // At 19 s the wait begins again, so the first tick comes at 39 s and not at 20 s. The second
    // comes at 59 s and shortens the interval, the third at 60 s and stops the timer; the last 100
    // s bring nothing.
    timer.SetInterval(20s);  // starts the wait anew
    host.Advance(19s);
    EXPECT_EQ(log.size(), 0u);
    host.Advance(1s);
    EXPECT_EQ(log.size(), 1u);
    host.Advance(20s);
    host.Advance(1s);
    host.Advance(100s);
    EXPECT_EQ(log.size(), 3u);
}

TEST_F(TurnTest, AwaitsInItsOwnView) {
    // Holds the worker back until the log has been checked with the operation still waiting.
    std::latch mayEnd(1);
    // The box is a parameter by value and so lives in the coroutine's frame. The captures live in
    // `operation` itself, which therefore has to outlive the task.
    auto operation = [&](Ref<Box> box) -> base::Task<> {
        co_await base::CompletedTask();
        log.push_back("at once");
        int result = co_await base::RunOnThreadPool([&] {
            mayEnd.wait();
            return 42;
        });
        EXPECT_EQ(ViewContext::Current(), &host.View());
        EXPECT_EQ(box.use_count(), 1) << "a waiting operation keeps its object alive";
        log.push_back(std::to_string(result));
    };
    auto task = operation(Make<Box>());
    EXPECT_EQ(log, Log{"at once"});
    mayEnd.count_down();
    // Turns have to go on while waiting, because the rest of the operation runs in this view.
    while (!task.IsCompleted()) {
        host.RunTurn();
        std::this_thread::sleep_for(1ms);
    }
    EXPECT_EQ(log, (Log{"at once", "42"}));
}

TEST_F(TurnTest, LetsKeysWaitUntilTheirTargetIsThere) {
    auto content = Make<Box>();
    host.SetContent(content);
    auto moved = content->PointerMoved().Subscribe([&](auto&, auto&) { log.push_back("pointer"); });
    auto typed = host.View().CoreWindow().CharacterReceived().Subscribe([&](auto&, auto&) { log.push_back("key"); });
    std::optional<ViewContext::KeyPause> pause(host.View());
    host.MovePointer({1, 1});
    // The pause holds back this key and also the move behind it, since input keeps its order. The
    // move before it has already been delivered.
    host.Type(u"a");
    host.MovePointer({2, 2});
    EXPECT_EQ(log, Log{"pointer"});
    pause.reset();
    host.RunUntilIdle();
    EXPECT_EQ(log, (Log{"pointer", "key", "pointer"}));
}

TEST_F(TurnTest, EndsBeforeAPauseOfItsKeys) {
    auto second = std::make_unique<HeadlessHost>();
    // Outlives its view: the host goes first, and the pause ends with the test. Getting through
    // that is the whole check.
    ViewContext::KeyPause pause(second->View());
    second.reset();
}

TEST_F(TurnTest, ReachesWhatStandsInNoWindowFromAnyThread) {
    auto second = std::make_unique<HeadlessHost>();
    const Ref<DependencyObject> objects[] = {Make<Box>(), Make<TranslateTransform>()};
    for (const auto& object : objects) {
        // The new thread has no current view, so the dispatcher that opened last is meant to take
        // the work: that of `second`. Once `second` is gone, it is the fixture's.
        std::thread([&] {
            object->Dispatcher()->RunAsync(CoreDispatcherPriority::Normal, [&] { log.push_back("reached"); }).Forget();
        }).join();
    }
    second->RunTurn();
    EXPECT_EQ(log, (Log{"reached", "reached"}));
    second.reset();
    std::thread([&] { EXPECT_EQ(objects[0]->Dispatcher().get(), &host.View().Dispatcher()); }).join();
}

TEST_F(TurnTest, TakesWorkFromAnyThread) {
    auto& dispatcher = host.View().Dispatcher();
    EXPECT_TRUE(dispatcher.HasThreadAccess());
    std::thread([&] {
        EXPECT_FALSE(dispatcher.HasThreadAccess());
        EXPECT_EQ(Window::Current(), nullptr);
        Post(CoreDispatcherPriority::Normal, "posted");
    }).join();
    host.RunTurn();
    EXPECT_EQ(log, Log{"posted"});
}

TEST(Painting, TouchesOnlyWhatLooksDifferent) {
    HeadlessHost host;
    auto panel = Make<StackPanel>();
    auto caret = Make<Box>(Size{2, 10});
    auto text = Make<Box>(Size{300, 100});
    auto brush = Make<SolidColorBrush>(Colors::Black);
    auto ground = Make<StackPanel>();
    ground->SetBackground(brush);
    ground->SetHeight(50);
    // Otherwise it would be stretched, and the painted area would be wider than 2.
    caret->SetHorizontalAlignment(HorizontalAlignment::Left);
    panel->Children().Add(caret);
    panel->Children().Add(text);
    panel->Children().Add(ground);
    host.SetContent(panel);
    // The first picture has been painted already; only what comes after it counts.
    text->painted = 0;
    int measured = caret->measured;

    caret->SetOpacity(0);
    host.RunTurn();
    EXPECT_EQ(host.PaintedAreas(), std::vector<Rect>{Rect(0, 0, 2, 10)});
    EXPECT_EQ(text->painted, 0);
    EXPECT_EQ(caret->measured, measured);

    brush->SetColor(Colors::Gray);  // whoever uses it is painted again
    host.RunTurn();
    // The ground lies below the caret and the text, 10 + 100 = 110 down.
    EXPECT_EQ(host.PaintedAreas(), std::vector<Rect>{Rect(0, 110, 800, 50)});

    int frames = host.FrameCount();
    host.MovePointer({100, 50});
    host.RunTurn();
    EXPECT_EQ(host.FrameCount(), frames);
    EXPECT_EQ(text->painted, 0);
}

TEST(Painting, ShowsWhatHasChangedOutOfSight) {
    HeadlessHost host;
    auto window = Make<StackPanel>();
    auto strip = Make<StackPanel>();
    auto row = Make<StackPanel>();
    auto mark = Make<Rectangle>();
    auto brush = Make<SolidColorBrush>(Colors::Black);
    auto scroll = Make<TranslateTransform>();
    auto shift = Make<TranslateTransform>();
    // Moves the strip far below the clip, which ends at 100. The mark then changes its colour and
    // place where nobody sees it, and the turn has nothing of it to show.
    scroll->SetY(500);
    strip->SetRenderTransform(scroll);
    mark->SetRenderTransform(shift);
    mark->SetFill(brush);
    mark->SetHeight(10);
    row->Children().Add(mark);
    strip->Children().Add(row);
    window->Children().Add(strip);
    window->SetClip(Make<RectangleGeometry>(Rect(0, 0, 800, 100)));
    host.SetContent(window);

    brush->SetColor(Colors::Gray);
    shift->SetY(50);
    host.RunTurn();
    EXPECT_NE(host.Picture().PixelAt(5, 55), Colors::Gray);
    // Only the strip moves here. The mark has to appear with what it took on while hidden: gray,
    // and 50 below its place in the layout.
    scroll->SetY(0);
    host.RunTurn();
    EXPECT_EQ(host.Picture().PixelAt(5, 55), Colors::Gray);
    EXPECT_EQ(host.View().HitTest({5, 55}), mark);
}

/// A pixel on the border of two elements belongs to one of them, whichever changes.
TEST(Painting, LeavesNoGapsBetweenPixels) {
    HeadlessHost host;
    auto panel = Make<StackPanel>();
    std::vector<Ref<Rectangle>> rows;
    for (int i = 0; i < 20; ++i) {
        rows.push_back(Make<Rectangle>());
        rows.back()->SetHeight(10);
        rows.back()->SetFill(Make<SolidColorBrush>(Colors::Black));
        panel->Children().Add(rows.back());
    }
    auto zoom = Make<ScaleTransform>();
    // The edges now fall within pixels, the first at 11.17 and the last at 223.4. Rows 0 to 222
    // are covered in full, which is why the check below ends at 223.
    zoom->SetScaleY(1.117);
    panel->SetRenderTransform(zoom);
    host.SetContent(panel);
    for (const auto& row : rows) {
        // The colour stays the same, so whatever painting one row alone does to the pixel it
        // shares with its neighbour would show.
        row->SetFill(Make<SolidColorBrush>(Colors::Black));
        host.RunTurn();
    }
    for (int y = 0; y < 223; ++y) EXPECT_EQ(host.Picture().PixelAt(5, y), Colors::Black) << y;
}

TEST(Painting, ShowsTheNeighboursOfWhatIsEndless) {
    HeadlessHost host;
    auto window = Make<StackPanel>();
    auto panel = Make<StackPanel>();
    auto mark = Make<Rectangle>();
    auto text = Make<TextBlock>();
    mark->SetFill(Make<SolidColorBrush>(Colors::Black));
    mark->SetHeight(10);
    text->SetText(u"x");
    panel->SetClip(Make<RectangleGeometry>(Rect(0, 0, 800, 100)));
    panel->Children().Add(mark);
    panel->Children().Add(text);
    window->Children().Add(panel);
    host.SetContent(window);
    // Gives the text no finite size. The change of the mark beside it must reach the picture all
    // the same.
    text->SetFontSize(Infinity);
    mark->SetFill(Make<SolidColorBrush>(Colors::Gray));
    host.RunTurn();
    EXPECT_EQ(host.Picture().PixelAt(5, 5), Colors::Gray);
}

/// What is rounded within something rounded is painted up to a pixel from its place.
TEST(Painting, ReachesWhatIsRounded) {
    HeadlessHost host;
    auto window = Make<StackPanel>();
    auto moved = Make<StackPanel>();
    auto outer = Make<StackPanel>();
    auto inner = Make<StackPanel>();
    inner->SetHeight(10);
    inner->Children().Add(Make<StackPanel>());
    outer->Children().Add(inner);
    moved->Children().Add(outer);
    window->Children().Add(moved);
    for (const auto& panel : {outer, inner}) {
        // Each half is rounded up on its own, so `inner` is painted from row 2 although the
        // margins add up to 1. An area worked out from the unrounded sum would miss its last row.
        panel->SetMargin({0, 0.5, 0, 0});
        panel->SetUseLayoutRounding(true);
    }
    host.SetContent(window);
    auto rows = [&] {
        host.RunTurn();
        std::string colors;
        for (int y = 0; y < 15; ++y) colors += host.Picture().PixelAt(5, y) == Colors::White ? '.' : 'X';
        return colors;
    };
    EXPECT_EQ(rows(), "...............");
    inner->SetBackground(Make<SolidColorBrush>(Colors::Black));
    EXPECT_EQ(rows(), "..XXXXXXXXXX...");
    // Everything goes down by one row, so row 2 has to turn white again and row 12 black.
    moved->SetMargin({0, 1, 0, 0});
    EXPECT_EQ(rows(), "...XXXXXXXXXX..");
    moved->SetMargin({});
    EXPECT_EQ(rows(), "..XXXXXXXXXX...");
}

}  // namespace
}  // namespace veltramond::platform
