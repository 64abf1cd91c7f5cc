/*
 * Sends keys to an editor with a JavaScript document and compares what stands there afterwards,
 * with the caret written as |. Indentation and brackets that come by themselves are checked in a
 * table that TypeInto works through; undo, read-only text and several carets need a TypingFixture,
 * whose host gets the keys step by step. Growing selections need no keys, as the code block finder
 * of the language is asked directly. Offer turns a press of Ctrl+Space into one string, so that a
 * completion case is a single comparison.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/popups/completion_session.h"
#include "veltramond/editor/popups/popup_providers.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/languages/shared/tests/typed_text.h"
#include "veltramond/languages/web/javascript/javascript_language.h"
#include "veltramond/text/model/undo_history.h"
#include "veltramond/text/parsing/code_block_finder.h"

#include <gtest/gtest.h>

namespace veltramond::languages::javascript {
namespace {

// A closing bracket that came by itself waits behind the caret and is written over when it is
// typed. In the first row { brings }, the line break puts the caret four blanks in and } on the
// line below, which is why | stands before the last line. Rows that type the closing bracket as
// well must end with one of them, not two.
TEST(JavaScriptTyping, LinesAndBracesFindTheirPlace) {
    // Indentation counts from the line where a statement begins, not from the one that holds the
    // bracket. In the row with a.b((c, the brace stands on a line with four blanks, yet e(); gets
    // four as well and } goes back to column 0. Where the first line has two blanks, as with
    // f(|);, the next levels are 6 and 10.
    struct {
        // The caret is marked in before and after, but not in typed, where \b is a backspace.
        // Behind a typed } it brings back the indented line as it was before, so that the c that
        // follows lands four blanks in, with } still below.
        std::u16string_view before, typed, after;
    } cases[] = {
        // Whole things, from the first letter on.
        {u"|", u"function add(a, b) {\nreturn a + b;", u"function add(a, b) {\n    return a + b;|\n}"},
        {u"|", u"const a = {\nb: 1,\nc: [2, 'd'],", u"const a = {\n    b: 1,\n    c: [2, 'd'],|\n}"},
        {u"|", u"class A extends B {\n#a = 1;\nget b() {\nreturn this.#a",
         u"class A extends B {\n    #a = 1;\n    get b() {\n        return this.#a|\n    }\n}"},
        {u"|", u"a = [\n1,\n2", u"a = [\n    1,\n    2|\n]"},
        {u"|", u"a.map(b => {\nc()\nd()", u"a.map(b => {\n    c()\n    d()|\n})"},
        // Whoever closes them, too, writes over what came by itself.
        {u"|", u"a({\nb: [\n1\n],\nc() {\nif (d) {\ne();\n}\n}\n});\nf",
         u"a({\n    b: [\n        1\n    ],\n    c() {\n        if (d) {\n            e();\n        }\n    }\n});\nf|"},
        {u"|", u"return (\na\n);", u"return (\n    a\n);|"},
        {u"|", u"if (a) {\nb();\n}\nc", u"if (a) {\n    b();\n}\nc|"},
        {u"|", u"a([\n1]);", u"a([\n    1]);|"},
        {u"|", u"a(\n{b: 1}\n);", u"a(\n    {b: 1}\n);|"},
        {u"|", u"if (a) {\nb(() => {\nc();\n});\n}", u"if (a) {\n    b(() => {\n        c();\n    });\n}|"},
        {u"a = [\n    1\n    |", u"]", u"a = [\n    1\n]|"},
        {u"/**\n * a\n */|", u"\nb", u"/**\n * a\n */\nb|"},
        // Those that stand there already belong to the first line.
        {u"  f(|);", u"() => {\na({\nb\n})\n}", u"  f(() => {\n      a({\n          b\n      })\n  }|);"},
        {u"a = [|];", u"{\nb: 1\n}, {\nb: 2\n}", u"a = [{\n    b: 1\n}, {\n    b: 2\n}|];"},
        {u"f(|)", u"\na", u"f(\n    a|\n)"},
        // But no bracket leaves a text or a comment.
        {u"|", u"if (a) {\n// {a}", u"if (a) {\n    // {a}|\n}"},
        {u"|", u"if (a) {\nb = /\\d{3}/;\n}", u"if (a) {\n    b = /\\d{3}/;\n}|"},
        {u"|", u"if (a) {\nb = \"}\";\n}", u"if (a) {\n    b = \"}\";\n}|"},
        // A backspace takes back what came with a sign.
        {u"|", u"if (a) {\nb;\n}\bc", u"if (a) {\n    b;\n    c|\n}"},
        {u"|", u"a(\b", u"a|"},
        // What depends on the line before.
        {u"    if (a)|", u"\nb();\nc();", u"    if (a)\n        b();\n    c();|"},
        {u"  if (a) b();|", u"\n", u"  if (a) b();\n  |"},
        {u"if (a) {\n} else|", u"\nb", u"if (a) {\n} else\n    b|"},
        {u"if (a)\n    if (b)|", u"\n", u"if (a)\n    if (b)\n        |"},
        {u"if (a)\n|", u"{", u"if (a)\n{|}"},
        {u"  if (a)\n    |", u"{", u"  if (a)\n  {|}"},
        {u"function a() {\n    b();\n    |", u"}", u"function a() {\n    b();\n}|"},
        // A statement may end without a semicolon, and go on over lines.
        {u"  const a = 1|", u"\n", u"  const a = 1\n  |"},
        {u"  const a =|", u"\n1;\nb", u"  const a =\n      1;\n  b|"},
        {u"  const a = 1,|", u"\nb = 2;\nc", u"  const a = 1,\n      b = 2;\n  c|"},
        {u"  return a &&|", u"\nb ||\nc;\nd", u"  return a &&\n      b ||\n      c;\n  d|"},
        {u"a\n    .b()|", u"\n.c();\nd", u"a\n    .b()\n    .c();\nd|"},
        {u"  const a = b|", u"\n? c\n: d;\ne", u"  const a = b\n      ? c\n      : d;\n  e|"},
        {u"  a(b, {c: 1,|", u"\n...d", u"  a(b, {c: 1,\n      ...d|"},
        {u"a(|", u"\nb,\nc", u"a(\n    b,\n    c|"},
        {u"|", u"if (a &&\nb ||\nc) {\nd", u"if (a &&\n    b ||\n    c) {\n    d|\n}"},
        {u"|", u"a.b((c,\nd) => {\ne();\nf();\n}", u"a.b((c,\n    d) => {\n    e();\n    f();\n}|)"},
        {u"|", u"a = [1,\n2,\n3\n];", u"a = [1,\n    2,\n    3\n];|"},
        {u"a = {\n    b: 1,\n    |", u"}", u"a = {\n    b: 1,\n}|"},
        {u"a(b, () => {\n  c();\n});|", u"\n", u"a(b, () => {\n  c();\n});\n|"},
        // What looks like a label may be the name of a member, and its value may stand on the next line.
        {u"a = {\n    default: 1,|", u"\nb", u"a = {\n    default: 1,\n    b|"},
        {u"a = {\n    b:\n        'c',|", u"\nd", u"a = {\n    b:\n        'c',\n    d|"},
        {u"class A {\n    default = 1;|", u"\nb", u"class A {\n    default = 1;\n    b|"},
        {u"|", u"a = {\nvar: 1,\nlet:\n2,\nb: c\n? d\n: e,\nf",
         u"a = {\n    var: 1,\n    let:\n        2,\n    b: c\n        ? d\n        : e,\n    f|\n}"},
        {u"|", u"a = {\ncase() {\n},\nget if() {\n}\n}", u"a = {\n    case() {\n    },\n    get if() {\n    }\n}|"},
        {u"|", u"a.default\nb.else\nc.if(d)\ne:\nfor (;;)\nf", u"a.default\nb.else\nc.if(d)\ne:\nfor (;;)\n    f|"},
        // Brackets around a whole condition set it apart already.
        {u"if (\n    a &&|", u"\nb ||\nc", u"if (\n    a &&\n    b ||\n    c|"},
        {u"return (\n    a +|", u"\nb", u"return (\n    a +\n    b|"},
        {u"a(\n    b +|", u"\nc", u"a(\n    b +\n        c|"},
        // Labels.
        {u"switch (a) {\n    |\n}", u"case 1:\nb();\nbreak;\ncase 2:\nc();",
         u"switch (a) {\n    case 1:\n        b();\n        break;\n    case 2:\n        c();|\n}"},
        {u"switch (a) {\ncase 1:\n    b();\n    default|\n}", u":", u"switch (a) {\ncase 1:\n    b();\ndefault:|\n}"},
        {u"x = a\n  ? b\n  |", u":", u"x = a\n  ? b\n  :|"},
        // Texts and comments are left alone.
        {u"/*\n  |\n*/", u"{", u"/*\n  {|\n*/"},
        {u"a = `\n  b|`", u"\n", u"a = `\n  b\n  |`"},
        {u"a = `b|`", u"'", u"a = `b'|`"},
        {u"a = `\n  ${b(`c`)}\n  `;|", u"\nd", u"a = `\n  ${b(`c`)}\n  `;\nd|"},
        {u"|", u"a(`b${c", u"a(`b${c|})"},
        {u"|", u"a(`b${c({d})}e`);", u"a(`b${c({d})}e`);|"},
        {u"|", u"a = `b${\nc\n}`", u"a = `b${\nc\n}`|"},
        {u"a = `${b => {|}}`", u"\n", u"a = `${b => {\n    |\n}}`"},
        {u"// it|", u"'s", u"// it's|"},
        {u"a = |", u"'b\\'c'", u"a = 'b\\'c'|"},
        {u"a = <b>it|", u"'s", u"a = <b>it's|"},
    };
    for (const auto& each : cases) {
        auto text = TypeInto(base::Make<JavaScriptSyntaxLanguage>(), std::u16string(each.before), each.typed);
        // The mark is part of the comparison, so a row also fails when only its caret is wrong.
        // Many rows begin with a bare |, and then the expected text tells better than the message
        // which one it is.
        EXPECT_EQ(base::ToUtf8(text), base::ToUtf8(each.after)) << base::ToUtf8(each.before);
    }
}

// A typed } changes two things here: the four blanks before it go, and the } below is written
// over. Both must come back with a single undo, and typing } again must then give the same result
// as the first time.
TEST(JavaScriptTyping, ATypedBraceIsOneStepOfUndo) {
    editor::TypingFixture editor(u"|");
    // The expected texts have blanks, not tabs, in their indentation.
    editor.Document().SetAutoConvertTabsToSpaces(true);
    editor.Document().SetLanguage(base::Make<JavaScriptSyntaxLanguage>());
    editor.host.Type(u"{");
    editor.host.PressKey(platform::VirtualKey::Enter);
    editor.host.Type(u"}");
    EXPECT_EQ(base::ToUtf8(editor.Text()), "{\n}|");
    // Undo is called just once; with two steps, the text would stop halfway between the two
    // states.
    editor.Document().UndoHistory().Undo();
    EXPECT_EQ(base::ToUtf8(editor.Text()), "{\n    |\n}");
    editor.host.Type(u"}");
    EXPECT_EQ(base::ToUtf8(editor.Text()), "{\n}|");
}

// A typed } would go back to column 0 by removing the blanks before it. Here they are read-only,
// so it has to stand behind them instead of being lost or changing them.
TEST(JavaScriptTyping, ReadOnlyBlanksStay) {
    class DocumentWithRegion final : public editor::EditorDocument {
        // The first line, "if (a) {" with its line break, takes up offsets 0 to 8, so 9 to 13 are
        // the four blanks of the second line. The offsets are fixed: whoever changes the text
        // below has to count again.
        std::vector<text::ReadOnlyRegion> GetReadOnlyRegions(const text::TextRange&) const override { return {{{9, 13}}}; }
    };
    editor::TypingFixture editor(u"|");
    // The document is replaced before language and text are set, as both are meant for the new
    // one.
    editor.corvanta->SetDocument(base::Make<DocumentWithRegion>());
    editor.Document().SetLanguage(base::Make<JavaScriptSyntaxLanguage>());
    editor.SetText(u"if (a) {\n    |");
    editor.host.Type(u"}");
    EXPECT_EQ(base::ToUtf8(editor.Text()), "if (a) {\n    }|");
}

// Every caret needs its own indentation. The first stands in a block within a block, so c gets
// eight blanks and } four; the second stands at the outermost level and gets four and none. One
// depth for both would break one of them.
TEST(JavaScriptTyping, BracesFindTheirPlaceAtEachCaret) {
    editor::TypingFixture editor(u"|");
    editor.Document().SetAutoConvertTabsToSpaces(true);
    editor.Document().SetLanguage(base::Make<JavaScriptSyntaxLanguage>());
    // These braces are set, not typed, so no } came along with them and each typed one is a new
    // character.
    editor.SetText(u"{\n    if (a) {|\n}\nif (b) {|\n");
    editor.host.PressKey(platform::VirtualKey::Enter);
    editor.host.Type(u"c");
    editor.host.PressKey(platform::VirtualKey::Enter);
    editor.host.Type(u"}");
    EXPECT_EQ(base::ToUtf8(editor.Text()), "{\n    if (a) {\n        c\n    }|\n}\nif (b) {\n    c\n}|\n");
}

/// Only their end is read, where nothing tells what it stands in.
TEST(JavaScriptTyping, LongScriptsAreIndentedToo) {
    std::u16string text = u"a = {\n";
    // Each round adds 30 characters, so the brace that opens a is about 300,000 characters above
    // the caret.
    for (int i = 0; i < 10'000; ++i) text += u"    b: {\n        c: 1,\n    },\n";
    // The last } closes that far brace and must still find column 0, while the others close what
    // has just been typed.
    auto typed =
        TypeInto(base::Make<JavaScriptSyntaxLanguage>(), text + u"    |", u"b: {\nc: 1,\nd() {\nif (e) {}\n}\n}\n}");
    // Cutting off what was there before keeps a failure readable.
    EXPECT_EQ(base::ToUtf8(typed.substr(text.size())),
              "    b: {\n        c: 1,\n        d() {\n            if (e) {}\n        }\n    }\n}|");
}

/// From a name to the whole of a chain or a sum, and on to the statement.
TEST(JavaScriptSelection, GrowsByWhatBelongsTogether) {
    auto document = base::Make<editor::EditorDocument>();
    document->SetText(u"if (x) { y = a.b(c + d * e).f; }");
    document->SetLanguage(base::Make<JavaScriptSyntaxLanguage>());
    auto finder = document->Language()->GetService<text::ICodeBlockFinder>();
    // Offset 21 is the d, and the range is empty there, like a caret without a selection.
    text::TextSnapshotRange range(document->CurrentSnapshot(), text::TextRange(21));
    std::string steps;
    // Every range found is where the next search starts, and a deleted range says that nothing is
    // left around it. The finder must therefore return something larger each time, or the loop
    // would not end.
    while (!(range = finder->FindContaining(range)).IsDeleted())
        steps += base::ToUtf8(range.GetText(text::LineTerminator::Newline)) + "\n";
    // There is no step for d * e alone, nor for a.b(c + d * e) without its .f: a sum and a chain
    // are taken whole. The assignment comes twice, first without its semicolon and then with it.
    EXPECT_EQ(steps,
              "d\nc + d * e\na.b(c + d * e).f\ny = a.b(c + d * e).f\ny = a.b(c + d * e).f;\n"
              "{ y = a.b(c + d * e).f; }\nif (x) { y = a.b(c + d * e).f; }\n");
}

/// What the list offers for the word before the caret, |, with the selected item in brackets; without a list, the text.
std::string Offer(std::u16string_view text) {
    editor::TypingFixture editor(text);
    editor.Document().SetLanguage(base::Make<JavaScriptSyntaxLanguage>());
    editor.host.PressKey(platform::VirtualKey::Space, platform::VirtualKeyModifiers::Control);
    // The session is looked up only after the host has run out of work.
    editor.host.RunUntilIdle();
    auto session = base::As<editor::CompletionSession>(
        editor.corvanta->Vessimar().Sessions().Find(editor::VessimarSessionTypes::Completion));
    // No session is a result of its own: either the only match was put in at once, or there was
    // nothing to offer. The text tells the two apart.
    if (!session) return base::ToUtf8(editor.Text());
    std::string offered;
    for (const auto& item : session->FilteredItems()->Items()) {
        // A list may have no selected item, so the selection is tested before its item is
        // compared.
        bool isSelected = session->Selection() && session->Selection()->item == item;
        std::string itemText = base::ToUtf8(item->Text());
        offered += (offered.empty() ? "" : " ") + (isSelected ? "[" + itemText + "]" : itemText);
    }
    return offered;
}

TEST(JavaScriptCompletion, OffersNamesAndKeywords) {
    // The letters need only occur in this order: function has a t and later an o, while continue
    // has them the other way round and is not offered. The selected item is one that begins with
    // them.
    EXPECT_EQ(Offer(u"let total = 1; const token = 2; to|"), "function instanceof throw [token] total typeof");
    // A single match is written without a list, and $ and _ count as parts of the name.
    EXPECT_EQ(Offer(u"let $a_b = 1; $a|"), "let $a_b = 1; $a_b|");
    // Behind a dot, a keyword is none.
    EXPECT_EQ(Offer(u"fa.fb; a.f|"), "[fa] fb");
    // The # belongs to the word, so it is neither doubled nor lost.
    EXPECT_EQ(Offer(u"class A { #priv = 1; b() { this.#pr| } }"), "class A { #priv = 1; b() { this.#priv| } }");
    // Nothing is there but the word itself, and a list would be in the way.
    EXPECT_EQ(Offer(u"a.zebra|"), "a.zebra|");
    // The word here is a number, and a1 is not offered for it although it contains the digit.
    EXPECT_EQ(Offer(u"let a1; b = 1|"), "let a1; b = 1|");

    // Whoever has scrolled away sees the list, too.
    editor::TypingFixture editor(u"fo|" + std::u16string(200, u'\n'));
    editor.Document().SetLanguage(base::Make<JavaScriptSyntaxLanguage>());
    editor.View().Scroller().ScrollVerticallyByLine(100);
    editor.host.RunUntilIdle();
    EXPECT_EQ(editor.View().ScrollState().verticalAnchorTextPosition.line, 100);
    editor.host.PressKey(platform::VirtualKey::Space, platform::VirtualKeyModifiers::Control);
    editor.host.RunUntilIdle();
    EXPECT_EQ(editor.View().ScrollState().verticalAnchorTextPosition.line, 0);
}

}  // namespace
}  // namespace veltramond::languages::javascript
