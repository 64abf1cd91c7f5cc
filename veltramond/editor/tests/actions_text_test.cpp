/*
 * Checks the commands that change text: copying, exchanging, letter case, blanks, comments and
 * formatting. Most rows give a command, a marked text before it and the marked text after it, with
 * a bar for a caret and brackets for a selection. Marked texts have plain line feeds, whereas the
 * document itself returns a carriage return and line feed for each break. Commenting and
 * formatting depend on services of the language, so that test registers its own and takes them off
 * again.
 */
#include "veltramond/editor/tests/actions_fixture.h"
#include "veltramond/text/model/line_commenter.h"
#include "veltramond/text/model/text_formatter.h"

namespace veltramond::editor {
namespace {

using Commands = EditorCommands;

TEST(TextActions, CopiesAndExchanges) {
    // Without a selection, Duplicate copies the whole line and the caret goes on in the lower
    // copy. TransposeCharacters takes the characters on both sides of the caret, but the first two
    // at the start of a line and the last two at its end. A surrogate pair or a letter with its
    // combining accent moves as one character.
    ExpectActions({
        {Commands::Duplicate, u"a|b\nc", u"ab\na|b\nc"},
        {Commands::Duplicate, u"a|b", u"ab\na|b"},
        {Commands::Duplicate, u"[ab|]c", u"ab[ab|]c"},
        {Commands::Duplicate, u"[a\nb|]c", u"a\nb[a\nb|]c"},
        {Commands::TransposeCharacters, u"a|bc", u"ba|c"},
        {Commands::TransposeCharacters, u"|abc", u"ba|c"},
        {Commands::TransposeCharacters, u"abc|\nd", u"acb|\nd"},
        {Commands::TransposeCharacters, u"a|\nb", u"a|\nb"},
        {Commands::TransposeCharacters, u"|", u"|"},
        {Commands::TransposeCharacters, u"a|\U0001F600b", u"\U0001F600a|b"},
        {Commands::TransposeCharacters, u"a\U0001F600|", u"\U0001F600a|"},
        {Commands::TransposeCharacters, u"ae\u0301|b", u"abe\u0301|"},
        {Commands::TransposeWords, u"on|e, three", u"three, one|"},
        {Commands::TransposeWords, u"one |two three", u"two one| three"},
        {Commands::TransposeWords, u"one two|  ", u"one two|  "},
    });
}

TEST(TextActions, LetterCase) {
    // A bare caret changes the character behind it and steps over it, or over a line break. Sharp
    // s stays, as its uppercase form would be two letters. Capitalize raises first letters and
    // leaves the others alone; an underscore or a digit begins a new word, but in a[b c|] the b
    // does not count as a first letter, because a stands before it.
    ExpectActions({
        {Commands::MakeUppercase, u"a|bc", u"aB|c"},
        {Commands::MakeUppercase, u"|ab|c", u"A|bC|"},
        {Commands::MakeLowercase, u"A|\nB", u"A\n|B"},
        {Commands::MakeLowercase, u"[AB|] C", u"[ab|] C"},
        {Commands::MakeUppercase, u"[|\u00E4\u00DF]", u"[|\u00C4\u00DF]"},
        {Commands::MakeUppercase, u"|\U0001F600a", u"\U0001F600|a"},
        {Commands::Capitalize, u"[hELLO wORLD|]", u"[HELLO WORLD|]"},
        {Commands::Capitalize, u"[abc_def x1y|]", u"[Abc_Def X1Y|]"},
        {Commands::Capitalize, u"a[b c|]", u"a[b C|]"},
        {Commands::ToggleCharacterCasing, u"[aB1c|]", u"[Ab1C|]"},
    });

    // With virtual space the caret could go on to the right of A, yet the command still takes it
    // to the next line.
    ExpectActions({{Commands::MakeLowercase, u"A|\nB", u"A\n|B"}},
                  [](Corvanta& corvanta) { corvanta.SetIsVirtualSpaceAtLineEndEnabled(true); });

    TypingFixture editor(u"abc\nabc");
    // The block covers column 1 of both lines, so each b is raised, and the block outlasts the
    // change.
    editor.SelectBlock({0, 1}, {1, 2});
    editor.View().ExecuteEditAction(*Commands::MakeUppercase());
    EXPECT_EQ(editor.Document().Text(), u"aBc\r\naBc");
    EXPECT_EQ(editor.Selection().PositionRange(), text::TextPositionRange(0, 1, 1, 2));
    EXPECT_EQ(editor.Selection().Mode(), SelectionModes::Block);
}

TEST(TextActions, Blanks) {
    // A caret on a blank line removes the blank lines from there down; on a line with text, those
    // right above it go. Around a caret, DeleteHorizontalWhitespace leaves one blank between words
    // and none at a line's edge. In a selection it first shortens longer runs to one blank, and
    // takes single blanks away when there are no longer runs.
    ExpectActions({
        {Commands::DeleteBlankLines, u"a\n\n \nb|", u"a\nb|"},
        {Commands::DeleteBlankLines, u"\n\nb|", u"b|"},
        {Commands::DeleteBlankLines, u"a\n\n|\n\nb", u"a\n\n|b"},
        {Commands::DeleteBlankLines, u"[a\n\nb\n\t\nc|]\n\nd", u"[a\nb\nc|]\n\nd"},
        {Commands::DeleteBlankLines, u"a\nb|", u"a\nb|"},
        {Commands::DeleteBlankLines, u"a\n|", u"a\n|"},
        {Commands::DeleteHorizontalWhitespace, u"a | \tb", u"a |b"},
        {Commands::DeleteHorizontalWhitespace, u"  | a", u"|a"},
        {Commands::DeleteHorizontalWhitespace, u"a | \nb", u"a|\nb"},
        {Commands::DeleteHorizontalWhitespace, u"[a  b c|]", u"[a b c|]"},
        {Commands::DeleteHorizontalWhitespace, u"[a b c|]", u"[abc|]"},
        {Commands::TrimTrailingWhitespace, u"a \nb| \t\nc ", u"a \nb|\nc "},
        {Commands::TrimTrailingWhitespace, u"[a \nb |]c ", u"[a\nb |]c "},
        {Commands::TrimAllTrailingWhitespace, u"a \n \n|b ", u"a\n\n|b"},
        {Commands::TrimTrailingWhitespace, u"a| \nb \n|c ", u"a|\nb \n|c"},
        {Commands::DeleteHorizontalWhitespace, u"a | b\nc  | \nd", u"a |b\nc|\nd"},
    });
}

TEST(TextActions, LanguagesCommentAndFormat) {
    struct Formatter final : Object, text::ITextFormatter {
        void Format(const Ref<text::TextSnapshot>& snapshot, const text::ITextPositionRangeCollection& selection,
                    text::TextFormatMode mode) const override {
            // The inserted word tells the test which mode arrived and whether two ranges came with
            // it.
            bool isAll = mode == text::TextFormatMode::All;
            snapshot->Document()->InsertText(text::TextChangeTypes::AutoFormat, 0,
                                             isAll                    ? u"all"
                                             : selection.Count() == 2 ? u"two"
                                                                      : u"");
        }
    };
    TypingFixture editor(u"a|\nb|");
    auto language = editor.Document().Language();
    // Without the services there is nothing to run, and the commands say so.
    for (const auto& command : {Commands::CommentLines(), Commands::FormatDocument()}) {
        EXPECT_FALSE(command->CanExecute(editor.View()));
    }
    language->RegisterService<text::ILineCommenter>(Make<text::LineBasedLineCommenter>(u"//"));
    language->RegisterService<text::ITextFormatter>(Make<Formatter>());
    editor.View().ExecuteEditAction(*Commands::CommentLines());
    EXPECT_EQ(editor.Text(), u"//a|\n//b|");
    editor.View().ExecuteEditAction(*Commands::UncommentLines());
    EXPECT_EQ(editor.Text(), u"a|\nb|");
    // Two bare carets count as two ranges, so the formatter writes "two".
    editor.View().ExecuteEditAction(*Commands::FormatSelection());
    EXPECT_EQ(editor.Document().Text(), u"twoa\r\nb");
    editor.View().ExecuteEditAction(*Commands::FormatDocument());
    EXPECT_EQ(editor.Document().Text(), u"alltwoa\r\nb");
    language->UnregisterService<text::ILineCommenter>();
    language->UnregisterService<text::ITextFormatter>();
}

}  // namespace
}  // namespace veltramond::editor
