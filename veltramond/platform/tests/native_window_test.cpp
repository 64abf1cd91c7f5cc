/*
 * Drives a desktop window by sending Qt events straight to its QWindow and checks what reaches the
 * content: characters, compositions, pointer and drag events, sizes and closing. The fixture opens
 * a 300 by 200 window around a CanvasControl, counts its draws in frames, collects characters in
 * typed, and lets a test begin once the first frame is drawn. What an event causes may happen
 * after it has been delivered, so tests send first and then pump the event loop through WaitUntil
 * until a condition holds. A QGuiApplication must exist before SetUp runs.
 */
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/elements/canvas_control.h"
#include "veltramond/platform/native/desktop.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/windows/window.h"

#include <QDropEvent>
#include <QGuiApplication>
#include <QInputMethod>
#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QMimeData>
#include <QMouseEvent>
#include <QPaintEvent>
#include <QPointer>
#include <QTextFormat>
#include <QWindow>
#include <chrono>
#include <gtest/gtest.h>
#include <optional>

namespace veltramond::platform {
namespace {

/// A window of the system, here on a desktop without a screen, and what its content hears.
class DesktopWindowTest : public testing::Test {
protected:
    void SetUp() override {
        window = Desktop::MakeWindow({300, 200});
        // The window just made is taken to be the last in Qt's list, so no other may be created
        // between these two lines.
        system = QGuiApplication::allWindows().back();
        canvas = Make<CanvasControl>();
        draw = canvas->Draw().Subscribe([this](CanvasControl&, DrawingSession&) { ++frames; });
        character = window->CoreWindow().CharacterReceived().Subscribe(
            [this](CoreWindow&, CharacterReceivedEventArgs& arguments) { typed += arguments.KeyCode(); });
        window->SetContent(canvas);
        window->Activate();
        // Tests count on from exactly one frame: the resize below, for instance, waits for frame
        // 2.
        WaitUntil([this] { return frames == 1; });
    }

    // Tests the condition before it pumps any events, and gives up after 20 seconds. The fatal
    // assertion leaves just this function, so after a timeout the test goes on, already marked as
    // failed.
    template <class Condition>
    static void WaitUntil(const Condition& condition) {
        auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!condition()) {
            ASSERT_LT(std::chrono::steady_clock::now(), end);
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 20);
        }
    }
    // Delivers the event at once, past the queue. The receiver does not take ownership, so
    // temporaries will do.
    void Send(QEvent&& event) { QCoreApplication::sendEvent(system, &event); }

    Ref<Window> window;
    QWindow* system = nullptr;
    Ref<CanvasControl> canvas;
    int frames = 0;
    std::u32string typed;
    // Declared after frames, typed and the window, so both subscriptions are destroyed before what
    // their callbacks write to.
    Subscription draw;
    Subscription character;
};

TEST_F(DesktopWindowTest, TakesTextFromKeysAndInputMethods) {
    Send(QKeyEvent(QEvent::KeyPress, Qt::Key_A, Qt::NoModifier, 38, 0, 0, "a"));
    Send(QKeyEvent(QEvent::KeyRelease, Qt::Key_A, Qt::NoModifier, 38, 0, 0, "a"));
    QTextCharFormat active;
    active.setBackground(Qt::blue);
    // In "ni hao" the cursor stands at 2 and the format covers "hao", 3 characters from 3. That
    // gives the 2, 3, 3 expected of the composition.
    Send(QInputMethodEvent("ni hao", {{QInputMethodEvent::Cursor, 2, 1}, {QInputMethodEvent::TextFormat, 3, 3, active}}));
    const auto& composition = window->CoreWindow().Composition();
    WaitUntil([&] { return !composition.text.empty(); });
    EXPECT_EQ(composition, (TextComposition{u"ni hao", 2, 3, 3}));
    QInputMethodEvent committing;
    committing.setCommitString("\u4F60\U0001F600");
    Send(std::move(committing));
    // Three code points: the "a" of the key and two from the commit. U+1F600 takes two units in
    // the QString but must arrive as one character.
    WaitUntil([this] { return typed.size() == 3; });
    EXPECT_EQ(typed, U"a\u4F60\U0001F600");
}

TEST_F(DesktopWindowTest, TurnsInputMethodsOffWhereNobodyTakesText) {
    // Asks the window the way an input method does, so the test sees the answer given to the
    // desktop and not some inner state.
    auto isOn = [this] {
        QInputMethodQueryEvent query(Qt::ImEnabled);
        QCoreApplication::sendEvent(system, &query);
        return query.value(Qt::ImEnabled).toBool();
    };
    WaitUntil(isOn);
    // The refusal lasts as long as this handle; reset() below takes it back.
    auto refusal = window->CoreWindow().RefuseText();
    canvas->Invalidate();
    WaitUntil([&] { return !isOn(); });
    refusal.reset();
    canvas->Invalidate();
    WaitUntil(isOn);
    // Ends the fixture's own subscription. With nobody left to hear characters, input methods must
    // go off without any refusal.
    character.End();
    canvas->Invalidate();
    WaitUntil([&] { return !isOn(); });
}

TEST_F(DesktopWindowTest, TellsInputMethodsWhatIsAboutToBeTyped) {
    // Compares the whole set of hints, so one flag too many fails as well.
    auto hasHints = [this](Qt::InputMethodHints expected) {
        QInputMethodQueryEvent query(Qt::ImHints);
        QCoreApplication::sendEvent(system, &query);
        return query.value(Qt::ImHints).toInt() == int(expected);
    };
    RegisterTypes();
    auto box = Make<TextBox>();
    box->SetInputScope(InputScopeNameValue::Digits);
    window->SetContent(box);
    box->Focus(FocusState::Programmatic);
    WaitUntil([&] { return hasHints(Qt::ImhDigitsOnly); });
    window->SetContent(canvas);
    WaitUntil([&] { return hasHints(Qt::ImhNone); });
}

TEST_F(DesktopWindowTest, ForgetsKeysWhoseReleaseTheDesktopHasKept) {
    auto modifiers = [this] { return window->CoreWindow().KeyModifiers(); };
    Send(QKeyEvent(QEvent::KeyPress, Qt::Key_Control, Qt::ControlModifier, 37, 0, 0));
    WaitUntil([&] { return modifiers() == VirtualKeyModifiers::Control; });
    // No release of Control was ever sent. This key arrives without the modifier, and the state
    // carried by the newer event must win.
    Send(QKeyEvent(QEvent::KeyPress, Qt::Key_Down, Qt::NoModifier, 116, 0, 0));
    WaitUntil([&] { return modifiers() == VirtualKeyModifiers::None; });
}

TEST_F(DesktopWindowTest, OutlivesTheEventInWhichItCloses) {
    auto closed = window->Closed().Subscribe([this](auto&, auto) { window.reset(); });
    // Turns null when the QWindow is destroyed, which tells the native window's end apart from
    // that of the Window object.
    QPointer<QWindow> native = system;
    window->Close();
    // When this returns, the Closed handler has dropped the last reference the test holds, yet the
    // QWindow must still exist, because sendEvent is working with its receiver. It may go later,
    // from the event loop.
    Send(QPaintEvent(QRect(0, 0, 10, 10)));
    EXPECT_FALSE(window);
    EXPECT_TRUE(native) << "the desktop still reads it";
    WaitUntil([&] { return !native; });
}

TEST_F(DesktopWindowTest, TellsInputMethodsThatItIsGone) {
    // Empty means that the signal never came, which differs from a signal that carried a null
    // object.
    std::optional<QObject*> focus;
    QObject::connect(system, &QWindow::focusObjectChanged, [&](QObject* value) {
        focus = value;
        emit QGuiApplication::inputMethod()->visibleChanged();  // a keyboard on the screen goes at once
    });
    window.reset();
    ASSERT_TRUE(focus);
    // Compares addresses and does not follow system, which may be gone by now.
    EXPECT_NE(*focus, system);
}

TEST_F(DesktopWindowTest, TakesThePointer) {
    Point pressedAt;
    auto pressed = canvas->PointerPressed().Subscribe(
        [&](UIElement&, PointerRoutedEventArgs& arguments) { pressedAt = arguments.GetPosition(canvas.get()); });
    Send(QMouseEvent(QEvent::MouseButtonPress, {30.5, 40}, {30.5, 40}, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier));
    // Point() stands for "not yet", so the press must not be at the origin. The half in 30.5 would
    // show any rounding to whole pixels.
    WaitUntil([&] { return pressedAt != Point(); });
    EXPECT_EQ(pressedAt, Point(30.5, 40));
}

TEST_F(DesktopWindowTest, HearsTwoPressesOfADoubleClick) {
    int presses = 0;
    int releases = 0;
    auto pressed = canvas->PointerPressed().Subscribe([&](auto&, auto&) { ++presses; });
    auto released = canvas->PointerReleased().Subscribe([&](auto&, auto&) { ++releases; });
    // The second press comes twice, under two names.
    for (auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease, QEvent::MouseButtonPress,
                      QEvent::MouseButtonDblClick, QEvent::MouseButtonRelease}) {
        // The buttons still down after the event, which is none once the left one is released.
        auto held = type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton;
        Send(QMouseEvent(type, {30, 40}, {30, 40}, Qt::LeftButton, held, Qt::NoModifier));
    }
    // The second release is the last of the five events, so all presses have been heard by then.
    // Three of the events are presses or double clicks, but two presses must be counted.
    WaitUntil([&] { return releases == 2; });
    EXPECT_EQ(presses, 2);
}

TEST_F(DesktopWindowTest, LaysOutAndPaintsWhenItsSizeChanges) {
    Size placed;
    auto placeChanged = Desktop::PlaceChanged(*window).Subscribe(
        [&](Window& changed, std::nullptr_t) { placed = Desktop::PlaceOf(changed).size; });
    system->resize(500, 400);
    WaitUntil([this] { return frames == 2; });
    EXPECT_EQ(placed, Size(500, 400));
    EXPECT_EQ(window->Bounds(), Rect(0, 0, 500, 400));
    EXPECT_EQ(canvas->RenderSize(), Size(500, 400));
}

TEST_F(DesktopWindowTest, WakesForTimersAndClosesOnce) {
    DispatcherTimer timer(std::chrono::milliseconds(5));
    int closed = 0;
    auto tick = timer.Tick().Subscribe([&](DispatcherTimer& sender, std::nullptr_t) {
        sender.Stop();
        window->Close();
    });
    auto closing = window->Closed().Subscribe([&](Window&, std::nullptr_t) { ++closed; });
    {
        // Starts the timer in the context of this window's view, so that it is this window which
        // must wake up for it.
        ViewContext::Scope scope(window->View());
        timer.Start();
    }
    // Waits for more than zero and not for one, so that a second report fails the check below
    // instead of the wait.
    WaitUntil([&] { return closed > 0; });
    EXPECT_FALSE(system->isVisible());
    EXPECT_EQ(closed, 1);
}

TEST_F(DesktopWindowTest, KnowsWhichKeysAreHeldDuringADrag) {
    auto isHeld = [&] { return window->CoreWindow().GetKeyState(VirtualKey::Control) == CoreVirtualKeyStates::Down; };
    std::vector<bool> held;
    canvas->SetAllowDrop(true);
    auto dragged = canvas->DragOver().Subscribe([&](auto&, auto&) { held.push_back(isHeld()); });
    QMimeData data;
    data.setText("text");
    // No key events are sent here: the modifiers of each drag event are the sole source. The
    // handler hears each move before Send returns, so nothing has to be waited for.
    for (auto modifiers : {Qt::ControlModifier, Qt::NoModifier, Qt::ControlModifier}) {
        Send(QDragMoveEvent({10, 10}, Qt::CopyAction, &data, Qt::LeftButton, modifiers));
    }
    EXPECT_EQ(held, (std::vector{true, false, true}));
    // The last move still had Control held, but after leaving the window can no longer learn of
    // its release and must forget it.
    Send(QDragLeaveEvent());
    EXPECT_FALSE(isHeld()) << "it may be released elsewhere";
}

TEST_F(DesktopWindowTest, ClosesAfterTheKeysThatCameBefore) {
    bool mayClose = false;
    std::u32string typedBefore;
    auto closing = window->Closing().Subscribe([&](Window&, WindowClosingEventArgs& arguments) {
        // Copies what has been typed at the moment of closing. If the close overtook the key, this
        // would stay empty and the wait below would run out.
        typedBefore = typed;
        arguments.cancel = !mayClose;
    });
    Send(QKeyEvent(QEvent::KeyPress, Qt::Key_A, Qt::NoModifier, 38, 0, 0, "a"));
    Send(QCloseEvent());
    WaitUntil([&] { return !typedBefore.empty(); });
    EXPECT_TRUE(system->isVisible());

    mayClose = true;
    Send(QCloseEvent());
    WaitUntil([&] { return !system->isVisible(); });
}

TEST_F(DesktopWindowTest, MayBeLetGoByWhoeverHearsThatItCloses) {
    // Watches without owning. The handler drops the fixture's reference in the middle of closing,
    // and nothing else may keep the window alive for good.
    WeakRef<Window> watched = window;
    auto closing = window->Closed().Subscribe([&](Window&, std::nullptr_t) { window.reset(); });
    Send(QCloseEvent());
    WaitUntil([&] { return watched.expired(); });
}

}  // namespace
}  // namespace veltramond::platform
