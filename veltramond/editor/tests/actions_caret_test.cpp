#include "veltramond/editor/tests/actions_fixture.h"
#include "veltramond/text/lexing/structure/structure_matcher.h"

namespace veltramond::editor {
namespace {

using Commands = EditorCommands;
using platform::VirtualKey;

TEST(CaretMoves, AlongTheText) {
    ExpectActions({
        {Commands::MoveLeft, u"a\n|b|c", u"a|\n|bc"},
        {Commands::MoveLeft, u"a[b|]c|", u"a|bc|"},
        {Commands::MoveLeft, u"\U0001F600|", u"|\U0001F600"},
        {Commands::MoveRight, u"a|\nb", u"a\n|b"},
        {Commands::MoveRight, u"a[|b]c", u"ab|c"},
        {Commands::MoveToNextWord, u"one |two three", u"one two |three"},
        {Commands::MoveToPreviousWord, u"one tw|o", u"one |two"},
        {Commands::MoveToLineStart, u"    a|b", u"    |ab"},
        {Commands::MoveToLineStart, u"    |ab", u"|    ab"},
        {Commands::MoveToLineStart, u"|    ab", u"    |ab"},
        {Commands::MoveToLineStartAfterIndentation, u"    |ab", u"    |ab"},
        {Commands::MoveToLineEnd, u"a|b\n|c", u"ab|\nc|"},
        {Commands::MoveToNextLineStartAfterIndentation, u"a|b\n  cd", u"ab\n  |cd"},
        {Commands::MoveToPreviousLineStartAfterIndentation, u"  ab\nc|d", u"  |ab\ncd"},
        {Commands::MoveToDocumentStart, u"a|b|", u"|ab"},
        {Commands::MoveToDocumentEnd, u"|a|b", u"ab|"},
    });
}

TEST(CaretMoves, EachCaretComesBackToItsColumn) {
    TypingFixture editor(u"abcd|\n\nabcdef|\n\nabcdefgh");
    editor.host.PressKey(VirtualKey::Down);
    EXPECT_EQ(editor.Text(), u"abcd\n|\nabcdef\n|\nabcdefgh");
    editor.host.PressKey(VirtualKey::Down);
    EXPECT_EQ(editor.Text(), u"abcd\n\nabcd|ef\n\nabcdef|gh");
    editor.host.PressKey(VirtualKey::Up);
    editor.host.PressKey(VirtualKey::Up);
    EXPECT_EQ(editor.Text(), u"abcd|\n\nabcdef|\n\nabcdefgh");
}

TEST(CaretMoves, KnowTheRowsOfWrappedLines) {
    TypingFixture editor(u"aaaaaaaa bbbb|bbbb cccccccc", {140, 300});
    editor.corvanta->SetIsWordWrapEnabled(true);
    editor.host.RunUntilIdle();
    editor.host.PressKey(VirtualKey::Home);
    EXPECT_EQ(editor.Text(), u"aaaaaaaa |bbbbbbbb cccccccc");
    EXPECT_EQ(editor.View().CurrentViewLine()->StartOffset(), 9);
    editor.host.PressKey(VirtualKey::End);
    EXPECT_EQ(editor.Text(), u"aaaaaaaa bbbbbbbb |cccccccc");
    EXPECT_EQ(editor.View().CurrentViewLine()->StartOffset(), 9);
    // A word is where its letters are.
    editor.host.PressKey(VirtualKey::Left);
    editor.host.PressKey(VirtualKey::Right, platform::VirtualKeyModifiers::Control);
    EXPECT_EQ(editor.Text(), u"aaaaaaaa bbbbbbbb |cccccccc");
    EXPECT_EQ(editor.View().CurrentViewLine()->StartOffset(), 18);
}

TEST(CaretMoves, ByPages) {
    std::u16string text(200, u'\n');
    TypingFixture editor(text);
    editor.host.RunUntilIdle();
    int page = editor.View().VisibleViewLines().FullyVisibleCount();
    editor.Selection().SetCaretPosition({3, 0});
    editor.host.PressKey(VirtualKey::PageDown);
    EXPECT_EQ(editor.Selection().CaretPosition().line, 3 + page);
    EXPECT_EQ(editor.View().VisibleViewLines().FirstVisiblePosition().line, page);
    editor.host.PressKey(VirtualKey::PageUp);
    EXPECT_EQ(editor.Selection().CaretPosition().line, 3);
    editor.host.PressKey(VirtualKey::PageDown, platform::VirtualKeyModifiers::Control);
    EXPECT_EQ(editor.Selection().CaretPosition().line, page - 1);
}

TEST(CaretMoves, BringACaretBackThatStays) {
    TypingFixture editor(std::u16string(200, u'\n'));
    constexpr auto Control = platform::VirtualKeyModifiers::Control, Shift = platform::VirtualKeyModifiers::Shift;
    for (auto modifiers : {Control, Control | Shift}) {
        for (VirtualKey key : {VirtualKey::Home, VirtualKey::End}) {
            editor.host.PressKey(key, modifiers);
            editor.View().SetScrollState({.verticalAnchorTextPosition = {80, 0}});
            editor.host.PressKey(key, modifiers);
            EXPECT_EQ(editor.View().CurrentViewLine()->Visibility(), TextViewLineVisibility::FullyVisible);
        }
    }
}

TEST(CaretMoves, WordsBelowTheDocument) {
    TypingFixture editor(u"ab");
    editor.corvanta->SetIsVirtualSpaceAtDocumentEndEnabled(true);
    for (bool canMoveRight : {false, true}) {
        editor.corvanta->SetIsVirtualSpaceAtLineEndEnabled(canMoveRight);
        editor.Selection().SetCaretPosition({2, 3});
        editor.View().ExecuteEditAction(*Commands::MoveToNextWord());
        EXPECT_EQ(editor.Selection().CaretPosition(), (text::TextPosition{2, canMoveRight ? 4 : 3}));
        editor.View().ExecuteEditAction(*Commands::MoveToPreviousWord());
        EXPECT_EQ(editor.Selection().CaretPosition(), (text::TextPosition{2, canMoveRight ? 3 : 2}));
        editor.View().ExecuteEditAction(*Commands::MoveToLineStart());
        EXPECT_EQ(editor.Selection().CaretPosition(), (text::TextPosition{2, 0}));
    }
}

TEST(CaretMoves, ToTheMatchingBracket) {
    TypingFixture editor(u"f|(a(b))");
    EXPECT_FALSE(Commands::MoveToMatchingBracket()->CanExecute(editor.View()));
    editor.Document().Language()->RegisterService<text::IStructureMatcher>(Make<text::StructureMatcher>());
    editor.host.PressKey(VirtualKey::RightBracket, platform::VirtualKeyModifiers::Control);
    EXPECT_EQ(editor.Text(), u"f(a(b))|");
    editor.View().ExecuteEditAction(*Commands::SelectToMatchingBracket());
    EXPECT_EQ(editor.Text(), u"f[|(a(b))]");
    editor.Document().Language()->UnregisterService<text::IStructureMatcher>();
}

}  // namespace
}  // namespace veltramond::editor
