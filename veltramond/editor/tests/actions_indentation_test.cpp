/*
 * Exercises the commands that indent, outdent and turn tabs into spaces or back. Most cases go
 * through ExpectActions as marked text before and after, which also holds a change to a single
 * undo step. The other tests need a state that the marks can't express, such as virtual space, a
 * block or a closed fold, so they set that up first and mostly press Tab. The expected texts rest
 * on tab stops four columns apart.
 */
#include "veltramond/editor/tests/actions_fixture.h"
#include "veltramond/editor/tests/text_view_fixture.h"

namespace veltramond::editor {
namespace {

using Commands = EditorCommands;

// Given to ExpectActions as its prepare step, this runs once, before the first case, and the
// setting then holds for the other cases of that call.
void ConvertToSpaces(Corvanta& corvanta) {
    corvanta.Document()->SetAutoConvertTabsToSpaces(true);
}

// Outdent takes up to four columns and does not stop at a tab stop: six blanks become two, while
// two blanks and a tab reach column 4 together and go as one. Empty lines within a selection are
// indented too.
TEST(Indentation, OfLines) {
    ExpectActions({
        {Commands::Indent, u"a|b|\n", u"\ta|b|\n"},
        {Commands::Indent, u"|a", u"[\t|]a"},
        {Commands::Indent, u"[a\n\nb|]\nc", u"[\ta\n\t\n\tb|]\nc"},
        {Commands::InsertTabStopOrIndent, u"[|a\nb\n]c", u"[|\ta\n\tb\n]c"},
        {Commands::InsertTabStopOrIndent, u"a[b\nc|]", u"\ta[b\n\tc|]"},
        {Commands::Outdent, u"  \ta|", u"a|"},
        {Commands::Outdent, u"      a|", u"  a|"},
        {Commands::Outdent, u"[\ta\n  b\nc|]", u"[a\nb\nc|]"},
        {Commands::RemoveTabStopOrOutdent, u"[\ta\n\tb|]", u"[a\nb|]"},
    });
    // A whole step is added whatever the column: one blank becomes five, not four.
    ExpectActions({{Commands::Indent, u" |a", u"     |a"}}, ConvertToSpaces);
}

TEST(Indentation, TabStopsWithinLines) {
    ExpectActions({
        {Commands::InsertTabStopOrIndent, u"ab|c", u"ab\t|c"},
        {Commands::InsertTabStopOrIndent, u"a[b|]c", u"a\t|c"},
        {Commands::InsertTabStopOrIndent, u"|a|b", u"\t|a\t|b"},
        {Commands::RemoveTabStopOrOutdent, u"a\t|b", u"a|b"},
        {Commands::RemoveTabStopOrOutdent, u"a   |b", u"a|b"},
        {Commands::RemoveTabStopOrOutdent, u"a|b", u"a|b"},
    });
    // Within a line, blanks only fill up to the next stop: column 6 takes two to reach 8, column 1
    // takes three and column 3 takes one.
    ExpectActions({{Commands::InsertTabStopOrIndent, u"abcdef|g", u"abcdef  |g"},
                   {Commands::InsertTabStopOrIndent, u"a|\nbcd|", u"a   |\nbcd |"}},
                  ConvertToSpaces);

    TypingFixture editor(u"ab");
    editor.corvanta->SetIsVirtualSpaceAtLineEndEnabled(true);
    editor.corvanta->SetIsVirtualSpaceAtDocumentEndEnabled(true);
    // Column 4 is two past the end of the line, so two blanks fill the gap before the tab goes in.
    editor.Selection().SetCaretPosition({0, 4});
    editor.host.PressKey(platform::VirtualKey::Tab);
    EXPECT_EQ(editor.Text(), u"ab  \t|");

    // Below the document, a tab makes the line that it is on.
    editor.SetText(u"ab");
    editor.Selection().SelectRanges({text::TextPositionRange(0, 2, 0, 2), text::TextPositionRange(1, 0, 1, 0)});
    editor.host.PressKey(platform::VirtualKey::Tab);
    EXPECT_EQ(editor.Text(), u"ab\t|\n\t|");

    // Several carets there share the line breaks.
    editor.SetText(u"ab");
    editor.Selection().SelectRanges({text::TextPositionRange(1, 0, 1, 0), text::TextPositionRange(3, 0, 3, 0)});
    editor.host.PressKey(platform::VirtualKey::Tab);
    EXPECT_EQ(editor.Text(), u"ab\n\t|\n\n\t|");
}

// A selection that ends at column 0 leaves that line alone, but here a caret further on in the
// line has it indented. The end of the selection stays before the new tab.
TEST(Indentation, OfALineThatOnlyEndsASelection) {
    ExpectActions({{Commands::Indent, u"[a\n|]bc|", u"[\ta\n|]\tbc|"}, {Commands::Indent, u"[|a\n]bc|", u"[|\ta\n]\tbc|"}});
}

TEST(Indentation, OfBlocks) {
    TypingFixture editor(u"ab\nab");
    editor.SelectBlock({0, 1}, {1, 1});
    editor.host.PressKey(platform::VirtualKey::Tab);
    EXPECT_EQ(editor.Document().Text(), u"a\tb\r\na\tb");
    EXPECT_EQ(editor.Selection().Mode(), SelectionModes::Block);
    editor.Document().SetText(u"a  b\na    b");
    // Both rows lose the two blanks left of column 3, so the second keeps the two behind it.
    editor.SelectBlock({0, 3}, {1, 3});
    editor.host.PressKey(platform::VirtualKey::Tab, platform::VirtualKeyModifiers::Shift);
    EXPECT_EQ(editor.Document().Text(), u"ab\r\na  b");
    // Below the text there is nothing to indent.
    editor.corvanta->SetIsVirtualSpaceAtDocumentEndEnabled(true);
    editor.Document().SetText(u"ab\nab");
    editor.SelectBlock({1, 1}, {4, 1});
    editor.host.PressKey(platform::VirtualKey::Tab);
    EXPECT_EQ(editor.Document().Text(), u"ab\r\na\tb");
    editor.Document().SetText(u"ab\r\na  b");
    // Nothing to take away in the first row.
    editor.SelectBlock({0, 1}, {1, 3});
    editor.host.PressKey(platform::VirtualKey::Tab, platform::VirtualKeyModifiers::Shift);
    EXPECT_EQ(editor.Document().Text(), u"ab\r\na  b");
}

TEST(Indentation, BesideAClosedFold) {
    struct HiddenText final : Object, ICollapsedRegionTag {};
    TypingFixture editor(u"[a\nb|]{\nc\n}|d");
    // Offsets 3 to 8 are the text from one brace to the other, so b, the hidden lines and d share
    // a visible line. That is why the lines of c and the closing brace are indented as well.
    AddTestTagger<ICollapsedRegionTag>(editor.corvanta->Document())
        ->Add({editor.View().CurrentSnapshot(), 3, 8}, Make<HiddenText>());
    editor.host.RunUntilIdle();
    editor.host.PressKey(platform::VirtualKey::Tab);
    EXPECT_EQ(editor.Text(), u"[\ta\n\tb|]{\n\tc\n\t}\t|d");
}

TEST(Indentation, TheTabKeyMayLeaveTheControl) {
    TypingFixture editor(u"a|b");
    editor.corvanta->SetAcceptsTab(false);
    EXPECT_FALSE(editor.View().ExecuteEditAction(*Commands::InsertTabStopOrIndent()));
    EXPECT_EQ(editor.Text(), u"a|b");
}

// Tabify and untabify touch only the blanks that lead a line, and select the line if they change
// it. The converters work on blanks within it: with six from column 2 to 8, the two before the
// stop at 4 stay and the other four become a tab.
TEST(Indentation, TabsAndSpaces) {
    ExpectActions({
        {Commands::TabifySelectedLines, u"        a|    b", u"[\t\ta    b|]"},
        {Commands::TabifySelectedLines, u"  a|", u"  a|"},
        {Commands::TabifySelectedLines, u"  \ta|", u"[\ta|]"},
        {Commands::UntabifySelectedLines, u"  \ta\tb|", u"[    a\tb|]"},
        {Commands::ConvertSpacesToTabs, u"ab  c       |d", u"ab  c   \t|d"},
        {Commands::ConvertSpacesToTabs, u"ab[      |]c", u"ab[  \t|]c"},
        {Commands::ConvertTabsToSpaces, u"ab\t\tc|", u"ab      c|"},
        {Commands::ConvertTabsToSpaces, u"\ta|\n\tb\n\tc|", u"    a|\n\tb\n    c|"},
        {Commands::ConvertTabsToSpaces, u"a[\tb\n\t|]c", u"a[   b\n    |]c"},
    });
}

}  // namespace
}  // namespace veltramond::editor
