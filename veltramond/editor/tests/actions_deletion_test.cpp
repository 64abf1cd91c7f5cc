#include "veltramond/editor/tests/actions_fixture.h"
#include "veltramond/editor/tests/text_view_fixture.h"

namespace veltramond::editor {
namespace {

using Commands = EditorCommands;

TEST(Deleting, CharactersAndWords) {
    ExpectActions({
        {Commands::Backspace, u"|ab", u"|ab"},
        {Commands::Backspace, u"ab|", u"a|"},
        {Commands::Backspace, u"a\n|b", u"a|b"},
        {Commands::Backspace, u"[a|]b", u"|b"},
        {Commands::Backspace, u"|a b|c", u"|a |c"},
        {Commands::Backspace, u"a\U0001F600|b", u"a|b"},
        {Commands::Delete, u"a|", u"a|"},
        {Commands::Delete, u"a|\nb", u"a|b"},
        {Commands::Delete, u"|ab|c", u"|b|"},
        {Commands::Delete, u"a|\U0001F600b", u"a|b"},
        {Commands::BackspaceToPreviousWord, u"one two| three", u"one | three"},
        {Commands::DeleteToNextWord, u"one |two three", u"one |three"},
        {Commands::DeleteToNextWord, u"one|\n  two", u"one|two"},
        {Commands::BackspaceToPreviousWord, u"one two\n|three", u"one two|three"},
        {Commands::BackspaceToPreviousWord, u"one\n    |two", u"one\n|two"},
        // Accents were typed one by one, an emoji was not.
        {Commands::Backspace, u"e\u0301|", u"e|"},
        {Commands::Backspace, u"a\U0001F468\u200D\U0001F469\u200D\U0001F467|b", u"a|b"},
    });
}

TEST(Deleting, BlanksUpToTheTabStop) {
    std::vector<ActionCase> cases{
        {Commands::Backspace, u"        |a", u"    |a"}, {Commands::Backspace, u"      |a", u"    |a"},
        {Commands::Backspace, u"\t |a", u"\t|a"},        {Commands::Backspace, u"a    |", u"a   |"},
        {Commands::Backspace, u"a\n|    b", u"a|    b"},
    };
    ExpectActions(cases, [](Corvanta& corvanta) { corvanta.Document()->SetAutoConvertTabsToSpaces(true); });
}

TEST(Deleting, PartsOfLines) {
    ExpectActions({
        {Commands::DeleteToLineStart, u"a\nbc|d", u"a\n|d"},
        {Commands::DeleteToLineStart, u"a\n|b", u"a\n|b"},
        {Commands::DeleteToLineEnd, u"a|b\nc", u"a|\nc"},
        {Commands::DeleteToLineEnd, u"a|\nb", u"a|\nb"},
        {Commands::DeleteToLineEnd, u"a[b\nc|]d\ne|f", u"a|\ne|"},
        {Commands::DeleteLine, u"a\nb|c\nd", u"a\n|d"},
        {Commands::DeleteLine, u"a\nb|c", u"a\n|"},
        {Commands::DeleteLine, u"a|b|c\nd\n|e", u"|d\n|"},
    });
}

TEST(Deleting, HiddenTextGoesAsAWhole) {
    struct HiddenText final : Object, ICollapsedRegionTag {};
    struct {
        const Ref<EditActionBase>& (*command)();
        std::u16string_view before, after;
    } cases[] = {
        {Commands::Backspace, u"ab(hidden)|c", u"ab|c"},
        {Commands::Delete, u"ab|(hidden)c", u"ab|c"},
        {Commands::BackspaceToPreviousWord, u"ab(hidden)|c", u"ab|c"},
        {Commands::DeleteToNextWord, u"ab|(hidden)c", u"ab|c"},
        // Only when the caret is right beside it
        {Commands::BackspaceToPreviousWord, u"ab(hidden) |c", u"ab(hidden)|c"},
        {Commands::BackspaceToPreviousWord, u"ab(hidden)\n|c", u"ab(hidden)|c"},
        {Commands::DeleteToNextWord, u"a| (hidden)c", u"a|(hidden)c"},
    };
    for (const auto& each : cases) {
        TypingFixture editor(each.before);
        auto start = static_cast<int32_t>(editor.Document().Text().find(u'('));
        auto tagger = AddTestTagger<ICollapsedRegionTag>(editor.corvanta->Document());
        tagger->Add({editor.View().CurrentSnapshot(), start, start + 8}, Make<HiddenText>());
        editor.host.RunUntilIdle();
        editor.View().ExecuteEditAction(*each.command());
        EXPECT_EQ(editor.Text(), each.after) << base::ToUtf8(each.before);
    }
}

TEST(Deleting, ColumnsWithoutWidthLoseACharacterInEachRow) {
    struct {
        const Ref<EditActionBase>& (*command)();
        std::u16string_view text;
        int32_t column;
    } cases[] = {
        {Commands::Backspace, u"ac def\n\nac def", 1},
        {Commands::Delete, u"ab def\n\nab def", 2},
        {Commands::DeleteToNextWord, u"abdef\n\nabdef", 2},
        {Commands::BackspaceToPreviousWord, u"c def\n\nc def", 0},
    };
    for (const auto& each : cases) {
        TypingFixture editor(u"abc def\n\nabc def");
        editor.SelectBlock({0, 2}, {2, 2});
        editor.View().ExecuteEditAction(*each.command());
        EXPECT_EQ(editor.View().CurrentSnapshot()->GetText(text::LineTerminator::Newline), each.text);
        EXPECT_EQ(editor.Selection().PositionRange(), text::TextPositionRange(0, each.column, 2, each.column));
        EXPECT_EQ(editor.Selection().Mode(), SelectionModes::Block);
    }
}

TEST(Deleting, InVirtualSpaceOnlyTheCaretMoves) {
    TypingFixture editor(u"ab\ncd");
    editor.corvanta->SetIsVirtualSpaceAtLineEndEnabled(true);
    editor.Selection().SetCaretPosition({0, 4});
    editor.host.PressKey(platform::VirtualKey::Back);
    EXPECT_EQ(editor.Selection().CaretPosition(), (text::TextPosition{0, 3}));
    EXPECT_EQ(editor.Document().Text(), u"ab\r\ncd");
    // The next line comes to the caret.
    editor.host.PressKey(platform::VirtualKey::Delete);
    EXPECT_EQ(editor.Text(), u"ab |cd");

    // Where a line's text goes, its caret comes back to the start.
    for (const auto& command : {Commands::DeleteToLineStart(), Commands::DeleteLine()}) {
        editor.SetText(u"ab\ncd");
        editor.Selection().SetCaretPosition({0, 4});
        editor.View().ExecuteEditAction(*command);
        EXPECT_EQ(editor.Selection().CaretPosition(), text::TextPosition::Zero);
    }
}

TEST(Deleting, LeavesCaretsBelowTheDocumentAlone) {
    TypingFixture editor(u"ab");
    editor.corvanta->SetIsVirtualSpaceAtDocumentEndEnabled(true);
    for (const auto& command :
         {Commands::DeleteToNextWord(), Commands::Indent(), Commands::Duplicate(), Commands::MakeUppercase()}) {
        editor.Selection().SetCaretPosition({2, 0});
        editor.View().ExecuteEditAction(*command);
        EXPECT_EQ(editor.Document().Text(), u"ab") << base::ToUtf8(command->Key());
        EXPECT_EQ(editor.Selection().CaretPosition(), (text::TextPosition{2, 0})) << base::ToUtf8(command->Key());
    }
}

}  // namespace
}  // namespace veltramond::editor
