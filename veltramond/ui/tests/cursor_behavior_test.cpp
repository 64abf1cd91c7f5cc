/*
 * Checks which cursor the window shows while a simulated pointer moves over nested elements that
 * each ask for their own. At() moves the pointer and Shown() reads the cursor without moving it,
 * which lets the tests tell an immediate update from one that waits for the next move. Removed
 * elements and captured pointers are covered as well.
 */
#include "veltramond/ui/input/cursor_behavior.h"

#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/tests/box.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/ui/input/cursors.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

using platform::Box;
using platform::Canvas;
using platform::CoreCursorType;

/// A text area from 0 to 100 with a link in it from 40 to 60; next to it nothing.
class CursorBehaviorTest : public testing::Test {
protected:
    CursorBehaviorTest() {
        area->SetWidth(100);
        area->SetHeight(100);
        // The host is 200 wide, so this leaves the right half empty and gives At(150) a place
        // outside.
        area->SetHorizontalAlignment(platform::HorizontalAlignment::Left);
        area->SetBackground(Make<platform::SolidColorBrush>(platform::Colors::White));
        area->Children().Add(link);
        Canvas::SetLeft(*link, 40);
        host.SetContent(area);
        CursorBehavior::SetCursor(*area, Cursors::IBeam());
        CursorBehavior::SetCursor(*link, Cursors::Hand());
    }
    CoreCursorType At(double x) {
        host.MovePointer({x, 10});
        return Shown();
    }
    CoreCursorType Shown() {
        auto cursor = host.Window().CoreWindow().PointerCursor();
        // No cursor counts as an arrow, so an expected Arrow does not tell the two apart.
        return cursor ? cursor->Type() : CoreCursorType::Arrow;
    }

    platform::HeadlessHost host{{200, 100}};
    Ref<Canvas> area = Make<Canvas>();
    Ref<Box> link = Make<Box>(platform::Size(20, 100));
};

TEST_F(CursorBehaviorTest, ShowsTheCursorOfTheInnermostElement) {
    EXPECT_EQ(At(150), CoreCursorType::Arrow);
    EXPECT_EQ(At(10), CoreCursorType::IBeam);
    EXPECT_EQ(At(50), CoreCursorType::Hand);
    EXPECT_EQ(At(70), CoreCursorType::IBeam);
    EXPECT_EQ(At(150), CoreCursorType::Arrow);
    // A finger on the link does not bring up the hand.
    host.Touch(3, platform::PointerInput::Kind::Pressed, {50, 10});
    EXPECT_EQ(Shown(), CoreCursorType::Arrow);
}

TEST_F(CursorBehaviorTest, FollowsChangesUnderThePointer) {
    At(50);
    CursorBehavior::SetCursor(*area, Cursors::SizeWE());
    EXPECT_EQ(Shown(), CoreCursorType::Hand);
    // An arrow set on the link is a choice of its own and hides the cursor of the area. Only
    // nullptr below lets the area's cursor through, including the change made while the link
    // covered it.
    CursorBehavior::SetCursor(*link, Cursors::Arrow());
    EXPECT_EQ(Shown(), CoreCursorType::Arrow);
    CursorBehavior::SetCursor(*link, nullptr);
    EXPECT_EQ(Shown(), CoreCursorType::SizeWestEast);
}

TEST_F(CursorBehaviorTest, ForgetsWhatIsRemovedBelowThePointer) {
    At(50);
    area->Children().Clear();
    // Gives up the fixture's own reference too, so that the test no longer keeps the element alive
    // under the pointer.
    link.reset();
    host.RunUntilIdle();
    EXPECT_EQ(Shown(), CoreCursorType::IBeam);
    host.SetContent(Make<Canvas>());
    host.RunUntilIdle();
    EXPECT_EQ(Shown(), CoreCursorType::Arrow);
}

// The link has captured the pointer, so its hand stays at 150, where nothing lies. Releasing there
// shows the arrow without another move.
TEST_F(CursorBehaviorTest, KeepsTheCursorOfWhatIsDragged) {
    auto pressed = link->PointerPressed().Subscribe(
        [&](auto&, const platform::PointerRoutedEventArgs& e) { link->CapturePointer(e.Pointer()); });
    At(50);
    host.PressPointer();
    EXPECT_EQ(At(150), CoreCursorType::Hand);
    host.ReleasePointer();
    EXPECT_EQ(Shown(), CoreCursorType::Arrow);
}

// The press on the link bubbles up to the area, which captures the pointer. From then on the
// area's cursor counts, and a new one for the link must not replace it.
TEST_F(CursorBehaviorTest, KeepsTheCursorOfADragWhenItsPartsChangeTheirs) {
    auto pressed = area->PointerPressed().Subscribe(
        [&](auto&, const platform::PointerRoutedEventArgs& e) { area->CapturePointer(e.Pointer()); });
    At(50);
    host.PressPointer();
    At(150);
    CursorBehavior::SetCursor(*link, Cursors::SizeWE());
    EXPECT_EQ(Shown(), CoreCursorType::IBeam);
}

}  // namespace
}  // namespace veltramond::ui
