/*
 * Runs several headless windows on one thread and checks what happens to shared things when one of
 * them closes: timers, animations, posted work, brushes, popups and the clock. The SeveralWindows
 * fixture has a first window that tests can destroy early and a second one that stays and holds
 * the target button. Tests make a window current with a ViewContext::Scope, start or post
 * something there, reset the window, and then advance the second one to see whether the work goes
 * on. The last tests use one window or none.
 */
#include "veltramond/platform/animation/storyboard.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/controls/tool_tip.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/elements/canvas_control.h"
#include "veltramond/platform/elements/element_painter.h"
#include "veltramond/platform/elements/shapes.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/windows/application.h"
#include "veltramond/platform/windows/dispatcher_timer.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/popup.h"

#include <gtest/gtest.h>
#include <latch>
#include <optional>
#include <thread>

namespace veltramond::platform {
namespace {

using namespace std::chrono_literals;

// Builds an animation of the opacity from 0 to 1 in one second and leaves it to the caller to
// begin it.
Ref<Storyboard> Fade(const Ref<UIElement>& element, bool isEndless = false) {
    auto animation = Make<DoubleAnimation>();
    animation->SetFrom(0.0);
    animation->SetTo(1.0);
    animation->SetDuration(Duration(1s));
    animation->SetRepeatForever(isEndless);
    Storyboard::SetTarget(*animation, element);
    Storyboard::SetTargetProperty(*animation, u"Opacity");
    auto storyboard = Make<Storyboard>();
    storyboard->Children().Add(animation);
    return storyboard;
}

class SeveralWindows : public testing::Test {
protected:
    SeveralWindows() {
        RegisterTypes();
        second.SetContent(target);
    }

    // Held by pointer so that a test can close it with reset(), and declared first, so it is the
    // older window.
    std::unique_ptr<HeadlessHost> first = std::make_unique<HeadlessHost>();
    HeadlessHost second;
    Ref<Button> target = Make<Button>();
};

TEST_F(SeveralWindows, KeepTimersAndAnimationsWhenTheFirstOneCloses) {
    int ticks = 0;
    DispatcherTimer timer(100ms);
    auto tick = timer.Tick().Subscribe([&](auto&, auto) { ++ticks; });
    auto fade = Fade(target);
    bool hasEnded = false;
    auto completed = fade->Completed().Subscribe([&](auto&, auto) { hasEnded = true; });
    {
        // Timer and animation start while the first window is current, although the target stands
        // in the second. Closing the first must not stop them.
        ViewContext::Scope code(first->View());
        timer.Start();
        fade->Begin();
    }
    first.reset();
    second.Advance(500ms);
    // 500 ms hold five ticks of 100 ms and half of the one-second fade. With the next 600 ms the
    // fade is past its end.
    EXPECT_EQ(ticks, 5);
    EXPECT_NEAR(target->Opacity(), 0.5, 0.05);
    second.Advance(600ms);
    EXPECT_TRUE(hasEnded);
}

/// Posts to the first window before and after that closes, from this thread and another, and looks where it runs.
TEST_F(SeveralWindows, GoOnWithTheWorkOfOneThatHasClosed) {
    std::vector<std::string> log;
    // Gives back work that logs its name and whether the second window is current while it runs.
    // The name is copied, as the work runs after this call has returned.
    auto work = [&](std::string what) {
        return [&, what] { log.push_back((ViewContext::Current() == &second.View() ? "second: " : "?: ") + what); };
    };
    // Holds the pool's job back until the first window has closed, so the coroutine has to resume
    // without the window it began in.
    std::latch mayEnd(1);
    // A coroutine's captures live in the lambda object, so awaiting must outlive the task.
    // Declared before it, it does.
    auto awaiting = [&]() -> base::Task<> {
        co_await base::RunOnThreadPool([&] { mayEnd.wait(); });
        work("awaited")();
    };
    // Shared ownership lets the test post through the dispatcher after its window is gone.
    auto dispatcher = first->View().SharedDispatcher();
    std::optional<base::Task<>> task;
    {
        ViewContext::Scope code(first->View());
        task = awaiting();
    }
    dispatcher->RunAsync(CoreDispatcherPriority::Low, work("low")).Forget();
    dispatcher->Post(work("before"));
    second.View().Dispatcher().Post(work("own"));
    first.reset();
    dispatcher->Post(work("after"));
    std::thread([&] { dispatcher->Post(work("from afar")); }).join();
    // Closing and posting run nothing by themselves; the work waits for a turn of the second
    // window.
    EXPECT_TRUE(log.empty());
    second.RunTurn();
    // The window's own work comes first, then that of the closed one in the order of posting,
    // across threads too. "low" was posted first of those but comes last because of its priority.
    EXPECT_EQ(log, (std::vector<std::string>{"second: own", "second: before", "second: after", "second: from afar",
                                             "second: low"}));
    mayEnd.count_down();
    while (!task->IsCompleted()) second.RunTurn();
    EXPECT_EQ(log.back(), "second: awaited");
}

/// Another thread posts all the time while one closes.
TEST_F(SeveralWindows, LoseNoWorkOnTheWay) {
    constexpr int Posts = 300;
    for (int round = 0; round < 20; ++round) {
        // Must exist before the other closes, since it is the one that runs what is left over.
        HeadlessHost other;
        auto closing = std::make_unique<HeadlessHost>();
        auto dispatcher = closing->View().SharedDispatcher();
        int count = 0;
        // Lets both threads go at the same moment, so that posting and closing overlap. The rounds
        // repeat this to meet different timings.
        std::latch start(2);
        std::thread worker([&] {
            start.arrive_and_wait();
            for (int i = 0; i < Posts; ++i) dispatcher->Post([&] { ++count; });
        });
        start.arrive_and_wait();
        closing.reset();
        // After this all 300 are posted, so one run until idle has to bring the count to its full
        // value.
        worker.join();
        other.RunUntilIdle();
        ASSERT_EQ(count, Posts);
    }
}

TEST(Timers, StartInAnyCodeOfTheWindowsThread) {
    int ticks = 0;
    DispatcherTimer timer(100ms);
    auto tick = timer.Tick().Subscribe([&](auto&, auto) { ++ticks; });
    HeadlessHost host;
    // Neither a scope nor a window at the time the timer was made is needed: a window on this
    // thread is enough. The thread below has none, so there Start must throw.
    timer.Start();
    host.Advance(100ms);
    EXPECT_EQ(ticks, 1);
    std::thread([&] { EXPECT_THROW(DispatcherTimer().Start(), base::InvalidOperationException); }).join();
}

TEST(LastWindow, EndsWithAllThatItHadToDo) {
    std::string log;
    // Gives back work that owns an integer, with link watching it. The link expires when the work
    // is freed, and a "!" in the log would show that it ran.
    auto hold = [&log](std::weak_ptr<int>& link) {
        auto held = std::make_shared<int>();
        link = held;
        return [held, &log] { log += "!"; };
    };
    std::weak_ptr<int> before, after;
    auto host = std::make_unique<HeadlessHost>();
    auto dispatcher = host->View().SharedDispatcher();
    auto element = Make<Button>();
    dispatcher->Post(hold(before));
    // The last window goes with its work still waiting. That work must be freed at once and not
    // run.
    host.reset();
    EXPECT_TRUE(before.expired());
    // What a worker brings holds elements: it is freed where they belong.
    std::thread([&] { dispatcher->Post(hold(after)); }).join();
    EXPECT_FALSE(after.expired());
    // Asked for by an element while no window exists, so it waits for the next one and runs there,
    // whereas the worker's late post is freed without running.
    element->RunLater([&] { log += "new"; });
    host = std::make_unique<HeadlessHost>();
    host->RunUntilIdle();
    EXPECT_TRUE(after.expired());
    EXPECT_EQ(log, "new");
}

TEST_F(SeveralWindows, OpenMenusAndTipsWhereTheirElementStands) {
    // The first window is current, but the target stands in the second, and that must decide where
    // menu and tip open.
    ViewContext::Scope code(first->View());
    auto menu = Make<MenuFlyout>();
    menu->Items().Add(Make<MenuFlyoutItem>());
    menu->ShowAt(*target);
    EXPECT_EQ(second.View().OpenPopups().size(), 1u);
    menu->Hide();
    auto tip = Make<ToolTip>();
    tip->SetPlacementTarget(target);
    tip->SetIsOpen(true);
    EXPECT_EQ(tip->View(), &second.View());
    EXPECT_TRUE(first->View().OpenPopups().empty());
}

TEST_F(SeveralWindows, PaintASharedBrushInBoth) {
    auto brush = Make<SolidColorBrush>(Colors::Gray);
    for (auto* host : {first.get(), &second}) {
        auto ground = Make<Rectangle>();
        ground->SetFill(brush);
        host->SetContent(ground);
    }
    // Changes one brush that two windows paint with. Just the first is run next, so the check
    // after it shows that the second has been told as well.
    brush->SetColor(Colors::Black);
    first->RunUntilIdle();
    EXPECT_TRUE(ElementPainter::IsNeeded(*second.Window().Content())) << "it has been woken";
    second.RunUntilIdle();
    for (auto* host : {first.get(), &second}) EXPECT_EQ(host->Picture().PixelAt(5, 5), Colors::Black);
}

TEST_F(SeveralWindows, LeaveTheClockInOrderWhicheverClosesFirst) {
    // The second window stays between an older and a newer one that both close. Time must still
    // advance with it.
    auto third = std::make_unique<HeadlessHost>();
    first.reset();
    third.reset();
    auto before = base::Clock::Current().SteadyNow();
    second.Advance(3s);
    EXPECT_EQ(base::Clock::Current().SteadyNow() - before, 3s);

    auto early = std::make_unique<base::ManualClock>();
    auto late = std::make_unique<base::ManualClock>();
    // Destroyed in the order of creation, not the reverse. Afterwards the clock from before must
    // be the current one again.
    early.reset();
    late.reset();
    EXPECT_EQ(base::Clock::Current().SteadyNow() - before, 3s);
}

/// Its content may be shown again in another one.
TEST_F(SeveralWindows, TellAllThatStoodInOneThatItIsGone) {
    // Held by the test as well, so it outlives the window and can be asked whether it is loaded.
    auto content = Make<StackPanel>();
    int unloaded = 0;
    auto left = content->Unloaded().Subscribe([&](auto&, auto) { ++unloaded; });
    first->SetContent(content);
    first.reset();
    EXPECT_EQ(unloaded, 1);
    EXPECT_FALSE(content->IsLoaded());
}

TEST_F(SeveralWindows, CloseWhoeverFailsOnIt) {
    std::vector<std::u16string> failures;
    auto reported =
        Application::Current().UnhandledException().Subscribe([&](auto&, UnhandledExceptionEventArgs& arguments) {
            failures.push_back(arguments.Message());
            // Marks the failure as handled, so that it goes no further and the closing continues.
            arguments.SetHandled(true);
        });
    auto panel = Make<StackPanel>();
    first->SetContent(panel);
    ViewContext::Scope code(first->View());
    // Opens a popup for owner whose Closed handler throws. The tuple keeps popup, child and
    // subscription alive until the window closes.
    auto open = [&](FrameworkElement& owner, const char16_t* failure) {
        auto popup = Make<Popup>();
        auto child = Make<Button>();
        popup->SetChild(child);
        auto closed = popup->Closed().Subscribe([=](auto&, auto) { throw base::InvalidOperationException(failure); });
        popup->OpenFor(&owner);
        return std::tuple(popup, child, std::move(closed));
    };
    auto outer = open(*panel, u"outer");
    // Belongs to the button inside the outer popup, so it must close before that one.
    auto inner = open(*std::get<1>(outer), u"inner");
    auto last = open(*panel, u"last");
    auto placed = Make<Popup>();
    panel->Children().Add(placed);
    auto closed = placed->Closed().Subscribe([](auto&, auto) { throw base::InvalidOperationException(u"in the page"); });
    placed->SetIsOpen(true);
    first.reset();
    // The popup in the page's own tree comes first, then the others from the last opened to the
    // first. All four are reported, so no failure keeps the rest from closing.
    EXPECT_EQ(failures, (std::vector<std::u16string>{u"in the page", u"last", u"inner", u"outer"}));
}

TEST(Animations, WithoutEndRestWhileNobodySeesThem) {
    RegisterTypes();
    HeadlessHost host;
    ViewContext::Scope code(host.View());
    auto panel = Make<StackPanel>();
    auto spinner = Make<Button>();
    panel->Children().Add(spinner);
    host.SetContent(panel);
    Fade(spinner, true)->Begin();
    // Counts the turns the view takes while the given time passes, which shows whether an
    // animation keeps it awake.
    auto turnsIn = [&](std::chrono::milliseconds time) {
        auto before = host.View().Turn();
        host.Advance(time);
        return host.View().Turn() - before;
    };
    EXPECT_GT(turnsIn(1s), 50);
    panel->SetVisibility(Visibility::Collapsed);
    // Finishes the work of hiding first, so that it does not count among the turns of rest.
    host.RunUntilIdle();
    EXPECT_LT(turnsIn(1s), 5);
    panel->SetVisibility(Visibility::Visible);
    EXPECT_GT(turnsIn(1s), 50);
}

TEST(CanvasControls, DrawAgainAfterAFailure) {
    HeadlessHost host;
    auto canvas = Make<CanvasControl>();
    int draws = 0;
    auto draw = canvas->Draw().Subscribe([&](auto&, DrawingSession& session) {
        // Fails on the first draw alone. Counting happens before the throw, so the second attempt
        // gets through and paints.
        if (++draws == 1) throw base::InvalidOperationException(u"not yet");
        session.FillRectangle({0, 0, 50, 50}, Colors::Gray);
    });
    host.SetContent(canvas);
    EXPECT_EQ(draws, 2);
    EXPECT_EQ(host.Picture().PixelAt(5, 5), Colors::Gray);
}

}  // namespace
}  // namespace veltramond::platform
