/*
 * Feeds the C# resolver code that refers back to itself, nests very deep or multiplies with each
 * level, and checks that the search for a meaning ends. The first test compares the answers for
 * small circular snippets. The second builds its code by repetition and hands it to
 * DescribeMeaning, comparing the answer where one is known and otherwise only needing the call to
 * return.
 */
#include "veltramond/languages/dotnet/resolution/tests/meaning.h"

#include <gtest/gtest.h>

namespace veltramond::languages::dotnet {
namespace {

TEST(CSharpMeaning, ComesToAnEndInCircles) {
    struct Case {
        std::u16string_view code;
        std::string_view meaning;
    };
    // A circle need not cost the whole answer. Where a variable's type depends on itself, as in
    // `var a = b; var b = a;`, the variable is still named and only the type is left out. `class
    // C<T> : C<P<T, T>>` has no end at all: C<int> leads to C<P<int, int>>, then to a P of two
    // such Ps, and so on, yet `c.n` is found in C itself. `j.I` is marked without its call, so the
    // type is that of the method group and not Int32.
    static constexpr Case Cases[] = {
        {u"using Timers = Timers.Clock; class C { Timers t; int M() => «t»; }", "Member t"},
        {u"class T<K> where K : System.IComparable<K> { K k; int M(T<int> t) => «t.k»; }", "Member k: Int32"},
        {u"class A : B { int a; } class B : A { int b; void M() { «a»; } }", "nothing"},
        {u"interface I : J { int I(); } interface J : K { int J(); } interface K : I { int M(J j) => «j.I»(); }",
         "Member I: __AnonymousFunction"},
        {u"class P<A, B> { } class C<T> : C<P<T, T>> { int n; void M(C<int> c) { «c.n»; } }", "Member n: Int32"},
        {u"class C { void M(object v) { switch (v) { case var v: «v»; break; } } }", "Variable v: Object"},
        {u"class C { void M() { for (var n = n.Next; ; ) «n»; } }", "Variable n"},
        {u"class C { void M() { x.Get(out var x); «x»; } }", "Variable x"},
        {u"class C { void M() { if (x is var x) «x»; } }", "Variable x"},
        {u"class C { void M() { var a = b; var b = a; «b»; } }", "Variable b"},
        {u"class C { void M() { System.Func<int, int> f = n => f(n) + «f(1)»; } }", "Member Invoke: Int32"},
    };
    for (const Case& test : Cases)
        EXPECT_EQ(DescribeMeaning(std::u16string(test.code)), test.meaning) << base::ToUtf8(test.code);
}

TEST(CSharpMeaning, ComesToAnEndInDeepCode) {
    auto repeat = [](std::u16string_view text, int count) {
        std::u16string result;
        for (int i = 0; i < count; ++i) result += text;
        return result;
    };
    // Ends with the opening mark, so whatever is appended first begins the marked expression.
    std::u16string start =
        u"using System; using System.Linq; using System.Collections.Generic;"
        u"class C { C Me() => this; int F(object o) => 1; int F(int o) => 1; void M(List<int> l) { «";
    // Closes the mark and then the method and the class that `start` left open.
    auto describe = [&](std::u16string code) { return DescribeMeaning(start + code + u"»; } }"); };
    // Addition groups to the left, so this is a tree of 10,000 levels and not a flat list.
    EXPECT_EQ(describe(u"1" + repeat(u" + 1", 10'000)), "Value: Int32");
    EXPECT_EQ(describe(u"Me()" + repeat(u".Me()", 3'000)), "Member Me: C");
    EXPECT_EQ(describe(repeat(u"(", 400) + u"1" + repeat(u")", 400)), "Value: Int32");
    // The first 13 characters are just "Member Select"; the type behind them is not compared.
    EXPECT_EQ(describe(repeat(u"l.Select(a => ", 8) + u"1" + repeat(u")", 8)).substr(0, 13), "Member Select");
    // What lies too deep has no meaning, and that is all.
    describe(repeat(u"F(", 400) + u"1" + repeat(u")", 400));
    // The results from here to the patterns are dropped, so these calls pass by coming back.
    describe(repeat(u"l.Select(a => ", 60) + u"1" + repeat(u")", 60));
    describe(repeat(u"() => ", 20'000) + u"1");
    describe(repeat(u"[", 20'000) + repeat(u"]", 20'000));
    describe(repeat(u"new() { A = ", 20'000) + repeat(u"}", 20'000));
    describe(repeat(u"(1, ", 20'000) + u"1" + repeat(u")", 20'000));
    describe(repeat(u"a ? ", 20'000) + u"1" + repeat(u": 1", 20'000));
    describe(u"this is " + repeat(u"{ A: ", 20'000) + u"var x" + repeat(u"}", 20'000));

    // Each variable is made of the one before it, in a function that several calls could mean.
    std::u16string variables = u"var v0 = 1; ";
    // Gives `var v1 = l.Select(a => a + v0).First();` and so on up to v29. Were each lambda worked
    // out twice, v29 would take 2 to the power of 29 rounds, over 500 million.
    for (int i = 1; i < 30; ++i) {
        std::u16string last = base::FromUtf8(std::to_string(i - 1)), next = base::FromUtf8(std::to_string(i));
        variables += u"var v" + next + u" = l.Select(a => a + v" + last + u").First(); ";
    }
    // Cuts the opening mark off `start`, because here the mark belongs around v29 at the end.
    EXPECT_EQ(DescribeMeaning(start.substr(0, start.size() - 1) + variables + u"«v29»; } }"), "Variable v29: Int32");

    // What doubles or worse with each level would take hours.
    auto nest = [&](std::u16string_view item) {
        return repeat(u"IEnumerable<", 60) + std::u16string(item) + repeat(u">", 60);
    };
    // IEnumerable is covariant, so the argument fits the first F only if string is followed to
    // object through 60 levels. The F that takes a C does not fit.
    EXPECT_EQ(DescribeMeaning(u"using System.Collections.Generic; class C { int F(" + nest(u"object") +
                              u" a) => 1; string F(C a) => null; void M(" + nest(u"string") + u" a) { «F(a)»; } }"),
              "Member F: Int32");
    std::u16string parameters = u"T0", constraints, bases = u"I<T0>";
    for (int i = 1; i < 20; ++i) {
        std::u16string name = u"T" + base::FromUtf8(std::to_string(i));
        parameters += u", " + name;
        bases += u", I<" + name + u">";
    }
    // Runs after `bases` is complete, so each of the 20 type parameters is bound to all 20
    // interfaces, which makes 400 constraints.
    for (int i = 0; i < 20; ++i) constraints += u" where T" + base::FromUtf8(std::to_string(i)) + u" : " + bases;
    EXPECT_EQ(DescribeMeaning(
                  u"interface I<T> { } class X : I<X> { void M() { «this.F()»; } } static class E { public static int F<" +
                  parameters + u">(this T0 t)" + constraints + u" => 1; }"),
              "Member F: Int32");

    // Each interface names all those before it.
    std::u16string code, names;
    // I2 becomes `interface I2 : I0, I1 { int PI2 { get; } }`. From I29 down to I0 there are 2 to
    // the power of 28 paths, so visiting an interface once per path would not end in useful time.
    for (int i = 0; i < 30; ++i) {
        std::u16string name = u"I" + base::FromUtf8(std::to_string(i));
        code += u"interface " + name + (names.empty() ? u"" : u" : " + names) + u" { int P" + name + u" { get; } } ";
        names += (names.empty() ? u"" : u", ") + name;
    }
    EXPECT_EQ(DescribeMeaning(code + u"class C { void M(I29 i) { «i.PI0»; } }"), "Member PI0: Int32");
}

}  // namespace
}  // namespace veltramond::languages::dotnet
