/*
 * Sends mouse, touch and key input through a headless window and checks what an input adapter
 * passes on from the element it watches. A test subscribes to the adapter's events and chooses
 * with SetAttachedEventKinds which of the element's events it hears. Both steps are needed, since
 * a subscription alone brings nothing. The handlers get wrapped arguments that tell the device,
 * button, position and modifiers.
 */
#include "veltramond/ui/input/input_adapter.h"

#include "veltramond/platform/tests/box.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>
#include <utility>

namespace veltramond::ui {
namespace {

using platform::HeadlessHost;
using platform::KeyBox;
using platform::PointerUpdateKind;
using platform::VirtualKey;
using platform::VirtualKeyModifiers;

// The members are built in the order they stand in, and adapter needs box. The box is as large as
// the window, 100 by 100, so input at (50, 50) hits it.
class InputAdapterTest : public testing::Test {
protected:
    InputAdapterTest() { host.SetContent(box); }

    HeadlessHost host{{100, 100}};
    Ref<KeyBox> box = Make<KeyBox>(platform::Size(100, 100));
    InputAdapter adapter{box};
};

TEST_F(InputAdapterTest, HearsOnlyWhatItIsAttachedTo) {
    int keys = 0;
    int presses = 0;
    auto key = adapter.KeyDown().Subscribe([&](auto&, auto&) { ++keys; });
    auto press = adapter.PointerPressed().Subscribe([&](auto&, auto&) { ++presses; });
    // Sends one click and one key, returns how many of each arrived, and sets the counters back to
    // 0 so that every call counts afresh. The box gets the focus first, as keys go to the focused
    // element.
    auto act = [&] {
        host.Click({50, 50});
        box->Focus(platform::FocusState::Programmatic);
        host.PressKey(VirtualKey::A);
        return std::pair(std::exchange(keys, 0), std::exchange(presses, 0));
    };
    EXPECT_FALSE(adapter.IsAttached());
    EXPECT_EQ(act(), std::pair(0, 0));
    adapter.SetAttachedEventKinds(InputAdapterEventKinds::KeyDown);
    EXPECT_EQ(act(), std::pair(1, 0));
    // The new kinds replace the old ones, so the key isn't heard any more.
    adapter.SetAttachedEventKinds(InputAdapterEventKinds::PointerPressed);
    EXPECT_EQ(act(), std::pair(0, 1));
    adapter.SetAttachedEventKinds(InputAdapterEventKinds::All);
    EXPECT_EQ(act(), std::pair(1, 1));
    adapter.SetAttachedEventKinds(InputAdapterEventKinds::None);
    EXPECT_EQ(act(), std::pair(0, 0));
}

TEST(InputPointerEventArgs, TellDragsFromTremblingHands) {
    auto isDrag = [](Point moved, bool isTouch) { return InputPointerEventArgs::IsDragMove({0, 0}, moved, isTouch); };
    // The axes are compared one by one: (5.9, -5.9) is about 8.3 away and still no drag. The limit
    // itself counts, 6 for a mouse and 24 for touch, and the direction doesn't matter.
    EXPECT_FALSE(isDrag({5.9, -5.9}, false));
    EXPECT_TRUE(isDrag({0, -6}, false));
    EXPECT_FALSE(isDrag({23, 23}, true));
    EXPECT_TRUE(isDrag({24, 0}, true));
}

TEST_F(InputAdapterTest, NamesTheButton) {
    std::vector<InputPointerButtonKind> buttons;
    auto add = [&](auto&, const InputPointerButtonEventArgs& e) {
        buttons.push_back(e.ButtonKind());
        EXPECT_EQ(e.IsPrimaryButton(), e.ButtonKind() == InputPointerButtonKind::Primary);
    };
    auto press = adapter.PointerPressed().Subscribe(add);
    auto release = adapter.PointerReleased().Subscribe(add);
    adapter.SetAttachedEventKinds(InputAdapterEventKinds::PointerPressed | InputAdapterEventKinds::PointerReleased);
    // The presses below name no position, so the pointer has to be over the box first.
    host.MovePointer({50, 50});
    host.PressPointer(PointerUpdateKind::RightButtonPressed);
    host.ReleasePointer(PointerUpdateKind::RightButtonReleased);
    host.PressPointer(PointerUpdateKind::XButton1Pressed);
    host.ReleasePointer(PointerUpdateKind::XButton1Released);
    // A touch has no button and counts as Primary. It isn't released here, so it adds one entry
    // and not two.
    host.Touch(7, platform::PointerInput::Kind::Pressed, {50, 50});
    using enum InputPointerButtonKind;
    EXPECT_EQ(buttons, (std::vector{Secondary, Secondary, Extended1, Extended1, Primary}));
}

TEST_F(InputAdapterTest, TellsDevicesPlacesAndWheels) {
    std::vector<InputDeviceKind> devices;
    auto press = adapter.PointerPressed().Subscribe([&](auto&, const InputPointerEventArgs& e) {
        devices.push_back(e.DeviceKind());
        EXPECT_EQ(e.GetPosition(box.get()), Point(50, 50));
        EXPECT_TRUE(e.IsPositionOver(box.get()));
        EXPECT_FALSE(e.IsPositionOver(nullptr));
        EXPECT_FALSE(e.IsPositionOver(Make<KeyBox>().get()));
        EXPECT_EQ(e.OriginalSource(), box);
    });
    int delta = 0;
    auto wheel = adapter.PointerWheelChanged().Subscribe([&](auto&, const InputPointerWheelEventArgs& e) {
        delta = e.Delta();
        EXPECT_TRUE(e.IsHorizontal());
    });
    adapter.SetAttachedEventKinds(InputAdapterEventKinds::All);
    host.Click({50, 50});
    // One unit is 120, and its sign has to survive. Since delta starts at 0, the -120 below also
    // shows that the handler ran.
    host.Wheel(-InputPointerWheelEventArgs::SingleUnitDelta, true);
    host.Touch(7, platform::PointerInput::Kind::Pressed, {50, 50});
    EXPECT_EQ(devices, (std::vector{InputDeviceKind::Mouse, InputDeviceKind::Touch}));
    EXPECT_EQ(delta, -120);
}

TEST_F(InputAdapterTest, DescribesEventsForLogs) {
    std::vector<std::u16string> texts;
    auto add = [&](auto&, const auto& e) { texts.push_back(e.ToString()); };
    auto press = adapter.PointerPressed().Subscribe(add);
    auto wheel = adapter.PointerWheelChanged().Subscribe(add);
    auto tap = adapter.Tapped().Subscribe(add);
    auto key = adapter.KeyDown().Subscribe(add);
    adapter.SetAttachedEventKinds(InputAdapterEventKinds::All);
    // A click is both a press and a tap, which gives the first two equal texts. The wheel then
    // reports the place where the click left the pointer.
    host.Click({50, 12.5});
    host.Wheel(120);
    box->Focus(platform::FocusState::Programmatic);
    // The left Shift key arrives as 16, the code for Shift on either side, and already counts
    // among the modifiers of its own event.
    host.KeyDown(VirtualKey::LeftShift);
    EXPECT_EQ(texts, (std::vector<std::u16string>{u"Mouse at (50, 12.5), OriginalSource=KeyBox",
                                                  u"Mouse at (50, 12.5), OriginalSource=KeyBox",
                                                  u"Mouse at (50, 12.5), OriginalSource=KeyBox, Delta=120",
                                                  u"Key=16, ModifierKeys=(Shift), OriginalSource=KeyBox"}));
}

TEST_F(InputAdapterTest, HandlesThePlatformsEventAndReadsModifiersLate) {
    auto outside = box->KeyDown().Subscribe([](auto&, auto&) {});
    auto modifiers = VirtualKeyModifiers::None;
    auto key = adapter.KeyDown().Subscribe([&](auto&, const InputKeyEventArgs& e) {
        if (e.Key() != VirtualKey::A) return;
        modifiers = e.ModifierKeys();
        e.SetHandled(true);
        EXPECT_TRUE(e.WrappedEventArgs().Handled());
    });
    adapter.SetAttachedEventKinds(InputAdapterEventKinds::KeyDown);
    int later = 0;
    // This handler joins after SetAttachedEventKinds has added the adapter's own, so it comes
    // later in line. It would count A if SetHandled didn't reach the platform's event.
    auto after =
        box->KeyDown().Subscribe([&](auto&, const platform::KeyRoutedEventArgs& e) { later += e.Key() == VirtualKey::A; });
    box->Focus(platform::FocusState::Programmatic);
    host.PressKey(VirtualKey::A, VirtualKeyModifiers::Control | VirtualKeyModifiers::Shift);
    EXPECT_EQ(modifiers, VirtualKeyModifiers::Control | VirtualKeyModifiers::Shift);
    EXPECT_EQ(later, 0);
}

TEST_F(InputAdapterTest, FollowsAPointerThatItCaptured) {
    int moves = 0;
    auto press = adapter.PointerPressed().Subscribe(
        [&](auto&, const InputPointerEventArgs& e) { EXPECT_TRUE(adapter.CapturePointer(e)); });
    auto move = adapter.PointerMoved().Subscribe([&](auto&, auto&) { ++moves; });
    adapter.SetAttachedEventKinds(InputAdapterEventKinds::PointerPressed | InputAdapterEventKinds::PointerMoved);
    host.MovePointer({50, 50});
    host.PressPointer();
    moves = 0;
    // This is far outside the window of 100 by 100. Only the capture taken in the press handler
    // brings the move to the box, and once it is released the next move is lost.
    host.MovePointer({500, 500});
    EXPECT_EQ(moves, 1);
    adapter.ReleasePointerCaptures();
    host.MovePointer({600, 500});
    EXPECT_EQ(moves, 1);
}

TEST(InputAdapter, OutlivesItsElement) {
    auto box = Make<KeyBox>();
    InputAdapter adapter(box);
    adapter.SetAttachedEventKinds(InputAdapterEventKinds::KeyDown);
    // The adapter doesn't keep its element alive, so this destroys the box. The calls below must
    // cope with that, and asking for KeyUp leaves the adapter detached.
    box.reset();
    EXPECT_EQ(adapter.TargetElement(), nullptr);
    adapter.ReleasePointerCaptures();
    adapter.SetAttachedEventKinds(InputAdapterEventKinds::KeyUp);
    EXPECT_FALSE(adapter.IsAttached());
}

}  // namespace
}  // namespace veltramond::ui
