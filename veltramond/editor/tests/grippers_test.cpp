/*
 * Touches the editor and checks the handles at the ends of a selection, and the menus that a
 * finger can open. GripperFixture taps and drags with simulated fingers, and time passes only when
 * a test advances the host. That makes the pauses part of each test: two taps without a pause
 * belong together, and after two seconds the next tap stands alone.
 */
#include "veltramond/editor/editing/macro_recording.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/editor/view/editor_view_content_hosts.h"
#include "veltramond/editor/view/selection/editor_view_selection_gripper.h"
#include "veltramond/platform/controls/menu_flyout.h"

#include <chrono>
#include <gtest/gtest.h>
#include <utility>

namespace veltramond::editor {
namespace {

using namespace std::chrono_literals;
using Kind = platform::PointerInput::Kind;

struct GripperFixture : TypingFixture {
    GripperFixture() : TypingFixture(u"one two three\nfour five six\nseven|") {}

    EditorViewSelectionGripper& Start() { return View().FixedContentHost().SelectionStartGripper(); }
    EditorViewSelectionGripper& End() { return View().FixedContentHost().SelectionEndGripper(); }
    // The handles exist at all times and are only shown or hidden, so Start and End can be asked
    // before anything is selected.
    static bool IsShown(EditorViewSelectionGripper& gripper) {
        return gripper.Visibility() == platform::Visibility::Visible;
    }
    void Tap(Point place) {
        host.Touch(1, Kind::Pressed, place);
        host.Touch(1, Kind::Released, place);
    }
    /// Two taps on "two".
    void SelectWord() {
        Tap(PlaceOf(0, 5));
        Tap(PlaceOf(0, 5));
    }
    /// From a handle so far as it takes to get from one place in the text to the other.
    void Drag(EditorViewSelectionGripper& gripper, Point way) {
        // The handle does not lie on the text position it stands for. Dragging it by the
        // difference of two text places keeps that distance, so the end lands where it is meant
        // to.
        Point from = host.CenterOf(gripper);
        host.Touch(2, Kind::Pressed, from);
        // A first move to the side, before the one that reaches the goal.
        host.Touch(2, Kind::Moved, from + Point(50, 0));
        host.Touch(2, Kind::Moved, from + way);
        host.Touch(2, Kind::Released, from + way);
        // Long enough that a tap after this drag is not taken together with it.
        host.Advance(2s);
    }
};

TEST(SelectionGrippers, MoveTheEndsOfTheSelection) {
    GripperFixture editor;
    EXPECT_FALSE(GripperFixture::IsShown(editor.End()));
    editor.SelectWord();
    EXPECT_EQ(editor.View().SelectedText(), u"two");
    EXPECT_TRUE(GripperFixture::IsShown(editor.Start()));
    EXPECT_TRUE(GripperFixture::IsShown(editor.End()));
    editor.host.Advance(2s);
    // The end goes from behind "two" to behind "five", which is column 9 of the second line. The
    // start stays where it is.
    editor.Drag(editor.End(), editor.PlaceOf(1, 9) - editor.PlaceOf(0, 7));
    EXPECT_EQ(editor.Text(), u"one [two three\nfour five|] six\nseven");
    editor.Drag(editor.Start(), editor.PlaceOf(0, 8) - editor.PlaceOf(0, 4));
    EXPECT_EQ(editor.Text(), u"one two [three\nfour five|] six\nseven");

    // A mouse has no use for them.
    editor.host.Click(editor.host.CenterOf(editor.End()));
    EXPECT_FALSE(GripperFixture::IsShown(editor.End()));
    EXPECT_EQ(editor.Text(), u"one two [three\nfour five|] six\nseven");
}

TEST(SelectionGrippers, OpenAMenuOrSelectTheWordWhenTappedTwice) {
    GripperFixture editor;
    // A single tap only sets the caret, so there is one handle and not two.
    editor.Tap(editor.PlaceOf(1, 6));
    EXPECT_FALSE(GripperFixture::IsShown(editor.Start()));
    ASSERT_TRUE(GripperFixture::IsShown(editor.End()));
    editor.host.Advance(2s);
    Ref<platform::MenuFlyout> menu;
    auto asked = editor.corvanta->MenuRequested().Subscribe([&](auto&, const CorvantaMenuEventArgs& arguments) {
        EXPECT_EQ(arguments.kind, CorvantaMenuKind::SelectionGripperMenu);
        menu = arguments.menu;
    });
    Point handle = editor.host.CenterOf(editor.End());
    editor.Tap(handle);
    EXPECT_EQ(editor.Text(), u"one two three\nfour f|ive six\nseven");
    // Soon enough for the second tap to count with the first, which selects the word and keeps the
    // menu away, even two seconds later.
    editor.host.Advance(300ms);
    editor.Tap(handle);
    EXPECT_EQ(editor.View().SelectedText(), u"five");
    editor.host.Advance(2s);
    EXPECT_FALSE(menu);

    // The place is asked for again, because the handle now stands at the end of "five". After one
    // tap the menu waits to see whether another follows, and by 600 ms it is open.
    editor.Tap(editor.host.CenterOf(editor.End()));
    editor.host.Advance(600ms);
    ASSERT_TRUE(menu);
    EXPECT_TRUE(menu->IsOpen());
    EXPECT_EQ(editor.View().SelectedText(), u"five");
}

TEST(LongPress, OpensTheMenuOfARightClick) {
    GripperFixture editor;
    Ref<platform::MenuFlyout> menu;
    auto asked = editor.corvanta->MenuRequested().Subscribe([&](auto&, const auto& arguments) { menu = arguments.menu; });
    auto pressLong = [&](Point place) {
        editor.host.Touch(1, Kind::Pressed, place);
        editor.host.Advance(600ms);
        EXPECT_FALSE(menu) << "it may still become a drag";
        editor.host.Touch(1, Kind::Released, place);
        ASSERT_TRUE(menu);
        EXPECT_TRUE(menu->IsOpen());
        // Empties the variable while hiding the menu, so that the next long press starts with none
        // and its first check means something.
        std::exchange(menu, nullptr)->Hide();
        editor.host.RunUntilIdle();
    };
    pressLong(editor.PlaceOf(1, 6));
    EXPECT_EQ(editor.Text(), u"one two three\nfour f|ive six\nseven");
    editor.Selection().SelectRange(text::TextRange(0, 7));
    // Column 5 lies inside the selection from 0 to 7. A long press there keeps it, while one on
    // unselected text sets the caret.
    pressLong(editor.PlaceOf(0, 5));
    EXPECT_EQ(editor.View().SelectedText(), u"one two");
}

TEST(SelectionGrippers, RestWhileAMacroIsRecordedAndGoWithTyping) {
    GripperFixture editor;
    editor.SelectWord();
    editor.host.Advance(2s);
    editor.corvanta->MacroRecording().Record();
    // The handle can be touched while the macro is recorded, but the selection does not follow it.
    editor.Drag(editor.End(), {100, 0});
    EXPECT_EQ(editor.View().SelectedText(), u"two");
    editor.corvanta->MacroRecording().Cancel();
    editor.host.Type(u"x");
    EXPECT_FALSE(GripperFixture::IsShown(editor.End()));
}

}  // namespace
}  // namespace veltramond::editor
