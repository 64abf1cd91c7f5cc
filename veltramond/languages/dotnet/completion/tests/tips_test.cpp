/*
 * Checks the texts of two popups: the parameter info that opens while arguments are typed, and the
 * tip that says what a name is. Signature() and Tip() turn the markup of either into one plain
 * string, or "closed" when there is none, so that the tests can compare it with tables of C# and
 * VB cases. For Signature() the keys must have been typed before, as it reads the session that is
 * open; Tip() asks for its own at the caret.
 */
#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/editor/popups/parameter_info_session.h"
#include "veltramond/editor/popups/quick_info_session.h"
#include "veltramond/languages/dotnet/completion/quick_info_provider.h"
#include "veltramond/languages/dotnet/completion/result_content.h"
#include "veltramond/languages/dotnet/completion/tests/code_editor.h"

#include <gtest/gtest.h>

namespace veltramond::languages::dotnet {
namespace {

using editor::HtmlContentProvider;

/// What the open signature says, with the current parameter in braces.
std::string Signature(CodeEditor& editor) {
    auto session = base::As<editor::ParameterInfoSession>(
        editor.corvanta->Vessimar().Sessions().Find(editor::VessimarSessionTypes::ParameterInfo));
    if (!session) return "closed";
    std::u16string markup = base::As<ResultContent>(session->Selection()->ContentProvider())->Markup();
    // The bold tags mark the current parameter and would be lost in the plain text, so they become
    // braces first. A signature without a current parameter has no such tags and stays as it is.
    for (std::u16string_view tag : {u"<b>", u"</b>"}) {
        size_t place = markup.find(tag);
        if (place != markup.npos) markup.replace(place, tag.size(), tag == u"<b>" ? u"{" : u"}");
    }
    std::u16string text = HtmlContentProvider::GetPlainText(markup);
    // The first line is the signature; anything below it is cut off.
    return base::ToUtf8(base::Trim(std::u16string_view(text).substr(0, text.find(u'\n'))));
}

/// What the tip at the caret says.
std::string Tip(CodeEditor& editor) {
    auto provider = editor.Document().Language()->GetService<editor::IQuickInfoProvider>();
    base::Value context = provider->GetContext(editor.View(), editor.Selection().EndOffset());
    // There are two ways to be closed: the place has no context, as in a comment, or the provider
    // turns the request down.
    if (context.IsNull() || !provider->RequestSession(editor.View(), context, false)) return "closed";
    auto place = context.TryGet<NamedPlace>()->word;
    bool isVB = editor.Document().Language()->Key() == u"Visual Basic";
    const CompletionTable& table = isVB ? VBCompletion : CSharpCompletion;
    // The content is built again from the word that the context names, with the table of the
    // language, rather than read from the open popup.
    auto found = FindNamed({place.Snapshot(), place.StartOffset()}, table);
    auto resolved = base::Make<ResolvedPlace>(editor.View(), table, *found);
    std::u16string markup = ResultContent(resolved, resolved->Results().front()).Markup();
    // Checked for every tip: the markup has to name the font of the view.
    EXPECT_NE(markup.find(u"font-family: " + editor.View().DefaultFont().family.source), markup.npos);
    return base::ToUtf8(base::Trim(HtmlContentProvider::GetPlainText(markup)));
}

TEST(DotNetParameters, FollowTheArguments) {
    // The cases go into the body of T, which offers `x` for the indexer and F, P and A for calls.
    const std::u16string_view Class =
        u"using System.Linq; class A { public A(int size) { } public int F(int a, ref string b) => 0;\n"
        u"  public static void P(string a, params int[] rest) { } public int this[int index] => 0; void T(A x, int[] l) {\n";
    // The braces show which parameter the next argument belongs to. A `params` array keeps them
    // for all further arguments, so the fourth argument of P is still `rest`, while a third one
    // for F, which takes two, has none. `b: ` names its parameter and moves them to the second.
    // The comma in `{ 1,` belongs to no call and opens nothing.
    struct {
        std::u16string_view before, typed;
        std::string_view signature;
    } cases[] = {
        {u"F|", u"(", "int A.F({int a}, ref string b)"},
        {u"F(1|", u",", "int A.F(int a, {ref string b})"},
        {u"F(1, s|", u",", "int A.F(int a, ref string b)"},
        {u"P(\"\", 1, 2|", u",", "void A.P(string a, {params int[] rest})"},
        {u"F|", u"(b: ", "int A.F(int a, {ref string b})"},
        {u"var s = $\"{F|", u"(", "int A.F({int a}, ref string b)"},
        {u"var s = $\"{F(1|", u",", "int A.F(int a, {ref string b})"},
        {u"new A|", u"(", "A({int size})"},
        {u"x|", u"[", "int A.this[{int index}] { get; }"},
        {u"// F|", u"(", "closed"},
        {u"\"F|\"", u"(", "closed"},
        {u"int[] m = { 1|", u",", "closed"},
    };
    for (const auto& each : cases) {
        CodeEditor editor(std::u16string(Class) + std::u16string(each.before) + u"\n} }");
        editor.Type(each.typed);
        EXPECT_EQ(Signature(editor), each.signature) << base::ToUtf8(each.before);
    }
    CodeEditor editor(std::u16string(Class) + u"|\n} }");
    // The inner call is the one shown, as the caret stands in its second argument.
    editor.Type(u"F(F(1, ");
    EXPECT_EQ(Signature(editor), "int A.F(int a, {ref string b})");
    // Seven characters were typed, so five steps to the left leave the caret behind the outer
    // `F(`: the outer call is shown with its first parameter. Home goes in front of both calls and
    // closes the popup.
    for (int i = 0; i < 5; ++i) editor.host.PressKey(platform::VirtualKey::Left);
    EXPECT_EQ(Signature(editor), "int A.F({int a}, ref string b)");
    editor.host.PressKey(platform::VirtualKey::Home);
    EXPECT_EQ(Signature(editor), "closed");

    CodeEditor vb(u"Class A\nFunction F(a As Integer, ParamArray b As String()) As Integer\nF(1|\nEnd Function\nEnd Class",
                  MakeVBLanguage());
    vb.Type(u",");
    EXPECT_EQ(Signature(vb), "Function A.F(a As Integer, {ParamArray b As String()}) As Integer");
}

TEST(DotNetTips, SayWhatANameIs) {
    // The caret stands right before the name in question. On `var` the tip tells the type it
    // stands for, and on the variable its name with that type. A number shows its type and value
    // in both notations: 42 is 0x0000002A, with eight digits for the 32 bits of an Int32. An
    // extension method is shown as it is called, with the type arguments filled in and the first
    // parameter moved in front as the receiver. A property without a getter is shown without
    // accessors.
    struct {
        std::u16string_view code;
        std::string_view text;
    } cases[] = {
        {u"/// <summary>Sells  <see cref=\"T:N.List`1\"/>.\n/// <code>a\n///   b</code></summary>\nclass |A { }",
         "class A\nSells N.List<T>.\na\n  b"},
        {u"/// if a < b\nclass |A { }", "class A\nif a < b"},
        {u"class A { int |x = 1; }", "int A.x"},
        {u"class A { void F() { var |a = \"\"; } }", "variable  string a"},
        {u"class A { void F() { |var a = \"\"; } }", "class System.String"},
        {u"class A { void F() { dynamic |a = 1; } }", "variable  dynamic a"},
        {u"class A { int |F() => 1; }", "int A.F()"},
        {u"class A { int |P { get; } }", "int A.P { get; }"},
        {u"class A { int x; int F() => |x; }", "int A.x"},
        {u"class A { int |P { set { } } }", "int A.P"},
        {u"class A { const long |x = 1; }", "const long A.x"},
        {u"class A { int P { get; } int F() => |P; }", "int A.P { get; }"},
        {u"class A { void F(int? a) { |a = 1; } }", "parameter  int? a"},
        {u"class A { void F() { var a = new int[2][,]; |a = null; } }", "variable  int[][,] a"},
        {u"class A { void F() { (int x, string y) a; |a = 1; } }", "variable  (int x, string y) a"},
        {u"class A { void F() { var |a = (1, s: \"x\"); } }", "variable  (int, string s) a"},
        {u"class A { void F() { var a = |42; } }", "struct System.Int32 = 42 (0x0000002A)"},
        {u"class A { void F() { var a = |0xFFFF_FFFFu; } }", "struct System.UInt32 = 4,294,967,295 (0xFFFFFFFF)"},
        {u"namespace B.C { class D { } } class A { |B.C.D x; }", "namespace B"},
        {u"class A<T> { |T x; }", "T in A<T>"},
        {u"using System.Linq; class A { int P; void F(A[] l) { l.|Where(o => o.P > 3).ToList(); } }",
         "extension  IEnumerable<A> Enumerable.Where<A>(Func<A, bool> predicate)"},
        {u"using System.Linq; class A { int P; void F(A[] l) { l.Where(o => o.P > 3).|Select(o => o.P); } }",
         "extension  IEnumerable<int> Enumerable.Select<A, int>(Func<A, int> selector)"},
        {u"class A { void F() { foreach (var (k, |v) in new System.Collections.Generic.Dictionary<string, int>()) { } } }",
         "variable  int v"},
        {u"class A { int F(int a) => 1; string G() => $\"{|F(1)}\"; }", "int A.F(int a)"},
        {u"class A { void F(System.Func<int> a) { |a(); } }", "parameter  System.Func<int> a"},
        {u"class A { public |A() { } }", "class A"},
        {u"delegate void |D<T>(T a);", "delegate D<T>"},
        {u"class A { } // |A", "closed"},
    };
    for (const auto& each : cases) {
        CodeEditor editor(each.code);
        EXPECT_EQ(Tip(editor), each.text) << base::ToUtf8(each.code);
    }
    // `x(0)` looks like a call but is an index, and the tip on `x` tells about the array and not
    // the element. `&HFFS` is a Short by its suffix, so its 16 bits give four digits, 00FF. `.P`
    // in an initializer must lead to the property of the new object.
    struct {
        std::u16string_view code;
        std::string_view text;
    } vbCases[] = {
        {u"Class A\nReadOnly Property P As Integer\nSub F()\nDim x = |P\nEnd Sub\nEnd Class",
         "ReadOnly Property A.P As Integer"},
        {u"Imports System.Collections.Generic\nClass A\nSub F(x As List(Of String))\n|x = Nothing\nEnd Sub\nEnd Class",
         "parameter  x As System.Collections.Generic.List(Of String)"},
        {u"Class A\nConst |C As Integer = 1\nEnd Class", "Constant A.C As Integer"},
        {u"Class A\nProperty P As A\nSub F()\nDim x = New A With {.|P = Nothing}\nEnd Sub\nEnd Class", "Property A.P As A"},
        {u"Module |M\nEnd Module", "Module M"},
        {u"Class A\nSub F(x As Integer())\n|x(0) = 1\nEnd Sub\nEnd Class", "parameter  x As Integer()"},
        {u"Class A\nProperty |P() As Integer\nEnd Class", "Property A.P As Integer"},
        {u"Class A\nSub F()\nDim x = |&HFFS\nEnd Sub\nEnd Class", "Structure System.Int16 = 255 (&H00FF)"},
    };
    for (const auto& each : vbCases) {
        CodeEditor editor(each.code, MakeVBLanguage());
        EXPECT_EQ(Tip(editor), each.text) << base::ToUtf8(each.code);
    }
}

}  // namespace
}  // namespace veltramond::languages::dotnet
