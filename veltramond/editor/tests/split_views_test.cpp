/*
 * Checks the split of an editor into an upper and a lower view: making, moving and removing it by
 * settings and by pointer, and what each view keeps while the text changes. SplitFixture gives the
 * tests a long text, the place of each view and a way to drag. Tests run the host until it is idle
 * before they measure views, since layout comes later than the setting.
 */
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/editor/view/editor_view_host.h"
#include "veltramond/editor/view/editor_view_manager.h"
#include "veltramond/editor/view/splitters.h"
#include "veltramond/platform/elements/visual_tree_helper.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

std::u16string ManyLines() {
    std::u16string text;
    for (int i = 0; i < 200; ++i) text += u"line\n";
    return text;
}

struct SplitFixture : TypingFixture {
    SplitFixture() : TypingFixture(ManyLines()) {}

    // The place within the window, as a null target stands for the root. Index 0 is the upper view
    // while there are two.
    Rect PlaceOfView(int index) {
        auto view = corvanta->Views()[static_cast<size_t>(index)];
        return view->TransformToVisual(nullptr).TransformBounds(Rect({}, view->RenderSize()));
    }
    template <class Element>
    Point Find() {
        // The element is used without a check, so one of this type must be there: the scroll bar's
        // grip without a split, the bar between the views with one.
        return host.CenterOf(*platform::VisualTreeHelper::GetDescendant<Element>(*corvanta));
    }
    void Drag(Point from, double toY) {
        // The pause keeps the press apart from an earlier one, as two taps in a row have a meaning
        // of their own.
        host.Advance(std::chrono::seconds(1));
        host.MovePointer(from);
        host.PressPointer();
        host.MovePointer({from.x, toY});
        host.ReleasePointer();
    }
};

TEST(SplitViews, ComeAndGoWithTheSettings) {
    SplitFixture editor;
    Corvanta& corvanta = *editor.corvanta;
    std::string events;
    auto added = corvanta.ViewSplitAdded().Subscribe([&](auto&, auto&) { events += '+'; });
    auto moved = corvanta.ViewSplitMoved().Subscribe([&](auto&, auto&) { events += '~'; });
    auto removed = corvanta.ViewSplitRemoved().Subscribe([&](auto&, auto&) { events += '-'; });
    // Set before the split, so that the new upper view can be seen to take over the scroll
    // position.
    editor.View().SetScrollState({.verticalAnchorTextPosition = {50, 0}});

    corvanta.SetHasHorizontalSplit(true);
    editor.host.RunUntilIdle();
    ASSERT_EQ(corvanta.Views().size(), 2u);
    EXPECT_EQ(corvanta.Views()[0]->Placement(), EditorViewPlacement::Upper);
    EXPECT_EQ(corvanta.Views()[0]->ScrollState().verticalAnchorTextPosition.line, 50);
    EXPECT_EQ(editor.PlaceOfView(0).height, editor.PlaceOfView(1).height);
    EXPECT_EQ(editor.PlaceOfView(1).Bottom(), 600);

    corvanta.SetHorizontalSplitPercentage(0.25);
    editor.host.RunUntilIdle();
    // A quarter of 600 is 150. The tolerance leaves room for the bar between the views.
    EXPECT_NEAR(editor.PlaceOfView(0).height, 600 / 4, 3);

    // The upper view takes the focus along when it goes.
    corvanta.Views()[0]->Focus(platform::FocusState::Keyboard);
    EXPECT_EQ(corvanta.ActiveView(), corvanta.Views()[0]);
    corvanta.SetCanSplitHorizontally(false);
    editor.host.RunUntilIdle();
    EXPECT_EQ(corvanta.Views().size(), 1u);
    EXPECT_FALSE(corvanta.HasHorizontalSplit());
    EXPECT_TRUE(editor.View().HasFocus());
    // Without permission to split, the percentage is ignored and stays 0.
    corvanta.SetHorizontalSplitPercentage(0.5);
    EXPECT_EQ(corvanta.HorizontalSplitPercentage(), 0);
    // One event of each kind: the first split isn't also a move, and the refused percentage raises
    // nothing.
    EXPECT_EQ(events, "+~-");
}

TEST(SplitViews, AreDrawnOpenAndShut) {
    SplitFixture editor;
    Corvanta& corvanta = *editor.corvanta;
    auto lower = corvanta.ActiveView();
    Point grip = editor.Find<ScrollBarSplitter>();
    editor.Drag(grip, 200);
    ASSERT_EQ(corvanta.Views().size(), 2u);
    EXPECT_NEAR(editor.PlaceOfView(0).height, 200, 6);
    // Near the top edge the upper view has no room left and is closed, and the view from before
    // the split remains.
    editor.Drag(editor.Find<EditorViewSplitter>(), 16);
    ASSERT_EQ(corvanta.Views().size(), 1u);
    EXPECT_EQ(corvanta.Views()[0], lower);

    // Drawn down to the end, the upper view stays in place of the lower one.
    corvanta.SetHasHorizontalSplit(true);
    editor.host.RunUntilIdle();
    auto upper = corvanta.Views()[0];
    editor.Drag(editor.Find<EditorViewSplitter>(), 590);
    EXPECT_EQ(corvanta.Views(), std::vector{upper});
    EXPECT_EQ(upper->Placement(), EditorViewPlacement::Lower);
    EXPECT_EQ(corvanta.ActiveView(), upper);

    // Two taps do the same without dragging.
    editor.host.Advance(std::chrono::seconds(1));
    // The place is kept for both clicks, since two taps must hit the same point.
    grip = editor.Find<ScrollBarSplitter>();
    editor.host.Click(grip);
    // Takes away a split that may be there already, so the 0.5 below comes from the second click.
    corvanta.SetHasHorizontalSplit(false);
    editor.host.Click(grip);
    EXPECT_EQ(corvanta.HorizontalSplitPercentage(), 0.5);
}

TEST(SplitViews, StayWhereTheyAreWhenTheOtherIsEdited) {
    SplitFixture editor;
    constexpr char16_t FirstLetter = u'\u4E00';
    std::u16string text;
    // Each line has a letter of its own, so the letter at the top tells which line is shown,
    // however the line numbers shift.
    for (int i = 0; i < 200; ++i) text += {static_cast<char16_t>(FirstLetter + i), u'\n'};
    editor.Document().SetText(text);
    editor.corvanta->SetHasHorizontalSplit(true);
    auto other = editor.corvanta->Views()[0];
    other->SetScrollState({.verticalAnchorTextPosition = {100, 0}});
    editor.host.RunUntilIdle();
    auto topLetter = [&] { return other->VisibleViewLines()[0]->SnapshotRange().Text()[0] - FirstLetter; };
    ASSERT_EQ(topLetter(), 100);

    // Replaces whole lines, from the start of one to the start of another. With a count of 0 it
    // only inserts. The snapshot is fetched anew each time, since the offsets change with each
    // edit.
    auto edit = [&](int32_t line, int32_t lineCount, std::u16string_view inserted) {
        auto lines = editor.Document().CurrentSnapshot()->Lines();
        int32_t start = lines[line].StartOffset();
        editor.Document().ReplaceText(text::TextChangeTypes::Typing, start, lines[line + lineCount].StartOffset() - start,
                                      inserted);
    };
    edit(10, 0, u"new\nnew\n");
    EXPECT_EQ(topLetter(), 100);
    edit(50, 20, u"");
    EXPECT_EQ(topLetter(), 100);
    // Of a text that is replaced as a whole, the same lines are shown.
    edit(0, 120, text);
    EXPECT_EQ(topLetter(), 82);
}

TEST(SplitViews, ShowTheSameTextAndTheirOwnCarets) {
    SplitFixture editor;
    editor.corvanta->SetHasHorizontalSplit(true);
    editor.host.RunUntilIdle();
    auto views = editor.corvanta->Views();
    views[0]->Selection().SetCaretOffset(10);
    views[1]->Selection().SetCaretOffset(0);
    editor.host.Type(u"abc");
    EXPECT_EQ(views[0]->CurrentSnapshot(), views[1]->CurrentSnapshot());
    // The lower view types at offset 0, and the upper caret moves along by the three letters, from
    // 10 to 13.
    EXPECT_EQ(views[0]->Selection().CaretOffset(), 13);
    EXPECT_EQ(views[1]->Selection().CaretOffset(), 3);
}

// In each event, the split that was just made or removed is taken back once.
TEST(SplitViews, FollowAHostThatChangesItsMind) {
    bool hasTurned = true;
    // Each round lets the host turn one event later, until a round passes in which no event is
    // left for it.
    for (int moment = 0; hasTurned; ++moment) {
        SCOPED_TRACE(moment);
        SplitFixture editor;
        Corvanta& corvanta = *editor.corvanta;
        int left = moment;
        auto turn = [&](auto&, auto&) {
            // Sets the opposite of the present state: half the height without a split, none with
            // one. The count is lowered first, so the events of this change don't turn it again.
            if (left-- == 0) corvanta.SetHorizontalSplitPercentage(corvanta.HorizontalSplitPercentage() == 0 ? 0.5 : 0);
        };
        Subscription events[] = {corvanta.ViewOpened().Subscribe(turn), corvanta.ViewClosed().Subscribe(turn),
                                 corvanta.ActiveViewChanged().Subscribe(turn), corvanta.ViewSplitAdded().Subscribe(turn),
                                 corvanta.ViewSplitRemoved().Subscribe(turn)};
        for (bool isSplit : {true, false}) {
            bool turnsNow = left >= 0;
            corvanta.SetHasHorizontalSplit(isSplit);
            // True only if the host turned during this very setting. The result is then the
            // opposite of what was asked for, and otherwise just that.
            turnsNow = turnsNow && left < 0;
            editor.host.RunUntilIdle();
            EXPECT_EQ(corvanta.HasHorizontalSplit(), isSplit != turnsNow);
            EXPECT_EQ(corvanta.Views().size(), corvanta.HasHorizontalSplit() ? 2u : 1u);
            // With the focus in the upper view, removing the split must also change the active
            // view, which gives the host one more event to turn at.
            if (isSplit && corvanta.HasHorizontalSplit()) corvanta.Views()[0]->Focus(platform::FocusState::Keyboard);
        }
        hasTurned = left < 0;
    }
}

TEST(SplitViews, AreLeftAloneOnceTheyAreClosed) {
    SplitFixture editor;
    editor.corvanta->SetHasHorizontalSplit(true);
    editor.corvanta->SetAreIndentationGuidesVisible(true);
    editor.host.RunUntilIdle();
    auto view = editor.corvanta->Views()[0];
    // As a message box does.
    auto closed = view->Closed().Subscribe([&](auto&, auto&) { editor.host.RunTurn(); });
    auto executing = editor.corvanta->ViewActionExecuting().Subscribe(
        [&](auto&, auto&) { editor.corvanta->SetHasHorizontalSplit(false); });
    // The handler removes the split, and with it the view that is about to delete. The action must
    // see this, answer false and leave the text alone.
    EXPECT_FALSE(view->ExecuteEditAction(*EditorCommands::DeleteToNextWord()));
    EXPECT_TRUE(view->IsClosed());
    EXPECT_EQ(editor.corvanta->Document()->Text().substr(0, 4), u"line");
}

}  // namespace
}  // namespace veltramond::editor
