/*
 * Pins down how C# and VB are laid out: where lines break, how deep they stand and where blanks go
 * between tokens. Most tests give a table of inputs and results to ExpectFormatted, which uses one
 * formatter for the table and formats each result once more, so an expected text must also be one
 * that formatting leaves alone. The other tests cover input that has to come back unchanged and
 * the formatting of a selected range. One level of indentation is two blanks in the expected
 * texts.
 */
#include "veltramond/languages/dotnet/editing/text_formatter.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/shared/tests/formatted_text.h"

#include <gtest/gtest.h>

namespace veltramond::languages::dotnet {
namespace {

using text::TextRange;

struct Case {
    std::u16string_view text, formatted;
};

/// The second time there is nothing to do.
void ExpectFormatted(const LayoutRules& rules, std::initializer_list<Case> cases, bool isBraceOnNewLine = false) {
    DotNetTextFormatter formatter(rules);
    formatter.SetIsOpeningBraceOnNewLine(isBraceOnNewLine);
    for (const auto& each : cases) {
        auto formatted = FormatText(formatter, each.text, {});
        EXPECT_EQ(base::ToUtf8(formatted), base::ToUtf8(each.formatted));
        // Feeds in the actual result, not the expected one, so that a wrong layout still shows
        // whether it is at least stable.
        EXPECT_EQ(base::ToUtf8(FormatText(formatter, formatted, {})), base::ToUtf8(formatted));
    }
}

// An else lines up with the if it belongs to: of the two in the nested case, the first goes to two
// blanks with the inner if, the second to none with the outer one. Stacked using lines stay level.
// Labels stand one level inside their switch and statements two, but a block behind a label joins
// its line, as in case 3: {. A comment before a label takes the level of the label.
TEST(CSharpTextFormatter, GivesStatementsTheirLines) {
    // Directives go to the first column. Code under #if false moves as one piece: its first line
    // goes from six blanks to two, and the others lose the same four, so _d goes from nine to
    // five. The second line of the verbatim string keeps its two blanks, as they are part of the
    // value.
    ExpectFormatted(
        CSharpLayoutRules,
        {
            {u"class A{}", u"class A {\n}\n"},
            {u"if (a) {b();}", u"if (a) {\n  b();\n}\n"},
            {u"class A\n\n{\nint b;\nvoid F()\n{\nb=1;}}", u"class A {\n  int b;\n  void F() {\n    b = 1;\n  }\n}\n"},
            {u"if (a)\nb();\nelse if (c)\nd();\nelse\ne();\nf();",
             u"if (a)\n  b();\nelse if (c)\n  d();\nelse\n  e();\nf();\n"},
            {u"if (a)\nif (b)\nc();\nelse\nd();\nelse\ne();",
             u"if (a)\n  if (b)\n    c();\n  else\n    d();\nelse\n  e();\n"},
            {u"do\na();\nwhile (b);\nc();", u"do\n  a();\nwhile (b);\nc();\n"},
            {u"using (a)\nusing (b)\n{\nc();\n}\nd();", u"using (a)\nusing (b) {\n  c();\n}\nd();\n"},
            {u"try\n{\na();\n}\ncatch (B)\n{\n}\nfinally\n{\nc();\n}",
             u"try {\n  a();\n}\ncatch (B) {\n}\nfinally {\n  c();\n}\n"},
            {u"switch (a) {\ncase 1:\ncase 2:\nb();\nbreak;\n// last\ndefault:\nc();\nbreak;\ncase 3:\n{\nd();\n}\n}",
             u"switch (a) {\n  case 1:\n  case 2:\n    b();\n    break;\n  // last\n  default:\n    c();\n    break;\n"
             u"  case 3: {\n    d();\n  }\n}\n"},
            // What stands on one line stays there, unless there are statements in it.
            {u"class A {\nint B{get;private set;}=1;\nint C{get{return 1;}}\nint D{get{a();return 1;}}}",
             u"class A {\n  int B {get; private set;} = 1;\n  int C {get {return 1;}}\n  int D {\n    get {\n      a(); "
             u"return 1;\n    }\n  }\n}\n"},
            {u"var a=new A{B=1,C={2,3}};\nvar b = new[]\n{\n1,\n2\n};",
             u"var a = new A {B = 1, C = {2, 3}};\nvar b = new[] {\n  1,\n  2\n};\n"},
            // Who writes values knows best where their lines end.
            {u"a = new[] { 1, 2,\n3 };\nb(new C {\nD = 4 }, 5);", u"a = new[] { 1, 2,\n  3 };\nb(new C {\n  D = 4 }, 5);\n"},
            {u"F(a =>\n{\nb();\n}, () => { });", u"F(a => {\n  b();\n}, () => { });\n"},
            {u"var a = b switch\n{\n1 => c,\n_ => d\n};\ne();", u"var a = b switch {\n  1 => c,\n  _ => d\n};\ne();\n"},
            {u"class A<T>\nwhere T : new() {\nint b;\n}", u"class A<T>\nwhere T : new() {\n  int b;\n}\n"},
            {u"switch (a) {\ncase B when\nc?.D == E: {\nf();\n}\n}",
             u"switch (a) {\n  case B when\n  c?.D == E: {\n    f();\n  }\n}\n"},
            {u"enum A {\nB,\nC = 1,\n}", u"enum A {\n  B,\n  C = 1,\n}\n"},
            // Lines that go on move with the statement that they belong to.
            {u"{\na(b,\n  c)\n   .d();\n}", u"{\n  a(b,\n    c)\n     .d();\n}\n"},
            {u"{\n  #if A\n/// <b/>\n[B]\nint c; // d\n\n\n  }  \n", u"{\n#if A\n  /// <b/>\n  [B]\n  int c; // d\n\n\n}\n"},
            // Comments move as a whole, and so does code that is left out.
            {u"{\n/* a\n * b */\nc(); /* d\n  e */\n}", u"{\n  /* a\n   * b */\n  c(); /* d\n    e */\n}\n"},
            {u"{\n      a();\n#if false\n      // b\n      if (c)\n         _d = @\"\n  e\"; /* f\n       */\n   #endif\n}",
             u"{\n  a();\n#if false\n  // b\n  if (c)\n     _d = @\"\n  e\"; /* f\n   */\n#endif\n}\n"},
        });
    // The option moves braces around statements to a line of their own and drops empty lines in
    // front of them. The braces of new C { D = 1 } hold values and stay where they are.
    ExpectFormatted(CSharpLayoutRules,
                    {{u"if (a) {b();}\nvar c = new C { D = 1 };", u"if (a)\n{\n  b();\n}\nvar c = new C { D = 1 };\n"},
                     {u"void F()\n\n\n{\n}", u"void F()\n{\n}\n"}},
                    true);
}

TEST(CSharpTextFormatter, SetsBlanksBetweenTokens) {
    // Where a sign can mean two things, the blanks stay as typed: a<b might begin type arguments,
    // int* p and int *q are both kept, and so are - 1 and -1 at the start of a statement. Behind
    // an operator a minus belongs to its operand, so a- -b becomes a - -b. The holes of an
    // interpolated string are not touched.
    ExpectFormatted(CSharpLayoutRules,
                    {
                        {u"x . y(a , b) ;a=b;return ;x ++;! x;- 1;-1;", u"x.y(a, b); a = b; return; x++; !x; - 1; -1;\n"},
                        {u"if(a)b=(int)x;c=typeof (A);d=new ();e = default (A);",
                         u"if (a) b = (int)x; c = typeof(A); d = new(); e = default(A);\n"},
                        {u"a?.b();F()?.c; List<int[]> d; a?[0]; e ?? f; g! .h; a<b; i = j ? -1 : +2;",
                         u"a?.b(); F()?.c; List<int[]> d; a?[0]; e ?? f; g!.h; a<b; i = j ? -1 : +2;\n"},
                        {u"a- -b;a*b;int* p=&c;int *q;d=a&b;for(;;) ;e[ 1..^2 ];this [0];",
                         u"a - -b; a * b; int* p = &c; int *q; d = a & b; for (;;); e[1..^2]; this[0];\n"},
                        {u"a=$\"{ b }  c { d( e ) }\"+@\"  f \"+'g';", u"a = $\"{ b }  c { d( e ) }\" + @\"  f \" + 'g';\n"},
                    });
}

/// Of some things nobody knows what they mean, or where they end.
TEST(DotNetTextFormatter, LeavesTheUnfinishedAlone) {
    DotNetTextFormatter csharp(CSharpLayoutRules), vb(VBLayoutRules);
    // Not even a final line break is added to an open string or comment. With a brace too few or
    // too many the depth is unknown, so crooked lines such as those around c() stay too.
    for (std::u16string_view text : {u"a = \"open  (\nb;\n", u"a = @\"open\n  b", u"a; /*  b\n  c", u"a = $\"{b}  c\nd;\n",
                                     u"\n", u"class A\n{\n    void B()\n {\n   c();\n    }\n", u"a.\n    b();\n}\n",
                                     u"class A { # region B\n}\n", u"a(\"b\n{0}\", c);\n"})
        EXPECT_EQ(base::ToUtf8(FormatText(csharp, text, {})), base::ToUtf8(text));
    // In the second text End Sub arrives while the If is still open, so its lines stay crooked.
    // The underscore in b_ has no blank before it and so belongs to the name instead of continuing
    // the line.
    for (std::u16string_view text : {u"a = $\"{b}  c\nd\n", u"Sub A()\n      If b Then\n   c()\nEnd Sub\n", u"a = b_\n",
                                     u"a = </b c/>\n", u"a = <b c=<%= 1 %>>\n<!-- d -->\n<%= e\n"})
        EXPECT_EQ(base::ToUtf8(FormatText(vb, text, {})), base::ToUtf8(text));
}

TEST(VBTextFormatter, GivesStatementsTheirLines) {
    // Next j, i closes both loops and therefore stands level with the outer For. Words count by
    // their place: the Next of On Error Resume Next closes nothing, Of T As Class opens nothing,
    // and AddHandler opens a block within a Custom Event. An If with its statement behind Then has
    // no block, so c() stays level. A line continued with an underscore keeps the level of its
    // statement.
    ExpectFormatted(
        VBLayoutRules,
        {
            {u"For i = 1 To 2\nFor j = 1 To 2\na()\nNext j, i\nb = Function(c) (c.D)",
             u"For i = 1 To 2\n  For j = 1 To 2\n    a()\nNext j, i\nb = Function(c) (c.D)\n"},
            // Nothing moves between quotes, nor in XML.
            {u"a=\"b\n   c  d\"&\"e\n f\"\ng=$\"{h(\n 1)}   i\"\nj=<k>\n  l   m\n</k>",
             u"a = \"b\n   c  d\" & \"e\n f\"\ng = $\"{h(\n 1)}   i\"\nj = <k>\n  l   m\n</k>\n"},
            {u"If a Then\nb()\nElse\nc()\nEnd If", u"If a Then\n  b()\nElse\n  c()\nEnd If\n"},
            {u"If a Then b()\nc()", u"If a Then b()\nc()\n"},
            {u"Select Case x\nCase 1\nf()\nCase Else\ng()\nEnd Select\nh()",
             u"Select Case x\n  Case 1\n    f()\n  Case Else\n    g()\nEnd Select\nh()\n"},
            {u"If a Then\nSelect Case x\nCase Else\ng()\nEnd Select\nEnd  If\nh()",
             u"If a Then\n  Select Case x\n    Case Else\n      g()\n  End Select\nEnd If\nh()\n"},
            {u"Do\nx()\nLoop While y\nFor i = 1 To 3\nOn Error Resume Next\nNext\nUsing a\nb()\nEnd Using",
             u"Do\n  x()\nLoop While y\nFor i = 1 To 3\n  On Error Resume Next\nNext\nUsing a\n  b()\nEnd Using\n"},
            {u"Class A\nPublic Property B As Integer\nSub C(Of T As Class)()\nDim o = New C With {.A = "
             u"1}\nd(Sub(e)\nf()\nEnd Sub)\n"
             u"g()\nEnd Sub\nPublic Custom Event E As F\nAddHandler(value As F)\nEnd AddHandler\nEnd Event\nEnd Class",
             u"Class A\n  Public Property B As Integer\n  Sub C(Of T As Class)()\n    Dim o = New C With {.A = 1}\n    "
             u"d(Sub(e)\n      f()\n"
             u"    End Sub)\n    g()\n  End Sub\n  Public Custom Event E As F\n    AddHandler(value As F)\n    End "
             u"AddHandler\n"
             u"  End Event\nEnd Class\n"},
            {u"Class A\n#Region \"B\"\n' c\nSub D()\nx = a   _\n+ b\nEnd Sub\n  #End Region\nEnd Class",
             u"Class A\n#Region \"B\"\n  ' c\n  Sub D()\n    x = a _\n    + b\n  End Sub\n#End Region\nEnd Class\n"},
        });
}

TEST(VBTextFormatter, SetsBlanksBetweenTokens) {
    // A parenthesis joins the name before it but not the If of a statement: If (a) Then, against
    // the operator in = If(e, f). Colons between statements keep the blanks they have, with or
    // without. A dot that refers to the With object keeps the blank on its left, as in c = .d.
    ExpectFormatted(
        VBLayoutRules,
        {
            {u"Me . Foo ( 1 , 2 )", u"Me.Foo(1, 2)\n"},
            {u"If(a)Then b=-1 : c = CType (d, Integer)", u"If (a) Then b = -1 : c = CType(d, Integer)\n"},
            {u"a=b?.c:Dim d As List(Of Integer()) = If(e,f)&$\"{ g }  h\"",
             u"a = b?.c:Dim d As List(Of Integer()) = If(e, f) & $\"{ g }  h\"\n"},
            {u"With a\n.b=1\nc=.d\nEnd With", u"With a\n  .b = 1\n  c = .d\nEnd With\n"},
            {u"Dim a = <b>\n   c  <d/>\n</b>", u"Dim a = <b>\n   c  <d/>\n</b>\n"},
            {u"F(a:=1)", u"F(a:=1)\n"},
            {u"a=New With {Key .B=1,Key .C=GetType(D(Of ,))}", u"a = New With {Key .B = 1, Key .C = GetType(D(Of ,))}\n"},
            {u"Declare Sub A Lib \"b\" (c As D)", u"Declare Sub A Lib \"b\" (c As D)\n"},
        });
}

TEST(DotNetTextFormatter, SelectionsKeepTheRest) {
    DotNetTextFormatter csharp(CSharpLayoutRules), vb(VBLayoutRules);
    std::u16string text = u"class A {\n      int b;\nint c;\nint d;\n}";
    auto start = static_cast<int32_t>(text.find(u"int c"));
    // The range covers just "int ", yet the whole line moves. Its two blanks come from the depth
    // of the braces, not from the line above, which keeps its six. No line break is added at the
    // end.
    EXPECT_EQ(FormatText(csharp, text, TextRange(start, start + 4)), u"class A {\n      int b;\n  int c;\nint d;\n}");
    text = u"Sub A()\nb( )\nc( )\nEnd Sub";
    start = static_cast<int32_t>(text.find(u"c("));
    // Here c( ) gets both its indentation and its blanks put right, while b( ) one line above
    // keeps its own.
    EXPECT_EQ(FormatText(vb, text, TextRange(start, start + 4)), u"Sub A()\nb( )\n  c()\nEnd Sub");
}

}  // namespace
}  // namespace veltramond::languages::dotnet
