/*
 * Drives the pointer over a simulated host and compares the selection it leaves, mostly as text in
 * which brackets mark the range and a bar marks the caret. Places are worked out from the laid-out
 * characters, so the tests hold for other font sizes. The host's clock moves only when a test
 * advances it, and that decides whether presses count together, when a pointer rests and how far
 * the view scrolls by itself. A test that wants a fresh single press therefore lets time pass
 * first.
 */
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/editor/view/selection/caret_manager.h"
#include "veltramond/editor/view/selection/editor_view_pointer_input.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using namespace std::chrono_literals;
using platform::PointerInput;
using platform::VirtualKey;
using text::TextPosition;
using text::TextPositionRange;

/// Lets a test point at characters of an editor.
struct PointerFixture : TypingFixture {
    using TypingFixture::TypingFixture;

    /// A little to the right of a character's left edge, or in its right half.
    Point Over(int32_t line, int32_t character, bool isRightHalf = false) {
        // The offsets are a fifth and four fifths of the character's width, well away from its
        // middle, where the nearer caret position changes from one side to the other.
        Rect cell = View().GetCharacterBounds({line, character}).rect;
        return PlaceOf(line, character) + Point(cell.width * (isRightHalf ? 0.8 : 0.2), 0);
    }
    // The modifiers are let go while the button is still down, so a drag that follows has to keep
    // the mode it was given by the press.
    void Press(Point place, std::vector<VirtualKey> modifiers = {}) {
        for (VirtualKey key : modifiers) host.KeyDown(key);
        host.MovePointer(place);
        host.PressPointer();
        for (VirtualKey key : modifiers) host.KeyUp(key);
    }
    void Click(Point place, std::vector<VirtualKey> modifiers = {}) {
        Press(place, std::move(modifiers));
        host.ReleasePointer();
    }
    /// Long enough for the next press to be the first of its kind.
    void Pause() { host.Advance(1s); }
};

constexpr std::u16string_view Lines = u"one two three\nfour five six\nseven eight";

TEST(PointerSelection, PressesCount) {
    PointerFixture editor(Lines);
    std::u16string_view expected[] = {
        u"one t|wo three\nfour five six\nseven eight",   u"one [two|] three\nfour five six\nseven eight",
        u"[one two three\n|]four five six\nseven eight", u"one t|wo three\nfour five six\nseven eight",
        u"one [two|] three\nfour five six\nseven eight",
    };
    // The clicks follow without a pause: caret, word, line with its break, and then the fourth
    // starts again at the caret.
    for (const auto& text : expected) {
        editor.Click(editor.Over(0, 5));
        EXPECT_EQ(editor.Text(), text);
    }
    // A word begins and ends with its letters, wherever in them the pointer is.
    for (int character : {4, 6}) {
        editor.Pause();
        editor.Click(editor.Over(0, character, true));
        editor.Click(editor.Over(0, character, true));
        EXPECT_EQ(editor.View().SelectedText(), u"two");
    }
}

TEST(PointerSelection, DraggingExtends) {
    struct {
        int presses;
        Point from, to;  // character and line
        std::u16string_view text;
    } cases[] = {
        {1, {5, 0}, {2, 1}, u"one t[wo three\nfo|]ur five six\nseven eight"},
        {1, {2, 1}, {5, 0}, u"one t[|wo three\nfo]ur five six\nseven eight"},
        {2, {5, 0}, {6, 1}, u"one [two three\nfour five|] six\nseven eight"},
        {2, {6, 1}, {5, 0}, u"one [|two three\nfour five] six\nseven eight"},
        {3, {5, 0}, {6, 1}, u"[one two three\nfour five six\n|]seven eight"},
        {3, {6, 1}, {5, 0}, u"[|one two three\nfour five six\n]seven eight"},
    };
    auto place = [](PointerFixture& editor, Point at) {
        return editor.Over(static_cast<int32_t>(at.y), static_cast<int32_t>(at.x));
    };
    for (const auto& each : cases) {
        // A new editor for each case lets the count of presses begin at one; all clicks but the
        // last are completed and the last press is held for the drag.
        PointerFixture editor(Lines);
        for (int i = 1; i < each.presses; ++i) editor.Click(place(editor, each.from));
        editor.Press(place(editor, each.from));
        EXPECT_TRUE(editor.View().PointerInput().IsPointerActionRunning());
        editor.host.MovePointer(place(editor, each.to));
        // The unit comes from the presses: two from (0,5) to (1,6) join the whole words "two" and
        // "five". Dragging backwards keeps the word first pressed and puts the caret at the front.
        EXPECT_EQ(editor.Text(), each.text);
        editor.host.ReleasePointer();
        // After the release the pointer moves on to another place, which must not change the
        // selection.
        editor.host.MovePointer(place(editor, {0, 2}));
        EXPECT_EQ(editor.Text(), each.text);
    }
}

TEST(PointerSelection, ModifiersSayHow) {
    constexpr auto Control = VirtualKey::LeftControl, Menu = VirtualKey::LeftMenu, Shift = VirtualKey::LeftShift;
    struct {
        std::vector<VirtualKey> modifiers;
        TextPosition dragTo;
        SelectionModes mode;
        std::vector<TextPositionRange> ranges;
    } cases[] = {
        {{}, {2, 3}, SelectionModes::ContinuousStream, {{1, 6, 2, 3}}},
        {{Shift}, {1, 6}, SelectionModes::ContinuousStream, {{0, 5, 1, 6}}},
        {{Shift}, {2, 3}, SelectionModes::ContinuousStream, {{0, 5, 2, 3}}},
        {{Control}, {1, 8}, SelectionModes::ContinuousStream, {{0, 5, 0, 5}, {1, 6, 1, 8}}},
        {{Control, Shift}, {1, 6}, SelectionModes::ContinuousStream, {{0, 4, 1, 9}}},
        {{Control, Shift}, {2, 3}, SelectionModes::ContinuousStream, {{0, 4, 2, 5}}},
        {{Menu}, {2, 3}, SelectionModes::Block, {{1, 6, 2, 3}}},
        {{Menu, Shift}, {2, 8}, SelectionModes::Block, {{0, 5, 2, 8}}},
        {{Control, Menu, Shift}, {1, 6}, SelectionModes::Block, {{0, 4, 1, 9}}},
        {{Control, Menu, Shift}, {2, 3}, SelectionModes::Block, {{0, 4, 2, 5}}},
    };
    for (const auto& each : cases) {
        PointerFixture editor(u"one t|wo three\nfour five six\nseven eight");
        editor.Press(editor.Over(1, 6), each.modifiers);
        // Where the goal is the pressed place itself, no move is sent, so the press alone has to
        // give the ranges.
        if (each.dragTo != TextPosition(1, 6)) editor.host.MovePointer(editor.Over(each.dragTo.line, each.dragTo.character));
        editor.host.ReleasePointer();
        const auto& found = editor.Selection().Ranges();
        EXPECT_EQ(std::vector<TextPositionRange>(found.begin(), found.end()), each.ranges);
        EXPECT_EQ(found.Mode(), each.mode);
    }

    PointerFixture editor(u"one t|wo");
    editor.corvanta->SetAreMultipleSelectionRangesEnabled(false);
    editor.Click(editor.Over(0, 1), {Control});
    // With several ranges switched off, Control has nothing to add and selects the word instead.
    EXPECT_EQ(editor.Text(), u"[one|] two");
    editor.corvanta->SetSelectionModesAllowed(SelectionModes::ContinuousStream);
    editor.Pause();
    editor.Press(editor.Over(0, 5), {Menu});
    editor.host.MovePointer(editor.Over(0, 1));
    // Blocks are not allowed here, so the press only sets the caret to 5 and the drag to character
    // 1 selects nothing.
    EXPECT_EQ(editor.Text(), u"one t|wo");
}

TEST(PointerSelection, MarginsSelectWholeLines) {
    PointerFixture editor(u"one\ntwo\nthree\nfour|");
    auto marginAt = [&](int32_t line) { return Point(4, editor.PlaceOf(line, 0).y); };
    editor.Press(marginAt(1));
    // A press beside a line takes its break too, so the caret goes to the start of the next line.
    EXPECT_EQ(editor.Text(), u"one\n[two\n|]three\nfour");
    editor.host.MovePointer(marginAt(2));
    EXPECT_EQ(editor.Text(), u"one\n[two\nthree\n|]four");
    editor.host.MovePointer(marginAt(0));
    // Dragging up turns the selection round. The pressed line stays in it, but now without its
    // break.
    EXPECT_EQ(editor.Text(), u"[|one\ntwo]\nthree\nfour");
    editor.host.ReleasePointer();
    editor.Pause();
    editor.Click(marginAt(3), {VirtualKey::LeftShift});
    EXPECT_EQ(editor.Text(), u"one\n[two\nthree\nfour|]");
    editor.Pause();
    editor.Click(marginAt(0), {VirtualKey::LeftControl});
    EXPECT_EQ(editor.Selection().Ranges().Count(), 1);  // they touch
}

TEST(PointerSelection, WrappedRowsAreLines) {
    PointerFixture editor(u"first\naaaaaaaa bbbbbbbb cccccccc dddddddd", {140, 300});
    editor.corvanta->SetIsWordWrapEnabled(true);
    editor.host.RunUntilIdle();
    ASSERT_EQ(editor.View().VisibleViewLines().Count(), 5);
    // Gives a place one unit to the right of a row's end. The row's bounds belong to the text area
    // and have to be turned into the editor's coordinates.
    auto behindRow = [&](int row) {
        Rect bounds = editor.View().VisibleViewLines()[row]->Bounds();
        return editor.View().TransformFromTextArea({bounds.Right() + 1, bounds.Center().y});
    };
    // Behind the row with the b's, the first press sets a caret, the second takes the blank at the
    // row's end and the third the whole row. The line itself goes on beyond the row, but a triple
    // press stops there.
    for (std::u16string_view text : {u"", u" ", u"bbbbbbbb "}) {
        editor.Click(behindRow(2));
        EXPECT_EQ(editor.View().SelectedText(), text);
    }

    auto marginAt = [&](int row) { return Point(4, behindRow(row).y); };
    editor.Press(marginAt(3));
    EXPECT_EQ(editor.View().SelectedText(), u"cccccccc ");
    // The drag goes one row too far and comes back, so the selection has to shrink again and not
    // only grow.
    for (int row : {2, 1, 2}) editor.host.MovePointer(marginAt(row));
    EXPECT_EQ(editor.View().SelectedText(), u"bbbbbbbb cccccccc ");
    editor.host.MovePointer(marginAt(4));
    EXPECT_EQ(editor.View().SelectedText(), u"cccccccc dddddddd");
}

// While the menu is open its window gets the pointer's moves, so the editor last heard of the
// pointer in the margin. The press has to go by its own place, (1,6), and not by that older one.
TEST(PointerSelection, BeginsWhereThePointerIsPressed) {
    PointerFixture editor(Lines);
    editor.host.MovePointer({4, 300});
    editor.host.PressKey(VirtualKey::Application);
    editor.host.MovePointer(editor.Over(1, 6));  // over the menu's window
    editor.host.PressKey(VirtualKey::Escape);
    editor.host.PressPointer();
    editor.host.Advance(1s);
    EXPECT_EQ(editor.Text(), u"one two three\nfour f|ive six\nseven eight");
}

// Each click is on the right half of a character. Character 6 is selected, though the nearest
// position, 7, is already the selection's end, so the selection stays. Over 2 and 7 the caret goes
// to 3 and 8.
TEST(PointerSelection, RightClicksKeepWhatTheyHit) {
    struct {
        int32_t character;
        std::u16string_view text;
    } cases[] = {{2, u"one| two three"}, {4, u"one [two|] three"}, {6, u"one [two|] three"}, {7, u"one two |three"}};
    for (const auto& each : cases) {
        PointerFixture editor(u"one [two|] three");
        // Without the default menu, the right click's effect on the selection is seen by itself.
        editor.corvanta->SetIsDefaultContextMenuEnabled(false);
        editor.host.MovePointer(editor.Over(0, each.character, true));
        editor.host.PressPointer(platform::PointerUpdateKind::RightButtonPressed);
        editor.host.ReleasePointer(platform::PointerUpdateKind::RightButtonReleased);
        EXPECT_EQ(editor.Text(), each.text);
    }
}

TEST(PointerSelection, TextStaysBelowAPress) {
    PointerFixture editor(std::u16string(100, u'x') + std::u16string(100, u'\u4E00') + u" two", {303, 200});
    double column = editor.View().DefaultCharacterWidth();
    // Over letters, and over signs that are twice as wide
    for (double scrolled : {0.0, 3.0, 90.5 * column, 120 * column, 121.3 * column}) {
        editor.View().SetScrollState({.horizontalAmount = scrolled});
        editor.host.RunUntilIdle();
        Rect viewport = editor.View().TextAreaViewportBounds();
        for (int distance = 1; distance < 20; ++distance) {
            // Without the pause, the presses would add up and select a word, and the range would
            // not be empty.
            editor.Pause();
            Point place(viewport.Right() - distance, viewport.y + 8);
            editor.Press(place);
            // One unit of movement is enough to count as a drag. If the press had scrolled the
            // view, another character would be under the pointer by now and would be selected.
            editor.host.MovePointer(place + Point(0, 1));
            editor.host.ReleasePointer();
            EXPECT_TRUE(editor.Selection().IsZeroLength());
            EXPECT_EQ(editor.View().ScrollState().horizontalAmount, scrolled);
            text::TextPosition position = editor.Selection().CaretPosition();
            Rect caret = editor.corvanta->CaretManager().GetCaretBounds(*editor.View().GetViewLine(position), position);
            // The caret has to be visible within the right edge, with half a unit to spare, so the
            // position behind a character that is cut off will not do.
            EXPECT_LE(caret.x - scrolled, viewport.width - 0.5) << scrolled << " " << distance;
            // It may not jump far to the left either: it stays within the distance of the press
            // plus four columns, which leaves room for a sign two columns wide.
            EXPECT_GT(caret.x - scrolled, viewport.width - 4 * column - distance);
        }
    }
}

TEST(PointerSelection, ScrollsToTextOutOfView) {
    std::u16string text;
    for (int i = 0; i < 200; ++i) text += std::u16string(300, u'x') + u"\n";
    PointerFixture editor(text);
    editor.Press(editor.Over(3, 3));
    Rect viewport = editor.View().TextAreaViewportBounds();
    auto firstLine = [&] { return editor.View().VisibleViewLines()[0]->StartPosition().line; };

    // With the pointer held 25 below the view, no more moves come; the clock alone goes on
    // scrolling, 3 lines for each 50 ms.
    editor.host.MovePointer({viewport.x + 100, viewport.Bottom() + 25});
    for (int ticks = 1; ticks <= 3; ++ticks) {
        editor.host.Advance(50ms);
        EXPECT_EQ(firstLine(), 3 * ticks);
    }
    EXPECT_GT(editor.Selection().CaretPosition().line, 30);
    EXPECT_EQ(editor.Selection().StartPosition(), TextPosition(3, 3));
    editor.host.Advance(10s);
    // Ten seconds are far more than the text needs. The caret stops at the last line, and the view
    // stays filled with lines rather than running past the end.
    EXPECT_EQ(editor.Selection().CaretPosition().line, 200);
    EXPECT_GT(editor.View().VisibleViewLines().Count(), 20);

    editor.host.MovePointer({viewport.Right() + 15, viewport.y - 5});
    editor.host.Advance(1s);
    // In the second that passes, the view moves right by about 40 columns, or 2 for each 50 ms;
    // the tolerance leaves room for a few ticks more or less.
    EXPECT_NEAR(editor.View().ScrollState().horizontalAmount, 40 * editor.View().DefaultCharacterWidth(), 60);
    editor.host.MovePointer({viewport.x - 50, viewport.y});
    editor.host.Advance(20s);
    EXPECT_EQ(editor.View().ScrollState().horizontalAmount, 0);
    EXPECT_EQ(firstLine(), 0);
    editor.host.ReleasePointer();
    editor.host.Advance(1s);
    EXPECT_EQ(firstLine(), 0);
}

TEST(PointerSelection, FingersMayWantToScroll) {
    PointerFixture editor(Lines);
    auto tap = [&](Point place) {
        // A finger that goes down may begin to scroll, so no pointer action runs yet. The caret is
        // set when the finger is lifted where it went down.
        editor.host.Touch(2, PointerInput::Kind::Pressed, place);
        EXPECT_FALSE(editor.View().PointerInput().IsPointerActionRunning());
        editor.host.Touch(2, PointerInput::Kind::Released, place);
    };
    editor.host.Touch(2, PointerInput::Kind::Pressed, editor.Over(0, 5));
    EXPECT_EQ(editor.Selection().CaretPosition(), TextPosition(0, 0));
    // The finger has slid to another character, so this was no tap and the caret stays at the
    // start.
    editor.host.Touch(2, PointerInput::Kind::Moved, editor.Over(0, 12));
    editor.host.Touch(2, PointerInput::Kind::Released, editor.Over(0, 12));
    EXPECT_EQ(editor.Selection().CaretPosition(), TextPosition(0, 0));
    editor.Pause();
    tap(editor.Over(0, 5));
    EXPECT_EQ(editor.Selection().CaretPosition(), TextPosition(0, 5));
    tap(editor.Over(0, 5));
    // Two taps without a pause count as a double press and select the word.
    EXPECT_EQ(editor.View().SelectedText(), u"two");
}

TEST(PointerSelection, TheWheelScrollsAndZooms) {
    std::u16string text(500, u'\n');
    PointerFixture editor(text + std::u16string(500, u'x'));
    auto& view = editor.View();
    editor.host.MovePointer({400, 300});
    auto turn = [&](int delta, std::vector<VirtualKey> modifiers = {}, bool isHorizontal = false) {
        for (VirtualKey key : modifiers) editor.host.KeyDown(key);
        editor.host.Wheel(delta, isHorizontal);
        for (VirtualKey key : modifiers) editor.host.KeyUp(key);
        // The second lets the scrolling come to rest and keeps one turn apart from the next.
        editor.host.Advance(1s);
    };
    turn(-120);
    EXPECT_EQ(view.VisibleViewLines()[0]->StartPosition().line, 3);
    // A turn of 10 would be a quarter of a line at 3 lines for 120, yet it scrolls a whole one:
    // small turns still have an effect.
    turn(-10);
    EXPECT_EQ(view.VisibleViewLines()[0]->StartPosition().line, 4);
    turn(240);
    EXPECT_EQ(view.VisibleViewLines()[0]->StartPosition().line, 0);
    turn(120, {VirtualKey::LeftControl});
    EXPECT_EQ(editor.corvanta->ZoomLevel(), 1.25);
    // A small turn with Control also takes a whole step and brings the zoom from 1.25 back to 1.
    turn(-10, {VirtualKey::LeftControl});
    EXPECT_EQ(editor.corvanta->ZoomLevel(), 1);
    editor.Selection().SetCaretPosition({500, 0});
    for (int i = 0; i < 4; ++i) turn(-30, {VirtualKey::LeftShift});
    EXPECT_NEAR(view.ScrollState().horizontalAmount, 3 * view.DefaultCharacterWidth(), 1);
    // Nothing lies beyond the end of the line.
    turn(120'000, {}, true);
    EXPECT_LT(view.ScrollState().horizontalAmount, view.GetViewLine(500)->Bounds().width);
}

TEST(PointerSelection, SinksComeFirstAndHearOfRests) {
    // Saying that the press is handled keeps the editor from acting on it, so the caret stays at
    // (0,0).
    struct Sink final : Object, IEditorViewPointerInputEventSink {
        void NotifyPointerPressed(EditorView&, const ui::InputPointerButtonEventArgs& arguments) override {
            arguments.SetHandled(takesPresses);
        }
        void NotifyPointerHovered(EditorView&, const ui::InputPointerEventArgs&) override { ++hovers; }
        bool takesPresses = true;
        int hovers = 0;
    };
    PointerFixture editor(Lines);
    auto sink = Make<Sink>();
    editor.Document().Language()->RegisterService<IEditorViewPointerInputEventSink>(sink);
    editor.Click(editor.Over(0, 5));
    EXPECT_EQ(editor.Selection().CaretPosition(), TextPosition(0, 0));
    // The two rests of 300 ms have a move between them. Together they would be long enough only if
    // the move did not start the wait again, and no hover may be told yet.
    editor.host.Advance(300ms);
    editor.host.MovePointer(editor.Over(0, 6));
    editor.host.Advance(300ms);
    EXPECT_EQ(sink->hovers, 0);
    editor.host.Advance(2s);
    // Two seconds without a move give one hover and no repetition.
    EXPECT_EQ(sink->hovers, 1);
}

TEST(PointerSelection, GoesWhereThePointerIs) {
    std::u16string text;
    for (int i = 0; i < 100; ++i) text += u"0123456789\n";
    PointerFixture editor(text, {400, 200});
    Rect viewport = editor.View().TextAreaViewportBounds();
    // Whole lines beside the text, characters over it
    editor.Press({4, editor.PlaceOf(1, 0).y});
    editor.host.MovePointer(editor.Over(2, 4));
    EXPECT_EQ(editor.Selection().PositionRange(), TextPositionRange(1, 0, 2, 4));
    editor.host.MovePointer({4, editor.PlaceOf(3, 0).y});
    EXPECT_EQ(editor.Selection().PositionRange(), TextPositionRange(1, 0, 4, 0));
    editor.host.ReleasePointer();

    // Too quick for the timer that scrolls
    editor.Pause();
    editor.Selection().SetCaretPosition({});
    editor.Press(editor.Over(1, 2));
    double rowHeight = editor.View().DefaultLineHeight();
    editor.host.MovePointer({editor.Over(1, 4).x, viewport.y + 20.5 * rowHeight});
    editor.host.ReleasePointer();
    EXPECT_EQ(editor.Selection().PositionRange(), TextPositionRange(1, 2, 20, 4));
}

}  // namespace
}  // namespace veltramond::editor
