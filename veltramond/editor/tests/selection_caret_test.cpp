/*
 * Checks where the caret stands, how large it is and when it blinks, on a clock that the tests
 * advance by hand. Sizes are compared in the coordinates of the text, so the zoom level affects
 * what counts as one pixel. Two more tests cover what the editor builds on: listeners that throw,
 * and timers that are started again before they are due.
 */
#include "veltramond/base/log.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/editor/view/adornments/adornment_layer.h"
#include "veltramond/editor/view/adornments/adornment_layer_definition.h"
#include "veltramond/editor/view/selection/caret_manager.h"

#include <gtest/gtest.h>
#include <stdexcept>

namespace veltramond::editor {
namespace {

using namespace std::chrono_literals;

TEST(Caret, IsAsWideAsItsKind) {
    // A line of width 0 comes out as 1 and one of 20 as 8. Zoomed out, it stays at least one pixel
    // wide on the screen: at zoom 0.5 that takes 2 units, at 0.3 it takes 3.33, rounded up to 4.
    struct {
        CaretKind kind;
        int width;
        double zoomLevel;
        double expectedWidth;  // 0 for that of the character
    } cases[] = {
        {CaretKind::VerticalLine, 0, 1, 1},        {CaretKind::VerticalLine, 20, 1, 8},
        {CaretKind::VerticalLine, 1, 0.5, 2},      {CaretKind::VerticalLine, 2, 0.5, 2},
        {CaretKind::VerticalLine, 1, 0.3, 4},      {CaretKind::Block, 1, 1, 0},
        {CaretKind::HorizontalUnderline, 2, 1, 0},
    };
    TypingFixture editor(u"abc");
    auto& control = *editor.corvanta;
    // Lets the level of 0.3 be set. Without an animation, each level applies in full before the
    // caret is measured.
    control.SetMinZoomLevel(0.1);
    control.SetZoomAnimationDuration(0);
    auto line = editor.View().GetViewLine(1);
    for (const auto& each : cases) {
        control.SetCaretInsertKind(each.kind);
        control.SetCaretInsertWidth(each.width);
        control.SetZoomLevel(each.zoomLevel);
        editor.host.Advance(100ms);
        Rect cell = editor.View().GetCharacterBounds({0, 1}).rect;
        Rect caret = control.CaretManager().GetCaretBounds(*editor.View().GetViewLine(1), {0, 1});
        EXPECT_EQ(caret.x, std::round(cell.x));
        EXPECT_EQ(caret.width, each.expectedWidth == 0 ? std::round(cell.width) : each.expectedWidth);
        // An underline is as wide as its character but 2 high, and it stands at the bottom of the
        // cell.
        bool isUnderline = each.kind == CaretKind::HorizontalUnderline;
        EXPECT_EQ(caret.y, isUnderline ? cell.height - 2 : 0);
        EXPECT_EQ(caret.height, isUnderline ? 2 : cell.height);
    }
}

TEST(Caret, StandsWhereTypedTextWillAppear) {
    // Latin, then Hebrew
    TypingFixture editor(u"ab\u05D0\u05D1");
    auto& carets = editor.corvanta->CaretManager();
    auto line = editor.View().GetViewLine(0);
    // Hebrew runs from right to left, so character 3 is drawn to the left of character 2. The
    // caret in front of character 3 therefore ends at the right edge of 3, and the one between the
    // scripts at the right edge of b.
    auto rightOf = [&](int32_t character) { return std::round(line->GetCharacterBounds(character).rect.Right()); };
    EXPECT_EQ(carets.GetCaretBounds(*line, {0, 2}).Right(), rightOf(1));
    EXPECT_EQ(carets.GetCaretBounds(*line, {0, 3}).Right(), rightOf(3));
}

TEST(Caret, BlinksWhileNothingHappens) {
    TypingFixture editor(u"|");
    auto& carets = editor.corvanta->CaretManager();
    editor.corvanta->SetCaretBlinkInterval(400);
    EXPECT_TRUE(carets.IsVisible());
    editor.host.Advance(450ms);
    EXPECT_FALSE(carets.IsVisible());
    editor.host.Type(u"a");
    EXPECT_TRUE(carets.IsVisible());
    editor.host.Advance(300ms);
    // Typing starts the interval anew. 600 ms after the a the caret is still there, as just 300
    // have passed since the b; another 150 exceed the 400.
    editor.host.Type(u"b");
    editor.host.Advance(300ms);
    EXPECT_TRUE(carets.IsVisible());
    editor.host.Advance(150ms);
    EXPECT_FALSE(carets.IsVisible());

    // While something is dragged, the caret marks the place to drop it and has to stay visible, so
    // blinking is suspended until it is hidden.
    carets.ShowDropCaretAt({0, 1});
    EXPECT_TRUE(carets.IsVisible());
    EXPECT_FALSE(carets.IsBlinking());
    editor.host.Advance(1s);
    EXPECT_TRUE(carets.IsVisible());
    carets.HideDropCaret(true);
    EXPECT_TRUE(carets.IsBlinking());

    // An interval of 0 turns blinking off and leaves the caret visible. A new interval starts it
    // again without further input.
    editor.corvanta->SetCaretBlinkInterval(0);
    editor.host.Type(u"c");
    editor.host.Advance(2s);
    EXPECT_TRUE(carets.IsVisible());
    EXPECT_FALSE(carets.IsBlinking());
    editor.corvanta->SetCaretBlinkInterval(400);
    EXPECT_TRUE(carets.IsBlinking());
}

TEST(Listeners, MayFailWithoutStoppingTheEditor) {
    // The text is much longer than the view, so the jump to offset 0 makes it scroll. That it does
    // so shows that the editor finished its work after the failure.
    TypingFixture editor(std::u16string(200, u'\n') + u"|");
    int failures = 0;
    bool isTold = false;
    base::LogListener log([&](const std::u16string&) { ++failures; });
    // Subscribed ahead of the other listener, which must be called in spite of the exception. The
    // failure goes to the log and not to the caller.
    auto failing = editor.View().SelectionChanged().Subscribe([](auto&, auto&) { throw std::runtime_error("no"); });
    auto listening = editor.View().SelectionChanged().Subscribe([&](auto&, auto&) { isTold = true; });
    editor.Selection().SetCaretOffset(0);
    EXPECT_EQ(failures, 1);
    EXPECT_TRUE(isTold);
    editor.host.RunUntilIdle();
    EXPECT_EQ(editor.View().VisibleViewLines()[0]->StartOffset(), 0);

    editor.corvanta->SetIsTextDataBindingEnabled(true);
    auto failingToo = editor.corvanta->DocumentTextChanged().Subscribe([](auto&, auto&) { throw std::runtime_error("no"); });
    // Here the exception does reach the caller, but the text of the control has already been
    // brought up to date.
    EXPECT_THROW(editor.Document().SetText(u"new"), std::runtime_error);
    EXPECT_EQ(editor.corvanta->Text(), u"new");
}

TEST(Timer, FiresOnceForEachStart) {
    platform::HeadlessHost host;
    platform::ViewContext::Scope scope(host.View());
    std::vector<int> fired;
    Timer second([&] { fired.push_back(2); });
    Timer first([&] {
        fired.push_back(1);
        // The only one left: it has to run all the same.
        second.Start(100);
    });
    first.Start(100);
    host.Advance(50ms);
    // A second start replaces the first: it is due at 150 ms instead of 100. So nothing has fired
    // at 130 ms, and at 160 ms it has fired once.
    first.Start(100);
    host.Advance(80ms);
    EXPECT_EQ(fired, std::vector<int>());
    host.Advance(30ms);
    EXPECT_EQ(fired, std::vector({1}));
    EXPECT_FALSE(first.IsEnabled());
    // The second timer was started from the callback of the first. A whole second passes, yet
    // neither fires twice.
    host.Advance(1s);
    EXPECT_EQ(fired, std::vector({1, 2}));
}

TEST(Caret, StandsInItsRowAlsoWhenTheFontBecomesSmaller) {
    TypingFixture editor(u"a\nb\nc|");
    // The large font comes first, so a caret that kept its old place or height would miss the
    // middle of the row after the change.
    editor.corvanta->SetFontSize(30);
    editor.host.RunUntilIdle();
    editor.corvanta->SetFontSize(10);
    editor.host.RunUntilIdle();
    auto caret = base::As<platform::FrameworkElement>(
        editor.View().GetAdornmentLayer(AdornmentLayerDefinitions::Caret())->Adornments()[0]->VisualElement());
    double middle = caret->TransformToVisual(nullptr).Transform({0, caret->ActualHeight() / 2}).y;
    EXPECT_NEAR(middle, editor.PlaceOf(2, 0).y, 1);
}

}  // namespace
}  // namespace veltramond::editor
