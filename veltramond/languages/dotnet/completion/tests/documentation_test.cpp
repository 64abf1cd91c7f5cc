/*
 * Checks how an editor helps with documentation comments in C# and VB. The tests type a single key
 * or a few at the `|` of a short text and compare the code that results: the third comment sign
 * writes a skeleton for the member below, `>` adds an end tag, and Enter goes on with the comment
 * or leaves it. The last test reads the completion list that `<` opens, which depends on the
 * member, on the tags around the caret and on those already written.
 */
#include "veltramond/languages/dotnet/completion/tests/code_editor.h"

#include <gtest/gtest.h>

namespace veltramond::languages::dotnet {
namespace {

TEST(DotNetDocumentation, ThirdSlashWritesTheComment) {
    // The skeleton is made from the declaration below: a tag for each type parameter and
    // parameter, and `<returns>` if there is a result, which `void F()` and the property P do not
    // get. The last four cases add the slash and nothing more: inside a body, below another `///`
    // line, behind code on the same line, and with no member following.
    struct {
        std::u16string_view code;
        std::string_view after;
    } cases[] = {
        {u"class A {\n    //|\n    int Sum<T>(T a, T b) { return 0; }\n}",
         "    /// <summary>\n    /// |\n    /// </summary>\n    /// <typeparam name=\"T\"></typeparam>\n"
         "    /// <param name=\"a\"></param>\n    /// <param name=\"b\"></param>\n    /// <returns></returns>\n    int"},
        {u"class A {\n//|\n[B] public void F() { }\n}", "/// <summary>\n/// |\n/// </summary>\n[B]"},
        {u"//|\nclass A<T> { }", "/// <summary>\n/// |\n/// </summary>\n/// <typeparam name=\"T\"></typeparam>\nclass"},
        {u"class A {\n//|\nint P { get; }\n}", "/// </summary>\nint P"},
        {u"class A {\nvoid F() {\n//|\nG(); } }", "\n///|\nG"},
        {u"class A {\n/// a\n//|\nint x; }", "\n///|\nint"},
        {u"class A {\nint y; //|\nint x; }", "///|\nint"},
        {u"class A {\n//|\n}", "///|\n}"},
    };
    for (const auto& each : cases) {
        CodeEditor editor(each.code);
        editor.Type(u"/");
        EXPECT_NE(editor.Code().find(each.after), std::string::npos) << editor.Code();
    }
    CodeEditor vb(u"Class A\n  ''|\n  Function F(a As Integer) As Integer\n  End Function\nEnd Class", MakeVBLanguage());
    vb.Type(u"'");
    EXPECT_NE(vb.Code().find("  ''' <summary>\n  ''' |\n  ''' </summary>\n  ''' <param name=\"a\"></param>\n"
                             "  ''' <returns></returns>\n  Function"),
              std::string::npos)
        << vb.Code();
    // The whole code is compared here, as nothing but the typed sign may be added inside a Sub.
    CodeEditor inside(u"Class A\n  Sub F(a As Integer)\n    ''|\n  End Sub\nEnd Class", MakeVBLanguage());
    inside.Type(u"'");
    EXPECT_EQ(inside.Code(), "Class A\n  Sub F(a As Integer)\n    '''|\n  End Sub\nEnd Class");
}

TEST(DotNetDocumentation, GoesOnWithWhatIsTyped) {
    // `>` writes an end tag unless one follows already or the tag is `<br/>` or an end tag itself.
    // Enter starts another `///` line, but leaves the comment from an empty last line or behind a
    // finished `<summary>a</summary>`. After an open `<summary>a`, or with more comment lines
    // below, it goes on.
    struct {
        std::u16string_view code, typed;
        std::string_view after;
    } cases[] = {
        {u"/// <summary|\nclass A { }", u">", "<summary>|</summary>"},
        {u"/// <para|</para>\nclass A { }", u">", "<para>|</para>\n"},
        {u"/// <br/|\nclass A { }", u">", "<br/>|\n"},
        {u"/// </c|\nclass A { }", u">", "</c>|\n"},
        {u"/// |\nclass A { }", u"<b>a</b> c", "/// <b>a</b> c|\n"},
        {u"/// <b>|</b>\nclass A { }", u"<b>a</b>", "<b><b>a</b>|</b>\n"},
        {u"/// one| two\nclass A { }", u"\n", "/// one\n/// |two\n"},
        {u"  /// one|\n  class A { }", u"\n", "  /// one\n  /// |\n"},
        {u"/// one\n/// |\nclass A { }", u"\n", "/// one\n|\nclass"},
        {u"  /// <summary>a</summary>|\n  class A { }", u"\n", "</summary>\n  |\n  class"},
        {u"/// <summary>a|\nclass A { }", u"\n", "a\n/// |\nclass"},
        {u"/// </summary>|\n/// <param/>\nclass A { }", u"\n", "</summary>\n/// |\n/// <param/>"},
        {u"///|\n/// two\nclass A { }", u"\n", "///\n/// |\n/// two"},
        {u"// one|\nclass A { }", u"\n", "// one\n|\n"},
        {u"class A {\n///|\n}", u"\n", "///\n\t|\n}"},
    };
    for (const auto& each : cases) {
        CodeEditor editor(each.code);
        editor.Type(each.typed);
        EXPECT_NE(editor.Code().find(each.after), std::string::npos) << editor.Code();
    }
}

TEST(DotNetDocumentation, ListsTheTagsThatFit) {
    // Puts the comment above the member in a class, types `<` and returns the names with a `;`
    // behind each. No list gives an empty string.
    auto list = [](std::u16string_view comment, std::u16string_view member) {
        CodeEditor editor(u"class A {\n/// " + std::u16string(comment) + u"\n" + std::u16string(member) + u"\n}");
        editor.Type(u"<");
        std::string names;
        if (auto session = editor.Completion())
            for (const auto& item : session->Items()) names += base::ToUtf8(item->Text()) + ";";
        return names;
    };
    std::string all = list(u"|", u"int F(int a, int b) { return 0; }");
    for (auto name : {"!--", "![CDATA[", "example", "exception", "include", "param name=\"a\"", "param name=\"b\"",
                      "permission", "remarks", "returns", "seealso", "summary"})
        EXPECT_NE(all.find(name + std::string(";")), std::string::npos) << name << " in " << all;
    // Tags already written are left out, as is `<returns>` for a void method, while the parameter
    // `b` still lacks its tag and stays.
    std::string rest = list(u"<summary>x</summary><param name=\"a\">y</param>|", u"void F(int a, int b) { }");
    for (auto name : {"summary", "param name=\"a\"", "returns", "value"})
        EXPECT_EQ(rest.find(name + std::string(";")), std::string::npos) << name << " in " << rest;
    EXPECT_NE(rest.find("param name=\"b\";"), std::string::npos);
    // Compared as a whole, since inside `<list>` nothing but these two may be offered.
    EXPECT_EQ(list(u"<list>|", u"int x;"), "item;listheader;");
    EXPECT_EQ(list(u"<c>|", u"int x;"), "");
    EXPECT_NE(list(u"<summary>|", u"int F(int a) { return 0; }").find("paramref name=\"a\";"), std::string::npos);

    EXPECT_NE(list(u"<summary>The |</summary>", u"int F(int a) { return 0; }").find("paramref name=\"a\";"),
              std::string::npos);
    CodeEditor inFront(u"/// The |<see/>\nclass A { }"),
        vb(u"''' <summary>|</summary>\nClass A\nEnd Class", MakeVBLanguage());
    inFront.Ask();
    EXPECT_TRUE(inFront.FindItem(u"remarks") && !inFront.FindItem(u"class"));
    vb.Type(u"<");
    EXPECT_TRUE(vb.FindItem(u"see"));
    CodeEditor editor(u"/// |\nclass A { }");
    // Tab writes the name without `>`, so that typing it can then add the end tag.
    editor.Type(u"<sum\t");
    EXPECT_EQ(editor.Code(), "/// <summary|\nclass A { }");
}

}  // namespace
}  // namespace veltramond::languages::dotnet
