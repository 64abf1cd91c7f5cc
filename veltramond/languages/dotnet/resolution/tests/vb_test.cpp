/*
 * Checks what DescribeMeaning answers for Visual Basic, where the parser and the rules have to be
 * named in the call. One test puts the rows of a table into a method of a fixed class, with the
 * piece in question between « and ». The other builds a file for calls of constructors, which are
 * allowed only in a constructor and so do not fit into that method.
 */
#include "veltramond/languages/dotnet/resolution/tests/meaning.h"

#include <gtest/gtest.h>

namespace veltramond::languages::dotnet {
namespace {

// A row holds one or more lines of a method and the exact text of the answer.
struct Case {
    std::u16string_view code;
    std::string_view meaning;
};

TEST(VBMeaning, OfCodeInAMethod) {
    static constexpr Case Cases[] = {
        {u"Dim x = 1\n«X».ToString()", "Variable x: Int32"},
        {u"Dim s As String = Nothing\n«s.length»", "Member Length: Int32"},
        {u"For i = 0 To 3\n«i».ToString()\nNext", "Variable i: Int32"},
        {u"For i As Long = 0 To 3\n«i».ToString()\nNext", "Variable i: Int64"},
        {u"For Each c In \"abc\"\n«c».ToString()\nNext", "Variable c: Char"},
        {u"For Each c As Object In \"abc\"\n«c».ToString()\nNext", "Variable c: Object"},
        {u"Try\nCatch e As ArgumentException\n«e».ToString()\nEnd Try", "Variable e: ArgumentException"},
        {u"Using r As New C()\n«r».Items()\nEnd Using", "Variable r: C"},
        {u"With New C()\n«.Items»(0).Trim()\nEnd With", "Member Items: List<String>"},
        {u"«Me».Items()", "Value: C"},
        {u"«Items(0)».Trim()", "Member Item: String"},
        {u"«Items.Count».ToString()", "Member Count: Int32"},
        {u"«Twice(2)».ToString()", "Member Twice: Int32"},
        {u"Dim l = «From s In Items() Where s.Length > 1»", "Value: IEnumerable<String>"},
        {u"Dim l = «From s In Items() Select s.Length»", "Value: IEnumerable<Int32>"},
        {u"Dim l = From s In Items() Group s By s.Length Into Group Select «Group»", "Variable Group: IEnumerable<String>"},
        {u"Dim l = From s In Items() Group s By s.Length Into n = Count() Select «n»", "Variable n: Int32"},
        {u"Dim n = «Aggregate s In Items() Into Count()»", "Value: Int32"},
        {u"Dim o = New With {.A = 1, .B = \"\"}\n«o.B».Trim()", "Member B: String"},
        {u"Dim c = New C With {.«Name» = \"\"}", "Member Name: String"},
        {u"Dim x = «1 \\ 2»", "Value: Int32"},
        {u"Dim x = «1 & 2»", "Value: String"},
        {u"Dim x = «1 / 2»", "Value: Double"},
        {u"Dim x = «Global.Twice(2)»", "Member Twice: Int32"},
        {u"Dim x = {1, 2}\n«x(0)».ToString()", "Member Item: Int32"},
        {u"Dim x = {1, 2.5}\n«x(0)».ToString()", "Member Item: Double"},
        {u"Dim x = «Items().Select(Function(s) s.Length).First»", "Member First: Int32"},
        {u"Dim x = «1US»", "Value: UInt16"},
        {u"«made».ToString()", "Member made: List<C>"},
        {u"«made.Count».ToString()", "Member Count: Int32"},
        {u"Dim x = <a b=\"1\"/>\n«x».Save(\"\")", "Variable x: Xml.XElement"},
        {u"Dim x = <a b=\"1\"/>\n«x.@b».Trim()", "Value: String"},
        {u"Dim x = <a b=\"1\"/>\n«x.<c>».Count()", "Value: IEnumerable<Xml.XElement>"},
        {u"Dim x = <a b=\"1\"/>\nFor Each y In x...<c>\n«y».Save(\"\")\nNext", "Variable y: Xml.XElement"},
        {u"Dim x = «CInt(\"1\")»", "Value: Int32"},
        {u"Dim f = Function(n As Integer) n + 1\n«f».Invoke(1)", "Variable f: Func<Int32,Int32>"},
        {u"Dim l = «Items().Select(Function(x) x.Length)»", "Member Select: IEnumerable<Int32>"},
        {u"Dim c = «Collections.Generic.Comparer(Of Integer).Default»", "Member Default: Comparer<Int32>"},
    };
    // Goes on after a failure, so one run shows all rows that fail.
    for (const Case& test : Cases) {
        // Line breaks end statements here, so the text stops after the one behind `Sub M()`, where
        // a row begins. Twice lies in a module and is found without its name, also behind
        // `Global.`. The type of made is known only from its `As New`. Collections.Generic is
        // found through the import of System.
        std::u16string code =
            u"Imports System\nImports System.Linq\nImports System.Collections.Generic\n"
            u"Module Tools\nFunction Twice(n As Integer) As Integer\nReturn n * 2\nEnd Function\nEnd Module\n"
            u"Class C\nImplements IDisposable\nPublic Property Name As String\nPrivate made As New List(Of C)\n"
            u"Function Items() As List(Of String)\nEnd Function\nSub M()\n";
        // The line break before `End Sub` ends the last statement of the row. Blocks such as `For`
        // or `With` must be closed in the row itself.
        EXPECT_EQ(
            DescribeMeaning<vb::VBParser>(code + std::u16string(test.code) + u"\nEnd Sub\nEnd Class\n", VBResolverRules),
            test.meaning)
            << base::ToUtf8(test.code);
    }
}

// `Me.New(1)` has to find a constructor of B and `MyBase.New(1)` one of A. Both classes have one
// that takes an Integer, so the argument does not tell them apart and the target must. B has a
// second part that names no base, so A must be found from the parts together.
TEST(VBMeaning, OfOtherConstructors) {
    // The target is put into the same file each time, and the expected class follows from it.
    for (std::u16string_view target : {u"Me", u"MyBase"})
        EXPECT_EQ(DescribeMeaning<vb::VBParser>(
                      u"Class A\nSub New(n As Integer)\nEnd Sub\nEnd Class\n"
                      u"Partial Class B\nInherits A\nSub New(n As Integer)\nEnd Sub\nSub New()\n«" +
                          std::u16string(target) + u".New(1)»\nEnd Sub\nEnd Class\nPartial Class B\nEnd Class\n",
                      VBResolverRules),
                  target == u"Me" ? "Member .ctor: B" : "Member .ctor: A");
}

}  // namespace
}  // namespace veltramond::languages::dotnet
