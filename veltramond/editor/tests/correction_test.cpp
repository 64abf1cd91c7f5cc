/*
 * Checks when and where the case of keywords is corrected, using a small language that knows Dim,
 * End and If. The fixture gives its document that language, loads the marked text and offers
 * typing and pasting that go through the view's own edit actions. Typed words wait for their caret
 * to leave the line, whereas a paste or a replacement is corrected at once. The tests then follow
 * undo, redo, several carets and text that no edit in the view has touched. Texts read from the
 * editor show line breaks as \n, those read from the document as \r\n.
 */
#include "veltramond/editor/editing/clipboard_actions.h"
#include "veltramond/editor/editing/data_store.h"
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/highlighting/syntax_language_definition_serializer.h"
#include "veltramond/editor/search/editor_view_searcher.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/text/model/undo_history.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

/// An editor for a language that writes its words as Dim and End If.
struct CorrectionFixture : TypingFixture {
    explicit CorrectionFixture(std::u16string_view markedText) : TypingFixture(u"") {
        // Keywords are matched in any case and corrected to the spelling listed here. The
        // look-ahead wants a non-word character or the end of the text, so "endl" is not taken for
        // End but falls to the Word group.
        constexpr std::string_view Definition = R"(
            <LanguageDefinition xmlns="http://veltramond.example/langdef/1.0" LanguageKey="Basic">
              <LanguageDefinition.Lexer><DynamicLexer><State Key="Default" DefaultCaseSensitivity="AutoCorrect">
                <ExplicitPatternGroup TokenKey="Keyword" LookAheadPattern="{NonWord}|\z">
                  <ExplicitPatterns>Dim End If</ExplicitPatterns>
                </ExplicitPatternGroup>
                <RegexPatternGroup TokenKey="Word" CaseSensitivity="Insensitive" Pattern="{Word}+"/>
              </State></DynamicLexer></LanguageDefinition.Lexer>
            </LanguageDefinition>)";
        auto language = Make<text::SyntaxLanguage>(u"Basic");
        SyntaxLanguageDefinitionSerializer(Make<HighlightingStyleRegistry>()).InitializeFromStream(language, Definition);
        Document().SetLanguage(language);
        // The text comes after the language, and loading it corrects nothing: later tests start
        // with "dim" and find it unchanged.
        SetText(markedText);
    }
    // Passes on one character at a time, as separate typing actions.
    void Type(std::u16string_view text) {
        for (char16_t character : text) View().TextChangeActions().PerformTyping({&character, 1});
    }
    // Pastes from a data store of its own, so the clipboard of the system plays no part.
    void Paste(std::u16string text) {
        auto dataStore = Make<DataStore>();
        dataStore->SetText(std::move(text), DataStoreTextKind::Default);
        View().ExecuteEditAction(*Make<PasteFromClipboardAction>(dataStore));
    }
};

TEST(AutoCorrection, WaitsUntilTheCaretLeavesTheLine) {
    CorrectionFixture editor(u"|\nnext");
    editor.Type(u"dim x, END");
    // Moving within the line is not leaving it, so both words keep the case they were typed in.
    editor.Selection().SetCaretPosition({0, 2});
    EXPECT_EQ(editor.Text(), u"di|m x, END\nnext");
    editor.Selection().SetCaretPosition({1, 2});
    EXPECT_EQ(editor.Text(), u"Dim x, End\nne|xt");

    // One step takes the correction back together with the typing, and nothing corrects what was redone.
    while (editor.Document().UndoHistory().CanUndo()) editor.Document().UndoHistory().Undo();
    EXPECT_EQ(editor.Document().Text(), u"\r\nnext");
}

TEST(AutoCorrection, ComesAtOnceForOtherLines) {
    CorrectionFixture editor(u"|");
    editor.Paste(u"dim a\nif b\nend c");
    EXPECT_EQ(editor.Text(), u"Dim a\nIf b\nEnd c|");
    // The paste and its corrections form one undo step. After the redo the caret must stand in
    // column 5, behind "c", and not in column 3, where the correction of "End" finished.
    editor.Document().UndoHistory().Undo();
    EXPECT_EQ(editor.Text(), u"|");
    editor.Document().UndoHistory().Redo();
    EXPECT_EQ(editor.Text(), u"Dim a\nIf b\nEnd c|") << "not behind the last word that was corrected";
}

TEST(AutoCorrection, LeavesUnfinishedWordsOfSeveralCaretsAlone) {
    CorrectionFixture editor(u"|\n|\nlast");
    // The detour over "endl" makes a deletion the last edit. It leaves a complete keyword before
    // each caret, which still counts as unfinished.
    editor.Type(u"endl");
    editor.View().ExecuteEditAction(*EditorCommands::Backspace());
    EXPECT_EQ(editor.Text(), u"end|\nend|\nlast");
    // One caret stays in its line.
    editor.Selection().SetCaretPosition({1, 0});
    EXPECT_EQ(editor.Text(), u"End\n|end\nlast");
    editor.Selection().SetCaretPosition({2, 0});
    EXPECT_EQ(editor.Text(), u"End\nEnd\n|last");

    editor.SetText(u"\n\nlast");
    // A block without width over two lines types into both. Leaving it by a selection of another
    // mode must correct both lines.
    editor.SelectBlock({0, 0}, {1, 0});
    editor.Type(u"end");
    EXPECT_EQ(editor.Document().Text(), u"end\r\nend\r\nlast");
    editor.Selection().SelectRange(text::TextPositionRange(2, 0, 2, 0), SelectionModes::ContinuousStream);
    EXPECT_EQ(editor.Text(), u"End\nEnd\n|last");
}

TEST(AutoCorrection, TakesOneChangeForAllLinesOfAnEdit) {
    CorrectionFixture editor(u"dim a\ndim a\ndim b\ndim a\n|");
    auto options = Make<EditorSearchOptions>();
    options->SetFindText(u"a");
    options->SetReplaceText(u"x");
    std::vector<size_t> operationCounts;
    // Records how many operations each text change has.
    auto changed = editor.Document().TextChanged().Subscribe(
        [&](auto&, const auto& arguments) { operationCounts.push_back(arguments.textChange->Operations().size()); });
    editor.View().Searcher().ReplaceAll(*options);
    EXPECT_EQ(editor.Text(), u"Dim x\nDim x\ndim b\nDim x\n|");
    // The first change replaces three letters, and the second corrects the three lines touched by
    // it. The line "dim b" holds no match, so it is not corrected although it lies between them.
    EXPECT_EQ(operationCounts, (std::vector<size_t>{3, 3}));
}

TEST(AutoCorrection, LeavesTextAloneThatNobodyTyped) {
    CorrectionFixture carets(u"|\ndim\n|\nlast");
    carets.Type(u"if");
    // Enter moves both carets to new lines, so both typed words are corrected. The "dim" between
    // them was there before and stays.
    carets.host.PressKey(platform::VirtualKey::Enter);
    EXPECT_EQ(carets.Text(), u"If\n|\ndim\nIf\n|\nlast");

    CorrectionFixture editor(u"[if a\n|]b");
    // Typing replaces the selection, which reaches over the line break, and leaves "xyb". One undo
    // brings back all of it.
    editor.Type(u"xy");
    // The caret goes back to another line, and what was undone can still be redone.
    editor.Document().UndoHistory().Undo();
    EXPECT_EQ(editor.Text(), u"[if a\n|]b");
    // Correcting the restored "if" would be a new change and would end the chance to redo.
    EXPECT_TRUE(editor.Document().UndoHistory().CanRedo());

    editor.SetText(u"a\n|");
    editor.Type(u"x");
    // The typed line still waits for its correction when the whole text is replaced. The "end" now
    // in that line did not come from typing and must be left alone.
    editor.Document().SetText(u"if\nend\n");
    EXPECT_EQ(editor.Document().Text(), u"if\r\nend\r\n");
}

TEST(AutoCorrection, ChangesNothingThatIsRightOrUnwanted) {
    CorrectionFixture editor(u"|\nnext");
    editor.Type(u"Dim");
    // The version number also reveals a change that would put the same "Dim" in place of the old
    // one, which comparing texts would miss.
    int32_t version = editor.Document().CurrentSnapshot()->Version()->Number();
    editor.Selection().SetCaretPosition({1, 0});
    EXPECT_EQ(editor.Document().CurrentSnapshot()->Version()->Number(), version);

    editor.corvanta->SetIsAutoCorrectEnabled(false);
    // With correction switched off, neither leaving the line nor pasting several lines alters a
    // keyword.
    editor.Type(u"if ");
    editor.Selection().SetCaretPosition({0, 0});
    editor.Paste(u"if\nend ");
    EXPECT_EQ(editor.Text(), u"if\nend |Dim\nif next");
}

}  // namespace
}  // namespace veltramond::editor
