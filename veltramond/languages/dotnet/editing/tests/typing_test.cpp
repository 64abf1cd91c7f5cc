/*
 * Plays typing into C# and VB documents and compares what the editing services make of it, with |
 * for the caret. ExpectTyped takes tables of the text before, the keys and the text after.
 * ExpectIndented goes the other way: it strips the indentation from a finished text, types the
 * rest and wants the whole text back. The last test types nothing but widens a selection until
 * nothing larger is found. One level is four blanks here.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/editing/tests/editable_languages.h"
#include "veltramond/languages/shared/tests/typed_text.h"
#include "veltramond/text/parsing/code_block_finder.h"

#include <gtest/gtest.h>

namespace veltramond::languages::dotnet {
namespace {

// Both texts hold a | where the caret stands, and a \n among the typed letters is the Enter key.
struct Case {
    std::u16string_view before, typed, after;
};

void ExpectTyped(const base::Ref<text::SyntaxLanguage>& language, std::initializer_list<Case> cases) {
    for (const auto& each : cases) {
        auto text = TypeInto(language, std::u16string(each.before), each.typed);
        // The text before goes into the message because several cases type the same keys.
        EXPECT_EQ(base::ToUtf8(text), base::ToUtf8(each.after)) << base::ToUtf8(each.before);
    }
}

// An opening brace brings its closing one. The first case types no } for the class or for E, yet
// both stand behind the caret at the end. A typed } takes the place of the one that waits, which
// is why the second case, typing all of its own, ends without a surplus brace.
TEST(CSharpTyping, LinesAndBracesFindTheirPlace) {
    // A new line depends on whether the statement before it has ended: behind if (x) the caret
    // goes one level deeper, behind if (x) y(); it stays. A chain keeps the level of its last .b()
    // until a semicolon takes the next line back to where the chain began. A } typed at eight
    // blanks moves to four, level with its statement, but at two blanks, where somebody put the
    // caret, it stays.
    ExpectTyped(
        MakeCSharp(),
        {
            // Whole things, from the first letter on.
            {u"|", u"class A : B\n{\nint c;\npublic int D { get; set; }\nvoid E(int f)\n{\nif (f > 0)\ng();\nh();",
             u"class A : B\n{\n    int c;\n    public int D { get; set; }\n    void E(int f)\n    {\n        if (f > 0)\n"
             u"            g();\n        h();|\n    }\n}"},
            {u"|", u"int A {\nget {\nreturn a;\n}\nset {\na = value;\n}\n}\nint B",
             u"int A {\n    get {\n        return a;\n    }\n    set {\n        a = value;\n    }\n}\nint B|"},
            {u"|", u"var a = b.Where(c => {\nreturn c[0] == \"d\";\n});\ne",
             u"var a = b.Where(c => {\n    return c[0] == \"d\";\n});\ne|"},
            {u"|", u"switch (a) {\ncase 1:\nb();\nbreak;\ndefault:\nc();",
             u"switch (a) {\n    case 1:\n        b();\n        break;\n    default:\n        c();|\n}"},
            {u"|", u"[Test]\npublic void A(\nint b,\nint c) {\nd(b,\nc);\ne",
             u"[Test]\npublic void A(\n    int b,\n    int c) {\n    d(b,\n        c);\n    e|\n}"},
            {u"|", u"if (a)\nb();\nelse\nc();\ntry {\nd();\n} catch {\ne();\n}\nf",
             u"if (a)\n    b();\nelse\n    c();\ntry {\n    d();\n} catch {\n    e();\n}\nf|"},
            // What depends on the line before.
            {u"    if (x)|", u"\n", u"    if (x)\n        |"},
            {u"    if (x) y();|", u"\n", u"    if (x) y();\n    |"},
            {u"    {\n        int a =|", u"\n1;\nb", u"    {\n        int a =\n            1;\n        b|"},
            {u"    do {\n    } while (x);|", u"\n", u"    do {\n    } while (x);\n    |"},
            {u"class C\n{\n    void M()\n|", u"{", u"class C\n{\n    void M()\n    {|}"},
            {u"a\n    .b()|", u"\n.c();\nd", u"a\n    .b()\n    .c();\nd|"},
            // Whoever moves the empty line first chooses where the bracket stands.
            {u"    a = new[] {\n        1\n        |", u"}", u"    a = new[] {\n        1\n    }|"},
            {u"    a = new[] {\n        1\n  |", u"}", u"    a = new[] {\n        1\n  }|"},
            {u"  x = a\n  ? b\n  |", u":", u"  x = a\n  ? b\n  :|"},
            // The items of a list stand below each other.
            {u"a = {\n    new B(1),|", u"\nnew B(2),\nc", u"a = {\n    new B(1),\n    new B(2),\n    c|"},
            {u"a = b switch {\n    int c when c > 1 => d,|", u"\nstring e => f,\n_ => g",
             u"a = b switch {\n    int c when c > 1 => d,\n    string e => f,\n    _ => g|"},
            {u"enum A {\n    [B]\n    C,|", u"\nD", u"enum A {\n    [B]\n    C,\n    D|"},
            {u"int A()|", u"\n=> 1;\nb", u"int A()\n    => 1;\nb|"},
            {u"{\n    a();\nlabel:|", u"\nb();", u"{\n    a();\nlabel:\n    b();|"},
            {u"|", u"var a = from b in c\njoin d in e\non b.F equals d.F\nfrom g in d.H\nselect new I\n{\nJ = g\n};\nk",
             u"var a = from b in c\n    join d in e\n    on b.F equals d.F\n    from g in d.H\n    select new I\n    {\n"
             u"        J = g\n    };\nk|"},
            // Texts and comments are left alone.
            {u"    a = @\"b|\"", u"\n", u"    a = @\"b\n|\""},
            {u"    a = $@\"{b}c|\"", u"\n", u"    a = $@\"{b}c\n|\""},
            // A doubled quote ends nothing.
            {u"|", u"a(@\"b \"\"c\"\" d\", \"\", $@\"\"\"{e}\"\"\");", u"a(@\"b \"\"c\"\" d\", \"\", $@\"\"\"{e}\"\"\");|"},
            {u"a = @\"b|\"", u"\"\"", u"a = @\"b\"\"|\""},
            {u"|", u"a($\"b{c}d\", @\"e\", 'f');", u"a($\"b{c}d\", @\"e\", 'f');|"},
            // Nor does one behind a backslash, unless the text takes that for a letter.
            {u"|", u"a(\"\\\"\", @\"C:\\\", $@\"{b}\\\");", u"a(\"\\\"\", @\"C:\\\", $@\"{b}\\\");|"},
            {u"    a = @\"b\n  |\"", u".", u"    a = @\"b\n  .|\""},
            {u"// it|", u"'s", u"// it's|"},
            {u"/*\n  |\n*/", u"{", u"/*\n  {|\n*/"},
        });
}

// Words that continue or end a block have to move out again: ElseIf, Else and End If follow lines
// at twelve blanks and land at eight, level with their If. The ends in the results were typed or
// stood there before; unlike the braces of C#, none is added. Endx begins like an end but is
// another word, so it moves nothing.
TEST(VBTyping, LinesAndWordsFindTheirPlace) {
    // Whether a header opens a block depends on what is around it. Sub B() within an interface has
    // no body, so the next line stays level, while Sub D in a class indents what follows. If i
    // Then j() is complete on its line. Behind an open argument list the caret keeps the level of
    // the statement, and after a line continued with an underscore it returns there.
    ExpectTyped(
        MakeVB(),
        {
            {u"|",
             u"Public Class A\nPrivate b As Integer\nPublic Property C As Integer\nPublic Sub D(e As Integer)\nIf e > 0 "
             u"Then\nf()\n"
             u"ElseIf e = 0 Then\ng()\nElse\nh()\nEnd If\nIf i Then j()\nk()\nEnd Sub\nEnd Class\nl",
             u"Public Class A\n    Private b As Integer\n    Public Property C As Integer\n    Public Sub D(e As Integer)\n"
             u"        If e > 0 Then\n            f()\n        ElseIf e = 0 Then\n            g()\n        Else\n           "
             u" h()\n"
             u"        End If\n        If i Then j()\n        k()\n    End Sub\nEnd Class\nl|"},
            {u"|", u"Select Case a\nCase 1\nb()\nCase Else\nc()\nEnd Select\nd",
             u"Select Case a\n    Case 1\n        b()\n    Case Else\n        c()\nEnd Select\nd|"},
            {u"|", u"For i = 1 To 2\nUsing a\nb()\nEnd Using\nNext\nDo\nc()\nLoop\nd",
             u"For i = 1 To 2\n    Using a\n        b()\n    End Using\nNext\nDo\n    c()\nLoop\nd|"},
            {u"|",
             u"Property A As Integer\nGet\nReturn 1\nEnd Get\nSet(value As Integer)\nb = value\nEnd Set\nEnd Property\nc",
             u"Property A As Integer\n    Get\n        Return 1\n    End Get\n    Set(value As Integer)\n        b = value\n"
             u"    End Set\nEnd Property\nc|"},
            {u"|", u"Interface A\nSub B()\nFunction C() As Integer\nEnd Interface\nd",
             u"Interface A\n    Sub B()\n    Function C() As Integer\nEnd Interface\nd|"},
            {u"|", u"Dim a = Function(b)\nReturn b\nEnd Function\nc",
             u"Dim a = Function(b)\n    Return b\nEnd Function\nc|"},
            {u"|", u"Try\na()\nCatch b As C\nd()\nFinally\ne()\nEnd Try\nWith f\n.g = 1\nEnd With",
             u"Try\n    a()\nCatch b As C\n    d()\nFinally\n    e()\nEnd Try\nWith f\n    .g = 1\nEnd With|"},
            {u"    x = F(a,|", u"\n", u"    x = F(a,\n    |"},
            {u"    x = a + _\n        b|", u"\n", u"    x = a + _\n        b\n    |"},
            {u"|", u"Endx \nx = \"a\" ' it's", u"Endx \nx = \"a\" ' it's|"},
            // An end that stands there already stays.
            {u"    f(Sub()\n          g()\n      End Sub)|", u"\nh", u"    f(Sub()\n          g()\n      End Sub)\n    h|"},
            {u"    AddHandler a, Sub()\n                  b()\n              End Sub|", u"\nc",
             u"    AddHandler a, Sub()\n                  b()\n              End Sub\n    c|"},
            {u"Sub A()\n    b()\nlabel:|", u"\nc", u"Sub A()\n    b()\nlabel:\n    c|"},
            {u"a = From b In c\n    Where b > 1\n    Select b|", u"\n\nd",
             u"a = From b In c\n    Where b > 1\n    Select b\n    \nd|"},
            // Texts and XML keep their letters while they are typed.
            {u"|", u"a = F(\"b\n  next \"\"if\"\" then\", \"\", $\"\"\"{c}\"\"\")\nd",
             u"a = F(\"b\n  next \"\"if\"\" then\", \"\", $\"\"\"{c}\"\"\")\nd|"},
            {u"    a = \"b|\"", u"\nend if\n", u"    a = \"b\nend if\n|\""},
            {u"|", u"a(\"C:\\\", $\"{b}\\\")", u"a(\"C:\\\", $\"{b}\\\")|"},
            // Nobody closes the quote here.
            {u"a = F(|, 1)", u"\"b\n  next \"\"if\"\" then\nend\"", u"a = F(\"b\n  next \"\"if\"\" then\n  end\"|, 1)"},
            {u"|", u"a = \"{\n\"\"next\"\": \"\"and not\"\"\n}\"\nb", u"a = \"{\n\"\"next\"\": \"\"and not\"\"\n}\"\nb|"},
            {u"|", u"Dim a = \"\nIF b IN (\" & c & \")\n SET d='\" & e & \"',f=5\"\ng",
             u"Dim a = \"\nIF b IN (\" & c & \")\n SET d='\" & e & \"',f=5\"\ng|"},
            {u"|", u"a = <b>\n<to>be or not</to>\n<!-- next end -->\n</b>\nc",
             u"a = <b>\n<to>be or not</to>\n<!-- next end -->\n</b>\nc|"},
        });
}

/// Whoever types a text without its indentation gets it with that, and nothing else.
void ExpectIndented(const base::Ref<text::SyntaxLanguage>& language, std::initializer_list<std::u16string_view> texts) {
    for (std::u16string_view text : texts) {
        std::u16string keys;
        for (char16_t character : text) {
            // Blanks at the start of a line are left out of the keys, so "{\n    b;" is typed as
            // "{\nb;". A skipped blank is not added, so the last key remains the line break until
            // another letter comes, however deep the line is.
            bool isIndentation = character == u' ' && (keys.empty() || keys.back() == u'\n');
            if (!isIndentation) keys += character;
        }
        // The text before is the caret alone, so typing starts in an empty document.
        auto typed = TypeInto(language, u"|", keys);
        // Takes out every |, not just that of the caret, so a sample must not contain one.
        std::erase(typed, u'|');
        // A closing bracket or quote that was added but not typed over would remain in the text
        // and fail here too.
        EXPECT_EQ(base::ToUtf8(typed), base::ToUtf8(text));
    }
}

TEST(CSharpTyping, NeedsNoIndentation) {
    // A where clause hangs one level below its class, yet the brace after it returns to the class.
    // Further variables hang below int i, whereas the items of an enum stay level. The braces of
    // new E line up with the argument that they belong to, not with the call. The directives stay
    // in the first column, and the code between them keeps the depth of its block.
    ExpectIndented(
        MakeCSharp(),
        {
            u"class A\n{\n    /// <summary>\n    /// it's \"b\" (c\n    /// </summary>\n    [D(\"e\")]\n    int f;\n}",
            u"class A<T>\n    where T : class\n{\n    void B<U>(U c)\n        where U : T\n    {\n        d();\n    }\n}",
            u"int A => 1;\nint B\n{\n    get => a;\n    set { a = value; }\n}\nint C;",
            u"if (a)\n{\n    b();\n}\nelse\n{\n    while (c)\n        if (d)\n            e();\n}",
            u"do\n{\n    a();\n} while (b);\nswitch (c)\n{\n    case 'd':\n        e();\n        break;\n}",
            u"var a = new B\n{\n    C = 1,\n    D = { 2, 3 }\n};\nvar e = f switch\n{\n    1 => g,\n    _ => h\n};\ni",
            u"var a = b\n    .C()\n    .D(e => e.F)\n    .G();\nvar h = from i in j\n    where i > 1\n    select i;\nreturn "
            u"k\n"
            u"    ? l\n    : m;",
            // However many lines a list has.
            u"enum A\n{\n    B,\n    C,\n    D = 1,\n    E\n}\nclass F : G,\n    H\n{\n    int i = 1,\n        j,\n        "
            u"k;\n"
            u"    int l;\n}",
            u"a(b,\n    c,\n    d,\n    new E\n    {\n        F = 1\n    });\ng(h, i =>\n{\n    j();\n});\nk();",
            u"class A : B\n{\n    A()\n        : base(1)\n    {\n#if C\n        using (d)\n        using (e)\n        {\n"
            u"            f.G()\n                .H()\n                .I();\n        }\n        label:\n        "
            u"j();\n#endif\n    }\n}",
            u"a = \"\"\"b\"\"\" + '\\'' + \"c\\\"d\" + @\"e\"\"f\" + $\"{g[\"h\"]:N2}i\";",
        });
}

TEST(VBTyping, NeedsNoIndentation) {
    // End Sub finds its own Sub even when blocks in between were left open: neither While f nor If
    // e is closed in the third text, and it still returns to the first column. A loop written on
    // one line with its Next leaves nothing open, and MustOverride makes a Sub without a body, so
    // the line after it stays level.
    ExpectIndented(MakeVB(),
                   {
                       u"Module A\n    Sub Main()\n        Dim f = Sub(x) y()\n        g(\"h\"\"i\", \"j\"c) ' it's \"a\" "
                       u"(b\n    End Sub\n"
                       u"End Module",
                       u"Namespace A\n    Interface B\n        Sub C()\n        Function D() As E\n    End Interface\nEnd "
                       u"Namespace",
                       u"<A(\"b\")> Sub C(a As B,\n    b As C)\n    If a AndAlso\n        b Then\n        c()\n    End If\n "
                       u"   For i = 1 To 2 : d() : Next i\n    If e Then\n        While f\n            "
                       u"g()\nEnd Sub\n#Region \"h\"\nProperty I As J = Sub()\n    k()\nEnd Sub\nl",
                       u"Event A As B\nPublic MustOverride Sub C()\nPublic Sub D() Handles E.F\n    g()\nEnd Sub",
                       u"For i = 0 To 3 : a() : Next\nOn Error Resume Next\nWhile b\n    c()\nEnd While",
                       u"For i = 1 To 2\n    For j = 1 To 2\n        a(i, j)\nNext j, i\nb()",
                       u"<A(\"b\")>\nEnum C\n    D\n    E\nEnd Enum",
                       u"Dim a = $\"{b(\"c\")}d\" & <e f=\"g\">h</e>\ni",
                   });
}

/// From a name to the whole of a chain or a sum, and on to the statement.
TEST(CSharpSelection, GrowsByWhatBelongsTogether) {
    auto document = base::Make<editor::EditorDocument>();
    document->SetText(u"class A { void B() { y = a.b(c + d + e).f; } }");
    document->SetLanguage(MakeCSharp());
    auto finder = document->Language()->GetService<text::ICodeBlockFinder>();
    // Offset 33 is an empty range just before d, so the first step grows to that name.
    text::TextSnapshotRange range(document->CurrentSnapshot(), text::TextRange(33));
    std::string steps;
    // Each answer becomes the next question, so every step has to be larger than the one before,
    // or the loop would not end. A deleted range means that nothing encloses the last one.
    while (!(range = finder->FindContaining(range)).IsDeleted())
        steps += base::ToUtf8(range.GetText(text::LineTerminator::Newline)) + "\n";
    // Steps that would split what belongs together are passed over: not c + d but the whole sum,
    // not a.b(c + d + e) but the chain up to f. The statement comes first without its semicolon,
    // then with it.
    EXPECT_EQ(steps,
              "d\nc + d + e\na.b(c + d + e).f\ny = a.b(c + d + e).f\ny = a.b(c + d + e).f;\n"
              "void B() { y = a.b(c + d + e).f; }\nclass A { void B() { y = a.b(c + d + e).f; } }\n");
}

}  // namespace
}  // namespace veltramond::languages::dotnet
