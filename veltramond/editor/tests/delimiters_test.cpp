/*
 * Presses keys in an editor and compares the text that comes out, mostly with its carets, to see
 * how brackets and quotes close, vanish and are stepped over. DelimiterFixture builds a small
 * language, gives it an auto completer, a structure matcher and an indent provider, and sets the
 * text last, when the document already has that language. In marked texts | stands for a caret.
 * Press turns a string of signs into keys and commands, and Text() gives the result in the same
 * notation, so a caret in the wrong place fails a test just as a wrong bracket does.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/delimiter_auto_completer.h"
#include "veltramond/editor/editing/delimiter_indent_provider.h"
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/highlighting/syntax_language_definition_serializer.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/text/lexing/structure/structure_matcher.h"
#include "veltramond/text/model/undo_history.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

/// Brackets in comments and texts are letters.
class CodeDelimiters final : public DelimiterAutoCompleter {
    CLASS(CodeDelimiters, DelimiterAutoCompleter)
protected:
    using DelimiterAutoCompleter::IsValidStartDelimiter;
    // The lexer decides, not the character: in "#(" the bracket is part of a Comment token, so
    // nothing is added, and the same goes for one among the Letters of a text. The using
    // declaration is needed because this override would otherwise hide the other overloads of the
    // base.
    bool IsValidStartDelimiter(const text::Token& token, char16_t) const override {
        return token.Key() == u"Sign" || token.Key() == u"TextStart";
    }
};

/// An editor for a language with brackets, quotes and comments.
struct DelimiterFixture : TypingFixture {
    explicit DelimiterFixture(std::u16string_view markedText) : TypingFixture(u"") {
        // A text ends at the next quote or at the line break, a comment at the line break only.
        // Escape takes a backslash together with the character after it, so the middle quote of
        // "\"b" does not end the text. The quote is written as \x22 because a plain one would end
        // the XML attribute.
        constexpr std::string_view Definition = R"(
            <LanguageDefinition xmlns="http://veltramond.example/langdef/1.0" LanguageKey="Small">
              <LanguageDefinition.Lexer><DynamicLexer>
                <State Key="Default">
                  <State.ChildStates><StateRef Key="Text"/><StateRef Key="Comment"/></State.ChildStates>
                  <RegexPatternGroup TokenKey="Word" Pattern="{Word}+"/>
                  <RegexPatternGroup TokenKey="Sign" Pattern="[\(\)\[\]\{\}]"/>
                </State>
                <State Key="Text" DefaultTokenKey="Letters">
                  <State.Scopes><Scope>
                    <Scope.StartPatternGroup><RegexPatternGroup TokenKey="TextStart" Pattern="[\x22]"/></Scope.StartPatternGroup>
                    <Scope.EndPatternGroup><RegexPatternGroup TokenKey="TextEnd" Pattern="[\x22\n]"/></Scope.EndPatternGroup>
                  </Scope></State.Scopes>
                  <RegexPatternGroup TokenKey="Escape" Pattern="\x5C."/>
                  <RegexPatternGroup TokenKey="Letters" Pattern="[^\x22\x5C\n]+"/>
                </State>
                <State Key="Comment" DefaultTokenKey="Comment">
                  <State.Scopes><Scope>
                    <Scope.StartPatternGroup><RegexPatternGroup TokenKey="CommentStart" Pattern="#"/></Scope.StartPatternGroup>
                    <Scope.EndPatternGroup><RegexPatternGroup TokenKey="CommentEnd" Pattern="\n"/></Scope.EndPatternGroup>
                  </Scope></State.Scopes>
                  <RegexPatternGroup TokenKey="Comment" Pattern="[^\n]+"/>
                </State>
              </DynamicLexer></LanguageDefinition.Lexer>
            </LanguageDefinition>)";
        auto language = Make<text::SyntaxLanguage>(u"Small");
        SyntaxLanguageDefinitionSerializer(Make<HighlightingStyleRegistry>()).InitializeFromStream(language, Definition);
        language->RegisterService<DelimiterAutoCompleter>(Make<CodeDelimiters>());
        auto matcher = Make<text::StructureMatcher>();
        // Everything but a Sign is ruled out, which leaves quotes and whatever stands in comments
        // and texts without a partner.
        matcher->hasNoBrackets = [](const text::Token& token) { return token.Key() != u"Sign"; };
        language->RegisterService<text::IStructureMatcher>(matcher);
        // Only curly braces are set to indent, so Enter between round brackets gives a plain line
        // break.
        language->RegisterService<IIndentProvider>(
            Make<DelimiterIndentProvider>(DelimiterIndentProvider::Settings{.canAutoIndentCurlyBraces = true}));
        Document().SetLanguage(language);
        SetText(markedText);
    }
    /// Types what is written; the arrows and a few signs stand for their keys.
    void Press(std::u16string_view keys) {
        using platform::VirtualKey;
        // This reads one UTF-16 unit at a time, so a sign that stands for a key must fit into a
        // single unit. What the switch does not list is typed as it is.
        for (char16_t key : keys) {
            switch (key) {
                case u'←':
                    host.PressKey(VirtualKey::Left);
                    break;
                case u'→':
                    host.PressKey(VirtualKey::Right);
                    break;
                case u'⌫':
                    host.PressKey(VirtualKey::Back);
                    break;
                case u'⌦':
                    host.PressKey(VirtualKey::Delete);
                    break;
                case u'↶':
                    // Undo and redo run as commands of the view, not as keys, and the host comes
                    // to rest before the next sign is read.
                    editor::EditorCommands::Undo()->Execute(View());
                    host.RunUntilIdle();
                    break;
                case u'↷':
                    editor::EditorCommands::Redo()->Execute(View());
                    host.RunUntilIdle();
                    break;
                case u'⏎':
                    host.PressKey(VirtualKey::Enter);
                    break;
                default:
                    host.Type({&key, 1});
            }
        }
    }
};

TEST(Delimiters, CloseThemselves) {
    // Each row starts from a marked text, presses the keys and names the marked result. With
    // "(→←)" the caret leaves the pair and comes back, so the last sign is typed anew and gives
    // "()|)". With "{⏎a⏎ }" the blank puts the brace where the caret is, after a tab and a blank,
    // while without it the brace goes to the first column, where the waiting one stood.
    struct {
        std::u16string_view before, keys, after;
    } cases[] = {
        {u"a|", u"(", u"a(|)"},
        {u"| \nb", u"(", u"(|) \nb"},
        {u"|word", u"(", u"(|word"},
        {u"|", u"<'", u"<'|"},
        {u"|", u"([{\"", u"([{\"|\"}])"},
        // What came by itself is stepped over, and nothing else.
        {u"|", u"(a)", u"(a)|"},
        {u"|", u"(())", u"(())|"},
        {u"|", u"\"a\"", u"\"a\"|"},
        {u"|", u"\"\\\"b\"", u"\"\\\"b\"|"},
        {u"|)", u")", u")|)"},
        {u"|", u"(→←)", u"()|)"},
        {u"|", u"(a←←←→→)", u"(a)|)"},
        // It goes with its partner.
        {u"|", u"(⌫", u"|"},
        {u"|", u"([⌫", u"(|)"},
        {u"|", u"(⌦", u"(|"},
        {u"|", u"(a⌫⌫", u"|"},
        {u"(|)", u"⌫", u"|)"},
        {u"|", u"(→←⌫", u"|)"},
        {u"#|", u"(", u"#(|"},
        {u"\"|", u"(", u"\"(|"},
        // One that waits in a line below makes way for the one that is typed, unless that is text. In a line of its own,
        // this stands where the other one did, or where somebody has put it.
        {u"|", u"{⏎a}", u"{\n\ta}|"},
        {u"|", u"{({⏎a})}", u"{({\n\ta})}|"},
        {u"|", u"{⏎a⏎}", u"{\n\ta\n}|"},
        {u"|", u"{⏎a⏎ }", u"{\n\ta\n\t }|"},
        {u"|", u"{⏎#}", u"{\n\t#}|\n}"},
        {u"|", u"{⏎\"}\"", u"{\n\t\"}\"|\n}"},
        // A backspace takes that back, and what the sign brought along.
        {u"|", u"{⏎a⏎}⌫", u"{\n\ta\n\t|\n}"},
        {u"|", u"{⏎a⏎}⌫}", u"{\n\ta\n}|"},
        {u"|", u"{⏎a}⌫", u"{\n\ta|\n}"},
        {u"|", u"(a)⌫", u"(a|"},
        {u"|", u"(a)⌫⌫", u"(|"},
        // Only as long as the caret has been nowhere else.
        {u"|", u"{⏎a⏎}←→⌫", u"{\n\ta\n|"},
        {u"|", u"{⏎a⏎}↶↷⌫", u"{\n\ta\n\t|\n}"},
        // Whoever undoes something, or does it again, finds those that had come by themselves.
        {u"|", u"(a)↶b)", u"(b)|"},
        {u"|", u"(a↶↶↶↷↷↷)", u"(a)|"},
        {u"|", u"{⏎a}↶b}", u"{\n\tb}|"},
        {u"|\n|", u"(a)", u"(a)|\n(a)|"},
    };
    for (const auto& each : cases) {
        // A new editor for each row, so that no pair that is still waiting and no undo step
        // reaches the next one.
        DelimiterFixture editor(each.before);
        editor.Press(each.keys);
        EXPECT_EQ(editor.Text(), each.after) << base::ToUtf8(each.before) << " " << base::ToUtf8(each.keys);
    }
    DelimiterFixture editor(u"|");
    // With completion switched off, the same key brings just the one sign.
    editor.corvanta->SetIsDelimiterAutoCompleteEnabled(false);
    editor.Press(u"(");
    EXPECT_EQ(editor.Text(), u"(|");
}

TEST(Delimiters, StayWhereTheCaretGoesIntoVirtualSpace) {
    DelimiterFixture editor(u"|");
    editor.corvanta->SetIsVirtualSpaceAtLineEndEnabled(true);
    // The right arrow goes past the brace into virtual space, where there is no character. The
    // backspace then only brings the caret back and must not take the brace, nor put the waiting
    // one back as it does right after typing.
    editor.Press(u"{⏎a⏎}→⌫");
    EXPECT_EQ(editor.Text(), u"{\n\ta\n}|");
}

TEST(Delimiters, AreStillKnownWhenAnotherViewMoves) {
    DelimiterFixture editor(u"|\n\nend");
    editor.corvanta->SetHasHorizontalSplit(true);
    editor.host.RunUntilIdle();
    for (const auto& view : editor.corvanta->Views()) {
        // These carets stand at the end of "end", below the edit, so the line break typed in the
        // active view moves them down a line. The bracket that waits in the active view has to
        // survive that, or the last sign would give a second one.
        if (view != editor.corvanta->ActiveView()) view->Selection().SetCaretPosition({2, 3});
    }
    editor.Press(u"(⏎)");
    EXPECT_EQ(editor.Text(), u"(\n)|\n\nend");
}

TEST(Delimiters, LeaveTheNextTextAlone) {
    DelimiterFixture editor(u"|");
    editor.Press(u"(");
    auto next = Make<EditorDocument>();
    // Both documents share one language and with it the completer registered there, which still
    // has a bracket waiting in the first document.
    next->SetLanguage(editor.Document().Language());
    next->SetText(u"abc");
    int moves = 0;
    auto moved = editor.corvanta->ViewSelectionChanged().Subscribe([&](auto&, const auto&) { ++moves; });
    editor.corvanta->SetDocument(next);
    // Changing the document may raise the event too, so the count starts again here. From now on,
    // setting the caret once must be reported exactly once.
    moves = 0;
    editor.View().Selection().SetCaretOffset(2);
    EXPECT_EQ(moves, 1);
}

TEST(Delimiters, GetALineBetweenThem) {
    // Only a caret directly between the braces gets a line of its own: four blanks before "if"
    // become eight inside, and the closing brace goes back to four. A letter or a blank in between
    // leaves a plain line break.
    struct {
        std::u16string_view before, after;
    } cases[] = {
        {u"    if {|}", u"    if {\n        |\n    }"},
        {u"{|}\nb", u"{\n    |\n}\nb"},
        {u"{a|}", u"{a\n|}"},
        {u"{| }", u"{\n| }"},
        {u"|", u"\n|"},
    };
    for (const auto& each : cases) {
        DelimiterFixture editor(each.before);
        // Makes the indent come as blanks; the results in CloseThemselves have tabs.
        editor.Document().SetAutoConvertTabsToSpaces(true);
        editor.Press(u"⏎");
        EXPECT_EQ(editor.Text(), each.after) << base::ToUtf8(each.before);
        // A single undo has to take back both line breaks and the indent, and a single redo has to
        // bring them again, each with the caret where it was.
        editor.Document().UndoHistory().Undo();
        EXPECT_EQ(editor.Text(), each.before);
        editor.Document().UndoHistory().Redo();
        EXPECT_EQ(editor.Text(), each.after);
    }
}

}  // namespace
}  // namespace veltramond::editor
