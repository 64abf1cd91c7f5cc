/*
 * Checks what a block selection does in a live editor when its rows are typed into, deleted,
 * replaced or pasted. The tests load a text through the fixture, draw a block or place a marked
 * caret, act by keys or through the view's change actions, then compare the text and often the
 * selection left behind. Positions are line and character, and may lie past the end of a line or
 * below the last one. Expected strings hold \r\n where a test reads Document().Text(), and \n
 * where it asks for that terminator.
 */
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/text/model/undo_history.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using text::TextChangeTypes;
using text::TextPosition;
using text::TextPositionRange;

// The middle row ends at column 2, so a block over columns 2 to 4 covers aa and bb but lies wholly
// past the end of 33.
constexpr std::u16string_view Table = u"11aa22\n33\n55bb66";

// The block runs from anchor to caret, and the After pair says where both ends must be once typed
// has gone in. The order counts: a block drawn upwards has to stay that way.
struct BlockCase {
    TextPosition anchor, caret;
    std::u16string_view typed, text;
    TextPosition anchorAfter, caretAfter;
};

TEST(TypingBlocks, EachRowGetsWhatIsTyped) {
    BlockCase cases[] = {
        {{0, 2}, {2, 2}, u"x", u"11xaa22\n33x\n55xbb66", {0, 3}, {2, 3}},
        {{0, 2}, {2, 4}, u"xy", u"11xy22\n33xy\n55xy66", {0, 4}, {2, 4}},
        // Drawn from the lower right corner, the caret stays above.
        {{2, 4}, {0, 2}, u"xy", u"11xy22\n33xy\n55xy66", {2, 4}, {0, 4}},
        {{2, 2}, {0, 4}, u"x", u"11x22\n33x\n55x66", {2, 3}, {0, 3}},
        // Short rows are filled up, also below the end of the text.
        {{0, 4}, {3, 4}, u"x", u"11aax22\n33  x\n55bbx66\n    x", {0, 5}, {3, 5}},
    };
    for (const auto& each : cases) {
        TypingFixture editor(Table);
        // Gaps are then filled with spaces; TabsFillShortRows shows the tabs that come without it.
        editor.Document().SetAutoConvertTabsToSpaces(true);
        editor.SelectBlock(each.anchor, each.caret);
        auto expectAfter = [&] {
            EXPECT_EQ(editor.Document().CurrentSnapshot()->GetText(text::LineTerminator::Newline), each.text);
            EXPECT_EQ(editor.Selection().PositionRange(), TextPositionRange(each.anchorAfter, each.caretAfter));
            EXPECT_EQ(editor.Selection().Mode(), SelectionModes::Block);
        };
        editor.host.Type(std::u16string(each.typed));
        expectAfter();
        while (editor.Document().UndoHistory().CanUndo()) editor.Document().UndoHistory().Undo();
        EXPECT_EQ(editor.Document().CurrentSnapshot()->GetText(text::LineTerminator::Newline), Table);
        // Undoing everything must bring back the block with its old width and direction, not just
        // the text.
        EXPECT_EQ(editor.Selection().PositionRange(), TextPositionRange(each.anchor, each.caret));
        EXPECT_EQ(editor.Selection().Mode(), SelectionModes::Block);
        while (editor.Document().UndoHistory().CanRedo()) editor.Document().UndoHistory().Redo();
        expectAfter();
    }
}

// Some characters are wider than what is typed, and reach over the block's column.
TEST(TypingBlocks, OnlyTheFirstLetterTakesThePlaceOfWhatIsSelected) {
    for (std::u16string_view text :
         {u"    abcd\n\tabcd", u"\tabcd\n    abcd", u"ab\U0001F600cd\nabcdef", u"a\u6F22\u5B57b\nabcdef"}) {
        // Moving the start over the columns brings the block's edges to the tab or the wide
        // characters, where the same character index lies at different places in the two rows.
        for (int32_t column = 0; column < 6; ++column) {
            TypingFixture editor(text);
            // Gives back the text without the letter, which must have gone in twice, once per row.
            // X, Y and Z occur in none of the texts, so nothing else is erased.
            auto typeLetter = [&](char16_t letter) {
                editor.host.Type({&letter, 1});
                std::u16string typed = editor.View().CurrentSnapshot()->GetText(text::LineTerminator::Newline);
                EXPECT_EQ(std::erase(typed, letter), 2u);
                return typed;
            };
            editor.Selection().SetCaretPosition({0, column});
            // Shift+Alt+Down stretches the caret into a block over both rows.
            editor.host.PressKey(platform::VirtualKey::Down,
                                 platform::VirtualKeyModifiers::Shift | platform::VirtualKeyModifiers::Menu);
            typeLetter(u'X');
            // What X replaces is left open, as the block may cover a character. After it no width
            // may remain: with Y taken out again, the text must be the one X left, and the same
            // holds for Z.
            std::u16string before = editor.View().CurrentSnapshot()->GetText(text::LineTerminator::Newline);
            EXPECT_EQ(typeLetter(u'Y'), before);
            before = editor.View().CurrentSnapshot()->GetText(text::LineTerminator::Newline);
            EXPECT_EQ(typeLetter(u'Z'), before);
        }
    }
}

TEST(TypingBlocks, TabsFillShortRows) {
    TypingFixture editor(u"a\nabcdefghij");
    editor.SelectBlock({0, 9}, {2, 9});
    editor.host.Type(u"xy");
    // With tabs of 4, the fill after a goes from column 1 to 4 and 8 by tabs and to 9 by a space.
    // The third line does not exist before and is filled from column 0.
    EXPECT_EQ(editor.Document().Text(), u"a\t\t xy\r\nabcdefghixyj\r\n\t\t xy");
    // Both ends stand at column 11, but the first row has six characters before it and the last
    // only five.
    EXPECT_EQ(editor.Selection().PositionRange(), TextPositionRange({0, 6}, {2, 5}));
}

TEST(TypingBlocks, DeletingLeavesAnEmptyBlock) {
    TypingFixture editor(Table);
    editor.SelectBlock({0, 2}, {2, 4});
    EXPECT_EQ(editor.View().SelectedText(), u"aa\r\n\r\nbb");
    EXPECT_TRUE(editor.View().TextChangeActions().DeleteSelectedText(TextChangeTypes::Delete));
    EXPECT_EQ(editor.Document().Text(), u"1122\r\n33\r\n5566");
    EXPECT_EQ(editor.Selection().PositionRange(), TextPositionRange({0, 2}, {2, 2}));
    // There is nothing left in it.
    EXPECT_FALSE(editor.View().TextChangeActions().DeleteSelectedText(TextChangeTypes::Delete));

    EditorViewTextChangeOptions options;
    // The block has no width by now, so the rows are widened by one to the right. That takes a 2
    // and a 6, while 33 has nothing there and must keep its line break.
    options.blockEditRangeAdjustFunc = [](const ITextViewLine&, const text::Range& row) {
        return text::Range{row.min, row.max + 1};
    };
    EXPECT_TRUE(editor.View().TextChangeActions().DeleteSelectedText(TextChangeTypes::Delete, options));
    EXPECT_EQ(editor.Document().Text(), u"112\r\n33\r\n556");
}

TEST(TypingBlocks, SeveralLinesTakeThePlaceOfAllRows) {
    TypingFixture editor(Table);
    editor.SelectBlock({2, 4}, {0, 2});
    // Text of several lines is not spread over the rows: aa and bb go, and all of it lands in the
    // top row, although the block was drawn from the bottom.
    editor.View().SetSelectedText(u"x\ny");
    EXPECT_EQ(editor.Text(), u"11x\ny|22\n33\n5566");
}

TEST(TypingBlocks, BlocksAreInsertedRowByRow) {
    // Rows go below each other at the column of the first, and short lines are filled with spaces:
    // behind a tab and ab that is column 6. An empty row adds no fill. A selection over several
    // lines is replaced as by ordinary text, so the 2 starts its own line.
    struct {
        std::u16string_view before, inserted, after;
    } cases[] = {
        {u"ab|c\nd\nefgh", u"1\n22\n3", u"ab1c\nd 22\nef3|gh"},
        {u"\tab|", u"1\n2\n3", u"\tab1\n      2\n      3|"},
        {u"a[b|]c\ndef", u"1\n2", u"a1c\nd2|ef"},
        {u"a[bc\nde|]f", u"1\n2", u"a1\n2|f"},
        {u"ab|", u"1\n\n3", u"ab1\n\n  3|"},
    };
    for (const auto& each : cases) {
        TypingFixture editor(each.before);
        EditorViewTextChangeOptions options;
        options.isBlock = true;
        EXPECT_TRUE(editor.View().TextChangeActions().ReplaceSelectedText(TextChangeTypes::Paste, each.inserted, options));
        EXPECT_EQ(editor.Text(), each.after);
    }

    TypingFixture editor(u"ab|c\ndef");
    EditorViewTextChangeOptions options;
    options.isBlock = true;
    options.selectInsertedText = true;
    editor.View().TextChangeActions().ReplaceSelectedText(TextChangeTypes::Paste, u"12\n34", options);
    EXPECT_EQ(editor.View().SelectedText(), u"12\r\n34");
    EXPECT_EQ(editor.Selection().Mode(), SelectionModes::Block);
}

TEST(TypingBlocks, ReplaceAClosedFoldAndNothingBelowThem) {
    TypingFixture editor(u"abcdef\nname {\n  x\n  y\n}, end\nabcdefgh\nABCDEFGH\nIJKLMNOP\nQRSTUVWX");
    // Offsets 12 to 23 reach from the opening brace to just behind the closing one.
    editor.Document().OutliningManager()->AddManualNode({editor.View().CurrentSnapshot(), 12, 23});
    editor.host.RunUntilIdle();
    // The anchor is right behind the fold and the caret at column 5 of the row below, so the block
    // covers the whole fold and fgh. The lines under it must stay as they are.
    editor.SelectBlock({4, 1}, {5, 5});
    editor.host.Type(u"12");
    EXPECT_EQ(editor.Document().CurrentSnapshot()->GetText(text::LineTerminator::Newline),
              u"abcdef\nname 12, end\nabcde12\nABCDEFGH\nIJKLMNOP\nQRSTUVWX");
}

TEST(TypingBlocks, RowsOfAWrappedLineShareIt) {
    TypingFixture editor(u"aaaaaaaa bbbbbbbb cccccccc", {140, 300});
    editor.corvanta->SetIsWordWrapEnabled(true);
    editor.host.RunUntilIdle();
    auto second = editor.View().GetViewLine(9);
    // The offsets below rely on this break: 2 and 11 are both the third place of their row only if
    // the second row starts at 9.
    ASSERT_EQ(second->StartOffset(), 9);
    auto anchor = editor.View().OffsetToPosition(2);
    auto caret = editor.View().OffsetToPosition(11);
    editor.SelectBlock(anchor, caret);
    editor.host.Type(u"x");
    EXPECT_EQ(editor.Document().Text(), u"aaxaaaaaa bbxbbbbbb cccccccc");
    // The caret moves by two, from 11 to 13, because the x of the upper row is in the same line
    // before it.
    EXPECT_EQ(editor.Selection().PositionRange(), TextPositionRange({0, 3}, {0, 13}));
}

}  // namespace
}  // namespace veltramond::editor
