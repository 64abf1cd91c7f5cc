/*
 * Checks where carets and selections go when the text beneath them changes: by another view, by
 * the document itself, by undo, by a handler, by reloading, or by hiding a part. Most tests write
 * the expected selection into the text, with '|' for a caret and brackets around selected text,
 * and compare it with what the fixture's Text() gives for the active view. The last test grows and
 * shrinks a selection by code blocks, with a finder of its own.
 */
#include "veltramond/base/number_text.h"
#include "veltramond/editor/tests/text_view_fixture.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/text/model/undo_history.h"
#include "veltramond/text/parsing/code_block_finder.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using text::TextChangeTypes;
using text::TextPosition;
using text::TextPositionRange;

// The marked selection belongs to the lower view, while the upper one makes the edit. Text
// inserted right at a caret or at either end of a selection stays outside: the caret remains
// before it, and a selection doesn't grow. When the replaced text reaches into a selection, the
// selection begins behind the new text, as in "x[|cd]e".
TEST(SelectionTracking, OtherViewsFollowTheText) {
    struct {
        std::u16string_view before;
        text::TextRange replaced;
        std::u16string_view inserted, after;
    } cases[] = {
        {u"ab|c|d", {0, 0}, u"xy", u"xyab|c|d"}, {u"ab|cd", {2, 2}, u"xy", u"ab|xycd"},
        {u"ab|cd", {3, 3}, u"xy", u"ab|cxyd"},   {u"a[bc|]d", {1, 1}, u"x", u"ax[bc|]d"},
        {u"a[bc|]d", {2, 2}, u"x", u"a[bxc|]d"}, {u"a[bc|]d", {3, 3}, u"x", u"a[bc|]xd"},
        {u"a[|bcd]e", {2, 3}, u"", u"a[|bd]e"},  {u"a[|bcd]e", {0, 2}, u"x", u"x[|cd]e"},
    };
    for (const auto& each : cases) {
        TypingFixture editor(each.before);
        auto state = editor.Selection().CaptureState();
        editor.corvanta->SetHasHorizontalSplit(true);
        editor.host.RunUntilIdle();
        auto upper = editor.corvanta->Views()[0], lower = editor.corvanta->Views()[1];
        upper->Activate();
        ASSERT_EQ(&editor.View(), upper.get());
        upper->Selection().SelectRange(each.replaced);
        upper->SetSelectedText(each.inserted);
        // Text() shows the selection of the active view, so the lower one must be active before
        // comparing.
        lower->Activate();
        EXPECT_EQ(editor.Text(), each.after);
    }
}

TEST(SelectionTracking, EditsWithoutSelectionPlaceTheCaret) {
    TypingFixture editor(u"|one two");
    auto& document = editor.Document();
    // An edit that says nothing of the selection puts the caret behind the inserted text, or where
    // text was deleted.
    document.ReplaceText(TextChangeTypes::Custom, 4, 3, u"three");
    EXPECT_EQ(editor.Text(), u"one three|");
    document.DeleteText(TextChangeTypes::Custom, 0, 4);
    EXPECT_EQ(editor.Text(), u"|three");
    // Undoing brings back the caret from before the deletion, offset 9, and not the end of the
    // text that is inserted again, offset 4.
    document.UndoHistory().Undo();
    EXPECT_EQ(editor.Text(), u"one three|");

    // With retainSelection the selection keeps its letters and its direction: 7 to 4 becomes 8 to
    // 5 behind the new tab.
    text::TextChangeOptions options{.retainSelection = true};
    editor.Selection().SelectRange(text::TextRange(7, 4));
    document.InsertText(TextChangeTypes::Indent, 0, u"\t", options);
    EXPECT_EQ(editor.Text(), u"\tone [|thr]ee");

    document.SetText(u"new");
    EXPECT_EQ(editor.Text(), u"|new");
}

TEST(SelectionTracking, StatesComeBackWhereTheTextIs) {
    TypingFixture editor(u"abcd\nab");
    editor.corvanta->SetIsVirtualSpaceAtLineEndEnabled(true);
    editor.Selection().SelectRange({1, 5, 0, 2});
    auto state = editor.Selection().CaptureState();
    editor.Document().InsertText(TextChangeTypes::Custom, 0, u"x\ny");
    state.Restore();
    // The inserted text has one line break and one letter after it. Both positions go down a line,
    // the one on the former first line moves from character 2 to 3, and the one in virtual space
    // keeps its 5.
    EXPECT_EQ(editor.Selection().PositionRange(), TextPositionRange(2, 5, 1, 3));

    editor.corvanta->SetDocument(nullptr);
    editor.Document().SetText(u"abc");
    // The state was taken from another document, so its positions mean nothing here and the caret
    // is at the start.
    state.Restore();
    EXPECT_EQ(editor.Text(), u"|abc");
}

TEST(SelectionTracking, HandlersMayEditAsWell) {
    TypingFixture editor(u"ab|");
    // Runs before the view hears of the typing, and moves the text under its caret.
    auto typing = editor.Document().TextChanged().Subscribe([&](text::TextDocument& document, const auto& arguments) {
        // The handler's own insertion raises the event again. It has another type, so this
        // condition also keeps the handler from calling itself without end.
        if (arguments.textChange->Type() == TextChangeTypes::Typing) {
            document.InsertText(TextChangeTypes::AutoCorrect, 0, u"--", {.retainSelection = true});
        }
    });
    editor.host.Type(u"c");
    EXPECT_EQ(editor.Text(), u"--abc|");
}

TEST(SelectionTracking, StaysWhereItWasWhenTheFileIsReadAgain) {
    std::u16string text;
    for (int line = 0; line < 500; ++line) text += u"line " + base::ToText(line) + u"\n";
    TypingFixture editor(text);
    editor.Selection().SetCaretPosition({250, 0});
    editor.host.RunUntilIdle();
    // Puts together what a user would see: the first visible line, the word at the caret, and how
    // far that line is scrolled, in whole units.
    auto shown = [&] {
        const auto& first = editor.View().VisibleViewLines()[0];
        return editor.View().CurrentSnapshot()->GetSubstring(first->TextRange()) + u", " +
               editor.View().GetCurrentWordText() + base::ToText(static_cast<int64_t>(first->Bounds().y));
    };
    auto former = shown();
    // Lines above, right before the caret, and behind the view
    auto other = u"new\n" + text;
    other.insert(other.find(u"line 250\n"), u"x\n");
    other.erase(other.find(u"line 400\n"), 9);
    editor.Document().ReloadText(text::StringTree(other));
    editor.host.RunUntilIdle();
    EXPECT_EQ(shown(), former);
    // Two lines were added before the caret's line, so 250 becomes 252. The line removed behind it
    // doesn't count.
    EXPECT_EQ(editor.Selection().CaretPosition(), (text::TextPosition{252, 0}));
}

// The new text differs only in spaces and added punctuation. The caret stays behind the same
// letter or parenthesis although its offset changes, and before a semicolon added right there.
TEST(SelectionTracking, StaysBehindItsLetterWhenALineIsFormatted) {
    for (const auto& [typed, written] : {std::pair(u"a\nx=1, y=2|\nb", u"a\nx = 1, y = 2|;\nb"),
                                         {u"if(a){b|}", u"if (a) { b| }"},
                                         {u"f( a, b )|", u"f(a, b)|;\n"}}) {
        TypingFixture editor(typed);
        std::u16string text = written;
        // The mark shows only where the caret is expected, so it must not get into the document.
        text.erase(text.find(u'|'), 1);
        editor.Document().ReloadText(text::StringTree(text));
        EXPECT_EQ(editor.Text(), written);
    }
}

TEST(SelectionTracking, AnotherDocumentStartsAtItsTop) {
    std::u16string text(500, u'\n');
    TypingFixture editor(text);
    editor.Selection().SetCaretPosition({400, 0});
    editor.host.RunUntilIdle();
    auto document = Make<EditorDocument>();
    // Both documents have the same text, so the old caret and scroll position would be valid here
    // too and must be given up on purpose.
    document->SetText(text);
    editor.corvanta->SetDocument(document);
    editor.host.RunUntilIdle();
    EXPECT_EQ(editor.Selection().CaretPosition(), TextPosition(0, 0));
    EXPECT_TRUE(editor.View().VisibleViewLines()[0]->IsFirstLine());
}

class Hidden final : public Object, public ICollapsedRegionTag {};

TEST(SelectionTracking, NoCaretStaysInHiddenText) {
    TypingFixture editor(u"abc[defg|]hi|j");
    auto regions = AddTestTagger<ICollapsedRegionTag>(editor.corvanta->Document());
    // The region hides offsets 1 to 5. The selection starts at 3, within it, and is widened to 1.
    // The caret at 9 is later moved to 8 in the same way, the start of the second region.
    regions->Add({editor.Document().CurrentSnapshot(), 1, 5}, Make<Hidden>());
    editor.host.RunUntilIdle();
    EXPECT_EQ(editor.Text(), u"a[bcdefg|]hi|j");
    regions->Add({editor.Document().CurrentSnapshot(), 8, 10}, Make<Hidden>());
    editor.host.RunUntilIdle();
    EXPECT_EQ(editor.Text(), u"a[bcdefg|]h|ij");
}

/// Blocks are everything between the same distance from both ends.
class TestBlockFinder final : public Object, public text::ICodeBlockFinder {
public:
    text::TextSnapshotRange FindContaining(const text::TextSnapshotRange& range) const override {
        // At the start of the text there is no larger block. Only the start is checked, so the
        // range must be as far from the end as from the start, or the end would run past the text.
        if (range.StartOffset() == 0) return text::TextSnapshotRange::Deleted;
        return {range.Snapshot(), range.StartOffset() - 1, range.EndOffset() + 1};
    }
};

// Each expansion can be taken back: offsets 2 to 2 grow to 1 to 3 and 0 to 4, and contracting goes
// through the same steps to the caret. The answer is false when nothing changes, which includes a
// language without a finder.
TEST(Selection, GrowsByBlocksOfCodeAndBack) {
    TypingFixture editor(u"ab|cd");
    auto& selection = editor.Selection();
    EXPECT_FALSE(selection.CodeBlockExpand());
    editor.Document().Language()->RegisterService<text::ICodeBlockFinder>(Make<TestBlockFinder>());
    EXPECT_TRUE(selection.CodeBlockExpand());
    EXPECT_TRUE(selection.CodeBlockExpand());
    EXPECT_FALSE(selection.CodeBlockExpand());
    EXPECT_EQ(editor.Text(), u"[abcd|]");
    EXPECT_TRUE(selection.CodeBlockContract());
    EXPECT_EQ(editor.Text(), u"a[bc|]d");
    EXPECT_TRUE(selection.CodeBlockContract());
    EXPECT_FALSE(selection.CodeBlockContract());
    EXPECT_EQ(editor.Text(), u"ab|cd");
}

}  // namespace
}  // namespace veltramond::editor
