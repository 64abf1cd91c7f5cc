/*
 * Feeds short pieces of C# to the parser and compares what comes back as plain strings: the
 * errors, the shape of an expression, or the names of types and members. A test thus states its
 * expectation in one readable line, and the failure message prints the text that was parsed. The
 * first tests want correct code read without errors and with the right structure. The later ones
 * want exact error positions, and declarations that survive broken code around them. The tests
 * share no state: each text gets parse data of its own, which has to stay alive while nodes of its
 * tree are used.
 */
#include "veltramond/languages/dotnet/csharp/tests/parsed_code.h"

#include <gtest/gtest.h>

namespace veltramond::languages::csharp {
namespace {

using namespace dotnet;
using text::parsing::IAstNode;

/// The tree on one line: "Binary(a Binary(b c))".
std::string DescribeTree(const IAstNode& node) {
    // A node without a value counts as an empty text, so its children then stand in brackets with
    // nothing in front of them.
    std::string text = base::ToUtf8(node.Value().value_or(u""));
    // A value with a quote carries a text of its own, and only that text is returned, without the
    // node's children. The count leaves out what stands up to the opening quote and the closing
    // quote at the end: for X "ab" the quote is at 2 and the size is 6, so 6 - 2 - 2 = 2
    // characters remain.
    if (size_t quote = text.find('"'); quote != text.npos) return text.substr(quote + 1, text.size() - quote - 2);
    // The longest ending has to come first: BinaryOperatorExpression becomes Binary, while cutting
    // "Expression" first would leave BinaryOperator. The comparison of sizes keeps a text that is
    // nothing but an ending, so what is left of ExpressionStatement is still shown as Expression
    // in the expected trees.
    for (std::string_view ending : {"OperatorExpression", "Expression", "Statement", "Declaration"})
        if (text.ends_with(ending) && text.size() > ending.size()) text.resize(text.size() - ending.size());
    // Children follow in the order in which the node hands them out, which is not always that of
    // the source: a cast gives its operand before its type, so "(a)b" is described as Cast(b a).
    std::string children;
    // The callback returns true each time so that the walk goes on to the next child.
    node.ForEachChild([&](const IAstNode& child) {
        children += (children.empty() ? "" : " ") + DescribeTree(child);
        return true;
    });
    return children.empty() ? text : text + "(" + children + ")";
}

/// The types and members of a text, each in the type around it: "A(B C(d))".
std::string DescribeMembers(const IAstNode& node) {
    // Nodes without a declared name, such as the root, add nothing themselves but pass on what
    // their children yield. Namespaces do so too: "namespace N { class A { } }" gives "A" and not
    // "N(A)".
    const SimpleName* name = NameOfDeclaration(node);
    std::string text = name ? base::ToUtf8(name->text) : "", children;
    // A named member that is no type ends the descent, so whatever is declared inside a method
    // stays out of the result. This matters to the tests of recovery: a member swallowed by the
    // body of an unfinished method vanishes from the description and makes the comparison fail.
    if (!text.empty() && !dynamic_cast<const TypeDeclaration*>(&node)) return text;
    node.ForEachChild([&](const IAstNode& child) {
        std::string description = DescribeMembers(child);
        // Empty descriptions are skipped, or nodes without names would leave stray blanks between
        // the names.
        if (!description.empty()) children += (children.empty() ? "" : " ") + description;
        return true;
    });
    // Three cases: no name gives the bare children, a name without children stands alone, and a
    // type with members becomes "A(b c)".
    return text.empty() ? children : children.empty() ? text : text + "(" + children + ")";
}

// Each text is a whole file of its own. Several use words such as get, when, union, extension or
// closed as plain names next to their use as keywords, so a change that reserves such a word
// everywhere shows up here.
TEST(CSharpParser, ValidFilesHaveNoErrors) {
    // Literals next to each other join into one text, and only a comma begins the next one. A
    // comma lost between two entries would silently make one file of them, with using directives
    // behind types, for example.
    constexpr std::u16string_view Files[] = {
        u"",
        u"extern alias A; using B; using static C.D; using E = F.G<H>; global using I; using J = (int X, int Y); using "
        u"unsafe K "
        u"= int*; [assembly: L(1, M = 2)] [module: N] namespace O.P { using Q; class R { } }; namespace S { }",
        u"namespace A.B; class C(int x) : D(x); record E(int X) { } readonly record struct F; file static class G { } class "
        u"H;",
        u"using A; var b = args[0]; Console.WriteLine(b); if (b is null) return; int C() => 1; class D { }",
        u"public abstract partial class A<[B] T, U> : C<T>.D, E where T : class?, new() where U : unmanaged, F<U> { }",
        u"interface A<in T, out U> : B { int C() => 1; private static int d; event E F; int this[int i] { get; set; } "
        u"static "
        u"abstract T operator checked +(T a, T b); }",
        u"enum A : byte { [B] C, D = 1 << 2, E = C | D, } enum F { } delegate ref readonly int G<in T>(T a) where T : "
        u"struct;",
        u"class A { A(int a) : this() { } static A() { } ~A() => b(); public A() : base(1) => c(); }",
        u"class A { int a, b = 1; const int C = 1, D = 2; public required int E; fixed byte f[16], g[2]; int[,] h = { { 1 } "
        u"}; }",
        u"class A { int B { get; private set; } = 1; int C => 2; int D { readonly get => field; init { } } [E] int this[int "
        u"i, "
        u"F f] { get { return i; } } int G.H<I>.J { get; } void G.K<L>(L l) { } event M G.N { add { } remove { } } }",
        u"class A { i B { get; } c C { [D] private set { } } }",
        u"class A { public static bool operator ==(A a, A b) => true; public static A operator >>>(A a, int b) => a; public "
        u"static bool operator true(A a) => true; public static implicit operator int(A a) => 1; event B C = delegate { }, "
        u"D; }",
        u"class A { [return: B] [C<int>] public T? D<T>([E] in T a, ref readonly T b, params Span<T> c) where T : notnull, "
        u"allows ref struct => throw new F(); [G] extern static void H(this ref int i, int j = 1); partial void I(); }",
        // Two heads of a class, two accessors and two ends of a statement
        u"#if A\nclass B : C {\n#else\nclass B {\n#endif\n  int D {\n#if A\n    get { return 1; }\n#else\n    get => "
        u"2;\n#endif\n  "
        u"}\n  int E = 1\n#if A\n    + 2\n#else\n    + 3\n#endif\n  ;\n#if false\n  no code {\n#endif\n}",
        // What came last
        u"ref partial struct A { } closed record B; public closed class C { } union D(E, int[]) : F; union G<T>(E, T) { int "
        u"h; }",
        u"class A { [B(name: 1, 2, C = 3)] int d; static void E<T>(this scoped ref T f, scoped in T g) { } void closed() { "
        u"} int union, extension; }",
        u"static class A { extension<T>(T[] b) where T : C { public int D => 1; public void E() { } } extension(string) { "
        u"public static int F() => 1; } }",
        u"class A { public void operator +=(int b) { } public void operator >>>=(int b) { } public void operator ++() { } "
        u"partial A(); }",
        u"#if A\nusing B;\nclass C { }\n#else\nusing D;\nclass E { }\n#endif",
        u"class A { void B(uint* unmanaged) { } int[] get; event C when { add { } remove { } } public /* d */ partial class "
        u"E { "
        u"} delegate int or(int a); }",
    };
    // An empty description means that no error was reported. The tree is not looked at here, so
    // these texts guard against false errors and not against a wrong structure.
    for (auto file : Files) EXPECT_EQ(DescribeErrors(*Parse(file)), "") << base::ToUtf8(file);
}

// Many of these texts are chosen because C# can be read in two ways at that point: "f(a < b, c >
// d)" passes two comparisons while "f(a<b, c>(d))" passes one generic call, "(b) - c" subtracts
// while "(int)-b" casts, and the question mark in "b is C ? d : e" belongs to a conditional and
// not to a nullable type. Taking the wrong way usually ends in an error further on.
TEST(CSharpParser, ValidStatementsHaveNoErrors) {
    constexpr std::u16string_view Statements[] = {
        u"var a = 1, b; const int C = 1, D = C; int[] e = { 1, 2, }; ref readonly int f = ref g; scoped Span<int> h = i; ;",
        u"A.B<C>.D a; A<B, C[]>? b = null; int* c; void* d; A::B.C e; global::A.B<C> f; (int a, (B b, C) c) g; nint h; "
        u"int?[] i;",
        u"delegate* unmanaged[Cdecl]<int, ref B, void> a = &c; T[]?[,]? d = null; A b = new(1) { B = 2 };",
        u"var (a, (b, _)) = c; (a, b) = (b, a); (var d, e.F) = c; (int g, string h) = c; if ((a, b) == c) { }",
        u"T A<T>(T b) where T : class => b; static int C(int d) { return d; } async Task E() { } int? F() => 1; (int, G) "
        u"H() => "
        u"(1, g); ref int I() => ref j; [K] static extern void L();",
        u"for (int i = 0, j = 1; i < n && j > m; i++, --j) continue; for (;;) break; for (i = 0; ; i += 2) ; foreach (var a "
        u"in b) "
        u"{ } foreach (var (k, v) in d) ; foreach (A[] e in f) ; await foreach (var g in h) { } while (a) ; do { } while "
        u"(b);",
        u"using (a) using (var b = c) { } using var d = e; await using var f = g; await using (h) { } lock (i) { } checked "
        u"{ } "
        u"unsafe { *p = 1; q->r = &s; } fixed (char* t = u, v = &w[0]) ;",
        u"try { throw; } catch (A a) when (a is { B: 1 }) { } catch (C) { } catch { } finally { } goto case 1; goto "
        u"default; goto "
        u"a; a: return; b: ; yield return c; yield break;",
        u"switch (a) { case 1: case 'b': { break; } case A | B: break; case C c when c.D: break; case E.F: break; case "
        u"G<H>: break; "
        u"case (int)I.J or (int)I.K: break; case nameof(L): break; case not M: break; case string: break; default: break; } "
        u"switch "
        u"(a, b) { case (1, 2): break; }",
        u"a = b switch { C c when d => 1, 1 => \"e\", F => 2, (1, _) => 3, { G.H: > 1, I: var i } j => 4, >= 5 and < 10 or "
        u"20 => 5, "
        u"[] => 6, [1, .. var k, _] => 7, L(1, _) => 8, null => 9, _ => throw e, } + f;",
        u"if (a is not null and not (B or C) && d is int e && f is { } g || h is A { } i || j is var (k, l) || m is T?) { }",
        u"a = b is C ? d : e; a = b is C ? -1 : +1; a = b as C? ?? d; a = b as int? != c; a = b ? [1, ..c] : d; a = "
        u"b?[1]?.C!.D![2];",
        u"a = b < c ? d : e; f(a < b, c > d); f(a<b, c>(d)); f<a, b>(c); f(i < n, j > m); a = b<c>.d; x = a < b && c > d;",
        u"a = (b) - c; a = (b) & c; a = (int)-b; a = (B)(c); a = (B)\"c\"; a = (B<C>)d; a = (b)[0]; a = (b)!.c; a = "
        u"(B[])[1]; a = "
        u"(B)c.D; a = ((b)); a = (b) ? c : d; a = (Func<int>)(() => 1);",
        u"a = b >> 1 >>> 2; a >>= 1; a >>>= 2; a ?\?= b ?? throw new C(); a = b >= c; a = (b > c) == (d < e); a = b[1..^2] "
        u"+ "
        u"b[..]; ",
        u"a = x => x + 1; a = (x, y) => { }; a = async x => await x; a = static async ([B] int x = 1, params int[] y) => x; "
        u"a = int "
        u"(b) => b; a = (ref int x) => ref x; a = delegate { }; a = async delegate(int x) { return x; }; a = _ => _ => 1;",
        u"a = new { B = 1, c.D, e }; a = new[] { 1 }; a = new int[2, n][]; a = new (int, int)[3]; a = new B<C> { D = { 1, 2 "
        u"}, [1] = "
        u"2 }; a = new D { { 1, \"a\" }, }; a = b with { C = 1 }; f(stackalloc[] { 1 }); a = stackalloc int[3];",
        u"a = $\"{b,5:N2}{(c ? d : e)}{{f}}\" + $@\"\\{g}\"\"\" + $$\"\"\"{{h}} {i}\"\"\" + \"j\"u8 + \"\"\"\"k\"\"\" "
        u"\"\"\"\";",
        u"a = typeof(B<,>); a = typeof(void); a = default(C)!; a = default; a = sizeof(D*); a = nameof(List<>); a = "
        u"unchecked(b + c); "
        u"a = int.Parse(d); a = base[1] + base.F(); f(a: 1, out var b, out _, ref c, in d);",
        u"a = from int b in c from d in b.E join f in g on b equals f into h where (b > 1) && d is not null let i = b "
        u"orderby i, d "
        u"descending group new { b, d } by i.J into k select k.Key; var from = 1; a = from + where; select(from);",
        u"a = (b ? c : d, e); a = (b * c + d, e); (a * b, c) = d; using (a ? b : null) { } a = b ? () => c : d; a = b ? (c, "
        u"d) => e : (f, g) => h;",
        u"try { } catch when (a) { } async(a); dynamic[i] = 1; dynamic[] a = b; var group = new A(); group.B(); var select "
        u"= join + "
        u"by; f((a, out b) => a); f((scoped ref x) => x);",
        u"while (a) { break outer; } continue outer; a = nameof(Map<,>.Count); a = [with(8), ..b]; a = b[with(1)]; a?.b = "
        u"c; extension(a); closed = union;",
        // Calls of what is named like a word between patterns, and types in front of a question mark
        u"a = o => when(o); if (!and(b)) or(c); not(d); f(() => when(1), a / or(2)); a = b is C ? when(1) : not(2); "
        u"partial(a); if (async(a)) await group; a = on with { B = 1 }; void async(int a) { } void await() { }",
        u"a = b is C ? throw d : e; a = b is C ? (D)f.G<int, H>(1) : null; a = b as C? ? -d?.e : f; a = b is C ? [] : d; "
        u"switch (a) { case B?[] c: break; case int?[]: break; case D<E, F> when (g): break; }",
    };
    // The root is passed explicitly, since Parse would otherwise read the text as a whole file.
    for (auto text : Statements)
        EXPECT_EQ(DescribeErrors(*Parse(text, DotNetGrammarRootNonTerminal::StatementList)), "") << base::ToUtf8(text);
}

// Here the structure itself is checked, which the absence of errors can't show. In "a - b - c * d"
// the product binds first and the subtractions group from the left, hence Binary(Binary(a b)
// Binary(c d)). The description names the kind of a node but not its operator, so sums,
// comparisons and shifts all appear as Binary.
TEST(CSharpParser, ExpressionsNestAsTheyBind) {
    // Some expected trees show how the parser maps C# onto its nodes: an index in square brackets
    // becomes an Invocation like a call, the keyword in "int.Parse" becomes access to Int32 in
    // System, and "int?[]" is written out as an array of System.Nullable. Numbers appear only as
    // Literal, without their value.
    struct {
        std::u16string_view text;
        std::string_view tree;
    } cases[] = {
        {u"a", "a"},
        {u"a - b - c * d", "Binary(Binary(a b) Binary(c d))"},
        {u"a || b && c == d < e >> f", "Binary(a Binary(b Binary(c Binary(d Binary(e f)))))"},
        {u"a ?? b ?? throw c", "Binary(Binary(a b) Throw(c))"},
        {u"a + b is C && d as E == f", "Binary(IsTypeOf(Binary(a b) C) Binary(TryCast(d E) f))"},
        {u"a = b ? c : d = e", "Assignment(a Conditional(b c Assignment(d e)))"},
        {u"a.b(c)[d]++", "Unary(Invocation(Invocation(MemberAccess(a b) Argument(c)) Argument(d)))"},
        {u"-a.b", "Unary(MemberAccess(a b))"},
        {u"(a)b - c", "Binary(Cast(b a) c)"},
        {u"(a) - b", "Binary(Parenthesized(a) b)"},
        {u"(1, a: b)", "TupleLiteral(TupleLiteralDeclarator(Literal) TupleLiteralDeclarator(a b))"},
        {u"int.Parse", "MemberAccess(MemberAccess(MemberAccess(System) Int32) Parse)"},
        {u"new A[1, 2][] { b }", "ObjectCreation(A[,][] Argument(Literal) Argument(Literal) Initializer(b))"},
        {u"a switch { B => c } + d", "Binary(Switch(a SwitchSection(SwitchLabel(ConstantPattern(B)) Expression(c))) d)"},
        {u"a is 1 or not 2 and > 3 or 4",
         "IsPattern(a CompoundPattern(ConstantPattern(Literal) CompoundPattern(CompoundPattern(ConstantPattern(Literal)) "
         "ConstantPattern(Literal)) ConstantPattern(Literal)))"},
        {u"a => b => c", "Lambda(Parameter(a) Expression(Lambda(Parameter(b) Expression(c))))"},
        {u"typeof(A<,>)", "TypeOf(A<,>)"},
        {u"(int?[])a", "Cast(a global::System.Nullable<global::System.Int32>[])"},
        {u"default((int a, B))", "DefaultValue(global::System.ValueTuple<a: global::System.Int32,B>)"},
        {u"from a in b select a into c where c select c",
         "Query(FromQueryOperator(RangeVariableDeclarator(a b)) "
         "SelectQueryOperator(RangeVariable(RangeVariableDeclarator(c a))) WhereQueryOperator(c) "
         "SelectQueryOperator(RangeVariable(RangeVariableDeclarator(c))))"},
    };
    for (const auto& each : cases) {
        // The data is held in a variable because both checks below read the tree that belongs to
        // it.
        auto data = CSharpParser::ParseExpression(std::u16string(each.text));
        EXPECT_EQ(DescribeTree(*data->Ast()), each.tree) << base::ToUtf8(each.text);
        // The root has to cover the entire text, so a parser that stops early or loses a closing
        // bracket in its ranges fails even if the tree looks right. The texts have no blanks at
        // either end, which is why the length can be compared directly: "-a.b" must give 4.
        EXPECT_EQ(data->Ast()->Length(), int32_t(each.text.size()));
    }
}

TEST(CSharpParser, DeclarationsKnowWhatBelongsToThem) {
    // Three types in a fixed order: C, E and J. The comments marked "lost" stand where no
    // declaration may take them: before a closing brace, before a directive, and inside a body.
    auto data = Parse(
        u"/// A\n[B] class C<T> where T : class, D, new() {\n  /// lost\n}\n#region x\nclass E {\n  /// F\n  // G\n  "
        u"static int F;\n  /// lost\n  #endregion\n  void I.H() { /// lost\n  }\n  ~E() { }\n}\ninterface J { int K(); }");
    EXPECT_EQ(DescribeErrors(*data), "");
    // These casts check nothing at run time, so the indexes below have to follow the text above.
    // Anyone who adds or moves a declaration there must adapt them, or a node is read as a type
    // that it is not.
    const auto& file = static_cast<const CompilationUnit&>(*data->Ast());
    const auto& first = static_cast<const ClassDeclaration&>(*file.members[0]);
    // An assertion and not an expectation, since the next line follows the pointer and the test
    // has to end here if it is null.
    ASSERT_TRUE(first.documentationComment);
    // The attribute between comment and class does not separate the two. The text loses its three
    // slashes but keeps the blank behind them and the line break.
    EXPECT_EQ(first.documentationComment->Text(), u" A\n");
    EXPECT_EQ(first.attributeSections.size(), 1u);
    // No modifier is written, so the class gets the default access of a type at the top level,
    // which C# calls internal and the tree calls Assembly.
    EXPECT_EQ(first.modifiers, Modifiers::Assembly);
    // The constraints "class" and "new()" are kept as flags of the type parameter. Of the three
    // constraints in the text, only D is a type, so the list checked next has one entry.
    EXPECT_TRUE(first.typeParameters[0]->hasReferenceTypeConstraint &&
                first.typeParameters[0]->hasDefaultConstructorConstraint);
    EXPECT_EQ(first.typeParameters[0]->typeConstraints.size(), 1u);

    const auto& members = static_cast<const ClassDeclaration&>(*file.members[1]).body->members;
    const auto& field = static_cast<const FieldDeclaration&>(*members[0]);
    ASSERT_TRUE(field.documentationComment);
    // The ordinary comment "// G" stands between the documentation and the field; it neither cuts
    // the tie nor becomes part of the text.
    EXPECT_EQ(field.documentationComment->Text(), u" F\n");
    // Private is added because the source gives no access for a member of a class.
    EXPECT_EQ(field.modifiers, Modifiers::Static | Modifiers::Private);
    const auto& method = static_cast<const MethodDeclaration&>(*members[1]);
    // The last documentation comment before this method stands in front of #endregion, and it must
    // not pass over the directive to the method.
    EXPECT_FALSE(method.documentationComment);
    // A method written as "void I.H()" implements a member of an interface explicitly, and keeps
    // the qualified name of that member here.
    EXPECT_EQ(method.implements[0]->ToText(), u"I.H");
    const auto& destructor = static_cast<const MethodDeclaration&>(*members[2]);
    // The comment behind the opening brace of the previous method belongs to its body and must not
    // move on to the next member.
    EXPECT_FALSE(destructor.documentationComment);
    // A destructor is stored as a method with the name of the .NET method it stands for, not with
    // the name of its class.
    EXPECT_EQ(destructor.name->text, u"Finalize");
    const auto& memberOfInterface =
        static_cast<const MethodDeclaration&>(*static_cast<const InterfaceDeclaration&>(*file.members[2]).body->members[0]);
    // Without modifiers and without a body, a member of an interface is public and abstract.
    EXPECT_EQ(memberOfInterface.modifiers, Modifiers::Public | Modifiers::Abstract);

    // #region and #endregion make one directive together, so the count is 1 and not 2. The
    // assertion protects the access to the first element below.
    ASSERT_EQ(data->PreprocessorDirectives().size(), 1u);
    EXPECT_EQ(data->PreprocessorDirectives()[0]->SourceText().substr(0, 9), u"#region x");
    // The end offset is there because the region was closed.
    EXPECT_TRUE(data->PreprocessorDirectives()[0]->EndOffset());
}

/// One mistake has one mark.
TEST(CSharpParser, ErrorsStandWhereTheyAre) {
    // Positions are line and column, both counted from 1. In the first text "class A { void B() {
    // " takes 21 characters, so c stands in column 22 and the unexpected e in column 26. If the
    // next token is on another line, the mark stays right behind the last one: for "c\n d();" that
    // is 1:23. At the end of the text it stands one past the last character, as 1:12 for a text of
    // 11.
    struct {
        std::u16string_view text;
        std::string_view errors;
    } cases[] = {
        {u"class A { void B() { c(d e); } }", "1:26 \",\" expected"},
        {u"class A { void B() { c = ; } }", "1:26 Value expected"},
        {u"class A { void B() { c\n d(); } }", "1:23 \";\" expected"},
        {u"class A { void B() { a + b; } }", "1:22 This does nothing: call, assign, await or create"},
        {u"class A { void B() { c(\"d); } }", "1:24 The closing quote is missing"},
        {u"class A { int }", "1:15 Name expected"},
        {u"class A { void b; void C { get; } B() { } }",
         "1:11 A field needs a type, 1:19 A property needs a type, 1:35 A method needs a type, and a constructor the type's "
         "name"},
        {u"class A { int B { } int C { get; get; } event D E { add { } } }",
         "1:17 An accessor is missing, 1:34 There is such an accessor already, 1:49 An event needs \"add\" and \"remove\""},
        {u"class A { volatile void B() { } public static A() { } static int this[int i] => 1; }",
         "1:11 \"volatile\" is not possible here, 1:33 \"public\" is not possible here, 1:55 \"static\" is not possible "
         "here"},
        {u"class A { void B(params int[] a, int b) { } void C(int a, this int b) { } }",
         "1:25 \"params\" is possible for the last parameter only, 1:64 Only the first parameter can have \"this\""},
        {u"class A { } using B; [assembly: C] [foo: D] class E { }",
         "1:13 \"using\" comes before all types, 1:22 Attributes of an assembly come before all types, 1:37 \"foo\" is no "
         "target here"},
        {u"class A<T> where T : new(), B { [C(D = 1, 2)] int e; }",
         "1:22 \"new()\" comes last, 1:43 Arguments without a name come first"},
        {u"class A { void B() { x = from c in d where e; x = new { 1 + 2 }; fixed (int f = g) ; } }",
         "1:45 \"select\" or \"group\" expected, 1:57 This member needs a name, 1:73 Pointer expected"},
        {u"class A { void B() { foreach (c in d) { } foreach ((var e, int f) in g) { } } }",
         "1:31 The variable of a loop needs a type"},
        {u"#region A\n#if B\nclass C { }", "1:1 \"#endregion\" expected, 2:1 \"#endif\" expected"},
        {u"class A { }\n}\nclass B { }", "2:1 This closes nothing"},
        {u"class A { [", "1:12 \"]\" expected"},
    };
    // The whole list is compared, so a second error that merely follows from the first one fails
    // the test as well.
    for (const auto& each : cases) EXPECT_EQ(DescribeErrors(*Parse(each.text)), each.errors) << base::ToUtf8(each.text);
}

// Each piece is put between two correct halves of a file. It has to cause an error, yet the field
// before it, the method behind it and the next class must keep their places.
TEST(CSharpParser, UnfinishedCodeCostsNothingBehindIt) {
    // The first half leaves the namespace and class A open, and the second closes both. With "void
    // F() {" in between, plain counting of braces would make Last a local function of F and put B
    // into A, described as "A(first F B)". The parser has to see that F was never closed.
    constexpr std::u16string_view Before = u"namespace N {\n    class A {\n        int first;\n",
                                  Behind =
                                      u"\n        int Last() {\n            return 1;\n        }\n    }\n    class B { }\n}";
    // What the parser makes of the piece itself is left open, so new entries need no expected
    // tree. They only have to contain a mistake that is certain to be reported.
    constexpr std::u16string_view Unfinished[] = {
        u"        void F() {\n            if (a) {\n                b();\n        }",
        u"        void F() {\n            a.\n        }",
        u"        void F() {\n            a = b +\n        }",
        u"        void F() {\n            a(b, (c\n        }",
        u"        void F() {\n            a);\n            b();\n        }",
        u"        void F() {\n            if\n        }",
        u"        void F() {\n            switch (a) {\n                case 1\n            b();\n        }",
        u"        void F() {\n            foreach (var a in b\n                c();\n            }\n        }",
        u"        void F() {\n            a(b => {\n                c();\n        }",
        u"        void F() {\n            var a = $\"{b\n        }",
        u"        void F() {",
        u"        void F() {\n            switch (a)\n        }",
        u"        void F() {\n            a = b switch\n        }",
        u"        void F(int a,",
        u"        void F(X out",
        u"        public override int",
        u"        private Dictionary<int,",
        u"        [Test(",
        u"        int F { get; set",
        u"        int F { get { return a;",
        u"        static readonly int[] f = new[] {\n            1, 2",
        u"        ) ] } ;",
        u"        class C",
        u"        enum C { A,",
        u"        event",
        u"        #if X\n        void F() {\n        #else\n        void F(int a) {\n        #endif\n            b(\n       "
        u" }",
    };
    for (auto unfinished : Unfinished) {
        std::u16string text = std::u16string(Before).append(unfinished).append(Behind);
        auto data = Parse(text);
        std::string members = DescribeMembers(*data->Ast());
        // The middle of the description is free, but both ends are strict. If an unfinished "class
        // C" swallowed the method, the result would be "A(first C(Last)) B", which does not end
        // with "Last) B".
        EXPECT_TRUE(members.starts_with("A(first ") && members.ends_with("Last) B")) << members << "\n"
                                                                                     << base::ToUtf8(text);
        // Recovery must not hide the mistake: keeping the members is not enough if nothing is
        // reported.
        EXPECT_FALSE(data->Errors().empty()) << base::ToUtf8(text);
    }
    // What is missing is not found on the line below.
    EXPECT_EQ(DescribeMembers(*Parse(u"class A {\n  event B\n  C D { get; }\n  E\n  F G;\n}")->Ast()), "A(D G)");
    // Closing brackets that match nothing are passed over one by one, and neither ends the class
    // nor takes the next member along.
    EXPECT_EQ(DescribeMembers(*Parse(u"class A { ) int b; ] void C() { } }")->Ast()), "A(b C)");
    // A second brace stands where the head of a type should be. The fields are still found, and as
    // no type surrounds them, their names appear without brackets.
    EXPECT_EQ(DescribeMembers(*Parse(u"namespace A {\n{\n  static B b = new B(1);\n  public int C;\n}\n}")->Ast()), "b C");
}

// Covers heads with misspelled keywords, open parameter lists, half a constraint, and too many or
// too few braces. The members must remain those of A, and D must stand beside it rather than
// inside.
TEST(CSharpParser, AnUnfinishedHeadOfATypeLeavesItsMembers) {
    // The text added below brings its own opening brace. The last head ends with one as well, so
    // two are opened and one is closed, and D must still not become a member of A.
    for (auto head : {u"record A(", u"class A(int b,", u"clas A", u"public inter A<T> : B where T : E", u"recor A(int b)",
                      u"class A where T", u"class A B", u"class A : B,\n    C D", u"class A : B,\n    C\n{"})
        EXPECT_EQ(DescribeMembers(*Parse(std::u16string(head) + u"\n{\n    public int c;\n}\nclass D { }")->Ast()),
                  "A(c) D");
    // The brace is missing.
    for (auto head : {u"class A", u"class A : B,\n    C", u"class A(int b,\n    int e) : B(b)\n    where T : B"})
        EXPECT_EQ(DescribeMembers(*Parse(std::u16string(head) + u"\n    int c;\n    void F() { }\n}\nclass D { }")->Ast()),
                  "A(c F) D");
    // The added text has no opening brace but one closing brace, so these heads leave either none
    // or two in front of the values. Both must give the same enum. The first value has to be read
    // as such although it follows "byte" or the name directly.
    for (auto head : {u"enum A", u"enum A\n{\n{", u"enum A {\n{", u"public enum A : byte"})
        EXPECT_EQ(DescribeMembers(*Parse(std::u16string(head) + u"\n    B = 1,\n    C\n}\nclass D { }")->Ast()), "A(B C) D")
            << base::ToUtf8(head);
    // The list of base types breaks off and the brace is missing too. The next line begins with
    // "public", which can't be a type, so it has to be taken as the first member and not as the
    // rest of the list.
    for (auto head : {u"class A :", u"class A : B,"})
        EXPECT_EQ(
            DescribeMembers(*Parse(std::u16string(head) + u"\n    public int c;\n    void F() { }\n}\nclass D { }")->Ast()),
            "A(c F) D");
}

// A parser that called itself once for each level could run out of stack on these texts, which
// would end the whole test program instead of failing one check. The last text has no expectation
// and only has to be finished: if each of its 30,000 angle brackets looked through all that
// follows, that would come to some 450 million steps.
TEST(CSharpParser, ReadsCodeHoweverDeepItNests) {
    // With the default count, the nested parentheses alone make a text of 60,001 characters.
    auto repeat = [](std::u16string_view part, int32_t count = 30'000) {
        std::u16string text;
        for (; count > 0; --count) text += part;
        return text;
    };
    // Some of these texts are never closed, such as the repeated "a<" or "[", so only the presence
    // of a tree is asked for and not the absence of errors. The message prints the first 20
    // characters, as the longest text has about 240,000.
    for (const std::u16string& text :
         {repeat(u"(") + u"a" + repeat(u")"), repeat(u"a + ") + u"a", repeat(u"a ? b : ") + u"a", repeat(u"a => ") + u"a",
          repeat(u"(int)") + u"a", u"a is " + repeat(u"not ") + u"b", repeat(u"a<"), repeat(u"$\"{", 500),
          repeat(u"[") + u"1"})
        EXPECT_TRUE(CSharpParser::ParseExpression(text)->Ast()) << base::ToUtf8(text.substr(0, 20));
    // Each bracket asks whether a list of types begins there.
    Parse(u"class A { int[] b = { " + repeat(u"a < b, ") + u" }; " + repeat(u"void F() { if (a) ") + u" }");
}

}  // namespace
}  // namespace veltramond::languages::csharp
