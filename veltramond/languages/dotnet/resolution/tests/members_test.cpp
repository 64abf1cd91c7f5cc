/*
 * Checks which member, variable or type a C# expression means and how the TypeResolver relates
 * types to each other. The first two tests run tables of marked snippets through DescribeMeaning
 * and compare its text. The TypeResolver tests build a ProjectAssembly from code, take its model
 * and ask the resolver directly. There the code is added before the model is taken, and the
 * resolver works on that model with an arena that is declared ahead of it.
 */
#include "veltramond/languages/dotnet/resolution/tests/meaning.h"

#include <gtest/gtest.h>

namespace veltramond::languages::dotnet {
namespace {

TEST(CSharpMeaning, FollowsTheRulesOfMembers) {
    struct Case {
        std::u16string_view code;
        // Kind and name, then the type after a colon if one is known. "nothing" means that the
        // name must not be found, which is how the entries on access and missing directives state
        // their rule.
        std::string_view meaning;
    };
    // Neighbouring entries often show both sides of one rule. A protected member is reached from B
    // through a B but not through an A, and a private one is reached from a nested class but not
    // from a separate one. An interface passes its members on to interfaces, while a class that
    // names it does not get them as its own. Among overloads, `F(1, 2, 3)` needs the expanded
    // `params`, `F(b: 1)` picks the F that has a parameter b, and `() => 1` prefers the Func that
    // returns a value over the Action. `1.X()` finds nothing, because an int does not meet `where
    // T : class`.
    static constexpr Case Cases[] = {
        // Access
        {u"class A { protected int p; } class B : A { int M(B b) => «b.p»; }", "Member p: Int32"},
        {u"class A { protected int p; } class B : A { int M(A a) => «a.p»; }", "nothing"},
        {u"class A { protected int p; } class B : A { int M() => «base.p»; }", "Member p: Int32"},
        {u"class A { int p; class B { int M(A a) => «a.p»; } }", "Member p: Int32"},
        {u"class A { int p; } class B { int M(A a) => «a.p»; }", "nothing"},
        {u"class A { int p; static int M() => «p»; }", "nothing"},
        // Inheritance
        {u"class A { public int P; } class B : A { public new string P; int M() => «P»; }", "Member P: String"},
        {u"interface I { int P { get; } } interface J : I { } class C { int M(J j) => «j.P»; }", "Member P: Int32"},
        {u"interface I { int P { get; } } abstract class C : I { int M() => «P»; }", "nothing"},
        {u"class A<T> { public T P; } class B : A<string> { int M() => «P»; }", "Member P: String"},
        {u"class A { public class N { } } class B : A { object M() => new «N»(); }", "Type: A.N"},
        {u"class A<T> where T : System.Exception { int M(T t) => «t.Message»; }", "Member Message: String"},
        {u"interface I<T> { static abstract T Zero { get; } } class A { T M<T>() where T : I<T> => «T.Zero»; }",
         "Member Zero: T"},
        // Records and primary constructors
        {u"record R(int A) { int M(R r) => «r.A»; }", "Member A: Int32"},
        {u"record R(int A) { int M(R r) { var (a) = r; return («(r with { A = 1 }).A»); } }", "Member A: Int32"},
        {u"record R(int A) { void M(object o) { if (o is R(var a)) «a»; } }", "Variable a: Int32"},
        {u"class C(int a) { int M() => «a»; }", "Parameter a: Int32"},
        {u"class C { int P { get; set { «value».ToString(); } } }", "Parameter value: Int32"},
        {u"foreach (var a in args) «a».Trim();", "Variable a: String"},
        {u"class C { int P { get => «field»; } }", "Variable field: Int32"},
        // Extension methods
        {u"static class E { public static int X<T>(this T t) where T : class => 1; } class C { int M() => «1.X()»; }",
         "nothing"},
        {u"static class E { public static T X<T>(this T t) where T : class => t; } class C { object M() => «\"\".X()»; }",
         "Member X: String"},
        // Overloads
        {u"class C { int F(int a) => 1; string F(string a) => null; object M() => «F(\"\")»; }", "Member F: String"},
        {u"class C { int F() => 1; string F(int a, int b = 1) => null; object M() => «F(1)»; }", "Member F: String"},
        {u"class C { int F(object a) => 1; string F(params int[] a) => null; object M() => «F(1, 2, 3)»; }",
         "Member F: String"},
        {u"class C { int F(int a) => 1; string F(int b, int c = 1) => null; object M() => «F(b: 1)»; }", "Member F: String"},
        {u"class C { int F(System.Action a) => 1; string F(System.Func<int> a) => null; object M() => «F(() => 1)»; }",
         "Member F: String"},
        {u"class C { T F<T>(System.Func<T> a) => a(); object M() => «F(async () => 1)»; }", "Member F: Task<Int32>"},
        {u"using System.Threading.Tasks; class C { async Task<int> F() => 1; async void M() { «await F()»; } }",
         "Value: Int32"},
        // Names of types
        {u"using A = System.String; class C { object M() => «A.Empty»; }", "Member Empty: String"},
        {u"using static System.Math; class C { object M() => «Max(1, 2)»; }", "Member Max: Int32"},
        {u"namespace N { class A { } } namespace N.M { class C { object M() => typeof(A) == «A»; } }", "Type: N.A"},
        {u"namespace N { using System; class C { object M() => «String.Empty»; } }", "Member Empty: String"},
        {u"class C { object M() => «String.Empty»; }", "nothing"},
    };
    // The snippet is copied into a string of its own, since DescribeMeaning takes the marks out of
    // the text it is given.
    for (const Case& test : Cases)
        EXPECT_EQ(DescribeMeaning(std::u16string(test.code)), test.meaning) << base::ToUtf8(test.code);
}

TEST(CSharpMeaning, FollowsPartsAndUnfinishedProjects) {
    struct {
        std::u16string_view code;
        // What is unknown in one place must not spoil the rest: with `List<Unknown>` First is
        // still found and keeps TSource as its type, and the Length of an `Unknown[]` is still
        // Int32. Parts of a partial class share constraints, nested types and primary constructor
        // parameters. Both ThenInclude overloads accept the result of Include, but the one with
        // `IEnumerable<Q>` makes p a Post, which has By, while the other would make it the whole
        // collection. An `extension(string)` block without a parameter name holds members that are
        // called on the type itself, as in `string.Count2(1)`.
        std::string_view meaning;
    } cases[] = {
        {u"using System.Collections.Generic; using System.Linq; class C { void M(List<Unknown> l) { var x = «l.First()»; } "
         u"}",
         "Member First: TSource"},
        {u"using System.Linq; class C { void M(Unknown[] l) { «l.Length».ToString(); } }", "Member Length: Int32"},
        {u"class Tree<T> { public class Node { public T Value; public Node Next; } public Node Head; } class C { object "
         u"M(Tree<int> t) => «t.Head.Next.Value»; }",
         "Member Value: Int32"},
        {u"delegate int Calc(int a); class C { object M(Calc calc) => «calc(1)»; }", "Member Invoke: Int32"},
        {u"global using Money = Shop.Amount; namespace Shop { public class Amount { public int Value; } } class C { Money "
         u"m; object M() => «m.Value»; }",
         "Member Value: Int32"},
        {u"using Pair = (int Left, int Right); class C { object M(Pair p) => «p.Left»; }", "Member Left: Int32"},
        {u"using System; class C { void M(DateTime? a) { var y = a - DateTime.Now; «y».ToString(); } }",
         "Variable y: Nullable<TimeSpan>"},
        {u"class C { void M(int? year) { var y = year + 1; «y».ToString(); } }", "Variable y: Nullable<Int32>"},
        {u"class C { void M(int[] numbers) { if (numbers is [var head, .. var tail]) «tail».ToString(); } }",
         "Variable tail: Int32[]"},
        {u"using System; class A : EventArgs { public int P; } class C { void M() { var x = new EventHandler<A>((s, e) => "
         u"«e.P».ToString()); } }",
         "Member P: Int32"},
        {u"using System; class A { public int P; } class C { void M() { Action<A> x = new(a => «a.P».ToString()); } }",
         "Member P: Int32"},
        {u"using System.Threading.Tasks; class C { void M(Task<int> task) { task.ContinueWith(t => «t.Result».ToString()); "
         u"} }",
         "Member Result: Int32"},
        {u"using System; using System.Linq.Expressions; using System.Collections.Generic; class Blog { public "
         u"ICollection<Post> Posts; } class Post { public string By; } interface IIncludable<out E, out P> { } static class "
         u"X { public static IIncludable<E, P> Include<E, P>(this IEnumerable<E> s, Expression<Func<E, P>> p) => null; "
         u"public static IIncludable<E, P> ThenInclude<E, Q, P>(this IIncludable<E, IEnumerable<Q>> s, Expression<Func<Q, "
         u"P>> p) => null; public static IIncludable<E, P> ThenInclude<E, Q, P>(this IIncludable<E, Q> s, "
         u"Expression<Func<Q, P>> p) => null; } class C { void M(List<Blog> blogs) { blogs.Include(b => "
         u"b.Posts).ThenInclude(p => «p.By»); } }",
         "Member By: String"},
        {u"partial class A { public A(int a) { } } partial class A { public int P; } class C { object M() => «new A(1).P»; "
         u"}",
         "Member P: Int32"},
        {u"partial class A<T> where T : System.Exception { } partial class A<T> { object M(T t) => «t.Message»; }",
         "Member Message: String"},
        {u"partial class A { class N { public int P; } } partial class A { N n; object M() => «n.P»; }", "Member P: Int32"},
        {u"class B { protected class N { public int P; } } partial class A : B { } partial class A { N n; object M() => "
         u"«n.P»; }",
         "Member P: Int32"},
        {u"partial class A(int size) { } partial class A { object M() => «size»; }", "Member size: Int32"},
        {u"static class E { extension<T>(System.Collections.Generic.IEnumerable<T> s) { public bool IsEmpty => true; public "
         u"T Second(int a) => default; } extension(string) { public static int Count2(int b) => 1; } } class C { object "
         u"M(int[] a) => «a.Second(1)»; }",
         "Member Second: Int32"},
        {u"static class E { extension<T>(System.Collections.Generic.IEnumerable<T> s) { public bool IsEmpty => true; } } "
         u"class C { object M(int[] a) => «a.IsEmpty»; }",
         "Member IsEmpty: Boolean"},
        {u"static class E { extension(string) { public static int Count2(int b) => 1; } } class C { object M() => "
         u"«string.Count2(1)»; }",
         "Member Count2: Int32"},
        {u"static class E { extension(string s) { public int F() => «s.Length»; } }", "Member Length: Int32"},
        {u"union U(int, string); class C { object M(U u) => «u.Value»; }", "Member Value: Object"},
        // Arrays and texts are spans, too.
        {u"namespace System { struct ReadOnlySpan<T> { } static class E { public static T Max2<T>(this ReadOnlySpan<T> s) "
         u"=> "
         u"default; } } namespace N { using System; class D { object M(int[] a) "
         u"=> «a.Max2()»; } }",
         "Member Max2: Int32"},
        {u"using System; namespace System { struct ReadOnlySpan<T> { } static class E { public static T Max2<T>(this "
         u"ReadOnlySpan<T> s) => default; } } class C { object M(string a) => «a.Max2()»; }",
         "Member Max2: Char"},
    };
    // The failing snippet is printed with its marks, which tells the entries of the table apart.
    for (const auto& test : cases)
        EXPECT_EQ(DescribeMeaning(std::u16string(test.code)), test.meaning) << base::ToUtf8(test.code);
}

TEST(TypeResolver, PutsNearerTypesFirst) {
    ProjectAssembly project(true);
    AddCode(project, u"interface I { } class A { } class B : A, I { } class C : B, I { }");
    auto model = project.Model();
    // Declared before the resolver that is given it, so it is destroyed after it.
    AstArena arena;
    TypeResolver types(*model, CSharpResolverRules, arena);
    std::string names;
    // Each name is followed by a space, so the expected text ends in one as well.
    for (const TypeDefinition* type : types.HierarchyOf(*model->FindType(u"C"))) names += base::ToUtf8(type->name) + " ";
    EXPECT_EQ(names, "C B A I Object ");
}

TEST(TypeResolver, SeesEachPartOfATypeWithItsOwnDirectives) {
    ProjectAssembly project(true);
    // Base lives in a namespace, so its short name means something only where N is imported or
    // around the code.
    AddCode(project, u"namespace N { class Base { } }", u"base.cs");
    // This part has neither a base class nor a directive. Reading the base list of the other part
    // with the directives of this file would not find Base.
    AddCode(project, u"partial class C { }", u"a.cs");
    // The only part that names Base, and the only file that imports N.
    AddCode(project, u"using N; partial class C : Base { }", u"b.cs");
    auto model = project.Model();
    AstArena arena;
    TypeResolver types(*model, CSharpResolverRules, arena);
    // The first argument is the type that inherits, the second the one it may come from.
    EXPECT_TRUE(types.IsSameOrInherits(model->FindType(u"C"), model->FindType(u"N.Base")));
}

TEST(TypeResolver, KnowsWhatEveryFileImports) {
    ProjectAssembly project(true);
    // Stands for imports that are set for the project and written in none of its files.
    project.SetImplicitImports({u"System"});
    // A global directive counts for the whole project, so b.cs needs none of its own.
    AddCode(project, u"global using System.Text;", u"a.cs");
    // Each field depends on one source of imports: `a` on the global directive for System.Text,
    // `b` on the implicit import of System.
    AddCode(project, u"class C { StringBuilder a; String b; }", u"b.cs");
    auto model = project.Model();
    AstArena arena;
    TypeResolver types(*model, CSharpResolverRules, arena);
    // Looks up the declared type of both fields, so the failure message tells which of the two
    // imports was missed.
    for (std::u16string_view name : {u"a", u"b"})
        EXPECT_TRUE(types.Find(model->FindType(u"C")->Members().FindFirst(name, true)->returnType)) << base::ToUtf8(name);
}

TEST(TypeResolver, TellsHowFarTypesAreApart) {
    ProjectAssembly project(true);
    // The fields exist only for their types, which the checks below refer to by field name.
    AddCode(project,
            u"using System.Collections.Generic; class C { List<string> list; List<object> other;"
            u"IEnumerable<object> objects; IEnumerable<string> strings; string text; object thing; }");
    auto model = project.Model();
    AstArena arena;
    TypeResolver types(*model, CSharpResolverRules, arena);
    // Goes from the name of a field to the type it is declared with. The result of FindFirst is
    // used straight away, so the name must be one of the fields of C.
    auto find = [&](std::u16string_view name) {
        return types.Find(model->FindType(u"C")->Members().FindFirst(name, true)->returnType);
    };
    // Both are List, but List is not covariant, so a `List<string>` is no `List<object>`. The
    // match is merely close.
    EXPECT_EQ(types.Match(find(u"list"), find(u"other")), TypeMatch::GenericClose);
    // The type parameter of IEnumerable is covariant, so here string may stand in for object.
    EXPECT_EQ(types.Match(find(u"strings"), find(u"objects")), TypeMatch::GenericCovariant);
    // The outer type is the same, so the distance of 1 comes from the argument, where string is
    // one step from object. The next check has the same type on both sides, which gives 0.
    EXPECT_EQ(types.GetDistance(find(u"strings"), find(u"objects")), 1);
    EXPECT_EQ(types.GetDistance(find(u"text"), find(u"text")), 0);
    // Takes two steps at once: `List<string>` implements `IEnumerable<string>`, and that converts
    // to `IEnumerable<object>` by covariance.
    EXPECT_TRUE(types.IsSameOrInherits(find(u"list"), find(u"objects")));
    // The relation has a direction. A string is an object, but asking for object first and string
    // second must fail.
    EXPECT_FALSE(types.IsSameOrInherits(find(u"thing"), find(u"text")));
}

}  // namespace
}  // namespace veltramond::languages::dotnet
