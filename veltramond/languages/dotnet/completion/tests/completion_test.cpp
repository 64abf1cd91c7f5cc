/*
 * Types into an editor as a user would and checks which completion list opens and what text is
 * left. A case is code with a `|` at the caret; InMethod or InSub puts it in a small C# or VB
 * class, and a CodeEditor takes the result. Tests then type keys or call Ask(), and read
 * Completion(), FindItem() or Code(), which marks the caret with `|` again. ExpectMembers and
 * ExpectTyped run whole tables this way, with a new editor and language for each case.
 */
#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/languages/dotnet/completion/result_content.h"
#include "veltramond/languages/dotnet/completion/snippet_provider.h"
#include "veltramond/languages/dotnet/completion/tests/code_editor.h"
#include "veltramond/text/model/example_text_provider.h"
#include "veltramond/text/parsing/parse_request.h"
#include "veltramond/text/parsing/parse_request_dispatcher.h"

#include <gtest/gtest.h>

namespace veltramond::languages::dotnet {
namespace {

/// Code in a method of a class that has a text, a number and a list.
std::u16string InMethod(std::u16string_view code) {
    // A case may leave the body of Test: `}\nvoid More(int a, |) {` closes it and opens a method
    // that the braces added here then end. Save is an instance method and Find a static one, so a
    // dot behind a value and one behind the type must give different lists.
    return u"using System; using System.Linq; using System.Collections.Generic;\n"
           u"class Order { public string Name = \"\"; public int Total { get; set; } public int TotalWeight;\n"
           u"  public void Save() { } public static Order Find(int id) => null; List<Order> all;\n"
           u"  void Test(Order other) {\n" +
           std::u16string(code) + u"\n  }\n}\n";
}
std::u16string InSub(std::u16string_view code) {
    // A case that begins with `End Sub` leaves Test, and the End Sub added here then closes what
    // the case opened, such as `Sub New()`. Error is a VB keyword: it needs brackets where it
    // stands alone, but not behind a dot.
    return u"Imports System\nImports System.Linq\nImports System.Collections.Generic\n"
           u"Class Order\n  Public Name As String\n  Public Property Total As Integer\n  Public [Error] As Integer\n"
           u"  Public Sub Save()\n  End Sub\n  Private all As List(Of Order)\n"
           u"  Sub Test(other As Order)\n" +
           std::u16string(code) + u"\n  End Sub\nEnd Class\n";
}

struct DotCase {
    std::u16string_view before;
    /// One that must be there; empty when no list opens.
    std::u16string_view expected;
    // One that must not be there. When this is empty, FindItem is asked all the same and has to
    // find nothing.
    std::u16string_view unexpected;
};

// Wrapper and language come as functions, so that a case gets a language of its own. Documents
// with the same language belong to one project and would see each other's classes, as
// KnowsTheOtherFilesOfAProject relies on.
void ExpectMembers(std::span<const DotCase> cases, std::u16string (*wrap)(std::u16string_view),
                   base::Ref<text::SyntaxLanguage> (*makeLanguage)()) {
    for (const auto& each : cases) {
        CodeEditor editor(wrap(each.before), makeLanguage());
        editor.Type(u".");
        std::string place = base::ToUtf8(each.before);
        // An empty `expected` turns the check round: for `// other|` the right side is false, and
        // a list that opens fails the test.
        EXPECT_EQ(editor.Completion() != nullptr, !each.expected.empty()) << place;
        EXPECT_TRUE(each.expected.empty() || editor.FindItem(each.expected)) << place;
        EXPECT_FALSE(editor.FindItem(each.unexpected)) << place;
    }
}

TEST(DotNetCompletion, ListsMembersBehindADotInCSharp) {
    // `other` is a value and lists Save but not the static Find; `Order` is the type and lists
    // them the other way round. The hole in `$"{other|}"` is code, while the text of a string, a
    // comment and the number 1 must open nothing.
    constexpr DotCase Cases[] = {
        {u"other|", u"Save", u"Find"},
        {u"other|;", u"Total", u"while"},
        {u"Order|", u"Find", u"Save"},
        {u"other.Name|", u"Length", u""},
        {u"other?|", u"Save", u""},
        {u"var o = new Order(); o|", u"Save", u""},
        {u"string.Format($\"{other|}\");", u"Save", u""},
        {u"all.Where(o => o|)", u"Save", u""},
        {u"all|", u"Where<>", u""},
        {u"all[0]|", u"Save", u""},
        {u"System|", u"Console", u""},
        {u"\"text\"|", u"Length", u""},
        {u"// other|", u"", u""},
        {u"\"other|\"", u"", u""},
        {u"$\"other|\"", u"", u""},
        {u"1|", u"", u""},
        {u"unknown|", u"", u""},
    };
    ExpectMembers(Cases, InMethod, MakeCSharpLanguage);
}

TEST(DotNetCompletion, ListsMembersBehindADotInVB) {
    // A dot at the start of a line inside With means a member of `other`. New is listed behind Me
    // and MyBase in a constructor, so two cases end Test and open Sub New first; the same `Me|` in
    // an ordinary Sub must not list it.
    constexpr DotCase Cases[] = {
        {u"other|", u"Save", u""},
        {u"Dim o = New Order() : o|", u"Save", u""},
        {u"Dim x = $\"{other|}\"", u"Save", u""},
        {u"Dim x = all|", u"Where(Of ...)", u""},
        {u"With other\n|\nEnd With", u"Save", u"While"},
        {u"all.Where(Function(o) o|)", u"Save", u""},
        {u"End Sub\nSub New()\nMyBase|", u"New", u""},
        {u"End Sub\nSub New()\nMe|", u"New", u""},
        {u"Me|", u"Save", u"New"},
        {u"' other|", u"", u""},
        {u"Dim x = \"other|\"", u"", u""},
        {u"unknown|", u"", u""},
    };
    ExpectMembers(Cases, InSub, MakeVBLanguage);
}

TEST(DotNetCompletion, OpensAtTheFirstLetterOfAKnownName) {
    // `opens` says whether a letter at the caret starts a name that exists already. The sign
    // before it does not decide that: `>` ends type arguments in `List<Order> |`, where a new name
    // follows, but compares in `return 1 > |`. In the same way `?` differs between `int? |` and
    // `return a ? |`.
    struct {
        std::u16string_view before;
        bool opens;
    } cases[] = {
        {u"return |", true},
        {u"|", true},
        {u"Save(|)", true},
        {u"var x = |", true},
        {u"int |", false},
        {u"var |", false},
        {u"// a |", false},
        {u"\"a |\"", false},
        {u"Save(a, |", true},
        {u"int a, |", false},
        {u"List<|", true},
        {u"x => |", true},
        {u"new Dictionary<int, |", true},
        {u"List<Order> |", false},
        {u"return 1 > |", true},
        {u"return all is not |", true},
        {u"return a ? |", true},
        {u"int? |", false},
        {u"} async |", true},
        {u"} class B : Order, |", true},
    };
    for (const auto& each : cases) {
        CodeEditor editor(InMethod(each.before));
        editor.Type(u"o");
        EXPECT_EQ(editor.Completion() != nullptr, each.opens) << base::ToUtf8(each.before);
    }
    CodeEditor between(InMethod(u"other.|.Length"));
    between.Type(u"n");
    EXPECT_TRUE(between.FindItem(u"Name"));
    CodeEditor field(u"class A { int _count; void F() { return | } }");
    field.Type(u"_");
    EXPECT_TRUE(field.FindItem(u"_count"));
    // `_c_` no longer fits `_count`, yet the session is still there; it just reports that it has
    // nothing to offer.
    field.Type(u"c_");
    EXPECT_FALSE(field.Completion()->HasSomethingToOffer());
    // A member of an enum is a new name, so a letter must bring up no list here.
    CodeEditor colors(u"enum Color {\n  |\n}"), vbColors(u"Enum Color\n  |\nEnd Enum", MakeVBLanguage());
    for (auto* editor : {&colors, &vbColors}) {
        editor->Type(u"R");
        EXPECT_FALSE(editor->Completion());
    }
}

TEST(DotNetCompletion, LeavesNewNamesAndNumbersAsTheyAreTyped) {
    // A text and the keys typed in it. The keys would fit known names: `times` is the start of
    // TimeSpan when case is ignored, and the `HA` in the number `&HA` is that of HashSet. Enter
    // must end the line and take neither.
    constexpr std::u16string_view Cases[][2] = {
        {u"Imports System\nEnum Sign\n  |\nEnd Enum", u"<Description(\"*\")> times\n"},
        {u"Imports System\nEnum Sign\n  <Obsolete, Description(\"*\")>\n  |\nEnd Enum", u"times\n"},
        {u"Imports System\nClass A\n  Sub B(<Out> |\nEnd Class", u"times\n"},
        {u"Imports System.Collections.Generic\nClass A\n  Sub B()\n    Dim c = |\n  End Sub\nEnd Class", u"&HA\n"},
    };
    for (auto [text, keys] : Cases) {
        CodeEditor editor(text, MakeVBLanguage());
        std::string typed = editor.Code();
        // The expected text is what stood before the caret, then the keys unchanged. It is
        // compared as a start, since the rest of the code follows it.
        typed = typed.substr(0, typed.find('|')) + base::ToUtf8(keys);
        editor.Type(keys);
        EXPECT_TRUE(editor.Code().starts_with(typed)) << editor.Code();
    }
}

TEST(DotNetCompletion, OffersWhatCanBeNamedWithoutItsType) {
    // `using static` lets Range be called by its name alone, but not the extension methods of the
    // class: Select needs a value and a dot before it.
    CodeEditor csharp(u"using System; using static System.Linq.Enumerable;\nclass A { void F() { | } }");
    csharp.Ask();
    EXPECT_TRUE(csharp.FindItem(u"Range") && !csharp.FindItem(u"Select<>"));
    CodeEditor vb(InSub(u"Dim x = From item In all Where | Select item"), MakeVBLanguage());
    vb.Ask();
    EXPECT_TRUE(vb.FindItem(u"item"));
}

TEST(DotNetCompletion, OffersTheWordsOfTheLanguage) {
    CodeEditor csharp(InMethod(u"|"));
    csharp.Ask();
    for (auto word : {u"async", u"await", u"nameof", u"record", u"required", u"var", u"int", u"while", u"other", u"Total"})
        EXPECT_TRUE(csharp.FindItem(word)) << base::ToUtf8(word);
    EXPECT_EQ(csharp.Completion()->Filters().Count(), 5);
    CodeEditor vb(InSub(u"|"), MakeVBLanguage());
    vb.Ask();
    for (auto word : {u"Async", u"Await", u"NameOf", u"Integer", u"While", u"other", u"Total"})
        EXPECT_TRUE(vb.FindItem(word)) << base::ToUtf8(word);
    ASSERT_TRUE(vb.FindItem(u"Save"));
    CodeEditor type(InMethod(u"var x = new |"));
    type.Ask();
    EXPECT_TRUE(type.FindItem(u"Order"));
    EXPECT_FALSE(type.FindItem(u"while"));
    // ObsoleteAttribute is found by its short name. Console is in the same namespace but is no
    // attribute.
    CodeEditor attribute(u"using System;\n[|]\nclass A { }");
    attribute.Ask();
    EXPECT_TRUE(attribute.FindItem(u"Obsolete"));
    EXPECT_FALSE(attribute.FindItem(u"Console"));
}

TEST(DotNetCompletion, KnowsTheOtherFilesOfAProject) {
    // `designed` and `other` hold the declarations that `code` uses. Show must be found in one
    // part of a partial class, through an alias that a `global using` in another file declares,
    // and in VB when just one of two parts says Partial.
    struct {
        base::Ref<text::SyntaxLanguage> (*makeLanguage)();
        std::u16string_view designed, other, code;
    } cases[] = {
        {MakeCSharpLanguage, u"partial class Form { public void Show() { } }", u"partial class Form { public Form() { } }",
         u"class A { void B() { var f = new Form(); f| } }"},
        {MakeCSharpLanguage, u"global using Window = N.Form;", u"namespace N { class Form { public void Show() { } } }",
         u"class A { void B(Window f) { f| } }"},
        {MakeVBLanguage, u"Partial Class Form\nPublic Sub Show()\nEnd Sub\nEnd Class",
         u"Class Form\nSub New()\nEnd Sub\nEnd Class", u"Class A\nSub B()\nDim f As New Form\nf|\nEnd Sub\nEnd Class"},
    };
    for (const auto& each : cases) {
        // One language for all documents of a case is what puts them in one project.
        auto language = each.makeLanguage();
        // Keeps both documents alive through the checks, as their files leave the project with
        // them.
        std::vector<base::Ref<editor::EditorDocument>> files;
        for (std::u16string_view text : {each.designed, each.other}) {
            files.push_back(base::Make<editor::EditorDocument>());
            files.back()->SetFileName(files.size() == 1 ? u"designed" : u"other");
            files.back()->SetLanguage(language);
            files.back()->SetText(text);
        }
        CodeEditor editor(each.code, language);
        editor.Type(u".");
        EXPECT_TRUE(editor.FindItem(u"Show")) << base::ToUtf8(each.code);
    }
}

TEST(DotNetCompletion, OffersOnlyWhatCanStandThere) {
    // This code goes straight into Class C, so the cases bring their own Sub. Behind Handles, `a.`
    // and `Me.` must lead to the event Saved but not to ToString, which is a member of every
    // object. `End F` has to be read as one phrase that ends in Function.
    struct {
        std::u16string_view code, typed, expected, unexpected;
    } cases[] = {
        {u"Public Event Saved()\nWithEvents a As C\nSub B() Handles |\nEnd Sub", u"a.", u"Saved", u"ToString"},
        {u"Public Event Saved()\nSub B() Handles |\nEnd Sub", u"Me.", u"Saved", u"ToString"},
        {u"Sub B(items As Integer())\nDim x = From item In items Where |\nEnd Sub", u"i", u"item", u""},
        {u"Sub B()\n|\nEnd Sub", u"End F", u"Function", u"C"},
    };
    for (const auto& each : cases) {
        CodeEditor editor(u"Class C\n" + std::u16string(each.code) + u"\nEnd Class", MakeVBLanguage());
        editor.Type(each.typed);
        EXPECT_TRUE(editor.FindItem(each.expected)) << base::ToUtf8(each.code);
        EXPECT_FALSE(editor.FindItem(each.unexpected)) << base::ToUtf8(each.code);
    }
}

// Keys typed at the caret and a piece of the code that must come out. Tab takes the selected item,
// or goes into the text if there is none to take.
struct TypingCase {
    std::u16string_view before, typed;
    std::string_view after;
};

// Looks for `after` anywhere in the code, the wrapper included, so a piece must be one that the
// wrapper does not hold by itself. A `|` in it also fixes where the caret ends up.
void ExpectTyped(std::span<const TypingCase> cases, std::u16string (*wrap)(std::u16string_view),
                 base::Ref<text::SyntaxLanguage> (*makeLanguage)()) {
    for (const auto& each : cases) {
        CodeEditor editor(wrap(each.before), makeLanguage());
        editor.Type(each.typed);
        EXPECT_NE(editor.Code().find(each.after), std::string::npos)
            << base::ToUtf8(each.before) << " + " << base::ToUtf8(each.typed) << "\n"
            << editor.Code();
    }
}

TEST(DotNetCompletion, TakesOnlyWhatIsMeant) {
    // A space takes nothing: `.Tot ` stays as it is, while `.TotalW\t` becomes TotalWeight. In the
    // interpolated string `{{` is a brace of the text and the third `{` opens a hole, so
    // `oth\t.n\t` gives other.Name; behind the next `{{` no hole is open, and `o.n` keeps its Tab.
    constexpr TypingCase CSharpCases[] = {
        {u"other|", u".Total = 1", "other.Total = 1|"},
        {u"other|", u".TotalW\t", "other.TotalWeight|"},
        {u"other|", u".Tot ", "other.Tot |"},
        {u"all.Where(|", u"n => n", "Where(n => n|"},
        {u"all.Where(|", u"t, ", "Where(t, |"},
        {u"return |", u"oth\t;", "return other;|"},
        {u"return |", u"other\n", "return other\n"},
        // The closing brace comes last.
        {u"return |;", u"$\"{{{oth\t.n\t} {{o.n\t", "return $\"{{{other.Name} {{o.n\t|"},
        {u"int name = 1;\nreturn |", u"na\t;", "return name;|"},
        {u"int index = 1;\nreturn |", u"int\t.", "return int.|"},
        {u"x = new Lis|", u"", "new Lis|"},
        {u"var o = new Order { Name = \"\", |}", u"T\t", "Total|}"},
        // Own members and common words come first.
        {u"return |", u"To\t", "return Total|"},
        {u"|", u"st\t", "string|"},
        {u"int index = 1;\nvar l = new List<|", u"i\t", "List<int|"},
        {u"}\n|\nvoid More() {", u"st\t", "\nstatic|"},
        {u"}\nvoid More(int a, |) {", u"st\t", "a, string|"},
        {u"}\nint index;\nvoid More(|) {", u"i\t", "More(int|"},
        // Some words ask for others.
        {u"int name = 1;\nthrow |", u"n\t", "throw new|"},
        // A variable is not there before it has its value.
        {u"var oak = |;", u"o\t", "oak = other|"},
        {u"|", u"tr\t", "try|"},
        {u"all|", u".C\t", "all.Count|"},
        {u"int count = all|", u".S\t", "all.Sum|"},
        {u"throw new |", u"A\t", "new ArgumentException|"},
        {u"}\nevent |", u"E\t", "event EventHandler|"},
    };
    ExpectTyped(CSharpCases, InMethod, MakeCSharpLanguage);
    // Here the code stands outside of any class. Form is the start of FormatException, so the last
    // two cases differ in the key alone: Enter leaves what was typed, Tab takes the exception.
    constexpr TypingCase FileCases[] = {
        {u"|", u"na\t", "\nnamespace|"},
        {u"public |", u"i\t", "public interface|"},
        // A base type may still have to be written: Enter ends the line.
        {u"class B : |", u"Form\n", "class B : Form\n"},
        {u"class B : |", u"Form\t", "class B : FormatException|"},
    };
    // The lambda captures nothing, so it converts to the function pointer that `wrap` is.
    ExpectTyped(
        FileCases, [](auto code) { return u"using System;\n" + std::u16string(code); }, MakeCSharpLanguage);
    // VB ignores case, so `OTHER.save(` is recognized and gets the declared spelling. In `With
    // {|}` a member brings its own dot. What follows the colon in `{other:N` is a format, so Tab
    // takes nothing there. The last two cases write new names, and `al` must stay although the
    // member `all` fits it.
    constexpr TypingCase VBCases[] = {
        {u"|", u"OTHER.save(", "other.Save("},
        {u"Return |", u"err\t", "Return [Error]|"},
        {u"Return |", u"$\"{oth\t.n\t", "Return $\"{other.Name|"},
        {u"other|", u".err\t", "other.Error|"},
        {u"Dim o = New Order With {|}", u"N\t", "{.Name|}"},
        {u"Dim x As |", u"Str\t", "As String|"},
        {u"|", u"Con\t", "Console|"},
        {u"|", u"other.Name.L\t", "Length|"},
        {u"End Sub\n|\nSub More()", u"Pr\t Ov\t F\t", "Private Overrides Function|"},
        {u"End Sub\n|\nSub More()", u"Public Pr\t", "Public Property|"},
        {u"Try\n|", u"End T\t", "End Try|"},
        {u"If other Is |", u"No\t", "Is Nothing|"},
        {u"If other Is Nothing Then |", u"Th\t", "Then Throw|"},
        {u"End Sub\nReadOnly |", u"P\t", "ReadOnly Property|"},
        {u"Dim x = $\"{other|\"", u":N\t", "{other:N\t|"},
        // Nobody knows such a namespace by its first letters.
        {u"Dim x As |", u"Collect\n", "As Collect\n"},
        {u"End Sub\nEnd Class\n|\nClass C", u"Inherits Form\n", "Inherits Form\n"},
        {u"End Sub\nEnd Class\n|\nClass C\nSub D()", u"<Ser\t", "<Serializable|"},
        {u"End Sub\nEnd Class\n|\nClass C\nSub D()", u"<Obsolete, Ser\t", "<Obsolete, Serializable|"},
        // New names
        {u"End Sub\nPrivate |", u"al\t", "Private al\t|"},
        {u"End Sub\nSub More(|", u"al\t", "More(al\t|"},
    };
    ExpectTyped(VBCases, InSub, MakeVBLanguage);
}

/// Whoever types every letter gets what he has typed, whatever the lists offer meanwhile.
TEST(DotNetCompletion, ChangesNothingThatIsTypedToItsEnd) {
    constexpr std::u16string_view Form =
        u"using System;\nusing System.Windows.Forms;\nnamespace Shop\n{\npublic partial class OrderForm : Form\n{\n"
        u"private Button saveButton;\npublic OrderForm()\n{\nInitializeComponent();\nsaveButton.Click += (s, e) => "
        u"Save();\n}\n"
        u"async void Save()\n{\nvar open = from o in orders\nwhere o.Total > 10 && o is not null\norderby o.Name "
        u"descending\n"
        u"select new { o.Name, Sum = o.Total };\nthis.Text = $\"{open.Count():N0} orders\";\nswitch (state)\n{\ncase "
        u"State.Open:\n"
        u"break;\n}\n}\n";
    // The string over several lines and the XML hold words such as `not`, `and` and `or` in small
    // letters. Completed as VB keywords they would get a capital, which the comparison below would
    // show.
    constexpr std::u16string_view VBForm =
        u"Imports System.Windows.Forms\nPublic Class OrderForm\nInherits Form\nImplements IOrder, IDisposable\n"
        u"Private WithEvents saveButton As Button\nPrivate Sub Save(sender As Object, e As EventArgs) Handles "
        u"saveButton.Click\n"
        u"Dim sql = \"select name\nfrom orders\nwhere not done and next = \"\"end\"\"\"\nDim mail = <mail>\n<to>to be or "
        u"not</to>\n</mail>\n"
        u"Dim names = From o In orders\nWhere o.Total > 10\nOrder By o.Name Descending\nSelect o.Name\n\n"
        u"For Each each In names\nlist.Items.Add(each)\nNext\nIf sender Is Nothing Then Throw New Exception\nEnd Sub\nEnd "
        u"Class\n";
    auto type = [&](const base::Ref<text::SyntaxLanguage>& language) {
        std::u16string code = language->GetService<text::IExampleTextProvider>()->ExampleText();
        code += language->Key() == u"C#" ? Form : VBForm;
        // A Tab would take the selected item, and `\n` alone is enough for Enter.
        std::erase_if(code, [](char16_t unit) { return unit == u'\r' || unit == u'\t'; });
        CodeEditor editor(u"|", language);
        editor.Type(code);
        return editor.Code();
    };
    for (auto* makeLanguage : {&MakeCSharpLanguage, &MakeVBLanguage}) {
        auto silent = makeLanguage();
        // Without its provider the same editor gives the text to compare with. Whatever else
        // typing changes, such as indentation, happens in both runs, so a difference comes from
        // completion.
        silent->UnregisterService<editor::ICompletionProvider>();
        std::string code = type(silent);
        EXPECT_EQ(type(makeLanguage()), code);
        // What stands in texts and XML is no code.
        bool isVB = silent->Key() != u"C#";
        // The VB text must have kept both pieces letter by letter; the C# text does not contain
        // them.
        EXPECT_EQ(code.find("where not done and next = \"\"end\"\"\"") != std::string::npos, isVB);
        EXPECT_EQ(code.find("<to>to be or not</to>") != std::string::npos, isVB);
    }
}

/// Nobody waits for the parser of a long text, but what was typed in it is there.
TEST(DotNetCompletion, KnowsWhatWasJustTypedInALongText) {
    using text::parsing::AmbientParseRequestDispatcherProvider;
    // Installs a dispatcher for the time of this test, so that parsing runs beside the typing. It
    // is ambient, so the destructor has to take it away before other tests run, also when this one
    // ends early.
    struct Background {
        Background() {
            AmbientParseRequestDispatcherProvider::SetDispatcher(base::Make<text::parsing::ParseRequestDispatcher>());
        }
        ~Background() { AmbientParseRequestDispatcherProvider::SetDispatcher(nullptr); }
    } background;
    struct {
        std::u16string start, member, last, typed;
        base::Ref<text::SyntaxLanguage> language;
    } cases[] = {
        {u"class A {\n", u"int F(int a) {\n  int b = a * 2;\n  return b + 1;\n}\n", u"void Last(int first) {\n|\n}\n}",
         u"int total = 1;\nt", MakeCSharpLanguage()},
        {u"Class A\n", u"Function F(a As Integer) As Integer\n  Dim b = a * 2\n  Return b + 1\nEnd Function\n",
         u"Sub Last(first As Integer)\n|\nEnd Sub\nEnd Class", u"Dim total = 1\nt", MakeVBLanguage()},
    };
    for (const auto& each : cases) {
        // In C# the start has 10 characters and the member 50, so 2,200 copies bring the text to
        // 110,010.
        std::u16string code = each.start;
        while (code.size() < 110'000) code += each.member;
        CodeEditor editor(code + each.last, each.language);
        // The long text has to be parsed before the typing starts, so that F and Last are known
        // from its tree. Nothing waits after the typing: `total` must be found whether or not a
        // newer tree is ready.
        AmbientParseRequestDispatcherProvider::Dispatcher()->WaitForParse(
            text::parsing::ParseRequest::GetParseHashKey(editor.Document()), std::chrono::seconds(20));
        editor.Type(each.typed);
        for (auto name : {u"total", u"first", u"F"}) EXPECT_TRUE(editor.FindItem(name)) << base::ToUtf8(name);
        EXPECT_FALSE(editor.FindItem(u"b"));
    }
}

TEST(DotNetCompletion, OneUndoGivesBackWhatWasTyped) {
    CodeEditor editor(InMethod(u"return |;"));
    // Typing and completing are separate steps for Undo: one Undo takes back the change from `oth`
    // to `other` and leaves the three letters.
    editor.Type(u"oth\t");
    EXPECT_NE(editor.Code().find("return other|;"), std::string::npos);
    editor.View().ExecuteEditAction(*editor::EditorCommands::Undo());
    EXPECT_NE(editor.Code().find("return oth|;"), std::string::npos) << editor.Code();
}

TEST(DotNetCompletion, ExpandsSnippets) {
    auto folder = base::Make<editor::CodeSnippetFolder>(u"Loops");
    // The shortcut is what is typed, and `$end$` is where the caret stands after the expansion.
    auto snippet = base::Make<editor::CodeSnippet>();
    snippet->title = u"Loop";
    // `<` and `<b>` look like markup. The content must escape them, or the plain text checked
    // below would lose them.
    snippet->description = u"Runs while i < 3 <b>";
    snippet->shortcut = u"for";
    snippet->codeText = u"for (;;) $end$";
    folder->items.push_back(snippet);
    auto language = MakeCSharpLanguage();
    auto provider = base::Make<DotNetSnippetProvider>(CSharpCompletion);
    provider->SetRootFolder(folder);
    language->RegisterService<editor::ICodeSnippetProvider>(provider);

    CodeEditor editor(InMethod(u"|"), language);
    auto description = SnippetContent(snippet, editor.View().HighlightingStyleRegistry()).Markup();
    EXPECT_EQ(base::ToUtf8(editor::HtmlContentProvider::GetPlainText(description)), "snippet Loop\nRuns while i < 3 <b>");
    editor.Type(u"for\t");
    EXPECT_NE(editor.Code().find("\nfor (;;) |"), std::string::npos) << editor.Code();
    // It may be spelled like a word of the language.
    auto vb = MakeVBLanguage();
    snippet->shortcut = u"each";
    auto vbProvider = base::Make<DotNetSnippetProvider>(VBCompletion);
    vbProvider->SetRootFolder(folder);
    vb->RegisterService<editor::ICodeSnippetProvider>(vbProvider);
    CodeEditor sameWord(InSub(u"|"), vb);
    sameWord.Type(u"each\t");
    EXPECT_NE(sameWord.Code().find("for (;;) |"), std::string::npos) << sameWord.Code();
    // Both providers share this snippet, so the C# one has seen the change to `each` too. Without
    // `for` put back, nothing would fit in the comment and the last check would prove nothing.
    snippet->shortcut = u"for";
    CodeEditor comment(InMethod(u"// |"), language);
    comment.Type(u"for\t");
    EXPECT_EQ(comment.Code().find("(;;)"), std::string::npos);
}

}  // namespace
}  // namespace veltramond::languages::dotnet
