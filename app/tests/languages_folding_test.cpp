/*
 * Checks what the editor derives from brackets: the regions that can be folded and the partner of
 * a bracket. Documents get a text and a language chosen by file name; then the tree of the
 * outlining manager is written out as line numbers or counted, or the structure matcher is asked
 * directly. Common to the tests is that brackets within strings, comments and attribute values
 * must not count as code.
 */
#include "app/tests/language_of_file.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/view/editor_document.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/text/lexing/structure/structure_matcher.h"

#include <gtest/gtest.h>

namespace veltramond::app {
namespace {

/// "2-5(3-4)": the first and the last line of each region, with those inside it.
std::string DescribeLines(const editor::OutliningNode& node) {
    std::string text;
    // Siblings are parted by a space and children follow in parentheses, so a node without
    // children yields an empty string. Lines count from zero in the snapshot, hence the + 1.
    for (int i = 0; i < node.Count(); ++i) {
        auto range = node[i]->SnapshotRange();
        text += (text.empty() ? "" : " ") + std::to_string(range.StartPosition().line + 1) + "-" +
                std::to_string(range.EndPosition().line + 1);
        if (node[i]->Count() > 0) text += "(" + DescribeLines(*node[i]) + ")";
    }
    return text;
}

// Braces that open and close on one line give no region, such as b{0} in C++ or b { } in CSS. A
// region starts at the line of its brace, not of its header, so the C# class gives 2-3. With "}
// else {" one line ends a region and starts the next: 3-4 4-5.
TEST(LanguagesFolding, CodeFoldsBetweenItsBraces) {
    struct {
        std::u16string_view fileName, text;
        std::string_view regions;
    } cases[] = {
        {u"a.cpp", u"namespace a {\nint b{0};\nvoid c() {\n  d(\"{\"); // {\n} /*\n{ */\n}", "1-7(3-5)"},
        {u"a.java", u"class A {\n  void b() {\n    if (c) {\n    } else {\n    }\n  }\n}", "1-7(2-6(3-4 4-5))"},
        {u"a.js", u"let a = {\n  b: '}'\n}\nlet c = {}", "1-3"},
        {u"a.cs", u"class A\n{\n}", "2-3"},
        {u"a.css", u"a {\n  color: red;\n}\nb { }\n@media c {\n  d {\n  }\n}", "1-3 5-8(6-7)"},
        {u"a.php", u"<?php\nfunction a() {\n}\n?>", "2-3"},
        {u"a.txt", u"{\n}", ""},
    };
    for (const auto& each : cases) {
        auto document = base::Make<editor::EditorDocument>();
        document->SetText(each.text);
        // The language comes after the text here, so the regions must arise for text that is
        // already in the document.
        document->SetLanguage(LanguageOfFile(each.fileName));
        EXPECT_EQ(DescribeLines(document->OutliningManager()->RootNode()), each.regions) << base::ToUtf8(each.fileName);
    }
}

/// A comment that is opened takes the braces behind it out of the code, and gives them back when it goes.
TEST(LanguagesFolding, CommentsTakeBracesAway) {
    platform::HeadlessHost host;
    platform::ViewContext::Scope scope(host.View());
    auto document = base::Make<editor::EditorDocument>();
    document->SetLanguage(LanguageOfFile(u"a.cpp"));
    std::u16string text = u"\n";
    for (int i = 0; i < 50; ++i) text += u"a {\n}\n";
    document->SetText(text);
    auto count = [&] {
        // Lets the pending work of the host finish, so that the count reflects the last edit.
        host.RunUntilIdle();
        return document->OutliningManager()->RootNode().Count();
    };
    EXPECT_EQ(count(), 50);
    document->InsertText(text::TextChangeTypes::Typing, 0, u"/*");
    EXPECT_EQ(count(), 0);
    document->InsertText(text::TextChangeTypes::Typing, 62, u"*/");
    EXPECT_EQ(count(), 40);
    document->DeleteText(text::TextChangeTypes::Typing, 0, 2);
    EXPECT_EQ(count(), 50);
}

TEST(LanguagesFolding, BracketsInTextsHaveNoPartner) {
    struct {
        std::u16string_view file, text;
        int bracket, partner;
    } cases[] = {
        {u"a.cpp", u"a(\")\", b) // )", 1, 8},
        {u"a.css", u"a{/* } */}", 1, 9},
        {u"a.html", u"<b c=')'>", 0, 8},
        {u"a.html", u"<script>a<b>c", 9, -1},
    };
    for (const auto& each : cases) {
        auto document = base::Make<editor::EditorDocument>();
        document->SetLanguage(LanguageOfFile(each.file));
        document->SetText(each.text);
        auto matcher = document->Language()->GetService<text::IStructureMatcher>();
        auto found = matcher->Match({document->CurrentSnapshot(), each.bracket}, false);
        // A match has two entries, the second being the partner; any other count is read as -1. In
        // the script sample the "<" at 9 is an operator, so it must have none.
        EXPECT_EQ(found.size() == 2 ? found[1].snapshotRange.StartOffset() : -1, each.partner) << base::ToUtf8(each.text);
    }
}

}  // namespace
}  // namespace veltramond::app
