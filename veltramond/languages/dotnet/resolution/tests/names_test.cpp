/*
 * Checks what DescribeMeaning answers for C# code, with the piece in question marked by « and ».
 * The first test takes short statements from a table, puts them into a method of a fixed class and
 * compares the answer with the expected text. The second brings a whole file of its own, since an
 * extern alias has to stand at the top of a file and cannot be put into a method. The tests share
 * no state, and within the table each case gets a fresh copy of the surrounding code.
 */
#include "veltramond/languages/dotnet/resolution/tests/meaning.h"

#include <gtest/gtest.h>

namespace veltramond::languages::dotnet {
namespace {

// One row of the table. Both members are views of string literals, which live as long as the
// program, so the table can be constexpr and owns nothing.
struct Case {
    // Statements for the body of a method, with one piece between « and ». A piece can be a lone
    // name or a whole expression, and the answer differs: in `nameof(C.field)` the whole is a
    // String, but the part in the parentheses is the member field.
    std::u16string_view code;
    // The exact text of the answer: a kind, mostly a name, and after a colon the type. It is
    // "nothing" where the name is out of scope, and has no type in `var x = x;`, where the type
    // would depend on itself.
    std::string_view meaning;
};

// Scope, flow, inference and overloads are told apart by small differences between rows. `if (!(o
// is string s)) return; s;` finds s because the method goes on only when the pattern matched,
// while `{ int x = 1; } x;` finds nothing because the block has ended. `Math.Max(1L, 2)` gives
// Int64, as the int widens to long, but `Math.Max(1, 2)` gives Int32.
TEST(CSharpMeaning, OfCodeInAMethod) {
    static constexpr Case Cases[] = {
        {u"int x = 1; «x»;", "Variable x: Int32"},
        {u"«x»; int x = 1;", "nothing"},
        {u"{ int x = 1; } «x»;", "nothing"},
        {u"object o = 1; if (o is string s) «s»;", "Variable s: String"},
        {u"object o = 1; if (!(o is string s)) return; «s»;", "Variable s: String"},
        {u"object o = 1; bool b = o is string s && «s».Length > 0;", "Variable s: String"},
        {u"object o = 1; if (o is List<int> s) { if (true) «s».Clear(); }", "Variable s: List<Int32>"},
        {u"var d = new Dictionary<string, int>(); if (d.TryGetValue(\"\", out var v)) «v»;", "Variable v: Int32"},
        {u"foreach (var c in \"abc\") «c»;", "Variable c: Char"},
        {u"foreach (var (k, v) in new Dictionary<string, int>()) «v»;", "Variable v: Int32"},
        {u"for (var i = 0L; «i» < 3; ++i) ;", "Variable i: Int64"},
        {u"try { } catch (ArgumentException e) when («e».Message == null) { }", "Variable e: ArgumentException"},
        {u"var (a, b) = (1, \"\"); «b»;", "Variable b: String"},
        {u"var (a, (b, c)) = (1, (2L, \"\")); «c»;", "Variable c: String"},
        {u"foreach (var (a, (b, c)) in new[] { (1, (2L, \"\")) }) «b»;", "Variable b: Int64"},
        {u"int F<T>(T t) => 1; «F(2)»;", "Member F: Int32"},
        {u"«F()»; string F() => null;", "Member F: String"},
        {u"void F(long n) { «n»; }", "Parameter n: Int64"},
        {u"switch (p) { case 1: int x; break; default: «x» = 2; break; }", "Variable x: Int32"},
        {u"«p»;", "Parameter p: Int32"},
        {u"«field»;", "Member field: C"},
        {u"«Color»;", "Member Color: Color"},
        {u"«Color.Red»;", "Member Red: Color"},
        {u"«Color.Name»;", "Member Name: String"},
        {u"«Get()?.Count»;", "Member Count: Nullable<Int32>"},
        {u"«Get()?.Count.ToString()»;", "Member ToString: String"},
        {u"«Get()[0]»;", "Member Item: String"},
        {u"«Get().Select(x => x.Length)»;", "Member Select: IEnumerable<Int32>"},
        {u"Get().Select(x => «x»);", "Parameter x: String"},
        {u"«Get().Where(x => x != null).Select(x => new { x.Length, N = x }).First().N»;", "Member N: String"},
        {u"Get().Select(x => x.Select(y => «y»));", "Parameter y: Char"},
        {u"«Get().ToDictionary(x => x, x => x.Length)»;", "Member ToDictionary: Dictionary<String,Int32>"},
        {u"Func<int, string> f = a => «a».ToString();", "Parameter a: Int32"},
        {u"var f = (int a) => a + 1L; «f»;", "Variable f: Func<Int32,Int64>"},
        {u"var f = new Func<int, string>(a => null); «f(1)»;", "Member Invoke: String"},
        {u"«from s in Get() where s.Length > 1 select s.Length»;", "Value: IEnumerable<Int32>"},
        {u"var q = from s in Get() group s by s.Length into g select «g».Key;", "Variable g: IGrouping<Int32,String>"},
        {u"var q = from s in Get() join t in Get() on s equals «t» select s;", "Variable t: String"},
        {u"var q = from s in Get() let n = s.Length where «n» > 1 select s;", "Variable n: Int32"},
        {u"«1 + 2.0»;", "Value: Double"},
        {u"«1 + \"\"»;", "Value: String"},
        {u"«this + 1»;", "Member op_Addition: C"},
        {u"«p == 1 ? null : \"\"»;", "Value: String"},
        {u"«(1, \"\")»;", "Value: ValueTuple<Int32,String>"},
        {u"var t = (Count: 1, \"\"); «t.Count»;", "Member Count: Int32"},
        {u"var t = (p, \"\"); «t.Item1»;", "Member Item1: Int32"},
        {u"C c = new() { «field» = null };", "Member field: C"},
        {u"int[] a = { 1 }; «a[0]»;", "Member Item: Int32"},
        {u"int[] a = { 1 }; «a[..1]»;", "Value: Int32[]"},
        {u"var a = new[] { 1, 2 }; «a»;", "Variable a: Int32[]"},
        {u"var r = this switch { { Color: var c } => «c», _ => null };", "Variable c: Color"},
        {u"object o = this; if (o is C { field: { field: var c } }) «c»;", "Variable c: C"},
        {u"«nameof(C.field)»;", "Value: String"},
        {u"nameof(«C.field»);", "Member field: C"},
        {u"var x = «x»;", "Variable x"},
        {u"«global::System.Math.Max(1, 2)»;", "Member Max: Int32"},
        {u"«System.Collections»;", "Namespace System.Collections"},
        {u"«Make<string>()»;", "Member Make: String"},
        {u"«Make(1)»;", "Member Make: Int32"},
        {u"«Tree»;", "Type: Tree"},
        {u"foreach (var v in new Dictionary<int, string>().Values) «v»;", "Variable v: String"},
        {u"var d = new Dictionary<int, Func<C, int>> { { 1, c => «c».p } };", "Parameter c: C"},
        {u"List<List<C>> l = [[«new() { }»]];", "Value: C"},
        {u"«default(C).field»;", "Member field: C"},
        {u"«new C()»;", "Member .ctor: C"},
        {u"string s = null; «s ?? \"\"»;", "Value: String"},
        {u"«Get().Count(x => x != null)»;", "Member Count: Int32"},
        {u"Get().Count(x => «x» != null);", "Parameter x: String"},
        {u"«Math.Max(1L, 2)»;", "Member Max: Int64"},
        {u"«System.Threading.Tasks.Task.Run(async () => \"\")»;", "Member Run: Task<String>"},
        {u"«System.Threading.Tasks.Task.Run(() => 1)»;", "Member Run: Task<Int32>"},
        {u"if ((1, \"\") is (var a, var b)) «b»;", "Variable b: String"},
        {u"if (new[] { 1 } is [var a, ..]) «a»;", "Variable a: Int32"},
        {u"int? n = 1; «n.Value»;", "Member Value: Int32"},
        {u"int? n = 1; «n ?? 2»;", "Value: Int32"},
        {u"string? n = null; «n»;", "Variable n: String"},
    };
    // A wrong answer does not end the loop, so one run shows all rows that fail.
    for (const Case& test : Cases) {
        // What the rows count on: p is an int, Get() a list of strings, Color both a property and
        // its type, and Make has one overload without parameters and one with. So `Make<string>()`
        // takes the first and gives String, and `Make(1)` infers Int32 from the argument of the
        // second. A new name here can change the meaning of a name in the rows. The text ends
        // inside the body of M.
        std::u16string code =
            u"using System; using System.Linq; using System.Collections.Generic;"
            u"class Color { public static Color Red; public string Name; } class Tree { }"
            u"class C { C field; Color Color { get; set; } List<string> Get() => null;"
            u"static T Make<T>() => default; static T Make<T>(T t) => t;"
            u"public static C operator +(C c, int n) => c; void M(int p) { ";
        // The two braces close M and C, so a row must keep its own braces balanced. The row is
        // printed with a failure, as the answers alone do not tell which one it was.
        EXPECT_EQ(DescribeMeaning(code + std::u16string(test.code) + u" } }"), test.meaning) << base::ToUtf8(test.code);
    }
}

// A type behind an alias of another assembly is still found by its namespace and name, although
// the alias is declared in the same source here.
TEST(CSharpMeaning, OfExternalAliases) {
    // T is reached through `Old::` twice, as the type of a parameter and in a `new`. The question
    // is about a member of the parameter, so it can be answered only when the qualified type of t
    // has been found.
    std::u16string_view code =
        u"extern alias Old; namespace N { class T { public long F; } }\n"
        u"class C { void M(Old::N.T t) { var u = new Old::N.T(); «t.F»; } }";
    // Int64 comes from `public long F`. Without T there would be no member to describe.
    EXPECT_EQ(DescribeMeaning(std::u16string(code)), "Member F: Int64");
}

}  // namespace
}  // namespace veltramond::languages::dotnet
