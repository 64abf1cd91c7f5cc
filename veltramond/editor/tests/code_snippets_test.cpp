/*
 * Follows code snippets from their files and templates to the fields a user fills in. A template
 * turns snippet code into text with field ranges and a place for the caret; a session inserts it,
 * moves between fields with Tab and brings repetitions up to date when a field is left. Some tests
 * call templates, serializers and providers directly, the others send keys to an editor and
 * compare its marked text. Undo, edits by handlers and moves of the focus come in between, because
 * a session has to keep its ranges right through them.
 */
#include "veltramond/base/xml_reader.h"
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/popups/code_snippet_selection_session.h"
#include "veltramond/editor/popups/code_snippet_template.h"
#include "veltramond/editor/popups/code_snippet_template_session.h"
#include "veltramond/editor/tests/steps_fixture.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using platform::VirtualKey;
using platform::VirtualKeyModifiers;

/// The text with {fields}, {~repeated ones} and the place of the caret.
std::u16string Show(const CodeSnippetTemplate& content) {
    std::u16string text = content.text;
    std::vector<std::pair<int32_t, std::u16string>> marks;
    for (const auto& field : content.fields) {
        marks.emplace_back(field.range.startOffset, field.isDependent ? u"{~" : u"{");
        marks.emplace_back(field.range.endOffset, u"}");
    }
    if (content.endOffset >= 0) marks.emplace_back(content.endOffset, u"|");
    // Marks at the same offset must stay in the order they were added, so that a field closes
    // before the next one opens and the caret comes after both.
    std::ranges::stable_sort(marks, {}, &std::pair<int32_t, std::u16string>::first);
    // Inserting from the back keeps the offsets of the remaining marks valid. Of two marks at one
    // offset the later goes in first and is then pushed behind the other.
    for (size_t i = marks.size(); i-- > 0;) text.insert(static_cast<size_t>(marks[i].first), marks[i].second);
    return text;
}

TEST(CodeSnippets, BecomeText) {
    // Only the first use of a literal is a field; later ones repeat it. Names without a
    // declaration stay as written, and a literal without a default shows its own placeholder. Line
    // ends become \n, and the indent goes after each break but not before the first line. The
    // second selected line already has the two blanks of the indent and just gains the snippet's
    // four, which makes six. Only the first $end$ places the caret.
    struct {
        std::u16string code;
        std::u16string expected;
        CodeSnippetTemplate::Settings settings = {};
    } cases[] = {
        {u"for ($i$ = 0; $i$ < $n$;) $end$", u"for ({k} = 0; {~k} < {$n$};) |"},
        {u"$$5 $a$$i$$$ $other$", u"$5 $a${k}$ $other$"},
        {u"$$i$ $i$$i$", u"${k} {~k}{~k}"},
        {u"a\r\n\tb\rc", u"a\n  \tb\n  c", {.indentText = u"  "}},
        {u"a\n\tb", u"a\n    b", {.blanksForTab = 4}},
        {u"{\n    $selected$$end$\n}", u"{\n      x\n      y|\n  }", {.indentText = u"  ", .selectedText = u"x\n  y"}},
        {u"$selected$$end$ $end$", u"| $end$"},
    };
    for (const auto& each : cases) {
        CodeSnippet snippet;
        snippet.codeText = each.code;
        snippet.declarations = {{.id = u"i", .defaultText = u"k"}, {.id = u"n"}};
        EXPECT_EQ(Show({snippet, each.settings}), each.expected);
    }
}

// The code needs two CDATA sections because "]]>" would end a single one; joined they read
// a[b[0]]>1. Of the three snippets only the first is loaded: the second is empty and the third is
// outside the namespace.
constexpr std::string_view SnippetFile = R"(<?xml version="1.0" encoding="utf-8"?>
<CodeSnippets xmlns="http://schemas.microsoft.com/VisualStudio/2005/CodeSnippet">
  <CodeSnippet Format="1.0.0">
    <Header><Title> Loop </Title><Shortcut>for</Shortcut><SnippetTypes><SnippetType>expansion</SnippetType></SnippetTypes></Header>
    <Snippet>
      <Declarations>
        <Literal Editable=" false "><ID>i</ID><Default>  </Default></Literal>
        <Object><Type>Int</Type><ID>n</ID></Object><Other/>
      </Declarations>
      <Code Language="c" Kind="Method Body"><![CDATA[ if (a[b[0]]]]><![CDATA[>1) ]]></Code>
      <Imports><Import><Namespace>std</Namespace></Import></Imports>
      <References><Reference><Assembly>a.dll</Assembly></Reference></References>
    </Snippet>
  </CodeSnippet>
  <CodeSnippet><Header/><Snippet/></CodeSnippet>
  <CodeSnippet xmlns=""><Header/><Snippet><Code>x</Code></Snippet></CodeSnippet>
</CodeSnippets>)";

TEST(CodeSnippets, GoToFilesAndBack) {
    auto snippets = CodeSnippetSerializer::Load(SnippetFile);
    ASSERT_EQ(snippets.size(), 1u);
    // What was loaded is saved and loaded again, and both results must meet the same expectations,
    // so a value lost in saving shows up here.
    auto again = CodeSnippetSerializer::Load(CodeSnippetSerializer::Save(snippets));
    ASSERT_EQ(again.size(), 1u);
    for (const auto& snippet : {snippets[0], again[0]}) {
        EXPECT_EQ(snippet->title, u"Loop");
        EXPECT_EQ(snippet->shortcut, u"for");
        EXPECT_EQ(snippet->snippetTypes, CodeSnippetTypes::Expansion);
        EXPECT_EQ(snippet->codeText, u" if (a[b[0]]>1) ");
        EXPECT_EQ(snippet->codeKind, CodeSnippetKind::MemberBody);
        EXPECT_EQ(snippet->importedNamespaces, std::vector<std::u16string>{u"std"});
        EXPECT_EQ(snippet->references[0].assembly, u"a.dll");
        ASSERT_EQ(snippet->declarations.size(), 2u);
        // The attribute is " false " with blanks around it, and the default consists of blanks
        // alone. Both are trimmed, while the code above keeps its outer blanks.
        EXPECT_FALSE(snippet->declarations[0].isEditable);
        EXPECT_TRUE(snippet->declarations[0].defaultText.empty());
        EXPECT_EQ(snippet->declarations[1].type, u"Int");
    }
    // No snippets give an empty text and not an empty root element.
    EXPECT_EQ(CodeSnippetSerializer::Save({}), "");
    EXPECT_THROW(CodeSnippetSerializer::Load("<CodeSnippets>"), base::MarkupException);
    // A document type with an external entity is refused as a whole, so the entity is never put
    // in.
    EXPECT_THROW(CodeSnippetSerializer::Load("<!DOCTYPE x [<!ENTITY e SYSTEM \"/etc/passwd\">]><x>&e;</x>"),
                 base::MarkupException);
}

TEST(CodeSnippets, AreFilledInFieldByField) {
    StepsFixture editor(u"  t|");
    editor.Document().SetAutoConvertTabsToSpaces(true);
    editor.host.PressKey(VirtualKey::Tab);
    EXPECT_EQ(editor.Text(), u"  task [Work|](thing) {\n      \n      Work(thing)\n  }");
    // Typing changes only the field itself. The repetition in the body still reads "Work" until
    // Tab leaves the field.
    editor.host.Type(u"X");
    editor.host.PressKey(VirtualKey::Tab);
    EXPECT_EQ(editor.Text(), u"  task X([thing|]) {\n      \n      X(thing)\n  }");
    // Tab after the last field goes round to the first, and Shift+Tab from the first goes round to
    // the last.
    editor.host.PressKey(VirtualKey::Tab);
    EXPECT_EQ(editor.View().SelectedText(), u"X");
    editor.host.PressKey(VirtualKey::Tab, VirtualKeyModifiers::Shift);
    EXPECT_EQ(editor.View().SelectedText(), u"thing");
    // An emptied field is valid: its repetition becomes empty as well. Enter then ends the session
    // and puts the caret at the snippet's end place.
    editor.host.PressKey(VirtualKey::Back);
    editor.host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(editor.Text(), u"  task X() {\n      |\n      X()\n  }");
    EXPECT_EQ(editor.Sessions().Count(), 0);
    // From here on, Tab is a tab again.
    editor.host.PressKey(VirtualKey::Tab);
    EXPECT_EQ(editor.Line(), u"|");

    // Repetitions follow again after an undo.
    editor.SetText(u"t|");
    editor.host.PressKey(VirtualKey::Tab);
    editor.host.Type(u"X");
    editor.host.PressKey(VirtualKey::Tab);
    // Updating the repetitions is an undo step of its own, after the one for typing. One undo
    // therefore brings back "Work" in the body but leaves the "X" in the field.
    editor.Document().UndoHistory().Undo();
    EXPECT_EQ(editor.Text(), u"task X|(thing) {\n    \n    Work(thing)\n}");
    editor.host.PressKey(VirtualKey::Tab);
    EXPECT_EQ(editor.Text(), u"task X([thing|]) {\n    \n    X(thing)\n}");
    editor.host.Type(u"Y");
    auto& history = editor.Document().UndoHistory();
    // The three steps are the typed "Y", the update of the repetitions and the typed "X". The
    // session has to find its fields again after going back and forth through them.
    for (int step = 0; step < 3; ++step) history.Undo();
    EXPECT_EQ(editor.Text(), u"task [Work|](thing) {\n    \n    Work(thing)\n}");
    for (int step = 0; step < 3; ++step) history.Redo();
    editor.host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(editor.Text(), u"task X(Y) {\n    |\n    X(Y)\n}");

    // None of these expands: a longer word, a selection, another case, and a caret before the
    // word.
    for (std::u16string_view none : {u"ta|", u"[t|]", u"T|", u"|t"}) {
        editor.SetText(none);
        editor.host.PressKey(VirtualKey::Tab);
        EXPECT_EQ(editor.Sessions().Count(), 0) << base::ToUtf8(none);
    }
}

TEST(CodeSnippets, HaveTheShortcutsOfTheirLanguage) {
    class Provider final : public CodeSnippetProvider {
        CLASS(Provider, CodeSnippetProvider)
    protected:
        text::TextSnapshotRange GetPossibleShortcutSnapshotRange(const text::TextSnapshotOffset& offset) const override {
            // The base class finds only the word, without the sign before it. The range is widened
            // by one character to the left, which counts on one being there, as # is here. A
            // deleted range is passed on as it is.
            auto word = CodeSnippetProvider::GetPossibleShortcutSnapshotRange(offset);
            return word.IsDeleted() ? word
                                    : text::TextSnapshotRange(word.Snapshot(), word.StartOffset() - 1, word.EndOffset());
        }
    };
    auto snippet = Make<CodeSnippet>();
    snippet->shortcut = u"#If";
    snippet->codeText = u"#if $end$ #endif";
    auto provider = Make<Provider>();
    provider->SetRootFolder(Make<CodeSnippetFolder>(u"All"));
    provider->RootFolder()->items = {snippet};
    StepsFixture editor(u" #if|");
    // The snippet has "#If" and the text "#if", so it is found only once case no longer matters. A
    // successful check also inserts the snippet in place of the shortcut.
    EXPECT_FALSE(provider->CheckForShortcut(editor.View()));
    provider->SetIsCaseSensitive(false);
    EXPECT_TRUE(provider->CheckForShortcut(editor.View()));
    EXPECT_EQ(editor.Text(), u" #if | #endif");
}

TEST(CodeSnippets, KeepFieldsApartThatTouch) {
    auto snippet = Make<CodeSnippet>();
    snippet->codeText = u"$a$$b$ $a$ $b$";
    snippet->declarations = {{.id = u"a", .defaultText = u"get"}, {.id = u"b", .defaultText = u"Name"}};
    StepsFixture editor(u"|");
    Make<CodeSnippetTemplateSession>(snippet)->Open(editor.View());
    // The two fields meet at one offset. Text typed at the end of the first must widen the first
    // and not slip into the second.
    editor.host.Type(u"set");
    editor.host.PressKey(VirtualKey::Tab);
    EXPECT_EQ(editor.Text(), u"set[Name|] set Name");
    editor.host.Type(u"X");
    // Tab from the second field goes round to the first, whose range must be exactly "set",
    // without the "X" beside it.
    editor.host.PressKey(VirtualKey::Tab);
    EXPECT_EQ(editor.Text(), u"[set|]X set X");
}

TEST(CodeSnippets, FindTheirFieldsInATextThatAHandlerHasChanged) {
    auto snippet = Make<CodeSnippet>();
    snippet->codeText = u"$a$ $a$;$end$";
    snippet->declarations = {{.id = u"a", .defaultText = u"get"}};
    for (bool replacesAll : {false, true}) {
        StepsFixture editor(u"one two|");
        // The document becomes modified by the insertion itself, so this handler edits the text
        // while the session is opening. The text is then "one twoget get;": removing 4 characters
        // shifts the fields, and removing 14 takes them all away.
        auto change = editor.Document().IsModifiedChanged().Subscribe([&](auto&, auto&) {
            editor.Document().ReplaceText(text::TextChangeTypes::Custom, 0, replacesAll ? 14 : 4, u"");
        });
        Make<CodeSnippetTemplateSession>(snippet)->Open(editor.View());
        // Ends the subscription, so that the typing below meets no further edits.
        change = {};
        // With its fields gone the session has nothing to edit and must not stay open.
        EXPECT_EQ(editor.Sessions().Count(), replacesAll ? 0 : 1);
        if (replacesAll) continue;
        EXPECT_EQ(editor.Text(), u"two[get|] get;");
        editor.host.Type(u"set");
        editor.host.PressKey(VirtualKey::Enter);
        EXPECT_EQ(editor.Text(), u"twoset set;|");
    }
}

TEST(CodeSnippets, ChangeNothingWhileOneUndoes) {
    StepsFixture editor(u"x\nt|");
    editor.host.PressKey(VirtualKey::Tab);
    editor.host.Type(u"X");
    // Moves the focus to the search while the field has unfinished changes, so that the next edit
    // happens outside the view.
    editor.View().ExecuteEditAction(*EditorCommands::Find());
    editor.host.RunUntilIdle();
    EXPECT_FALSE(editor.View().HasFocus());
    // The edit is at the start of the text, before the fields, and moves neither the caret nor the
    // selection.
    editor.Document().ReplaceText(text::TextChangeTypes::Custom, 0, 1, u"y", {.retainSelection = true});
    editor.View().Focus(platform::FocusState::Programmatic);
    std::u16string text = editor.Document().Text();
    editor.Document().UndoHistory().Undo();
    // A change made by the session in answer to the undo would leave nothing to redo. Redo must
    // succeed and give exactly the text from before.
    EXPECT_TRUE(editor.Document().UndoHistory().Redo());
    EXPECT_EQ(editor.Document().Text(), text);
}

TEST(CodeSnippets, EndWhereTheUserGoesOnElsewhere) {
    StepsFixture editor(u"x\nt|");
    editor.host.PressKey(VirtualKey::Tab);
    EXPECT_TRUE(editor.Sessions().Contains(VessimarSessionTypes::CodeSnippetTemplate));
    // Moving the caret out of the fields is not enough to end the session. Typing there is.
    editor.Selection().SetCaretOffset(0);
    EXPECT_TRUE(editor.Sessions().Contains(VessimarSessionTypes::CodeSnippetTemplate));
    editor.host.Type(u"1");
    EXPECT_FALSE(editor.Sessions().Contains(VessimarSessionTypes::CodeSnippetTemplate));
    editor.SetText(u"t|");
    editor.host.PressKey(VirtualKey::Tab);
    // Undoing the insertion brings the shortcut back and ends the session, since its fields no
    // longer exist.
    editor.Document().UndoHistory().Undo();
    EXPECT_EQ(editor.Text(), u"t|");
    EXPECT_EQ(editor.Sessions().Count(), 0);
}

TEST(CodeSnippets, SurroundWhatIsSelected) {
    StepsFixture editor(u"[  a\n  b|]");
    editor.Document().SetAutoConvertTabsToSpaces(true);
    editor.View().ExecuteEditAction(*EditorCommands::RequestVessimarSurroundWithSession());
    EXPECT_EQ(editor.Offered(), u"(Task)");
    editor.host.PressKey(VirtualKey::Enter);
    // The selected lines go where the body was empty. They had two blanks and get the snippet's
    // four on top, while the field for the name is selected as usual.
    EXPECT_EQ(editor.Text(), u"  task [Work|](thing) {\n      a\n      b\n      Work(thing)\n  }");
}

TEST(CodeSnippets, AreLookedForInFolders) {
    auto snippet = [](std::u16string title) {
        auto made = Make<CodeSnippet>();
        made->title = title;
        made->codeText = title;
        made->snippetTypes = CodeSnippetTypes::Expansion;
        return made;
    };
    auto root = Make<CodeSnippetFolder>(u"All");
    auto loops = Make<CodeSnippetFolder>(u"Loops");
    loops->items = {snippet(u"while"), snippet(u"for")};
    root->folders = {loops, Make<CodeSnippetFolder>(u"Empty")};
    root->items = {snippet(u"if")};
    StepsFixture editor(u"|");
    // The provider belongs to the document's language, so the new root replaces the snippets that
    // the fixture's language offers.
    base::As<CodeSnippetProvider>(editor.Document().Language()->GetService<ICodeSnippetProvider>())->SetRootFolder(root);
    editor.View().ExecuteEditAction(*EditorCommands::RequestVessimarInsertSnippetSession());
    // The folder without snippets is left out of the list.
    EXPECT_EQ(editor.Offered(), u"(if) Loops");
    editor.host.Type(u"lo");
    EXPECT_EQ(editor.Offered(), u"if [Loops]");
    editor.host.PressKey(VirtualKey::Enter);
    // Items are sorted by title, although "while" was added first.
    EXPECT_EQ(editor.Offered(), u"(for) while");
    editor.host.PressKey(VirtualKey::Back);
    EXPECT_EQ(editor.Offered(), u"if [Loops]");
    editor.host.PressKey(VirtualKey::Enter);
    // So does a press on the folder's name.
    editor.host.RunUntilIdle();
    // The bounds are known only after the list has been laid out, hence the run before. The point
    // is measured from the right edge, where the name of the open folder stands.
    auto bounds = *editor.Sessions().Find(VessimarSessionTypes::CodeSnippetSelection)->Bounds();
    editor.host.Click({bounds.Right() - 45, bounds.Center().y});
    EXPECT_EQ(editor.Offered(), u"if [Loops]");
    editor.host.PressKey(VirtualKey::Enter);
    // Typing filters the list and must not reach the document, which stays empty until Tab inserts
    // the choice.
    editor.host.Type(u"w");
    EXPECT_EQ(editor.Text(), u"|");
    editor.host.PressKey(VirtualKey::Tab);
    EXPECT_EQ(editor.Text(), u"while|");
    EXPECT_EQ(editor.Sessions().Count(), 0);
    EXPECT_TRUE(editor.host.View().OpenPopups().empty());
    // All snippets here are expansions, so asking for another type gives no folder at all.
    EXPECT_FALSE(root->Select(CodeSnippetTypes::SurroundsWith));
    // None of the snippets has a shortcut, so an empty one matches them all. The root's own items
    // come before those in its folders.
    EXPECT_EQ(root->FindItemByShortcut(u"", true)->title, u"if");
}

TEST(CodeSnippets, TakeThePlaceOfTheParameters) {
    StepsFixture editor;
    for (auto typed : {u"Bake", u"("}) editor.host.Type(typed);
    // Parameter info must really be open first, or the check at the end would prove nothing.
    ASSERT_TRUE(editor.Sessions().Contains(VessimarSessionTypes::ParameterInfo));
    editor.View().ExecuteEditAction(*EditorCommands::RequestVessimarInsertSnippetSession());
    EXPECT_FALSE(editor.Sessions().Contains(VessimarSessionTypes::ParameterInfo));
}

}  // namespace
}  // namespace veltramond::editor
