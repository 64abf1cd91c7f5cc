/*
 * Checks how commands and keys change the selection, mostly by comparing texts whose marks show
 * it: a bar stands for a caret, brackets enclose a selected range, and the side on which the bar
 * lies tells which end moves. Tables of single commands come first, then block selections, and
 * last the modes that a control may forbid. Positions are line and column, counted from zero.
 */
#include "veltramond/editor/tests/actions_fixture.h"

namespace veltramond::editor {
namespace {

using Commands = EditorCommands;
using platform::VirtualKey;
using text::TextPositionRange;

TEST(SelectingWithKeys, AnchorsStay) {
    // Every caret has its own anchor. SelectLeft on a[b|]c brings the caret back to its anchor, so
    // the range is empty and is written as a bare bar. SelectToLineStart stops at the first
    // character that is not blank.
    ExpectActions({
        {Commands::SelectRight, u"|ab|c", u"[a|]b[c|]"},
        {Commands::SelectLeft, u"a[b|]c", u"a|bc"},
        {Commands::SelectToNextWord, u"|one two", u"[one |]two"},
        {Commands::SelectToPreviousWord, u"one two|", u"one [|two]"},
        {Commands::SelectToLineStart, u"  ab|", u"  [|ab]"},
        {Commands::SelectToLineEnd, u"|ab\n|c", u"[ab|]\n[c|]"},
        {Commands::SelectDown, u"a|b\ncd", u"a[b\nc|]d"},
        {Commands::SelectUp, u"ab\nc|d", u"a[|b\nc]d"},
        {Commands::SelectToDocumentStart, u"a|b", u"[|a]b"},
        {Commands::SelectToDocumentEnd, u"a|b\nc", u"a[b\nc|]"},
        {Commands::SelectAll, u"a|b\nc", u"[ab\nc|]"},
        {Commands::SelectWord, u"one tw|o", u"one [two|]"},
        {Commands::SelectWord, u"one| two", u"[one|] two"},
        {Commands::SelectWord, u"one()|;", u"one()[;|]"},
        {Commands::CollapseSelection, u"[a|]b[c|]", u"ab[c|]"},
        {Commands::CollapseSelection, u"a[|b]c", u"a|bc"},
        {Commands::CollapseSelectionLeft, u"[a|]b[c|]", u"|ab|c"},
        {Commands::CollapseSelectionRight, u"[|a]b[c|]", u"a|bc|"},
    });
}

TEST(SelectingWithKeys, BlocksReachIntoVirtualSpace) {
    TypingFixture editor(u"abcd\nab\nabcd");
    constexpr auto AltShift = platform::VirtualKeyModifiers::Menu | platform::VirtualKeyModifiers::Shift;
    editor.Selection().SetCaretPosition({0, 3});
    for (VirtualKey key : {VirtualKey::Down, VirtualKey::Right, VirtualKey::Right, VirtualKey::Down}) {
        editor.host.PressKey(key, AltShift);
    }
    EXPECT_EQ(editor.Selection().PositionRange(), TextPositionRange(0, 3, 2, 5));
    EXPECT_EQ(editor.Selection().Mode(), SelectionModes::Block);
    editor.host.PressKey(VirtualKey::Up, platform::VirtualKeyModifiers::Shift);
    EXPECT_EQ(editor.Selection().PositionRange(), TextPositionRange(0, 3, 1, 5));
    editor.host.PressKey(VirtualKey::Escape);
    EXPECT_EQ(editor.Selection().Mode(), SelectionModes::ContinuousStream);
    EXPECT_TRUE(editor.Selection().IsZeroLength());
}

TEST(SelectingWithKeys, EachRowOfABlockLeavesACaret) {
    TypingFixture editor(u"abc\nabc");
    editor.SelectBlock({0, 1}, {1, 2});
    editor.host.PressKey(VirtualKey::Left);
    EXPECT_EQ(editor.Text(), u"a|bc\na|bc");

    // A block reaches where carets may not go.
    editor.SetText(u"abc\n\nabc");
    // Column 5 lies behind the end of all three lines, so Right puts the carets at the line ends,
    // 3, 0 and 3.
    editor.SelectBlock({0, 1}, {2, 5});
    editor.host.PressKey(VirtualKey::Right);
    editor.host.Type(u"x");
    EXPECT_EQ(editor.Text(), u"abcx|\nx|\nabcx|");
    editor.SelectBlock({0, 1}, {1, 5});
    editor.host.PressKey(VirtualKey::Escape);
    editor.host.Type(u"x");
    EXPECT_EQ(editor.Text(), u"abcx\nxx|\nabcx");
}

TEST(SelectingWithKeys, OnlyAsTheControlAllows) {
    TypingFixture editor(u"|abc\nabc");
    editor.corvanta->SetSelectionModesAllowed(SelectionModes::ContinuousStream);
    editor.View().ExecuteEditAction(*Commands::SelectBlockRight());
    EXPECT_EQ(editor.Text(), u"|abc\nabc");
    editor.corvanta->SetSelectionModesAllowed(SelectionModes::Block);
    // The commands run one after another without a reset, since a refused one leaves caret and
    // text as they were.
    for (const auto& command : {Commands::SelectRight(), Commands::SelectDown(), Commands::SelectAll(),
                                Commands::SelectWord(), Commands::SelectToDocumentEnd(), Commands::SelectPageDown()}) {
        editor.View().ExecuteEditAction(*command);
        EXPECT_EQ(editor.Text(), u"|abc\nabc");
    }
}

}  // namespace
}  // namespace veltramond::editor
