/*
 * Checks the Python popups by typing into a hosted document and reading back what opens: the
 * completion list, the parameter signature and the tip. PythonEditor sets up language, project,
 * text and caret; its helpers look up the open session on each call, so a check sees the state
 * after the last key. Several tests run a table of cases, with a fresh document per row and `|`
 * for the caret. Tips are resolved from a ProjectText, without an editor.
 */
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/popups/completion_session.h"
#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/editor/popups/parameter_info_session.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/languages/python/modules/python_quick_info_provider.h"
#include "veltramond/languages/python/modules/tests/package_folder.h"

#include <gtest/gtest.h>

namespace veltramond::languages::python {
namespace {

using editor::HtmlContentProvider;

struct PythonEditor : editor::TypingFixture {
    // The base fixture starts with a bare caret mark and the real text is set afterwards. The
    // project is registered before the document gets the language, so it is there when the text
    // arrives. The first `|` is cut out as the caret; without one, `find` gives npos and `erase`
    // throws.
    explicit PythonEditor(std::u16string_view markedText) : TypingFixture(u"|") {
        auto language = base::Make<PythonSyntaxLanguage>();
        project = base::Make<Project>();
        RegisterProject(*language, project);
        Document().SetLanguage(language);
        // Brackets are code here.
        size_t caret = markedText.find(u'|');
        std::u16string text(markedText);
        Document().SetText(text.erase(caret, 1));
        Selection().SetCaretOffset(int32_t(caret));
    }
    base::Ref<editor::CompletionSession> Completion() {
        return base::As<editor::CompletionSession>(
            corvanta->Vessimar().Sessions().Find(editor::VessimarSessionTypes::Completion));
    }
    void Ask() { View().ExecuteEditAction(*editor::EditorCommands::RequestVessimarCompletionSession()); }
    // Gives false for a closed list as well as for a missing name.
    bool Offers(std::u16string_view name) {
        auto session = Completion();
        return session && std::ranges::any_of(session->Items(), [&](const auto& item) { return item->Text() == name; });
    }
    /// What the open signature says, with the current parameter in brackets.
    std::string Signature() {
        auto session = base::As<editor::ParameterInfoSession>(
            corvanta->Vessimar().Sessions().Find(editor::VessimarSessionTypes::ParameterInfo));
        if (!session) return "closed";
        std::u16string markup = base::As<ResultContent>(session->Selection()->ContentProvider())->Markup();
        EXPECT_NE(markup.find(u"font-family: " + View().DefaultFont().family.source), markup.npos);
        // Plain text drops tags, so the bold ones become braces first. Square brackets are taken:
        // they stand around optional parameters, as in `f({a}, [b])`.
        for (std::u16string_view tag : {u"<b>", u"</b>"}) {
            size_t place = markup.find(tag);
            if (place != markup.npos) markup.replace(place, tag.size(), tag == u"<b>" ? u"{" : u"}");
        }
        std::u16string text = HtmlContentProvider::GetPlainText(markup);
        // Cuts behind the first `)`, so what follows the parameters stays out of the comparison.
        // Without a `)`, npos + 1 wraps to 0 and the result is empty.
        return base::ToUtf8(base::Trim(std::u16string_view(text).substr(0, text.find(u')') + 1)));
    }

    base::Ref<Project> project;
};

TEST(PythonLanguage, KnowsModulesWithoutAnyProjectOfTheHost) {
    editor::TypingFixture editor(u"import sys\nsys|");
    auto language = base::Make<PythonSyntaxLanguage>();
    editor.Document().SetLanguage(language);
    editor.host.RunUntilIdle();
    editor.host.Type(u".");
    EXPECT_TRUE(editor.corvanta->Vessimar().Sessions().Find(editor::VessimarSessionTypes::Completion));
    // That of the host takes its place.
    auto project = base::Make<Project>();
    RegisterProject(*language, project);
    EXPECT_EQ(language->GetService<Project>(), project);
    // One provider, not two: registering must not leave an earlier one beside the new one.
    EXPECT_EQ(language->GetServices<editor::ICompletionProvider>().size(), 1u);
}

TEST(PythonCompletion, OpensWhereADotIsCode) {
    // `x = ''` gives x a known type, so the dot has members to show, while `y` is bound nowhere. A
    // dot after `1` continues a number, but `(1)` is a finished expression. Quotes and `#` hide
    // code; the braces of an f-string bring it back.
    struct {
        std::u16string_view before;
        bool opens;
    } cases[] = {
        {u"x = ''\nx|", true},
        {u"x = ''\nf'{x|}'", true},
        {u"# x|", false},
        {u"'x|'", false},
        {u"b\"x|\"", false},
        {u"'x|", false},
        {u"f'x|'", false},
        {u"1|", false},
        {u"(1)|", true},
        {u"x = ''\nx[0]|", true},
        {u"x = ''\n'a' if x|", true},
        {u"y|", false},
    };
    for (const auto& each : cases) {
        PythonEditor editor(each.before);
        editor.host.Type(u".");
        EXPECT_EQ(editor.Completion() != nullptr, each.opens) << base::ToUtf8(each.before);
    }
}

TEST(PythonCompletion, OffersKeywordsInCodeOnly) {
    PythonEditor editor(u"|");
    editor.Ask();
    for (auto word : {u"while", u"match", u"async", u"True", u"print"}) EXPECT_TRUE(editor.Offers(word));
    EXPECT_FALSE(editor.Offers(u"exec2"));
    EXPECT_EQ(editor.Completion()->Filters().Count(), 6);  // four groups, and tabs for names with underscores
    // Behind `import`, modules take the place of keywords.
    PythonEditor import(u"import |");
    import.Ask();
    EXPECT_TRUE(import.Offers(u"sys"));
    EXPECT_FALSE(import.Offers(u"while"));
}

TEST(PythonCompletion, FillsWhenAPackageHasBeenRead) {
    PackageFolder packages;
    packages.Write("shapes/__init__.py", "from .circles import Circle\n");
    packages.Write("shapes/circles.py", "class Circle: pass\n");
    PythonEditor editor(u"import shapes\nshapes|");
    editor.project->AddSearchPath(packages.Library());
    editor.host.Type(u".");
    // Work can pass between the thread pool and the host's queue more than once, so both are
    // drained several times. Nobody asks for the list again: the one that the dot opened has to
    // gain `Circle`.
    for (int i = 0; i < 5; ++i) {
        base::WaitForThreadPool();
        editor.host.RunUntilIdle();
    }
    EXPECT_TRUE(editor.Offers(u"Circle"));
    editor.project->RemoveSearchPath(packages.Library());
    // Closes the old list, so that Ask starts a new one and the check does not see items gathered
    // before the path was removed.
    editor.host.PressKey(platform::VirtualKey::Escape);
    editor.Ask();
    EXPECT_FALSE(editor.Offers(u"Circle"));
}

TEST(PythonCompletion, LeavesNewNamesAlone) {
    // `after` is what must follow the last `A`. A space or `(` leaves `value` as typed although
    // `values` resembles it, Enter behind the whole name still breaks the line, and Tab completes
    // `val`.
    struct {
        std::u16string_view typed, after;
    } cases[] = {
        {u".value = 1", u".value = 1"},
        {u".values\n", u".values\n"},
        {u".val\t", u".values"},
        {u".value()", u".value()"},
    };
    for (const auto& each : cases) {
        PythonEditor editor(u"class A:\n  values = 1\nA|");
        for (char16_t character : each.typed) {
            if (character == u'\n' || character == u'\t') {
                editor.host.PressKey(character == u'\n' ? platform::VirtualKey::Enter : platform::VirtualKey::Tab);
            } else {
                editor.host.Type({&character, 1});
            }
        }
        std::u16string text = editor.Document().CurrentSnapshot()->GetText(text::LineTerminator::Newline);
        // None of the typed texts contains an `A`, so the last one is that before the caret.
        EXPECT_EQ(base::ToUtf8(text.substr(text.rfind(u'A') + 1)), base::ToUtf8(each.after));
    }
}

TEST(PythonCompletion, KnowsNamesThatAClassGetsFromOutside) {
    // `utc` comes from the assignment behind the class and also begins `utcoffset`. Enter must
    // keep the exact name and break the line.
    PythonEditor editor(u"class Zone:\n  def utcoffset(self): pass\nZone.utc = Zone()\nx = Zone|");
    editor.host.Type(u".utc");
    editor.host.PressKey(platform::VirtualKey::Enter);
    EXPECT_TRUE(editor.Document().CurrentSnapshot()->GetText(text::LineTerminator::Newline).ends_with(u"x = Zone.utc\n"));
}

TEST(PythonParameters, FollowTheArguments) {
    // In `f(1, 2, 3,` a takes 1 and b takes 2, so 3 and the argument being typed fall to `*c`.
    // Where there is no `*c`, as in `A().b(1, 2, 3,`, `**d` is marked. A dataclass turns its
    // annotated fields into parameters, which leaves out `d = 1`. A plain string, a `def` header
    // and a comma outside a call open nothing.
    struct {
        std::u16string_view before, typed;
        std::string_view signature;
    } cases[] = {
        {u"def f(a, b=1, *c, **d): pass\nf|", u"(", "def f({a}, [b, [*c, [**d]]])"},
        {u"def f(a, b=1, *c, **d): pass\nf(1, 2, 3|)", u",", "def f(a, [b, [{*c}, [**d]]])"},
        {u"def f(a, b=1, *c, **d): pass\nf(b=1, x=2|)", u",", "def f(a, [b, [{*c}, [**d]]])"},
        {u"class A:\n  def b(self, c, **d): pass\nA().b(1, 2, 3|)", u",", "def A.b(self, c, {**d})"},
        {u"class A:\n  def b(self, c, d): pass\nA().b|", u"(", "def A.b(self, {c}, d)"},
        {u"class A:\n  def __init__(self, c): pass\nA|", u"(", "def A.__init__(self, {c})"},
        {u"@dataclass\nclass A:\n  b: int\n  c: str = ''\n  d = 1\nA|", u"(", "def A.__init__(self, {b}, [c])"},
        {u"def f(a): pass\n|", u"f'{f(", "def f({a})"},
        {u"def f(a): pass\n'f|'", u"(", "closed"},
        {u"class A:\n  def __new__(cls, a, b=1): pass\nA|", u"(", "def A.__new__(cls, {a}, [b])"},
        {u"def f|", u"(", "closed"},
        {u"def f(a): pass\nx = f(1); g|", u",", "closed"},
    };
    for (const auto& each : cases) {
        PythonEditor editor(each.before);
        editor.host.Type(std::u16string(each.typed));
        EXPECT_EQ(editor.Signature(), each.signature) << base::ToUtf8(each.before);
    }
    ProjectText text(u"f(a, b=c|)");
    auto call = CreateContext({text.document->CurrentSnapshot(), text.caret}, PythonContextKind::ContainingInvocation);
    // The list begins at 2, right behind the bracket, and the second argument at 4, right behind
    // the comma, so the blank before `b` belongs to it.
    EXPECT_EQ(call->argumentListSnapshotOffset->Offset(), 2);
    EXPECT_EQ(call->argumentSnapshotOffset->Offset(), 4);
    PythonEditor editor(u"def f(a, b): pass\nf|");
    editor.host.Type(u"(1, ");
    EXPECT_EQ(editor.Signature(), "def f(a, {b})");
    // Two steps left from the end of `f(1, ` put the caret between `1` and the comma, in the first
    // argument again. Home then leaves the call.
    editor.host.PressKey(platform::VirtualKey::Left);
    editor.host.PressKey(platform::VirtualKey::Left);
    EXPECT_EQ(editor.Signature(), "def f({a}, b)");
    editor.host.PressKey(platform::VirtualKey::Home);
    EXPECT_EQ(editor.Signature(), "closed");
}

TEST(PythonTips, SayWhatANameIs) {
    // Summary mode ends at the blank line, so `Three.` is missing from the first row. A raw
    // docstring keeps its backslash. A lambda's parameter reads `variable` because TextNames adds
    // it through AddVariable, and a name bound to None is still found.
    struct {
        std::u16string_view code;
        std::string_view text;
    } cases[] = {
        {u"def f():\n  u\"\"\"One\n  two.\n\n  Three.\"\"\"\n|f", "def f()\nOne\ntwo."},
        {u"class A:\n  r'a\\nb'\n|A", "class A\na\\nb"},
        {u"class A:\n  'a\\tb \\'c\\''\n|A", "class A\nab 'c'"},
        {u"def f(): 'a'; return 1\n|f", "def f()\na"},
        {u"def f(a): |a", "parameter a"},
        {u"def f(|a): pass", "parameter a"},
        {u"def f(b,\n      |a): pass", "parameter a"},
        {u"lambda b, |a: a", "variable a"},
        {u"def |f(a): pass", "def f(a)"},
        {u"class |A: pass", "class A"},
        {u"|x = 1", "variable x"},
        {u"x = 'a'\nfor |x in x: pass", "variable x"},
        {u"class A: pass\nA.b = 1\nA.|b", "A.b"},
        {u"x = 1\n|x", "variable x"},
        {u"x = None\n|x", "variable x"},
        {u"class A:\n  b = 1\nA.|b", "A.b"},
        {u"class A:\n  @property\n  def b(self):\n    '''One.'''\n    return 1\nA().|b", "A.b\nOne."},
        {u"|None", "constant None\n[builtins]/builtins"},
        {u"import sys\n|sys", "sys\n[builtins]/sys"},
        {u"|unknown", ""},
    };
    for (const auto& each : cases) {
        ProjectText text{std::u16string(each.code)};
        auto set = text.Resolve(PythonContextKind::Self);
        std::u16string markup = set->Results().empty() ? u""
                                                       : ResultContent(set, set->Results()[0], editor::TipMarkup(nullptr),
                                                                       PythonDocstringDisplayMode::Summary, false)
                                                             .Markup();
        std::u16string plain = HtmlContentProvider::GetPlainText(markup);
        EXPECT_EQ(base::ToUtf8(base::Trim(plain)), each.text) << base::ToUtf8(each.code);
    }
}

}  // namespace
}  // namespace veltramond::languages::python
