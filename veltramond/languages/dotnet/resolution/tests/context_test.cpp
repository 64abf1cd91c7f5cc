/*
 * Asks the context search what it finds at a caret in C# and Visual Basic snippets. Ask turns a
 * snippet with a "|" into a parsed document that belongs to a project, finds the context at that
 * offset through the table of the language, and resolves it. The tests wrap short snippets in a
 * class and a method, then compare the names offered, the kind of location, or the argument index
 * of the call around the caret. The kind passed to Ask decides which question is put: what fits
 * here, what stands here, or which call is open.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/csharp/csharp_language.h"
#include "veltramond/languages/dotnet/resolution/context_table.h"
#include "veltramond/languages/dotnet/types/project_assembly.h"
#include "veltramond/languages/dotnet/vb/vb_language.h"
#include "veltramond/text/model/code_document.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace veltramond::languages::dotnet {
namespace {

// Holds the context and its results next to the plain names, so a test can look at a location, an
// argument index or a result kind as well as at names.
struct Answer {
    std::optional<DotNetContext> context;
    base::Ref<const ResolverResultSet> results;
    // Names in the order of the results, converted to UTF-8. Tests that read names[0] depend on
    // that order.
    std::vector<std::string> names;

    // Compares whole names and minds case, for Visual Basic too: "Len" does not match "Length".
    bool Has(std::string_view name) const { return std::ranges::find(names, name) != names.end(); }
};

/// Asks at the caret, which is written as "|".
Answer Ask(std::u16string code, DotNetContextKind kind, const ContextTable& table = CSharpContexts) {
    // The table is recognised by its address, so the language follows from passing VBContexts
    // itself; a copy of that table would count as C#.
    bool isVB = &table == &VBContexts;
    auto language = isVB ? base::Ref<text::SyntaxLanguage>(base::Make<vb::VBSyntaxLanguage>())
                         : base::Make<csharp::CSharpSyntaxLanguage>();
    // The flag says whether names are case-sensitive, which they are in C# and not in Visual
    // Basic.
    auto project = base::Make<ProjectAssembly>(!isVB);
    // Find below is given only the snapshot, the offset, the kind and the table, so the project
    // travels as a service of the language.
    language->RegisterService<ProjectAssembly>(project);
    // The first "|" is the caret, so a snippet cannot have an or-operator in front of it. For
    // `s.|` the caret becomes 2 and the text `s.`. Without any mark, erase throws
    // std::out_of_range.
    size_t caret = code.find(u'|');
    code.erase(caret, 1);
    auto document = base::Make<text::CodeDocument>();
    document->SetLanguage(language);
    document->SetText(code);
    auto data = base::As<DotNetParseData>(document->ParseData());
    // Adds the tree of this same document to the project under the document's own key, so that
    // types declared in the snippet, such as C, can be found by name.
    project->AddSourceFile(document->ParseSourceKey(), static_cast<const CompilationUnit&>(*data->Ast()));
    Answer answer;
    // The offset was taken before the mark was erased and still holds, because only text from the
    // mark onwards moved.
    answer.context = DotNetContext::Find({document->CurrentSnapshot(), int32_t(caret)}, kind, table);
    answer.results = answer.context->Resolve();
    for (const ResolverResult& result : answer.results->Results()) answer.names.push_back(base::ToUtf8(result.name));
    return answer;
}

TEST(Context, ListsWhatFits) {
    struct Case {
        std::u16string_view code;
        // An empty text here means that no names at all may be offered, as within comments and
        // plain strings.
        std::string_view present;
        std::string_view absent;
    };
    // Many entries come in pairs that differ in one point. `new C().` offers Own and not Shared,
    // while `C.` does the reverse. After `new C { Own = 1, ` Own is no longer offered, since it is
    // already set, but Other is. `n?.` on an `int?` goes on with the int, so CompareTo fits and
    // HasValue does not. Text in `$"a|b"` offers nothing, but the hole in `$"a{|}b"` is ordinary
    // code. A local is offered only behind its declaration, so `later` is missing in front of it.
    static constexpr Case Cases[] = {
        {u"var s = \"\"; s.|", "Length", "IsNullOrEmpty"},
        {u"var s = \"\"; s.Len|", "Length", "IsNullOrEmpty"},
        {u"string.|", "IsNullOrEmpty", "Length"},
        {u"\"a\".Trim().|", "Length", "IsNullOrEmpty"},
        {u"new C().|", "Own", "Shared"},
        {u"object o = (object)(new C()).|", "Own", "Shared"},
        {u"if (l == null) { }\n((C)l).|", "Own", "Shared"},
        {u"new List<int> { 1 }.|", "Count", "Shared"},
        {u"List<int>.Enumerator e; e.|", "Current", "Shared"},
        {u"var l = new List<string>(); l[0].|", "Length", "Add"},
        {u"l.Where(x => x.|", "Length", "Add"},
        {u"l?.|", "Count", "Length"},
        {u"l\n  .Where(x => true)\n  .|", "Select", "Length"},
        {u"$\"{l}\".|", "Length", "Add"},
        {u"new { Name = 1 }.|", "Name", "Own"},
        {u"C.|", "Shared", "Own"},
        {u"this.|", "Own", "Shared"},
        {u"base.|", "ToString", "Own"},
        {u"(1 + 2).|", "CompareTo", "Own"},
        {u"System.|", "Collections", "Own"},
        {u"global::|", "System", "Own"},
        {u"int local = 1; |", "local", "later"},
        {u"| int later;", "Own", "later"},
        {u"|", "parameter", "Length"},
        {u"|", "Shared", "ToBeHidden"},
        {u"new |", "C", "Shared"},
        {u"new C { | }", "Own", "parameter"},
        {u"new C { Own = 1, | }", "Other", "Own"},
        {u"new C { Ow| }", "Own", "parameter"},
        {u"new List<int> { | }", "parameter", "Capacity"},
        {u"new C(1, |)", "parameter", "Length"},
        {u"if (this is { | }) ;", "Own", "parameter"},
        {u"if (l is { Count: 1, | }) ;", "Capacity", "parameter"},
        {u"// |", "", "C"},
        {u"var x = \"|\";", "", "C"},
        {u"var x = $\"a|b\";", "", "C"},
        {u"var x = $\"a{|}b\";", "parameter", "Length"},
        {u"int? n = 1; n?.|", "CompareTo", "HasValue"},
        {u"l!.|", "Count", "Own"},
        {u"l?[0]!.|", "Length", "Own"},
        {u"bool b = !(1 + 2).|", "CompareTo", "Own"},
        {u"new C { Inner = { | } }", "Own", "parameter"},
        {u"l.Count(x => x.|)", "Length", "Add"},
        {u"if (this is { Inner.| }) ;", "Other", "parameter"},
        {u"if (this is { Own: 1, Inner.Inner.| }) ;", "Other", "parameter"},
        {u"var q = from item in l\nwhere item.Length > 1\nselect |", "item", "Length"},
        {u"var q = from item in l\nwhere |\nselect item;", "item", "Length"},
        {u"var q = from item in l orderby | select item;", "item", "Length"},
        {u"var q = from item in l\ngroup |\nby item.Length;", "item", "Length"},
        {u"if (this is { Ow| }) ;", "Own", "parameter"},
        {u"switch (parameter) { case 1: int local = 1;\n|\n}", "local", "later"},
        {u"} void IDisposable.|", "Dispose", "ToString"},
        {u"$\"{|}\"", "parameter", "Length"},
    };
    for (const Case& test : Cases) {
        // The snippet stands inside M, with `parameter` and `l` in scope. The line break put
        // behind it keeps a snippet such as `// |` from swallowing the closing braces. A snippet
        // may also begin with `}` to leave M and write a member of C.
        std::u16string code =
            u"using System; using System.Linq; using System.Collections.Generic;\n"
            u"class C { public int Own { get; set; } public int Other; public static int Shared; public C Inner;\n"
            u"void M(int parameter, List<string> l) {\n";
        Answer answer = Ask(code + std::u16string(test.code) + u"\n} }", DotNetContextKind::SelfAndSiblings);
        EXPECT_TRUE(test.present.empty() ? answer.names.empty() : answer.Has(test.present)) << base::ToUtf8(test.code);
        // Checked for each entry, also where something is present, so a list that simply offers
        // everything fails.
        EXPECT_FALSE(answer.Has(test.absent)) << base::ToUtf8(test.code);
    }
}

TEST(Context, FindsTheLocation) {
    using Location = DotNetContextLocation;
    struct Case {
        std::u16string_view code;
        Location location;
    };
    // Small differences in the text in front of the caret matter here. `a >> ` can only go on with
    // an expression, while `a > ` gives None, as a single `>` may also close a list of type
    // arguments. The last four entries set the caret within a comment or literal and then just
    // outside it: `'|a'` is inside the character, `|'a'` is not.
    static constexpr Case Cases[] = {
        {u"new |", Location::ObjectCreationExpressionType},
        {u"new System.|", Location::ObjectCreationExpressionType},
        {u"typeof(|", Location::ReturnType},
        {u"default(|", Location::Type},
        {u"foreach (|", Location::LocalVariableType},
        {u"if (|", Location::ExpressionStart},
        {u"a >> |", Location::ExpressionStart},
        {u"a > |", Location::None},
        {u"x = |", Location::ExpressionStart},
        {u"x as |", Location::Type},
        {u"/* | */", Location::Comment},
        {u"/* */ |", Location::None},
        {u"'|a'", Location::LiteralCharacter},
        {u"|'a'", Location::None},
    };
    for (const Case& test : Cases) {
        std::u16string code = u"class C { void M() {\n" + std::u16string(test.code) + u"\n} }";
        EXPECT_EQ(Ask(code, DotNetContextKind::SelfAndSiblings).context->location, test.location) << base::ToUtf8(test.code);
    }
    // Using directives belong at the top of a file, so these two are asked without the class and
    // method around them.
    EXPECT_EQ(Ask(u"using |", DotNetContextKind::SelfAndSiblings).context->location, Location::UsingDirectiveNamespace);
    EXPECT_EQ(Ask(u"using A = |", DotNetContextKind::SelfAndSiblings).context->location,
              Location::UsingDirectiveAliasedNamespaceOrType);
}

TEST(Context, FindsTheCallAround) {
    struct Case {
        std::u16string_view code;
        // Position of the argument at the caret, counted from 0; -1 stands for a context without
        // an argument index.
        int32_t index;
        std::string_view first;
    };
    // Only commas of the innermost open call count. In `F(G(1, 2), |)` the comma inside G is
    // passed over, which gives 1, and the commas in `new[] { 1, 2 }` do not count for F either,
    // which gives 2. In `F(1, G(|` the answer is G with 0. A creation is named ".ctor" and an
    // indexer "Item". For `new(` the type comes from the variable being set. With the caret on the
    // name, as in `F|(1)`, no call is around it yet.
    static constexpr Case Cases[] = {
        {u"F(|", 0, "F"},
        {u"F(1, |", 1, "F"},
        {u"F(G(1, 2), |)", 1, "F"},
        {u"F(1, G(|", 0, "G"},
        {u"this.F(1, new[] { 1, 2 }, |", 2, "F"},
        {u"new C(1, |", 1, ".ctor"},
        {u"new List<int>(|", 0, ".ctor"},
        {u"list[|", 0, "Item"},
        {u"F<int>(|", 0, "F"},
        {u"C c = new(1, |", 1, ".ctor"},
        {u"C c; c = new(|);", 0, ".ctor"},
        {u"{ F|(1); }", -1, ""},
        {u"if (true) { |", -1, ""},
    };
    for (const Case& test : Cases) {
        // F has two overloads, so a call to it may give more than one result; both carry the same
        // name.
        std::u16string code =
            u"using System.Collections.Generic; class C { C(int a, int b) { } List<int> list; int F(int a) => 1;"
            u"int F<T>(T a, int b) => 1; int G(int a, int b) => 1; void M() {\n";
        Answer answer = Ask(code + std::u16string(test.code) + u"\n} }", DotNetContextKind::ContainingInvocation);
        EXPECT_EQ(answer.context->argumentIndex.value_or(-1), test.index) << base::ToUtf8(test.code);
        // Compares the first name only, and an empty text if there is none.
        EXPECT_EQ(answer.names.empty() ? "" : answer.names[0], test.first) << base::ToUtf8(test.code);
    }
}

TEST(Context, SaysWhatIsUnderThePointer) {
    struct Case {
        std::u16string_view code;
        std::string_view name;
    };
    // The caret may stand inside a name or right behind it, as in `F|(1)`. On `var` the answer is
    // the type worked out for the variable: Int32 from F(1), and Char from a foreach over a
    // string. On the C of `new C()` it is the constructor and not the class, and `this` gives the
    // class around it.
    static constexpr Case Cases[] = {
        {u"int x = 1; |x++;", "x"},
        {u"F(1).ToStr|ing();", "ToString"},
        {u"F|(1);", "F"},
        {u"new C|();", ".ctor"},
        {u"v|ar x = F(1);", "Int32"},
        {u"foreach (v|ar x in \"\") { }", "Char"},
        {u"i|nt x;", "Int32"},
        {u"System.Nulla|ble<int> x;", "Nullable"},
        {u"new C { Fi|eld = 1 };", "Field"},
        {u"if (this is { Fi|eld: 1 }) ;", "Field"},
        {u"if (this is C wh|ole) ;", "whole"},
        {u"void L(int nu|mber) { }", "number"},
        {u"th|is.F(1);", "C"},
    };
    for (const Case& test : Cases) {
        std::u16string code = u"[Obso|lete] class C { int Field; int F(int a) => 1; void M() {\n";
        // Ask takes the first "|" as the caret, which here would be the one in the attribute.
        // Removing it leaves the mark in the snippet as the only one.
        code.erase(code.find(u'|'), 1);
        Answer answer = Ask(code + std::u16string(test.code) + u"\n} }", DotNetContextKind::Self);
        EXPECT_EQ(answer.names.empty() ? "" : answer.names[0], test.name) << base::ToUtf8(test.code);
    }
    // The attribute is written without its suffix, and the result carries the full name of the
    // class.
    EXPECT_TRUE(Ask(u"using System; [Obso|lete] class C { }", DotNetContextKind::Self).Has("ObsoleteAttribute"));
}

TEST(Context, KnowsPlacesWithRulesOfTheirOwn) {
    // Between the brackets of an attribute list only attributes fit, so String is left out
    // although `using System` makes it known.
    auto list = Ask(u"using System; [Obso|] class C { }", DotNetContextKind::SelfAndSiblings);
    EXPECT_TRUE(list.Has("ObsoleteAttribute"));
    EXPECT_FALSE(list.Has("String"));
    // What it belongs to is not there yet.
    EXPECT_FALSE(Ask(u"using System;\n[Obso|", DotNetContextKind::SelfAndSiblings).Has("String"));
    // Within the parentheses of an attribute, code is an ordinary argument and types such as
    // String fit again. The next check has its comma outside of parentheses, where another
    // attribute is expected.
    EXPECT_TRUE(Ask(u"using System; [Obsolete(\"\", |)] class C { }", DotNetContextKind::SelfAndSiblings).Has("String"));
    EXPECT_FALSE(Ask(u"using System; [Serializable, |] class C { }", DotNetContextKind::SelfAndSiblings).Has("String"));
    // Three ways to call a constructor without `new`: an attribute with arguments, `base(` and
    // `this(`.
    for (std::u16string_view code :
         {u"using System; [Obsolete(|)] class C { }", u"class A { } class C : A { C() : base(|) { } }",
          u"class C { C(int a) { } C() : this(|) { } }"})
        EXPECT_TRUE(Ask(std::u16string(code), DotNetContextKind::ContainingInvocation).Has(".ctor")) << base::ToUtf8(code);
    // The type, and not the member of the same name.
    auto type = Ask(u"class Color { } class C { Col|or Color { get; } }", DotNetContextKind::Self);
    // An assertion and not an expectation, because the next line reads the first result and must
    // not run without one.
    ASSERT_EQ(type.results->Results().size(), 1u);
    EXPECT_EQ(type.results->Results()[0].kind, ResolverResultKind::Type);
    // The parentheses and the comma belong to a declaration here, so there is no call around the
    // caret.
    EXPECT_TRUE(Ask(u"class C { void M(int a, |) { } }", DotNetContextKind::ContainingInvocation).names.empty());
}

TEST(Context, ListsWhatFitsInVB) {
    struct Case {
        std::u16string_view code;
        std::string_view present;
        std::string_view absent;
    };
    // A leading dot takes its object from the With block around it: `.Item(0).` inside `With l` is
    // a String and offers Length. Scopes end with their block, so a local of Case 1 is not offered
    // in Case 2, nor one of a For Each behind its Next, but `ex` is offered within its Catch. Own
    // is the only property of C, so once `.Own = 1` is written the next dot in the initializer has
    // nothing left to offer. A statement may go on in the next line after a dot or with ` _`.
    static constexpr Case Cases[] = {
        {u"Dim s = \"\"\ns.|", "Length", "IsNullOrEmpty"},
        {u"String.|", "IsNullOrEmpty", "Length"},
        {u"mybase.|", "ToString", "Own"},
        {u"Me.|", "Own", "M2"},
        {u"l.\n|", "Add", "Own"},
        {u"With Me\n.|\nEnd With", "Own", "Length"},
        {u"With l\n.Item(0).|\nEnd With", "Length", "Own"},
        {u"Dim c = New C With {.|}", "Own", "l"},
        {u"Dim c = New C With {.Own = 1, .|}", "", "Own"},
        {u"Dim c = New C With {\n.|\n}", "Own", "l"},
        {u"Dim c = New C With {\n.Other = 1,\n|\n}", "Own", "l"},
        // New code is written behind the last statement of a block.
        {u"Dim local = 1\n|", "local", "Length"},
        {u"Try\nCatch ex As Exception\nDim local = 1\n|\nEnd Try", "ex", "Length"},
        {u"For Each item In l\nIf l Is Nothing Then\nDim local = item\n|\nElse\nEnd If\nNext", "local", "Length"},
        {u"For Each item In l\nDim local = item\nNext\n|", "l", "local"},
        {u"Select Case l.Count\nCase 1\nDim local = 1\nCase 2\n|\nEnd Select", "l", "local"},
        {u"Dim q = From item In l\nWhere item.Length > 1\nSelect |", "item", "Length"},
        {u"New List(Of String)().|", "Add", "Own"},
        {u"CStr(1).|", "Length", "Own"},
        {u"Global.|", "System", "Own"},
        {u"With l\nReturn .Item(0).|\nEnd With", "Length", "Own"},
        {u"With l\nIf .|\nEnd With", "Count", "Own"},
        {u"With l\nIf .Item(0).|\nEnd With", "Length", "Own"},
        {u"l _\n.Item(0) _\n.|", "Length", "Own"},
        {u"|", "Twice", "Length"},
        {u"End Sub\nSub Dispose() Implements IDisposable.|", "Dispose", "Own"},
        {u"Dim x As New List(Of |", "String", "Own"},
        {u"' |", "", "Own"},
    };
    for (const Case& test : Cases) {
        // Statements end with the line, so line breaks separate the wrapper from the snippet.
        // Twice stands in a module and is therefore callable from C without the module's name,
        // which the entry with the bare caret checks.
        std::u16string code =
            u"Imports System\nImports System.Linq\nImports System.Collections.Generic\nModule Tools\n"
            u"Function Twice(n As Integer) As Integer\nEnd Function\nEnd Module\n"
            u"Class C\nPublic Property Own As Integer\nSub M(l As List(Of String))\n";
        Answer answer = Ask(code + std::u16string(test.code) + u"\nEnd Sub\nEnd Class\n", DotNetContextKind::SelfAndSiblings,
                            VBContexts);
        EXPECT_TRUE(test.present.empty() ? answer.names.empty() : answer.Has(test.present)) << base::ToUtf8(test.code);
        EXPECT_FALSE(answer.Has(test.absent)) << base::ToUtf8(test.code);
    }
}

TEST(Context, FindsTheLocationInVB) {
    using Location = DotNetContextLocation;
    struct Case {
        std::u16string_view code;
        Location location;
    };
    // The words in front decide: `Select Case ` waits for an expression, `Select ` alone has a
    // location of its own, and `End Select ` is complete. In the same way `Error ` takes an
    // expression, but `On Error ` does not.
    static constexpr Case Cases[] = {
        {u"Dim x As |", Location::Type},
        {u"Select Case |", Location::ExpressionStart},
        {u"Select |", Location::Select},
        {u"End Select |", Location::None},
        {u"On Error |", Location::None},
        {u"Error |", Location::ExpressionStart},
        {u"If a AndAlso\n|", Location::ExpressionStart},
        {u"Dim x = GetType(|", Location::Type},
        {u"Dim x = New |", Location::ObjectCreationExpressionType},
        {u"a < |", Location::ExpressionStart},
        {u"REM |", Location::Comment},
    };
    for (const Case& test : Cases) {
        std::u16string code = u"Class C\nSub M()\n" + std::u16string(test.code) + u"\nEnd Sub\nEnd Class\n";
        EXPECT_EQ(Ask(code, DotNetContextKind::SelfAndSiblings, VBContexts).context->location, test.location)
            << base::ToUtf8(test.code);
    }
    // Imports stand at the top of a file, so this is asked without the class around it.
    EXPECT_EQ(Ask(u"Imports System.|", DotNetContextKind::SelfAndSiblings, VBContexts).context->location,
              Location::UsingDirectiveNamespaceOrType);
    // The call is left without its closing parenthesis, as it is while being typed. One comma has
    // passed, so the caret is at argument 1.
    auto call = Ask(u"Class C\nSub F(a As Integer, b As Integer)\nMe.F(1, |\nEnd Sub\nEnd Class",
                    DotNetContextKind::ContainingInvocation, VBContexts);
    // An empty optional is unequal to 1, so this also fails if no argument was found.
    EXPECT_EQ(call.context->argumentIndex, 1);
    EXPECT_TRUE(call.Has("F"));
}

}  // namespace
}  // namespace veltramond::languages::dotnet
