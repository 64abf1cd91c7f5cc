/*
 * Drives a headless window with made-up keys, pointers, fingers and drags and checks which
 * elements hear of them, and in what order. Handlers subscribed through the fixture write a word
 * into a shared log, which a test compares with the expected sequence after the input. What
 * happens before a handler is subscribed leaves no trace, so the order of setup and subscription
 * matters. The popup tests build on the same fixture and add a popup below the two boxes.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/input/focus_manager.h"
#include "veltramond/platform/tests/box.h"
#include "veltramond/platform/windows/application.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/popup.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

using namespace std::chrono_literals;
using Log = std::vector<std::string>;

/// Two boxes that take keys, side by side at the left edge, and everything that happens to them.
class InputTest : public testing::Test {
protected:
    // The panel stacks its children, so with boxes 10 high a covers y from 0 to 10 and b from 10
    // to 20. The points (5, 5) and (5, 15) used below hit a and b in turn.
    InputTest() {
        a->SetName(u"a");
        b->SetName(u"b");
        panel->SetName(u"panel");
        panel->Children().Add(a);
        panel->Children().Add(b);
        host.SetContent(panel);
    }

    static std::string NameOf(const Ref<UIElement>& element) {
        // The cast gives null both for no element and for one that is no FrameworkElement, so
        // either reads as "nothing".
        auto* named = dynamic_cast<FrameworkElement*>(element.get());
        return named ? base::ToUtf8(named->Name()) : "nothing";
    }
    // The focus manager is asked without naming a window, so the tests that use this open a
    // ViewContext::Scope on the host's view first.
    static std::string FocusedName() { return NameOf(FocusManager::GetFocusedElement()); }

    template <class Arguments>
    void Watch(RoutedEvent<Arguments>& event, std::string what, std::function<void(Arguments&)> then = nullptr) {
        // The word is logged before the extra handler runs, so an event shows up even if that
        // handler throws. Callers that pass a lambda must name the argument type, since it can't
        // be deduced from a lambda.
        subscriptions.push_back(event.Subscribe([this, what, then](UIElement&, Arguments& arguments) {
            log.push_back(what);
            if (then) then(arguments);
        }));
    }

    // Members are built in this order and destroyed in reverse: the host exists before the
    // elements, and the subscriptions go before the log that their handlers write to.
    HeadlessHost host;
    Ref<StackPanel> panel = Make<StackPanel>();
    Ref<KeyBox> a = Make<KeyBox>();
    Ref<KeyBox> b = Make<KeyBox>();
    Log log;
    std::vector<Subscription> subscriptions;
};

// --- Focus

TEST_F(InputTest, FocusIsAlreadyThereWhenItsEventsBubble) {
    a->Focus(FocusState::Programmatic);
    // Subscribed after a has the focus, so that first change stays out of the log. The panel hears
    // both events by bubbling, and even during the loss the focus already rests on b.
    Watch<RoutedEventArgs>(panel->LostFocus(), "lost", [&](RoutedEventArgs& arguments) {
        EXPECT_EQ(NameOf(arguments.OriginalSource()), "a");
        EXPECT_EQ(FocusedName(), "b");
    });
    Watch<RoutedEventArgs>(panel->GotFocus(), "got", [&](RoutedEventArgs& arguments) {
        EXPECT_EQ(NameOf(arguments.OriginalSource()), "b");
        EXPECT_EQ(FocusedName(), "b");
    });
    ViewContext::Scope scope(host.View());
    EXPECT_TRUE(b->Focus(FocusState::Keyboard));
    EXPECT_EQ(log, (Log{"lost", "got"}));
    EXPECT_EQ(b->FocusState(), FocusState::Keyboard);
}

TEST_F(InputTest, FocusArrivesWhoeverFailsOnIt) {
    int failures = 0;
    // Marking the failure as handled lets the test go on. Both handlers throw, so the count must
    // reach 2 while the focus change still succeeds and the second event is still raised.
    auto failed = Application::Current().UnhandledException().Subscribe([&](auto&, auto& failure) {
        failure.SetHandled(true);
        ++failures;
    });
    a->Focus(FocusState::Programmatic);
    Watch<RoutedEventArgs>(a->LostFocus(), "lost", [](auto&) { throw base::InvalidOperationException(u"test"); });
    Watch<RoutedEventArgs>(b->GotFocus(), "got", [](auto&) { throw base::InvalidOperationException(u"test"); });
    EXPECT_TRUE(b->Focus(FocusState::Keyboard));
    EXPECT_EQ(log, (Log{"lost", "got"}));
    EXPECT_EQ(failures, 2);
}

TEST_F(InputTest, FocusEndsWithWhateverHoldsIt) {
    ViewContext::Scope scope(host.View());
    Watch<RoutedEventArgs>(panel->LostFocus(), "lost");
    // The last way takes a out of the panel for good, and the loop doesn't put it back, so it has
    // to stay last.
    const std::function<void()> ends[] = {
        [&] { panel->SetVisibility(Visibility::Collapsed); },
        [&] { a->SetIsEnabled(false); },
        [&] { panel->Children().Remove(*a); },
    };
    for (const auto& end : ends) {
        a->SetIsEnabled(true);
        panel->SetVisibility(Visibility::Visible);
        ASSERT_TRUE(a->Focus(FocusState::Programmatic));
        // Cleared after the focus is set and before it is ended, so that exactly one loss is
        // counted for each way.
        log.clear();
        end();
        EXPECT_EQ(FocusedName(), "nothing");
        EXPECT_EQ(log, Log{"lost"});
    }
    EXPECT_FALSE(a->Focus(FocusState::Programmatic)) << "it stands in no window";
}

TEST_F(InputTest, FocusGoesAndComesWithTheWindow) {
    a->Focus(FocusState::Keyboard);
    host.SetActive(false);
    // The element loses its state while the window is inactive, but the window must remember both
    // the element and how it got the focus: Keyboard comes back, not Programmatic.
    EXPECT_EQ(a->FocusState(), FocusState::Unfocused);
    host.SetActive(true);
    EXPECT_EQ(a->FocusState(), FocusState::Keyboard);
}

TEST_F(InputTest, FocusOfNoTabStopGoesToTheFirstOneInside) {
    EXPECT_TRUE(panel->Focus(FocusState::Programmatic));
    EXPECT_EQ(a->FocusState(), FocusState::Programmatic);
    // Once a is no tab stop it refuses the focus, having no tab stop inside it either. With b
    // disabled too, the panel finds no candidate left and fails as well.
    a->SetIsTabStop(false);
    EXPECT_FALSE(a->Focus(FocusState::Programmatic));
    b->SetIsEnabled(false);
    EXPECT_FALSE(panel->Focus(FocusState::Programmatic));
}

TEST_F(InputTest, TabMovesTheFocusInTheOrderOfTheIndexes) {
    auto first = Make<KeyBox>();
    // Index 1 comes before the default index of a and b, although this box is the last child. Four
    // presses from no focus give first, a, b and then first again; Shift goes back round the end
    // to b.
    first->SetTabIndex(1);
    panel->Children().Add(first);
    std::vector<Ref<UIElement>> visited;
    for (int i = 0; i < 4; ++i) {
        host.PressKey(VirtualKey::Tab);
        visited.push_back(host.View().Focus().FocusedElement());
    }
    EXPECT_EQ(visited, (std::vector<Ref<UIElement>>{first, a, b, first}));
    host.PressKey(VirtualKey::Tab, VirtualKeyModifiers::Shift);
    EXPECT_EQ(host.View().Focus().FocusedElement(), b);
}

TEST_F(InputTest, TabStaysInACycle) {
    auto inside = Make<StackPanel>();
    std::vector<Ref<UIElement>> boxes{Make<KeyBox>(), Make<KeyBox>()};
    for (const auto& box : boxes) inside->Children().Add(box);
    auto cycle = Make<ContentControl>();
    // The control itself must not be a stop, or it would take a turn between its two boxes.
    cycle->SetIsTabStop(false);
    cycle->SetTabNavigation(KeyboardNavigationMode::Cycle);
    cycle->SetContent(inside);
    panel->Children().Add(cycle);
    host.RunUntilIdle();
    boxes[0]->Focus(FocusState::Programmatic);
    // Starting from box 0, three presses must alternate within the cycle, though a and b outside
    // could take the focus too.
    for (int index : {1, 0, 1}) {
        host.PressKey(VirtualKey::Tab);
        EXPECT_EQ(host.View().Focus().FocusedElement(), boxes[static_cast<size_t>(index)]);
    }
}

// --- Keys

TEST_F(InputTest, KeysTravelDownTheirWholeWayTwiceUntilSomebodyHandlesThem) {
    a->Focus(FocusState::Programmatic);
    Watch(a->PreviewKeyDown(), "preview a");
    Watch(panel->PreviewKeyDown(), "preview panel");
    Watch(a->KeyDown(), "a");
    Watch(panel->KeyDown(), "panel");
    host.KeyDown(VirtualKey::Escape);
    // Both passes run from the focused box up to the panel: first all previews, then the plain
    // events.
    EXPECT_EQ(log, (Log{"preview a", "preview panel", "a", "panel"}));

    log.clear();
    // The earlier handlers stay subscribed, so "a" is logged again before this one. Handling the
    // key stops the later handler on the same box as well as the way up to the panel.
    Watch<KeyRoutedEventArgs>(a->KeyDown(), "a handles it", [](auto& arguments) { arguments.SetHandled(true); });
    Watch(a->KeyDown(), "never");
    host.KeyDown(VirtualKey::Escape);
    EXPECT_EQ(log, (Log{"preview a", "preview panel", "a", "a handles it"}));
}

TEST_F(InputTest, KeysGoToTheContentWhenNothingHasTheFocus) {
    Watch(panel->KeyDown(), "panel");
    host.KeyDown(VirtualKey::Escape);
    EXPECT_EQ(log, Log{"panel"});
}

TEST_F(InputTest, ModifiersCountFromTheirOwnEventOn) {
    auto& keys = host.Window().CoreWindow();
    host.KeyDown(VirtualKey::LeftControl);
    host.SetActive(false);
    // Deactivating the window drops held keys, as their release may go elsewhere. The left key is
    // looked up here under the general Control.
    EXPECT_EQ(keys.GetKeyState(VirtualKey::Control), CoreVirtualKeyStates::None);

    Watch<KeyRoutedEventArgs>(panel->KeyDown(), "down", [&](auto& arguments) {
        // The right Shift is reported as plain Shift. It already counts as a modifier during its
        // own press and no longer during its own release; the exact match also shows that the lost
        // Control has not come back.
        EXPECT_EQ(arguments.Key(), VirtualKey::Shift);
        EXPECT_EQ(keys.KeyModifiers(), VirtualKeyModifiers::Shift);
    });
    Watch<KeyRoutedEventArgs>(panel->KeyUp(), "up",
                              [&](auto&) { EXPECT_EQ(keys.KeyModifiers(), VirtualKeyModifiers::None); });
    host.KeyDown(VirtualKey::RightShift);
    host.KeyUp(VirtualKey::RightShift);
    EXPECT_EQ(log, (Log{"down", "up"}));
}

TEST_F(InputTest, TellsWhatAKeyboardOnTheScreenCovers) {
    std::vector<double> heights;
    auto& pane = host.View().CoreWindow().InputPane();
    auto showing = pane.Showing().Subscribe([&](auto&, const Rect& covered) { heights.push_back(covered.height); });
    auto hiding = pane.Hiding().Subscribe([&](auto&, auto) { heights.push_back(0); });
    // Only changes are told: the second 200 and the second 0 raise nothing, so five calls leave
    // 200, 250 and 0.
    for (double height : {200.0, 200.0, 250.0, 0.0, 0.0}) pane.SetOccludedRect({0, 600 - height, 800, height});
    EXPECT_EQ(heights, (std::vector<double>{200, 250, 0}));
}

TEST_F(InputTest, CharactersFollowUnhandledKeys) {
    std::u32string typed;
    auto characters = host.Window().CoreWindow().CharacterReceived().Subscribe(
        [&](CoreWindow&, CharacterReceivedEventArgs& arguments) { typed += arguments.KeyCode(); });
    host.KeyDown(VirtualKey::A, u"a");
    // The first sign takes two UTF-16 units but must arrive as a single code point.
    host.Type(u"\U0001F600x");
    host.KeyDown(VirtualKey::LeftControl);
    // Control held alone keeps the "c" from being typed, whereas Control together with the right
    // Menu key lets the "@" through.
    host.KeyDown(VirtualKey::C, u"c");
    host.KeyDown(VirtualKey::RightMenu);  // AltGr reports both
    host.KeyDown(VirtualKey::Q, u"@");
    host.KeyUp(VirtualKey::RightMenu);
    host.KeyUp(VirtualKey::LeftControl);
    // From here on the key press counts as handled, so the "b" that comes with it must not be
    // typed.
    Watch<KeyRoutedEventArgs>(panel->KeyDown(), "", [](auto& arguments) { arguments.SetHandled(true); });
    host.KeyDown(VirtualKey::B, u"b");
    EXPECT_EQ(typed, U"a\U0001F600x@");
}

// --- Pointers

TEST_F(InputTest, PointersEnterAndLeaveEachElementOnce) {
    for (const auto& [element, name] : {std::pair<Ref<FrameworkElement>, std::string>{a, "a"}, {b, "b"}, {panel, "panel"}}) {
        Watch(element->PointerEntered(), "+" + name);
        Watch(element->PointerExited(), "-" + name);
    }
    host.MovePointer({5, 5});
    host.MovePointer({6, 6});
    host.MovePointer({5, 15});
    host.MovePointer({5, 300});
    // Entering goes from the outside in, leaving from the inside out. The move within a says
    // nothing, and the step from a to b doesn't leave the panel that holds both.
    EXPECT_EQ(log, (Log{"+panel", "+a", "-a", "+b", "-b", "-panel"}));
}

TEST_F(InputTest, PointerArgumentsAnswerLater) {
    Ref<PointerRoutedEventArgs> kept;
    Watch<PointerRoutedEventArgs>(b->PointerMoved(), "moved", [&](auto& arguments) {
        // Holding a shared reference keeps the arguments alive after the event has ended.
        kept = std::static_pointer_cast<PointerRoutedEventArgs>(arguments.shared_from_this());
        arguments.SetHandled(true);
    });
    host.MovePointer({5, 12});
    // The arguments must answer even when the element that received them is gone. Both positions
    // are (5, 12) because a starts at the window's corner.
    panel->Children().Remove(*b);
    host.Advance(400ms);
    ASSERT_TRUE(kept);
    kept->SetHandled(false);
    EXPECT_FALSE(kept->Handled());
    EXPECT_EQ(kept->GetPosition(nullptr), Point(5, 12));
    EXPECT_EQ(kept->GetPosition(a.get()), Point(5, 12));
}

TEST_F(InputTest, CaptureSendsEverythingToOneElement) {
    Watch<PointerRoutedEventArgs>(a->PointerPressed(), "pressed",
                                  [&](auto& arguments) { EXPECT_TRUE(a->CapturePointer(arguments.Pointer())); });
    Watch(a->PointerMoved(), "a moved");
    Watch(b->PointerMoved(), "b moved");
    Watch(a->PointerReleased(), "released");
    Watch(a->PointerExited(), "exited");
    Watch(a->PointerCaptureLost(), "lost");
    Watch(panel->PointerCaptureLost(), "never: it does not bubble");
    host.MovePointer({5, 5});
    host.PressPointer();
    // The point is far outside a, so a is told that the pointer has left, yet the move and the
    // release still go to it. Letting go of the button ends the capture by itself.
    host.MovePointer({-50, 1000});
    EXPECT_EQ(a->PointerCaptures().size(), 1u);
    host.ReleasePointer();
    EXPECT_EQ(log, (Log{"a moved", "pressed", "exited", "a moved", "released", "lost"}));
    EXPECT_TRUE(a->PointerCaptures().empty());
}

TEST_F(InputTest, CaptureLostComesOnceAndNotToWhoHasItAgain) {
    Pointer pointer;
    Watch<PointerRoutedEventArgs>(a->PointerPressed(), "pressed", [&](auto& arguments) {
        pointer = arguments.Pointer();
        a->CapturePointer(pointer);
        // Giving the pointer up and taking it again within one handler leaves a as its holder, so
        // no loss may be reported for the gap in between.
        a->ReleasePointerCaptures();
        EXPECT_TRUE(a->PointerCaptures().empty());
        a->CapturePointer(pointer);
    });
    Watch(a->PointerCaptureLost(), "lost");
    host.MovePointer({5, 5});
    host.PressPointer();
    EXPECT_EQ(log, Log{"pressed"});
    b->CapturePointer(pointer);
    // This turn lets the loss to b be reported while the button is still down. The release
    // afterwards must not tell a a second time.
    host.RunTurn();
    host.ReleasePointer();
    EXPECT_EQ(log, (Log{"pressed", "lost"}));
}

TEST_F(InputTest, DisabledElementsTakeNoPointersAndLetNoneThrough) {
    Watch(a->PointerPressed(), "a");
    Watch(panel->PointerPressed(), "panel");
    a->SetIsEnabled(false);
    host.Click({5, 5});
    // The press on the disabled box is not dropped: a stays silent and its panel hears it.
    EXPECT_EQ(log, Log{"panel"});
}

TEST_F(InputTest, TapsAreToldFromOtherMovements) {
    Watch(a->Tapped(), "tapped");
    Watch(a->DoubleTapped(), "double");
    Watch(a->RightTapped(), "right");
    Watch(a->Holding(), "holding");
    host.Click({5, 5});
    host.Click({5, 5});
    host.Click({5, 5});
    // The third click starts a new count after the double tap. Without this pause the fourth would
    // make a second double tap with it.
    host.Advance(1s);
    host.Click({5, 5});
    EXPECT_EQ(log, (Log{"tapped", "double", "tapped", "tapped"}));

    log.clear();
    host.PressPointer(PointerUpdateKind::RightButtonPressed);
    host.ReleasePointer(PointerUpdateKind::RightButtonReleased);
    host.PressPointer();
    host.MovePointer({5, 50});
    // Coming back to the starting point doesn't help: once the pointer has strayed, the press is
    // no tap.
    host.MovePointer({5, 5});
    host.ReleasePointer();
    EXPECT_EQ(log, Log{"right"}) << "what moves is no tap";

    log.clear();
    host.Touch(7, PointerInput::Kind::Pressed, {5, 5});
    host.Advance(600ms);
    host.Touch(7, PointerInput::Kind::Released, {5, 5});
    // A long touch counts as a right tap and gives no plain tap on release.
    EXPECT_EQ(log, (Log{"holding", "right"}));

    log.clear();
    for (uint32_t finger : {8, 9}) {  // a finger that comes back is another pointer
        host.Touch(finger, PointerInput::Kind::Pressed, {5, 5});
        host.Touch(finger, PointerInput::Kind::Released, {5, 5});
    }
    // The two touches have different pointer numbers, so the double tap has to be recognised
    // across pointers.
    EXPECT_EQ(log, (Log{"tapped", "double"}));
}

TEST_F(InputTest, WheelsThatDoNotTurnSayNothing) {
    std::vector<int> deltas;
    Watch<PointerRoutedEventArgs>(panel->PointerWheelChanged(), "", [&](auto& arguments) {
        deltas.push_back(arguments.GetCurrentPoint(nullptr).properties.mouseWheelDelta);
    });
    host.MovePointer({5, 5});
    host.Wheel(30);
    host.Wheel(0);
    host.Wheel(-120, true);
    // A turn smaller than a full notch of 120 is passed on as it is, and a turn of 0 raises no
    // event.
    EXPECT_EQ(deltas, (std::vector<int>{30, -120}));
}

TEST_F(InputTest, PointersThatRestEnterWhatMovesBelowThem) {
    host.MovePointer({5, 15});
    Watch(a->PointerEntered(), "+a");
    Watch(b->PointerExited(), "-b");
    // Growing a to 20 pushes b down, so the resting pointer at y = 15 is now over a. One turn must
    // bring the exit and the entry without any movement.
    a->wish = {10, 20};
    a->InvalidateMeasure();
    host.RunTurn();
    EXPECT_EQ(log, (Log{"-b", "+a"}));
}

// --- Manipulations

TEST_F(InputTest, FingersMoveSpreadAndThrow) {
    using Kind = PointerInput::Kind;
    // The box has to be large enough for all touches to start on it; the panel around it hears the
    // manipulation by bubbling.
    a->wish = {500, 500};
    a->InvalidateMeasure();
    host.RunTurn();
    Point moved;
    double scale = 1;
    Watch(panel->ManipulationStarting(), "starting");
    subscriptions.push_back(panel->ManipulationDelta().Subscribe([&](auto&, ManipulationDeltaRoutedEventArgs& arguments) {
        moved = moved + arguments.Delta().translation;
        scale *= arguments.Delta().scale;
        // Coasting arrives in many small steps, of which only the first is logged. The log is not
        // empty by then, since "starting" has come before.
        if (arguments.IsInertial() && log.back() != "coasting") log.push_back("coasting");
    }));
    Watch<ManipulationInertiaStartingRoutedEventArgs>(panel->ManipulationInertiaStarting(), "leaving",
                                                      [](auto& arguments) { arguments.desiredDeceleration = 0.00192; });
    Watch(panel->ManipulationCompleted(), "completed");

    host.Touch(1, Kind::Pressed, {100, 100});
    host.Touch(1, Kind::Moved, {103, 100});
    EXPECT_EQ(moved, Point()) << "it only trembles";
    host.Touch(1, Kind::Moved, {150, 100});
    // The 3 pixels held back as trembling are not lost: the whole way from 100 to 150 is reported.
    EXPECT_EQ(moved, Point(50, 0));
    host.Touch(2, Kind::Pressed, {250, 100});
    host.Touch(2, Kind::Moved, {350, 100});
    // The fingers were 250 - 150 = 100 apart and are now 350 - 150 = 200 apart, hence a scale of
    // 2.
    EXPECT_DOUBLE_EQ(scale, 2);
    host.Touch(2, Kind::Released, {350, 100});

    // Spreading the fingers can also shift their middle, so the sum starts afresh for the throw.
    moved = {};
    host.Advance(10ms);
    host.Touch(1, Kind::Moved, {170, 100});  // 2 pixels per millisecond
    host.Touch(1, Kind::Released, {170, 100});
    host.Advance(5s);
    // The finger moves 20 pixels itself, then coasts v² / (2d) = 4 / 0.00384, about 1042 pixels.
    // At that deceleration it stops after 2 / 0.00192, about 1042 milliseconds, well within the 5
    // seconds.
    EXPECT_NEAR(moved.x, 20 + 2.0 * 2.0 / (2 * 0.00192), 20);
    EXPECT_EQ(log, (Log{"starting", "leaving", "coasting", "completed"}));
}

// --- Dragging

TEST_F(InputTest, DragsCarryDataFromOneElementToAnother) {
    b->SetAllowDrop(true);
    panel->SetAllowDrop(true);
    Watch<DragStartingEventArgs>(a->DragStarting(), "starting", [](auto& arguments) { arguments.Data().SetText(u"cargo"); });
    Watch<PointerRoutedEventArgs>(a->PointerPressed(), "pressed", [&](auto&) { a->StartDragAsync().Forget(); });
    Watch<DragEventArgs>(b->DragEnter(), "enter", [&](DragEventArgs& arguments) {
        // The pointer is at (5, 15) in the window and b begins at y = 10, which leaves (5, 5).
        EXPECT_EQ(arguments.GetPosition(b.get()), Point(5, 5));
        arguments.SetAcceptedOperation(DataPackageOperation::Copy);
    });
    Watch(b->DragLeave(), "leave");
    Watch<DragEventArgs>(b->Drop(), "drop", [](DragEventArgs& arguments) {
        EXPECT_EQ(arguments.DataView()->GetTextAsync().Wait(), u"cargo");
        // The panel accepts drops too, so without this the drop would bubble on to it.
        arguments.SetHandled(true);
    });
    Watch(panel->Drop(), "never");
    Watch<DropCompletedEventArgs>(a->DropCompleted(), "completed",
                                  [](auto& arguments) { EXPECT_EQ(arguments.DropResult(), DataPackageOperation::Copy); });

    host.MovePointer({5, 5});
    host.PressPointer();
    host.MovePointer({5, 15});
    // Nothing lies at this point, so b is left and later entered anew. Only the operation accepted
    // on the second entry can count for the drop.
    host.MovePointer({5, 300});
    host.MovePointer({5, 15});
    host.ReleasePointer();
    EXPECT_EQ(log, (Log{"pressed", "starting", "enter", "leave", "enter", "drop", "completed"}));
}

TEST_F(InputTest, DraggedDataAreToldOfAgainWhileThePointerRests) {
    a->SetAllowDrop(true);
    int times = 0;
    std::optional<Deferral> waiting;
    subscriptions.push_back(a->DragOver().Subscribe([&](auto&, DragEventArgs& arguments) {
        // Only the first call holds its answer back. Were each to do so, the later question could
        // not be answered with Move at once.
        if (++times == 1) waiting = arguments.GetDeferral();
        arguments.SetAcceptedOperation(DataPackageOperation::Move);
    }));
    auto data = Make<DataPackage>()->GetView();
    EXPECT_EQ(host.View().Drags().Over({5, 5}, data), DataPackageOperation::None) << "the answer is still to come";
    waiting->Complete();
    host.Advance(120ms);
    // One call came from the first question and two more from the 120 milliseconds of rest. The
    // next question makes four, and after leaving the count must stand still.
    EXPECT_EQ(times, 3);
    EXPECT_EQ(host.View().Drags().Over({5, 5}, data), DataPackageOperation::Move);
    host.View().Drags().Leave();
    host.Advance(1s);
    EXPECT_EQ(times, 4);
}

TEST_F(InputTest, LateAnswersToADragCountForTheirOwnTargetOnly) {
    std::optional<Deferral> waiting;
    subscriptions.push_back(a->DragOver().Subscribe([&](auto&, DragEventArgs& arguments) {
        waiting = arguments.GetDeferral();
        arguments.SetAcceptedOperation(DataPackageOperation::Move);
    }));
    a->SetAllowDrop(true);
    b->SetAllowDrop(true);
    auto data = Make<DataPackage>()->GetView();
    host.View().Drags().Over({5, 5}, data);
    host.View().Drags().Over({5, 15}, data);
    // The answer for a arrives when the pointer is already over b, which accepted nothing. The
    // Move must not be taken for b's answer.
    waiting->Complete();
    host.RunUntilIdle();
    EXPECT_EQ(host.View().Drags().Drop({5, 15}, data), DataPackageOperation::None) << "or the source loses what it moved";
}

// --- Popups

class PopupTest : public InputTest {
protected:
    PopupTest() {
        inside->SetName(u"inside");
        popup->SetName(u"popup");
        popup->SetChild(inside);
        // The popup is the third child, so it stands below the two boxes at y = 20, and its
        // content opens at (200, 20).
        popup->SetHorizontalOffset(200);
        panel->Children().Add(popup);
        Watch(popup->Opened(), "opened");
        Watch(popup->Closed(), "closed");
    }
    // Popup events are plain events and not routed ones, so they need their own overload.
    // Declaring it hides the inherited Watch, which therefore has to be brought back by name.
    void Watch(Event<Popup&, std::nullptr_t>& event, std::string what) {
        subscriptions.push_back(event.Subscribe([this, what](auto&, auto) { log.push_back(what); }));
    }
    using InputTest::Watch;

    Ref<Popup> popup = Make<Popup>();
    Ref<KeyBox> inside = Make<KeyBox>(Size{50, 50});
};

TEST_F(PopupTest, IsOpenAndClosedWhenTheCallReturns) {
    Watch(popup->Opened(), "");
    popup->SetIsOpen(true);
    EXPECT_EQ(log.front(), "opened");
    // No turn is run in between, so layout must be done before the call returns.
    EXPECT_EQ(inside->RenderSize(), Size(50, 50));
    EXPECT_EQ(inside->TransformToVisual(nullptr).Transform({}), Point(200, 20));
    // The content hangs outside the panel's visual tree but still knows the popup as its logical
    // parent.
    EXPECT_EQ(inside->VisualParent(), nullptr);
    EXPECT_EQ(inside->Parent(), popup.get());
    EXPECT_EQ(Popup::Around(*inside), popup.get());
    EXPECT_EQ(host.View().HitTest({210, 30}), inside);

    log.clear();
    popup->SetIsOpen(false);
    EXPECT_EQ(log, Log{"closed"});
    EXPECT_EQ(host.View().HitTest({210, 30}), nullptr);
}

TEST_F(PopupTest, GivesTheFocusBack) {
    ViewContext::Scope scope(host.View());
    a->Focus(FocusState::Programmatic);
    popup->SetIsOpen(true);
    EXPECT_EQ(FocusedName(), "a") << "opening takes no focus";
    inside->Focus(FocusState::Programmatic);
    // The focus is inside when the popup closes, so it returns to a, which had it before the
    // opening.
    popup->SetIsOpen(false);
    EXPECT_EQ(FocusedName(), "a");

    popup->SetIsOpen(true);
    b->Focus(FocusState::Programmatic);
    popup->SetIsOpen(false);
    EXPECT_EQ(FocusedName(), "b") << "it has moved elsewhere, and stays there";
}

TEST_F(PopupTest, LetsKeysOutButNoPointers) {
    popup->SetIsOpen(true);
    inside->Focus(FocusState::Programmatic);
    Watch(inside->KeyDown(), "key inside");
    Watch(panel->KeyDown(), "key panel");
    Watch(inside->PointerPressed(), "pointer inside");
    Watch(panel->PointerPressed(), "pointer panel");
    log.clear();
    host.KeyDown(VirtualKey::Escape);
    host.Click(*inside);
    // The key bubbles from the content through the popup to the panel, while the press stops
    // within the popup.
    EXPECT_EQ(log, (Log{"key inside", "key panel", "pointer inside"}));
}

TEST_F(PopupTest, ClosesByAPressOutsideThatDoesNothingElse) {
    popup->SetIsLightDismissEnabled(true);
    popup->SetIsOpen(true);
    Watch(a->PointerPressed(), "pressed a");
    host.Click(*inside);
    EXPECT_TRUE(popup->IsOpen());
    log.clear();
    host.Click(*a);
    // The press that closes the popup is swallowed: a hears nothing of it, and only the next click
    // reaches it.
    EXPECT_EQ(log, Log{"closed"});
    host.Click(*a);
    EXPECT_EQ(log, (Log{"closed", "pressed a"}));
}

TEST_F(PopupTest, InheritsTheDataContextAndFollowsItsElement) {
    panel->SetDataContext(7);
    // The value has to reach the content even before the popup is first opened.
    EXPECT_EQ(inside->DataContext(), Value(7));
    popup->SetIsOpen(true);
    a->wish = {10, 40};
    a->InvalidateMeasure();
    host.RunUntilIdle();
    // With a now 40 high and b still 10, the popup's place moves down to y = 50, and the open
    // content must follow.
    EXPECT_EQ(inside->TransformToVisual(nullptr).Transform({}), Point(200, 50));
    panel->Children().Remove(*popup);
    EXPECT_FALSE(popup->IsOpen());
}

}  // namespace
}  // namespace veltramond::platform
