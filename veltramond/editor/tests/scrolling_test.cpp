/*
 * Scrolls an editor in a window without a screen and checks which lines are wholly in view, how
 * far the text has moved sideways and what the scroll bars say. Most tests give the fixture a text
 * of equal lines, scroll or move the caret, and then read the visible lines or the scroll state.
 * Layout follows when the host runs, so VisibleLines lets it become idle before it reads. Further
 * tests send wheel, touch and resizing through the host, and the last one checks the acceleration
 * by itself, without an editor.
 */
#include "veltramond/editor/register_types.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using platform::ScrollBarVisibility;
using platform::ScrollEventType;
using text::TextPosition;

// Line breaks stand only between the lines, so the last of 500 lines has the number 499 and no
// empty line follows it.
std::u16string Lines(int count, int columns) {
    std::u16string text;
    for (int i = 0; i < count; ++i) {
        if (i > 0) text += u'\n';
        text += std::u16string(static_cast<size_t>(columns), u'x');
    }
    return text;
}

// Members are made in the order in which they stand: the host, then the scope of its view, then
// the control. The text is set before the control enters the window.
struct ScrollingFixture {
    explicit ScrollingFixture(std::u16string_view text) {
        corvanta->Document()->SetText(text);
        host.SetContent(corvanta);
        host.RunUntilIdle();
    }

    EditorView& View() { return *corvanta->ActiveView(); }
    EditorViewScroller& Scroller() { return View().Scroller(); }
    /// The numbers of the first and the last line that are wholly in view.
    std::pair<int, int> VisibleLines() {
        host.RunUntilIdle();
        // Both stay -1 if no line is wholly in view. Lines cut off at the top or bottom are passed
        // over: with 3 and 21 cut off, the answer is 4 and 20.
        int first = -1;
        int last = -1;
        for (const auto& line : View().VisibleViewLines()) {
            if (line->Visibility() != TextViewLineVisibility::FullyVisible) continue;
            last = line->StartPosition().line;
            if (first < 0) first = last;
        }
        return {first, last};
    }

    platform::HeadlessHost host{{600, 400}};
    platform::ViewContext::Scope scope{host.View()};
    // The comma registers the types before the control is made, within the same initializer.
    Ref<Corvanta> corvanta = (RegisterTypes(), Make<Corvanta>());
};

TEST(Scrolling, ShowsAPositionWithAsLittleMovementAsPossible) {
    ScrollingFixture fixture(Lines(500, 10));
    auto& scroller = fixture.Scroller();
    int page = fixture.VisibleLines().second + 1;

    scroller.EnsureVisible({page / 2, 0});
    EXPECT_EQ(fixture.VisibleLines().first, 0);
    scroller.EnsureVisible({200, 0});
    EXPECT_EQ(fixture.VisibleLines().second, 200);
    scroller.EnsureVisible({100, 0});
    EXPECT_EQ(fixture.VisibleLines().first, 100);
    // With true, the line goes to the middle. The tolerance of one line allows for a view that
    // holds an even number of lines.
    scroller.EnsureVisible({400, 0}, true);
    auto [first, last] = fixture.VisibleLines();
    EXPECT_NEAR((first + last) / 2.0, 400, 1);
}

TEST(Scrolling, ShowsWhatIsAroundADistantCaret) {
    ScrollingFixture fixture(Lines(500, 10));
    int page = fixture.VisibleLines().second + 1;
    auto moveTo = [&](int line) {
        fixture.View().Selection().SetCaretPosition({line, 0});
        return fixture.VisibleLines();
    };
    // Line numbers start at 0, so this is the first line below the view. A caret that near scrolls
    // by one line only.
    EXPECT_EQ(moveTo(page).second, page);
    // Both lines are far outside the view, so the caret comes to the middle, with text on either
    // side of it.
    for (int line : {200, 100}) {
        auto [first, last] = moveTo(line);
        EXPECT_NEAR((first + last) / 2.0, line, 1);
    }
    EXPECT_EQ(moveTo(499).second, 499);
    EXPECT_EQ(moveTo(499 - page).first, 499 - page);
    EXPECT_EQ(moveTo(0).first, 0);
}

TEST(Scrolling, KeepsTheCharacterInViewFromLeftToRight) {
    ScrollingFixture fixture(Lines(3, 500));
    auto& view = fixture.View();
    double column = view.DefaultCharacterWidth();
    double width = view.TextAreaSize().width;
    fixture.Scroller().EnsureVisible({0, 300});
    // The column comes to stand 15% of the width before the right edge. With characters 8 wide and
    // a width of 600, that is 2400 - 600 + 90 = 1890, which puts column 300 at 510.
    EXPECT_NEAR(view.ScrollState().horizontalAmount, 300 * column - width + 0.15 * width, 1);
    // Ten columns further left is still in view, so the amount stays as it was.
    fixture.Scroller().EnsureVisible({0, 290});
    EXPECT_NEAR(view.ScrollState().horizontalAmount, 300 * column - width + 0.15 * width, 1);
    fixture.Scroller().EnsureVisible({0, 0});
    EXPECT_EQ(view.ScrollState().horizontalAmount, 0);

    fixture.corvanta->SetIsWordWrapEnabled(true);
    // Wrapped lines end at the edge, so column 300 is reached without moving sideways.
    fixture.Scroller().EnsureVisible({0, 300});
    EXPECT_EQ(view.ScrollState().horizontalAmount, 0);
}

TEST(Scrolling, DownKeepsThePlaceFromLeftToRight) {
    ScrollingFixture fixture(Lines(1, 500) + u"\n" + Lines(100, 10));
    fixture.Scroller().ScrollByPixels(300, 0);
    fixture.host.RunUntilIdle();
    // Fifty lines down, the one long line is out of view. The short lines there must not pull the
    // text back to the left.
    fixture.Scroller().ScrollVerticallyByLine(50);
    fixture.host.RunUntilIdle();
    EXPECT_EQ(fixture.View().ScrollState().horizontalAmount, 300);
}

TEST(Scrolling, ResizingAWindowLeavesTheTextInItsPlace) {
    std::u16string words;
    // Words of 4 to 10 letters make lines break at uneven places. The text has about 16,000
    // characters, so offset 9000 lies well inside it.
    for (int i = 0; i < 2000; ++i) words += u"word" + std::u16string(static_cast<size_t>(i % 7), u'x') + u' ';
    for (bool isWrapping : {true, false}) {
        ScrollingFixture fixture(isWrapping ? words : Lines(100, 10));
        fixture.corvanta->SetIsWordWrapEnabled(isWrapping);
        // At the end of a text, a higher window shows more of what lies above.
        fixture.Scroller().EnsureVisible({isWrapping ? 0 : 99, isWrapping ? 9000 : 0}, true);
        fixture.host.RunUntilIdle();
        TextViewScrollState former = fixture.View().ScrollState();
        // Forty steps lead from 600 by 400 to 400 by 600, and a single one leads back. The state
        // must be exactly the former one, so even a small shift at each step would show.
        for (int i = 1; i <= 40; ++i) {
            fixture.host.Resize({600.0 - 5 * i, 400.0 + 5 * i});
            fixture.host.RunUntilIdle();
        }
        fixture.host.Resize({600, 400});
        fixture.host.RunUntilIdle();
        EXPECT_EQ(fixture.View().ScrollState(), former) << isWrapping;
    }
}

TEST(Scrolling, ASingleLineFillsItsControl) {
    ScrollingFixture fixture(Lines(1, 500));
    fixture.corvanta->SetIsMultiLine(false);
    fixture.host.RunUntilIdle();
    auto& view = fixture.View();
    fixture.Scroller().EnsureVisible({0, 500});
    // At the end of the text, the line's end meets the right edge, without the 15% of room that a
    // control with many lines leaves.
    EXPECT_NEAR(view.ScrollState().horizontalAmount + view.TextAreaSize().width, view.GetViewLine(0)->Bounds().width, 2);
    fixture.corvanta->Document()->SetText(u"short");
    // The offset from the long text would leave the short one out of sight, so it has to return to
    // 0.
    fixture.Scroller().EnsureVisible({0, 5});
    EXPECT_EQ(view.ScrollState().horizontalAmount, 0);
}

/// Where an editor shows all that it has, the wheel moves the page around it.
TEST(Scrolling, LeavesTheWheelToThePage) {
    struct {
        int lines;
        bool isMultiLine, movesPage;
    } cases[] = {{2, true, true}, {1, false, true}, {200, true, false}};
    for (const auto& each : cases) {
        ScrollingFixture editor(Lines(each.lines, 10));
        auto page = Make<platform::ScrollViewer>();
        auto column = Make<platform::StackPanel>();
        // The page takes the control's place as the window's content before the control goes into
        // the column, so that it never stands in two places.
        editor.host.SetContent(page);
        editor.corvanta->SetIsMultiLine(each.isMultiLine);
        editor.corvanta->SetHeight(300);
        auto rest = Make<platform::StackPanel>();
        // Makes the column higher than the window, so the page has somewhere to go.
        rest->SetHeight(2000);
        column->Children().Add(editor.corvanta);
        column->Children().Add(rest);
        page->SetContent(Value(column));
        editor.host.RunUntilIdle();
        editor.host.MovePointer(platform::HeadlessHost::CenterOf(*editor.corvanta));
        editor.host.Wheel(-120);
        // Movement may take time, so a second of the host's clock goes by before the offset is
        // read.
        editor.host.Advance(std::chrono::seconds(1));
        EXPECT_EQ(page->VerticalOffset() > 0, each.movesPage) << each.lines;
    }
}

TEST(Scrolling, ByLinesEndsAtTheEndsOfTheDocument) {
    ScrollingFixture fixture(Lines(100, 10));
    auto& scroller = fixture.Scroller();
    scroller.ScrollVerticallyByLine(7);
    EXPECT_EQ(fixture.VisibleLines().first, 7);
    scroller.ScrollVerticallyByLine(-3);
    EXPECT_EQ(fixture.VisibleLines().first, 4);
    scroller.ScrollVerticallyByLine(-30);
    EXPECT_EQ(fixture.VisibleLines().first, 0);
    scroller.ScrollVerticallyByLine(500);
    int lastPage = fixture.VisibleLines().first;
    EXPECT_EQ(fixture.VisibleLines().second, 99);
    scroller.ScrollVerticallyByLine(1);
    EXPECT_EQ(fixture.VisibleLines().first, lastPage);
    // Where the text may leave the bottom, it stays there.
    scroller.ScrollByPixels(0, 1000);
    int beyond = fixture.VisibleLines().first;
    EXPECT_GT(beyond, lastPage);
    // Scrolling by lines stops earlier than scrolling by pixels. From beyond its own end it must
    // neither go further nor jump back.
    scroller.ScrollVerticallyByLine(1);
    EXPECT_EQ(fixture.VisibleLines().first, beyond);
}

TEST(Scrolling, BarsFitTheText) {
    ScrollingFixture fixture(Lines(1000, 10));
    auto& corvanta = *fixture.corvanta;
    const auto& vertical = *fixture.Scroller().VerticalScrollBar();
    const auto& horizontal = *fixture.Scroller().HorizontalScrollBar();
    // Without wrapping, the bar counts lines, here 0 to 999, and its value is the line at the
    // view's anchor.
    EXPECT_EQ(vertical.Maximum(), 999);
    EXPECT_EQ(horizontal.Maximum(), 0);

    fixture.Scroller().EnsureVisible({500, 0});
    fixture.host.RunUntilIdle();
    EXPECT_EQ(vertical.Value(), fixture.View().ScrollState().verticalAnchorTextPosition.line);
    corvanta.SetIsWordWrapEnabled(true);
    fixture.host.RunUntilIdle();
    // With wrapping, the bar counts characters instead: 1000 lines of 10 and 999 breaks between
    // them make 10,999.
    EXPECT_EQ(vertical.Maximum(), corvanta.Document()->CurrentSnapshot()->Length());
    EXPECT_FALSE(fixture.Scroller().IsHorizontalScrollBarVisible());

    corvanta.SetIsWordWrapEnabled(false);
    corvanta.SetVerticalScrollBarVisibility(ScrollBarVisibility::Auto);
    fixture.host.RunUntilIdle();
    EXPECT_TRUE(fixture.Scroller().IsVerticalScrollBarVisible());
    corvanta.Document()->SetText(u"short");
    fixture.host.RunUntilIdle();
    EXPECT_FALSE(fixture.Scroller().IsVerticalScrollBarVisible());
}

TEST(Scrolling, ABarAtTheBottomTakesRoomOnlyWhileItIsThere) {
    ScrollingFixture fixture(Lines(1000, 10));
    fixture.corvanta->SetHorizontalScrollBarVisibility(ScrollBarVisibility::Auto);
    fixture.host.RunUntilIdle();
    auto& view = fixture.View();
    double height = view.TextAreaSize().height;
    // No bar is there yet, so the text has all the height within the border.
    EXPECT_EQ(height, view.ActualHeight() - view.BorderThickness().Vertical());

    // The caret stands in the last line that is wholly in view.
    int32_t last = view.VisibleViewLines().FullyVisibleCount() - 1;
    view.Selection().SetCaretPosition({last, 10});
    fixture.corvanta->Focus(platform::FocusState::Keyboard);
    // The line grows wider than the window, so the bar appears and takes its room from the bottom,
    // just where the caret's line stands. The view has to move for that line to stay whole.
    fixture.host.Type(std::u16string(200, u'x'));
    fixture.host.RunUntilIdle();
    EXPECT_LT(view.TextAreaSize().height, height);
    EXPECT_EQ(view.CurrentViewLine()->Visibility(), TextViewLineVisibility::FullyVisible);
}

TEST(Scrolling, FollowsTheFinger) {
    ScrollingFixture fixture(Lines(500, 10));
    using enum platform::PointerInput::Kind;
    double row = fixture.View().DefaultLineHeight();
    fixture.host.Touch(1, Pressed, {200, 300});
    // The finger goes up one row every 16 ms, and the text goes with it: ten rows in all.
    for (int i = 1; i <= 10; ++i) {
        fixture.host.Advance(std::chrono::milliseconds(16));
        fixture.host.Touch(1, Moved, {200, 300 - i * row});
    }
    EXPECT_NEAR(fixture.VisibleLines().first, 10, 1);
    // The movement runs out.
    fixture.host.Touch(1, Released, {200, 300 - 10 * row});
    fixture.host.Advance(std::chrono::seconds(5));
    int rest = fixture.VisibleLines().first;
    EXPECT_GT(rest, 10);
    fixture.host.Advance(std::chrono::seconds(1));
    EXPECT_EQ(fixture.VisibleLines().first, rest);
}

TEST(Scrolling, AHeldButtonScrollsFaster) {
    base::ManualClock clock;
    using std::chrono::milliseconds;
    // The factor grows with each 500 ms of holding, up to 3. Five steps of 100 ms only just reach
    // the 500, so it is still 1; the sixth makes it 2.
    ScrollAccelerationState state(platform::Orientation::Vertical, ScrollEventType::SmallIncrement, milliseconds(500), 3);
    auto step = [&](int pause) {
        clock.Advance(milliseconds(pause));
        return state.IsContinuationOf(platform::Orientation::Vertical, ScrollEventType::SmallIncrement);
    };
    for (int i = 0; i < 5; ++i) EXPECT_TRUE(step(100));
    EXPECT_EQ(state.Factor(), 1);
    EXPECT_TRUE(step(100));
    EXPECT_EQ(state.Factor(), 2);
    for (int i = 0; i < 50; ++i) step(100);
    EXPECT_EQ(state.Factor(), 3);
    // A pause of 300 ms ends the series, though 100 ms did not. The other direction does not
    // continue it either.
    EXPECT_FALSE(step(300));
    EXPECT_FALSE(state.IsContinuationOf(platform::Orientation::Vertical, ScrollEventType::SmallDecrement));
}

}  // namespace
}  // namespace veltramond::editor
