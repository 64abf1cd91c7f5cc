/*
 * Tests the parser on valid code, then on broken and on very deep code. Valid files and statements
 * must give no errors, expressions must nest as their operators bind, and declarations must carry
 * the modifiers, types and comments that VB gives them, even where nothing is written. The later
 * tests feed it mistakes and look at where they are marked and at what survives behind them. Parse
 * serves whole files and lists of statements, ParseExpression single expressions, and DescribeTree
 * turns a tree into a line to compare.
 */
#include "veltramond/languages/dotnet/vb/tests/parsed_code.h"

#include <gtest/gtest.h>

namespace veltramond::languages::vb {
namespace {

using namespace dotnet;

/// The tree on one line: "Binary(a Binary(b c))".
std::string DescribeTree(const text::parsing::IAstNode& node) {
    // Cuts the node's own description down to a short name and puts the children in brackets
    // behind it, each described by the same function. As it calls itself for each level, it suits
    // the small trees here but not those of the last test.
    std::string text = base::ToUtf8(node.Value().value_or(u""));
    // A description with a quote in it is taken to end with one too, and what is between them
    // stands for the node, without its children. In `Name "ab"` the quote is at 5 of 9 characters,
    // which gives 9 - 5 - 2 = 2 characters from 6 on, `ab`.
    if (size_t quote = text.find('"'); quote != text.npos) return text.substr(quote + 1, text.size() - quote - 2);
    // The longer ending has to come before the one it contains: `BinaryOperatorExpression` becomes
    // `Binary`, while `Expression` first would leave `BinaryOperator`. Each ending is tried once,
    // in order, so `ExpressionStatement` loses `Statement` and keeps `Expression`. The comparison
    // of sizes keeps a name from being cut to nothing.
    for (std::string_view ending : {"OperatorExpression", "Expression", "Statement", "Declaration"})
        if (text.ends_with(ending) && text.size() > ending.size()) text.resize(text.size() - ending.size());
    std::string children;
    node.ForEachChild([&](const text::parsing::IAstNode& child) {
        children += (children.empty() ? "" : " ") + DescribeTree(child);
        return true;
    });
    return children.empty() ? text : text + "(" + children + ")";
}

// Words of VB that serve as names have to pass too, such as the property `Until` and the method
// `Await`. So do lines that break behind an attribute or an opening bracket.
TEST(VBParser, ValidFilesHaveNoErrors) {
    // One `End Sub` has to do for the two heads `Sub C()` and `Sub C(d As Integer)` in the
    // branches of an `#If`. In the last file `Imports D` comes after the class C, but in another
    // branch, and so it is not out of order as it would be in one stretch of code.
    constexpr std::u16string_view Files[] = {
        u"",
        u"\n\n' only this\n",
        u"Option Strict On\noption compare text\nOption Explicit\n\nImports A, B.C\nImports D = E.F(Of Integer)\nImports "
        u"<xmlns:g=\"urn:g\">\nImports <xmlns='urn:h'>\n<Assembly: I(1, J:=2)>\n<Assembly: K, Module: L()>\n\nNamespace M.N "
        u": "
        u"End Namespace\nNamespace Global\nEnd Namespace\nNamespace Global.O\nEnd Namespace",
        u"Public MustInherit Partial Class A(Of T As {Class, New}, U As B, V)\n    Inherits C(Of T).D\n    Implements E, "
        u"F\n    "
        u"Implements G\nEnd Class\nClass B : Inherits Object : End Class\n<D()>\nFriend NotInheritable Class E\nEnd Class",
        u"Interface A(Of In T, Out U)\n Inherits B, C\n Inherits D\n Sub E(Of V)(f As T)\n Function G() As U\n ReadOnly "
        u"Property "
        u"H As Integer\n Default Property I(j As Integer) As T\n Event K As L\n Event M(n As Object)\n Class O\n End Class\n"
        u"End Interface",
        u"Enum A As Byte\n B\n <C> D = 1 << 2\n E = B Or D\nEnd Enum\nDelegate Sub F(Of T)(ByVal g As T)\nPublic Delegate "
        u"Function "
        u"H As Integer\nStructure I\n Dim J As Integer\n Public K(3) As Byte\nEnd Structure\nModule L\n Sub Main\n End "
        u"Sub\nEnd "
        u"Module",
        u"Class A\n Private a, b As Integer, c = 5, d? As Date, e(,) As Byte, f(0 To 9)() As String\n Public WithEvents g "
        u"As New "
        u"H(1) With {.I = 2}\n Friend Const J = 1, K As String = \"k\"\n Shared ReadOnly L As New List(Of Integer) From {1, "
        u"2}\n "
        u"Protected Friend M As (n As Integer, String)\nEnd Class",
        u"Class A\n Sub New()\n  MyBase.New()\n End Sub\n Public Sub New(ByVal a As Integer)\n  Me.New()\n End Sub\n Shared "
        u"Sub "
        u"New()\n End Sub\n Protected Overrides Sub Finalize()\n End Sub\n Sub B() Implements C.D, E(Of F).G\n End Sub\n "
        u"Private "
        u"Sub H(sender As Object, e As EventArgs) Handles I.Click, Me.Load, MyBase.Closing\n End Sub\n MustOverride Sub "
        u"J()\n Sub "
        u"K(Optional ByRef l As Integer = 5, ParamArray m() As Object)\n End Sub\n Public MustOverride Function N() As "
        u"Integer\n "
        u"Dim o As Integer\nEnd Class",
        u"Class A\n Property B As Integer = 1\n Property C() As New List(Of Integer)\n ReadOnly Property D As Integer\n  "
        u"Get\n   "
        u"Return 1\n  End Get\n End Property\n Default Public Property E(f As Integer) As G Implements H.I\n  <J>\n  Get\n  "
        u" Return "
        u"k\n  End Get\n  Private Set(ByVal value As G)\n   k = value\n  End Set\n End Property\n MustOverride Property L "
        u"As "
        u"Integer\n WriteOnly Property M As N\n  Set\n  End Set\n End Property\nEnd Class",
        u"Class A\n Event B(c As Integer)\n Public Event D As E Implements F.G\n Event H\n Custom Event I As J\n  "
        u"AddHandler(value "
        u"As J)\n   k.Add(value)\n  End AddHandler\n  RemoveHandler(value As J)\n  End RemoveHandler\n  RaiseEvent(sender "
        u"As "
        u"Object)\n  End RaiseEvent\n End Event\n Public Shared Operator +(l As A, m As A) As A\n  Return l\n End "
        u"Operator\n Shared "
        u"Widening Operator CType(n As A) As Integer\n End Operator\n Public Shared Operator IsTrue(o As A) As Boolean\n  "
        u"Return "
        u"True\n End Operator\nEnd Class",
        u"Module A\n Declare Auto Function B Lib \"c\" Alias \"D\" (ByVal e As Integer, f As Long) As Boolean\n Private "
        u"Declare Sub G "
        u"Lib \"h\" ()\n <DllImport(\"i\", EntryPoint:=\"J\")> _\n Public Function K() As <L> Integer\n End Function\n "
        u"Async Function "
        u"M() As Task\n  Await N()\n End Function\n Iterator Function O() As IEnumerable(Of Integer)\n  Yield 1\n End "
        u"Function\nEnd "
        u"Module",
        // Two heads of a method, and two ways to go on
        u"Class A\n#If B Then\n Sub C()\n#Else\n Sub C(d As Integer)\n#End If\n  x = 1\n End Sub\n#If E\n Dim f\n#ElseIf "
        u"G\n Dim "
        u"h\n#End If\n#Region \"i\"\n Sub J()\n#If K Then\n  l()\n#Else\n  m()\n#End If\n End Sub\n#End Region\nEnd Class",
        u"Class A\n <DllImport(\"b\")>\n Sub C(\n  <Out>\n  d As Integer, <Out> _\n  ByRef e As Integer)\n End Sub\n Sub "
        u"F(<Out> _\n  g As Integer)\n End Sub\n Property Until As Integer\n Sub Await()\n End Sub\n Dim h?() As Integer, "
        u"i?()\nEnd Class",
        u"#If A Then\nImports B\nClass C\nEnd Class\n#Else\nImports D\nClass E\nEnd Class\n#End If",
    };
    for (auto file : Files) EXPECT_EQ(DescribeErrors(*Parse(file)), "") << base::ToUtf8(file);
}

// Starts at the root for a list of statements, so the cases need no class or method around them.
TEST(VBParser, ValidStatementsHaveNoErrors) {
    // Much of this is about where a statement ends. It goes on behind `_`, an operator, a comma,
    // an opening bracket or a dot, even with a comment between, as in `b OrElse ' first`, and a
    // query goes on when the next line starts with one of its words. But `Select Case a` right
    // behind a query starts a statement. `Next j, i` closes two loops at once, the inner one
    // first. Full-width brackets and commas count like the common ones.
    constexpr std::u16string_view Statements[] = {
        u"Dim a, b As Integer, c = 1\nConst d = 1, e As String = \"f\"\nStatic g As New H\nDim i(5), j() As Integer, k As "
        u"Integer(,), l() = {1, 2}\nDim m As Integer? = Nothing, n?\nDim order = 1, from, [Select]",
        u"a = 1 : b.c(d) = e : F() : G : h.I(1, , 3) : h.J(, 2)\na += 1\na &= \"b\"\na \\= 2\na ^= 2 : a <<= 1\nMid(a, 1, "
        u"2) = "
        u"\"b\"\nCall C()\nCall New D().E()",
        u"If a Then b()\nIf a Then b() Else c()\nIf a Then b() : c() Else d() : e()\nIf a Then If b Then c() Else d()\nIf a "
        u"Then "
        u"Return Else Exit Sub\nIf a Then For i = 1 To 3 : b(i) : Next\nIf a Then b = Function() c : d()",
        u"If a Then\n b()\nElseIf c Then\n d()\nElse If e Then\n f()\nElse\n g()\nEnd If\nIf a\n b()\nEnd If\nIf a Then : "
        u"b() : End "
        u"If\nIf (New String() {\"a\", \"b\"}).Contains(x) Then\nEnd If\nIf(a) Then\nEnd If",
        u"Select Case a\n Case 1, 3 To 5, Is > 10\n  b()\n Case < 3 : c()\n Case \"a\" To \"b\", d\n Case Else\n  e()\nEnd "
        u"Select\nSelect a\nEnd Select",
        u"For i = 1 To 10 Step 2\n Continue For\nNext i\nFor i As Integer = 0 To n - 1\n For j = 10 To 1 Step -1\n  a(i, j) "
        u"= 0\nNext "
        u"j, i\nFor Each x In y\n Exit For\nNext\nFor Each x As A(Of B) In\n c\nNext x\nFor a.b = 1 To 2\nNext",
        u"Do While a\n b()\nLoop\nDo\nLoop Until c\nDo\n Exit Do\nLoop\nDo Until d : e() : Loop\nWhile f\n Continue "
        u"While\nEnd While",
        u"Try\n a()\nCatch ex As B When ex.C\n Throw\nCatch d As E\n Throw New F(\"g\", d)\nCatch\nFinally\n h()\nEnd "
        u"Try\nUsing a As "
        u"New B(), c = D()\nEnd Using\nUsing e\nEnd Using\nWith a.b\n .c = 1\n .D()\n !e = .f!g\nEnd With\nSyncLock h\nEnd "
        u"SyncLock",
        u"On Error GoTo Handler\nOn Error Resume Next\nOn Error GoTo 0\nOn Error GoTo -1\nGoTo 10\n10:\nx: y = "
        u"1\nHandler:\nResume "
        u"Next\nResume\nResume x\nError 5\nEnd\nStop\nErase a, b\nReDim a(5)\nReDim Preserve a.b(5, 0 To 6), c(d)",
        u"AddHandler a.B, AddressOf c\nRemoveHandler a.B, AddressOf Me.D\nAddHandler a.B, Sub(s, e) f()\nAddHandler a.B, "
        u"Sub()\n   "
        u"c()\n  End Sub\nRaiseEvent E(Me, EventArgs.Empty)\nRaiseEvent F\nReturn\nReturn a",
        u"a = b + c _\n  + d _ ' why\n  + e\na = b +\n  c &\n  \"d\"\na = F(\n  1,\n  2\n)\na = {\n 1,\n 2\n}\na = b.\n  "
        u"C().\n  "
        u"Select(d)\na = If(b,\n  c, d)\na =\n  If(b, c, d)\na = b AndAlso\n If(c, d)\na = b OrElse ' first\n c",
        u"a = Function(x) x * 2\na = Function(x As Integer) As Integer\n  Return x\n End Function\na = Sub() b = 1\na = "
        u"Sub() If b "
        u"Then c()\na = Async Function() Await b()\na = Async Sub()\n Await c()\nEnd Sub\nf(Sub()\n  g()\n End Sub, "
        u"Function()\n    "
        u"Return 1\n   End Function).H()",
        u"a = From b In c Where b.D > 1 Select b.E\na = From b In c, d In b.F\n    Where b.G = d\n    Order By b.H "
        u"Descending, d\n    "
        u"Skip 1 Take While b.I\n    Distinct\n    Let j = b.K, l = 1\n    Select m = b, d\na = Aggregate x In y Into "
        u"Sum(x.Z), "
        u"Count()\nSelect Case a\nEnd Select",
        u"a = From b In c Join d In e On b.F Equals d.F And b.G Equals d.G Select b\na = From b In c Group Join d In e On "
        u"b.F Equals "
        u"d.F Into g = Group, Count()\na = From b In c Group order By k = b.K Into g = Group Where g.Any() Select k\na = "
        u"From b "
        u"In c\n    Group "
        u"By b.L,\n  "
        u"b.M Into N = Sum(b.O)\n    Select L, N",
        u"a = <b c=\"d\"><%= e %><f/></b>\na = <?xml version=\"1.0\"?>\n<b>\n x\n</b>\na = b.<c>.Value + b...<d>(0).@e + "
        u"b.@<f-g>\na = GetXmlNamespace(h) & GetXmlNamespace(h-1.i)\nF(<i/>)\na = <!-- j -->",
        u"a = New B With {.C = 1, .D = E}\na = New With {Key .F = 1, g.H, Key .I = 2}\na = New J(1)\na = New K\na = New "
        u"Integer(5) "
        u"{}\na = New String() {\"a\"}\na = New Integer(,) {{1, 2}, {3, 4}}\na = New List(Of L) From {\n  New L, New L}\na "
        u"= New M() "
        u"{New M With {.N = 1}}",
        u"a = CInt(b) + CType(c, D) + DirectCast(e, F()) + TryCast(g, H(Of I)).J\na = TypeOf b Is C AndAlso TypeOf d IsNot "
        u"E\na = "
        u"GetType(F) Is GetType(G(Of ,)) OrElse GetType(Integer())\na = NameOf(b.C)\na = Integer.Parse(d) + MyClass.E + "
        u"Global.F.G",
        u"a = Not b = c And Not Not d\na = - -b ^ -c\na = b Mod c \\ d\na = b Like \"c*\" Xor d Is Nothing\na = (1, "
        u"b:=2)\na = "
        u"(b).C\na = b?.C?(0)?!d\na = #1/1/2000# + 1.5F + &HFFL + \"c\"c\na = IIf(b, c, d)\na = x!b",
        u"a = $\"{b,5:N2}{If(c, \"d\")}{{e}}\"\nDebug.Print(\"a\" & vbCrLf & \"b\") : REM c\nDim s$ = \"a\", i% = 1\ns = i "
        u"& \"b\"\nF "
        u"(1)\nb = a < c OrElse a > d",
        u"If a AndAlso\n  If(b, c) Then\n d()\nEnd If\na = b. ' why\n  Select(c).\n  Where(d)\na = From x\n  In y\n  Select "
        u"x\nReDim Preserve Me.x(3)\nWith a\n ReDim Preserve .x(3)\nEnd With\nReDim preserve(3)\nf（1， 2）",
        u"a = <<%= b %>/>\n\uFEFFc = <<%= d %>><e/></>",
        u"a = \"b\" & _\n  Mid(c, 1, 10) Or\n  Yield(1)\na = Await _\n  b()\nDo\nLoop _\n  Until c\na = New Integer?(3) "
        u"{}\nDim d As "
        u"New List(Of\n  Integer)\nWith e\n ?.F()\n g = !Case & ?.H\nEnd With",
        u"a = From b In c.D(Function(e)\n   Return e\n  End Function)\n  Where b.F Order By b.End\n  Group b By b.G Into\n  "
        u"Group Skip !H\nIf a.Any(Function(b)\n   Return b\n  End Function) Then c() Else d()\na = From b In New C() From d "
        u"In b.E",
        u"a = \"b\nc\" & d & \"e\nf\"\nf(\"a\nb\", \"c\nd\")\na = $\"b{c(\n  \"d\")}\n e\"",
    };
    for (auto text : Statements)
        EXPECT_EQ(DescribeErrors(*Parse(text, DotNetGrammarRootNonTerminal::StatementList)), "") << base::ToUtf8(text);
}

// The trees show nesting and names but no operators. `a - b - c * d` gives `Binary(Binary(a b)
// Binary(c d))`: equal operators group from the left, and `*` binds tighter than `-`. Powers group
// from the left as well, so 2 ^ 3 ^ 4 is (2 ^ 3) ^ 4. A sign is weaker than the power behind it
// but may start an exponent: `-a ^ -b * c` is (-(a ^ (-b))) * c.
TEST(VBParser, ExpressionsNestAsTheyBind) {
    // `Not` binds weaker than a comparison and stronger than `And`, so `Not a = b And c` is (Not
    // (a = b)) And c, whereas `Await a * b` waits for `a` alone.
    struct {
        // Some trees differ from the text because VB is put into common terms: `Integer` becomes
        // System.Int32, the sizes in `New A(1, 2)()` turn into arguments and into the rank of
        // `A[,][]`, and the `Equals` pairs of a join become two new objects, one for each side,
        // with a.E and a in the first and c.E and c in the second.
        std::u16string_view text;
        std::string_view tree;
    } cases[] = {
        {u"a", "a"},
        {u"a - b - c * d", "Binary(Binary(a b) Binary(c d))"},
        {u"a Xor b Or c And d = e & f + g", "Binary(a Binary(b Binary(c Binary(d Binary(e Binary(f g))))))"},
        {u"2 ^ 3 ^ 4", "Binary(Binary(Literal Literal) Literal)"},
        {u"a Mod b \\ c / d", "Binary(a Binary(b Binary(c d)))"},
        {u"Not a = b And c", "Binary(Unary(Binary(a b)) c)"},
        {u"Not Not a Is b", "Unary(Unary(Binary(a b)))"},
        {u"-a ^ -b * c", "Binary(Unary(Binary(a Unary(b))) c)"},
        {u"Await a * b", "Binary(Await(a) b)"},
        {u"a.b(c)!d", "MemberAccess(Invocation(MemberAccess(a b) Argument(c)) d)"},
        {u"a?.b.<c>.@d", "MemberAccess(MemberAccess(MemberAccess(a b) <c>) d)"},
        {u"(1, a:=b)", "TupleLiteral(TupleLiteralDeclarator(Literal) TupleLiteralDeclarator(a b))"},
        {u"Integer.Parse(CInt(a))",
         "Invocation(MemberAccess(MemberAccess(MemberAccess(System) Int32) Parse) Argument(Cast(a global::System.Int32)))"},
        {u"New A(1, 2)() {b}", "ObjectCreation(A[,][] Argument(Literal) Argument(Literal) Initializer(b))"},
        {u"New With {Key .A = 1, b.C}", "ObjectCreation(Initializer(Assignment(A Literal) MemberAccess(b C)))"},
        {u"TypeOf a IsNot B(Of C)", "Unary(IsTypeOf(a B<C>))"},
        {u"GetType(A(Of ,))", "TypeOf(A<,>)"},
        {u"CType(a, (b As Integer?, C()))",
         "Cast(a global::System.ValueTuple<b: global::System.Nullable<global::System.Int32>,C[]>)"},
        {u"If(a, b)", "Conditional(a b)"},
        {u"Function(a?, b() As C) a", "Lambda(Parameter(a global::System.Nullable) Parameter(b C[]) Return(a))"},
        {u"Sub() a = b", "Lambda(Expression(Assignment(a b)))"},
        {u"From a In b Join c In d On a.E Equals c.E And a Equals c Select f = a",
         "Query(FromQueryOperator(RangeVariableDeclarator(a b)) JoinQueryOperator(RangeVariableDeclarator(c d) "
         "ObjectCreation(Initializer(MemberAccess(a E) a)) ObjectCreation(Initializer(MemberAccess(c E) c))) "
         "SelectQueryOperator(RangeVariable(RangeVariableDeclarator(f a))))"},
    };
    for (const auto& each : cases) {
        auto data = VBParser::ParseExpression(std::u16string(each.text));
        EXPECT_EQ(DescribeTree(*data->Ast()), each.tree) << base::ToUtf8(each.text);
        // The root has to span the whole text, or a parser that stops early with a fitting tree
        // would pass.
        EXPECT_EQ(data->Ast()->Length(), int32_t(each.text.size()));
    }
}

// The casts below are unchecked and rely on the order of the text: class C, module H, structure P
// and interface S are members 0 to 3, and the region between them is none. Whoever adds a
// declaration to the text has to move the indexes.
TEST(VBParser, DeclarationsKnowWhatBelongsToThem) {
    // Each comment with `lost` stands where it must belong to nothing: before `End Class`, before
    // `#End Region`, and behind the head of a method on the same line.
    auto data = Parse(
        u"''' A\n<B> Class C(Of T As {Class, D, New})\n  Inherits E\n  Implements F, G\n  ''' lost\nEnd Class\n#Region "
        u"\"x\"\nModule H\n  ''' I\n  ' J\n  Dim I, K As Integer\n  ''' lost\n#End Region\n  Sub L() ''' lost\n  End "
        u"Sub\n  ''' M\n  Property M As New N(Of O)\nEnd Module\nStructure P\n  Dim Q(2, 3), R?\nEnd Structure\n"
        u"Interface S\n  Event T\n  Enum U\n  End Enum\nEnd Interface");
    EXPECT_EQ(DescribeErrors(*data), "");
    const auto& file = static_cast<const CompilationUnit&>(*data->Ast());
    const auto& first = static_cast<const ClassDeclaration&>(*file.members[0]);
    ASSERT_TRUE(first.documentationComment);
    EXPECT_EQ(first.documentationComment->Text(), u" A\n");
    EXPECT_EQ(first.attributeSections.size(), 1u);
    // No access is written, so a type at the top of a file gets that of `Friend`.
    EXPECT_EQ(first.modifiers, Modifiers::Assembly);
    // Of the constraints `{Class, D, New}`, `Class` and `New` become flags, and D alone stays in
    // the list of types.
    EXPECT_TRUE(first.typeParameters[0]->hasReferenceTypeConstraint &&
                first.typeParameters[0]->hasDefaultConstructorConstraint);
    EXPECT_EQ(first.typeParameters[0]->typeConstraints.size(), 1u);
    // E from `Inherits` and F and G from `Implements` share one list.
    EXPECT_EQ(first.baseTypes.size(), 3u);

    const auto& module = static_cast<const ClassDeclaration&>(*file.members[1]);
    EXPECT_TRUE(module.IsStandardModule());
    // A module is a class that cannot be inherited, with `Friend` access by default.
    EXPECT_EQ(module.modifiers, Modifiers::Final | Modifiers::Assembly);
    const auto& field = static_cast<const FieldDeclaration&>(*module.body->members[0]);
    ASSERT_TRUE(field.documentationComment);
    // The plain comment `' J` between the two does not part the documentation from its field.
    EXPECT_EQ(field.documentationComment->Text(), u" I\n");
    // Members of a module are static without saying so. `Dim` makes a field private here, while
    // the method below is public by default.
    EXPECT_EQ(field.modifiers, Modifiers::Static | Modifiers::Private);
    EXPECT_EQ(field.declarators.size(), 2u);
    EXPECT_EQ(field.declarators[0]->type->ToText(), u"global::System.Int32");
    // Both names share the one `As Integer`, but each gets a type node of its own.
    EXPECT_NE(field.declarators[0]->type, field.declarators[1]->type);
    const auto& method = static_cast<const MethodDeclaration&>(*module.body->members[1]);
    // Neither comment near the method counts: one is cut off by `#End Region`, the other stands
    // behind the head.
    EXPECT_FALSE(method.documentationComment);
    EXPECT_EQ(method.modifiers, Modifiers::Static | Modifiers::Public);
    const auto& property = static_cast<const PropertyDeclaration&>(*module.body->members[2]);
    EXPECT_TRUE(property.documentationComment);
    // `As New N(Of O)` gives type and value at once, and the type is read from it.
    EXPECT_EQ(property.type->type->ToText(), u"N<O>");
    const auto& array =
        static_cast<const FieldDeclaration&>(*static_cast<const StructureDeclaration&>(*file.members[2]).body->members[0]);
    // In a structure `Dim` means public, not private as in a module.
    EXPECT_EQ(array.modifiers, Modifiers::Public);
    // Nothing says what the elements are, but the two bounds of `Q(2, 3)` still give a rank of
    // two.
    EXPECT_EQ(array.declarators[0]->type->ToText(), u"[,]");
    const auto& inInterface = static_cast<const InterfaceDeclaration&>(*file.members[3]).body->members;
    // An event without `As` gets a delegate declaration of its own, even with no parameters.
    EXPECT_TRUE(static_cast<const InterfaceEventDeclaration&>(*inInterface[0]).delegateDeclaration);
    // Inside an interface a type is public by default, not `Friend` as at the top of a file.
    EXPECT_EQ(static_cast<const EnumerationDeclaration&>(*inInterface[1]).modifiers, Modifiers::Public);

    // `#Region` and `#End Region` together make one directive, which has an end because the second
    // was found.
    ASSERT_EQ(data->PreprocessorDirectives().size(), 1u);
    EXPECT_TRUE(data->PreprocessorDirectives()[0]->EndOffset());

    auto other = Parse(u"Option Strict Off");
    const auto& option =
        static_cast<const CompilationUnitOption&>(*static_cast<const CompilationUnit&>(*other->Ast()).members[0]);
    EXPECT_TRUE(option.name == u"Strict" && option.value == u"Off");
}

/// One mistake has one mark.
TEST(VBParser, ErrorsStandWhereTheyAre) {
    struct {
        // A wrong end still closes its block: `End Function` in `Sub B()` brings one message, and
        // the class goes on. `f =` at the end of a line is no mistake by itself, as the expression
        // goes on in the next one.
        std::u16string_view text;
        std::string_view errors;
    } cases[] = {
        {u"Class A\n Sub B()\n  If c Then\n   d()\n End Sub\nEnd Class", "4:7 \"End If\" expected"},
        {u"Class A\n Sub B()\n  For Each c In d\n End Sub\nEnd Class", "3:18 \"Next\" expected"},
        {u"Class A\n Sub B()\n End Function\nEnd Module", "3:6 \"Sub\" expected, 4:5 \"Class\" expected"},
        {u"Class A\n Sub B()\n  End If\n  c()\n End Sub\nEnd Class", "3:3 This closes nothing"},
        {u"Class A\n Sub B()\n  c(d e)\n  f =\n  g = \"h\n End Sub\nEnd Class",
         "3:7 \",\" expected, 5:7 The closing quote is missing"},
        {u"Class A\n Sub B()\n  a b\n  c.\n End Sub\nEnd Class", "3:5 End of the line expected, 4:5 Name expected"},
        {u"Class A\n Public\n x = 1\n Dim As Integer\nEnd Class",
         "2:8 Member expected, 3:2 Member expected, 4:6 Member expected"},
        {u"Class A\n Sub B()\n  c = <d>\n e f</d\n End Sub\n Sub G()\n  If h > 1 Then i()\n End Sub\nEnd Class",
         "3:7 The end of the XML is missing"},
        {u"Class A", "1:8 \"End Class\" expected"},
        {u"Class A\n Const B As C\n Dim d = IIf(e, f)\nEnd Class", "2:14 \"=\" expected, 3:18 \",\" expected"},
        {u"Shared Class A\n ReadOnly Sub B()\n End Sub\n MustOverride Sub C()\nEnd Class",
         "1:1 \"Shared\" is not possible here, 2:2 \"ReadOnly\" is not possible here"},
        {u"Option Strict Maybe\nOption Foo\nImports A\nOption Infer On\nClass B\nEnd Class\nImports C\n<Assembly: D>",
         "1:8 \"Option Strict\" is \"On\" or \"Off\", 2:8 There is no such option, 4:1 \"Option\" comes first, 7:1 "
         "\"Imports\" comes before all types and attributes, 8:1 Attributes of an assembly come before all types"},
        {u"Class A\n <B(C:=1, 2)>\n Declare Foo Sub D Lib \"e\"\n Sub F() Implements G.H(Of I)\n End Sub\nEnd Class\nSub "
         u"J()\nEnd "
         u"Sub",
         "2:11 Arguments without a name come first, 3:10 \"Ansi\", \"Auto\" or \"Unicode\" expected, 4:21 Member of an "
         "interface expected, 7:1 This belongs in a type"},
    };
    // All messages are compared as one string, so a mark too many fails just like a missing one.
    for (const auto& each : cases) EXPECT_EQ(DescribeErrors(*Parse(each.text)), each.errors) << base::ToUtf8(each.text);
}

TEST(VBParser, UnfinishedCodeCostsNothingBehindIt) {
    // `If a Then _` lacks its `End If` besides the rest of its line, but must still bring a single
    // error.
    for (std::u16string_view unfinished :
         {u"If a Then _", u"a = $\"b", u"a = \"b", u"a = <b>\n  <c>to be or not</c>", u"a = <!-- b", u"a = <b><![CDATA[c"}) {
        // The quotes of `"d"` and the `-->` further down are bait: an unfinished text or XML
        // comment that ran on to them would swallow `End Sub` and the start of the next
        // declaration.
        auto data = Parse(u"Class A\n Sub B()\n  " + std::u16string(unfinished) +
                          u"\n End Sub\n Dim c = \"d\", e = <!-- f -->\n Sub G()\n End Sub\nEnd Class\nClass H\nEnd Class");
        const auto& file = static_cast<const CompilationUnit&>(*data->Ast());
        ASSERT_EQ(file.members.size(), 2u) << base::ToUtf8(unfinished);
        // These are B, the one field declaration with c and e, and G.
        EXPECT_EQ(static_cast<const ClassDeclaration&>(*file.members[0]).body->members.size(), 3u)
            << base::ToUtf8(unfinished);
        EXPECT_EQ(data->Errors().size(), 1u) << base::ToUtf8(unfinished);
    }
    // What stands where it likes is no mistake because something else is.
    EXPECT_EQ(DescribeErrors(*Parse(u"Class A\n Sub B()\n  If a Then\n End Sub\n Sub C()\nd(Sub()\n  e()\n     End Sub)\n "
                                    u"End Sub\nSub F()\nEnd Sub\nEnd Class")),
              "3:12 \"End If\" expected");
}

// With 30,000 levels, a parser that called itself for each one would be likely to run out of
// stack, so a failure here may be a crash and not a wrong value. What is asked for is a result,
// however many errors it has. The trees are dropped again after each check, so freeing them has to
// bear the depth too.
TEST(VBParser, ReadsCodeHoweverDeepItNests) {
    auto repeat = [](std::u16string_view part, int32_t count = 30'000) {
        std::u16string text;
        for (; count > 0; --count) text += part;
        return text;
    };
    // Some of these are closed and valid, while others, such as `a(` and `{`, are never closed, so
    // that the way out of a mistake is tried at full depth as well. The interpolated strings nest
    // only 500 deep.
    for (const std::u16string& text :
         {repeat(u"(") + u"a" + repeat(u")"), repeat(u"a + ") + u"a", repeat(u"Not ") + u"a", repeat(u"- ") + u"a",
          repeat(u"Function(a) ") + u"a", repeat(u"If(a, ") + u"b", repeat(u"a("), repeat(u"New A("), repeat(u"{"),
          repeat(u"From a In "), repeat(u"<a>"), repeat(u"$\"{", 500), repeat(u"Await ") + u"a"})
        EXPECT_TRUE(VBParser::ParseExpression(text)) << base::ToUtf8(text.substr(0, 20));
    // Here whole lines make up the depth: blocks without an end, ends without a block such as `End
    // If`, and `If` blocks that meet `End While`. They all stand inside a class and a method that
    // are never closed either.
    for (const std::u16string& lines :
         {repeat(u"If a Then\n"), repeat(u"If a Then "), repeat(u"For i = 1 To 2\n") + repeat(u"Next\n"),
          repeat(u"Class A\n"), repeat(u"f(Sub()\n"), repeat(u"Sub A()\n"), repeat(u"End If\n"), repeat(u"a.\n"),
          repeat(u"If a\n") + repeat(u"End While\n"), repeat(u"#If a\n"), repeat(u"a = \"\n"),
          u"Dim a, b As " + repeat(u"A(Of ")})
        EXPECT_TRUE(Parse(u"Class B\nSub C()\n" + lines)->Ast()) << base::ToUtf8(lines.substr(0, 20));
}

}  // namespace
}  // namespace veltramond::languages::vb
